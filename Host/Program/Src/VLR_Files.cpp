/*
 * Finds the files that applications wrote for people and translates between their paths and the
 * addresses the browser uses. The folders are asked from the sensor and the job database at each
 * call, so nothing is cached and a changed card counts at the next call. GetAddress and
 * FindUserFile are each other's counterpart, and both the listing and the lookup rest on the same
 * folders and the same filter. Paths are compared in canonical form throughout.
 */
#include "VLR_Files.h"

#include "ABL_AppSystemInfo.h"
#include "CPI_Sensor.h"
#include "ODM_DbDatabase.h"

#include <algorithm>
#include <map>

namespace VLR {
namespace {

namespace fs = std::filesystem;
using CPI::SensorC;

const std::string ADDRESS = "/files/";
constexpr std::array USER_DEVICES = {SensorC::DE_Internal, SensorC::DE_SDCard, SensorC::DE_Usb};

fs::path GetFolder(unsigned device, SensorC::FolderT folder)
{
    // A device without such a folder, or a folder that does not exist, gives an empty path, which
    // callers remove or IsInside rejects.
    StringC path;
    std::error_code failure;
    return CPI::Sensor()->GetPath(device, folder, path) == CPI::RC_OK ? fs::canonical(path.ToUtf8(), failure)
                                                                      : fs::path();
}

std::vector<fs::path> GetUserFolders()
{
    std::vector<fs::path> folders;
    for (const unsigned device : USER_DEVICES) {
        folders.push_back(GetFolder(device, SensorC::ftUserAscii));
    }
    using ABL::AppSystemInfoC;
    if (const auto* job = AppSystemInfoC::Instance()->GetJobDatabase(AppSystemInfoC::JM_MeasJob)) {
        std::error_code failure;
        folders.push_back(fs::canonical(job->GetJobFolder(), failure));
    }
    std::erase(folders, fs::path());
    return folders;
}

/// Neither the job itself nor its scans, nor a file that is just being written.
bool IsForUsers(const fs::path& file)
{
    // The prefix also covers longer extensions that begin with ".job". The test on the disk comes
    // last, so it is spared for names that are already ruled out.
    const std::string extension = file.extension();
    std::error_code failure;
    return !extension.starts_with(".job") && extension != ".sdb" && !file.filename().string().starts_with('.') &&
           fs::is_regular_file(file, failure);
}

}  // namespace

bool IsInside(const fs::path& file, const fs::path& folder)
{
    // Compares whole path components, not characters: /data/ab/x is not inside /data/a, since "ab"
    // differs from "a". An empty folder would match every file and is therefore excluded first.
    return !folder.empty() && std::ranges::mismatch(folder, file).in1 == folder.end();
}

const char* GetFileType(const fs::path& file)
{
    // XML without a stylesheet would be shown without its tags: words run together.
    static const std::map<std::string, const char*> types = {
        {".html", "text/html"},     {".htm", "text/html"},         {".css", "text/css"},
        {".js", "text/javascript"}, {".json", "application/json"}, {".xml", "text/plain; charset=utf-8"},
        {".svg", "image/svg+xml"},  {".png", "image/png"},         {".jpg", "image/jpeg"},
        {".jpeg", "image/jpeg"},    {".bmp", "image/bmp"},         {".txt", "text/plain"},
        {".log", "text/plain"},     {".csv", "text/plain"},        {".dxf", "text/plain"},
        {".ifc", "text/plain"}};
    std::string extension = file.extension();
    // Makes ".PNG" match ".png". The parameter is unsigned because tolower is undefined for
    // negative values other than EOF.
    std::ranges::transform(extension, extension.begin(), [](unsigned char c) { return std::tolower(c); });
    const auto type = types.find(extension);
    return type != types.end() ? type->second : "application/octet-stream";
}

std::vector<fs::path> FindUserFiles()
{
    std::vector<std::pair<fs::file_time_type, fs::path>> found;
    for (const fs::path& folder : GetUserFolders()) {
        std::error_code failure;
        // An error ends the walk through this folder only; the next folder is still searched.
        for (fs::recursive_directory_iterator entry(folder, failure), end; !failure && entry != end;
             entry.increment(failure)) {
            std::error_code gone;
            // Links are left out. As the folders are canonical, the paths found are canonical too,
            // as IsUserFile expects.
            if (!entry->is_symlink(gone) && IsForUsers(entry->path())) {
                found.emplace_back(entry->last_write_time(gone), entry->path());
            }
        }
    }
    // Pairs compare by time first, so the newest comes first; files of the same time are ordered
    // by path, descending.
    std::ranges::sort(found, std::greater());
    std::vector<fs::path> files;
    std::ranges::transform(found, std::back_inserter(files), [](const auto& entry) { return entry.second; });
    return files;
}

namespace {

std::string Encode(const std::string& path)
{
    constexpr char digits[] = "0123456789ABCDEF";
    std::string encoded;
    for (const char c : path) {
        const auto code = static_cast<unsigned char>(c);
        if (std::isalnum(code) != 0 || std::string_view("/-._~").find(c) != std::string_view::npos) {
            encoded += c;
        } else {
            // Works byte by byte: a space (32) becomes %20, and a two-byte UTF-8 letter becomes
            // two such groups. The unsigned code keeps the indices from being negative.
            encoded += {'%', digits[code / 16], digits[code % 16]};
        }
    }
    return encoded;
}

}  // namespace

unsigned GetDevice(const fs::path& file)
{
    const auto found = std::ranges::find_if(
        USER_DEVICES, [&file](unsigned device) { return IsInside(file, GetFolder(device, SensorC::ftRoot)); });
    return found != USER_DEVICES.end() ? unsigned{*found} : 0U;
}

std::string GetAddress(const fs::path& file)
{
    const unsigned device = GetDevice(file);
    return device != 0 ? ADDRESS + std::to_string(device) + "/" +
                             Encode(file.lexically_relative(GetFolder(device, SensorC::ftRoot)).string())
                       : std::string();
}

bool IsUserFile(const fs::path& file)
{
    return IsForUsers(file) &&
           std::ranges::any_of(GetUserFolders(), [&file](const fs::path& folder) { return IsInside(file, folder); });
}

fs::path FindUserFile(const std::string& address)
{
    for (const unsigned device : USER_DEVICES) {
        // The slash after the number keeps device 1 from matching an address that begins with
        // "/files/12".
        const std::string start = ADDRESS + std::to_string(device) + "/";
        if (address.starts_with(start)) {
            std::error_code failure;
            const fs::path root = GetFolder(device, SensorC::ftRoot);
            // Resolves links and ".." before the check, so IsUserFile judges the place the address
            // really leads to. A rest that begins with a slash replaces the root altogether; the
            // check on the result decides there too.
            const fs::path file = fs::canonical(root / address.substr(start.size()), failure);
            return !failure && IsUserFile(file) ? file : fs::path();
        }
    }
    return {};
}

}  // namespace VLR
