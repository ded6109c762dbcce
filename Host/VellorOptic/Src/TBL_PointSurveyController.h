#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"
#include "TBL_Measurement.h"
#include "TBL_PointKeys.h"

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
    void OnActiveDialogClosed(int id, int) override { m_keys.OnActiveDialogClosed(id); }

    void UpdateDisplay(int state) override;
    bool Store() override;
    void OnTargetPointMeasFinished(int result) override;

private:
    void Build();

    bool IsTrackingChosen() const;
    void KeepDistanceMode();

    PointKeysC m_keys{*this, *this};
    OBS::ObserverC m_configObserver{[this](int, int) { KeepDistanceMode(); }};
    bool m_bStored = false;  ///< by the program that runs
};

}  // namespace TBL
