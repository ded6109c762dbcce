#pragma once

#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"

namespace GUIEx {
class SleepTimer;
}

namespace FWT {

class MeasModel;

/// Which set and round is being measured, and what comes next.
class InfoDialog : public GUI::StandardDialogC {
public:
    /// Timers are null when there are none.
    struct TimersT {
        const GUIEx::SleepTimer* m_pNextSet;
        const GUIEx::SleepTimer* m_pNextSetup;
        const GUIEx::SleepTimer* m_pNextReboot;
    };
    InfoDialog(MeasModel& model, const TimersT& timers);

    void RefreshControls() override;

private:
    enum LineT { LN_SetName = 1, LN_SetCount, LN_PointCount, LN_NextSet, LN_NextSetup, LN_NextReboot };
    void Show(LineT line, const StringC& text);

    MeasModel& m_model;  ///< the controller's
    TimersT m_timers;
    OBS::ObserverC m_pointObserver{[this](int, int) { RefreshControls(); }};  ///< another one is measured
};

}  // namespace FWT
