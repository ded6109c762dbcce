/*
 * Strings segments together into one curve, measures along it and projects points onto it, and
 * pairs such a line with a profile. Segments of different paths lie in one row, and m_pathStarts
 * tells where each path begins. GetDistances and AddTo fill caches when first asked, and Forget
 * has to empty them whenever the segments change. Distances along the whole curve are turned into
 * distances along one segment, which does the geometry itself. Polyline3DC passes its operations
 * on to both the plan line and the profile.
 */
#include "GMP_Polycurve.h"

#include "GMP_GeometryRecord.h"
#include "GMP_Movement.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <ranges>
#include <set>

namespace GMP {
namespace {

bool Joins(const SegmentC& before, const SegmentC& after)
{
    // Compared in plan, so a step in height does not part two segments. Undefined coordinates give
    // NaN, which fails the comparison.
    constexpr double samePlace = 0.0002;
    return PlanDistance(*before.GetToPoint(), *after.GetFromPoint()) <= samePlace;
}

/// Offset from the corner where two segments join; none when the perpendicular of either can meet it.
std::optional<double> GetCornerOffset(const Point3DC& point, const SegmentC& before, const SegmentC& after)
{
    // The vector from the corner to the point must not lie behind the end of the first segment nor
    // ahead of the start of the second. For a line going east, then north, the point (1, -1) from
    // the corner passes both tests and gets about +1.41, right of the line.
    const double x = point.GetX() - after.GetFromPoint()->GetX();
    const double y = point.GetY() - after.GetFromPoint()->GetY();
    const double in = before.GetEndDirection();
    const double out = after.GetStartDirection();
    if (!Joins(before, after) || x * std::cos(in) + y * std::sin(in) < 0.0 ||
        x * std::cos(out) + y * std::sin(out) > 0.0) {
        return std::nullopt;
    }
    // Beside a sharp corner the two see the point on different sides; the way between them tells the outer one.
    const double right = x * (std::sin(in) + std::sin(out)) - y * (std::cos(in) + std::cos(out));
    return std::copysign(std::hypot(x, y), right);
}

}  // namespace

// Clones the segments so that the copies can be moved apart from each other. The caches are not
// taken over but computed again when needed.
PolycurveC::PolycurveC(const PolycurveC& other) : CurveC(other), m_pathStarts(other.m_pathStarts)
{
    for (const auto& segment : other.m_segments) {
        m_segments.emplace_back(segment->Clone());
    }
}

PolycurveC& PolycurveC::operator=(const PolycurveC& other)
{
    // The copy is complete before anything here changes, so assigning a curve to itself works and
    // an exception while cloning leaves the curve as it was.
    PolycurveC copy(other);
    CurveC::operator=(other);
    m_segments.swap(copy.m_segments);
    m_pathStarts.swap(copy.m_pathStarts);
    Forget();
    return *this;
}

// The segment joins the last path; only on an empty curve does it open one. After paths of 3 and 2
// segments the starts are 0 and 3, and a further segment belongs to the second path.
HRESULT PolycurveC::AddSegment(const SegmentC& segment)
{
    if (segment.IsEmpty()) {
        return E_UNEXPECTED;
    }
    if (m_pathStarts.empty()) {
        m_pathStarts.push_back(0);
    }
    m_segments.emplace_back(segment.Clone());
    Forget();
    return S_OK;
}

HRESULT PolycurveC::AddPath(const PathC& path)
{
    if (path.IsEmpty()) {
        return E_UNEXPECTED;
    }
    m_pathStarts.push_back(GetSegmentCount());
    for (const auto& segment : path.m_segments) {
        m_segments.emplace_back(segment->Clone());
    }
    Forget();
    return S_OK;
}

// Hands out the curve's own segment. The cached distances and extent do not notice changes made
// through it.
HRESULT PolycurveC::GetSegment(unsigned index, RefCountPtrC<SegmentC>& segment) const
{
    if (index >= m_segments.size()) {
        return E_UNEXPECTED;
    }
    segment = m_segments[index];
    return S_OK;
}

HRESULT PolycurveC::GetPath(unsigned index, RefCountPtrC<PathC>& path) const
{
    if (index >= m_pathStarts.size()) {
        return E_UNEXPECTED;
    }
    path = new PathC;
    // A path ends where the next one starts, the last one at the end of the row. The new PathC
    // shares the segments with the curve and holds no clones.
    const unsigned end = index + 1 < m_pathStarts.size() ? m_pathStarts[index + 1] : GetSegmentCount();
    path->m_segments.assign(m_segments.begin() + m_pathStarts[index], m_segments.begin() + end);
    return S_OK;
}

// Must run after each change of m_segments, or lengths and extents would describe the earlier
// geometry.
void PolycurveC::Forget()
{
    m_distances.clear();
    m_extent.Reset();
}

// Compares running sums, so a segment too short to change the sum counts as having no length.
bool PolycurveC::HasLength(std::size_t index) const
{
    const std::vector<double>& distances = GetDistances();
    return distances[index + 1] > distances[index];
}

// Start distance of each segment, followed by the total: lengths 3, 0, 4 give 0, 3, 3, 7. An empty
// curve gives a single 0, so back() is valid. The reference holds until Forget runs.
const std::vector<double>& PolycurveC::GetDistances() const
{
    if (m_distances.empty()) {
        m_distances.reserve(m_segments.size() + 1);
        double distance = 0.0;
        for (const auto& segment : m_segments) {
            m_distances.push_back(distance);
            distance += segment->GetLength();
        }
        m_distances.push_back(distance);
    }
    return m_distances;
}

HRESULT PolycurveC::GetSegmentAt(double along, RefCountPtrC<SegmentC>& segment, unsigned* index,
                                 double* startDistance) const
{
    const std::vector<double>& distances = GetDistances();
    // Written as a negation so that NaN is refused as well.
    if (m_segments.empty() || !(along >= 0.0 && along <= distances.back())) {
        return E_UNEXPECTED;
    }
    // Takes the last segment starting at or before the distance. With starts 0, 3, 3 and total 7,
    // distance 3 gives the third segment and skips the one without length; 7 finds no later entry
    // and is held to the last segment.
    const auto next = std::ranges::upper_bound(distances, along);
    const auto found = std::min(static_cast<std::size_t>(next - distances.begin()), m_segments.size()) - 1;
    segment = m_segments[found];
    if (index != nullptr) {
        *index = static_cast<unsigned>(found);
    }
    if (startDistance != nullptr) {
        *startDistance = distances[found];
    }
    return S_OK;
}

// Sums the cross products of the chords and adds what each segment bulges beyond its chord. Gaps
// between segments, and the one from the end back to the beginning, are closed by straight lines.
// The sense of travel does not matter, as the absolute value is returned.
double PolycurveC::GetArea() const
{
    if (!IsValid()) {
        return 0.0;
    }
    // Relative to the first point, or the products of seven-digit coordinates swallow the area.
    const Point3DC origin = *m_segments.front()->GetFromPoint();
    double twice = 0.0;
    double bulges = 0.0;
    Point3DC last = *m_segments.back()->GetToPoint();
    const auto add = [&](const Point3DC& next) {
        twice += (last.GetX() - origin.GetX()) * (next.GetY() - origin.GetY()) -
                 (next.GetX() - origin.GetX()) * (last.GetY() - origin.GetY());
        last = next;
    };
    for (const auto& segment : m_segments) {
        add(*segment->GetFromPoint());
        add(*segment->GetToPoint());
        bulges += segment->GetBulge();
    }
    return std::abs(twice / 2.0 + bulges);
}

// Points with the same id count once, wherever they lie. Id 0 means no id; such points are the
// same only when x and y agree exactly.
unsigned PolycurveC::GetPointCount() const
{
    std::set<unsigned> ids;
    std::set<std::pair<double, double>> places;
    for (const auto& segment : m_segments) {
        for (const Point3DC* point : {segment->GetFromPoint(), segment->GetToPoint()}) {
            if (point == nullptr) {
                continue;
            }
            if (point->GetVertexId() != 0) {
                ids.insert(point->GetVertexId());
            } else {
                places.insert({point->GetX(), point->GetY()});
            }
        }
    }
    return static_cast<unsigned>(ids.size() + places.size());
}

bool PolycurveC::IsValid() const
{
    return !m_segments.empty() &&
           std::ranges::none_of(m_segments, [](const auto& segment) { return segment->IsEmpty(); });
}

void PolycurveC::Clear()
{
    m_segments.clear();
    m_pathStarts.clear();
    Forget();
}

const Point3DC* PolycurveC::GetFromPoint() const
{
    return m_segments.empty() ? nullptr : m_segments.front()->GetFromPoint();
}

const Point3DC* PolycurveC::GetToPoint() const
{
    return m_segments.empty() ? nullptr : m_segments.back()->GetToPoint();
}

double PolycurveC::GetLength() const
{
    // An empty curve has an undefined length, not zero.
    return m_segments.empty() ? UNDEFINED : GetDistances().back();
}

HRESULT PolycurveC::ComputePointAlongCurve(double along, double offset, Point3DC& out, ProjectModeT mode,
                                           ExtendT extend) const
{
    if (!IsValid() || IsNAN(along)) {
        return E_UNEXPECTED;
    }
    if (mode == eProjHorizontal) {
        // Elements of a profile come in the order of their x.
        const double x = GetFromPoint()->GetX() + along;
        // Finds the last element that begins at or before x. With beginnings at 0, 50 and 120, x =
        // 60 falls 10 into the second one. An x before the first element goes to the first, whose
        // extend setting then decides.
        const auto next = std::ranges::upper_bound(m_segments, x, {},
                                                   [](const auto& segment) { return segment->GetFromPoint()->GetX(); });
        const SegmentC& segment = next == m_segments.begin() ? **next : **(next - 1);
        return segment.ComputePointAlongCurve(x - segment.GetFromPoint()->GetX(), offset, out, mode, extend);
    }
    const std::vector<double>& distances = GetDistances();
    RefCountPtrC<SegmentC> segment;
    unsigned index = 0;
    // Clamped just to find the segment. The call below gets the unclamped distance: 105 on a curve
    // of 100, whose last segment starts at 80, becomes 25 there, and the segment accepts or
    // refuses it by extend.
    if (GetSegmentAt(std::clamp(along, 0.0, distances.back()), segment, &index) != S_OK) {
        return E_UNEXPECTED;
    }
    // A double vertex at the end has no direction; the segment before it has.
    while (index > 0 && !HasLength(index)) {
        --index;
    }
    return m_segments[index]->ComputePointAlongCurve(along - distances[index], offset, out, mode, extend);
}

// Collects feet on the segments and, in plan, the corners between them, and keeps the nearest. A
// segment that refuses the point does not end the search.
HRESULT PolycurveC::ProjectPoint(const Point3DC& point, ProjectModeT mode, Point3DC& foot, ExtendT extend,
                                 double& along, double& offset, int) const
{
    if (!IsValid() || point.IsEmpty()) {
        return E_UNEXPECTED;
    }
    // Double vertices have no perpendicular; what leaves the curve does so from the segments beside them.
    auto sides = std::views::iota(0U, static_cast<unsigned>(m_segments.size())) |
                 std::views::filter([this](unsigned index) { return HasLength(index); });
    if (sides.empty()) {
        return m_segments.front()->ProjectPoint(point, mode, foot, extend, along, offset);
    }
    const SegmentC& first = *m_segments[sides.front()];
    const SegmentC& last = *m_segments[sides.back()];
    // A profile has no corners to go round, a closed line no ends to leave.
    const bool hasCorners = mode == eProjAlongCurve && &first != &last;
    // On a closed line the joint between last and first is a corner like the others, so neither
    // end is lengthened.
    const bool isClosed = hasCorners && Joins(last, first);

    double nearest = std::numeric_limits<double>::infinity();
    const auto take = [&](double away, const Point3DC& place, double placeAlong, double placeOffset) {
        // Ties go to the candidate met first. The outputs are written here, so foot and along stay
        // untouched when nothing is found.
        if (away < nearest) {
            nearest = away;
            foot = place;
            along = placeAlong;
            offset = placeOffset;
        }
    };
    double nearestMiss = nearest;
    double missOffset = UNDEFINED;
    const std::vector<double>& distances = GetDistances();
    // Starting with the last segment tests the closing corner in the first round; on an open line
    // Joins refuses that pair.
    const SegmentC* before = &last;
    for (const unsigned i : sides) {
        const SegmentC& segment = *m_segments[i];
        if (const auto corner = hasCorners ? GetCornerOffset(point, *before, segment) : std::nullopt) {
            take(std::abs(*corner), *segment.GetFromPoint(), distances[i], *corner);
        }
        before = &segment;

        // Only the curve's own ends may be left.
        const bool begin = &segment == &first && !isClosed && MayLeaveBegin(extend);
        const bool end = &segment == &last && !isClosed && MayLeaveEnd(extend);
        // Inner segments get eExtendNone, otherwise their straight continuations would compete
        // with the real neighbours.
        const ExtendT own = begin && end ? eExtendEmbedded : begin ? eExtendBegin : end ? eExtendEnd : eExtendNone;
        Point3DC ownFoot;
        double ownAlong = 0.0;
        double ownOffset = UNDEFINED;
        const double toBegin = PlanDistance(point, *segment.GetFromPoint());
        const double toEnd = PlanDistance(point, *segment.GetToPoint());
        if (segment.ProjectPoint(point, mode, ownFoot, own, ownAlong, ownOffset) == S_OK) {
            // However near the lengthened end passes, what counts is how near the curve itself is.
            const double away = ownAlong < 0.0                   ? toBegin
                                : ownAlong > segment.GetLength() ? toEnd
                                                                 : std::abs(ownOffset);
            // Along counts from the beginning of the whole curve: x difference in a profile,
            // otherwise the segment's start plus its own distance.
            take(away, ownFoot,
                 mode == eProjHorizontal ? ownFoot.GetX() - GetFromPoint()->GetX() : distances[i] + ownAlong,
                 ownOffset);
        } else if (const double miss = std::min(toBegin, toEnd); miss < nearestMiss) {
            // A refusal may still have set the offset, as SegmentC::ProjectPoint does before it
            // checks the ends. The one from the segment with the nearest end is kept for the
            // caller.
            nearestMiss = miss;
            missOffset = ownOffset;
        }
    }
    if (nearest < std::numeric_limits<double>::infinity()) {
        return S_OK;
    }
    offset = missOffset;
    return E_UNEXPECTED;
}

bool PolycurveC::Move(const MovementT& movement)
{
    Forget();
    return PathC::MoveAll(m_segments, movement);
}

void PolycurveC::AddTo(ExtentC& extent) const
{
    // A curve whose segments add nothing stays empty here and is simply asked again next time.
    if (m_extent.IsEmpty()) {
        for (const auto& segment : m_segments) {
            segment->AddTo(m_extent);
        }
    }
    extent.Add(m_extent);
}

void PolycurveC::Write(GeometryRecordC& record) const
{
    record.WriteValue(GetPathCount());
    for (unsigned i = 0; i < GetPathCount(); ++i) {
        RefCountPtrC<PathC> path;
        GetPath(i, path);
        path->Write(record);
    }
}

bool PolycurveC::Read(GeometryRecordC& record)
{
    // Named with its class so that a derived Clear is not run in its place. The caches stay empty
    // while the segments are read.
    PolycurveC::Clear();
    unsigned paths = 0;
    if (!record.ReadValue(paths)) {
        return false;
    }
    for (unsigned i = 0; i < paths; ++i) {
        PathC path;
        // An empty path is refused, so each path start read here names a segment of its own.
        if (!path.Read(record) || path.IsEmpty()) {
            return false;
        }
        m_pathStarts.push_back(GetSegmentCount());
        m_segments.insert(m_segments.end(), path.m_segments.begin(), path.m_segments.end());
    }
    return true;
}

// The profile is made at once, since the other methods use it without asking whether it exists.
Polyline3DC::Polyline3DC() : m_pProfile(std::make_unique<PolycurveC>()) {}

Polyline3DC::Polyline3DC(const Polyline3DC& other)
    : PolycurveC(other), m_pProfile(std::make_unique<PolycurveC>(*other.m_pProfile))
{
}

// The profile's content is replaced, not the object, so a pointer to it remains valid.
Polyline3DC& Polyline3DC::operator=(const Polyline3DC& other)
{
    PolycurveC::operator=(other);
    *m_pProfile = *other.m_pProfile;
    return *this;
}

void Polyline3DC::Clear()
{
    PolycurveC::Clear();
    m_pProfile->Clear();
}

bool Polyline3DC::Move(const MovementT& movement)
{
    // In the profile x is distance along the line and y is height. With a plan scale of 2, zz = 1
    // and z0 = 100, the profile point (50, 10) goes to (100, 110).
    MovementT ofProfile;
    ofProfile.xx = movement.GetScale();
    ofProfile.yy = movement.zz;
    ofProfile.y0 = movement.z0;
    // Moved as a copy and taken over at the end. If the profile or the plan line refuses, both
    // keep their geometry.
    const std::unique_ptr<PolycurveC> profile(m_pProfile->Clone());
    if (!profile->Move(ofProfile) || !PolycurveC::Move(movement)) {
        return false;
    }
    *m_pProfile = *profile;
    return true;
}

void Polyline3DC::Write(GeometryRecordC& record) const
{
    PolycurveC::Write(record);
    m_pProfile->Write(record);
}

bool Polyline3DC::Read(GeometryRecordC& record)
{
    return PolycurveC::Read(record) && m_pProfile->Read(record);
}

}  // namespace GMP
