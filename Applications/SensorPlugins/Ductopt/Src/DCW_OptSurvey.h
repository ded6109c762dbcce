#pragma once

#include "DCW_SensorSurvey.h"
#include "TBL_Measurement.h"
#include "TBL_SurveyModel.h"
#include "TLY_OptKeys.h"

namespace DCW::OPT {

/// Measures the pipeline with the total station.
class OptSurveyControllerC : public TLY::OptKeysC<SensorSurveyC<TBL::MeasurementC, TBL::SurveyModelC>> {
public:
    explicit OptSurveyControllerC(PipelineModelC* model = nullptr, const ConfigModelC* config = nullptr)
        : OptKeysC(model, config, 2)
    {
    }
};

}  // namespace DCW::OPT
