#include "SHP_FolderSwap.h"

#include "API_SyncFolder.h"

#include <fcntl.h>
#include <unistd.h>
#include <algorithm>
#include <array>
#include <ranges>
#include <utility>
#include <vector>

namespace SHP {
namespace {

namespace fs = std::filesystem;

constexpr char UNFINISHED[] = ".shapefiles-new";

fs::path GetHiddenFolder(const fs::path& folder, const char* ending)
{
    return folder.parent_path() / ("." + folder.filename().string() + ending);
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

bool MoveAll(MovesC& moves, const fs::path& newFolder, const fs::path& folder, const fs::path& oldFolder,
             const StringC& name)
{
    const std::vector<fs::path> newFiles = ListFiles(newFolder);
    for (const fs::path& file : ListFiles(folder)) {
        const bool isReplaced = fs::exists(newFolder / file);
        if ((isReplaced || IsOldOutput(file, name)) && !moves.Move(folder / file, oldFolder / file)) {
            return false;
        }
    }
    return std::ranges::all_of(newFiles,
                               [&](const fs::path& file) { return moves.Move(newFolder / file, folder / file); });
}

}  // namespace

bool IsOldOutput(const fs::path& file, const StringC& name)
{
    const StringC beginning = name + L"_";
    const StringC ending(file.extension().string());
    // The last one is an index that others made of the old layer.
    const auto isOurs = [&ending](const wchar_t* written) { return ending.CompareNoCase(written) == 0; };
    return !file.has_parent_path() &&
           StringC(file.string()).Left(beginning.GetLength()).CompareNoCase(beginning) == 0 &&
           std::ranges::any_of(std::array{L".shp", L".shx", L".dbf", L".cpg", L".qix"}, isOurs);
}

fs::path GetUnfinishedFolder(const fs::path& folder)
{
    return GetHiddenFolder(folder, UNFINISHED);
}

void RemoveUnfinished(const fs::path& outputPath)
{
    std::error_code error;
    std::vector<fs::path> folders;
    for (fs::directory_iterator entry(outputPath, error), end; !error && entry != end; entry.increment(error)) {
        if (const std::string name = entry->path().filename().string(); name[0] == '.' && name.ends_with(UNFINISHED)) {
            folders.push_back(entry->path());
        }
    }
    for (const fs::path& folder : folders) {
        fs::remove_all(folder, error);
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
    const fs::path oldFolder = GetHiddenFolder(folder, ".old");
    MovesC moves;
    const bool isDone = MoveAll(moves, newFolder, folder, oldFolder, name);
    if (!isDone) {
        moves.Undo();
    }
    API::SyncFolder(folder);
    if (isDone || ListFiles(oldFolder).empty()) {
        fs::remove_all(oldFolder, error);
    }
    return isDone;
}

}  // namespace SHP
