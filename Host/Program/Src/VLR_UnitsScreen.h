#pragma once

#include "GUI_Controller.h"

namespace GUI {
class StandardDialogC;
}

namespace VLR {

/// Those of the last session.
void LoadUnits();

class UnitsControllerC : public GUI::ControllerC {
public:
    UnitsControllerC();

    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override;

private:
    void ShowFitting();

    GUI::StandardDialogC* m_pDialog;  ///< held by the controller
};

}  // namespace VLR
