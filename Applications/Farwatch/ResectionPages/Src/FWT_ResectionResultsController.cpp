/*
 * Runs the dialog around a computed station: four pages share one results model, poor results are
 * announced on opening, and F1 puts the station in force. An observer on the model's easting
 * refreshes F1, so the key follows the latest computation. Accepting means confirming, preparing,
 * storing and activating in that order, and only success closes the dialog with EC_KEY_CONT.
 */
#include "FWT_ResectionResultsController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_ResectionResultsPages.h"
#include "FWT_Texts.h"
#include "GUI_Message.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"

namespace FWT {

using ModelT = PWZ::ResectionResultsModel;

bool ResectionResultsController::SetModel(GUI::ModelC* model)
{
    // Turns away any other model type before the base class takes it, because GetResults casts
    // without a check.
    return VERIFY(dynamic_cast<ModelT*>(model) != nullptr) && TabbedControllerC::SetModel(model);
}

ModelT& ResectionResultsController::GetResults() const
{
    return static_cast<ModelT&>(*GetModel());
}

void ResectionResultsController::OnInitController()
{
    SetTitle(StringC(0, HT_ResectionResults));
    CreatePages();
    m_resultsObserver.Attach(GetResults().GetItemSubject(ModelT::MI_Easting));  // set by each computation
    SetFunctionKeys();
    ShowQualityMessages();
    TabbedControllerC::OnInitController();
}

void ResectionResultsController::CreatePages()
{
    VERIFY(AddPage(new ResultsPage(GetResults()), StringC(0, HT_ResultsPage)));
    VERIFY(AddPage(new StationPage(GetResults()), StringC(0, HT_StationPage)));
    VERIFY(AddPage(new QualityPage(GetResults()), StringC(0, HT_QualityPage)));
    VERIFY(AddPage(new TargetsPage(GetResults()), StringC(0, HT_TargetsPage)));
}

void ResectionResultsController::SetFunctionKeys()
{
    SetKey(F1, StringC(0, HT_KeySet));
    // Without a valid position the key is hidden; it comes back once a later computation yields
    // one.
    ShowKey(F1, GetResults().GetResection()->Results()->IsPositionValid());
    RefreshKeys();
}

void ResectionResultsController::OnActiveControllerClosed(int id, int exitCode)
{
    // A page that quits ends the whole dialog. Other codes go to the base class, except with id
    // -1, which is ignored.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
    } else if (id != -1) {
        TabbedControllerC::OnActiveControllerClosed(id, exitCode);
    }
}

// Warnings.

void ResectionResultsController::ShowQualityMessages() const
{
    const ModelT& model = GetResults();
    const PWZ::Resection& resection = *model.GetResection();
    const PWZ::ResectionResults& results = *resection.Results();
    if (results.HasSecondSolution()) {
        GUI::ShowHostMessage(HT_TwoSolutions);
    }
    const bool isStation = resection.GetComputePosition() || resection.GetComputeHeight();
    if (isStation && !results.IsPositionValid()) {
        // Depends on the order of the error codes: those up to and including RE_BadData count as
        // bad data, higher ones as too few targets.
        const bool isBadData = results.GetPositionError() <= PWZ::ResectionResults::RE_BadData;
        GUI::ShowHostMessage(isBadData ? HT_NoStationComputed : HT_NotEnoughTargets);
        return;
    }
    // Gives at most one message per quantity, and inaccuracy wins. A position outside its
    // tolerance with a distance outlier shows only HT_PositionInaccurate; within tolerance, the
    // same outlier shows HT_DistanceDoesNotFit.
    const auto check = [](bool isComputed, bool isWithinTolerance, int inaccurate, bool hasOutlier, int doesNotFit) {
        if (isComputed && (!isWithinTolerance || hasOutlier)) {
            GUI::ShowHostMessage(isWithinTolerance ? doesNotFit : inaccurate);
        }
    };
    check(resection.GetComputePosition(), results.IsPositionWithinTolerance(model.GetPositionTolerance()),
          HT_PositionInaccurate, results.HasDistanceOutlier(), HT_DistanceDoesNotFit);
    check(resection.GetComputeOrientation(), results.IsOrientationWithinTolerance(model.GetOrientationTolerance()),
          HT_OrientationInaccurate, results.HasDirectionOutlier(), HT_DirectionDoesNotFit);
    check(resection.GetComputeHeight(), results.IsHeightWithinTolerance(model.GetHeightTolerance()),
          HT_HeightInaccurate, results.HasHeightOutlier(), HT_HeightDoesNotFit);
    if (isStation && resection.GetComputeScale() && !results.IsScalePlausible()) {
        GUI::ShowHostMessage(HT_ScaleNotPlausible);
    }
}

// Accepting.

void ResectionResultsController::OnF1Pressed()
{
    constexpr unsigned number = 8008;
    ModelT& model = GetResults();
    if (!GUI::Ask(number, StringC(AT_AppId, M_FWT_CONFIRM_UPDATE_SETUP))) {
        return;
    }
    // A height that is wanted but not valid needs a second consent. Yes goes on without the
    // height; any other answer stops before anything is prepared or stored.
    if (model.GetApplyComputedHeight() && !model.GetResection()->Results()->IsHeightValid()) {
        if (GUI::ShowHostMessage(HT_ConfirmNoHeight) != GUI::MessageDialogC::MBR_Yes) {
            return;
        }
        model.SetApplyComputedHeight(false);
    }
    model.PrepareComputedSetup();
    // Activation is tried only after storing has succeeded. If either fails, the dialog stays
    // open.
    if (!model.Store() || !model.ActivateComputedSetup()) {
        GUI::ShowInfoText(StringC(AT_AppId, I_FWT_RESECTION_FAIL));
        return;
    }
    ShowAppliedMessage();
    Close(EC_KEY_CONT);
}

/// Which values of the station are new.
void ResectionResultsController::ShowAppliedMessage() const
{
    constexpr unsigned number = 8007;
    const ModelT& model = GetResults();
    const bool hasOrientation = model.GetUpdateOrientation();
    // Orientation alone is the starting text and stands when no position was updated.
    StringC text(0, L_STP_ORI_TOK);
    if (model.GetUpdatePosition() && model.GetApplyComputedHeight()) {
        text = hasOrientation ? StringC(0, L_STP_E_N_HT_ORI_TOK) : StringC(AT_AppId, L_FWT_E_N_HT);
    } else if (model.GetUpdatePosition()) {
        text = hasOrientation ? StringC(0, L_STP_E_N_ORI_TOK) : StringC(AT_AppId, V_FWT_E_N);
    }
    GUI::ShowMessageBox(GUI::MessageDialogC::MT_Information, number, text);
}

}  // namespace FWT
