/*
 * Checks for room and for the right to write before a file is written, and logs the state of
 * memory and storage. WriteFile joins the check and the writing and tells the user about either
 * failure. The memory command works in two steps: Execute notes what is available, and
 * LogConsumedMemory later compares with that, so the order matters.
 */
#include "UTLEx_CheckFreeSpace.h"

#include "API_File.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CPI_Sensor.h"
#include "GUIEx_Text.h"
#include "GUI_Message.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "OS_System.h"

#include <unistd.h>

namespace UTLEx {
namespace {

constexpr int logLevel = 4;
constexpr double MiB = 1024.0 * 1024.0;

}  // namespace

CmdCheckFreeSpace::CmdCheckFreeSpace(const StringC& filePath, unsigned long long requiredBytes)
    : m_Path(IO::Path::GetDirectoryName(filePath)),
      m_strFile(IO::Path::GetFileName(filePath)),
      m_RequiredSpace(requiredBytes)
{
}

bool CmdCheckFreeSpace::Execute()
{
    // The space is asked for only when the folder can be written to; otherwise m_FreeSpace keeps
    // its value. Both failures give the same message.
    const unsigned device = IO::Utils::GetDeviceCPI(m_Path);
    // A card may be locked, and after an error the system lets nobody write to the memory any more.
    if (access(API::ToSystemPath(m_Path).c_str(), W_OK) != 0 ||
        CPI::Sensor()->GetFreeSpaceOnDevice(device, &m_FreeSpace) != CPI::RC_OK) {
        GUI::ShowHostMessage(HT_NotWritten, {m_strFile});
        return false;
    }
    // Strictly less: a file that would fill the device to the last byte is refused.
    if (m_RequiredSpace < m_FreeSpace) {
        return true;
    }
    constexpr unsigned long long kibibyte = 1024;
    StringC needed;
    // Rounded up, so that the number shown is never too small: 1025 bytes are told as 2 KiB, 1024
    // as 1.
    needed.Format(L"%ld", (m_RequiredSpace + kibibyte - 1) / kibibyte);
    GUI::ShowHostMessage(HT_NotEnoughSpace, {needed});
    return false;
}

// When this returns false the user has already had a message, so the caller needs none of its own.
bool WriteFile(const StringC& path, const std::string& bytes)
{
    if (!CmdCheckFreeSpace(path, bytes.size()).Execute()) {
        return false;
    }
    if (!API::WriteWholeFile(path, bytes)) {
        GUI::ShowHostMessage(HT_NotWritten, {IO::Path::GetFileName(path)});
        return false;
    }
    return true;
}

bool CmdCheckFreeMemory::Execute()
{
    int load = 0;
    // Kept in the member as the starting point for LogConsumedMemory.
    OS::GetMemoryStatus(m_uAvailable, load);
    API::Log(m_strLogChannel.c_str(), logLevel, "# Memory total : %.2lf MiB \tLoad: %d%%",
             static_cast<double>(m_uAvailable) / MiB, load);
    return true;
}

double CmdCheckFreeMemory::LogConsumedMemory()
{
    unsigned long long available = 0;
    int load = 0;
    OS::GetMemoryStatus(available, load);
    // Signed, because memory may have been given back meanwhile: 100 MiB before and 101 MiB now
    // make -1024 KiB.
    const auto consumed = static_cast<long long>(m_uAvailable) - static_cast<long long>(available);
    const double consumedKiB = static_cast<double>(consumed) / 1024.0;
    API::Log(m_strLogChannel.c_str(), logLevel, "Available       : %.2lf MiB (%d b)",
             static_cast<double>(available) / MiB, available);
    API::Log(m_strLogChannel.c_str(), logLevel, "Consumed memory : %.3lf KiB (%d b)", consumedKiB, consumed);
    return consumedKiB;
}

void LogMemoryDevices(const char* logChannel)
{
    API::Log(logChannel, logLevel, "Memory devices:");
    for (const unsigned device : CPI::SensorC::Devices) {
        StringC root;
        unsigned long long free = 0;
        // Each question is asked only if the one before succeeded. A device that is absent or
        // gives no answer is left out of the log.
        if ((CPI::Sensor()->GetPresentDevices() & device) != 0 &&
            CPI::Sensor()->GetPath(device, CPI::SensorC::ftRoot, root) == CPI::RC_OK &&
            CPI::Sensor()->GetFreeSpaceOnDevice(device, &free) == CPI::RC_OK) {
            API::Log(logChannel, logLevel, " %S free in %s", GUIEx::FileSizeToString_IEC(free), root);
        }
    }
}

}  // namespace UTLEx
