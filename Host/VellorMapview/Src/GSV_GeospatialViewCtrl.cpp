#include "GSV_GeospatialViewCtrl.h"

#include "GMP_Undefined.h"
#include "GSV_ContextMenuCommand.h"
#include "GSV_Drawing.h"
#include "GSV_ItemStore.h"
#include "GSV_JobObjects.h"
#include "GSV_MapWindow.h"
#include "GSV_NavigationViewManager.h"
#include "GSV_TargetDataProvider.h"
#include "ODM_DbDatabase.h"
#include "OBS_Observer.h"

#include <nlohmann/json.hpp>

#include <bit>
#include <set>

namespace GSV {
namespace {

constexpr std::size_t MOST_MARKS = 50000;
constexpr double TAP_PIXELS = 12.0;
constexpr int TARGET_SYMBOL = SYM_Target;

/// Plan, navigation and stake view show the same.
GeospatialViewTypeT GetLayer(GeospatialViewTypeT view)
{
    return view == VT_Camera || view == VT_CrossSection || view == VT_Centreline ? view : VT_Plan;
}

double DistanceToStretch(const PlaneT& place, const PlaneT& a, const PlaneT& b)
{
    const double h = b.h - a.h;
    const double v = b.v - a.v;
    const double squared = h * h + v * v;
    const double along =
        squared > 0.0 ? std::clamp(((place.h - a.h) * h + (place.v - a.v) * v) / squared, 0.0, 1.0) : 0.0;
    return std::hypot(a.h + along * h - place.h, a.v + along * v - place.v);
}

/// Infinite for nothing at all.
double DistanceToLine(const PlaneT& place, std::span<const PlaneT> points)
{
    double nearest = std::numeric_limits<double>::infinity();
    for (std::size_t i = 1; i < points.size(); ++i) {
        if (!points[i - 1].IsEmpty() && !points[i].IsEmpty()) {
            nearest = std::min(nearest, DistanceToStretch(place, points[i - 1], points[i]));
        }
    }
    return nearest;
}

bool IsInside(const PlaneT& place, std::span<const PlaneT> outline)
{
    bool inside = false;
    for (std::size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++) {
        const PlaneT& a = outline[i];
        const PlaneT& b = outline[j];
        if ((a.v > place.v) != (b.v > place.v) && place.h < (b.h - a.h) * (place.v - a.v) / (b.v - a.v) + a.h) {
            inside = !inside;
        }
    }
    return inside;
}

bool IsPoint(const ItemT& item) { return item.m_kind == ItemKindT::Point || item.m_kind == ItemKindT::Symbol; }

AppDataKindT GetKind(const ItemT& item)
{
    switch (item.m_kind) {
        case ItemKindT::Point:
        case ItemKindT::Symbol:
            return ADK_Point;
        case ItemKindT::Line:
        case ItemKindT::Segment:
            return ADK_Line;
        case ItemKindT::Polyline:
            return ADK_Polyline;
        default:
            return ADK_Arrow;
    }
}

}  // namespace

struct GeospatialViewCtrlC::ImplT {
    struct MenuItemT {
        std::shared_ptr<ContextMenuCommandI> m_pCommand;
        StringC m_strText;
        int m_iId;
        int m_iParentId;
    };

    ItemStoreC m_items;
    AppDataManagerC m_plan{m_items, VT_Plan};
    AppDataManagerC m_camera{m_items, VT_Camera};
    AppDataManagerC m_crossSection{m_items, VT_CrossSection};
    AppDataManagerC m_centreline{m_items, VT_Centreline};
    SelectionC m_selection{[this](int id) {
        const ItemT* item = m_items.Find(id);
        return item != nullptr ? GetKind(*item) : ADK_Point;
    }};
    NavigationViewManagerC m_navigation;
    OBS::ObserverC m_navigationObserver{[this](int, int) { ++m_uRevision; }};
    std::shared_ptr<TargetDataProviderC> m_pTarget;

    std::optional<ABL::JobHelperRefC> m_job;  ///< asked anew each time, because it may open later
    JobObjectsC m_objects;

    std::set<GeospatialViewTypeT> m_offered{VT_Plan};
    GeospatialViewTypeT m_view = VT_Plan;
    std::map<GeospatialViewTypeT, BoxT> m_windows;  ///< of the views that were fitted or zoomed
    MapWindowC m_drawn{BoxT(), 800, 600};
    double m_dBase = 0.0;  ///< lowest height on the map

    int m_iMapKind = 0;
    bool m_bAllLayers = false;
    StringC m_strInfo;
    bool m_bInfo = false;
    StringC m_strIcon;
    bool m_bIcon = false;

    std::vector<MenuItemT> m_menu;
    bool m_bMenuOpen = false;
    CoordPntC m_menuPlace;

    OBS::SubjectC m_shown;
    OBS::SubjectC m_hidden;
    unsigned m_uRevision = 0;
    std::shared_ptr<bool> m_pAlive = std::make_shared<bool>(true);

    ImplT() { m_navigationObserver.Attach(m_navigation.GetStakeCalculator()->GetSubject()); }

    PlaneT Place(const PlacedT& point) const
    {
        return ToPlane(m_view, point.north, point.east, point.height, m_dBase);
    }
    PlaneT Place(const CoordPntC& point) const
    {
        return ToPlane(m_view, point.GetNorthing(), point.GetEasting(), point.GetHeight(), m_dBase);
    }

    bool IsShown(const ItemT& item) const
    {
        return item.m_kind != ItemKindT::Removed && item.m_uLayer == GetLayer(m_view);
    }
    /// Job objects belong to the plan views.
    bool ShowsJobs() const { return GetLayer(m_view) == VT_Plan; }

    void Update()
    {
        if (m_job) {
            ODM::DbDatabaseC* database = m_job->GetDatabase();
            m_objects.m_jobs = database != nullptr ? JobVecT{database} : JobVecT();
        }
        const bool haveObjectsChanged = m_objects.Update();
        if (m_view == VT_Orbital || haveObjectsChanged) {
            m_dBase = GetLowestHeight();
        }
        m_selection.Forget([this](const ObjectKeyC& key) {
            return key.type == OT_AppData && m_items.Find(static_cast<int>(key.id)) == nullptr;
        });
    }

    double GetLowestHeight() const
    {
        double lowest = std::numeric_limits<double>::infinity();
        m_objects.ForEachDrawn([&lowest](const MapObjectC& object) {
            for (std::size_t i = 0; i < object.points.size(); ++i) {
                if (object.points[i].GetHeight() < lowest) {
                    lowest = object.points[i].GetHeight();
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
        return std::isfinite(lowest) ? lowest : 0.0;
    }

    void AddItems(BoxT& box) const
    {
        for (const ItemT& item : m_items.GetItems()) {
            if (IsShown(item) && (item.m_uFlags & ADF_NoFit) == 0) {
                for (const PlacedT& point : m_items.GetPoints(item)) {
                    box.Add(Place(point));
                }
            }
        }
    }

    template <class FilterT>
    void AddObjects(BoxT& box, FilterT&& isWanted) const
    {
        if (ShowsJobs()) {
            m_objects.ForEachDrawn([&](const MapObjectC& object) {
                if (isWanted(object)) {
                    for (std::size_t i = 0; i < object.points.size(); ++i) {
                        box.Add(Place(object.points[i]));
                    }
                }
            });
        }
    }

    BoxT GetWhole() const
    {
        BoxT box;
        AddItems(box);
        AddObjects(box, [](const MapObjectC&) { return true; });
        return box;
    }

    BoxT& GetWindow()
    {
        const auto found = m_windows.find(m_view);
        return found != m_windows.end() ? found->second : m_windows[m_view] = GetWhole();
    }

    void DrawObjects(DrawingC& drawing) const;
    void DrawItems(DrawingC& drawing) const;
    void DrawItem(DrawingC& drawing, int id, const ItemT& item, std::vector<PlaneT>& places) const;
    void DrawDirection(DrawingC& drawing, int id, const ItemT& item) const;
    void DrawSelection(DrawingC& drawing) const;
    void DrawTarget(DrawingC& drawing);

    template <class PointsT>
    void ToPixels(const PointsT& points, std::vector<PlaneT>& places) const
    {
        places.clear();
        for (std::size_t i = 0; i < points.size(); ++i) {
            places.push_back(m_drawn.ToPixel(Place(points[i])));
        }
    }

    std::optional<ObjectKeyC> FindTapped(double horizontal, double vertical) const;
    bool CanTap(const ObjectKeyC& object) const;
    nlohmann::json DescribeNavigation();
    nlohmann::json DescribeItem(int id, const ItemT& item) const;
    unsigned GetJobIndex(ODM::DbDatabaseC* job) const;

    /// False when a handler has ended the map meanwhile.
    bool Notify(OBS::SubjectC& subject)
    {
        const std::weak_ptr<bool> alive = m_pAlive;
        subject.Notify(0, m_view);
        return !alive.expired();
    }
};

void GeospatialViewCtrlC::ImplT::DrawObjects(DrawingC& drawing) const
{
    constexpr std::size_t mostNames = 400;
    if (!ShowsJobs()) {
        return;
    }
    std::vector<PlaneT> places;
    std::vector<const MapObjectC*> points;
    std::vector<MarkT> marks;
    m_objects.ForEachDrawn([&](const MapObjectC& object) {
        if (object.key.type == OT_Point) {
            const PlaneT place = m_drawn.ToPixel(object.points.size() > 0 ? Place(object.points[0]) : PlaneT());
            if (place.h >= 0.0 && place.h <= m_drawn.GetWidth() && place.v >= 0.0 && place.v <= m_drawn.GetHeight()) {
                marks.push_back({static_cast<std::int16_t>(place.h), static_cast<std::int16_t>(place.v),
                                 static_cast<std::uint32_t>(points.size())});
                points.push_back(&object);
            }
            return;
        }
        ToPixels(object.points, places);
        const char* colour = object.key.type == OT_RoadElement ? "#a05020"
                             : object.key.type == OT_Area      ? "#408040"
                             : object.key.type == OT_Ifc       ? "#708090"
                                                               : "#2060a0";
        drawing.AddLine(places, {colour, m_objects.m_active.contains(object.key) ? 4 : 1, LS_Solid});
    });
    ThinOut(marks, static_cast<int>(m_drawn.GetWidth()), static_cast<int>(m_drawn.GetHeight()), MOST_MARKS);
    for (const MarkT& mark : marks) {
        const MapObjectC& point = *points[mark.m_uIndex];
        const PlaneT place = m_drawn.ToPixel(Place(point.points[0]));
        drawing.AddDot(place, 5, "#303030");
        if (marks.size() <= mostNames) {
            drawing.AddText(place, point.name.ToUtf8());
        }
    }
}

void GeospatialViewCtrlC::ImplT::DrawItem(DrawingC& drawing, int id, const ItemT& item,
                                          std::vector<PlaneT>& places) const
{
    ToPixels(m_items.GetPoints(item), places);
    const StrokeT stroke{m_items.GetColour(item), 2, item.m_uLineStyle};
    switch (item.m_kind) {
        case ItemKindT::Point:
            drawing.AddDot(places[0], item.m_iForm, stroke.m_colour);
            break;
        case ItemKindT::Symbol:
            drawing.AddSymbol(places[0], item.m_iForm);
            break;
        case ItemKindT::Arrow:
            if (places.size() >= 2) {
                drawing.AddArrow(places[0], places[1], stroke, item.m_iForm == 6);
            }
            break;
        default:
            drawing.AddLine(places, stroke);
    }
    if (const StringC* label = m_items.GetLabel(id)) {
        drawing.AddText(places[IsPoint(item) ? 0 : places.size() / 2], label->ToUtf8());
    }
}

void GeospatialViewCtrlC::ImplT::DrawDirection(DrawingC& drawing, int id, const ItemT& item) const
{
    const FollowedT* followed = m_items.GetFollowed(id);
    std::vector<PlaneT> places;
    if (followed->m_object.job == nullptr) {
        if (const ItemT* line = m_items.Find(followed->m_iItem)) {
            ToPixels(m_items.GetPoints(*line), places);
        }
    } else {
        m_objects.ForEachDrawn([&](const MapObjectC& object) {
            if (object.key.job == followed->m_object.job && object.key.id == followed->m_object.id) {
                ToPixels(object.points, places);
            }
        });
    }
    if (places.size() >= 2) {
        const std::size_t middle = places.size() / 2;
        const PlaneT from = places[middle - 1];
        const PlaneT to = places[middle];
        const PlaneT centre{(from.h + to.h) / 2.0, (from.v + to.v) / 2.0};
        const double length = std::hypot(to.h - from.h, to.v - from.v);
        if (length > 0.0) {
            const double step = followed->m_dSize * 6.0 / length;
            drawing.AddArrow(centre, {centre.h + (to.h - from.h) * step, centre.v + (to.v - from.v) * step},
                             {m_items.GetColour(item), 2, item.m_uLineStyle}, false);
        }
    }
}

void GeospatialViewCtrlC::ImplT::DrawItems(DrawingC& drawing) const
{
    const int width = static_cast<int>(m_drawn.GetWidth());
    const int height = static_cast<int>(m_drawn.GetHeight());
    const std::vector<ItemT>& items = m_items.GetItems();

    std::vector<MarkT> marks;
    for (std::uint32_t index = 0; index < items.size(); ++index) {
        const ItemT& item = items[index];
        if (!IsShown(item)) {
            continue;
        }
        if (item.m_kind == ItemKindT::DirectionArrow) {
            marks.push_back({0, 0, index});
            continue;
        }
        BoxT box;
        for (const PlacedT& point : m_items.GetPoints(item)) {
            box.Add(m_drawn.ToPixel(Place(point)));
        }
        if (!box.IsEmpty() && box.h1 >= 0.0 && box.h0 <= width && box.v1 >= 0.0 && box.v0 <= height) {
            marks.push_back({static_cast<std::int16_t>(std::clamp((box.h0 + box.h1) / 2.0, 0.0, double(width))),
                             static_cast<std::int16_t>(std::clamp((box.v0 + box.v1) / 2.0, 0.0, double(height))),
                             index});
        }
    }
    ThinOut(marks, width, height, MOST_MARKS);

    std::vector<PlaneT> places;
    for (const MarkT& mark : marks) {
        const ItemT& item = items[mark.m_uIndex];
        const int id = m_items.GetFirstId() + static_cast<int>(mark.m_uIndex);
        if (item.m_kind == ItemKindT::DirectionArrow) {
            DrawDirection(drawing, id, item);
        } else {
            DrawItem(drawing, id, item, places);
        }
    }
}

void GeospatialViewCtrlC::ImplT::DrawSelection(DrawingC& drawing) const
{
    const StrokeT highlight{"#ff9000", 5, LS_Solid};
    std::vector<PlaneT> places;
    const auto mark = [&](bool isPoint) {
        if (isPoint && !places.empty()) {
            const PlaneT& at = places[0];
            const PlaneT frame[] = {{at.h - 11, at.v - 11}, {at.h + 11, at.v - 11}, {at.h + 11, at.v + 11},
                                    {at.h - 11, at.v + 11}, {at.h - 11, at.v - 11}};
            drawing.AddLine(frame, {highlight.m_colour, 3, LS_Solid});
        } else {
            drawing.AddLine(places, highlight);
        }
    };
    std::unordered_set<ObjectKeyC> selected;
    for (unsigned i = 0; i < m_selection.GetItemCount(); ++i) {
        const ObjectKeyC key = m_selection.GetItem(i).GetKey();
        const ItemT* item = key.type == OT_AppData ? m_items.Find(static_cast<int>(key.id)) : nullptr;
        if (item != nullptr && IsShown(*item)) {
            ToPixels(m_items.GetPoints(*item), places);
            mark(IsPoint(*item));
        } else if (item == nullptr) {
            selected.insert(key);
        }
    }
    if (!selected.empty() && ShowsJobs()) {
        m_objects.ForEachDrawn([&](const MapObjectC& object) {
            if (selected.contains(object.key)) {
                ToPixels(object.points, places);
                mark(object.key.type == OT_Point);
            }
        });
    }
}

void GeospatialViewCtrlC::ImplT::DrawTarget(DrawingC& drawing)
{
    if (m_pTarget != nullptr) {
        SDI::PositionC target;
        m_pTarget->SetRequest(m_view);
        if (m_pTarget->GetTargetData(target)) {
            const PlaneT place = m_drawn.ToPixel(Place(CoordPntC(target.GetCoordinates())));
            if (!place.IsEmpty()) {
                drawing.AddSymbol(place, TARGET_SYMBOL);
            }
        }
    }
}

std::optional<ObjectKeyC> GeospatialViewCtrlC::ImplT::FindTapped(double horizontal, double vertical) const
{
    const PlaneT place{horizontal, vertical};
    const double reach = TAP_PIXELS / m_drawn.GetScale();

    struct CandidateT {
        int m_iRank = 3;  ///< point, line, area
        double m_dDistance = 0.0;
        ObjectKeyC m_key;
    } best;
    // The later one wins a tie: first the job's objects, then the application's items, each in the order drawn.
    const auto consider = [&](int rank, double distance, const ObjectKeyC& key) {
        if (distance <= reach && (rank < best.m_iRank || (rank == best.m_iRank && distance <= best.m_dDistance))) {
            best = {rank, distance, key};
        }
    };

    std::vector<PlaneT> places;
    const auto toPlaces = [&](const auto& points) {
        places.clear();
        for (std::size_t i = 0; i < points.size(); ++i) {
            places.push_back(Place(points[i]));
        }
    };
    if (ShowsJobs()) {
        m_objects.ForEachDrawn([&](const MapObjectC& object) {
            if (!m_selection.IsSelectable(object.key.type) || object.points.size() == 0) {
                return;
            }
            toPlaces(object.points);
            const ObjectTypeT type = object.key.type;
            if (type == OT_Point) {
                consider(0, std::hypot(places[0].h - place.h, places[0].v - place.v), object.key);
            } else if (type == OT_Area || type == OT_Ifc) {
                consider(2, IsInside(place, places) ? 0.0 : DistanceToLine(place, places), object.key);
            } else {
                consider(1, DistanceToLine(place, places), object.key);
            }
        });
    }
    if (m_selection.IsSelectable(OT_AppData)) {
        unsigned id = static_cast<unsigned>(m_items.GetFirstId());
        for (const ItemT& item : m_items.GetItems()) {
            if (IsShown(item) && (item.m_uFlags & ADF_Selectable) != 0 && item.m_uCount > 0) {
                toPlaces(m_items.GetPoints(item));
                if (IsPoint(item)) {
                    consider(0, std::hypot(places[0].h - place.h, places[0].v - place.v), {nullptr, OT_AppData, id});
                } else {
                    consider(1, DistanceToLine(place, places), {nullptr, OT_AppData, id});
                }
            }
            ++id;
        }
    }
    return best.m_iRank < 3 ? std::optional(best.m_key) : std::nullopt;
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
    return isThere;
}

GeospatialViewCtrlC::GeospatialViewCtrlC() : m_pImpl(std::make_unique<ImplT>()) {}

GeospatialViewCtrlC::~GeospatialViewCtrlC() = default;

void GeospatialViewCtrlC::OfferViewType(GeospatialViewTypeT view, int)
{
    m_pImpl->m_offered.insert(view);
    ++m_pImpl->m_uRevision;
}

GeospatialViewTypeT GeospatialViewCtrlC::GetViewType() const { return m_pImpl->m_view; }

void GeospatialViewCtrlC::SetMapKind(int kind) { m_pImpl->m_iMapKind = kind; }

int GeospatialViewCtrlC::GetMapKind() const { return m_pImpl->m_iMapKind; }

void GeospatialViewCtrlC::SetJob(const ABL::JobHelperRefC& job)
{
    m_pImpl->m_job = job;
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::SetJobs(const JobVecT& jobs)
{
    m_pImpl->m_job.reset();
    m_pImpl->m_objects.m_jobs = jobs;
    std::erase(m_pImpl->m_objects.m_jobs, nullptr);
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::SetDesignJobs(const JobVecT& jobs)
{
    m_pImpl->m_objects.m_designJobs = jobs;
    std::erase(m_pImpl->m_objects.m_designJobs, nullptr);
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::SetLayerIds(const std::vector<unsigned>& layers)
{
    m_pImpl->m_objects.m_layers = layers;
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::SetObjects(const ObjectVecT& objects)
{
    m_pImpl->m_objects.m_only = {objects.begin(), objects.end()};
    if (objects.empty()) {
        m_pImpl->m_objects.m_only.insert(ObjectKeyC());  // no object has this key
    }
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::SetObjectTypes(const ObjectTypeSetC& types)
{
    std::vector<ObjectTypeT>& shown = m_pImpl->m_objects.m_types;
    shown = {OT_None};
    for (int type = 0; type < OT_None; ++type) {
        if (types.Contains(static_cast<ObjectTypeT>(type))) {
            shown.push_back(static_cast<ObjectTypeT>(type));
        }
    }
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::ShowAllObjects()
{
    m_pImpl->m_objects.m_only.clear();
    m_pImpl->m_objects.m_types.clear();
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::SetHiddenObjects(const ObjectVecT& objects)
{
    m_pImpl->m_objects.m_hidden = {objects.begin(), objects.end()};
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::SetActiveObjects(const ObjectVecT& objects)
{
    m_pImpl->m_objects.m_active = {objects.begin(), objects.end()};
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::Fit(const JobVecT& jobs, bool)
{
    ImplT& impl = *m_pImpl;
    impl.Update();
    BoxT box;
    if (jobs.empty()) {
        impl.AddItems(box);
    } else {
        impl.AddObjects(box, [&jobs](const MapObjectC& object) {
            return std::ranges::find(jobs, object.key.job) != jobs.end();
        });
    }
    if (!box.IsEmpty()) {
        impl.m_windows[impl.m_view] = box;
        ++impl.m_uRevision;
    }
}

void GeospatialViewCtrlC::ZoomAll()
{
    m_pImpl->Update();
    if (const BoxT box = m_pImpl->GetWhole(); !box.IsEmpty()) {
        m_pImpl->m_windows[m_pImpl->m_view] = box;
        ++m_pImpl->m_uRevision;
    }
}

bool GeospatialViewCtrlC::AreAllXSectionLayersVisible() const { return m_pImpl->m_bAllLayers; }

bool GeospatialViewCtrlC::IsObjectTypeShown(ObjectTypeT type) const
{
    return (m_pImpl->m_objects.m_uOffTypes >> type & 1U) == 0;
}

const char* GeospatialViewCtrlC::GetEdgeColour() const { return "#a05020"; }

AppDataManagerC* GeospatialViewCtrlC::CreateAppDataManager(std::initializer_list<ViewRecordC> views)
{
    return GetAppDataManager(views.size() > 0 ? views.begin()->view : VT_Plan);
}

AppDataManagerC* GeospatialViewCtrlC::GetAppDataManager(int view) const
{
    switch (view) {
        case VT_Plan:
        case VT_Orbital:
        case VT_Navigation:
        case VT_Stake:
            return &m_pImpl->m_plan;
        case VT_Camera:
            return &m_pImpl->m_camera;
        case VT_CrossSection:
            return &m_pImpl->m_crossSection;
        case VT_Centreline:
            return &m_pImpl->m_centreline;
        default:
            return nullptr;
    }
}

void GeospatialViewCtrlC::ClearAppData() { m_pImpl->m_items.ClearAll(); }

void GeospatialViewCtrlC::SetInfoText(const StringC& text)
{
    m_pImpl->m_strInfo = text;
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::ShowInfoText(bool show)
{
    m_pImpl->m_bInfo = show;
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::SetIcon(const StringC& image)
{
    m_pImpl->m_strIcon = image;
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::ShowIcon(bool show)
{
    m_pImpl->m_bIcon = show;
    ++m_pImpl->m_uRevision;
}

SelectionC* GeospatialViewCtrlC::GetSelection() const { return &m_pImpl->m_selection; }

NavigationViewManagerC* GeospatialViewCtrlC::GetNavigationViewManager() const { return &m_pImpl->m_navigation; }

void GeospatialViewCtrlC::SetTargetDataProvider(std::shared_ptr<TargetDataProviderC> provider)
{
    m_pImpl->m_pTarget = std::move(provider);
    ++m_pImpl->m_uRevision;
}

bool GeospatialViewCtrlC::AddContextMenuItem(ContextMenuCommandI* command, const StringC& text, int id, int parentId)
{
    std::vector<ImplT::MenuItemT>& menu = m_pImpl->m_menu;
    const auto isParent = [parentId](const ImplT::MenuItemT& item) {
        return item.m_pCommand == nullptr && !item.m_strText.IsEmpty() && item.m_iId == parentId;
    };
    if (parentId != -1 && std::ranges::none_of(menu, isParent)) {
        return false;
    }
    menu.push_back({std::shared_ptr<ContextMenuCommandI>(command), text, id, parentId});
    return true;
}

CoordPntC GeospatialViewCtrlC::GetMenuPlace() const { return m_pImpl->m_menuPlace; }

OBS::SubjectC* GeospatialViewCtrlC::GetShownSubject() { return &m_pImpl->m_shown; }

OBS::SubjectC* GeospatialViewCtrlC::GetHiddenSubject() { return &m_pImpl->m_hidden; }

void GeospatialViewCtrlC::OnShow()
{
    ++m_pImpl->m_uRevision;
    m_pImpl->Update();
    if (m_pImpl->Notify(m_pImpl->m_shown)) {
        m_pImpl->Notify(*GetSubject());
    }
}

void GeospatialViewCtrlC::OnHide()
{
    m_pImpl->m_bMenuOpen = false;
    m_pImpl->Notify(m_pImpl->m_hidden);
}

std::string GeospatialViewCtrlC::GetSvg(int width, int height)
{
    ImplT& impl = *m_pImpl;
    impl.Update();
    const auto window = impl.m_windows.find(impl.m_view);
    impl.m_drawn = MapWindowC(window != impl.m_windows.end() ? window->second : impl.GetWhole(),
                              std::clamp(width, 50, 4000), std::clamp(height, 50, 4000));
    DrawingC drawing(impl.m_drawn);
    impl.DrawObjects(drawing);
    impl.DrawItems(drawing);
    impl.DrawSelection(drawing);
    impl.DrawTarget(drawing);
    return drawing.Finish();
}

unsigned GeospatialViewCtrlC::GetRevision() const
{
    const ImplT& impl = *m_pImpl;
    unsigned revision = impl.m_uRevision + impl.m_items.GetRevision() + impl.m_selection.GetRevision();
    const auto mix = [&revision](unsigned value) { revision = revision * 16777619U + value; };

    JobVecT jobs = impl.m_job ? JobVecT{impl.m_job->GetDatabase()} : impl.m_objects.m_jobs;
    jobs.insert(jobs.end(), impl.m_objects.m_designJobs.begin(), impl.m_objects.m_designJobs.end());
    jobs.push_back(nullptr);
    for (const MapFeedI* feed : MapFeedI::GetFeeds()) {
        for (ODM::DbDatabaseC* job : jobs) {
            mix(feed->GetRevision(job));
        }
    }
    // The target moves without telling anybody.
    SDI::PositionC target;
    if (impl.m_pTarget != nullptr && impl.m_pTarget->GetTargetData(target)) {
        mix(static_cast<unsigned>(std::bit_cast<std::uint64_t>(target.GetNorthing()) >> 16));
        mix(static_cast<unsigned>(std::bit_cast<std::uint64_t>(target.GetEasting()) >> 16));
    }
    return revision;
}

bool GeospatialViewCtrlC::Tap(double horizontal, double vertical)
{
    m_pImpl->Update();
    const auto tapped = m_pImpl->FindTapped(horizontal, vertical);
    if (!tapped) {
        return false;
    }
    m_pImpl->m_selection.Tap(*tapped);
    return true;
}

bool GeospatialViewCtrlC::Tap(const ObjectKeyC& object)
{
    m_pImpl->Update();
    if (!m_pImpl->CanTap(object)) {
        return false;
    }
    m_pImpl->m_selection.Tap(object);
    return true;
}

std::vector<MenuEntryC> GeospatialViewCtrlC::OpenContextMenu(double horizontal, double vertical)
{
    ImplT& impl = *m_pImpl;
    impl.m_menuPlace = impl.ShowsJobs() ? CoordPntC(vertical, horizontal, GMP::UNDEFINED)
                                        : CoordPntC(0.0, horizontal, vertical);
    std::vector<MenuEntryC> entries;
    for (const ImplT::MenuItemT& item : impl.m_menu) {
        if (item.m_pCommand != nullptr) {
            item.m_pCommand->SetGsvCtrl(this);
        }
        entries.push_back({item.m_strText, item.m_iId, item.m_iParentId,
                           item.m_pCommand == nullptr || item.m_pCommand->CanExecute()});
    }
    impl.m_bMenuOpen = !entries.empty();
    ++impl.m_uRevision;
    return entries;
}

bool GeospatialViewCtrlC::ChooseMenuEntry(unsigned index)
{
    ImplT& impl = *m_pImpl;
    if (!impl.m_bMenuOpen || index >= impl.m_menu.size()) {
        return false;
    }
    // Holds the command, whose execution may end the map.
    const std::shared_ptr<ContextMenuCommandI> command = impl.m_menu[index].m_pCommand;
    if (command == nullptr || !command->CanExecute()) {
        return false;
    }
    impl.m_bMenuOpen = false;
    ++impl.m_uRevision;
    return command->Execute();
}

void GeospatialViewCtrlC::ShowView(GeospatialViewTypeT view)
{
    ImplT& impl = *m_pImpl;
    if (view != impl.m_view) {
        impl.m_view = view;
        ++impl.m_uRevision;
        if (impl.Notify(impl.m_shown)) {
            impl.Notify(*GetSubject());
        }
    }
}

void GeospatialViewCtrlC::Zoom(double factor, double horizontal, double vertical)
{
    if (factor > 0.0 && std::isfinite(factor)) {
        BoxT& box = m_pImpl->GetWindow();
        box.h0 = horizontal + (box.h0 - horizontal) / factor;
        box.h1 = horizontal + (box.h1 - horizontal) / factor;
        box.v0 = vertical + (box.v0 - vertical) / factor;
        box.v1 = vertical + (box.v1 - vertical) / factor;
        ++m_pImpl->m_uRevision;
    }
}

void GeospatialViewCtrlC::Pan(double horizontal, double vertical)
{
    BoxT& box = m_pImpl->GetWindow();
    box.h0 += horizontal, box.h1 += horizontal;
    box.v0 += vertical, box.v1 += vertical;
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::ShowObjectType(ObjectTypeT type, bool show)
{
    const unsigned bit = 1U << type;
    unsigned& off = m_pImpl->m_objects.m_uOffTypes;
    off = show ? off & ~bit : off | bit;
    ++m_pImpl->m_uRevision;
    m_pImpl->Notify(m_pImpl->m_shown);
}

void GeospatialViewCtrlC::ShowAllXSectionLayers(bool show)
{
    m_pImpl->m_bAllLayers = show;
    ++m_pImpl->m_uRevision;
    m_pImpl->Notify(m_pImpl->m_shown);
}

// State and calls as JSON.

unsigned GeospatialViewCtrlC::ImplT::GetJobIndex(ODM::DbDatabaseC* job) const
{
    const auto found = std::ranges::find(m_objects.m_jobs, job);
    return static_cast<unsigned>(found - m_objects.m_jobs.begin());
}

nlohmann::json GeospatialViewCtrlC::ImplT::DescribeNavigation()
{
    const MAT::StakeCalculatorC& calculator = *m_navigation.GetStakeCalculator();
    nlohmann::json values = nlohmann::json::object();
    if (!calculator.IsEnabled()) {
        return values;
    }
    const auto add = [&values](const char* name, const MAT::StakeCalculatorC::ValueT& value) {
        if (value.valid && !GMP::IsNAN(value.value)) {
            values[name] = value.value;
        }
    };
    const auto& result = m_navigation.GetStakeCalculator()->GetResult();
    add("forward", result.goInOut);
    add("right", result.goLeftRight);
    add("distance", result.goDistance);
    add("turn", result.turnLeftRight);
    add("station", result.station);
    add("chainageDifference", result.chainageDifference);
    add("offsetDifference", result.offsetDifference);

    const MAT::StakeDeltaC& deltas = calculator.GetDeltas();
    double value = 0.0;
    if (deltas.GetDeltaNorthing(value)) {
        values["north"] = value;
    }
    if (deltas.GetDeltaEasting(value)) {
        values["east"] = value;
    }
    if (deltas.GetDeltaHeight(value)) {
        values["height"] = value;
    }
    return values;
}

nlohmann::json GeospatialViewCtrlC::ImplT::DescribeItem(int id, const ItemT& item) const
{
    nlohmann::json points = nlohmann::json::array();
    for (const PlacedT& point : m_items.GetPoints(item)) {
        // An undefined coordinate becomes null.
        points.push_back({point.north, point.east, point.height});
    }
    nlohmann::json described = {{"id", id},
                                {"view", item.m_uLayer},
                                {"kind", GetKind(item)},
                                {"points", points},
                                {"colour", m_items.GetColour(item)},
                                {"flags", item.m_uFlags}};
    if (item.m_kind == ItemKindT::Symbol) {
        described["symbol"] = item.m_iForm;
    }
    if (const StringC* label = m_items.GetLabel(id)) {
        described["label"] = label->ToUtf8();
    }
    return described;
}

std::string GeospatialViewCtrlC::GetJson(int firstItem, int count)
{
    ImplT& impl = *m_pImpl;
    impl.Update();

    nlohmann::json state;
    state["view"] = impl.m_view;
    state["views"] = nlohmann::json::array();
    for (const GeospatialViewTypeT view : impl.m_offered) {
        if (view != VT_Camera) {
            state["views"].push_back(view);
        }
    }
    state["window"] = {{"left", impl.m_drawn.GetLeft()}, {"top", impl.m_drawn.GetTop()}, {"scale", impl.m_drawn.GetScale()}};
    state["jobs"] = nlohmann::json::array();
    for (const ODM::DbDatabaseC* job : impl.m_objects.m_jobs) {
        state["jobs"].push_back(job->GetJobName().ToUtf8());
    }
    const auto describeKey = [&impl](const ObjectKeyC& key) {
        nlohmann::json described = {{"type", key.type}, {"id", key.id}};
        if (key.job != nullptr) {
            described["job"] = impl.GetJobIndex(key.job);
        }
        return described;
    };
    const auto describeKeys = [&](const auto& keys) {
        nlohmann::json described = nlohmann::json::array();
        for (const ObjectKeyC& key : keys) {
            described.push_back(describeKey(key));
        }
        return described;
    };
    state["hidden"] = describeKeys(impl.m_objects.m_hidden);
    state["active"] = describeKeys(impl.m_objects.m_active);
    state["selection"] = nlohmann::json::array();
    for (unsigned i = 0; i < impl.m_selection.GetItemCount(); ++i) {
        const GLL::SelectionItemC item = impl.m_selection.GetItem(i);
        nlohmann::json described = describeKey(item.GetKey());
        described["name"] = item.GetName().ToUtf8();
        state["selection"].push_back(described);
    }
    if (impl.m_bMenuOpen) {
        state["menu"] = nlohmann::json::array();
        for (const ImplT::MenuItemT& item : impl.m_menu) {
            state["menu"].push_back({{"text", item.m_strText.ToUtf8()},
                                     {"id", item.m_iId},
                                     {"parent", item.m_iParentId},
                                     {"heading", item.m_pCommand == nullptr},
                                     {"enabled", item.m_pCommand == nullptr || item.m_pCommand->CanExecute()}});
        }
    }
    if (impl.m_bInfo) {
        state["info"] = impl.m_strInfo.ToUtf8();
    }
    if (impl.m_bIcon) {
        state["icon"] = impl.m_strIcon.ToUtf8();
    }
    state["navigation"] = impl.DescribeNavigation();

    state["items"] = nlohmann::json::array();
    const std::vector<ItemT>& items = impl.m_items.GetItems();
    const int first = impl.m_items.GetFirstId();
    for (int id = std::max(firstItem, first); id - first < static_cast<int>(items.size()) && count > 0; ++id) {
        const ItemT& item = items[static_cast<std::size_t>(id - first)];
        if (item.m_kind != ItemKindT::Removed) {
            state["items"].push_back(impl.DescribeItem(id, item));
            --count;
        }
    }
    return state.dump();
}

bool GeospatialViewCtrlC::Act(const std::string& call, std::string& error)
{
    const auto refuse = [&error](const char* reason) {
        error = reason;
        return false;
    };
    // [name, control, arguments ...]
    const nlohmann::json parsed = nlohmann::json::parse(call, nullptr, false);
    if (!parsed.is_array() || parsed.size() < 2 || !parsed[0].is_string()) {
        return refuse("a map takes [name, control, arguments ...]");
    }
    const std::string name = parsed[0];
    std::vector<double> numbers;
    for (std::size_t i = 2; i < parsed.size(); ++i) {
        if (parsed[i].is_number() || parsed[i].is_boolean()) {
            numbers.push_back(parsed[i].is_boolean() ? double(parsed[i].get<bool>()) : parsed[i].get<double>());
        }
    }
    const auto has = [&](const char* wanted, std::size_t count) { return name == wanted && numbers.size() == count; };
    ImplT& impl = *m_pImpl;

    if (has("Tap", 2)) {
        return Tap(numbers[0], numbers[1]) || refuse("nothing is there");
    }
    if (name == "Tap" && parsed.size() == 3 && parsed[2].is_object()) {
        const auto job = parsed[2].find("job");
        ObjectKeyC key{nullptr, static_cast<ObjectTypeT>(parsed[2].value("type", int(OT_None))),
                       parsed[2].value("id", 0U)};
        if (job != parsed[2].end() && job->is_number_unsigned() && *job < impl.m_objects.m_jobs.size()) {
            key.job = impl.m_objects.m_jobs[job->get<std::size_t>()];
        }
        return Tap(key) || refuse("this object cannot be tapped");
    }
    if (has("OpenContextMenu", 2)) {
        return !OpenContextMenu(numbers[0], numbers[1]).empty() || refuse("this map has no menu");
    }
    if (has("ChooseMenuEntry", 1)) {
        return ChooseMenuEntry(static_cast<unsigned>(numbers[0])) || refuse("this entry cannot be chosen now");
    }
    if (has("ShowView", 1)) {
        const auto view = static_cast<GeospatialViewTypeT>(static_cast<int>(numbers[0]));
        if (!impl.m_offered.contains(view)) {
            return refuse("this view is not offered");
        }
        ShowView(view);
        return true;
    }
    if (has("Zoom", 3)) {
        Zoom(numbers[0], numbers[1], numbers[2]);
        return true;
    }
    if (has("Pan", 2)) {
        Pan(numbers[0], numbers[1]);
        return true;
    }
    if (has("ZoomAll", 0)) {
        ZoomAll();
        return true;
    }
    if (has("ShowObjectType", 2) && numbers[0] >= 0 && numbers[0] < static_cast<int>(OT_None)) {
        ShowObjectType(static_cast<ObjectTypeT>(static_cast<int>(numbers[0])), numbers[1] != 0.0);
        return true;
    }
    if (has("ShowAllXSectionLayers", 1)) {
        ShowAllXSectionLayers(numbers[0] != 0.0);
        return true;
    }
    return refuse("a map does not know this call, or has other arguments for it");
}

}  // namespace GSV
