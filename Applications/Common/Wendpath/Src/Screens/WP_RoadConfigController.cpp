/*
 * Runs the tabbed dialog for the road settings and keeps the rest of the program informed while
 * they are edited. The settings live in one model that the model manager holds under
 * MODEL_RoadConfig; OnInitController finds or creates it, loads it once and adds the pages that
 * suit the current task. An accepted input goes straight into that model in OnUserEvent, is
 * remembered in m_changedItems and is announced to observers through Announce. Because of this,
 * cancelling is an action of its own: DropChanges loads the stored values again and announces the
 * same items once more.
 */
#include "WP_RoadConfigController.h"

#include "ABL_AppConfigLogPage.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_Ctrl.h"
#include "GUI_ExitCode.h"
#include "GUI_InputValidation.h"
#include "GUI_TabbedDialog.h"
#include "ODM_DbApplication.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_ConfigControlsFactory.h"
#include "WP_ConfigPages.h"
#include "WP_EditMaskDialog.h"
#include "WP_ModelManager.h"
#include "WP_RoadConfigModel.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutType.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

using C = RoadConfigModelC;

bool IsOptSensorActive()
{
    return ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Opt);
}

/// What a control tells when the user has set a value of this type.
int GetEvent(API::ValueTypeT type)
{
    // The event has to fit the type, because OnUserEvent drops every other one: a real number
    // counts once it is entered, a tick box once it is ticked, anything else once it is chosen.
    return type == API::VT_Boolean ? GUI::EV_Ticked : type == API::VT_Real ? GUI::EV_Entered : GUI::EV_Chosen;
}

}  // namespace

RoadConfigControllerC::RoadConfigControllerC(unsigned options) : BaseConfigControllerC(options)
{
    SetTitle(StringC(TEXTS, T_WP_ROAD_CONFIG_TOK));
}

RoadConfigModelC* RoadConfigControllerC::CreateConfigModel() const
{
    return new RoadConfigModelC;
}

unsigned RoadConfigControllerC::GetModelId() const
{
    return MODEL_RoadConfig;
}

int RoadConfigControllerC::GetConfigKey() const
{
    return 9;
}

const StringC& RoadConfigControllerC::GetAppName() const
{
    // Built at the first call and kept, so the returned reference stays valid after the controller
    // is gone.
    static const StringC name(TEXTS, T_WP_ROAD_CONFIG_TOK);
    return name;
}

// Null when nothing is registered under the id or when it is of another type, so callers have to
// check the result.
RoadConfigModelC* RoadConfigControllerC::GetRoadConfigModel() const
{
    return dynamic_cast<RoadConfigModelC*>(ModelManagerC::Instance()->GetModel(GetModelId()));
}

// The caller owns the new page. Null comes back for an unknown id and also, for every id, while
// the model is not registered, which is why OnInitController registers it before it calls
// AddPages.
GUI::StandardDialogC* RoadConfigControllerC::CreateDlg(int id)
{
    RoadConfigModelC* settings = GetRoadConfigModel();
    if (!VERIFY(settings != nullptr)) {
        return nullptr;
    }
    switch (id) {
        case DLG_RC_General:
            return new GeneralPageDialogC;
        case DLG_RC_Graphics:
            return new GraphicsPageDialogC;
        case DLG_RC_QualityControl:
            return new QualityPageDialogC;
        case DLG_RC_Heights:
            return new HeightsPageDialogC;
        case DLG_RC_Design:
            return new DesignPageDialogC(GetOptions());
        case DLG_RC_OPT:
            return new OptPageDialogC;
        case DLG_RC_Info:
            return new EditMaskDialogC(settings);
        default:
            return nullptr;
    }
}

void RoadConfigControllerC::OnInitController()
{
    BaseConfigControllerC::OnInitController();
    RoadConfigModelC* settings = GetRoadConfigModel();
    if (settings == nullptr) {
        // Happens only when no model is registered yet; a later controller finds this one again,
        // with the values it has by then.
        settings = CreateConfigModel();
        VERIFY(ModelManagerC::Instance()->AddModel(settings, GetModelId()));
    }
    VERIFY(SetModel(settings));
    const SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel();
    // Kept for DropChanges, since OnUserEvent clears the flag when the user changes the
    // orientation or its points.
    m_bWasReverse = model != nullptr && model->IsOrientationReverse();
    // A model that is loaded already keeps its values. If loading fails, it stays marked as not
    // loaded and the next controller tries again.
    if (!settings->IsLoaded()) {
        settings->SetLoaded(LoadConfigData());
    }
    AddPages();
}

// The order of the calls is the order of the tabs, and some pages depend on the application, the
// setout type, the setout method or the sensor. In AT_Wendpath, with a type that is both a check
// and a slope type, no setout method and no such sensor, the general, quality, design and log
// pages remain.
void RoadConfigControllerC::AddPages()
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const ConfigI* config = configs.GetActiveConfig();
    if (!VERIFY(config != nullptr)) {
        return;
    }
    // A page that AddPage accepts belongs to the dialog; a refused one has no other owner and is
    // deleted here. Null from CreateDlg is passed over.
    const auto add = [this](GUI::BaseDialogC* page, int title) {
        if (page != nullptr && !VERIFY(AddPage(page, StringC(TEXTS, title)))) {
            delete page;
        }
    };
    const int setoutType = configs.GetActiveSetoutType();
    if (config->GetApplicationId() == ODM::DbApplicationC::AT_Wendpath) {
        add(CreateDlg(DLG_RC_General), TT_WP_ROAD_CONFIG_GENERAL_TOK);
    }
    if (!IsCheckType(setoutType)) {
        add(CreateDlg(DLG_RC_Graphics), TT_WP_ROAD_CONFIG_GRAPHICS_TOK);
    }
    add(CreateDlg(DLG_RC_QualityControl), TT_WP_ROAD_CONFIG_QUALITY_TOK);
    if (config->GetApplicationId() != ODM::DbApplicationC::AT_Tunneling && !IsSlopeType(setoutType)) {
        add(CreateDlg(DLG_RC_Heights), TT_WP_ROAD_CONFIG_HEIGHTS_TOK);
    }
    add(CreateDlg(DLG_RC_Design), TT_WP_ROAD_CONFIG_DESIGN_TOK);
    // The info page shows the display mask, which is offered only when there is a setout method.
    if (configs.GetActiveSetoutMethod() != nullptr) {
        add(CreateDlg(DLG_RC_Info), TT_WP_ROAD_CONFIG_INFO_TOK);
    }
    if (IsOptSensorActive()) {
        add(CreateDlg(DLG_RC_OPT), TT_WP_ROAD_CONFIG_OPT_TOK);
    }
    add(new ABL::AppConfigLogPageC(GetRoadConfigModel()), TT_LOG_TOK);
}

void RoadConfigControllerC::OnControllerActivated()
{
    BaseConfigControllerC::OnControllerActivated();
    UpdateControlStates();
}

void RoadConfigControllerC::OnTabChange(int entered, int left)
{
    BaseConfigControllerC::OnTabChange(entered, left);
    const GUI::BaseDialogC* page = GetTabbedDialog()->GetPage(entered);
    // Compared by id and not by tab number, as the number shifts with the pages that AddPages
    // leaves out.
    if (page != nullptr && page->GetId() == DLG_RC_Info) {
        SetKey(F3, StringC(0, HT_Edit));
    } else {
        RemoveKey(F3);
    }
    RefreshKeys();
}

void RoadConfigControllerC::OnF3Pressed()
{
    // The cast fails on every page but the info page, so there F3 only reaches the base class.
    if (auto* page = dynamic_cast<EditMaskDialogC*>(GetTabbedDialog()->GetPage(GetActivePage()))) {
        page->FocusDisplayMask();
    }
    BaseConfigControllerC::OnF3Pressed();
}

// Takes over a user's input in steps: the event must belong to an item of the model and fit its
// type, the field must hold something where it may not be empty, and the value must differ from
// the stored one. Only then is the model written, so merely confirming a field changes and
// announces nothing.
void RoadConfigControllerC::OnUserEvent(int event, int ctrlId)
{
    RoadConfigModelC* settings = GetRoadConfigModel();
    API::ValueTypeT type{};
    if (!VERIFY(settings != nullptr) || !settings->GetItemType(ctrlId, type) || event != GetEvent(type)) {
        return;
    }
    const GUI::CtrlC* ctrl = GetCtrl(ctrlId);
    if (ctrl == nullptr) {
        return;
    }
    const auto* input = dynamic_cast<const GUI::InputValidationC*>(ctrl);
    if (input != nullptr && input->IsEmpty() && !input->IsEmptyAllowed()) {
        return;  // the old value counts until the user has found another one
    }
    // The control stores into a scratch model first, which allows a comparison before the real
    // settings are touched.
    GUI::GModelC entered;
    entered.AddItem(ctrlId, type);
    ctrl->StoreItem(entered, ctrlId);
    if (settings->IsItemEqual(ctrlId, entered)) {
        return;
    }
    m_changedItems.insert(ctrlId);
    ctrl->StoreItem(*settings, ctrlId);
    SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel();
    // Reversal belongs to the orientation it was chosen for, so a new kind or point starts without
    // it. It is cleared before Announce, so that observers of RC_Orientation find the new state.
    if (model != nullptr && (ctrlId == C::MI_nOPTOrientateType || ctrlId == C::MI_nGPSOrientateType ||
                             ctrlId == C::MI_strDesignPoint || ctrlId == C::MI_strOrientatePoint)) {
        model->SetOrientationReverse(false);
    }
    UpdateControlStates();
    Announce(*settings, ctrlId);
}

// Several items share one code because observers react to the group and not to the single value.
// An item that is not listed is stored without a notification, so a new setting that other screens
// must follow needs a case here.
void RoadConfigControllerC::Announce(RoadConfigModelC& settings, int item)
{
    OBS::SubjectC& subject = *settings.GetSubject();
    switch (item) {
        case C::MI_nOPTOrientateType:
        case C::MI_nGPSOrientateType:
        case C::MI_strDesignPoint:
        case C::MI_strOrientatePoint:
            return subject.Notify(C::RC_Orientation);
        case C::MI_nStakeModeType:
            return subject.Notify(C::RC_StakeMode);
        case C::MI_bBeepFaster:
        case C::MI_nBeepFasterDistType:
        case C::MI_dBeepStartDistance:
            return subject.Notify(C::RC_Beep);
        case C::MI_dWorkingCorridor:
            return subject.Notify(C::RC_WorkingCorridor);
        // The only case that sends the value along, as 1 or 0.
        case C::MI_bExtendLine: {
            bool extends = false;
            settings.GetItemVal(item, extends);
            return subject.Notify(C::RC_ExtendLine, extends ? 1 : 0);
        }
        case C::MI_bApplyScaleFactor:
        case C::MI_dScaleFactor:
            return subject.Notify(C::RC_ScaleFactor);
        case C::MI_bUseManualHeight:
            return subject.Notify(C::RC_ManualHeight);
        case C::MI_bCalcChainAlongChord:
        case C::MI_dChainCalcChordLength:
            return subject.Notify(C::RC_ChordChainage);
        case C::MI_ShowPointIdInOffsets:
        case C::MI_ShowStakeChainageInOffsets:
            return subject.Notify(C::RC_OffsetTexts);
        default:
            return;
    }
}

// A control may be missing because its page was not added, hence the check.
void RoadConfigControllerC::ShowCtrl(int id, bool show)
{
    if (GUI::CtrlC* ctrl = GetCtrl(id)) {
        ctrl->Show(show);
    }
}

// Shows the detail fields only while the choice they depend on is active. It is run on activation
// and after each accepted change, and works from the model alone, so the model has to be written
// first.
void RoadConfigControllerC::UpdateControlStates()
{
    const RoadConfigModelC* settings = GetRoadConfigModel();
    if (!VERIFY(settings != nullptr)) {
        return;
    }
    // If the item cannot be read, it counts as off and its detail fields are hidden.
    const auto isOn = [settings](int item) {
        bool on = false;
        VERIFY(settings->GetItemVal(item, on));
        return on;
    };
    const auto getChoice = [settings](int item) {
        short choice = 0;
        VERIFY(settings->GetItemVal(item, choice));
        return choice;
    };

    const short orientation = settings->GetOrientation();
    ShowCtrl(C::MI_strDesignPoint, orientation == ORIENTATE_DesignPoint);
    ShowCtrl(C::MI_strOrientatePoint, orientation == ORIENTATE_Point);
    const bool beeps = isOn(C::MI_bBeepFaster);
    ShowCtrl(C::MI_nBeepFasterDistType, beeps);
    ShowCtrl(C::MI_dBeepStartDistance, beeps);
    ShowCtrl(C::MI_nTangentType, isOn(C::MI_bShowTangentPoint));
    ShowCtrl(C::MI_dScaleFactor, isOn(C::MI_bApplyScaleFactor));
    ShowCtrl(C::MI_dChainCalcChordLength, isOn(C::MI_bCalcChainAlongChord));
    ShowCtrl(ConfigControlsFactoryC::INTERSECTION_TEXT, isOn(C::MI_bForceInitialIntersection));

    ShowCtrl(C::MI_nQualityCheckType, isOn(C::MI_bQualityCheck));
    for (const int limit : {C::MI_dChainageLimit, C::MI_dOffsetLimit, C::MI_dPositionLimit, C::MI_dHeightLimitUp,
                            C::MI_dHeightLimitDown}) {
        ShowCtrl(limit, settings->IsLimitInUse(limit));
    }

    const short positioning = getChoice(C::MI_nAutoPositionType);
    // AUTOPOS_2DMeas shows the five fields of the loop below but not the height limit;
    // AUTOPOS_Advanced shows all six; any other type shows none.
    const bool iterates = positioning == AUTOPOS_2DMeas || positioning == AUTOPOS_Advanced;
    for (const int item : {C::MI_dAutoPositLimit, C::MI_dAutoPositChainLimit, C::MI_dAutoPositOffsetLimit,
                           C::MI_nAutoPositLayerOn, C::MI_nAutoPositIterationsMax}) {
        ShowCtrl(item, iterates);
    }
    ShowCtrl(C::MI_dAutoPositHgtLimit, positioning == AUTOPOS_Advanced);
}

// The mask page puts its content away first, so that it is in place when the base class stores the
// data. The page may be absent, because AddPages needs a setout method for it.
bool RoadConfigControllerC::StoreConfigData()
{
    GUI::TabbedDialogC& tabs = *GetTabbedDialog();
    if (auto* const page = dynamic_cast<EditMaskDialogC*>(tabs.GetPage(tabs.FindPage(DLG_RC_Info)))) {
        page->Store();
    }
    return BaseConfigControllerC::StoreConfigData();
}

// Writes the settings into the archive, despite the name. Without an archive, or with a model of
// another type, nothing is written.
void RoadConfigControllerC::ReadModel(unsigned, CPI::ArchiveC* archive)
{
    const auto* settings = dynamic_cast<const RoadConfigModelC*>(GetModel());
    if (archive != nullptr && settings != nullptr) {
        settings->Save(*archive);
    }
}

// The values and the reverse flag are restored before anything is announced, because observers
// read them while they are being notified. Two changed orientation items, say the type and the
// design point, send RC_Orientation twice.
void RoadConfigControllerC::DropChanges()
{
    RoadConfigModelC* settings = GetRoadConfigModel();
    if (!VERIFY(settings != nullptr)) {
        return;
    }
    LoadConfigData();
    if (SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel()) {
        // The flag sits in the setout model and not in the settings, so it needs restoring
        // separately.
        model->SetOrientationReverse(m_bWasReverse);
    }
    // The screens behind this one follow the changes while they are made.
    for (const int item : m_changedItems) {
        Announce(*settings, item);
    }
}

void RoadConfigControllerC::OnControllerClosed(int exitCode)
{
    RoadConfigModelC* settings = GetRoadConfigModel();
    // RC_Edited is sent once for the whole visit, and only if the user left with EC_KEY_CONT after
    // a real change.
    if (VERIFY(settings != nullptr) && exitCode == EC_KEY_CONT && !m_changedItems.empty()) {
        settings->GetSubject()->Notify(C::RC_Edited);
    }
    BaseConfigControllerC::OnControllerClosed(exitCode);
}

}  // namespace WP
