#pragma once

#include "GUI_ComboLineCtrl.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbVariant.h"

namespace PLS {

/// Line for one attribute of a code: a choice, a text or a number, as the code list says.
class CodeAttributeCombolineC : public GUI::ComboLineCtrlC {
public:
    /// @param value what the point has; null for a new code
    CodeAttributeCombolineC(const ODM::DbCodeAttributeDescriptorRefC& attribute, const ODM::DbVariantC& value);

    const ODM::DbCodeAttributeDescriptorRefC& GetAttribute() const { return m_attribute; }
    ODM::DbVariantC GetAttributeValue() const;  ///< null when empty
    /// As if the user had entered it; a value of another type changes nothing.
    void EnterValue(const ODM::DbVariantC& value);
    bool IsMissing() const;

private:
    bool Has(unsigned status) const { return (m_attribute->GetStatus() & status) != 0; }
    bool ShowAttributeValue(const ODM::DbVariantC& value);

    ODM::DbCodeAttributeDescriptorRefC m_attribute;
    int m_iValueType;
};

}  // namespace PLS
