#include "GUI_ListCtrlBase.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace GUI {

bool ListCtrlBaseC::AddCol(const StringC& title, int columnId)
{
    if (columnId < 0 || HasColumn(columnId)) {
        return false;
    }
    m_columns.push_back({columnId, title});
    CountRevision();
    return true;
}

bool ListCtrlBaseC::AddColumnView(std::initializer_list<int> columnIds)
{
    m_views.emplace_back(columnIds);
    CountRevision();
    return true;
}

bool ListCtrlBaseC::SetColSelection(int view)
{
    const int count = std::max<int>(1, static_cast<int>(m_views.size()));
    if (view < 0 || view >= count) {
        return false;
    }
    m_iView = view;
    CountRevision();
    return true;
}

const ListCtrlBaseC::ColumnT* ListCtrlBaseC::FindColumn(int columnId) const
{
    const auto found =
        std::find_if(m_columns.begin(), m_columns.end(), [=](auto& column) { return column.m_iId == columnId; });
    return found != m_columns.end() ? &*found : nullptr;
}

int ListCtrlBaseC::GetFirstColumn() const
{
    return m_columns.empty() ? 0 : m_columns.front().m_iId;
}

std::vector<int> ListCtrlBaseC::GetShownColumns() const
{
    if (m_columns.empty()) {
        return {GetFirstColumn()};
    }
    std::vector<int> shown;
    if (m_views.empty()) {
        for (const ColumnT& column : m_columns) {
            shown.push_back(column.m_iId);
        }
    } else {
        std::copy_if(m_views[m_iView].begin(), m_views[m_iView].end(), std::back_inserter(shown),
                     [this](int columnId) { return HasColumn(columnId); });
    }
    return shown;
}

void ListCtrlBaseC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    CtrlC::Describe(state, firstRow, rows);
    auto& columns = state["columns"] = nlohmann::json::array();
    for (const int columnId : GetShownColumns()) {
        const auto column = FindColumn(columnId);
        columns.push_back({{"id", columnId}, {"title", column ? column->m_strTitle.ToUtf8() : ""}});
    }
    state["view"] = m_iView;
    state["viewCount"] = std::max<size_t>(1, m_views.size());
}

bool ListCtrlBaseC::Operate(const std::string& call, const nlohmann::json& arguments, std::string& error)
{
    if (call != "Toggle" || m_views.size() < 2) {
        return CtrlC::Operate(call, arguments, error);
    }
    return SetColSelection((m_iView + 1) % static_cast<int>(m_views.size()));
}

}  // namespace GUI
