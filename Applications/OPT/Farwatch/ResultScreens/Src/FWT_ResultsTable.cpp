/*
 * Gives the result lists their common parts: it registers columns and column views and turns
 * lengths, points and displacements into cell texts. A page puts such a list into a table dialog
 * and keeps the chosen column view in a configuration archive, which it reads before the base
 * class starts and writes when the page closes.
 */
#include "FWT_ResultsTable.h"

#include "API_Assert.h"
#include "CPI_ConfigSetArchive.h"
#include "FWT_Texts.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"
#include "GUI_TableDialog.h"
#include "UTL_UtilitySettings.h"

namespace FWT {

void ResultsTable::AddColumns(ColumnsT columns)
{
    for (const auto& [id, title] : columns) {
        VERIFY(AddCol(title, id));
    }
}

void ResultsTable::AddCoordinateView(int first, int easting, int northing, int height, int last)
{
    // An order other than 0 swaps the middle ids, so the view 1, 3, 4, 5, 2 becomes 1, 4, 3, 5, 2,
    // while each column keeps its own id and content.
    if (UTL::UtilitySettingsC::Get().GetCoordinateOrder() != 0) {
        std::swap(easting, northing);
    }
    VERIFY(AddColumnView({first, easting, northing, height, last}));
}

void ResultsTable::FillLength(GUI::ListRowC& row, int column, double metres)
{
    row.SetItemText(column, GUI::FormatValue(metres));
}

// The caller's three column ids must follow each other, since X, Y and Z go to firstColumn,
// firstColumn + 1 and firstColumn + 2.
void ResultsTable::FillPoint(GUI::ListRowC& row, int firstColumn, const Point& point)
{
    FillLength(row, firstColumn, point.GetX());
    FillLength(row, firstColumn + 1, point.GetY());
    FillLength(row, firstColumn + 2, point.GetZ());
}

void ResultsTable::FillDisplacements(GUI::ListRowC& row, int firstColumn, const Displacements& moved,
                                     const StringC& none)
{
    row.SetItemText(firstColumn, moved.IsEmpty() ? none : GUI::FormatValue(moved.GetAlong()));
    row.SetItemText(firstColumn + 1, moved.IsEmpty() ? none : GUI::FormatValue(moved.GetOffset()));
}

ResultsTablePage::ResultsTablePage(ResultsTable* table, int archiveId) : m_uxList(table), m_iArchiveId(archiveId)
{
    VERIFY(AddDialog(1, new GUI::TableDialogC(table), true));
}

void ResultsTablePage::OnInitController()
{
    CPI::ConfigSetArchiveC archive(AT_AppId, m_iArchiveId);
    int view = 0;
    // If nothing can be loaded or read, the list keeps the selection it already has.
    if (archive.Load() && archive.Read(view)) {
        m_uxList->SetColSelection(view);
    }
    ControllerC::OnInitController();
}

void ResultsTablePage::OnControllerClosed(int exitCode)
{
    CPI::ConfigSetArchiveC archive(AT_AppId, m_iArchiveId);
    archive.SetVersionNumber(1);
    archive.Write(m_uxList->GetColSelection());
    VERIFY(archive.Store());
    ControllerC::OnControllerClosed(exitCode);
}

}  // namespace FWT
