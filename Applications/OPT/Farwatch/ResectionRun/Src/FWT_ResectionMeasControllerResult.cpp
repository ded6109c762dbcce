/*
 * Computes the station from the measured targets and brings it to one of three ends: shown to the
 * surveyor, put in force unasked, or failed. m_pOutcome carries the verdict from AcceptByItself or
 * Fail to SendResectionResult, which runs when the controller closes. If it is still RI_Unknown by
 * then, the surveyor has decided, and only the quality remains to be checked for the report.
 */
#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "FWT_ResectionData.h"
#include "FWT_ResectionJudgement.h"
#include "FWT_ResectionLine.h"
#include "FWT_ResectionMeasController.h"
#include "FWT_ResectionResultsController.h"
#include "FWT_ResectionSet.h"
#include "FWT_Texts.h"
#include "GUI_Message.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"
#include "TBL_SurveyModel.h"

// From the measured targets to a station in force.

namespace FWT {

using DataT = ResectionResultsData;

void ResectionMeasController::CalculateResection()
{
    API::Log(LOG, 3, "RMC.CalculateResection");
    const auto set = GetSet();
    // The count is of targets that were really added: with a minimum of 3 and 2 prisms measured,
    // nothing is computed. The message appears only when the set wants results shown; otherwise
    // the failure goes straight on.
    if (m_pResection->Targets()->Count() < set->GetMinReflectors()) {
        API::Log(LOG, 4, "Resection no minimum targets reached!");
        if (set->GetShowResults()) {
            constexpr int seconds = 60;  // the repetition waits meanwhile
            GUI::ShowHostMessage(HT_NotEnoughTargets, {}, seconds);
        }
        Fail(DataT::RI_NoMinimumTargetsReached);
        return;
    }
    // This connects the results model with the resection and takes over the present setup, so both
    // the log of the old setup and the computation have to come after it.
    PrepareCalculation(*set);
    API::Log(LOG, 4, "Current setup:");
    m_pResection->LogSetup(m_pResection->GetSetupOld());
    GetResults().CalculateResection();
    set->GetShowResults() ? ShowResults() : AcceptByItself();
}

void ResectionMeasController::PrepareCalculation(const ResectionSet& set)
{
    // The set's tolerances count only while its quality check is on, otherwise the defaults do.
    // Position and height limits go to both the resection and the results model, and must stay the
    // same in both; the one for the orientation goes to the model alone.
    const bool ownTolerances = set.GetCQ_On();
    const double positionTolerance = ownTolerances ? set.GetTolPos() : ResectionSet::DEFAULT_TOL_POS;
    const double heightTolerance = ownTolerances ? set.GetTolHeight() : ResectionSet::DEFAULT_TOL_HEIGHT;
    m_pResection->SetComputeScale(set.GetCalcScale());
    m_pResection->SetComputeOrientation(set.ComputesOrientation());
    m_pResection->SetComputePosition(set.ComputesPosition());
    m_pResection->SetComputeHeight(set.ComputesHeight());
    m_pResection->SetHeightWeighting(1);
    m_pResection->SetTolerances(positionTolerance, heightTolerance);

    PWZ::ResectionResultsModel& results = GetResults();
    const TPI::InstrumentSetupC setup = GetSurveyModel()->GetSetup();
    m_pResection->SetSetupOld(setup);
    results.SetSurveyModel(GetSurveyModel());
    results.SetResection(m_pResection.get());
    // The reset comes before the station id, the tolerances and the switches, so that it cannot
    // undo them.
    results.Reset();
    results.SetStationId(GetNextStationId(ABL::GetMeasurementJob(), setup.GetStationId()));
    results.SetUseHelmert(false);
    results.SetTolerances(ownTolerances ? set.GetTolOri() : ResectionSet::DEFAULT_TOL_ORI, positionTolerance,
                          heightTolerance);
    results.SetWeightingRobust(false);
    results.SetUpdateOrientation(set.ComputesOrientation());
    results.SetUpdatePosition(set.ComputesPosition());
    results.SetApplyComputedHeight(set.ComputesHeight());
    results.SetApplyComputedScale(set.GetCalcScale());
}

// No verdict is written to m_pOutcome on this way; it stays RI_Unknown, the sign for
// SendResectionResult that a person has judged.
void ResectionMeasController::ShowResults()
{
    auto screen = std::make_unique<ResectionResultsController>(GetSet()->GetIsAutomatic());
    VERIFY(screen->SetModel(&GetResults()));
    Open(CTL_Results, std::move(screen));
}

void ResectionMeasController::AcceptByItself()
{
    EvaluateResult(GetResults(), *m_pOutcome);
    if (m_pOutcome->m_iResult != DataT::RI_Done) {
        Fail(m_pOutcome->m_iResult);
        return;
    }
    GetResults().PrepareComputedSetup();
    GetResults().Store();  // or, without room, with the first point that finds some
    // Up to here the station from before is in force. A failed activation is reported as
    // RI_BadData, although the computation itself had passed.
    if (!GetResults().ActivateComputedSetup()) {
        Fail(DataT::RI_BadData);
        return;
    }
    GUI::ShowInfoText(StringC(AT_AppId, I_FWT_RESECTION_DONE));
    Close(EC_RESECTION_CALC_DONE);
}

void ResectionMeasController::Fail(int result)
{
    // The reason must be set before Close, because closing sends m_pOutcome to the office.
    m_pOutcome->m_iResult = result;
    GUI::ShowInfoText(StringC(AT_AppId, I_FWT_RESECTION_FAIL));
    Close(EC_RESECTION_CALC_ERROR);
}

void ResectionMeasController::SendResectionResult(int exitCode)
{
    // Every other exit code is told as cancelled. A fresh data object is sent, so no figures of a
    // computation that was given up go out with it.
    if (exitCode != EC_RESECTION_CALC_DONE && exitCode != EC_RESECTION_CALC_ERROR) {
        DataT stopped;
        stopped.m_iResult = DataT::RI_Canceled;
        m_pLine->TellResult(stopped, {});
        return;
    }
    if (m_pOutcome->m_iResult == DataT::RI_Unknown) {  // the surveyor has judged
        // Only the quality is looked at, since the surveyor's consent stands: a station accepted
        // despite a missed tolerance is reported as RI_AccuracyNotAchieved, together with its
        // figures.
        CheckQuality(GetResults(), *m_pOutcome);
    }
    if (m_pOutcome->m_iResult == DataT::RI_Unknown) {
        m_pOutcome->m_iResult = DataT::RI_Done;
    }
    m_pOutcome->m_strStation = m_pResection->GetSetupComputed().GetStationId().ToUtf8();
    const int result = m_pOutcome->m_iResult;
    // Figures go out for a station that AcceptByItself refused for its accuracy or residuals too,
    // so their presence does not mean that it is in force. With other results the target list
    // stays empty.
    const bool hasStation =
        result == DataT::RI_Done || result == DataT::RI_AccuracyNotAchieved || result == DataT::RI_HasBadResiduals;
    if (hasStation) {
        TakeStation(GetResults(), *m_pOutcome);
    }
    m_pLine->TellResult(*m_pOutcome, hasStation ? GetTargetResults(*m_pResection) : std::vector<ResectionTargetData>());
}

}  // namespace FWT
