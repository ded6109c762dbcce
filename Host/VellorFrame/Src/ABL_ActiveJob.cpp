/*
 * Opens jobs and keeps a chosen one open for whoever asks. ActiveJobC holds the job's info and
 * device; its Get calls OpenJob at the first question and then hands out the same database.
 * ShareJob goes from a plain pointer back to the shared owner by way of the job's path.
 */
#include "ABL_ActiveJob.h"

#include "API_File.h"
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
    // A failed attempt is not repeated at each question: the folder's time is remembered, and a
    // new attempt needs a different one. A missing device and a missing folder both give min(), so
    // the return of the card changes the value.
    if (m_pDatabase == nullptr && IsChosen() && GetFolderTime() != m_failedFolder) {
        m_pDatabase = OpenJob(m_info, m_eDevice);
        m_failedFolder = GetFolderTime();
    }
    return m_pDatabase.get();
}

/// Another one when the job is back, on its card or from a copy.
std::filesystem::file_time_type ActiveJobC::GetFolderTime() const
{
    StringC jobs;
    std::error_code missing;
    return CPI::Sensor()->GetPath(m_eDevice, CPI::SensorC::ftAddJobs, jobs) == CPI::RC_OK
               ? std::filesystem::last_write_time(API::ToSystemPath(jobs + "/" + m_info.GetJobName()), missing)
               : std::filesystem::file_time_type::min();
}

}  // namespace ABL
