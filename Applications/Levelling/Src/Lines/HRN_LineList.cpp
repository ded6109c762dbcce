/*
 * Reads the levelling lines of a job into rows and shows them in a table with two column views.
 * ReadLines() turns the records into rows, sorts them by id and keeps one row for each id. The
 * selected row serves as the cursor for users of the list, and FillRow() formats whichever row it
 * stands on. Positions may change on a reload, so Refresh() finds the selection again by its id.
 */
#include "HRN_LineList.h"

#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"
#include "HRN_Records.h"
#include "HRN_Texts.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbError.h"
#include "StringHelper.h"

namespace HRN {

namespace {

std::shared_ptr<LineRowDataC> ReadRow(const ODM::DbApplicationRefC& line)
{
    ACS::DbApplSettingsAccessorC settings;
    settings.Attach(*line);
    auto row = std::make_shared<LineRowDataC>();
    row->m_refLine = line;
    row->m_dTimeStamp = line->GetCreationTime();
    row->m_strLineId = settings.GetLineId();
    row->m_strDescription = settings.GetDescription();
    row->m_strOperator = settings.GetOperator();
    // A distance that isn't stored is shown as 0.
    row->m_dTotalDistance = settings.GetTotalDistance().value_or(0.0);
    row->m_dDistanceBalance = settings.GetDistanceBalance().value_or(0.0);
    row->m_bClosed = settings.IsClosed();
    row->m_bEnded = settings.IsEnded();
    row->m_bAdjusted = settings.IsAdjusted();
    // The furthest state wins: a line that is both closed and ended shows as ended, and an
    // adjusted one as adjusted whatever else is set.
    row->m_strStatus = Text(row->m_bAdjusted ? TX_Adjusted
                            : row->m_bEnded  ? TX_Ended
                            : row->m_bClosed ? TX_Closed
                                             : TX_Open);
    return row;
}

}  // namespace

LineListIteratorC::LineListIteratorC(ODM::DbDatabaseC* job) : m_pJob(job)
{
    Refresh(true);
}

ODM::DbApplicationRefC LineListIteratorC::GetSelectedLineRef() const
{
    const LineRowDataC* row = GetSelectedRow();
    return row != nullptr ? row->m_refLine : ODM::DbApplicationRefC();
}

void LineListIteratorC::Refresh(bool reload)
{
    // This must be a copy. GetElementStr() returns a reference into the selected row, which
    // ClearVector() removes.
    const StringC selected = GetElementStr();
    if (reload) {
        ClearVector();
        try {
            // The rows are handed over only at the end of ReadLines(), so after an error in
            // reading the list is empty and not half filled.
            ReadLines();
        } catch (const ODM::DbErrorC& error) {
            ABL::ReportDbError(error);
        }
    }
    if (!selected.IsEmpty()) {
        Search(selected);
    }
}

void LineListIteratorC::ReadLines()
{
    if (m_pJob == nullptr) {
        return;
    }
    std::vector<std::shared_ptr<LineRowDataC>> rows;
    const ODM::DbApplicationTypeFilterC levelling(APPLICATION_ID);
    for (auto line = ODM::DbApplicationExtentC(m_pJob).Query(&levelling, ODM::NEWEST_FIRST); !line.IsAtEnd();
         line.Next()) {
        rows.push_back(ReadRow(line.Get()));
    }
    // The query delivers the newest line first, and a stable sort keeps that order among equal
    // ids. The next step relies on it.
    std::ranges::stable_sort(rows, [](const auto& row, const auto& other) {
        return CompareTexts(row->m_strLineId.c_str(), other->m_strLineId.c_str(), true, true) < 0;
    });
    // Of neighbours with the same id the first stays, which is the newest. Read as A (new), B, A
    // (old), the rows are sorted to A (new), A (old), B and end as A (new), B. The returned range
    // starts where the kept rows stop.
    const auto doubles = std::ranges::unique(rows, {}, &LineRowDataC::m_strLineId);
    m_vecRowData.assign(rows.begin(), doubles.begin());
}

bool LineListIteratorC::HasLine(const StringC& lineId, const ODM::DbApplicationRefC& besides) const
{
    // The line given as besides is told apart by its reference, not by its id. A null reference
    // excludes no stored line.
    return std::ranges::any_of(m_vecRowData, [&](const auto& data) {
        const auto& row = static_cast<const LineRowDataC&>(*data);
        return row.m_strLineId == lineId && !(row.m_refLine == besides);
    });
}

bool LineListIteratorC::Search(const StringC& text, bool nearest)
{
    if (!nearest) {
        return SearchRow<LineRowDataC>(text, false, &LineRowDataC::m_strLineId);
    }
    // Takes the first row whose id begins with the text, or else the first row of the list. With
    // the ids A1, B1 and B2, "B" leads to position 1 and "C" to position 0.
    const auto found = std::ranges::find_if(m_vecRowData, [&](const auto& row) {
        return static_cast<const LineRowDataC&>(*row).m_strLineId.BeginsWith(text);
    });
    const auto position = found == m_vecRowData.end() ? 0 : found - m_vecRowData.begin();
    return SetSelectedId(static_cast<unsigned short>(position));
}

const StringC& LineListIteratorC::GetElementStr()
{
    // The result is a reference, so the empty text must outlive the call.
    static const StringC empty;
    const LineRowDataC* row = GetSelectedRow();
    return row != nullptr ? row->m_strLineId : empty;
}

LineListCtrlC::LineListCtrlC(LineListIteratorC* lines)
{
    SetIterator(lines);
    AddCol(Text(TX_LineId), colLineId);
    AddCol(StringC(0, MD_DATE_TOK), colDate);
    AddCol(StringC(0, MD_TIME_TOK), colTime);
    AddCol(Text(TX_Status), colStatus);
    AddCol(Text(TX_TotalDistance), colTotalDistance);
    AddCol(Text(TX_DistanceBalance), colDistanceBalance);
    // Id and status are in both views, so a line can be recognised in either.
    VERIFY(AddColumnView({colLineId, colStatus, colDate, colTime}));
    VERIFY(AddColumnView({colLineId, colStatus, colTotalDistance, colDistanceBalance}));
}

bool LineListCtrlC::FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row)
{
    // Fills from the selected row, so the iterator has to stand on the row to be drawn. The chain
    // stops at the first cell that fails and returns false.
    const LineRowDataC* line = static_cast<LineListIteratorC*>(list)->GetSelectedRow();
    return VERIFY(line != nullptr) && row->SetItemText(colLineId, line->m_strLineId) &&
           row->SetItemText(colDate, GUI::Date2String(line->m_dTimeStamp)) &&
           row->SetItemText(colTime, GUI::Time2String(line->m_dTimeStamp)) &&
           row->SetItemText(colStatus, line->m_strStatus) &&
           row->SetItemText(colTotalDistance, GUI::FormatValue(line->m_dTotalDistance)) &&
           row->SetItemText(colDistanceBalance, GUI::FormatValue(line->m_dDistanceBalance));
}

}  // namespace HRN
