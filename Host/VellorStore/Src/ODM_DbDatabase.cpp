/*
 * Opens and creates jobs and gives access to their store. A registry of weak pointers, keyed by
 * the resolved path of the job file, lets Open hand out the same object while someone still holds
 * it. Create prepares the folders and the file, ends with Open, and takes back what it made if a
 * step fails. Most other methods pass their question on to the store or ask it with a short query.
 */
#include "ODM_DbDatabase.h"

#include "API_File.h"
#include "OBS_Subject.h"
#include "ODM_DbCopier.h"
#include "ODM_DbJob.h"
#include "ODM_DbStore.h"

#include <cstring>
#include <filesystem>
#include <ranges>

namespace ODM {
namespace {

// The pointers are weak, so the registry doesn't keep a job open by itself.
std::map<StringC, std::weak_ptr<DbDatabaseC>>& OpenJobs()
{
    // Never destroyed: jobs may be closed while the program ends.
    static auto& jobs = *new std::map<StringC, std::weak_ptr<DbDatabaseC>>;
    return jobs;
}

/// The job's folder. Names come from users and other programs, and must not lead anywhere else.
std::filesystem::path ToJobFolder(const StringC& jobsFolder, const StringC& jobName)
{
    // The dot names are refused separately: they would stand for the jobs folder itself or its
    // parent.
    const std::wstring_view name = jobName.c_str();
    if (name.empty() || name == L"." || name == L".." || !std::ranges::all_of(name, API::IsFileNameCharacter)) {
        throw DbErrorC(DbErrorC::DE_General, "no name for a job: " + jobName.ToUtf8());
    }
    return API::ToSystemPath(jobsFolder + "/" + jobName);
}

// A folder Bridge gives Bridge/Bridge.job.
std::filesystem::path GetJobFile(const std::filesystem::path& folder)
{
    return folder / (folder.filename().string() + ".job");
}

StringC ToText(const std::filesystem::path& path)
{
    return StringC(path.string());
}

}  // namespace

// The path has to be resolved like the keys, or an open job is missed. An entry whose job is just
// gone gives null, too.
std::shared_ptr<DbDatabaseC> DbDatabaseC::FindOpen(const StringC& path)
{
    const auto found = OpenJobs().find(path);
    return found != OpenJobs().end() ? found->second.lock() : nullptr;
}

void DbDatabaseC::WriteBackAll()
{
    DbStoreC::WriteBackAll();
}

std::shared_ptr<DbDatabaseC> DbDatabaseC::Open(const StringC& jobsFolder, const DbDatabaseInfoC& info)
{
    const std::filesystem::path folder = ToJobFolder(jobsFolder, info.GetJobName());
    std::error_code missing;
    // Resolves links and relative parts, so that different spellings of a folder lead to one
    // entry. It fails if the file doesn't exist.
    const std::filesystem::path file = std::filesystem::canonical(GetJobFile(folder), missing);
    if (missing) {
        throw DbErrorC(DbErrorC::DE_General, "no job " + folder.string());
    }
    // A job whose file is gone may still be held by someone. It isn't handed out again; the file
    // now at this path is opened and takes over the entry.
    if (auto job = FindOpen(ToText(file)); job != nullptr && job->HasFile()) {
        return job;
    }
    std::shared_ptr<DbDatabaseC> job(new DbDatabaseC(jobsFolder, ToText(file.stem()), DbStoreC::Open(file.string())));
    OpenJobs()[job->GetPath()] = job;
    return job;
}

std::shared_ptr<DbDatabaseC> DbDatabaseC::Create(const StringC& jobsFolder, const DbDatabaseInfoC& info)
{
    const std::filesystem::path folder = ToJobFolder(jobsFolder, info.GetJobName());
    const std::filesystem::path file = GetJobFile(folder);
    // Holds what this call has made, in order. The refusal of an existing job comes before the
    // first entry, so the cleanup leaves that job alone.
    std::vector<std::filesystem::path> created;
    try {
        if (std::filesystem::exists(file)) {
            throw DbErrorC(DbErrorC::DE_General, "the job exists: " + file.string());
        }
        // Parents come before their children. create_directory returns false for a folder that is
        // already there, which keeps it out of the list and out of the cleanup.
        for (const auto& needed : {folder.parent_path(), folder, folder / "Images", folder / "Scans"}) {
            if (std::filesystem::create_directory(needed)) {
                created.push_back(needed);
            }
        }
        DbStoreC::Create(file.string(), ToText(folder.filename()), info.GetSubKind());
        // SQLite keeps its write-ahead log and shared memory in files with these endings. They are
        // listed in case the Open below fails.
        for (const char* suffix : {"", "-wal", "-shm"}) {
            created.push_back(file.string() + suffix);
        }
        return Open(jobsFolder, info);
    } catch (const std::exception& error) {
        std::error_code ignored;
        // Runs backwards, so files and inner folders go before the folders around them. Failures
        // are ignored in favour of the original error.
        for (const auto& path : std::views::reverse(created)) {
            std::filesystem::remove_all(path, ignored);
        }
        // An error of our own keeps its code; others, such as those of the file system, are turned
        // into one, so that callers have a single type to catch.
        if (const auto* refused = dynamic_cast<const DbErrorC*>(&error)) {
            throw DbErrorC(*refused);
        }
        throw DbErrorC(DbErrorC::DE_General, error.what());
    }
}

// The path is read from the store before the store is moved away, which relies on m_strPath being
// declared ahead of m_pStore.
DbDatabaseC::DbDatabaseC(const StringC& jobsFolder, const StringC& jobName, std::shared_ptr<DbStoreC> store)
    : m_info(jobName), m_strFolder(jobsFolder), m_strPath(store->GetPath()), m_pStore(std::move(store))
{
    if (!m_strFolder.IsEmpty() && m_strFolder.c_str()[m_strFolder.GetLength() - 1] != L'/') {
        m_strFolder += "/";
    }
}

DbDatabaseC::~DbDatabaseC()
{
    // Another job of this name may have taken the place of a deleted one.
    if (const auto self = OpenJobs().find(m_strPath); self != OpenJobs().end() && self->second.expired()) {
        // The weak pointer to this object has already expired when its destructor runs, so an
        // entry that is still alive belongs to a successor and stays.
        OpenJobs().erase(self);
    }
}

// The returned reference stays valid as long as the job, but a later call may change what it
// shows.
const DbDatabaseInfoC& DbDatabaseC::GetInfo() const
{
    // Callers keep the address of what they got.
    if (const int subKind = m_pStore->GetSubKind(); subKind != m_info.GetSubKind()) {
        m_info = DbDatabaseInfoC(m_info.GetJobName(), subKind);
    }
    return m_info;
}

DbJobRefC DbDatabaseC::GetJob() const
{
    return DbJobRefC(
        const_cast<DbDatabaseC*>(this),
        static_cast<unsigned>(m_pStore->GetNumber("SELECT id FROM object WHERE kind = 29 AND name NOT NULL")));
}

bool DbDatabaseC::Holds(const DbObjectC& record) const
{
    return record.GetDatabase() == this && record.IsInDB();
}

void DbDatabaseC::SetProperty(const char* name, const char* value)
{
    // LOW switches synchronous writing off, and other values switch it on. Other property names
    // are ignored.
    if (std::strcmp(name, "SecurityLevel") == 0) {
        m_pStore->SetSynchronous(std::strcmp(value, "LOW") != 0);
    }
}

unsigned DbDatabaseC::GetRevision() const
{
    return m_pStore->GetRevision();
}

std::optional<std::vector<DbDatabaseC::ChangeT>> DbDatabaseC::GetChanges(unsigned revision) const
{
    const auto ids = m_pStore->GetChanges(revision);
    // No list at all is different from an empty one, which says that nothing has changed.
    if (!ids) {
        return std::nullopt;
    }
    std::vector<ChangeT> changes;
    for (const unsigned id : *ids) {
        // A record deleted in the meantime has no row left and is reported with kind 0.
        changes.push_back({id, static_cast<int>(m_pStore->GetNumber("SELECT kind FROM object WHERE id = ?", id))});
    }
    return changes;
}

void DbDatabaseC::NotifyChanged()
{
    m_pStore->CountRevision();
}

std::filesystem::path DbDatabaseC::GetJobFolder() const
{
    return std::filesystem::path(m_strPath.ToUtf8()).parent_path();
}

bool DbDatabaseC::HasFile() const
{
    return m_pStore->HasFile();
}

OBS::SubjectC* DbDatabaseC::GetSystemSubject() const
{
    return &m_pStore->GetSystemSubject();
}

unsigned DbDatabaseC::Copy(const DbObjectC& record)
{
    return CopyRecord(record, *this);
}

}  // namespace ODM
