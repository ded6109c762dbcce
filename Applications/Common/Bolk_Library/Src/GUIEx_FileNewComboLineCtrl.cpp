#include "GUIEx_FileNewComboLineCtrl.h"

#include "ABL_MemoryDeviceCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_FileListIterator.h"
#include "GUIEx_FileManagementController.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_Dialog.h"
#include "GUI_EditStringCtrl.h"
#include "IO_Path.h"
#include "IO_Utils.h"

namespace GUIEx {

FileNewComboLineCtrlC::FileNewComboLineCtrlC()
    : ComboLineCtrlC(GUI::IC_String),
      m_editObserver([this](int event, int data) { OnEditEvent(event, data); }),
      m_deviceObserver([this](int event, int data) { OnDeviceCtrlChanged(event, data); }),
      m_folderObserver([this](int event, int data) { OnFolderCtrlChanged(event, data); })
{
    GUI::EditStringCtrlC* input = GetStringInputCtrl();
    VERIFY(input->SetCharsCountMax(MAX_FILE_NAME_SIZE));
    VERIFY(input->SetAllowedCharsDef(GUI::AC_FileName));
    VERIFY(input->SetString(L"New filename"));

    auto* model = new FileComboModelC;
    model->SetFolder(IO::F_Data);
    model->SetFilter(L"*.*");
    model->SetOption(FileComboModelC::FO_Overwrite);
    ControllerC::SetModel(model);
    m_editObserver.Attach(GetSubject());
    VERIFY(SetCtrlState(CS_ReadWrite));
}

FileNewComboLineCtrlC::~FileNewComboLineCtrlC()
{
    if (FileComboModelC* model = GetFileModel()) {
        model->ForgetListIterator();
    }
}

FileNewComboLineCtrlC* FileNewComboLineCtrlC::AddLines(GUI::DialogC& dialog, const StringC& filter, const LineIdsT& ids)
{
    auto* device = new ABL::MemoryDeviceCtrlC;
    device->SetLabel(StringC(0, HT_ToDevice));
    dialog.AddCtrl(device, ids.m_iDevice);
    auto* folder = new ComboLineCtrlC(ids.m_iFolder, StringC(0, HT_Folder), GUI::IC_ComboBox);
    folder->GetComboBoxInputCtrl()->AddItem(StringC(0, V_DEVICE_DIR_DATA_TOK), IO::F_Data);
    folder->GetComboBoxInputCtrl()->AddItem(StringC(0, V_SAME_AS_JOB_TOK), IO::F_MeasJob);
    dialog.AddCtrl(folder);
    auto* name = new FileNewComboLineCtrlC;
    name->SetLabel(StringC(0, HT_FileName));
    name->SetEmptyAllowed(false);
    name->GetFileModel()->SetFilter(filter);
    name->BindDeviceCtrl(device);
    name->BindFolderCtrl(folder);
    dialog.AddCtrl(name, ids.m_iName);
    VERIFY(dialog.Group(device, name));
    return name;
}

FileComboModelC* FileNewComboLineCtrlC::GetFileModel() const
{
    return dynamic_cast<FileComboModelC*>(GetModel());
}

StringC FileNewComboLineCtrlC::GetNewFileName() const
{
    return GetStringInputCtrl()->GetString();
}

void FileNewComboLineCtrlC::SetNewFileName(const StringC& name)
{
    GetStringInputCtrl()->SetString(name);
}

StringC FileNewComboLineCtrlC::GetNewFilePath() const
{
    return IO::Path::Combine(GetFileModel()->ComposePath(), GetNewFileName());
}

void FileNewComboLineCtrlC::AppendDefaultExtension()
{
    StringC name = GetNewFileName();
    GetFileModel()->AppendDefaultExtension(name);
    SetNewFileName(name);
}

void FileNewComboLineCtrlC::ChangeFilter(const StringC& filter)
{
    // A name may have a dot, and only the extension that was added goes.
    const StringC name = GetNewFileName();
    const StringC extension = IO::Path::GetExtension(GetFileModel()->m_sFilter);
    if (filter != GetFileModel()->m_sFilter && IO::Path::GetExtension(name).CompareNoCase(extension) == 0) {
        SetNewFileName(IO::Path::GetFileNameWithoutExtension(name));
    }
    GetFileModel()->SetFilter(filter);
    AppendDefaultExtension();
}

void FileNewComboLineCtrlC::ShowPlace(int device, int folder)
{
    if (!VERIFY(m_pDeviceCtrl != nullptr && m_uxFolder != nullptr)) {
        return;
    }
    m_pDeviceCtrl->SetChosenDevice(static_cast<ABL::AppSystemInfoC::eDevicesT>(device));
    m_uxFolder->GetComboBoxInputCtrl()->SetSelectedId(folder);
    SyncFromBoundControls();
}

int FileNewComboLineCtrlC::GetDevice() const
{
    return m_pDeviceCtrl->GetChosenDevice();
}

int FileNewComboLineCtrlC::GetFolder() const
{
    return GetFileModel()->m_eDirectory;
}

void FileNewComboLineCtrlC::BindDeviceCtrl(ABL::MemoryDeviceCtrlC* ctrl)
{
    m_pDeviceCtrl = ctrl;
    m_deviceObserver.Detach();
    if (ctrl != nullptr) {
        GetFileModel()->m_pExternalDeviceCtrl = ctrl;
        GetFileModel()->FollowDeviceCtrl();
        m_deviceObserver.Attach(ctrl->GetSubject());
    }
}

void FileNewComboLineCtrlC::BindFolderCtrl(GUI::ComboLineCtrlC* ctrl)
{
    m_uxFolder = nullptr;
    m_folderObserver.Detach();
    if (ctrl == nullptr) {
        return;
    }
    const bool isChoice = ctrl->GetInputControlType() == GUI::IC_ComboBox;
    VERIFY(isChoice);
    if (isChoice) {
        m_uxFolder = ctrl;
        GetFileModel()->SetFolder(ctrl->GetComboBoxInputCtrl()->GetSelectedId());
        m_folderObserver.Attach(ctrl->GetSubject());
    }
}

void FileNewComboLineCtrlC::SyncFromBoundControls()
{
    if (m_uxFolder != nullptr) {
        FollowFolder();
    }
    if (m_pDeviceCtrl != nullptr) {
        GetFileModel()->FollowDeviceCtrl();
    }
}

void FileNewComboLineCtrlC::Refresh()
{
    SyncFromBoundControls();
    ComboLineCtrlC::Refresh();
}

void FileNewComboLineCtrlC::OnEditEvent(int event, int)
{
    if (event == GUI::EV_Entered) {
        AppendDefaultExtension();
    }
}

/// Told and asked once, when the file is going to be written.
int FileNewComboLineCtrlC::Validate()
{
    AppendDefaultExtension();
    StringC name = GetNewFileName();
    if (name.IsEmpty()) {
        return 1;
    }
    const FileComboModelC* model = GetFileModel();
    return model != nullptr && model->ValidateNewFileName(name) && model->ConfirmOverwrite(name) ? 0 : 2;
}

void FileNewComboLineCtrlC::OnDeviceCtrlChanged(int event, int)
{
    if (event == GUI::EV_Chosen) {
        GetFileModel()->FollowDeviceCtrl();
    }
}

void FileNewComboLineCtrlC::OnFolderCtrlChanged(int event, int)
{
    if (event == GUI::EV_Chosen && m_uxFolder != nullptr) {
        SyncFromBoundControls();
    }
}

void FileNewComboLineCtrlC::FollowFolder()
{
    const int folder = m_uxFolder->GetComboBoxInputCtrl()->GetSelectedId();
    GetFileModel()->SetFolder(folder);
    if (m_pDeviceCtrl == nullptr) {
        return;
    }
    if (folder >= IO::F_MeasJob && folder <= IO::F_TunnelJob) {
        const auto mode = static_cast<ABL::AppSystemInfoC::JobModeT>(IO::Utils::GetJobFolderKind(folder));
        m_pDeviceCtrl->FollowJob(ABL::AppSystemInfoC::Instance()->GetJobDevice(mode));
    } else {
        m_pDeviceCtrl->FollowUser();
    }
}

void FileNewComboLineCtrlC::OpenFileManagement()
{
    constexpr int id = FileManagementControllerC::CID_FileManagenent;
    FileComboModelC* model = GetFileModel();
    if (m_itrFile == nullptr) {
        m_itrFile = std::make_unique<FileListIteratorC>(model->ComposePath(), model->m_sFilter);
        model->SetListIterator(m_itrFile.get());
    } else {
        m_itrFile->m_sFolder = model->ComposePath();
        m_itrFile->m_sFilter = model->m_sFilter;
        m_itrFile->Refresh(true);
    }
    m_itrFile->Search(GetNewFileName(), true);
    model->BackupSelection();
    Open(id, std::make_unique<FileManagementControllerC>(model));
}

void FileNewComboLineCtrlC::OnActiveControllerClosed(int id, int exitCode)
{
    VERIFY(id == FileManagementControllerC::CID_FileManagenent);
    FileComboModelC* model = GetFileModel();
    if (exitCode == EC_KEY_CONT) {
        model->ShowDevice();
        if (!model->IsEmpty() && model->GetListIterator()->GetCurrentItem().Size == 0) {
            SetNewFileName(model->GetListIterator()->GetCurrentItem().Filename);
        }
    } else {
        VERIFY(exitCode == EC_KEY_ESC);
        model->RestoreSelection();
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

}  // namespace GUIEx
