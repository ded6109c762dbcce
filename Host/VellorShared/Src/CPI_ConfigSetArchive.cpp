/*
 * Decides where archives live: in files below "Archives/" in the system memory, or in a map that
 * ends with the process. The name of the selected set is itself a file there, "set", and becomes
 * part of the path when a ConfigSetArchiveC is constructed. Selecting another set therefore
 * affects archives made afterwards, while existing ones keep their path.
 */
#include "CPI_ConfigSetArchive.h"

#include "API_File.h"
#include "CPI_Sensor.h"

#include <filesystem>
#include <fstream>
#include <map>

namespace CPI {
namespace {

const wchar_t* const DEFAULT_SET = L"Default";

/// Empty, which no file has, when the system memory is missing.
StringC GetArchivePath(const StringC& name)
{
    StringC folder;
    const bool isThere = Sensor()->GetPath(SensorC::DE_System, SensorC::ftRoot, folder) == RC_OK;
    return isThere ? folder + L"Archives/" + name : StringC();
}

bool ReadFile(const StringC& path, std::string& bytes)
{
    // A file that can't be opened gives no bytes, so a missing file and an empty one are the same
    // to the callers.
    std::ifstream file(path.ToUtf8(), std::ios::binary);
    bytes.assign(std::istreambuf_iterator<char>(file), {});
    return !bytes.empty();
}

bool WriteFile(const StringC& path, const std::string& bytes)
{
    std::error_code error;
    std::filesystem::create_directories(std::filesystem::path(path.ToUtf8()).parent_path(), error);
    return API::WriteWholeFile(path, bytes);
}

/// A set may have any name; its folder gets the codes of what is no letter or digit.
StringC ToFolderName(const StringC& set)
{
    std::string name;
    for (const char byte : set.ToUtf8()) {
        if (std::isalnum(static_cast<unsigned char>(byte)) != 0) {
            name += byte;
        } else {
            // A hyphen, two hex digits and the end. "../Büro" becomes "Set--2e-2e-2fB-c3-bcro/"; a
            // hyphen in the name is coded as well, so two sets can't share a folder.
            char code[4];
            std::snprintf(code, sizeof code, "-%02x", static_cast<unsigned char>(byte));
            name += code;
        }
    }
    return StringC("Set-" + name + "/");
}

std::map<std::pair<int, int>, std::string>& Temporary()
{
    // Never destroyed, so it can still be used while other static objects are.
    static auto& archives = *new std::map<std::pair<int, int>, std::string>;
    return archives;
}

}  // namespace

FileArchiveC::FileArchiveC(const StringC& folder, int applicationId, int archiveId)
{
    StringC name;
    // The folder brings its own slash: "System/" with 1 and 1 gives "System/1-1".
    name.Format(L"%s%d-%d", folder, applicationId, archiveId);
    m_strPath = GetArchivePath(name);
}

bool FileArchiveC::LoadBytes(std::string& bytes)
{
    return ReadFile(m_strPath, bytes);
}

bool FileArchiveC::StoreBytes(const std::string& bytes)
{
    return WriteFile(m_strPath, bytes);
}

ConfigSetArchiveC::ConfigSetArchiveC(int applicationId, int archiveId)
    : FileArchiveC(ToFolderName(GetSet()), applicationId, archiveId)
{
}

StringC ConfigSetArchiveC::GetSet()
{
    std::string name;
    return ReadFile(GetArchivePath(L"set"), name) ? StringC(name) : StringC(DEFAULT_SET);
}

bool ConfigSetArchiveC::SelectSet(const StringC& name)
{
    // An empty name would leave an empty file, which GetSet reads as the default set.
    return !name.IsEmpty() && WriteFile(GetArchivePath(L"set"), name.ToUtf8());
}

SystemArchiveC::SystemArchiveC(int applicationId, int archiveId) : FileArchiveC(L"System/", applicationId, archiveId) {}

bool TemporaryArchiveC::LoadBytes(std::string& bytes)
{
    const auto found = Temporary().find({m_iApplicationId, m_iArchiveId});
    if (found == Temporary().end()) {
        return false;
    }
    bytes = found->second;
    return true;
}

bool TemporaryArchiveC::StoreBytes(const std::string& bytes)
{
    Temporary()[{m_iApplicationId, m_iArchiveId}] = bytes;
    return true;
}

}  // namespace CPI
