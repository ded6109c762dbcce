#pragma once

#include "GUI_TabbedController.h"

namespace FWT {

/// The settings screen. Closes with EC_KEY_CONT once they are stored.
class AppConfigController : public GUI::TabbedControllerC {
public:
    void OnInitController() override;
    void OnF1Pressed() override;
};

}  // namespace FWT
