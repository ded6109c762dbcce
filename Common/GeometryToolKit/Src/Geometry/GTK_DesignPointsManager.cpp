#include "GTK_DesignPointsManager.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CTT_Compare.h"
#include "GMAT_Constants.h"
#include "GMP_CircularArc.h"
#include "GMP_Parabola2.h"
#include "GTK_OffsetJoint.h"
#include "GTK_Reference3D.h"
#include "GTK_Segments.h"
#include "GTK_Texts.h"
#include "GUI_Message.h"

#include <algorithm>
#include <cmath>

namespace GTK {
namespace {

constexpr double TOLERANCE = GtkReferenceGeometryC::TOLERANCE;

bool IsAt(double chainage, double other)
{
    return CTT::IsLessEqual(std::abs(chainage - other), TOLERANCE);
}

bool IsOneOf(const GtkDesignPointC& point, unsigned types)
{
    return (point.m_eType & types) != 0;
}

double GetSegmentEnd(const GtkDesignPointC& point)
{
    return point.m_dSegmentStartChainage + point.m_poSegment->GetLength();
}

/// By which a point is listed: where offset elements meet belongs to its corner, however far along it counts.
double GetListChainage(const GtkDesignPointC& point)
{
    return point.m_poSegment == nullptr            ? point.m_dChainage
           : IsOneOf(point, DPT_BPF | DPT_BOP_BPF) ? point.m_dSegmentStartChainage
           : IsOneOf(point, DPT_BPB | DPT_EOP_BPB) ? GetSegmentEnd(point)
                                                   : point.m_dChainage;
}

auto FindPointAt(std::vector<GtkDesignPointC>& points, double chainage)
{
    const auto found = std::partition_point(points.begin(), points.end(), [chainage](const GtkDesignPointC& point) {
        return GetListChainage(point) < chainage && !IsAt(GetListChainage(point), chainage);
    });
    return found != points.end() && IsAt(GetListChainage(*found), chainage) ? found : points.end();
}

void SortIn(std::vector<GtkDesignPointC>& points, const std::vector<GtkDesignPointC>& further)
{
    std::vector<GtkDesignPointC> merged;
    merged.reserve(points.size() + further.size());
    std::merge(points.begin(), points.end(), further.begin(), further.end(), std::back_inserter(merged),
               [](const auto& a, const auto& b) { return GetListChainage(a) < GetListChainage(b); });
    points = std::move(merged);
}

}  // namespace

GtkDesignPointsManagerC::GtkDesignPointsManagerC(GtkReferenceGeometryC* reference) : m_poReference(reference) {}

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

bool GtkDesignPointsManagerC::IsClosed() const
{
    const unsigned type = m_poReference->GetGeometryType();
    return type == RT_Area2D || type == RT_Area3D;
}

void GtkDesignPointsManagerC::Recompute(double chainage)
{
    ComputeKeyPoints();
    SetCurrentChainage(chainage, true);
}

// Points at the joints.

void GtkDesignPointsManagerC::ComputeKeyPoints()
{
    m_vKeyPoints.clear();
    const unsigned count = m_poReference->GetSegmentCount();
    double chainage = m_poReference->GetStartChainage();
    TYPE_DesignPointT typeBefore = DPT_Undefined;
    for (unsigned i = 0; count > 0 && i <= count; ++i) {
        GMP::Point3DC place;
        const int result = m_poReference->CalculateDesignPoint(chainage, m_dOffset, place);
        const GtkDesignPointC calculated = m_poReference->GetDesignPoint();
        const GMP::SegmentC& before = *m_poReference->GetSegment(i > 0 ? i - 1 : count - 1);
        const GMP::SegmentC& after = *m_poReference->GetSegment(i < count ? i : 0);
        // An offset that reaches the centre of an arc has no point there.
        if (result == 0 && calculated.m_eError == DPE_None) {
            GtkDesignPointC key = calculated;
            if (key.m_eType == DPT_PT && (typeBefore & (DPT_Invalid | DPT_PCB | DPT_BOP_EXT)) != 0) {
                key.m_eType = DPT_PTF;
            }
            if (IsOneOf(key, DPT_PC | DPT_PT | DPT_PI) || (IsClosed() && IsOneOf(key, DPT_BOP | DPT_EOP))) {
                ProcessAnglePoint(before, after, key);
            }
            if (key.m_eError == DPE_None) {
                m_vKeyPoints.push_back(key);
            }
            if (i < count) {
                AddCurveKeyPoints(calculated, i);
            }
        }
        typeBefore = calculated.m_eType;
        chainage += i < count ? after.GetLength() : 0.0;
    }
    std::erase_if(m_vKeyPoints, [this](const auto& point) { return !IsOneOf(point, m_nKeyPointTypeFilter); });
    ComputeVerticalKeyPoints();
}

/// Adds the points that a corner has at an offset, before the given one, which becomes the last of them.
void GtkDesignPointsManagerC::ProcessAnglePoint(const GMP::SegmentC& before, const GMP::SegmentC& after,
                                                GtkDesignPointC& corner)
{
    const double chainage = corner.m_dChainage;
    const bool isBegin = corner.m_eType == DPT_BOP;
    const bool isEnd = corner.m_eType == DPT_EOP;
    const OffsetJointT joint(before, after, m_dOffset);
    const auto putBefore = [&](GtkDesignPointC& point) {
        point.m_nSegmentIndex = isEnd ? corner.m_nSegmentIndex : corner.m_nSegmentIndex - 1;
        point.m_dSegmentStartChainage = chainage - before.GetLength();
        point.m_poSegment = &before;
    };
    if (joint.m_eKind == OffsetJointT::ShortElement || joint.m_eKind == OffsetJointT::Failed) {
        corner.m_eError = joint.m_eKind == OffsetJointT::Failed ? DPE_CalculationFailed : DPE_ShortElement;
        return;
    }
    if (!joint.HasIntersection()) {
        if (corner.m_eType == DPT_PI && !m_bUseForwardTangent) {
            corner.m_eType = DPT_APB;
            putBefore(corner);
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

    // Its chainage is that of its foot on the tangent of one of the elements.
    const bool isForward = isBegin || (!isEnd && m_bUseForwardTangent);
    GtkDesignPointC meeting = corner;
    meeting.m_oGmpPoint = crossing;
    meeting.m_eType = isBegin ? DPT_BOP_BPF : isEnd ? DPT_EOP_BPB : isForward ? DPT_BPF : DPT_BPB;
    const GMP::LineC& tangent = isForward ? joint.m_after : joint.m_before;
    GMP::Point3DC foot;
    double along = 0.0;
    double offset = 0.0;
    if (!VERIFY(tangent.ProjectPoint(crossing, GMP::CurveC::eProjAlongCurve, foot, GMP::CurveC::eExtendEmbedded, along,
                                     offset) == S_OK)) {
        return;
    }
    if (!isForward) {
        putBefore(meeting);
    }
    meeting.m_dChainage = chainage + along - (isForward ? 0.0 : tangent.GetLength());

    const bool isOutside = joint.m_dTurn >= 0.0 ? m_dOffset < 0.0 : m_dOffset >= 0.0;
    if (!isOutside) {
        corner = meeting;
        return;
    }
    if (!isBegin && !isEnd) {
        GtkDesignPointC last = corner;
        last.m_eType = DPT_APB;
        putBefore(last);
        joint.m_before.ComputePointAlongCurve(joint.m_before.GetLength(), m_dOffset, last.m_oGmpPoint);
        m_vKeyPoints.push_back(last);
    }
    corner.m_eType = isEnd ? DPT_APB : DPT_APF;
    if (isEnd) {
        std::swap(corner, meeting);
    }
    m_vKeyPoints.push_back(meeting);
}

/// Centre and middle of an arc that begins here; the middle only when it has a point at the offset.
void GtkDesignPointsManagerC::AddCurveKeyPoints(const GtkDesignPointC& start, unsigned index)
{
    const auto* arc = GetArc(*m_poReference->GetSegment(index));
    if (arc == nullptr || !IsOneOf(start, DPT_BOP | DPT_BOP_EXT | DPT_PC | DPT_PCB)) {
        return;
    }
    GtkDesignPointC point;
    point.m_dChainage = start.m_dChainage;
    point.m_eType = DPT_RP;
    point.m_oGmpPoint = arc->GetCenter();
    point.m_poSegment = arc;
    point.m_nSegmentIndex = index;
    point.m_dSegmentStartChainage = start.m_dChainage;
    m_vKeyPoints.push_back(point);
    if (IsOneOf(start, DPT_BOP | DPT_PC)) {
        const double half = arc->GetLength() / 2.0;
        point.m_dChainage += half;
        point.m_eType = DPT_MC;
        arc->ComputePointAlongCurve(half, m_dOffset, point.m_oGmpPoint);
        m_vKeyPoints.push_back(point);
    }
}

// Points of the profile.

void GtkDesignPointsManagerC::ComputeVerticalKeyPoints()
{
    m_vVerticalKeyPoints.clear();
    const auto* reference = dynamic_cast<const GtkReference3DC*>(m_poReference);
    if (m_nVerticalPointTypeFilter == 0 || reference == nullptr || reference->GetVerticalAlignment()->IsEmpty()) {
        return;
    }
    const GtkReference2DC& profile = *reference->GetVerticalAlignment();
    const double start = reference->GetStartChainage();
    for (unsigned i = 0; i <= profile.GetSegmentCount(); ++i) {
        const GMP::SegmentC* next = profile.GetSegment(i);
        const double chainage = start + (next != nullptr ? next->GetFromPoint() : profile.GetEndPoint())->GetX();
        const GMP::SegmentC* segment = nullptr;
        AddVerticalKeyPoint(chainage, reference->ClassifyProfileChainage(chainage, segment));
        if (next != nullptr) {
            AddHighOrLowKeyPoint(*next, chainage);
        }
    }
    std::erase_if(m_vVerticalKeyPoints,
                  [this](const auto& point) { return (point.m_eVerticalType & m_nVerticalPointTypeFilter) == 0; });
}

void GtkDesignPointsManagerC::AddVerticalKeyPoint(double chainage, TYPE_DesignPointT type)
{
    GtkDesignPointC point;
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
        level = arc->GetCenter().GetX() - segment.GetFromPoint()->GetX();
        isHigh = arc->IsClockwise();
    } else if (const auto* parabola = dynamic_cast<const GMP::Parabola2C*>(&segment)) {
        level = -std::tan(parabola->GetStartDirection()) * parabola->GetParameter();
        isHigh = parabola->GetParameter() < 0.0;
    }
    if (CTT::IsGreaterEqual(level, TOLERANCE) && CTT::IsGreaterEqual(length - level, TOLERANCE)) {
        AddVerticalKeyPoint(chainage + level, isHigh ? DPT_HighPoint : DPT_LowPoint);
    }
}

// Points at regular distances.

void GtkDesignPointsManagerC::ComputeIncrementedPoints(double chainage)
{
    m_vIncrementedPoints.clear();
    if (m_poReference->GetSegmentCount() == 0 || !VERIFY(m_dIncrement > TOLERANCE && m_dCurveIncrement > TOLERANCE)) {
        return;
    }
    AddIncrementedPoints(chainage, false);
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
    int index = chainage < start ? -1 : count;
    if (m_poReference->FindSegmentAtChainage(chainage, found, start) != nullptr) {
        index = static_cast<int>(found);
    } else if (index == count) {
        start = GetEndChainage();
    }
    double place = ahead ? chainage - TOLERANCE : chainage;
    for (int points = 0; points < pointsMax && index >= -1 && index <= count;) {
        const bool isExtension = index < 0 || index == count;
        const GMP::SegmentC* segment = isExtension ? nullptr : m_poReference->GetSegment(static_cast<unsigned>(index));
        const auto* arc = segment != nullptr ? GetArc(*segment) : nullptr;
        const bool isSmallArc =
            m_bUseCurveIncrement && arc != nullptr && CTT::IsLessEqual(std::abs(arc->GetRadius()), m_dCurveRadiusLimit);
        const double increment = isSmallArc ? m_dCurveIncrement : m_dIncrement;
        const double end = segment != nullptr ? start + segment->GetLength() : start;  // an extension has one end only
        const double next = ahead ? (std::floor((place + TOLERANCE / 2.0) / increment) + 1.0) * increment
                                  : (std::ceil((place - TOLERANCE / 2.0) / increment) - 1.0) * increment;
        const bool isBeyond = ahead ? index < count && CTT::IsLessEqual(end - next, TOLERANCE)
                                    : index >= 0 && CTT::IsGreaterEqual(start - next, TOLERANCE);
        GMP::Point3DC point;
        if (!isBeyond && m_poReference->CalculateDesignPoint(next, m_dOffset, point) == 0) {
            m_vIncrementedPoints.push_back(m_poReference->GetDesignPoint());
            (ahead ? m_dMaxChainage : m_dMinChainage) = next;
            place = next;
            ++points;
            continue;
        }
        // On to the next element, also when this arc has no points at the offset.
        if (ahead) {
            place = end - TOLERANCE;
            start = end;
            ++index;
        } else {
            place = start;
            --index;
            start -= index >= 0 ? m_poReference->GetSegment(static_cast<unsigned>(index))->GetLength() : 0.0;
        }
    }
}

/// Where several coincide, a joint counts before a joint of the profile, and that before a regular point.
void GtkDesignPointsManagerC::FillDesignPointsVector()
{
    m_nCurrentIndex = 0;
    m_vDesignPoints = m_vKeyPoints;
    PointsT further;
    for (const GtkDesignPointC& vertical : m_vVerticalKeyPoints) {
        const auto key = FindPointAt(m_vDesignPoints, GetListChainage(vertical));
        if (key != m_vDesignPoints.end()) {
            key->m_eVerticalType = vertical.m_eVerticalType;
        } else {
            further.push_back(vertical);
        }
    }
    SortIn(m_vDesignPoints, further);
    further.clear();
    std::ranges::copy_if(m_vIncrementedPoints, std::back_inserter(further), [this](const GtkDesignPointC& point) {
        return FindPointAt(m_vDesignPoints, point.m_dChainage) == m_vDesignPoints.end();
    });
    SortIn(m_vDesignPoints, further);
}

// The current point.

void GtkDesignPointsManagerC::SetCurrentChainage(double chainage, bool recompute)
{
    if (recompute || m_vDesignPoints.empty() || CTT::IsLessEqual(chainage, m_dMinChainage) ||
        CTT::IsGreaterEqual(chainage, m_dMaxChainage)) {
        ComputeIncrementedPoints(chainage);
        FillDesignPointsVector();
    }
    const auto found = FindPointAt(m_vDesignPoints, chainage);
    m_bCurrentPointOffList = found == m_vDesignPoints.end();
    if (!m_bCurrentPointOffList) {
        m_nCurrentIndex = static_cast<std::size_t>(found - m_vDesignPoints.begin());
        SetCurrentPoint(*found);
    } else {
        GMP::Point3DC place;
        m_poReference->CalculateDesignPoint(chainage, m_dOffset, place);
        m_nCurrentIndex = 0;
        SetCurrentPoint(m_poReference->GetDesignPoint());
    }
    const auto show = [](unsigned number, int text) {
        GUI::ShowMessageBox(GUI::MessageDialogC::MT_Warning, number, StringC(0, text), GUI::MessageDialogC::MBR_Ok);
    };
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
    if (IsOneOf(point, DPT_RP) && arc != nullptr) {
        m_dSpecificOffset = arc->GetRadius();
    } else if (IsOneOf(point, DPT_BPF | DPT_BPB)) {
        m_dSpecificOffset = m_dOffset;
        GMP::Point3DC foot;
        double along = 0.0;
        if (const auto tangent = arc != nullptr ? MakeTangent(*arc, point.m_eType == DPT_BPF) : std::nullopt) {
            tangent->ProjectPoint(point.m_oGmpPoint, GMP::CurveC::eProjAlongCurve, foot, GMP::CurveC::eExtendEmbedded,
                                  along, m_dSpecificOffset);
        }
    }
    m_oNewCurrentPointSubject.Notify(EV_CurrentPoint);
}

double GtkDesignPointsManagerC::GetOffset() const
{
    return IsOneOf(m_oCurrentPoint, DPT_RP | DPT_BPF | DPT_BPB) ? m_dSpecificOffset : m_dOffset;
}

/// Regular points around the current one, which stays the same also where several have its chainage.
void GtkDesignPointsManagerC::MoveWindow()
{
    ComputeIncrementedPoints(m_oCurrentPoint.m_dChainage);
    FillDesignPointsVector();
    const auto found = std::ranges::find_if(m_vDesignPoints, [this](const GtkDesignPointC& point) {
        return point.m_eType == m_oCurrentPoint.m_eType && IsAt(point.m_dChainage, m_oCurrentPoint.m_dChainage);
    });
    m_bCurrentPointOffList = found == m_vDesignPoints.end();
    m_nCurrentIndex = m_bCurrentPointOffList ? 0 : static_cast<std::size_t>(found - m_vDesignPoints.begin());
}

const GtkDesignPointC& GtkDesignPointsManagerC::Show(std::size_t index, bool move)
{
    if (!move) {
        return m_vDesignPoints[index];
    }
    m_bCurrentPointOffList = false;
    m_nCurrentIndex = index;
    SetCurrentPoint(GtkDesignPointC(m_vDesignPoints[index]));
    return m_oCurrentPoint;
}

const GtkDesignPointC& GtkDesignPointsManagerC::GetNextPoint(bool move)
{
    const double chainage = m_oCurrentPoint.m_dChainage;
    if (CTT::IsLessEqual(m_dMaxChainage - chainage, TOLERANCE)) {
        MoveWindow();
    }
    if (!m_bCurrentPointOffList && !m_vDesignPoints.empty()) {
        return Show(std::min(m_nCurrentIndex + 1, m_vDesignPoints.size() - 1), move);
    }
    const auto next = std::ranges::find_if(m_vDesignPoints, [chainage](const GtkDesignPointC& point) {
        return CTT::IsGreaterEqual(point.m_dChainage, chainage + TOLERANCE);
    });
    return next != m_vDesignPoints.end() ? Show(static_cast<std::size_t>(next - m_vDesignPoints.begin()), move)
                                         : m_oCurrentPoint;
}

const GtkDesignPointC& GtkDesignPointsManagerC::GetPreviousPoint(bool move)
{
    const double chainage = m_oCurrentPoint.m_dChainage;
    if (CTT::IsLessEqual(chainage - m_dMinChainage, TOLERANCE)) {
        MoveWindow();
    }
    if (!m_bCurrentPointOffList && !m_vDesignPoints.empty()) {
        return Show(m_nCurrentIndex > 0 ? m_nCurrentIndex - 1 : 0, move);
    }
    const auto previous = std::find_if(m_vDesignPoints.rbegin(), m_vDesignPoints.rend(), [chainage](const auto& point) {
        return CTT::IsLessEqual(point.m_dChainage, chainage - TOLERANCE);
    });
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
    return m_oCurrentPoint.m_eType == DPT_APB ? GetNextPoint(true) : m_oCurrentPoint;
}

// The settings.

void GtkDesignPointsManagerC::UpdateOffset(double offset)
{
    if (!CTT::IsGreaterEqual(std::abs(m_dOffset - offset), TOLERANCE)) {
        return;
    }
    m_dOffset = offset;
    Recompute(m_oCurrentPoint.m_dChainage);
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
    SetCurrentChainage(m_oCurrentPoint.m_dChainage, true);
}

void GtkDesignPointsManagerC::UpdatePointTypeFilters(unsigned keyTypes, unsigned verticalTypes)
{
    if (keyTypes != m_nKeyPointTypeFilter || verticalTypes != m_nVerticalPointTypeFilter) {
        m_nKeyPointTypeFilter = keyTypes;
        m_nVerticalPointTypeFilter = verticalTypes;
        Recompute(m_oCurrentPoint.m_dChainage);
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
