#pragma once

#include <filesystem>

namespace OS {

/// Where this user's keys and numbers are kept, open to nobody else. Empty when there is no such place.
std::filesystem::path GetSettingsFolder();

}  // namespace OS
