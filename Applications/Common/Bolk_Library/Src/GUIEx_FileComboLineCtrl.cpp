/*
 * Lets the user pick a file in a combo box line whose list, device and folder are held by a shared
 * FileComboModelC. FileComboLineCtrlC makes the box and the model and passes requests on;
 * FileComboBoxDynCtrlC makes the file list on demand, hands it to the model and opens the file
 * management controller on the same model. Backups taken before opening it or changing the device
 * let an earlier choice come back. Code that needs rows asks the box for the list first, since the
 * model has none until then.
 */
#include "GUIEx_FileComboLineCtrl.h"

#include "ABL_MemoryDeviceCtrl.h"
#include "API_Assert.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_FileListIterator.h"
#include "GUIEx_FileManagementController.h"

namespace GUIEx {

FileComboBoxDynCtrlC::FileComboBoxDynCtrlC(FileComboModelC* model)
{
    VERIFY(model != nullptr);
    ControllerC::SetModel(model);
}

FileComboBoxDynCtrlC::~FileComboBoxDynCtrlC()
{
    // The base deletes the list; the model may live on.
    if (FileComboModelC* model = GetModel()) {
        model->ForgetListIterator();
    }
}

FileComboModelC* FileComboBoxDynCtrlC::GetModel() const
{
    auto* model = dynamic_cast<FileComboModelC*>(ControllerC::GetModel());
    VERIFY(model != nullptr);
    return model;
}

GUI::ListIteratorC* FileComboBoxDynCtrlC::GetListIterator()
{
    const FileComboModelC* model = GetModel();
    return model->GetListIterator() != nullptr ? model->GetListIterator() : ComboBoxDynCtrlC::GetListIterator();
}

GUI::ListIteratorC* FileComboBoxDynCtrlC::CreateListIterator()
{
    FileComboModelC* model = GetModel();
    auto* files = new FileListIteratorC(model->ComposePath(), model->m_sFilter);
    // InitList reads the list back from the model, so it must be set there first.
    model->SetListIterator(files);
    InitList(model->m_Options[FileComboModelC::FO_NoFile]);
    return files;
}

void FileComboBoxDynCtrlC::InitList(bool offerNone)
{
    ComboBoxDynCtrlC::InitList(offerNone);
    FileComboModelC* model = GetModel();
    // Both keys are tested here because LoadSelection asserts on them; a box without persistence
    // starts with nothing selected.
    if (model->m_AppId > 0 && model->m_KeepKey > 0 && model->LoadSelection()) {
        SetSelectedStr(model->GetListIterator()->GetElementStr());
    } else {
        model->GetListIterator()->SelectNone();
    }
}

int FileComboBoxDynCtrlC::Validate()
{
    // Returns 1 when a file is required but missing, else 0; a shown text with no selected row
    // behind it counts as missing.
    return !IsEmptyAllowed() && (GetSelectedStr().IsEmpty() || GetModel()->IsEmpty()) ? 1 : 0;
}

GUI::TableDialogC* FileComboBoxDynCtrlC::OpenSelection()
{
    constexpr int id = FileManagementControllerC::CID_FileManagenent;
    GetListIterator();  // made now when the box was never shown
    GetModel()->BackupSelection();
    Open(id, std::make_unique<FileManagementControllerC>(GetModel()));
    return nullptr;
}

void FileComboBoxDynCtrlC::OnActiveControllerClosed(int id, int exitCode)
{
    VERIFY(id == FileManagementControllerC::CID_FileManagenent);
    FileComboModelC* model = GetModel();
    // The controller worked on this same model, so a confirmed choice is already in it; any other
    // exit code puts back what OpenSelection backed up.
    if (exitCode == EC_KEY_CONT) {
        model->ShowDevice();
        UpdateShownText();
        RaiseEvent(GUI::EV_Chosen);
    } else {
        model->RestoreSelection();
        UpdateShownText();
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

FileComboLineCtrlC::FileComboLineCtrlC()
    : ComboLineCtrlC(GUI::IC_ComboBoxDyn),
      m_deviceObserver([this](int event, int data) { OnDeviceCtrlChanged(event, data); })
{
    auto box = std::make_unique<FileComboBoxDynCtrlC>(new FileComboModelC);
    // The line takes over the box on success; until then the unique_ptr would delete it.
    if (SetInputCtrl(box.get(), GUI::IC_ComboBoxDyn)) {
        box.release();
    } else {
        VERIFY(!"SetInputCtrl");
    }
    VERIFY(SetCtrlState(CS_ReadWrite));
}

FileComboBoxDynCtrlC* FileComboLineCtrlC::GetBox() const
{
    auto* box = dynamic_cast<FileComboBoxDynCtrlC*>(GetInputCtrl());
    VERIFY(box != nullptr);
    return box;
}

FileComboModelC* FileComboLineCtrlC::GetModel() const
{
    return GetBox()->GetModel();
}

void FileComboLineCtrlC::SetPersistence(int archiveKey, int applicationId)
{
    // InitList reads these keys when the list is made, so they must be set before then for a
    // stored choice to be loaded.
    GetModel()->m_KeepKey = archiveKey;
    GetModel()->m_AppId = applicationId;
}

void FileComboLineCtrlC::SaveSelection()
{
    GetModel()->SaveSelection();
}

void FileComboLineCtrlC::UpdateFileList()
{
    FileListIteratorC* files = GetModel()->GetListIterator();
    if (files == nullptr) {
        return;
    }
    files->m_sFolder = GetModel()->ComposePath();
    files->Refresh(true);
    GetBox()->SetSelectedStr(GetModel()->IsEmpty() ? StringC() : StringC(files->GetElementStr()));
}

void FileComboLineCtrlC::SelectFile(const StringC& name)
{
    GetBox()->SetSelectedStr(name);
    if (GetModel()->IsEmpty()) {  // the box shows any text where it has no rows
        GetBox()->SetSelectedStr(StringC());
    }
}

void FileComboLineCtrlC::ChangeDevice(int device)
{
    GetBox()->GetListIterator();  // made now when the box was never shown
    FileComboModelC* model = GetModel();
    // The name is filed under the old device before switching: go from the SD card with a file
    // chosen to the USB stick and back, and RestoreFile looks for that file again.
    model->BackupSelection();
    model->SetDevice(device, true);
    model->RestoreFile();
    GetBox()->UpdateShownText();
}

void FileComboLineCtrlC::BindDeviceCtrl(ABL::MemoryDeviceCtrlC* ctrl)
{
    VERIFY(ctrl != nullptr);
    if (ctrl != nullptr) {
        m_deviceObserver.Detach();
        GetModel()->m_pExternalDeviceCtrl = ctrl;
        GetModel()->SetDevice(ctrl->GetSelectedDevice(), false);
        // Attached after SetDevice, which writes the device into the control, so that this write
        // cannot come back as a change.
        m_deviceObserver.Attach(ctrl->GetSubject());
    }
}

/// The screen may have put a value of its own into the bound control since; the file lies where it was chosen.
void FileComboLineCtrlC::Refresh()
{
    GetModel()->ShowDevice();
    ComboLineCtrlC::Refresh();
}

void FileComboLineCtrlC::OnDeviceCtrlChanged(int event, int)
{
    const ABL::MemoryDeviceCtrlC* device = GetModel()->GetExternalDeviceCtrl();
    if (VERIFY(device != nullptr) && event == GUI::EV_Chosen) {
        ChangeDevice(device->GetSelectedDevice());
    }
}

}  // namespace GUIEx
