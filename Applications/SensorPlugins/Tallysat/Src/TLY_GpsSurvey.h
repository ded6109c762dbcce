#pragma once

#include "GBL_Measurement.h"
#include "GBL_SurveyModel.h"
#include "TLY_GpsKeys.h"
#include "TLY_SensorSurvey.h"

namespace TLY::GPS {

/// Measures the points of items with the receiver.
class GpsSurveyControllerC : public GpsKeysC<SensorSurveyC<GBL::MeasurementC, GBL::SurveyModelC>> {
public:
    explicit GpsSurveyControllerC(InventoryModelC* model = nullptr, const ABL::AppConfigModelC* config = nullptr)
        : GpsKeysC(model, config, 3)
    {
    }
};

}  // namespace TLY::GPS
