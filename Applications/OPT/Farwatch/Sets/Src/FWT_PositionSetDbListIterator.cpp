/*
 * Lists the sets that one application id has in a job, counts the positions of the current set and
 * deletes a set with its positions. Load fills the list and sets the role by which the other
 * methods pick the point results. Database errors while loading or counting are reported here and
 * don't reach the caller.
 */
#include "FWT_PositionSetDbListIterator.h"

#include "ABL_JobHelper.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "FWT_Accessors.h"
#include "FWT_PointResultDbListIterator.h"
#include "ODM_DbApplication.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbError.h"
#include "ODM_DbPointResRolenameFilter.h"
#include "ODM_StoreWhole.h"

namespace FWT {

DbApplicationName::DbApplicationName(const ODM::DbApplicationRefC& entry)
{
    if (!VERIFY(!entry.IsNull())) {
        return;
    }
    DbPositionSetAccessor accessor;
    accessor.Attach(*entry);
    m_strName = accessor.GetName();
}

void PositionSetDbListIterator::Load(const StringC& appId, const StringC& role, ODM::DbDatabaseC* job)
{
    m_sRole = role;
    m_strAppId = appId;
    // Declared outside the branch, so that the helper lives until the query below has ended.
    ABL::JobHelperC measurementJob;
    if (job == nullptr) {
        job = measurementJob.Open(ABL::JobHelperC::JUT_MeasJob);
    }
    if (!VERIFY(job != nullptr)) {
        return;
    }
    m_entries.clear();
    Reset();
    const ODM::DbApplicationTypeFilterC filter(ODM::DbApplicationC::AT_Farwatch);
    try {
        for (auto found = ODM::DbApplicationExtentC(job).Query(&filter); !found.IsAtEnd(); found.Next()) {
            // The filter lets through the records of this type whatever their id, so the id is
            // compared here.
            if (const auto entry = found.Get(); entry->GetName() == appId) {
                m_entries.push_back(entry);
            }
        }
    } catch (const ODM::DbErrorC& error) {
        // Entries found before the error stay in the list.
        ABL::ReportDbError(error);
    }
}

unsigned PositionSetDbListIterator::GetPositionsCount()
{
    if (!VERIFY(!IsEmpty())) {
        return 0;
    }
    const ODM::DbPointResRolenameFilterC filter(m_sRole.ToUtf8().c_str());
    try {
        return static_cast<unsigned>(GetCurrentItem()->GetPointResults().Count(&filter));
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return 0;
    }
}

bool PositionSetDbListIterator::Delete()
{
    if (!VERIFY(!IsEmpty())) {
        return false;
    }
    const ODM::DbApplicationRefC entry = GetCurrentItem();
    const bool isDeleted = ODM::StoreWhole(entry.GetDatabase(), [&] {
        const ODM::DbPointResRolenameFilterC filter(m_sRole.ToUtf8().c_str());
        // The positions go before their set, because DeletePosition compares the application of
        // the result with that of the point.
        for (auto position = entry->GetPointResults().Query(&filter); !position.IsAtEnd(); position.Next()) {
            DeletePosition(position.Get());
        }
        entry->Delete();
    });
    // The entry leaves the list only when the job has lost it. DeleteSet counts on the list
    // getting shorter with each success.
    return isDeleted && VERIFY(VectorListIterator::Delete());
}

}  // namespace FWT
