/*
 * Puts a computed station in force when the user confirms it with F1. The model prepares, stores
 * and activates the setup in that order, and the borrowed station is kept only if all of that
 * worked; otherwise closing gives it back. The choices noted at the start are compared with the
 * final ones to tell whether the user changed something.
 */
#include "FWT_ResectionResultsController.h"

#include "API_HostTexts.h"
#include "FWT_Texts.h"
#include "GUI_Message.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"

namespace FWT {

void ResectionResultsController::OnInitController()
{
    ResultsScreen::OnInitController();
    m_choices = GetChoices();
}

/// How the station is computed, and from which targets.
std::vector<int> ResectionResultsController::GetChoices() const
{
    const PWZ::ResectionResultsModel& model = GetResults();
    std::vector<int> choices{model.GetWeightingRobust(), model.GetApplyComputedHeight(), model.GetApplyComputedScale()};
    // The usages follow in the order of the targets, so two lists can be compared place by place.
    for (const auto& target : model.GetResection()->Targets()->GetAll()) {
        choices.push_back(target->GetUsage());
    }
    return choices;
}

void ResectionResultsController::OnControllerClosed(int exitCode)
{
    // This also runs after a successful F1, so Keep has to come before Close there.
    m_station.GiveBack();
    ResultsScreen::OnControllerClosed(exitCode);
}

void ResectionResultsController::OnF1Pressed()
{
    constexpr unsigned number = 8008;
    if (!GUI::Ask(number, StringC(AT_AppId, M_FWT_CONFIRM_UPDATE_SETUP)) || !ConfirmMissingHeight()) {
        return;
    }
    PWZ::ResectionResultsModel& model = GetResults();
    model.PrepareComputedSetup();
    if (!model.Store() || !model.ActivateComputedSetup()) {
        GUI::ShowInfoText(StringC(AT_AppId, I_FWT_RESECTION_FAIL));
        return;
    }
    m_station.Keep();
    ShowAppliedMessage();
    Close(EC_KEY_CONT);
}

/// Which values of the station are new.
void ResectionResultsController::ShowAppliedMessage() const
{
    constexpr unsigned number = 8007;
    const PWZ::ResectionResultsModel& model = GetResults();
    const bool hasOrientation = model.GetUpdateOrientation();
    StringC text(0, L_STP_ORI_TOK);
    if (model.GetUpdatePosition() && model.GetApplyComputedHeight()) {
        text = hasOrientation ? StringC(0, L_STP_E_N_HT_ORI_TOK) : StringC(AT_AppId, L_FWT_E_N_HT);
    } else if (model.GetUpdatePosition()) {
        text = hasOrientation ? StringC(0, L_STP_E_N_ORI_TOK) : StringC(AT_AppId, L_FWT_E_N);
    }
    // Compares end states: a target switched off and on again counts as unchanged.
    if (m_bRepeated && GetChoices() != m_choices) {
        text = text + L" " + StringC(AT_AppId, M_FWT_COUNTS_ONCE);
    }
    GUI::Tell(number, text, GUI::MessageDialogC::MT_Information);
}

}  // namespace FWT
