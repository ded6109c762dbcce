/*
 * Gathers the features of all control data jobs into one list of jobs and ids, and keeps a count
 * by which readers notice changes. Each query asks for the present jobs anew; only the last
 * revisions and the count outlive it.
 */
#include "ABL_ControlDataSource.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbFeature.h"

#include <algorithm>

namespace ABL {

ControlDataSourceC* ControlDataSourceC::Instance()
{
    static ControlDataSourceC source;
    return &source;
}

bool ControlDataSourceC::HasControlData() const
{
    return !AppSystemInfoC::Instance()->GetControlDataJobs().empty();
}

std::shared_ptr<ControlDataIteratorC> ControlDataSourceC::Query(int a, int b, int c)
{
    const std::vector<ODM::DbDatabaseC*> jobs = AppSystemInfoC::Instance()->GetControlDataJobs();
    std::vector<ControlDataIteratorC::EntryT> entries;
    if (a == 2 && b == 1 && c == 0) {
        // Without jobs the entry still exists, with a null job, so the count can be read.
        entries.push_back({jobs.empty() ? nullptr : jobs.front(), CountChanges()});
    } else if (VERIFY(a == 0 && b == 0 && c == 0)) {
        for (ODM::DbDatabaseC* job : jobs) {
            for (auto line = ODM::DbFeatureExtentC(job).Query(); !line.IsAtEnd(); line.Next()) {
                entries.push_back({job, line.Get().GetUniqueId()});
            }
        }
    }
    return std::make_shared<ControlDataIteratorC>(std::move(entries));
}

unsigned ControlDataSourceC::CountChanges()
{
    // No two jobs ever have the same revision, so the revisions stand for the jobs as well.
    std::vector<unsigned> revisions;
    std::ranges::transform(AppSystemInfoC::Instance()->GetControlDataJobs(), std::back_inserter(revisions),
                           &ODM::DbDatabaseC::GetRevision);
    // The order counts as well: adding, removing or rearranging jobs raises the count just as an
    // edit does.
    if (revisions != m_revisions) {
        m_revisions = std::move(revisions);
        ++m_uChanges;
    }
    return m_uChanges;
}

}  // namespace ABL
