#include "QKP_ConfigPage.h"

#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"

namespace QKP {

void ValuePageC::RefreshControls()
{
    if (!std::exchange(m_bShown, true)) {
        ShowValues();
    }
    ApplyConditions();
    StandardDialogC::RefreshControls();
}

void ValuePageC::ShowValues()
{
    for (const ValueT& value : m_values) {
        value.m_show();
    }
}

void ValuePageC::OnDialogClosed(int exitCode)
{
    m_bShown = false;
    StandardDialogC::OnDialogClosed(exitCode);
}

void ValuePageC::UpdateData()
{
    for (const ValueT& value : m_values) {
        value.m_store();
    }
}

GUI::CheckBoxCtrlC* ValuePageC::AddCheckBox(TextT label, GetterT<bool> get, SetterT<bool> set)
{
    auto* const box = new GUI::CheckBoxCtrlC(Text(label));
    AddCtrl(box);
    m_changes.Attach(box->GetSubject());
    m_values.push_back({[=] { box->SetValue(get()); }, [=] { set(box->IsChecked()); }});
    return box;
}

GUI::ComboLineCtrlC* ValuePageC::AddDistance(TextT label, double least, double most, GetterT<double> get,
                                             SetterT<double> set)
{
    auto* const line = new GUI::ComboLineCtrlC(-1, Text(label), GUI::IC_Distance);
    AddCtrl(line);
    line->GetDistanceInputCtrl()->SetRangeStd(least, most);
    m_values.push_back({[=] { line->SetValue(get()); }, [=] { set(line->GetDistanceInputCtrl()->GetValueStd()); }});
    return line;
}

GUI::ComboLineCtrlC* ValuePageC::AddText(TextT label, int longest, GetterT<StringC> get, SetterT<StringC> set)
{
    auto* const line = new GUI::ComboLineCtrlC(-1, Text(label), GUI::IC_String);
    AddCtrl(line);
    line->GetStringInputCtrl()->SetCharsCountMax(longest);
    line->SetEmptyAllowed(true);
    m_values.push_back({[=] { line->SetText(get()); }, [=] { set(line->GetStringInputCtrl()->GetString()); }});
    return line;
}

GUI::ComboLineCtrlC* ValuePageC::AddChoice(TextT label, ChoicesT choices, GetterT<int> get, SetterT<int> set)
{
    auto* const line = new GUI::ComboLineCtrlC(-1, Text(label), GUI::IC_ComboBox);
    AddCtrl(line);
    for (const auto& [text, value] : choices) {
        line->GetComboBoxInputCtrl()->AddItem(Text(text), value);
    }
    m_changes.Attach(line->GetSubject());
    m_values.push_back({[=] { line->GetComboBoxInputCtrl()->SetSelectedId(get()); },
                        [=] { set(line->GetComboBoxInputCtrl()->GetSelectedId()); }});
    return line;
}

void ValuePageC::EnableWhile(GUI::BaseCtrlC* ctrl, std::function<bool()> condition)
{
    m_conditions.push_back({ctrl, std::move(condition)});
}

void ValuePageC::ApplyConditions()
{
    for (const ConditionT& condition : m_conditions) {
        condition.m_pCtrl->SetCtrlState(condition.m_holds() ? GUI::CS_ReadWrite : GUI::CS_Disabled);
    }
}

}  // namespace QKP
