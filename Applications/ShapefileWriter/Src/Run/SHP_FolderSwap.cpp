#include "SHP_FolderSwap.h"

#include "API_SyncFolder.h"

#include <fcntl.h>
#include <unistd.h>
#include <algorithm>
#include <ranges>
#include <regex>
#include <string_view>
#include <utility>
#include <vector>

namespace SHP {
namespace {

namespace fs = std::filesystem;

// An exchange first moves the earlier export out of the folder, then gives the new one its second name, then moves it
// in. So the names tell an interrupted one whether to go back or on.
constexpr std::string_view UNFINISHED = ".shapefiles-new";
constexpr std::string_view MOVING_IN = ".shapefiles-whole";
constexpr std::string_view EARLIER = ".old";

fs::path GetHiddenFolder(const fs::path& folder, std::string_view ending)
{
    return folder.parent_path() / ("." + folder.filename().string() + std::string(ending));
}

/// The folders of exports that have such a hidden one.
std::vector<fs::path> FindFolders(const fs::path& outputPath, std::string_view ending)
{
    std::vector<fs::path> folders;
    std::error_code error;
    for (fs::directory_iterator entry(outputPath, error), end; !error && entry != end; entry.increment(error)) {
        const std::string name = entry->path().filename().string();
        if (name[0] == '.' && name.ends_with(ending)) {
            folders.push_back(outputPath / name.substr(1, name.size() - 1 - ending.size()));
        }
    }
    return folders;
}

/// Renames that are all done or all undone. They need no room on the medium.
class MovesC {
public:
    bool Move(const fs::path& from, const fs::path& to)
    {
        std::error_code error;
        fs::create_directories(to.parent_path(), error);
        fs::rename(from, to, error);
        if (!error) {
            m_done.emplace_back(from, to);
        }
        return !error;
    }
    void Undo()
    {
        for (const auto& [from, to] : std::views::reverse(m_done)) {
            std::error_code ignored;
            fs::rename(to, from, ignored);
        }
    }

private:
    std::vector<std::pair<fs::path, fs::path>> m_done;
};

/// Hundreds of files at once; one by one they would take longer than the export.
bool BringToMedium(const fs::path& folder)
{
    const int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    const bool isDone = descriptor >= 0 && syncfs(descriptor) == 0;
    if (descriptor >= 0) {
        close(descriptor);
    }
    return isDone;
}

std::vector<fs::path> ListFiles(const fs::path& folder)
{
    std::vector<fs::path> files;
    std::error_code error;
    for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        if (!entry->is_directory(error)) {
            files.push_back(entry->path().lexically_relative(folder));
        }
    }
    return files;
}

bool MoveFiles(MovesC& moves, const fs::path& from, const fs::path& to)
{
    return std::ranges::all_of(ListFiles(from),
                               [&](const fs::path& file) { return moves.Move(from / file, to / file); });
}

bool TakeOutEarlier(MovesC& moves, const fs::path& newFolder, const fs::path& folder, const StringC& name)
{
    const fs::path oldFolder = GetHiddenFolder(folder, EARLIER);
    return std::ranges::all_of(ListFiles(folder), [&](const fs::path& file) {
        const bool goes = fs::exists(newFolder / file) || IsOldOutput(file, name);
        return !goes || moves.Move(folder / file, oldFolder / file);
    });
}

/// The last steps of an exchange; they may have been done in part.
bool MoveIn(MovesC& moves, const fs::path& folder)
{
    const fs::path newFolder = GetHiddenFolder(folder, MOVING_IN);
    if (!MoveFiles(moves, newFolder, folder) || !BringToMedium(folder)) {
        return false;
    }
    std::error_code ignored;
    fs::remove_all(GetHiddenFolder(folder, EARLIER), ignored);
    API::SyncFolder(folder.parent_path());
    fs::remove_all(newFolder, ignored);
    return true;
}

}  // namespace

bool IsOldOutput(const fs::path& file, const StringC& name)
{
    // A layer of another name may begin with the same words. Behind the kind stand a code, a number, or nothing; indexes
    // that others made of the old layer would hide what is new.
    static const std::wregex layer(L"_(Point|Line|Area)(_.*|\\(\\d+\\))?"
                                   L"(\\.(shp|shx|dbf|cpg|qix|sbn|sbx|ind|idm)|(\\.[^.]+)?\\.atx)",
                                   std::wregex::icase);
    const StringC written(file.string());
    return !file.has_parent_path() && written.Left(name.GetLength()).CompareNoCase(name) == 0 &&
           std::regex_match(written.c_str() + name.GetLength(), layer);
}

fs::path GetUnfinishedFolder(const fs::path& folder)
{
    return GetHiddenFolder(folder, UNFINISHED);
}

void SettleExports(const fs::path& outputPath)
{
    for (const fs::path& folder : FindFolders(outputPath, MOVING_IN)) {
        MovesC moves;
        MoveIn(moves, folder);
    }
    for (const fs::path& folder : FindFolders(outputPath, UNFINISHED)) {
        const fs::path oldFolder = GetHiddenFolder(folder, EARLIER);
        MovesC moves;
        if (MoveFiles(moves, oldFolder, folder) && BringToMedium(outputPath)) {
            std::error_code ignored;
            fs::remove_all(oldFolder, ignored);
            fs::remove_all(GetUnfinishedFolder(folder), ignored);
        }
    }
}

bool SwapFolder(const fs::path& newFolder, const fs::path& folder, const StringC& name)
{
    if (!BringToMedium(newFolder)) {
        return false;
    }
    std::error_code error;
    if (!fs::exists(folder, error)) {
        fs::rename(newFolder, folder, error);
        API::SyncFolder(folder.parent_path());
        return !error;
    }
    if (!fs::is_directory(folder, error)) {
        return false;
    }
    MovesC moves;
    const bool isDone = TakeOutEarlier(moves, newFolder, folder, name) && BringToMedium(newFolder) &&
                        moves.Move(newFolder, GetHiddenFolder(folder, MOVING_IN)) && BringToMedium(folder) &&
                        MoveIn(moves, folder);
    if (!isDone) {
        moves.Undo();
    }
    return isDone;
}

}  // namespace SHP
