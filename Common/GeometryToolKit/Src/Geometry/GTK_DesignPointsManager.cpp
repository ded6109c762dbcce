/*
 * Keeps the current design point and moves it along a list of points sorted by chainage. The list
 * joins the key points of the whole geometry with a window of regular points around a chainage:
 * Recompute renews both, SetCurrentChainage just the window, on demand or when its edge is
 * reached. Moves to another point end in SetCurrentPoint, which tells the observers. A flag marks
 * a current point that is not in the list, as a chainage between the listed points can be current
 * too. The setters do nothing when their value stays the same, and otherwise renew what depends on
 * it.
 */
#include "GTK_DesignPointsManager.h"

#include "CTT_Compare.h"
#include "GMP_CircularArc.h"
#include "GTK_DesignPointsManagerList.h"
#include "GTK_Segments.h"
#include "GTK_Texts.h"
#include "GUI_BusyIndicator.h"
#include "GUI_Message.h"

#include <algorithm>
#include <cmath>
#include <memory>

namespace GTK {
namespace {

constexpr double TOLERANCE = GtkReferenceGeometryC::TOLERANCE;

}  // namespace

GtkDesignPointsManagerC::GtkDesignPointsManagerC(GtkReferenceGeometryC* reference) : m_poReference(reference) {}

// The body already computes points, so the reference must exist, and the settings are complete by
// then because the initialiser list sets them.
GtkDesignPointsManagerC::GtkDesignPointsManagerC(GtkReferenceGeometryC* reference, double offset, double increment,
                                                 unsigned keyTypes, unsigned verticalTypes, bool useCurveIncrement,
                                                 double curveRadiusLimit, double curveIncrement, bool useForwardTangent)
    : m_poReference(reference),
      m_dOffset(offset),
      m_dIncrement(increment),
      m_bUseCurveIncrement(useCurveIncrement),
      m_dCurveRadiusLimit(curveRadiusLimit),
      m_dCurveIncrement(curveIncrement),
      m_bUseForwardTangent(useForwardTangent),
      m_nKeyPointTypeFilter(keyTypes),
      m_nVerticalPointTypeFilter(verticalTypes)
{
    Recompute(reference->GetStartChainage());
}

GtkDesignPointsManagerC::~GtkDesignPointsManagerC() = default;

// The outline of an area returns to its start, so ComputeKeyPoints looks for a corner at its begin
// and end too.
bool GtkDesignPointsManagerC::IsClosed() const
{
    const unsigned type = m_poReference->GetGeometryType();
    return type == RT_Area2D || type == RT_Area3D;
}

void GtkDesignPointsManagerC::Recompute(double chainage)
{
    // Above this number the busy indicator shows until the method ends, as the local pointer owns
    // it.
    constexpr unsigned someSegments = 20;

    const auto busy =
        m_poReference->GetSegmentCount() > someSegments ? std::make_unique<GUI::BusyIndicatorC>() : nullptr;
    // Has to come first, because FillDesignPointsVector starts from the key points.
    ComputeKeyPoints();
    SetCurrentChainage(chainage, true);
}

// The current point.

void GtkDesignPointsManagerC::SetCurrentChainage(double chainage, bool recompute)
{
    // A chainage on the edge of the window counts as outside, since there would be no further
    // regular points on one side of it.
    if (recompute || m_vDesignPoints.empty() || CTT::IsLessEqual(chainage, m_dMinChainage) ||
        CTT::IsGreaterEqual(chainage, m_dMaxChainage)) {
        ComputeIncrementedPoints(chainage);
        FillDesignPointsVector();
    }
    // Where several points share the chainage this is the first of them.
    const auto found = FindPointAt(m_vDesignPoints, chainage);
    m_bCurrentPointOffList = found == m_vDesignPoints.end();
    if (!m_bCurrentPointOffList) {
        m_nCurrentIndex = static_cast<std::size_t>(found - m_vDesignPoints.begin());
        SetCurrentPoint(*found);
    } else {
        GMP::Point3DC place;
        // The result code is not needed, as the calculated point carries its own error, which is
        // told below.
        m_poReference->CalculateDesignPoint(chainage, m_dOffset, place);
        m_nCurrentIndex = 0;
        SetCurrentPoint(m_poReference->GetDesignPoint());
    }
    const auto show = [](unsigned number, int text) { GUI::Tell(number, StringC(0, text)); };
    switch (m_oCurrentPoint.m_eError) {
        case DPE_None:
            break;
        case DPE_CalculationFailed:
            show(MSG_PointFailed, TX_PointFailed);
            break;
        case DPE_CurveOffsetRadius:
            show(MSG_RadiusTooSmall, TX_RadiusTooSmall);
            break;
        case DPE_AnglePointIntersection:
            show(MSG_CornerNoJoint, TX_CornerNoJoint);
            break;
        case DPE_ShortElement:
            show(MSG_CornerShortElement, TX_CornerShortElement);
            break;
    }
}

void GtkDesignPointsManagerC::SetCurrentPoint(const GtkDesignPointC& point)
{
    m_oCurrentPoint = point;
    const auto* arc = point.m_poSegment != nullptr ? GetArc(*point.m_poSegment) : nullptr;
    // The centre lies one radius away from the arc, whatever offset is set.
    if (IsOneOf(point, DPT_RP) && arc != nullptr) {
        m_dSpecificOffset = arc->GetRadius();
    } else if (IsOneOf(point, DPT_BPF | DPT_BPB)) {
        // Meeting points at an arc are measured from its tangent at the corner, so their offset
        // can differ from the set one. On a straight the set offset holds.
        m_dSpecificOffset = m_dOffset;
        GMP::Point3DC foot;
        double along = 0.0;
        if (arc != nullptr) {
            MakeTangent(*arc, point.m_eType == DPT_BPF)
                .ProjectPoint(point.m_oGmpPoint, GMP::CurveC::eProjAlongCurve, foot, GMP::CurveC::eExtendEmbedded,
                              along, m_dSpecificOffset);
        }
    }
    // Comes last, so that observers who ask for GetOffset get the value that goes with the new
    // point.
    m_oNewCurrentPointSubject.Notify(EV_CurrentPoint);
}

// With a set offset of 5, the centre of an arc of radius 200 gives 200, while a point on the arc
// gives 5.
double GtkDesignPointsManagerC::GetOffset() const
{
    return IsOneOf(m_oCurrentPoint, DPT_RP | DPT_BPF | DPT_BPB) ? m_dSpecificOffset : m_dOffset;
}

/// Regular points around the current one, which stays the same also where several have its chainage.
void GtkDesignPointsManagerC::MoveWindow()
{
    ComputeIncrementedPoints(GetListChainage(m_oCurrentPoint));
    FillDesignPointsVector();
    // Searching by list chainage would give the first point of a corner, so type and own chainage
    // are compared instead.
    const auto found = std::ranges::find_if(m_vDesignPoints, [this](const GtkDesignPointC& point) {
        return point.m_eType == m_oCurrentPoint.m_eType && IsAt(point.m_dChainage, m_oCurrentPoint.m_dChainage);
    });
    m_bCurrentPointOffList = found == m_vDesignPoints.end();
    m_nCurrentIndex = m_bCurrentPointOffList ? 0 : static_cast<std::size_t>(found - m_vDesignPoints.begin());
}

// Without a move this is just a look at the list; the reference holds until the list is filled
// again.
const GtkDesignPointC& GtkDesignPointsManagerC::Show(std::size_t index, bool move)
{
    if (!move) {
        return m_vDesignPoints[index];
    }
    m_bCurrentPointOffList = false;
    m_nCurrentIndex = index;
    // The copy keeps the argument independent of the list, even if that were refilled while the
    // observers are told.
    SetCurrentPoint(GtkDesignPointC(m_vDesignPoints[index]));
    return m_oCurrentPoint;
}

const GtkDesignPointC& GtkDesignPointsManagerC::GetNextPoint(bool move)
{
    const double chainage = GetListChainage(m_oCurrentPoint);
    // At the last regular point the window is centred anew, so that there is something ahead to go
    // to.
    if (CTT::IsLessEqual(m_dMaxChainage - chainage, TOLERANCE)) {
        MoveWindow();
    }
    if (!m_bCurrentPointOffList && !m_vDesignPoints.empty()) {
        // At the last point of the list the index stays where it is.
        return Show(std::min(m_nCurrentIndex + 1, m_vDesignPoints.size() - 1), move);
    }
    // A current point off the list has no index, so the next one is found by chainage.
    const auto next = std::ranges::find_if(m_vDesignPoints, [chainage](const GtkDesignPointC& point) {
        return CTT::IsGreaterEqual(GetListChainage(point), chainage + TOLERANCE);
    });
    return next != m_vDesignPoints.end() ? Show(static_cast<std::size_t>(next - m_vDesignPoints.begin()), move)
                                         : m_oCurrentPoint;
}

const GtkDesignPointC& GtkDesignPointsManagerC::GetPreviousPoint(bool move)
{
    const double chainage = GetListChainage(m_oCurrentPoint);
    if (CTT::IsLessEqual(chainage - m_dMinChainage, TOLERANCE)) {
        MoveWindow();
    }
    if (!m_bCurrentPointOffList && !m_vDesignPoints.empty()) {
        return Show(m_nCurrentIndex > 0 ? m_nCurrentIndex - 1 : 0, move);
    }
    const auto previous = std::find_if(m_vDesignPoints.rbegin(), m_vDesignPoints.rend(), [chainage](const auto& point) {
        return CTT::IsLessEqual(GetListChainage(point), chainage - TOLERANCE);
    });
    // Turns the reverse position into an index: with 5 points the last one has a distance of 5
    // from rend, which gives 4.
    return previous != m_vDesignPoints.rend()
               ? Show(static_cast<std::size_t>(m_vDesignPoints.rend() - previous) - 1, move)
               : m_oCurrentPoint;
}

const GtkDesignPointC& GtkDesignPointsManagerC::GetBeginPoint(bool move)
{
    const auto begin = std::ranges::find_if(
        m_vDesignPoints, [](const auto& point) { return IsOneOf(point, DPT_BOP | DPT_BOP_EXT | DPT_BOP_BPF); });
    if (begin == m_vDesignPoints.end()) {
        return m_oCurrentPoint;
    }
    if (!move) {
        return *begin;
    }
    // Sets the chainage rather than the found point, so that the window is rebuilt around the
    // start.
    SetCurrentChainage(m_poReference->GetStartChainage(), true);
    return m_oCurrentPoint;
}

const GtkDesignPointC& GtkDesignPointsManagerC::GetEndPoint(bool move)
{
    const auto end = std::find_if(m_vDesignPoints.rbegin(), m_vDesignPoints.rend(), [](const auto& point) {
        return IsOneOf(point, DPT_EOP | DPT_EOP_EXT | DPT_EOP_BPB);
    });
    if (end == m_vDesignPoints.rend()) {
        return m_oCurrentPoint;
    }
    if (!move) {
        return *end;
    }
    SetCurrentChainage(GetEndChainage(), true);
    // At an outer corner of a closed geometry the end of the last element is listed before the
    // meeting point and is found first; one step on leads to the real end.
    return m_oCurrentPoint.m_eType == DPT_APB ? GetNextPoint(true) : m_oCurrentPoint;
}

// The settings.

void GtkDesignPointsManagerC::UpdateOffset(double offset)
{
    if (!CTT::IsGreaterEqual(std::abs(m_dOffset - offset), TOLERANCE)) {
        return;
    }
    // Key points depend on the offset as well, so everything is renewed. The list chainage brings
    // a meeting point back to its corner, from which its foot may lie far away.
    m_dOffset = offset;
    Recompute(GetListChainage(m_oCurrentPoint));
}

void GtkDesignPointsManagerC::UpdateIncrement(double increment, bool useCurveIncrement, double curveRadiusLimit,
                                              double curveIncrement)
{
    const auto isSame = [](double a, double b) { return !CTT::IsGreaterEqual(std::abs(a - b), TOLERANCE); };
    if (isSame(increment, m_dIncrement) && useCurveIncrement == m_bUseCurveIncrement &&
        isSame(curveRadiusLimit, m_dCurveRadiusLimit) && isSame(curveIncrement, m_dCurveIncrement)) {
        return;
    }
    m_dIncrement = increment;
    m_bUseCurveIncrement = useCurveIncrement;
    m_dCurveRadiusLimit = curveRadiusLimit;
    m_dCurveIncrement = curveIncrement;
    // Key points do not depend on the increments, so renewing the window is enough.
    SetCurrentChainage(GetListChainage(m_oCurrentPoint), true);
}

void GtkDesignPointsManagerC::UpdatePointTypeFilters(unsigned keyTypes, unsigned verticalTypes)
{
    if (keyTypes != m_nKeyPointTypeFilter || verticalTypes != m_nVerticalPointTypeFilter) {
        m_nKeyPointTypeFilter = keyTypes;
        m_nVerticalPointTypeFilter = verticalTypes;
        // The filters are applied while points are computed and drop the others, so a wider filter
        // needs them computed again.
        Recompute(GetListChainage(m_oCurrentPoint));
    }
}

void GtkDesignPointsManagerC::SetUseForwardTangent(bool use)
{
    if (use != m_bUseForwardTangent) {
        m_bUseForwardTangent = use;
        Recompute(GetListChainage(m_oCurrentPoint));
    }
}

}  // namespace GTK
