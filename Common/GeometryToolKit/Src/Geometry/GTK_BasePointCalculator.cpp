/*
 * Finds the foot of a measured point near a design point that is given from outside by place,
 * type, chainage and offset. SetDesignPoint looks up the element on which such a point counts and
 * makes the result the current point of a private design points manager. ProjectPointToCurve lets
 * that manager project, and GetBasePoint and GetBasePointExtension read what the last projection
 * left there. So the design point has to be set before a projection that should stay near it.
 */
#include "GTK_BasePointCalculator.h"

#include "CTT_Compare.h"
#include "GTK_DesignPointsManager.h"
#include "GTK_DesignPointsManagerList.h"
#include "GTK_Segments.h"

namespace GTK {

// The manager gets just the reference, so it computes no lists of points here; what is used of it
// is its current point and the projection.
GtkBasePointCalculatorC::GtkBasePointCalculatorC(GtkReferenceGeometryC* reference)
    : m_poReference(reference), m_poManager(new GtkDesignPointsManagerC(reference))
{
}

GtkBasePointCalculatorC::~GtkBasePointCalculatorC() = default;

bool GtkBasePointCalculatorC::SetDesignPoint(const GMP::Point3DC& position, TYPE_DesignPointT type, double chainage,
                                             double offset)
{
    GtkDesignPointC point;
    point.m_dChainage = chainage;
    point.m_eType = type;
    point.m_oGmpPoint = position;
    // Has to come before SetCurrentPoint, which copies the point and reads the arc from its
    // element.
    FindElement(point, offset);
    m_poManager->SetCurrentPoint(point);
    // Without an element the point becomes current all the same, and the manager then projects
    // onto the whole reference.
    return point.m_poSegment != nullptr;
}

/// The element that a design point of this kind lies on.
void GtkBasePointCalculatorC::FindElement(GtkDesignPointC& point, double offset) const
{
    const double start = m_poReference->GetStartChainage();
    const double end = start + m_poReference->GetLength();
    const unsigned count = m_poReference->GetSegmentCount();
    const auto take = [&](const GMP::SegmentC* segment, unsigned index, double segmentStart) {
        point.m_poSegment = segment;
        point.m_nSegmentIndex = index;
        point.m_dSegmentStartChainage = segmentStart;
    };
    // Also keeps count - 1 below from wrapping round in unsigned arithmetic.
    if (count == 0) {
        return;
    }
    switch (point.m_eType) {
        case DPT_Undefined:
        case DPT_Invalid:
            return;
        // The begin extension counts from 1 before the start, as in the manager: with a start of
        // 100 it begins at 99.
        case DPT_BOP_EXT:
            take(&m_poReference->GetBeginExtension(), 0, start - 1.0);
            return;
        case DPT_EOP_EXT:
            take(&m_poReference->GetEndExtension(), 0, end);
            return;
        // The chainage tells which extension is meant; one strictly between start and end leaves
        // the point without an element.
        case DPT_Outside:
            if (CTT::IsLessEqual(point.m_dChainage, start)) {
                take(&m_poReference->GetBeginExtension(), 0, start - 1.0);
            } else if (CTT::IsGreaterEqual(point.m_dChainage, end)) {
                take(&m_poReference->GetEndExtension(), 0, end);
            }
            return;
        case DPT_BOP:
        case DPT_BOP_BPF:
            take(m_poReference->GetSegment(0), 0, start);
            return;
        // The start of the last element is counted back from the end: with an end of 80 and a
        // length of 30 it is 50.
        case DPT_EOP:
        case DPT_EOP_BPB: {
            const GMP::SegmentC* last = m_poReference->GetSegment(count - 1);
            take(last, count - 1, end - last->GetLength());
            return;
        }
        case DPT_BPF:
        case DPT_BPB:
            FindCornerElement(point, offset);
            return;
        default:
            break;
    }
    unsigned index = 0;
    double segmentStart = 0.0;
    const GMP::SegmentC* segment = m_poReference->FindSegmentAtChainage(point.m_dChainage, index, segmentStart);
    const bool isOnElementBefore = point.m_eType == DPT_APB || point.m_eType == DPT_PCB;
    // These two types belong to the element that ends at their chainage, so the search result is
    // moved back by one. With elements of 50 and 30 from 0, a result of index 1, start 50, becomes
    // index 0, start 0. At the end of the geometry no element follows, so nothing is moved.
    if (segment != nullptr && isOnElementBefore && !IsAt(point.m_dChainage, end)) {
        segment = index > 0 ? m_poReference->GetSegment(--index) : nullptr;
        segmentStart -= segment != nullptr ? segment->GetLength() : 0.0;
    }
    if (segment != nullptr) {
        take(segment, index, segmentStart);
    }
}

/// The meeting point of offset elements may count far from its corner, so place and offset decide.
void GtkBasePointCalculatorC::FindCornerElement(GtkDesignPointC& point, double offset) const
{
    const bool isForward = point.m_eType == DPT_BPF;
    const unsigned count = m_poReference->GetSegmentCount();
    double segmentStart = m_poReference->GetStartChainage();
    for (unsigned i = 0; i < count; ++i) {
        const GMP::SegmentC& segment = *m_poReference->GetSegment(i);
        // The element counts from the corner at its start, or up to that at its end.
        const bool hasCorner = isForward ? i > 0 : i + 1 < count;
        if (hasCorner) {
            const GMP::LineC tangent = MakeTangent(segment, isForward);
            GMP::Point3DC foot;
            double along = 0.0;
            double across = 0.0;
            // A tangent at the end of an element ends at the corner, so its start is counted back:
            // an element from 20 to 50 with a tangent 1 long gives 49.
            const double tangentStart =
                isForward ? segmentStart : segmentStart + segment.GetLength() - tangent.GetLength();
            // Chainage and offset must both agree within the tolerance. The first match wins;
            // without one the point keeps its empty element and SetDesignPoint returns false.
            if (tangent.ProjectPoint(point.m_oGmpPoint, GMP::CurveC::eProjAlongCurve, foot,
                                     GMP::CurveC::eExtendEmbedded, along, across) == S_OK &&
                IsAt(tangentStart + along, point.m_dChainage) && IsAt(across, offset)) {
                point.m_poSegment = &segment;
                point.m_nSegmentIndex = i;
                point.m_dSegmentStartChainage = segmentStart;
                return;
            }
        }
        // Elements without a corner count here too, as the start of the next one builds on this
        // sum.
        segmentStart += segment.GetLength();
    }
}

int GtkBasePointCalculatorC::ProjectPointToCurve(const GMP::Point3DC& point, GMP::Point3DC& foot, double& chainage,
                                                 double& offset, double stopOffset)
{
    const int result = m_poManager->ProjectPointToCurve(point, foot, chainage, offset, stopOffset);
    // Zero means that a foot was found; otherwise its spatial reference is left alone.
    if (result == 0) {
        foot.SetSpatialReference(m_poReference->GetSpatialReference());
    }
    return result;
}

GtkDesignPointC GtkBasePointCalculatorC::GetBasePoint() const
{
    return m_poManager->GetBasePoint();
}

bool GtkBasePointCalculatorC::GetBasePointExtension(GMP::LineC& line) const
{
    return m_poManager->GetBasePointExtension(line);
}

}  // namespace GTK
