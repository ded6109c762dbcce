/*
 * Relates points to the outline of a tunnel profile: nearest element, position along the outline,
 * distance from it and from the top, and the reverse. ProjectPoint and CalcTopPosition do the main
 * work, and several other calculations build on them. ProjectPoint takes heights relative to the
 * axis and adds the axis height, which GetReferenceHeight finds once and keeps. Offsets count
 * positive to the outside and distances from the top positive clockwise, whichever way the outline
 * is drawn.
 */
#include "WP_TunnelCalc.h"

#include "API_Assert.h"
#include "RCL_PolarPoint.h"
#include "WPT_TunnelLayer.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"

#include <cmath>
#include <numbers>

namespace WP {

namespace {

constexpr double HALF_PI = std::numbers::pi / 2;
constexpr double FAR_AWAY = 10000.0;

GMP::RefCountPtrC<RCL::LayerC> GetSelectedLayer()
{
    const ObjectWizardModelC* wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    return VERIFY(wizard != nullptr) ? wizard->GetSelectedLayer() : GMP::RefCountPtrC<RCL::LayerC>();
}

/// In the plane of the section.
GMP::Point3DC MakePoint(double x, double y)
{
    return {x, y, GMP::UNDEFINED};
}

}  // namespace

// Without a selected tunnel layer the answer is false, so the outline counts as anticlockwise.
bool IsOutlineClockwise()
{
    const auto layer = GetSelectedLayer();
    const auto* tunnel = dynamic_cast<const WPT::TunnelLayerC*>(layer.Get());
    return VERIFY(tunnel != nullptr) && tunnel->IsProfileClockwise();
}

bool IsClosedProfile(const CrossSectionC& profile)
{
    constexpr double largestGap = 0.01;

    if (profile.GetEdgeCount() < 2) {
        return false;
    }
    const auto outline = profile.GetOutline();
    return outline.Get() != nullptr && GMP::PlanDistance(*outline->GetFromPoint(), *outline->GetToPoint()) < largestGap;
}

void GetNearestEndPoint(const GMP::SegmentC& curve, const GMP::Point3DC& point, GMP::Point3DC& end, double& distance,
                        double& along)
{
    const double toStart = GMP::PlanDistance(point, *curve.GetFromPoint());
    const double toEnd = GMP::PlanDistance(point, *curve.GetToPoint());
    const bool isStart = toEnd > toStart;
    end = isStart ? *curve.GetFromPoint() : *curve.GetToPoint();
    along = isStart ? 0.0 : curve.GetLength();
    // distance goes in for its sign and comes out as the distance with that sign.
    distance = std::copysign(isStart ? toStart : toEnd, distance);
}

TunnelCalcC::TunnelCalcC(const GMP::RefCountPtrC<CrossSectionC>& profile, const RCL::DoubleC& rotation)
    : m_dRotation(rotation), m_pProfile(profile)
{
    // Without an outline IsValid is false, and the calculations return an error instead of using
    // m_pOutline.
    if (m_pProfile.Get() != nullptr && !m_pProfile->IsEmpty()) {
        m_pOutline = m_pProfile->GetOutline();
    }
}

bool TunnelCalcC::IsValid() const
{
    return m_pOutline.Get() != nullptr && !m_pOutline->IsEmpty();
}

// Kept after the first success, so one object serves one profile and layer; a failure is tried
// again at the next call.
int TunnelCalcC::GetReferenceHeight(RCL::DoubleC& height)
{
    height.Reset();
    if (!m_dRefHeight.IsValid()) {
        const auto layer = GetSelectedLayer();
        const auto* tunnel = dynamic_cast<const WPT::TunnelLayerC*>(layer.Get());
        if (!VERIFY(tunnel != nullptr)) {
            return TR_Failed;
        }
        if (const int result = tunnel->GetProfileReferenceHeight(*m_pProfile, m_dRefHeight); result != TR_Ok) {
            return result;
        }
    }
    height = m_dRefHeight;
    return TR_Ok;
}

// Straight up without a rotation; a positive rotation leans the axis to the right.
RCL::DoubleC TunnelCalcC::GetAxisDirection() const
{
    return m_dRotation.IsValid() ? HALF_PI - m_dRotation : HALF_PI;
}

// Sum of the lengths before the element: for lengths 4, 3 and 5 element 2 begins at 7.
double TunnelCalcC::GetElementStart(unsigned element) const
{
    double start = 0.0;
    for (unsigned i = 0; i < element; ++i) {
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        m_pOutline->GetSegment(i, segment);
        start += segment->GetLength();
    }
    return start;
}

bool TunnelCalcC::HasLength(unsigned element) const
{
    constexpr double noLength = 1e-6;

    GMP::RefCountPtrC<GMP::SegmentC> segment;
    return m_pOutline->GetSegment(element, segment) == S_OK && segment->GetLength() >= noLength;
}

std::optional<unsigned> TunnelCalcC::FindNeighbour(unsigned element, bool ahead) const
{
    const unsigned count = m_pOutline->GetSegmentCount();
    const bool isClosed = IsClosedProfile(*m_pProfile);
    for (unsigned i = 1; i < count; ++i) {
        if (!isClosed && (ahead ? element + i >= count : i > element)) {
            return std::nullopt;
        }
        // In a closed outline of 5 elements the one before element 0 is (0 + 5 - 1) % 5 = 4.
        const unsigned index = (ahead ? element + i : element + count - i) % count;
        if (HasLength(index)) {
            return index;
        }
    }
    return std::nullopt;
}

// Decides the side for a point that has no foot on the element, by the direction midway between
// the element and its neighbour at that corner. At a free end the element's own direction counts.
bool TunnelCalcC::IsRightOfEnd(unsigned element, bool atEnd, const GMP::Point3DC& point) const
{
    GMP::RefCountPtrC<GMP::SegmentC> segment;
    m_pOutline->GetSegment(element, segment);
    const GMP::Point3DC corner = atEnd ? *segment->GetToPoint() : *segment->GetFromPoint();
    const double direction = atEnd ? segment->GetEndDirection() : segment->GetStartDirection();
    double x = std::cos(direction);
    double y = std::sin(direction);
    if (const auto neighbour = FindNeighbour(element, atEnd)) {
        m_pOutline->GetSegment(*neighbour, segment);
        const double beyond = atEnd ? segment->GetStartDirection() : segment->GetEndDirection();
        // The sum of two unit vectors points midway between them, without the jump that averaging
        // angles has at a full turn.
        x += std::cos(beyond);
        y += std::sin(beyond);
    }
    return (point.GetX() - corner.GetX()) * y > (point.GetY() - corner.GetY()) * x;
}

// x and y count from the reference height; foot comes back in the heights of the section. With an
// element given, that element is used even if another is nearer.
int TunnelCalcC::ProjectPoint(double x, double y, double& along, double& offset, GMP::Point3DC& foot,
                              const unsigned* element)
{
    RCL::DoubleC reference;
    if (!VERIFY(IsValid())) {
        return TR_NoProfile;
    }
    if (!VERIFY(GetReferenceHeight(reference) == TR_Ok)) {
        return TR_Failed;
    }
    const GMP::Point3DC point = MakePoint(x, y + reference.GetDbl());
    const unsigned count = m_pOutline->GetSegmentCount();
    unsigned index = element != nullptr ? *element : count;
    GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
    // A null element and a number beyond the last both lead to the search for the nearest edge.
    if (index >= count && !m_pProfile->FindNearestEdge(point.GetX(), point.GetY(), edge, index)) {
        return TR_NothingNear;
    }
    GMP::RefCountPtrC<GMP::SegmentC> curve;
    if (m_pOutline->GetSegment(index, curve) != S_OK) {
        return TR_NoElementCurve;
    }
    // A doubled corner has no side; the next element begins there.
    while (element == nullptr && index + 1 < count && !HasLength(index)) {
        m_pOutline->GetSegment(++index, curve);
    }
    const double start = GetElementStart(index);
    offset = 0.0;
    if (curve->ProjectPoint(point, GMP::CurveC::eProjAlongCurve, foot, GMP::CurveC::eExtendNone, along, offset) !=
        S_OK) {
        // Without extension a point beyond the ends has no foot, and the nearer end takes its
        // place. For the start along is exactly 0.0, which tells IsRightOfEnd which corner to look
        // at.
        GetNearestEndPoint(*curve, point, foot, offset, along);
        offset = std::copysign(offset, IsRightOfEnd(index, along != 0.0, point) ? 1.0 : -1.0);
    }
    along += start;
    // Until here offset is positive to the right of the curve, which is the outside when drawn
    // anticlockwise; the change of sign makes the outside positive for both.
    if (IsOutlineClockwise()) {
        offset = -offset;
    }
    return TR_Ok;
}

int TunnelCalcC::CalcDistanceToProfile(const RCL::DoubleC& shiftX, const RCL::DoubleC& shiftY, const RCL::DoubleC& x,
                                       const RCL::DoubleC& y, double& offset, GMP::Point3DC& foot)
{
    if (!IsValid()) {
        return TR_Failed;
    }
    double along = 0.0;
    // The profile is thought moved by the shift. Moving the point back instead lets the outline
    // stay as it is, and foot is moved forward again.
    const int result = ProjectPoint((x - shiftX).GetDbl(), (y - shiftY).GetDbl(), along, offset, foot, nullptr);
    if (result == TR_Ok) {
        foot = MakePoint(foot.GetX() + shiftX.GetDbl(), foot.GetY() + shiftY.GetDbl());
    }
    return result;
}

int TunnelCalcC::CalcPointAtDistance(const RCL::DoubleC& along, const RCL::DoubleC& offset, double& x, double& y)
{
    if (!IsValid()) {
        return TR_NoProfile;
    }
    // Turns the outside offset back into a side of the curve, the reverse of ProjectPoint.
    const double side = IsOutlineClockwise() ? -offset.GetDbl() : offset.GetDbl();
    GMP::Point3DC point;
    if (!along.IsValid() || m_pOutline->ComputePointAlongCurve(along.GetDbl(), side, point) != S_OK) {
        return TR_BeyondProfile;
    }
    RCL::DoubleC reference;
    if (!VERIFY(GetReferenceHeight(reference) == TR_Ok)) {
        return TR_NoProfile;
    }
    x = point.GetX();
    y = point.GetY() - reference.GetDbl();
    return TR_Ok;
}

int TunnelCalcC::CalcPointAtElement(unsigned element, double percentage, double offset, double& x, double& y)
{
    if (!IsValid()) {
        return TR_NoProfile;
    }
    if (element >= m_pOutline->GetSegmentCount()) {
        return TR_ElementOutOfRange;
    }
    GMP::RefCountPtrC<GMP::SegmentC> curve;
    if (!VERIFY(m_pOutline->GetSegment(element, curve) == S_OK)) {
        return TR_NoElement;
    }
    const double side = IsOutlineClockwise() ? -offset : offset;
    GMP::Point3DC point;
    // With 25 percent on an element of length 8 the place is 2 from its start.
    if (!VERIFY(curve->ComputePointAlongCurve(percentage / 100.0 * curve->GetLength(), side, point) == S_OK)) {
        return TR_BeyondProfile;
    }
    RCL::DoubleC reference;
    if (!VERIFY(GetReferenceHeight(reference) == TR_Ok)) {
        return TR_NoProfile;
    }
    x = point.GetX();
    y = point.GetY() - reference.GetDbl();
    return TR_Ok;
}

int TunnelCalcC::CalcRayCrossings(const RCL::DoubleC& x, const RCL::DoubleC& y, const RCL::DoubleC& angle,
                                  const bool* onlyToTheRight, GMP::PointCollectionC& crossings)
{
    RCL::DoubleC reference;
    if (!VERIFY(IsValid() && x.IsValid() && y.IsValid() && angle.IsValid())) {
        return TR_Failed;
    }
    crossings.Clear();
    if (!VERIFY(GetReferenceHeight(reference) == TR_Ok)) {
        return TR_Failed;
    }
    const GMP::Point3DC start = MakePoint(x.GetDbl(), y.GetDbl() + reference.GetDbl());
    GMP::LineC ray;
    if (!VERIFY(ray.Create(start, angle.GetDbl(), FAR_AWAY) == S_OK)) {
        return TR_Failed;
    }
    for (unsigned i = 0; i < m_pOutline->GetSegmentCount(); ++i) {
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        GMP::PointCollectionC found;
        m_pOutline->GetSegment(i, segment);
        segment->Intersect(ray, found);
        GMP::Point3DC point;
        for (unsigned k = 0; found.GetItem(k, point); ++k) {
            // With a null or false filter, crossings on both sides of the start stay. A crossing
            // at the joint of two elements may appear twice.
            if (onlyToTheRight == nullptr || !*onlyToTheRight || point.GetX() > start.GetX()) {
                crossings.Append(MakePoint(point.GetX(), point.GetY() - reference.GetDbl()), 0.0, 0.0);
            }
        }
    }
    return crossings.GetCount() > 0 ? TR_Ok : TR_Failed;
}

// Here y is a height in the section, with the reference height included, as are the results.
int TunnelCalcC::CalcAxisIntersections(const RCL::DoubleC& x, const RCL::DoubleC& y, GMP::Point3DC& highest,
                                       GMP::Point3DC& lowest) const
{
    constexpr double samePlace = 0.001;  // two elements that join at the top

    highest = lowest = GMP::Point3DC();
    if (!VERIFY(IsValid())) {
        return TR_Failed;
    }
    const GMP::Point3DC centre = MakePoint(x.GetDbl(), y.GetDbl());
    // Runs both ways from the centre, so that top and bottom are both hit even when the axis
    // leans.
    const GMP::LineC axis(RCL::PolarPoint(centre, GetAxisDirection(), -FAR_AWAY, 0.0),
                          RCL::PolarPoint(centre, GetAxisDirection(), FAR_AWAY, 0.0));
    for (unsigned i = 0; i < m_pOutline->GetSegmentCount(); ++i) {
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        GMP::PointCollectionC found;
        m_pOutline->GetSegment(i, segment);
        segment->Intersect(axis, found);
        GMP::Point3DC point;
        for (unsigned k = 0; found.GetItem(k, point); ++k) {
            if (highest.IsEmpty() || point.GetY() > highest.GetY()) {
                highest = point;
            }
            if (lowest.IsEmpty() || point.GetY() < lowest.GetY()) {
                lowest = point;
            }
        }
    }
    if (highest.IsEmpty()) {
        return TR_Failed;
    }
    // An empty lowest tells CalcTopPosition that the axis crosses the outline in one place, as
    // with a lining open at the bottom.
    if (GMP::PlanDistance(highest, lowest) < samePlace) {
        lowest = GMP::Point3DC();
    }
    return TR_Ok;
}

// backArc and forwardArc tell how far one can go from the top against and along the drawing
// direction before reaching the bottom, or the end of an open outline.
int TunnelCalcC::CalcTopPosition(RCL::DoubleC& top, RCL::DoubleC& backArc, RCL::DoubleC& forwardArc)
{
    top = backArc = forwardArc = RCL::DoubleC();
    RCL::DoubleC reference;
    GMP::Point3DC highest;
    GMP::Point3DC lowest;
    if (!VERIFY(IsValid()) || !VERIFY(GetReferenceHeight(reference) == TR_Ok) ||
        CalcAxisIntersections(0.0, reference, highest, lowest) != TR_Ok) {
        return TR_Failed;
    }
    // ProjectPoint adds the reference height itself, so it is taken off here.
    const auto findPosition = [&](const GMP::Point3DC& point, double& along) {
        double offset = 0.0;
        GMP::Point3DC foot;
        return ProjectPoint(point.GetX(), point.GetY() - reference.GetDbl(), along, offset, foot, nullptr) == TR_Ok;
    };
    const double length = m_pOutline->GetLength();
    double highestAt = 0.0;
    double lowestAt = 0.0;
    if (!VERIFY(findPosition(highest, highestAt))) {
        return TR_Failed;
    }
    if (lowest.IsEmpty()) {
        backArc = highestAt;
        forwardArc = length - highestAt;
    } else if (!VERIFY(findPosition(lowest, lowestAt))) {
        return TR_Failed;
    } else if (highestAt < lowestAt) {
        // With length 20, top at 3 and bottom at 11 the way forward is 8 and the way back, over
        // the start of the outline, is 12.
        forwardArc = lowestAt - highestAt;
        backArc = length - forwardArc.GetDbl();
    } else {
        backArc = highestAt - lowestAt;
        forwardArc = length - backArc.GetDbl();
    }
    top = highestAt;
    return TR_Ok;
}

// When out of range, limit gets the largest allowed distance with the sign of fromTop. False also
// comes back when there is no top.
bool TunnelCalcC::IsDistanceFromTopOutOfRange(double fromTop, double& limit)
{
    limit = 0.0;
    RCL::DoubleC top;
    RCL::DoubleC backArc;
    RCL::DoubleC forwardArc;
    if (!VERIFY(CalcTopPosition(top, backArc, forwardArc) == TR_Ok)) {
        return false;
    }
    // fromTop counts clockwise, forward along the drawing direction.
    const double forward = IsOutlineClockwise() ? fromTop : -fromTop;
    const double arc = forward < 0 ? backArc.GetDbl() : forwardArc.GetDbl();
    if (std::abs(fromTop) <= arc) {
        return false;
    }
    limit = std::copysign(arc, fromTop);
    return true;
}

int TunnelCalcC::CalcPointAtDistanceFromTop(const RCL::DoubleC& fromTop, const RCL::DoubleC& offset, double& x,
                                            double& y)
{
    RCL::DoubleC top;
    RCL::DoubleC backArc;
    RCL::DoubleC forwardArc;
    if (!IsValid()) {
        return TR_NoProfile;
    }
    if (!VERIFY(CalcTopPosition(top, backArc, forwardArc) == TR_Ok)) {
        return TR_NoTop;
    }
    const double forward = IsOutlineClockwise() ? fromTop.GetDbl() : -fromTop.GetDbl();
    // Negated so that NaN, for which the comparison is false, is refused as well.
    if (!(std::abs(forward) <= (forward < 0 ? backArc : forwardArc).GetDbl())) {
        return TR_BeyondBottom;
    }
    const double length = m_pOutline->GetLength();
    double along = top.GetDbl() + forward;
    // Goes round the start or end of a closed outline: with length 20 and top 3, going back 5
    // gives -2 and so 18. In an open one the arcs checked above already end there.
    along += along < 0 ? length : along > length ? -length : 0.0;
    return CalcPointAtDistance(along, offset, x, y);
}

// element is read when nearest is false and written on success, counting from one; along, offset
// and percentage describe the same foot, and foot gets the shift back.
int TunnelCalcC::CalcActualValues(const RCL::DoubleC& shiftX, const RCL::DoubleC& shiftY, const RCL::DoubleC& x,
                                  const RCL::DoubleC& y, bool nearest, unsigned& element, double& percentage,
                                  double& offset, double& along, RCL::DoubleC& fromTop, GMP::Point3DC& foot)
{
    constexpr double endTolerance = 0.00000001;
    constexpr double startTolerance = 0.00001;

    fromTop.Reset();
    if (!IsValid()) {
        return TR_Failed;
    }
    // Element 0 wraps to the largest unsigned number, for which GetSegment below finds nothing and
    // TR_NoElementCurve is returned.
    unsigned index = element - 1;
    const int result =
        ProjectPoint((x - shiftX).GetDbl(), (y - shiftY).GetDbl(), along, offset, foot, nearest ? nullptr : &index);
    if (result != TR_Ok) {
        return result;
    }
    const double length = m_pOutline->GetLength();
    RCL::DoubleC top;
    RCL::DoubleC backArc;
    RCL::DoubleC forwardArc;
    // Without a top fromTop stays undefined, and the other values are still computed.
    if (CalcTopPosition(top, backArc, forwardArc) == TR_Ok) {
        double forward = along - top.GetDbl();
        // Takes the way round that doesn't cross the bottom: with length 20, top 3 and forwardArc
        // 8, a foot at 15 is 12 forward, which becomes -8.
        if (forward > 0 && forward > forwardArc.GetDbl()) {
            forward -= length;
        } else if (forward <= 0 && -forward > backArc.GetDbl()) {
            forward += length;
        }
        fromTop = IsOutlineClockwise() ? forward : -forward;
    }

    GMP::RefCountPtrC<GMP::SegmentC> segment;
    double start = 0.0;
    if (nearest) {
        // Pulls the very end back into the last element, so that the search has a place inside it.
        const double onElement = along + endTolerance >= length ? along - endTolerance : along;
        if (m_pOutline->GetSegmentAt(onElement, segment, &index, &start) != S_OK) {
            return TR_NoElementCurve;
        }
    } else {
        if (m_pOutline->GetSegment(index, segment) != S_OK) {
            return TR_NoElementCurve;
        }
        start = GetElementStart(index);
    }
    element = index + 1;
    const double onElement = along - start;
    // Small values become zero, which also keeps an element without length from dividing by zero.
    percentage = std::abs(onElement) < startTolerance ? 0.0 : onElement / segment->GetLength() * 100.0;
    foot = MakePoint(foot.GetX() + shiftX.GetDbl(), foot.GetY() + shiftY.GetDbl());
    return TR_Ok;
}

// Gives coordinates in the system of the turned axis: along counts from the reference height,
// across beside the axis. It needs a valid rotation, where GetAxisDirection would fall back to the
// vertical.
int TunnelCalcC::CalcRotatedOffsets(const RCL::DoubleC& shiftX, const RCL::DoubleC& shiftY, const RCL::DoubleC& x,
                                    const RCL::DoubleC& y, RCL::DoubleC& across, RCL::DoubleC& along)
{
    across.Reset();
    along.Reset();
    RCL::DoubleC reference;
    if (!IsValid() || !x.IsValid() || !y.IsValid() || !m_dRotation.IsValid()) {
        return TR_Failed;
    }
    if (!VERIFY(GetReferenceHeight(reference) == TR_Ok)) {
        return TR_Failed;
    }
    GMP::LineC axis;
    if (!VERIFY(axis.Create(MakePoint(0.0, reference.GetDbl()), GetAxisDirection().GetDbl(), FAR_AWAY) == S_OK)) {
        return TR_Failed;
    }
    const GMP::Point3DC point = MakePoint((x - shiftX).GetDbl(), (y + reference - shiftY).GetDbl());
    GMP::Point3DC foot;
    double onAxis = 0.0;
    double beside = 0.0;
    if (axis.ProjectPoint(point, GMP::CurveC::eProjAlongCurve, foot, GMP::CurveC::eExtendEmbedded, onAxis, beside) !=
        S_OK) {
        return TR_Failed;
    }
    across = beside;
    along = onAxis;
    return TR_Ok;
}

}  // namespace WP
