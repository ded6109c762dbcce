#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <deque>
#include <vector>

namespace TLY {

/// Values that an attribute may have or that decide about it, tied to another attribute of the same code, its parent.
class VELLOR_EXPORT AttributeRuleC {
public:
    StringC GetParentAttributeName() const { return m_strParentAttributeName; }
    void SetParentAttributeName(const StringC& name) { m_strParentAttributeName = name; }

    void AddValue(const StringC& value);  ///< not an empty one
    const std::vector<StringC>& GetValues() const { return m_values; }
    bool HasValue(const StringC& value) const;

private:
    StringC m_strParentAttributeName;
    std::vector<StringC> m_values;
};

/// The attribute applies only while the parent has one of the values.
class VELLOR_EXPORT AttributeParentConditionC : public AttributeRuleC {};

/// While the parent has this value, the attribute has to have one of the values.
class VELLOR_EXPORT AttributeChoiceListFilterC : public AttributeRuleC {
public:
    StringC GetParentAttributeValue() const { return m_strParentAttributeValue; }
    void SetParentAttributeValue(const StringC& value) { m_strParentAttributeValue = value; }

private:
    StringC m_strParentAttributeValue;
};

enum TYPE_AttributeValueTypeT { AVT_None = 0, AVT_Integer = 1, AVT_Real = 2, AVT_Text = 3 };

class VELLOR_EXPORT AttributeC {
public:
    explicit AttributeC(const StringC& name = StringC(), TYPE_AttributeValueTypeT type = AVT_None)
        : m_strName(name), m_eValueType(type)
    {
    }

    StringC GetName() const { return m_strName; }
    void SetName(const StringC& name) { m_strName = name; }
    bool IsMandatory() const { return m_bMandatory; }
    void SetMandatory(bool mandatory) { m_bMandatory = mandatory; }
    TYPE_AttributeValueTypeT GetValueType() const { return m_eValueType; }
    void SetValueType(TYPE_AttributeValueTypeT type) { m_eValueType = type; }

    const std::vector<AttributeParentConditionC>& GetParentConditions() const { return m_parentConditions; }
    void AddAttributeParentCondition(const AttributeParentConditionC& condition);
    const std::vector<AttributeChoiceListFilterC>& GetChoiceListFilters() const { return m_choiceListFilters; }
    void AddAttributeChoiceListFilter(const AttributeChoiceListFilterC& filter);

private:
    StringC m_strName;
    bool m_bMandatory = false;
    TYPE_AttributeValueTypeT m_eValueType;
    std::vector<AttributeParentConditionC> m_parentConditions;  ///< all have to hold
    std::vector<AttributeChoiceListFilterC> m_choiceListFilters;
};

// Names are compared exactly. One that is there twice stays twice, and the first is found. What was found stays in its
// place while others are added, not while one is removed.

class VELLOR_EXPORT CodeC {
public:
    explicit CodeC(const StringC& name = StringC()) : m_strName(name) {}

    StringC GetName() const { return m_strName; }
    void SetName(const StringC& name) { m_strName = name; }

    const std::deque<AttributeC>& GetAttributes() const { return m_attributes; }
    const AttributeC* FindAttribute(const StringC& name) const;  ///< null when there is none
    void AddAttribute(const AttributeC& attribute);
    bool RemoveAttribute(const StringC& name);  ///< the first of this name; false when there is none
    void Reset() { *this = CodeC(); }

private:
    StringC m_strName;
    std::deque<AttributeC> m_attributes;
};

/// The codes that items can have, with their attributes and the rules for them.
class VELLOR_EXPORT CodelistC {
public:
    const std::deque<CodeC>& GetCodes() const { return m_codes; }
    const CodeC* FindCode(const StringC& name) const;  ///< null when there is none
    const CodeC& AddCode(const CodeC& code);           ///< the one in the list
    void Clear() { m_codes.clear(); }

private:
    std::deque<CodeC> m_codes;
};

}  // namespace TLY
