#pragma once

#include <limits>

namespace GMP {

/// A missing coordinate, radius, length or residual. Ask with IsNAN, never with ==.
inline constexpr double UNDEFINED = std::numeric_limits<double>::quiet_NaN();

/// Also after negation, archives and the job database.
constexpr bool IsNAN(double value)
{
    return value != value;
}

}  // namespace GMP
