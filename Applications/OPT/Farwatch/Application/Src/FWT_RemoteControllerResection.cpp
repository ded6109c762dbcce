/*
 * Starts station setups on request or when the interval timer fires, and arms the timer for the
 * next one. A setup that comes due during a survey cycle is marked as pending and started by the
 * survey's observer at the end of the cycle. StartResection then closes the survey for the setup,
 * OnActiveControllerClosed runs it, and OnResectionClosed brings the survey back.
 */
#include "API_Assert.h"
#include "API_Log.h"
#include "FWT_AppState.h"
#include "FWT_ComAdapter.h"
#include "FWT_MeasModel.h"
#include "FWT_MonitoringMeasController.h"
#include "FWT_RemoteController.h"
#include "FWT_ResectionMeasController.h"
#include "FWT_ResectionSet.h"
#include "FWT_SessionGuard.h"
#include "FWT_Texts.h"

// The station finds its own position again, when the office wants it and by itself.

namespace FWT {

void RemoteController::StopResectionTimer()
{
    m_resectionTimer.Stop();
    // A setup that was put off is dropped too, or the end of the cycle would still start it.
    m_bResectionPending = false;
}

// Begins a full interval from now, whatever was left of the old one. Without an automatic set the
// timer just stays stopped.
void RemoteController::ArmResectionTimer()
{
    StopResectionTimer();
    if (m_spResectionSet != nullptr && m_spResectionSet->GetIsAutomatic()) {
        m_resectionTimer.Start(static_cast<unsigned>(m_spResectionSet->GetInterval()));
    }
}

/// In the middle of a cycle it waits for the end.
void RemoteController::OnTimerPlacewise()
{
    API::Log(LOG, 3, "RC.TimerPlacewise");
    if (auto* const setup = dynamic_cast<ResectionMeasController*>(GetActiveController())) {
        // A setup is already on the screen, so no second one is started over it.
        setup->RepeatUnseen();
        ArmResectionTimer();
        return;
    }
    if (LoadResectionSet() != Accepted) {  // another job is open, or the card is out
        // Tries again after another interval; the set loaded earlier is still there to give its
        // length.
        ArmResectionTimer();
        return;
    }
    const MonitoringMeasController* const survey = GetSurvey();
    m_bResectionPending = survey != nullptr && survey->GetState() == MeasController::S_Measuring;
    if (!m_bResectionPending) {
        StartResection();
    }
}

void RemoteController::StartResection()
{
    // Clears the pending mark before the survey closes, so that one due time gives one setup.
    StopResectionTimer();
    if (GetSurvey() != nullptr) {
        GetSurvey()->CloseForSetup();  // the setup follows
    } else {
        RunResection(m_resectionRequest);
    }
}

void RemoteController::RunResection(const Message& request)
{
    API::Log(LOG, 3, "RC.Run(%d)", int{CTL_Resection});
    ArmResectionTimer();  // also for a setup that somebody pauses and forgets
    auto* const model = new MeasModel;
    model->SetPositionSet(m_spResectionSet);
    model->SetTitleBase(StringC(AT_AppId, T_FWT_MEAS_RESECTION_TITLE_BASE));
    model->SetOption(MeasModel::O_KeySkip);
    auto resection = std::make_unique<ResectionMeasController>();
    resection->SetComAdapter(m_com, &request);
    resection->SetModel(model);
    m_com.TellAppState(AS_RemoteResection);
    VERIFY(AddController(CTL_Resection, std::move(resection)));
    VERIFY(SetActiveController(CTL_Resection, IsActive()));
}

void RemoteController::OnResectionClosed(int exitCode)
{
    const int text = exitCode == ResectionMeasController::EC_RESECTION_CALC_DONE    ? I_FWT_RESECTION_DONE
                     : exitCode == ResectionMeasController::EC_RESECTION_CALC_ERROR ? I_FWT_RESECTION_FAIL
                                                                                    : I_FWT_RESECTION_CANCELED;
    AppendStatusLine(StringC(AT_AppId, text));
    // The next interval counts from the end of this setup, not from its start.
    ArmResectionTimer();
    if (GetSurvey() != nullptr) {
        // Only a failed calculation counts as failure here; a canceled setup clears the mark.
        SessionGuard::Instance()->SetSetupFailed(exitCode == ResectionMeasController::EC_RESECTION_CALC_ERROR);
        m_com.TellAppState(AS_Farwatch);
        VERIFY(SetActiveController(CTL_MonitoringSurvey, IsActive()));
        API::Log(LOG, 3, " monitoring survey activated.");
    }
}

}  // namespace FWT
