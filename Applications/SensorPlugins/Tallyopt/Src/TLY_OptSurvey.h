#pragma once

#include "TBL_Measurement.h"
#include "TBL_SurveyModel.h"
#include "TLY_SensorSurvey.h"

#include <initializer_list>

namespace TLY::OPT {

/// Measures the points of items with the total station.
class OptSurveyControllerC : public SensorSurveyC<TBL::MeasurementC, TBL::SurveyModelC> {
public:
    explicit OptSurveyControllerC(InventoryModelC* model = nullptr, const ABL::AppConfigModelC* config = nullptr);

    void OnInitController() override;
    void OnActiveDialogClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;

    void UpdateDisplay(int state) override;
    bool Store() override;

private:
    enum { DLG_Mean = 2 };

    std::vector<int> GetLines() const override;
    void Run(std::initializer_list<int> steps);
};

}  // namespace TLY::OPT
