/*
 * Finds the user's settings folder below XDG_CONFIG_HOME, or else below .config in HOME, and
 * creates it on the way; a variable counts only if it holds an absolute path.
 */
#include "OS_SettingsFolder.h"

#include <sys/stat.h>
#include <cstdlib>

namespace OS {

std::filesystem::path GetSettingsFolder()
{
    const char* settings = std::getenv("XDG_CONFIG_HOME");
    const char* home = std::getenv("HOME");
    std::filesystem::path folder;
    if (settings != nullptr && *settings == '/') {
        folder = settings;
    } else if (home != nullptr && *home == '/') {
        folder = std::filesystem::path(home) / ".config";
    } else {
        return {};
    }
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    folder /= "vellor";
    // An existing folder stays as it is.
    mkdir(folder.c_str(), 0700);
    return folder;
}

}  // namespace OS
