/*
 * Lists the jobs below a folder, where a job called Bridge is the file Bridge/Bridge.job. Jobs
 * already open here answer from memory, others are read from their file, and entries without a
 * readable sub kind are left out.
 */
#include "ODM_DbConnection.h"

#include "API_File.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbStore.h"

#include <cstring>
#include <filesystem>
#include <fstream>

namespace ODM {

bool DbConnectionC::SelectStorage(const char* name)
{
    return name != nullptr && std::strcmp(name, c_szDB4STORAGE_FACTORY_NAME) == 0;
}

bool DbConnectionC::Open(const StringC& jobsFolder)
{
    m_databases.clear();
    std::error_code error;
    std::filesystem::directory_iterator entry(API::ToSystemPath(jobsFolder), error);
    while (!error && entry != std::filesystem::directory_iterator()) {
        const std::string name = entry->path().filename().string();
        const std::filesystem::path file = entry->path() / (name + ".job");
        const auto job = DbDatabaseC::FindOpen(StringC(std::filesystem::weakly_canonical(file, error).string()));
        if (job != nullptr && job->HasFile()) {
            m_databases.push_back(job->GetInfo());
        } else if (const auto subKind = DbStoreC::ReadSubKind(file.string())) {
            m_databases.emplace_back(StringC(name), *subKind);
        }
        // This sets the error anew, so a path that couldn't be resolved above doesn't end the
        // listing; a failure to read the folder does.
        entry.increment(error);
    }
    std::ranges::sort(m_databases, {}, &DbDatabaseInfoC::GetJobName);
    return !error;
}

}  // namespace ODM
