#pragma once

#include "GUI_Dialog.h"
#include "GUI_FunctionKeyEvent.h"

namespace GUI {

/// The usual page: controls and keys of its own.
class VELLOR_EXPORT StandardDialogC : public DialogC, public FunctionKeyEventI {
public:
    explicit StandardDialogC(const StringC& title = StringC(), int helpId = 0, int = 0) : DialogC(title, helpId) {}
    explicit StandardDialogC(int helpId) : DialogC(StringC(), helpId) {}
};

}  // namespace GUI
