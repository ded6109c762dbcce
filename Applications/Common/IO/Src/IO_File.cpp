/*
 * Handles single files and folders through std::filesystem, with error codes so that failures come
 * back as return values. Delete, Copy and Move first ask Exists, which accepts regular files only,
 * so a directory is not deleted, copied or moved here. Copy builds the new file beside the target
 * and renames it, so that the target changes in one step.
 */
#include "IO_File.h"

#include "API_File.h"
#include "GMAT_DateTime.h"
#include "IO_Path.h"
#include "IO_Utils.h"

#include <chrono>

#include <unistd.h>

namespace IO {

using std::filesystem::perms;

namespace File {

bool Exists(const StringC& path)
{
    std::error_code error;
    return !path.IsEmpty() && std::filesystem::is_regular_file(Path::ToFilesystemPath(path), error);
}

bool Create(const StringC& path)
{
    FILE* const file = Open(path, "w");
    return file != nullptr && std::fclose(file) == 0;
}

FILE* Open(const StringC& path, const char* mode)
{
    return path.IsEmpty() ? nullptr : API::OpenFile(path, mode);
}

FILE* OpenInFolder(int device, int folder, const StringC& name, const char* mode)
{
    // Without the card the bare name would lead into the folder the program was started in.
    const StringC path = Utils::ComposePath(device, folder);
    return path.IsEmpty() ? nullptr : Open(Path::Combine(path, name), mode);
}

bool Delete(const StringC& path, bool clearReadOnly)
{
    // A directory counts as nothing to delete as well: the result is true and it stays.
    if (!Exists(path)) {
        return true;
    }
    const std::filesystem::path file = Path::ToFilesystemPath(path);
    std::error_code error;
    if (clearReadOnly) {
        const auto status = std::filesystem::status(file, error);
        // Adds the owner's write permission and keeps the others. A failure here doesn't end the
        // call, as remove sets the error anew and decides the result.
        if (!error && (status.permissions() & perms::owner_write) == perms::none) {
            std::filesystem::permissions(file, perms::owner_write, std::filesystem::perm_options::add, error);
        }
    }
    return std::filesystem::remove(file, error) && !error;
}

bool Copy(const StringC& source, const StringC& target, bool overwrite)
{
    if (!Exists(source) || target.IsEmpty()) {
        return false;
    }
    const std::filesystem::path from = Path::ToFilesystemPath(source);
    const std::filesystem::path to = Path::ToFilesystemPath(target);
    std::error_code error;
    // Compares the files themselves, not the texts, so another spelling of the same path or a link
    // to it is also recognised as the source.
    if (Exists(target) && (!overwrite || std::filesystem::equivalent(from, to, error))) {
        return false;
    }
    // A card that fills up leaves neither half a file nor the old one lost. What a killed program was copying goes at
    // the next start, by this name.
    const std::filesystem::path beside = to.parent_path() / (".new-" + std::to_string(getpid()) + "-copy");
    // The name holds the process number, as in ".new-1234-copy". A leftover of an earlier process
    // with the same number is overwritten.
    if (std::filesystem::copy_file(from, beside, std::filesystem::copy_options::overwrite_existing, error)) {
        std::filesystem::rename(beside, to, error);
        if (!error) {
            return true;
        }
    }
    // Reached when the copy or the rename failed. The target is still as it was, and a missing
    // temporary file is no problem for remove.
    std::filesystem::remove(beside, error);
    return false;
}

bool Move(const StringC& from, const StringC& to)
{
    // On POSIX systems rename would silently replace an existing file, so the target is checked
    // first. Between two file systems rename fails, and the result is false.
    if (to.IsEmpty() || !Exists(from) || Exists(to)) {
        return false;
    }
    std::error_code error;
    std::filesystem::rename(Path::ToFilesystemPath(from), Path::ToFilesystemPath(to), error);
    return !error;
}

unsigned long long GetSize(const std::filesystem::path& path)
{
    std::error_code error;
    const auto size = std::filesystem::file_size(path, error);
    // After an error file_size gives the largest number of its type, which must not reach the
    // caller as a size.
    return error ? 0 : size;
}

double GetLastWriteTime(const std::filesystem::path& path)
{
    std::error_code error;
    const auto time = std::filesystem::last_write_time(path, error);
    if (error) {
        return 0.0;
    }
    // The file clock may count from another epoch than the system clock, hence the conversion
    // before the seconds are taken. Fractions are cut towards the past.
    const auto system = std::chrono::file_clock::to_sys(time);
    return GMAT::DateTimeFromTimeT(std::chrono::floor<std::chrono::seconds>(system).time_since_epoch().count());
}

unsigned GetAttributes(const std::filesystem::path& path)
{
    std::error_code error;
    const auto status = std::filesystem::status(path, error);
    if (error || !std::filesystem::exists(status)) {
        return 0;
    }
    unsigned attributes = std::filesystem::is_directory(status)      ? FA_Directory
                          : std::filesystem::is_regular_file(status) ? FA_Regular
                                                                     : 0;
    // Added to the kind: a regular file that its owner can't write gives 0x80 | 0x01 = 0x81.
    if ((status.permissions() & perms::owner_write) == perms::none) {
        attributes |= FA_ReadOnly;
    }
    return attributes;
}

}  // namespace File

namespace Directory {

bool Exists(const StringC& path)
{
    std::error_code error;
    return !path.IsEmpty() && std::filesystem::is_directory(Path::ToFilesystemPath(path), error);
}

bool CreateDirectory(const StringC& path)
{
    std::error_code error;
    return !path.IsEmpty() && std::filesystem::create_directories(Path::ToFilesystemPath(path), error) && !error;
}

}  // namespace Directory
}  // namespace IO
