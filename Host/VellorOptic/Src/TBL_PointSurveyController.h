#pragma once

#include "GUI_Controller.h"
#include "TBL_Measurement.h"

#include <initializer_list>

namespace TBL {

/// The point survey of the host: measures points under an application record of its own, unless one was set.
class PointSurveyControllerC : public GUI::ControllerC, public MeasurementC {
public:
    PointSurveyControllerC();

    bool SetModel(GUI::ModelC* model) override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnSHF5Pressed() override;
    void OnActiveDialogClosed(int id, int exitCode) override;

    void UpdateDisplay(int state) override;
    bool Store() override;
    void OnTargetPointMeasFinished(int result) override;

private:
    void Build();
    void Run(std::initializer_list<int> steps);

    bool m_bStored = false;  ///< by the program that runs
};

}  // namespace TBL
