#pragma once

#include "RCL_Double.h"

namespace WP {

/// The slope with the sign that the user chose for slopes on this side; `angle` when it is an angle from the vertical.
/// Undefined without configuration.
RCL::DoubleC GetSignedSlope(const RCL::DoubleC& slope, const RCL::DoubleC& reference, bool angle);
/// A grade angle, of whichever side, as one in [0, π/2].
RCL::DoubleC WP_GradeAbs(const RCL::DoubleC& grade);

}  // namespace WP
