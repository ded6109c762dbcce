#pragma once

#include "API_String.h"

#include <cstdio>
#include <filesystem>

namespace IO {

namespace File {

enum AttributeT { FA_ReadOnly = 0x01, FA_Directory = 0x10, FA_Regular = 0x80 };

// No function here throws: what fails gives false or 0.

bool Exists(const StringC& path);  ///< false for a directory
bool Create(const StringC& path);  ///< or truncates it
/// Null on failure; the caller closes it.
FILE* Open(const StringC& path, const char* mode);
/// In a standard folder of a device, see Utils::ComposePath.
FILE* OpenInFolder(int device, int folder, const StringC& name, const char* mode);
/// True also when there is nothing to delete.
bool Delete(const StringC& path, bool clearReadOnly = false);
/// False, and nothing is touched, when the target exists and may not be overwritten, or is the source.
bool Copy(const StringC& source, const StringC& target, bool overwrite);
bool Move(const StringC& from, const StringC& to);

unsigned long long GetSize(const std::filesystem::path& path);
double GetLastWriteTime(const std::filesystem::path& path);  ///< date-time
unsigned GetAttributes(const std::filesystem::path& path);

}  // namespace File

namespace Directory {

bool Exists(const StringC& path);
/// With all missing parents; false when it is there already.
bool CreateDirectory(const StringC& path);

}  // namespace Directory
}  // namespace IO
