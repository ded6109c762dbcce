/*
 * Takes a stylesheet, a device, a folder and a file name from the user and writes a report there,
 * as plain XML or as whatever the stylesheet makes of it. A change of the stylesheet line leads to
 * a new description and a new file extension. F1 checks the inputs, writes behind a progress
 * dialog and stores the settings once the file is written. Errors travel as texts from the writing
 * code to the progress method, and an empty text means success.
 */
#include "FWT_ReportController.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_File.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CPI_Sensor.h"
#include "CPI_SystemArchive.h"
#include "FWT_Report.h"
#include "FWT_ResultsModel.h"
#include "FWT_ShowMessage.h"
#include "FWT_StyledReport.h"
#include "FWT_Texts.h"
#include "GUIEx_FileComboLineCtrl.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_FileNewComboLineCtrl.h"
#include "GUIEx_GModelPersistence.h"
#include "GUIEx_ProgressDialog.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_GModel.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "IO_XslTransformer.h"
#include "UTLEx_CheckFreeSpace.h"

namespace FWT {
namespace {

constexpr int DLG_File = 1;
// The chosen stylesheet has this archive for itself. MakePersistence uses a different number, so
// neither overwrites the other.
constexpr int STYLESHEET_ARCHIVE = 52;
constexpr int STORED_VERSION = 1;

// These numbers are both model items and control ids. MI_Description is a control only: the model
// has no item for it, because its text is made anew from the chosen stylesheet.
enum ItemT { MI_Stylesheet = 1, MI_Description = 2, MI_ReportDevice = 3, MI_ReportFolder = 4, MI_ReportFilename = 5 };

class ReportModel : public GUI::GModelC {
public:
    ReportModel()
    {
        VERIFY(AddItem(MI_Stylesheet, VT_WString));
        VERIFY(AddItem(MI_ReportDevice, VT_ULong));
        VERIFY(AddItem(MI_ReportFolder, VT_ULong));
        VERIFY(AddItem(MI_ReportFilename, VT_WString));
        SetItemVal(MI_Stylesheet, "");
        // Device and folder start with defaults that a stored setting replaces when the controller
        // loads it.
        SetItemVal(MI_ReportDevice, static_cast<unsigned>(ABL::AppSystemInfoC::GetDefaultDevice()));
        SetItemVal(MI_ReportFolder, unsigned{IO::F_Data});
        // Stands in until OnInitController puts the name of the set here.
        SetItemVal(MI_ReportFilename, "Filename.xml");
    }
};

// Only device and folder are stored here. The file name follows the set each time, and the
// stylesheet is kept by its own control under STYLESHEET_ARCHIVE.
GUIEx::GModelPersistence MakePersistence()
{
    constexpr int archive = 53;
    GUIEx::GModelPersistence persistence(AT_AppId, archive, GUIEx::GModelPersistence::AK_ConfigSet);
    persistence.AddItems({MI_ReportDevice, MI_ReportFolder});
    return persistence;
}

/// The extension comes with the stylesheet and goes into a path.
StringC GetExtension(const IO::XslTransformer::StylesheetInfo& info)
{
    const std::wstring text = info.fileExt.c_str();
    // The test for empty is needed because all_of is true for an empty range. One character that
    // isn't allowed in a file name is enough to fall back to "xml".
    const bool isUsable = !text.empty() && std::ranges::all_of(text, &API::IsFileNameCharacter);
    return isUsable ? info.fileExt : StringC("xml");
}

// The versions must be equal as texts, so a stylesheet for a later report is refused just like one
// for an earlier report.
bool IsValid(const IO::XslTransformer::StylesheetInfo& info)
{
    return info.xmlVersion == StringC(REPORT_VERSION);
}

/// Why a stylesheet can't be used; 0 when it can.
int FindFault(const IO::XslTransformer& reader, const IO::XslTransformer::StylesheetInfo& info)
{
    // The order matters: a matching version gives 0 at once. Otherwise a reader error or an absent
    // version means damaged, and a version that was read but differs means not valid for this
    // report.
    return IsValid(info)                                               ? 0
           : !reader.GetError().IsEmpty() || info.xmlVersion.IsEmpty() ? M_FWT_STYLESHEET_DAMAGED
                                                                       : M_FWT_NO_VALID_STYLESHEET;
}

void ShowError(unsigned number, const StringC& text)
{
    ShowMessage(GUI::MessageDialogC::MT_Warning, number, text);
}

}  // namespace

ReportController::ReportController(ResultsModel& results) : m_results(results)
{
    // The model has to be there before OnInitController, which casts GetModel() to ReportModel and
    // fills it.
    SetModel(new ReportModel);
}

void ReportController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_FWT_REPORT));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    BuildDialog();
    auto* const model = static_cast<ReportModel*>(GetModel());
    // Loading comes after the constructor's defaults and before the file name is set, so stored
    // values win over defaults and the name of the set is put in last.
    MakePersistence().Load(model, STORED_VERSION);
    if (VERIFY(m_results.GetSet() != nullptr)) {
        model->SetItemVal(MI_ReportFilename, IO::Path::NormalizeFileName(m_results.GetSet()->GetName()));
    }
    SetKey(F1, StringC(0, HT_Continue));
    GControllerC::OnInitController();
    // The choice has to be made first, because the update reads the chosen file to find
    // description and extension.
    ChooseStylesheet();
    UpdateStylesheetInfo();
}

// The controls are kept as members, since the later methods read the chosen file and the target
// path from them and not from the model.
void ReportController::BuildDialog()
{
    auto* const dialog = new GUI::StandardDialogC;
    m_uxStylesheet = new GUIEx::FileComboLineCtrlC;
    m_uxStylesheet->SetLabel(StringC(AT_AppId, P_FWT_STYLESHEET));
    GUIEx::FileComboModelC& stylesheets = *m_uxStylesheet->GetModel();
    stylesheets.SetText(StringC(AT_AppId, T_FWT_STYLESHEETS));
    stylesheets.SetFilter("*.xsl");
    stylesheets.SetFolder(IO::F_Formats);
    // No stylesheet is a valid choice, so both the file list and the input check have to allow an
    // empty line. Write then makes plain XML.
    stylesheets.SetOption(GUIEx::FileComboModelC::FO_NoFile);
    m_uxStylesheet->SetPersistence(STYLESHEET_ARCHIVE, AT_AppId);
    m_uxStylesheet->SetEmptyAllowed(true);
    dialog->AddCtrl(m_uxStylesheet, MI_Stylesheet);
    dialog->AddCtrl(m_uxStylesheetDescription = new GUI::TextCtrlC, MI_Description);
    VERIFY(dialog->Group(m_uxStylesheet, m_uxStylesheetDescription));

    // One call makes the lines for device, folder and name and ties them to their model items. The
    // filter is only a start: UpdateStylesheetInfo changes it to the extension of the stylesheet.
    m_uxToFilename =
        GUIEx::FileNewComboLineCtrlC::AddLines(*dialog, "*.xml", {MI_ReportDevice, MI_ReportFolder, MI_ReportFilename});
    m_uxToFilename->GetFileModel()->SetText(StringC(AT_AppId, T_FWT_REPORT));
    VERIFY(AddDialog(DLG_File, dialog, true));
}

/// That of the last time. The first report of all is a page to look at.
void ReportController::ChooseStylesheet()
{
    const StringC page("OptMonitoringReport[EN].xsl");
    GUI::ComboBoxDynCtrlC& choice = *m_uxStylesheet->GetComboBoxDynInputCtrl();
    choice.GetListIterator();  // makes the list
    // Nothing stored means first use. As SaveSettings runs only after a report was written,
    // opening and leaving the dialog doesn't end the first use.
    const bool isFirst = !CPI::SystemArchiveC(AT_AppId, STYLESHEET_ARCHIVE).Load();
    // The page must exist before it is selected, because the selection is expected to succeed.
    if (isFirst && IO::File::Exists(IO::Path::Combine(m_uxStylesheet->GetModel()->ComposePath(), page))) {
        VERIFY(choice.SetSelectedStr(page));
    }
}

void ReportController::OnUserEvent(int event, int ctrlId)
{
    GControllerC::OnUserEvent(event, ctrlId);
    // Whatever event the stylesheet line sends leads here, without asking which one it was. The
    // base class has handled it by then.
    if (ctrlId == MI_Stylesheet) {
        UpdateStylesheetInfo();
    }
}

/// What the stylesheet says of itself; the report gets the extension of the files that it makes.
void ReportController::UpdateStylesheetInfo()
{
    // These two values stay when no stylesheet is chosen or its file is gone: a general text and
    // plain XML.
    StringC description(AT_AppId, L_FWT_STYLESHEET_DESCRIPTION);
    StringC extension("xml");
    const GUIEx::FileComboModelC& chosen = *m_uxStylesheet->GetModel();
    if (!chosen.IsEmpty() && IO::File::Exists(chosen.GetPathToFile())) {
        IO::XslTransformer reader;
        const auto info = reader.ReadStylesheetInfo(chosen.GetPathToFile());
        description = info.fileDesc;
        // A fault is only shown here, below the description. The choice stays as it is, and Write
        // refuses it when the user goes on.
        if (const int fault = FindFault(reader, info); fault != 0) {
            description += StringC("\n\n") + StringC(AT_AppId, fault);
        }
        extension = GetExtension(info);
    }
    m_uxStylesheetDescription->SetText(description);
    // The filter has to change before the name is read back, so that the model receives the name
    // that goes with the new extension.
    m_uxToFilename->ChangeFilter(StringC("*.") + extension);
    // The line shows the item again whenever the screen comes up.
    static_cast<ReportModel*>(GetModel())->SetItemVal(MI_ReportFilename, m_uxToFilename->GetNewFileName());
}

void ReportController::SaveSettings()
{
    m_uxStylesheet->SaveSelection();
    VERIFY(MakePersistence().Save(static_cast<ReportModel*>(GetModel()), STORED_VERSION));
}

// The report.

void ReportController::OnF1Pressed()
{
    using MessageT = GUI::MessageDialogC;
    constexpr unsigned number = 11001;
    API::Log(LOG, 3, "RC.OnF1Pressed");
    // With inputs that don't pass, nothing is written and the dialog stays open.
    if (!GUI::CheckInputs(*GetDialog(DLG_File))) {
        return;
    }
    const StringC path = m_uxToFilename->GetNewFilePath();
    const bool isWritten = Write(path);
    API::Log(LOG, 3, "RC.OnF1Pressed end");
    // After a failure or a cancel the dialog stays open for another try, and the settings of the
    // last good report remain stored.
    if (!isWritten) {
        return;
    }
    SaveSettings();
    // Read before Close, so that nothing after it needs the controls of the dialog.
    const bool isPage = !m_uxStylesheet->GetModel()->IsEmpty();
    const StringC question = GUI::FormatText(AT_AppId, M_FWT_REPORT_OK, IO::Path::GetFileName(path));
    // Yes leaves the dialog open for a further report. Any other answer closes it and, if a
    // stylesheet was used, displays the file.
    if (ShowMessage(MessageT::MT_Question, number, question, MessageT::MBR_Yes | MessageT::MBR_No) !=
        MessageT::MBR_Yes) {
        Close(EC_KEY_CONT);
        if (isPage) {
            CPI::Sensor()->DisplayFile(path);
        }
    }
}

// Gives true only when the file was written. The checks run from cheap to costly, and each one
// that fails ends the method before the target is touched.
bool ReportController::Write(const StringC& path)
{
    const GUIEx::FileComboModelC& stylesheet = *m_uxStylesheet->GetModel();
    const StringC noMedium = GUI::FormatText(AT_AppId, M_FWT_EXCEPTION_IO, IO::Path::GetFileName(path));
    Report report(m_results);
    if (stylesheet.IsEmpty()) {
        // The && keeps the progress dialog away when the check for free space fails.
        return UTLEx::CmdCheckFreeSpace(path, report.EstimateSize()).Execute() &&
               ShowProgress([&](auto& progress) { return report.Write(path, progress) ? StringC() : noMedium; });
    }
    IO::XslTransformer reader;
    const auto info = reader.ReadStylesheetInfo(stylesheet.GetPathToFile());
    // Checked again from the file itself, because the dialog shows a fault but doesn't prevent the
    // choice.
    if (const int fault = FindFault(reader, info); fault != 0) {
        constexpr unsigned notValid = 9001;
        ShowError(notValid, StringC(AT_AppId, fault));
        return false;
    }
    StyledReport styled(report, stylesheet.GetPathToFile(), info);
    // Counted within the extent of a single pass. For a "one by one" stylesheet that extent ends
    // at 50000, so a longer set isn't refused for its full length.
    const auto count = report.CountMeasurements(styled.GetExtent());
    if (const auto most = styled.GetMostAtATime(); count > most) {
        constexpr unsigned tooLong = 9004;
        ShowError(tooLong,
                  GUI::FormatText(AT_AppId, M_FWT_TIME_TOO_LONG, static_cast<int>(count), static_cast<int>(most)));
        return false;
    }
    const auto size = report.EstimateSize(styled.GetExtent());
    // Room is needed in two places: for the XML work file and for the result. The same estimate
    // serves for both.
    return UTLEx::CmdCheckFreeSpace(StyledReport::GetWorkPath(), size).Execute() &&
           UTLEx::CmdCheckFreeSpace(path, size).Execute() && ShowProgress([&](auto& progress) {
               // An empty error after a failure means that the XML couldn't be written, since
               // WritePart clears the error first. Then the text about the medium is shown instead
               // of one from the transformer.
               return styled.Write(path, progress) ? StringC()
                      : styled.GetError().IsEmpty()
                          ? noMedium
                          : GUI::FormatText(AT_AppId, M_FWT_EXCEPTION_XSLT, styled.GetError());
           });
}

// Runs the given function with a progress dialog on screen. The function returns the text of its
// error, or an empty one when it succeeded.
bool ReportController::ShowProgress(const std::function<StringC(GUIEx::ProgressI& progress)>& write)
{
    GUIEx::ProgressDialog progress;
    progress.SetTitle(StringC(0, HT_WritingFile));
    progress.Show();
    const StringC error = write(progress);
    progress.Hide();
    // A cancel gets no message, as the user knows of it, but the method still returns false
    // because the text isn't empty.
    if (!error.IsEmpty() && !progress.IsCanceled()) {
        constexpr unsigned notWritten = 9002;
        ShowError(notWritten, error);
    }
    return error.IsEmpty();
}

}  // namespace FWT
