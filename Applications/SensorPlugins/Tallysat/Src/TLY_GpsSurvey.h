#pragma once

#include "GBL_Measurement.h"
#include "GBL_SurveyModel.h"
#include "TLY_SensorSurvey.h"

namespace TLY::GPS {

/// Measures the points of items with the receiver.
class GpsSurveyControllerC : public SensorSurveyC<GBL::MeasurementC, GBL::SurveyModelC> {
public:
    explicit GpsSurveyControllerC(InventoryModelC* model = nullptr, const ABL::AppConfigModelC* config = nullptr);

    bool ConfirmClose(bool leaving) override;
    void OnF1Pressed() override;
    void OnSHF3Pressed() override;

    void UpdateDisplay(int state) override;
    void ReportAveraging() override { TellAveraging(); }

private:
    std::vector<int> GetLines() const override;
};

}  // namespace TLY::GPS
