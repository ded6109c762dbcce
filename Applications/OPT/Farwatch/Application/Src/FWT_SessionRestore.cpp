/*
 * Brings back the work that a restart has interrupted, in stages driven by the notices of the
 * session guard. First the user is asked and the matching controller is started; when that
 * controller has registered with the guard, the next notice goes on with the remote request or the
 * survey's own state. Each stage checks what has become of the one before, because the user may
 * decline and a set may be gone. The setup timer comes after the survey, and the end of restoring
 * is reported to the guard.
 */
#include "FWT_SessionRestore.h"

#include "API_Log.h"
#include "FWT_AppState.h"
#include "FWT_Application.h"
#include "FWT_ComAdapter.h"
#include "FWT_MonitoringMeasController.h"
#include "FWT_RemoteController.h"
#include "FWT_SessionGuard.h"
#include "FWT_Texts.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"

namespace FWT {
namespace {

SessionGuard& Guard()
{
    return *SessionGuard::Instance();
}

}  // namespace

SessionRestore::SessionRestore(Application& application)
    : m_application(application), m_guardObserver([this](int notice, int) { OnNotified(notice); })
{
    m_guardObserver.Attach(Guard().GetSubject());
}

void SessionRestore::OnNotified(int notice)
{
    API::Log(LOG, 3, "SG.OnNotified: %u", notice);
    if (notice == SessionGuard::NT_Attached) {
        // The state is asked for again before each step, since the question may end the restoring
        // by a No, and RestoreAppState may end it when there is nothing to take up.
        if (Guard().IsRestoring()) {
            ConfirmRestore();
        }
        if (Guard().IsRestoring()) {
            RestoreAppState();
        }
        if (!Guard().IsRestoring()) {
            ResendMessages();
        }
    } else if (notice == SessionGuard::NT_RemoteController) {
        RestoreRemote();
    } else if (notice == SessionGuard::NT_MonitoringController) {
        RestoreMeasuring();
    }
}

bool SessionRestore::IsWorkInterrupted() const
{
    // Either a next cycle was planned, or the state had reached measuring. The comparison relies
    // on the order of the guard's state values.
    return Guard().GetMonitoringWakeUp() > 0.0 || Guard().GetMeasuringState() >= SessionGuard::MS_Measuring;
}

void SessionRestore::ConfirmRestore()
{
    using MessageT = GUI::MessageDialogC;
    constexpr unsigned number = 8002;
    constexpr int seconds = 10;
    // Only a No declines. Without an answer the box closes after 10 seconds and the work goes on,
    // so a station that nobody attends comes back by itself.
    if (IsWorkInterrupted() && GUI::ShowMessageBox(MessageT::MT_Question, number, StringC(AT_AppId, M_FWT_RESTORE_APP),
                                                   MessageT::MBR_Yes | MessageT::MBR_No, seconds) == MessageT::MBR_No) {
        Guard().Decline();
    }
}

/// Not before the interrupted survey has come up: a setup that is due would close it, and then both would measure.
void SessionRestore::RestoreResectionTimer()
{
    if (Guard().GetResectionWakeUp() > 0.0) {
        m_application.RestoreResectionTimer(Guard().GetResectionWakeUp());
    }
}

void SessionRestore::RestoreAppState()
{
    const int state = Guard().GetAppState();
    API::Log(LOG, 3, "SG.Restore app state %d", state);
    if (state == AS_Remote || state == AS_Farwatch || state == AS_RemoteResection) {
        // The rest follows in RestoreRemote, once the controller has made itself known.
        m_application.Run(Application::CTL_Remote);
        return;
    }
    if (!IsWorkInterrupted()) {
        RestoreResectionTimer();
        Guard().EndRestoring();
        return;
    }
    m_application.Run(Application::CTL_MonitoringMeas);
    if (m_application.GetSurvey() == nullptr) {  // its set was deleted, or another job is open
        RestoreResectionTimer();
        Guard().Decline();
        m_application.ShowMenu();
    }
}

/// As if the office had asked again for what it had started.
void SessionRestore::RestoreRemote()
{
    // ProcessMsg loads the set from the job and starts the survey under the old transaction, so
    // the office can match what it receives.
    if (Guard().GetMeasuringState() >= SessionGuard::MS_Measuring) {
        Message request;
        request.SetId(Message::MSG_PositionMeasured);
        request.SetTransactionId(Guard().GetStartTransaction());
        m_application.GetRemote()->ProcessMsg(request);
    }
    // No survey came up, because nothing was being measured or the set could not be loaded. There
    // is nothing more to wait for.
    if (m_application.GetSurvey() == nullptr) {
        Guard().Decline();
        ResendMessages();
    }
}

/// A run that goes on does this itself.
void SessionRestore::ResendMessages()
{
    if (!AskResendBackup(m_application.GetCom())) {
        m_application.GetCom().SetBackup(StringC());
    }
}

/// The screen has come up, but may be closed again, or have come up twice.
void SessionRestore::RestoreMeasuring()
{
    if (!Guard().IsRestoring()) {
        return;
    }
    // Before the check below, so that setups go on even if the survey has gone again.
    RestoreResectionTimer();
    MonitoringMeasController* const survey = m_application.GetSurvey();
    // A survey that is not the one the guard restored was started anew and must not be given the
    // old state.
    if (survey == nullptr || survey != Guard().GetRestoredController()) {
        Guard().EndRestoring();
        return;
    }
    const int state = Guard().GetMeasuringState();
    API::Log(LOG, 3, "SG.RestoreMonitoringCtrl - MeasState %d", state);
    survey->TakeUp(state);
    Guard().EndRestoring();
}

}  // namespace FWT
