#pragma once

#include "GTK_RowData.h"
#include "GUI_ListDynCtrl.h"

namespace GTK {

/// A file as the lists show it.
struct GtkFileRowDataC : RowDataC {
    StringC m_strSize;
    StringC m_strName;  ///< with or without extension, as the list is set
    StringC m_strDate;
    StringC m_strTime;
    StringC m_strFileName;  ///< always with extension
};

/// The files of one folder on one memory device, sorted by name. A device that isn't there has none.
class GtkFileListIteratorC : public RowDataListIteratorC {
public:
    GtkFileListIteratorC(int device, const StringC& folder, const StringC& extension, const StringC& prefix,
                         bool showExtension);

    void SetFolder(const StringC& folder, bool refresh);
    void SetExtension(const StringC& extension, bool refresh);
    void SetPrefix(const StringC& prefix, bool refresh);
    void SetDevice(int device, bool refresh);
    int GetDevice() const { return m_iDevice; }
    StringC GetFolderName() const { return m_strFolder; }
    StringC GetFolderPath() const { return m_strFolderPath; }  ///< absolute; empty without the device

    // Null when there is no such row.
    const GtkFileRowDataC* GetFileRowData(unsigned short index) const { return GetRowOf<GtkFileRowDataC>(index); }
    const GtkFileRowDataC* GetFileRowData() const { return GetRowOf<GtkFileRowDataC>(); }
    /// The file of the current row; null when none is selected.
    const GtkFileRowDataC* GetSelectedFile() const { return IsNoneSelected() ? nullptr : GetFileRowData(); }

    /// A file that has gone leaves none selected.
    void Refresh(bool reload) override;
    bool Search(const StringC& text, bool nearest = false) override;
    const StringC& GetElementStr() override;
    bool Delete() override { return DeleteRow(); }  ///< the row, not the file

private:
    void FindFolder();
    void ReadFolder();

    int m_iDevice;
    StringC m_strFolder;
    StringC m_strExtension;
    StringC m_strPrefix;
    bool m_bShowExtension;
    StringC m_strFolderPath;
};

/// Name, date, time and size of the files.
class GtkFileListCtrlC : public GUI::ListDynCtrlC {
public:
    explicit GtkFileListCtrlC(GtkFileListIteratorC* files);

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;

private:
    enum ColumnT { colDate = 0, colTime = 1, colSize = 2, colFileName = 3 };

    GtkFileListIteratorC* m_pFiles;
};

}  // namespace GTK
