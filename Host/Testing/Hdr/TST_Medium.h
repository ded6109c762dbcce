#pragma once

#include <filesystem>

namespace TST {

/// Whether this program has brought the file to the medium, or only told the system to do so some time.
bool IsOnMedium(const std::filesystem::path& file);

}  // namespace TST
