/*
 * Shows the name of the set, the round and target in turn, and when the next round, station setup
 * and restart are due. The lines are created once; RefreshControls fills them from the model and
 * the timers, and runs again when the model's current target changes.
 */
#include "FWT_InfoDialog.h"

#include "FWT_MeasModel.h"
#include "FWT_SessionGuard.h"
#include "FWT_Texts.h"
#include "GUIEx_SleepTimer.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"

namespace FWT {
namespace {

StringC FormatWakeUp(const GUIEx::SleepTimer* timer)
{
    // Without an active timer the text is empty, which blanks the line rather than leaving an old
    // time there.
    if (timer == nullptr || !timer->IsActive()) {
        return {};
    }
    return GUI::Date2String(timer->GetWakeUpTime()) + " " + GUI::Time2String(timer->GetWakeUpTime());
}

}  // namespace

InfoDialog::InfoDialog(MeasModel& model, const TimersT& timers) : m_model(model), m_timers(timers)
{
    constexpr std::pair<LineT, int> lines[] = {
        {LN_SetName, P_FWT_SET_NAME}, {LN_SetCount, P_FWT_SET_COUNT},   {LN_PointCount, P_FWT_POINT_COUNT},
        {LN_NextSet, P_FWT_NEXT_SET}, {LN_NextSetup, P_FWT_NEXT_SETUP}, {LN_NextReboot, P_FWT_NEXT_REBOOT},
    };
    for (const auto& [id, label] : lines) {
        auto* const line = new GUI::ComboLineCtrlC(id, StringC(AT_AppId, label), GUI::IC_String);
        line->SetCtrlState(GUI::CS_FocusUnable);
        AddCtrl(line);
    }
    Group(LN_SetName, LN_PointCount);
    Group(LN_NextSet, LN_NextReboot);
    // Only the model is observed. A timer that is set anew shows at the next refresh.
    m_pointObserver.Attach(m_model.GetItemSubject(MeasModel::MI_PointId));
}

void InfoDialog::Show(LineT line, const StringC& text)
{
    static_cast<GUI::ComboLineCtrlC*>(GetCtrl(line))->SetText(text);
}

void InfoDialog::RefreshControls()
{
    const PositionSet& set = *m_model.GetPositionSet();
    Show(LN_SetName, set.GetName());
    // The set counts finished rounds: with 4 behind it, the fifth is shown.
    Show(LN_SetCount, GUI::FormatNumber(set.GetSetCount() + 1, 0));
    // An empty pass has no place to tell, so the line keeps its text.
    if (!m_model.GetPass().empty()) {
        StringC place;
        place.Format(L"%d / %d", m_model.GetIndex() + 1, m_model.GetPass().size());
        Show(LN_PointCount, place);
    }
    Show(LN_NextSet, FormatWakeUp(m_timers.m_pNextSet));
    const StringC nextSetup = FormatWakeUp(m_timers.m_pNextSetup);
    Show(LN_NextSetup, SessionGuard::Instance()->HasSetupFailed()
                           ? GUI::FormatText(AT_AppId, V_FWT_LAST_SETUP_FAILED, nextSetup)
                           : nextSetup);
    Show(LN_NextReboot, FormatWakeUp(m_timers.m_pNextReboot));
}

}  // namespace FWT
