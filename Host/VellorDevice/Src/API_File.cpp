#include "API_File.h"

#include "API_Log.h"
#include "API_SyncFolder.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <atomic>
#include <cerrno>
#include <charconv>
#include <cstring>
#include <string_view>

namespace API {
namespace {

namespace fs = std::filesystem;

bool Exists(const fs::path& path)
{
    std::error_code ignored;
    return fs::exists(fs::symlink_status(path, ignored));
}

/// The only entry of the folder whose name differs in case alone, else the name itself.
fs::path FindName(const fs::path& folder, const fs::path& name)
{
    const StringC wanted(name.string());
    fs::path found;
    std::error_code ignored;
    for (fs::directory_iterator entry(folder.empty() ? "." : folder, ignored), end; entry != end;
         entry.increment(ignored)) {
        if (wanted.CompareNoCase(StringC(entry->path().filename().string())) == 0) {
            if (!found.empty()) {
                return name;
            }
            found = entry->path().filename();
        }
    }
    return found.empty() ? name : found;
}

bool WriteAll(int descriptor, std::string_view bytes)
{
    while (!bytes.empty()) {
        const ssize_t written = write(descriptor, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) {
            continue;
        }
        if (written <= 0) {
            return false;
        }
        bytes.remove_prefix(written);
    }
    return true;
}

// A stream that writes each line feed as CR LF. Its cookie is the descriptor.

int ToDescriptor(void* cookie)
{
    return static_cast<int>(reinterpret_cast<std::intptr_t>(cookie));
}

ssize_t ReadBytes(void* cookie, char* buffer, std::size_t size)
{
    return read(ToDescriptor(cookie), buffer, size);
}

ssize_t WriteLines(void* cookie, const char* buffer, std::size_t size)
{
    std::string bytes;
    bytes.reserve(size + size / 16);
    for (const char c : std::string_view(buffer, size)) {
        if (c == '\n') {
            bytes += '\r';
        }
        bytes += c;
    }
    return WriteAll(ToDescriptor(cookie), bytes) ? static_cast<ssize_t>(size) : 0;
}

int SeekBytes(void* cookie, off64_t* position, int origin)
{
    const off64_t reached = lseek64(ToDescriptor(cookie), *position, origin);
    if (reached < 0) {
        return -1;
    }
    *position = reached;
    return 0;
}

int CloseDescriptor(void* cookie)
{
    return close(ToDescriptor(cookie));
}

}  // namespace

fs::path ToSystemPath(const StringC& path)
{
    StringC slashes = path;
    slashes.Replace(L'\\', L'/');
    const fs::path written = slashes.ToUtf8();
    if (Exists(written)) {
        return written;
    }

    fs::path result;
    bool found = true;  // nothing can be found below a folder that isn't there
    for (const fs::path& part : written) {
        if (found && !Exists(result / part)) {
            const fs::path name = FindName(result, part);
            found = name != part;
            result /= name;
        } else {
            result /= part;
        }
    }
    return result;
}

FILE* OpenFile(const StringC& path, const char* mode)
{
    const std::string_view letters = mode;
    const bool update = letters.find('+') != letters.npos;
    const bool binary = letters.find('b') != letters.npos;
    const char first = letters.empty() ? 0 : letters[0];
    if (first != 'r' && first != 'w' && first != 'a') {
        errno = EINVAL;
        return nullptr;
    }
    const std::string plainMode = std::string(1, first) + (update ? "+" : "") + "e";
    const fs::path system = ToSystemPath(path);
    if (binary || (first == 'r' && !update)) {
        return fopen64(system.c_str(), plainMode.c_str());
    }

    int flags = O_CLOEXEC | (update ? O_RDWR : O_WRONLY);
    if (first != 'r') {
        flags |= O_CREAT | (first == 'w' ? O_TRUNC : O_APPEND);
    }
    const int descriptor = open(system.c_str(), flags, 0666);
    if (descriptor < 0) {
        return nullptr;
    }
    if (first == 'a') {
        lseek64(descriptor, 0, SEEK_END);  // callers ask for the position to see whether the file is new
    }
    FILE* file = fopencookie(reinterpret_cast<void*>(static_cast<std::intptr_t>(descriptor)), plainMode.c_str(),
                             {ReadBytes, WriteLines, SeekBytes, CloseDescriptor});
    if (file == nullptr) {
        close(descriptor);
    }
    return file;
}

bool CloseWritten(FILE* file)
{
    // Closing does not report for certain what failed before.
    const bool isWritten = std::fflush(file) == 0 && std::ferror(file) == 0 && fsync(fileno(file)) == 0;
    return std::fclose(file) == 0 && isWritten;
}

bool PutInPlace(const fs::path& newFile, const fs::path& file)
{
    // The file before keeps its place until the card knows that it is gone. One without a journal would give the place
    // out again, and its repair after a power cut spoil what was measured into it.
    const int before = open(file.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
    std::error_code failure;
    fs::rename(newFile, file, failure);
    if (!failure) {
        SyncFolder(file.parent_path());
        fsync(before);
    }
    close(before);
    return !failure;
}

bool WriteWholeFile(const StringC& path, const std::string& bytes)
{
    static std::atomic<int> counter = 0;

    fs::path target = ToSystemPath(path);
    std::error_code ignored;
    if (fs::is_symlink(target, ignored)) {
        target = fs::weakly_canonical(target, ignored);  // the link stays
    }
    if (!target.has_parent_path()) {
        return false;  // its folder is on a card that is out
    }
    const fs::path beside =
        target.parent_path() / (".new-" + std::to_string(getpid()) + "-" + std::to_string(++counter));

    // Truncated, because a program of the same number may have been killed here.
    const int descriptor = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    if (descriptor < 0) {
        return false;
    }
    struct stat old {};
    if (stat(target.c_str(), &old) == 0) {
        fchmod(descriptor, old.st_mode & 07777);
    }
    bool written = WriteAll(descriptor, bytes) && fsync(descriptor) == 0;
    written = close(descriptor) == 0 && written;
    if (!written || !PutInPlace(beside, target)) {
        unlink(beside.c_str());
        return false;
    }
    return true;
}

bool AppendToFile(const StringC& path, const std::string& bytes, const std::string& beginning)
{
    const fs::path file = ToSystemPath(path);
    if (!file.has_parent_path()) {
        return false;  // its folder is on a card that is out
    }
    const int descriptor = open(file.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0666);
    if (descriptor < 0) {
        return false;
    }
    struct stat before {};
    const bool isKnown = fstat(descriptor, &before) == 0;
    const bool isNew = before.st_size == 0;
    const bool isWritten = isKnown && WriteAll(descriptor, isNew ? beginning + bytes : bytes) && fsync(descriptor) == 0;
    // Half a line would run into the next one.
    if (isKnown && !isWritten && ftruncate(descriptor, before.st_size) != 0) {
        Log(nullptr, 6, "Half of what was added stays in %S", path);
    }
    const bool isClosed = close(descriptor) == 0;
    if (isNew) {
        SyncFolder(file.parent_path());
    }
    return isWritten && isClosed;
}

void SyncFolder(const fs::path& folder)
{
    if (const int directory = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); directory >= 0) {
        fsync(directory);
        close(directory);
    }
}

bool IsFileNameCharacter(wchar_t character)
{
    return character >= 32 && std::wstring_view(L"\"*/:<>?\\|").find(character) == std::wstring_view::npos;
}

double ParseNumber(const char* text)
{
    std::string_view rest = text != nullptr ? text : "";
    rest.remove_prefix(std::min(rest.find_first_not_of(" \t\r\n\v\f"), rest.size()));
    if (rest.starts_with('+')) {
        rest.remove_prefix(1);
        if (rest.starts_with('-')) {
            return 0;
        }
    }
    double value = 0;
    std::from_chars(rest.data(), rest.data() + rest.size(), value);
    return std::isfinite(value) ? value : 0;  // from_chars knows "inf" and "nan"
}

const fs::path& GetResourceFolder()
{
    static const auto* folder = [] {
        // Beside the folder of this library, in the build as well as where it is installed.
        Dl_info library{};
        dladdr(reinterpret_cast<void*>(&GetResourceFolder), &library);
        std::error_code ignored;
        const fs::path file = fs::weakly_canonical(library.dli_fname != nullptr ? library.dli_fname : "", ignored);
        return new fs::path(file.parent_path().parent_path() / "resources");
    }();
    return *folder;
}

}  // namespace API
