#pragma once

#include "GUI_Controller.h"

namespace GUIEx {
class RadioButtonMenuDialog;
}

namespace PWZ {

class AppModel;

/// Does the instrument look for the prisms, or does the user aim at them?
class SelectMeasureModeController : public GUI::ControllerC {
public:
    bool SetModel(GUI::ModelC* model) override;
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnActiveDialogClosed(int id, int exitCode) override;

private:
    enum ItemT { MI_Automatic = 1, MI_Manual = 2 };

    AppModel* GetAppModel() const;

    GUIEx::RadioButtonMenuDialog* m_pMenu = nullptr;  ///< held by this controller
};

}  // namespace PWZ
