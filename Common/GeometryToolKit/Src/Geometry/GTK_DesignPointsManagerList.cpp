/*
 * Computes the points that the manager steps through. Key points come from the joints of the
 * elements, where corners at an offset can give up to three points, and from centres and middles
 * of arcs; joints and high or low points of the profile build on them. Regular points are computed
 * separately for a window around a chainage. FillDesignPointsVector merges these three lists into
 * one, sorted by list chainage, which places a meeting point at its corner. The searches and
 * merges rely on that order, so each step adds its points in order of chainage.
 */
#include "GTK_DesignPointsManagerList.h"

#include "API_Assert.h"
#include "CTT_Compare.h"
#include "GMP_CircularArc.h"
#include "GMP_Parabola2.h"
#include "GTK_DesignPointsManager.h"
#include "GTK_OffsetJoint.h"
#include "GTK_Reference3D.h"
#include "GTK_Segments.h"

#include <algorithm>
#include <cmath>

namespace GTK {
namespace {

constexpr double TOLERANCE = GtkReferenceGeometryC::TOLERANCE;

// Both lists must be sorted already. Where chainages are equal, the points that are there stay
// before the further ones.
void SortIn(std::vector<GtkDesignPointC>& points, const std::vector<GtkDesignPointC>& further)
{
    std::vector<GtkDesignPointC> merged;
    merged.reserve(points.size() + further.size());
    std::merge(points.begin(), points.end(), further.begin(), further.end(), std::back_inserter(merged),
               [](const auto& a, const auto& b) { return GetListChainage(a) < GetListChainage(b); });
    points = std::move(merged);
}

void CountOnElementBefore(GtkDesignPointC& point, const GtkDesignPointC& corner, const GMP::SegmentC& before)
{
    // At the end of the geometry the corner already counts on the last element, so its index
    // stays. The type is read here, so callers that pass the corner as the point too have to
    // change its type afterwards.
    point.m_nSegmentIndex = corner.m_eType == DPT_EOP ? corner.m_nSegmentIndex : corner.m_nSegmentIndex - 1;
    point.m_dSegmentStartChainage = corner.m_dChainage - before.GetLength();
    point.m_poSegment = &before;
}

/// Where the offset elements of a corner meet. Its chainage is that of its foot on the tangent of one of the elements.
/// @param before the element on whose tangent it counts; null for the one behind the corner
std::optional<GtkDesignPointC> MakeMeetingPoint(const OffsetJointT& joint, const GMP::Point3DC& crossing,
                                                const GtkDesignPointC& corner, const GMP::SegmentC* before)
{
    // The tangent behind the corner starts there, the one before ends there, which decides how the
    // chainage is counted below.
    const GMP::LineC& tangent = before == nullptr ? joint.m_after : joint.m_before;
    GMP::Point3DC foot;
    double along = 0.0;
    double offset = 0.0;
    if (!VERIFY(tangent.ProjectPoint(crossing, GMP::CurveC::eProjAlongCurve, foot, GMP::CurveC::eExtendEmbedded, along,
                                     offset) == S_OK)) {
        return std::nullopt;
    }
    GtkDesignPointC meeting = corner;
    meeting.m_oGmpPoint = crossing;
    // Begin and end of a closed geometry keep types of their own, so that GetBeginPoint and
    // GetEndPoint find them.
    meeting.m_eType = corner.m_eType == DPT_BOP   ? DPT_BOP_BPF
                      : corner.m_eType == DPT_EOP ? DPT_EOP_BPB
                      : before == nullptr         ? DPT_BPF
                                                  : DPT_BPB;
    meeting.m_dChainage += along;
    if (before != nullptr) {
        CountOnElementBefore(meeting, corner, *before);
        // The distance counts from the start of the tangent, which ends at the corner. For a
        // corner at 100, a tangent of 30 and a foot at 26 the chainage is 96.
        meeting.m_dChainage -= tangent.GetLength();
    }
    return meeting;
}

}  // namespace

bool IsAt(double chainage, double other)
{
    return CTT::IsLessEqual(std::abs(chainage - other), TOLERANCE);
}

bool IsOneOf(const GtkDesignPointC& point, unsigned types)
{
    return (point.m_eType & types) != 0;
}

// A meeting point is listed at its corner, not at its foot: a DPT_BPB with its foot at 96 on an
// element that ends at 100 gives 100. This keeps the points of one corner together and the list
// sorted.
double GetListChainage(const GtkDesignPointC& point)
{
    if (point.m_poSegment != nullptr && IsOneOf(point, DPT_BPF | DPT_BOP_BPF)) {
        return point.m_dSegmentStartChainage;
    }
    if (point.m_poSegment != nullptr && IsOneOf(point, DPT_BPB | DPT_EOP_BPB)) {
        return point.m_dSegmentStartChainage + point.m_poSegment->GetLength();
    }
    return point.m_dChainage;
}

std::vector<GtkDesignPointC>::iterator FindPointAt(std::vector<GtkDesignPointC>& points, double chainage)
{
    // A binary search, so the points must be sorted by list chainage. It stops at the first of
    // several that coincide.
    const auto found = std::partition_point(points.begin(), points.end(), [chainage](const GtkDesignPointC& point) {
        return GetListChainage(point) < chainage && !IsAt(GetListChainage(point), chainage);
    });
    return found != points.end() && IsAt(GetListChainage(*found), chainage) ? found : points.end();
}

// Points at the joints.

void GtkDesignPointsManagerC::ComputeKeyPoints()
{
    m_vKeyPoints.clear();
    const unsigned count = m_poReference->GetSegmentCount();
    double chainage = m_poReference->GetStartChainage();
    TYPE_DesignPointT typeBefore = DPT_Undefined;
    // Joint i lies between the elements i - 1 and i, so there is one more joint than elements. An
    // empty reference gives none.
    for (unsigned i = 0; count > 0 && i <= count; ++i) {
        GMP::Point3DC place;
        const int result = m_poReference->CalculateDesignPoint(chainage, m_dOffset, place);
        const GtkDesignPointC calculated = m_poReference->GetDesignPoint();
        // The begin takes the last element as the one before and the end takes the first as the
        // one after, which is what a closed geometry needs.
        const GMP::SegmentC& before = *m_poReference->GetSegment(i > 0 ? i - 1 : count - 1);
        const GMP::SegmentC& after = *m_poReference->GetSegment(i < count ? i : 0);
        // An offset that reaches the centre of an arc has no point there.
        if (result == 0 && calculated.m_eError == DPE_None) {
            GtkDesignPointC key = calculated;
            // After these types of the joint before, the end of an arc is listed as DPT_PTF and
            // gets no corner treatment.
            if (key.m_eType == DPT_PT && (typeBefore & (DPT_Invalid | DPT_PCB | DPT_BOP_EXT)) != 0) {
                key.m_eType = DPT_PTF;
            }
            if (IsOneOf(key, DPT_PC | DPT_PT | DPT_PI) || (IsClosed() && IsOneOf(key, DPT_BOP | DPT_EOP))) {
                ProcessAnglePoint(before, after, key);
            }
            // A corner that cannot be built is left out, but the points of an arc that begins here
            // are still added.
            if (key.m_eError == DPE_None) {
                m_vKeyPoints.push_back(key);
            }
            if (i < count) {
                // Takes the calculated point, as the type of the key may have been changed by the
                // corner.
                AddCurveKeyPoints(calculated, i);
            }
        }
        typeBefore = calculated.m_eType;
        chainage += i < count ? after.GetLength() : 0.0;
    }
    // Has to wait until the loop ends, when the points are complete, and comes before the profile,
    // which takes over just the key points that are left.
    std::erase_if(m_vKeyPoints, [this](const auto& point) { return !IsOneOf(point, m_nKeyPointTypeFilter); });
    ComputeVerticalKeyPoints();
}

/// Adds the points that a corner has at an offset, before the given one, which becomes the last of them.
void GtkDesignPointsManagerC::ProcessAnglePoint(const GMP::SegmentC& before, const GMP::SegmentC& after,
                                                GtkDesignPointC& corner)
{
    // Both are read before the type of the corner is changed below.
    const bool isBegin = corner.m_eType == DPT_BOP;
    const bool isEnd = corner.m_eType == DPT_EOP;
    const OffsetJointT joint(before, after, m_dOffset);
    // The error makes ComputeKeyPoints drop the point.
    if (joint.m_eKind == OffsetJointT::ShortElement) {
        corner.m_eError = DPE_ShortElement;
        return;
    }
    // Without a meeting point the corner stays one point, and the setting for the tangent decides
    // whether an angle point counts on the element before or behind. Smooth joints of arcs, begin
    // and end keep their type.
    if (!joint.HasIntersection() || joint.IsSmooth()) {
        if (corner.m_eType == DPT_PI && !m_bUseForwardTangent) {
            CountOnElementBefore(corner, corner, before);
            corner.m_eType = DPT_APB;
        } else if (corner.m_eType == DPT_PI || (IsOneOf(corner, DPT_PC | DPT_PT) && !joint.IsSmooth())) {
            corner.m_eType = DPT_APF;
        }
        return;
    }
    GMP::Point3DC crossing;
    if (!joint.FindIntersection(before, after, m_dOffset, crossing)) {
        corner.m_eError = DPE_AnglePointIntersection;
        return;
    }
    // The begin has no element before it to count on and the end none behind, so the setting
    // matters just in between.
    const bool isForward = isBegin || (!isEnd && m_bUseForwardTangent);
    auto meeting = MakeMeetingPoint(joint, crossing, corner, isForward ? nullptr : &before);
    if (!meeting) {
        return;
    }
    // On the inner side the offset elements cross, and the meeting point replaces the corner. On
    // the outer side they leave a gap, so their ends are listed too. With a positive turn an
    // offset of -3 is outside and 3 is inside.
    const bool isOutside = joint.m_dTurn >= 0.0 ? m_dOffset < 0.0 : m_dOffset >= 0.0;
    if (!isOutside) {
        corner = *meeting;
        return;
    }
    if (!isBegin && !isEnd) {
        // End of the offset element before the corner, calculated on its tangent. It is added
        // first, as it comes first along the way.
        GtkDesignPointC last = corner;
        last.m_eType = DPT_APB;
        CountOnElementBefore(last, corner, before);
        joint.m_before.ComputePointAlongCurve(joint.m_before.GetLength(), m_dOffset, last.m_oGmpPoint);
        m_vKeyPoints.push_back(last);
    }
    corner.m_eType = isEnd ? DPT_APB : DPT_APF;
    // The caller adds the corner after this method. At the end the order is element end, then
    // meeting point, so the two change places; at the begin and in between the meeting point comes
    // before the start of the next element.
    if (isEnd) {
        std::swap(corner, *meeting);
    }
    m_vKeyPoints.push_back(*meeting);
}

/// Centre and middle of an arc that begins here; the middle only when it has a point at the offset.
void GtkDesignPointsManagerC::AddCurveKeyPoints(const GtkDesignPointC& start, unsigned index)
{
    const auto* arc = GetArc(*m_poReference->GetSegment(index));
    if (arc == nullptr || !IsOneOf(start, DPT_BOP | DPT_BOP_EXT | DPT_PC | DPT_PCB)) {
        return;
    }
    GtkDesignPointC point;
    // The centre is listed at the start of its arc, so it follows the joint there.
    point.m_dChainage = start.m_dChainage;
    point.m_eType = DPT_RP;
    point.m_oGmpPoint = arc->GetCenter();
    point.m_poSegment = arc;
    point.m_nSegmentIndex = index;
    point.m_dSegmentStartChainage = start.m_dChainage;
    m_vKeyPoints.push_back(point);
    // The other start types have no middle at this offset, just a centre.
    if (IsOneOf(start, DPT_BOP | DPT_PC)) {
        const double half = arc->GetLength() / 2.0;
        // An arc from 100 with a length of 60 has its middle at 130. Element, index and start
        // chainage stay as set for the centre.
        point.m_dChainage += half;
        point.m_eType = DPT_MC;
        arc->ComputePointAlongCurve(half, m_dOffset, point.m_oGmpPoint);
        m_vKeyPoints.push_back(point);
    }
}

// Points of the profile.

void GtkDesignPointsManagerC::ComputeVerticalKeyPoints()
{
    // Cleared before the checks, so that a reference without a profile does not keep old points.
    m_vVerticalKeyPoints.clear();
    const auto* reference = dynamic_cast<const GtkReference3DC*>(m_poReference);
    if (m_nVerticalPointTypeFilter == 0 || reference == nullptr || reference->GetVerticalAlignment()->IsEmpty()) {
        return;
    }
    const GtkReference2DC& profile = *reference->GetVerticalAlignment();
    const double start = reference->GetStartChainage();
    // One step more than there are elements: the last has no next element and takes the end point
    // of the profile.
    for (unsigned i = 0; i <= profile.GetSegmentCount(); ++i) {
        const GMP::SegmentC* next = profile.GetSegment(i);
        // The x of the profile is a distance from the start of the reference, so a start of 1000
        // and an x of 40 give 1040.
        const double chainage = start + (next != nullptr ? next->GetFromPoint() : profile.GetEndPoint())->GetX();
        const GMP::SegmentC* segment = nullptr;
        AddVerticalKeyPoint(chainage, reference->ClassifyProfileChainage(chainage, segment));
        if (next != nullptr) {
            // The high or low point lies behind the joint at the start of its element, so adding
            // it here keeps the order.
            AddHighOrLowKeyPoint(*next, chainage);
        }
    }
    std::erase_if(m_vVerticalKeyPoints,
                  [this](const auto& point) { return (point.m_eVerticalType & m_nVerticalPointTypeFilter) == 0; });
}

void GtkDesignPointsManagerC::AddVerticalKeyPoint(double chainage, TYPE_DesignPointT type)
{
    GtkDesignPointC point;
    // Uses the key point at the same chainage, if there is one, and so keeps its type and place.
    // Otherwise a point is calculated, and left out when that fails.
    const auto key = FindPointAt(m_vKeyPoints, chainage);
    if (key != m_vKeyPoints.end()) {
        point = *key;
    } else {
        GMP::Point3DC place;
        if (m_poReference->CalculateDesignPoint(chainage, m_dOffset, place) != 0) {
            return;
        }
        point = m_poReference->GetDesignPoint();
    }
    point.m_eVerticalType = type;
    m_vVerticalKeyPoints.push_back(point);
}

void GtkDesignPointsManagerC::AddHighOrLowKeyPoint(const GMP::SegmentC& segment, double chainage)
{
    const double length = segment.GetToPoint()->GetX() - segment.GetFromPoint()->GetX();
    double level = GMP::UNDEFINED;
    bool isHigh = false;
    if (const auto* arc = GetArc(segment)) {
        // The tangent of a circle is level above or below its centre, so the distance in x to the
        // centre is the one looked for.
        level = arc->GetCenter().GetX() - segment.GetFromPoint()->GetX();
        isHigh = arc->IsClockwise();
    } else if (const auto* parabola = dynamic_cast<const GMP::Parabola2C*>(&segment)) {
        // The slope changes by distance over parameter, so it reaches zero here. A start slope of
        // 0.02 and a parameter of -5000 give 100, and the negative parameter makes it a high
        // point.
        level = -std::tan(parabola->GetStartDirection()) * parabola->GetParameter();
        isHigh = parabola->GetParameter() < 0.0;
    }
    // The level place must lie inside the element, clear of both ends, where the joints already
    // have their points.
    if (CTT::IsGreaterEqual(level, TOLERANCE) && CTT::IsGreaterEqual(length - level, TOLERANCE)) {
        AddVerticalKeyPoint(chainage + level, isHigh ? DPT_HighPoint : DPT_LowPoint);
    }
}

// Points at regular distances.

void GtkDesignPointsManagerC::ComputeIncrementedPoints(double chainage)
{
    m_vIncrementedPoints.clear();
    // With an increment within the tolerance the steps below could not tell one point from the
    // next.
    if (m_poReference->GetSegmentCount() == 0 || !VERIFY(m_dIncrement > TOLERANCE && m_dCurveIncrement > TOLERANCE)) {
        return;
    }
    AddIncrementedPoints(chainage, false);
    // The points behind are found from near to far, so they are turned round before those ahead
    // are added.
    std::ranges::reverse(m_vIncrementedPoints);
    AddIncrementedPoints(chainage, true);
    std::erase_if(m_vIncrementedPoints, [this](const auto& point) { return !IsOneOf(point, m_nKeyPointTypeFilter); });
}

/// The next 50 in one direction, element by element, as each may have its own distance.
void GtkDesignPointsManagerC::AddIncrementedPoints(double chainage, bool ahead)
{
    constexpr int pointsMax = 50;

    const int count = static_cast<int>(m_poReference->GetSegmentCount());
    unsigned found = 0;
    double start = m_poReference->GetStartChainage();
    // The range goes from -1 for the begin extension to the count for the end extension.
    int index = chainage < start ? -1 : count;
    if (m_poReference->FindSegmentAtChainage(chainage, found, start) != nullptr) {
        index = static_cast<int>(found);
    } else if (index == count) {
        start = GetEndChainage();
    }
    // Makes a regular point exactly at the chainage count ahead, and so just once.
    double place = ahead ? chainage - TOLERANCE : chainage;
    for (int points = 0; points < pointsMax && index >= -1 && index <= count;) {
        const bool isExtension = index < 0 || index == count;
        const GMP::SegmentC* segment = isExtension ? nullptr : m_poReference->GetSegment(static_cast<unsigned>(index));
        const auto* arc = segment != nullptr ? GetArc(*segment) : nullptr;
        const bool isSmallArc =
            m_bUseCurveIncrement && arc != nullptr && CTT::IsLessEqual(std::abs(arc->GetRadius()), m_dCurveRadiusLimit);
        const double increment = isSmallArc ? m_dCurveIncrement : m_dIncrement;
        const double end = segment != nullptr ? start + segment->GetLength() : start;  // an extension has one end only
        // Regular points lie at multiples of the increment, whatever the start. From 25 with an
        // increment of 10 the next is 30 ahead and 20 behind. Half the tolerance keeps rounding
        // from giving the same point again.
        const double next = ahead ? (std::floor((place + TOLERANCE / 2.0) / increment) + 1.0) * increment
                                  : (std::ceil((place - TOLERANCE / 2.0) / increment) - 1.0) * increment;
        // Ahead, a point at the end of an element is left to the next one, which may have another
        // increment.
        const bool isBeyond = ahead ? index < count && CTT::IsLessEqual(end - next, TOLERANCE)
                                    : index >= 0 && CTT::IsGreaterEqual(start - next, TOLERANCE);
        GMP::Point3DC point;
        if (!isBeyond && m_poReference->CalculateDesignPoint(next, m_dOffset, point) == 0) {
            // The edges of the window are set with each point found, also for one that the filter
            // drops later.
            m_vIncrementedPoints.push_back(m_poReference->GetDesignPoint());
            (ahead ? m_dMaxChainage : m_dMinChainage) = next;
            place = next;
            ++points;
            continue;
        }
        // On to the next element, also when this arc has no points at the offset.
        if (ahead) {
            // Slightly before the joint, so that a multiple on it is still found. From a joint at
            // 57 into an arc with an increment of 2 the next point is 58.
            place = end - TOLERANCE;
            start = end;
            ++index;
        } else {
            place = start;
            --index;
            // In front of the first element there is no length to take off, and the start stays
            // that of the reference.
            start -= index >= 0 ? m_poReference->GetSegment(static_cast<unsigned>(index))->GetLength() : 0.0;
        }
    }
}

/// Where several coincide, a joint counts before a joint of the profile, and that before a regular point.
void GtkDesignPointsManagerC::FillDesignPointsVector()
{
    // The old index does not fit the new list; the callers look up the current point afterwards.
    m_nCurrentIndex = 0;
    m_vDesignPoints = m_vKeyPoints;
    PointsT further;
    for (const GtkDesignPointC& vertical : m_vVerticalKeyPoints) {
        const auto key = FindPointAt(m_vDesignPoints, GetListChainage(vertical));
        if (key != m_vDesignPoints.end()) {
            // Just the type from the profile is added, so one point shows both.
            key->m_eVerticalType = vertical.m_eVerticalType;
        } else {
            further.push_back(vertical);
        }
    }
    // Has to happen before the regular points are compared, so that they give way to points of the
    // profile too.
    SortIn(m_vDesignPoints, further);
    further.clear();
    std::ranges::copy_if(m_vIncrementedPoints, std::back_inserter(further), [this](const GtkDesignPointC& point) {
        return FindPointAt(m_vDesignPoints, point.m_dChainage) == m_vDesignPoints.end();
    });
    SortIn(m_vDesignPoints, further);
}

}  // namespace GTK
