/*
 * Wraps a declarative control that shows a label and one mark, empty until the first is set.
 */
#include "ATH_MarkCtrl.h"

#include "ATH_BaseController.h"
#include "GUI_Resource.h"

namespace ATH {

MarkCtrlC::MarkCtrlC(int labelToken) : DeclarativeCtrlC(GUI::GetAppResourceUrl(APP_ID, "MarkCtrl.qml"))
{
    SetLabel(Text(labelToken));
    AddProperty(PR_Label, "label");
    AddProperty(PR_Mark, "mark");
    SetProperty(PR_Label, Text(labelToken));
    SetProperty(PR_Mark, StringC());
}

void MarkCtrlC::SetMark(const StringC& mark)
{
    // Unchanged text is not set again, which matters when a timer repeats it.
    if (GetProperty(PR_Mark).GetString() != mark) {
        SetProperty(PR_Mark, mark);
    }
}

}  // namespace ATH
