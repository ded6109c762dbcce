#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace VLR {

/// Both without links and dots.
bool IsInside(const std::filesystem::path& file, const std::filesystem::path& folder);

/// For the browser, by the file's extension.
const char* GetFileType(const std::filesystem::path& file);

/// What applications write for people: reports, logs, exports and pictures in the data folders of all memory devices
/// and beside the job in use. Newest first.
std::vector<std::filesystem::path> FindUserFiles();

/// One of ABL::AppSystemInfoC::eDevicesT, 0 for a file elsewhere.
unsigned GetDevice(const std::filesystem::path& file);
/// Where the page finds such a file: "/files/1/Data/Wall%20north.html", 1 for the device.
std::string GetAddress(const std::filesystem::path& file);
/// Whether FindUserFiles lists this one; canonical.
bool IsUserFile(const std::filesystem::path& file);
/// The file at a decoded address; empty when there is none.
std::filesystem::path FindUserFile(const std::string& address);

}  // namespace VLR
