/*
 * Serves a vector of strings through the list iterator interface, with m_iRow as the current row.
 * Moving, searching and deleting change that index, and the getters and marks work on the row it
 * points to.
 */
#pragma once

#include "GUI_ListIterator.h"

#include <algorithm>
#include <string>
#include <vector>

/// Rows "name#key", of which names may repeat and keys don't.
class TextListC : public GUI::ListIteratorC {
public:
    explicit TextListC(std::vector<std::string> rows = {}) : m_rows(std::move(rows)) {}

    bool Advance() override { return m_iRow + 1 < GetItemCount() && ++m_iRow; }
    // The old index is the result: from row 1 it yields 1, thus true, and moves to 0.
    bool StepBack() override { return m_iRow > 0 && m_iRow--; }
    void Reset(bool toEnd) override { m_iRow = toEnd ? std::max(0, GetItemCount() - 1) : 0; }
    bool Search(const StringC& text, bool) override
    {
        return Find([&](const std::string& row) { return StringC(GetName(row)) == text; });
    }
    bool SearchUnique(const StringC& text, bool) override
    {
        return Find([&](const std::string& row) { return StringC(row) == text; });
    }
    // Both getters fill the same buffer, so the next call to either overwrites the text returned
    // before. An empty list makes at() throw.
    const StringC& GetElementStr() override { return m_strBuffer = StringC(GetName(m_rows.at(m_iRow))); }
    const StringC& GetUniqueStr() override { return m_strBuffer = StringC(m_rows.at(m_iRow)); }
    int GetItemCount() override { return static_cast<int>(m_rows.size()); }
    bool IsDeletable() override { return !IsNoneSelected() && !m_rows.empty(); }
    // Needs a current row, see IsDeletable. The row before becomes current: 1 after deleting 2,
    // and 0 after deleting 0.
    bool Delete() override
    {
        m_rows.erase(m_rows.begin() + m_iRow);
        m_iRow = std::max(0, m_iRow - 1);
        return true;
    }
    bool IsEmpty() override { return m_rows.empty(); }
    bool IsMarked() override { return std::count(m_marked.begin(), m_marked.end(), m_rows.at(m_iRow)) > 0; }
    void SetMarked(bool marked) override
    {
        // Erased first, so that marking twice leaves one entry. Marks go by row text and survive a
        // shift of the rows.
        std::erase(m_marked, m_rows.at(m_iRow));
        if (marked) {
            m_marked.push_back(m_rows.at(m_iRow));
        }
    }

    std::vector<std::string> m_rows;
    std::vector<std::string> m_marked;
    int m_iRow = 0;

private:
    static std::string GetName(const std::string& row) { return row.substr(0, row.find('#')); }

    // Takes the first match from the top; a miss leaves the current row alone.
    template <class ConditionT>
    bool Find(const ConditionT& condition)
    {
        const auto found = std::find_if(m_rows.begin(), m_rows.end(), condition);
        if (found == m_rows.end()) {
            return false;
        }
        m_iRow = static_cast<int>(found - m_rows.begin());
        EndNone();
        return true;
    }

    StringC m_strBuffer;
};
