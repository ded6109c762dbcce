#pragma once

#include "API_Export.h"
#include "GUI_Timer.h"
#include "OBS_Observer.h"

#include <memory>

namespace GUI {
class AppBaseC;
}

namespace ABL {

/// Knows which survey screen belongs to the active sensor. When the user changes the sensor, it closes the other one's
/// screen with EC_KEY_CONT as soon as that is in front. A screen that refuses, since it has something to store, keeps
/// its sensor.
class VELLOR_EXPORT SurveyControlSelectorC {
public:
    /// @param parent of both screens, an application or a controller
    explicit SurveyControlSelectorC(GUI::AppBaseC* parent);

    void SetIds(int gnss, int opt);

    /// The controller that just closed was a survey screen closed in this way. Used up by the answer.
    bool IsMeasSysSwitched();

    // Id of the screen for the sensor that is active now.
    int GetCtrlMeasSysNew() const;
    int GetGnssOptCtrl(int gnssId) const;

private:
    void CloseOldScreen();

    GUI::AppBaseC* m_pParent;
    int m_iGnss = -1;
    int m_iOpt = -1;
    std::shared_ptr<bool> m_pSwitched;  ///< outlives a parent that ends inside the closing
    GUI::TimerC m_timer;                ///< runs while the screen to close is covered
    OBS::ObserverC m_systemObserver;
    OBS::ObserverC m_timerObserver;
};

}  // namespace ABL
