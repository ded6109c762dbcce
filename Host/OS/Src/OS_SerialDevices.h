#pragma once

#include "API_Export.h"

#include <filesystem>
#include <string>
#include <vector>

namespace OS {

struct SerialDeviceT {
    int m_iNumber;  ///< of "COM5"
    std::string m_strKind;
    std::filesystem::path m_path;
};

/// The serial ports below the root of a file system, by number. Exported for the tests.
VELLOR_EXPORT std::vector<SerialDeviceT> FindSerialDevices(const std::filesystem::path& root = "/");

/// The host program's own line, beside those of the system.
void AddSerialDevice(const std::filesystem::path& path);

}  // namespace OS
