/*
 * Provides two lines with a drop-down list: one for the storage device, one for the files of a
 * folder that match a pattern. The device line adds devices as they appear and can follow a job's
 * device for a time, during which it holds the user's own choice back in m_waiting. The file line
 * reads its folder anew whenever SetDevice or OpenFolder succeeds, and puts an entry for none
 * before the sorted names.
 */
#include "ABL_MemoryDeviceCtrl.h"

#include "ABL_ApplicationManager.h"
#include "API_File.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "GUI_ComboBoxCtrl.h"

#include <algorithm>
#include <filesystem>
#include <utility>

namespace ABL {
namespace {

// The order here is the order in the list. The device value doubles as the bit in the mask of
// present devices and as the id of the entry.
constexpr std::pair<AppSystemInfoC::eDevicesT, int> DEVICES[] = {{AppSystemInfoC::eInternalMemory, HT_InternalMemory},
                                                                 {AppSystemInfoC::eSDCard, HT_SdCard},
                                                                 {AppSystemInfoC::eUSBStick, HT_UsbStick}};

/// "ALN*.KVT", whatever the case.
bool Matches(const wchar_t* pattern, const wchar_t* name)
{
    if (*pattern == 0) {
        return *name == 0;
    }
    // The star first stands for nothing, then takes one character more at a time. For "ALN*.KVT"
    // and "aln7.kvt" the dot fails against "7", the star takes the "7", and the rest matches.
    if (*pattern == L'*') {
        return Matches(pattern + 1, name) || (*name != 0 && Matches(pattern, name + 1));
    }
    // The test for the end of the name comes first, so a question mark needs a real character and
    // the recursion can't run past the terminator.
    return *name != 0 &&
           (*pattern == L'?' ||
            std::towlower(static_cast<wint_t>(*pattern)) == std::towlower(static_cast<wint_t>(*name))) &&
           Matches(pattern + 1, name + 1);
}

}  // namespace

MemoryDeviceCtrlC::MemoryDeviceCtrlC()
    : ComboLineCtrlC(-1, StringC(0, HT_Device), GUI::IC_ComboBox),
      m_boxObserver([this](int event, int) { OnBoxEvent(event); })
{
    // Filled before the observer is attached, so that the first selection raises no event.
    AddNewDevices();
    m_boxObserver.Attach(GetSubject());
    // One observer serves both subjects; OnBoxEvent tells them apart by the event's number.
    m_boxObserver.Attach(ApplicationManagerC::Instance()->GetSubject());
}

/// A card may be put in while the control is there.
void MemoryDeviceCtrlC::AddNewDevices()
{
    GUI::ComboBoxCtrlC& box = *GetComboBoxInputCtrl();
    const unsigned present = CPI::Sensor()->GetPresentDevices();
    int place = 0;
    for (const auto& [device, text] : DEVICES) {
        // Place walks along the list beside the table. With internal memory and a stick listed, a
        // new card is compared with the stick at place 1, differs, and is inserted there; the
        // stick is then found at place 2. Entries are not removed here when a device goes.
        if (box.GetItemId(place) != device && (present & device) != 0) {
            const int selected = box.GetSelectedId();
            box.InsertItem(place, StringC(0, text), device);
            // Inserting mustn't change the user's choice. Only an empty choice takes the new
            // device, so the first one found becomes the default.
            box.SetSelectedId(selected >= 0 ? selected : device);
        }
        place += box.GetItemId(place) == device ? 1 : 0;
    }
}

StringC MemoryDeviceCtrlC::GetDeviceName(AppSystemInfoC::eDevicesT device)
{
    const auto found = std::ranges::find(DEVICES, device, &std::pair<AppSystemInfoC::eDevicesT, int>::first);
    return found != std::end(DEVICES) ? StringC(0, found->second) : StringC();
}

void MemoryDeviceCtrlC::Refresh()
{
    AddNewDevices();
    ComboLineCtrlC::Refresh();
}

void MemoryDeviceCtrlC::OnBoxEvent(int event)
{
    if (event == GUI::EV_Chosen) {
        // Listeners of the line expect the event of an entry, not that of the box inside.
        RaiseEvent(GUI::EV_Entered);
    } else if (event == ApplicationManagerC::AE_JobDataChanged) {
        AddNewDevices();  // told as well when a card brings its jobs
    }
}

AppSystemInfoC::eDevicesT MemoryDeviceCtrlC::GetSelectedDevice() const
{
    // No selection is a negative id, which would be no device value; it becomes 0.
    return static_cast<AppSystemInfoC::eDevicesT>(std::max(GetComboBoxInputCtrl()->GetSelectedId(), 0));
}

bool MemoryDeviceCtrlC::SetSelectedMemDevice(AppSystemInfoC::eDevicesT device)
{
    AddNewDevices();
    return GetComboBoxInputCtrl()->SetSelectedId(device);
}

void MemoryDeviceCtrlC::FollowJob(AppSystemInfoC::eDevicesT device)
{
    // Taken through GetChosenDevice, so a second call in a row keeps the user's device and not
    // that of the first job. The line can't get the focus until FollowUser.
    m_waiting = GetChosenDevice();
    SetSelectedMemDevice(device);
    SetCtrlState(GUI::CS_FocusUnable);
}

void MemoryDeviceCtrlC::FollowUser()
{
    if (m_waiting) {
        // Emptied in the same step, so a second call doesn't bring an old choice back.
        SetSelectedMemDevice(*std::exchange(m_waiting, {}));
    }
    SetCtrlState(GUI::CS_ReadWrite);
}

AppSystemInfoC::eDevicesT MemoryDeviceCtrlC::GetChosenDevice() const
{
    return m_waiting.value_or(GetSelectedDevice());
}

void MemoryDeviceCtrlC::SetChosenDevice(AppSystemInfoC::eDevicesT device)
{
    // A choice set from outside replaces the one held back. If its device isn't present, the
    // default device is taken.
    m_waiting.reset();
    if (!SetSelectedMemDevice(device)) {
        SetSelectedMemDevice(AppSystemInfoC::GetDefaultDevice());
    }
}

/// Models keep the user's choice, not what a job made of it.
void MemoryDeviceCtrlC::ShowItem(const GUI::GModelC& model, int itemId)
{
    // While a job is followed, the model's value would overwrite the job's device on the screen.
    if (!m_waiting) {
        ComboLineCtrlC::ShowItem(model, itemId);
    }
}

FileComboLineCtrlC::FileComboLineCtrlC(const StringC& title, const StringC&, const StringC& filter)
    : ComboLineCtrlC(-1, title, GUI::IC_ComboBox), m_strFilter(filter)
{
    // No folder is known yet, so this leaves just the entry for none.
    ReadFolder();
}

void FileComboLineCtrlC::SetDevice(AppSystemInfoC::eDevicesT device)
{
    StringC folder;
    if (CPI::Sensor()->GetPath(static_cast<unsigned>(device), CPI::SensorC::ftUserAscii, folder) == CPI::RC_OK) {
        OpenFolder(folder);
    }
}

bool FileComboLineCtrlC::OpenFolder(const StringC& path)
{
    std::error_code error;
    // Checked before anything changes: a path that is no folder leaves the old folder and its list
    // in place.
    if (!std::filesystem::is_directory(API::ToSystemPath(path), error)) {
        return false;
    }
    m_strFolder = path;
    ReadFolder();
    return true;
}

void FileComboLineCtrlC::ReadFolder()
{
    std::vector<StringC> names;
    std::error_code error;
    if (!m_strFolder.IsEmpty()) {
        for (std::filesystem::directory_iterator entry(API::ToSystemPath(m_strFolder), error), end;
             !error && entry != end; entry.increment(error)) {
            const StringC name(entry->path().filename().string());
            if (entry->is_regular_file(error) && Matches(m_strFilter.c_str(), name.c_str())) {
                names.push_back(name);
            }
        }
    }
    // A folder is read in no particular order, so the names are gathered and sorted before the box
    // gets them.
    std::ranges::sort(names);
    GUI::ComboBoxCtrlC& box = *GetComboBoxInputCtrl();
    box.Clear();
    // Added after sorting, so it stays first whatever the files are called.
    box.AddItem(StringC(0, HT_None));
    for (const StringC& name : names) {
        box.AddItem(name);
    }
}

bool FileComboLineCtrlC::SelectFile(const StringC& name)
{
    return GetComboBoxInputCtrl()->SetSelectedStr(name);
}

StringC FileComboLineCtrlC::GetFileName() const
{
    return GetComboBoxInputCtrl()->GetSelectedStr();
}

}  // namespace ABL
