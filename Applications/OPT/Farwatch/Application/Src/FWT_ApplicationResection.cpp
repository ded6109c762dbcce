/*
 * Repeats the station setup, by hand or at fixed intervals, and fits it in between the rounds of
 * monitoring. A set is loaded from the job or taken from the editor, and an automatic one arms the
 * timer. When that fires, the setup runs at once if the station is free; otherwise
 * m_bResectionPending keeps it until a round or a screen has ended. Monitoring steps aside without
 * being removed, and OnResectionSurveyClosed decides whether it goes on.
 */
#include "API_Assert.h"
#include "API_Log.h"
#include "FWT_Application.h"
#include "FWT_ComAdapter.h"
#include "FWT_MeasModel.h"
#include "FWT_MonitoringMeasController.h"
#include "FWT_ResectionMeasController.h"
#include "FWT_ResectionModel.h"
#include "FWT_ResectionSetEditor.h"
#include "FWT_SessionGuard.h"
#include "FWT_StationState.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUI_ExitCode.h"

// The station finds its own position again.

namespace FWT {

// Needs a set from LoadResectionSet or TakeResectionSet beforehand; without one, no screen is
// made.
bool Application::MakeResectionSurvey()
{
    if (!VERIFY(m_spResectionSet != nullptr)) {
        return false;
    }
    auto* const model = new MeasModel;
    model->SetPositionSet(m_spResectionSet);
    model->SetTitleBase(StringC(AT_AppId, T_FWT_MEAS_RESECTION_TITLE_BASE));
    model->SetOption(MeasModel::O_KeyPause);
    model->SetOption(MeasModel::O_KeySkip);
    auto survey = std::make_unique<ResectionMeasController>();
    survey->SetComAdapter(*m_pCom);
    survey->SetModel(model);
    return VERIFY(AddController(CTL_ResectionMeas, std::move(survey)));
}

// The timer.

/// False when the job has none that the surveyor wants to be repeated.
bool Application::LoadResectionSet()
{
    ResectionModel model;
    // The member is replaced only when all conditions hold, so a failed load leaves the present
    // set as it was.
    if (!model.LoadStoredSet() || !model.GetResectionSet()->GetIsAutomatic() ||
        model.GetSet()->GetCollection()->Count() == 0) {
        return false;
    }
    m_spResectionSet = model.GetResectionSet();
    m_pCom->GetState().m_spResectionSet = m_spResectionSet;
    return true;
}

// Also called after the set was edited: one that is no longer automatic, or has lost its points,
// stops a timer that was running for it.
void Application::ArmResectionTimer()
{
    if (m_spResectionSet == nullptr || !m_spResectionSet->GetIsAutomatic() ||
        m_spResectionSet->GetCollection()->Count() == 0) {
        StopResectionTimer();
        return;
    }
    m_resectionTimer.StartLoop(static_cast<unsigned>(m_spResectionSet->GetInterval()));
    SessionGuard::Instance()->SetResectionWakeUp(m_resectionTimer.GetWakeUpTime());
}

// The waiting setup is dropped along with the timer. Otherwise ShowMenu would still start it
// later, for instance after the office had taken over.
void Application::StopResectionTimer()
{
    m_resectionTimer.Stop();
    m_bResectionPending = false;
    SessionGuard::Instance()->SetResectionWakeUp(0.0);
}

void Application::RestoreResectionTimer(double wakeUp)
{
    if (!LoadResectionSet()) {
        return;
    }
    // Resumes with the stored wake-up time instead of counting a full interval from now, so the
    // rhythm survives the interruption.
    m_resectionTimer.ResumeLoop(static_cast<unsigned>(m_spResectionSet->GetInterval()), wakeUp);
    API::Log(LOG, 3, "SG.Resection wakeup %S", FormatLogTime(wakeUp));
    API::Log(LOG, 3, "SG.Now              %S", FormatLogTime(GMAT::Now()));
}

void Application::OnTimerPlacewise()
{
    API::Log(LOG, 3, "AP.OnTimerPlacewise");
    constexpr double secondsADay = 86400.0;
    // Times are in days, so the difference is multiplied by 86400: 0.0001 days are logged as 8.64
    // seconds.
    API::Log(LOG, 4, " timer error: %.2f", (m_resectionTimer.GetWakeUpTime() - GMAT::Now()) * secondsADay);
    // A setup that is already on the screen is told to repeat; no second one is queued.
    if (auto* const setup = dynamic_cast<ResectionMeasController*>(GetActiveController())) {
        setup->RepeatUnseen();
        return;
    }
    // Set before the checks, so that the setup isn't forgotten when neither branch below can run
    // it.
    m_bResectionPending = true;
    m_spResectionSet->SetShowResults(false);  // nobody may be there
    if (GetActiveController() == nullptr) {
        API::Log(LOG, 3, " Application in main menu. Do resection.");
        RunPlacewise();
    } else if (GetActiveControllerID() == CTL_MonitoringMeas) {
        const bool isFree =
            GetSurvey()->GetState() != MeasController::S_Measuring && !GetSurvey()->IsLevelOpen() && !m_bRebootPending;
        API::Log(LOG, 3,
                 isFree ? "Application is monitoring but it is not measuring => Do resection"
                        : "Application is monitoring but measuring => Do resection when sets ends");
        if (isFree) {
            RunPlacewise();
        }
    }
}

// Without a survey the setup starts directly. Otherwise the survey closes first, and
// OnActiveControllerClosed starts the setup while keeping the survey for later.
void Application::RunPlacewise()
{
    API::Log(LOG, 4, "AP.RunPlacewise...");
    m_bResectionPending = false;
    auto* const survey = dynamic_cast<MonitoringMeasController*>(GetController(CTL_MonitoringMeas));
    if (survey == nullptr) {
        Run(CTL_ResectionMeas);
        return;
    }
    survey->CloseForSetup();
}

// What follows.

void Application::TakeResectionSet(bool isSetupWanted)
{
    m_spResectionSet = static_cast<ResectionModel&>(*GetController(CTL_ResectionSets)->GetModel()).GetResectionSet();
    // Somebody who asks for the setup now sees the results even if the set says otherwise.
    // OnTimerPlacewise switches them off again for repeats.
    m_spResectionSet->SetShowResults(m_spResectionSet->GetShowResults() || isSetupWanted);
    m_pCom->GetState().m_spResectionSet = m_spResectionSet;
    ArmResectionTimer();
}

void Application::OnResectionSetsClosed(int exitCode)
{
    const bool isSetupWanted = exitCode == ResectionSetEditorTabbedController::EC_RESECTION_SETUP;
    if (isSetupWanted || exitCode == ResectionSetEditorTabbedController::EC_RESECTION_STORE) {
        TakeResectionSet(isSetupWanted);
    }
    isSetupWanted ? Run(CTL_ResectionMeas) : ShowMenu();
}

void Application::OnResectionSurveyClosed(int exitCode)
{
    // Not before: a setup that was due when the power went is made up for.
    SessionGuard::Instance()->SetResectionWakeUp(m_resectionTimer.GetWakeUpTime());
    // Escape gives up the monitoring that was waiting as well, not just the setup.
    if (exitCode == EC_KEY_ESC) {
        EndSurvey();
        ShowMenu();
    } else if (GetController(CTL_MonitoringMeas) != nullptr) {
        // A failed calculation is recorded, but monitoring goes on all the same.
        SessionGuard::Instance()->SetSetupFailed(exitCode == ResectionMeasController::EC_RESECTION_CALC_ERROR);
        Run(CTL_MonitoringMeas);
    } else if (exitCode == ResectionMeasController::EC_RESECTION_CALC_CANCELED) {
        Run(CTL_ResectionSets);
    } else {
        ShowMenu();
    }
}

/// Of a monitoring run that was interrupted for a setup and will not go on.
void Application::EndSurvey()
{
    // Does nothing when no survey exists, so callers needn't ask. The observer is detached only
    // after Stop, so that a stop reported by the survey still reaches the watchdog and the reboot
    // timer.
    if (auto* const survey = dynamic_cast<MonitoringMeasController*>(GetController(CTL_MonitoringMeas))) {
        survey->Stop();
        m_monitoringObserver.Detach();
        RemoveController(CTL_MonitoringMeas);
    }
}

}  // namespace FWT
