#pragma once

namespace MAT {

constexpr double SIGMA_POINT = 0.002;  ///< metres, each coordinate

/// Of an observation to a known point, with what the point itself and the prism on it are off.
double GetDirectionSigma(double distance);
double GetDistanceSigma(double distance);

double GetHeightSigma(double slopeDistance);

/// Huber's weight, between 0 and 1, for a residual in units of its standard deviation.
double GetRobustWeight(double residual);

/// An observation whose robust weight ends below this is rejected.
constexpr double REJECTED_WEIGHT = 0.25;

/// What the variances are multiplied by. Never less than 1: a fit that happens to be perfect proves nothing.
double GetVarianceFactor(double squareSum, int redundancy);

}  // namespace MAT
