#pragma once

#include "ABL_Business.h"
#include "API_Export.h"

namespace SDI {
class PositionC;
}

namespace ABL {

/// What screens that do not measure ask the total station. Business object 6.
class VELLOR_EXPORT OptSensorHelperI : public BusinessI {
public:
    virtual bool HasFeature(int feature) = 0;
    virtual bool GetStationPosition(SDI::PositionC& position) = 0;
};

}  // namespace ABL
