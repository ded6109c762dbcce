#pragma once

#include "ABL_SensorUse.h"
#include "ABL_SystemState.h"
#include "FWT_ComCommand.h"
#include "FWT_WatchDog.h"
#include "GUIEx_SleepTimer.h"
#include "GUI_Application.h"
#include "OBS_Observer.h"

#include <memory>

namespace FWT {

class ComAdapter;
class CycleUpload;
class MonitoringMeasController;
class MonitoringSet;
class ResectionSet;
class RemoteController;
class SessionRestore;

/// Watches sets of prisms, for years if need be, and goes on by itself after every interruption.
class Application : public GUI::ApplicationC, public ApplicationStateChangerI {
public:
    enum ControllerIdT {
        CTL_Settings = 1,
        CTL_Remote = 2,
        CTL_MonitoringSets = 3,
        CTL_MonitoringMeas = 4,
        CTL_ResectionSets = 5,
        CTL_ResectionMeas = 6,
        CTL_Results = 7,
        CTL_Export = 8,
        CTL_Upload = 9,
    };
    enum DialogIdT { DLG_Menu = 1 };

    Application();
    ~Application() override;

    /// Makes the screen when it is missing, and brings it up. Without what it needs, nothing happens. The office is
    /// told, in the answer to its request when there is one.
    void Run(int controllerId, Message* request = nullptr);
    void ShowMenu();
    /// The one started here or by the office; null when nothing is being monitored.
    MonitoringMeasController* GetSurvey() const;
    RemoteController* GetRemote() const;  ///< null unless the office has the station
    ComAdapter& GetCom() { return *m_pCom; }
    /// The timer of an interrupted session goes on.
    void RestoreResectionTimer(double wakeUp);

    void ChangeAppState(Message& message, const int& state) override;

    void OnInitApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnApplicationClosed(int exitCode) override;
    void OnSHF1Pressed() override;

private:
    bool MayStart();
    void SetupFunctionKeys();
    void OnMenuDialogEvent(int event, int item);
    void OpenScreen(int controllerId);
    void OnSettingsClosed(int exitCode);
    bool MakeScreen(int controllerId);  ///< false when it lacks what it needs
    bool MakeSets();
    bool LoadSet();
    bool MakeSurvey();
    void TakeChosenSet();

    // The office, in FWT_ApplicationRemote.cpp.
    static bool IsRemoteControlOn();
    void LeaveToOffice();
    bool IsTakeoverAllowed();
    void ReportAppState(int state, Message* request = nullptr);

    // Station setups, in FWT_ApplicationResection.cpp.
    bool MakeResectionSurvey();
    void TakeResectionSet(bool isSetupWanted);
    bool LoadResectionSet();
    void ArmResectionTimer();
    void StopResectionTimer();
    void OnTimerPlacewise();
    void RunPlacewise();
    void OnResectionSetsClosed(int exitCode);
    void OnResectionSurveyClosed(int exitCode);
    void EndSurvey();

    // While monitoring.
    void OnMonitoringEvent(int event, int state);
    void OnMonitoringState(int state);
    void OnSetCompleted();
    bool IsFree() const;
    void OnTimerAutoReboot();
    void RunAutoReboot();

    const ABL::SensorUseC m_sensor{ABL::SystemStateC::SK_Opt};
    std::unique_ptr<ComAdapter> m_pCom;
    bool m_bRemoteTakeoverPending = false;  ///< until the present screen has closed
    std::unique_ptr<CycleUpload> m_pUpload;
    std::shared_ptr<MonitoringSet> m_spMonitoringSet;
    WatchDog m_watchDog;
    bool m_bMonitoring = false;  ///< from the first round to the stop
    GUIEx::SleepTimer m_rebootTimer;
    bool m_bRebootPending = false;                   ///< waits for the end of the cycle
    std::shared_ptr<ResectionSet> m_spResectionSet;  ///< null until one is stored
    GUIEx::SleepTimer m_resectionTimer;
    bool m_bResectionPending = false;  ///< waits until the station is free
    std::unique_ptr<SessionRestore> m_pSessionRestore;
    OBS::ObserverC m_menuObserver;
    OBS::ObserverC m_monitoringObserver;
    OBS::ObserverC m_rebootObserver;
    OBS::ObserverC m_resectionObserver;
};

}  // namespace FWT
