#pragma once

#include "API_String.h"

#include <filesystem>

namespace IO::Path {

// Texts join with "\"; "/" is a separator as well wherever a path is taken apart.

/// Exactly one separator between the two; the other one alone when one is empty.
StringC Combine(const StringC& folder, const StringC& name);
StringC GetFileName(const StringC& path);
/// Without the last separator; empty when there is none.
StringC GetDirectoryName(const StringC& path);
/// With its dot; empty for a dot at the very end.
StringC GetExtension(const StringC& name);
/// Cut before the last dot.
StringC GetFileNameWithoutExtension(const StringC& path);
/// The file name with another extension, which has its dot; without one it is cut off.
StringC ChangeExtension(const StringC& path, const StringC& extension = StringC());
/// Judges the file-name part: reserved names of other systems and characters that no name may have.
bool IsValidFileName(const StringC& path);
/// What no name may have becomes "_".
StringC NormalizeFileName(const StringC& name);
std::filesystem::path ToFilesystemPath(const StringC& path);

}  // namespace IO::Path
