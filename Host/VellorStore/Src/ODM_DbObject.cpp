/*
 * The common part of the records of a job. An object holds a job and an id, and most getters read
 * the database afresh, so that two objects with the same id agree. Names are in the object table,
 * other values in the field table under their key, and flags in one of three places depending on
 * the record. References are ids stored as field values.
 */
#include "ODM_DbObject.h"

#include "GMP_Undefined.h"
#include "ODM_DbFieldSet.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbRecord.h"

namespace ODM {

bool DbObjectC::IsInDB() const
{
    // Differs from IsNull: an object can hold the id of a record that was deleted in the meantime.
    return ReadNumber(*this, "SELECT 1 FROM object WHERE id = ?") != 0;
}

StringC DbObjectC::GetName() const
{
    // The name is empty for a null object as well as for a record that is gone.
    if (!IsNull()) {
        DbStatementC select(m_pJob->GetStore(), "SELECT name FROM object WHERE id = ?", m_uId);
        if (select.Step()) {
            return select.GetText(0);
        }
    }
    return {};
}

void DbObjectC::SetName(const StringC& name)
{
    WriteRecord(*this, "UPDATE object SET name = ? WHERE id = ?", name);
}

unsigned DbObjectC::GetFlags() const
{
    // The id is used three times but bound once, as ?1. The tables of points and results come
    // first, the field is for whatever has no row in them.
    return ReadId(*this,
                  "SELECT coalesce((SELECT flags FROM technical_point WHERE id = ?1),"
                  " (SELECT flags FROM point_result WHERE id = ?1),"
                  " (SELECT value FROM field WHERE object = ?1 AND key = '.Flags'))");
}

void DbObjectC::SetFlags(unsigned set, unsigned clear)
{
    // Set wins over clear for a bit that is in both. Flags 5 with set 2 and clear 4 give 3.
    const unsigned flags = (GetFlags() & ~clear) | set;
    // WriteRecord gives the number of rows changed. The places are tried in the order in which
    // GetFlags reads them, and the field is written only if neither table has a row for the id;
    // otherwise GetFlags would not see it.
    if (WriteRecord(*this, "UPDATE technical_point SET flags = ? WHERE id = ?", flags) == 0 &&
        WriteRecord(*this, "UPDATE point_result SET flags = ? WHERE id = ?", flags) == 0) {
        SetValue(".Flags", flags);
    }
}

DbGenericResultC* DbObjectC::GetGenericResult() const
{
    // Made on the first call and then kept. The object owns the result, so callers must not delete
    // it.
    if (m_pFields == nullptr) {
        m_pFields = std::make_shared<DbGenericResultC>(*this);
    }
    return m_pFields.get();
}

void DbObjectC::SetGenericResult(const DbGenericResultC& fields)
{
    DbStepC step;
    GetGenericResult()->Add(fields);
    step.Commit();
}

void DbObjectC::Delete()
{
    // Names just the record itself. A class with records that depend on it, such as DbImgImageC,
    // removes those before it calls this.
    WriteRecord(*this, "DELETE FROM object WHERE id = ?");
}

DbVariantC DbObjectC::GetValue(const char* key) const
{
    DbVariantC value;
    DbRecordFieldsC(*this).Get(key, value);
    return value;
}

void DbObjectC::SetValue(const char* key, const DbVariantC& value)
{
    DbRecordFieldsC(*this).Set(key, value);
}

double DbObjectC::GetRealValue(const char* key) const
{
    const DbVariantC value = GetValue(key);
    // A missing value is UNDEFINED rather than 0, which could be a real measure.
    return value.IsNull() ? GMP::UNDEFINED : value.GetDoubleVal();
}

unsigned DbObjectC::GetReference(const char* key) const
{
    // The join drops ids whose record no longer exists, so a dangling reference gives 0, as does a
    // missing field.
    return IsNull() ? 0
                    : static_cast<unsigned>(m_pJob->GetStore().GetNumber(
                          "SELECT o.id FROM field f JOIN object o ON o.id = f.value WHERE f.object = ? AND f.key = ?",
                          m_uId, key));
}

void DbObjectC::SetReference(const char* key, const DbObjectC& record, int type)
{
    // A null record is stored as an empty value. The type is kept along with the id, and
    // DbImgImageInstanceC relies on it to tell points from features.
    SetValue(key, record.IsNull() ? DbVariantC() : DbVariantC(type, 0, record));
}

}  // namespace ODM
