/*
 * Brings angles in radians into a wanted range, takes differences across the zero direction and
 * changes a reading to the other telescope face.
 */
#include "MAT_Angle.h"

#include "GMAT_Constants.h"

#include <algorithm>
#include <cmath>

namespace MAT {

namespace {

constexpr double TURN = 2.0 * GMAT::PI;

}  // namespace

bool AdjustAngle(double& angle)
{
    if (!std::isfinite(angle)) {
        return false;
    }
    angle = std::fmod(angle, TURN);
    if (angle < 0.0) {
        angle += TURN;
    }
    if (angle >= TURN) {  // a hair below 0 was rounded up
        angle = 0.0;
    }
    return true;
}

bool AdjustAngle(double& angle, double low, double high)
{
    if (!std::isfinite(angle)) {
        return false;
    }
    if (angle < low || angle > high) {
        // Fewest turns that reach `low`: for −π to π, 4.0 gives ceil(−1.14) = −1 and becomes
        // −2.283. In a range shorter than a turn, the clamp puts an angle from the gap at `high`.
        const double turns = std::ceil((low - angle) / TURN);
        angle = std::clamp(angle + turns * TURN, low, high);
    }
    return true;
}

double AngleDifference(double first, double second)
{
    // The remainder lies in [−π, π]; moving −π to π leaves one value for opposite directions. 0.1
    // against 6.2 gives 0.183, not −6.1.
    const double difference = std::remainder(first - second, TURN);
    return difference <= -GMAT::PI ? GMAT::PI : difference;
}

void ConvertFace(double& hz, double& v)
{
    hz += GMAT::PI;
    AdjustAngle(hz);
    v = TURN - v;
}

}  // namespace MAT
