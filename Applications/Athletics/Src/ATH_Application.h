#pragma once

#include "GUI_Application.h"

namespace ATH {

/// Measures throws, jumps and crossbars, and tells the stadium.
class ApplicationC : public GUI::ApplicationC {
public:
    enum ControllerIdT { CID_MainMenuCtrl = 1, CID_ConfigCtrl = 6 };

    ApplicationC();

    void OnInitApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnApplicationClosed(int exitCode) override;
};

}  // namespace ATH
