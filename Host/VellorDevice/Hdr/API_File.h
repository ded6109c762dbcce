#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <cstdio>
#include <filesystem>
#include <string>

namespace API {

/// Every open, status, listing, copy and removal goes through here: either separator and any letter case find the
/// entry that is there; what isn't there stays as written.
VELLOR_EXPORT std::filesystem::path ToSystemPath(const StringC& path);

/// Modes of fopen, null on failure. Without "b" each line feed is written as CR LF; reading changes nothing. Narrow
/// output only.
VELLOR_EXPORT FILE* OpenFile(const StringC& path, const char* mode);

/// Brings a written file to the medium and closes it. False: some of it may be missing.
VELLOR_EXPORT bool CloseWritten(FILE* file);

/// Puts a file that is on the medium in the place of another one, or of none.
VELLOR_EXPORT bool PutInPlace(const std::filesystem::path& newFile, const std::filesystem::path& file);

/// Written beside the target, brought to the medium, renamed over it. False: the old file is untouched.
VELLOR_EXPORT bool WriteWholeFile(const StringC& path, const std::string& bytes);

/// Adds to the end of a file, whole and on the medium. False: the file is as it was.
/// @param beginning comes first in a file that is new or empty
VELLOR_EXPORT bool AppendToFile(const StringC& path, const std::string& bytes, const std::string& beginning = {});

VELLOR_EXPORT bool IsFileNameCharacter(wchar_t character);

/// The plain decimal number at the start of a text, after blanks; 0 when there is none.
VELLOR_EXPORT double ParseNumber(const char* text);

/// Where the texts, pictures and other files lie that belong to the program.
VELLOR_EXPORT const std::filesystem::path& GetResourceFolder();

}  // namespace API
