#pragma once

#include "FDC_ClockSamples.h"
#include "ODM_DbApplication.h"
#include "ODM_DbGenericResultAccessor.h"

namespace FDC {

/// What a comparison of the clocks leaves in the job.
class StreamingSyncAccessorC : public ODM::DbGenericResultAccessorC {
public:
    using DbGenericResultAccessorC::DbGenericResultAccessorC;

    void InitDefaults() override;

    void SetNumTimeStampsSync(unsigned count) { SetValue("_NumTimeStamps", count); }
    void SetAvgTimeStampsSyncDiff(int milliseconds) { SetValue("_AvgTimeStamps", milliseconds); }
    void SetNumTimesSync(unsigned count) { SetValue("_NumTimesSync", count); }
    void SetAvgTimesSyncDiff(int milliseconds) { SetValue("_AvgTimeSyncDiff", milliseconds); }
    void SetStdDevTimesSyncDiff(int milliseconds) { SetValue("_StdTimeSyncDiff", milliseconds); }
    void SetEdmClockDrift(int milliseconds) { SetValue("_EdmClockDrift", milliseconds); }
};

/// The record of the last comparison, in the measurement job.
class SyncRecordC {
public:
    void WriteSyncResults(const SyncResultT& result);
    /// How far the clock has run away since; 0 leaves the record alone.
    void WriteDriftToDatabase(int milliseconds) const;

private:
    ODM::DbApplicationRefC m_record;
};

}  // namespace FDC
