/*
 * Narrows a job to one point code by disabling its other point codes and adding a condition to the
 * job's filter, and can bring back the earlier state. Backup takes hold of that state and Restore
 * returns it. ShowOnly is static and keeps nothing itself, so a caller who wants the old lists
 * back calls Backup first.
 */
#include "GRD_DbJobFilterSettings.h"

#include "ABL_DMPointFilterSetting.h"
#include "API_Log.h"
#include "GRD_AppId.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbDatabase.h"
#include "ODM_StoreWhole.h"

namespace GRD {
namespace {

/// Calls `visit` with each point code of the job.
template <class VisitT>
void ForEachPointCode(ODM::DbDatabaseC* job, VisitT visit)
{
    for (auto code = ODM::DbCodeDescriptorExtentC(job).Query(); !code.IsAtEnd(); code.Next()) {
        if (const auto found = code.Get(); found->GetKind() == ODM::DbCodeDescriptorC::CK_Point) {
            visit(found);
        }
    }
}

bool IsEnabled(const ODM::DbCodeDescriptorRefC& code)
{
    return (code->GetFlags() & ODM::DbCodeDescriptorC::CF_Disabled) == 0;
}

void Enable(const ODM::DbCodeDescriptorRefC& code, bool enable)
{
    // SetFlags takes the bits to set, then those to clear. A code already in the wanted state is
    // not written.
    if (IsEnabled(code) != enable) {
        constexpr unsigned disabled = ODM::DbCodeDescriptorC::CF_Disabled;
        code->SetFlags(enable ? 0 : disabled, enable ? disabled : 0);
    }
}

}  // namespace

bool DbJobFilterSettings::Backup(ABL::AppSystemInfoC::JobModeT mode)
{
    API::Log(LOG, 3, "DbJobFilterSettings.Backup");
    // A second Backup could take the narrowed state for the original, so it fails while one is
    // held.
    return !IsHeld() && m_before.Borrow(mode);
}

bool DbJobFilterSettings::Restore()
{
    API::Log(LOG, 3, "DbJobFilterSettings.Restore");
    return m_before.GiveBack();
}

bool DbJobFilterSettings::ShowOnly(ODM::DbDatabaseC* job, const StringC& code)
{
    API::Log(LOG, 3, "DbJobFilterSettings.EnablePointCode: %S", code);
    const bool isShown = ODM::StoreWhole(job, [&] {
        const auto only = ODM::DbCodeDescriptorC::Find(job, code);
        if (only.IsNull()) {
            return false;
        }
        ForEachPointCode(job, [&only](const auto& each) { Enable(each, each == only); });
        ABL::DMPointFilterSettingC filter;
        filter.ReadFromJob(job);
        // The OR keeps the conditions that the filter already had.
        filter.SetFilter(filter.GetFilter() | ABL::DMPointFilterSettingC::PF_EnabledCodes);
        return filter.WriteToJob(job);
    });
    if (isShown) {
        ABL::DMPointFilterSettingC::NotifyChanged();
    }
    return isShown;
}

}  // namespace GRD
