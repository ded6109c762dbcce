#pragma once

#include "GMAT_Vector.h"

namespace GMAT {

inline constexpr double PI = 3.141592653589793;

/// These digits alone make the value that settings hold; for nothing else.
inline constexpr double M_TO_USFOOT = 3.28083333333;

}  // namespace GMAT
