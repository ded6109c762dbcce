/*
 * Measures horizontal jumps against a foul line and leads the user from measuring that line to
 * measuring jumps. The controller takes two points, keeps them as the line in the shared set-ups
 * and saves them; the model then reads the same line for each landing. The line must therefore be
 * defined before a landing can give a mark.
 */
#include "ATH_HzJumps.h"

#include "API_Assert.h"
#include "ATH_Measure.h"

namespace ATH {

double HzJumpsModelC::ComputeMark(const GMP::Point3DC& landing)
{
    constexpr int decimals = 4;
    const HzJumpConfigModelC& line = GetSetups().m_jumps;
    SetCurrentPosition(landing);
    // Dividing by the plan scale turns a grid distance into one on the ground: 7.9968 at a scale
    // of 0.9996 gives 8.0. Without a defined line the mark is NO_MARK, not zero.
    SetCurrentMark(line.m_bDefined ? ComputeJump(landing, line.m_from, line.m_to) / GetPlanScale() : NO_MARK);
    return GetMarkTruncated(decimals);
}

bool HzJumpsModelC::WriteSetupToLog(int) const
{
    // A log that is switched off counts as success, so the caller has no failure to report.
    if (!GetConfigModel().m_bWriteLog) {
        return true;
    }
    const HzJumpConfigModelC& line = GetSetups().m_jumps;
    StringC block;
    block.Format(
        L"\n\nJump distance setup (%s):\n Foul line:\n  Point 1:\t X = %f \t Y = %f \n"
        L"  Point 2:\t X = %f \t Y = %f \n",
        GetNowText(), line.m_from.GetX(), line.m_from.GetY(), line.m_to.GetX(), line.m_to.GetY());
    return AppendToLog(block);
}

std::vector<MenuControllerC::ItemT> HzJumpsControllerC::GetItems() const
{
    return {{MI_MeasFoulLine, L_ATH_HZJ_MEAS_FOULLINE, "LongJump/MeasureFoulLine"},
            {MI_MeasJumps, L_ATH_HZJ_MEAS_JUMPS, "LongJump/MeasureJumps"}};
}

void HzJumpsControllerC::OnMenuNotification(int item)
{
    if (item == MI_MeasFoulLine) {
        MeasurePoints(CID_FaulLineCtrl, 2, T_ATH_HZJ_FOULLINE_TITLE, L_ATH_HZJ_AIN_FOUL);
    } else if (VERIFY(item == MI_MeasJumps)) {
        Open<MeasureControllerC>(CID_MeasCtrl, &GetAppModel());
    }
}

void HzJumpsControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    MenuControllerC::OnActiveControllerClosed(id, exitCode);
    if (id == CID_FaulLineCtrl && exitCode == EC_KEY_CONT) {
        TakeFoulLine();
    }
}

/// Until here the line before holds: who opens the set-up by mistake loses nothing.
void HzJumpsControllerC::TakeFoulLine()
{
    if (!CheckEnds()) {
        return;
    }
    const PointsT& points = GetAppModel().m_points;
    // Replaces flag and both ends together, so a line marked as defined has its two points.
    AppModelC::GetSetups().m_jumps = {true, points[0], points[1]};
    AppModelC::GetConfigModel().Save();
    const bool isLogged = GetAppModel().WriteSetupToLog(AppModelC::SK_FoulLine);
    Select(MI_MeasJumps);
    TellUnlessLogged(isLogged);
}

}  // namespace ATH
