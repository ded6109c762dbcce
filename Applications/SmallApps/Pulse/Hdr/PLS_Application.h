#pragma once

#include "GUI_Application.h"

namespace PLS {

/// Logs the events of the GNSS receiver as points.
class PulseApplicationC : public GUI::ApplicationC {
public:
    PulseApplicationC();

    void OnRunApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
};

}  // namespace PLS
