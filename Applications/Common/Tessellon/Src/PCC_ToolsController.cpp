/*
 * Offers a menu of tools and runs the one that is chosen. The menu is built at the start from what
 * the model holds then; a choice comes through the observer to OnMenuEvent, which makes the tool's
 * controller, gives it the same model and opens it. When the tool closes, this controller closes
 * with its exit code. Shift+F6 leads to a separate dialog instead, where F1 exports a scan as text
 * and closes as well.
 */
#include "PCC_ToolsController.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUIEx_ScanComboLineCtrl.h"
#include "GUI_BusyIndicator.h"
#include "GUI_Format.h"
#include "GUI_GraphMenuDialog.h"
#include "GUI_Message.h"
#include "GUI_Resource.h"
#include "GUI_StandardDialog.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "PCC_AppModel.h"
#include "PCC_DesignSettings.h"
#include "PCC_ExportMeshController.h"
#include "PCC_Reference.h"
#include "PCC_ReportController.h"
#include "PCC_ScanSelection.h"
#include "PCC_SectionsBuilderController.h"
#include "PCC_SectionsModel.h"
#include "PCC_StatisticController.h"
#include "PCC_Tokens.h"

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";
constexpr int CI_SCAN = 2;

void AddItem(GUI::GraphMenuDialogC& menu, const char* picture, int title, int description, int itemId)
{
    // One picture name gives two files: "Report" becomes ToolsMenu/Report_$SCALEFACTOR$.png and
    // ToolsMenu/ReportFocus_$SCALEFACTOR$.png.
    const auto getUrl = [picture](const char* kind) {
        return GUI::GetAppResourceUrl(AT_AppId, StringC("ToolsMenu/") + picture + kind + "_$SCALEFACTOR$.png");
    };
    VERIFY(
        menu.AddItem(getUrl(""), getUrl("Focus"), StringC(AT_AppId, title), StringC(AT_AppId, description), 0, itemId));
}

}  // namespace

// The cast gives null for a missing model and for one of another type.
AppModel* ToolsController::GetAppModel() const
{
    return dynamic_cast<AppModel*>(GetModel());
}

void ToolsController::OnInitController()
{
    SetTitle(StringC(0, HT_ToolsTitle));
    CreateMenu();
    SetKey(SHIFT_F6, StringC());
    RefreshKeys();
    ControllerC::OnInitController();
}

void ToolsController::CreateMenu()
{
    constexpr int helpId = 150045;

    const AppModel* model = GetAppModel();
    if (!VERIFY(model != nullptr)) {
        return;
    }
    auto* menu = new GUI::GraphMenuDialogC(StringC(), helpId);
    // A tool whose data is missing is left out of the menu, not shown as disabled. The choice is
    // made once, so data that changes later does not alter the menu.
    if (model->HasCompleteResults()) {
        AddItem(*menu, "Statistics", MT_PCC_TOOLS_STATISTICS_TOK, H_PCC_TOOLS_STATISTICS_TOK, MGI_Statistics);
        AddItem(*menu, "Report", MT_PCC_TOOLS_CREATE_REPORT_TOK, H_PCC_TOOLS_CREATE_REPORT_TOK, MGI_CreateReport);
    }
    if (!model->IsItemEmpty(AppModel::MI_ReferenceTotalTriangles)) {
        AddItem(*menu, "ExportMesh", MT_PCC_TOOLS_EXPORT_MESH_TOK, H_PCC_TOOLS_EXPORT_MESH_TOK, MGI_ExportMesh);
    }
    if (model->GetReference() != nullptr && model->GetReference()->CanBeCut()) {
        AddItem(*menu, "CutSurface", MT_PCC_TOOLS_SECTIONS_TOK, H_PCC_TOOLS_SECTIONS_TOK, MGI_CreateSections);
    }
    // The menu belongs to the controller once AddDialog accepts it. Until then it is still ours,
    // so a refused one is deleted here and must not be observed.
    if (AddDialog(DLG_MenuGraph, menu)) {
        m_menuObserver.Attach(menu->GetSubject());
    } else {
        delete menu;
    }
    VERIFY(SetActiveDialog(DLG_MenuGraph, true));
}

void ToolsController::OnMenuEvent(int eventCode, int itemId)
{
    if (eventCode != EV_MenuChosen) {
        return;
    }
    switch (itemId) {
        case MGI_Statistics:
            API::Log(CHANNEL, 3, "RunStatistics");
            Run<StatisticController>(CTL_Statistics);
            break;
        case MGI_CreateReport:
            API::Log(CHANNEL, 3, "RunCreateReport");
            Run<ReportController>(CTL_Report);
            break;
        case MGI_ExportMesh:
            API::Log(CHANNEL, 3, "RunExportMesh");
            Run<ExportMeshController>(CTL_ExportMesh);
            break;
        case MGI_CreateSections:
            API::Log(CHANNEL, 3, "RunCreateSections");
            RunCreateSections();
            break;
        default:
            VERIFY(false);
            break;
    }
}

template <class ControllerT>
void ToolsController::Run(int controllerId)
{
    auto controller = std::make_unique<ControllerT>();
    // The model is set before the controller is opened, so the tool has it when it starts.
    VERIFY(controller->SetModel(GetModel()));
    Open(controllerId, std::move(controller));
}

void ToolsController::RunCreateSections()
{
    AppModel* model = GetAppModel();
    if (!VERIFY(model != nullptr)) {
        return;
    }
    LeaveOutUntriedDesign(*model);
    // A builder that still exists keeps its sections model; a new one is made when there is none.
    // It goes into the app model before Run, because Run hands over nothing but that.
    if (VERIFY(GetController(CTL_CreateSections) == nullptr)) {
        model->m_sectionsModel = new SectionsModel;  // the builder holds it
    }
    Run<SectionsBuilderController>(CTL_CreateSections);
}

void ToolsController::OnActiveControllerClosed(int controllerId, int exitCode)
{
    API::Log(CHANNEL, 3, "ToolsController.OnActiveControllerClosed(%d,%d)", controllerId, exitCode);
    if (controllerId == CTL_CreateSections) {
        // The builder goes first, then the reference to its model. The next run then finds no
        // builder and makes a fresh model.
        RemoveController(CTL_CreateSections);
        GetAppModel()->m_sectionsModel = nullptr;
    }
    // The ids run from CTL_Report = 1 to CTL_CreateSections = 4, so the range covers all four
    // tools. A new tool needs an id inside it, or the menu stays open after the tool has closed.
    // Other controllers close this one by EC_KEY_QUIT alone.
    const bool isTool = controllerId >= CTL_Report && controllerId <= CTL_CreateSections;
    if (isTool || exitCode == EC_KEY_QUIT) {
        Close(exitCode);
    }
}

void ToolsController::OnSHF6Pressed()
{
    auto* dialog = new GUI::StandardDialogC("Scan Exporting");
    auto* scan = new GUIEx::ScanComboLineCtrl;
    scan->SetLabel("Scan");
    dialog->AddCtrl(scan, CI_SCAN);
    if (!AddDialog(DLG_ExportScan, dialog)) {
        delete dialog;
    }
    VERIFY(SetActiveDialog(DLG_ExportScan, true));
    // F1 gets its text here because OnF1Pressed acts on this dialog and ignores the key in the
    // menu.
    SetKey(F1, StringC(0, HT_Continue));
    RefreshKeys();
}

void ToolsController::OnF1Pressed()
{
    if (GetActiveDialogID() == DLG_ExportScan) {
        ExportScan();
        // Closes whether or not a file was written; ExportScan itself tells the user about a
        // failed write.
        Close(EC_KEY_CONT);
    }
}

void ToolsController::ExportScan()
{
    // Lives until the function returns, so the indicator covers the whole export.
    const GUI::BusyIndicatorC busy;
    const auto* line = dynamic_cast<GUIEx::ScanComboLineCtrl*>(GetActiveDialog()->GetCtrl(CI_SCAN));
    if (!VERIFY(line != nullptr)) {
        return;
    }
    const auto* box = dynamic_cast<GUIEx::ScanComboBoxCtrl*>(line->GetInputCtrl());
    // A line without its scan box gives a null scan and leaves by the same way as a job without
    // scans.
    const ODM::DbScanRefC scan = box != nullptr ? box->GetSelectedScan() : ODM::DbScanRefC();
    if (scan.IsNull()) {  // the job has none
        return;
    }
    constexpr auto job = ABL::AppSystemInfoC::JM_MeasJob;
    const StringC folder = IO::Utils::ComposePath(ABL::AppSystemInfoC::Instance()->GetJobDevice(job), IO::F_Data);
    // The scan's name becomes the file name, so it is normalised first: a scan "A1" ends up as
    // A1.txt in the data folder of the measurement job.
    const StringC name = IO::Path::NormalizeFileName(scan->GetName()) + L".txt";
    if (!ExportToText(GUIEx::ScanComboBoxCtrl::GetScanFilePath(scan), IO::Path::Combine(folder, name))) {
        GUI::Tell(8012, GUI::FormatText(AT_AppId, M_PCC_EXCEPTION_IO_TOK, name));
    }
}

}  // namespace PCC
