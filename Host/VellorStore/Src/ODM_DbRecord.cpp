/*
 * Does the row work shared by the record classes: inserts into `object`, looks up by name, reads
 * and writes by id. Reads without a result give 0, undefined or empty, while inserting without a
 * job or writing data to a deleted row throws.
 */
#include "ODM_DbRecord.h"

#include "API_Assert.h"
#include "GMP_Undefined.h"
#include "ODM_DbQuery.h"

namespace ODM {

DbStoreC& RequireStore(DbDatabaseC* job)
{
    if (job == nullptr) {
        throw DbErrorC(DbErrorC::DE_General, "no job for this record");
    }
    return job->GetStore();
}

unsigned InsertRecord(DbDatabaseC* job, int kind, const std::optional<StringC>& name, const DbObjectC& owner,
                      const std::string& data)
{
    DbStoreC& store = RequireStore(job);
    // Only the owner's id is stored, and in this job that number may be another record's.
    if (!owner.IsNull() && owner.GetDatabase() != job) {
        throw DbErrorC(DbErrorC::DE_General, "the owner of a new record belongs to another job");
    }
    return store.Insert(kind, name, DbIdT{owner.GetUniqueId()}, DbBytesT{data});
}

unsigned FindRecord(DbDatabaseC* job, int kind, const StringC& name)
{
    // Of several with this name min(id) takes the oldest; without any it gives NULL, read as 0.
    return job == nullptr ? 0
                          : static_cast<unsigned>(job->GetStore().GetNumber(
                                "SELECT min(id) FROM object WHERE kind = ? AND name = ?", kind, name));
}

double ReadReal(const DbObjectC& record, std::string_view sql)
{
    if (!record.IsNull()) {
        DbStatementC select(record.GetDatabase()->GetStore(), sql, record.GetUniqueId());
        if (select.Step()) {
            return select.GetReal(0);
        }
    }
    return GMP::UNDEFINED;
}

std::string ReadData(const DbObjectC& record)
{
    if (!record.IsNull()) {
        DbStatementC select(record.GetDatabase()->GetStore(), "SELECT data FROM object WHERE id = ?",
                            record.GetUniqueId());
        if (select.Step()) {
            return select.GetBytes(0);
        }
    }
    return {};
}

void WriteData(const DbObjectC& record, const std::string& data)
{
    // SQLite also counts rows whose data stays the same, so 0 means that the row is gone.
    if (WriteRecord(record, "UPDATE object SET data = ? WHERE id = ?", DbBytesT{data}) == 0) {
        throw DbErrorC(DbErrorC::DE_General, "the record was deleted");
    }
}

DbIdT ToId(const DbObjectC& record, const DbDatabaseC* job)
{
    return {VERIFY(record.IsNull() || record.GetDatabase() == job) ? record.GetUniqueId() : 0};
}

unsigned FindCodeOwner(const DbObjectC& point)
{
    // With t.id 12 and t.point 7, status 5 gives 12, as 5 & 4 isn't 0, and status 3 gives 7.
    static const std::string sql =
        std::string("SELECT ") + DbQueryC::CODE_OWNER + " FROM technical_point t WHERE id = ?";
    return ReadId(point, sql);
}

}  // namespace ODM
