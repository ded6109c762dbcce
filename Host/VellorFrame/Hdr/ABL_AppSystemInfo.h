#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "OBS_Subject.h"

#include <memory>
#include <vector>

namespace ODM {
class DbDatabaseC;
class DbDatabaseInfoC;
}  // namespace ODM

namespace ABL {

/// Which jobs are active and on which devices. They are the same after a restart of the program.
class VELLOR_EXPORT AppSystemInfoC {
public:
    /// What a job serves for. Not to be mixed with JobHelperC::JobUseT.
    enum JobModeT {
        JM_MeasJob = 0,
        JM_DataJob = 1,  ///< control or design job
        JM_DtmJob = 2,
        JM_RoadJob = 3,
        JM_RailJob = 4,
        JM_TunnelJob = 5,
        JM_None = 6,
    };

    /// The bits of CPI::SensorC's devices.
    enum eDevicesT {
        eNone = 0,
        eInternalMemory = 1,  ///< always there
        eSystemMemory = 4,    ///< writable and never offered to users
        eSDCard = 8,
        eUSBStick = 16,
    };

    /// Identifies a job and opens it again later; an empty name for none.
    struct JobIdT {
        StringC m_strName;
        eDevicesT m_eDevice = eNone;

        auto operator<=>(const JobIdT&) const = default;
    };

    enum EventT {
        EV_DisplayChanged = 4000,  ///< (0) display masks, or the user's units or coordinate order
        EV_JobChanged = 4001,      ///< (mode) another job is active in this mode
    };

    static AppSystemInfoC* Instance();

    /// Null when no such job is open. The same pointer when one job serves two modes.
    ODM::DbDatabaseC* GetJobDatabase(JobModeT mode, int = 0);
    /// A job is chosen; it may still fail to open.
    bool IsJobAvailable(JobModeT mode);

    // Empty, eNone and null without a job.
    JobIdT GetJobId(JobModeT mode);
    StringC GetJobName(JobModeT mode);
    eDevicesT GetJobDevice(JobModeT mode);
    const ODM::DbDatabaseInfoC* GetJobInfo(JobModeT mode);
    /// The job's own folder below the jobs folder.
    StringC GetJobFolderName(JobModeT mode);

    /// False, and no change, when the job does not open or another application uses the present one. Null closes that.
    bool ActivateJob(const ODM::DbDatabaseInfoC* info, eDevicesT device, JobModeT mode);
    bool ActivateJob(const JobIdT& job, JobModeT mode);

    /// Several jobs serve together as control data.
    bool IsControlDataSetUsed();
    /// No job ends the use of a set.
    void SetControlDataSet(const std::vector<JobIdT>& jobs);
    /// In a fixed order; without a set the data job alone, when there is one.
    const std::vector<ODM::DbDatabaseC*>& GetControlDataJobs();

    /// The terrain model in use, an object of the DTM job.
    bool GetActiveDtm(ODM::DbDatabaseC*& job, unsigned& id);

    /// One that users see and that is present.
    static eDevicesT GetDefaultDevice();

    /// Tells EventT.
    OBS::SubjectC* GetSubject();

private:
    struct DataT;
    AppSystemInfoC();

    DataT* m_pData;  ///< never destroyed, as this object
};

/// The job that measured points go into; null when none is open.
VELLOR_EXPORT ODM::DbDatabaseC* GetMeasurementJob();

}  // namespace ABL
