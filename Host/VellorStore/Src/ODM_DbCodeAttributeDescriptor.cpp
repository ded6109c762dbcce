/*
 * Describes an attribute of a code: its value type and the list of values to choose from. The list
 * is spread over numbered fields, with its length in a field of its own that GetChoices reads
 * first.
 */
#include "ODM_DbCodeAttributeDescriptor.h"

#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbRecord.h"

namespace ODM {
namespace {

constexpr char CHOICES[] = ".Choices";

std::string GetChoiceKey(int index)
{
    // Index 2 gives ".Choices2"; the bare ".Choices" is the key of the count.
    return std::string(CHOICES) + std::to_string(index);
}

}  // namespace

DbCodeAttributeDescriptorRefC DbCodeAttributeDescriptorC::Create(const DbCodeDescriptorC& code, const StringC& name,
                                                                 int valueType)
{
    DbStepC step;
    // The code is passed as owner, which is how DbCodeDescriptorC::GetAttributeDescriptors finds
    // the attribute again.
    DbCodeAttributeDescriptorRefC attribute(code.GetDatabase(),
                                            InsertRecord(code.GetDatabase(), DK_Attribute, name, code));
    attribute.SetValueType(valueType);
    step.Commit();
    return attribute;
}

std::vector<DbVariantC> DbCodeAttributeDescriptorC::GetChoices() const
{
    std::vector<DbVariantC> choices(GetUnsignedValue(CHOICES));
    for (std::size_t i = 0; i < choices.size(); ++i) {
        choices[i] = GetValue(GetChoiceKey(static_cast<int>(i)).c_str());
    }
    return choices;
}

void DbCodeAttributeDescriptorC::SetChoices(const std::vector<DbVariantC>& choices)
{
    DbStepC step;
    for (std::size_t i = 0; i < choices.size(); ++i) {
        SetValue(GetChoiceKey(static_cast<int>(i)).c_str(), choices[i]);
    }
    // The count bounds what is read: after a change from five choices to three, GetChoices stops
    // at ".Choices2", whatever the higher fields hold.
    SetValue(CHOICES, static_cast<unsigned>(choices.size()));
    step.Commit();
}

}  // namespace ODM
