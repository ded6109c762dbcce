#pragma once

#include "GUI_Controller.h"
#include "TBL_Measurement.h"

namespace PCC {

/// Guard of the application: the host's check of the total station, where there is one.
class MeasurementCheckController : public GUI::ControllerC, public TBL::MeasurementC {
public:
    MeasurementCheckController();

    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override { GUI::ControllerC::OnControllerClosed(exitCode); }
};

}  // namespace PCC
