/*
 * Plays the memories of the device with folders below one root. A removable device is present
 * while its folder exists; the internal and the system memory count as present at any time, and
 * GetPath creates what is missing of a requested folder. Paths, free space and the list of devices
 * all go through the same test of presence, whereas the serial number comes from the simulated
 * world.
 */
#include "CPI_Sensor.h"

#include "OS_Clock.h"
#include "SIM_World.h"

#include <cstdlib>

namespace CPI {
namespace {

const char* GetDeviceName(unsigned device)
{
    switch (device) {
        case SensorC::DE_Internal:
            return "Internal";
        case SensorC::DE_System:
            return "System";
        case SensorC::DE_SDCard:
            return "SDCard";
        case SensorC::DE_Usb:
            return "USB";
        default:
            // Marks an unknown device. IsPresent has to see this before GetFolder makes a path of
            // it.
            return nullptr;
    }
}

const char* GetFolderName(SensorC::FolderT folder)
{
    switch (folder) {
        case SensorC::ftUserAscii:
            return "Data/";
        case SensorC::ftFormats:
            return "Formats/";
        case SensorC::ftAddJobs:
            return "Jobs/";
        case SensorC::ftGeoid:
            return "Geoid/";
        default:
            // Appending an empty name still ends the path with a slash, as in "SDCard/".
            return "";
    }
}

}  // namespace

SensorC* SensorC::GetInstance()
{
    static auto& sensor = *new SensorC;
    return &sensor;
}

SensorC* Sensor()
{
    return SensorC::GetInstance();
}

SensorC::SensorC()
{
    const char* home = std::getenv("HOME");
    m_root = std::filesystem::path(home != nullptr ? home : ".") / ".local/share/vellor";
}

void SensorC::SetRoot(const StringC& path)
{
    // Absolute, so that a later change of the working directory doesn't move the memories.
    m_root = std::filesystem::absolute(path.ToUtf8());
    OS::ClockC::Get().KeepLeadIn(GetFolder(DE_System) / "ClockLead");
}

bool SensorC::SetPresent(unsigned device, bool present)
{
    if (device != DE_SDCard && device != DE_Usb) {
        return false;
    }
    const std::filesystem::path inside = GetFolder(device);
    // The folder is renamed, not deleted: what was on the card is there again when it is put back.
    const std::filesystem::path outside = inside.string() + " (taken out)";
    std::error_code error;
    if (IsPresent(device) != present) {
        std::filesystem::rename(present ? outside : inside, present ? inside : outside, error);
        if (present && error) {
            std::filesystem::create_directories(inside, error);  // a new one
        }
    }
    // Looks at the folder again instead of trusting the error code, which also covers a device
    // that was in the wanted state before.
    return IsPresent(device) == present;
}

std::filesystem::path SensorC::GetFolder(unsigned device) const
{
    return m_root / GetDeviceName(device);
}

bool SensorC::IsPresent(unsigned device) const
{
    std::error_code error;
    return GetDeviceName(device) != nullptr &&
           (device == DE_Internal || device == DE_System || std::filesystem::is_directory(GetFolder(device), error));
}

int SensorC::GetPath(unsigned device, FolderT folder, StringC& path)
{
    if (!IsPresent(device)) {
        return RC_NOT_CONNECTED;
    }
    const std::filesystem::path found = GetFolder(device) / GetFolderName(folder);
    std::error_code error;
    std::filesystem::create_directories(found, error);
    if (error) {
        return RC_FAILED;
    }
    // Set on success alone; after an error the caller's path is as it was.
    path = StringC(found.string());
    return RC_OK;
}

unsigned SensorC::GetPresentDevices()
{
    unsigned present = 0;
    for (const unsigned device : Devices) {
        // Each device is a bit: 1 and 4 together give 5.
        present |= IsPresent(device) ? device : 0;
    }
    return present;
}

int SensorC::GetFreeSpaceOnDevice(unsigned device, unsigned long long* bytes)
{
    StringC root;
    if (const int result = GetPath(device, ftRoot, root); result != RC_OK) {
        return result;
    }
    std::error_code error;
    const auto space = std::filesystem::space(root.ToUtf8(), error);
    if (error) {
        return RC_FAILED;
    }
    *bytes = space.available;
    return RC_OK;
}

int SensorC::GetSerialNumber(StringC& number)
{
    SIM::WorldC& world = SIM::WorldC::Get();
    if (!world.IsConnected(SIM::SE_Opt)) {
        return RC_NOT_CONNECTED;
    }
    if (world.IsRefused("SerialNumber")) {
        return RC_FAILED;
    }
    number = StringC(world.GetSerialNumber());
    return RC_OK;
}

bool SensorC::DisplayFile(const StringC& path)
{
    return m_viewer && m_viewer(path);
}

}  // namespace CPI
