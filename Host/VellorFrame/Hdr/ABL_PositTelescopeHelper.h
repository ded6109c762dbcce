#pragma once

#include "ABL_Business.h"
#include "API_Export.h"

namespace ABL {

/// Turns the telescope for screens that do not measure. Business object 9.
class VELLOR_EXPORT PositTelescopeHelperI : public BusinessI {
public:
    /// Radians; as TPI::SensorC::Turn.
    virtual bool Position(double hz, double v, int face = 0) = 0;
};

}  // namespace ABL
