#include "MAT_Weighting.h"

#include <algorithm>
#include <cmath>

namespace MAT {

double GetDistanceSigma(double distance)
{
    return 0.001 + 1.5e-6 * distance;
}

double GetHeightSigma(double slopeDistance)
{
    return std::max(0.001, SIGMA_DIRECTION * slopeDistance);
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
