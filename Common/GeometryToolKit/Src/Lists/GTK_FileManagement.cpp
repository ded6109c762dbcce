/*
 * Runs the screen on which the user picks, copies and deletes files and changes the device. The
 * controller reads its settings from the shared model, while the dialog has a list of its own, so
 * browsing leaves the caller's m_pResultList as it was. On activation the caller's device and file
 * are taken over. F1 closes with EC_KEY_CONT, after which the opener reads the choice from
 * GetFileList(). Copying goes to the internal memory, and deleting covers one file or all files of
 * a set, depending on the model.
 */
#include "GTK_FileManagement.h"

#include "API_Assert.h"
#include "API_File.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "GTK_FileList.h"
#include "GTK_FileModel.h"
#include "GTK_Texts.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_Screen.h"
#include "GUI_TextCtrl.h"
#include "IO_File.h"
#include "IO_Path.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <sstream>

namespace GTK {
namespace {

// Pairs a device with the text for the key that leads to it. The device value is also a bit in the
// mask from GetPresentDevices().
struct DeviceT {
    int m_iDevice;
    int m_iKeyText;
};

// The order is the one in which F6 goes round the devices.
constexpr std::array<DeviceT, 3> DEVICES{{{CPI::SensorC::DE_Internal, HT_KeyInternalMemory},
                                          {CPI::SensorC::DE_SDCard, HT_KeySdCard},
                                          {CPI::SensorC::DE_Usb, HT_KeyUsbStick}}};

// Parts are separated by white space, so "shp  dbf" gives two. An empty text gives none, and then
// there is nothing to copy.
std::vector<StringC> Split(const StringC& extensions)
{
    std::istringstream stream(extensions.ToUtf8());
    std::vector<StringC> parts;
    for (std::string part; stream >> part;) {
        parts.emplace_back(part);
    }
    return parts;
}

/// Whatever its extension.
bool IsOfSet(const StringC& fileName, const StringC& set)
{
    // The dot belongs to the compared beginning: the set "road" takes "Road.dbf" but not
    // "roads.dbf". A name without an extension is caught by the comparison with the set itself.
    const StringC beginning = set + L".";
    return fileName.CompareNoCase(set) == 0 || fileName.Left(beginning.GetLength()).CompareNoCase(beginning) == 0;
}

StringC DescribeFolder(StringC folder)
{
    // "Data\Lines\" is shown as "Data/Lines".
    folder.Replace(L'\\', L'/');
    folder = folder.Left(folder.GetLength() - 1);  // it ends with one
    return GUI::FormatText(0, TX_WhereFilesLie, folder, folder);
}

}  // namespace

GtkFileMainDialogC::GtkFileMainDialogC(const GtkFileModelC& model)
    : m_pFileList(std::make_unique<GtkFileListIteratorC>(model.m_iDevice, model.m_strFolder, model.m_strExtension,
                                                         model.m_strPrefix, model.m_bShowExtension)),
      m_pListCtrl(new GtkFileListCtrlC(m_pFileList.get())),
      m_listObserver([this](int event, int) { OnListEvent(event); })
{
    m_pListCtrl->OfferNone(model.m_bOfferNone);
    VERIFY(AddCtrl(m_pListCtrl));
    m_listObserver.Attach(m_pListCtrl->GetSubject());
    VERIFY(AddCtrl(new GUI::TextCtrlC(DescribeFolder(model.m_strFolder))));
}

GtkFileMainDialogC::~GtkFileMainDialogC() = default;

void GtkFileMainDialogC::RefreshList(bool reload)
{
    // The rows are renewed first, since the control draws from them.
    m_pFileList->Refresh(reload);
    m_pListCtrl->Refresh(false);
}

void GtkFileMainDialogC::OnListEvent(int event)
{
    // Confirming a row does the same as F1, including its check. If another controller is active,
    // the cast gives null and nothing happens.
    if (event == GUI::EV_RowConfirmed) {
        auto* screen = dynamic_cast<GtkFileManagementControllerC*>(GUI::ScreenC::Instance()->GetActiveController());
        if (screen != nullptr) {
            screen->OnF1Pressed();
        }
    }
}

GtkFileManagementControllerC::GtkFileManagementControllerC(GtkFileModelC* model)
{
    if (!VERIFY(model != nullptr)) {
        return;
    }
    SetModel(model);
    SetTitle(model->m_strTitle);
    auto files = std::make_unique<GtkFileMainDialogC>(*model);
    if (VERIFY(AddDialog(DID_Files, files.get(), true))) {
        // The dialog is released only after AddDialog() has accepted it; before that the
        // unique_ptr deletes it on failure.
        files.release();
    }
}

GtkFileModelC& GtkFileManagementControllerC::GetFileModel() const
{
    return static_cast<GtkFileModelC&>(*GetModel());
}

GtkFileMainDialogC* GtkFileManagementControllerC::GetFiles() const
{
    return dynamic_cast<GtkFileMainDialogC*>(GetDialog(DID_Files));
}

GtkFileListIteratorC* GtkFileManagementControllerC::GetFileList() const
{
    return GetFiles()->GetFileList();
}

void GtkFileManagementControllerC::OnControllerActivated()
{
    // Without a model the constructor returned before it added the dialog, so nothing below could
    // work.
    if (!VERIFY(GetModel() != nullptr)) {
        Close(EC_KEY_ESC);
        return;
    }
    // Done on the first activation only, so that the user finds device and row unchanged on return
    // from something opened on top.
    if (!IsReturning()) {
        const GtkFileModelC& model = GetFileModel();
        GtkFileListIteratorC* files = GetFileList();
        if (const GtkFileListIteratorC* result = model.m_pResultList) {
            const GtkFileRowDataC* chosen = result->GetSelectedFile();
            // The rows of the caller's device must be loaded before the name is searched in them.
            files->SetDevice(result->GetDevice(), true);
            if (chosen == nullptr || !files->Search(chosen->m_strName)) {
                files->SelectNone();
            }
        }
        GetFiles()->RefreshList(false);
        if (!model.m_strActivationMessage.IsEmpty()) {
            GUI::Tell(0, model.m_strActivationMessage, GUI::MessageDialogC::MT_Information);
        }
    }
    UpdateKeys();
}

// Tries the devices after the current one in a circle. With internal memory and USB stick present,
// internal leads past the SD card to USB, and USB leads round to internal. The last of the three
// tries is the current device itself, so a device without company is its own successor. One that
// is not in the table starts the circle at the first entry.
int GtkFileManagementControllerC::GetNextDevice() const
{
    const int current = GetFileList()->GetDevice();
    const unsigned present = CPI::Sensor()->GetPresentDevices();
    auto device = std::ranges::find(DEVICES, current, &DeviceT::m_iDevice);
    for (std::size_t i = 0; i < DEVICES.size(); ++i) {
        device = device == DEVICES.end() || device + 1 == DEVICES.end() ? DEVICES.begin() : device + 1;
        if ((present & static_cast<unsigned>(device->m_iDevice)) != 0) {
            return device->m_iDevice;
        }
    }
    return current;
}

void GtkFileManagementControllerC::UpdateKeys()
{
    const GtkFileModelC& model = GetFileModel();
    const int device = GetFileList()->GetDevice();
    SetKey(F1, StringC(0, HT_Continue));
    // Copies go to the internal memory, so the key depends on another device being shown.
    SetKey(F3, StringC(0, HT_Copy), device != CPI::SensorC::DE_Internal);
    ShowKey(F3, !model.m_strCopyExtensions.IsEmpty());
    SetKey(F4, StringC(0, HT_Delete));
    ShowKey(F4, model.m_bAllowDelete);
    // The next device equals the current one when there is no other to go to, and then the key is
    // removed.
    if (const int next = GetNextDevice(); next != device) {
        SetKey(F6, StringC(0, std::ranges::find(DEVICES, next, &DeviceT::m_iDevice)->m_iKeyText));
    } else {
        RemoveKey(F6);
    }
    RefreshKeys();
}

void GtkFileManagementControllerC::OnF1Pressed()
{
    // Going on without a file is a valid choice only when the model offers none.
    if (GetFileList()->GetSelectedFile() == nullptr && !GetFileModel().m_bOfferNone) {
        GUI::ShowHostMessage(HT_ChooseFile);
        return;
    }
    Close(EC_KEY_CONT);
}

void GtkFileManagementControllerC::OnF3Pressed()
{
    const GtkFileRowDataC* file = GetFileList()->GetSelectedFile();
    if (file == nullptr) {
        GUI::ShowHostMessage(HT_ChooseFile);
        return;
    }
    const StringC name = file->m_strName;
    const StringC fileName = file->m_strFileName;  // rows may go while a question is open
    if (!GUI::Ask(HT_ConfirmCopy, GUI::FormatText(0, HT_ConfirmCopy, name))) {
        return;
    }
    const std::vector<CopyT> copies = ListCopies(fileName);
    // One existing target is enough for the question, which is asked once for the whole set. With
    // an empty list no question comes, and CopyWhole() reports failure.
    const bool isThere = std::ranges::any_of(copies, IO::File::Exists, &CopyT::m_strTarget);
    if (!isThere || GUI::Ask(HT_ConfirmOverwrite, GUI::FormatText(0, HT_ConfirmOverwrite, name))) {
        GUI::ShowHostMessage(CopyWhole(copies) ? HT_Copied : HT_NotCopied, {name});
    }
}

std::vector<GtkFileManagementControllerC::CopyT> GtkFileManagementControllerC::ListCopies(const StringC& fileName) const
{
    const GtkFileModelC& model = GetFileModel();
    // Built for its path: its constructor finds the same folder in the internal memory and creates
    // it if needed. An empty path means that this memory has no root.
    const GtkFileListIteratorC target(CPI::SensorC::DE_Internal, model.m_strFolder, model.m_strExtension,
                                      model.m_strPrefix, model.m_bShowExtension);
    std::vector<CopyT> copies;
    if (target.GetFolderPath().IsEmpty()) {
        return copies;
    }
    const StringC stem = IO::Path::GetFileNameWithoutExtension(fileName);
    // "zone1.shp" with the extensions "shp dbf" gives the pairs for "zone1.shp" and "zone1.dbf".
    // The chosen file itself is copied only if its own extension is in the list.
    for (const StringC& extension : Split(model.m_strCopyExtensions)) {
        const StringC name = stem + L"." + extension;
        copies.push_back(
            {IO::Path::Combine(GetFileList()->GetFolderPath(), name), IO::Path::Combine(target.GetFolderPath(), name)});
    }
    return copies;
}

/// New shapes with the old table would be worse than no copy.
bool GtkFileManagementControllerC::CopyWhole(const std::vector<CopyT>& copies)
{
    // The copies are first written under names ending in ".new", and the targets are touched only
    // after all of them have succeeded. A full disk or a missing source file thus leaves the old
    // set as it was.
    const auto getBeside = [](const CopyT& copy) { return copy.m_strTarget + L".new"; };
    const bool isCopied = !copies.empty() && std::ranges::all_of(copies, [&](const CopyT& copy) {
        return IO::File::Copy(copy.m_strSource, getBeside(copy), true);
    });
    const bool isInPlace = isCopied && std::ranges::all_of(copies, [&](const CopyT& copy) {
                               return API::PutInPlace(IO::Path::ToFilesystemPath(getBeside(copy)),
                                                      IO::Path::ToFilesystemPath(copy.m_strTarget));
                           });
    // Runs after failure as well, so that no ".new" files of a broken-off copy remain.
    for (const CopyT& copy : copies) {
        IO::File::Delete(getBeside(copy));
    }
    return isInPlace;
}

void GtkFileManagementControllerC::OnF4Pressed()
{
    const GtkFileRowDataC* file = GetFileList()->GetSelectedFile();
    if (file == nullptr) {
        GUI::ShowHostMessage(HT_ChooseFile);
        return;
    }
    // Copied, because the row may be gone by the time the question is answered.
    const StringC name = file->m_strName;
    const StringC fileName = file->m_strFileName;
    if (GUI::ShowHostMessage(HT_ConfirmDelete, {name}) != GUI::MessageDialogC::MBR_Yes) {
        return;
    }
    if (DeleteFiles(fileName)) {
        // Refresh() looks for the name at the current position again; with the row of the deleted
        // file still there it would find nothing and select none.
        GetFileList()->Delete();
    } else {
        GUI::Tell(HT_NotDeleted, GUI::FormatText(0, HT_NotDeleted, name, StringC()), GUI::MessageDialogC::MT_Error);
    }
    // Needed after a failure, too, since part of a set may already be deleted.
    GetFiles()->RefreshList(true);
}

bool GtkFileManagementControllerC::DeleteFiles(const StringC& fileName) const
{
    const StringC folder = GetFileList()->GetFolderPath();
    if (!GetFileModel().m_bDeleteByPrefix) {
        return IO::File::Delete(IO::Path::Combine(folder, fileName));
    }
    // "zone1.shp" takes "zone1.dbf" with it, and leaves "zone10.shp" and the set "zone1.old.shp".
    const StringC set = IO::Path::GetFileNameWithoutExtension(fileName);
    // Collects longer set names among the listed files. For "zone1" a listed "zone1.old.shp" gives
    // "zone1.old", which then also protects "zone1.old.dbf".
    std::vector<StringC> others;
    for (unsigned short i = 0; const GtkFileRowDataC* row = GetFileList()->GetFileRowData(i); ++i) {
        const StringC other = IO::Path::GetFileNameWithoutExtension(row->m_strFileName);
        if (IsOfSet(other, set) && other.CompareNoCase(set) != 0) {
            others.push_back(other);
        }
    }
    // The names are gathered before anything is deleted, so the directory does not change during
    // the iteration.
    std::vector<StringC> names;
    std::error_code error;
    for (std::filesystem::directory_iterator entry(IO::Path::ToFilesystemPath(folder), error), end;
         !error && entry != end; entry.increment(error)) {
        const StringC name(entry->path().filename().string());
        const auto isOfThis = [&name](const StringC& other) { return IsOfSet(name, other); };
        if (isOfThis(set) && std::ranges::none_of(others, isOfThis)) {
            names.push_back(name);
        }
    }
    // Counting goes through all names, so one file that cannot be deleted does not keep the others
    // from being tried; it only makes the result false.
    return std::ranges::count_if(
               names, [&](const StringC& name) { return !IO::File::Delete(IO::Path::Combine(folder, name)); }) == 0;
}

void GtkFileManagementControllerC::OnF6Pressed()
{
    // No reload here, because RefreshList() does it and the folder would be read twice. The old
    // rows are still loaded then, so a file of the same name on the new device becomes the
    // selected one.
    GetFileList()->SetDevice(GetNextDevice(), false);
    GetFiles()->RefreshList(true);
    UpdateKeys();
}

}  // namespace GTK
