#pragma once

#include "API_String.h"

#include <filesystem>

namespace SHP {

/// Part of an earlier export of this name; whatever else lies in its folder is the user's own.
bool IsOldOutput(const std::filesystem::path& file, const StringC& name);

/// Beside a folder, under a name that no user can give to an export.
std::filesystem::path GetHiddenFolder(const std::filesystem::path& folder, const char* ending);

/// The new files take their place in the folder, and the earlier export goes. False: the folder is as it was.
bool SwapFolder(const std::filesystem::path& newFolder, const std::filesystem::path& folder, const StringC& name);

}  // namespace SHP
