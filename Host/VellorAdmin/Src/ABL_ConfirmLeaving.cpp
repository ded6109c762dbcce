/*
 * Lets a dialog close at once if nothing in it has changed, and otherwise leaves the decision to
 * the user.
 */
#include "ABL_ConfirmLeaving.h"

#include "GUI_BaseCtrl.h"
#include "GUI_BaseDialog.h"
#include "GUI_Message.h"

namespace ABL {

bool ConfirmLeaving(const GUI::BaseDialogC& dialog, bool hasMore)
{
    constexpr int notStoredYet = 20071;

    bool isChanged = hasMore;
    for (const GUI::CtrlC* ctrl = dialog.GetFirstCtrl(); ctrl != nullptr; ctrl = dialog.GetNextCtrl(ctrl)) {
        const auto* input = dynamic_cast<const GUI::BaseCtrlC*>(ctrl);
        // Controls that are no BaseCtrlC fail the cast and count as unchanged.
        isChanged |= input != nullptr && input->IsInputChanged();
    }
    return !isChanged || GUI::Ask(notStoredYet, StringC(0, notStoredYet));
}

}  // namespace ABL
