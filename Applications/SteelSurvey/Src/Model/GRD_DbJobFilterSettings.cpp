#include "GRD_DbJobFilterSettings.h"

#include "ABL_DMPointFilterSetting.h"
#include "ABL_JobHelper.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "CPI_ConfigSetArchive.h"
#include "CPI_Sensor.h"
#include "GRD_AppId.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_StoreWhole.h"

#include <algorithm>

namespace GRD {
namespace {

constexpr int ARCHIVE = 105;
constexpr unsigned VERSION = 1;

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
    if (IsEnabled(code) != enable) {
        constexpr unsigned disabled = ODM::DbCodeDescriptorC::CF_Disabled;
        code->SetFlags(enable ? 0 : disabled, enable ? disabled : 0);
    }
}

/// Its folder of jobs can be looked into, so that a job which does not open is gone.
bool IsDevicePresent(int device)
{
    return (CPI::Sensor()->GetPresentDevices() & static_cast<unsigned>(device)) != 0;
}

}  // namespace

DbJobFilterSettings::DbJobFilterSettings()
{
    Load();
}

DbJobFilterSettings::~DbJobFilterSettings()
{
    if (IsHeld()) {
        Restore();
    }
}

bool DbJobFilterSettings::Load()
{
    CPI::SystemArchiveC archive(AT_AppId, ARCHIVE);
    unsigned version = 0;
    unsigned count = 0;
    if (!archive.Load() || !archive.GetVersionNumber(&version) || version != VERSION || !archive.Read(m_strJobName) ||
        !archive.Read(m_iDevice) || !archive.Read(m_strPointFilter) || !archive.Read(count)) {
        m_strJobName = {};
        return false;
    }
    for (unsigned id = 0; count > 0 && archive.Read(id); --count) {
        m_enabledCodes.push_back(id);
    }
    return true;
}

bool DbJobFilterSettings::Save() const
{
    CPI::SystemArchiveC archive(AT_AppId, ARCHIVE);
    archive.SetVersionNumber(VERSION);
    archive.Write(m_strJobName);
    archive.Write(m_iDevice);
    archive.Write(m_strPointFilter);
    archive.Write(static_cast<unsigned>(m_enabledCodes.size()));
    std::ranges::for_each(m_enabledCodes, [&](unsigned id) { archive.Write(id); });
    return archive.Store();
}

void DbJobFilterSettings::Forget()
{
    m_strJobName = {};
    m_strPointFilter = {};
    m_enabledCodes.clear();
    VERIFY(Save());
}

bool DbJobFilterSettings::Backup(ABL::AppSystemInfoC::JobModeT mode)
{
    API::Log(LOG, 3, "DbJobFilterSettings.Backup");
    auto& jobs = *ABL::AppSystemInfoC::Instance();
    ODM::DbDatabaseC* const job = jobs.GetJobDatabase(mode);
    if (job == nullptr || IsHeld()) {
        return false;
    }
    try {
        m_enabledCodes.clear();
        ForEachPointCode(job, [this](const auto& code) {
            if (IsEnabled(code)) {
                m_enabledCodes.push_back(code.GetUniqueId());
            }
        });
        m_strPointFilter = job->GetJob()->GetPointFilter();
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return false;
    }
    m_strJobName = jobs.GetJobName(mode);
    m_iDevice = jobs.GetJobDevice(mode);
    if (!Save()) {
        m_strJobName = {};
        return false;
    }
    return true;
}

bool DbJobFilterSettings::Restore()
{
    API::Log(LOG, 3, "DbJobFilterSettings.Restore");
    ABL::JobHelperC helper;
    ODM::DbDatabaseC* const job = helper.Open(m_strJobName, static_cast<ABL::AppSystemInfoC::eDevicesT>(m_iDevice));
    if (job == nullptr) {
        if (IsDevicePresent(m_iDevice)) {
            Forget();  // the job was deleted
        }
        return false;
    }
    const bool isRestored = ODM::StoreWhole(job, [&] {
        ForEachPointCode(job, [this](const auto& code) {
            if (std::ranges::count(m_enabledCodes, code.GetUniqueId()) > 0) {
                Enable(code, true);
            }
        });
        job->GetJob()->SetPointFilter(m_strPointFilter);
    });
    if (isRestored) {
        Forget();
        ABL::DMPointFilterSettingC::NotifyChanged();
    }
    return isRestored;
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
        filter.SetFilter(filter.GetFilter() | ABL::DMPointFilterSettingC::PF_EnabledCodes);
        return filter.WriteToJob(job);
    });
    if (isShown) {
        ABL::DMPointFilterSettingC::NotifyChanged();
    }
    return isShown;
}

}  // namespace GRD
