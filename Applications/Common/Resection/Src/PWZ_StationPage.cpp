/*
 * Lets the user complete the new setup with a station id, instrument height, point code and scale.
 * Entries arrive in OnUserEvent and are checked where needed before they go to the model; a
 * refused entry is replaced by the model's value. The scale lines exist both as ppm and as
 * factors, and Update shows the set that fits the chosen display. The current scale is edited in a
 * controller of its own, whose closing tells the model to take up the change.
 */
#include "ABL_AppSystemInfo.h"
#include "ABL_CreateController.h"
#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "PWZ_DbManager.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"
#include "PWZ_ResultsPages.h"
#include "SDI_Position.h"
#include "TBLEx_InstrumentHeightCtrl.h"
#include "TBL_SurveyModel.h"

namespace PWZ {
namespace {

using ModelT = ResectionResultsModel;

// These lines are for reading only; the user affects the scale through the check box and the F4
// key.
void AddShownScale(GUI::DialogC& dialog, ModelT::ItemT item, int label, int decimals)
{
    auto* const line = new GUI::ComboLineCtrlC(item, StringC(0, label), GUI::IC_Float);
    line->GetFloatInputCtrl()->SetDecimalPlaces(decimals);
    line->SetCtrlState(GUI::CS_FocusUnable);
    dialog.AddCtrl(line);
}

}  // namespace

StationPage::StationPage(ModelT& results) : ResectionPage(results)
{
    constexpr int typedLength = 12;
    // One ppm is 0.000001 of a factor, so 12.5 ppm reads 1.0000125 as a factor. That is why
    // factors need many more decimals than ppm.
    constexpr int ppmDecimals = 1;
    constexpr int factorDecimals = 12;
    auto* const dialog = new GUI::StandardDialogC;
    auto* const id = new GUI::ComboLineCtrlC(ModelT::MI_StationId, StringC(0, HT_StationId), GUI::IC_String);
    id->GetStringInputCtrl()->SetCharsCountMax(typedLength);
    id->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_PointId);
    // Renaming depends on a setting of whoever uses the resection; otherwise the id is only shown.
    id->SetCtrlState(results.GetResection()->GetUser().m_bRenamesStation ? GUI::CS_ReadWrite : GUI::CS_FocusUnable);
    dialog->AddCtrl(id);
    dialog->AddCtrl(new TBLEx::InstrumentHeightCtrl(dialog), ModelT::MI_InstrumentHeight);
    dialog->Group(ModelT::MI_StationId, ModelT::MI_InstrumentHeight);
    // If no code control can be created, the page goes on without that line. Update doesn't touch
    // MI_PointCode, so nothing there depends on it.
    if (auto* const code = ABL::CreateCtrl(ABL::SMC_TYP_PointCode, results.GetSurveyModel()); VERIFY(code != nullptr)) {
        code->SetLabel(StringC(0, HT_StationCode));
        dialog->AddCtrl(code, ModelT::MI_PointCode);
    }
    dialog->AddCtrl(new GUI::CheckBoxCtrlC(StringC(0, HT_UseComputedScale)), ModelT::MI_ApplyComputedScale);
    AddShownScale(*dialog, ModelT::MI_ComputedScalePpm, HT_ComputedPpm, ppmDecimals);
    AddShownScale(*dialog, ModelT::MI_CurrentScalePpm, HT_CurrentPpm, ppmDecimals);
    AddShownScale(*dialog, ModelT::MI_NewScalePpm, HT_NewPpm, ppmDecimals);
    AddShownScale(*dialog, ModelT::MI_ComputedScale, HT_ComputedScale, factorDecimals);
    AddShownScale(*dialog, ModelT::MI_CurrentScale, HT_CurrentScale, factorDecimals);
    AddShownScale(*dialog, ModelT::MI_NewScale, HT_NewScale, factorDecimals);
    dialog->Group(ModelT::MI_ApplyComputedScale, ModelT::MI_NewScale);
    VERIFY(AddDialog(1, dialog, true));
}

void StationPage::Update()
{
    ResectionPage::Update();
    const bool isPpm = GetResults().GetDisplayPpm();
    const bool isComputed = GetResults().GetResection()->Results()->IsScaleComputed();
    const auto show = [this](ModelT::ItemT item, bool isShown) { GetCtrl(item)->Show(isShown); };
    // Computed and new scale make sense only if the resection solved for a scale. With ppm chosen
    // and no computed scale, MI_CurrentScalePpm is the only one of the six scale lines left.
    show(ModelT::MI_ApplyComputedScale, isComputed);
    show(ModelT::MI_ComputedScalePpm, isPpm && isComputed);
    show(ModelT::MI_CurrentScalePpm, isPpm);
    show(ModelT::MI_NewScalePpm, isPpm && isComputed);
    show(ModelT::MI_ComputedScale, !isPpm && isComputed);
    show(ModelT::MI_CurrentScale, !isPpm);
    show(ModelT::MI_NewScale, !isPpm && isComputed);
    SetKey(F4, StringC(0, HT_Scale));
    SetKey(F5, StringC(0, isPpm ? HT_KeyFactor : HT_KeyPpm));
    RefreshKeys();
}

void StationPage::OnF5Pressed()
{
    GetResults().SetDisplayPpm(!GetResults().GetDisplayPpm());
    // No computation follows a change of display, so Update is called by hand.
    Update();
}

void StationPage::OnF4Pressed()
{
    API::Log(GetResults().GetResection()->GetUser().m_szLogChannel, 4, "F4 key pressed.");
    // The id given here comes back in OnActiveControllerClosed and tells that the scale was
    // edited.
    Open(CTL_Scale, std::unique_ptr<GUI::ControllerC>(ABL::CreateController(ABL::HS_Scale)));
}

void StationPage::OnActiveControllerClosed(int id, int exitCode)
{
    // Quitting in the opened controller quits this page too, and the return keeps anything else
    // from being done after Close.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    // Only a confirmed scale is taken up; leaving the controller in another way keeps the model as
    // it is.
    if (id == CTL_Scale && exitCode == EC_KEY_CONT) {
        GetResults().OnCurrentScaleChanged();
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
        // The name is read from the survey model that the code control was created with. The flag
        // tells a code chosen from the list from one typed in.
        GetResults().SetPointCode(GetResults().GetSurveyModel()->GetCodeName(), event == EV_Chosen);
    } else if (ctrlId == ModelT::MI_ApplyComputedScale && event == EV_Ticked) {
        GetResults().SetApplyComputedScale(static_cast<GUI::CheckBoxCtrlC*>(GetCtrl(ctrlId))->IsChecked());
    }
}

void StationPage::TakeStationId()
{
    GUI::EditStringCtrlC& input = *GetComboLine(ModelT::MI_StationId)->GetStringInputCtrl();
    StringC id = input.GetString();
    // Trimming comes first, so that an id of blanks counts as empty and surrounding blanks don't
    // hide a match with an existing point.
    id.Trim();
    const SDI::PositionC& station = GetResults().GetResection()->GetSetupComputed().GetStationPosition();
    // The computed station position goes into the test along with the id, so this answer belongs
    // to the present solution and job.
    const bool isTaken = DbManager::IsTakenForStation(ABL::GetMeasurementJob(), id, station);
    if (isTaken) {
        GUI::ShowInfoText(GUI::FormatText(0, HT_AlreadyExists, id));
    }
    if (isTaken || id.IsEmpty()) {
        // A taken or empty id never reaches the model, and the field goes back to the id still in
        // force. Only a taken one is explained to the user.
        input.SetString(GetResults().GetStationId());
    } else {
        GetResults().SetStationId(id);
    }
}

void StationPage::TakeInstrumentHeight()
{
    GUI::EditValueCtrlC& input = *GetComboLine(ModelT::MI_InstrumentHeight)->GetValueInputCtrl();
    // An empty field must not be read as a height of zero.
    if (input.IsEmpty()) {
        input.SetValueStd(GetResults().GetInstrumentHeight());  // which still counts
        return;
    }
    GetResults().SetInstrumentHeight(static_cast<float>(input.GetValueStd()));
    // The height has to be in the model before the computation that uses it. The pages then
    // refresh through their observers, so Update isn't called here.
    GetResults().CalculateResults();
}

}  // namespace PWZ
