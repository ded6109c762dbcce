#pragma once

#include "GUI_DeclarativeCtrl.h"

namespace ATH {

/// One number, large enough to be read at arm's length in the sun.
class MarkCtrlC : public GUI::DeclarativeCtrlC {
public:
    enum PropertyT { PR_Label = 1, PR_Mark = 2 };

    explicit MarkCtrlC(int labelToken);

    void SetMark(const StringC& mark);
};

}  // namespace ATH
