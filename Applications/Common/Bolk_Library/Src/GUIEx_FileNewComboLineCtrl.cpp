#include "GUIEx_FileNewComboLineCtrl.h"

#include "ABL_MemoryDeviceCtrl.h"
#include "API_Assert.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_FileListIterator.h"
#include "GUIEx_FileManagementController.h"
#include "GUI_ComboBoxCtrl.h"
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
    if (GetFileModel()->AppendDefaultExtension(name)) {
        SetNewFileName(name);
    }
}

void FileNewComboLineCtrlC::BindDeviceCtrl(ABL::MemoryDeviceCtrlC* ctrl)
{
    m_pDeviceCtrl = ctrl;
    m_deviceObserver.Detach();
    if (ctrl != nullptr) {
        GetFileModel()->m_pExternalDeviceCtrl = ctrl;
        GetFileModel()->SetDevice(ctrl->GetSelectedDevice(), false);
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
    if (m_pDeviceCtrl != nullptr) {
        GetFileModel()->SetDevice(m_pDeviceCtrl->GetSelectedDevice(), false);
    }
    if (m_uxFolder != nullptr) {
        GetFileModel()->SetFolder(m_uxFolder->GetComboBoxInputCtrl()->GetSelectedId());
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
        StringC name = GetNewFileName();
        if (GetFileModel()->ValidateNewFileName(name)) {
            GetFileModel()->ConfirmOverwrite(name);
        }
    }
}

int FileNewComboLineCtrlC::Validate()
{
    StringC name = GetNewFileName();
    if (name.IsEmpty()) {
        return 1;
    }
    const FileComboModelC* model = GetFileModel();
    return model != nullptr && model->ValidateNewFileName(name) && model->ConfirmOverwrite(name) ? 0 : 2;
}

void FileNewComboLineCtrlC::OnDeviceCtrlChanged(int event, int)
{
    FileComboModelC* model = GetFileModel();
    VERIFY(model->GetExternalDeviceCtrl() != nullptr);
    if (event == GUI::EV_Chosen && model->GetExternalDeviceCtrl() != nullptr) {
        model->SetDevice(model->GetExternalDeviceCtrl()->GetSelectedDevice(), true);
    }
}

void FileNewComboLineCtrlC::OnFolderCtrlChanged(int event, int)
{
    if (event != GUI::EV_Chosen || m_uxFolder == nullptr) {
        return;
    }
    const int folder = m_uxFolder->GetComboBoxInputCtrl()->GetSelectedId();
    GetFileModel()->SetFolder(folder);
    if (m_pDeviceCtrl == nullptr) {
        return;
    }
    if (folder < IO::F_MeasJob || folder > IO::F_TunnelJob) {
        m_pDeviceCtrl->SetCtrlState(CS_ReadWrite);
        return;
    }
    // A job lies on one device, so there is nothing to choose.
    const auto mode = static_cast<ABL::AppSystemInfoC::JobModeT>(IO::Utils::GetJobFolderKind(folder));
    m_pDeviceCtrl->SetSelectedMemDevice(ABL::AppSystemInfoC::Instance()->GetJobDevice(mode));
    m_pDeviceCtrl->SetCtrlState(CS_FocusUnable);
    GetFileModel()->SetDevice(m_pDeviceCtrl->GetSelectedDevice(), true);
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
    if (GetController(id) == nullptr) {
        AddController(id, std::make_unique<FileManagementControllerC>(model));
    }
    model->BackupSelection();
    VERIFY(SetActiveController(id, true));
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
