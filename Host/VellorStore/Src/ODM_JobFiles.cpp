#include "ODM_JobFiles.h"

#include "API_Assert.h"
#include "API_SyncFolder.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cerrno>
#include <fstream>

#include <sqlite3.h>

namespace ODM {
namespace {

constexpr char NAME[] = "job";

using MethodsT = sqlite3_io_methods;

/// SQLite makes room for it; the system's own file lies behind it.
struct JobFileT {
    sqlite3_file m_file;
    const char* m_szPath;  ///< of SQLite, which keeps it until the file is closed
};

sqlite3_vfs& GetSystem()
{
    return *sqlite3_vfs_find(nullptr);
}

sqlite3_file* GetSystemFile(sqlite3_file* file)
{
    return reinterpret_cast<sqlite3_file*>(reinterpret_cast<JobFileT*>(file) + 1);
}

/// A call that the system's file answers.
template <auto METHOD>
struct SystemC;

template <class ResultT, class... ArgsT, ResultT (*MethodsT::*METHOD)(sqlite3_file*, ArgsT...)>
struct SystemC<METHOD> {
    static ResultT Call(sqlite3_file* file, ArgsT... args)
    {
        sqlite3_file* const system = GetSystemFile(file);
        return (system->pMethods->*METHOD)(system, args...);
    }
};

/// A card without a journal gives out again what a file had, before it knows that the file is gone or shorter. Its
/// repair after a power cut takes what was stored there since for the rest of the old file, and spoils it. So a deleted
/// file keeps its place until the card knows.
int Delete(sqlite3_vfs*, const char* path, int)
{
    const int deleted = open(path, O_RDONLY | O_CLOEXEC);
    const int result = GetSystem().xDelete(&GetSystem(), path, 0);
    if (deleted >= 0) {
        API::SyncFolder(std::filesystem::path(path).parent_path());
        fsync(deleted);
        close(deleted);
    }
    return result;
}

int Truncate(sqlite3_file* file, sqlite3_int64 size)
{
    const int result = SystemC<&MethodsT::xTruncate>::Call(file, size);
    return result == SQLITE_OK ? SystemC<&MethodsT::xSync>::Call(file, SQLITE_SYNC_NORMAL) : result;
}

/// Programs share memory that lies in a file. SQLite makes room with one byte a page, which on media with small blocks
/// is not room for the whole page: once they are full, the program would end with a signal.
int MapShared(sqlite3_file* file, int part, int size, int extends, void volatile** memory)
{
    const int result = SystemC<&MethodsT::xShmMap>::Call(file, part, size, extends, memory);
    if (result == SQLITE_OK && *memory != nullptr) {
        void* const pages = const_cast<void*>(*memory);
        const auto length = static_cast<std::size_t>(size);
        if (madvise(pages, length, MADV_POPULATE_WRITE) != 0 && errno == EFAULT) {
            *memory = nullptr;
            return SQLITE_IOERR_SHMSIZE;
        }
        msync(pages, length, MS_SYNC);  // SQLite has cut off what a power cut had left of the file
    }
    return result;
}

/// SQLite would delete the file at once, place and all.
int UnmapShared(sqlite3_file* file, int deletes)
{
    const int result = SystemC<&MethodsT::xShmUnmap>::Call(file, 0);
    if (deletes != 0) {
        Delete(nullptr, (reinterpret_cast<JobFileT*>(file)->m_szPath + std::string("-shm")).c_str(), 0);
    }
    return result;
}

constexpr MethodsT METHODS = {
    .iVersion = 3,
    .xClose = SystemC<&MethodsT::xClose>::Call,
    .xRead = SystemC<&MethodsT::xRead>::Call,
    .xWrite = SystemC<&MethodsT::xWrite>::Call,
    .xTruncate = Truncate,
    .xSync = SystemC<&MethodsT::xSync>::Call,
    .xFileSize = SystemC<&MethodsT::xFileSize>::Call,
    .xLock = SystemC<&MethodsT::xLock>::Call,
    .xUnlock = SystemC<&MethodsT::xUnlock>::Call,
    .xCheckReservedLock = SystemC<&MethodsT::xCheckReservedLock>::Call,
    .xFileControl = SystemC<&MethodsT::xFileControl>::Call,
    .xSectorSize = SystemC<&MethodsT::xSectorSize>::Call,
    .xDeviceCharacteristics = SystemC<&MethodsT::xDeviceCharacteristics>::Call,
    .xShmMap = MapShared,
    .xShmLock = SystemC<&MethodsT::xShmLock>::Call,
    .xShmBarrier = SystemC<&MethodsT::xShmBarrier>::Call,
    .xShmUnmap = UnmapShared,
    .xFetch = SystemC<&MethodsT::xFetch>::Call,
    .xUnfetch = SystemC<&MethodsT::xUnfetch>::Call,
};

int Open(sqlite3_vfs*, const char* path, sqlite3_file* file, int flags, int* givenFlags)
{
    sqlite3_file* const system = GetSystemFile(file);
    const int result = GetSystem().xOpen(&GetSystem(), path, system, flags, givenFlags);
    *reinterpret_cast<JobFileT*>(file) = {{system->pMethods != nullptr ? &METHODS : nullptr}, path};
    return result;
}

}  // namespace

const char* GetJobFiles()
{
    static sqlite3_vfs files = GetSystem();
    static const int result = [] {
        files.szOsFile += static_cast<int>(sizeof(JobFileT));
        files.pNext = nullptr;
        files.zName = NAME;
        files.xOpen = Open;
        files.xDelete = Delete;
        return sqlite3_vfs_register(&files, 0);
    }();
    VERIFY(result == SQLITE_OK);
    return NAME;
}

bool HasLog(const std::string& job)
{
    // Jobs of a program before keep a log beside them that was written back, and begins with 0.
    return std::ifstream(job + "-wal", std::ios::binary).get() > 0;
}

}  // namespace ODM
