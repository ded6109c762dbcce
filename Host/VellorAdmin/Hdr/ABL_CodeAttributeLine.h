#pragma once

#include "API_Export.h"
#include "GUI_ComboLineCtrl.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbVariant.h"

#include <vector>

namespace ABL {

/// Line for one attribute of a code: a choice, a text or a number, as the code list says.
class VELLOR_EXPORT CodeAttributeLineC : public GUI::ComboLineCtrlC {
public:
    /// @param value what the point has; null for a new code
    CodeAttributeLineC(const ODM::DbCodeAttributeDescriptorRefC& attribute, const ODM::DbVariantC& value);

    const ODM::DbCodeAttributeDescriptorRefC& GetAttribute() const { return m_attribute; }
    ODM::DbVariantC GetAttributeValue() const;  ///< null when empty or hidden
    /// As if the user had entered it, or taken it away; a value of another type changes nothing.
    void EnterValue(const ODM::DbVariantC& value);
    void EnterLastValue();     ///< nothing happens without one
    void EnterDefaultValue();  ///< the same

    /// Its real numbers are lengths: typed in the user's unit, and the same length in any other one. A line that has
    /// shown a length knows it.
    void SetLength() { m_bLength = true; }

    /// Some of the attribute's choices, where another attribute decides which ones; a choice that is left stays, and
    /// one that was lost comes back with them.
    void SetChoices(const std::vector<StringC>& choices);
    /// Also where the job's attribute may stay empty.
    void SetMandatory(bool mandatory);
    bool IsMissing() const { return !IsHidden() && !IsEmptyAllowed() && GetAttributeValue().IsNull(); }

private:
    bool Has(unsigned status) const { return (m_attribute->GetStatus() & status) != 0; }
    bool ShowAttributeValue(const ODM::DbVariantC& value);

    ODM::DbCodeAttributeDescriptorRefC m_attribute;
    int m_iValueType;
    bool m_bLength = false;
    StringC m_strLostChoice;  ///< empty once the user has chosen another one
};

}  // namespace ABL
