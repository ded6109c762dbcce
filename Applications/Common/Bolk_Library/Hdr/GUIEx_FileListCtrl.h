/*
 * A list control whose rows are files taken from a FileListIteratorC, with column numbers counted
 * from 0 for date, time, size and file name.
 */
#pragma once

#include "GUI_ListDynCtrl.h"

namespace GUIEx {

class FileListIteratorC;

/// Files with date, time and size.
class FileListCtrlC : public GUI::ListDynCtrlC {
public:
    explicit FileListCtrlC(FileListIteratorC* iterator, int = 0);

    void AddColumns();
    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;
    GUI::ListIteratorC* GetListIterator() override;

private:
    enum ColumnT { colDate = 0, colTime = 1, colSize = 2, colFilename = 3 };

    FileListIteratorC* m_poFileListIter;
};

}  // namespace GUIEx
