/*
 * Holds a line or area as a row of elements, fills it from a polyline, an area or another line,
 * and exports or compares it. Build and CopyFrom clear the object, then pass the elements through
 * AddLongSegment to AddSegment, which gathers heights, offset limits and the spiral type. When the
 * first vertex refers to a job point, coordinates come from the job on the way. A change of the
 * elements drops the segment index, which GetIndex builds again on demand, and both loaders finish
 * with UpdateExtensions, since the extensions follow from the first and last element.
 */
#include "GTK_Reference2D.h"

#include "API_Assert.h"
#include "CTT_Compare.h"
#include "GMAT_Angle.h"
#include "GMP_CircularArc.h"
#include "GMP_Parabola2.h"
#include "GMP_Polycurve.h"
#include "GMP_TransitionCurve.h"
#include "GTK_Model.h"
#include "GTK_SegmentIndex.h"
#include "SDI_Position.h"

#include <algorithm>
#include <cmath>

namespace GTK {

using GMP::GeometryBaseC;

GtkReference2DC::GtkReference2DC(unsigned type, bool verticalAlignment)
    : m_nType(type), m_bVerticalAlignment(verticalAlignment)
{
}

GtkReference2DC::~GtkReference2DC() = default;
GtkReference2DC::GtkReference2DC(const GtkReference2DC&) = default;
GtkReference2DC& GtkReference2DC::operator=(const GtkReference2DC&) = default;

// Leaves type, alignment and start chainage alone: BuildFromPolyline sets the alignment before
// Build comes here. The offset limits go back to their widest, because AddSegment can only narrow
// them.
void GtkReference2DC::Clear()
{
    m_dMinimumOffset = -OFFSET_LIMIT;
    m_dMaximumOffset = OFFSET_LIMIT;
    m_b3DPoints = false;
    m_bNonZeroHeights = false;
    m_bFromTechPoints = false;
    m_nSkipped = 0;
    m_strName = StringC();
    Replace({});
}

int GtkReference2DC::Replace(SegmentsT segments)
{
    m_segments = std::move(segments);
    m_pIndex.reset();
    return 0;
}

const SegmentIndexC& GtkReference2DC::GetIndex() const
{
    // Built when first needed and kept until the elements change, so adding many in a row costs no
    // index for each.
    if (m_pIndex == nullptr) {
        m_pIndex = std::make_shared<SegmentIndexC>(m_segments, m_bVerticalAlignment);
    }
    return *m_pIndex;
}

const GMP::Point3DC* GtkReference2DC::GetStartPoint() const
{
    return IsEmpty() ? nullptr : m_segments.front()->GetFromPoint();
}

const GMP::Point3DC* GtkReference2DC::GetEndPoint() const
{
    return IsEmpty() ? nullptr : m_segments.back()->GetToPoint();
}

double GtkReference2DC::GetLength() const
{
    return GetIndex().GetLength();
}

const GMP::SegmentC* GtkReference2DC::GetSegment(unsigned index) const
{
    return index < m_segments.size() ? m_segments[index].Get() : nullptr;
}

GMP::RefCountPtrC<GMP::SpatialReferenceC> GtkReference2DC::GetSpatialReference() const
{
    return IsEmpty() ? GMP::RefCountPtrC<GMP::SpatialReferenceC>() : m_segments.front()->GetSpatialReference();
}

int GtkReference2DC::BuildFromPolyline(const GMP::PolycurveC* curve, ODM::DbDatabaseC* job, bool verticalAlignment)
{
    m_bVerticalAlignment = verticalAlignment;
    // A null curve gives 1 and leaves the present elements in place, as they are cleared only in
    // Build.
    return curve != nullptr ? Build(*curve, job) : 1;
}

int GtkReference2DC::BuildFromArea(const GMP::Area2DC* area, ODM::DbDatabaseC* job)
{
    return BuildFromPolyline(area, job);
}

int GtkReference2DC::Build(const GMP::PolycurveC& curve, ODM::DbDatabaseC* job)
{
    constexpr unsigned segmentsMax = 65000;

    Clear();
    m_dStartChainage = 0.0;
    m_poDatabase = job;
    GMP::Point3DC start = curve.GetFromPoint() != nullptr ? *curve.GetFromPoint() : GMP::Point3DC();
    // The first vertex decides for the whole line whether coordinates come from the job, so it is
    // looked up before any element is added, and after the job is set.
    if (!ProcessTechnicalPoint(start, true) || !VERIFY(curve.GetSegmentCount() <= segmentsMax)) {
        return 1;
    }
    GMP::RefCountPtrC<GMP::SegmentC> segment;
    for (unsigned i = 0; curve.GetSegment(i, segment) == S_OK; ++i) {
        // A short element is only counted in m_nSkipped; a multipoint curve, or a job point that
        // cannot be transformed, ends the loading.
        if (segment->GetGeometryType() == GeometryBaseC::GT_MultipointCurve || AddLongSegment(*segment) != 0) {
            return 1;
        }
    }
    // A line that lies at height 0 all along was drawn without heights.
    m_b3DPoints = m_b3DPoints && (m_bFromTechPoints || m_bNonZeroHeights);
    UpdateExtensions();
    return 0;
}

int GtkReference2DC::CopyFrom(const GtkReference2DC& source, bool takeType)
{
    const GtkReference2DC copied = source;  // may be this one
    Clear();
    m_nType = takeType ? copied.m_nType : m_nType;
    m_bVerticalAlignment = copied.m_bVerticalAlignment;
    m_dStartChainage = copied.m_dStartChainage;
    m_strName = copied.m_strName;
    // Has to be set ahead of the loop: Clear has turned it off, and AddSegment can turn it off but
    // not on.
    m_b3DPoints = copied.m_b3DPoints;
    for (const SegmentPtrT& segment : copied.m_segments) {
        if (AddLongSegment(*segment) != 0) {
            return 1;
        }
    }
    UpdateExtensions();
    return 0;
}

// Moves a vertex to its job point when it has one, and fails only when that point cannot be
// transformed to the local grid. The first vertex starts m_b3DPoints as true; from then on a
// single vertex without a height turns it off for the line.
bool GtkReference2DC::ProcessTechnicalPoint(GMP::Point3DC& vertex, bool isFirst)
{
    const auto point = GtkModelC::GetTechnicalPointRef(vertex, m_poDatabase);
    if (isFirst) {
        m_bFromTechPoints = !point.IsNull();
        m_b3DPoints = true;
    }
    // A vertex whose job point was deleted stays where it is.
    if (!point.IsNull()) {
        SDI::PositionC position;
        if (!GtkModelC::TransformToLocalGrid(point, position)) {
            return false;
        }
        // The new point would lose the id, by which CreateSegmentFromTechPoints recognises a
        // vertex shared by two elements.
        const unsigned id = vertex.GetVertexId();
        vertex = GMP::Point3DC(position.GetEasting(), position.GetNorthing(),
                               position.GetNumOfDimensions() > 2 ? position.GetHeight() : GMP::UNDEFINED);
        vertex.SetVertexId(id);
    }
    m_b3DPoints = m_b3DPoints && !GMP::IsNAN(vertex.GetZ());
    return true;
}

GtkReference2DC::SegmentPtrT GtkReference2DC::CreateSegmentFromTechPoints(const GMP::SegmentC& segment)
{
    GMP::Point3DC from = *segment.GetFromPoint();
    GMP::Point3DC to = *segment.GetToPoint();
    // The end of the last element already has its job coordinates, so taking it over saves a
    // lookup and lets both elements meet exactly. Vertices with id 0 do not count as shared.
    const GMP::Point3DC* before = GetEndPoint();
    if (before != nullptr && before->GetVertexId() != 0 && before->GetVertexId() == from.GetVertexId()) {
        from = *before;  // read already
    } else if (!ProcessTechnicalPoint(from, false)) {
        return {};
    }
    if (!ProcessTechnicalPoint(to, false)) {
        return {};
    }
    // When neither end has moved, a clone keeps the element as it was; otherwise it is made anew
    // between the moved ends.
    return from == *segment.GetFromPoint() && to == *segment.GetToPoint() ? SegmentPtrT(segment.Clone())
                                                                          : MakeBetween(segment, from, to);
}

int GtkReference2DC::AddLongSegment(const GMP::SegmentC& segment)
{
    if (!CTT::IsGreaterEqual(segment.GetLength(), TOLERANCE)) {
        ++m_nSkipped;
        return 0;
    }
    return AddSegment(segment);
}

int GtkReference2DC::AddSegment(const GMP::SegmentC& segment)
{
    if (GMP::IsNAN(segment.GetLength())) {
        ++m_nSkipped;
        return 0;
    }
    const SegmentPtrT added = m_bFromTechPoints ? CreateSegmentFromTechPoints(segment) : SegmentPtrT(segment.Clone());
    if (added.IsNull()) {
        return 1;
    }
    // Job coordinates can bring the two ends together, so an element that passed the check in
    // AddLongSegment is measured again.
    if (m_bFromTechPoints && !CTT::IsGreaterEqual(added->GetLength(), TOLERANCE)) {
        ++m_nSkipped;
        return 0;
    }
    m_segments.push_back(added);
    m_pIndex.reset();

    for (const GMP::Point3DC* end : {added->GetFromPoint(), added->GetToPoint()}) {
        m_b3DPoints = m_b3DPoints && !GMP::IsNAN(end->GetZ());
        m_bNonZeroHeights = m_bNonZeroHeights || CTT::IsGreaterEqual(std::abs(end->GetZ()), TOLERANCE);
    }
    if (const auto* arc = GetArc(*added)) {
        // A clockwise arc has its centre to the right, where offsets are positive, so it narrows
        // the maximum; other arcs narrow the minimum. Clockwise radii of 50 and 30 leave at most
        // 30 less the tolerance.
        const double reach = std::abs(arc->GetRadius()) - TOLERANCE;
        if (arc->IsClockwise()) {
            m_dMaximumOffset = std::min(m_dMaximumOffset, reach);
        } else {
            m_dMinimumOffset = std::max(m_dMinimumOffset, -reach);
        }
    } else if (added->GetGeometryType() == GeometryBaseC::GT_Clothoid) {
        m_eSpiralType = ST_Clothoid;
    } else if (added->GetGeometryType() == GeometryBaseC::GT_CubicParabola) {
        m_eSpiralType = ST_CubicParabola;
    }
    return 0;
}

std::optional<GtkReference2DC::GapT> GtkReference2DC::FindGap(double tolerance, unsigned first) const
{
    // Element i is compared with the one before it, so 0 is raised to 1. The index returned is
    // that of the element behind the gap: after a gap at 3, a search from 4 goes on to the next.
    for (unsigned i = std::max(first, 1U); i < m_segments.size(); ++i) {
        const double distance = GMP::PlanDistance(*m_segments[i - 1]->GetToPoint(), *m_segments[i]->GetFromPoint());
        if (!CTT::IsLessEqual(distance, tolerance)) {
            return GapT{i, distance, m_nType};
        }
    }
    return std::nullopt;
}

std::optional<GtkReference2DC::GapT> GtkReference2DC::CheckClosure(double tolerance) const
{
    // A level profile of one element is closed, one element in plan is not.
    if (m_segments.size() < (m_bVerticalAlignment ? 1 : 2)) {
        return GapT{0, 0.0, m_nType};
    }
    // In a profile y is the height, and only the heights have to agree: 12.0 at the start and 12.5
    // at the end are 0.5 apart, however long the profile is.
    const double distance = m_bVerticalAlignment ? std::abs(GetStartPoint()->GetY() - GetEndPoint()->GetY())
                                                 : GMP::PlanDistance(*GetStartPoint(), *GetEndPoint());
    return CTT::IsLessEqual(distance, tolerance) ? std::nullopt
                                                 : std::optional(GapT{GetSegmentCount() - 1, distance, m_nType});
}

bool GtkReference2DC::HasOnlyLinesAndArcs() const
{
    return std::ranges::all_of(m_segments, [](const SegmentPtrT& segment) {
        return IsLine(*segment) || segment->GetGeometryType() == GeometryBaseC::GT_CircularArc;
    });
}

bool GtkReference2DC::HasSegmentOfType(int type) const
{
    return std::ranges::any_of(m_segments, [type](const auto& segment) { return segment->GetGeometryType() == type; });
}

double GtkReference2DC::GetSegmentDirection(const GMP::SegmentC& segment, bool atStart)
{
    return GMAT::BearingFromDirection(atStart ? segment.GetStartDirection() : segment.GetEndDirection());
}

bool GtkReference2DC::GetSegmentRadius(const GMP::SegmentC& segment, double& radius, bool& clockwise, bool atEnd)
{
    // When there is no radius, as on a line or at the straight end of a transition curve, the
    // result is false with radius 0, and clockwise stays as the caller had it.
    radius = 0.0;
    if (const auto* arc = GetArc(segment)) {
        radius = arc->GetRadius();
        clockwise = arc->IsClockwise();
        return true;
    }
    const auto* curve = dynamic_cast<const GMP::TransitionCurveC*>(&segment);
    const double found = curve == nullptr ? GMP::UNDEFINED : atEnd ? curve->GetEndRadius() : curve->GetStartRadius();
    if (GMP::IsNAN(found)) {
        return false;
    }
    radius = found;
    clockwise = curve->IsClockwise();
    return true;
}

void GtkReference2DC::UpdateExtensions()
{
    m_oBeginExtension.Clear();
    m_oEndExtension.Clear();
    if (IsEmpty()) {
        return;
    }
    const GMP::Point3DC start = *GetStartPoint();
    const GMP::Point3DC end = *GetEndPoint();
    const double startBearing = GetSegmentDirection(*m_segments.front(), true);
    const double endBearing = GetSegmentDirection(*m_segments.back(), false);
    // Both extensions are 1 long and run in the direction of the line, so the first starts at 1
    // before the start chainage. The chainage calculations count on that length.
    VERIFY(m_oBeginExtension.Create(GetPointInBearing(start, startBearing, -1.0), start) == S_OK);
    VERIFY(m_oEndExtension.Create(end, GetPointInBearing(end, endBearing, 1.0)) == S_OK);
    m_oBeginExtension.SetSpatialReference(GetSpatialReference());
    m_oEndExtension.SetSpatialReference(GetSpatialReference());
}

int GtkReference2DC::ExportGeometry(GMP::PolycurveC& curve) const
{
    curve.Clear();
    curve.SetSpatialReference(GetSpatialReference());
    const bool isWritten =
        std::ranges::all_of(m_segments, [&](const auto& segment) { return curve.AddSegment(*segment) == S_OK; });
    return VERIFY(isWritten) ? 0 : 1;
}

void GtkReference2DC::ExportToPolyline(GMP::Polyline2DC& line) const
{
    GtkReference2DC::ExportGeometry(line);  // a derived line wants its heights written as well
}

int GtkReference2DC::ExportReversedGeometry(GMP::PolycurveC& curve) const
{
    curve.Clear();
    curve.SetSpatialReference(GetSpatialReference());
    // Both the order and each element have to be turned: A-B, B-C becomes C-B, B-A.
    for (auto segment = m_segments.rbegin(); segment != m_segments.rend(); ++segment) {
        const SegmentPtrT reversed = MakeReversed(**segment);
        if (reversed.IsNull() || curve.AddSegment(*reversed) != S_OK) {
            curve.Clear();
            return 1;
        }
    }
    return 0;
}

namespace {

// Each axis is compared on its own, so two near points can be about 1.41 tolerances apart. Heights
// play no part.
bool IsNear(const GMP::Point3DC& a, const GMP::Point3DC& b)
{
    return CTT::IsLessEqual(std::abs(a.GetX() - b.GetX()), GtkReferenceGeometryC::TOLERANCE) &&
           CTT::IsLessEqual(std::abs(a.GetY() - b.GetY()), GtkReferenceGeometryC::TOLERANCE);
}

/// Undefined radii are straight ends.
bool IsNear(double a, double b)
{
    return (GMP::IsNAN(a) && GMP::IsNAN(b)) || CTT::IsLessEqual(std::abs(a - b), GtkReferenceGeometryC::TOLERANCE);
}

// Equal types are checked first, which the static casts below depend on. Arcs with the same ends
// and centre can still run opposite ways round, hence the comparison of direction.
bool IsSame(const GMP::SegmentC& a, const GMP::SegmentC& b)
{
    if (a.GetGeometryType() != b.GetGeometryType() || !IsNear(*a.GetFromPoint(), *b.GetFromPoint()) ||
        !IsNear(*a.GetToPoint(), *b.GetToPoint())) {
        return false;
    }
    if (const auto* arc = GetArc(a)) {
        return arc->IsClockwise() == GetArc(b)->IsClockwise() && IsNear(arc->GetCenter(), GetArc(b)->GetCenter());
    }
    if (const auto* parabola = dynamic_cast<const GMP::Parabola2C*>(&a)) {
        return IsNear(parabola->GetParameter(), static_cast<const GMP::Parabola2C&>(b).GetParameter());
    }
    if (const auto* curve = dynamic_cast<const GMP::TransitionCurveC*>(&a)) {
        const auto& other = static_cast<const GMP::TransitionCurveC&>(b);
        return curve->IsClockwise() == other.IsClockwise() && IsNear(curve->GetLength(), other.GetLength()) &&
               IsNear(curve->GetStartRadius(), other.GetStartRadius()) &&
               IsNear(curve->GetEndRadius(), other.GetEndRadius());
    }
    return true;
}

}  // namespace

// Gives 0 for the same geometry, -1 when the curve matches only the beginning of this line, and 1
// otherwise: against 5 elements here, a curve of the first 3 gives -1. The curve is first built
// like any other line, so job coordinates are applied and short elements dropped before the
// comparison.
int GtkReference2DC::CompareWithGeometry(const GMP::PolycurveC& curve, ODM::DbDatabaseC* job) const
{
    const unsigned type = m_nType == RT_Area3D ? unsigned{RT_Line3D} : m_nType;
    GtkReference2DC other(m_nType, m_bVerticalAlignment);
    // The count is compared before the elements, because std::equal walks through the whole other
    // line and would run past the end of a shorter one here.
    if (static_cast<unsigned>(curve.GetGeometryType()) != type || other.Build(curve, job) != 0 ||
        other.GetSegmentCount() > GetSegmentCount() ||
        !std::equal(other.m_segments.begin(), other.m_segments.end(), m_segments.begin(),
                    [](const SegmentPtrT& a, const SegmentPtrT& b) { return IsSame(*a, *b); })) {
        return 1;
    }
    return other.GetSegmentCount() == GetSegmentCount() ? 0 : other.IsEmpty() ? 1 : -1;
}

}  // namespace GTK
