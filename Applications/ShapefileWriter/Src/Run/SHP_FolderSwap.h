#pragma once

#include "API_String.h"

#include <filesystem>

namespace SHP {

/// Part of an earlier export of this name; whatever else lies in its folder is the user's own.
bool IsOldOutput(const std::filesystem::path& file, const StringC& name);

/// Where an export is made until it is whole: beside its folder, under a name that no user can give to one.
std::filesystem::path GetUnfinishedFolder(const std::filesystem::path& folder);

/// Exports that ended with the battery. One that was taking the place of an earlier one is finished or undone; others
/// go, since nobody sees them and they fill the card.
void SettleExports(const std::filesystem::path& outputPath);

/// The new files take their place in the folder, and the earlier export goes. False: the folder is as it was.
bool SwapFolder(const std::filesystem::path& newFolder, const std::filesystem::path& folder, const StringC& name);

}  // namespace SHP
