#pragma once

#include "API_Export.h"
#include "ODM_DbVariant.h"

#include <memory>
#include <string>

namespace ODM {

class DbFieldSetC;
class DbObjectC;

/// Typed fields by key, either those of a record or a set made by hand, which belongs to nobody until it is given to a
/// record. A copy is always such a set of its own.
class VELLOR_EXPORT DbGenericResultC {
public:
    DbGenericResultC(int = 0, int = 15000);
    /// The fields of a record, read and written in the job.
    explicit DbGenericResultC(const DbObjectC& record);
    DbGenericResultC(const DbGenericResultC& other);
    DbGenericResultC& operator=(const DbGenericResultC& other);
    ~DbGenericResultC();

    /// False, and the value unchanged, for a key that was never written.
    bool GetField(const char* key, DbVariantC& value) const;
    /// New at the end, or replaced in its place.
    void SetField(const char* key, const DbVariantC& value);
    void RemoveField(const char* key);
    int GetFieldCount() const;
    /// In the order of first writing.
    bool GetField(int index, std::string& key, DbVariantC& value) const;

    /// Name of the accessor that wrote first; valid until the next call.
    const char* GetTypeName() const;
    void SetTypeName(const char* name);

    void Clear();

private:
    friend class DbGenericResultAccessorC;
    friend class DbObjectC;

    /// Writes these fields, the others stay.
    void Add(const DbGenericResultC& other);

    std::shared_ptr<DbFieldSetC> m_pFields;
    mutable std::string m_strTypeName;
};

}  // namespace ODM
