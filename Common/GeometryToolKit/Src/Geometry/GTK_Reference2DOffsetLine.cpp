// The parallel of a line.

#include "API_Assert.h"
#include "CTT_Compare.h"
#include "GMAT_Constants.h"
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GTK_OffsetJoint.h"
#include "GTK_Reference2D.h"
#include "GTK_SegmentIndex.h"
#include "MAT_Angle.h"
#include "MAT_Intersection.h"

#include <cmath>

namespace GTK {
namespace {

constexpr double TOLERANCE = GtkReferenceGeometryC::TOLERANCE;

// CalculateJointPoint and MakeParallel return one of these at a time, and the first that is not
// OL_Done ends the work.
enum ResultT { OL_Done = 0, OL_Failed = 1, OL_RadiusTooSmall = 2, OL_NoJoint = 4, OL_ShortElement = 8 };

// A positive offset lies to the right, where a clockwise arc has its centre. With radius 100 and
// offset 5 the result is 95 clockwise and 105 anticlockwise. It turns negative once the offset
// passes the centre.
double GetOffsetRadius(const GMP::CircularArcC& arc, double offset)
{
    return std::abs(arc.GetRadius()) + (arc.IsClockwise() ? -offset : offset);
}

bool IsLineOrArc(const GMP::SegmentC& segment)
{
    return IsLine(segment) || GetArc(segment) != nullptr;
}

// Counts from the y axis towards the x axis, so a step of (10, 0) gives a quarter turn.
double GetBearing(const GMP::Point3DC& from, const GMP::Point3DC& to)
{
    return std::atan2(to.GetX() - from.GetX(), to.GetY() - from.GetY());
}

}  // namespace

// Sorts the joint by its turn, and the order of the tests matters: an offset near zero comes
// before all angles, then the two extremes of straight on and straight back, and only then the
// size of the turn. FindIntersection later relies on the kind and on the two tangents kept here.
OffsetJointT::OffsetJointT(const GMP::SegmentC& before, const GMP::SegmentC& after, double offset)
{
    constexpr double straight = 5e-6;
    constexpr double almostStraight = 0.005;
    constexpr double shortest = 0.01;

    m_before = MakeTangent(before, false);
    m_after = MakeTangent(after, true);
    m_dTurn = MAT::AngleDifference(GtkReference2DC::GetSegmentDirection(after, true),
                                   GtkReference2DC::GetSegmentDirection(before, false));
    const double turn = std::abs(m_dTurn);
    m_bSmooth = IsSmoothJoint(before, after, offset);
    const auto* arc = GetArc(before);
    if (!CTT::IsGreaterEqual(std::abs(offset), TOLERANCE)) {
        m_eKind = NoOffset;
    } else if (turn < straight) {
        m_eKind = Straight;
    } else if (GMAT::PI - turn < straight) {
        // Two arcs that meet in a point like a lens cross again on their outer sides.
        const bool isOutside =
            arc != nullptr && GetArc(after) != nullptr && (arc->IsClockwise() ? offset <= 0.0 : offset >= 0.0);
        // The outer side is the one away from the centre, which is the left, or a negative offset,
        // for a clockwise arc. Only the direction of the arc before the joint is looked at.
        m_eKind = isOutside ? Sharp : Reversal;
    } else if (turn >= almostStraight) {
        m_eKind = turn >= GMAT::PI / 2.0 ? Sharp : Corner;
    } else if (IsLine(before) && IsLine(after)) {
        const double longer = std::max(before.GetLength(), after.GetLength());
        const double shorter = std::min(before.GetLength(), after.GetLength());
        // The turn times the longer length is about how far that line strays sideways at its far
        // end. When this is negligible the joint counts as straight, even beside a very short
        // line. Otherwise a line below 0.01 has no dependable direction for an intersection.
        m_eKind = turn * longer < TOLERANCE ? Straight : shorter < shortest ? ShortElement : Corner;
    } else {
        m_eKind = Corner;
    }
}

// Intersects the two elements at their offset. Lines are represented by their tangents and arcs by
// circles of changed radius. False means that they do not meet, and point is then not to be used.
bool OffsetJointT::FindIntersection(const GMP::SegmentC& before, const GMP::SegmentC& after, double offset,
                                    GMP::Point3DC& point) const
{
    constexpr int onePoint = 7;
    constexpr int twoPoints = 8;

    const double beforeBearing = GtkReference2DC::GetSegmentDirection(m_before, true);
    const double afterBearing = GtkReference2DC::GetSegmentDirection(m_after, true);
    GMP::Point3DC ofTangents;
    // Two lines take this point as their answer. With an arc it only serves to choose between two
    // intersections.
    const bool doTangentsMeet = MAT::IntersectCourses(*m_before.GetFromPoint(), beforeBearing, offset,
                                                      *m_after.GetFromPoint(), afterBearing, offset, ofTangents) == 0;
    const auto* arcBefore = GetArc(before);
    const auto* arcAfter = GetArc(after);
    if (arcBefore == nullptr && arcAfter == nullptr) {
        point = ofTangents;
        return doTangentsMeet;
    }
    GMP::Point3DC first;
    GMP::Point3DC second;
    int found = 0;
    if (arcBefore != nullptr && arcAfter != nullptr) {
        found = MAT::IntersectCircles(arcBefore->GetCenter(), GetOffsetRadius(*arcBefore, offset),
                                      arcAfter->GetCenter(), GetOffsetRadius(*arcAfter, offset), first, second);
    } else if (arcBefore != nullptr) {
        found = MAT::IntersectCourseCircle(*m_after.GetFromPoint(), afterBearing, offset, arcBefore->GetCenter(),
                                           GetOffsetRadius(*arcBefore, offset), first, second);
    } else {
        found = MAT::IntersectCourseCircle(*m_before.GetFromPoint(), beforeBearing, offset, arcAfter->GetCenter(),
                                           GetOffsetRadius(*arcAfter, offset), first, second);
    }
    if (found != onePoint && found != twoPoints) {
        return false;
    }
    point = first;
    if (found == twoPoints) {
        const bool isAlongArc = m_eKind == Sharp && arcBefore != nullptr && arcAfter != nullptr &&
                                arcBefore->IsClockwise() == arcAfter->IsClockwise();
        if (isAlongArc) {
            // The arc before the joint comes by one of them before its end and by the other behind it.
            const GMP::Point3DC centre = arcBefore->GetCenter();
            // Positive when the end of the arc has the greater bearing from the centre. On a
            // clockwise arc ending at bearing 90 degrees, a first point at 80 gives +10 and is
            // taken, while one at 100 gives -10 and the second is taken. Anticlockwise the signs
            // swap.
            const double ahead =
                MAT::AngleDifference(GetBearing(centre, *before.GetToPoint()), GetBearing(centre, first));
            point = (arcBefore->IsClockwise() ? ahead >= 0.0 : ahead <= 0.0) ? first : second;
        } else if (GMP::PlanDistance(second, ofTangents) < GMP::PlanDistance(first, ofTangents)) {
            point = second;
        }
    }
    return true;
}

int GtkReference2DC::CalculateJointPoint(const GMP::SegmentC& before, const GMP::SegmentC& after,
                                         GtkDesignPointC& joint, double offset)
{
    if (!VERIFY(IsLineOrArc(before) && IsLineOrArc(after))) {
        return OL_Failed;
    }
    const OffsetJointT corner(before, after, offset);
    if (corner.m_eKind == OffsetJointT::ShortElement) {
        return OL_ShortElement;
    }
    // The joint is left as the caller filled it, so OL_Done does not mean that a point was set
    // here.
    if (!corner.HasIntersection()) {
        return OL_Done;
    }
    GMP::Point3DC point;
    if (!corner.FindIntersection(before, after, offset, point)) {
        return OL_NoJoint;
    }
    // Only x and y come from the intersection; the height of the joint passed in is kept.
    joint.m_oGmpPoint = GMP::Point3DC(point.GetX(), point.GetY(), joint.m_oGmpPoint.GetZ());
    return OL_Done;
}

namespace {

/// The element at its offset, between two joints; null when it would turn round.
SegmentPtrT MakeOffsetSegment(const GMP::SegmentC& segment, const GMP::Point3DC& from, const GMP::Point3DC& to)
{
    // A line needs two different points, but an arc may end where it starts, as a full circle
    // does.
    const SegmentPtrT made = GMP::PlanDistance(from, to) > 0.0 || GetArc(segment) != nullptr
                                 ? MakeBetween(segment, from, to)
                                 : SegmentPtrT();
    if (made.IsNull()) {
        return {};
    }
    const double turn = std::abs(MAT::AngleDifference(GtkReference2DC::GetSegmentDirection(*made, true),
                                                      GtkReference2DC::GetSegmentDirection(segment, true)));
    // For a line the test is the sideways deviation at its far end. A line of 50 whose joints have
    // changed places turns by pi and deviates by 157, so it is dropped. An arc may begin up to a
    // quarter turn off.
    const bool isSame = IsLine(segment) ? CTT::IsLessEqual(segment.GetLength() * turn, TOLERANCE)
                                        : CTT::IsLessEqual(turn, GMAT::PI / 2.0);
    return isSame ? made : SegmentPtrT();
}

}  // namespace

int GtkReference2DC::CreateOffsetLine(double offset)
{
    // An offset within the tolerance is a success that leaves the line as it is.
    if (CTT::IsLessEqual(std::abs(offset), TOLERANCE)) {
        return OL_Done;
    }
    if (!VERIFY(!IsEmpty() && HasOnlyLinesAndArcs())) {
        return OL_Failed;
    }
    // The parallel is built apart and copied back only when complete, so a failure leaves the
    // elements of this line untouched.
    GtkReference2DC parallel(m_nType);
    const int result = MakeParallel(offset, parallel);
    return result == OL_Done ? CopyFrom(parallel, true) : result;
}

int GtkReference2DC::MakeParallel(double offset, GtkReference2DC& parallel)
{
    const GMP::SegmentC& first = *m_segments.front();
    const GMP::SegmentC& last = *m_segments.back();
    const auto keepHeight = [this](GMP::Point3DC& point, const GMP::Point3DC& vertex) {
        point.SetZ(m_b3DPoints ? vertex.GetZ() : GMP::UNDEFINED);
    };

    // Where a line ends at its start, it does so at any offset.
    std::optional<GMP::Point3DC> closing;
    const unsigned startId = GetStartPoint()->GetVertexId();
    const unsigned endId = GetEndPoint()->GetVertexId();
    // Equal vertex ids other than 0 close the line by themselves. If both are 0 the distance
    // decides, and different ids mean open even at the same place. A single element has no
    // neighbour to join and is not treated as closed.
    const bool isClosed = m_segments.size() > 1 && startId == endId &&
                          (startId != 0 || GMP::PlanDistance(*GetStartPoint(), *GetEndPoint()) < TOLERANCE);
    if (isClosed) {
        GtkDesignPointC joint;
        if (const int result = CalculateJointPoint(last, first, joint, offset); result != OL_Done) {
            return result;
        }
        // The joint started out empty, so it still is when CalculateJointPoint found no
        // intersection to make.
        if (joint.m_oGmpPoint.IsEmpty()) {
            return OL_Failed;
        }
        keepHeight(joint.m_oGmpPoint, *GetStartPoint());
        closing = joint.m_oGmpPoint;
    }

    parallel.m_b3DPoints = m_b3DPoints;
    GMP::Point3DC from;
    // There is one joint more than there are elements. With two elements, round 0 only sets the
    // start, round 1 makes the first element and round 2 the second.
    for (unsigned i = 0; i <= m_segments.size(); ++i) {
        GMP::Point3DC place;
        const int result = CalculateDesignPoint(m_dStartChainage + GetIndex().GetStart(i), offset, place);
        // CalculateDesignPoint leaves its details in m_oDesignPoint, which the next round
        // overwrites, hence the copy.
        GtkDesignPointC joint = m_oDesignPoint;
        if (joint.m_eError == DPE_CurveOffsetRadius || (joint.m_eType & (DPT_PCB | DPT_BOP_EXT | DPT_EOP_EXT)) != 0) {
            return OL_RadiusTooSmall;
        }
        if (result != 0 || joint.m_eType == DPT_Invalid) {
            return OL_Failed;
        }
        const bool isEnd = i == 0 || i == m_segments.size();
        if (!isEnd) {
            const int joined = CalculateJointPoint(*m_segments[i - 1], *m_segments[i], joint, offset);
            if (joined != OL_Done) {
                return joined;
            }
        }
        // Both ends of a closed line take the same point, so the parallel closes as well.
        GMP::Point3DC to = isEnd && closing ? *closing : joint.m_oGmpPoint;
        // Behind the last element there is no segment i to ask, so the end point of the line
        // supplies the height there.
        keepHeight(to, isEnd && i > 0 ? *GetEndPoint() : *m_segments[i]->GetFromPoint());
        if (i > 0) {
            const SegmentPtrT shifted = MakeOffsetSegment(*m_segments[i - 1], from, to);
            if (shifted.IsNull()) {
                return OL_NoJoint;
            }
            if (parallel.AddSegment(*shifted) != 0) {
                return OL_Failed;
            }
        }
        from = to;
    }
    return OL_Done;
}

}  // namespace GTK
