/*
 * Reads and stores the code of a point and converts attribute values to text and back. A point is
 * treated as having one code, its first instance. Storing another code deletes that instance and
 * makes a new one, along with a descriptor and a group if the job has none to use, so
 * ConfirmNewCode has to be asked beforehand. The values stored are also remembered as the last
 * values of their attributes.
 */
#include "ABL_PointCode.h"

#include "API_HostTexts.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeGroup.h"

#include <cmath>
#include <limits>

namespace ABL {
namespace {

// Shown for a value that is null or of another type; ParseAttributeValue turns it back into null.
constexpr const wchar_t* NO_VALUE = L"-----";

/// The job's only group, else "Default".
ODM::DbCodeGroupRefC FindOrCreateCodeGroup(ODM::DbDatabaseC* job)
{
    const ODM::DbCodeGroupExtentC groups(job);
    if (groups.Count() == 1) {
        return groups.Query().Get();
    }
    const auto found = ODM::DbCodeGroupC::Find(job, L"Default");
    return found.IsNull() ? ODM::DbCodeGroupC::Create(job, L"Default") : found;
}

}  // namespace

ODM::DbCodeInstanceRefC GetPointCode(const ODM::DbTechnicalPointRefC& point)
{
    const auto instances = point->GetCodeInstances().Query();
    return instances.IsAtEnd() ? ODM::DbCodeInstanceRefC() : instances.Get();
}

void StorePointCode(const ODM::DbTechnicalPointRefC& point, const StringC& code, const AttributeValuesT& values)
{
    ODM::DbDatabaseC* job = point.GetDatabase();
    auto instance = GetPointCode(point);
    // With the same code the instance is kept and only its attribute values are written again.
    if (!instance.IsNull() && instance->GetCode()->GetName() != code) {
        instance->Delete();
        instance = {};
    }
    // Comes after the deletion, so that an empty code takes the code off the point.
    if (code.IsEmpty()) {
        return;
    }
    if (instance.IsNull()) {
        auto descriptor = ODM::DbCodeDescriptorC::Find(job, code);
        if (descriptor.IsNull()) {
            descriptor = ODM::DbCodeDescriptorC::Create(job, code, FindOrCreateCodeGroup(job));
        }
        instance = ODM::DbCodeInstanceC::Create(descriptor, point);
    }
    for (const auto& [attribute, value] : values) {
        instance->CreateAttributeInstance(attribute, value);
        attribute->SetLastValue(value);
        constexpr unsigned hasLastValue = ODM::DbCodeAttributeDescriptorC::CAS_HasLastValue;
        // The first argument sets the status bit and the second clears it. A null value clears it,
        // so that it is not offered later as a last value.
        attribute->SetStatus(value.IsNull() ? 0U : hasLastValue, value.IsNull() ? hasLastValue : 0U);
    }
}

bool ConfirmNewCode(ODM::DbDatabaseC* job, const StringC& code)
{
    // The question comes up only for a code that is not empty and that the job does not know.
    return code.IsEmpty() || !ODM::DbCodeDescriptorC::Find(job, code).IsNull() ||
           GUI::Ask(HT_ConfirmNewCode, GUI::FormatText(0, HT_ConfirmNewCode, code));
}

double GetAttributeNumber(const ODM::DbVariantC& value)
{
    const double number = value.GetDoubleVal();
    return value.GetUnit() == ODM::DbVariantC::VU_Length ? GUI::ToUserDistance(number) : number;
}

StringC FormatAttributeValue(const ODM::DbVariantC& value)
{
    StringC text;
    switch (value.GetValueType()) {
        case ODM::DbVariantC::VT_Long:
            text.Format(L"%d", value.GetIntVal());
            return text;
        case ODM::DbVariantC::VT_Real: {
            const bool isLength = value.GetUnit() == ODM::DbVariantC::VU_Length;
            text.Format(isLength ? L"%.4f" : L"%f", GetAttributeNumber(value));  // nobody measures finer
            const int point = text.Find(L".");
            // Drops trailing zeros but keeps one decimal, so that a real number still looks like
            // one: "1.5000" becomes "1.5" and "2.0000" becomes "2.0".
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

ODM::DbVariantC ParseAttributeValue(const StringC& text, int valueType)
{
    if (text.IsEmpty() || text == StringC(NO_VALUE)) {
        return {};
    }
    const ODM::DbVariantC typed(text);
    switch (valueType) {
        case ODM::DbVariantC::VT_Long:
            // Checked as a double before the conversion, because a number too large for an int has
            // no meaningful int value: 3000000000 gives null. The limit is the same on both sides,
            // so -2147483648 gives null too.
            return std::abs(typed.GetDoubleVal()) <= std::numeric_limits<int>::max()
                       ? ODM::DbVariantC(typed.GetIntVal())
                       : ODM::DbVariantC();
        case ODM::DbVariantC::VT_Real:
            // The number is returned as typed, without a unit and without conversion.
            return typed.GetDoubleVal();
        default:
            return typed;
    }
}

}  // namespace ABL
