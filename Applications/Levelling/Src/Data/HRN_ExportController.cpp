#include "HRN_ExportController.h"

#include "ABL_AppConfigModel.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_MemoryDeviceCtrl.h"
#include "API_Assert.h"
#include "API_File.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "GUIEx_ProgressDialog.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "HRN_LineExport.h"
#include "HRN_LineList.h"
#include "HRN_Model.h"
#include "HRN_Texts.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "ODM_DbDatabase.h"

#include <algorithm>
#include <array>

namespace HRN {
namespace {

using MessageT = GUI::MessageDialogC;

enum FolderChoiceT { FC_Data = 0, FC_Job = 1 };

}  // namespace

ExportControllerC::ExportControllerC(ModelC* model)
    : m_pDevice(new ABL::MemoryDeviceCtrlC), m_pAllLines(new GUI::CheckBoxCtrlC(Text(TX_AllLines)))
{
    constexpr int longestName = 64;

    SetModel(model);
    auto* dialog = new GUI::StandardDialogC(Text(TX_ExportLines));
    VERIFY(AddDialog(1, dialog, true));
    AddChoice(CI_Format, Text(TX_Format), Text(TX_FormatText), Text(TX_FormatLandXml), model->GetExportFormat());
    m_pDevice->SetLabel(StringC(0, HT_ToDevice));
    dialog->AddCtrl(m_pDevice, CI_Device);
    AddChoice(CI_Folder, Text(TX_Folder), L"Data", StringC(0, V_SAME_AS_JOB_TOK), model->GetExportFolder());
    auto* name = new GUI::ComboLineCtrlC(CI_FileName, Text(TX_FileName), GUI::IC_String);
    name->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_FileName);
    name->GetStringInputCtrl()->SetCharsCountMax(longestName);
    name->SetText(model->GetMeasJobDatabase()->GetJobName());
    name->SetEmptyAllowed(false);
    dialog->AddCtrl(name);
    m_pAllLines->SetValue(model->GetExportAllLines());
    dialog->AddCtrl(m_pAllLines, CI_AllLines);
    VERIFY(dialog->Group(CI_Device, CI_FileName));

    using ABL::AppSystemInfoC;
    if (!m_pDevice->SetSelectedMemDevice(static_cast<AppSystemInfoC::eDevicesT>(model->GetExportDevice()))) {
        m_pDevice->SetSelectedMemDevice(AppSystemInfoC::GetDefaultDevice());
    }
    OnFolderChanged();
    SetKey(F1, StringC(0, HT_Continue));
}

ModelC& ExportControllerC::GetLevelling() const
{
    return static_cast<ModelC&>(*GetModel());
}

void ExportControllerC::AddChoice(int ctrlId, const StringC& label, const StringC& first, const StringC& second,
                                  int chosen)
{
    auto* line = new GUI::ComboLineCtrlC(ctrlId, label, GUI::IC_ComboBox);
    line->GetComboBoxInputCtrl()->AddItem(first, 0);
    line->GetComboBoxInputCtrl()->AddItem(second, 1);
    line->GetComboBoxInputCtrl()->SetSelectedId(chosen);
    static_cast<GUI::StandardDialogC*>(GetDialog(1))->AddCtrl(line);
}

void ExportControllerC::OnUserEvent(int event, int ctrlId)
{
    if (event == EV_Chosen && ctrlId == CI_Folder) {
        OnFolderChanged();
    }
}

void ExportControllerC::OnFolderChanged()
{
    const bool inJob = GetComboLine(CI_Folder)->GetComboBoxInputCtrl()->GetSelectedId() == FC_Job;
    if (inJob) {
        using ABL::AppSystemInfoC;
        m_pDevice->SetSelectedMemDevice(AppSystemInfoC::Instance()->GetJobDevice(AppSystemInfoC::JM_MeasJob));
    }
    m_pDevice->SetCtrlState(inJob ? GUI::BaseCtrlC::CS_FocusUnable : GUI::BaseCtrlC::CS_ReadWrite);
}

void ExportControllerC::KeepChoices()
{
    ModelC& model = GetLevelling();
    model.SetExportFormat(GetComboLine(CI_Format)->GetComboBoxInputCtrl()->GetSelectedId());
    model.SetExportDevice(m_pDevice->GetSelectedDevice());
    model.SetExportFolder(GetComboLine(CI_Folder)->GetComboBoxInputCtrl()->GetSelectedId());
    StringC name = GetComboLine(CI_FileName)->GetStringInputCtrl()->GetString();
    name.Trim();  // keyboards on the screen add a blank to each word
    model.SetExportFileName(name);
    model.SetExportAllLines(m_pAllLines->IsChecked());
}

bool ExportControllerC::IsMemoryDeviceReady() const
{
    const auto device = static_cast<unsigned>(GetLevelling().GetExportDevice());
    const int request = device == CPI::SensorC::DE_SDCard ? HT_InsertSdCard : HT_InsertUsbStick;
    while ((CPI::Sensor()->GetPresentDevices() & device) == 0) {
        if (GUI::ShowMessageBox(MessageT::MT_Warning, static_cast<unsigned>(request), StringC(0, request),
                                MessageT::MBR_Retry | MessageT::MBR_Refuse) != MessageT::MBR_Retry) {
            return false;
        }
    }
    return true;
}

/// The user may give an extension of his own. "Lot 3.2" and "24.12.2026" have none.
StringC ExportControllerC::GetFileName() const
{
    const StringC name = GetLevelling().GetExportFileName();
    const StringC extension = IO::Path::GetExtension(name);
    // Anything else may be the end of another file's name, the job's for one.
    const bool isComplete = std::ranges::any_of(std::array{L".csv", L".txt", L".xml"}, [&](const wchar_t* known) {
        return extension.CompareNoCase(known) == 0;
    });
    return isComplete ? name : name + StringC(GetLevelling().GetExportFormat() == EF_LandXml ? L".xml" : L".csv");
}

std::optional<ExportT> ExportControllerC::MakeFile(GUIEx::ProgressI& progress) const
{
    const ModelC& model = GetLevelling();
    const bool landXml = model.GetExportFormat() == EF_LandXml;
    std::vector<ODM::DbApplicationRefC> lines;
    if (model.GetExportAllLines()) {
        const LineListIteratorC all(model.GetMeasJobDatabase());
        for (int i = 0; const LineRowDataC* row = all.GetRowAt(i); ++i) {
            // A line without a complete station has nothing to show an office program.
            if (!landXml || row->m_dTotalDistance > 0.0) {
                lines.push_back(row->m_refLine);
            }
        }
    } else {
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
    constexpr unsigned confirmReplace = 8216;
    constexpr unsigned nothingWritten = 8217;
    constexpr unsigned written = 8218;

    KeepChoices();
    const ModelC& model = GetLevelling();
    if (model.GetExportFileName().IsEmpty()) {
        GetDialog(1)->ShowInfoText(GUI::GetMissingText(*GetComboLine(CI_FileName)));
        GetComboLine(CI_FileName)->SetFocus();
        return;
    }
    if (!IsMemoryDeviceReady()) {
        return;
    }
    const int folder = model.GetExportFolder() == FC_Job ? IO::F_MeasJob : IO::F_Data;
    const StringC name = GetFileName();
    const StringC path = IO::Path::Combine(IO::Utils::ComposePath(model.GetExportDevice(), folder), name);
    if (IO::File::Exists(path) && !GUI::Ask(confirmReplace, GUI::FormatText(APPLICATION_ID, TX_ReplaceFile, name))) {
        return;
    }

    std::optional<ExportT> file;
    bool success = false;
    {
        GUIEx::ProgressDialog progress;
        progress.SetTitle(Text(TX_ExportLines));
        progress.Show();
        file = MakeFile(progress);
        if (progress.IsCanceled()) {
            return;
        }
        // Without a line there is no document, and none takes the place of an older file.
        success = file && (file->m_bytes.empty() || API::WriteWholeFile(path, file->m_bytes));
    }
    if (!success) {
        GUI::Tell(nothingWritten, GUI::FormatText(APPLICATION_ID, TX_NotWritten, name), GUI::MessageDialogC::MT_Error);
    } else if (file->m_iCount == 0) {
        GUI::Tell(nothingWritten, Text(TX_NothingToExport));
    } else {
        GUI::Tell(written, GUI::FormatText(APPLICATION_ID, TX_Written, file->m_iCount, name),
                  GUI::MessageDialogC::MT_Information);
        Close(EC_KEY_CONT);
    }
}

}  // namespace HRN
