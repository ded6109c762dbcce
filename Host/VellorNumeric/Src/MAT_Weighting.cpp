#include "MAT_Weighting.h"

#include <algorithm>
#include <cmath>

namespace MAT {

namespace {

constexpr double SIGMA_ANGLE = 5e-6;  // radians

// Metres. An angle alone is right to 0.025 mm at 5 m: the nearest prisms would decide where the station is.
constexpr double SIGMA_CENTRING = 0.0005;

}  // namespace

double GetDirectionSigma(double distance)
{
    return std::hypot(SIGMA_ANGLE, SIGMA_CENTRING / distance);
}

double GetDistanceSigma(double distance)
{
    return 0.001 + 1.5e-6 * distance + SIGMA_CENTRING;
}

double GetHeightSigma(double slopeDistance)
{
    return std::max(0.001, SIGMA_ANGLE * slopeDistance);
}

double GetRobustWeight(double residual)
{
    constexpr double limit = 1.5;
    return std::min(1.0, limit / std::abs(residual));
}

double GetVarianceFactor(double squareSum, int redundancy)
{
    return redundancy > 0 ? std::max(1.0, squareSum / redundancy) : 1.0;
}

}  // namespace MAT
