#pragma once

#include "GBL_Measurement.h"
#include "PCC_SurveyController.h"

namespace PCC {

/// The survey with a GNSS receiver.
class SurveyGpsController : public SurveyController, public GBL::MeasurementC {
public:
    SurveyGpsController();

    void OnInitController() override;
    void OnControllerClosed(int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnF1Pressed() override;
    void OnSHF3Pressed() override;

    bool IsSensorAvailable() override;
    GUI::ControllerC* CreateMeasStart() override;
    void ActivateMeasurement() override;
    void PrepareMeasurement() override;
    void OpenSurveyContainer() override;
    void RefreshMeasurementKeys() override;
    ABL::SurveyModelC* GetSurveyModel() override;
    void SwitchToResults() override;

    void UpdateDisplay(int state) override;
    bool Store() override;
};

}  // namespace PCC
