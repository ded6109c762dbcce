#pragma once

#include "FWT_PositionResults.h"
#include "GUIEx_VectorListIterator.h"

#include <set>

namespace FWT {

/// What lists show of a result.
class ResultsName {
public:
    explicit ResultsName(const PositionResults& result)
        : m_strName(result.DesignPos != nullptr ? result.DesignPos->GetName() : StringC())
    {
    }
    operator StringC() const { return m_strName; }

private:
    StringC m_strName;
};

/// The results of a set. The user unmarks those that reports and stored means leave out; it holds for the position,
/// whatever time is evaluated next.
class PositionResultsListIterator : public GUIEx::VectorListIterator<PositionResults, ResultsName> {
public:
    explicit PositionResultsListIterator(std::vector<PositionResults>* results)
        : VectorListIterator(results), m_pResults(results)
    {
    }

    bool IsMarked(const PositionResults& result) const { return !m_unmarked.contains(ResultsName(result)); }
    bool IsMarked() override { return !IsEmpty() && IsMarked(GetCurrentItem()); }
    void SetMarked(bool marked) override;
    void ClearMarks() { m_unmarked.clear(); }  ///< all are marked then
    int GetSelectedCount() const;

    bool IsDeletable() override { return false; }

private:
    const std::vector<PositionResults>* m_pResults;
    std::set<StringC> m_unmarked;
};

}  // namespace FWT
