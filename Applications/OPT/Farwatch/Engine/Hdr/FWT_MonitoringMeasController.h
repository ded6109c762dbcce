#pragma once

#include "FWT_MeasController.h"
#include "GUIEx_SleepTimer.h"

#include <memory>

namespace FWT {

class ComAdapter;
class InfoDialog;
class Message;
class MonitoringSet;
class SurveyLine;
class UnstoredPoints;

/// Measures a monitoring set at its interval, unattended: a wake-up that comes when nothing can be measured is made up
/// for as soon as it can.
class MonitoringMeasController : public MeasController {
public:
    static constexpr int EC_AUTORESECTION_TIME_REACHED =
        1000;  ///< closed for a station setup, and opened again after it

    MonitoringMeasController();
    ~MonitoringMeasController() override;

    /// Before the screen is opened; without, the office hears nothing of this run.
    /// @param request with which it started the run, null when somebody else did
    void SetComAdapter(ComAdapter& com, const Message* request = nullptr);
    // For the screen: when the next setup and the next restart are due. Null without.
    void SetSetupTimer(const GUIEx::SleepTimer* timer) { m_pSetupTimer = timer; }
    void SetRebootTimer(const GUIEx::SleepTimer* timer) { m_pRebootTimer = timer; }
    void RefreshInfo();

    /// Closes for a station setup. Opened again, it goes on with the interrupted cycle from its first target, or waits
    /// for the next one.
    void CloseForSetup();
    /// Holds the next cycle back. One that fell due meanwhile begins at the end.
    void SetTimerInactive(bool inactive);
    /// When it measures again: date-time; 0 when nothing is planned.
    double GetNextTime() const;
    /// As it was when the power went, in the state that the session knew.
    void TakeUp(int state);
    /// The card is full, and a restart would lose what waits for room.
    bool HasUnstoredPoints() const;

    bool ConfirmClose(bool leaving) override;
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;
    void Start() override;

protected:
    void ApplyMeasConfig() override;
    ODM::DbApplicationRefC CreateEntry() const override;
    bool StorePoint() override;
    bool OnPositionMeas(const SDI::CoordinatePointC& measured) override;
    void OnPositionMeasError(int code) override;
    void OnSetCompleted() override;
    void OnNotReady() override;

private:
    std::shared_ptr<MonitoringSet> GetSet() const;
    bool StoreUnstored();  ///< false: still no room
    void StoreLate();
    void RestoreTimer();
    void KeepSession();
    void OnMeasControllerEvent(int notice, int value);
    void OnStateChanged(int state);
    void OnSleepTimerWakeUp(int event, int value);
    void StartWhenFree();
    void StartPending();
    void ShowNextTime();
    void TellPosition();
    void MoveSolid();
    int GetRound() const;
    void NoteMeasured();

    GUIEx::SleepTimer m_sleepTimer;
    GUIEx::SleepTimer m_retryTimer;  ///< active while the run waits for the instrument
    bool m_bMeasurePending = false;  ///< a cycle is due and has not begun
    bool m_bTimerInactive = false;
    int m_iUncounted = 0;  ///< rounds with measurements that the job has not counted yet
    const GUIEx::SleepTimer* m_pSetupTimer = nullptr;
    const GUIEx::SleepTimer* m_pRebootTimer = nullptr;
    InfoDialog* m_pInfo = nullptr;  ///< a page
    std::unique_ptr<SurveyLine> m_pLine;
    std::unique_ptr<UnstoredPoints> m_pUnstored;
    OBS::ObserverC m_noticeObserver;
    OBS::ObserverC m_wakeUpObserver;
    OBS::ObserverC m_retryObserver;
    GUI::TimerC m_storeTimer;  ///< while points wait for room
    OBS::ObserverC m_storeObserver;
};

}  // namespace FWT
