/*
 * Builds a dialog with one line for each model item, which can't take the focus, and joins the
 * lines of each inner list into a group.
 */
#include "FWT_ValuesPage.h"

#include "API_Assert.h"
#include "GUI_StandardDialog.h"

namespace FWT {

ValuesPage::ValuesPage(GUI::ModelC* model, std::initializer_list<std::initializer_list<ValueLineT>> groups)
{
    SetModel(model);
    auto* const dialog = new GUI::StandardDialogC;
    for (const auto& group : groups) {
        for (const ValueLineT& value : group) {
            auto* const line = new GUI::ComboLineCtrlC(value.m_iItem, value.m_strLabel, value.m_iKind);
            line->SetCtrlState(GUI::CS_FocusUnable);
            dialog->AddCtrl(line);
        }
        // A group is named by its first and last item, so an inner list must hold at least one
        // value.
        VERIFY(dialog->Group(group.begin()->m_iItem, std::prev(group.end())->m_iItem));
    }
    VERIFY(AddDialog(1, dialog, true));
}

}  // namespace FWT
