#include "TST_Medium.h"

#include "API_Export.h"

#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <set>

namespace {

std::set<std::pair<dev_t, ino_t>>& Synced()
{
    static auto& synced = *new std::set<std::pair<dev_t, ino_t>>;
    return synced;
}

}  // namespace

/// Takes the place of the C library's in test programs that ask below.
extern "C" VELLOR_EXPORT int fsync(int file)
{
    struct stat status {};
    if (fstat(file, &status) == 0) {
        Synced().emplace(status.st_dev, status.st_ino);
    }
    return static_cast<int>(syscall(SYS_fsync, file));
}

namespace TST {

bool IsOnMedium(const std::filesystem::path& file)
{
    struct stat status {};
    return stat(file.c_str(), &status) == 0 && Synced().contains({status.st_dev, status.st_ino});
}

}  // namespace TST
