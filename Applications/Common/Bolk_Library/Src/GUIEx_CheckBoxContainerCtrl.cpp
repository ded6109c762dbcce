/*
 * A check box that governs a set of dependent controls: they show while it is ticked and visible,
 * and hide otherwise. AddToDialog walks GetFirstCtrl and GetNextCtrl to put the box and then its
 * controls into a dialog, going down into nested containers. Tick events reach UpdateCtrls through
 * the observer, while SetValue and Refresh call it directly. Controls must be handed over before
 * the box joins a dialog.
 */
#include "GUIEx_CheckBoxContainerCtrl.h"

#include "API_Assert.h"
#include "GUI_Dialog.h"

namespace GUIEx {

bool ContainerCtrl::AddToDialog(GUI::DialogC* dialog, bool group)
{
    const bool canAdd = dialog != nullptr && m_ctrl != nullptr && !m_ctrl->IsAdded();
    VERIFY(canAdd);
    if (!canAdd) {
        return false;
    }
    dialog->AddCtrl(m_ctrl);
    GUI::BaseCtrlC* last = nullptr;
    for (GUI::BaseCtrlC* ctrl = GetFirstCtrl(); ctrl != nullptr; ctrl = GetNextCtrl()) {
        VERIFY(!ctrl->IsAdded());
        // A nested container adds itself and its own controls, so the whole tree comes in with one
        // call.
        if (auto* container = dynamic_cast<ContainerCtrl*>(ctrl)) {
            container->AddToDialog(dialog, group);
        } else if (!ctrl->IsAdded()) {
            dialog->AddCtrl(ctrl);
        }
        last = ctrl;
    }
    if (group && last != nullptr) {
        dialog->Group(m_ctrl, last);
    }
    return true;
}

CheckBoxContainerCtrl::CheckBoxContainerCtrl(int id, const StringC& label, std::initializer_list<GUI::BaseCtrlC*> ctrls)
    : CheckBoxCtrlC(label), m_observer([this](int event, int parameter) { OnCtrlEvent(event, parameter); })
{
    SetId(id);
    m_ctrl = this;
    m_observer.Attach(GetSubject());
    for (GUI::BaseCtrlC* ctrl : ctrls) {
        AddCtrl(ctrl);
    }
}

GUI::BaseCtrlC* CheckBoxContainerCtrl::AddCtrl(GUI::BaseCtrlC* ctrl)
{
    VERIFY(!IsAdded());
    VERIFY(ctrl != nullptr && !ctrl->IsAdded());
    m_ctrls.push_back(ctrl);
    return ctrl;
}

GUI::BaseCtrlC* CheckBoxContainerCtrl::GetFirstCtrl()
{
    if (m_ctrls.empty()) {
        return nullptr;
    }
    // The position lives in the object, so two walks over the same container at once would disturb
    // each other.
    m_iWalk = 0;
    return m_ctrls.front();
}

GUI::BaseCtrlC* CheckBoxContainerCtrl::GetNextCtrl()
{
    const auto next = static_cast<std::size_t>(m_iWalk + 1);
    if (next >= m_ctrls.size()) {
        return nullptr;
    }
    ++m_iWalk;
    return m_ctrls[next];
}

void CheckBoxContainerCtrl::UpdateCtrls()
{
    const bool show = IsChecked() && !IsHidden();
    for (GUI::BaseCtrlC* ctrl : m_ctrls) {
        VERIFY(ctrl != nullptr);
        if (ctrl == nullptr) {
            continue;
        }
        // Show comes before the nested call because the inner container reads its own IsHidden to
        // decide for its controls.
        ctrl->Show(show);
        if (auto* container = dynamic_cast<CheckBoxContainerCtrl*>(ctrl)) {
            container->UpdateCtrls();
        }
    }
}

void CheckBoxContainerCtrl::OnCtrlEvent(int event, int)
{
    if (event == GUI::EV_Ticked) {
        UpdateCtrls();
    }
}

void CheckBoxContainerCtrl::SetValue(bool checked)
{
    CheckBoxCtrlC::SetValue(checked);
    UpdateCtrls();
}

void CheckBoxContainerCtrl::Refresh()
{
    CheckBoxCtrlC::Refresh();
    UpdateCtrls();
}

}  // namespace GUIEx
