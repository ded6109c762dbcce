/*
 * Holds runs handed over with points still to be stored and tries once a minute to write them to
 * their job. Add starts the timer, StoreAll visits the runs at each tick, and the timer stops when
 * none is left.
 */
#include "FWT_EndedRuns.h"

#include "ABL_AppSystemInfo.h"
#include "FWT_JobInUse.h"
#include "FWT_RunEntry.h"
#include "FWT_UnstoredPoints.h"

#include <iterator>

namespace FWT {

EndedRuns& EndedRuns::Get()
{
    static auto* const runs = new EndedRuns;  // as long as the program, which may end without the event loop
    return *runs;
}

EndedRuns::EndedRuns() : m_observer([this](int, int) { StoreAll(); })
{
    m_observer.Attach(m_timer.GetSubject());
}

void EndedRuns::Add(RunT run)
{
    constexpr unsigned oneMinute = 60'000;
    m_runs.push_back(std::move(run));
    m_timer.Start(oneMinute, oneMinute);
}

void EndedRuns::StoreAll()
{
    for (auto run = m_runs.begin(); run != m_runs.end();) {
        // The job is compared first, so that a run is not written into another one.
        run = run->m_strJob == GetJobInUse() && Store(*run) ? m_runs.erase(run) : std::next(run);
    }
    if (m_runs.empty()) {
        m_timer.Stop();
    }
}

bool EndedRuns::Store(RunT& run)
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (job == nullptr) {
        return false;
    }
    // The id stays in the run, so a later attempt goes on with this entry instead of creating a
    // second one.
    if (run.m_uEntry == 0) {
        run.m_uEntry = CreateRunEntry(run.m_uSet, run.m_iRound).GetUniqueId();
    }
    const ODM::DbApplicationRefC entry(job, run.m_uEntry);
    return run.m_uEntry != 0 && run.m_points->Store(entry) &&
           NoteRounds(entry, {job, run.m_uSet}, run.m_iRound, run.m_iUncounted);
}

}  // namespace FWT
