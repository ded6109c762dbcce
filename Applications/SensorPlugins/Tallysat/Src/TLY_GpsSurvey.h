#pragma once

#include "TLY_GpsMeasuring.h"

namespace TLY::GPS {

/// Measures the points of items with the receiver.
class GpsSurveyControllerC : public GpsMeasuringC<SurveyControllerC> {
public:
    explicit GpsSurveyControllerC(InventoryModelC* model = nullptr, const ABL::AppConfigModelC* config = nullptr)
        : GpsMeasuringC(model, config)
    {
    }
};

}  // namespace TLY::GPS
