/*
 * Takes path texts apart and joins them, without asking the file system. Most of it rests on the
 * last separator of either kind: GetFileName cuts behind it, and the functions for the bare name
 * and for validity start from that result. Characters for file names and the system's form of a
 * path are left to the API layer.
 */
#include "IO_Path.h"

#include "API_File.h"

#include <algorithm>
#include <array>

namespace IO::Path {
namespace {

bool IsSeparator(wchar_t character)
{
    return character == L'\\' || character == L'/';
}

int FindLastSeparator(const StringC& path)
{
    return std::max(path.ReverseFind(L'\\'), path.ReverseFind(L'/'));
}

}  // namespace

StringC Combine(const StringC& folder, const StringC& name)
{
    if (name.IsEmpty()) {
        return folder;
    }
    if (folder.IsEmpty()) {
        return name;
    }
    // Separators at the start of the name are dropped, so "a\" and "\b" give "a\b". The
    // terminating zero ends the loop for a name of separators alone.
    int first = 0;
    while (IsSeparator(name.c_str()[first])) {
        ++first;
    }
    const bool hasSeparator = IsSeparator(folder.c_str()[folder.GetLength() - 1]);
    return folder + (hasSeparator ? L"" : L"\\") + name.Mid(first);
}

StringC GetFileName(const StringC& path)
{
    // Without a separator the position is -1, and the sum 0 keeps the whole text.
    return path.Mid(FindLastSeparator(path) + 1);
}

StringC GetDirectoryName(const StringC& path)
{
    // The limit of 0 makes "not found" an empty result; "a\b\c" gives "a\b".
    return path.Left(std::max(FindLastSeparator(path), 0));
}

StringC GetExtension(const StringC& name)
{
    const int dot = name.ReverseFind(L'.');
    // A dot before the last separator belongs to a folder: "a.b\c" has no extension.
    return dot < 0 || dot < FindLastSeparator(name) || dot == name.GetLength() - 1 ? StringC() : name.Mid(dot);
}

StringC GetFileNameWithoutExtension(const StringC& path)
{
    const StringC name = GetFileName(path);
    const int dot = name.ReverseFind(L'.');
    return dot < 0 ? name : name.Left(dot);
}

StringC ChangeExtension(const StringC& path, const StringC& extension)
{
    return GetFileNameWithoutExtension(path) + extension;
}

bool IsValidFileName(const StringC& path)
{
    constexpr int longest = 257;
    constexpr std::array reserved = {L".",    L"..",   L"AUX",  L"CON",  L"NUL",  L"PRN",  L"CLOCK$", L"COM1", L"COM2",
                                     L"COM3", L"COM4", L"COM5", L"COM6", L"COM7", L"COM8", L"COM9",   L"LPT1", L"LPT2",
                                     L"LPT3", L"LPT4", L"LPT5", L"LPT6", L"LPT7", L"LPT8", L"LPT9"};
    const StringC name = GetFileName(path);
    // The reserved names are compared with the whole name and without case, so "nul" is refused
    // like "NUL".
    if (name.IsEmpty() ||
        std::ranges::any_of(reserved, [&name](const wchar_t* other) { return name.CompareNoCase(other) == 0; })) {
        return false;
    }
    const std::wstring_view start = std::wstring_view(name.c_str()).substr(0, longest);
    return start.find_first_of(L"\"*/:<>?\\|") == std::wstring_view::npos;
}

StringC NormalizeFileName(const StringC& name)
{
    std::wstring allowed = name.c_str();
    // One "_" for each refused character, so the length stays the same.
    std::ranges::replace_if(
        allowed, [](wchar_t character) { return !API::IsFileNameCharacter(character); }, L'_');
    return StringC(allowed);
}

std::filesystem::path ToFilesystemPath(const StringC& path)
{
    return API::ToSystemPath(path);
}

}  // namespace IO::Path
