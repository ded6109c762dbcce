/*
 * Keeps the fields of a result either in memory or in the field table of a job, behind one
 * interface. A value travels as three columns, type, unit and value, and ReadValue and BindValue
 * have to agree on that order. The record variant writes straight to the store; its GetAll also
 * keeps a list that holds good while the job stays at the revision it was read at, and Get answers
 * from that list when it can.
 */
#include "ODM_DbFieldSet.h"

#include "API_Assert.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbStore.h"

namespace ODM {
namespace {

constexpr char TYPE_NAME[] = ".TypeName";
// Keys that begin with a dot are the record's own values.
constexpr char FIELDS_OF_APPLICATIONS[] = " FROM field WHERE object = ? AND substr(key, 1, 1) <> '.'";

}  // namespace

DbVariantC DbFieldSetC::ReadValue(const DbStatementC& statement, int column, DbDatabaseC* job)
{
    // The type is read first because it decides how the third column is read. What is neither real
    // nor text is taken as an integer and gets the job as well, since the number of a record
    // counts only within its job.
    DbVariantC value;
    value.m_iType = static_cast<int>(statement.GetInteger(column));
    value.m_iUnit = static_cast<int>(statement.GetInteger(column + 1));
    if (value.IsReal()) {
        value.m_dReal = statement.GetReal(column + 2);
    } else if (value.m_iType == API::VT_WString) {
        value.m_strWide = statement.GetText(column + 2);
    } else if (value.m_iType == API::VT_String) {
        value.m_strNarrow = statement.GetBytes(column + 2);
    } else {
        value.m_iInteger = statement.GetInteger(column + 2);
        value.m_pJob = job;
    }
    return value;
}

void DbFieldSetC::BindValue(DbStatementC& statement, const DbVariantC& value)
{
    // Takes three parameters in a row, so an SQL text needs its places for type, unit and value in
    // this order. A null value still stores its type and unit.
    statement.Bind(value.m_iType);
    statement.Bind(value.m_iUnit);
    if (value.IsNull()) {
        statement.Bind(nullptr);
    } else if (value.IsReal()) {
        statement.Bind(value.m_dReal);
    } else if (value.m_iType == API::VT_WString) {
        statement.Bind(value.m_strWide);
    } else if (value.m_iType == API::VT_String) {
        statement.Bind(value.m_strNarrow);
    } else {
        statement.Bind(value.m_iInteger);
    }
}

DbVariantC DbFieldSetC::MakeBytes(const std::string& bytes)
{
    // The empty text gives the value its narrow type; the bytes are then assigned whole, because a
    // C string would end at the first zero.
    DbVariantC value("");
    value.m_strNarrow = bytes;
    return value;
}

bool DbOwnFieldsC::Get(const std::string& key, DbVariantC& value) const
{
    const auto field = std::ranges::find(m_fields, key, &DbFieldsT::value_type::first);
    if (field == m_fields.end()) {
        return false;
    }
    value = field->second;
    return true;
}

void DbOwnFieldsC::Set(const std::string& key, const DbVariantC& value)
{
    // A key that exists is overwritten in place, so it keeps its position in the order of first
    // writing.
    const auto field = std::ranges::find(m_fields, key, &DbFieldsT::value_type::first);
    if (field != m_fields.end()) {
        field->second = value;
    } else {
        m_fields.emplace_back(key, value);
    }
}

void DbOwnFieldsC::Remove(const std::string& key)
{
    std::erase_if(m_fields, [&](const auto& field) { return field.first == key; });
}

bool DbRecordFieldsC::Get(const std::string& key, DbVariantC& value) const
{
    if (m_pJob == nullptr) {
        return false;
    }
    // With a current list a missing key is answered without a query. Keys with a dot must go to
    // the table even then, since GetAll leaves them out of the list.
    if (m_uRevision == m_pJob->GetRevision() && !key.starts_with('.')) {
        const auto field = std::ranges::find(m_fields, key, &DbFieldsT::value_type::first);
        if (field != m_fields.end()) {
            value = field->second;
        }
        return field != m_fields.end();
    }
    DbStatementC select(m_pJob->GetStore(), "SELECT type, unit, value FROM field WHERE object = ? AND key = ?", m_uId,
                        key);
    if (!select.Step()) {
        return false;
    }
    value = ReadValue(select, 0, m_pJob);
    return true;
}

void DbRecordFieldsC::Set(const std::string& key, const DbVariantC& value)
{
    if (m_pJob == nullptr) {
        throw DbErrorC(DbErrorC::DE_General, "no record to write " + key + " to");
    }
    // A reference into another job is stored as an empty value, because its number could hit an
    // unrelated record here.
    const bool elsewhere = !VERIFY(!RefersElsewhere(value, m_pJob));
    // A new key gets the highest number of the record plus one, and a rewritten key keeps its
    // number: with 1, 2 and 3 in use, writing the second again leaves it at 2, and a new key gets
    // 4. GetAll sorts by this number.
    m_pJob->GetStore().Write(
        "INSERT INTO field VALUES(?1, ?2, (SELECT coalesce(max(number), 0) + 1 FROM field WHERE object = ?1), ?3, ?4, "
        "?5) "
        "ON CONFLICT(object, key) DO UPDATE SET type = excluded.type, unit = excluded.unit, value = excluded.value",
        m_uId, key, elsewhere ? DbVariantC() : value);
}

void DbRecordFieldsC::Remove(const std::string& key)
{
    if (m_pJob != nullptr) {
        m_pJob->GetStore().Write("DELETE FROM field WHERE object = ? AND key = ?", m_uId, key);
    }
}

const DbFieldsT& DbRecordFieldsC::GetAll() const
{
    if (m_pJob != nullptr && m_uRevision != m_pJob->GetRevision()) {
        m_fields.clear();
        DbStatementC select(m_pJob->GetStore(),
                            std::string("SELECT key, type, unit, value") + FIELDS_OF_APPLICATIONS + " ORDER BY number",
                            m_uId);
        while (select.Step()) {
            m_fields.emplace_back(select.GetBytes(0), ReadValue(select, 1, m_pJob));
        }
        // Set last, so that a read that throws halfway does not leave a partial list marked as
        // current.
        m_uRevision = m_pJob->GetRevision();
    }
    return m_fields;
}

void DbRecordFieldsC::Clear()
{
    if (m_pJob != nullptr) {
        // The type name is stored under a key with a dot and therefore survives.
        m_pJob->GetStore().Write(std::string("DELETE") + FIELDS_OF_APPLICATIONS, m_uId);
    }
}

std::string DbRecordFieldsC::GetTypeName() const
{
    DbVariantC name;
    Get(TYPE_NAME, name);
    return name.GetStringVal();
}

void DbRecordFieldsC::SetTypeName(const std::string& name)
{
    Set(TYPE_NAME, DbVariantC(name.c_str()));
}

}  // namespace ODM
