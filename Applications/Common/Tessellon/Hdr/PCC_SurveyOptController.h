#pragma once

#include "PCC_SurveyController.h"
#include "TBL_Measurement.h"

namespace PCC {

/// The survey with a total station.
class SurveyOptController : public SurveyController, public TBL::MeasurementC {
public:
    SurveyOptController();

    void OnControllerClosed(int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;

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
    bool ContinueMeas(int error, int step, int next) override;
    void OnTargetPointMeasFinished(int result) override;
};

}  // namespace PCC
