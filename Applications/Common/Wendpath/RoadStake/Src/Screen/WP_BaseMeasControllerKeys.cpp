// Keys of the stake screen, and what they open.

#include "ABL_CommandFactory.h"
#include "ABL_CommandRegistry.h"
#include "ABL_DataManagementController.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "WP_BaseMeasController.h"
#include "WP_BaseMeasControllerData.h"
#include "WP_ChainageRange.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_DefinedChainage.h"
#include "WP_ExtrasMenu.h"
#include "WP_PanelInfo.h"
#include "WP_Recalculate.h"
#include "WP_RoadBaseMapController.h"
#include "WP_RoadMapHandler.h"
#include "WP_RoadMeasDialogs.h"
#include "WP_RoadModel.h"
#include "WP_RoadTabbedDialog.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutType.h"
#include "WP_StakeViewHelper.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

constexpr int HT_NoTools = 1954;
constexpr int JOB_DATA = 14003;  ///< command of the host

// Either flag counts as the one stake mode. Where the two have to be told apart, as for the title,
// MVI_Slp158 is asked first and MVI_Slp165 is taken otherwise.
bool IsInStakeMode(const SetoutModelC& model)
{
    return model.GetBool(MVI_Slp158) || model.GetBool(MVI_Slp165);
}

}  // namespace

// LeaveStakeMode calls this again to bring back the keys that ShowStakeMode hid, so a key added
// here may need a line there too.
void BaseMeasControllerC::SetFunctionKeys()
{
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    SetKey(SHIFT_F2, StringC(0, HT_View));
    UpdateReverseKey();
    SetKey(SHIFT_F5, StringC(0, HT_Data));
    SetKey(SHIFT_F6, StringC(0, HT_Tools));
    // With a check setout the measured point gives the chainage and AlterChainage returns at once,
    // so F4 and F5 get no text.
    if (!ConfigContainerC::Instance()->IsCheckSetoutActive()) {
        SetKey(F4, StringC(TEXTS, K_WP_DEC_STA_TOK));
        SetKey(F5, StringC(TEXTS, K_WP_INC_STA_TOK));
    }
}

// Sets the text of SHIFT F4 and whether it shows, from the active page, the type of map view and
// the stake view. It has to run again whenever one of these changes, as OnSHF4Pressed does after
// turning the view.
void BaseMeasControllerC::UpdateReverseKey()
{
    const GUI::TabbedDialogC* const dialog = GetTabbedDialog();
    if (!VERIFY(dialog != nullptr)) {
        return;
    }
    int id = 0;
    StringC title;
    // GetActivePage counts from 0 and the positions from 1: tab 3 gives 3 + 1 = 4, which is
    // POS_TilebayDlg. The id comes back in the second argument.
    GetDlgId(static_cast<unsigned short>(dialog->GetActivePage() + POS_FirstDlg), id, title);
    // On this page SHIFT F4 is left as it is.
    if (id == DLG_Tilebay) {
        return;
    }
    const GSV::GeospatialViewTypeT view = GetRoadMapHandler()->GetGsvType();
    const bool isPlan = view == GSV::VT_Plan || view == GSV::VT_Navigation || view == GSV::VT_Stake;
    const StakeViewHelperC* const stakeView = m_pData->m_pStakeView.get();
    const bool isReverse = stakeView != nullptr && stakeView->IsReverse();
    // The text names the direction that a press would lead to, not the present one: a reversed
    // view offers K_WP_FACING_TOK.
    SetKey(SHIFT_F4, StringC(TEXTS, isReverse ? K_WP_FACING_TOK : K_WP_AVERTED_TOK));
    ShowKey(SHIFT_F4, isPlan && stakeView != nullptr && stakeView->IsReverseKeyNeeded());
    RefreshKeys();
}

void BaseMeasControllerC::OnF4Pressed()
{
    AlterChainage(false);
}

void BaseMeasControllerC::OnF5Pressed()
{
    AlterChainage(true);
}

// Moves the defined chainage one increment ahead or back through DefinedChainageC, keeps the task
// and tells the user the new place. Without a valid chainage or with an increment of zero nothing
// moves.
void BaseMeasControllerC::AlterChainage(bool ahead)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    GUI::TabbedDialogC* const dialog = GetTabbedDialog();
    SetoutMethodI* const method = configs.GetActiveSetoutMethod();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    if (configs.IsCheckSetoutActive()) {  // the measured point tells the chainage
        return;
    }
    if (!VERIFY(dialog != nullptr && method != nullptr && model != nullptr)) {
        return;
    }
    // Kept from before the step, since the model holds the new chainage afterwards and the two
    // scopes are compared below.
    const RCL::ChainageC before = model->GetChainage(MVI_DefSta);
    if (!before.IsValid() || model->GetDouble(MVI_DefStaInc) == 0.0) {
        // When both values are missing the chainage is named first; the increment is named once
        // the chainage is valid.
        const int missing = before.IsValid() ? P_WP_DEF_STA_INC_TOK : P_WP_DEF_STA_TOK;
        dialog->ShowInfoText(GUI::FormatText(0, HT_LineMissing, StringC(TEXTS, missing)));
        return;
    }
    if (!DefinedChainageC(*model, *method).Step(ahead)) {
        return;
    }
    KeepTask();
    const RCL::ChainageC chainage = model->GetChainage(MVI_DefSta);
    // Another scope means that the step crossed a station equation. That message then takes the
    // place of the one with the new chainage.
    if (chainage.GetScopeId() != before.GetScopeId()) {
        dialog->ShowInfoText(StringC(TEXTS, L_WP_PASSED_STATION_EQUATION_TOK));
        return;
    }
    if (const auto line = GetChainageStringline(); VERIFY(!line.IsNull())) {
        dialog->ShowInfoText(StringC(TEXTS, L_WP_CHAINAGE_INCREMENTED_TOK) + " " + FormatChainage(chainage, *line));
    }
}

/// Not while another screen covers this one, which would ask and beep from below.
void BaseMeasControllerC::FollowPosition(bool follows)
{
    // Each FollowPosition(false) needs a FollowPosition(true) later, or the screen stays without
    // measurements. OnActiveControllerClosed gives it for screens that were opened, and the
    // openers give it themselves when nothing came up.
    auto* const roadModel = dynamic_cast<RoadModelC*>(GetModel());
    if (!VERIFY(roadModel != nullptr)) {
        return;
    }
    if (follows) {
        roadModel->AttachMeasurementObserver();
    } else {
        roadModel->DetachMeasurementObserver();
        // Without measurements nothing would update the beep any more, so one that runs is stopped
        // here.
        BeepNearPoint(false, 0);
    }
}

// Detaches before opening, so that no measurement reaches this screen while the other comes up. If
// Open fails, no closing will follow, so the observer is attached again at once.
void BaseMeasControllerC::OpenController(int id, std::unique_ptr<GUI::ControllerC> controller)
{
    FollowPosition(false);
    if (!Open(id, std::move(controller))) {
        FollowPosition(true);
    }
}

void BaseMeasControllerC::OnSHF1Pressed()
{
    if (ConfigI* const config = ConfigContainerC::Instance()->GetActiveConfig(); VERIFY(config != nullptr)) {
        OpenController(CTL_ID_CONFIGURATION,
                       std::unique_ptr<GUI::ControllerC>(config->CreateConfigurationController(0)));
    }
}

void BaseMeasControllerC::OnSHF2Pressed()
{
    if (GSV::GeospatialViewCtrlC* const map = GetRoadMapHandler()->GetGsvCtrl(); VERIFY(map != nullptr)) {
        map->ZoomAll();
    }
}

void BaseMeasControllerC::OnSHF4Pressed()
{
    StakeViewHelperC* const view = m_pData->m_pStakeView.get();
    if (!VERIFY(view != nullptr)) {
        return;
    }
    // The key text depends on the direction, so the view is turned first and the key updated after
    // it.
    view->SetReverse(!view->IsReverse());
    UpdateReverseKey();
    KeepTask();
}

void BaseMeasControllerC::OnSHF5Pressed()
{
    FollowPosition(false);
    // HandleKey opens its screen by itself, so OpenController can't be used and IsActive has to
    // tell whether something now covers this screen.
    ABL::DataManagementControllerC::HandleKey(this);
    if (IsActive()) {  // nothing came up
        FollowPosition(true);
    }
}

void BaseMeasControllerC::OnSHF6Pressed()
{
    RoadTabbedDialogC* const dialog = GetRoadDialog();
    // A missing dialog counts as an empty list, so the user gets the same message as when there
    // are no tools.
    std::vector<ToolT> tools = dialog == nullptr ? std::vector<ToolT>() : GetTools(*dialog);
    if (tools.empty()) {
        GUI::ShowHostMessage(HT_NoTools);
    } else {
        OpenController(CTL_ID_EXTRAS, std::make_unique<ExtrasMenuControllerC>(std::move(tools)));
    }
}

// Called after a command of the host has run. JOB_DATA just resumes the measurements; commands
// from 5000 to 5099, both included, are tools and may have changed the setout.
void BaseMeasControllerC::OnHostCommandRun(int command, int)
{
    constexpr int firstTool = 5000;
    constexpr int lastTool = 5099;
    if (command == JOB_DATA) {
        FollowPosition(true);
    }
    if (command < firstTool || command > lastTool) {
        return;
    }
    KeepTask();
    // If the tool opened no screen, the steps for a closed tools menu are run here. Exit code 5000
    // is noTool in OnToolChosen, so the command isn't executed a second time.
    if (GetActiveController() == nullptr) {  // the tool may have opened a screen
        OnActiveControllerClosed(CTL_ID_EXTRAS, firstTool);
    }
}

// First does what the closed screen calls for, then follows the position again, removes the
// controller, informs the base class, and runs a chosen tool at the end.
void BaseMeasControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    switch (id) {
        case CTL_ID_CONFIGURATION:
            if (GUI::DialogC* const page = GetPage(BaseMeasDialogC::DLG_General); page != nullptr) {
                page->RefreshControls();
            }
            KeepTask();  // another orientation lets the user look ahead again
            break;
        case CTL_ID_EXTRAS:
            // The flags are read anew after the menu, so the keys fit whether or not a stake mode
            // is on.
            if (IsSlopeType(configs.GetActiveSetoutType()) && VERIFY(model != nullptr)) {
                ShowStakeMode(*model);
            }
            break;
        case CTL_ID_AVERAGING:
            // With fewer than two measurements there is nothing to average, so SHIFT F1 goes back
            // to the settings.
            if (GetAveragingCount() < 2) {
                SetKey(SHIFT_F1, StringC(0, HT_Settings));
                RefreshKeys();
                SetAveragingMode(2);
            }
            break;
        case CTL_ID_CATCH_POINT_STORY:
            OnCatchPointStoryControllerClosed(exitCode);
            break;
        default:
            break;
    }
    FollowPosition(true);
    // A base map controller stays added; others are removed, and the key that opens them creates a
    // new one.
    if (dynamic_cast<RoadBaseMapControllerC*>(GetController(id)) == nullptr) {
        RemoveController(id);
    }
    SelectScopeControllerC::OnActiveControllerClosed(id, exitCode);
    // Last: a tool may open the next screen.
    if (id == CTL_ID_EXTRAS) {
        OnToolChosen(exitCode);
    }
}

// The exit code of the tools menu doubles as the command. Codes that merely say how the menu was
// left are sorted out first, since the default case would pass them to the registry.
void BaseMeasControllerC::OnToolChosen(int command)
{
    constexpr int noTool = 5000;
    constexpr int positionOnly = 5016;
    if (command == noTool || command == positionOnly || command == EC_KEY_ESC || command == EC_KEY_QUIT) {
        return;
    }
    switch (command) {
        case TL_ZigZag:
            OnToolItemAutoSurveyClicked(ABL::FM_ZigZag);
            break;
        case TL_SameDirection:
            OnToolItemAutoSurveyClicked(ABL::FM_SameDirection);
            break;
        case TL_ManualCodes:
            OnToolItemAutoSurveyClicked(ABL::FM_NotUsed);
            break;
        case TL_StoreTemplate:
            OpenCodeTemplates(true);
            break;
        case TL_LoadTemplate:
            OpenCodeTemplates(false);
            break;
        default:
            ABL::CommandRegistryC::Instance()->Execute(command);
            break;
    }
}

/// Of a reference point or peg: its chainage is given.
void BaseMeasControllerC::ShowStakeMode(const SetoutModelC& model)
{
    // Settings, tools and chainage keys are hidden while the mode is on. When it is off just these
    // keys are touched; title and chainage field are put back by LeaveStakeMode.
    const bool isOn = IsInStakeMode(model);
    ShowKey(SHIFT_F1, !isOn);
    ShowKey(SHIFT_F6, !isOn);
    if (!ConfigContainerC::Instance()->IsCheckSetoutActive()) {
        ShowKey(F4, !isOn);
        ShowKey(F5, !isOn);
    }
    if (!isOn) {
        return;
    }
    GetTabbedDialog()->SetTitle(
        StringC(TEXTS, model.GetBool(MVI_Slp158) ? T_WP_STK_SLP_RFPT_TOK : T_WP_STAKE_SURF_REF_PEG_TOK));
    if (auto* const page = dynamic_cast<GeneralMeasDialogC*>(GetPage(BaseMeasDialogC::DLG_General))) {
        VERIFY(page->GreyOutDefinedChainage(true));
    }
    Recalculate();
}

/// False when there was none.
bool BaseMeasControllerC::LeaveStakeMode(SetoutModelC& model)
{
    if (!IsInStakeMode(model)) {
        return false;
    }
    SetFunctionKeys();
    RefreshKeys();
    // Clears the flag that is on. This comes before Recalculate, which would otherwise still
    // compute for the stake mode.
    model.SetBool(model.GetBool(MVI_Slp158) ? MVI_Slp158 : MVI_Slp165, false);
    GetTabbedDialog()->SetTitle(GetDialogTitleStr(GetTabbedDialog()->GetId()));
    if (auto* const page = dynamic_cast<GeneralMeasDialogC*>(GetPage(BaseMeasDialogC::DLG_General))) {
        VERIFY(page->GreyOutDefinedChainage(false));
    }
    Recalculate();
    return true;
}

// Leaving goes back one step at a time: out of a stake mode, else out of the catch point offset,
// else the base class decides.
bool BaseMeasControllerC::ConfirmClose(bool leaving)
{
    if (!leaving) {
        return true;
    }
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    // LeaveStakeMode changes the setout, so it stands last and runs just for a slope type with a
    // model.
    const bool wasStakeMode = IsSlopeType(configs.GetActiveSetoutType()) && model != nullptr && LeaveStakeMode(*model);
    if (!wasStakeMode) {
        if (!IsStakeCatchPointOffsetPoint()) {
            return SelectScopeControllerC::ConfirmClose(leaving);
        }
        ExitStakeCatchPointOffsetMode();
    }
    // Reached when one of the modes was ended. False keeps the screen open, so the user has to
    // leave once more to close it.
    GUI::ShowInfoText(GetTabbedDialog()->GetTitle());  // where the user is now
    return false;
}

}  // namespace WP
