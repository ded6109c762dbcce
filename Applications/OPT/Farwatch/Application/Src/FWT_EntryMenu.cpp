/*
 * Shows a menu of five kinds of work with a field that counts down to the wake-up time of a timer
 * owned elsewhere. The items and the field are made once, at initialisation. An activation then
 * renews what may have changed meanwhile: whether there is a network and whether a wake-up is
 * planned. While one is planned, a one-second timer refreshes the field through the observer,
 * until the dialog closes.
 */
#include "FWT_EntryMenu.h"

#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUIEx_SleepTimer.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "OS_HttpClient.h"
#include "UTLEx_TimeSpan.h"

#include <algorithm>

namespace FWT {

EntryMenuDlg::EntryMenuDlg(const GUIEx::SleepTimer& resectionTimer)
    : RadioButtonMenuDialog(false), m_resectionTimer(resectionTimer)
{
    m_timerObserver.Attach(m_timer.GetSubject());
}

void EntryMenuDlg::OnInitDialog()
{
    SetTitle(StringC(AT_AppId, T_FWT_APPLICATION_NAME));
    SetText(StringC(AT_AppId, P_FWT_WORK_TODO_REQUEST));
    AddItem(StringC(AT_AppId, P_FWT_MEASURE_SET), MI_MeasureSet);
    AddItem(StringC(AT_AppId, P_FWT_RESECTION_AUTO), MI_Resection);
    AddItem(StringC(AT_AppId, P_FWT_MANAGE_RESULTS), MI_Results);
    AddItem(StringC(AT_AppId, P_FWT_DATA_EXPORT), MI_Export);
    AddItem(StringC(AT_AppId, P_FWT_VIGILUX), MI_Upload);
    SelectItem(MI_MeasureSet);
    constexpr int countdown = 6;
    m_pclTimeToResection =
        new GUI::ComboLineCtrlC(countdown, StringC(AT_AppId, P_FWT_RESECTION_COUNTDOWN), GUI::IC_Time);
    m_pclTimeToResection->GetTimeInputCtrl()->SetTimeSpan(true);
    m_pclTimeToResection->SetCtrlState(GUI::CS_FocusUnable);
    AddCtrl(m_pclTimeToResection);
    RadioButtonMenuDialog::OnInitDialog();
}

void EntryMenuDlg::OnDialogActivated()
{
    constexpr unsigned oneSecond = 1000;
    // The station may have been without network for a while, or have it again.
    const bool isOnline = OS::HttpClientC::HasRoute();
    GetCtrl(MI_Upload)->SetLabel(StringC(AT_AppId, isOnline ? P_FWT_VIGILUX : P_FWT_VIGILUX_NO_INET));
    isOnline ? EnableItem(MI_Upload) : DisableItem(MI_Upload);
    // The selection must not stay on an item that has just been disabled.
    if (!isOnline && GetSelectedItem() == MI_Upload) {
        SelectItem(MI_MeasureSet);
    }
    // A wake-up time of 0 means that none is planned.
    const bool isPlanned = m_resectionTimer.GetWakeUpTime() > 0.0;
    m_pclTimeToResection->Show(isPlanned);
    if (isPlanned) {
        // Filled in before the ticking starts, or the old value would show until the first tick.
        UpdateTimeToResection();
        m_timer.Start(oneSecond, oneSecond);
    } else {
        m_timer.Stop();
    }
    RadioButtonMenuDialog::OnDialogActivated();
}

void EntryMenuDlg::OnDialogClosed(int exitCode)
{
    m_timer.Stop();
    RadioButtonMenuDialog::OnDialogClosed(exitCode);
}

void EntryMenuDlg::UpdateTimeToResection()
{
    // The difference is in days: 0.5 gives 43200 seconds, shown as 12 hours. A wake-up already
    // past gives a negative number, which the cast below would turn into a huge one, so it stops
    // at 0.
    const long seconds = std::max(UTLEx::DaysToSeconds(m_resectionTimer.GetWakeUpTime() - GMAT::Now()), 0L);
    m_pclTimeToResection->SetValue(UTLEx::SecondsToHours(static_cast<unsigned>(seconds)));
}

}  // namespace FWT
