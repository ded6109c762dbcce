/*
 * Runs the results screen: a tabbed dialog with a page of values and a page for the colour scale,
 * together with a map that has its own menu. OnInitController builds pages, map and menu;
 * OnControllerActivated then attaches to the model and draws everything again whenever the screen
 * comes up. Observers carry selection and view events of the map, and changes of the reference or
 * its layer in the model, to the handlers of this class. The application model must be set before
 * initialisation, since the pages and the map read their settings from it.
 */
#include "PCC_ResultsController.h"

#include "ABLEx_GsvTool.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_CommandRegistry.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Application.h"
#include "GUI_Message.h"
#include "GUI_Resource.h"
#include "GUI_TabbedDialog.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_Canvas.h"
#include "PCC_ColorScaleCtrl.h"
#include "PCC_ColorScalePage.h"
#include "PCC_PointNewController.h"
#include "PCC_Reference.h"
#include "PCC_ReferenceSource.h"
#include "PCC_ReferenceSurveyPage.h"
#include "PCC_ResultsCommands.h"
#include "PCC_ScanSelection.h"
#include "PCC_Tokens.h"
#include "PCC_TurnToCloudPointCommand.h"

namespace PCC {

namespace {

// Indices for GetPage and SetActivePage, so they have to follow the order of the AddPage calls in
// CreatePages.
enum PageT { PG_Values = 0, PG_ColorScale = 1 };

// Entries of the cloud source.
constexpr int CLOUD_SCAN_MEASURED = 2;
constexpr int CLOUD_SCAN_SELECTED = 3;

void MarkScans(const std::vector<unsigned>& ids, bool select)
{
    ScanSelectionCommand command;
    command.m_scanIds = ids;
    command.m_bSelect = select;
    command.Execute();
}

}  // namespace

ResultsController::ResultsController() : m_canvas(std::make_unique<Canvas>()) {}

// Defined here because the header only declares Canvas and GeospatialViewCtrlC, and unique_ptr
// needs the complete types to delete them.
ResultsController::~ResultsController() = default;

bool ResultsController::SetModel(GUI::ModelC* model)
{
    // Refuses null and any other kind of model before the base class gets it. The static_cast in
    // GetAppModel relies on this check.
    return VERIFY(dynamic_cast<AppModel*>(model) != nullptr) && TabbedControllerC::SetModel(model);
}

AppModel* ResultsController::GetAppModel() const
{
    return static_cast<AppModel*>(GetModel());
}

ReferenceI* ResultsController::GetReference() const
{
    const AppModel* model = GetAppModel();
    return VERIFY(model != nullptr) ? model->GetReference() : nullptr;
}

ReferenceSurveyPage* ResultsController::GetValuesPage() const
{
    return dynamic_cast<ReferenceSurveyPage*>(GetPage(PG_Values));
}

ColorScalePage* ResultsController::GetColorScalePage() const
{
    return dynamic_cast<ColorScalePage*>(GetPage(PG_ColorScale));
}

bool ResultsController::HasResultsOrMesh() const
{
    // Decides in ConfirmClose and OnF1Pressed which question is asked. A reference mesh counts
    // even before anything has been compared with it.
    return GetAppModel()->HasCompleteResults() || !GetAppModel()->IsItemEmpty(AppModel::MI_ReferenceTotalTriangles);
}

void ResultsController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_RESULTS_COMP_TOK));
    // Has to come first, because it creates the map to which the canvas is attached below. If it
    // gives up early for want of a model, there is no map and the canvas stays unattached.
    CreatePages();
    SetFunctionKeys();
    if (m_gsv != nullptr) {
        m_canvas->Attach(m_gsv.get());
        m_canvas->AddLayer(CanvasLayer(m_gsv->GetAppDataManager(), "Proj", false));
    }
    TabbedControllerC::OnInitController();
}

void ResultsController::CreatePages()
{
    if (!VERIFY(m_gsv == nullptr) || !VERIFY(GetAppModel() != nullptr)) {
        return;
    }
    const auto getIcon = [](const char* name) { return GUI::GetAppResourceUrl(AT_AppId, name); };

    GetTabbedDialog()->SetHelpId(150044);
    auto* values = new ReferenceSurveyPage(*GetAppModel()->GetConfigModel());
    values->SetModel(GetModel());
    if (!AddPage(values, StringC(AT_AppId, P_PCC_PRJ_DISTANCE_TOK),
                 getIcon("TabIcons/SurveyProjection_$SCALEFACTOR$.png"))) {
        // An accepted page belongs to the dialog; a refused one is still ours to delete.
        delete values;
    }
    auto* colorScale = new ColorScalePage;
    if (!AddPage(colorScale, StringC(AT_AppId, TT_PCC_CFG_COLOR_SCALE_TOK),
                 getIcon("TabIcons/ColorScale_$SCALEFACTOR$.png"))) {
        delete colorScale;
    }
    m_gsv = std::make_unique<GSV::GeospatialViewCtrlC>();
    ConfigureMap();
    // The dialog gets a plain pointer, while m_gsv keeps the map for the use of the other methods.
    GetTabbedDialog()->AddCtrl(m_gsv.get());
    // Attached only after ConfigureMap, so that setting up the selection and the views doesn't
    // reach the handlers.
    m_showObserver.Attach(m_gsv->GetShownSubject());
    m_selectionObserver.Attach(m_gsv->GetSelection()->GetSubject());
}

void ResultsController::ConfigureMap()
{
    if (ABL_SystemState()->HasOption(ABL::SystemStateC::OP_OverviewCamera)) {
        m_gsv->OfferViewType(GSV::VT_Camera);
    }
    m_gsv->OfferViewType(GSV::VT_Orbital);
    m_gsv->OfferViewType(GSV::VT_Navigation);
    UpdateMapContent();
    m_gsv->GetSelection()->SetMultiSelectionMode(true);
    // The selected OT_Ifc objects are what UseAsReferenceCommand counts and converts; without that
    // type its menu entry could not be used.
    m_gsv->GetSelection()->SetSelectableTypes({GSV::OT_Point, GSV::OT_AppData, GSV::OT_Ifc});
    AddContextMenuItems();
    m_gsv->SetJob(GetAppModel()->m_JobHelper.GetRef());
}

void ResultsController::UpdateMapContent()
{
    const AppModel& model = *GetAppModel();
    // Starts from an unrestricted map, because this runs again for each new reference. Otherwise
    // the layer and design job of a former road would remain in force for a mesh, for example.
    m_gsv->ShowAllObjects();
    m_gsv->SetLayerIds({});
    m_gsv->SetDesignJobs({});

    const int referenceSource = model.GetReferenceSource();
    // Stays 0 when the model has no layer, and then no design job is set.
    unsigned layerId = 0;
    model.GetItemVal(AppModel::MI_ReferenceRoadLayerId, layerId);
    if (referenceSource == RS_Dtm) {
        m_gsv->SetObjectTypes({GSV::OT_Point, GSV::OT_Line, GSV::OT_Area, GSV::OT_RoadElement, GSV::OT_AppData});
    }
    // Scans take precedence over a layer id. With a tunnel layer of id 7, the other branch shows
    // the tunnel job database with layer 7 alone; every other source with a layer id uses the road
    // job.
    if (referenceSource == RS_ScanMeas || referenceSource == RS_ScanSelect) {
        MarkScans(model.m_Settings.m_ReferenceScanIds, true);
    } else if (layerId > 0) {
        const auto mode =
            referenceSource == RS_TunnelLayer ? ABL::AppSystemInfoC::JM_TunnelJob : ABL::AppSystemInfoC::JM_RoadJob;
        m_gsv->SetDesignJobs({ABL::AppSystemInfoC::Instance()->GetJobDatabase(mode)});
        m_gsv->SetLayerIds({layerId});
    }
    // The raw scans would cover the coloured points, also where they are the reference as well.
    unsigned char cloudSource = 0;
    model.GetItemVal(AppModel::MI_PointCloudSource, cloudSource);
    if (cloudSource == CLOUD_SCAN_MEASURED || cloudSource == CLOUD_SCAN_SELECTED) {
        // Must come after the marking of the reference scans. With reference scans 4 and 5 and
        // cloud scan 5, only 4 stays marked.
        MarkScans(model.m_Settings.m_CloudScanIds, false);
    }
}

void ResultsController::AddContextMenuItems()
{
    ABLEx::GsvTool menu(m_gsv.get());
    const auto addOwn = [&](GSV::ContextMenuCommandI* command, const StringC& text, int id) {
        // A command that the menu doesn't take is deleted here; otherwise the menu keeps it.
        if (!menu.AddPlainItem(command, text, id)) {
            delete command;
        }
    };
    menu.AddItem(1010, StringC(0, CM_TURN_TO_HERE_TOK));
    AddTurnToPoint(*m_gsv, GetModel());
    menu.AddSeparator();
    menu.AddItem(1015, StringC(0, HT_StakeLine));
    addOwn(new StorePointCommand(*this), StringC(AT_AppId, CM_PCC_STORE_TOK), 773);
    menu.AddStandardItems(1);
    addOwn(new MyClearSelectedObjectCommand, StringC(0, CM_CLEAR_SELECTED_OBJECT_TOK), 1021);
    menu.AddSeparator();
    addOwn(new MyClearSelectedObjectsCommand, StringC(0, CM_CLEAR_SELECTED_OBJECTS_TOK), 1022);
    menu.AddSeparator();
    // The CanExecute methods of these three follow the steps of picking: start when no triangle is
    // chosen, use once one is tapped, and clear during picking or while one is in place.
    addOwn(new SelectTriangleLauncherCommand(*this), StringC(AT_AppId, CM_PCC_MESH_TRIANGLE_SELECT_TOK), 774);
    addOwn(new SelectTriangleUseCommand(*this), StringC(AT_AppId, CM_PCC_MESH_TRIANGLE_USE_TOK), 775);
    addOwn(new SelectTriangleClearCommand(*this), StringC(AT_AppId, CM_PCC_MESH_TRIANGLE_UNSELECT_TOK), 776);
    menu.AddSeparator();
    addOwn(new DefineNewReferenceCommand(*this), StringC(AT_AppId, CM_PCC_DEFINE_REFERENCE_TOK), 771);
    addOwn(new UseAsReferenceCommand(*this), StringC(AT_AppId, CM_PCC_USE_AS_REF_TOK), 772);
}

void ResultsController::StorePoint()
{
    // Created at the first use and kept; later calls activate the same controller again.
    if (GetController(CTL_StorePoint) == nullptr) {
        auto controller = std::make_unique<PointNewController>(GetAppModel());
        AddController(CTL_StorePoint, std::move(controller));
    }
    // OnActiveControllerClosed shows the keys again when the new-point screen is left, unless the
    // whole application quits.
    ShowOwnKeys(false);
    VERIFY(SetActiveController(CTL_StorePoint, IsActive()));
}

void ResultsController::OnControllerActivated()
{
    AppModel* model = GetAppModel();
    if (!VERIFY(model != nullptr) || !VERIFY(GetColorScalePage() != nullptr)) {
        return;
    }
    // Attached at activation and detached in OnControllerClosed, so that a closed screen no longer
    // reacts to the model.
    m_referenceObserver.Attach(model->GetItemSubject(AppModel::MI_Reference));
    m_layerObserver.Attach(model->GetItemSubject(AppModel::MI_ReferenceRoadLayerId));
    GetColorScalePage()->GetColorScaleCtrl()->SetColorScale(model->GetConfigModel()->m_ColorScale);
    RecalculateStats();
    DrawAgain();
    // Fits the map to the whole comparison only while no view is recorded as shown. After that,
    // coming back leaves the part of the map that the user has chosen.
    if (m_shownViews.empty()) {
        ShowWhole();
    }
    TabbedControllerC::OnControllerActivated();
}

/// A look at other screens leaves as it was what the user has tapped.
void ResultsController::DrawAgain()
{
    GSV::SelectionC& selection = *m_gsv->GetSelection();
    // A copy, like the keys below, because DrawAll forgets the selection and what was looked at.
    // All of it must be read before that call.
    const AppModel::CurrentPointT looked = GetAppModel()->m_CurrentPoint;
    const GSV::ObjectKeyC jobPoint = selection.GetItem(GSV::OT_Point, 0).GetKey();
    GSV::ObjectVecT elements;
    for (unsigned i = 0; i < selection.GetCount(GSV::OT_Ifc); ++i) {
        elements.push_back(selection.GetItem(GSV::OT_Ifc, i).GetKey());
    }
    DrawAll();
    if (looked.m_pCloud != nullptr) {
        // A cloud point is found again by its cloud and index, and goes before a job point. A job
        // point is tapped only if it is the one that was looked at: with m_iMapItem 17, the
        // selected point must have id 17.
        TapAgain(looked.m_pCloud, looked.m_iPointIndex);
    } else if (looked.m_iMapItem == static_cast<int>(jobPoint.id)) {
        selection.Tap(jobPoint);
    }
    for (const GSV::ObjectKeyC& element : elements) {
        selection.Tap(element);
    }
}

void ResultsController::OnControllerClosed(int exitCode)
{
    TabbedControllerC::OnControllerClosed(exitCode);
    m_referenceObserver.Detach();
    m_layerObserver.Detach();
}

void ResultsController::OnActiveControllerClosed(int id, int exitCode)
{
    // Quitting is passed on with the same exit code, so one request closes the new-point screen
    // and this one.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    if (id == CTL_StorePoint) {
        // Any other exit leaves the current point as it is, so it can still be stored.
        if (exitCode == EC_KEY_CONT) {
            ForgetCurrentPoint();  // it is a measured one now
        }
        ShowOwnKeys(true);
    }
}

bool ResultsController::ConfirmClose(bool leaving)
{
    // Asks only when something would be lost by leaving; in all other cases the base class
    // decides.
    return leaving && HasResultsOrMesh() ? GUI::Ask(8002, StringC(AT_AppId, M_PCC_CONFIRM_EXIT_COMP_TOK))
                                         : TabbedControllerC::ConfirmClose(leaving);
}

void ResultsController::OnModelItemChanged(int itemId, int)
{
    // The layer of a road or tunnel is told after the reference.
    if (!GetAppModel()->IsItemEmpty(itemId) && m_gsv != nullptr) {
        UpdateMapContent();
    }
}

void ResultsController::SetFunctionKeys()
{
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F5, StringC(AT_AppId, K_PCC_SCREEN_SHOT_TOK));
    SetKey(SHIFT_F2, StringC(0, HT_View));
    RefreshKeys();
}

void ResultsController::OpenValuesPage()
{
    SetActivePage(PG_Values);
}

/// The new point's screen would take them over.
void ResultsController::ShowOwnKeys(bool show)
{
    for (const int key : {1, 2, 3, 4, 7}) {
        ShowKey(key, show);
    }
    RefreshKeys();
}

void ResultsController::OnF1Pressed()
{
    // With results the application asks, as it does for every other way out, and they stay in view meanwhile.
    if (HasResultsOrMesh() || GUI::Ask(8001, StringC(AT_AppId, M_PCC_CONFIRM_EXIT_APP_TOK))) {
        GetApplication()->Close(EC_KEY_QUIT);
    }
}

void ResultsController::OnF5Pressed()
{
    constexpr int screenShot = 48;
    if (!ABL::CommandRegistryC::Instance()->Execute(screenShot)) {
        // A failed screenshot is only logged; the user gets no message.
        API::Log("PCC_Tessellon", 6, "Factory not available");
    }
}

void ResultsController::OnSHF2Pressed()
{
    m_gsv->ZoomAll();
}

}  // namespace PCC
