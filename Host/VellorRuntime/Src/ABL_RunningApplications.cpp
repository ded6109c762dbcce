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
    if (const auto found = std::ranges::find(m_running, applicationId, &EntryT::m_iId); found != m_running.end()) {
        m_running.erase(found);
    }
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
