#include "ABL_ActiveJob.h"

#include "API_Log.h"
#include "CPI_Sensor.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"

namespace ABL {

std::shared_ptr<ODM::DbDatabaseC> OpenJob(const ODM::DbDatabaseInfoC& info, AppSystemInfoC::eDevicesT device)
{
    StringC folder;
    if (CPI::Sensor()->GetPath(device, CPI::SensorC::ftAddJobs, folder) != CPI::RC_OK) {
        API::Log(nullptr, 4, "Job %s: device %d is not present", info.GetJobName(), static_cast<int>(device));
        return nullptr;
    }
    try {
        return ODM::DbDatabaseC::Open(folder, info);
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 4, "Job %s does not open: %s", info.GetJobName(), error.what());
        return nullptr;
    }
}

std::shared_ptr<ODM::DbDatabaseC> ShareJob(ODM::DbDatabaseC* job)
{
    return job != nullptr ? ODM::DbDatabaseC::FindOpen(job->GetPath()) : nullptr;
}

ActiveJobC::ActiveJobC(const ODM::DbDatabaseInfoC& info, AppSystemInfoC::eDevicesT device,
                       std::shared_ptr<ODM::DbDatabaseC> database)
    : m_info(info), m_eDevice(device), m_pDatabase(std::move(database))
{
}

ODM::DbDatabaseC* ActiveJobC::Get()
{
    if (m_pDatabase == nullptr && IsChosen()) {
        const unsigned devices = CPI::Sensor()->GetPresentDevices();
        if (devices != m_uFailedDevices) {
            m_pDatabase = OpenJob(m_info, m_eDevice);
            m_uFailedDevices = m_pDatabase == nullptr ? devices : 0;
        }
    }
    return m_pDatabase.get();
}

}  // namespace ABL
