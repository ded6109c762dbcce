#pragma once

#include "GUI_Controller.h"

namespace GUI {
class ComboBoxCtrlC;
}

namespace VLR {

/// Those of the last session.
void LoadUnits();

class UnitsControllerC : public GUI::ControllerC {
public:
    UnitsControllerC();

    void OnF1Pressed() override;

private:
    // Held by the dialog.
    GUI::ComboBoxCtrlC* m_pDistances;
    GUI::ComboBoxCtrlC* m_pAngles;
    GUI::ComboBoxCtrlC* m_pOrder;
};

}  // namespace VLR
