#pragma once

#include "ABL_JobHelper.h"
#include "API_Export.h"

#include <memory>

namespace ABL {

/// Counted reference to a job handle, for maps and screens that only pass the job on.
class VELLOR_EXPORT JobHelperRefC {
public:
    /// The measurement job, opened when first asked for.
    JobHelperRefC();
    JobHelperRefC(const JobHelperC& job);

    JobHelperC* Ptr() const;
    ODM::DbDatabaseC* GetDatabase() const { return Ptr()->GetDatabase(); }

    // These bind this reference anew; copies keep what they had.
    bool Open(JobHelperC::JobUseT use);
    bool Open(const ODM::DbDatabaseInfoC* info, AppSystemInfoC::eDevicesT device);
    void SetDatabase(ODM::DbDatabaseC* job);
    /// The database is null afterwards.
    void Reset();

private:
    struct HandleT;
    std::shared_ptr<HandleT> m_pHandle;
};

}  // namespace ABL
