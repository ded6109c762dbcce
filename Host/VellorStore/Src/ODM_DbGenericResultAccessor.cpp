/*
 * Reads and writes fields of a result by key, with a log entry for each database error before it
 * is passed on. Attach chooses the fields and must come before the access; the constructor does it
 * once. The first write also gives the fields a type name if they have none.
 */
#include "ODM_DbGenericResultAccessor.h"

#include "API_Log.h"
#include "GMP_Undefined.h"
#include "ODM_DbError.h"
#include "ODM_DbTechnicalPoint.h"

namespace ODM {

DbGenericResultAccessorC::DbGenericResultAccessorC(DbGenericResultC* fields)
{
    Attach(fields);
}

DbGenericResultAccessorC::~DbGenericResultAccessorC() = default;

bool DbGenericResultAccessorC::Attach(DbGenericResultC* fields)
{
    // Without fields the accessor works on an empty set of its own, so reads and writes need no
    // test for null.
    m_pResult = std::make_shared<DbGenericResultC>();
    if (fields != nullptr) {
        // Shares what stands behind, so that the accessor may outlive the reference that it got the fields from.
        m_pResult->m_pFields = fields->m_pFields;
    }
    m_bNamed = false;
    // True means that there are no fields yet. For a record, keys with a dot do not count.
    return m_pResult->GetFieldCount() == 0;
}

bool DbGenericResultAccessorC::Attach(const DbObjectC& record)
{
    return Attach(record.GetGenericResult());
}

bool DbGenericResultAccessorC::GetValue(const char* key, DbVariantC& value) const
{
    try {
        return m_pResult->GetField(key, value);
    } catch (const DbErrorC& error) {
        LogError(key, error);
        throw;
    }
}

void DbGenericResultAccessorC::SetValue(const char* key, const DbVariantC& value)
{
    try {
        if (!m_bNamed) {
            const std::string name = GetAccessorName();
            if (!name.empty() && *m_pResult->GetTypeName() == '\0') {
                m_pResult->SetTypeName(name.c_str());
            }
            // Set only after the naming went through, so that a failed attempt is repeated with
            // the next write.
            m_bNamed = true;
        }
        m_pResult->SetField(key, value);
    } catch (const DbErrorC& error) {
        LogError(key, error);
        throw;
    }
}

DbVariantC DbGenericResultAccessorC::GetStored(const char* key) const
{
    DbVariantC value;
    GetValue(key, value);
    return value;
}

double DbGenericResultAccessorC::GetRealValue(const char* key) const
{
    const DbVariantC value = GetStored(key);
    // A missing field leaves the value null and so comes out as undefined, not as 0.
    return value.IsNull() ? GMP::UNDEFINED : value.GetDoubleVal();
}

DbTechnicalPointRefC DbGenericResultAccessorC::GetPointValue(const char* key) const
{
    return GetStored(key).GetPointVal();
}

void DbGenericResultAccessorC::Trace(const char* text)
{
    m_strOperation = text != nullptr ? text : "";
}

void DbGenericResultAccessorC::LogError(const char* key, const DbErrorC& error) const
{
    // Cuts the error text at 240 characters.
    API::Log(nullptr, 6, "DbError: %d - %.240s (%s, field %s)", error.GetCode(), error.what(), m_strOperation, key);
}

}  // namespace ODM
