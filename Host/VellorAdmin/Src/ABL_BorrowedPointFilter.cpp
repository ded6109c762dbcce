/*
 * Writes down a job's point filter and its enabled codes as JSON text, from which they can be
 * restored later. Borrow() collects the state and hands the text to the base class; PutBack(),
 * registered under the same kind, opens the job by name and device and restores it from the text
 * alone. Both must use the same JSON keys.
 */
#include "ABL_BorrowedPointFilter.h"

#include "ABL_DMPointFilterSetting.h"
#include "ABL_JobHelper.h"
#include "ABL_ReportDbError.h"
#include "CPI_Sensor.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbJob.h"
#include "ODM_StoreWhole.h"

#include <algorithm>

#include <nlohmann/json.hpp>

namespace ABL {
namespace {

using nlohmann::json;

constexpr const char* KIND = "PointFilter";
constexpr unsigned DISABLED = ODM::DbCodeDescriptorC::CF_Disabled;

bool PutBack(const std::string& before)
{
    const json kept = json::parse(before);
    const int device = kept["device"];
    JobHelperC helper;
    ODM::DbDatabaseC* const job =
        helper.Open(StringC(kept["job"].get<std::string>()), static_cast<AppSystemInfoC::eDevicesT>(device));
    // With the device present there is nothing left to restore, hence true. With the device absent
    // the job may still exist on it, hence false.
    if (job == nullptr) {
        // On a card that is there, it was deleted.
        return (CPI::Sensor()->GetPresentDevices() & static_cast<unsigned>(device)) != 0;
    }
    const std::vector<unsigned> enabled = kept["enabledCodes"];
    const bool isDone = ODM::StoreWhole(job, [&] {
        for (auto code = ODM::DbCodeDescriptorExtentC(job).Query(); !code.IsAtEnd(); code.Next()) {
            // Codes are only enabled here, never disabled. With 3 and 7 written down, a disabled 7
            // is enabled again, while a code 9 stays as it is.
            if (std::ranges::count(enabled, code.Get().GetUniqueId()) > 0 && (code.Get()->GetFlags() & DISABLED) != 0) {
                code.Get()->SetFlags(0, DISABLED);
            }
        }
        job->GetJob()->SetPointFilter(StringC(kept["filter"].get<std::string>()));
    });
    // Listeners hear of it only once the store has succeeded.
    if (isDone) {
        DMPointFilterSettingC::NotifyChanged();
    }
    return isDone;
}

[[maybe_unused]] const bool isRegistered = CPI::BorrowedC::Register(KIND, PutBack);

}  // namespace

BorrowedPointFilterC::BorrowedPointFilterC() : CPI::BorrowedC(KIND) {}

bool BorrowedPointFilterC::Borrow(AppSystemInfoC::JobModeT mode)
{
    auto& jobs = *AppSystemInfoC::Instance();
    ODM::DbDatabaseC* const job = jobs.GetJobDatabase(mode);
    if (job == nullptr) {
        return false;
    }
    try {
        json before = {{"job", jobs.GetJobName(mode).ToUtf8()},
                       {"device", static_cast<int>(jobs.GetJobDevice(mode))},
                       {"filter", job->GetJob()->GetPointFilter().ToUtf8()},
                       {"enabledCodes", json::array()}};
        for (auto code = ODM::DbCodeDescriptorExtentC(job).Query(); !code.IsAtEnd(); code.Next()) {
            if ((code.Get()->GetFlags() & DISABLED) == 0) {
                before["enabledCodes"].push_back(code.Get().GetUniqueId());
            }
        }
        // Handed over only when complete: a database error while reading leaves nothing borrowed.
        CPI::BorrowedC::Borrow(before.dump());
        return true;
    } catch (const ODM::DbErrorC& error) {
        ReportDbError(error);
        return false;
    }
}

}  // namespace ABL
