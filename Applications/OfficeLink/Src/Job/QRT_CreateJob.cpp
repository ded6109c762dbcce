/*
 * Makes a measurement job from a project file: the user picks the file and the device, the job
 * gets a proposed name and description, and a copy of the file goes into the job's folder. The
 * model holds the input, the dialog writes the choices into it and shows the proposals, and the
 * controller checks and acts on F1. After a change of the file or of the job's device,
 * ProposeJobName has to run before ShowProposal. The devices and the file of the last success are
 * loaded at the start.
 */
#include "QRT_CreateJob.h"

#include "ABL_DatabaseListIterator.h"
#include "ABL_JobComboBox.h"
#include "ABL_JobManagementController.h"
#include "ABL_MemoryDeviceCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CPI_Record.h"
#include "CPI_Sensor.h"
#include "GUIEx_FileComboLineCtrl.h"
#include "GUIEx_FileComboModel.h"
#include "GUI_BusyIndicator.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_TextCtrl.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "QRT_Texts.h"
#include "UTL_TextIncrementer.h"

#include <utility>

namespace QRT {
namespace {

using ABL::AppSystemInfoC;

constexpr int DLG_Main = 1;
constexpr int CREATE_ARCHIVE = 4;
constexpr unsigned VERSION = 2;
constexpr int LONGEST_NAME = 16;
constexpr int DESCRIPTION_LINE = 32;

/// The project file chosen last, and where the job goes.
struct ChoiceT {
    unsigned short m_uFileDevice = 0;
    unsigned short m_uJobDevice = 0;
    StringC m_strFileName;

    template <class VisitT>
    bool Visit(VisitT visit)
    {
        // The fields are visited in this order, and the first one that the visitor refuses ends
        // the walk.
        return visit(m_uFileDevice) && visit(m_uJobDevice) && visit(m_strFileName);
    }
};

void ShowError(int token, const StringC& insert = {})
{
    GUI::Tell(static_cast<unsigned>(token), GUI::FormatText(APP_ID, token, insert), GUI::MessageDialogC::MT_Error);
}

bool IsPresent(int device)
{
    // Devices are bits of one mask, so 0 is never present.
    return (CPI::Sensor()->GetPresentDevices() & static_cast<unsigned>(device)) != 0;
}

}  // namespace

CreateJobModelC::CreateJobModelC()
{
    for (const int item : {MI_nFileDevice, MI_nJobDevice}) {
        AddItem(item, VT_Short);
        SetItemVal(item, static_cast<short>(AppSystemInfoC::eSDCard));
    }
    for (const int item : {MI_strFileName, MI_strJobName, MI_strJobDesc1, MI_strJobDesc2}) {
        AddItem(item, VT_WString);
        SetItemVal(item, StringC());
    }
}

/// A card that was taken out gives way to the internal memory.
AppSystemInfoC::eDevicesT CreateJobModelC::GetDevice(int item) const
{
    short device = 0;
    GetItemVal(item, device);
    // Only the answer changes, not the item: once the card is back, the same item leads to it
    // again.
    return IsPresent(device) ? static_cast<AppSystemInfoC::eDevicesT>(device) : AppSystemInfoC::eInternalMemory;
}

StringC CreateJobModelC::GetProjectPath() const
{
    return IO::Path::Combine(IO::Utils::ComposePath(GetFileDevice(), IO::F_Data), GetFileName());
}

void CreateJobModelC::ProposeJobName()
{
    // 13 characters and the three of _01 make up the 16 of LONGEST_NAME. The file
    // MillRoadSurvey2024.qrd gives MillRoadSurvey20; if the job's device has a job of that name,
    // counting starts at MillRoadSurve_01.
    constexpr int counted = 13;
    const StringC file = GetFileName();
    StringC name = IO::Path::ChangeExtension(file).Left(LONGEST_NAME);
    name.Trim();
    ABL::DatabaseListIteratorC jobs(static_cast<unsigned>(GetJobDevice()));
    if (!name.IsEmpty() && jobs.Search(name)) {
        UTL::TextIncrementerC next(name.Left(counted) + L"_01");
        // Ends at the first free name, or when Inc can count no further. In that case the name is
        // still taken, and CheckJobName refuses it later.
        while (jobs.Search(next.GetText()) && next.Inc()) {
        }
        name = next.GetText();
    }
    // A file name of 40 characters, extension included, puts 32 into the first description line
    // and the other 8 into the second. What goes beyond 64 is dropped.
    for (const auto& [item, text] : {std::pair(MI_strJobName, name),
                                     {MI_strJobDesc1, file.Left(DESCRIPTION_LINE)},
                                     {MI_strJobDesc2, file.Mid(DESCRIPTION_LINE, DESCRIPTION_LINE)}}) {
        // An item is replaced only while it still equals the last proposal; at the start both are
        // empty, so the first proposal goes in. With Mill proposed and Mill A typed, the next file
        // leaves Mill A alone. The new proposal is remembered in either case, so an item that is
        // set back to it follows again.
        if (GetItemWStr(item) == std::exchange(m_proposals[item], text)) {
            SetItemVal(item, text);
        }
    }
}

CreateJobDialogC::CreateJobDialogC(CreateJobModelC* model)
    : m_model(*model),
      m_pFileDevice(new ABL::MemoryDeviceCtrlC),
      m_pFile(new GUIEx::FileComboLineCtrlC),
      m_pJobDevice(new GUI::ComboLineCtrlC(GUI::IC_ComboBox))
{
    SetTitle(StringC(APP_ID, T_QRT_CREATE_JOB_FOM_QRT_FILE));
    m_pFileDevice->SetLabel(StringC(0, HT_FromDevice));
    VERIFY(AddCtrl(m_pFileDevice, CreateJobModelC::MI_nFileDevice));
    m_pFile->SetLabel(StringC(APP_ID, P_QRT_PROJECT_FILE));
    m_pFile->GetModel()->SetFolder(IO::F_Data);
    m_pFile->GetModel()->SetText(StringC(APP_ID, T_QRT_PROJECTS_FILES));
    m_pFile->GetModel()->SetFilter(L"*.qrd");
    VERIFY(AddCtrl(m_pFile, CreateJobModelC::MI_strFileName));
    m_pJobDevice->SetLabel(StringC(0, HT_ToDevice));
    GUI::ComboBoxCtrlC& jobDevices = *m_pJobDevice->GetComboBoxInputCtrl();
    for (const auto device : {AppSystemInfoC::eInternalMemory, AppSystemInfoC::eSDCard}) {
        if (IsPresent(device)) {
            jobDevices.AddItem(ABL::MemoryDeviceCtrlC::GetDeviceName(device), device);
        }
    }
    // With a single device there is nothing to choose, so the line does not take the focus.
    m_pJobDevice->SetCtrlState(jobDevices.GetItemCount() > 1 ? GUI::CS_ReadWrite : GUI::CS_FocusUnable);
    VERIFY(AddCtrl(m_pJobDevice, CreateJobModelC::MI_nJobDevice));
    m_fileDeviceObserver.Attach(m_pFileDevice->GetSubject());
    m_fileObserver.Attach(m_pFile->GetSubject());
    m_jobDeviceObserver.Attach(m_pJobDevice->GetSubject());

    const auto addText = [this](int item, const StringC& label, int longest) {
        auto* const line = new GUI::ComboLineCtrlC(item, label, GUI::IC_String);
        line->GetStringInputCtrl()->SetCharsCountMax(longest);
        line->SetEmptyAllowed(item != CreateJobModelC::MI_strJobName);
        AddCtrl(line);
        // One observer serves the three text lines. OnTyped tells them apart by the id, which is
        // the control's and the model's item at once.
        m_typedObserver.Attach(line->GetSubject());
    };
    addText(CreateJobModelC::MI_strJobName, StringC(APP_ID, P_QRT_SOLVANE_JOB_NAME), LONGEST_NAME);
    addText(CreateJobModelC::MI_strJobDesc1, StringC(0, HT_Description), DESCRIPTION_LINE);
    addText(CreateJobModelC::MI_strJobDesc2, StringC(), DESCRIPTION_LINE);
    StringC info(APP_ID, L_QRT_CREATE_JOB_INFO);
    if (const StringC lender = AppSystemInfoC::Instance()->GetJobName(AppSystemInfoC::JM_MeasJob); !lender.IsEmpty()) {
        info += L" " + GUI::FormatText(APP_ID, L_QRT_CREATE_JOB_DEFAULTS, lender);
    }
    AddCtrl(new GUI::TextCtrlC(info));
}

void CreateJobDialogC::RefreshControls()
{
    // The file list has to be built for its device before a file can be selected in it. The
    // devices come from the getters, so a missing card shows as the internal memory.
    m_pFileDevice->SetSelectedMemDevice(m_model.GetFileDevice());
    m_pJobDevice->GetComboBoxInputCtrl()->SetSelectedId(m_model.GetJobDevice());
    m_pFile->GetModel()->SetDevicesAvailable(m_model.GetFileDevice());
    m_pFile->GetModel()->SetDevice(m_model.GetFileDevice(), false);
    m_pFile->UpdateFileList();
    m_pFile->GetComboBoxDynInputCtrl()->SetSelectedStr(m_model.GetFileName());
    ShowProposal();
}

void CreateJobDialogC::TakeFile()
{
    const GUIEx::FileComboModelC& files = *m_pFile->GetModel();
    // An empty list clears the file name, or a file of the device before would remain chosen.
    m_model.SetItemVal(CreateJobModelC::MI_strFileName,
                       files.IsEmpty() ? StringC() : IO::Path::GetFileName(files.GetSelectedFilePath()));
    m_model.ProposeJobName();
    ShowProposal();
}

void CreateJobDialogC::ShowProposal()
{
    for (const int item :
         {CreateJobModelC::MI_strJobName, CreateJobModelC::MI_strJobDesc1, CreateJobModelC::MI_strJobDesc2}) {
        static_cast<GUI::ComboLineCtrlC*>(GetCtrl(item))->SetText(m_model.GetItemWStr(item));
    }
}

void CreateJobDialogC::OnFileDevice(int event)
{
    if (event == GUI::EV_Chosen) {
        m_model.SetItemVal(CreateJobModelC::MI_nFileDevice, static_cast<short>(m_pFileDevice->GetSelectedDevice()));
        m_pFile->GetModel()->SetDevicesAvailable(m_model.GetFileDevice());
        m_pFile->ChangeDevice(m_model.GetFileDevice());
        TakeFile();  // another one, or none
    }
}

void CreateJobDialogC::OnFile(int event)
{
    if (event == GUI::EV_Chosen) {
        TakeFile();
    }
}

void CreateJobDialogC::OnJobDevice(int event)
{
    if (event == GUI::EV_Chosen) {
        m_model.SetItemVal(CreateJobModelC::MI_nJobDevice,
                           static_cast<short>(m_pJobDevice->GetComboBoxInputCtrl()->GetSelectedId()));
        // Which names are taken depends on the device: a name that was counted up for the card may
        // be free in the internal memory.
        m_model.ProposeJobName();
        ShowProposal();
    }
}

void CreateJobDialogC::OnTyped(int event, int id)
{
    if (event == GUI::EV_Entered) {
        StringC text = static_cast<GUI::ComboLineCtrlC*>(GetCtrl(id))->GetStringInputCtrl()->GetString();
        text.Trim();  // keyboards on the screen add a blank to each word
        // ProposeJobName keeps this text for as long as it differs from the last proposal.
        m_model.SetItemVal(id, text);
    }
}

CreateJobControllerC::CreateJobControllerC()
{
    SetApplicationId(APP_ID);
    VERIFY(SetModel(new CreateJobModelC));
}

void CreateJobControllerC::OnInitController()
{
    CreateJobModelC& model = GetCreateJobModel();
    LoadCfgSetData();
    // The file may have gone since it was stored, or its card with it. The name has to be cleared
    // before the proposal, or a job would be proposed for a file that can't be copied.
    if (!IO::File::Exists(model.GetProjectPath())) {
        model.SetItemVal(CreateJobModelC::MI_strFileName, StringC());
    }
    model.ProposeJobName();  // the project chosen last is chosen already, and nobody could choose it again
    SetKey(F1, StringC(0, HT_Continue));
    // The dialog is made only now, when the model holds the file and the proposals that it is
    // going to show.
    VERIFY(AddDialog(DLG_Main, new CreateJobDialogC(&GetCreateJobModel()), true));
    ControllerC::OnInitController();
}

bool CreateJobControllerC::LoadCfgSetData()
{
    ChoiceT choice;
    // Without a record the model keeps what its constructor set: the SD card for both devices and
    // no file.
    if (!CPI::LoadRecord(APP_ID, CREATE_ARCHIVE, VERSION, choice)) {
        return false;
    }
    CreateJobModelC& model = GetCreateJobModel();
    return model.SetItemVal(CreateJobModelC::MI_nFileDevice, static_cast<short>(choice.m_uFileDevice)) &&
           model.SetItemVal(CreateJobModelC::MI_nJobDevice, static_cast<short>(choice.m_uJobDevice)) &&
           model.SetItemVal(CreateJobModelC::MI_strFileName, choice.m_strFileName);
}

bool CreateJobControllerC::StoreCfgSetData() const
{
    const CreateJobModelC& model = GetCreateJobModel();
    // The getters give the devices in use, so with the card out it is the internal memory that is
    // stored.
    return CPI::StoreRecord(APP_ID, CREATE_ARCHIVE, VERSION,
                            ChoiceT{static_cast<unsigned short>(model.GetFileDevice()),
                                    static_cast<unsigned short>(model.GetJobDevice()), model.GetFileName()});
}

void CreateJobControllerC::OnF1Pressed()
{
    // After a failed check or creation the screen stays open and the input is kept.
    if (!CheckJobName() || !CreateJob()) {
        return;
    }
    // Stored only once the job is made, so a failed try doesn't change what is offered next time.
    // A failure here just goes to the log: the job exists already, and the screen still has to
    // close with EC_KEY_CONT.
    if (!StoreCfgSetData()) {
        API::Log("QRT_Quarrant", 6, "The choice of the project file is not stored");
    }
    Close(EC_KEY_CONT);
}

bool CreateJobControllerC::CheckJobName() const
{
    const StringC name = GetCreateJobModel().GetJobName();
    // The file comes before the name, since the name is proposed from it. The first check that
    // fails ends the method, so the user hears of one thing at a time.
    if (GetCreateJobModel().GetFileName().IsEmpty()) {
        GUI::ShowInfoText(StringC(0, HT_ChooseFile));
        return false;
    }
    if (name.IsEmpty()) {
        static_cast<GUI::ComboLineCtrlC*>(GetDialog(DLG_Main)->GetCtrl(CreateJobModelC::MI_strJobName))->SetFocus();
        return false;
    }
    // A name is valid if normalising leaves it unchanged. Any other is refused, not replaced by
    // its normalised form.
    if (IO::Path::NormalizeFileName(name) != name) {
        GUI::ShowInfoText(GUI::FormatText(0, HT_InvalidFileName, name));
        return false;
    }
    // Only the chosen device is searched; the same name on the other one does no harm. A typed
    // name has not been through the search in ProposeJobName, so it is tested here.
    if (ABL::DatabaseListIteratorC(static_cast<unsigned>(GetCreateJobModel().GetJobDevice())).Search(name)) {
        ShowError(M_QRT_JOB_ALREADY_EXITS, name);
        return false;
    }
    return true;
}

/// With its project file or not at all.
bool CreateJobControllerC::CreateJob() const
{
    const GUI::BusyIndicatorC busy;
    const CreateJobModelC& model = GetCreateJobModel();
    AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
    ABL::JobModelC job(model.GetJobDevice(), model.GetJobName());
    // The defaults come from the job that is measured in now, so they have to be taken before
    // ActivateJob puts the new one in its place.
    job.SetDefaultsJob(jobs->GetJobInfo(AppSystemInfoC::JM_MeasJob), jobs->GetJobDevice(AppSystemInfoC::JM_MeasJob));
    job.SetDescription((model.GetItemWStr(CreateJobModelC::MI_strJobDesc1) + L"\n" +
                        model.GetItemWStr(CreateJobModelC::MI_strJobDesc2))
                           .Left(2 * DESCRIPTION_LINE));
    job.SetCreator(L"QUARR-Feld");
    if (!ABL::JobManagementControllerC::CreateNewJob(&job, false)) {
        ShowError(M_QRT_UNABLE_CREATE_JOB);
        return false;
    }
    // The job has to exist first, because the file goes into its folder. If the copy fails, the
    // new job is deleted again, and as ActivateJob has not run yet, the job measured in stays the
    // same.
    if (!CopyProjectFile()) {
        VERIFY(ABL::JobManagementControllerC::DeleteJob(&job.GetDBInfo(), job.GetDevice()));
        ShowError(M_QRT_UNABLE_COPY_QRD_FILE);
        return false;
    }
    ABL::JobComboBoxC::ActivateJob(&job.GetDBInfo(), job.GetDevice(), AppSystemInfoC::JM_MeasJob);
    return true;
}

bool CreateJobControllerC::CopyProjectFile() const
{
    const CreateJobModelC& model = GetCreateJobModel();
    StringC jobsFolder;
    if (CPI::Sensor()->GetPath(static_cast<unsigned>(model.GetJobDevice()), CPI::SensorC::ftAddJobs, jobsFolder) !=
        CPI::RC_OK) {
        return false;
    }
    // The target is the device's folder for jobs plus the sub-folder that belongs to the job's
    // name. The file keeps its own name there, even if the job was given another.
    const StringC folder = IO::Path::Combine(jobsFolder, ODM::DbDatabaseInfoC(model.GetJobName()).GetSubFolder());
    return IO::File::Copy(model.GetProjectPath(), IO::Path::Combine(folder, model.GetFileName()), false);
}

}  // namespace QRT
