#pragma once

#include "GTK_FileList.h"
#include "TLY_Merge.h"

#include <set>

namespace TLY {

/// The inventory data files of a folder, from which the user marks those that are merged, and one of them as the
/// master.
class FileSelectionListIteratorC : public GTK::GtkFileListIteratorC {
public:
    FileSelectionListIteratorC(int device, int folder);

    int GetFolderChoice() const { return m_iFolder; }

    bool IsMarked() override;
    void SetMarked(bool marked) override;
    bool IsMaster() const;
    void SetMaster(bool master);  ///< the current row, which then is marked as well
    void MarkAll(bool marked);    ///< the master stays marked
    bool AreAllMarked();

    std::vector<MergeC::SourceT> GetMarked();

private:
    int m_iFolder;
    std::set<StringC> m_marked;  ///< by file name
    StringC m_strMaster;
};

class FileSelectionListCtrlC : public GUI::ListDynCtrlC {
public:
    explicit FileSelectionListCtrlC(FileSelectionListIteratorC* files);

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;

private:
    enum ColumnT { colMaster = 0, colDate = 1, colTime = 2, colSize = 3, colName = 4 };

    FileSelectionListIteratorC* m_pFiles;
};

}  // namespace TLY
