/*
 * Moves a position through a vector of rows and keeps it in range when rows are removed. Selecting
 * a row also ends the state in which none is selected.
 */
#include "GTK_RowData.h"

namespace GTK {

bool RowDataListIteratorC::Advance()
{
    if (IsAtEnd()) {
        return false;
    }
    ++m_iPosition;
    return true;
}

bool RowDataListIteratorC::StepBack()
{
    if (IsAtBegin()) {
        return false;
    }
    --m_iPosition;
    return true;
}

void RowDataListIteratorC::Reset(bool toEnd)
{
    // An empty list gives 0 in both directions, never -1.
    m_iPosition = toEnd ? std::max(GetItemCount() - 1, 0) : 0;
}

bool RowDataListIteratorC::SetSelectedId(unsigned short id)
{
    return id < GetItemCount() && Select(id);
}

bool RowDataListIteratorC::Select(int position)
{
    // The position is not checked here; SetSelectedId() does that for ids from outside.
    m_iPosition = position;
    EndNone();
    return true;
}

RowDataC* RowDataListIteratorC::GetRowData(int index) const
{
    return index >= 0 && index < static_cast<int>(m_vecRowData.size())
               ? m_vecRowData[static_cast<std::size_t>(index)].get()
               : nullptr;
}

void RowDataListIteratorC::ClearVector()
{
    m_vecRowData.clear();
    Reset(false);
}

bool RowDataListIteratorC::DeleteRow()
{
    if (IsEmpty()) {
        return false;
    }
    m_vecRowData.erase(m_vecRowData.begin() + m_iPosition);
    // The following row moves up into the same position. After the last of three rows is deleted,
    // position 2 becomes 1.
    m_iPosition = std::min(m_iPosition, std::max(GetItemCount() - 1, 0));
    return true;
}

}  // namespace GTK
