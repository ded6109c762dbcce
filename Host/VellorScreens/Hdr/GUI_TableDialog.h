#pragma once

#include "GUI_Dialog.h"
#include "GUI_FunctionKeyEvent.h"

namespace GUI {

/// Filled by one list; works without one.
class VELLOR_EXPORT TableDialogC : public DialogC, public FunctionKeyEventI {
public:
    explicit TableDialogC(CtrlC* list = nullptr);
    explicit TableDialogC(int helpId) : DialogC(StringC(), helpId) {}
};

}  // namespace GUI
