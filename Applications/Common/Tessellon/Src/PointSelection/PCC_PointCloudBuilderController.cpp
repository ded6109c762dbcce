/*
 * Lets the user pick where the compared points come from and puts the resulting cloud into the
 * application model. A menu choice either runs a child controller or, for a survey, prepares the
 * model directly. When a child closes with EC_KEY_CONT, its selection goes to the matching build
 * function, which fills a new cloud apart from the model. The text from IdentifyReference is
 * stored with a choice of scans or points, and the choice is offered again only while that text is
 * the same. Success on either path ends in GoOn, which closes this controller.
 */
#include "PCC_PointCloudBuilderController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GUIEx_RadioButtonMenuDialog.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CloudFilling.h"
#include "PCC_ImportScreen.h"
#include "PCC_PointManagementController.h"
#include "PCC_PointsImporterController.h"
#include "PCC_PrimitiveBuilderModel.h"
#include "PCC_ProgressCounter.h"
#include "PCC_ProgressDialog.h"
#include "PCC_ReferenceComposite.h"
#include "PCC_ScanManagementController.h"
#include "PCC_ScanMeasController.h"
#include "PCC_Tokens.h"
#include "PCC_VectorPointCloud.h"
#include "TBL_Instrument.h"
#include "TPI_InstrumentInfo.h"

#include <algorithm>

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

/// Where the compared points come from; kept in the application model.
enum PointCloudSourceT {
    // The values are menu item ids as well, and SetPointCloudSource gets them as an unsigned char,
    // so they must stay distinct and below 256.
    PCS_ScanMeas = 2,
    PCS_ScanSelect = 3,
    PCS_Survey = 4,
    PCS_JobPoints = 5,
    PCS_Grid = 6,
    PCS_File = 7,
};

bool CanScan()
{
    TPI::InstrumentInfoC instrument;
    // The capabilities are read only after Get has succeeded; an instrument that can't be read
    // counts as one that can't scan.
    return instrument.Get() && (instrument.GetCapabilities() & TPI::InstrumentInfoC::DC_Scanning) != 0;
}

/// What tells it from others: all planes have one name, so the points of a shape belong to it, and the job of a design,
/// since both tubes of a tunnel have an "Inner lining".
StringC IdentifyReference(const AppModel& model)
{
    StringC identity = model.GetItemWStr(AppModel::MI_ReferenceName);
    for (const unsigned point : model.m_ReferencePoints) {
        // A shape "Plane" with the points 12 and 15 gives "Plane 12 15". The order counts too: 15
        // and 12 would give another text and so another reference.
        identity = identity + L" " + StringC(std::to_string(point));
    }
    const auto job = GetDesignJobMode(model.GetReferenceSource());
    if (job != ABL::AppSystemInfoC::JM_None) {
        identity = identity + L" " + ABL::AppSystemInfoC::Instance()->GetJobName(job);
    }
    return identity;
}

/// Makes the cloud that `fill` fills the compared one. The one before stays when that fails.
template <class FillT>
bool BuildCloud(AppModel& model, const StringC& name, FillT fill)
{
    constexpr unsigned message = 8006;

    // The cloud is filled before the model hears of it, so a fill that returns false or throws
    // leaves the model's clouds and name alone.
    auto cloud = std::make_unique<VectorPointCloud>();
    try {
        if (!fill(*cloud)) {
            return false;
        }
    } catch (const std::exception& error) {
        API::Log(CHANNEL, 4, "Error: %s\n", error.what());
        // Frees what was filled so far before the message needs memory of its own.
        cloud.reset();
        GUI::Tell(message, StringC(AT_AppId, M_PCC_ERR_NO_ENOUGH_RAM_FOR_CLOUD_TOK));
        return false;
    }
    // Survey cloud and compared cloud take turns: this drops the first for the second, and
    // StartSurvey does the reverse.
    model.SetSurveyCloud(nullptr);
    // From here on the model owns the cloud.
    model.SetComparedCloud(cloud.release());
    model.SetComparedName(name);
    return true;
}

}  // namespace

void TellMovedPoint(const AppModel& model)
{
    // Half a millimetre, with lengths in metres; smaller differences do not count as a move.
    constexpr double visible = 0.0005;

    for (const unsigned id : model.m_ReferencePoints) {
        const ItemPoint now = FindItemPoint(id, model.m_JobHelper.GetDatabase());
        const auto isThere = [&now](const Point& place) {
            return place.IsEqual(Point::FromGmpPoint(*now.point), visible);
        };
        // An id of 0 means that the point was not found, and it is tested first because isThere
        // dereferences now.point. A point counts as moved when it lies at none of the reference's
        // places, whichever of them was its own.
        if (now.uniqueId != 0 && std::ranges::none_of(model.GetReference()->GetPlaces(), isThere)) {
            GUI::Tell(8023, GUI::FormatText(AT_AppId, M_PCC_POINT_MOVED_TOK, now.name));
            // One message is enough, even when several points have moved.
            return;
        }
    }
}

AppModel* PointCloudBuilderController::GetAppModel() const
{
    auto* appModel = dynamic_cast<AppModel*>(GetModel());
    VERIFY(appModel != nullptr);
    return appModel;
}

void PointCloudBuilderController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_CLOUD_SRC_TOK));
    ControllerC::OnInitController();
}

void PointCloudBuilderController::OnControllerActivated()
{
    CreateMenu();
    ControllerC::OnControllerActivated();
}

void PointCloudBuilderController::OnControllerClosed(int exitCode)
{
    RemoveDialog(DLG_Menu);
    ControllerC::OnControllerClosed(exitCode);
}

void PointCloudBuilderController::CreateMenu()
{
    constexpr int helpId = 150043;
    constexpr int archiveId = 102;

    // The menu outlives the child controllers, so coming back from one finds it as it was.
    // OnControllerClosed removes it, so the next opening asks CanScan anew.
    if (GetDialog(DLG_Menu) == nullptr) {
        auto* menu = new GUIEx::RadioButtonMenuDialog(false);
        menu->SetHelpId(helpId);
        menu->SetText(StringC(AT_AppId, L_PCC_CLOUD_SRC_TOK));
        if (CanScan()) {
            menu->AddItem(StringC(AT_AppId, P_PCC_CLOUD_SRC_SCAN_MEAS_TOK), PCS_ScanMeas);
        }
        menu->AddItem(StringC(AT_AppId, P_PCC_CLOUD_SRC_SCAN_SELECT_TOK), PCS_ScanSelect);
        menu->AddItem(StringC(AT_AppId, P_PCC_CLOUD_SRC_JVQPOINTS_TOK), PCS_JobPoints);
        menu->AddItem(StringC(AT_AppId, P_PCC_CLOUD_SRC_SURVEY_TOK), PCS_Survey);
        menu->SetPersistence(archiveId, AT_AppId, true);
        if (const AppModel* model = GetAppModel();
            model != nullptr && model->GetConfigModel()->GetApplicationMode() == AM_Debug) {
            menu->AddItem(L"_grid_", PCS_Grid);
            menu->AddItem(L"_Import points from file_", PCS_File);
        }
        if (!VERIFY(AddDialog(DLG_Menu, menu))) {
            // A dialog that was not added has no other owner.
            delete menu;
            return;
        }
        // Attached only once the controller has the menu, so the observer is never tied to one
        // that was deleted above.
        m_menuObserver.Attach(&menu->m_selectionSubject);
    }
    VERIFY(SetActiveDialog(DLG_Menu, IsActive()));
}

void PointCloudBuilderController::OnMenuEvent(int eventCode, int itemId)
{
    AppModel* appModel = GetAppModel();
    if (eventCode != GUIEx::RadioButtonMenuDialog::EV_Confirmed || appModel == nullptr) {
        return;
    }
    // Stored before the child runs, so it stays the source even if the user leaves the child
    // without a choice.
    appModel->SetPointCloudSource(static_cast<unsigned char>(itemId));
    switch (itemId) {
        case PCS_ScanMeas:
            RunController(CTL_ScanMeas);
            break;
        case PCS_ScanSelect:
            MarkScansOfLastTime();
            RunController(CTL_ScanManagement);
            break;
        case PCS_Survey:
            StartSurvey();
            break;
        case PCS_JobPoints:
            RunController(CTL_PointManagement);
            break;
        case PCS_Grid:
            RunController(CTL_GridPoints);
            break;
        case PCS_File:
            RunController(CTL_PointsImporter);
            break;
        default:
            VERIFY(false);
            break;
    }
}

/// Who goes on with the same reference wants them again. For another one they would be compared unnoticed.
void PointCloudBuilderController::MarkScansOfLastTime()
{
    const AppDbSettings& settings = GetAppModel()->m_Settings;
    // The stored text dates from the last successful BuildCloudFromScans. On a mismatch an empty
    // list is applied instead of leaving out the call.
    const bool isSame = settings.m_strCloudReference == IdentifyReference(*GetAppModel());
    ApplyScanSelection(isSame ? settings.m_CloudScanIds : std::vector<unsigned>());
}

void PointCloudBuilderController::StartSurvey()
{
    // The instrument is checked only while the optical sensor is active. If the check fails, the
    // clouds in the model stay as they are.
    if (ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Opt) && !TBL::CheckInstrument(true)) {
        return;
    }
    AppModel* appModel = GetAppModel();
    const bool hasMeasured = appModel->HasCompleteResults() && HasPoints(appModel->GetSurveyCloud());
    // The question comes only when there are complete results and measured points to lose.
    // Declining does not cancel: the old survey cloud is kept and the survey goes on with it.
    if (!hasMeasured || GUI::Ask(8022, StringC(AT_AppId, M_PCC_BEGIN_ANEW_TOK))) {
        appModel->SetSurveyCloud(new VectorPointCloud);
    }
    appModel->SetComparedCloud(nullptr);
    appModel->ReadPointsAgain();
    appModel->SetComparedName(appModel->m_JobHelper.GetJobName());
    GoOn();
}

/// There is something to compare.
void PointCloudBuilderController::GoOn()
{
    // Every successful way passes here, so the warning about moved points comes before the caller
    // takes over.
    TellMovedPoint(*GetAppModel());
    VERIFY(Close(EC_KEY_CONT));
}

std::unique_ptr<GUI::ControllerC> PointCloudBuilderController::CreateController(int controllerId)
{
    constexpr auto jobKind = ABL::AppSystemInfoC::JM_MeasJob;

    switch (controllerId) {
        case CTL_ScanMeas:
            return std::make_unique<ScanMeasController>();
        case CTL_ScanManagement: {
            auto controller = std::make_unique<ScanManagementController>(jobKind);
            controller->SetTitle(StringC(AT_AppId, T_PCC_SELECT_SCANS_TOK));
            return controller;
        }
        case CTL_PointManagement:
        case CTL_GridPoints: {
            auto controller = std::make_unique<PointManagementController>(jobKind);
            controller->SetTitle(StringC(AT_AppId, T_PCC_SELECT_POINTS_TOK));
            // A grid can do without chosen points, because BuildGridCloud then falls back on the
            // bounds of the reference; hence the minimum of 0.
            controller->SetMinimumPointCount(controllerId == CTL_PointManagement ? 1 : 0);
            if (const AppModel& model = *GetAppModel();
                model.GetComparedCloud() != nullptr && model.m_strPointsReference == IdentifyReference(model)) {
                controller->MarkPoints(*model.GetComparedCloud());
            }
            return controller;
        }
        default: {
            auto controller = std::make_unique<PointsImporterController>();
            // The importer puts its cloud into the model itself, so it needs the model before it
            // is added.
            VERIFY(controller->SetModel(GetModel()));
            return controller;
        }
    }
}

void PointCloudBuilderController::RunController(int controllerId)
{
    // A controller that is still there is used again; that is how the list of scans comes back as
    // the user left it.
    if (GetController(controllerId) == nullptr) {
        VERIFY(AddController(controllerId, CreateController(controllerId)));
    }
    VERIFY(SetActiveController(controllerId, true));
}

void PointCloudBuilderController::OnActiveControllerClosed(int controllerId, int exitCode)
{
    // Quitting closes this controller too, without building anything.
    if (exitCode == EC_KEY_QUIT) {
        Close(exitCode);
        return;
    }
    bool isBuilt = false;
    if (exitCode == EC_KEY_CONT) {
        GUI::ControllerC* controller = GetController(controllerId);
        if (const auto* measuring = dynamic_cast<ScanMeasController*>(controller)) {
            isBuilt = BuildCloudFromScans(measuring->GetScanSelection());
        } else if (const auto* scans = dynamic_cast<ScanManagementController*>(controller)) {
            isBuilt = BuildCloudFromScans(scans->GetScanSelection());
        } else if (const auto* points = dynamic_cast<PointManagementController*>(controller)) {
            // Grid and job points use the same controller class, so only the id tells them apart.
            isBuilt = controllerId == CTL_GridPoints ? BuildGridCloud(points->GetPointList())
                                                     : BuildCloudFromPoints(points->GetPointList());
        } else {
            isBuilt = controllerId == CTL_PointsImporter;  // it has given the model its cloud
        }
    }
    // The list of scans stays as the user left it, until there is a new one.
    if (controllerId != CTL_ScanManagement) {
        // Comes after the building, since GetPointList returns a reference into the controller.
        // The next run creates a new one, with ticks that fit the reference of that time.
        RemoveController(controllerId);
    }
    // Done for every exit code but EC_KEY_QUIT, so after measuring the list is created anew when
    // it is next opened.
    if (controllerId == CTL_ScanMeas && GetController(CTL_ScanManagement) != nullptr) {
        RemoveController(CTL_ScanManagement);
    }
    if (isBuilt) {
        GoOn();
    }
}

bool PointCloudBuilderController::BuildCloudFromScans(ScanSelection selection)
{
    AppModel* appModel = GetAppModel();
    // Takes unreadable scans out of this function's own copy and names them to the user. It has to
    // come before the total is tested and before the ids are stored.
    ImportScreen::ShowUnreadable(selection.RemoveUnreadable());
    if (appModel == nullptr || selection.TotalPointCount == 0) {
        return false;
    }
    const bool isBuilt = BuildCloud(*appModel, selection.Name, [&](VectorPointCloud& cloud) {
        ProgressDialog dialog;
        dialog.Show();
        ProgressCounter progress(&dialog);
        // The selection may hold more points than a cloud may have, so the room asked for is
        // capped at MAX_CLOUD_POINTS.
        cloud.Reserve(std::min(selection.TotalPointCount, MAX_CLOUD_POINTS));
        return FillCloudFromScans(cloud, selection, progress);
    });
    if (isBuilt) {
        // Stored only after success, so a failed attempt leaves the choice of the last time in the
        // settings.
        appModel->m_Settings.m_CloudScanIds = selection.UniqueIds;
        appModel->m_Settings.m_strCloudReference = IdentifyReference(*appModel);
        appModel->m_Settings.SaveScanSelection();
        const unsigned count = appModel->GetComparedCloud()->GetPointCount();
        // With 8 million points selected and 3 million in the cloud, m_uThinnedFrom becomes 8
        // million and the text names both numbers.
        if (count < selection.TotalPointCount) {
            appModel->m_uThinnedFrom = selection.TotalPointCount;
            GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_PCC_CLOUD_THINNED_TOK, count,
                                              static_cast<unsigned>(selection.TotalPointCount)));
        }
    }
    return isBuilt;
}

bool PointCloudBuilderController::BuildCloudFromPoints(const PointList& list)
{
    AppModel* appModel = GetAppModel();
    if (appModel == nullptr || !VERIFY(list.Points.size() >= 1)) {
        return false;
    }
    const bool isBuilt = BuildCloud(*appModel, list.Name, [&list](VectorPointCloud& cloud) {
        // Points beyond the limit are cut off at the end of the list, not thinned out evenly.
        const std::size_t count = std::min<std::size_t>(list.Points.size(), MAX_CLOUD_POINTS);
        cloud.Reserve(static_cast<unsigned>(count));
        for (std::size_t i = 0; i < count; ++i) {
            cloud.AddPoint(list.Points[i]);
            // PointIds runs parallel to Points, so one index serves both. The ids are what
            // MarkPoints later uses to tick the rows again.
            cloud.AddId(list.PointIds[i]);
        }
        return true;
    });
    if (isBuilt) {
        appModel->m_strPointsReference = IdentifyReference(*appModel);
    }
    return isBuilt;
}

bool PointCloudBuilderController::BuildGridCloud(const PointList& list)
{
    constexpr double margin = 0.01;

    AppModel* appModel = GetAppModel();
    if (appModel == nullptr) {
        return false;
    }
    return BuildCloud(*appModel, list.Name, [&](VectorPointCloud& cloud) {
        // The first and the last chosen point span the grid; those in between have no influence.
        // With one point or none the bounds of the reference are used, which only a
        // ReferenceComposite can give here.
        if (list.Points.size() > 1) {
            FillCloudWithGrid(cloud, list.Points.front(), list.Points.back());
            return true;
        }
        const auto* ifc = dynamic_cast<ReferenceComposite*>(appModel->GetReference());
        if (!VERIFY(ifc != nullptr)) {
            return false;
        }
        Point minimum;
        Point maximum;
        ifc->GetBounds(minimum, maximum);
        const Point size = maximum.Subtract(minimum);
        // Widens the box by 1% of its size on each side: an extent from 0 to 10 becomes -0.1 to
        // 10.1.
        FillCloudWithGrid(cloud, minimum.MoveAlong(size, -margin), maximum.MoveAlong(size, margin));
        return true;
    });
}

}  // namespace PCC
