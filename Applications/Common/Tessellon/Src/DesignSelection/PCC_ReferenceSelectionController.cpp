/*
 * Lets the user choose in menus what the comparison refers to, and opens the screen that provides
 * it. A confirmed entry is first stored as reference source in the application model, then
 * StartController creates the matching screen and gives it that model. When the screen closes with
 * Continue, scans or points are read into a new surface, while other screens have done their work
 * already; success closes this controller too. Design layers and terrain models make a detour
 * through the job screen until a fitting job is open. Leaving without Continue brings the earlier
 * comparison back.
 */
#include "PCC_ReferenceSelectionController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_JobSpaceController.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUIEx_RadioButtonMenuDialog.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "IO_Path.h"
#include "PCC_AppModel.h"
#include "PCC_ConeBuilderController.h"
#include "PCC_CylinderBuilderController.h"
#include "PCC_DesignDtmController.h"
#include "PCC_DesignIfcController.h"
#include "PCC_DesignLayerController.h"
#include "PCC_ImportScreen.h"
#include "PCC_JobSpaceController.h"
#include "PCC_PlaneBuilderController.h"
#include "PCC_PointManagementController.h"
#include "PCC_ProgressCounter.h"
#include "PCC_ProgressDialog.h"
#include "PCC_ScanManagementController.h"
#include "PCC_ScanMeasController.h"
#include "PCC_Surface.h"
#include "PCC_SurfaceImporterController.h"
#include "PCC_Tokens.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_Sensor.h"

#include <new>

namespace PCC {
namespace {

using JobC = ABL::AppSystemInfoC;

constexpr const char* CHANNEL = "PCC_Tessellon";
// Given to the point screen as its limit and checked again in CreateSurfaceFromPoints, so both
// have to use this one constant.
constexpr unsigned MINIMUM_POINT_COUNT = 3;

bool IsJobOpen(JobC::JobModeT mode)
{
    return JobC::Instance()->GetJobDatabase(mode) != nullptr;
}

/// The job whose scans and points are offered. One that is its own control job has marks.
int GetDataJobKind()
{
    // The data job counts only if it is open and isn't the measurement job itself. When both are
    // the same database the answer is JM_MeasJob, and callers that compare with it then treat the
    // scan ids as those of the measurement job.
    const auto* const control = JobC::Instance()->GetJobDatabase(JobC::JM_DataJob);
    return control != nullptr && control != ABL::GetMeasurementJob() ? JobC::JM_DataJob : JobC::JM_MeasJob;
}

/// Of the design, which isn't always that of the points to compare.
StringC GetTitleWithJob(int token)
{
    return StringC(AT_AppId, token) + L": " +
           JobC::Instance()->GetJobName(static_cast<JobC::JobModeT>(GetDataJobKind()));
}

/// False when the user cancelled or memory ran out, which the user has been
/// told then.
template <class ReadT>
bool ReadWithProgress(std::size_t total, ReadT read)
{
    constexpr unsigned notEnoughMemory = 8006;

    ProgressDialog dialog;
    dialog.Show();
    ProgressCounter progress(&dialog);
    progress.Init(total);
    // Only lack of memory is handled here, since large scans can bring it about; other exceptions
    // pass through. A cancel is no exception: read returns false by itself, and no message
    // follows.
    try {
        return read(progress);
    } catch (const std::bad_alloc& error) {
        API::Log(CHANNEL, 4, "Error: %s", error.what());
        // The message must not compete with the progress dialog, which would otherwise stay up
        // until the end of this function.
        dialog.Hide();
        GUI::Tell(notEnoughMemory, StringC(AT_AppId, M_PCC_ERR_NO_ENOUGH_RAM_FOR_CLOUD_TOK));
        return false;
    }
}

}  // namespace

AppModel* ReferenceSelectionController::GetAppModel() const
{
    auto* appModel = dynamic_cast<AppModel*>(GetModel());
    VERIFY(appModel != nullptr);
    return appModel;
}

void ReferenceSelectionController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_REF_TOK));
    ShowMainMenu();
    ControllerC::OnInitController();
}

void ReferenceSelectionController::OnControllerActivated()
{
    ControllerC::OnControllerActivated();
    AppModel* appModel = GetAppModel();
    if (appModel == nullptr) {
        return;
    }
    const unsigned char source = appModel->GetReferenceSource();
    // Coming back from a screen opened here is no new start. Without this return, KeepComparison
    // would run again in the middle of a choice, and OnControllerClosed could bring back something
    // other than what was there at the beginning.
    if (IsReturning()) {
        return;
    }
    appModel->KeepComparison();
    // The main menu is in place since OnInitController; with a primitive as the last source its
    // submenu is opened on top at once. The range includes RS_Primitive, which is stored when the
    // user picked the group but no shape yet.
    if (source >= RS_Primitive && source <= RS_LastPrimitive) {
        ShowPrimitiveMenu();
    }
}

void ReferenceSelectionController::OnControllerClosed(int exitCode)
{
    if (exitCode == EC_KEY_CONT) {
        // Menus are created when first shown, so a submenu that was never opened gives null here
        // and is skipped. Choices are stored only on Continue; leaving in another way keeps the
        // stored ones and undoes the change of the comparison instead.
        for (const int id : {DLG_MainMenu, DLG_SubMenuPrimitive, DLG_SubMenuDesign}) {
            if (auto* menu = dynamic_cast<GUIEx::RadioButtonMenuDialog*>(GetDialog(id))) {
                menu->StoreSelection();
            }
        }
    } else if (AppModel* appModel = GetAppModel()) {
        appModel->BringBackComparison();
    }
    ControllerC::OnControllerClosed(exitCode);
}

void ReferenceSelectionController::OnActiveDialogClosed(int dialogId, int exitCode)
{
    // Escape in a submenu leads one step back to the main menu and doesn't leave the screen.
    if (dialogId != DLG_MainMenu && exitCode == EC_KEY_ESC) {
        VERIFY(SetActiveDialog(DLG_MainMenu, IsActive()));
    }
}

void ReferenceSelectionController::ShowMenu(const MenuT& menu, OBS::ObserverC& observer)
{
    // A menu is built once and only brought to the front after that. Title, entries and observer
    // of a later call for the same id are therefore ignored, and the observer is never attached
    // twice.
    if (GetDialog(menu.m_iId) == nullptr) {
        auto* dialog = new GUIEx::RadioButtonMenuDialog(false);
        dialog->SetHelpId(menu.m_iHelp);
        if (menu.m_iTitle >= 0) {
            dialog->SetTitle(StringC(AT_AppId, menu.m_iTitle));
        }
        dialog->SetText(StringC(AT_AppId, menu.m_iQuestion));
        for (const auto& [source, token] : menu.m_entries) {
            // The reference source serves as the id of the item, so the event handlers get it back
            // as itemId and can store it in the model unchanged.
            dialog->AddItem(StringC(AT_AppId, token), source);
        }
        dialog->SetPersistence(menu.m_iArchive, AT_AppId, false);
        // The controller owns the dialog only after AddDialog succeeds. The observer is attached
        // after that, so it is never tied to a dialog that is deleted here.
        if (!VERIFY(AddDialog(menu.m_iId, dialog))) {
            delete dialog;
            return;
        }
        observer.Attach(&dialog->m_selectionSubject);
    }
    VERIFY(SetActiveDialog(menu.m_iId, IsActive()));
}

void ReferenceSelectionController::ShowMainMenu()
{
    // The title -1 makes ShowMenu set none. Each of the three menus has an archive number of its
    // own, here 100, so that their remembered choices stay apart.
    MenuT menu{DLG_MainMenu,
               150038,
               -1,
               L_PCC_REF_SRC_TOK,
               100,
               {{RS_ScanSelect, P_PCC_REF_SRC_SCAN_SELECT_TOK},
                {RS_JobPoints, P_PCC_REF_SRC_JVQPOINTS_TOK},
                {RS_File, P_PCC_REF_SRC_FILE_TOK},
                {RS_Primitive, P_PCC_REF_SRC_PRIMITIVE_TOK},
                {RS_DesignData, P_PCC_REF_SRC_DESIGN_DATA_TOK}}};
    if (TPI::SensorC::Instance()->IsDeviceAvailable(TPI::InstrumentInfoC::DC_Scanning)) {
        menu.m_entries.insert(menu.m_entries.begin(), {RS_ScanMeas, P_PCC_REF_SRC_SCAN_MEAS_TOK});
    }
    ShowMenu(menu, m_mainMenuObserver);
}

void ReferenceSelectionController::ShowPrimitiveMenu()
{
    ShowMenu({DLG_SubMenuPrimitive,
              150041,
              T_PCC_REF_PRIMITIVE_TOK,
              L_PCC_REF_SRC_PRIM_TOK,
              101,
              {{RS_PlaneHz, P_PCC_REF_SRC_PRIM_PLANEHZ_TOK},
               {RS_PlaneVt, P_PCC_REF_SRC_PRIM_PLANEVT_TOK},
               {RS_Plane, P_PCC_REF_SRC_PRIM_PLANE_TOK},
               {RS_Cylinder, P_PCC_REF_SRC_PRIM_CYLINDER_TOK},
               {RS_Cone, P_PCC_REF_SRC_PRIM_CONE_TOK}}},
             m_subMenuObserver);
}

void ReferenceSelectionController::ShowDesignMenu()
{
    ShowMenu({DLG_SubMenuDesign,
              150039,
              T_PCC_REF_CHOOSE_DESIGN_DATA_TOK,
              L_PCC_REF_SRC_DESIGN_TOK,
              112,
              {{RS_RoadLayer, P_PCC_REF_SRC_DESIGN_DATA_ROAD_TOK},
               {RS_TunnelLayer, P_PCC_REF_SRC_DESIGN_DATA_TUNNEL_TOK},
               {RS_Ifc, P_PCC_REF_SRC_DESIGN_DATA_IFC_TOK},
               {RS_Dtm, P_PCC_REF_SRC_DESIGN_DATA_DTM_TOK}}},
             m_subMenuObserver);
}

void ReferenceSelectionController::OnMainMenuEvent(int eventCode, int itemId)
{
    AppModel* appModel = GetAppModel();
    if (eventCode != GUIEx::RadioButtonMenuDialog::EV_Confirmed || appModel == nullptr) {
        return;
    }
    // Stored before any screen starts, because the screens read it; PlaneBuilderController, for
    // one, decides by it which plane to build. For the primitive and design groups it is only a
    // placeholder until the submenu stores the exact source.
    appModel->SetReferenceSource(static_cast<unsigned char>(itemId));
    switch (itemId) {
        case RS_ScanMeas:
            return StartController(CTL_ScanMeas);
        case RS_ScanSelect:
            // The remembered ids belong to the measurement job. They are used to select scans only
            // when that job is the one offered; in another job the same numbers would mean other
            // scans.
            if (!appModel->m_Settings.m_ReferenceScanIds.empty() && GetDataJobKind() == JobC::JM_MeasJob) {
                ApplyScanSelection(appModel->m_Settings.m_ReferenceScanIds);
            }
            return StartController(CTL_ScanManagement);
        case RS_JobPoints:
            return StartController(CTL_PointManagement);
        case RS_Primitive:
            return ShowPrimitiveMenu();
        case RS_File:
            return StartController(CTL_SurfaceImport);
        case RS_DesignData:
            return ShowDesignMenu();
        default:
            VERIFY(!"a source of the main menu");
    }
}

void ReferenceSelectionController::OnSubMenuEvent(int eventCode, int itemId)
{
    AppModel* appModel = GetAppModel();
    if (eventCode != GUIEx::RadioButtonMenuDialog::EV_Confirmed || appModel == nullptr) {
        return;
    }
    // Both submenus report here, so the sources of both have to be different from each other. The
    // value replaces that of the group which the main menu stored.
    appModel->SetReferenceSource(static_cast<unsigned char>(itemId));
    switch (itemId) {
        case RS_PlaneHz:
        case RS_PlaneVt:
        case RS_Plane:
            return StartController(CTL_PlaneBuilder);
        case RS_Cylinder:
            return StartController(CTL_CylinderBuilder);
        case RS_Cone:
            return StartController(CTL_ConeBuilder);
        case RS_Ifc:
            return StartController(CTL_DesignIfc);
        case RS_RoadLayer:
        case RS_TunnelLayer:
            // The layer screen serves roads and tunnels alike, and the design type tells them
            // apart. A terrain model has a screen of its own and goes without it.
            VERIFY(appModel->SetItemVal(AppModel::MI_DesignType, static_cast<unsigned>(itemId)));
            return StartDesign(itemId);
        case RS_Dtm:
            return StartDesign(itemId);
        default:
            VERIFY(!"a source of a submenu");
    }
}

/// First the job that the design lies in, when it isn't open or has another grid.
void ReferenceSelectionController::StartDesign(int source)
{
    // Whether the job is open is asked before whether it fits, so each case gets its own message.
    // Both lead to the job screen, and OnActiveControllerClosed calls this method again after
    // Continue there. A user who picks an unfit job is thus told so and sent back, until a job
    // fits or the job screen is left in another way.
    const JobC::JobModeT mode = GetDesignJobMode(source);
    if (!IsJobOpen(mode)) {
        GUI::ShowHostMessage(HT_DesignJobNotOpen);
        StartController(CTL_DesignJob);
    } else if (!ABL::DoesJobFit(mode)) {
        GUI::Tell(8021, GUI::FormatText(AT_AppId, M_PCC_DESIGN_UNFIT_TOK, JobC::Instance()->GetJobName(mode),
                                        JobC::Instance()->GetJobName(JobC::JM_MeasJob)));
        StartController(CTL_DesignJob);
    } else {
        StartController(source == RS_Dtm ? CTL_DesignDtm : CTL_DesignLayer);
    }
}

int ReferenceSelectionController::GetReferenceSource() const
{
    unsigned char source = 0;
    GetAppModel()->GetItemVal(AppModel::MI_ReferenceSource, source);
    return source;
}

// Any source but a road or a tunnel gets the terrain page, so a new kind of design job needs a
// case here.
int ReferenceSelectionController::GetDesignJobPage() const
{
    const int source = GetReferenceSource();
    return source == RS_RoadLayer     ? JobSpaceController::PK_Road
           : source == RS_TunnelLayer ? JobSpaceController::PK_Tunnel
                                      : JobSpaceController::PK_Dtm;
}

std::unique_ptr<GUI::ControllerC> ReferenceSelectionController::CreateController(int controllerId) const
{
    switch (controllerId) {
        case CTL_ScanMeas:
            return std::make_unique<ScanMeasController>();
        case CTL_ScanManagement: {
            auto controller = std::make_unique<ScanManagementController>(GetDataJobKind());
            controller->SetTitle(GetTitleWithJob(T_PCC_SELECT_SCANS_TOK));
            return controller;
        }
        case CTL_PointManagement: {
            auto controller = std::make_unique<PointManagementController>(GetDataJobKind());
            controller->SetTitle(GetTitleWithJob(T_PCC_SELECT_POINTS_TOK));
            controller->SetMinimumPointCount(MINIMUM_POINT_COUNT);
            return controller;
        }
        case CTL_PlaneBuilder:
            return std::make_unique<PlaneBuilderController>();
        case CTL_CylinderBuilder:
            return std::make_unique<CylinderBuilderController>();
        case CTL_ConeBuilder:
            return std::make_unique<ConeBuilderController>();
        case CTL_SurfaceImport:
            return std::make_unique<SurfaceImporterController>();
        case CTL_DesignLayer:
            return std::make_unique<DesignLayerController>();
        case CTL_DesignDtm:
            return std::make_unique<DesignDtmController>();
        case CTL_DesignIfc:
            return std::make_unique<DesignIfcController>();
        default:
            // Meant for CTL_DesignJob, but it takes every id without a case above. A new screen
            // that is forgotten in this switch would open the job screen.
            return std::make_unique<JobSpaceController>(GetDesignJobPage());
    }
}

void ReferenceSelectionController::StartController(int controllerId)
{
    std::unique_ptr<GUI::ControllerC> controller = CreateController(controllerId);
    // The host's screens of job data have models of their own.
    if (controller->GetModel() == nullptr) {
        // Done before Open, since a screen may ask the model for the reference source while it
        // sets up its inputs.
        VERIFY(controller->SetModel(GetModel()));
    }
    Open(controllerId, std::move(controller));
}

void ReferenceSelectionController::OnActiveControllerClosed(int controllerId, int exitCode)
{
    if (exitCode == EC_KEY_QUIT) {
        // Quit is passed on at once, so the whole chain of screens closes and no reference is made
        // from the one that was left.
        Close(EC_KEY_QUIT);
        return;
    }
    if (exitCode == EC_CHOOSE_JOB) {
        // The design screen that asked for another job is finished first, then the job screen
        // takes its place. The return keeps the base class from handling the same closing twice.
        ControllerC::OnActiveControllerClosed(controllerId, exitCode);
        StartController(CTL_DesignJob);
        return;
    }
    if (controllerId == CTL_DesignJob) {
        const JobC::JobModeT mode = GetDesignJobMode(GetReferenceSource());
        // After Continue, StartDesign checks the chosen job again. After any other exit it runs
        // only if a fitting job is open, for example when the user came from the design screen to
        // change the job and then thought better of it. Otherwise the menu stays, which also ends
        // the round between message and job screen.
        if (exitCode == EC_KEY_CONT || (IsJobOpen(mode) && ABL::DoesJobFit(mode))) {  // else there is no page to go to
            StartDesign(GetReferenceSource());
        }
    } else if (exitCode == EC_KEY_CONT && HasMadeReference(controllerId)) {
        // Reached only when the reference exists. If reading was cancelled or gave no points, this
        // controller stays open and the user can choose again.
        Close(EC_KEY_CONT);
    }
    ControllerC::OnActiveControllerClosed(controllerId, exitCode);
}

bool ReferenceSelectionController::HasMadeReference(int controllerId)
{
    // The kind of screen decides, not its id. This runs before the base class handles the closing,
    // while the screen can still be asked for its selection.
    const GUI::ControllerC* controller = GetController(controllerId);
    if (const auto* measuring = dynamic_cast<const ScanMeasController*>(controller)) {
        // Newly measured scans always lie in the measurement job, whereas the selection screen
        // below may have offered those of the data job.
        return CreateSurfaceFromScans(measuring->GetScanSelection(), JobC::JM_MeasJob);
    }
    if (const auto* scans = dynamic_cast<const ScanManagementController*>(controller)) {
        return CreateSurfaceFromScans(scans->GetScanSelection(), GetDataJobKind());
    }
    if (const auto* points = dynamic_cast<const PointManagementController*>(controller)) {
        return CreateSurfaceFromPoints(points->GetPointList());
    }
    // The remaining screens make their reference before they close with Continue. A builder, for
    // example, closes that way only after its BuildReference returned true.
    return true;
}

bool ReferenceSelectionController::CreateSurfaceFromScans(ScanSelection selection, int jobKind)
{
    AppModel* appModel = GetAppModel();
    // The selection is a copy, so scans can be taken out of it here. Its point count is looked at
    // only afterwards, which makes a selection of nothing but unreadable scans end here with the
    // old reference untouched.
    ImportScreen::ShowUnreadable(selection.RemoveUnreadable());
    if (selection.TotalPointCount == 0 || appModel == nullptr) {
        return false;
    }
    auto surface = std::make_unique<Surface>();
    const bool isRead = ReadWithProgress(selection.TotalPointCount, [&](ProgressCounter& progress) {
        for (const auto& scan : selection.Scans) {
            const bool isWhole = surface->AddPointsFromScan(
                IO::Path::Combine(scan->GetScanDataFilePath(), scan->GetScanDataFileName()), &progress);
            // The position is the number of points read so far: after scans of 1000 and 500 points
            // it is 1000, then 1500. False means that the user cancelled. This is asked before
            // isWhole is verified, because a cancelled scan is cut short without there being an
            // error.
            if (!progress.SetPosition(surface->GetPointCount())) {
                return false;
            }
            VERIFY(isWhole);
        }
        return true;
    });
    if (!isRead || surface->GetPointCount() == 0) {
        return false;
    }
    // Only now: until there is a new reference, the old one and the comparison with it stay.
    appModel->SetReference(nullptr, StringC());
    // Marks are those of the measurement job; the numbers of another job's scans mean others there.
    if (jobKind == JobC::JM_MeasJob) {
        appModel->m_Settings.m_ReferenceScanIds = selection.UniqueIds;
    }
    // For scans of another job the ids set before are saved again, so the marks of the measurement
    // job outlast such a choice.
    appModel->m_Settings.SaveScanSelection();
    appModel->SetSurface(std::move(surface), selection.Name);
    return true;
}

bool ReferenceSelectionController::CreateSurfaceFromPoints(const PointList& list)
{
    constexpr std::size_t step = 512;

    AppModel* appModel = GetAppModel();
    // The point screen was given the same minimum, so a shorter list is reported by VERIFY and not
    // explained to the user.
    if (appModel == nullptr || !VERIFY(list.Points.size() >= MINIMUM_POINT_COUNT)) {
        return false;
    }
    auto surface = std::make_unique<Surface>();
    const bool isRead = ReadWithProgress(list.Points.size(), [&](ProgressCounter& progress) {
        for (std::size_t i = 0; i < list.Points.size(); ++i) {
            const Point& point = list.Points[i];
            surface->AddPoint(point.x, point.y, point.z);
            // Progress is reported once for every 512 points to keep the loop quick, and a cancel
            // is noticed only then. With 1000 points that happens at i = 0 and i = 512. The
            // unfinished surface is dropped on the way out, and the model keeps its reference.
            if (i % step == 0 && !progress.Advance(step)) {
                API::Log(CHANNEL, 4, "Canceled by user");
                return false;
            }
        }
        return true;
    });
    if (!isRead) {
        return false;
    }
    GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_PCC_POINTS_SELECTED_TOK, list.Points.size()));
    appModel->SetSurface(std::move(surface), list.Name);
    return true;
}

}  // namespace PCC
