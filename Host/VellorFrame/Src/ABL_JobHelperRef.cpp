/*
 * Keeps a JobHelperC behind a shared handle. A reference made without a job opens the measurement
 * job only when Ptr is first called.
 */
#include "ABL_JobHelperRef.h"

namespace ABL {

struct JobHelperRefC::HandleT {
    JobHelperC m_job;
    bool m_bOpenMeasJob = false;  ///< at the next question
};

JobHelperRefC::JobHelperRefC() : m_pHandle(std::make_shared<HandleT>())
{
    m_pHandle->m_bOpenMeasJob = true;
}

JobHelperRefC::JobHelperRefC(const JobHelperC& job) : m_pHandle(std::make_shared<HandleT>())
{
    m_pHandle->m_job = job;
}

JobHelperC* JobHelperRefC::Ptr() const
{
    if (m_pHandle->m_bOpenMeasJob) {
        // Stays set while opening fails, so the next call tries again.
        m_pHandle->m_bOpenMeasJob = m_pHandle->m_job.Open(JobHelperC::JUT_MeasJob) == nullptr;
    }
    return &m_pHandle->m_job;
}

bool JobHelperRefC::Open(JobHelperC::JobUseT use)
{
    Reset();
    return Ptr()->Open(use) != nullptr;
}

bool JobHelperRefC::Open(const ODM::DbDatabaseInfoC* info, AppSystemInfoC::eDevicesT device)
{
    Reset();
    return Ptr()->Open(info, device) != nullptr;
}

void JobHelperRefC::SetDatabase(ODM::DbDatabaseC* job)
{
    Reset();
    Ptr()->AttachDatabase(job);
}

void JobHelperRefC::Reset()
{
    // Others who share the former handle keep their job. The new one never opens the measurement
    // job by itself.
    m_pHandle = std::make_shared<HandleT>();
}

}  // namespace ABL
