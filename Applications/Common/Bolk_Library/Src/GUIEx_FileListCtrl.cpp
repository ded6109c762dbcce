/*
 * Shows the files of a FileListIteratorC as a table with name, date, time and size. The iterator
 * is set at construction, before the columns are made, and supplies the current file when FillRow
 * is asked for a row.
 */
#include "GUIEx_FileListCtrl.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_FileListIterator.h"
#include "GUIEx_Text.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"

namespace GUIEx {

FileListCtrlC::FileListCtrlC(FileListIteratorC* iterator, int) : m_poFileListIter(iterator)
{
    VERIFY(iterator != nullptr);
    SetIterator(iterator);
    AddColumns();
}

void FileListCtrlC::AddColumns()
{
    VERIFY(AddColumnView({colFilename, colDate, colTime, colSize}));
    VERIFY(AddCol(StringC(0, MD_NAME_TOK), colFilename));
    VERIFY(AddCol(StringC(0, MD_DATE_TOK), colDate));
    VERIFY(AddCol(StringC(0, MD_TIME_TOK), colTime));
    VERIFY(AddCol(StringC(0, MD_LEX_OBJ_SIZE_TOK), colSize));
    VERIFY(SetColSelection(0));
}

bool FileListCtrlC::FillRow(GUI::ListIteratorC*, GUI::ListRowC* row)
{
    // The iterator must already stand on the file to be shown; the one passed as a parameter is
    // not used.
    const FileInfo& file = m_poFileListIter->GetCurrentItem();
    VERIFY(row->SetItemText(colFilename, file.Filename));
    VERIFY(row->SetItemText(colDate, GUI::Date2String(file.CreationDateTime)));
    VERIFY(row->SetItemText(colTime, GUI::Time2String(file.CreationDateTime)));
    VERIFY(row->SetItemText(colSize, FileSizeToString_IEC(file.Size)));
    return true;
}

GUI::ListIteratorC* FileListCtrlC::GetListIterator() { return m_poFileListIter; }

}  // namespace GUIEx
