#pragma once

#include "GUI_DeclarativeCtrl.h"

namespace ATH {

/// One number, large enough to be read at arm's length in the sun.
class MarkCtrlC : public GUI::DeclarativeCtrlC {
public:
    enum PropertyT { PR_Label = 1, PR_Mark = 2 };

    explicit MarkCtrlC(int labelToken);

    /// Cut to these decimals; empty without a mark above 0.
    void SetMark(double mark, int decimals);
};

}  // namespace ATH
