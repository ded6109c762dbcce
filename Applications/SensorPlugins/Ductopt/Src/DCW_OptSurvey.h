#pragma once

#include "DCW_SurveyController.h"
#include "TLY_OptMeasuring.h"

namespace DCW::OPT {

/// Measures the pipeline with the total station.
class OptSurveyControllerC : public TLY::OptMeasuringC<SurveyControllerC> {
public:
    explicit OptSurveyControllerC(PipelineModelC* model = nullptr, const ConfigModelC* config = nullptr)
        : OptMeasuringC(model, config)
    {
    }
};

}  // namespace DCW::OPT
