#include "PCC_ReportController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CPI_Sensor.h"
#include "CPI_SystemArchive.h"
#include "GUIEx_FileComboLineCtrl.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_FileNewComboLineCtrl.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "GUI_UserEventHandler.h"
#include "IO_File.h"
#include "IO_IOException.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "PCC_AppConfigController.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_FreeFileName.h"
#include "PCC_ProgressCounter.h"
#include "PCC_ProgressDialog.h"
#include "PCC_Report.h"
#include "PCC_Stylesheet.h"
#include "PCC_Tokens.h"
#include "SDI_ImgImage.h"
#include "UTLEx_CheckFreeSpace.h"

namespace PCC {
namespace {

constexpr const char* LOG = "PCC_Tessellon";
// CreateDialog stores the choice of stylesheet under this number and ChooseStylesheet looks for it
// there, so both have to use the same one.
constexpr int CHOICE_ARCHIVE = 103;

void ShowWarning(unsigned number, const StringC& text)
{
    GUI::Tell(number, text);
}

// The versions must match as text; a stylesheet for an older or newer layout of the report doesn't
// count, nor does one that names no version.
bool IsForThisReport(const XslVariables& variables)
{
    return variables.m_strXmlVersion == StringC(REPORT_VERSION);
}

}  // namespace

AppModel& ReportController::GetAppModel() const
{
    return static_cast<AppModel&>(*GetModel());
}

// The order matters. The controls must exist before the stylesheet is chosen, and the stylesheet
// decides the extension. Only when folder and extension are settled can ProposeFreeName look for a
// file of that name. The result then goes into the model, from which the line is filled.
void ReportController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_REPORT_TOK));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    CreateDialog();
    SetFunctionKeys();
    GControllerC::OnInitController();
    ChooseStylesheet();
    CheckStylesheet();
    unsigned device = 0, folder = 0;  // those of the last time, which the lines only show when the screen comes up
    GetAppModel().GetItemVal(AppModel::MI_ReportDevice, device);
    GetAppModel().GetItemVal(AppModel::MI_ReportFolder, folder);
    m_uxFile->ShowPlace(static_cast<int>(device), static_cast<int>(folder));
    ProposeFreeName(*m_uxFile);
    VERIFY(GetAppModel().SetItemVal(AppModel::MI_ReportFilename, m_uxFile->GetNewFileName()));
}

/// That of the last time. The first report of all is a page to look at.
void ReportController::ChooseStylesheet()
{
    const StringC page("Inspection.xsl");
    GUI::ComboBoxDynCtrlC& choice = *m_uxStylesheet->GetComboBoxDynInputCtrl();
    choice.GetListIterator();  // makes the list
    // The archive is written after a report has succeeded, so failing to load it means that there
    // was none yet. The page is proposed only if its file is there; otherwise the selection stays
    // as it is.
    const bool isFirst = !CPI::SystemArchiveC(AT_AppId, CHOICE_ARCHIVE).Load();
    if (isFirst && IO::File::Exists(IO::Path::Combine(m_uxStylesheet->GetModel()->ComposePath(), page))) {
        VERIFY(choice.SetSelectedStr(page));
    }
}

void ReportController::SetFunctionKeys()
{
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    RefreshKeys();
}

void ReportController::CreateDialog()
{
    auto* dialog = new GUI::StandardDialogC;

    m_uxStylesheet = new GUIEx::FileComboLineCtrlC;
    m_uxStylesheet->SetLabel(StringC(AT_AppId, P_PCC_XSLT_TO_USE_TOK));
    GUIEx::FileComboModelC& stylesheets = *m_uxStylesheet->GetModel();
    stylesheets.SetText(StringC(AT_AppId, T_PCC_REPORT_STYLESHEETS_TOK));
    stylesheets.SetFilter("*.xsl");
    stylesheets.SetFolder(IO::F_Formats);
    // Together with SetEmptyAllowed below this lets the user choose no stylesheet, in which case
    // the plain XML is the report.
    stylesheets.SetOption(GUIEx::FileComboModelC::FO_NoFile);
    m_uxStylesheet->SetPersistence(CHOICE_ARCHIVE, AT_AppId);
    m_uxStylesheet->SetEmptyAllowed(true);
    dialog->AddCtrl(m_uxStylesheet, AppModel::MI_Stylesheet);
    dialog->AddCtrl(m_uxWarning = new GUI::TextCtrlC(StringC(AT_AppId, L_PCC_NO_VALID_STYLESHEET_TOK)));
    dialog->AddCtrl(m_uxDescription = new GUI::TextCtrlC);
    VERIFY(dialog->Group(m_uxStylesheet, m_uxDescription));

    m_uxFile = GUIEx::FileNewComboLineCtrlC::AddLines(
        *dialog, "*.xml", {AppModel::MI_ReportDevice, AppModel::MI_ReportFolder, AppModel::MI_ReportFilename});
    m_uxFile->GetFileModel()->SetText(StringC(AT_AppId, T_PCC_REPORT_TOK));
    VERIFY(AddDialog(DLG_File, dialog, true));
}

void ReportController::OnUserEvent(int event, int ctrlId)
{
    GControllerC::OnUserEvent(event, ctrlId);
    if (ctrlId == AppModel::MI_Stylesheet) {
        CheckStylesheet();
    }
}

/// What the stylesheet says of itself; the report gets the extension of the files that it makes.
void ReportController::CheckStylesheet()
{
    StringC extension("xml");
    StringC description(AT_AppId, L_PCC_STYLESHEET_DESCRIPTION_TOK);
    // No stylesheet is a valid choice, so the warning stays hidden and the extension stays xml
    // unless the file chosen says otherwise.
    bool isValid = true;
    const GUIEx::FileComboModelC& chosen = *m_uxStylesheet->GetModel();
    if (!chosen.IsEmpty()) {
        StringC error;
        const XslVariables variables = ReadStylesheetVariables(error, chosen.GetPathToFile());
        try {
            // A file that can't be read counts as unsuitable instead of ending the screen. The
            // warning doesn't block F1; WriteReport compares the version again.
            isValid = IsForThisReport(variables) && IsReportStylesheet(chosen.GetPathToFile());
        } catch (const IO::IOException&) {
            isValid = false;
        }
        description = variables.m_strFileDesc;
        if (!variables.m_strFileExt.IsEmpty()) {
            extension = variables.m_strFileExt;
        }
    }
    m_uxDescription->SetText(description);
    m_uxWarning->Show(!isValid);
    // The filter has to change before the extension is appended, and the old extension has to go
    // first: with a stylesheet for html, "Hall.xml" becomes "Hall" and then "Hall.html".
    m_uxFile->GetFileModel()->SetFilter(StringC("*.") + extension);
    m_uxFile->SetNewFileName(IO::Path::GetFileNameWithoutExtension(m_uxFile->GetNewFileName()));
    m_uxFile->AppendDefaultExtension();
    // The line shows the item again whenever the screen comes up.
    VERIFY(GetAppModel().SetItemVal(AppModel::MI_ReportFilename, m_uxFile->GetNewFileName()));
}

void ReportController::OnSHF1Pressed()
{
    auto settings = std::make_unique<AppConfigController>(this);
    settings->SetModel(GetAppModel().GetConfigModel());
    settings->SetPages(AppConfigController::PG_Report);
    Open(CTL_Config, std::move(settings));
}

void ReportController::OnActiveControllerClosed(int id, int exitCode)
{
    GControllerC::OnActiveControllerClosed(id, exitCode);
    RemoveController(id);  // the configuration compares with what it was when it was made
    // Puts the keys of this screen back after the settings have been open.
    SetFunctionKeys();
}

void ReportController::OnF1Pressed()
{
    if (!GUI::CheckInputs(*GetDialog(DLG_File))) {
        return;
    }
    const StringC path = m_uxFile->GetNewFilePath();
    try {
        // False means that the user cancelled or has already been told why, so the screen just
        // stays open with the inputs as they were.
        if (!WriteReport(path)) {
            return;
        }
    } catch (const IO::IOException& error) {
        API::Log(LOG, 4, "IOException: %s", error.m_strMessage.ToUtf8().c_str());
        ShowWarning(8012, GUI::FormatText(AT_AppId, M_PCC_EXCEPTION_IO_TOK, error.m_strMessage));
        return;
    }
    // The choice is remembered after success alone, so a stylesheet that failed is not proposed
    // the next time.
    m_uxStylesheet->SaveSelection();
    // Read before Close, so that the controls are not needed afterwards. Plain XML is not
    // displayed, as it is no page to look at.
    const bool isPage = !m_uxStylesheet->GetModel()->IsEmpty();
    // Yes keeps the screen open; no closes it and then shows the page.
    if (!GUI::Ask(8016, GUI::FormatText(AT_AppId, M_PCC_REPORT_OK_TOK, IO::Path::GetFileName(path)))) {
        Close(EC_KEY_CONT);
        if (isPage) {
            CPI::Sensor()->DisplayFile(path);
        }
    }
}

bool ReportController::WriteReport(const StringC& path)
{
    AppModel& model = GetAppModel();
    const GUIEx::FileComboModelC& stylesheet = *m_uxStylesheet->GetModel();
    // Reset for each report, because the stylesheet of the one before may have asked for named
    // points and this one may be plain XML.
    m_bOnlyNamedPoints = false;
    if (!stylesheet.IsEmpty()) {
        StringC error;
        const XslVariables variables = ReadStylesheetVariables(error, stylesheet.GetPathToFile());
        m_bOnlyNamedPoints = variables.m_strPoints == StringC("named");
        if (!IsForThisReport(variables)) {
            ShowWarning(8014, StringC(AT_AppId, M_PCC_NO_VALID_STYLESHEET_TOK));
            return false;
        }
    }
    // Settings that changed since the comparison hold for all figures alike.
    model.UpdateStatistics();
    model.UpdateHistogram();
    AppModel::ReportSettings settings;
    model.GetReportSettings(settings);
    // In the job's folder lie its pictures already: the report only names them.
    const bool isInJob = settings.Folder == IO::F_MeasJob;
    // The list has to be filled here, before the pictures are copied and before the report reads
    // their names and sizes.
    if (settings.CopyImages) {
        model.m_Images.Collect();
    } else {
        model.m_Images.Clear();  // of the last report
    }
    // Only the name of the folder goes into the report, without its path, so the report and the
    // folder have to stay side by side. "Hall.html" goes with "Hall_Images".
    model.m_ReportImageFolder = isInJob ? StringC("Images") : IO::Path::GetFileNameWithoutExtension(path) + "_Images";
    if (settings.CopyImages && !isInJob &&
        !CopyImages(IO::Path::Combine(IO::Path::GetDirectoryName(path), model.m_ReportImageFolder))) {
        return false;
    }
    return stylesheet.IsEmpty() ? WriteXml(path) : WriteThroughStylesheet(path);
}

bool ReportController::WriteXml(const StringC& path)
{
    Report report;
    VERIFY(report.SetModel(GetModel()));
    // Both choices are made before CalculateSize, which depends on them; otherwise the check for
    // free space would be for a different file. A plain XML report leaves the pictures out and
    // names them.
    if (m_bOnlyNamedPoints) {
        report.LeaveOutUnnamedPoints();
    }
    if (!m_uxStylesheet->GetModel()->IsEmpty()) {
        report.IncludePictures();
    }
    if (!UTLEx::CmdCheckFreeSpace(path, report.CalculateSize()).Execute()) {
        return false;
    }
    ProgressDialog progress;
    progress.SetTitle(StringC(0, HT_WritingFile));
    progress.Show();
    if (report.Write(path, progress)) {
        return true;
    }
    // Write gives false both for cancelling and for a missing part. Cancelling needs no message,
    // as the user knows of it.
    progress.Hide();
    if (progress.IsCancelled()) {
        return false;
    }
    ShowWarning(8012, GUI::FormatText(AT_AppId, M_PCC_EXCEPTION_IO_TOK, path));
    return false;
}

bool ReportController::WriteThroughStylesheet(const StringC& path)
{
    constexpr int systemMemory = 4;
    const StringC xmlPath = IO::Path::Combine(IO::Utils::ComposePath(systemMemory, IO::F_Data), "_PCC_XML_.tmp");
    // Deletes the temporary file on each way out, exceptions included. It points to xmlPath, which
    // is declared first and therefore still exists when the deletion runs.
    const std::unique_ptr<const StringC, void (*)(const StringC*)> remover(&xmlPath,
                                                                           [](auto* file) { IO::File::Delete(*file); });
    // The size of the result isn't known before the transformation, so that of the XML serves as
    // the estimate.
    if (!WriteXml(xmlPath) ||
        !UTLEx::CmdCheckFreeSpace(path, IO::File::GetSize(IO::Path::ToFilesystemPath(xmlPath))).Execute()) {
        return false;
    }
    StringC error;
    ProgressDialog progress;
    progress.SetTitle(StringC(0, HT_WritingFile));
    progress.Show();
    // The function is asked during the transformation whether to stop. It refers to the dialog,
    // which outlives the call.
    TransformReportWithXsl(error, xmlPath, m_uxStylesheet->GetModel()->GetPathToFile(), path,
                           [&progress] { return progress.IsCancelled(); });
    progress.Hide();
    // Cancelling may leave an error text too; it is not shown, but the result is still false.
    if (!error.IsEmpty() && !progress.IsCancelled()) {
        API::Log(LOG, 4, "xslt error: %s", error.ToUtf8().c_str());
        ShowWarning(8013, GUI::FormatText(AT_AppId, M_PCC_EXCEPTION_XSLT_TOK, error));
    }
    return error.IsEmpty();
}

bool ReportController::CopyImages(const StringC& folder)
{
    ImageIterator& images = GetAppModel().m_Images;
    // Without pictures no folder is made, and the report goes on.
    if (images.First()->GetName().IsEmpty()) {
        return true;
    }
    if (!UTLEx::CmdCheckFreeSpace(folder, images.CalculateSize()).Execute()) {
        return false;
    }
    IO::Directory::CreateDirectory(folder);
    ProgressDialog progress;
    progress.SetTitle(StringC(0, HT_CopyingImages));
    progress.Show(false);
    ProgressCounter counter(&progress);
    counter.Init(images.GetCount());
    StringC failed;
    for (auto image = images.First(); !image->GetName().IsEmpty(); image = images.Next()) {
        const StringC name = images.GetFileName();
        const StringC target = IO::Path::Combine(folder, name);
        // Names come with the job's database and must not lead out of the folder.
        const bool isName = IO::Path::GetFileName(name) == name;
        // The test of the name comes first, so a name like "sub/a.jpg", which differs from its
        // last part "a.jpg", reaches neither Exists nor Copy. A file already in the folder counts
        // as copied, so repeating a report doesn't fail on it.
        if (!isName || (!IO::File::Exists(target) && !IO::File::Copy(images.GetFilePath(), target, false))) {
            API::Log(LOG, 6, "Image not copied: %s", name.ToUtf8().c_str());
            failed += (failed.IsEmpty() ? StringC() : StringC(", ")) + name;
        }
        counter.Step();
    }
    progress.Hide();
    // Pictures that failed are listed in one warning, and the result is still true: the report is
    // written without waiting for them.
    if (!failed.IsEmpty()) {
        ShowWarning(8012, GUI::FormatText(AT_AppId, M_PCC_EXCEPTION_IO_TOK, failed));
    }
    return true;
}

}  // namespace PCC
