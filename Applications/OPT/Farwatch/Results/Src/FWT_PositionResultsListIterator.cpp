/*
 * Keeps marks by result name and stores only the names that were unmarked, so results are marked
 * from the start and equal names share one mark.
 */
#include "FWT_PositionResultsListIterator.h"

namespace FWT {

void PositionResultsListIterator::SetMarked(bool marked)
{
    if (IsEmpty()) {
        return;
    }
    const StringC name = ResultsName(GetCurrentItem());
    if (marked) {
        m_unmarked.erase(name);
    } else {
        m_unmarked.insert(name);
    }
}

int PositionResultsListIterator::GetSelectedCount() const
{
    return static_cast<int>(
        std::ranges::count_if(*m_pResults, [this](const PositionResults& result) { return IsMarked(result); }));
}

}  // namespace FWT
