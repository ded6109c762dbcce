/*
 * Stores the result of a clock comparison in the measurement job and later adds the drift to that
 * same record. The reference m_record links the two steps, so a drift that comes before any
 * comparison, or after a change of job, is dropped. Both writes run inside StoreWhole on the job.
 */
#include "FDC_SyncRecord.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_Version.h"
#include "FDC_ConfigModel.h"
#include "GMAT_DateTime.h"
#include "ODM_DbApplication.h"
#include "ODM_StoreWhole.h"

namespace FDC {

void StreamingSyncAccessorC::InitDefaults()
{
    SetNumTimeStampsSync(0);
    SetAvgTimeStampsSyncDiff(0);
    SetNumTimesSync(0);
    SetAvgTimesSyncDiff(0);
    SetStdDevTimesSyncDiff(0);
    SetEdmClockDrift(0);
}

void SyncRecordC::WriteSyncResults(const SyncResultT& result)
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    // Let go first, so that without a job no later drift reaches the record of an earlier
    // comparison.
    m_record = ODM::DbApplicationRefC();
    if (job == nullptr) {
        return;
    }
    ABL::VersionC version;
    ABL::GetInstalledVersion(AT_Feedcast, version);
    ODM::StoreWhole(job, [&] {
        auto record =
            ODM::DbApplicationC::Create(job, "ApplFeedcast", ODM::DbApplicationC::RK_TotalStation, AT_Feedcast);
        record->SetVersion(version.GetNumber());
        record->SetCreationTime(GMAT::Now());
        record->SetTimeStamp(GMAT::Now());
        StreamingSyncAccessorC fields;
        // Gives the drift a value of 0 until WriteDriftToDatabase replaces it.
        fields.InitDefaults();
        fields.SetNumTimeStampsSync(result.m_uStamps);
        fields.SetAvgTimeStampsSyncDiff(result.m_iDifference);
        fields.SetNumTimesSync(result.m_uDelays);
        fields.SetAvgTimesSyncDiff(result.m_iDelay);
        fields.SetStdDevTimesSyncDiff(result.m_iScatter);
        record->SetGenericResult(*fields.GetResult());
        m_record = record;
    });
}

void SyncRecordC::WriteDriftToDatabase(int milliseconds) const
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    // The reference may belong to a job that is no longer the measurement job.
    if (milliseconds == 0 || m_record.IsNull() || job == nullptr || m_record.GetDatabase() != job) {
        return;
    }
    ODM::StoreWhole(job, [&] {
        StreamingSyncAccessorC fields;
        fields.Attach(*m_record);
        fields.SetEdmClockDrift(milliseconds);
    });
}

}  // namespace FDC
