#pragma once

#include "TBL_Measurement.h"
#include "TBL_SurveyModel.h"
#include "TLY_OptKeys.h"
#include "TLY_SensorSurvey.h"

namespace TLY::OPT {

/// Measures the points of items with the total station.
class OptSurveyControllerC : public OptKeysC<SensorSurveyC<TBL::MeasurementC, TBL::SurveyModelC>> {
public:
    explicit OptSurveyControllerC(InventoryModelC* model = nullptr, const ABL::AppConfigModelC* config = nullptr)
        : OptKeysC(model, config, 2)
    {
    }
};

}  // namespace TLY::OPT
