#pragma once

#include "API_Export.h"

#include <filesystem>

namespace API {

/// Brings the names of a folder's new files to the medium, which only some file systems do along with the files.
VELLOR_EXPORT void SyncFolder(const std::filesystem::path& folder);

}  // namespace API
