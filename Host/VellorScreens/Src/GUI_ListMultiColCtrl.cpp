#include "GUI_ListMultiColCtrl.h"

#include "GUI_Arguments.h"

#include <algorithm>

namespace GUI {

bool ListMultiColCtrlC::AddRow(short rowId)
{
    if (FindRow(rowId) != nullptr) {
        return false;
    }
    m_rows.push_back({rowId});
    CountRevision();
    return true;
}

bool ListMultiColCtrlC::RemoveRow(short rowId)
{
    const RowT* row = FindRow(rowId);
    if (row == nullptr) {
        return false;
    }
    const int index = static_cast<int>(row - m_rows.data());
    m_rows.erase(m_rows.begin() + index);
    if (index == m_iSelected) {
        m_iSelected = -1;
    } else if (index < m_iSelected) {
        --m_iSelected;
    }
    CountRevision();
    return true;
}

void ListMultiColCtrlC::Clear()
{
    m_rows.clear();
    m_iSelected = -1;
    CountRevision();
}

bool ListMultiColCtrlC::SetCellText(int columnId, short rowId, const StringC& text)
{
    RowT* row = FindRow(rowId);
    if (row == nullptr || !HasColumn(columnId)) {
        return false;
    }
    row->m_cells[columnId] = text;
    CountRevision();
    return true;
}

bool ListMultiColCtrlC::GetCellText(int columnId, short rowId, StringC& text) const
{
    const RowT* row = FindRow(rowId);
    if (row == nullptr || !HasColumn(columnId)) {
        return false;
    }
    text = row->GetText(columnId);
    return true;
}

bool ListMultiColCtrlC::SetSelectedId(short rowId)
{
    const RowT* row = FindRow(rowId);
    if (row == nullptr) {
        return false;
    }
    m_iSelected = static_cast<int>(row - m_rows.data());
    CountRevision();
    return true;
}

short ListMultiColCtrlC::GetSelectedId() const
{
    return m_iSelected == -1 ? -1 : m_rows[m_iSelected].m_nId;
}

void ListMultiColCtrlC::SetRowMark(short rowId, bool marked)
{
    if (RowT* row = FindRow(rowId)) {
        row->m_bMarked = marked;
        CountRevision();
    }
}

bool ListMultiColCtrlC::IsRowMarked(short rowId) const
{
    const RowT* row = FindRow(rowId);
    return row != nullptr && row->m_bMarked;
}

const ListMultiColCtrlC::RowT* ListMultiColCtrlC::FindRow(short rowId) const
{
    const auto found = std::find_if(m_rows.begin(), m_rows.end(), [=](auto& row) { return row.m_nId == rowId; });
    return found != m_rows.end() ? &*found : nullptr;
}

ListMultiColCtrlC::RowT* ListMultiColCtrlC::FindRow(short rowId)
{
    return const_cast<RowT*>(std::as_const(*this).FindRow(rowId));
}

StringC ListMultiColCtrlC::RowT::GetText(int columnId) const
{
    const auto cell = m_cells.find(columnId);
    return cell != m_cells.end() ? cell->second : StringC();
}

void ListMultiColCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    ListCtrlBaseC::Describe(state, firstRow, rows);
    state["class"] = "ListMultiColCtrl";
    state["rowCount"] = m_rows.size();
    state["selected"] = GetSelectedId();
    state["selectedIndex"] = m_iSelected;
    const auto columns = GetShownColumns();
    auto& shown = state["rows"] = nlohmann::json::array();
    for (size_t index = std::max(0, firstRow); index < m_rows.size() && static_cast<int>(shown.size()) < rows;
         ++index) {
        const RowT& row = m_rows[index];
        nlohmann::json cells = nlohmann::json::array();
        for (const int columnId : columns) {
            cells.push_back(row.GetText(columnId).ToUtf8());
        }
        shown.push_back({{"row", row.m_nId}, {"cells", cells}, {"marked", row.m_bMarked}});
    }
}

bool ListMultiColCtrlC::Operate(const std::string& call, const nlohmann::json& arguments, std::string& error)
{
    if (call != "Choose" && call != "Confirm" && call != "Mark") {
        return ListCtrlBaseC::Operate(call, arguments, error);
    }
    const short before = GetSelectedId();
    if (!arguments.empty() && !Choose(arguments)) {
        error = "There is no such row.";
        return false;
    }
    const short chosen = GetSelectedId();
    if (m_iSelected == -1) {
        error = "No row is selected.";
        return false;
    }
    const auto lifeMark = GetLifeMark();
    if (chosen != before) {
        RaiseEvent(EV_Chosen);
    }
    if (call == "Choose" || lifeMark.expired()) {
        return true;
    }
    if (call == "Mark") {
        SetRowMark(chosen, !IsRowMarked(chosen));
    }
    RaiseEvent(call == "Mark" ? EV_Marked : EV_RowConfirmed);
    return true;
}

bool ListMultiColCtrlC::Choose(const nlohmann::json& arguments)
{
    if (arguments[0].is_number()) {
        return SetSelectedId(static_cast<short>(GetNumber(arguments, 0)));
    }
    const StringC text = GetText(arguments, 0);
    const auto isWhole = [&](const StringC& cell) { return cell == text; };
    // In a long list the beginning of a name is enough.
    const auto isBegun = [&](const StringC& cell) {
        return !text.IsEmpty() && cell.Left(text.GetLength()).CompareNoCase(text) == 0;
    };
    const auto columns = GetShownColumns();
    const auto findName = [&](auto isMeant) {
        return std::ranges::find_if(
            m_rows, [&](const RowT& row) { return !columns.empty() && isMeant(row.GetText(columns.front())); });
    };
    const auto findAnywhere = [&](auto isMeant) {
        return std::ranges::find_if(m_rows, [&](const RowT& row) {
            return std::ranges::any_of(row.m_cells, [&](const auto& cell) { return isMeant(cell.second); });
        });
    };
    // Names stand in the first column. A height or an offset counts only when no name is meant.
    for (const auto& found : {findName(isWhole), findName(isBegun), findAnywhere(isWhole), findAnywhere(isBegun)}) {
        if (found != m_rows.end()) {
            return SetSelectedId(found->m_nId);
        }
    }
    return false;
}

}  // namespace GUI
