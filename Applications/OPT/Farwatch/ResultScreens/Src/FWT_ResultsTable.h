#pragma once

#include "FWT_AlignmentAzimuth.h"
#include "FWT_Displacements.h"
#include "FWT_Point.h"
#include "GUI_Controller.h"
#include "GUI_ListDynCtrl.h"

namespace GUI {
class ListRowC;
}

namespace FWT {

/// A list whose rows a model lends it. The row on which the model stands is the selected one.
class ResultsTable : public GUI::ListDynCtrlC {
public:
    using ColumnsT = std::initializer_list<std::pair<int, StringC>>;

    void AddColumns(ColumnsT columns);
    /// Easting before northing, or the other way round, as the user wants it.
    void AddCoordinateView(int first, int easting, int northing, int height, int last);

    void InitIterator(GUI::ListIteratorC*) override {}

protected:
    static void FillPoint(GUI::ListRowC& row, int firstColumn, const Point& point);
    /// Both in two columns that follow each other.
    static void FillDisplacements(GUI::ListRowC& row, int firstColumn, const Displacements& moved,
                                  const StringC& none = StringC());
    static void FillLength(GUI::ListRowC& row, int column, double metres);
};

/// A page that such a list fills; it remembers which columns were looked at.
class ResultsTablePage : public GUI::ControllerC {
public:
    ResultsTablePage(ResultsTable* table, int archiveId);

    bool CanRun(WhereToRunFlagT) override { return true; }
    void OnInitController() override;
    void OnControllerClosed(int exitCode) override;

protected:
    ResultsTable* GetTable() const { return m_uxList; }

private:
    ResultsTable* m_uxList;  ///< the dialog's
    int m_iArchiveId;
};

}  // namespace FWT
