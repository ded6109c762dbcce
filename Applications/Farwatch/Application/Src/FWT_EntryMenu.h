#pragma once

#include "GUIEx_RadioButtonMenuDialog.h"

namespace FWT {

/// What there is to do. The choice goes to the application.
class EntryMenuDlg : public GUIEx::RadioButtonMenuDialog {
public:
    enum ItemT { MI_MeasureSet = 1, MI_Upload = 5 };

    EntryMenuDlg() : RadioButtonMenuDialog(false) {}

    void OnInitDialog() override;
};

}  // namespace FWT
