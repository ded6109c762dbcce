/*
 * Keeps which device, folder and file are chosen and applies the rules for changing them or naming
 * a new file. The rows live in a FileListIteratorC that is handed in later; SetDevice can point it
 * to the new folder and rescan it, and tells a bound device control the result. BackupSelection
 * and RestoreSelection undo a browsing session, while SaveSelection and LoadSelection carry the
 * choice through the archive. For a new file, ValidateNewFileName completes the name first and
 * ConfirmOverwrite then checks the finished one.
 */
#include "GUIEx_FileComboModel.h"

#include "ABL_MemoryDeviceCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_Record.h"
#include "CPI_Sensor.h"
#include "GUIEx_FileListIterator.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"

#include <algorithm>
#include <array>

namespace GUIEx {
namespace {

using ABL::AppSystemInfoC;

// GetNextDevice steps through the devices in this order.
constexpr std::array DEVICES{AppSystemInfoC::eInternalMemory, AppSystemInfoC::eSystemMemory, AppSystemInfoC::eSDCard,
                             AppSystemInfoC::eUSBStick};
constexpr int USER_DEVICES = AppSystemInfoC::eInternalMemory | AppSystemInfoC::eSDCard | AppSystemInfoC::eUSBStick;
constexpr unsigned ARCHIVE_VERSION = 1;

/// The file chosen last.
struct SelectionT {
    int m_iDevice = 0;
    int m_iFolder = 0;
    StringC m_strName;

    template <class VisitT>
    bool Visit(VisitT visit)
    {
        return visit(m_iDevice) && visit(m_iFolder) && visit(m_strName);
    }
};

/// Files can be stored beside a job, which nobody may replace with a report.
bool IsJobName(const StringC& name)
{
    // The first four characters decide, dot included, so "a.JOB2" counts as a job too.
    return IO::Path::GetExtension(name).Left(4).CompareNoCase(".job") == 0;
}

int Ask(int type, int token, const StringC& name, int answers)
{
    return GUI::ShowMessageBox(type, static_cast<unsigned>(token), GUI::FormatText(0, token, name), answers);
}

}  // namespace

bool WaitForDevice(int device)
{
    using MessageT = GUI::MessageDialogC;

    const int request = device == AppSystemInfoC::eSDCard     ? HT_InsertSdCard
                        : device == AppSystemInfoC::eUSBStick ? HT_InsertUsbStick
                                                              : 0;
    // The user is asked to insert a card or a stick, as often as they retry; for another absent
    // device, or for 0, which never matches, the wait ends at once with a message.
    while ((CPI::Sensor()->GetPresentDevices() & static_cast<unsigned>(device)) == 0) {
        if (request == 0) {
            GUI::ShowHostMessage(HT_DeviceMissing);
            return false;
        }
        if (GUI::ShowMessageBox(MessageT::MT_Warning, static_cast<unsigned>(request), StringC(0, request),
                                MessageT::MBR_Retry | MessageT::MBR_Refuse) != MessageT::MBR_Retry) {
            return false;
        }
    }
    return true;
}

// 0 asks for the default in either argument; the resulting device must be among the allowed ones.
FileComboModelC::FileComboModelC(const int& devices, const int& device)
    : m_eDevicesAvailables(devices != 0 ? devices : USER_DEVICES),
      m_eDevice(device != 0 ? device : AppSystemInfoC::GetDefaultDevice())
{
    VERIFY((m_eDevicesAvailables & AppSystemInfoC::eSystemMemory) == 0);
    VERIFY((m_eDevicesAvailables & m_eDevice) != 0);
}

void FileComboModelC::SetListIterator(FileListIteratorC* iterator)
{
    VERIFY(iterator != nullptr);
    // A list already set may not be swapped for another one.
    VERIFY(m_pFileListIterator == nullptr || m_pFileListIterator == iterator);
    m_pFileListIterator = iterator;
}

void FileComboModelC::SetFilter(const StringC& filter)
{
    m_sFilter = filter;
    if (m_pFileListIterator != nullptr) {
        m_pFileListIterator->m_sFilter = filter;
        m_pFileListIterator->Refresh(true);
    }
}

void FileComboModelC::SetDevice(const int& device, bool rescan)
{
    // Copied because the reference may be to m_eDevice itself, which is overwritten below.
    const int requested = device;
    VERIFY((m_eDevicesAvailables & requested) == requested);
    const auto present = static_cast<int>(CPI::Sensor()->GetPresentDevices());
    // An absent device gives way to internal memory: with the USB stick requested but pulled out,
    // m_eDevice becomes eInternalMemory. A request of 0 passes the test and leaves no device.
    m_eDevice = (present & requested) == requested ? requested : AppSystemInfoC::eInternalMemory;
    if (requested == 0) {
        return;
    }
    if (rescan && m_pFileListIterator != nullptr) {
        // The folder must be set before the scan; a none selection made there survives, because
        // Refresh puts it back.
        ShowFolder();
        m_pFileListIterator->Refresh(true);
    }
    if (m_pExternalDeviceCtrl != nullptr) {
        m_pExternalDeviceCtrl->SetSelectedMemDevice(static_cast<eDevicesT>(m_eDevice));
    }
}

void FileComboModelC::FollowDeviceCtrl()
{
    if (VERIFY(m_pExternalDeviceCtrl != nullptr)) {
        m_eDevice = m_pExternalDeviceCtrl->GetSelectedDevice();
    }
}

// Callers need a list and must rescan it afterwards, as its rows are still those of the old
// folder.
void FileComboModelC::ShowFolder()
{
    m_pFileListIterator->m_sFolder = ComposePath();
    if (m_Options[FO_NoFile]) {
        m_pFileListIterator->SelectNone();
    }
}

bool FileComboModelC::IsUsable(int device) const
{
    return (static_cast<int>(CPI::Sensor()->GetPresentDevices()) & m_eDevicesAvailables & device) != 0;
}

int FileComboModelC::GetNextDevice() const
{
    const auto found = std::ranges::find(DEVICES, m_eDevice);
    const std::size_t current = found != DEVICES.end() ? static_cast<std::size_t>(found - DEVICES.begin()) : 0;
    // Starts after the current device and ends with it, so it is returned when no other is usable.
    // From the SD card at index 2 the order is 3, 0, 1, 2.
    for (std::size_t step = 1; step <= DEVICES.size(); ++step) {
        const int device = DEVICES[(current + step) % DEVICES.size()];
        if (IsUsable(device)) {
            return device;
        }
    }
    VERIFY(!"a device is there");
    return 0;
}

bool FileComboModelC::SwitchToNextDevice()
{
    const int next = m_eDevice != 0 ? GetNextDevice() : 0;
    if (next == 0) {
        return false;
    }
    m_eDevice = next;
    // Just the folder changes here; OnF6Pressed has the list refreshed afterwards.
    if (m_pFileListIterator != nullptr) {
        ShowFolder();
    }
    return true;
}

void FileComboModelC::ShowDevice()
{
    // When the control refuses the model's device, the model takes over the one the control has
    // selected.
    if (m_pExternalDeviceCtrl != nullptr &&
        !m_pExternalDeviceCtrl->SetSelectedMemDevice(static_cast<eDevicesT>(m_eDevice))) {
        SetDevice(m_pExternalDeviceCtrl->GetSelectedDevice(), true);
    }
}

StringC FileComboModelC::ComposePath() const
{
    return IO::Utils::ComposePath(m_eDevice, m_eDirectory);
}

StringC FileComboModelC::GetPathToFile() const
{
    if (m_pFileListIterator == nullptr) {
        VERIFY(m_pFileListIterator != nullptr);
        return StringC();
    }
    return IO::Path::Combine(m_pFileListIterator->m_sFolder, m_pFileListIterator->IsEmpty()
                                                                 ? StringC()
                                                                 : m_pFileListIterator->GetCurrentItem().Filename);
}

bool FileComboModelC::IsEmpty() const
{
    VERIFY(m_pFileListIterator != nullptr);
    // Rows without a selected one count as empty too.
    return m_pFileListIterator == nullptr || m_pFileListIterator->IsEmpty() || m_pFileListIterator->IsNoneSelected();
}

// Returns true when something was appended, but trims the name in either case. With the filter
// "*.rep", "Wall v1.2" becomes "Wall v1.2.rep"; with "*.*" the extension is a wildcard and nothing
// is added.
bool FileComboModelC::AppendDefaultExtension(StringC& name) const
{
    name.Trim();  // keyboards on the screen add a blank to each word
    const StringC extension = IO::Path::GetExtension(m_sFilter);
    const auto isIts = [&name](const StringC& known) { return IO::Path::GetExtension(name).CompareNoCase(known) == 0; };
    // What follows the dot of "Wall v1.2" is no extension, so only the right ones count.
    if (name.IsEmpty() || isIts(extension) || std::ranges::any_of(m_otherExtensions, isIts) || extension.IsEmpty() ||
        extension.Find(L"?") >= 0 || extension.Find(L"*") >= 0) {
        return false;
    }
    name += extension;
    return true;
}

bool FileComboModelC::ValidateNewFileName(StringC& name) const
{
    // The extension goes on first so that the checks below see the name the file will really get.
    AppendDefaultExtension(name);
    if (name.IsEmpty()) {
        GUI::Tell(HT_ValueMissing, GUI::FormatText(0, HT_LineMissing, StringC(0, HT_FileName)));
        return false;
    }
    // One that begins with a dot is hidden.
    if (name.BeginsWith(L".") || IsJobName(name) || name.Find(L"/") >= 0 || name.Find(L"\\") >= 0 ||
        !IO::Path::IsValidFileName(name)) {
        Ask(GUI::MessageDialogC::MT_Error, HT_InvalidFileName, name, GUI::MessageDialogC::MBR_Ok);
        return false;
    }
    if (!WaitForDevice(m_eDevice)) {
        return false;
    }
    // Without a folder the bare name would stand for a file wherever the program was started.
    if (ComposePath().IsEmpty()) {
        GUI::ShowHostMessage(HT_DeviceMissing);
        return false;
    }
    return m_pNameValidator == nullptr || m_pNameValidator->IsValid(name);
}

bool FileComboModelC::ConfirmOverwrite(const StringC& name) const
{
    using MessageT = GUI::MessageDialogC;

    const StringC path = IO::Path::Combine(ComposePath(), name);
    // A file of zero bytes holds nothing to lose and is overwritten without a question.
    if (!IO::File::Exists(path) || IO::File::GetSize(IO::Path::ToFilesystemPath(path)) == 0) {
        return true;
    }
    if (m_Options[FO_Overwrite]) {
        return Ask(MessageT::MT_Warning, HT_ConfirmOverwrite, name, MessageT::MBR_Yes | MessageT::MBR_No) !=
               MessageT::MBR_No;
    }
    GUI::ShowHostMessage(HT_AlreadyExists, {name});
    return false;
}

void FileComboModelC::BackupSelection()
{
    m_eDeviceBck = m_eDevice;
    m_eDirectoryBck = m_eDirectory;
    // One name is kept per device, so that returning to a device can find its file again.
    m_filesBck[m_eDevice] = IsEmpty() ? StringC() : m_pFileListIterator->GetCurrentItem().Filename;
}

void FileComboModelC::RestoreSelection()
{
    // The folder must be back before SetDevice composes the path from it.
    m_eDirectory = m_eDirectoryBck;
    SetDevice(m_eDeviceBck, true);
    if (!RestoreFile()) {  // the user may have deleted it meanwhile
        m_pFileListIterator->SelectNone();
    }
}

bool FileComboModelC::RestoreFile()
{
    // m_eDevice may be the fallback that SetDevice chose; the name kept for that device is then
    // looked for.
    return m_pFileListIterator->Search(m_filesBck[m_eDevice]);
}

bool FileComboModelC::IsKept() const
{
    VERIFY(m_AppId > 0 && m_KeepKey > 0);
    return m_AppId > 0 && m_KeepKey > 0;
}

void FileComboModelC::SaveSelection()
{
    if (!IsKept()) {
        return;
    }
    // An empty name is stored when nothing is selected; LoadSelection then returns false for it.
    const SelectionT selection{m_eDevice, m_eDirectory,
                               IsEmpty() ? StringC() : StringC(m_pFileListIterator->GetCurrentItem().Filename)};
    VERIFY(CPI::StoreRecord<CPI::SystemArchiveC>(m_AppId, m_KeepKey, ARCHIVE_VERSION, selection));
}

bool FileComboModelC::LoadSelection()
{
    if (!IsKept()) {
        return false;
    }
    SelectionT selection;
    if (!CPI::LoadRecord<CPI::SystemArchiveC>(m_AppId, m_KeepKey, ARCHIVE_VERSION, selection) ||
        selection.m_strName.IsEmpty()) {
        return false;
    }
    const auto& [device, folder, name] = selection;
    VERIFY(m_eDirectory == 0 || m_eDirectory == folder);
    // The stored number is checked before use: the root, or a folder above F_Data up to
    // F_TunnelJob, is taken over, otherwise the present folder stays. It must be set before
    // SetDevice composes the path.
    if (folder == IO::F_Root || (folder > IO::F_Data && folder <= IO::F_TunnelJob)) {
        m_eDirectory = folder;
    }
    // A stored device that is absent becomes internal memory, where the name is then searched.
    SetDevice(device, true);
    return m_pFileListIterator != nullptr && m_pFileListIterator->Search(name);
}

}  // namespace GUIEx
