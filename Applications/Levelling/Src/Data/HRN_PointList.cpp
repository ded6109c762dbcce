/*
 * Fills and shows the table of points of the current line. Refresh has ReadRows build the rows
 * from the sights, with an extra row for the station after each backsight, and then selects the
 * former point again. The control draws the row that the iterator has selected. The casts to
 * PointRowDataC depend on rows of that type alone being in the list, as ReadRows puts them there.
 */
#include "HRN_PointList.h"

#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"
#include "HRN_Model.h"
#include "HRN_Sights.h"
#include "HRN_Texts.h"
#include "ODM_DbError.h"

namespace HRN {
namespace {

constexpr wchar_t NO_VALUE[] = L"-----";

}  // namespace

void PointListIteratorC::Refresh(bool reload)
{
    // Has to be a copy: GetElementStr returns a reference into a row, and clearing the list may
    // destroy that row.
    const StringC selected = GetElementStr();
    if (reload) {
        ClearVector();
        try {
            ReadRows();
        } catch (const ODM::DbErrorC& error) {
            // After an error the list keeps the rows made up to then, which may be none.
            ABL::ReportDbError(error);
        }
    }
    if (!selected.IsEmpty()) {
        Search(selected);
    }
}

// Only appends, so the caller has to clear the list first. A backsight to A followed by a
// foresight to B gives the rows A, station, B.
void PointListIteratorC::ReadRows()
{
    const ODM::DbApplicationRefC line = m_model.GetApplication();
    if (line.IsNull()) {
        return;
    }
    for (const SightT& sight : ReadSights(line)) {
        auto row = std::make_shared<PointRowDataC>();
        row->m_strPointId = sight.m_point->GetName();
        row->m_strRole = GetRoleText(sight);
        row->m_dHeightDifference = sight.m_heightDifference.value_or(GMP::UNDEFINED);
        row->m_dElevation = GetElevation(sight.m_point);
        m_vecRowData.push_back(row);
        if (!sight.IsBacksight()) {
            continue;
        }
        auto station = std::make_shared<PointRowDataC>();
        station->m_bStation = true;
        station->m_strPointId = sight.m_station->GetName();
        station->m_strRole = Text(TX_Station);
        // Values the sight does not have become undefined, not zero, so that FillRow can tell them
        // from a measured zero.
        station->m_dElevation = sight.m_instrumentElevation.value_or(GMP::UNDEFINED);
        station->m_dStationDistance = sight.m_stationDistance.value_or(GMP::UNDEFINED);
        station->m_dStationDistanceBalance = sight.m_stationDistanceBalance.value_or(GMP::UNDEFINED);
        m_vecRowData.push_back(station);
    }
}

// Searches from the end of the list. The pointer belongs to a row and must not be kept beyond the
// next reload.
const PointRowDataC* PointListIteratorC::GetLastStation() const
{
    const auto last = std::ranges::find_if(m_vecRowData.rbegin(), m_vecRowData.rend(), [](const auto& row) {
        return static_cast<const PointRowDataC&>(*row).m_bStation;
    });
    return last != m_vecRowData.rend() ? static_cast<const PointRowDataC*>(last->get()) : nullptr;
}

bool PointListIteratorC::IsLastStationSelected() const
{
    // Compares the rows themselves and not their ids, as a station may occur more than once. The
    // null test keeps a list without station and selection from counting as a match.
    return GetLastStation() != nullptr && GetLastStation() == GetSelectedRow();
}

StringC PointListIteratorC::GetLastStationId() const
{
    return GetLastStation() != nullptr ? GetLastStation()->m_strPointId : StringC();
}

// With nearest set, the first row whose id begins with the text is selected, or the first row of
// all if none does: for 12 in a list of 100, 120, 121 that is position 1.
bool PointListIteratorC::Search(const StringC& text, bool nearest)
{
    if (!nearest) {
        return SearchRow<PointRowDataC>(text, false, &PointRowDataC::m_strPointId);
    }
    const auto found = std::ranges::find_if(m_vecRowData, [&](const auto& row) {
        return static_cast<const PointRowDataC&>(*row).m_strPointId.BeginsWith(text);
    });
    const auto position = found == m_vecRowData.end() ? 0 : found - m_vecRowData.begin();
    return SetSelectedId(static_cast<unsigned short>(position));
}

const StringC& PointListIteratorC::GetElementStr()
{
    // The function returns a reference, so the text for no selection has to outlive the call.
    static const StringC empty;
    const PointRowDataC* row = GetSelectedRow();
    return row != nullptr ? row->m_strPointId : empty;
}

PointListCtrlC::PointListCtrlC(PointListIteratorC* points)
{
    SetIterator(points);
    AddCol(StringC(0, HT_PointId), colPointId);
    AddCol(Text(TX_Role), colRole);
    AddCol(Text(TX_AxisAbovePoint), colHeightDifference);
    AddCol(Text(TX_Elevation), colElevation);
    AddCol(Text(TX_StationDistance), colStationDistance);
    AddCol(Text(TX_DistanceBalance), colDistanceBalance);
    // Id and role are in both views; heights and distances take turns beside them.
    VERIFY(AddColumnView({colPointId, colRole, colHeightDifference, colElevation}));
    VERIFY(AddColumnView({colPointId, colRole, colStationDistance, colDistanceBalance}));
}

// Works only with the iterator set in the constructor, because the list is cast without a test.
bool PointListCtrlC::FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row)
{
    const PointRowDataC* point = static_cast<PointListIteratorC*>(list)->GetSelectedRow();
    if (!VERIFY(point != nullptr)) {
        return false;
    }
    const auto set = [&](ColumnT column, double value) {
        row->SetItemText(column, GMP::IsNAN(value) ? StringC(NO_VALUE) : GUI::FormatValue(value, GUI::IC_Distance, 0));
    };
    row->SetItemText(colPointId, point->m_strPointId);
    row->SetItemText(colRole, point->m_strRole);
    set(colHeightDifference, point->m_dHeightDifference);
    set(colElevation, point->m_dElevation);
    set(colStationDistance, point->m_dStationDistance);
    set(colDistanceBalance, point->m_dStationDistanceBalance);
    return true;
}

}  // namespace HRN
