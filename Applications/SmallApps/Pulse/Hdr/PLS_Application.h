#pragma once

#include "GUI_Application.h"
#include "GUI_ModelHandler.h"

namespace PLS {

/// Logs the events of the GNSS receiver as points.
class PulseApplicationC : public GUI::ApplicationC, public GUI::ModelHandlerC {
public:
    PulseApplicationC();

    void OnRunApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
};

}  // namespace PLS
