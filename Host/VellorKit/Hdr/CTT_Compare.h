#pragma once

#include "API_Export.h"

namespace CTT {

// With a margin of 1e-8: above the rounding of seven-digit coordinates, far below every tolerance. False for NaN.
VELLOR_EXPORT bool IsLessEqual(double a, double b);
VELLOR_EXPORT bool IsGreaterEqual(double a, double b);

/// Differ by at most one unit of that decimal place. False for NaN.
VELLOR_EXPORT bool Equal(double a, double b, int decimals = 6);

}  // namespace CTT
