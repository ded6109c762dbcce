/*
 * Lets the surveyor edit what the new setup carries besides its coordinates, and shows the scales.
 * Entries are taken over field by field into the shared results model, and a new instrument height
 * also starts a computation. Each scale has a factor line and a ppm line, of which F5 decides the
 * visible one. F4 opens a separate scale controller, and confirming it can update the results.
 */
#include "ABL_AppSystemInfo.h"
#include "ABL_CreateController.h"
#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "FWT_ResectionResultsPages.h"
#include "FWT_Texts.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "ODM_DbTechnicalPoint.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"
#include "SDI_Position.h"
#include "TBLEx_InstrumentHeightCtrl.h"
#include "TBL_SurveyModel.h"

namespace FWT {
namespace {

using ModelT = PWZ::ResectionResultsModel;

/// A scale is shown either as a factor or in ppm.
struct ScaleT {
    ModelT::ItemT m_factor;
    int m_iFactorLabel;
    ModelT::ItemT m_ppm;
    int m_iPpmLabel;
};
constexpr ScaleT CURRENT = {ModelT::MI_CurrentScale, HT_CurrentScale, ModelT::MI_CurrentScalePpm, HT_CurrentPpm};
constexpr ScaleT COMPUTED = {ModelT::MI_ComputedScale, HT_ComputedScale, ModelT::MI_ComputedScalePpm, HT_ComputedPpm};
constexpr ScaleT NEW = {ModelT::MI_NewScale, HT_NewScale, ModelT::MI_NewScalePpm, HT_NewPpm};

void AddScale(GUI::DialogC& dialog, const ScaleT& scale)
{
    constexpr int factorDecimals = 12;
    const auto add = [&dialog](int item, int label, int decimals) {
        auto* const line = new GUI::ComboLineCtrlC(item, StringC(0, label), GUI::IC_Float);
        line->GetFloatInputCtrl()->SetDecimalPlaces(decimals);
        // Can't take the focus, so a scale is read here but not typed.
        line->SetCtrlState(GUI::CS_FocusUnable);
        dialog.AddCtrl(line);
    };
    // Both lines are added, and UpdateScaleCtrls later shows one of them. One ppm is 0.000001 as a
    // factor, so the factor needs far more decimals.
    add(scale.m_factor, scale.m_iFactorLabel, factorDecimals);
    add(scale.m_ppm, scale.m_iPpmLabel, 1);
}

}  // namespace

StationPage::StationPage(ModelT& results) : ResectionPage(results)
{
    constexpr int typedLength = 12;
    auto* const dialog = new GUI::StandardDialogC;
    auto* const id = new GUI::ComboLineCtrlC(ModelT::MI_StationId, StringC(0, HT_StationId), GUI::IC_String);
    id->GetStringInputCtrl()->SetCharsCountMax(typedLength);
    id->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_PointId);
    dialog->AddCtrl(id);
    dialog->AddCtrl(new TBLEx::InstrumentHeightCtrl(dialog), ModelT::MI_InstrumentHeight);
    dialog->Group(ModelT::MI_StationId, ModelT::MI_InstrumentHeight);
    // The control can hold a list or a text field, which is why TakePointCode handles both. If
    // none is created, the page goes without this row.
    if (auto* const code = ABL::CreateCtrl(ABL::SMC_TYP_PointCode, results.GetSurveyModel()); VERIFY(code != nullptr)) {
        code->SetLabel(StringC(0, HT_StationCode));
        dialog->AddCtrl(code, ModelT::MI_PointCode);
    }
    // Only a resection that computes a scale offers a choice between scales; otherwise just the
    // current one gets lines.
    if (results.GetResection()->GetComputeScale()) {
        dialog->AddCtrl(new GUI::CheckBoxCtrlC(StringC(0, HT_UseComputedScale)), ModelT::MI_ApplyComputedScale);
        AddScale(*dialog, COMPUTED);
        AddScale(*dialog, CURRENT);
        AddScale(*dialog, NEW);
    } else {
        AddScale(*dialog, CURRENT);
    }
    VERIFY(AddDialog(1, dialog, true));
}

void StationPage::OnControllerActivated()
{
    UpdateScaleCtrls();
    ResectionPage::OnControllerActivated();
}

void StationPage::UpdateScaleCtrls()
{
    const bool isPpm = GetResults().GetDisplayPpm();
    for (const ScaleT& scale : {CURRENT, COMPUTED, NEW}) {
        // COMPUTED and NEW may have no controls, see the constructor. Factor and ppm lines are
        // added in pairs, so testing one covers both.
        if (GetCtrl(scale.m_factor) != nullptr) {
            GetCtrl(scale.m_factor)->Show(!isPpm);
            GetCtrl(scale.m_ppm)->Show(isPpm);
        }
    }
    SetKey(F4, StringC(0, HT_Scale));
    // The key names the display it switches to: while ppm is shown it reads HT_KeyFactor.
    SetKey(F5, StringC(0, isPpm ? HT_KeyFactor : HT_KeyPpm));
    RefreshKeys();
}

void StationPage::OnF5Pressed()
{
    GetResults().SetDisplayPpm(!GetResults().GetDisplayPpm());
    UpdateScaleCtrls();
}

void StationPage::OnF4Pressed()
{
    constexpr int scale = 210;
    API::Log(LOG, 4, "F4 key pressed.");
    // Created only when none is registered under CTL_Scale, so another press doesn't add a second
    // one.
    if (GetController(CTL_Scale) == nullptr) {
        VERIFY(AddController(CTL_Scale, ABL::CreateController(scale)));
    }
    VERIFY(SetActiveController(CTL_Scale, true));
}

void StationPage::OnActiveControllerClosed(int id, int exitCode)
{
    // Quitting the scale controller quits this page with the same code, on which
    // ResectionResultsController closes too.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    // The order of the tests matters: OnCurrentScaleChanged is called only after the scale
    // controller was confirmed, and UpdateResults only if that call returns false.
    if (id == CTL_Scale && exitCode == EC_KEY_CONT && !GetResults().OnCurrentScaleChanged()) {
        GetResults().UpdateResults();
    }
    ResectionPage::OnActiveControllerClosed(id, exitCode);
}

void StationPage::OnUserEvent(int event, int ctrlId)
{
    if (ctrlId == ModelT::MI_StationId && event == EV_Entered) {
        TakeStationId();
    } else if (ctrlId == ModelT::MI_InstrumentHeight && event == EV_Entered) {
        TakeInstrumentHeight();
    } else if (ctrlId == ModelT::MI_PointCode && (event == EV_Entered || event == EV_Chosen)) {
        TakePointCode();
    } else if (ctrlId == ModelT::MI_ApplyComputedScale && event == EV_Ticked) {
        // The cast relies on the constructor, which puts a check box under this id.
        GetResults().SetApplyComputedScale(static_cast<GUI::CheckBoxCtrlC*>(GetCtrl(ctrlId))->IsChecked());
    }
}

void StationPage::TakeStationId()
{
    GUI::EditStringCtrlC& input = *GetComboLine(ModelT::MI_StationId)->GetStringInputCtrl();
    const StringC id = input.GetString();
    // An id counts as taken when a reference point in the measurement job already has it.
    const bool isTaken =
        !ODM::DbTechnicalPointC::Find(ABL::GetMeasurementJob(), id, SDI::PositionC::CCF_Reference).IsNull();
    if (isTaken) {
        GUI::ShowInfoText(GUI::FormatText(0, HT_AlreadyExists, id));
    }
    // A taken or empty id never reaches the model, and the field goes back to the model's id. If
    // that is A1 and a reference point B7 exists, entering B7 shows the message and restores A1;
    // clearing the field restores A1 silently.
    if (isTaken || id.IsEmpty()) {
        input.SetString(GetResults().GetStationId());
    } else {
        GetResults().SetStationId(id);
    }
}

void StationPage::TakeInstrumentHeight()
{
    const GUI::ComboLineCtrlC& line = *GetComboLine(ModelT::MI_InstrumentHeight);
    // An empty field doesn't mean zero: the model keeps its height and nothing is recomputed.
    if (line.IsEmpty()) {
        return;
    }
    GetResults().SetInstrumentHeight(static_cast<float>(line.GetValueInputCtrl()->GetValueStd()));
    // Has to follow the setter, so that the computation starts from the new height.
    GetResults().CalculateResults();
}

void StationPage::TakePointCode()
{
    const GUI::ComboLineCtrlC& line = *GetComboLine(ModelT::MI_PointCode);
    // The second argument tells the model whether the code was picked from a list (true) or typed
    // (false).
    if (const GUI::ComboBoxDynCtrlC* const list = line.GetComboBoxDynInputCtrl()) {
        GetResults().SetPointCode(list->GetSelectedStr(), true);
    } else {
        GetResults().SetPointCode(line.GetStringInputCtrl()->GetString(), false);
    }
}

}  // namespace FWT
