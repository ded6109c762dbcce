/*
 * Keeps the running applications in a list ordered by start, so that the last entry is the one in
 * front and the entries before it lie behind. All questions are answered from this one list, in
 * which an id may occur several times and 0 stands for an entry without a number.
 */
#include "ABL_RunningApplications.h"

#include <algorithm>

namespace ABL {

RunningApplicationsC& RunningApplicationsC::Get()
{
    static auto& applications = *new RunningApplicationsC;
    return applications;
}

void RunningApplicationsC::SetStarted(int applicationId)
{
    for (EntryT& entry : m_running) {
        entry.m_bStarted = entry.m_bStarted || entry.m_iId == applicationId;
    }
}

void RunningApplicationsC::Remove(int applicationId)
{
    // The one in front closes first, and several may run without a number.
    const auto found = std::ranges::find(m_running.rbegin(), m_running.rend(), applicationId, &EntryT::m_iId);
    if (found != m_running.rend()) {
        // A reverse iterator's base() lies one element further on, so it is advanced first to
        // erase the very entry that was found.
        m_running.erase(std::next(found).base());
    }
}

int RunningApplicationsC::GetJobUserCount() const
{
    // The entry in front is left out; max() keeps an empty list from reaching before its
    // beginning. With 0, 15018, 0 the first two are looked at and one counts.
    const auto behind = m_running.begin() + std::max(0, GetCount() - 1);
    return static_cast<int>(
        std::count_if(m_running.begin(), behind, [](const EntryT& entry) { return entry.m_iId != 0; }));
}

int RunningApplicationsC::GetCount(int firstId, int lastId) const
{
    return static_cast<int>(std::ranges::count_if(
        m_running, [=](const EntryT& entry) { return entry.m_iId >= firstId && entry.m_iId <= lastId; }));
}

bool RunningApplicationsC::IsRunning(int applicationId) const
{
    return GetCount(applicationId, applicationId) > 0;
}

bool RunningApplicationsC::IsStarting(int applicationId) const
{
    return std::ranges::any_of(m_running,
                               [=](const EntryT& entry) { return entry.m_iId == applicationId && !entry.m_bStarted; });
}

}  // namespace ABL
