/*
 * Fills the reference list from a control data source, possibly with lines of several jobs, and so
 * notes the job's name in the row.
 */
#include "GTK_ControlDataList.h"

#include "ABL_ControlDataSource.h"
#include "ODM_DbDatabase.h"

namespace GTK {

unsigned ControlDataListIteratorAdapterC::GetRevision() const
{
    return m_pSource->Query(2, 1, 0)->GetUniqueId();
}

void ControlDataListIteratorAdapterC::ReadRows()
{
    // Features that can't be found, or whose kind the model doesn't take, get no row.
    for (const auto line = m_pSource->Query(0, 0, 0); !line->IsAtEnd(); line->Next()) {
        ODM::DbDatabaseC* job = line->GetDatabase();
        const auto feature = ODM::DbFeatureExtentC(job).Find(line->GetUniqueId());
        if (auto row = feature.IsNull() ? nullptr : CreateRowDataWithFeature(feature, job)) {
            row->m_strJobName = job->GetJobName();
            m_vecRowData.push_back(std::move(row));
        }
    }
}

}  // namespace GTK
