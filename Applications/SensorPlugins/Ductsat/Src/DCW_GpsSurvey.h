#pragma once

#include "DCW_SurveyController.h"
#include "TLY_GpsMeasuring.h"

namespace DCW::GPS {

/// Measures the pipeline with the receiver.
class GpsSurveyControllerC : public TLY::GpsMeasuringC<SurveyControllerC> {
public:
    explicit GpsSurveyControllerC(PipelineModelC* model = nullptr, const ConfigModelC* config = nullptr)
        : GpsMeasuringC(model, config)
    {
    }
};

}  // namespace DCW::GPS
