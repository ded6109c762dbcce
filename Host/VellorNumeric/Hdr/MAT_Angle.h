#pragma once

#include "API_Export.h"

namespace MAT {

/// Into [0, 2π). False, unchanged, for NaN and infinity.
VELLOR_EXPORT bool AdjustAngle(double& angle);

/// By whole turns into [low, high]; an angle within stays as it is, the limits included.
VELLOR_EXPORT bool AdjustAngle(double& angle, double low, double high);

/// first − second in (−π, π]: positive when a first bearing lies clockwise of the second.
VELLOR_EXPORT double AngleDifference(double first, double second);

/// Angles to the same target in the other face.
VELLOR_EXPORT void ConvertFace(double& hz, double& v);

}  // namespace MAT
