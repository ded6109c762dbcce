/*
 * Runs the file management screen that the combo box opens: a table of files, a dialog for a new
 * name, and function keys to create, view, delete and change device. Dialogs and keys work on the
 * FileComboModelC given at construction, so the combo box finds the choice there when the screen
 * closes. The constructor sets the model first, since the title and keys are read from it. A
 * change of device or a return from the new file dialog sets the keys again.
 */
#include "GUIEx_FileManagementController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_FileListCtrl.h"
#include "GUIEx_FileListIterator.h"
#include "GUIEx_FileTableDialog.h"
#include "GUIEx_NewFileDialog.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "IO_File.h"
#include "IO_Path.h"

#include <bit>

namespace GUIEx {
namespace {

struct DeviceTextsT {
    int m_iKey;
    int m_iTitle;
};

// System memory and combined devices have no texts; callers then leave the title or key as it is.
std::optional<DeviceTextsT> GetDeviceTexts(int device)
{
    switch (device) {
        case ABL::AppSystemInfoC::eInternalMemory:
            return DeviceTextsT{HT_KeyInternalMemory, HT_KeyInternalMemory};
        case ABL::AppSystemInfoC::eSDCard:
            return DeviceTextsT{HT_KeySdCard, HT_SdCard};
        case ABL::AppSystemInfoC::eUSBStick:
            return DeviceTextsT{HT_KeyUsbStick, HT_UsbStick};
        default:
            VERIFY(!"a device that users see");
            return std::nullopt;
    }
}

struct OptionKeyT {
    int m_iOption;
    int m_iKey;
    int m_iText;
};

void ShowError(int number, const StringC& text)
{
    GUI::Tell(static_cast<unsigned>(number), text, GUI::MessageDialogC::MT_Error);
}

void TellNotDeleted(const StringC& name)
{
    ShowError(HT_NotDeleted, GUI::FormatText(0, HT_NotDeleted, name, StringC()));
}

// Ties options of the model to their keys, so that SetFunctionKeys can hide what the options
// forbid.
constexpr OptionKeyT OPTION_KEYS[] = {{FileComboModelC::FO_Create, GUI::F2, HT_New},
                                      {FileComboModelC::FO_View, GUI::F3, HT_View},
                                      {FileComboModelC::FO_Delete, GUI::F4, HT_Delete}};

}  // namespace

FileManagementControllerC::FileManagementControllerC(FileComboModelC* model)
{
    VERIFY(model != nullptr);
    SetModel(model);
    auto files = std::make_unique<FileTableDialogC>(model);
    // AddDialog takes over the dialog on success, so the unique_ptr must let go or it would delete
    // it as well.
    if (AddDialog(DID_Files, files.get())) {
        files.release();
    } else {
        VERIFY(!"AddDialog");
    }
    SetActiveDialog(DID_Files);
    UpdateTitle();
    SetFunctionKeys();
}

FileComboModelC* FileManagementControllerC::GetFileModel() const
{
    auto* model = dynamic_cast<FileComboModelC*>(GetModel());
    VERIFY(model != nullptr);
    return model;
}

FileTableDialogC* FileManagementControllerC::GetFiles() const
{
    return dynamic_cast<FileTableDialogC*>(GetDialog(DID_Files));
}

void FileManagementControllerC::UpdateTitle()
{
    const FileComboModelC* model = GetFileModel();
    const auto texts = model != nullptr ? GetDeviceTexts(model->GetDevice()) : std::nullopt;
    if (texts) {
        StringC title;
        title.Format(L"%s - %s", model->m_sText, StringC(0, texts->m_iTitle));
        SetTitle(model->m_sText.IsEmpty() ? StringC(0, texts->m_iTitle) : title);
    }
}

void FileManagementControllerC::SetFunctionKeys()
{
    const FileComboModelC* model = GetFileModel();
    if (model == nullptr) {
        return;
    }
    SetKey(F1, StringC(0, HT_Continue));
    for (const OptionKeyT& key : OPTION_KEYS) {
        SetKey(key.m_iKey, StringC(0, key.m_iText));
        ShowKey(key.m_iKey, model->m_Options[static_cast<std::size_t>(key.m_iOption)]);
    }
    // F6 is set up when more than one device is allowed, and is labelled with the device that
    // SwitchToNextDevice would pick.
    if (std::popcount(static_cast<unsigned char>(model->m_eDevicesAvailables)) > 1) {
        if (const auto texts = GetDeviceTexts(model->GetNextDevice())) {
            SetKey(F6, StringC(0, texts->m_iKey));
        }
    }
    RefreshKeys();
}

void FileManagementControllerC::ClearFunctionKeys()
{
    // F1 stays, because it confirms the typed name while the new file dialog is open.
    for (const int key : {F2, F3, F4, F6}) {
        ShowKey(key, false);
    }
    RefreshKeys();
}

bool FileManagementControllerC::CreateNewFile(const StringC& path)
{
    // A read-only file is refused, even after the user agreed to overwrite it.
    const bool isProtected = (IO::File::GetAttributes(IO::Path::ToFilesystemPath(path)) & IO::File::FA_ReadOnly) != 0;
    return !isProtected && IO::File::Create(path);
}

void FileManagementControllerC::OnF1Pressed()
{
    if (GetFileModel() == nullptr) {
        return;
    }
    // F1 creates the typed file in the new file dialog; elsewhere it accepts the selection and
    // closes the screen.
    if (GetActiveDialogID() == DID_CreateNew) {
        CreateTypedFile();
    } else {
        Close(EC_KEY_CONT);
    }
}

void FileManagementControllerC::CreateTypedFile()
{
    FileComboModelC* model = GetFileModel();
    GUI::BaseDialogC* dialog = GetActiveDialog();
    // Moves the typed text into the model, from which it is read next; the dialog got the same
    // model in OnF2Pressed.
    dialog->UpdateData();
    StringC name = model->m_sNewFileName;
    // Validation may append an extension to the name, so the overwrite check must follow it. On
    // failure the dialog stays open for another try.
    if (!model->ValidateNewFileName(name) || !model->ConfirmOverwrite(name)) {
        return;
    }
    if (!CreateNewFile(IO::Path::Combine(model->ComposePath(), name))) {
        ShowError(HT_NotOpened, GUI::FormatText(0, HT_NotOpened, name));
        return;
    }
    // The list has no row for the new file until it is refreshed, so selecting it by name comes
    // second.
    GetFiles()->RefreshList(true);
    GetFiles()->GetListCtrl()->SetSelectedStr(name);
    // Emptied so that the next new file does not begin with this name.
    model->m_sNewFileName = StringC();
    dialog->Close(EC_KEY_CONT);
    SetFunctionKeys();
}

void FileManagementControllerC::OnF2Pressed()
{
    ClearFunctionKeys();
    if (GetDialog(DID_CreateNew) == nullptr) {
        auto dialog = std::make_unique<NewFileDialogC>();
        VERIFY(dialog->SetModel(GetModel()));
        if (AddDialog(DID_CreateNew, dialog.get())) {
            dialog.release();
        }
    }
    VERIFY(SetActiveDialog(DID_CreateNew, true));
}

void FileManagementControllerC::OnF3Pressed()
{
    const FileComboModelC* model = GetFileModel();
    if (model != nullptr && !model->GetListIterator()->IsEmpty()) {
        VERIFY(CPI::Sensor()->DisplayFile(model->GetPathToFile()));
    }
}

void FileManagementControllerC::OnF4Pressed()
{
    const FileComboModelC* model = GetFileModel();
    if (model == nullptr || model->GetListIterator()->IsEmpty()) {
        return;
    }
    FileListIteratorC* files = model->GetListIterator();
    const StringC name = files->GetCurrentItem().Filename;
    // Read-only files are turned down before the question is asked.
    if (!files->IsDeletable()) {
        TellNotDeleted(name);
    } else if (GUI::ShowHostMessage(HT_ConfirmDelete, {name}) == GUI::MessageDialogC::MBR_Yes) {
        if (files->Delete()) {
            GetFiles()->RefreshList(true);
        } else {
            TellNotDeleted(name);
        }
    }
}

void FileManagementControllerC::OnF6Pressed()
{
    FileComboModelC* model = GetFileModel();
    if (model != nullptr && model->SwitchToNextDevice()) {
        UpdateTitle();
        SetFunctionKeys();
        // The model has changed just the device and folder so far; the rows are brought up to date
        // here.
        GetFiles()->RefreshList(true);
    }
}

void FileManagementControllerC::OnActiveDialogClosed(int id, int exitCode)
{
    if (id == DID_CreateNew) {
        // Brings back the keys hidden by OnF2Pressed, also when the dialog was left without
        // creating a file.
        SetFunctionKeys();
    }
    ControllerC::OnActiveDialogClosed(id, exitCode);
}

}  // namespace GUIEx
