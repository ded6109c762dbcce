/*
 * Declares the survey with GNSS, in which the keys, closing and storing depend on the state of the
 * occupation. TellOccupation() refuses while one runs, and AskToStore() settles a point already
 * occupied; the key handlers and ConfirmClose() share these two.
 */
#pragma once

#include "ABL_SystemState.h"
#include "GBL_Measurement.h"
#include "GBL_SurveyModel.h"
#include "PCC_SensorSurveyController.h"

namespace PCC {

/// The survey with a GNSS receiver.
class SurveyGpsController : public SensorSurveyController<GBL::MeasurementC, GBL::SurveyModelC> {
public:
    void OnInitController() override;
    void OnControllerClosed(int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnF1Pressed() override;
    void OnF4Pressed() override;
    void OnSHF3Pressed() override;

    int GetSensorKind() const override { return ABL::SystemStateC::SK_Gnss; }
    bool IsSensorAvailable() override;
    void OpenSurveyContainer() override;

    void UpdateDisplay(int state) override;
    bool Store() override;

private:
    bool TellOccupation();
    bool AskToStore();
};

}  // namespace PCC
