/*
 * Describes one attribute of a code as a record of the job, with its value type, limits, choices,
 * default and last value. Single values are read and written by field name through the base class,
 * while the status bits are kept in the record's flags. The two are set separately: SetMinimum
 * writes only its field, so a caller who gives a range also sets CAS_HasRange.
 */
#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"
#include "ODM_DbVariant.h"

#include <vector>

namespace ODM {

// Declared ahead because Create returns it by value, though its class can only follow the one it
// wraps.
class DbCodeAttributeDescriptorRefC;
class DbCodeDescriptorC;

/// An attribute of a code.
class VELLOR_EXPORT DbCodeAttributeDescriptorC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    // Bits that combine: a mandatory attribute with a default has 4 + 64 = 68.
    enum StatusT {
        CAS_HasChoiceList = 1,
        CAS_HasRange = 2,
        CAS_Mandatory = 4,
        CAS_Fixed = 16,  ///< to the default
        CAS_HasDefault = 64,
        CAS_HasLastValue = 128,
    };

    /// Appended to the code's attributes. Types 5 integer, 8 real, 9 text.
    static DbCodeAttributeDescriptorRefC Create(const DbCodeDescriptorC& code, const StringC& name, int valueType);

    unsigned GetStatus() const { return GetFlags(); }
    // Takes two masks, so SetStatus(CAS_HasRange, CAS_HasChoiceList) turns one bit on and the
    // other off in one call.
    void SetStatus(unsigned set, unsigned clear) { SetFlags(set, clear); }
    int GetValueType() const { return GetIntegerValue(".ValueType"); }
    // Converts none of the values already stored, such as limits or default.
    void SetValueType(int valueType) { SetValue(".ValueType", valueType); }
    std::vector<DbVariantC> GetChoices() const;
    void SetChoices(const std::vector<DbVariantC>& choices);
    DbVariantC GetMinimum() const { return GetValue(".Minimum"); }
    void SetMinimum(const DbVariantC& value) { SetValue(".Minimum", value); }
    DbVariantC GetMaximum() const { return GetValue(".Maximum"); }
    void SetMaximum(const DbVariantC& value) { SetValue(".Maximum", value); }
    DbVariantC GetDefaultValue() const { return GetValue(".DefaultValue"); }
    void SetDefaultValue(const DbVariantC& value) { SetValue(".DefaultValue", value); }
    DbVariantC GetLastValue() const { return GetValue(".LastValue"); }
    void SetLastValue(const DbVariantC& value) { SetValue(".LastValue", value); }
};

class VELLOR_EXPORT DbCodeAttributeDescriptorRefC : public DbRefT<DbCodeAttributeDescriptorC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbCodeAttributeDescriptorIteratorC : public DbIteratorT<DbCodeAttributeDescriptorRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbCodeAttributeDescriptorExtentC
    : public DbExtentT<DbCodeAttributeDescriptorRefC, DbCodeAttributeDescriptorIteratorC, DK_Attribute> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
