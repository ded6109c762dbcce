#pragma once

#include "GUI_Application.h"
#include "GUI_ModelHandler.h"

namespace FSL {

/// Makes a coordinate system in which distances are those on the ground: choose a system, find the scale, name the
/// result.
class FastsoilApplicationC : public GUI::ApplicationC, public GUI::ModelHandlerC {
public:
    enum ControllerIdT { CTL_CoordSystemSelection = 1, CTL_Transformation = 2, CTL_NewCoordSystem = 3, CTL_Config = 4 };

    FastsoilApplicationC();

    void OnInitApplication() override;
    void OnSHF1Pressed() override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    std::unique_ptr<GUI::ControllerC> CreateController(int id) override;
};

}  // namespace FSL
