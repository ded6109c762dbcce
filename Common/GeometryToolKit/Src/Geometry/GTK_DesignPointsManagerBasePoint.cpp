// Measured points near the current design point.

#include "GMP_CircularArc.h"
#include "GTK_DesignPointsManager.h"
#include "GTK_Reference2D.h"
#include "GTK_Segments.h"

#include <algorithm>
#include <cmath>

namespace GTK {

using GMP::CurveC;

/// A base point while it is looked for.
struct GtkDesignPointsManagerC::FootT {
    // The point to project; it stays the same through all attempts.
    GMP::Point3DC m_measured;
    // Starts as a copy of the current point. The attempts change element, index and start chainage
    // here, so a failed one leaves the stored base point alone.
    GtkDesignPointC m_base;
    double m_dOffset = 0.0;
};

namespace {

constexpr double TOLERANCE = GtkReferenceGeometryC::TOLERANCE;

/// Part of the endless straight through an element, between two chainages.
GMP::LineC DrawStraight(const GMP::SegmentC& straight, double segmentStart, double from, double to)
{
    // Both chainages are turned into distances from the start of the element, and negative ones go
    // backwards. With a segment start of 99, from 100 to 95 gives points at 1 and -4.
    const double bearing = GtkReference2DC::GetSegmentDirection(straight, true);
    const GMP::Point3DC& start = *straight.GetFromPoint();
    GMP::LineC line(GetPointInBearing(start, bearing, from - segmentStart),
                    GetPointInBearing(start, bearing, to - segmentStart));
    line.SetSpatialReference(straight.GetSpatialReference());
    return line;
}

// Both ends are tested first, as otherwise the begin alone would win.
CurveC::ExtendT GetExtend(bool begin, bool end)
{
    return begin && end ? CurveC::eExtendEmbedded
           : begin      ? CurveC::eExtendBegin
           : end        ? CurveC::eExtendEnd
                        : CurveC::eExtendNone;
}

}  // namespace

int GtkDesignPointsManagerC::ProjectPointToCurve(const GMP::Point3DC& point, GMP::Point3DC& foot, double& chainage,
                                                 double& offset, double stopOffset)
{
    // Attempts that draw no extension rely on this: an empty line is how GetBasePointExtension
    // knows that there is none.
    m_oBasePointExtensionLine.Clear();
    FootT found{point, m_oCurrentPoint};
    // The element of the current point goes first, even if another one is nearer. The stop offset
    // plays no part here; it counts for the search on the whole reference below.
    if (m_oCurrentPoint.m_poSegment != nullptr && ProjectNearCurrentPoint(found)) {
        m_oBasePoint = found.m_base;
        foot = m_oBasePoint.m_oGmpPoint;
        chainage = m_oBasePoint.m_dChainage;
        offset = found.m_dOffset;
        return 0;
    }
    double distance = 0.0;
    const int result = m_poReference->ProjectPoint(point, foot, distance, offset, stopOffset);
    // The reference gives a distance from its start: with a start of 1000 and a distance of 25 the
    // chainage is 1025.
    chainage = m_poReference->GetStartChainage() + distance;
    m_oBasePoint = m_poReference->GetBasePoint();
    if (result == 0 && m_oBasePoint.m_eType == DPT_Outside) {
        const bool isBefore = distance <= 0.0;
        // Drawn from the end of the geometry to 1 beyond the foot: with a start of 100 and a
        // distance of -5 it runs from 100 to 94.
        m_oBasePointExtensionLine = DrawStraight(*m_oBasePoint.m_poSegment, m_oBasePoint.m_dSegmentStartChainage,
                                                 isBefore ? m_poReference->GetStartChainage() : GetEndChainage(),
                                                 chainage + (isBefore ? -1 : 1));
    }
    return result;
}

/// Keeps all but the place of the base point when there is no foot.
bool GtkDesignPointsManagerC::Project(FootT& foot, const GMP::SegmentC& segment, CurveC::ExtendT extend)
{
    double along = 0.0;
    if (segment.ProjectPoint(foot.m_measured, CurveC::eProjAlongCurve, foot.m_base.m_oGmpPoint, extend, along,
                             foot.m_dOffset) != S_OK) {
        return false;
    }
    // Builds on the start chainage that the caller has set for this segment, so it has to be set
    // before the call.
    foot.m_base.m_dChainage = foot.m_base.m_dSegmentStartChainage + along;
    // Just the address is kept, so a caller that passes a local line has to replace it afterwards.
    foot.m_base.m_poSegment = &segment;
    return true;
}

// Needs a current point with an element, which the caller checks. Returning false sends the caller
// on to the whole reference.
bool GtkDesignPointsManagerC::ProjectNearCurrentPoint(FootT& foot)
{
    const GMP::SegmentC& segment = *m_oCurrentPoint.m_poSegment;
    switch (m_oCurrentPoint.m_eType) {
        case DPT_Outside:
        case DPT_BOP:
        case DPT_EOP:
            return ProjectNearEnd(foot);
        case DPT_PC:
        case DPT_PT: {
            // The element that the point counts on is tried first, then the one before. Neither is
            // extended, as the other takes over at the joint.
            if (Project(foot, segment, CurveC::eExtendNone)) {
                return true;
            }
            const GMP::SegmentC* before =
                foot.m_base.m_nSegmentIndex > 0 ? m_poReference->GetSegment(--foot.m_base.m_nSegmentIndex) : nullptr;
            // The start moves back with the index: from a joint at 50, an element of 30 before it
            // starts at 20.
            foot.m_base.m_dSegmentStartChainage -= before != nullptr ? before->GetLength() : 0.0;
            return before != nullptr && Project(foot, *before, CurveC::eExtendNone);
        }
        // The centre has no place along the arc, so the straight that touches the arc at its start
        // is used both ways.
        case DPT_RP:
            return ProjectOnTangent(foot, true, CurveC::eExtendEmbedded);
        case DPT_MC:
        case DPT_MCExt:
        case DPT_OnArc:
        case DPT_OnArcExt:
            return ProjectNearArc(foot);
        case DPT_OnLine:
        case DPT_OnLineExt:
            return ProjectNearLine(foot);
        default:
            return ProjectNearCorner(foot);
    }
}

/// The begin or end of the line, and the straights that go on from there.
bool GtkDesignPointsManagerC::ProjectNearEnd(FootT& foot)
{
    const double start = m_poReference->GetStartChainage();
    const double end = GetEndChainage();
    const TYPE_DesignPointT type = m_oCurrentPoint.m_eType;
    // A point outside has no side in its type, so its chainage decides.
    const bool isBegin = type == DPT_BOP || (type == DPT_Outside && m_oCurrentPoint.m_dChainage < start + TOLERANCE);
    if (type != DPT_Outside) {
        // A corner nearby is no limit.
        const unsigned index = m_oCurrentPoint.m_nSegmentIndex;
        // The far neighbour: the second element at the begin, the last but one at the end. The
        // test for index 0 avoids wrapping round.
        const GMP::SegmentC* neighbour = isBegin     ? m_poReference->GetSegment(index + 1)
                                         : index > 0 ? m_poReference->GetSegment(index - 1)
                                                     : nullptr;
        // A straight may go on beyond its far end when another straight or nothing follows; before
        // an arc it stops at the joint.
        const bool isEndless = IsLine(*m_oCurrentPoint.m_poSegment) && (neighbour == nullptr || IsLine(*neighbour));
        const double segmentStart = m_oCurrentPoint.m_dSegmentStartChainage;
        const double segmentEnd = segmentStart + m_oCurrentPoint.m_poSegment->GetLength();
        // Opens just the far end. Beyond the near one the projection fails, and the extension
        // below takes over.
        if (Project(foot, *m_oCurrentPoint.m_poSegment, GetExtend(isEndless && !isBegin, isEndless && isBegin))) {
            const double chainage = foot.m_base.m_dChainage;
            // For an element from 0 to 40 and a foot at 55 the line is drawn from 40 to 56.
            if (chainage > segmentEnd + TOLERANCE) {
                m_oBasePointExtensionLine =
                    DrawStraight(*m_oCurrentPoint.m_poSegment, segmentStart, segmentEnd, chainage + 1.0);
            } else if (chainage < segmentStart - TOLERANCE) {
                m_oBasePointExtensionLine =
                    DrawStraight(*m_oCurrentPoint.m_poSegment, segmentStart, segmentStart, chainage - 1.0);
            }
            return true;
        }
    }
    foot.m_base.m_eType = DPT_Outside;
    foot.m_base.m_nSegmentIndex = 0;
    // The begin extension counts from 1 before the start, so that its end falls on the start
    // itself.
    foot.m_base.m_dSegmentStartChainage = isBegin ? start - 1.0 : end;
    const GMP::LineC& extension = isBegin ? m_poReference->GetBeginExtension() : m_poReference->GetEndExtension();
    if (!Project(foot, extension, isBegin ? CurveC::eExtendBegin : CurveC::eExtendEnd)) {
        return false;
    }
    m_oBasePointExtensionLine = DrawStraight(extension, foot.m_base.m_dSegmentStartChainage, isBegin ? start : end,
                                             foot.m_base.m_dChainage + (isBegin ? -1.0 : 1.0));
    return true;
}

/// Without a corner the neighbour takes over where an element ends.
bool GtkDesignPointsManagerC::IsTangentBefore(unsigned index) const
{
    // Index 0 and an index behind the last element have no neighbour and give false, so callers
    // treat a free end like a corner and go on beyond it. They pass index + 1 to ask about the end
    // of an element.
    const GMP::SegmentC* before = index > 0 ? m_poReference->GetSegment(index - 1) : nullptr;
    const GMP::SegmentC* after = m_poReference->GetSegment(index);
    return before != nullptr && after != nullptr && IsSmoothJoint(*before, *after);
}

// Just the type changes, not the place, so observers get their own event, and none when the type
// stays the same.
void GtkDesignPointsManagerC::SetCurrentType(TYPE_DesignPointT type)
{
    if (m_oCurrentPoint.m_eType != type) {
        m_oCurrentPoint.m_eType = type;
        m_oNewCurrentPointSubject.Notify(EV_CurrentType);
    }
}

bool GtkDesignPointsManagerC::ProjectNearLine(FootT& foot)
{
    const GMP::SegmentC& segment = *m_oCurrentPoint.m_poSegment;
    const unsigned index = m_oCurrentPoint.m_nSegmentIndex;
    const double start = m_oCurrentPoint.m_dSegmentStartChainage;
    const double end = start + segment.GetLength();
    // An end with a smooth joint stays closed, because there the neighbour takes over.
    if (!Project(foot, segment, GetExtend(!IsTangentBefore(index), !IsTangentBefore(index + 1)))) {
        SetCurrentType(DPT_OnLine);
        return false;
    }
    const double chainage = foot.m_base.m_dChainage;
    const bool isBefore = chainage < start - TOLERANCE;
    const bool isBehind = chainage > end + TOLERANCE;
    foot.m_base.m_eType = isBefore || isBehind ? DPT_OnLineExt : DPT_OnLine;
    if (isBefore || isBehind) {
        m_oBasePointExtensionLine =
            DrawStraight(segment, start, isBefore ? start : end, chainage + (isBefore ? -1.0 : 1.0));
    }
    // The current point takes the type of the foot, so it shows whether the last measurement lay
    // beyond the element. Both types lead back to this method the next time.
    SetCurrentType(foot.m_base.m_eType);
    return true;
}

bool GtkDesignPointsManagerC::ProjectNearArc(FootT& foot)
{
    const unsigned index = m_oCurrentPoint.m_nSegmentIndex;
    const bool isMiddle = m_oCurrentPoint.m_eType == DPT_MC || m_oCurrentPoint.m_eType == DPT_MCExt;
    const TYPE_DesignPointT within = isMiddle ? DPT_MC : DPT_OnArc;
    const TYPE_DesignPointT beyond = isMiddle ? DPT_MCExt : DPT_OnArcExt;
    foot.m_base.m_eType = within;
    // The arc itself goes first; its tangents are tried when it has no foot, the one at the start
    // before the one at the end.
    bool isFound = Project(foot, *m_oCurrentPoint.m_poSegment, CurveC::eExtendNone);
    if (!isFound) {
        foot.m_base.m_eType = beyond;
        isFound = (!IsTangentBefore(index) && ProjectOnTangent(foot, true, CurveC::eExtendBegin)) ||
                  (!IsTangentBefore(index + 1) && ProjectOnTangent(foot, false, CurveC::eExtendEnd));
    }
    // Without a foot the type goes back to the one within the arc, also after an earlier
    // measurement beyond it.
    SetCurrentType(isFound ? foot.m_base.m_eType : within);
    return isFound;
}

/// On the straight that touches the current arc at one end: before its start, behind its end or both ways.
bool GtkDesignPointsManagerC::ProjectOnTangent(FootT& foot, bool atStart, CurveC::ExtendT extend)
{
    const GMP::SegmentC& arc = *m_oCurrentPoint.m_poSegment;
    const GMP::Point3DC& joint = atStart ? *arc.GetFromPoint() : *arc.GetToPoint();
    const double bearing = GtkReference2DC::GetSegmentDirection(arc, atStart);
    const double chainage = m_oCurrentPoint.m_dSegmentStartChainage + (atStart ? 0.0 : arc.GetLength());
    const bool isBackward = extend == CurveC::eExtendBegin;
    // A piece 1 long that lies on the side to be extended: it ends at the joint when going
    // backward and begins there otherwise.
    GMP::LineC tangent(GetPointInBearing(joint, bearing, isBackward ? -1.0 : 0.0),
                       GetPointInBearing(joint, bearing, isBackward ? 0.0 : 1.0));
    tangent.SetSpatialReference(arc.GetSpatialReference());
    // Going backward from a joint at 200 the piece starts at 199. A foot 5 before the joint lies
    // at -4 along it, which gives 195.
    const double tangentStart = chainage - (isBackward ? 1.0 : 0.0);
    foot.m_base.m_nSegmentIndex = 0;
    foot.m_base.m_dSegmentStartChainage = tangentStart;
    if (!Project(foot, tangent, extend)) {
        // Puts back what was set above, so that a second attempt at the other end starts from the
        // values of the current point.
        foot.m_base.m_nSegmentIndex = m_oCurrentPoint.m_nSegmentIndex;
        foot.m_base.m_dSegmentStartChainage = m_oCurrentPoint.m_dSegmentStartChainage;
        return false;
    }
    // The line that is drawn reaches from the arc to beyond the base point, which lies on it.
    const double from = std::min(chainage, foot.m_base.m_dChainage) - 1.0;
    const double to = std::max(chainage, foot.m_base.m_dChainage) + 1.0;
    const bool isBothWays = extend == CurveC::eExtendEmbedded;
    // In one direction the drawn line begins or ends at the joint; both ways it goes 1 beyond
    // joint and foot.
    const double drawnFrom = isBothWays || isBackward ? from : chainage;
    m_oBasePointExtensionLine =
        DrawStraight(tangent, tangentStart, drawnFrom, isBothWays || !isBackward ? to : chainage);
    // The local tangent ends with this method, so the base point refers to the member instead.
    // That line is cleared by the next projection, so the element of this base point holds until
    // then.
    foot.m_base.m_poSegment = &m_oBasePointExtensionLine;
    // Has to match the new element: with a joint at 200 and a foot at 195 the drawn line starts at
    // 194, and the foot lies 1 along it.
    foot.m_base.m_dSegmentStartChainage = drawnFrom;
    return true;
}

/// Points at corners count on one of its elements, as if that had no end.
bool GtkDesignPointsManagerC::ProjectNearCorner(FootT& foot)
{
    // Types whose element ends at the corner. The begin extension belongs here, as it ends where
    // the geometry starts.
    constexpr unsigned atEnd = DPT_APB | DPT_BPB | DPT_PCB | DPT_BOP_EXT | DPT_EOP_BPB;
    constexpr unsigned atStart = DPT_APF | DPT_BPF | DPT_EOP_EXT | DPT_PTF | DPT_BOP_BPF;

    const GMP::SegmentC& segment = *m_oCurrentPoint.m_poSegment;
    const bool isAtStart = (m_oCurrentPoint.m_eType & atStart) != 0;
    // A type in neither group does not tell which end is meant, so the whole reference is
    // searched.
    if (!isAtStart && (m_oCurrentPoint.m_eType & atEnd) == 0) {
        return false;
    }
    // An element that is not straight is replaced by its tangent at the corner.
    if (!IsLine(segment)) {
        return ProjectOnTangent(foot, isAtStart, CurveC::eExtendEmbedded);
    }
    if (!Project(foot, segment, CurveC::eExtendEmbedded)) {
        return false;
    }
    // Covers corner point and foot with 1 to spare at both ends: for chainages of 100 and 92 it
    // runs from 91 to 101.
    m_oBasePointExtensionLine = DrawStraight(segment, m_oCurrentPoint.m_dSegmentStartChainage,
                                             std::min(foot.m_base.m_dChainage, m_oCurrentPoint.m_dChainage) - 1.0,
                                             std::max(foot.m_base.m_dChainage, m_oCurrentPoint.m_dChainage) + 1.0);
    return true;
}

bool GtkDesignPointsManagerC::GetBasePointExtension(GMP::LineC& line) const
{
    line = m_oBasePointExtensionLine;
    return !line.IsEmpty();
}

bool GtkDesignPointsManagerC::GetDesignPointExtension(GMP::LineC& line) const
{
    // A false result leaves the line empty, whatever it held before.
    line.Clear();
    const GtkDesignPointC& point = m_oCurrentPoint;
    if (point.m_eType == DPT_Outside && point.m_poSegment != nullptr) {
        const bool isBefore = point.m_dChainage < m_poReference->GetStartChainage();
        // With a start of 100 and a design point at 90 the line runs from 100 to 89.
        line = DrawStraight(*point.m_poSegment, point.m_dSegmentStartChainage,
                            isBefore ? m_poReference->GetStartChainage() : GetEndChainage(),
                            point.m_dChainage + (isBefore ? -1.0 : 1.0));
    }
    return !line.IsEmpty();
}

}  // namespace GTK
