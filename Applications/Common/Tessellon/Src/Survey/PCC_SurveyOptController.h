/*
 * Declares the survey with a total station, whose keys, closing and change to the results depend
 * on the measuring state. ContinueMeas() joins the measuring sequence to show a position before it
 * is stored, and ConfirmStation() takes the place of a default that accepts without asking.
 */
#pragma once

#include "ABL_SystemState.h"
#include "PCC_SensorSurveyController.h"
#include "TBL_Measurement.h"
#include "TBL_SurveyModel.h"

namespace PCC {

/// The survey with a total station.
class SurveyOptController : public SensorSurveyController<TBL::MeasurementC, TBL::SurveyModelC> {
public:
    void OnControllerClosed(int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;

    bool ConfirmStation() override;
    int GetSensorKind() const override { return ABL::SystemStateC::SK_Opt; }
    bool IsSensorAvailable() override;
    void OpenSurveyContainer() override;
    void SwitchToResults() override;

    void UpdateDisplay(int state) override;
    bool Store() override;
    bool ContinueMeas(int error, int step, int next) override;
    void OnTargetPointMeasFinished(int result) override;
};

}  // namespace PCC
