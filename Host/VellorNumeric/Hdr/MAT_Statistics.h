#pragma once

#include "API_Export.h"

namespace MAT {

/// Mean with the standard deviations of itself and of a single value of weight 1; both 0 for one value. 0, or 2 for
/// no values.
VELLOR_EXPORT int WeightedMean(int n, const double* values, const double* weights, const double* errors, double& mean,
                               double& sdMean, double& sdSingle, double* = nullptr, double* = nullptr);

}  // namespace MAT
