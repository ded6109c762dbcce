#pragma once

#include "RCL_Double.h"

namespace WP {

/// Distance, also in `second`; `first` gets the mathematical direction. Undefined arguments give undefined results.
double WP_RectToPolar(double x1, double y1, double x2, double y2, double* first, double* second);
RCL::DoubleC WP_RectToPolar(const RCL::DoubleC& x1, const RCL::DoubleC& y1, const RCL::DoubleC& x2,
                            const RCL::DoubleC& y2, RCL::DoubleC* first, RCL::DoubleC* second);

}  // namespace WP
