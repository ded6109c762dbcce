#pragma once

#include "FWT_ComCommand.h"
#include "FWT_Message.h"
#include "GUIEx_SleepTimer.h"
#include "GUI_Controller.h"
#include "OBS_Observer.h"

#include <deque>

namespace GUI {
class TextCtrlC;
}

namespace FWT {

class ComAdapter;
class MonitoringMeasController;
class MonitoringSet;
class PositionSet;
class PositionSetModel;
class ResectionSet;

/// The office has the station: it sends sets, and starts and ends their measuring. The screen says what has come.
class RemoteController : public GUI::ControllerC, public ComMessageProcessorI, public ApplicationStateChangerI {
public:
    enum ControllerIdT { CTL_MonitoringSurvey = 1, CTL_Resection = 2 };

    explicit RemoteController(ComAdapter& com);

    MonitoringMeasController* GetSurvey() const;  ///< null while nothing is monitored

    void ProcessMsg(Message& message) override;
    void ChangeAppState(Message& message, const int& state) override;

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    // Each gives what the office gets for its request.
    MsgAckT Serve(const Message& message);
    MsgAckT TakeMonitoringSet(const Message& message);
    MsgAckT TakeResectionSet(const Message& message);
    MsgAckT TakePosition(const Message& message, const std::shared_ptr<PositionSet>& set, PositionSetModel& model,
                         const StringC& appId);
    MsgAckT StoreSet(const std::shared_ptr<PositionSet>& set, PositionSetModel& model, const StringC& appId);
    MsgAckT LoadMonitoringSet();
    MsgAckT LoadResectionSet();
    template <class SetT, class ModelT>
    static std::shared_ptr<SetT> Load(const StringC& appId);

    void RunMonitoring(const Message& request);
    void AppendStatusLine(const StringC& line);
    void ClearStatus();

    // Station setups, in FWT_RemoteControllerResection.cpp.
    void RunResection(const Message& request);
    void ArmResectionTimer();
    void StopResectionTimer();
    void OnTimerPlacewise();
    void StartResection();
    void OnResectionClosed(int exitCode);

    ComAdapter& m_com;
    // As the office has defined them so far.
    std::shared_ptr<MonitoringSet> m_spMonitoringSet;
    std::shared_ptr<ResectionSet> m_spResectionSet;
    Message m_resectionRequest;  ///< the last one; setups by the timer go under its transaction
    GUIEx::SleepTimer m_resectionTimer;
    bool m_bResectionPending = false;     ///< waits for the end of the cycle
    GUI::TextCtrlC* m_pStatus = nullptr;  ///< the dialog's
    std::deque<StringC> m_status;         ///< its newest lines
    OBS::ObserverC m_timerObserver;
    OBS::ObserverC m_surveyObserver;
};

}  // namespace FWT
