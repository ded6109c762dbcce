/*
 * Runs the screen on which roads are staked and checked, from setting it up to storing its
 * settings. OnInitController sets the model, then adds the dialog, the map and the pages, each of
 * which needs the one before. OnControllerActivated connects the pages and the measurements, and
 * OnControllerClosed disconnects them before it stores the task and the settings. Observers, map
 * handler and stake view are kept in BaseMeasControllerDataC, while the active models and the
 * setout method are fetched from ConfigContainerC whenever they are needed.
 */
#include "WP_BaseMeasController.h"

#include "ABL_CommandRegistry.h"
#include "ABL_DisplayMaskDialog.h"
#include "ABL_DisplayMasks.h"
#include "ABL_SurveyModel.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GSV_GeospatialViewCtrl.h"
#include "WP_BaseMeasControllerData.h"
#include "WP_ConfigContainer.h"
#include "WP_DefinedChainage.h"
#include "WP_MapKind.h"
#include "WP_ModelManager.h"
#include "WP_ObjectWizardModel.h"
#include "WP_PanelInfo.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLayer.h"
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

StringC GetGeneralIcon(int setoutType)
{
    constexpr int firstCheck = 501;
    constexpr int last = 1000;
    // Types outside 1 to 1000 belong to no application here and get the neutral icon.
    if (setoutType < 1 || setoutType > last) {
        return GetRoadIcon("TabIcons/general_$SCALEFACTOR$.png");
    }
    const bool isCheck = setoutType >= firstCheck;
    // Checks are folded onto the numbers of the stake types, so one set of ranges serves both.
    // Type 551 becomes kind 51 and leads to TunnelCheckGeneral, and type 51 leads to
    // TunnelStakeGeneral.
    const int kind = isCheck ? setoutType - firstCheck + 1 : setoutType;
    // Kinds 51 to 100 are tunnels and 101 to 150 are rail. The rest, including those above 150,
    // count as road.
    const char* const application = kind > 50 && kind <= 100 ? "Tunnel" : kind > 100 && kind <= 150 ? "Rail" : "Road";
    StringC name;
    name.Format("TabIcons/%s%sGeneral_$SCALEFACTOR$.png", application, isCheck ? "Check" : "Stake");
    return GetRoadIcon(name.ToUtf8().c_str());
}

template <class PageT>
void AttachToPage(OBS::ObserverC& observer, GUI::DialogC* page)
{
    // A null page or one of another type makes the cast null, and the observer then stays as it
    // was. This lets the caller pass on the result of GetPage untested.
    if (auto* const measPage = dynamic_cast<PageT*>(page)) {
        observer.Attach(measPage->GetSubject());
    }
}

}  // namespace

// m_stakePoint receives the pointer out of m_pRoadMapHandler, not the parameter, because the
// parameter may be null. Members are initialized in the order of their declaration, so the handler
// has to be declared ahead of m_stakePoint.
BaseMeasControllerDataC::BaseMeasControllerDataC(BaseMeasControllerC& controller, RoadMapHandlerC* mapHandler)
    : m_pRoadMapHandler(mapHandler != nullptr ? mapHandler : new RoadMapHandlerC(RoadMapHandlerC::MS_Stake)),
      m_stakePoint(m_pRoadMapHandler.get()),
      m_roadConfigObserver(OBS::methodToParam(&BaseMeasControllerC::OnRoadConfigChanged), &controller),
      m_generalPageObserver(OBS::methodToParam(&BaseMeasControllerC::OnGeneralPageChanged), &controller),
      m_offsetsPageObserver(OBS::methodToParam(&BaseMeasControllerC::OnOffsetsPageChanged), &controller),
      m_hostCommandObserver(OBS::methodToParam(&BaseMeasControllerC::OnHostCommandRun), &controller),
      m_quickCodeObserver(OBS::methodToParam(&BaseMeasControllerC::OnValidQuickCode), &controller),
      m_setoutModelObserver(OBS::methodToParam(&BaseMeasControllerC::OnSetoutModelChanged), &controller),
      m_measConfigObserver(OBS::methodToParam(&BaseMeasControllerC::OnMeasConfigChanged), &controller),
      m_mapTypeObserver(OBS::methodToParam(&BaseMeasControllerC::OnMapTypeChanged), &controller)
{
    // Only the observers whose subjects exist already are attached here. Those for road settings,
    // measurement settings and quick codes follow in OnInitController, those of the pages in
    // OnControllerActivated.
    m_hostCommandObserver.Attach(ABL::CommandRegistryC::Instance()->GetSubject());
    if (SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel()) {
        m_setoutModelObserver.Attach(model->GetSubject());
    }
    m_mapTypeObserver.Attach(m_pRoadMapHandler->GetMapTypeSubject());
}

BaseMeasControllerDataC::~BaseMeasControllerDataC() = default;

BaseMeasControllerC::BaseMeasControllerC(RoadMapHandlerC* mapHandler)
    : m_pData(std::make_unique<BaseMeasControllerDataC>(*this, mapHandler))
{
}

BaseMeasControllerC::~BaseMeasControllerC() = default;

// StakeChainage and OnActiveDialogClosed report on this subject whether an entered chainage was
// staked.
OBS::SubjectC* BaseMeasControllerC::GetSubject()
{
    return &GetDefinedChainageSubject();
}

RoadMapHandlerC* BaseMeasControllerC::GetRoadMapHandler() const
{
    return m_pData->m_pRoadMapHandler.get();
}

GUI::TabbedDialogC* BaseMeasControllerC::GetTabbedDialog() const
{
    return dynamic_cast<GUI::TabbedDialogC*>(GetDialog(DLG_Stake));
}

// Unlike GetTabbedDialog, this reports a missing dialog through VERIFY. It still returns null
// then, so callers have to test the result.
RoadTabbedDialogC* BaseMeasControllerC::GetRoadDialog() const
{
    auto* const dialog = dynamic_cast<RoadTabbedDialogC*>(GetDialog(DLG_Stake));
    VERIFY(dialog != nullptr);
    return dialog;
}

// Null when the dialog does not exist yet or when what it finds is no DialogC.
GUI::DialogC* BaseMeasControllerC::GetPage(int dialogId) const
{
    const GUI::TabbedDialogC* const dialog = GetTabbedDialog();
    return dialog == nullptr ? nullptr : dynamic_cast<GUI::DialogC*>(dialog->GetPage(dialog->FindPage(dialogId)));
}

bool BaseMeasControllerC::SetModel(GUI::ModelC* model)
{
    auto* const roadModel = dynamic_cast<RoadModelC*>(model);
    ABL::SurveyModelC* const surveyModel = GetSurveyModel();
    if (!VERIFY(roadModel != nullptr && surveyModel != nullptr)) {
        return false;
    }
    // The road model gets its survey model before the base class takes it over. A refusal is
    // reported but does not keep the model from being set.
    VERIFY(roadModel->SetSurveyModel(surveyModel));
    return SelectScopeControllerC::SetModel(roadModel);
}

GMP::RefCountPtrC<RCL::StringlineC> BaseMeasControllerC::GetChainageStringline() const
{
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    // Without a wizard the result is a null pointer, which callers have to expect.
    return VERIFY(wizard != nullptr) ? wizard->GetChainageStringline() : GMP::RefCountPtrC<RCL::StringlineC>();
}

ODM::DbApplicationC::ApplTypeT BaseMeasControllerC::GetApplicationType() const
{
    // Staking and checking the same kind of object share one type: SO_StakeXSlope and
    // SO_CheckXSlope both give 10042. The terrain model appears only as a check. A setout that is
    // not listed is reported and gives 0.
    const auto get = [](int setoutType) {
        switch (setoutType) {
            case SO_StakeStringline:
            case SO_StakeIndividualStringline:
            case SO_CheckStringline:
            case SO_CheckIndividualStringline:
                return 10041;
            case SO_StakeXSlope:
            case SO_CheckXSlope:
                return 10042;
            case SO_StakeSlope:
            case SO_StakeManualSlope:
            case SO_StakeIndividualSlope:
            case SO_CheckSlope:
            case SO_CheckManualSlope:
            case SO_CheckIndividualSlope:
                return 10043;
            case SO_CheckDtm:
                return 10044;
            case SO_StakeLayer:
            case SO_CheckLayer:
                return 10045;
            case SO_StakeCrown:
            case SO_CheckCrown:
                return 10046;
            default:
                VERIFY(!"a setout of roads");
                return 0;
        }
    };
    return static_cast<ODM::DbApplicationC::ApplTypeT>(get(ConfigContainerC::Instance()->GetActiveSetoutType()));
}

// The screen is set up.

void BaseMeasControllerC::OnInitController()
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    // A wizard whose current task id is 0 has no task, and is treated like no wizard at all.
    if (VERIFY(model != nullptr) && (wizard == nullptr || wizard->GetCurrentTaskId() == 0)) {
        model->LoadCfgSetData();  // a task brings its own
    }
    VERIFY(SetModel(ModelManagerC::Instance()->GetModel(MODEL_Road)));
    auto* const dialog = new RoadTabbedDialogC(GetSurveyModel());
    // The dialog must be registered under DLG_Stake before AddMapView and AddChildPages run, as
    // both look it up by that id.
    VERIFY(AddDialog(DLG_Stake, dialog, true));
    dialog->SetTitle(GetDialogTitleStr(dialog->GetId()));
    GSV::GeospatialViewCtrlC* const map = AddMapView();
    if (!VERIFY(map != nullptr)) {
        return;
    }
    if (RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel()) {
        m_pData->m_roadConfigObserver.Attach(settings->GetSubject());
    }
    m_pData->m_measConfigObserver.Attach(GetMeasConfigSubject());
    m_pData->m_quickCodeObserver.Attach(dialog->GetQuickCodeSubject());

    // The handler needs the job and the map control before SetupMap, which works on what it has
    // been given.
    RoadMapHandlerC& handler = *GetRoadMapHandler();
    handler.SetRoadJobDatabase(configs.GetActiveJob());
    handler.SetGsvCtrl(map);
    handler.SetupMap();
    // AddMapView creates the stake view only for stake types, so a check keeps the map's own view.
    if (m_pData->m_pStakeView != nullptr) {
        map->ShowView(GSV::VT_Stake);
    }
    AddChildPages();
    SetFunctionKeys();
    // The method starts once map and pages are there. Its counterpart is the Deactivate in
    // OnControllerClosed.
    if (SetoutMethodI* const method = configs.GetActiveSetoutMethod(); method != nullptr) {
        VERIFY(method->Activate());
    }
    SelectScopeControllerC::OnInitController();
}

GSV::GeospatialViewCtrlC* BaseMeasControllerC::AddMapView()
{
    RoadTabbedDialogC* const dialog = GetRoadDialog();
    if (dialog == nullptr) {
        return nullptr;
    }
    auto* const map = new GSV::GeospatialViewCtrlC;
    map->SetAnswer();  // cut or fill
    AddMapCommands(*map);
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    map->SetMapKind(GetMapKind(true));
    VERIFY(dialog->AddCtrl(map));
    const ABL::SystemStateC& system = *ABL_SystemState();
    if (system.IsSensorActive(ABL::SystemStateC::SK_Opt) && system.HasOption(ABL::SystemStateC::OP_TelescopeCamera)) {
        map->OfferViewType(GSV::VT_Camera);
    }
    constexpr int lastStakeType = 500;  // of all applications
    const int type = configs.GetActiveSetoutType();
    // Checks begin at 501 and get no helper, and neither does a type below 1.
    // CreateStakeViewHelper may also return null, so m_pStakeView has to be tested wherever it is
    // used.
    if (type >= 1 && type <= lastStakeType) {
        m_pData->m_pStakeView.reset(CreateStakeViewHelper(map));
        if (m_pData->m_pStakeView != nullptr) {
            m_pData->m_pStakeView->Init();
        }
    }
    return map;
}

void BaseMeasControllerC::AddMapCommands(GSV::GeospatialViewCtrlC& map) const
{
    RoadMapHandlerC* const handler = GetRoadMapHandler();
    const auto add = [&map](GSV::ContextMenuCommandI* command, const StringC& text, int id) {
        VERIFY(map.AddContextMenuItem(command, text, id));
    };
    add(new SetAsCenterlineCommandC(handler), StringC(TEXTS, CM_SET_AS_CENTRE_LINE_TOK), CM_SetAsCenterline);
    add(new SetAsWorkinglineCommandC(handler), StringC(TEXTS, CM_SET_AS_WORKING_LINE_TOK), CM_SetAsWorkingline);
    add(new SetAsActiveLayerCommandC(handler), StringC(TEXTS, CM_SET_AS_ACTIVE_LAYER_TOK), CM_SetAsActiveLayer);
    add(new StakeIndividualPointCommandC(handler), StringC(TEXTS, CM_STAKE_INDIVIDUAL_POINT_TOK),
        CM_StakeIndividualPoint);
    constexpr int separator = -1;
    // The separator is an entry without a command or text, marked by the id -1.
    add(nullptr, StringC(), separator);
    // This text comes from application 0 instead of TEXTS, as does the title of the tilebay page.
    add(new ClearSelectedLineCommandC(handler), StringC(0, CM_CLEAR_SELECTED_OBJECT_TOK), CM_CLEAR_SELECTION);
}

// Gives id 0 and an empty title for a position outside the range. AddChildPages relies on that 0
// to end its loop.
void BaseMeasControllerC::GetDlgId(unsigned short position, int& id, StringC& title) const
{
    struct PageT {
        int m_iId;
        int m_iApplicationId;
        int m_iToken;
    };
    // The index is the position less POS_FirstDlg, so the rows must stand in the order of the
    // positions, and a new page needs both a row and a position within the range.
    static constexpr PageT pages[] = {
        {BaseMeasDialogC::DLG_General, TEXTS, TT_WP_GENERAL_TOK},
        {BaseMeasDialogC::DLG_Offsets, TEXTS, TT_WP_OFFSETS_TOK},
        {BaseMeasDialogC::DLG_Info, TEXTS, TT_WP_INFO_TOK},
        {DLG_Tilebay, 0, TT_TILEBAY_TOK},
    };
    const bool isThere = position >= POS_FirstDlg && position <= POS_TilebayDlg;
    id = isThere ? pages[position - POS_FirstDlg].m_iId : 0;
    title = isThere ? StringC(pages[position - POS_FirstDlg].m_iApplicationId, pages[position - POS_FirstDlg].m_iToken)
                    : StringC();
}

// Hands a new page to the caller, who passes it on to AddPage. The result is null for an unknown
// id and for a tilebay page that is not available; in the latter case the icon has been set all
// the same.
GUI::DialogC* BaseMeasControllerC::CreateDlg(int id, StringC& icon)
{
    switch (id) {
        case BaseMeasDialogC::DLG_General:
            icon = GetGeneralIcon(ConfigContainerC::Instance()->GetActiveSetoutType());
            return new RoadGeneralMeasDialogC;
        case BaseMeasDialogC::DLG_Offsets:
            icon = GetRoadIcon("TabIcons/offset_$SCALEFACTOR$.png");
            return new RoadOffsetsMeasDialogC;
        case BaseMeasDialogC::DLG_Info:
            icon = GetRoadIcon("TabIcons/info_$SCALEFACTOR$.png");
            return new RoadInfoMeasDialogC;
        case DLG_Tilebay: {
            icon = GetRoadIcon("TabIcons/TilebayPage_$SCALEFACTOR$.png");
            RoadTabbedDialogC* const dialog = GetRoadDialog();
            const ABL::SurveyModelC* const surveyModel = GetSurveyModel();
            // The order matters: the dialog is tested before its tilebay helper is asked. A helper
            // that is not available is a normal case and is therefore not wrapped in VERIFY.
            if (dialog == nullptr || !VERIFY(surveyModel != nullptr) || !dialog->GetTilebayDlgHelper().IsAvailable()) {
                return nullptr;
            }
            GUI::DialogC* const page =
                dialog->GetTilebayDlgHelper().CreatePage(surveyModel->GetDisplayMaskKey(), false);
            VERIFY(page != nullptr);
            return page;
        }
        default:
            return nullptr;
    }
}

// Takes over the page in either case: the dialog has it on success, and it is deleted on failure.
// After false the caller must not touch it again. The tabbed dialog has to exist, which both ways
// into this method check beforehand.
bool BaseMeasControllerC::AddPage(GUI::DialogC* page, int id, const StringC& title, const StringC& icon)
{
    // The id is set before the page is added, since pages are told apart and found again by it.
    page->SetId(id);
    if (VERIFY(GetTabbedDialog()->AddPage(page, title, icon))) {
        return true;
    }
    API::Log(nullptr, 6, "Dialog not added; dialog with given id already exists");
    delete page;
    return false;
}

void BaseMeasControllerC::AddChildPages()
{
    if (GetRoadDialog() == nullptr) {
        return;
    }
    int id = 0;
    StringC title;
    // The comma runs GetDlgId first, which fills id and title, and only then tests the id. The
    // loop thus ends at the first position behind POS_TilebayDlg.
    for (unsigned short position = POS_FirstDlg; GetDlgId(position, id, title), id != 0; ++position) {
        StringC icon;
        // There is no page of codes while the user has that switched off.
        GUI::DialogC* const page = CreateDlg(id, icon);
        if (page != nullptr) {
            AddPage(page, id, title, icon);
        } else {
            // Tilebay is the only page that may be absent. A null for another id means that
            // CreateDlg does not know an id that GetDlgId hands out.
            VERIFY(id == DLG_Tilebay);
        }
    }
    AddDisplayMask();
}

// Used both when the screen is set up and by RebuildDisplayMask. A mask that is switched off, has
// no name or cannot be found simply leaves the page out.
void BaseMeasControllerC::AddDisplayMask()
{
    const RoadConfigModelC* const settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    bool isShown = false;
    // isShown counts only after GetItemVal has succeeded, so it is tested last.
    if (!VERIFY(settings != nullptr) || !VERIFY(settings->GetItemVal(RoadConfigModelC::MI_bShowDisplayMask, isShown)) ||
        !isShown) {
        return;
    }
    ABL::SurveyModelC* const surveyModel = GetSurveyModel();
    const StringC name = settings->GetDisplayMaskName();
    if (name.IsEmpty() || surveyModel == nullptr) {
        return;
    }
    const int key = surveyModel->GetDisplayMaskKey();
    const int mask = ABL::DisplayMasksC::Find(name, key);
    // Masks count from 0, and a negative result means that no mask of this name exists for the
    // key.
    if (mask >= 0) {
        auto* const page = new ABL::DisplayMaskDialogC(mask, 0, surveyModel, key);
        AddPage(page, DLG_DisplayMask, name, page->GetIcon());
    }
}

void BaseMeasControllerC::RebuildDisplayMask()
{
    GUI::TabbedDialogC* const dialog = GetTabbedDialog();
    if (!VERIFY(dialog != nullptr)) {
        return;
    }
    // Removing and adding a page can change which one is in front, so the active index is noted
    // first and set again at the end.
    const int active = dialog->GetActivePage();
    if (const int page = dialog->FindPage(DLG_DisplayMask); page >= 0) {
        VERIFY(dialog->RemovePage(page));
    }
    AddDisplayMask();
    dialog->SetActivePage(active);
}

// It comes up, and closes.

void BaseMeasControllerC::OnControllerActivated()
{
    PrepareActivation();
    if (SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel(); VERIFY(model != nullptr)) {
        model->StoreApplSettings();
    }
    auto* const roadModel = dynamic_cast<RoadModelC*>(GetModel());
    if (!VERIFY(roadModel != nullptr)) {
        return;
    }
    // Paired with DetachMeasurementObserver in OnControllerClosed.
    roadModel->AttachMeasurementObserver();
    // The pages are observed from activation until closing. They were created in OnInitController,
    // so GetPage can find them by now.
    AttachToPage<GeneralMeasDialogC>(m_pData->m_generalPageObserver, GetPage(BaseMeasDialogC::DLG_General));
    AttachToPage<OffsetsMeasDialogC>(m_pData->m_offsetsPageObserver, GetPage(BaseMeasDialogC::DLG_Offsets));
    RetrieveOrientationPoints();
    SelectScopeControllerC::OnControllerActivated();
}

void BaseMeasControllerC::OnControllerClosed(int exitCode)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel();
    if (!VERIFY(settings != nullptr)) {
        return;
    }
    // The pages are disconnected first, so that what changes during closing no longer arrives as
    // an entry of the user.
    m_pData->m_generalPageObserver.Detach();
    m_pData->m_offsetsPageObserver.Detach();
    BeepNearPoint(false, 0);
    if (auto* const roadModel = dynamic_cast<RoadModelC*>(GetModel())) {
        roadModel->DetachMeasurementObserver();
    }
    // This has to come before StoreSetoutData below. Otherwise the values for a peg beside the
    // catch point would be stored as those of the task.
    if (m_pData->m_cpsControl.IsOffsetPointState()) {
        m_pData->m_cpsControl.Reset();  // the task keeps the chainage that the user has chosen
    }
    if (SetoutMethodI* const method = configs.GetActiveSetoutMethod()) {
        method->Deactivate();
    }
    SelectScopeControllerC::OnControllerClosed(exitCode);
    if (const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel(); VERIFY(wizard != nullptr)) {
        wizard->StoreSetoutData();
    }
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return;
    }
    // Counterpart of LoadCfgSetData in OnInitController. It also runs when a task had brought its
    // own values.
    model->StoreCfgSetData();
    StoreSettings();
}

// Uses the setout model and the road settings without testing them. OnControllerClosed has checked
// both before it calls this.
void BaseMeasControllerC::StoreSettings() const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const ODM::DbApplicationRefC application = configs.GetActiveSetoutModel()->GetDbApplication();
    // While the setout has no application in the database, there is nothing to store the settings
    // with, and they are left out.
    if (!application.IsNull()) {
        configs.GetActiveRoadConfigModel()->Store(ABL::GetMeasurementJob(), application);
    }
}

}  // namespace WP
