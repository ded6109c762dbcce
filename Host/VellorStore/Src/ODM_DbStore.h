#pragma once

#include "API_String.h"
#include "OBS_Subject.h"
#include "ODM_DbError.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include <sqlite3.h>

namespace ODM {

class DbHitListC;
class DbVariantC;

/// Id of another record; 0 is stored as NULL.
struct DbIdT {
    unsigned m_uId;
};

/// Bytes as they are; none are stored as NULL.
struct DbBytesT {
    std::string_view m_bytes;
};

/// The SQLite connection of one job: its statements, and its part in the running transactions.
class DbStoreC : public std::enable_shared_from_this<DbStoreC> {
public:
    /// The same one as long as anybody holds it. Throws when the file is missing or no job.
    static std::shared_ptr<DbStoreC> Open(const std::string& path);
    /// Writes the file of a new, empty job.
    static void Create(const std::string& path, const StringC& jobName, int subKind);
    /// Read from the file's first bytes, without opening the job; nothing for a file that is none.
    static std::optional<int> ReadSubKind(const std::string& path);
    static void WriteBackAll();
    ~DbStoreC();

    DbStoreC(const DbStoreC&) = delete;
    DbStoreC& operator=(const DbStoreC&) = delete;

    const std::string& GetPath() const { return m_strPath; }
    /// False when the file was deleted meanwhile, and maybe another job made in its place.
    bool HasFile() const;

    /// Runs a statement that changes the job, in the transaction of the moment. Gives the number of changed rows.
    template <class... ValuesT>
    int Write(std::string_view sql, const ValuesT&... values);
    /// Adds a row to `object` and gives its number. It is not used again either when the record is undone, or old
    /// references to it would stand for another one; nor is one that another program has taken meanwhile.
    template <class... ValuesT>
    unsigned Insert(const ValuesT&... values);
    unsigned GetLastId() { return static_cast<unsigned>(GetNumber(LAST_ID)); }
    /// The first column of the first row, 0 when there is none.
    template <class... ValuesT>
    long long GetNumber(std::string_view sql, const ValuesT&... values);

    int GetSubKind();
    void SetSubKind(int subKind);
    /// Whether a commit waits for the disk.
    void SetSynchronous(bool full);

    unsigned GetRevision() const { return m_uRevision; }
    /// Something has changed that no record tells of.
    void CountRevision() { ForgetChanges(); }
    /// Ids of the records made, changed or deleted since that revision, each once; nothing when that is not known.
    std::optional<std::vector<unsigned>> GetChanges(unsigned revision) const;

    /// Makes long lists of points quick to read, see ODM_Listing.h: bit by bit, whenever nothing else is to be done.
    void PackPoints();

    /// Notified when a change of the job's coordinate system was committed.
    OBS::SubjectC& GetSystemSubject() { return m_systemSubject; }
    void SetSystemChanged();
    void NotifySystemChange();

    /// Copies that the running transaction made, by the path and the number of the original.
    std::map<std::pair<std::string, unsigned>, unsigned>& GetCopies() { return m_copies; }

    /// Lists that still read the job. They are read to their end before the log is written back into the file, or it
    /// would grow as long as one of them is open.
    std::vector<DbHitListC*>& GetReadingLists() { return m_readingLists; }

    // For DbTransactionC. A level is one of the running transactions that write; 0 is the outermost.

    /// Jobs with changes that are not committed. Held here, so that closing one loses nothing.
    static std::vector<std::shared_ptr<DbStoreC>>& GetChangedStores();
    /// SQLite undid everything by itself, as it may do on a full disk.
    bool IsLost() const { return m_bLost; }
    /// Brings the changes to the disk and reserves what the commit needs, so that it can hardly fail any more.
    void PrepareCommit();
    void CommitLevel(int level);
    void AbortLevel(int level) noexcept;

private:
    friend class DbStatementC;

    static constexpr char LAST_ID[] = "SELECT seq FROM sqlite_sequence WHERE name = 'object'";

    DbStoreC(const std::string& path, int openFlags);

    sqlite3_stmt* TakeStatement(std::string_view sql);
    void GiveBack(sqlite3_stmt* statement) noexcept;
    void Execute(const char* sql);
    [[noreturn]] void Fail(int result);

    void PackLater();
    bool PackBlock();
    void BeginReading();
    void CheckFile() const;
    void BeforeWrite();
    void AfterCommit();
    void WriteBack(int mode);
    void NoteChange(unsigned id);
    void ForgetChanges();

    struct HashT {
        using is_transparent = void;
        std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };

    std::string m_strPath;
    unsigned long long m_uFileNumber = 0;
    sqlite3* m_pHandle = nullptr;
    std::unordered_map<std::string, std::vector<sqlite3_stmt*>, HashT, std::equal_to<>> m_idleStatements;
    std::vector<DbHitListC*> m_readingLists;
    sqlite3_stmt* m_pReading = nullptr;
    bool m_bReadingEnds = false;  ///< the event loop will see to it
    bool m_bPacking = false;      ///< the same
    OBS::SubjectC m_systemSubject;
    int m_iLevels = 0;        ///< that SQLite knows: the transaction and its savepoints
    int m_iSystemLevel = -1;  ///< the outermost that holds a change of the coordinate system; -1 none
    bool m_bLost = false;
    int m_iLogPages = 0;
    unsigned m_uRevision;
    std::vector<std::pair<unsigned, unsigned>> m_changes;  ///< revision and id, oldest first
    unsigned m_uChangesSince;                              ///< the revision from which on they are complete
    unsigned m_uLastId = 0;                                ///< given by this program
    std::map<std::pair<std::string, unsigned>, unsigned> m_copies;
};

/// A statement with its values, taken from the store's prepared ones as long as it is needed.
class DbStatementC {
public:
    template <class... ValuesT>
    DbStatementC(DbStoreC& store, std::string_view sql, const ValuesT&... values)
        : m_store(store), m_pStatement(store.TakeStatement(sql))
    {
        (Bind(values), ...);
    }
    ~DbStatementC() { m_store.GiveBack(m_pStatement); }

    DbStatementC(const DbStatementC&) = delete;
    DbStatementC& operator=(const DbStatementC&) = delete;

    /// Binds the next value.
    void Bind(std::nullptr_t);
    void Bind(int value) { Bind(static_cast<long long>(value)); }
    void Bind(unsigned value) { Bind(static_cast<long long>(value)); }
    void Bind(long long value);
    void Bind(double value);  ///< an undefined one as NULL
    void Bind(const StringC& value);
    void Bind(const std::string& value);
    void Bind(const char* value) { Bind(std::string(value)); }
    void Bind(DbIdT value);
    void Bind(const std::optional<StringC>& value);
    void Bind(DbBytesT value);
    void Bind(const DbVariantC& value);  ///< type, unit and value

    /// False after the last row.
    bool Step();
    /// To the end; gives the number of changed rows.
    int Run();

    bool IsNull(int column) const;
    long long GetInteger(int column) const;
    unsigned GetId(int column = 0) const { return static_cast<unsigned>(GetInteger(column)); }
    double GetReal(int column) const;  ///< undefined for NULL
    std::string GetBytes(int column) const;
    StringC GetText(int column) const { return StringC(GetBytes(column)); }

private:
    DbStoreC& m_store;
    sqlite3_stmt* m_pStatement;
    int m_iBound = 0;
};

template <class... ValuesT>
int DbStoreC::Write(std::string_view sql, const ValuesT&... values)
{
    BeforeWrite();
    const int changes = DbStatementC(*this, sql, values...).Run();
    if (m_iLevels == 0) {
        AfterCommit();
    }
    return changes;
}

template <class... ValuesT>
unsigned DbStoreC::Insert(const ValuesT&... values)
{
    static const std::string sql = "INSERT INTO object VALUES(1 + max(?, (" + std::string(LAST_ID) + ")), ?, ?, ?, ?)";
    Write(sql, m_uLastId, values...);
    m_uLastId = static_cast<unsigned>(sqlite3_last_insert_rowid(m_pHandle));
    return m_uLastId;
}

template <class... ValuesT>
long long DbStoreC::GetNumber(std::string_view sql, const ValuesT&... values)
{
    DbStatementC statement(*this, sql, values...);
    return statement.Step() ? statement.GetInteger(0) : 0;
}

}  // namespace ODM
