/*
 * Turns the attribute descriptors of a job code into JobAttributeT values in the same order, so
 * that the checks of code rules and data files can compare names, types, status bits, choices and
 * positions with them.
 */
#include "TLY_JobCode.h"

#include "ODM_DbCodeAttributeDescriptor.h"
#include "TLY_Model.h"

#include <algorithm>

namespace TLY {
namespace {

TYPE_AttributeValueTypeT GetType(const ODM::DbCodeAttributeDescriptorC& attribute)
{
    switch (attribute.GetValueType()) {
        case API::VT_Long:
            return AVT_Integer;
        case API::VT_Real:
            return AVT_Real;
        default:
            return AVT_Text;
    }
}

}  // namespace

bool JobAttributeT::HasChoice(const StringC& value) const
{
    return std::ranges::find(m_choices, value) != m_choices.end();
}

std::vector<JobAttributeT> ReadJobAttributes(const ODM::DbCodeDescriptorC& code)
{
    std::vector<JobAttributeT> attributes;
    for (const auto& descriptor : code.GetAttributeDescriptors()) {
        JobAttributeT attribute{descriptor.GetName(), descriptor.GetStatus(), GetType(descriptor), {}};
        // Without this status bit m_choices stays empty: HasChoice is then false for each value,
        // and the data file check judges the values by type instead.
        if ((attribute.m_uStatus & ODM::DbCodeAttributeDescriptorC::CAS_HasChoiceList) != 0) {
            std::ranges::transform(descriptor.GetChoices(), std::back_inserter(attribute.m_choices),
                                   InventoryModelC::GetVariantString);
        }
        attributes.push_back(std::move(attribute));
    }
    return attributes;
}

}  // namespace TLY
