#pragma once

#include "API_Export.h"
#include "GUI_ListIterator.h"

namespace ABL {

/// Base of lists whose rows are known by number.
class VELLOR_EXPORT RowListC : public GUI::ListIteratorC {
public:
    bool Advance() override;
    bool StepBack() override;
    void Reset(bool toEnd = false) override;
    bool IsAtBegin() override { return m_iRow == 0; }
    bool IsAtEnd() override { return m_iRow + 1 >= CountRows(); }
    bool Search(const StringC& text, bool nearest = false) override;
    const StringC& GetElementStr() override;
    int GetItemCount() override { return CountRows(); }
    bool IsEmpty() override { return CountRows() == 0; }

protected:
    virtual int CountRows() const = 0;
    virtual StringC GetRowText(int row) const = 0;

    /// -1 in an empty list.
    int GetRow() const { return m_iRow < CountRows() ? m_iRow : CountRows() - 1; }
    /// A row that the user or a search chose.
    bool ChooseRow(int row);
    void SetRow(int row) { m_iRow = row > 0 ? row : 0; }

private:
    int m_iRow = 0;
    StringC m_strText;
};

}  // namespace ABL
