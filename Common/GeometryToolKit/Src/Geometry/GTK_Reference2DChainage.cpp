// Chainages and offsets on a line.

#include "API_Assert.h"
#include "CTT_Compare.h"
#include "GMP_CircularArc.h"
#include "GTK_DesignPointsManagerList.h"
#include "GTK_Reference2D.h"
#include "GTK_SegmentIndex.h"

#include <cmath>
#include <limits>

namespace GTK {
namespace {

constexpr double TOLERANCE = GtkReferenceGeometryC::TOLERANCE;

// Elements that are neither line nor arc get DPT_Invalid, and ResolveArcOffset does not move a
// point onto them.
TYPE_DesignPointT GetTypeWithin(const GMP::SegmentC& segment)
{
    return IsLine(segment) ? DPT_OnLine : GetArc(segment) != nullptr ? DPT_OnArc : DPT_Invalid;
}

TYPE_DesignPointT GetTypeOfJoint(const GMP::SegmentC& before, const GMP::SegmentC& after)
{
    // An arc behind the joint decides alone, so two joined arcs give DPT_PC too. Only for a line
    // behind it does the element before matter.
    if (GetArc(after) != nullptr) {
        return DPT_PC;
    }
    return !IsLine(after) ? DPT_Invalid : IsLine(before) ? DPT_PI : GetArc(before) != nullptr ? DPT_PT : DPT_Invalid;
}

/// The offset passes the centre of this arc, so it has no point there.
bool ReachesCentre(const GMP::SegmentC& segment, double offset)
{
    const auto* arc = GetArc(segment);
    // Positive offsets lie to the right, where a clockwise arc has its centre. With a clockwise
    // radius of 20, an offset of 20 or 25 reaches the centre, while 19 and -20 do not. Without an
    // arc the value is 0, which ends the test below before the null pointer is used.
    const double towardsCentre = arc == nullptr ? 0.0 : arc->IsClockwise() ? offset : -offset;
    return CTT::IsGreaterEqual(towardsCentre, TOLERANCE) &&
           CTT::IsLessEqual(std::abs(arc->GetRadius()) - towardsCentre, TOLERANCE);
}

bool IsNearer(double offset, double other)
{
    // Nearer means by at least the tolerance, so of two equally good places the one found first is
    // kept.
    return CTT::IsGreaterEqual(std::abs(other) - std::abs(offset), TOLERANCE);
}

}  // namespace

const GMP::SegmentC* GtkReference2DC::FindSegmentAtChainage(double chainage, unsigned& index,
                                                            double& segmentStartChainage) const
{
    index = 0;
    const double distance = chainage - m_dStartChainage;
    // Up to the tolerance beyond either end still counts as on the line. Further out the result is
    // null with index 0, and segmentStartChainage is not written; the extensions are not used
    // here.
    if (IsEmpty() || !CTT::IsGreaterEqual(distance, -TOLERANCE) ||
        !CTT::IsLessEqual(distance, GetLength() + TOLERANCE)) {
        return nullptr;
    }
    index = IsAt(distance, 0.0) ? 0 : GetIndex().Find(distance);
    segmentStartChainage = m_dStartChainage + GetIndex().GetStart(index);
    return m_segments[index].Get();
}

/// Fills the design point for its chainage.
/// @param place chainage to compute with: an end counts from 0.1 mm off
/// @return how far the element may be left
GMP::CurveC::ExtendT GtkReference2DC::FindDesignElement(double& place)
{
    using GMP::CurveC;

    GtkDesignPointC& point = m_oDesignPoint;
    const double start = m_dStartChainage;
    const double end = start + GetLength();
    const bool isAtStart = IsAt(place, start);
    const bool isAtEnd = IsAt(place, end);
    // A place within the tolerance of an end belongs to that end, even when it lies slightly
    // outside.
    if (!isAtStart && !isAtEnd && (place < start || place > end)) {
        const bool isBefore = place < start;
        point.m_eType = DPT_Outside;
        point.m_poSegment = isBefore ? &m_oBeginExtension : &m_oEndExtension;
        // The extension before the start is 1 long and ends there. With a start of 100, place 95
        // is measured from 99 and gives -4 along it, which eExtendBegin allows.
        point.m_dSegmentStartChainage = isBefore ? start - 1.0 : end;
        return isBefore ? CurveC::eExtendBegin : CurveC::eExtendEnd;
    }
    const unsigned index = isAtEnd ? GetSegmentCount() - 1 : isAtStart ? 0 : GetIndex().Find(place - start);
    const GMP::SegmentC& segment = *m_segments[index];
    point.m_nSegmentIndex = index;
    point.m_poSegment = &segment;
    point.m_dSegmentStartChainage = start + GetIndex().GetStart(index);
    if (isAtStart || isAtEnd) {
        point.m_eType = isAtEnd ? DPT_EOP : DPT_BOP;
        // Snapped to the exact end, so that a deviation within the tolerance does not carry over
        // into the distance along the element.
        place = isAtEnd ? end : start;
        return IsLine(segment)              ? (isAtEnd ? CurveC::eExtendEnd : CurveC::eExtendBegin)
               : GetArc(segment) != nullptr ? (isAtEnd ? CurveC::eExtendArcEnd : CurveC::eExtendArcBegin)
                                            : CurveC::eExtendNone;
    }
    // Index 0 has no element before it to classify a joint with.
    const bool isAtJoint = index > 0 && IsAt(place, point.m_dSegmentStartChainage);
    point.m_eType = isAtJoint ? GetTypeOfJoint(*m_segments[index - 1], segment) : GetTypeWithin(segment);
    return CurveC::eExtendNone;
}

int GtkReference2DC::CalculateDesignPoint(double chainage, double offset, GMP::Point3DC& point)
{
    // The outcome stays in m_oDesignPoint, also on failure, where type and error tell the reason.
    // Its chainage is the one asked for, even if the calculation uses a snapped place.
    m_oDesignPoint = GtkDesignPointC();
    m_oDesignPoint.m_dChainage = chainage;
    m_oDesignPoint.m_eType = DPT_Undefined;
    if (IsEmpty()) {
        return 1;
    }
    double place = chainage;
    const GMP::CurveC::ExtendT extend = FindDesignElement(place);
    // May move the point to another element with another start chainage, so the distance along can
    // only be worked out afterwards.
    if (ResolveArcOffset(offset) != 0) {
        return 1;
    }
    const double along = place - m_oDesignPoint.m_dSegmentStartChainage;
    const int result = m_oDesignPoint.m_poSegment->ComputePointAlongCurve(along, offset, m_oDesignPoint.m_oGmpPoint,
                                                                          GMP::CurveC::eProjAlongCurve, extend);
    if (!VERIFY(result == S_OK)) {
        m_oDesignPoint.m_eType = DPT_Invalid;
        m_oDesignPoint.m_eError = DPE_CalculationFailed;
        m_oDesignPoint.m_poSegment = nullptr;
        return result;
    }
    point = m_oDesignPoint.m_oGmpPoint;
    return 0;
}

/// Where an offset reaches the centre of the arc, the point may still lie on the neighbour.
int GtkReference2DC::ResolveArcOffset(double offset)
{
    GtkDesignPointC& point = m_oDesignPoint;
    if (!ReachesCentre(*point.m_poSegment, offset)) {
        return 0;
    }
    // An arc has no point here, but the straight extension has. Measured from 1 before the start,
    // the place comes to 1 along it, which is just its end at the start of the line.
    if (point.m_eType == DPT_BOP) {
        point.m_eType = DPT_BOP_EXT;
        point.m_poSegment = &m_oBeginExtension;
        point.m_nSegmentIndex = 0;
        point.m_dSegmentStartChainage = m_dStartChainage - 1.0;
        return 0;
    }
    if (point.m_eType == DPT_EOP) {
        point.m_eType = DPT_EOP_EXT;
        point.m_poSegment = &m_oEndExtension;
        point.m_nSegmentIndex = 0;
        point.m_dSegmentStartChainage = m_dStartChainage + GetLength();
        return 0;
    }
    if (point.m_eType == DPT_PC) {
        const unsigned before = point.m_nSegmentIndex - 1;
        const GMP::SegmentC& segment = *m_segments[before];
        // The joint is also the end of the element before, which can serve if it is a line or an
        // arc that the offset does not use up. For a line from 100 to 140 followed by a clockwise
        // arc of radius 20, offset 25 at 140 is taken at 40 along the line.
        if (GetTypeWithin(segment) != DPT_Invalid && !ReachesCentre(segment, offset)) {
            point.m_eType = DPT_PCB;
            point.m_poSegment = &segment;
            point.m_nSegmentIndex = before;
            point.m_dSegmentStartChainage = m_dStartChainage + GetIndex().GetStart(before);
            return 0;
        }
    }
    point.m_eType = DPT_Invalid;
    point.m_eError = DPE_CurveOffsetRadius;
    return 1;
}

/// A foot that may still turn out not to be the nearest.
struct GtkReference2DC::FootT {
    GtkDesignPointC m_place;
    double m_dOffset;  ///< at a corner the way there
};

int GtkReference2DC::ProjectPoint(const GMP::Point3DC& point, GMP::Point3DC& foot, double& distance, double& offset,
                                  double stopOffset)
{
    m_oBasePoint = GtkDesignPointC();
    m_oBasePoint.m_dChainage = m_dStartChainage;
    m_oBasePoint.m_eType = DPT_Undefined;
    if (IsEmpty() || point.IsEmpty()) {
        return 1;
    }
    std::optional<FootT> found = FindFoot(point, stopOffset);
    // An area with a foot on its outline needs no extension. For a line, a foot further off than
    // stopOffset still has to compete with the extensions; without any foot, the largest double
    // lets either end qualify.
    if (!found || !(IsArea() || CTT::IsLessEqual(std::abs(found->m_dOffset), stopOffset))) {
        // Behind an end that is nearer than the foot; a line that bends back has one for many of these points.
        const auto outside = FindExtensionFoot(point, found ? found->m_dOffset : std::numeric_limits<double>::max());
        found = outside ? outside : found;
    }
    if (!found) {
        return 1;
    }
    m_oBasePoint = found->m_place;
    foot = m_oBasePoint.m_oGmpPoint;
    // Counted from the start of the line, not as a chainage: with a start of 1000, a foot at
    // 1012.5 gives 12.5, and one before the start a negative distance.
    distance = m_oBasePoint.m_dChainage - m_dStartChainage;
    offset = found->m_dOffset;
    return 0;
}

std::optional<GtkReference2DC::FootT> GtkReference2DC::FindFoot(const GMP::Point3DC& point, double stopOffset) const
{
    const SegmentIndexC& index = GetIndex();
    const double x = point.GetX();
    const double y = point.GetY();
    double nearest = std::numeric_limits<double>::infinity();
    std::optional<FootT> best;
    // Place and nearest are set together, since later candidates are measured against nearest. It
    // holds the size of the offset, while the foot keeps the sign for the side.
    const auto take = [&](unsigned i, const GMP::Point3DC& place, double along, double offset) {
        const double start = m_dStartChainage + index.GetStart(i);
        best = FootT{{start + along, GetTypeWithin(*m_segments[i]), DPT_Undefined, DPE_None, place, m_segments[i].Get(),
                      i, start},
                     offset};
        nearest = std::abs(offset);
    };

    // An area closes on itself, so its first corner is judged with the last element. For a line
    // the 0 keeps the first vertex from being taken as a corner.
    double aheadOfLast = IsArea() ? index.GetEnds(GetSegmentCount() - 1, x, y).m_dAheadOfEnd : 0.0;
    // Ends at the first foot within stopOffset, even if a later element would be nearer.
    for (unsigned i = 0; i < m_segments.size() && !CTT::IsLessEqual(nearest, stopOffset); ++i) {
        const auto ends = index.GetEnds(i, x, y);
        // On the outer side of a corner no perpendicular meets the line, and the next one may be far away.
        if (aheadOfLast > TOLERANCE && ends.m_dAheadOfStart < -TOLERANCE) {
            const GMP::SegmentC& before = *m_segments[i > 0 ? i - 1 : m_segments.size() - 1];
            const GMP::Point3DC& corner = *m_segments[i]->GetFromPoint();
            const double away = GMP::PlanDistance(point, corner);
            if (IsNearer(away, nearest)) {
                // The outer side of a turn to the left is the right one, however sharp the turn is.
                const double turn = std::sin(m_segments[i]->GetStartDirection() - before.GetEndDirection());
                // The sine needs no care for directions that pass the full circle: from 350 to 10
                // degrees the difference is -340, and its sine of 0.34 is positive, as for any
                // left turn below 180 degrees.
                take(i, corner, 0.0, std::copysign(away, turn));
            }
        }
        aheadOfLast = ends.m_dAheadOfEnd;

        GMP::Point3DC place;
        double along = 0.0;
        double offset = 0.0;
        // The index is asked first, which spares the projection where no nearer foot is possible.
        // Only feet on the element itself count, as it may not be extended.
        if (index.CanHaveFoot(i, ends, x, y, nearest) &&
            m_segments[i]->ProjectPoint(point, GMP::CurveC::eProjAlongCurve, place, GMP::CurveC::eExtendNone, along,
                                        offset) == S_OK &&
            IsNearer(offset, nearest)) {
            take(i, place, along, offset);
        }
    }
    return best;
}

/// On the straight before the start or behind the end, when that end is nearer than this.
std::optional<GtkReference2DC::FootT> GtkReference2DC::FindExtensionFoot(const GMP::Point3DC& point,
                                                                         double distance) const
{
    const auto project = [&](const GMP::LineC& line, const GMP::Point3DC& end, GMP::CurveC::ExtendT extend,
                             double start) -> std::optional<FootT> {
        GMP::Point3DC place;
        double along = 0.0;
        double offset = 0.0;
        // The distance to the end itself decides whether its extension is tried, not the offset
        // from the extension, which can be small even for a point far behind the end.
        if (!IsNearer(GMP::PlanDistance(point, end), distance) ||
            line.ProjectPoint(point, GMP::CurveC::eProjAlongCurve, place, extend, along, offset) != S_OK) {
            return std::nullopt;
        }
        return FootT{{start + along, DPT_Outside, DPT_Undefined, DPE_None, place, &line, 0, start}, offset};
    };
    const auto begin = project(m_oBeginExtension, *GetStartPoint(), GMP::CurveC::eExtendBegin, m_dStartChainage - 1.0);
    const auto end = project(m_oEndExtension, *GetEndPoint(), GMP::CurveC::eExtendEnd, m_dStartChainage + GetLength());
    // At equal offsets the extension behind the end wins. When neither has a foot, begin is
    // returned empty.
    return !end || (begin && IsNearer(begin->m_dOffset, end->m_dOffset)) ? begin : end;
}

double GtkReference2DC::GetHeightAt(double distance) const
{
    if (IsEmpty()) {
        return GMP::UNDEFINED;
    }
    const double start = GetStartPoint()->GetX();
    const double end = GetEndPoint()->GetX();
    // Rounding at either end must not turn a valid distance into an undefined height.
    distance = IsAt(distance, start) ? start : IsAt(distance, end) ? end : distance;
    // Written as a negation so that a distance that is not a number is turned away as well.
    if (!(distance >= start && distance <= end)) {
        return GMP::UNDEFINED;
    }
    // The index counts from the start of the profile, the element from its own first x. On a
    // straight element from x 20, height 5 to x 40, height 7, distance 30 is 10 along horizontally
    // and gives height 6.
    const GMP::SegmentC& segment = *m_segments[GetIndex().Find(distance - start)];
    GMP::Point3DC point;
    return segment.ComputePointAlongCurve(distance - segment.GetFromPoint()->GetX(), 0.0, point,
                                          GMP::CurveC::eProjHorizontal) == S_OK
               ? point.GetY()
               : GMP::UNDEFINED;
}

}  // namespace GTK
