/*
 * Reduces one slope measurement to a height difference and a horizontal distance, both corrected
 * for earth curvature and refraction.
 */
#include "HRN_SightHeight.h"

#include <cmath>

namespace HRN {

SightHeightT ComputeSightHeight(double zenithAngle, double slopeDistance, double refraction)
{
    constexpr double earthRadius = 6378137.0;

    const double rise = slopeDistance * std::cos(zenithAngle);
    const double measured = std::abs(slopeDistance * std::sin(zenithAngle));
    const double distance = measured - measured * rise * (1.0 - 0.5 * refraction) / earthRadius;
    // With a horizontal distance of 100 m and a refraction of 0.13 the added term is 10000 * 0.87
    // / 12756274, about 0.7 mm.
    return {rise + distance * distance * (1.0 - refraction) / (2.0 * earthRadius), distance};
}

}  // namespace HRN
