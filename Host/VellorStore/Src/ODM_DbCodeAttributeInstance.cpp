/*
 * Gives access to the value that one code instance has for one attribute. The pair has no record
 * of its own: the value is a field of the instance, with the attribute's record id as its key, so
 * renaming an attribute does not detach its values.
 */
#include "ODM_DbCodeAttributeInstance.h"

#include "ODM_DbCodeInstance.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbRecord.h"

namespace ODM {
namespace {

/// Of the field of the code instance that holds the value.
std::string GetKey(const DbObjectC& attribute)
{
    return std::to_string(attribute.GetUniqueId());
}

}  // namespace

DbCodeAttributeInstanceC::DbCodeAttributeInstanceC(const DbCodeInstanceC& instance,
                                                   const DbCodeAttributeDescriptorC& attribute)
    : m_instance(instance), m_attribute(attribute)
{
}

bool DbCodeAttributeInstanceC::IsInDB() const
{
    DbVariantC value;
    // Tells by the presence of the field, not by its content.
    return m_instance.GetGenericResult()->GetField(GetKey(m_attribute).c_str(), value);
}

DbVariantC DbCodeAttributeInstanceC::GetValue() const
{
    DbVariantC value;
    // The result is not looked at; the value starts out undefined, and IsInDB tells whether the
    // field is there.
    m_instance.GetGenericResult()->GetField(GetKey(m_attribute).c_str(), value);
    return value;
}

void DbCodeAttributeInstanceC::SetValue(const DbVariantC& value)
{
    m_instance.GetGenericResult()->SetField(GetKey(m_attribute).c_str(), value);
}

void DbCodeAttributeInstanceC::Delete()
{
    // The key fills the first placeholder and the instance's id the last, so the order of the
    // conditions matters.
    WriteRecord(m_instance, "DELETE FROM field WHERE key = ? AND object = ?", GetKey(m_attribute));
}

}  // namespace ODM
