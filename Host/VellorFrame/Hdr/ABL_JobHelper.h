#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_Export.h"
#include "API_String.h"

#include <memory>

namespace ODM {
class DbDatabaseC;
class DbDatabaseInfoC;
class DbTransformationSetC;
}  // namespace ODM

namespace ABL {

class JobHelperRefC;

/// A handle that keeps one job open. Copies share the job; when the last handle goes, the job closes unless it is
/// active.
class VELLOR_EXPORT JobHelperC {
public:
    /// Not to be mixed with AppSystemInfoC::JobModeT.
    enum JobUseT {
        JUT_MeasJob = 1,
        JUT_DataJob = 2,  ///< without one the measurement job
    };

    // Each lets go of the job held before; null when the new one does not open.
    ODM::DbDatabaseC* Open(JobUseT use);
    ODM::DbDatabaseC* Open(const ODM::DbDatabaseInfoC* info, AppSystemInfoC::eDevicesT device);
    ODM::DbDatabaseC* Open(const StringC& name, AppSystemInfoC::eDevicesT device);
    /// A job that is open already.
    bool AttachDatabase(ODM::DbDatabaseC* job);

    bool IsOpen() const { return m_pJob != nullptr; }
    void Close() { m_pJob.reset(); }
    /// Null when closed.
    ODM::DbDatabaseC* GetDatabase(int = 1) const { return m_pJob.get(); }
    StringC GetJobName() const;
    /// JUT_MeasJob when measured points go into this job.
    JobUseT GetJobUse() const;
    /// The job's coordinate system; false when it has none or is closed.
    bool GetJobTrfSet(ODM::DbTransformationSetC& set) const;

    JobHelperRefC GetRef() const;

private:
    std::shared_ptr<ODM::DbDatabaseC> m_pJob;
};

}  // namespace ABL
