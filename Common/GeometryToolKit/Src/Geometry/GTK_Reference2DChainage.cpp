// Chainages and offsets on a line.

#include "API_Assert.h"
#include "CTT_Compare.h"
#include "GMP_CircularArc.h"
#include "GTK_Reference2D.h"
#include "GTK_SegmentIndex.h"

#include <cmath>
#include <limits>

namespace GTK {
namespace {

constexpr double TOLERANCE = GtkReferenceGeometryC::TOLERANCE;

bool IsAt(double chainage, double other)
{
    return CTT::IsLessEqual(std::abs(chainage - other), TOLERANCE);
}

TYPE_DesignPointT GetTypeWithin(const GMP::SegmentC& segment)
{
    return IsLine(segment) ? DPT_OnLine : GetArc(segment) != nullptr ? DPT_OnArc : DPT_Invalid;
}

TYPE_DesignPointT GetTypeOfJoint(const GMP::SegmentC& before, const GMP::SegmentC& after)
{
    if (GetArc(after) != nullptr) {
        return DPT_PC;
    }
    return !IsLine(after) ? DPT_Invalid : IsLine(before) ? DPT_PI : GetArc(before) != nullptr ? DPT_PT : DPT_Invalid;
}

/// The offset passes the centre of this arc, so it has no point there.
bool ReachesCentre(const GMP::SegmentC& segment, double offset)
{
    const auto* arc = GetArc(segment);
    const double towardsCentre = arc == nullptr ? 0.0 : arc->IsClockwise() ? offset : -offset;
    return CTT::IsGreaterEqual(towardsCentre, TOLERANCE) &&
           CTT::IsLessEqual(std::abs(arc->GetRadius()) - towardsCentre, TOLERANCE);
}

}  // namespace

const GMP::SegmentC* GtkReference2DC::FindSegmentAtChainage(double chainage, unsigned& index,
                                                            double& segmentStartChainage) const
{
    index = 0;
    const double distance = chainage - m_dStartChainage;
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
    if (!isAtStart && !isAtEnd && (place < start || place > end)) {
        const bool isBefore = place < start;
        point.m_eType = DPT_Outside;
        point.m_poSegment = isBefore ? &m_oBeginExtension : &m_oEndExtension;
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
        place = isAtEnd ? end : start;
        return IsLine(segment)              ? (isAtEnd ? CurveC::eExtendEnd : CurveC::eExtendBegin)
               : GetArc(segment) != nullptr ? (isAtEnd ? CurveC::eExtendArcEnd : CurveC::eExtendArcBegin)
                                            : CurveC::eExtendNone;
    }
    const bool isAtJoint = index > 0 && IsAt(place, point.m_dSegmentStartChainage);
    point.m_eType = isAtJoint ? GetTypeOfJoint(*m_segments[index - 1], segment) : GetTypeWithin(segment);
    return CurveC::eExtendNone;
}

int GtkReference2DC::CalculateDesignPoint(double chainage, double offset, GMP::Point3DC& point)
{
    m_oDesignPoint = GtkDesignPointC();
    m_oDesignPoint.m_dChainage = chainage;
    m_oDesignPoint.m_eType = DPT_Undefined;
    if (IsEmpty()) {
        return 1;
    }
    double place = chainage;
    const GMP::CurveC::ExtendT extend = FindDesignElement(place);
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

int GtkReference2DC::ProjectPoint(const GMP::Point3DC& point, GMP::Point3DC& foot, double& distance, double& offset,
                                  double stopOffset)
{
    m_oBasePoint = GtkDesignPointC();
    m_oBasePoint.m_dChainage = m_dStartChainage;
    m_oBasePoint.m_eType = DPT_Undefined;
    if (IsEmpty() || point.IsEmpty()) {
        return 1;
    }
    const SegmentIndexC& index = GetIndex();
    const bool isClosed = m_nType == RT_Area2D || m_nType == RT_Area3D;
    double nearest = std::numeric_limits<double>::infinity();
    bool isCorner = false;

    const auto isNearer = [&](double found) { return CTT::IsGreaterEqual(nearest - std::abs(found), TOLERANCE); };
    const auto take = [&](unsigned i, const GMP::Point3DC& place, double along, double found, bool corner) {
        nearest = std::abs(found);
        isCorner = corner;
        foot = place;
        distance = index.GetStart(i) + along;
        offset = found;
        m_oBasePoint.m_poSegment = m_segments[i].Get();
        m_oBasePoint.m_nSegmentIndex = i;
        m_oBasePoint.m_dSegmentStartChainage = m_dStartChainage + index.GetStart(i);
        m_oBasePoint.m_eType = GetTypeWithin(*m_segments[i]);
    };

    const double x = point.GetX();
    const double y = point.GetY();
    double aheadOfLast = isClosed ? index.GetEnds(GetSegmentCount() - 1, x, y).m_dAheadOfEnd : 0.0;
    for (unsigned i = 0; i < m_segments.size() && !CTT::IsLessEqual(nearest, stopOffset); ++i) {
        const auto ends = index.GetEnds(i, x, y);
        // On the outer side of a corner no perpendicular meets the line, and the next one may be far away.
        if (aheadOfLast > TOLERANCE && ends.m_dAheadOfStart < -TOLERANCE) {
            const GMP::Point3DC& corner = *m_segments[i]->GetFromPoint();
            const double away = GMP::PlanDistance(point, corner);
            if (isNearer(away)) {
                // The outer side of a turn to the left is the right one, however sharp the turn is.
                const GMP::SegmentC& before = *m_segments[i > 0 ? i - 1 : m_segments.size() - 1];
                const double turn = std::sin(m_segments[i]->GetStartDirection() - before.GetEndDirection());
                take(i, corner, 0.0, std::copysign(away, turn), true);
            }
        }
        aheadOfLast = ends.m_dAheadOfEnd;

        GMP::Point3DC place;
        double along = 0.0;
        double found = 0.0;
        if (index.CanHaveFoot(i, ends, x, y, nearest) &&
            m_segments[i]->ProjectPoint(point, GMP::CurveC::eProjAlongCurve, place, GMP::CurveC::eExtendNone, along,
                                        found) == S_OK &&
            isNearer(found)) {
            take(i, place, along, found, false);
        }
    }

    GMP::Point3DC outside;
    double along = 0.0;
    double found = 0.0;
    const bool isInside = !std::isinf(nearest);
    if ((!isInside || (isCorner && !isClosed)) && FindExtensionFoot(point, outside, along, found) &&
        (!isInside || isNearer(found))) {
        const bool isBefore = along <= 0.0;
        foot = outside;
        distance = along;
        offset = found;
        m_oBasePoint.m_eType = DPT_Outside;
        m_oBasePoint.m_nSegmentIndex = 0;
        m_oBasePoint.m_poSegment = isBefore ? &m_oBeginExtension : &m_oEndExtension;
        m_oBasePoint.m_dSegmentStartChainage = m_dStartChainage + (isBefore ? -1.0 : GetLength());
    } else if (!isInside) {
        return 1;
    }
    m_oBasePoint.m_dChainage = m_dStartChainage + distance;
    m_oBasePoint.m_oGmpPoint = foot;
    return 0;
}

bool GtkReference2DC::FindExtensionFoot(const GMP::Point3DC& point, GMP::Point3DC& foot, double& distance,
                                        double& offset)
{
    using GMP::CurveC;
    GMP::Point3DC endFoot;
    double endAlong = 0.0;
    double endOffset = 0.0;
    const bool hasBegin = m_oBeginExtension.ProjectPoint(point, CurveC::eProjAlongCurve, foot, CurveC::eExtendBegin,
                                                         distance, offset) == S_OK;
    const bool hasEnd = m_oEndExtension.ProjectPoint(point, CurveC::eProjAlongCurve, endFoot, CurveC::eExtendEnd,
                                                     endAlong, endOffset) == S_OK;
    if (hasEnd && (!hasBegin || !CTT::IsGreaterEqual(std::abs(endOffset) - std::abs(offset), TOLERANCE))) {
        foot = endFoot;
        distance = GetLength() + endAlong;
        offset = endOffset;
    } else {
        distance -= 1.0;
    }
    return hasBegin || hasEnd;
}

double GtkReference2DC::GetHeightAt(double distance) const
{
    if (IsEmpty()) {
        return GMP::UNDEFINED;
    }
    const double start = GetStartPoint()->GetX();
    const double end = GetEndPoint()->GetX();
    distance = IsAt(distance, start) ? start : IsAt(distance, end) ? end : distance;
    if (!(distance >= start && distance <= end)) {
        return GMP::UNDEFINED;
    }
    const GMP::SegmentC& segment = *m_segments[GetIndex().Find(distance - start)];
    GMP::Point3DC point;
    return segment.ComputePointAlongCurve(distance - segment.GetFromPoint()->GetX(), 0.0, point,
                                          GMP::CurveC::eProjHorizontal) == S_OK
               ? point.GetY()
               : GMP::UNDEFINED;
}

}  // namespace GTK
