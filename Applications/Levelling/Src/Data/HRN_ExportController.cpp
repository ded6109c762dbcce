/*
 * Writes the current line or the job's lines to a text or LandXML file. The constructor fills the
 * inputs from the model's session, and KeepChoices puts them back there. MakeFile reads the
 * session, not the controls, so KeepChoices has to run before it. The content is built whole in
 * memory and reaches the disk only after that has succeeded.
 */
#include "HRN_ExportController.h"

#include "ABL_AppConfigModel.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_FileNewComboLineCtrl.h"
#include "GUIEx_ProgressDialog.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "HRN_LineExport.h"
#include "HRN_LineList.h"
#include "HRN_Model.h"
#include "HRN_Texts.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "ODM_DbDatabase.h"
#include "UTLEx_CheckFreeSpace.h"

namespace HRN {
namespace {

// These numbers serve as ids in the combo box and are kept in the session, which outlasts the
// program. Changing one would turn a remembered choice into another.
enum FormatT { EF_Text = 0, EF_LandXml = 1 };
// The session's own numbers for the folder, translated to and from those of IO. Whatever isn't
// FC_Job opens the data folder.
enum FolderChoiceT { FC_Data = 0, FC_Job = 1 };

StringC GetFilter(int format)
{
    return format == EF_LandXml ? L"*.xml" : L"*.csv";
}

}  // namespace

ExportControllerC::ExportControllerC(ModelC* model) : m_pAllLines(new GUI::CheckBoxCtrlC(Text(TX_AllLines)))
{
    SetModel(model);
    const auto& session = model->m_session;
    auto* dialog = new GUI::StandardDialogC(Text(TX_ExportLines));
    VERIFY(AddDialog(1, dialog, true));
    auto* format = new GUI::ComboLineCtrlC(CI_Format, Text(TX_Format), GUI::IC_ComboBox);
    format->GetComboBoxInputCtrl()->AddItem(Text(TX_FormatText), EF_Text);
    format->GetComboBoxInputCtrl()->AddItem(Text(TX_FormatLandXml), EF_LandXml);
    format->GetComboBoxInputCtrl()->SetSelectedId(session.m_nExportFormat);
    dialog->AddCtrl(format);
    m_pFile = GUIEx::FileNewComboLineCtrlC::AddLines(*dialog, GetFilter(session.m_nExportFormat),
                                                     {CI_Device, CI_Folder, CI_FileName});
    m_pFile->GetFileModel()->SetText(Text(TX_ExportLines));
    m_pFile->GetFileModel()->m_otherExtensions = {L".csv", L".txt", L".xml"};
    // The job's name is the proposal, so the measurement job must be open when this screen is
    // made: its database is null otherwise.
    m_pFile->SetNewFileName(model->GetMeasJobDatabase()->GetJobName());
    m_pFile->AppendDefaultExtension();
    m_pFile->ShowPlace(session.m_nExportDevice, session.m_nExportFolder == FC_Job ? IO::F_MeasJob : IO::F_Data);
    m_pAllLines->SetValue(session.m_bExportAllLines);
    dialog->AddCtrl(m_pAllLines, CI_AllLines);
    SetKey(F1, StringC(0, HT_Continue));
}

ModelC& ExportControllerC::GetLevelling() const
{
    return static_cast<ModelC&>(*GetModel());
}

int ExportControllerC::GetFormat() const
{
    return GetComboLine(CI_Format)->GetComboBoxInputCtrl()->GetSelectedId();
}

void ExportControllerC::OnUserEvent(int event, int ctrlId)
{
    // Only the choice of a format matters here, since the filter of the file lines depends on it:
    // from text to LandXML it goes from *.csv to *.xml.
    if (event == EV_Chosen && ctrlId == CI_Format) {
        m_pFile->ChangeFilter(GetFilter(GetFormat()));
    }
}

void ExportControllerC::KeepChoices()
{
    auto& session = GetLevelling().m_session;
    session.m_nExportFormat = static_cast<short>(GetFormat());
    session.m_nExportDevice = static_cast<short>(m_pFile->GetDevice());
    session.m_nExportFolder = m_pFile->GetFolder() == IO::F_MeasJob ? FC_Job : FC_Data;
    session.m_bExportAllLines = m_pAllLines->IsChecked();
}

// Gives nothing when the export fails. Otherwise the result holds the bytes to write and the count
// that OnF1Pressed reports.
std::optional<ExportT> ExportControllerC::MakeFile(GUIEx::ProgressI& progress) const
{
    const ModelC& model = GetLevelling();
    const bool landXml = model.m_session.m_nExportFormat == EF_LandXml;
    std::vector<ODM::DbApplicationRefC> lines;
    if (model.m_session.m_bExportAllLines) {
        const LineListIteratorC all(model.GetMeasJobDatabase());
        // GetRowAt answers null past the last row, which ends the loop; without rows the exporter
        // gets an empty vector.
        for (int i = 0; const LineRowDataC* row = all.GetRowAt(i); ++i) {
            // A line without a complete station has nothing to show an office program.
            if (!landXml || row->m_dTotalDistance > 0.0) {
                // With a total distance of 0.0 a line still goes into the text file but is left
                // out of LandXML.
                lines.push_back(row->m_refLine);
            }
        }
    } else {
        // The current line is passed on without the distance test, in either format.
        lines.push_back(model.GetApplication());
    }
    if (!landXml) {
        return ExportText(lines, &progress);
    }
    SDI::VersionC version;
    ABL::AppConfigModelC::ReadAppVersion(APPLICATION_ID, version);
    return ExportLandXml(lines, version, &progress);
}

void ExportControllerC::OnF1Pressed()
{
    constexpr unsigned nothingWritten = 8217;
    constexpr unsigned written = 8218;

    // Kept before the inputs are checked, so the choices stay remembered even when the check fails
    // or the user cancels.
    KeepChoices();
    if (!GUI::CheckInputs(*GetDialog(1))) {
        return;
    }
    std::optional<ExportT> file;
    {
        // The block ends the progress dialog before a message appears or the file is written; the
        // result is declared outside to outlive it.
        GUIEx::ProgressDialog progress;
        progress.SetTitle(Text(TX_ExportLines));
        progress.Show();
        file = MakeFile(progress);
        // A cancel counts even if MakeFile still returned a result, and nothing is written then.
        if (!file || progress.IsCanceled()) {
            return;  // what failed was told
        }
    }
    // Without a line there is no document, and none takes the place of an older file.
    const StringC path = m_pFile->GetNewFilePath();
    // When writing fails the screen stays open, so that the user can choose another place or name.
    if (!file->m_bytes.empty() && !UTLEx::WriteFile(path, file->m_bytes)) {
        return;
    }
    // A count of 0 leaves the screen open for another choice; it closes only once lines were
    // exported.
    if (file->m_iCount == 0) {
        GUI::Tell(nothingWritten, Text(TX_NothingToExport));
    } else {
        GUI::Tell(written, GUI::FormatText(APPLICATION_ID, TX_Written, file->m_iCount, IO::Path::GetFileName(path)),
                  GUI::MessageDialogC::MT_Information);
        Close(EC_KEY_CONT);
    }
}

}  // namespace HRN
