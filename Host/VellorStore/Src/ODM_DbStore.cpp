#include "ODM_DbStore.h"

#include "API_Log.h"
#include "API_SyncFolder.h"
#include "GMAT_DateTime.h"
#include "GMP_Undefined.h"
#include "ODM_DbFieldSet.h"
#include "ODM_DbFunctions.h"
#include "ODM_DbHitList.h"
#include "ODM_DbKind.h"
#include "ODM_DbTransaction.h"
#include "ODM_JobFiles.h"
#include "ODM_Listing.h"
#include "OS_EventLoop.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <filesystem>
#include <fstream>

namespace ODM {
namespace {

constexpr int APPLICATION_ID = 0x4A4F4200;  // "JOB", and the sub-kind
constexpr int SCHEMA_VERSION = 1;
constexpr int LOG_PAGES = 1000;  // after which the log is written back into the file
constexpr int PATIENCE = 5000;   // ms, for another program that writes
constexpr std::size_t MOST_CHANGES = 1000;

constexpr char SCHEMA[] = R"sql(
CREATE TABLE object(id INTEGER PRIMARY KEY AUTOINCREMENT, kind INTEGER NOT NULL, name TEXT,
  owner INTEGER REFERENCES object ON DELETE CASCADE, data BLOB);
CREATE INDEX object_name ON object(kind, name) WHERE name NOT NULL;
CREATE INDEX object_owner ON object(owner) WHERE owner NOT NULL;
CREATE UNIQUE INDEX point_id ON object(name) WHERE kind = 1;
CREATE TABLE field(object INTEGER NOT NULL REFERENCES object ON DELETE CASCADE, key TEXT NOT NULL,
  number INTEGER NOT NULL, type INTEGER NOT NULL, unit INTEGER NOT NULL, value,
  PRIMARY KEY(object, key)) WITHOUT ROWID;
CREATE TABLE technical_point(id INTEGER PRIMARY KEY REFERENCES object ON DELETE CASCADE, point INTEGER NOT NULL,
  class INTEGER NOT NULL, time REAL, application INTEGER, status INTEGER NOT NULL, flags INTEGER NOT NULL);
CREATE INDEX technical_point_point ON technical_point(point, class, time);
CREATE TABLE point_result(id INTEGER PRIMARY KEY REFERENCES object ON DELETE CASCADE,
  application INTEGER, time REAL, flags INTEGER NOT NULL);
CREATE INDEX point_result_application ON point_result(application);
CREATE TABLE measurement(id INTEGER PRIMARY KEY REFERENCES object ON DELETE CASCADE,
  application INTEGER, setup INTEGER, calibration INTEGER, correction INTEGER);
CREATE VIRTUAL TABLE region USING rtree(id, system0, system1, north0, north1, east0, east1);
CREATE TRIGGER region_delete AFTER DELETE ON technical_point BEGIN DELETE FROM region WHERE id = old.id; END;
)sql";

/// Indexes of annotations and of whose picture it is.
constexpr char INDEXES[] = R"sql(
CREATE INDEX IF NOT EXISTS field_item ON field(value) WHERE key = '_an2';
CREATE INDEX IF NOT EXISTS field_annotation0 ON field(value) WHERE key = '_an0';
CREATE INDEX IF NOT EXISTS field_annotation1 ON field(value) WHERE key = '_an1';
CREATE INDEX IF NOT EXISTS field_annotation3 ON field(value) WHERE key = '_an3';
CREATE INDEX IF NOT EXISTS field_owner ON field(value) WHERE key = '.Owner';
)sql";

/// Jobs from before get it when they are opened.
std::string GetAdditions()
{
    return GetListingSchema() + INDEXES;
}

/// Every connection that somebody holds, also beyond the life of its job object: a second one to the same file would
/// wait for the first one's transaction.
std::unordered_map<std::string, std::weak_ptr<DbStoreC>>& OpenStores()
{
    // Never destroyed, as jobs may be closed while the program ends.
    static auto& stores = *new std::unordered_map<std::string, std::weak_ptr<DbStoreC>>;
    return stores;
}

/// 0 for a missing file.
unsigned long long GetFileNumber(const std::string& path)
{
    struct stat status {};
    return stat(path.c_str(), &status) == 0 ? status.st_ino : 0;
}

/// No two states of any jobs have the same, so that nobody takes a job for the one closed before it.
unsigned MakeRevision()
{
    static unsigned last = 0;
    return ++last;
}

/// SQLite makes files beside a job, which a locked card doesn't take. Without them it would miss changes in the log.
bool IsLockedWithoutLog(const std::string& path)
{
    return !HasLog(path) && access(path.c_str(), W_OK) != 0 && errno == EROFS;
}

/// For a file that nobody changes.
std::string GetFixedAddress(const std::string& path)
{
    std::string address = "file:";
    for (const unsigned char byte : path) {
        std::array<char, 4> escaped{};
        std::snprintf(escaped.data(), escaped.size(), "%%%02x", byte);
        address += escaped.data();
    }
    return address + "?immutable=1";
}

int RememberLogPages(void* pages, sqlite3*, const char*, int count)
{
    *static_cast<int*>(pages) = count;
    return SQLITE_OK;
}

}  // namespace

std::shared_ptr<DbStoreC> DbStoreC::Open(const std::string& path)
{
    std::weak_ptr<DbStoreC>& known = OpenStores()[path];
    if (auto store = known.lock(); store != nullptr && store->HasFile()) {
        return store;
    }
    const std::shared_ptr<DbStoreC> store(new DbStoreC(path, SQLITE_OPEN_READWRITE));
    if ((store->GetNumber("PRAGMA application_id") & ~0xFF) != APPLICATION_ID) {
        throw DbErrorC(DbErrorC::DE_General, path + " is no job");
    }
    if (store->GetNumber("PRAGMA user_version") != SCHEMA_VERSION) {
        throw DbErrorC(DbErrorC::DE_General, path + " is a job of another version");
    }
    store->Execute("PRAGMA journal_mode = WAL");
    store->SetSynchronous(true);
    try {
        store->Execute(GetAdditions().c_str());
    } catch (const DbErrorC& error) {  // on a full card it only searches longer
        API::Log(nullptr, 6, "%s opens without an index: %s", path.c_str(), error.what());
        store->Execute("CREATE TEMP VIEW listing AS SELECT 0 block, 0 first, 0 last, 0 count, 0 rows WHERE 0");
    }
    store->m_uLastId = store->GetLastId();
    store->PackPoints();
    known = store;
    return store;
}

void DbStoreC::Create(const std::string& path, const StringC& jobName, int subKind)
{
    // Under its final name only a complete job exists, whatever happens here.
    const std::string unfinished = path + ".new";
    // SQLite would take what is left of another job for the newest changes of this one.
    for (const std::string& rest : {unfinished, unfinished + "-journal", path + "-wal", path + "-shm"}) {
        std::filesystem::remove(rest);
    }
    try {
        DbStoreC store(unfinished, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
        store.Execute("BEGIN");
        store.Execute(SCHEMA);
        store.Execute(GetAdditions().c_str());
        store.Execute(("PRAGMA application_id = " + std::to_string(APPLICATION_ID + subKind)).c_str());
        store.Execute(("PRAGMA user_version = " + std::to_string(SCHEMA_VERSION)).c_str());
        DbStatementC(store, "INSERT INTO object(kind, name) VALUES(?, ?)", int{DK_Job}, jobName).Run();
        DbStatementC(store, "INSERT INTO field VALUES(last_insert_rowid(), '.CreationTime', 1, 8, 3, ?)", GMAT::Now())
            .Run();
        store.Execute("COMMIT");
    } catch (...) {
        std::error_code ignored;
        std::filesystem::remove(unfinished, ignored);
        throw;
    }
    std::filesystem::rename(unfinished, path);
    // SQLite brings files to the disk, but not the folders in which a new one is found.
    const std::filesystem::path folder = std::filesystem::path(path).parent_path();
    API::SyncFolder(folder);
    API::SyncFolder(folder.parent_path());
}

std::optional<int> DbStoreC::ReadSubKind(const std::string& path)
{
    constexpr std::size_t applicationId = 68;  // where SQLite keeps it, most significant byte first

    std::array<char, 100> header{};
    std::ifstream(path, std::ios::binary).read(header.data(), header.size());
    int id = 0;
    for (std::size_t i = applicationId; i < applicationId + 4; ++i) {
        id = id << 8 | static_cast<unsigned char>(header[i]);
    }
    return (id & ~0xFF) == APPLICATION_ID ? std::optional(id & 0xFF) : std::nullopt;
}

void DbStoreC::WriteBackAll()
{
    for (const auto& [path, known] : OpenStores()) {
        if (const auto store = known.lock()) {
            store->WriteBack(SQLITE_CHECKPOINT_TRUNCATE);
        }
    }
}

DbStoreC::DbStoreC(const std::string& path, int openFlags)
    : m_strPath(path), m_uRevision(MakeRevision()), m_uChangesSince(m_uRevision)
{
    const auto open = [&](const std::string& name) {
        sqlite3_close(m_pHandle);
        return sqlite3_open_v2(name.c_str(), &m_pHandle, openFlags | SQLITE_OPEN_URI | SQLITE_OPEN_EXRESCODE,
                               GetJobFiles());
    };
    int result = open(path);
    const int refusal = result != SQLITE_OK
                            ? result
                            : sqlite3_exec(m_pHandle, "SELECT 1 FROM sqlite_schema LIMIT 1", nullptr, nullptr, nullptr);
    if (refusal == SQLITE_IOERR_SHMSIZE) {
        // A full card has no room for the memory that programs share, so this one works alone.
        result = open(path);
        sqlite3_exec(m_pHandle, "PRAGMA locking_mode = EXCLUSIVE", nullptr, nullptr, nullptr);
    } else if (refusal == SQLITE_CANTOPEN && IsLockedWithoutLog(path)) {
        result = open(GetFixedAddress(path));
    }
    try {
        if (result != SQLITE_OK) {
            Fail(result);
        }
        m_uFileNumber = GetFileNumber(path);
        sqlite3_busy_timeout(m_pHandle, PATIENCE);
        sqlite3_wal_hook(m_pHandle, RememberLogPages, &m_iLogPages);
        // Both tables know records by the same ids.
        m_changes.reserve(MOST_CHANGES);
        const auto noteRow = [](void* store, int, const char*, const char* table, sqlite3_int64 id) {
            if (std::string_view(table) == "object" || std::string_view(table) == "technical_point") {
                static_cast<DbStoreC*>(store)->NoteChange(static_cast<unsigned>(id));
            }
        };
        sqlite3_update_hook(m_pHandle, noteRow, this);
        RegisterFunctions(m_pHandle);
        // Else it plans each search for a field anew, as one of the indexes might fit the key.
        sqlite3_db_config(m_pHandle, SQLITE_DBCONFIG_ENABLE_QPSG, 1, nullptr);
        Execute("PRAGMA foreign_keys = ON");
        Execute("PRAGMA cache_size = -32000");
        Execute("PRAGMA temp_store = MEMORY");
    } catch (...) {
        sqlite3_close(m_pHandle);
        throw;
    }
}

bool DbStoreC::HasFile() const
{
    return GetFileNumber(m_strPath) == m_uFileNumber;
}

DbStoreC::~DbStoreC()
{
    for (const auto& [sql, statements] : m_idleStatements) {
        for (sqlite3_stmt* statement : statements) {
            sqlite3_finalize(statement);
        }
    }
    sqlite3_finalize(m_pReading);
    sqlite3_close(m_pHandle);
}

int DbStoreC::GetSubKind()
{
    return static_cast<int>(GetNumber("PRAGMA application_id") & 0xFF);
}

void DbStoreC::SetSubKind(int subKind)
{
    Write("PRAGMA application_id = " + std::to_string(APPLICATION_ID + (subKind & 0xFF)));
}

void DbStoreC::SetSynchronous(bool full)
{
    Execute(full ? "PRAGMA synchronous = FULL" : "PRAGMA synchronous = NORMAL");
}

void DbStoreC::Execute(const char* sql)
{
    const int result = sqlite3_exec(m_pHandle, sql, nullptr, nullptr, nullptr);
    if (result != SQLITE_OK) {
        Fail(result);
    }
}

void DbStoreC::Fail(int result)
{
    if (m_iLevels > 0 && sqlite3_get_autocommit(m_pHandle) != 0) {
        m_bLost = true;
    }
    // The ids of points are the only unique index; all other keys are made here.
    const int code = result == SQLITE_CONSTRAINT_UNIQUE ? DbErrorC::DE_PointIdExists : DbErrorC::DE_General;
    throw DbErrorC(code, m_pHandle != nullptr ? sqlite3_errmsg(m_pHandle) : sqlite3_errstr(result));
}

/// SQLite locks the file as long as one statement reads, else for each anew, which takes longer than most of them. So
/// one goes on until the handler of the moment is over.
void DbStoreC::BeginReading()
{
    if (sqlite3_stmt_busy(m_pReading) != 0 || m_iLevels > 0 || OS::EventLoopC::Get().GetDepth() == 0) {
        return;
    }
    if (m_pReading == nullptr) {
        constexpr char sql[] = "SELECT 1 FROM object";
        sqlite3_prepare_v3(m_pHandle, sql, sizeof sql, SQLITE_PREPARE_PERSISTENT, &m_pReading, nullptr);
    }
    sqlite3_step(m_pReading);
    if (!std::exchange(m_bReadingEnds, true)) {
        OS::EventLoopC::Get().BeforeNext([self = weak_from_this()] {
            if (const auto store = self.lock()) {
                sqlite3_reset(store->m_pReading);
                store->m_bReadingEnds = false;
            }
        });
    }
}

sqlite3_stmt* DbStoreC::TakeStatement(std::string_view sql)
{
    const auto found = m_idleStatements.find(sql);
    if (found != m_idleStatements.end() && !found->second.empty()) {
        sqlite3_stmt* statement = found->second.back();
        found->second.pop_back();
        if (sqlite3_stmt_readonly(statement) != 0) {
            BeginReading();
        }
        return statement;
    }
    sqlite3_stmt* statement = nullptr;
    const int result = sqlite3_prepare_v3(m_pHandle, sql.data(), static_cast<int>(sql.size()),
                                          SQLITE_PREPARE_PERSISTENT, &statement, nullptr);
    if (result != SQLITE_OK) {
        Fail(result);
    }
    return statement;
}

void DbStoreC::GiveBack(sqlite3_stmt* statement) noexcept
{
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
    try {
        m_idleStatements[sqlite3_sql(statement)].push_back(statement);
    } catch (const std::bad_alloc&) {
        sqlite3_finalize(statement);
    }
}

std::optional<std::vector<unsigned>> DbStoreC::GetChanges(unsigned revision) const
{
    if (revision < m_uChangesSince) {
        return std::nullopt;
    }
    std::vector<unsigned> ids;
    for (auto change = m_changes.rbegin(); change != m_changes.rend() && change->first > revision; ++change) {
        ids.push_back(change->second);
    }
    std::ranges::sort(ids);
    ids.erase(std::unique(ids.begin(), ids.end()), ids.end());
    return ids;
}

void DbStoreC::NoteChange(unsigned id)
{
    if (m_changes.size() == MOST_CHANGES) {
        m_changes.clear();
        m_uChangesSince = m_uRevision;
    }
    m_changes.emplace_back(m_uRevision, id);
}

void DbStoreC::ForgetChanges()
{
    m_uRevision = MakeRevision();
    m_changes.clear();
    m_uChangesSince = m_uRevision;
}

void DbStoreC::SetSystemChanged()
{
    ForgetChanges();
    if (m_iLevels == 0) {
        m_systemSubject.Notify(0, 0);
    } else if (m_iSystemLevel < 0) {
        m_iSystemLevel = m_iLevels - 1;
    }
}

void DbStoreC::NotifySystemChange()
{
    if (std::exchange(m_iSystemLevel, -1) >= 0) {
        m_systemSubject.Notify(0, 0);
    }
}

void DbStoreC::PackPoints()
{
    if (HasUnpacked(*this) && !std::exchange(m_bPacking, true)) {
        PackLater();
    }
}

void DbStoreC::PackLater()
{
    constexpr int pause = 20;  // ms; a block takes less, also on a controller

    OS::EventLoopC::Get().StartTimer(pause, 0, [self = weak_from_this()] {
        const auto store = self.lock();
        if (store == nullptr) {
            return;
        }
        store->m_bPacking = DbTransactionC::CountLevels() > 0 || store->PackBlock();
        if (store->m_bPacking) {
            store->PackLater();
        }
    });
}

/// Nobody waits for it, so it doesn't wait either, and no record changes.
bool DbStoreC::PackBlock()
{
    const unsigned revision = m_uRevision;
    bool isPacked = false;
    sqlite3_busy_timeout(m_pHandle, 0);
    try {
        isPacked = PackNextBlock(*this);
    } catch (const DbErrorC&) {  // the card is full, locked or out, or another program writes
    }
    sqlite3_busy_timeout(m_pHandle, PATIENCE);
    m_uRevision = revision;
    return isPacked;
}

std::vector<std::shared_ptr<DbStoreC>>& DbStoreC::GetChangedStores()
{
    static auto& stores = *new std::vector<std::shared_ptr<DbStoreC>>;
    return stores;
}

/// An open file that was deleted would take all that is stored, and nobody would find it again.
void DbStoreC::CheckFile() const
{
    if (!HasFile()) {
        throw DbErrorC(DbErrorC::DE_FileGone, "the file is gone: " + m_strPath);
    }
}

void DbStoreC::BeforeWrite()
{
    sqlite3_reset(m_pReading);
    if (m_iLevels == 0) {
        CheckFile();
    }
    if (m_bLost) {
        throw DbErrorC(DbErrorC::DE_General, "the changes before were undone by an error");
    }
    for (const int levels = DbTransactionC::CountLevels(); m_iLevels < levels; ++m_iLevels) {
        if (m_iLevels == 0) {
            constexpr char begin[] = "BEGIN IMMEDIATE";
            // A list that is still being read holds the job as it was, and another program may have changed it since.
            if (sqlite3_exec(m_pHandle, begin, nullptr, nullptr, nullptr) == SQLITE_BUSY_SNAPSHOT) {
                for (DbHitListC* list : std::vector(m_readingLists)) {
                    list->Finish();
                }
            }
            if (sqlite3_get_autocommit(m_pHandle) != 0) {
                Execute(begin);
            }
            GetChangedStores().push_back(shared_from_this());
        } else {
            Execute("SAVEPOINT level");
        }
    }
    m_uRevision = MakeRevision();
}

void DbStoreC::AfterCommit()
{
    m_copies.clear();
    if (m_iLogPages >= LOG_PAGES) {
        WriteBack(SQLITE_CHECKPOINT_PASSIVE);
    }
}

/// What can't be written back now stays in the log, which is as safe.
void DbStoreC::WriteBack(int mode)
{
    for (DbHitListC* list : std::vector(m_readingLists)) {
        list->Finish();
    }
    sqlite3_reset(m_pReading);
    sqlite3_wal_checkpoint_v2(m_pHandle, nullptr, mode, nullptr, nullptr);
    m_iLogPages = 0;
}

void DbStoreC::PrepareCommit()
{
    constexpr off_t reserve = 256 * 1024;

    // Pages that a list is just reading stay for the commit.
    const int result = sqlite3_db_cacheflush(m_pHandle);
    if (result != SQLITE_OK && result != SQLITE_BUSY) {
        Fail(result);
    }
    const int file = open((m_strPath + "-wal").c_str(), O_WRONLY | O_CLOEXEC);
    struct stat status {};
    if (file >= 0 && fstat(file, &status) == 0 && fallocate(file, FALLOC_FL_KEEP_SIZE, status.st_size, reserve) != 0 &&
        errno == ENOSPC) {
        close(file);
        throw DbErrorC(DbErrorC::DE_General, sqlite3_errstr(SQLITE_FULL));
    }
    close(file);
}

void DbStoreC::CommitLevel(int level)
{
    for (; m_iLevels > std::max(level, 1); --m_iLevels) {
        Execute("RELEASE level");
    }
    if (level > 0) {
        m_iSystemLevel = std::min(m_iSystemLevel, level - 1);
    } else if (m_iLevels > 0) {
        CheckFile();
        Execute("COMMIT");
        m_iLevels = 0;
        AfterCommit();
    }
}

void DbStoreC::AbortLevel(int level) noexcept
{
    if (m_iLevels <= level) {
        return;
    }
    for (; m_iLevels > level; --m_iLevels) {
        const char* sql = m_iLevels == 1 ? "ROLLBACK" : "ROLLBACK TO level; RELEASE level";
        if (sqlite3_get_autocommit(m_pHandle) == 0 &&
            sqlite3_exec(m_pHandle, sql, nullptr, nullptr, nullptr) != SQLITE_OK) {
            // What should be undone must not be committed with the rest.
            m_bLost = true;
        }
    }
    if (m_iSystemLevel >= level) {
        m_iSystemLevel = -1;
    }
    if (level == 0) {
        m_bLost = false;
        m_copies.clear();
    }
    ForgetChanges();
}

void DbStatementC::Bind(std::nullptr_t)
{
    sqlite3_bind_null(m_pStatement, ++m_iBound);
}

void DbStatementC::Bind(long long value)
{
    sqlite3_bind_int64(m_pStatement, ++m_iBound, value);
}

void DbStatementC::Bind(double value)
{
    sqlite3_bind_double(m_pStatement, ++m_iBound, value);
}

void DbStatementC::Bind(const StringC& value)
{
    Bind(value.ToUtf8());
}

void DbStatementC::Bind(const std::string& value)
{
    sqlite3_bind_text64(m_pStatement, ++m_iBound, value.data(), value.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
}

void DbStatementC::Bind(DbIdT value)
{
    value.m_uId != 0 ? Bind(value.m_uId) : Bind(nullptr);
}

void DbStatementC::Bind(const std::optional<StringC>& value)
{
    value ? Bind(*value) : Bind(nullptr);
}

void DbStatementC::Bind(DbBytesT value)
{
    if (value.m_bytes.empty()) {
        Bind(nullptr);
        return;
    }
    sqlite3_bind_blob64(m_pStatement, ++m_iBound, value.m_bytes.data(), value.m_bytes.size(), SQLITE_TRANSIENT);
}

void DbStatementC::Bind(const DbVariantC& value)
{
    DbFieldSetC::BindValue(*this, value);
}

bool DbStatementC::Step()
{
    const int result = sqlite3_step(m_pStatement);
    if (result != SQLITE_ROW && result != SQLITE_DONE) {
        m_store.Fail(result);
    }
    return result == SQLITE_ROW;
}

int DbStatementC::Run()
{
    while (Step()) {
    }
    return sqlite3_changes(m_store.m_pHandle);
}

bool DbStatementC::IsNull(int column) const
{
    return sqlite3_column_type(m_pStatement, column) == SQLITE_NULL;
}

long long DbStatementC::GetInteger(int column) const
{
    return sqlite3_column_int64(m_pStatement, column);
}

double DbStatementC::GetReal(int column) const
{
    return IsNull(column) ? GMP::UNDEFINED : sqlite3_column_double(m_pStatement, column);
}

std::string DbStatementC::GetBytes(int column) const
{
    const void* bytes = sqlite3_column_blob(m_pStatement, column);
    return bytes != nullptr ? std::string(static_cast<const char*>(bytes), sqlite3_column_bytes(m_pStatement, column))
                            : std::string();
}

}  // namespace ODM
