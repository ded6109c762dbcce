/*
 * Runs the export screen from the choice of a job to the closing message. The constructor builds
 * the lines, and OnInitController loads the settings and fills them in. F1 stores the choices,
 * checks them, lets the derived class ask about existing output, and then converts. The settings
 * model is shared with the settings and filter screens, which work on the same values.
 */
#include "EXP_BaseController.h"

#include "ABL_DataManagementController.h"
#include "ABL_JobComboBox.h"
#include "ABL_MemoryDeviceCtrl.h"
#include "API_Assert.h"
#include "API_File.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "EXP_Progress.h"
#include "GUIEx_FileComboModel.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbTransformationSet.h"

namespace EXP {

using ABL::AppSystemInfoC;

BaseControllerC::BaseControllerC(BaseConfigModelC* config, const StringC& title, const StringC& nameLabel)
    : m_pJobs(new ABL::JobComboBoxC(ODM::DbJobC::SK_Survey, false)), m_pDevice(new ABL::MemoryDeviceCtrlC)
{
    constexpr int longestName = 64;

    SetModel(config);
    auto* dialog = new GUI::StandardDialogC(title);
    VERIFY(AddDialog(DID_Dialog, dialog, true));
    auto* job = new GUI::ComboLineCtrlC(CI_Job, StringC(0, HT_Job), GUI::IC_ComboBoxDyn);
    job->SetInputCtrl(m_pJobs, GUI::IC_ComboBoxDyn);
    dialog->AddCtrl(job);
    auto* system = new GUI::ComboLineCtrlC(CI_CoordinateSystem, StringC(0, HT_CoordinateSystem), GUI::IC_String);
    system->SetCtrlState(GUI::CS_FocusUnable);
    dialog->AddCtrl(system);
    m_pDevice->SetLabel(StringC(0, HT_ToDevice));
    dialog->AddCtrl(m_pDevice, CI_Device);
    auto* folder = new GUI::ComboLineCtrlC(CI_Folder, StringC(0, HT_Folder), GUI::IC_ComboBox);
    folder->GetComboBoxInputCtrl()->AddItem(StringC(0, V_DEVICE_DIR_DATA_TOK), BaseConfigModelC::ED_Data);
    folder->GetComboBoxInputCtrl()->AddItem(StringC(0, V_SAME_AS_JOB_TOK), BaseConfigModelC::ED_Job);
    dialog->AddCtrl(folder);
    auto* name = new GUI::ComboLineCtrlC(CI_Name, nameLabel, GUI::IC_String);
    name->GetStringInputCtrl()->SetCharsCountMax(longestName);
    name->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_FileName);
    name->SetEmptyAllowed(false);
    dialog->AddCtrl(name);
    VERIFY(dialog->Group(CI_Job, CI_CoordinateSystem));
    VERIFY(dialog->Group(CI_Device, CI_Name));
}

BaseConfigModelC* BaseControllerC::GetConfigModel() const
{
    // The cast relies on the constructor having set a BaseConfigModelC as the model.
    return static_cast<BaseConfigModelC*>(GetModel());
}

void BaseControllerC::OnInitController()
{
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    SetKey(SHIFT_F4, StringC(0, HT_Filter));
    // Loaded here because CreateConfigController is pure virtual and cannot be dispatched to the
    // derived class from the constructor. The controller is temporary; the loaded values remain in
    // the model, which the lines below read.
    VERIFY(CreateConfigController()->LoadConfigData());

    AppSystemInfoC* jobs = AppSystemInfoC::Instance();
    m_pJobs->Select(jobs->GetJobName(AppSystemInfoC::JM_MeasJob), jobs->GetJobDevice(AppSystemInfoC::JM_MeasJob));
    m_pDevice->SetChosenDevice(static_cast<AppSystemInfoC::eDevicesT>(GetConfigModel()->GetExportDevice()));
    GetComboLine(CI_Folder)->GetComboBoxInputCtrl()->SetSelectedId(GetConfigModel()->GetOutputFolderType());
    // Follows the selection of job and folder type, since it reads both.
    ShowJob();
    ControllerC::OnInitController();
}

void BaseControllerC::OnUserEvent(int event, int ctrlId)
{
    if (event == EV_Chosen && ctrlId == CI_Job) {
        ShowJob();
    } else if (event == EV_Chosen && ctrlId == CI_Folder) {
        OnFolderTypeChanged();
    }
}

void BaseControllerC::ShowJob()
{
    GUI::ComboLineCtrlC* name = GetComboLine(CI_Name);
    // Decided before Open replaces the job, as it compares with the old job's name. With job Site1
    // and the name Site1, choosing Site2 changes the name to Site2; a typed name such as North
    // stays.
    const bool isOfJob = !m_job.IsOpen() || name->IsEmpty() ||
                         name->GetStringInputCtrl()->GetString() == m_job.GetJobName();  // else the user's own
    m_job.Open(m_pJobs->GetSelectedDbInfo(), m_pJobs->GetSelectedDevice());
    ODM::DbTransformationSetC system;
    GetComboLine(CI_CoordinateSystem)->SetText(m_job.GetJobTrfSet(system) ? system.GetName() : StringC());
    if (isOfJob) {
        name->SetText(m_job.IsOpen() ? m_job.GetJobName() : StringC());
    }
    // The new job may be on another device, which matters when the output goes to the job's
    // folder.
    OnFolderTypeChanged();
}

void BaseControllerC::OnFolderTypeChanged()
{
    if (GetComboLine(CI_Folder)->GetComboBoxInputCtrl()->GetSelectedId() == BaseConfigModelC::ED_Job) {
        m_pDevice->FollowJob(m_pJobs->GetSelectedDevice());
    } else {
        m_pDevice->FollowUser();
    }
}

void BaseControllerC::KeepChoices()
{
    // Keeps the value that OnInitController hands back to SetChosenDevice; the run itself asks
    // GetSelectedDevice.
    GetConfigModel()->SetExportDevice(m_pDevice->GetChosenDevice());
    GetConfigModel()->SetOutputFolderType(GetComboLine(CI_Folder)->GetComboBoxInputCtrl()->GetSelectedId());
    StoreSettings();
}

void BaseControllerC::StoreSettings()
{
    // A failure is only shown, so an export that was asked for still goes on.
    if (!CreateConfigController()->StoreConfigData()) {
        GUI::ShowInfoText(StringC(0, HT_SettingsNotStored));
    }
}

void BaseControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    // Other exit codes store nothing.
    if (id == CID_Filter && exitCode == EC_KEY_CONT) {
        StoreSettings();  // the settings screen reads them anew
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

void BaseControllerC::OnSHF1Pressed()
{
    Open(CID_Config, CreateConfigController());
}

void BaseControllerC::OnSHF4Pressed()
{
    Open(CID_Filter,
         std::make_unique<ABL::DMFilterControllerC>(&GetConfigModel()->GetPointFilterSetting(), m_job.GetDatabase()));
}

bool BaseControllerC::PrepareRun(BaseConfigC& config)
{
    if (!m_job.IsOpen()) {
        GUI::ShowHostMessage(HT_ChooseJob);
        return false;
    }
    StringC name = GetComboLine(CI_Name)->GetStringInputCtrl()->GetString();
    name.Trim();
    // The name "Site. ." shrinks to "Site. ", "Site." and then "Site", while a name of dots alone
    // ends up empty and is reported as missing. The test for empty comes first because a length of
    // 0 would compare with -1, the usual answer for not found.
    while (!name.IsEmpty() &&
           (name.ReverseFind(L'.') == name.GetLength() - 1 || name.ReverseFind(L' ') == name.GetLength() - 1)) {
        name = name.Left(name.GetLength() - 1);  // no folder may end like this on the office's computer
    }
    if (name.IsEmpty()) {
        GUI::TellMissing(*GetComboLine(CI_Name));
        return false;
    }
    const auto device = m_pDevice->GetSelectedDevice();
    if (!GUIEx::FileComboModelC(0, device).ValidateNewFileName(name)) {
        GetDialog(DID_Dialog)->SetFocus(CI_Name);
        return false;
    }
    // Read from the model, not from the line on the screen, so KeepChoices has to run before this.
    const bool inJob = GetConfigModel()->GetOutputFolderType() == BaseConfigModelC::ED_Job;
    StringC folder;
    if (CPI::Sensor()->GetPath(static_cast<unsigned>(device),
                               inJob ? CPI::SensorC::ftAddJobs : CPI::SensorC::ftUserAscii, folder) != CPI::RC_OK) {
        GUI::ShowHostMessage(HT_DeviceMissing);
        return false;
    }
    if (inJob) {
        folder += m_job.GetDatabase()->GetInfo().GetSubFolder();
    }
    // Borrowed from m_job, which has to stay open until the conversion is over.
    config.m_pJob = m_job.GetDatabase();
    config.m_uExportFlags = GetConfigModel()->GetExportFlag();
    GetConfigModel()->GetPointFilterSetting().GetQuery(config.m_pJob, config.m_pFilter, config.m_pOrder);
    config.m_outputPath = API::ToSystemPath(folder);
    config.m_strOutputName = name;
    return true;
}

void BaseControllerC::OnF1Pressed()
{
    // Stored before the checks, so the choices are kept even if the export is refused or
    // cancelled.
    KeepChoices();
    BaseConfigC config;
    // CheckOutput sees a config only after PrepareRun has filled it completely.
    if (PrepareRun(config) && CheckOutput(config)) {
        Run(config);
    }
}

void BaseControllerC::Run(const BaseConfigC& config)
{
    const std::unique_ptr<BaseConverterC> converter = CreateConverter(config);
    ResultT result = RC_Ok;
    {
        // The inner block destroys the progress dialog before ShowResult puts up its message. The
        // converter lives longer than the dialog, so its pointer is cleared before the block ends.
        ExportProgress progress;
        converter->SetProgress(&progress);
        result = converter->Convert();
        converter->SetProgress(nullptr);
    }
    ShowResult(result, converter->GetDataInfo());
}

StringC BaseControllerC::GetSummary(const BaseDataInfoC& info) const
{
    constexpr int summary = 8611;

    return GUI::FormatText(0, summary, info.m_iPoints, info.m_iLines, info.m_iAreas, info.m_iImages, 0);
}

void BaseControllerC::ShowResult(ResultT result, const BaseDataInfoC& info)
{
    constexpr int notWritten = 8566, noSpace = 8567, endedEarly = 8572;
    constexpr unsigned summaryNumber = 9997;
    constexpr unsigned long long kibibyte = 1024;

    // Success alone closes the screen; after other results it stays open for another try.
    switch (result) {
        case RC_Ok:
            GUI::Tell(summaryNumber, GetSummary(info), GUI::MessageDialogC::MT_Information);
            Close(EC_KEY_QUIT);
            break;
        // The user cancelled and needs no message.
        case RC_Cancelled:
            break;
        case RC_NotWritten:
            GUI::Tell(RC_NotWritten, StringC(0, notWritten));
            break;
        case RC_NoSpace:
            // Rounded up to whole kibibytes, so that the space asked for is enough: 1024 bytes
            // give 1, 1025 give 2.
            GUI::Tell(RC_NoSpace,
                      GUI::FormatText(0, noSpace, static_cast<long>((info.m_uNeededSpace + kibibyte - 1) / kibibyte)));
            break;
        default:
            // Results without a case of their own, such as RC_JobError, share one text and differ
            // by the number shown.
            GUI::Tell(static_cast<unsigned>(result), StringC(0, endedEarly));
            break;
    }
}

}  // namespace EXP
