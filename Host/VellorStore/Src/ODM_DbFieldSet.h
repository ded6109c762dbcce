#pragma once

#include "ODM_DbObject.h"
#include "ODM_DbVariant.h"

#include <string>
#include <utility>
#include <vector>

namespace ODM {

class DbStatementC;

using DbFieldsT = std::vector<std::pair<std::string, DbVariantC>>;

/// Where the fields of a DbGenericResultC are.
class DbFieldSetC {
public:
    virtual ~DbFieldSetC() = default;

    virtual bool Get(const std::string& key, DbVariantC& value) const = 0;
    virtual void Set(const std::string& key, const DbVariantC& value) = 0;
    virtual void Remove(const std::string& key) = 0;
    /// In the order of first writing.
    virtual const DbFieldsT& GetAll() const = 0;
    virtual void Clear() = 0;
    virtual std::string GetTypeName() const = 0;
    virtual void SetTypeName(const std::string& name) = 0;

    /// The columns type, unit and value of a field, from this column of a statement on.
    static DbVariantC ReadValue(const DbStatementC& statement, int column, DbDatabaseC* job);
    static void BindValue(DbStatementC& statement, const DbVariantC& value);
    /// Packed data as a value: a narrow text that may hold zeros.
    static DbVariantC MakeBytes(const std::string& bytes);
    static const std::string& GetBytes(const DbVariantC& value) { return value.m_strNarrow; }
    static DbVariantC MakeReference(int type, const DbObjectC& record) { return DbVariantC(type, 0, record); }
    /// Numbers of records mean nothing in another job.
    static bool RefersElsewhere(const DbVariantC& value, const DbDatabaseC* job)
    {
        return value.m_iType >= API::VT_Point && value.m_iInteger != 0 && value.m_pJob != job;
    }
};

/// Fields that belong to nobody.
class DbOwnFieldsC : public DbFieldSetC {
public:
    bool Get(const std::string& key, DbVariantC& value) const override;
    void Set(const std::string& key, const DbVariantC& value) override;
    void Remove(const std::string& key) override;
    const DbFieldsT& GetAll() const override { return m_fields; }
    void Clear() override { m_fields.clear(); }
    std::string GetTypeName() const override { return m_strTypeName; }
    void SetTypeName(const std::string& name) override { m_strTypeName = name; }

private:
    DbFieldsT m_fields;
    std::string m_strTypeName;
};

/// Fields of a record, always read and written in the job.
class DbRecordFieldsC : public DbFieldSetC {
public:
    explicit DbRecordFieldsC(const DbObjectC& record) : m_pJob(record.GetDatabase()), m_uId(record.GetUniqueId()) {}

    bool Get(const std::string& key, DbVariantC& value) const override;
    void Set(const std::string& key, const DbVariantC& value) override;
    void Remove(const std::string& key) override;
    const DbFieldsT& GetAll() const override;
    void Clear() override;
    std::string GetTypeName() const override;
    void SetTypeName(const std::string& name) override;

private:
    DbDatabaseC* m_pJob;
    unsigned m_uId;
    mutable DbFieldsT m_fields;  ///< as they were read at this revision of the job
    mutable unsigned m_uRevision = 0;
};

}  // namespace ODM
