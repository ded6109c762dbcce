#pragma once

#include "API_Export.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbVariant.h"

namespace ODM {

class DbCodeInstanceC;

/// Value of one attribute of a given code. A small value like the records, though it has no number of its own.
class VELLOR_EXPORT DbCodeAttributeInstanceC {
public:
    DbCodeAttributeInstanceC() = default;
    DbCodeAttributeInstanceC(const DbCodeInstanceC& instance, const DbCodeAttributeDescriptorC& attribute);

    bool IsNull() const { return m_instance.IsNull(); }
    /// False once the value or its code instance was deleted.
    bool IsInDB() const;
    bool operator==(const DbCodeAttributeInstanceC& other) const = default;

    const DbCodeAttributeDescriptorRefC& GetDescriptor() const { return m_attribute; }
    DbVariantC GetValue() const;
    /// May be null.
    void SetValue(const DbVariantC& value);
    void Delete();

private:
    DbObjectC m_instance;
    DbCodeAttributeDescriptorRefC m_attribute;
};

class VELLOR_EXPORT DbCodeAttributeInstanceRefC : public DbCodeAttributeInstanceC {
public:
    using DbCodeAttributeInstanceC::DbCodeAttributeInstanceC;

    DbCodeAttributeInstanceC* operator->() const { return const_cast<DbCodeAttributeInstanceRefC*>(this); }
    DbCodeAttributeInstanceC& operator*() const { return const_cast<DbCodeAttributeInstanceRefC&>(*this); }
    DbCodeAttributeInstanceC* Ptr() const { return IsNull() ? nullptr : operator->(); }
};

}  // namespace ODM
