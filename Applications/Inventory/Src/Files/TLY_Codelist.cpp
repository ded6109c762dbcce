/*
 * Keeps codes, their attributes and the rules of these in the order in which they were added, and
 * finds them by a linear search for the name. Adding does not check for duplicates; searches and
 * RemoveAttribute take the first match. Pointers handed out lead into the lists and must not be
 * kept across changes to them.
 */
#include "TLY_Codelist.h"

#include <algorithm>

namespace TLY {

void AttributeRuleC::AddValue(const StringC& value)
{
    // Empty values are dropped without notice, so a rule can hold fewer values than were added.
    if (!value.IsEmpty()) {
        m_values.push_back(value);
    }
}

bool AttributeRuleC::HasValue(const StringC& value) const
{
    return std::ranges::find(m_values, value) != m_values.end();
}

void AttributeC::AddAttributeParentCondition(const AttributeParentConditionC& condition)
{
    m_parentConditions.push_back(condition);
}

void AttributeC::AddAttributeChoiceListFilter(const AttributeChoiceListFilterC& filter)
{
    m_choiceListFilters.push_back(filter);
}

const AttributeC* CodeC::FindAttribute(const StringC& name) const
{
    const auto found = std::ranges::find(m_attributes, name, &AttributeC::GetName);
    return found != m_attributes.end() ? &*found : nullptr;
}

void CodeC::AddAttribute(const AttributeC& attribute)
{
    m_attributes.push_back(attribute);
}

bool CodeC::RemoveAttribute(const StringC& name)
{
    // Only the first attribute of that name goes; the others keep their order.
    const auto found = std::ranges::find(m_attributes, name, &AttributeC::GetName);
    if (found == m_attributes.end()) {
        return false;
    }
    m_attributes.erase(found);
    return true;
}

const CodeC* CodelistC::FindCode(const StringC& name) const
{
    const auto found = std::ranges::find(m_codes, name, &CodeC::GetName);
    return found != m_codes.end() ? &*found : nullptr;
}

const CodeC& CodelistC::AddCode(const CodeC& code)
{
    // The list stores a copy, and the reference returned is to that copy, not to the argument.
    return m_codes.emplace_back(code);
}

}  // namespace TLY
