/*
 * Moves a chainage on by one station along the centreline and offers the tangent points on the way
 * as places to stop. IncrementStation finds the next station, then StopsOnWay asks the user at
 * each tangent point until he accepts one or the way ends. All of this works with distances along
 * the line; chainages are only read at the start and written at the end. WayT hides the direction,
 * so the same code serves steps ahead and back.
 */
#include "API_Assert.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "WP_ChainageRange.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLayer.h"
#include "WP_Tokens.h"

#include <cmath>
#include <optional>

namespace WP {
namespace {

// Tangent points: where the elements of plan or profile meet.

/// From one chainage to the next, as distances along the line.
struct WayT {
    const RCL::StringlineC& m_line;
    double m_dStart;
    double m_dEnd;
    bool m_bAhead;

    // A positive amount goes on in the direction of the step: 100 moved by 5 is 105 ahead and 95
    // back.
    double Move(double distance, double by) const { return m_bAhead ? distance + by : distance - by; }
    bool IsNearer(double a, double b) const { return m_bAhead ? a < b : a > b; }
};

struct TangentT {
    double m_dDistance;
    double m_dPassed;  ///< the farther of two that are offered as one
    int m_iToken;
};

/// @param passed this one and those before it do not count
std::optional<TangentT> FindTangentPoint(const WayT& way, short types, double passed)
{
    constexpr double samePlace = 1e-4;
    constexpr double rounding = 1e-6;

    // Starts slightly beyond the point already passed, which would otherwise be found again.
    const RCL::DoubleC from = way.Move(passed, rounding);
    const auto find = [&](TangentPointT type) {
        const RCL::DoubleC found = (types & type) == 0  ? RCL::DoubleC()
                                   : type == TANGPNT_Hz ? way.m_line.GetNearestBreakPoint(from, way.m_bAhead)
                                                        : way.m_line.GetNextVerticalTangent(from, way.m_bAhead);
        // A point beyond the end of the step is dropped; one exactly at the end still counts.
        return way.IsNearer(way.m_dEnd, found.GetDbl()) ? RCL::DoubleC() : found;
    };
    const RCL::DoubleC horizontal = find(TANGPNT_Hz);
    const RCL::DoubleC vertical = find(TANGPNT_Vt);
    if (!horizontal.IsValid() && !vertical.IsValid()) {
        return std::nullopt;
    }
    const bool isHorizontal =
        !vertical.IsValid() || (horizontal.IsValid() && way.IsNearer(horizontal.GetDbl(), vertical.GetDbl()));
    const double nearer = isHorizontal ? horizontal.GetDbl() : vertical.GetDbl();
    // Going ahead, 250.00000 and 250.00005 are offered as one point. The stop is at the nearer,
    // and the search goes on behind the farther.
    if ((horizontal - vertical).Abs() < samePlace) {
        return TangentT{nearer, isHorizontal ? vertical.GetDbl() : horizontal.GetDbl(), M_WP_INFO_6609_HT_VT_TOK};
    }
    return TangentT{nearer, nearer, isHorizontal ? M_WP_INFO_6609_TOK : M_WP_INFO_6609_VT_TOK};
}

/// Just before the tangent point; just behind it when the way starts there or comes out of a gap.
bool FindStop(const WayT& way, double tangentPoint, RCL::ChainageC& stop)
{
    constexpr double aside = 1e-5;

    const double before = way.Move(tangentPoint, -aside);
    const auto position = way.m_line.ComputePoint(before);
    // Standing at 249.99999 after a stop before 250, the next step ahead finds 250 again. The
    // place before it is where the user already is, so the stop moves behind, to 250.00001.
    if (way.IsNearer(way.Move(way.m_dStart, aside), before) && position &&
        position->GetExtStatus(0, RCL::ALN_Horizontal) != RCL::EXT_InGap &&
        position->GetExtStatus(0, RCL::ALN_Vertical) != RCL::EXT_InGap) {
        return way.m_line.GetChainage(stop, before);
    }
    const double behind = way.Move(tangentPoint, aside);
    return behind >= 0.0 && behind <= way.m_line.GetLength() && way.m_line.GetChainage(stop, behind);
}

/// Offers each tangent point on the way; true, and the place, when the user wants to stop.
bool StopsOnWay(const WayT& way, short types, RCL::ChainageC& stop)
{
    for (double passed = way.m_dStart; const auto tangentPoint = FindTangentPoint(way, types, passed);) {
        // Advanced before the stop is looked for, so skipping a point without a usable place
        // cannot repeat it for ever.
        passed = tangentPoint->m_dPassed;
        if (!FindStop(way, tangentPoint->m_dDistance, stop)) {
            continue;
        }
        // Any answer except No takes the stop, which FindStop has already written.
        if (GUI::ShowMessageBox(GUI::MessageDialogC::MT_Information, 6609,
                                GUI::FormatText(TEXTS, tangentPoint->m_iToken, FormatChainage(stop, way.m_line)),
                                GUI::MessageDialogC::MBR_Yes | GUI::MessageDialogC::MBR_No) !=
            GUI::MessageDialogC::MBR_No) {
            return true;
        }
    }
    return false;
}

short GetTangentTypes(const RoadConfigModelC* settings)
{
    bool isOn = false;
    // Zero selects no type, so FindTangentPoint finds nothing and the user is not asked.
    short types = 0;
    if (VERIFY(settings != nullptr) && VERIFY(settings->GetItemVal(RoadConfigModelC::MI_bShowTangentPoint, isOn)) &&
        isOn) {
        VERIFY(settings->GetItemVal(RoadConfigModelC::MI_nTangentType, types));
    }
    return types;
}

}  // namespace

bool RoadLayerC::IncrementStation(RCL::ChainageC& chainage, const RCL::ChainageC& series,
                                  const RCL::DoubleC& increment) const
{
    constexpr double atEnd = 1e-4;

    const auto line = GetCentreline();
    if (!VERIFY(!line.IsNull()) || !increment.IsValid() || !chainage.IsValid()) {
        return false;
    }
    if (increment == 0.0) {
        return true;
    }
    const bool isAhead = increment > 0.0;
    const double length = line->GetLength();
    RCL::DoubleC start;
    // Too close to the end in the direction of the step there is nowhere to go: on a line of 500,
    // a step ahead from 499.99995 is refused, while a step back is possible.
    if (!line->GetDistance(chainage, start) || (isAhead ? length - start : start) < atEnd) {
        return false;
    }
    // Without a series the stations are counted from the present place.
    RCL::DoubleC reference = start;
    RCL::DoubleC end = start;
    if ((series.IsValid() && !line->GetDistance(series, reference)) ||
        !line->GetNextStation(end, reference, increment)) {
        return false;
    }
    const short types = GetTangentTypes(ConfigContainerC::Instance()->GetActiveRoadConfigModel());
    if (RCL::ChainageC stop; StopsOnWay({*line, start.GetDbl(), end.GetDbl(), isAhead}, types, stop)) {
        chainage = stop;
        return true;
    }
    // Checked only now, so tangent points are offered even when the station itself would lie off
    // the line.
    return end >= 0.0 && end <= length && line->GetChainage(chainage, end);
}

}  // namespace WP
