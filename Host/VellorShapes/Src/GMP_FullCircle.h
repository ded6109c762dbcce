#pragma once

#include "GMAT_Constants.h"

#include <cmath>

namespace GMP {

/// The same angle in [0, 2π).
inline double ToFullCircle(double angle)
{
    constexpr double circle = 2.0 * GMAT::PI;
    const double positive = std::fmod(angle, circle);
    // A hair below 0 would be rounded up to the full circle.
    return positive >= 0.0 ? positive : positive + circle < circle ? positive + circle : 0.0;
}

}  // namespace GMP
