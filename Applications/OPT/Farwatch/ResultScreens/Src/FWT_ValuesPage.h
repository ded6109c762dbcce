#pragma once

#include "GUI_ComboLineCtrl.h"
#include "GUI_GController.h"

namespace FWT {

struct ValueLineT {
    int m_iItem;
    StringC m_strLabel;
    int m_iKind = GUI::IC_Distance;
};

/// A page of lines that show items of the model, in groups.
class ValuesPage : public GUI::GControllerC {
public:
    ValuesPage(GUI::ModelC* model, std::initializer_list<std::initializer_list<ValueLineT>> groups);

    bool CanRun(WhereToRunFlagT) override { return true; }
};

}  // namespace FWT
