#pragma once

#include "DCW_SensorSurvey.h"
#include "GBL_Measurement.h"
#include "GBL_SurveyModel.h"
#include "TLY_GpsKeys.h"

namespace DCW::GPS {

/// Measures the pipeline with the receiver.
class GpsSurveyControllerC : public TLY::GpsKeysC<SensorSurveyC<GBL::MeasurementC, GBL::SurveyModelC>> {
public:
    explicit GpsSurveyControllerC(PipelineModelC* model = nullptr, const ConfigModelC* config = nullptr)
        : GpsKeysC(model, config, 3)
    {
    }
};

}  // namespace DCW::GPS
