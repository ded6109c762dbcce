/*
 * Copies an application's format files into the internal memory and keeps a second copy in the
 * system folder. The second copy records what was installed last, so a later run can tell an old
 * version from a file the user has changed.
 */
#include "VLR_Formats.h"

#include "API_File.h"
#include "CPI_Sensor.h"

#include <algorithm>
#include <cstdint>
#include <fstream>
#include <sstream>

namespace VLR {
namespace {

namespace fs = std::filesystem;
using CPI::SensorC;

/// Versions that were installed before a copy of them was kept.
constexpr std::uint64_t FORMER_VERSIONS[] = {0x577ada59608ea514, 0xc1d74cf28eda51ad, 0x30a7bc61116706b5};

/// FNV-1a.
std::uint64_t GetChecksum(const std::string& bytes)
{
    // The sum starts at the FNV offset basis and wraps modulo 2^64. Bytes are taken as unsigned,
    // since sign extension would alter the upper bits.
    std::uint64_t sum = 14695981039346656037ULL;
    for (const char byte : bytes) {
        sum = (sum ^ static_cast<unsigned char>(byte)) * 1099511628211ULL;
    }
    return sum;
}

std::string Read(const fs::path& file)
{
    std::ostringstream bytes;
    // A file that cannot be opened reads as empty.
    bytes << std::ifstream(file, std::ios::binary).rdbuf();
    return bytes.str();
}

fs::path GetFolder(SensorC::DeviceT device)
{
    StringC folder;
    CPI::Sensor()->GetPath(device, SensorC::ftFormats, folder);
    return folder.ToUtf8();
}

void Install(const fs::path& supplied, const fs::path& used, const fs::path& copy)
{
    const std::string bytes = Read(supplied);
    if (fs::exists(used)) {
        const std::string present = Read(used);
        // A file counts as changed by the user when it is neither the new version, nor the last
        // installed one, nor a former one.
        if (present != bytes && present != Read(copy) &&
            std::ranges::count(FORMER_VERSIONS, GetChecksum(present)) == 0) {
            return;
        }
    }
    // The used file is written before the copy. The other way round, an interruption between them
    // would leave an old file that matches neither and passes for the user's own.
    for (const fs::path& file : {used, copy}) {
        if (!fs::exists(file) || Read(file) != bytes) {
            API::WriteWholeFile(StringC(file.string()), bytes);
        }
    }
}

}  // namespace

void InstallFormats(int applicationId)
{
    const fs::path folder = API::GetResourceFolder() / "resources" / std::to_string(applicationId) / "Formats";
    std::error_code missing;
    for (const auto& file : fs::directory_iterator(folder, missing)) {
        const fs::path name = file.path().filename();
        Install(file.path(), GetFolder(SensorC::DE_Internal) / name, GetFolder(SensorC::DE_System) / name);
    }
}

}  // namespace VLR
