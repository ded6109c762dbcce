/*
 * Replaces the code of a point together with its attribute values, and turns variants into the
 * text of choices and back. Missing code descriptors are created on the way, in a group that is
 * found or created first. The two text functions belong together: no value is written as dashes,
 * and dashes are read as null.
 */
#include "PLS_EventCode.h"

#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeGroup.h"

namespace PLS {
namespace {

constexpr const wchar_t* NO_VALUE = L"-----";

/// The job's only group, else "Default".
ODM::DbCodeGroupRefC FindOrCreateCodeGroup(ODM::DbDatabaseC* job)
{
    const ODM::DbCodeGroupExtentC groups(job);
    // With no group or several, the name decides, and a group is created only if none is called
    // "Default".
    if (groups.Count() == 1) {
        return groups.Query().Get();
    }
    const auto found = ODM::DbCodeGroupC::Find(job, L"Default");
    return found.IsNull() ? ODM::DbCodeGroupC::Create(job, L"Default") : found;
}

}  // namespace

ODM::DbCodeInstanceRefC GetCodeOf(const ODM::DbTechnicalPointRefC& point)
{
    const auto instances = point->GetCodeInstances().Query();
    return instances.IsAtEnd() ? ODM::DbCodeInstanceRefC() : instances.Get();
}

void StoreCode(const ODM::DbTechnicalPointRefC& point, const StringC& code, const AttributeValuesT& values)
{
    ODM::DbDatabaseC* job = point.GetDatabase();
    // The old code goes before the name is looked at, so an empty name ends with the point having
    // none.
    if (const auto present = GetCodeOf(point); !present.IsNull()) {
        present->Delete();
    }
    if (code.IsEmpty()) {
        return;
    }
    auto descriptor = ODM::DbCodeDescriptorC::Find(job, code);
    if (descriptor.IsNull()) {
        descriptor = ODM::DbCodeDescriptorC::Create(job, code, FindOrCreateCodeGroup(job));
    }
    const auto instance = ODM::DbCodeInstanceC::Create(descriptor, point);
    for (const auto& [attribute, value] : values) {
        instance->CreateAttributeInstance(attribute, value);
        attribute->SetLastValue(value);
        constexpr unsigned hasLastValue = ODM::DbCodeAttributeDescriptorC::CAS_HasLastValue;
        // The flag follows the value, so that a null just stored does not pass for a last value.
        attribute->SetStatus(value.IsNull() ? 0U : hasLastValue, value.IsNull() ? hasLastValue : 0U);
    }
}

StringC GetVariantString(const ODM::DbVariantC& value)
{
    StringC text;
    switch (value.GetValueType()) {
        case ODM::DbVariantC::VT_Long:
            text.Format(L"%d", value.GetIntVal());
            return text;
        case ODM::DbVariantC::VT_Real: {
            text.Format(L"%f", value.GetDoubleVal());
            // "2.500000" has 8 characters, so the point is at index 1 and zeros are cut down to 3
            // characters: "2.5". The limit keeps one decimal, so "3.000000" ends as "3.0".
            const int point = text.GetLength() - 7;  // six decimals
            while (text.GetLength() > point + 2 && text.Mid(text.GetLength() - 1) == StringC("0")) {
                text = text.Left(text.GetLength() - 1);
            }
            return text;
        }
        case ODM::DbVariantC::VT_WString:
            return value.GetWStringVal();
        default:
            return NO_VALUE;
    }
}

ODM::DbVariantC ParseVariant(const StringC& text, int valueType)
{
    // Caught before the conversion, otherwise a missing number would be converted like a text.
    if (text.IsEmpty() || text == StringC(NO_VALUE)) {
        return {};
    }
    // The variant holding the text does the conversion: "42" comes back as the integer 42 for
    // VT_Long, and stays text in the default case.
    const ODM::DbVariantC typed(text);
    switch (valueType) {
        case ODM::DbVariantC::VT_Long:
            return typed.GetIntVal();
        case ODM::DbVariantC::VT_Real:
            return typed.GetDoubleVal();
        default:
            return typed;
    }
}

}  // namespace PLS
