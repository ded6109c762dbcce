#pragma once

#include "ABL_SensorUse.h"
#include "ABL_SystemState.h"
#include "FWT_WatchDog.h"
#include "GUIEx_SleepTimer.h"
#include "GUI_Application.h"
#include "OBS_Observer.h"

#include <memory>

namespace FWT {

class MonitoringMeasController;
class MonitoringSet;
class SessionRestore;

/// Watches sets of prisms, for years if need be, and goes on by itself after every interruption.
class Application : public GUI::ApplicationC {
public:
    enum ControllerIdT { CTL_Settings = 1, CTL_MonitoringSets = 3, CTL_MonitoringMeas = 4 };
    enum DialogIdT { DLG_Menu = 1 };

    Application();
    ~Application() override;

    /// Makes the screen when it is missing, and brings it up. Without what it needs, nothing happens.
    void Run(int controllerId);
    void ShowMenu();
    MonitoringMeasController* GetSurvey() const;  ///< null when nothing is being monitored

    void OnInitApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnApplicationClosed(int exitCode) override;
    void OnSHF1Pressed() override;

private:
    bool MayStart();
    void SetupFunctionKeys();
    void OnMenuDialogEvent(int event, int item);
    bool OpenSets();
    bool LoadSet();
    bool OpenSurvey();
    void TakeChosenSet();

    // While monitoring.
    void OnMonitoringEvent(int event, int state);
    void OnMonitoringState(int state);
    void OnSetCompleted();
    void OnTimerAutoReboot();
    void RunAutoReboot();

    const ABL::SensorUseC m_sensor{ABL::SystemStateC::SK_Opt};
    std::shared_ptr<MonitoringSet> m_spMonitoringSet;
    WatchDog m_watchDog;
    GUIEx::SleepTimer m_rebootTimer;
    bool m_bRebootPending = false;  ///< waits for the end of the cycle
    std::unique_ptr<SessionRestore> m_pSessionRestore;
    OBS::ObserverC m_menuObserver;
    OBS::ObserverC m_monitoringObserver;
    OBS::ObserverC m_rebootObserver;
};

}  // namespace FWT
