/*
 * Edits the value of one code attribute in a line whose input control follows from the attribute:
 * a combo box for choices, else a field for a number or text. ShowAttributeValue() puts a value
 * into that control, EnterValue() also marks the line as changed, and GetAttributeValue() turns
 * the input back into a value of the attribute's type. SetChoices() can swap the list later and
 * remembers a choice that the new list lacks.
 */
#include "ABL_CodeAttributeLine.h"

#include "ABL_PointCode.h"
#include "API_Assert.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"

#include <limits>
#include <ranges>

namespace ABL {
namespace {

using AttributeT = ODM::DbCodeAttributeDescriptorC;

// A choice list outranks the value type: a whole number with choices gets a combo box, and its
// text is parsed back on reading.
int GetLineKind(const AttributeT& attribute)
{
    if ((attribute.GetStatus() & AttributeT::CAS_HasChoiceList) != 0) {
        return GUI::IC_ComboBox;
    }
    switch (attribute.GetValueType()) {
        case ODM::DbVariantC::VT_Long:
            return GUI::IC_Int;
        case ODM::DbVariantC::VT_Real:
            return GUI::IC_Float;
        default:
            return GUI::IC_String;
    }
}

// The null value comes first, as an entry like the others, so the user can choose nothing and
// SetChoices() can fall back on it by its text.
void FillChoices(GUI::ComboBoxCtrlC& box, const auto& choices)
{
    box.AddItem(FormatAttributeValue({}));
    for (const StringC& choice : choices) {
        box.AddItem(choice);
    }
}

}  // namespace

CodeAttributeLineC::CodeAttributeLineC(const ODM::DbCodeAttributeDescriptorRefC& attribute,
                                       const ODM::DbVariantC& value)
    : ComboLineCtrlC(-1, attribute->GetName(), GetLineKind(attribute)),
      m_attribute(attribute),
      m_iValueType(attribute->GetValueType())
{
    if (GUI::ComboBoxCtrlC* box = GetComboBoxInputCtrl()) {
        FillChoices(*box, attribute->GetChoices() | std::views::transform(FormatAttributeValue));
    } else if (GUI::EditStringCtrlC* text = GetStringInputCtrl()) {
        constexpr int longestText = 48;
        text->SetCharsCountMax(longestText);
    } else if (Has(AttributeT::CAS_HasRange)) {
        GetValueInputCtrl()->SetRangeStd(attribute->GetMinimum().GetDoubleVal(),
                                         attribute->GetMaximum().GetDoubleVal());
    } else if (m_iValueType == ODM::DbVariantC::VT_Long) {
        constexpr double largest = std::numeric_limits<int>::max();  // bar codes have more digits than a job keeps
        // Keeps the cast to int in GetAttributeValue() within bounds for attributes without a
        // range of their own.
        GetValueInputCtrl()->SetRangeStd(-largest, largest);
    }
    const bool isFixed = Has(AttributeT::CAS_Fixed);
    // A fixed attribute shows its default. The stored value appears only when there is no default
    // or the control can't show it, for instance because the choices lack it.
    if (!isFixed || attribute->GetDefaultValue().IsNull() || !ShowAttributeValue(attribute->GetDefaultValue())) {
        ShowAttributeValue(value);  // or the next store would lose it
    }
    SetMandatory(Has(AttributeT::CAS_Mandatory));
    if (isFixed) {
        SetCtrlState(GUI::CS_FocusUnable);
    }
}

bool CodeAttributeLineC::ShowAttributeValue(const ODM::DbVariantC& value)
{
    if (GUI::ComboBoxCtrlC* box = GetComboBoxInputCtrl()) {
        return box->SetSelectedStr(FormatAttributeValue(value));
    }
    if (value.GetValueType() != m_iValueType) {
        return false;
    }
    if (m_iValueType == ODM::DbVariantC::VT_WString) {
        SetText(value.GetWStringVal());
    } else {
        SetValue(GetAttributeNumber(value));
        // Once a length was shown the line stays one, even if a later value has no unit;
        // GetAttributeValue() then converts from the user's unit.
        m_bLength = m_bLength || value.GetUnit() == ODM::DbVariantC::VU_Length;
    }
    return true;
}

void CodeAttributeLineC::EnterValue(const ODM::DbVariantC& value)
{
    if (!ShowAttributeValue(value)) {
        // Null empties a field that can't show it. Another value that doesn't fit is ignored, and
        // neither the lost choice nor the changed mark is touched.
        if (!value.IsNull()) {
            return;
        }
        SetEmpty();
    }
    m_strLostChoice = StringC();
    SetInputChanged();
}

ODM::DbVariantC CodeAttributeLineC::GetAttributeValue() const
{
    if (IsHidden()) {
        return {};
    }
    if (const GUI::ComboBoxCtrlC* box = GetComboBoxInputCtrl()) {
        return ParseAttributeValue(box->GetSelectedStr(), m_iValueType);
    }
    // Without this an empty number field would be read as a number.
    if (IsEmpty()) {
        return {};
    }
    if (const GUI::EditStringCtrlC* text = GetStringInputCtrl()) {
        return text->GetString();
    }
    const double number = GetValueInputCtrl()->GetValueStd();
    if (m_bLength) {
        return {GUI::FromUserDistance(number), ODM::DbVariantC::VU_Length};
    }
    return m_iValueType == ODM::DbVariantC::VT_Long ? ODM::DbVariantC(static_cast<int>(number))
                                                    : ODM::DbVariantC(number);
}

void CodeAttributeLineC::EnterLastValue()
{
    if (Has(AttributeT::CAS_HasLastValue)) {
        EnterValue(m_attribute->GetLastValue());
    }
}

void CodeAttributeLineC::EnterDefaultValue()
{
    if (Has(AttributeT::CAS_HasDefault)) {
        EnterValue(m_attribute->GetDefaultValue());
    }
}

void CodeAttributeLineC::SetChoices(const std::vector<StringC>& choices)
{
    if (GUI::ComboBoxCtrlC* box = GetComboBoxInputCtrl(); VERIFY(box != nullptr)) {
        const StringC none = FormatAttributeValue({});
        // With B selected, a list of only A falls back to none and remembers B; when a later list
        // has B again, it is selected again. If the user has chosen A in between, A counts and B
        // is forgotten.
        const bool isLost = !m_strLostChoice.IsEmpty() && box->GetSelectedStr() == none;
        const StringC selected = isLost ? m_strLostChoice : box->GetSelectedStr();
        // Read before the box is cleared and refilled, since that must not count as input by the
        // user.
        const bool isChanged = IsInputChanged();
        box->Clear();
        FillChoices(*box, choices);
        m_strLostChoice = StringC();
        if (!box->SetSelectedStr(selected)) {
            box->SetSelectedStr(none);
            m_strLostChoice = selected;
        }
        SetInputChanged(isChanged);  // what the user has chosen is still to be stored
    }
}

void CodeAttributeLineC::SetMandatory(bool mandatory)
{
    SetEmptyAllowed(!mandatory);
}

}  // namespace ABL
