/*
 * Keeps the current row of a list and moves it by steps, by index or by text. A step past either
 * end, an index out of range or a text that isn't found returns false and leaves the row as it
 * was.
 */
#include "ABL_RowList.h"

namespace ABL {

bool RowListC::Advance()
{
    if (IsAtEnd()) {
        return false;
    }
    ++m_iRow;
    return true;
}

bool RowListC::StepBack()
{
    if (m_iRow == 0) {
        return false;
    }
    --m_iRow;
    return true;
}

void RowListC::Reset(bool toEnd)
{
    SetRow(toEnd ? CountRows() - 1 : 0);
}

bool RowListC::ChooseRow(int row)
{
    if (row < 0 || row >= CountRows()) {
        return false;
    }
    m_iRow = row;
    EndNone();
    return true;
}

/// Case does not count. Nearest: the first text that begins like the one typed.
bool RowListC::Search(const StringC& text, bool nearest)
{
    const int length = text.GetLength();
    for (int row = 0; row < CountRows(); ++row) {
        const StringC rowText = GetRowText(row);
        if ((nearest ? rowText.Left(length) : rowText).CompareNoCase(text) == 0) {
            return ChooseRow(row);
        }
    }
    return false;
}

const StringC& RowListC::GetElementStr()
{
    // Kept in a member because a reference is returned, which shows another text after the next
    // call.
    m_strText = GetRow() >= 0 ? GetRowText(GetRow()) : StringC();
    return m_strText;
}

}  // namespace ABL
