#pragma once

#include "API_String.h"
#include "UTL_Command.h"

#include <string>

namespace UTLEx {

/// Before an export: can the target be written to, and has its device more free space than the export needs? Tells the
/// user when not.
class CmdCheckFreeSpace : public UTL::CommandI {
public:
    CmdCheckFreeSpace(const StringC& filePath, unsigned long long requiredBytes);

    bool Execute() override;

private:
    StringC m_Path;  ///< folder of the file
    StringC m_strFile;
    unsigned long long m_FreeSpace = 0;
    unsigned long long m_RequiredSpace;
};

/// Writes a new file whole, or tells the user why not.
bool WriteFile(const StringC& path, const std::string& bytes);

/// Logs the available memory before a long calculation, and afterwards what it took.
class CmdCheckFreeMemory : public UTL::CommandI {
public:
    explicit CmdCheckFreeMemory(const char* logChannel) : m_strLogChannel(logChannel) {}

    bool Execute() override;  ///< always true
    /// Since Execute, in KiB; negative when memory was released.
    double LogConsumedMemory();

private:
    unsigned long long m_uAvailable = 0;
    std::string m_strLogChannel;
};

/// Logs the free space of each present memory device.
void LogMemoryDevices(const char* logChannel);

}  // namespace UTLEx
