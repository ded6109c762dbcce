#pragma once

#include "GUIEx_RadioButtonMenuDialog.h"
#include "GUI_Timer.h"
#include "OBS_Observer.h"

namespace GUI {
class ComboLineCtrlC;
}
namespace GUIEx {
class SleepTimer;
}

namespace FWT {

/// What there is to do. The choice goes to the application.
class EntryMenuDlg : public GUIEx::RadioButtonMenuDialog {
public:
    enum ItemT { MI_MeasureSet = 1, MI_Resection = 2, MI_Results = 3, MI_Export = 4, MI_Upload = 5 };

    /// Tells when the next station setup is due.
    explicit EntryMenuDlg(const GUIEx::SleepTimer& resectionTimer);

    void OnInitDialog() override;
    void OnDialogActivated() override;
    void OnDialogClosed(int exitCode) override;

private:
    void UpdateTimeToResection();

    const GUIEx::SleepTimer& m_resectionTimer;
    GUI::ComboLineCtrlC* m_pclTimeToResection = nullptr;  ///< the dialog's
    GUI::TimerC m_timer;
    OBS::ObserverC m_timerObserver{[this](int, int) { UpdateTimeToResection(); }};
};

}  // namespace FWT
