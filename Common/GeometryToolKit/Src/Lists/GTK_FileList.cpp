/*
 * Lists the files of one folder on one device, filtered by extension and by the beginning of the
 * name, and shows them as table rows. A change of device or folder goes through FindFolder(),
 * which works out the full path, and Refresh() then reads the directory into sorted rows. The
 * setters reload only on request, so several changes can share one reading. GtkFileListCtrlC takes
 * its texts from the row at which the iterator stands.
 */
#include "GTK_FileList.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "GUI_BusyIndicator.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"
#include "IO_File.h"
#include "IO_Path.h"

#include <algorithm>
#include <filesystem>

namespace GTK {
namespace {

StringC AllWhenEmpty(const StringC& filter)
{
    return filter.IsEmpty() ? StringC(L"*") : filter;
}

// Dots and separators are dropped, so "a.b/" filters by "ab". When nothing remains the prefix
// becomes "*", which lets every name through.
StringC CleanPrefix(StringC prefix)
{
    for (const wchar_t character : {L'.', L'/', L'\\'}) {
        prefix.Remove(character);
    }
    prefix.Trim();
    return AllWhenEmpty(prefix);
}

// Only a filter that is exactly "*" is a wildcard; other filters must equal the whole text,
// whatever the case.
bool Matches(const StringC& text, const StringC& filter)
{
    return filter == StringC(L"*") || text.CompareNoCase(filter) == 0;
}

std::shared_ptr<GtkFileRowDataC> MakeRow(const std::filesystem::path& path, bool showExtension)
{
    const double changed = IO::File::GetLastWriteTime(path);
    auto row = std::make_shared<GtkFileRowDataC>();
    row->m_strFileName = StringC(path.filename().string());
    row->m_strName = showExtension ? row->m_strFileName : StringC(path.stem().string());
    row->m_strDate = GUI::Date2String(changed);
    row->m_strTime = GUI::Time2String(changed);
    // Whole thousands of bytes plus one, so an empty file shows 1 KB and one of 2500 bytes shows 3
    // KB.
    row->m_strSize.Format(L"%d KB", IO::File::GetSize(path) / 1000 + 1);
    return row;
}

}  // namespace

GtkFileListIteratorC::GtkFileListIteratorC(int device, const StringC& folder, const StringC& extension,
                                           const StringC& prefix, bool showExtension)
    : m_iDevice(device),
      m_strFolder(folder),
      m_strExtension(AllWhenEmpty(extension)),
      m_strPrefix(CleanPrefix(prefix)),
      m_bShowExtension(showExtension)
{
    // The path must be known before Refresh() reads from it.
    FindFolder();
    GtkFileListIteratorC::Refresh(true);
}

void GtkFileListIteratorC::SetFolder(const StringC& folder, bool refresh)
{
    m_strFolder = folder;
    FindFolder();
    if (refresh) {
        Refresh(true);
    }
}

void GtkFileListIteratorC::SetExtension(const StringC& extension, bool refresh)
{
    m_strExtension = AllWhenEmpty(extension);
    if (refresh) {
        Refresh(true);
    }
}

void GtkFileListIteratorC::SetPrefix(const StringC& prefix, bool refresh)
{
    m_strPrefix = CleanPrefix(prefix);
    if (refresh) {
        Refresh(true);
    }
}

void GtkFileListIteratorC::SetDevice(int device, bool refresh)
{
    m_iDevice = device;
    FindFolder();
    if (refresh) {
        Refresh(true);
    }
}

void GtkFileListIteratorC::FindFolder()
{
    StringC root;
    // Emptied first, so a device that gives no root leaves an empty path, and ReadFolder() then
    // makes an empty list instead of showing the files of the device before.
    m_strFolderPath = StringC();
    if (CPI::Sensor()->GetPath(static_cast<unsigned>(m_iDevice), CPI::SensorC::ftRoot, root) == CPI::RC_OK) {
        m_strFolderPath = IO::Path::Combine(root, m_strFolder);
        IO::Directory::CreateDirectory(m_strFolderPath);  // users look for it when they bring files from the office
    }
}

void GtkFileListIteratorC::Refresh(bool reload)
{
    const GUI::BusyIndicatorC busy;
    // The name is noted before ReadFolder() clears the rows, because positions may shift with a
    // reload. If the file is gone, none is selected rather than whichever row took its place.
    const StringC selected = GetElementStr();
    const bool wasNone = IsNoneSelected();
    if (reload) {
        ReadFolder();
    }
    Reset(false);
    if (wasNone || (!selected.IsEmpty() && !Search(selected))) {
        SelectNone();
    }
}

void GtkFileListIteratorC::ReadFolder()
{
    ClearVector();
    if (m_strFolderPath.IsEmpty()) {
        return;
    }
    std::vector<std::shared_ptr<GtkFileRowDataC>> rows;
    std::error_code error;
    // The error code keeps the iteration from throwing: when the directory cannot be opened or
    // read further, the loop ends with the rows found so far.
    for (std::filesystem::directory_iterator entry(IO::Path::ToFilesystemPath(m_strFolderPath), error), end;
         !error && entry != end; entry.increment(error)) {
        std::error_code unreadable;
        const std::filesystem::path& path = entry->path();
        StringC extension(path.extension().string());
        extension.Remove(L'.');
        // With the prefix "road" the first four letters are compared, so "Road7.shp" matches and
        // "ro.shp" does not.
        const StringC beginning = StringC(path.filename().string()).Left(m_strPrefix.GetLength());
        // An entry whose kind cannot be read is not reported as a directory and therefore stays in
        // the list.
        if (!entry->is_directory(unreadable) && Matches(beginning, m_strPrefix) && Matches(extension, m_strExtension)) {
            rows.push_back(MakeRow(path, m_bShowExtension));
        }
    }
    // With hidden extensions "a.dbf" and "a.shp" share the name "a"; the full file name then
    // settles their order, so it is the same after each reload.
    std::ranges::sort(rows, {}, [](const auto& row) { return std::tie(row->m_strName, row->m_strFileName); });
    m_vecRowData.assign(rows.begin(), rows.end());
}

/// A file is opened whatever the case of its letters, so it is found that way, too.
bool GtkFileListIteratorC::Search(const StringC& text, bool nearest)
{
    // The search without regard to case runs only after the first one fails, and not for a nearest
    // match. Select() then also ends the state in which none is selected.
    return SearchRow<GtkFileRowDataC>(text, nearest, &GtkFileRowDataC::m_strName) ||
           (!nearest && SearchAnyCase(text) && Select(GetSelectedId()));
}

const StringC& GtkFileListIteratorC::GetElementStr()
{
    // A reference is returned, so the empty text must outlive the call.
    static const StringC empty;
    const GtkFileRowDataC* row = GetFileRowData();
    return row != nullptr ? row->m_strName : empty;
}

GtkFileListCtrlC::GtkFileListCtrlC(GtkFileListIteratorC* files) : m_pFiles(files)
{
    VERIFY(files != nullptr);
    SetIterator(files);
    VERIFY(AddColumnView({colFileName, colDate, colTime, colSize}));
    VERIFY(AddCol(StringC(0, MD_NAME_TOK), colFileName));
    VERIFY(AddCol(StringC(0, MD_DATE_TOK), colDate));
    VERIFY(AddCol(StringC(0, MD_TIME_TOK), colTime));
    VERIFY(AddCol(StringC(0, MD_DB_TABLE_SIZE_TOK), colSize));
    VERIFY(SetColSelection(0));
}

bool GtkFileListCtrlC::FillRow(GUI::ListIteratorC*, GUI::ListRowC* row)
{
    // The row comes from m_pFiles, the same iterator that the constructor gave to SetIterator(),
    // so it must already stand at the row to be drawn.
    const GtkFileRowDataC* file = m_pFiles->GetFileRowData();
    return VERIFY(file != nullptr) && row->SetItemText(colFileName, file->m_strName) &&
           row->SetItemText(colDate, file->m_strDate) && row->SetItemText(colTime, file->m_strTime) &&
           row->SetItemText(colSize, file->m_strSize);
}

}  // namespace GTK
