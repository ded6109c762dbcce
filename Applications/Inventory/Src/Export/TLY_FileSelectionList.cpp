/*
 * Lists the inventory data files of one folder and keeps which of them are marked for merging and
 * which is the master. Marks and master are held by file name, apart from the rows, so they don't
 * depend on a row's position. The control shows the rows through the same iterator object, and
 * GetMarked turns the marks into the sources for a merge.
 */
#include "TLY_FileSelectionList.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ListRow.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "TLY_Folder.h"
#include "TLY_Texts.h"

#include <algorithm>

namespace TLY {
namespace {

/// As the list of files wants it: below the device's root.
StringC FindBelowRoot(int device, int folder)
{
    if (folder != FD_Job) {
        return folder == FD_Inventory ? L"Data/Inventory" : L"Data";
    }
    // Cuts the root off the job folder's path by length, which relies on that path beginning with
    // the root: with a root of 10 characters, the first 10 are dropped.
    return IO::Utils::ComposePath(device, IO::F_MeasJob).Mid(IO::Utils::ComposePath(device, IO::F_Root).GetLength());
}

}  // namespace

FileSelectionListIteratorC::FileSelectionListIteratorC(int device, int folder)
    : GtkFileListIteratorC(device, FindBelowRoot(device, folder), L"tly", L"*", false), m_iFolder(folder)
{
    // Sorts by the displayed name without regard to case; names that compare equal keep their
    // former order.
    std::ranges::stable_sort(m_vecRowData, [](const auto& first, const auto& second) {
        const auto getName = [](const auto& row) { return static_cast<const GTK::GtkFileRowDataC&>(*row).m_strName; };
        return getName(first).CompareNoCase(getName(second)) < 0;
    });
}

bool FileSelectionListIteratorC::IsMarked()
{
    return GetFileRowData() != nullptr && m_marked.contains(GetFileRowData()->m_strFileName);
}

void FileSelectionListIteratorC::SetMarked(bool marked)
{
    if (!VERIFY(GetFileRowData() != nullptr)) {
        return;
    }
    if (marked) {
        m_marked.insert(GetFileRowData()->m_strFileName);
    } else {
        m_marked.erase(GetFileRowData()->m_strFileName);
    }
}

bool FileSelectionListIteratorC::IsMaster() const
{
    return GetFileRowData() != nullptr && GetFileRowData()->m_strFileName == m_strMaster;
}

void FileSelectionListIteratorC::SetMaster(bool master)
{
    // Cleared first, so there is at most one master, and false removes it whichever row is
    // current. The former master keeps its mark.
    m_strMaster = StringC();
    if (master && GetFileRowData() != nullptr) {
        m_strMaster = GetFileRowData()->m_strFileName;
        SetMarked(true);
    }
}

void FileSelectionListIteratorC::MarkAll(bool marked)
{
    m_marked.clear();
    for (const auto& row : m_vecRowData) {
        const StringC& name = static_cast<const GTK::GtkFileRowDataC&>(*row).m_strFileName;
        // With files a, b and c and b as master, false leaves only b marked, and true marks all
        // three.
        if (marked || name == m_strMaster) {
            m_marked.insert(name);
        }
    }
}

bool FileSelectionListIteratorC::AreAllMarked()
{
    // Comparing counts is enough because marks are taken from rows of this list. With no rows and
    // no marks the answer is true.
    return static_cast<int>(m_marked.size()) == GetItemCount();
}

std::vector<MergeC::SourceT> FileSelectionListIteratorC::GetMarked()
{
    std::vector<MergeC::SourceT> files;
    // Goes through the rows instead of the set, so the sources come in the order of the list.
    for (const auto& row : m_vecRowData) {
        const auto& file = static_cast<const GTK::GtkFileRowDataC&>(*row);
        if (m_marked.contains(file.m_strFileName)) {
            files.push_back({IO::Path::Combine(GetFolderPath(), file.m_strFileName), file.m_strName,
                             file.m_strFileName == m_strMaster});
        }
    }
    return files;
}

FileSelectionListCtrlC::FileSelectionListCtrlC(FileSelectionListIteratorC* files) : m_pFiles(files)
{
    SetIterator(files);
    SetMarkingMode(true);
    // Two views of the same list: name and master mark are in both, while time and date give way
    // to the size in the second.
    VERIFY(AddColumnView({colName, colMaster, colTime, colDate}));
    VERIFY(AddColumnView({colName, colMaster, colSize}));
    VERIFY(AddCol(StringC(), colMaster));
    VERIFY(AddCol(StringC(0, MD_DATE_TOK), colDate));
    VERIFY(AddCol(StringC(0, MD_TIME_TOK), colTime));
    VERIFY(AddCol(StringC(0, MD_DB_TABLE_SIZE_TOK), colSize));
    VERIFY(AddCol(StringC(0, MD_NAME_TOK), colName));
}

bool FileSelectionListCtrlC::FillRow(GUI::ListIteratorC*, GUI::ListRowC* row)
{
    const GTK::GtkFileRowDataC* file = m_pFiles->GetFileRowData();
    // The check comes first in the chain, so no field is read without a current row; the first
    // cell that fails ends the filling.
    return VERIFY(file != nullptr) &&
           row->SetItemText(colMaster, m_pFiles->IsMaster() ? StringC(TEXTS, TX_MasterMark) : StringC()) &&
           row->SetItemText(colDate, file->m_strDate) && row->SetItemText(colTime, file->m_strTime) &&
           row->SetItemText(colSize, file->m_strSize) && row->SetItemText(colName, file->m_strName);
}

}  // namespace TLY
