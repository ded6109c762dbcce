/*
 * Shows the station's id, instrument height, point code and scale, and passes what the user enters
 * on to the AppModel. UpdateScaleLines chooses between ppm and factor and hides the computed
 * values when no scale is computed. F5 switches the form of display, while F4 opens a scale screen
 * whose confirmed changes the model then follows. After a new height or scale the results screen
 * is told to update its keys.
 */
#include "PWZ_StationPage.h"

#include "ABL_CreateController.h"
#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_UserEventHandler.h"
#include "PWZ_AppModel.h"
#include "PWZ_ResectionResultsController.h"
#include "PWZ_Texts.h"
#include "TBLEx_InstrumentHeightCtrl.h"
#include "TBL_SurveyModel.h"

namespace PWZ {

using M = ResectionResultsModel;

StationPage::StationPage(ResectionResultsController& results, AppModel* model) : m_results(results)
{
    constexpr int ppmDecimals = 1;
    // A factor needs far more places than ppm: 0.1 ppm is 0.0000001 of the factor.
    constexpr int factorDecimals = 12;

    auto* const dialog = new GUI::StandardDialogC;
    const auto add = [dialog](int item, int label, int kind, int decimals) {
        auto* const line = new GUI::ComboLineCtrlC(item, StringC(0, label), kind);
        line->SetCtrlState(GUI::CS_FocusUnable);
        // Only float lines have decimal places to set; the 0 passed for the station id is never
        // used.
        if (kind == GUI::IC_Float) {
            VERIFY(line->GetFloatInputCtrl()->SetDecimalPlaces(decimals));
        }
        VERIFY(dialog->AddCtrl(line));
    };
    add(M::MI_StationId, HT_StationId, GUI::IC_String, 0);
    VERIFY(dialog->AddCtrl(new TBLEx::InstrumentHeightCtrl(dialog), M::MI_InstrumentHeight));
    // This control works on the survey model, not on the AppModel, which is why OnUserEvent has to
    // carry the code over.
    auto* const code = ABL::CreateCtrl(ABL::SMC_TYP_PointCode, model->GetSurveyModel());
    VERIFY(dialog->AddCtrl(code, M::MI_PointCode));
    VERIFY(dialog->AddCtrl(new GUI::CheckBoxCtrlC(StringC(0, HT_UseComputedScale)), M::MI_ApplyComputedScale));
    add(M::MI_ComputedScalePpm, HT_ComputedPpm, GUI::IC_Float, ppmDecimals);
    add(M::MI_CurrentScalePpm, HT_CurrentPpm, GUI::IC_Float, ppmDecimals);
    add(M::MI_NewScalePpm, HT_NewPpm, GUI::IC_Float, ppmDecimals);
    add(M::MI_ComputedScale, HT_ComputedScale, GUI::IC_Float, factorDecimals);
    add(M::MI_CurrentScale, HT_CurrentScale, GUI::IC_Float, factorDecimals);
    add(M::MI_NewScale, HT_NewScale, GUI::IC_Float, factorDecimals);
    VERIFY(dialog->Group(M::MI_StationId, M::MI_InstrumentHeight));
    VERIFY(dialog->Group(M::MI_ApplyComputedScale, M::MI_NewScale));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    VERIFY(AddDialog(1, dialog, true));
    VERIFY(SetModel(model));
}

AppModel* StationPage::GetAppModel() const
{
    return static_cast<AppModel*>(GetModel());
}

void StationPage::OnInitController()
{
    UpdateScaleLines();
    GControllerC::OnInitController();
}

// Chooses which of the seven scale controls are visible. With ppm and a computed scale these are
// the check box and the three ppm lines; with ppm alone, only the current ppm. All the lines exist
// from the constructor on, so switching merely shows or hides them.
void StationPage::UpdateScaleLines()
{
    const bool isPpm = GetAppModel()->GetDisplayPpm();
    const bool isComputed = GetAppModel()->GetResection()->GetComputeScale();
    const auto show = [this](int item, bool isShown) { GetCtrl(item)->Show(isShown); };
    show(M::MI_ApplyComputedScale, isComputed);
    show(M::MI_CurrentScalePpm, isPpm);
    show(M::MI_ComputedScalePpm, isPpm && isComputed);
    show(M::MI_NewScalePpm, isPpm && isComputed);
    show(M::MI_CurrentScale, !isPpm);
    show(M::MI_ComputedScale, !isPpm && isComputed);
    show(M::MI_NewScale, !isPpm && isComputed);
    SetKey(F4, StringC(0, HT_Scale));
    // The label names the form that F5 switches to.
    SetKey(F5, StringC(0, isPpm ? HT_KeyFactor : HT_KeyPpm));
    RefreshKeys();
}

void StationPage::OnUserEvent(int event, int ctrlId)
{
    if (ctrlId == M::MI_InstrumentHeight && event == EV_Entered) {
        const double height = GetComboLine(ctrlId)->GetDistanceInputCtrl()->GetValueStd();
        // A field without a valid number gives NaN, and the model then keeps its former height.
        if (!GMP::IsNAN(height)) {
            GetAppModel()->CorrectInstrumentHeight(static_cast<float>(height));
            m_results.UpdateKeys();
        }
    } else if (ctrlId == M::MI_PointCode && (event == EV_Chosen || event == EV_Entered)) {
        // The code is read from the survey model, where the control works. The flag tells a code
        // chosen from the list from one typed in.
        GetAppModel()->SetPointCode(GetAppModel()->GetSurveyModel()->GetCodeName(), event == EV_Chosen);
    }
    GControllerC::OnUserEvent(event, ctrlId);
}

void StationPage::OnF4Pressed()
{
    constexpr int scaleController = 210;

    API::Log(CHANNEL, 4, "F4 key pressed.");
    // Added at the first press only; as long as the controller exists, it is just activated again.
    if (GetController(CTL_Scale) == nullptr) {
        VERIFY(AddController(CTL_Scale, ABL::CreateController(scaleController)));
    }
    VERIFY(SetActiveController(CTL_Scale, true));
}

void StationPage::OnF5Pressed()
{
    GetAppModel()->SetDisplayPpm(!GetAppModel()->GetDisplayPpm());
    // The lines do not follow the setting by themselves, so they are shown and hidden anew here.
    UpdateScaleLines();
}

void StationPage::OnActiveControllerClosed(int id, int exitCode)
{
    // Quitting closes this page as well and passes the code on, without the handling below.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    // Only a confirmed scale is taken over; leaving the screen in another way changes nothing in
    // the model here.
    if (id == CTL_Scale && exitCode == EC_KEY_CONT) {
        GetAppModel()->FollowScale();
        m_results.UpdateKeys();
    }
    GControllerC::OnActiveControllerClosed(id, exitCode);
}

}  // namespace PWZ
