#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbKind.h"
#include "ODM_DbVariant.h"

#include <memory>
#include <string>

namespace ODM {

class DbDatabaseC;
class DbGenericResultC;

/// Base of all records: a job and a number, nothing more. Getters read the job, setters write at once, so every copy
/// is current as long as the job is open.
class VELLOR_EXPORT DbObjectC {
public:
    DbObjectC() = default;
    DbObjectC(DbDatabaseC* job, unsigned id) : m_pJob(id != 0 ? job : nullptr), m_uId(job != nullptr ? id : 0) {}
    DbObjectC(const DbObjectC&) = default;
    DbObjectC& operator=(const DbObjectC&) = default;
    virtual ~DbObjectC() = default;

    bool IsNull() const { return m_uId == 0; }
    /// False once the record was deleted or its creation undone.
    bool IsInDB() const;
    /// Stable for the life of the job, never used twice; 0 for null.
    unsigned GetUniqueId() const { return m_uId; }
    DbDatabaseC* GetDatabase() const { return m_pJob; }
    /// Same job, same record.
    bool operator==(const DbObjectC& other) const { return m_uId == other.m_uId && m_pJob == other.m_pJob; }

    virtual StringC GetName() const;
    virtual void SetName(const StringC& name);

    unsigned GetFlags() const;
    void SetFlags(unsigned set, unsigned clear = 0);

    /// The record's fields; never null, valid as long as this object stands for the same record.
    DbGenericResultC* GetGenericResult() const;
    /// Writes these fields, the others stay.
    void SetGenericResult(const DbGenericResultC& fields);

    /// Nothing to do: everything is written at once.
    virtual void Update() {}
    /// With all that it owns.
    virtual void Delete();

protected:
    /// Values that have no column of their own are fields whose key begins with a dot.
    DbVariantC GetValue(const char* key) const;
    void SetValue(const char* key, const DbVariantC& value);
    StringC GetTextValue(const char* key) const { return GetValue(key).GetWStringVal(); }
    std::string GetNarrowValue(const char* key) const { return GetValue(key).GetStringVal(); }
    int GetIntegerValue(const char* key) const { return GetValue(key).GetIntVal(); }
    unsigned GetUnsignedValue(const char* key) const { return GetValue(key).GetUIntVal(); }
    /// Undefined when it was never written.
    double GetRealValue(const char* key) const;
    /// Id of another record of this job; 0 when it is gone.
    unsigned GetReference(const char* key) const;
    void SetReference(const char* key, const DbObjectC& record, int type = API::VT_Application);

private:
    DbDatabaseC* m_pJob = nullptr;
    unsigned m_uId = 0;
    mutable std::shared_ptr<DbGenericResultC> m_pFields;
};

/// A reference is the record itself, with the way to write that callers are used to.
template <class RecordT>
class DbRefT : public RecordT {
public:
    using RecordT::RecordT;
    DbRefT() = default;
    DbRefT(const RecordT& record) : RecordT(record) {}

    RecordT* operator->() const { return const_cast<DbRefT*>(this); }
    RecordT& operator*() const { return const_cast<DbRefT&>(*this); }
    /// Null only for a null reference.
    RecordT* Ptr() const { return this->IsNull() ? nullptr : const_cast<DbRefT*>(this); }
};

}  // namespace ODM
