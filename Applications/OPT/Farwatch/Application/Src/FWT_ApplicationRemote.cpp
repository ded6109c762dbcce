#include "API_Assert.h"
#include "API_Log.h"
#include "FWT_AppConfigModel.h"
#include "FWT_AppState.h"
#include "FWT_Application.h"
#include "FWT_ComAdapter.h"
#include "FWT_OpenMessage.h"
#include "FWT_RemoteController.h"
#include "FWT_ResectionMeasController.h"
#include "FWT_SessionGuard.h"
#include "FWT_Texts.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "TBL_StationSetup.h"
#include "TPI_Sensor.h"

// The office takes the station over.

namespace FWT {

RemoteController* Application::GetRemote() const
{
    return dynamic_cast<RemoteController*>(GetController(CTL_Remote));
}

bool Application::IsRemoteControlOn()
{
    AppConfigModel config;
    config.Load();
    return config.GetRemoteControl();
}

/// Whoever does it is the last one who can say whether the instrument still stands in its place: until then nothing is
/// watched from there, and the office can't say it.
void Application::LeaveToOffice()
{
    if (TPI::Sensor()->GetSetup().IsInDoubt()) {
        TBL::ConfirmStation();
    }
    if (GetRemote() == nullptr) {  // else the office has come first
        Run(CTL_Remote);
    }
}

void Application::ReportAppState(int state, Message* request)
{
    if (request != nullptr) {
        m_pCom->SetAppState(state);
        Message::PackApplicationState(*request, state);
    } else {
        m_pCom->TellAppState(state);
    }
}

/// Who works on the station may refuse; nobody is taken for a yes.
bool Application::IsTakeoverAllowed()
{
    using MessageT = GUI::MessageDialogC;
    constexpr unsigned number = 8000;
    constexpr int seconds = 10;
    return GetActiveController() == nullptr ||
           GUI::ShowMessageBox(MessageT::MT_Question, number, StringC(AT_AppId, M_FWT_CONFIRM_TAKE_CONTROL),
                               MessageT::MBR_Yes | MessageT::MBR_No, seconds) != MessageT::MBR_No;
}

void Application::ChangeAppState(Message& message, const int& state)
{
    API::Log(LOG, 3, "AP.ChangeAppState(%d)", message.GetId());
    if (SessionGuard::Instance()->IsRestoring()) {
        Message::PackApplicationState(message, AS_Undefined);
        return;
    }
    if (state != AS_Remote) {
        message.PackAck(IllegalValue);
        return;
    }
    if (!IsTakeoverAllowed()) {
        message.PackAck(InvalidOperation);
        return;
    }
    GUI::ControllerC* const active = GetActiveController();
    if (active == nullptr) {
        Run(CTL_Remote, &message);
        return;
    }
    message.Clear();  // the state is told when the screen has closed
    m_bRemoteTakeoverPending = true;
    StopResectionTimer();
    if (auto* const run = dynamic_cast<MeasController*>(active)) {
        const bool isResection = GetActiveControllerID() == CTL_ResectionMeas;
        run->StopAndClose(isResection ? int(ResectionMeasController::EC_RESECTION_CALC_CANCELED) : int(EC_KEY_ESC));
    } else {
        RefuseActiveQuestion();  // days later somebody might say yes
        VERIFY(active->Close(EC_KEY_ESC));
    }
}

}  // namespace FWT
