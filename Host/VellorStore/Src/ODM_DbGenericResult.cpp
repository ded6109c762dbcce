/*
 * Offers named fields to callers and leaves their storage to a field set, either in memory or in a
 * record. A copy takes its own fields in memory and is detached from any record, whereas an
 * assignment writes into whatever stands behind the target.
 */
#include "ODM_DbGenericResult.h"

#include "ODM_DbFieldSet.h"
#include "ODM_DbTransaction.h"

namespace ODM {

DbGenericResultC::DbGenericResultC(int, int) : m_pFields(std::make_shared<DbOwnFieldsC>()) {}

DbGenericResultC::DbGenericResultC(const DbObjectC& record) : m_pFields(std::make_shared<DbRecordFieldsC>(record)) {}

DbGenericResultC::DbGenericResultC(const DbGenericResultC& other) : DbGenericResultC()
{
    Add(other);
}

DbGenericResultC& DbGenericResultC::operator=(const DbGenericResultC& other)
{
    // The other one may stand for the same record.
    const DbGenericResultC copy(other);
    // Clearing and refilling belong together; Commit is reached only when every field has been
    // written.
    DbTransactionC transaction;
    transaction.Begin();
    m_pFields->Clear();
    Add(copy);
    transaction.Commit();
    return *this;
}

void DbGenericResultC::Add(const DbGenericResultC& other)
{
    for (const auto& [key, value] : other.m_pFields->GetAll()) {
        m_pFields->Set(key, value);
    }
    // A type name that is already there stays, also on assignment, since Clear does not remove it.
    if (m_pFields->GetTypeName().empty()) {
        m_pFields->SetTypeName(other.m_pFields->GetTypeName());
    }
}

DbGenericResultC::~DbGenericResultC() = default;

bool DbGenericResultC::GetField(const char* key, DbVariantC& value) const
{
    return m_pFields->Get(key, value);
}

void DbGenericResultC::SetField(const char* key, const DbVariantC& value)
{
    m_pFields->Set(key, value);
}

void DbGenericResultC::RemoveField(const char* key)
{
    m_pFields->Remove(key);
}

int DbGenericResultC::GetFieldCount() const
{
    return static_cast<int>(m_pFields->GetAll().size());
}

bool DbGenericResultC::GetField(int index, std::string& key, DbVariantC& value) const
{
    // The index is a position in the order of first writing at this moment; removing a field moves
    // the later ones down.
    const auto& fields = m_pFields->GetAll();
    if (index < 0 || index >= static_cast<int>(fields.size())) {
        return false;
    }
    std::tie(key, value) = fields[index];
    return true;
}

const char* DbGenericResultC::GetTypeName() const
{
    // The member keeps the text alive for the returned pointer, which holds until the next call.
    m_strTypeName = m_pFields->GetTypeName();
    return m_strTypeName.c_str();
}

void DbGenericResultC::SetTypeName(const char* name)
{
    m_pFields->SetTypeName(name != nullptr ? name : "");
}

void DbGenericResultC::Clear()
{
    m_pFields->Clear();
}

}  // namespace ODM
