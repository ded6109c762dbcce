#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_Export.h"
#include "API_String.h"
#include "GUI_Model.h"
#include "ODM_DbConnection.h"
#include "ODM_DbJob.h"

#include <functional>
#include <optional>

namespace ABL {

/// Describes a job to be made.
class VELLOR_EXPORT JobModelC {
public:
    JobModelC();
    JobModelC(AppSystemInfoC::eDevicesT device, const StringC& name);

    AppSystemInfoC::eDevicesT GetDevice() const { return m_device; }
    void SetDevice(AppSystemInfoC::eDevicesT device) { m_device = device; }
    const StringC& GetName() const { return m_strName; }
    void SetName(const StringC& name);
    const StringC& GetDescription() const { return m_strDescription; }
    void SetDescription(const StringC& description) { m_strDescription = description; }
    const StringC& GetCreator() const { return m_strCreator; }
    void SetCreator(const StringC& creator) { m_strCreator = creator; }
    const ODM::DbDatabaseInfoC& GetDBInfo() const { return m_info; }

    /// The new job takes over this job's code list and coordinate system.
    void SetDefaultsJob(const ODM::DbDatabaseInfoC* info, AppSystemInfoC::eDevicesT device);

    struct DefaultsT {
        ODM::DbDatabaseInfoC m_info;
        AppSystemInfoC::eDevicesT m_device;
    };
    const std::optional<DefaultsT>& GetDefaults() const { return m_defaults; }

private:
    AppSystemInfoC::eDevicesT m_device;
    StringC m_strName;
    StringC m_strDescription;
    StringC m_strCreator;
    ODM::DbDatabaseInfoC m_info;
    std::optional<DefaultsT> m_defaults;
};

class VELLOR_EXPORT JobManagementControllerC {
public:
    /// Makes the job and its folder, and activates nothing. False, and nothing is left behind, when the name exists
    /// there, is no file name or has more than 32 characters.
    static bool CreateNewJob(JobModelC* model, bool = true);
    /// With its folder; false for an active job.
    static bool DeleteJob(const ODM::DbDatabaseInfoC* info, AppSystemInfoC::eDevicesT device);
    /// Lists of jobs read again.
    static void NotifyJobListChanged();
    /// Everything is on disk; after the call for 1 the host program ends itself and starts again.
    static void PrepareDeviceForReset(int device);
    static void SetReset(std::function<void()> reset);
};

class VELLOR_EXPORT RoadJobManagementModelC : public GUI::ModelC {
public:
    /// The active road job.
    RoadJobManagementModelC();

    const StringC& GetJobName() const { return m_strJobName; }
    void SetJobName(const StringC& name) { m_strJobName = name; }
    ODM::DbJobC::SubKindT GetSubKind() const { return m_subKind; }
    void SetSubKind(ODM::DbJobC::SubKindT subKind) { m_subKind = subKind; }
    AppSystemInfoC::eDevicesT GetDevice() const { return m_device; }
    void SetDevice(AppSystemInfoC::eDevicesT device) { m_device = device; }

private:
    StringC m_strJobName;
    ODM::DbJobC::SubKindT m_subKind = ODM::DbJobC::SK_Road;
    AppSystemInfoC::eDevicesT m_device;
};

}  // namespace ABL
