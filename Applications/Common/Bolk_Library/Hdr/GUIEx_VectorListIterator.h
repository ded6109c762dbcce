#pragma once

#include "API_Assert.h"
#include "GUI_ListIterator.h"

#include <vector>

namespace GUIEx {

/// Shows the rows of a vector in lists and combo boxes. The rows belong to the derived class or a model; who refills
/// them calls Reset.
/// @tparam T    the row
/// @tparam Name made from a row, converts to the text that is shown and searched
template <class T, class Name>
class VectorListIterator : public GUI::ListIteratorC {
public:
    VectorListIterator() = default;
    explicit VectorListIterator(std::vector<T>* rows) : m_pRows(rows) {}

    void SetVector(std::vector<T>* rows)
    {
        m_pRows = rows;
        m_nIndex = 0;
    }

    /// Only with a current row.
    const T& GetCurrentItem() const
    {
        static const T none{};
        return HasCurrentItem() ? (*m_pRows)[static_cast<std::size_t>(m_nIndex)] : none;
    }

    bool Advance() override
    {
        if (IsAtEnd()) {
            return false;
        }
        ++m_nIndex;
        return true;
    }

    bool StepBack() override
    {
        if (IsAtBegin()) {
            return false;
        }
        --m_nIndex;
        return true;
    }

    void Reset(bool toEnd = false) override { m_nIndex = toEnd && !HasNoRow() ? CountRows() - 1 : 0; }
    bool IsAtBegin() override { return m_nIndex == 0; }
    bool IsAtEnd() override { return HasNoRow() || m_nIndex == CountRows() - 1; }
    int GetItemCount() override { return CountRows(); }
    bool IsEmpty() override { return HasNoRow(); }

    const StringC& GetElementStr() override
    {
        m_strElement = Name(GetCurrentItem());
        return m_strElement;
    }

    /// Nearest: the row with the smallest text that is not below the one searched, else the first row.
    bool Search(const StringC& text, bool nearest = false) override
    {
        if (GetItemCount() == 0) {
            return false;
        }
        int found = -1;
        StringC foundText;
        for (int i = 0; i < CountRows(); ++i) {
            const StringC rowText = Name((*m_pRows)[static_cast<std::size_t>(i)]);
            if (!nearest && rowText == text) {
                found = i;
                break;
            }
            if (nearest && rowText >= text && (found < 0 || rowText < foundText)) {
                found = i;
                foundText = rowText;
            }
        }
        if (found < 0 && !nearest) {
            return false;
        }
        m_nIndex = std::max(found, 0);
        EndNone();
        return true;
    }

    bool IsDeletable() override { return !IsNoneSelected() && !HasNoRow(); }

    bool Delete() override
    {
        if (!IsDeletable() || !HasCurrentItem()) {
            return false;
        }
        m_pRows->erase(m_pRows->begin() + m_nIndex);
        if (!IsAtBegin()) {
            --m_nIndex;
        }
        return true;
    }

protected:
    int m_nIndex = 0;  ///< the current row; 0 in an empty list

private:
    int CountRows() const { return m_pRows != nullptr ? static_cast<int>(m_pRows->size()) : 0; }
    bool HasNoRow() const { return CountRows() == 0; }

    bool HasCurrentItem() const
    {
        const bool hasItem = m_nIndex >= 0 && m_nIndex < CountRows();
        VERIFY(hasItem);
        return hasItem;
    }

    std::vector<T>* m_pRows = nullptr;
    StringC m_strElement;
};

}  // namespace GUIEx
