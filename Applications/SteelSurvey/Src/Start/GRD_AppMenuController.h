#pragma once

#include "GUI_GController.h"

namespace GRD {

/// The tasks to choose from. Closes with EC_KEY_CONT when the model has the chosen one.
class AppMenuController : public GUI::GControllerC {
public:
    enum DialogIdT { DLG_Menu = 1 };

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    void LoadTask();
    void SaveTask();
};

}  // namespace GRD
