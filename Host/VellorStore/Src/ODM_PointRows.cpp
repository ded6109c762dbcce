/*
 * Keeps a list of ids as runs, each with its first row, first id and step, so that a long regular
 * stretch takes a single entry. Runs are in the order of rows, the first begins at row 0, and each
 * ends where the next begins or at m_iCount. Append extends or adds runs, Split and Move let Erase
 * cut out one row, and Pack gives the bytes that the constructor reads back, while the count has
 * to be kept apart.
 */
#include "ODM_PointRows.h"

#include <algorithm>
#include <cstring>

namespace ODM {

PointRowsC::PointRowsC(int count, const std::string& bytes) : m_runs(bytes.size() / sizeof(RunT)), m_iCount(count)
{
    std::memcpy(m_runs.data(), bytes.data(), m_runs.size() * sizeof(RunT));
    // What a damaged card gives is no list.
    if (m_runs.empty() || m_runs.front().m_iRow != 0 || m_runs.back().m_iRow >= count ||
        !std::ranges::is_sorted(m_runs, std::ranges::less_equal(), &RunT::m_iRow)) {
        *this = PointRowsC();
    }
}

std::string PointRowsC::Pack() const
{
    return {reinterpret_cast<const char*>(m_runs.data()), m_runs.size() * sizeof(RunT)};
}

int PointRowsC::GetEnd(RunsT::const_iterator run) const
{
    return run + 1 != m_runs.end() ? (run + 1)->m_iRow : m_iCount;
}

unsigned PointRowsC::operator[](int row) const
{
    // The run before the first one that starts later holds the row, which must lie in 0 to
    // m_iCount - 1.
    return std::prev(std::ranges::upper_bound(m_runs, row, {}, &RunT::m_iRow))->GetId(row);
}

int PointRowsC::Find(unsigned id) const
{
    for (auto run = m_runs.begin(); run != m_runs.end(); ++run) {
        const int distance = static_cast<int>(id - run->m_uId);
        // The division rounds, so the id is compared again: in a run from 10 by 3, the id 15 leads
        // to row 1, which holds 13.
        const int row = run->m_iStep != 0 ? run->m_iRow + distance / run->m_iStep : run->m_iRow;
        if (row >= run->m_iRow && row < GetEnd(run) && run->GetId(row) == id) {
            return row;
        }
    }
    return -1;
}

void PointRowsC::Append(unsigned id)
{
    if (!m_runs.empty()) {
        RunT& last = m_runs.back();
        const int rows = m_iCount - last.m_iRow;
        const int distance = static_cast<int>(id - last.m_uId);
        // A run of one row takes whatever step comes next: 10, 13 gives step 3, 16 fits as 2 * 3,
        // and 17 begins a new run.
        if (rows == 1) {
            last.m_iStep = distance;
        }
        if (distance == rows * last.m_iStep) {
            ++m_iCount;
            return;
        }
    }
    m_runs.push_back({m_iCount++, id, 0});
}

void PointRowsC::Append(const PointRowsC& rows)
{
    const auto before = static_cast<std::ptrdiff_t>(m_runs.size());
    m_runs.insert(m_runs.end(), rows.m_runs.begin(), rows.m_runs.end());
    Move(m_runs.begin() + before, m_iCount);
    m_iCount += rows.m_iCount;
}

/// The run that begins with this row, which another one may have held.
PointRowsC::RunsT::iterator PointRowsC::Split(int row)
{
    const auto next = std::ranges::lower_bound(m_runs, row, {}, &RunT::m_iRow);
    if (row == m_iCount || (next != m_runs.end() && next->m_iRow == row)) {
        return next;
    }
    return m_runs.insert(next, {row, (*this)[row], std::prev(next)->m_iStep});
}

void PointRowsC::Move(RunsT::iterator first, int rows)
{
    std::for_each(first, m_runs.end(), [rows](RunT& run) { run.m_iRow += rows; });
}

void PointRowsC::Erase(int row)
{
    // The later cut comes first: each may move the runs in memory, and the iterator from the other
    // one is needed for the erasing.
    Split(row + 1);
    Move(m_runs.erase(Split(row)), -1);
    --m_iCount;
}

void PointRowsC::Reverse()
{
    RunsT reversed;
    reversed.reserve(m_runs.size());
    for (auto run = m_runs.end(); run != m_runs.begin();) {
        const int end = GetEnd(--run);
        // Of five rows, a run on rows 3 and 4 with the ids 20 and 21 becomes row 0, id 21, step
        // -1.
        reversed.push_back({m_iCount - end, run->GetId(end - 1), -run->m_iStep});
    }
    m_runs = std::move(reversed);
}

}  // namespace ODM
