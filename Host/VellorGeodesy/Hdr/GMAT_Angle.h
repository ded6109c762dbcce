#pragma once

#include "API_Export.h"

namespace GMAT {

/// Not the numbers of the user's settings.
enum AngleUnitT {
    AU_User = -1,
    AU_Radians = 0,
    AU_Gon = 1,
    AU_Degrees = 2,
};

/// With AU_User in decimal degrees also for a user who reads degrees, minutes and seconds.
VELLOR_EXPORT double FromRadians(double radians, int unit = AU_User);
VELLOR_EXPORT double ToRadians(double value, int unit);

/// Sign 1 or -1, seconds below 60.
VELLOR_EXPORT void SplitAngle(double radians, int& sign, int& degrees, int& minutes, double& seconds);
VELLOR_EXPORT double JoinAngle(int sign, double degrees, double minutes, double seconds);
/// Packed: 12.3045 is 12° 30' 45".
VELLOR_EXPORT double ToSexagesimal(double radians);

/// Bearings count clockwise from north, directions anticlockwise from east. The result lies in [0, 2π). Also turns an
/// inclination into the angle from the vertical.
VELLOR_EXPORT double BearingFromDirection(double direction);
VELLOR_EXPORT double DirectionFromBearing(double bearing);

}  // namespace GMAT
