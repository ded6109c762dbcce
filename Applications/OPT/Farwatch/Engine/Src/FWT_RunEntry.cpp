/*
 * Writes the entries that runs and sets have in the measurement job: made when a run begins,
 * brought up to date as its rounds are measured. Changes that belong together go through
 * ODM::StoreWhole, whose single result covers them all.
 */
#include "FWT_RunEntry.h"

#include "ABL_AppConfigModel.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "FWT_Accessors.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "ODM_DbApplication.h"
#include "ODM_StoreWhole.h"
#include "TBL_MeasResults.h"

#include <algorithm>

namespace FWT {

ODM::DbApplicationRefC CreateRunEntry()
{
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    return TBL::MeasResultsC::CreateApplicationRecord("TM_Measurements", ODM::DbApplicationC::RK_TotalStation,
                                                      ODM::DbApplicationC::AT_Farwatch, version.GetNumber());
}

ODM::DbApplicationRefC CreateRunEntry(unsigned set, int round)
{
    ODM::DbApplicationRefC run;
    const bool isStored = ODM::StoreWhole(ABL::GetMeasurementJob(), [&] {
        run = CreateRunEntry();
        if (run.IsNull()) {
            return false;
        }
        DbMonitoringMeasSettingAccessor accessor;
        accessor.Attach(*run);
        accessor.SetSetUniqueId(static_cast<int>(set));
        DbMonitoringMeasResultAccessor rounds;
        rounds.Attach(*run);
        rounds.SetSetCount(round);
        return true;
    });
    // The reference may be filled even though storing failed afterwards, so the result of
    // StoreWhole decides what the caller gets.
    return isStored ? run : ODM::DbApplicationRefC();
}

bool NoteRounds(const ODM::DbApplicationRefC& run, const ODM::DbApplicationRefC& set, int round, int uncounted)
{
    const auto note = [](const ODM::DbApplicationRefC& entry, auto count) {
        if (entry.IsInDB()) {
            DbMonitoringMeasResultAccessor accessor;
            accessor.Attach(*entry);
            accessor.SetSetCount(count(std::max(accessor.GetSetCount(), 0)));
            accessor.SetLastMeas(GMAT::Now());
            entry->SetTimeStamp(GMAT::Now());
        }
    };
    return ODM::StoreWhole(ABL::GetMeasurementJob(), [&] {
        // The run takes the higher number, so noting round 12 twice leaves 12. The set adds: 40
        // and 1 uncounted make 41, and 0 leaves the count alone. A negative count is taken as 0
        // first.
        note(run, [round](int before) { return std::max(before, round); });
        note(set, [uncounted](int before) { return before + uncounted; });
    });
}

}  // namespace FWT
