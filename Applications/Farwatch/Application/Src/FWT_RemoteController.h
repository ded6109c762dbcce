#pragma once

#include "FWT_ComCommand.h"
#include "FWT_Message.h"
#include "GUI_Controller.h"

namespace GUI {
class TextCtrlC;
}

namespace FWT {

class ComAdapter;
class MonitoringMeasController;

/// The office has the station: it sends sets, and starts and ends their measuring. The screen says what has come.
class RemoteController : public GUI::ControllerC, public ComMessageProcessorI, public ApplicationStateChangerI {
public:
    enum ControllerIdT { CTL_MonitoringSurvey = 1 };

    explicit RemoteController(ComAdapter& com) : m_com(com) {}

    MonitoringMeasController* GetSurvey() const;  ///< null while nothing is measured

    void ProcessMsg(Message& message) override;
    void ChangeAppState(Message& message, const int& state) override;

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    // Each gives what the office gets for its request.
    MsgAckT TakeSet(const Message& message);
    MsgAckT TakePosition(const Message& message);
    MsgAckT StoreSet();
    MsgAckT LoadSet();

    void Run(const Message& request);
    void TellState(int state);
    void AppendStatusLine(const StringC& line);
    void ClearStatus();

    ComAdapter& m_com;
    std::shared_ptr<MonitoringSet> m_spSet;  ///< as the office has defined it so far
    GUI::TextCtrlC* m_pStatus = nullptr;     ///< the dialog's
};

}  // namespace FWT
