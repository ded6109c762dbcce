/*
 * Answers questions about one line in space: where a point projects onto it, where a section cuts
 * it, which point lies at a distance, and which chainage belongs to that distance. Define and
 * SetPolyline store the source, from which Rebuild derives the geometry and the chainage runs;
 * without these the queries return empty results. A query lets the geometry find spots in plan,
 * adds the height at each, and packs both into a result through Fill. Two settings act at query
 * time: whether places outside the ends count, and a shift between the chainages of the runs and
 * those the caller sees.
 */
#include "RCL_Stringline.h"

#include "ODM_DbDatabase.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbTransaction.h"
#include "RCL_ChainageRuns.h"
#include "RCL_Companion.h"
#include "RCL_ElementInfo.h"
#include "RCL_LineGeometry.h"

#include "GMAT_Constants.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <tuple>

namespace RCL {
namespace {

// Distances that miss an end by no more than this still count as on the line.
constexpr double END_TOLERANCE = 1e-7;
/// A line cut at a right angle that was built on it lies at offset 0, not at 1e-10.
constexpr double SMALLEST_OFFSET = 1e-6;

double ToFullCircle(double angle)
{
    // Adds one turn at most, which is enough for atan and atan2: -PI/2 becomes 3/2 PI.
    return angle < 0.0 ? angle + 2.0 * GMAT::PI : angle;
}

DoubleC GetRadiusOf(double curvature)
{
    constexpr double straight = 1e-10;
    // Flatter than a radius of 1e10 counts as straight and has no radius. The sign turns around: a
    // curvature of 0.01 gives -100.
    return std::abs(curvature) < straight ? DoubleC() : DoubleC(-1.0 / curvature);
}

// This overload and the next let the templates below treat plan elements, which store a length,
// and profile elements, which store an end, alike.
double GetEnd(const LineGeometryC::ElementT& element)
{
    return element.start + element.length;
}

double GetEnd(const ProfileGeometryC::ElementT& element)
{
    return element.end;
}

/// The nearest end of an element strictly on one side.
template <class ElementsT>
DoubleC FindNextEnd(const ElementsT& elements, double distance, bool ahead)
{
    // Needs elements in ascending order. Ahead, it skips those that end at or before the distance;
    // backwards, it stops after the last that starts before it.
    const auto next = std::ranges::partition_point(elements, [=](const auto& element) {
        return ahead ? !(GetEnd(element) > distance) : element.start < distance;
    });
    // Nothing lies on that side, which also covers an empty list.
    if (next == (ahead ? elements.end() : elements.begin())) {
        return {};
    }
    const auto& element = ahead ? *next : *(next - 1);
    const double start = element.start;
    const double end = GetEnd(element);
    // The near end comes first if the distance lies in a gap. With elements 0 to 10 and 15 to 30,
    // going ahead from 10 gives 15 and from 15 gives 30; going back from 15 gives 10 and from 10
    // gives 0.
    return ahead ? (start > distance ? start : end) : (end < distance ? end : start);
}

/// The element of a plan or profile on which a distance lies, by the rules of ComputePoint: at a joint the one it stood
/// on, else the one that starts there; in a gap the far side.
template <class ElementsT>
int ChooseElement(const ElementsT& elements, double distance, int standing, bool stands)
{
    // Results run from -1, before the first element, to count, beyond the last. The list must not
    // be empty.
    const int count = static_cast<int>(elements.size());
    if (stands) {
        // Clamped only to keep the access in range; for -1 and count the bounds below come from
        // the first or last element and infinity.
        const auto index = static_cast<std::size_t>(std::clamp(standing, 0, count - 1));
        const double start = standing < 0        ? -HUGE_VAL
                             : standing == count ? GetEnd(elements.back())
                                                 : elements[index].start;
        const double end = standing < 0        ? elements.front().start
                           : standing == count ? HUGE_VAL
                                               : GetEnd(elements[index]);
        // Both ends belong to the element. With 0 to 10 and 10 to 20, distance 10 stays on the
        // first if one stood there; without a standing element the search below picks the second.
        if (distance >= start && distance <= end) {
            return standing;
        }
    }
    if (distance < elements.front().start - END_TOLERANCE) {
        return -1;
    }
    if (distance > GetEnd(elements.back()) + END_TOLERANCE) {
        return count;
    }
    // The element before the first one that starts later. The max covers a distance that misses
    // the first start within the tolerance, where that would be -1.
    const auto next = std::upper_bound(elements.begin(), elements.end(), distance,
                                       [](double value, const auto& element) { return value < element.start; });
    const int found = std::max(static_cast<int>(next - elements.begin()) - 1, 0);
    const bool isInGap = found + 1 < count && distance > GetEnd(elements[static_cast<std::size_t>(found)]);
    // In the gap between 0 to 10 and 15 to 20, distance 12 first finds element 0. Coming from
    // element 0, or from nowhere, the answer is 1; coming from element 1 it is 0.
    return isInGap && !(stands && standing > found) ? found + 1 : found;
}

/// Sorts what was found along a line as callers want it: what lies on the line first, then by offset.
void SortByUse(std::vector<LineSpotT>& spots)
{
    // False sorts before true, so spots on the line lead. The distance settles equal offsets,
    // which keeps the order the same from call to call.
    std::ranges::sort(spots, {}, [](const LineSpotT& spot) {
        return std::tuple(IsOutside(spot), std::abs(spot.offset), spot.distance);
    });
}

/// A section where a gap begins or ends meets the line there, whatever rounding says.
LineSpotT LeaveEdgeOfGap(const LineGeometryC& geometry, const LineSpotT& spot)
{
    constexpr double rounding = 1e-5;
    // Looks a little ahead, then a little back, and moves only from inside a gap onto the line.
    for (const double aside : {rounding, -rounding}) {
        LineSpotT beside = geometry.GetSpot(spot.distance + aside);
        if (spot.status == EXT_InGap && beside.status == EXT_None) {
            // The place moves by the rounding, but the offset stays as it was measured for the
            // section.
            beside.offset = spot.offset;
            return beside;
        }
    }
    return spot;
}

}  // namespace

// Foot of a point on the sloping line, seen in the plane of distance and height. The height is the
// one at m_spot; m_dAbove is negative when the point lies below the line.
struct StringlineC::InclinedFootT {
    LineSpotT m_spot;
    HeightSpotT m_height;
    double m_dAbove;  ///< how far the point lies from it
};

StringlineC::StringlineC() = default;
StringlineC::StringlineC(const StringlineC& other) = default;
StringlineC& StringlineC::operator=(const StringlineC& other) = default;
StringlineC::~StringlineC() = default;

void StringlineC::Define(const StringlineSourceC& source)
{
    m_source = source;
    Rebuild();
}

bool StringlineC::SetPolyline(const GMP::RefCountPtrC<GMP::PolycurveC>& polyline)
{
    // Refused before anything changes, so the former line stays in use.
    if (polyline.IsNull() || polyline->GetSegmentCount() == 0) {
        return false;
    }
    m_source.polyline = polyline;
    // The stations belong to the elements of the former polyline; the rest of the source, such as
    // the shift, is kept.
    m_source.elementStations.clear();
    Rebuild();
    return true;
}

void StringlineC::Rebuild()
{
    // Both are dropped first, so that a failed build leaves no remains of the former line. Runs
    // exist only together with a geometry; GetChainage and GetDistance rely on this when they test
    // the runs alone.
    m_pGeometry = {};
    m_pRuns = {};
    if (m_source.polyline) {
        m_pGeometry = LineGeometryC::Create(*m_source.polyline, m_source.elementStations);
    }
    if (m_pGeometry) {
        m_pRuns = new ChainageRunsC(*m_pGeometry, m_source);
    }
}

const GMP::PolycurveC* StringlineC::GetVerticalGeometry() const
{
    const auto* line = dynamic_cast<const GMP::Polyline3DC*>(m_source.polyline.Get());
    // The pointer belongs to the polyline of the source and is no longer to be used once that is
    // replaced.
    return line != nullptr && !line->GetProfile()->IsEmpty() ? line->GetProfile() : nullptr;
}

GMP::Point3DC StringlineC::GetStartPoint() const
{
    // Goes through ComputePoint to get the height as well; a line without geometry gives an empty
    // point.
    const auto point = ComputePoint(0.0);
    return point ? point->GetPoint() : GMP::Point3DC();
}

GMP::Point3DC StringlineC::GetEndPoint() const
{
    const auto point = ComputePoint(GetLength());
    return point ? point->GetPoint() : GMP::Point3DC();
}

double StringlineC::GetLength() const
{
    return m_pGeometry ? m_pGeometry->GetLength() : GMP::UNDEFINED;
}

bool StringlineC::HasVerticalAlignment() const
{
    return m_pGeometry && !m_pGeometry->GetProfile().IsEmpty();
}

void StringlineC::Fill(LinePointC& point, const LineSpotT& spot, const HeightSpotT& height) const
{
    // With extensions off, a profile shorter than the plan leaves the rest of the line without a
    // height, while the place in plan stays valid.
    const bool isNowhere = !m_bExtensions && (height.status == EXT_BeforeStart || height.status == EXT_BeyondEnd);
    // Only the first entry is written. The second is up to the caller: a copy of the first, or the
    // inclined foot.
    LinePointC::EntryT& entry = point.m_entries[0];
    entry.m_point = GMP::Point3DC(spot.x, spot.y, isNowhere ? GMP::UNDEFINED : height.height);
    entry.m_distance = spot.distance;
    entry.m_status[ALN_Horizontal] = spot.status;
    entry.m_status[ALN_Vertical] = height.status;

    LinePointC::ShapeT& plan = point.m_shapes[ALN_Horizontal];
    // The spot's own angle is preferred; where it has none, its unit vector gives the direction.
    plan.m_direction = ToFullCircle(GMP::IsNAN(spot.direction) ? std::atan2(spot.uy, spot.ux) : spot.direction);
    plan.m_radius = GetRadiusOf(m_pGeometry->GetCurvature(spot));
    // The element is looked up only for a spot on the line. Outside the ends the line goes on
    // straight.
    plan.m_iType = spot.status == EXT_None
                       ? m_pGeometry->GetElements()[static_cast<std::size_t>(m_pGeometry->GetElement(spot))].type
                   : spot.status == EXT_InGap ? ET_Gap
                                              : ET_Straight;
    LinePointC::ShapeT& profile = point.m_shapes[ALN_Vertical];
    if (height.status != EXT_Invalid && !isNowhere) {
        profile.m_direction = ToFullCircle(std::atan(height.grade));
        profile.m_radius = height.radius;
        profile.m_iType = height.type;
    }
    const auto& elements = m_pGeometry->GetProfile().GetElements();
    if (height.status == EXT_None && !elements.empty()) {
        // Measured from the start of the profile element, not of the line: a distance of 130 on an
        // element that starts at 100 gives 30.
        point.m_distVertical = spot.distance - elements[static_cast<std::size_t>(height.element)].start;
    }
}

GMP::RefCountPtrC<Polyline3DInfoI> StringlineC::MakeInfo(const LineSpotT& spot, const HeightSpotT& height) const
{
    // The same numbering as in ChooseElement, with -1 before the line and the element count beyond
    // it, so that a later ComputePoint can go on from this info.
    const int element = spot.status == EXT_BeforeStart ? -1
                        : spot.status == EXT_BeyondEnd ? static_cast<int>(m_pGeometry->GetElements().size())
                                                       : m_pGeometry->GetElement(spot);
    return new ElementInfoC(m_pGeometry.Get(), element, spot.status, height.element, height.status);
}

unsigned StringlineC::Project(const GMP::Point3DC& point, CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>>& infos,
                              CollectionC<GMP::RefCountPtrC<Project3DResultC>>& results) const
{
    // Cleared before any return, so the caller never sees old results. Both lists are then filled
    // in step: the info at an index belongs to the result at that index.
    infos.Clear();
    results.Clear();
    if (m_pGeometry.IsNull() || point.IsEmpty()) {
        return 0;
    }
    // One buffer per thread: its memory is kept between calls and not shared with other threads.
    static thread_local std::vector<LineSpotT> feet;
    m_pGeometry->FindFeet(point.GetX(), point.GetY(), feet);
    // Makes the first result the best: on the line if there is such a foot, and with the least
    // offset.
    SortByUse(feet);
    for (const LineSpotT& foot : feet) {
        if (!m_bExtensions && (foot.status == EXT_BeforeStart || foot.status == EXT_BeyondEnd)) {
            continue;
        }
        const HeightSpotT height = m_pGeometry->GetHeight(foot);
        GMP::RefCountPtrC<Project3DResultC> result(new Project3DResultC);
        Fill(*result, foot, height);
        result->m_offsets[0] = foot.offset;
        FillInclinedFoot(*result, foot, height, point.GetZ());
        results.Add(result);
        infos.Add(MakeInfo(foot, height));
    }
    return results.GetItemCount();
}

std::optional<StringlineC::InclinedFootT> StringlineC::FindInclinedFoot(const LineSpotT& foot,
                                                                        const HeightSpotT& height,
                                                                        double pointHeight) const
{
    const double distance = m_pGeometry->FindInclinedFoot(foot, height, pointHeight);
    // No foot exists on the slope, or it falls outside the ends while extensions are off. The foot
    // in plan may still be on the line in that case.
    if (GMP::IsNAN(distance) ||
        (!m_bExtensions && !(distance >= -END_TOLERANCE && distance <= GetLength() + END_TOLERANCE))) {
        return std::nullopt;
    }
    // A spot at an unchanged distance is reused as it is instead of being looked up again.
    const LineSpotT spot = distance == foot.distance ? foot : m_pGeometry->GetSpot(distance);
    const HeightSpotT there = m_pGeometry->GetHeight(spot);
    const double along = distance - foot.distance;
    const double above = pointHeight - there.height;
    // The sideways offset plays no part. With 3 along the line and 4 up the result is 5; with 4
    // down it is -5.
    return InclinedFootT{spot, there, above < 0.0 ? -std::hypot(along, above) : std::hypot(along, above)};
}

void StringlineC::FillInclinedFoot(Project3DResultC& result, const LineSpotT& foot, const HeightSpotT& height,
                                   double pointHeight) const
{
    // Without an inclined foot the second entry and offset keep their defaults; the projection in
    // plan remains usable.
    if (const auto inclined = FindInclinedFoot(foot, height, pointHeight)) {
        const LineSpotT& spot = inclined->m_spot;
        LinePointC::EntryT& entry = result.m_entries[1];
        entry.m_point = GMP::Point3DC(spot.x, spot.y, inclined->m_height.height);
        entry.m_distance = spot.distance;
        entry.m_status[ALN_Horizontal] = spot.status;
        entry.m_status[ALN_Vertical] = inclined->m_height.status;
        result.m_offsets[1] = inclined->m_dAbove;
    }
}

// The short form of Project: the same feet in the same order, but only the best one is worked out
// and no result objects are made. Fields for which nothing is found keep their defaults.
StringlineC::FootT StringlineC::FindFoot(const GMP::Point3DC& point) const
{
    static thread_local std::vector<LineSpotT> feet;
    FootT result;
    if (m_pGeometry.IsNull() || point.IsEmpty()) {
        return result;
    }
    m_pGeometry->FindFeet(point.GetX(), point.GetY(), feet);
    if (!m_bExtensions) {
        std::erase_if(feet, IsOutside);
    }
    if (feet.empty()) {
        return result;
    }
    SortByUse(feet);
    const LineSpotT& foot = feet.front();
    // Fails in a gap and then leaves the chainage untouched, while the offset is still reported.
    GetChainage(result.m_chainage, foot.distance);
    result.m_offset = foot.offset;
    if (const auto inclined = FindInclinedFoot(foot, m_pGeometry->GetHeight(foot), point.GetZ())) {
        result.m_above = inclined->m_dAbove;
    }
    return result;
}

unsigned StringlineC::Intersect(const GMP::LineC& cuttingLine, CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>>& infos,
                                CollectionC<GMP::RefCountPtrC<Intersect3DResultC>>& results) const
{
    infos.Clear();
    results.Clear();
    const double length = cuttingLine.GetLength();
    // Written as a negation so that an undefined length is refused along with zero; the division
    // below needs a positive one.
    if (m_pGeometry.IsNull() || !(length > 0.0)) {
        return 0;
    }
    const GMP::Point3DC& from = *cuttingLine.GetFromPoint();
    const GMP::Point3DC& to = *cuttingLine.GetToPoint();
    static thread_local std::vector<LineSpotT> crossings;
    // Only the start and the direction are passed on, so the length of the cutting line sets no
    // limit to the crossings.
    m_pGeometry->FindCrossings(from.GetX(), from.GetY(), (to.GetX() - from.GetX()) / length,
                               (to.GetY() - from.GetY()) / length, crossings);
    SortByUse(crossings);
    for (const LineSpotT& crossing : crossings) {
        if (!m_bExtensions && (crossing.status == EXT_BeforeStart || crossing.status == EXT_BeyondEnd)) {
            continue;
        }
        const HeightSpotT height = m_pGeometry->GetHeight(crossing);
        results.Add(MakeCrossing(crossing, height));
        infos.Add(MakeInfo(crossing, height));
    }
    return results.GetItemCount();
}

GMP::RefCountPtrC<Intersect3DResultC> StringlineC::MakeCrossing(const LineSpotT& spot, const HeightSpotT& height) const
{
    GMP::RefCountPtrC<Intersect3DResultC> result(new Intersect3DResultC);
    Fill(*result, spot, height);
    // A crossing has no separate foot on the slope, so both entries describe the same place.
    result->m_entries[1] = result->m_entries[0];
    result->m_distance = std::abs(spot.offset) < SMALLEST_OFFSET ? 0.0 : spot.offset;
    return result;
}

// Finds the one crossing that belongs to the section, where Intersect returns all. It first
// settles at which part of the centreline the section stands, then lets ChooseCrossing pick with
// that knowledge. The section is expected to start on the centreline.
GMP::RefCountPtrC<Intersect3DResultC> StringlineC::Cut(const GMP::LineC& section, const StringlineC& centreline,
                                                       GMP::RefCountPtrC<Polyline3DInfoI>& info) const
{
    constexpr double onCentreline = 0.001;

    static thread_local std::vector<LineSpotT> spots;
    // Emptied first, so that no early return leaves an info from another line.
    info = {};
    const double length = section.GetLength();
    if (m_pGeometry.IsNull() || centreline.m_pGeometry.IsNull() || !(length > 0.0)) {
        return {};
    }
    const GMP::Point3DC& from = *section.GetFromPoint();
    const double ux = (section.GetToPoint()->GetX() - from.GetX()) / length;
    const double uy = (section.GetToPoint()->GetY() - from.GetY()) / length;
    // Where the centreline crosses itself, height and direction of the section tell which part of it is cut.
    std::optional<LineSpotT> foot;
    double least = std::numeric_limits<double>::infinity();
    centreline.m_pGeometry->FindFeet(from.GetX(), from.GetY(), spots);
    for (const LineSpotT& spot : spots) {
        const double up = std::abs(centreline.m_pGeometry->GetHeight(spot).height - from.GetZ());
        // The difference in height plus one minus the sine between the two directions. At equal
        // height a right angle costs 0 and an angle of 30 degrees 0.5. The angle adds 1 at most,
        // so a clear difference in height outweighs it; an unknown height counts as none.
        const double away = (GMP::IsNAN(up) ? 0.0 : up) + 1.0 - std::abs(spot.ux * uy - spot.uy * ux);
        if (std::abs(spot.offset) < onCentreline && away < least) {
            least = away;
            foot = spot;
        }
    }
    // Overwrites the feet in the same buffer, which is why the chosen foot was copied.
    m_pGeometry->FindCrossings(from.GetX(), from.GetY(), ux, uy, spots);
    if (!m_bExtensions) {
        std::erase_if(spots, IsOutside);
    }
    // If the section starts off the centreline no foot was found, and the choice is made without
    // one.
    const LineSpotT* const crossing = ChooseCrossing(*m_pGeometry, *centreline.m_pGeometry, foot ? &*foot : nullptr,
                                                     spots, std::numeric_limits<double>::infinity());
    if (crossing == nullptr) {
        return {};
    }
    const LineSpotT spot = LeaveEdgeOfGap(*m_pGeometry, *crossing);
    const HeightSpotT height = m_pGeometry->GetHeight(spot);
    info = MakeInfo(spot, height);
    return MakeCrossing(spot, height);
}

double StringlineC::GetSideOf(const StringlineC& centreline) const
{
    // A side of 0 also stands for a missing geometry on either line.
    return m_pGeometry && centreline.m_pGeometry ? GetSide(*m_pGeometry, *centreline.m_pGeometry) : 0.0;
}

GMP::RefCountPtrC<LinePointC> StringlineC::ComputePoint(const DoubleC& distance, double offset, double height,
                                                        GMP::RefCountPtrC<Polyline3DInfoI>* info) const
{
    // Infinite distances are refused as well as undefined ones, even with extensions on.
    if (m_pGeometry.IsNull() || !std::isfinite(distance.GetDbl())) {
        return {};
    }
    const double length = GetLength();
    double along = distance.GetDbl();
    if (along < 0.0 || along > length) {
        if (along >= -END_TOLERANCE && along <= length + END_TOLERANCE) {
            // A distance such as -1e-8 is a rounding error and snaps to the end. Anything further
            // out needs extensions and is kept as it is.
            along = std::clamp(along, 0.0, length);
        } else if (!m_bExtensions) {
            return {};
        }
    }
    // The info from the last call tells on which elements the caller stood, so that stepping along
    // the line stays on an element right up to its joint. Without one the search starts afresh.
    const ElementInfoC* standing = ElementInfoC::Find(info, m_pGeometry.Get());
    const auto& elements = m_pGeometry->GetElements();
    const int element = ChooseElement(elements, along, standing != nullptr ? standing->GetElement(ALN_Horizontal) : 0,
                                      standing != nullptr);
    LineSpotT spot = m_pGeometry->GetSpot(along, element);

    // Read before the profile element is chosen; it remains the answer outside the profile and in
    // gaps, where no element can be asked.
    HeightSpotT own = m_pGeometry->GetHeight(spot);
    const ProfileGeometryC& profile = m_pGeometry->GetProfile();
    int profileElement = -1;
    if (!profile.IsEmpty()) {
        // Plan and profile have joints at different distances, so the profile element is chosen on
        // its own by the same rules.
        profileElement =
            ChooseElement(profile.GetElements(), along, standing != nullptr ? standing->GetElement(ALN_Vertical) : 0,
                          standing != nullptr);
        if (profileElement >= 0 && profileElement < static_cast<int>(profile.GetElements().size()) &&
            own.status != EXT_InGap) {
            own = profile.GetHeightOn(profileElement, along);
        }
    }
    GMP::RefCountPtrC<LinePointC> point(new LinePointC);
    // Positive offsets go to the right: heading along (1, 0), an offset of 2 lowers y by 2.
    spot.x += offset * spot.uy;
    spot.y -= offset * spot.ux;
    own.height += height;
    Fill(*point, spot, own);
    point->m_entries[1] = point->m_entries[0];
    if (info != nullptr) {
        *info = new ElementInfoC(m_pGeometry.Get(), element, spot.status, profileElement, own.status);
    }
    return point;
}

void StringlineC::UseExtensions(bool use)
{
    m_bExtensions = use;
}

bool StringlineC::IsOnLine(double distance) const
{
    return distance >= -END_TOLERANCE && distance <= GetLength() + END_TOLERANCE;
}

bool StringlineC::GetChainage(ChainageC& chainage, const DoubleC& distance) const
{
    const double along = distance.GetDbl();
    // In a gap there is no chainage, even with extensions on. The output is written only on
    // success.
    if (m_pRuns.IsNull() || !std::isfinite(along) || m_pGeometry->IsInGap(along) ||
        (!m_bExtensions && !IsOnLine(along))) {
        return false;
    }
    const ChainageC own = m_pRuns->GetChainage(along);
    // The runs count without the shift: 50 in the runs with a shift of 100 is shown as 150, and
    // GetDistance turns 150 back into 50. The scope is kept, as the number alone can occur in
    // several runs.
    chainage = ChainageC(own.GetDbl() + m_source.chainageShift, own.GetScopeId());
    return true;
}

bool StringlineC::GetDistance(const ChainageC& chainage, DoubleC& distance) const
{
    if (m_pRuns.IsNull() || !std::isfinite(chainage.GetDbl())) {
        return false;
    }
    const auto found =
        m_pRuns->FindDistance({chainage.GetDbl() - m_source.chainageShift, chainage.GetScopeId()}, m_bExtensions);
    if (!found || m_pGeometry->IsInGap(*found)) {
        return false;
    }
    // Callers refuse what lies outside, be it by a rounding error.
    distance = IsOnLine(*found) ? std::clamp(*found, 0.0, GetLength()) : *found;
    return true;
}

DoubleC StringlineC::FindPlace(const ChainageC& chainage) const
{
    // Unlike GetDistance, this neither checks for gaps nor consults the extension setting.
    return m_pRuns ? m_pRuns->FindPlace({chainage.GetDbl() - m_source.chainageShift, chainage.GetScopeId()})
                   : DoubleC();
}

bool StringlineC::Convert(MeasureKindT from, const DoubleC& value, MeasureKindT to, DoubleC& result) const
{
    if (from == to) {
        result = value;
        return value.IsValid();
    }
    // From a chainage to a distance. Only the number is handed over, without a scope; the way back
    // likewise drops the scope.
    if (from == MVK_StaInternal) {
        return GetDistance(value.GetDbl(), result);
    }
    ChainageC chainage;
    if (!GetChainage(chainage, value)) {
        return false;
    }
    result = chainage.GetDbl();
    return true;
}

bool StringlineC::GetChainageInfo(ChainageInfoC& info) const
{
    // With a profile in the source there is one single chainage, so start, end, minimum and
    // maximum coincide.
    if (m_source.profile) {
        const double chainage = m_source.profileChainage + GetChainageShift().GetDbl();
        info = {chainage, chainage, chainage, chainage};
        return !GMP::IsNAN(chainage);
    }
    if (m_pRuns.IsNull()) {
        return false;
    }
    const auto& runs = m_pRuns->GetRuns();
    const double shift = m_source.chainageShift;
    info.start = ChainageC(runs.front().begin + shift, 0);
    info.end = ChainageC(runs.back().end + shift, static_cast<unsigned short>(runs.size() - 1));
    // Start and end need not be the extremes when the count jumps back: runs from 1000 to 1500 and
    // from 200 to 400 start at 1000 and end at 400, but span 200 to 1500.
    info.minimum = std::ranges::min(runs, {}, &ChainageRunsC::RunT::begin).begin + shift;
    info.maximum = std::ranges::max(runs, {}, &ChainageRunsC::RunT::end).end + shift;
    return true;
}

bool StringlineC::GetScopes(CollectionC<GMP::RefCountPtrC<ScopeC>>& scopes) const
{
    scopes.Clear();
    if (m_pRuns.IsNull()) {
        return false;
    }
    const auto& runs = m_pRuns->GetRuns();
    const double shift = m_source.chainageShift;
    for (std::size_t i = 0; i < runs.size(); ++i) {
        // The first scope has no value ahead. The index of a run serves as the id of its scope.
        const DoubleC ahead = i == 0 ? DoubleC() : DoubleC(runs[i].begin + shift);
        scopes.Add(new ScopeC(static_cast<unsigned short>(i), runs[i].begin + shift, runs[i].end + shift, ahead,
                              runs[i].back + shift));
    }
    return true;
}

bool StringlineC::FindScopes(const ChainageC& chainage, CollectionC<GMP::RefCountPtrC<ScopeC>>& scopes) const
{
    scopes.Clear();
    CollectionC<GMP::RefCountPtrC<ScopeC>> all;
    if (!chainage.IsValid() || !GetScopes(all)) {
        return false;
    }
    GMP::RefCountPtrC<ScopeC> scope;
    for (unsigned i = 0; all.GetItem(i, scope); ++i) {
        // Index i fits both lists because GetScopes adds one scope per run in order. Where runs
        // overlap, several scopes hold the same chainage; if none does, the list stays empty and
        // the call still succeeds.
        if (m_pRuns->Holds(i, chainage.GetDbl() - m_source.chainageShift)) {
            scopes.Add(scope);
        }
    }
    return true;
}

void StringlineC::SetChainageShift(const DoubleC& shift)
{
    // An invalid shift leaves the current one in force. No rebuild is needed, since the shift is
    // applied when chainages are converted.
    if (shift.IsValid()) {
        m_source.chainageShift = shift.GetDbl();
    }
}

bool StringlineC::StoreChainageShift()
{
    // Only a feature that is already in the database can take the value; until this call the shift
    // lives in memory alone.
    if (m_source.feature.IsNull() || !m_source.feature.IsInDB()) {
        return false;
    }
    ODM::DbTransactionC transaction(m_source.feature.GetDatabase());
    transaction.Begin();
    m_source.feature.GetGenericResult()->SetField("_StaShift", ODM::DbVariantC(m_source.chainageShift, 1));
    transaction.Commit();
    return true;
}

bool StringlineC::GetNextStation(DoubleC& distance, const DoubleC& reference, const DoubleC& increment) const
{
    constexpr double tolerance = 2e-5;

    const double step = increment.GetDbl();
    // The tolerance treats a station up to 2e-5 ahead as already reached. With reference 0 and
    // step 20, both 40 and 39.99999 lead to 60. A negative step walks back: from 40 with -20 the
    // next is 20.
    const double next = std::floor((distance.GetDbl() - reference.GetDbl()) / step + tolerance / std::abs(step)) + 1.0;
    const double found = reference.GetDbl() + next * step;
    // A zero step has already spoiled the division above, which does no harm in floating point; it
    // is refused here before distance is changed.
    if (step == 0.0 || !std::isfinite(found)) {
        return false;
    }
    distance = found;
    return true;
}

DoubleC StringlineC::GetNearestBreakPoint(const DoubleC& distance, bool ahead) const
{
    // Repeated calls walk from joint to joint, since the result lies strictly beyond the distance;
    // an empty value marks the last.
    return m_pGeometry ? FindNextEnd(m_pGeometry->GetElements(), distance.GetDbl(), ahead) : DoubleC();
}

DoubleC StringlineC::GetNextVerticalTangent(const DoubleC& distance, bool ahead) const
{
    return m_pGeometry ? FindNextEnd(m_pGeometry->GetProfile().GetElements(), distance.GetDbl(), ahead) : DoubleC();
}

bool StringlineC::GetSampledGeometry(double toleranceHz, double toleranceVt,
                                     std::vector<std::vector<double>>& parts) const
{
    parts.clear();
    // The negated tests refuse undefined tolerances as well as zero and negative ones.
    if (m_pGeometry.IsNull() || !(toleranceHz > 0.0) || !(toleranceVt > 0.0)) {
        return false;
    }
    for (const std::vector<LineSpotT>& part : m_pGeometry->Sample(toleranceHz, toleranceVt)) {
        std::vector<double>& coordinates = parts.emplace_back();
        for (const LineSpotT& spot : part) {
            // Each part is a flat list of x, y and height in turn, so a part of 4 spots holds 12
            // numbers.
            coordinates.insert(coordinates.end(), {spot.x, spot.y, m_pGeometry->GetHeight(spot).height});
        }
    }
    return true;
}

}  // namespace RCL
