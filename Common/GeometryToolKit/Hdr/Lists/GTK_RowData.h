#pragma once

#include "GUI_ListIterator.h"

#include <functional>
#include <memory>
#include <vector>

namespace GTK {

/// A row of a list; each list derives its own.
class VELLOR_EXPORT RowDataC {
public:
    virtual ~RowDataC() = default;
};

/// Base of lists that hold their rows in memory. A derived list fills m_vecRowData in Refresh and names the text of the
/// current row (GetElementStr); Search and Delete are one line each, with SearchRow and DeleteRow. Copies share the
/// rows.
class VELLOR_EXPORT RowDataListIteratorC : public GUI::ListIteratorC {
public:
    bool Advance() override;
    bool StepBack() override;
    void Reset(bool toEnd = false) override;
    bool IsAtBegin() override { return m_iPosition == 0; }
    bool IsAtEnd() override { return m_iPosition >= GetItemCount() - 1; }
    int GetItemCount() override { return static_cast<int>(m_vecRowData.size()); }
    bool IsEmpty() override { return GetItemCount() == 0; }
    bool SetSelectedId(unsigned short id) override;
    unsigned short GetSelectedId() override { return static_cast<unsigned short>(m_iPosition); }

    // Null when there is no such row.
    RowDataC* GetRowData() { return GetRowData(m_iPosition); }
    const RowDataC* GetRowData() const { return GetRowData(m_iPosition); }
    RowDataC* GetRowData(int index) const;

    /// True reads everything again; false keeps the rows and finds the current one again.
    virtual void Refresh(bool reload) = 0;
    virtual void ClearVector();

protected:
    /// The row of this class, null for none and for one of another class.
    template <class RowT>
    RowT* GetRowOf(int index) const
    {
        return dynamic_cast<RowT*>(GetRowData(index));
    }
    template <class RowT>
    RowT* GetRowOf() const
    {
        return GetRowOf<RowT>(m_iPosition);
    }

    /// Makes the row with this key current: exactly this one, or the nearest that is not below it, else the first row.
    /// The key is a member of the row or a function of it.
    template <class RowT, class KeyT>
    bool SearchRow(const StringC& text, bool nearest, KeyT key)
    {
        int found = -1;
        for (int i = 0; i < GetItemCount(); ++i) {
            const auto& rowKey = std::invoke(key, static_cast<const RowT&>(*GetRowData(i)));
            if (!nearest && rowKey == text) {
                return Select(i);
            }
            if (nearest && rowKey >= text &&
                (found < 0 || std::invoke(key, static_cast<const RowT&>(*GetRowData(found))) > rowKey)) {
                found = i;
            }
        }
        return nearest && !IsEmpty() && Select(std::max(found, 0));
    }

    bool DeleteRow();  ///< the current one; its neighbour becomes current
    bool Select(int position);

    std::vector<std::shared_ptr<RowDataC>> m_vecRowData;

private:
    int m_iPosition = 0;
};

}  // namespace GTK
