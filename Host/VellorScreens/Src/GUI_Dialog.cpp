/*
 * Passes the calls that arrange a dialog's controls on to its CtrlListC, which keeps order, blocks
 * and layout. Results come back unchanged, so false means that the list refused.
 */
#include "GUI_Dialog.h"

#include "GUI_CtrlList.h"
#include "GUI_TableDialog.h"

namespace GUI {

DialogC::DialogC(const StringC& title, int helpId, int)
{
    SetTitle(title);
    SetHelpId(helpId);
}

DialogC::~DialogC() = default;

bool DialogC::AddCtrl(CtrlC* ctrl, int id)
{
    return GetCtrlList().Add(ctrl, id);
}

bool DialogC::InsertBeforeCtrl(CtrlC* existing, CtrlC* ctrl)
{
    return GetCtrlList().InsertBefore(existing, ctrl);
}

bool DialogC::ReplaceCtrl(CtrlC* old, CtrlC* ctrl)
{
    return GetCtrlList().Replace(old, ctrl);
}

bool DialogC::RemoveCtrl(CtrlC* ctrl)
{
    return GetCtrlList().Remove(ctrl);
}

void DialogC::RemoveAllCtrls()
{
    GetCtrlList().RemoveAll();
}

bool DialogC::Group(CtrlC* first, CtrlC* last)
{
    return GetCtrlList().Group(first, last);
}

bool DialogC::Group(int firstId, int lastId)
{
    CtrlC* first = GetCtrlList().Find(firstId);
    CtrlC* last = GetCtrlList().Find(lastId);
    // Both ids must be found. Passing a null on would make a block of the one control instead of
    // failing.
    return first != nullptr && last != nullptr && Group(first, last);
}

void DialogC::SetLayout(LayoutC* layout)
{
    GetCtrlList().SetLayout(layout);
}

TableDialogC::TableDialogC(CtrlC* list)
{
    // Without a list the dialog starts empty.
    if (list != nullptr) {
        AddCtrl(list);
    }
}

}  // namespace GUI
