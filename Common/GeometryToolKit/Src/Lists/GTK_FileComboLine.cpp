/*
 * Lets the user choose a file in a combo box line or on a management screen opened from it. The
 * line, the box and the screen share one GtkFileModelC, which holds the device, the folder and the
 * filters. The box makes its list late and leaves a pointer to it in m_pResultList, so the getters
 * call GetListIterator() before they use that pointer. When the screen closes, its device and file
 * are carried over into the box's own list.
 */
#include "GTK_FileComboLine.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "CPI_Sensor.h"
#include "GTK_FileList.h"
#include "GTK_FileManagement.h"
#include "IO_Path.h"

namespace GTK {
namespace {

constexpr int CID_FileManagement = 0;

}

GtkFileComboBoxC::GtkFileComboBoxC(GtkFileModelC* model)
{
    ControllerC::SetModel(model);
}

GtkFileComboBoxC::~GtkFileComboBoxC()
{
    GetFileModel().m_pResultList = nullptr;  // the base deletes the list; the model may live on
}

GtkFileModelC& GtkFileComboBoxC::GetFileModel() const
{
    return static_cast<GtkFileModelC&>(*ControllerC::GetModel());
}

GUI::ListIteratorC* GtkFileComboBoxC::CreateListIterator()
{
    GtkFileModelC& model = GetFileModel();
    // The device from the model may have been taken out since, so the list falls back to the
    // default one. A name that was wanted then counts as missing.
    if ((CPI::Sensor()->GetPresentDevices() & static_cast<unsigned>(model.m_iDevice)) == 0) {
        model.m_iDevice = ABL::AppSystemInfoC::GetDefaultDevice();
        model.m_bFileMissing = !model.m_strInitialName.IsEmpty();
        model.m_strInitialName = StringC();  // another device's file of this name is another file
    }
    model.m_pResultList = new GtkFileListIteratorC(model.m_iDevice, model.m_strFolder, model.m_strExtension,
                                                   model.m_strPrefix, model.m_bShowExtension);
    return model.m_pResultList;
}

void GtkFileComboBoxC::PositionList(int)
{
    GtkFileModelC& model = GetFileModel();
    if (model.m_bOfferNone) {
        InitList(true);
    }
    if (model.m_strInitialName.IsEmpty()) {
        // This return leaves m_bFileMissing alone, so the flag survives that CreateListIterator()
        // set when it dropped the name.
        model.m_pResultList->SelectNone();
        return;
    }
    model.m_bFileMissing = !model.m_pResultList->Search(model.m_strInitialName);
    if (model.m_bFileMissing) {
        model.m_pResultList->SelectNone();
    }
}

void GtkFileComboBoxC::RaiseEvent(int code)
{
    if (code == GUI::EV_Chosen) {
        // Cleared before the base passes the event on, so a receiver that asks IsFileMissing()
        // already gets the new answer.
        GetFileModel().m_bFileMissing = false;
    }
    ComboBoxDynCtrlC::RaiseEvent(code);
}

GUI::TableDialogC* GtkFileComboBoxC::OpenSelection()
{
    GetListIterator();  // made now when the box was never shown
    // The choice does not come back from here but later, through OnActiveControllerClosed().
    Open(CID_FileManagement, std::make_unique<GtkFileManagementControllerC>(&GetFileModel()));
    return nullptr;
}

void GtkFileComboBoxC::OnActiveControllerClosed(int id, int exitCode)
{
    GtkFileListIteratorC* list = GetFileModel().m_pResultList;
    const auto* screen = dynamic_cast<GtkFileManagementControllerC*>(GetController(id));
    if (exitCode == EC_KEY_CONT && VERIFY(screen != nullptr)) {
        const GtkFileListIteratorC* files = screen->GetFileList();
        const GtkFileRowDataC* chosen = files->GetSelectedFile();
        // The device goes first, with a reload, because Search() looks through the rows that are
        // loaded.
        list->SetDevice(files->GetDevice(), true);
        if (chosen == nullptr || !list->Search(chosen->m_strName)) {
            list->SelectNone();
        }
        UpdateShownText();
        RaiseEvent(GUI::EV_Chosen);
    } else if (GetFileModel().m_bAllowDelete) {
        // The user left without a choice but may have deleted files on the screen, so the rows are
        // read again.
        list->Refresh(true);
        UpdateShownText();
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

GtkFileComboLineC::GtkFileComboLineC(int device, const StringC& folder, const StringC& extension,
                                     const StringC& namePrefix)
    : ComboLineCtrlC(GUI::IC_ComboBoxDyn)
{
    // The setters below write into the model and the box is built on it, so it must be set first.
    SetModel(new GtkFileModelC);
    SetDevice(device);
    SetFolder(folder);
    SetExtension(extension);
    SetPrefix(namePrefix);
    auto box = std::make_unique<GtkFileComboBoxC>(GetFileModel());
    if (VERIFY(SetInputCtrl(box.get(), GUI::IC_ComboBoxDyn))) {
        // Until SetInputCtrl() has accepted the box the unique_ptr still owns it and deletes it on
        // failure.
        box.release();
    }
    VERIFY(SetCtrlState(CS_ReadWrite));
}

GtkFileModelC* GtkFileComboLineC::GetFileModel() const
{
    return static_cast<GtkFileModelC*>(GetModel());
}

void GtkFileComboLineC::SetFolder(StringC folder)
{
    folder.Trim();
    folder.Replace(L'/', L'\\');
    // "Data/Lines" becomes "Data\Lines\", and an empty folder stays empty.
    GetFileModel()->m_strFolder = folder.IsEmpty() ? folder : folder + L"\\";
}

StringC GtkFileComboLineC::GetSelectedFileName() const
{
    return GetBox()->GetSelectedStr();
}

StringC GtkFileComboLineC::GetSelectedFilePath() const
{
    GetBox()->GetListIterator();
    const GtkFileListIteratorC* list = GetFileModel()->m_pResultList;
    const GtkFileRowDataC* file = list != nullptr ? list->GetSelectedFile() : nullptr;
    // The path is built from m_strFileName, since m_strName lacks the extension when the list
    // hides it.
    return file != nullptr ? IO::Path::Combine(list->GetFolderPath(), file->m_strFileName) : StringC();
}

bool GtkFileComboLineC::IsFileMissing() const
{
    GetBox()->GetListIterator();
    return GetFileModel()->m_bFileMissing;
}

void GtkFileComboLineC::SetSelectedFileName(const StringC& name)
{
    GetFileModel()->m_strInitialName = name;
    // Without a list the name just waits in the model, where PositionList() reads it later.
    if (GetFileModel()->m_pResultList != nullptr) {
        GetBox()->PositionList();
        GetBox()->UpdateShownText();
    }
}

int GtkFileComboLineC::GetDevice() const
{
    GetBox()->GetListIterator();
    return GetFileModel()->m_pResultList->GetDevice();
}

}  // namespace GTK
