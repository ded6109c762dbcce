#include "ODM_FullDisk.h"

#include "API_Export.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>

namespace {

constexpr int UNLIMITED = -1;

int g_iWritesLeft = UNLIMITED;
bool g_bWasFull = false;

bool TakeWrite()
{
    if (g_iWritesLeft == 0) {
        g_bWasFull = true;
        errno = ENOSPC;
        return false;
    }
    if (g_iWritesLeft > 0) {
        --g_iWritesLeft;
    }
    return true;
}

}  // namespace

// These take the place of the C library's in this program. SQLite writes its files with nothing else.

extern "C" VELLOR_EXPORT ssize_t pwrite64(int file, const void* data, size_t size, off64_t position)
{
    constexpr off64_t blockSize = 512;

    // A full disk still takes what fits into the blocks that the file has.
    struct stat status {};
    const bool reserved =
        fstat(file, &status) == 0 && position + static_cast<off64_t>(size) <= status.st_blocks * blockSize;
    if (!reserved && !TakeWrite()) {
        return -1;
    }
    return syscall(SYS_pwrite64, file, data, size, position);
}

extern "C" VELLOR_EXPORT int fallocate(int file, int mode, off_t position, off_t size)
{
    return TakeWrite() ? static_cast<int>(syscall(SYS_fallocate, file, mode, position, size)) : -1;
}

FullDiskC::FullDiskC(int writesLeft)
{
    g_iWritesLeft = writesLeft;
    g_bWasFull = false;
}

FullDiskC::~FullDiskC()
{
    g_iWritesLeft = UNLIMITED;
}

bool FullDiskC::WasFull()
{
    return g_bWasFull;
}
