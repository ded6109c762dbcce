/*
 * Builds an input line to suit a code attribute and converts between its variant value and what
 * the control holds. The kind of line is settled at construction; showing and reading a value then
 * branch on the input control that exists. A combo box holds text, so its selection is parsed back
 * to the attribute's type.
 */
#include "PLS_CodeAttributeCombo.h"

#include "GUI_ComboBoxCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "PLS_EventCode.h"

namespace PLS {
namespace {

using AttributeT = ODM::DbCodeAttributeDescriptorC;

// The choice list goes before the value type: a VT_Real attribute with choices becomes a combo
// box, not a number line.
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

}  // namespace

CodeAttributeCombolineC::CodeAttributeCombolineC(const ODM::DbCodeAttributeDescriptorRefC& attribute,
                                                 const ODM::DbVariantC& value)
    : ComboLineCtrlC(-1, attribute->GetName(), GetLineKind(attribute)),
      m_attribute(attribute),
      m_iValueType(attribute->GetValueType())
{
    if (GUI::ComboBoxCtrlC* box = GetComboBoxInputCtrl()) {
        // The dashes entry stands for no value, so a choice can be taken back; reading it gives
        // null.
        box->AddItem(GetVariantString(ODM::DbVariantC()));
        for (const ODM::DbVariantC& choice : attribute->GetChoices()) {
            box->AddItem(GetVariantString(choice));
        }
    } else if (GUI::EditStringCtrlC* text = GetStringInputCtrl()) {
        constexpr int longestText = 48;
        text->SetCharsCountMax(longestText);
    } else if (Has(AttributeT::CAS_HasRange)) {
        GetValueInputCtrl()->SetRangeStd(attribute->GetMinimum().GetDoubleVal(),
                                         attribute->GetMaximum().GetDoubleVal());
    }
    const bool isFixed = Has(AttributeT::CAS_Fixed);
    // A fixed attribute shows its default, whatever value the point brought along.
    ShowAttributeValue(isFixed ? attribute->GetDefaultValue() : value);
    SetEmptyAllowed(!Has(AttributeT::CAS_Mandatory));
    if (isFixed) {
        SetCtrlState(GUI::CS_FocusUnable);
    }
}

bool CodeAttributeCombolineC::ShowAttributeValue(const ODM::DbVariantC& value)
{
    if (GUI::ComboBoxCtrlC* box = GetComboBoxInputCtrl()) {
        // Selection is by text, so the value needs the same formatting as the entries: a real 2.5
        // finds "2.5".
        return box->SetSelectedStr(GetVariantString(value));
    }
    // No conversion between types here: a VT_Real value leaves a VT_Long line as it was.
    if (value.GetValueType() != m_iValueType) {
        return false;
    }
    if (m_iValueType == ODM::DbVariantC::VT_WString) {
        SetText(value.GetWStringVal());
    } else {
        SetValue(value.GetDoubleVal());
    }
    return true;
}

void CodeAttributeCombolineC::EnterValue(const ODM::DbVariantC& value)
{
    // Only a value that was really shown counts as input.
    if (ShowAttributeValue(value)) {
        SetInputChanged();
    }
}

ODM::DbVariantC CodeAttributeCombolineC::GetAttributeValue() const
{
    if (const GUI::ComboBoxCtrlC* box = GetComboBoxInputCtrl()) {
        return ParseVariant(box->GetSelectedStr(), m_iValueType);
    }
    // Tested before the number is read, so that an empty line gives null and not a number.
    if (IsEmpty()) {
        return {};
    }
    if (const GUI::EditStringCtrlC* text = GetStringInputCtrl()) {
        return text->GetString();
    }
    const double number = GetValueInputCtrl()->GetValueStd();
    return m_iValueType == ODM::DbVariantC::VT_Long ? ODM::DbVariantC(static_cast<int>(number))
                                                    : ODM::DbVariantC(number);
}

bool CodeAttributeCombolineC::IsMissing() const
{
    // Covers a mandatory combo box left on its dashes too, since that selection reads as null.
    return Has(AttributeT::CAS_Mandatory) && GetAttributeValue().IsNull();
}

}  // namespace PLS
