#include "GUI_ListRow.h"

namespace GUI {

bool ListRowC::SetItemText(int columnId, const StringC& text)
{
    m_cells[columnId] = text;
    return true;
}

StringC ListRowC::GetItemText(int columnId) const
{
    const auto cell = m_cells.find(columnId);
    return cell != m_cells.end() ? cell->second : StringC();
}

}  // namespace GUI
