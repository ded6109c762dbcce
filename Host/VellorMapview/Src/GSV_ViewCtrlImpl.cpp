/*
 * Holds the state behind the map control and decides what a view shows, which window it has and
 * what a tap takes. Update reads the jobs anew, drops selected records that are gone and sets the
 * base height and the stand of the stake view, on which Place depends. PlaceWindow then fixes
 * m_drawn, whose scale FindTapped uses to turn distances into pixels. Windows the user or a fit
 * has set are kept for each view; the others are worked out anew from the content.
 */
#include "GSV_ViewCtrlImpl.h"

#include "GMP_Polygon.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbFeature.h"
#include "ODM_DbTechnicalPoint.h"

#include <span>

namespace GSV {
namespace {

/// Plan, navigation and stake view show the same.
GeospatialViewTypeT GetLayer(GeospatialViewTypeT view)
{
    // The orbital view falls under the plan as well, so it shows the same items and job objects.
    return view == VT_Camera || view == VT_CrossSection || view == VT_Centreline ? view : VT_Plan;
}

double GetDistance(const PlaneT& a, const PlaneT& b)
{
    return std::hypot(a.h - b.h, a.v - b.v);
}

// Projects the place onto the stretch and holds the foot between its ends. From (0,0) to (10,0),
// the place (13,4) gives a fraction of 1.3, held at 1, and so a distance of 5 to the end.
double DistanceToStretch(const PlaneT& place, const PlaneT& a, const PlaneT& b)
{
    const double h = b.h - a.h;
    const double v = b.v - a.v;
    const double squared = h * h + v * v;
    // If both ends coincide, squared is 0; the fraction 0 then avoids the division and leaves the
    // distance to that one place.
    const double along =
        squared > 0.0 ? std::clamp(((place.h - a.h) * h + (place.v - a.v) * v) / squared, 0.0, 1.0) : 0.0;
    return GetDistance({a.h + along * h, a.v + along * v}, place);
}

/// Infinite for nothing at all.
double DistanceToLine(const PlaneT& place, std::span<const PlaneT> points)
{
    double nearest = std::numeric_limits<double>::infinity();
    for (std::size_t i = 1; i < points.size(); ++i) {
        // An empty point is a gap in the line, and the stretches on both sides of it do not count.
        if (!points[i - 1].IsEmpty() && !points[i].IsEmpty()) {
            nearest = std::min(nearest, DistanceToStretch(place, points[i - 1], points[i]));
        }
    }
    return nearest;
}

// Anywhere inside counts as 0. Outside, the outline is measured as given, without a stretch from
// its last point back to the first.
double DistanceToArea(const PlaneT& place, std::span<const PlaneT> outline)
{
    return GMP::IsInPolygon(place, outline, &PlaneT::h, &PlaneT::v) ? 0.0 : DistanceToLine(place, outline);
}

// The order is the priority, whatever the distance: a point within 12 pixels beats a line, a line
// beats a point 12 to 24 pixels away, and that beats an area. RK_None stands last, so the first
// candidate within reach always wins over it.
enum RankT { RK_Point, RK_Line, RK_FarPoint, RK_Area, RK_None };

/// Finds what a tap takes among all that is drawn.
class TapC {
public:
    TapC(const PlaneT& place, double scale) : m_place(place), m_dScale(scale) {}

    // Takes distances in metres and judges them in pixels, so the reach under the finger is the
    // same at each zoom. A point needs at least one place, because points[0] is read without a
    // test.
    void Consider(RankT rank, std::span<const PlaneT> points, const ObjectKeyC& key)
    {
        constexpr double reach = 12.0;
        constexpr double finger = 24.0;  // for points, the smallest of all
        const double distance = rank == RK_Point  ? GetDistance(points[0], m_place)
                                : rank == RK_Line ? DistanceToLine(m_place, points)
                                                  : DistanceToArea(m_place, points);
        const double pixels = distance * m_dScale;
        // Written as a negation so that a distance that is not a number is refused too.
        if (!(pixels <= (rank == RK_Point ? finger : reach))) {
            return;
        }
        // Only points get this far beyond the reach, as lines and areas were refused above.
        if (pixels > reach) {
            rank = RK_FarPoint;
        }
        // The later one wins a tie: first the job's objects, then the application's items, each in the order drawn.
        // What the application computed for a point may lie a hair beside it.
        const int rounded = static_cast<int>(std::lround(pixels));
        // A better candidate empties the list and then enters it through the second test. Two
        // lines at 2.9 and 3.4 pixels both round to 3, so they tie and both stay.
        if (rank < m_rank || (rank == m_rank && rounded < m_iPixels)) {
            m_rank = rank;
            m_iPixels = rounded;
            m_nearest.clear();
        }
        if (rank == m_rank && rounded == m_iPixels) {
            m_nearest.push_back(key);
        }
    }

    /// All at one place, the one drawn last at the end.
    const std::vector<ObjectKeyC>& GetNearest() const { return m_nearest; }

private:
    PlaneT m_place;
    double m_dScale;  ///< pixels for a metre
    RankT m_rank = RK_None;
    int m_iPixels = 0;
    std::vector<ObjectKeyC> m_nearest;
};

/// A closed line of points, such as a triangle of a surface.
bool IsFace(const ItemT& item, std::span<const PlaneT> places)
{
    // A closed triangle has four points, the first one repeated at the end. The ends must coincide
    // exactly.
    return item.m_kind == ItemKindT::Line && places.size() >= 4 && GetDistance(places.front(), places.back()) == 0.0;
}

}  // namespace

// Connects the item store with the selection: the store tells the kind of an item, with point for
// an unknown id, and after a removal the selection drops the keys whose item is gone. The handlers
// hold this, so the object must stay at its address.
GeospatialViewCtrlC::ImplT::ImplT()
    : m_selection([this](int id) {
          const ItemT* item = m_items.Find(id);
          return item != nullptr ? GetAppDataKind(*item) : ADK_Point;
      })
{
    m_navigationObserver.Attach(m_navigation.GetStakeCalculator()->GetSubject());
    m_items.SetRemovalHandler([this] {
        m_selection.Forget([this](const ObjectKeyC& key) {
            return key.type == OT_AppData && m_items.Find(static_cast<int>(key.id)) == nullptr;
        });
    });
}

// Removed items can still stand in the list, so their kind is tested besides the layer.
bool GeospatialViewCtrlC::ImplT::IsShown(const ItemT& item) const
{
    return item.m_kind != ItemKindT::Removed && item.m_uLayer == GetLayer(m_view);
}

bool GeospatialViewCtrlC::ImplT::ShowsJobs() const
{
    return GetLayer(m_view) == VT_Plan;
}

void GeospatialViewCtrlC::ImplT::HoldJobs()
{
    std::vector<std::shared_ptr<ODM::DbDatabaseC>> held;
    for (JobVecT* jobs : {&m_objects.m_jobs, &m_objects.m_designJobs}) {
        // Nulls have to go first, because the loop below asks each job for its path.
        std::erase(*jobs, nullptr);
        for (const ODM::DbDatabaseC* job : *jobs) {
            held.push_back(ODM::DbDatabaseC::FindOpen(job->GetPath()));
        }
    }
    // The old references are let go only after the new ones are taken. A job that is in both
    // therefore does not close in between.
    m_heldJobs = std::move(held);
    ++m_uRevision;
}

void GeospatialViewCtrlC::ImplT::Update()
{
    // A job set by reference replaces the list at each update; while it has no database, the list
    // is empty.
    if (m_job) {
        ODM::DbDatabaseC* database = m_job->GetDatabase();
        m_objects.m_jobs = database != nullptr ? JobVecT{database} : JobVecT();
    }
    JobVecT jobs = m_objects.m_jobs;
    jobs.insert(jobs.end(), m_objects.m_designJobs.begin(), m_objects.m_designJobs.end());
    const bool haveObjectsChanged = m_objects.Update();
    if (haveObjectsChanged || jobs != m_shownJobs) {
        // Must come before m_shownJobs is overwritten, since IsGone compares the new jobs with
        // those of the last update.
        m_selection.Forget([&](const ObjectKeyC& key) { return IsGone(key, jobs); });
        m_shownJobs = jobs;
    }
    if (m_view == VT_Orbital) {
        m_dBase = GetLowestHeight();
    }
    const MAT::StakeCalculatorC& calculator = *m_navigation.GetStakeCalculator();
    // Without a user position the last stand remains, and without a bearing the last bearing, so
    // the view does not jump or turn for lack of data.
    if (const GMP::Point3DC* const user = calculator.GetCurrentPoint(); m_view == VT_Stake && user != nullptr) {
        const double bearing = calculator.GetGuidanceBearing();
        m_stand = {user->GetY(), user->GetX(), GMP::IsNAN(bearing) ? m_stand.bearing : bearing};
    }
}

/// A selected record that is not drawn stays selected, one that was deleted does not.
bool GeospatialViewCtrlC::ImplT::IsGone(const ObjectKeyC& key, const JobVecT& jobs) const
{
    // Items of the application have no job; the removal handler looks after them.
    if (key.job == nullptr) {
        return false;
    }
    // Settled by comparing pointers, before the job is used, as it may have closed. A record goes
    // if its job was on the map at the last update; one of a job that was not there stays
    // selected.
    if (std::ranges::find(jobs, key.job) == jobs.end()) {
        return std::ranges::find(m_shownJobs, key.job) != m_shownJobs.end();
    }
    if (key.type != OT_Point) {
        return ODM::DbFeatureExtentC(key.job).Find(key.id).IsNull();
    }
    const auto point = GLL::SelectionItemC(key).GetPointRef();
    // A deleted point can still have its record, so the status is asked as well.
    return point.IsNull() || (point->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) != 0;
}

double GeospatialViewCtrlC::ImplT::GetLowestHeight() const
{
    double lowest = std::numeric_limits<double>::infinity();
    m_objects.ForEachDrawn([&lowest](const MapObjectC& object) {
        for (const CoordPntC& point : object.points) {
            // A height that is not a number fails the comparison and leaves the lowest as it was.
            if (point.GetHeight() < lowest) {
                lowest = point.GetHeight();
            }
        }
    });
    for (const ItemT& item : m_items.GetItems()) {
        for (const PlacedT& point : m_items.GetPoints(item)) {
            if (item.m_uLayer == VT_Plan && point.height < lowest) {
                lowest = point.height;
            }
        }
    }
    // With no height at all the value is still infinite, and 0 serves as the base.
    return std::isfinite(lowest) ? lowest : 0.0;
}

void GeospatialViewCtrlC::ImplT::AddItems(BoxT& box) const
{
    for (const ItemT& item : m_items.GetItems()) {
        // Items with ADF_NoFit are drawn like others but do not widen the window.
        if (IsShown(item) && (item.m_uFlags & ADF_NoFit) == 0) {
            for (const PlacedT& point : m_items.GetPoints(item)) {
                box.Add(Place(point));
            }
        }
    }
}

void GeospatialViewCtrlC::ImplT::AddObjects(BoxT& box, const std::function<bool(const MapObjectC&)>& isWanted) const
{
    if (ShowsJobs()) {
        m_objects.ForEachDrawn([&](const MapObjectC& object) {
            if (isWanted(object)) {
                for (const CoordPntC& point : object.points) {
                    box.Add(Place(point));
                }
            }
        });
    }
}

BoxT GeospatialViewCtrlC::ImplT::GetWhole() const
{
    BoxT box;
    AddItems(box);
    AddObjects(box, [](const MapObjectC&) { return true; });
    return box;
}

BoxT GeospatialViewCtrlC::ImplT::GetWayToStake() const
{
    BoxT box;
    const MAT::StakeCalculatorC& calculator = *m_navigation.GetStakeCalculator();
    const GMP::Point3DC* const user = calculator.GetCurrentPoint();
    const GMP::Point3DC* const stake = calculator.GetStakePoint();
    // Outside the stake view, or without user or stake, the empty box tells FitItself to look
    // elsewhere.
    if (m_view != VT_Stake || user == nullptr || stake == nullptr || GMP::IsNAN(stake->GetX())) {
        return box;
    }
    constexpr double halfMetre = 0.5;
    const bool isClose = calculator.IsNearestHalfMetre() && GMP::PlanDistance(*user, *stake) < halfMetre;
    const double around = isClose ? 0.1 : 1.5;  // metres
    for (const GMP::Point3DC* const point : {user, stake}) {
        const PlaneT place = Place(point->GetY(), point->GetX(), 0.0);
        // The margin on each side gives the box a size even when the user stands right on the
        // stake.
        box.Add({place.h - around, place.v - around});
        box.Add({place.h + around, place.v + around});
    }
    constexpr double panel = 0.5;  // lies over the upper third
    // Adds half the height on top. A box from 0 to 4 then reaches to 6, and the way stays in the
    // lower two thirds, clear of the panel.
    box.Add({box.h0, box.v1 + panel * (box.v1 - box.v0)});
    return box;
}

// The way to the stake comes first. Next comes the window as it was tapped, as long as it belongs
// to this view and still shows most of the content; otherwise it is dropped and the whole is
// fitted.
BoxT GeospatialViewCtrlC::ImplT::FitItself()
{
    if (const BoxT way = GetWayToStake(); !way.IsEmpty()) {
        return way;
    }
    const BoxT whole = GetWhole().Widened();
    if (m_tapped && m_tapped->first == m_view && m_tapped->second.ShowsMostOf(whole)) {
        return m_tapped->second;
    }
    m_tapped.reset();
    return whole;
}

// Stores the fitted window, after which the view no longer fits itself. The pointer leads into the
// map of windows and holds until that entry is erased.
BoxT* GeospatialViewCtrlC::ImplT::GetWindow()
{
    const auto found = m_windows.find(m_view);
    if (found != m_windows.end()) {
        return &found->second;
    }
    const BoxT whole = FitItself();
    return whole.IsEmpty() ? nullptr : &(m_windows[m_view] = whole);
}

void GeospatialViewCtrlC::ImplT::PlaceWindow(int width, int height)
{
    const auto found = m_windows.find(m_view);
    // A window that was worked out here is not stored, so the view goes on following its content.
    m_drawn = MapWindowC(found != m_windows.end() ? found->second : FitItself(), width, height);
}

// The tap is given in plane coordinates of the view, not in pixels, and is compared with what
// Place returns.
std::optional<ObjectKeyC> GeospatialViewCtrlC::ImplT::FindTapped(double horizontal, double vertical) const
{
    TapC tap({horizontal, vertical}, m_drawn.GetScale());
    std::vector<PlaneT> places;
    const auto toPlaces = [&](const auto& points) {
        places.clear();
        for (const auto& point : points) {
            places.push_back(Place(point));
        }
    };
    if (ShowsJobs()) {
        m_objects.ForEachDrawn([&](const MapObjectC& object) {
            const ObjectTypeT type = object.key.type;
            // Objects without points are left out, because Consider reads the first one.
            if (m_selection.IsSelectable(type) && object.points.size() > 0) {
                toPlaces(object.points);
                const bool isArea = type == OT_Area || type == OT_Ifc;
                tap.Consider(type == OT_Point ? RK_Point : isArea ? RK_Area : RK_Line, places, object.key);
            }
        });
    }
    if (m_selection.IsSelectable(OT_AppData)) {
        for (const ItemT& item : m_items.GetItems()) {
            if (IsShown(item) && (item.m_uFlags & ADF_Selectable) != 0 && item.m_uCount > 0) {
                toPlaces(m_items.GetPoints(item));
                // A closed line counts as an area, so a tap inside it takes it too.
                tap.Consider(IsPointItem(item)      ? RK_Point
                             : IsFace(item, places) ? RK_Area
                                                    : RK_Line,
                             places, {nullptr, OT_AppData, static_cast<unsigned>(item.m_iId)});
            }
        }
    }
    return ChooseFrom(tap.GetNearest());
}

/// What was drawn last. Where several points of the jobs stand at one place, each tap takes the next one.
std::optional<ObjectKeyC> GeospatialViewCtrlC::ImplT::ChooseFrom(std::span<const ObjectKeyC> atOnePlace) const
{
    if (atOnePlace.empty()) {
        return std::nullopt;
    }
    const ObjectKeyC& last = atOnePlace.back();
    if (last.type != OT_Point || m_selection.GetMultiSelectionMode() || m_selection.GetItemCount() == 0) {
        return last;
    }
    // With A, B and C at one place and C drawn last, taps take C, B, A and then C again. If the
    // selected object is not among them, the round starts at the last.
    const auto chosen = std::ranges::find(atOnePlace, m_selection.GetItem(0).GetKey());
    return chosen == atOnePlace.end() || chosen == atOnePlace.begin() ? last : *std::prev(chosen);
}

bool GeospatialViewCtrlC::ImplT::CanTap(const ObjectKeyC& object) const
{
    if (!m_selection.IsSelectable(object.type)) {
        return false;
    }
    if (object.type == OT_AppData) {
        const ItemT* item = m_items.Find(static_cast<int>(object.id));
        return item != nullptr && IsShown(*item) && (item->m_uFlags & ADF_Selectable) != 0;
    }
    bool isThere = false;
    m_objects.ForEachDrawn([&](const MapObjectC& drawn) { isThere = isThere || drawn.key == object; });
    return isThere && ShowsJobs();
}

void GeospatialViewCtrlC::ImplT::CloseMenu()
{
    // The revision rises only if the menu was open.
    m_uRevision += std::exchange(m_bMenuOpen, false) ? 1 : 0;
}

void GeospatialViewCtrlC::ImplT::TellShown(OBS::SubjectC& drawn)
{
    // A handler of the first notice may destroy this object. The local copy can still be asked
    // afterwards, and when it has expired, neither a member nor drawn is touched.
    const std::weak_ptr<bool> alive = m_pAlive;
    m_shown.Notify(0, m_view);
    if (!alive.expired()) {
        drawn.Notify(0, m_view);
    }
}

}  // namespace GSV
