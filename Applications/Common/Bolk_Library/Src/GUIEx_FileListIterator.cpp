/*
 * Scans a folder for files that match a wildcard and keeps their name, time, size and attributes
 * as rows for the GUI lists. ScanDirectory turns the pattern into a regular expression and
 * collects paths; Refresh sorts them, describes each one and puts the selection back by name. A
 * change to m_sFolder or m_sFilter takes effect with the next Refresh(true).
 */
#include "GUIEx_FileListIterator.h"

#include "GUI_BusyIndicator.h"
#include "IO_File.h"
#include "IO_Path.h"

#include <algorithm>
#include <cwchar>
#include <filesystem>
#include <regex>

namespace GUIEx {
namespace {

template <class IteratorT>
void FindFiles(const std::filesystem::path& folder, const std::wregex& expression, std::vector<StringC>& found)
{
    std::error_code error;
    // An error while walking ends the search with what was found so far, whereas an entry whose
    // type cannot be read is merely skipped.
    for (IteratorT entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        std::error_code unreadable;
        const StringC name(entry->path().filename().string());
        if (entry->is_regular_file(unreadable) && std::regex_match(name.c_str(), expression)) {
            found.push_back(StringC(entry->path().string()));
        }
    }
}

FileInfo Describe(const StringC& path)
{
    const std::filesystem::path file = IO::Path::ToFilesystemPath(path);
    return {IO::Path::GetFileName(path), IO::File::GetLastWriteTime(file),
            static_cast<unsigned>(IO::File::GetSize(file)), IO::File::GetAttributes(file)};
}

}  // namespace

StringC WildcardToRegex(const StringC& pattern)
{
    std::wstring expression;
    for (const wchar_t* character = pattern.c_str(); *character != 0; ++character) {
        switch (*character) {
        case L'*': expression += L"[^\\\\/:]*"; break;
        case L'?': expression += L"[^\\\\/:]"; break;
        // The dot may also match the end of the name, so "*.*" accepts "README": the first star
        // takes it all, the dot matches the end and the second star takes nothing.
        case L'.': expression += L"(?:\\.|$)"; break;
        case L'\\':
        case L'/':
        case L':': expression += L"[\\\\\\/:]"; break;
        default:
            // These have a meaning in regular expressions, so "a(1)" needs them escaped to match
            // itself.
            if (std::wcschr(L"+{}()[]$^|", *character) != nullptr) {
                expression += L'\\';
            }
            expression += *character;
        }
    }
    return StringC(std::move(expression));
}

std::vector<StringC> FileListIteratorC::ScanDirectory(const StringC& folder, const StringC& pattern, bool recursive)
{
    std::vector<StringC> found;
    if (IO::Directory::Exists(folder)) {
        const std::wregex expression(WildcardToRegex(pattern).c_str(), std::wregex::ECMAScript | std::wregex::icase);
        const std::filesystem::path path = IO::Path::ToFilesystemPath(folder);
        if (recursive) {
            FindFiles<std::filesystem::recursive_directory_iterator>(path, expression, found);
        } else {
            FindFiles<std::filesystem::directory_iterator>(path, expression, found);
        }
    }
    return found;
}

FileListIteratorC::FileListIteratorC(const StringC& folder, const StringC& filter)
    : m_sFolder(folder), m_sFilter(filter)
{
    SetVector(&m_files);
    FileListIteratorC::Refresh(true);
}

void FileListIteratorC::Refresh(bool rescan)
{
    const GUI::BusyIndicatorC busy;
    // Taken as a name before the rows are cleared, because a position may mean another file after
    // a rescan.
    const StringC selected = IsEmpty() ? StringC() : GetElementStr();
    const bool wasNone = IsNoneSelected();
    if (rescan) {
        std::vector<StringC> paths = ScanDirectory(m_sFolder, m_sFilter, false);
        // Directory iterators promise no order.
        std::ranges::sort(paths);
        m_files.clear();
        std::ranges::transform(paths, std::back_inserter(m_files), Describe);
    }
    Reset(false);
    if (!selected.IsEmpty()) {
        Search(selected, false);
    }
    // Comes last, so that none wins over a row set by Reset or Search.
    if (wasNone) {
        SelectNone();
    }
}

bool FileListIteratorC::IsDeletable()
{
    return VectorListIterator::IsDeletable() && (GetCurrentItem().Attributes & IO::File::FA_ReadOnly) == 0;
}

bool FileListIteratorC::Delete()
{
    // The row goes only after the file is gone, so a failed deletion leaves the list as it was.
    return IsDeletable() && IO::File::Delete(IO::Path::Combine(m_sFolder, GetCurrentItem().Filename)) &&
           VectorListIterator::Delete();
}

}  // namespace GUIEx
