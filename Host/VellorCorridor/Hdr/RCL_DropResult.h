#pragma once

#include "RCL_Double.h"

namespace RCL {

/// What lies under or over a point on a terrain model.
struct DropResultC {
    DoubleC height;
    DoubleC fallDirection;  ///< bearing of steepest descent
    DoubleC fallRatio;      ///< height over distance
};

}  // namespace RCL
