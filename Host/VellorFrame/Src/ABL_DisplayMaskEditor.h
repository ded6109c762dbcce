#pragma once

#include "API_String.h"
#include "GUI_Controller.h"

#include <vector>

namespace GUI {
class ComboLineCtrlC;
}

namespace ABL {

/// Name and lines of a display mask.
class DisplayMaskEditorC : public GUI::ControllerC {
public:
    DisplayMaskEditorC(int mask, int key);

    void OnF1Pressed() override;

private:
    int m_iMask;
    int m_iKey;
    // Held by the dialog.
    GUI::ComboLineCtrlC* m_pName;
    std::vector<GUI::ComboLineCtrlC*> m_lines;
};

}  // namespace ABL
