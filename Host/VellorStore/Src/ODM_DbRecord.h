#pragma once

#include "ODM_DbDatabase.h"
#include "ODM_DbObject.h"
#include "ODM_DbStore.h"
#include "ODM_DbTransaction.h"

#include <optional>

// What the record classes do with the rows of their records. A "?" at the end of an SQL text stands for the id.

namespace ODM {

/// Several statements of which all or none are done.
class DbStepC : public DbTransactionC {
public:
    DbStepC() { Begin(); }
};

/// The store that a new record goes into; throws when there is none.
DbStoreC& RequireStore(DbDatabaseC* job);

/// Gives the id of the new row of `object`.
unsigned InsertRecord(DbDatabaseC* job, int kind, const std::optional<StringC>& name,
                      const DbObjectC& owner = DbObjectC(), const std::string& data = {});
/// The first record with this name, 0 when there is none.
unsigned FindRecord(DbDatabaseC* job, int kind, const StringC& name);

/// 0 for a null record, and when there is no row or no value.
inline long long ReadNumber(const DbObjectC& record, std::string_view sql)
{
    return record.IsNull() ? 0 : record.GetDatabase()->GetStore().GetNumber(sql, record.GetUniqueId());
}

inline unsigned ReadId(const DbObjectC& record, std::string_view sql)
{
    return static_cast<unsigned>(ReadNumber(record, sql));
}

/// Undefined for a null record, and when there is no row or no value.
double ReadReal(const DbObjectC& record, std::string_view sql);
std::string ReadData(const DbObjectC& record);

/// Gives the number of changed rows.
template <class... ValuesT>
int WriteRecord(const DbObjectC& record, std::string_view sql, const ValuesT&... values)
{
    return RequireStore(record.GetDatabase()).Write(sql, values..., record.GetUniqueId());
}

/// Throws when the record is gone: what was measured must not vanish unnoticed.
void WriteData(const DbObjectC& record, const std::string& data);

/// Id of a record that another one refers to; 0 when it belongs to another job.
DbIdT ToId(const DbObjectC& record, const DbDatabaseC* job);

/// The record on which the codes of this technical point hang; 0 for other records.
unsigned FindCodeOwner(const DbObjectC& point);

}  // namespace ODM
