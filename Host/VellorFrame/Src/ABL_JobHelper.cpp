/*
 * Opens or attaches a job database and answers questions about the one that is held. Each way of
 * opening replaces m_pJob, and the questions check IsOpen first, so without a job they yield an
 * empty name or false.
 */
#include "ABL_JobHelper.h"

#include "ABL_ActiveJob.h"
#include "ABL_JobHelperRef.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbTransformationSet.h"

namespace ABL {

ODM::DbDatabaseC* JobHelperC::Open(JobUseT use)
{
    AppSystemInfoC* info = AppSystemInfoC::Instance();
    ODM::DbDatabaseC* job = use == JUT_DataJob ? info->GetJobDatabase(AppSystemInfoC::JM_DataJob) : nullptr;
    // Asking for the measurement job ends here with a null pointer, and so does asking for a data
    // job while there is none: both get the measurement job.
    AttachDatabase(job != nullptr ? job : GetMeasurementJob());
    return GetDatabase();
}

ODM::DbDatabaseC* JobHelperC::Open(const ODM::DbDatabaseInfoC* info, AppSystemInfoC::eDevicesT device)
{
    m_pJob = info != nullptr ? OpenJob(*info, device) : nullptr;
    return GetDatabase();
}

ODM::DbDatabaseC* JobHelperC::Open(const StringC& name, AppSystemInfoC::eDevicesT device)
{
    const ODM::DbDatabaseInfoC info(name);
    return Open(&info, device);
}

bool JobHelperC::AttachDatabase(ODM::DbDatabaseC* job)
{
    m_pJob = ShareJob(job);
    return IsOpen();
}

StringC JobHelperC::GetJobName() const
{
    return IsOpen() ? m_pJob->GetJobName() : StringC();
}

JobHelperC::JobUseT JobHelperC::GetJobUse() const
{
    // Compares databases instead of remembering what was asked for: a data job that fell back to
    // the measurement job counts as JUT_MeasJob.
    const bool isMeasJob = IsOpen() && GetDatabase() == GetMeasurementJob();
    return isMeasJob ? JUT_MeasJob : JUT_DataJob;
}

bool JobHelperC::GetJobTrfSet(ODM::DbTransformationSetC& set) const
{
    const ODM::DbTransformationSetRefC found =
        IsOpen() ? m_pJob->GetJob()->GetCoordinateSystem() : ODM::DbTransformationSetRefC();
    if (found.IsNull()) {
        // The caller's set stays untouched here.
        return false;
    }
    set = found;
    return true;
}

JobHelperRefC JobHelperC::GetRef() const
{
    return JobHelperRefC(*this);
}

}  // namespace ABL
