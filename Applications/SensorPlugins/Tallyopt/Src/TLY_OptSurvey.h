#pragma once

#include "TLY_OptMeasuring.h"

namespace TLY::OPT {

/// Measures the points of items with the total station.
class OptSurveyControllerC : public OptMeasuringC<SurveyControllerC> {
public:
    explicit OptSurveyControllerC(InventoryModelC* model = nullptr, const ABL::AppConfigModelC* config = nullptr)
        : OptMeasuringC(model, config)
    {
    }
};

}  // namespace TLY::OPT
