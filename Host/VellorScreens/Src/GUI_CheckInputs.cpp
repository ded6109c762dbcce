#include "GUI_CheckInputs.h"

#include "API_HostTexts.h"
#include "GUI_BaseCtrl.h"
#include "GUI_BaseDialog.h"
#include "GUI_Format.h"
#include "GUI_Message.h"

namespace GUI {

StringC GetMissingText(const WidgetC& line)
{
    const auto* ctrl = dynamic_cast<const CtrlC*>(&line);
    return ctrl == nullptr || ctrl->GetLabel().IsEmpty() ? StringC(0, HT_ValueMissing)
                                                         : FormatText(0, HT_LineMissing, ctrl->GetLabel());
}

void TellMissing(WidgetC& line)
{
    line.SetFocus();  // before: the line may be gone once the message is read
    Tell(HT_ValueMissing, GetMissingText(line));
}

bool CheckInputs(BaseDialogC& dialog)
{
    constexpr int missing = 1;

    WidgetC* invalid = nullptr;
    const int result = dialog.Validate(invalid);
    if (result == missing && invalid != nullptr) {
        TellMissing(*invalid);
    } else if (invalid != nullptr) {
        invalid->SetFocus();
    }
    return result == 0;
}

bool ConfirmLeaving(const BaseDialogC& dialog, bool hasMore)
{
    constexpr int notStoredYet = 20071;

    bool isChanged = hasMore;
    for (const CtrlC* ctrl = dialog.GetFirstCtrl(); ctrl != nullptr; ctrl = dialog.GetNextCtrl(ctrl)) {
        const auto* input = dynamic_cast<const BaseCtrlC*>(ctrl);
        isChanged |= input != nullptr && input->HasOtherInput();
    }
    return !isChanged || Ask(notStoredYet, StringC(0, notStoredYet));
}

}  // namespace GUI
