#pragma once

#include "ABL_AppSystemInfo.h"
#include "ODM_DbDatabaseInfo.h"

#include <filesystem>
#include <memory>
#include <optional>

namespace ABL {

/// Null, and a line in the log, when it does not open.
std::shared_ptr<ODM::DbDatabaseC> OpenJob(const ODM::DbDatabaseInfoC& info, AppSystemInfoC::eDevicesT device);

/// The owner behind a plain pointer; null for a job that is not open.
std::shared_ptr<ODM::DbDatabaseC> ShareJob(ODM::DbDatabaseC* job);

/// A job that was chosen. It is opened at the first question, and again when its card is back.
class ActiveJobC {
public:
    ActiveJobC() = default;
    ActiveJobC(const ODM::DbDatabaseInfoC& info, AppSystemInfoC::eDevicesT device,
               std::shared_ptr<ODM::DbDatabaseC> database = nullptr);

    bool IsChosen() const { return m_eDevice != AppSystemInfoC::eNone; }
    const ODM::DbDatabaseInfoC& GetInfo() const { return m_info; }
    AppSystemInfoC::eDevicesT GetDevice() const { return m_eDevice; }

    bool IsOpen() const { return m_pDatabase != nullptr; }
    ODM::DbDatabaseC* Get();

private:
    std::filesystem::file_time_type GetFolderTime() const;

    ODM::DbDatabaseInfoC m_info;
    AppSystemInfoC::eDevicesT m_eDevice = AppSystemInfoC::eNone;
    std::shared_ptr<ODM::DbDatabaseC> m_pDatabase;
    std::optional<std::filesystem::file_time_type> m_failedFolder;  ///< as it was when the job did not open
};

}  // namespace ABL
