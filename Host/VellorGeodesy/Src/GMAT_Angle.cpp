/*
 * Converts angles between radians and other units, cuts them into sign, degrees, minutes and
 * seconds, and turns directions into bearings. Radians are the common form, and each conversion
 * scales by the size of the full circle in the other unit. A unit not named in the first switch
 * takes its circle from the user's settings, so the same call can give another number once these
 * change.
 */
#include "GMAT_Angle.h"

#include "GMAT_Constants.h"
#include "UTL_UtilitySettings.h"

#include <cmath>

namespace GMAT {
namespace {

constexpr double MICROSECONDS = 1e6;  ///< of arc, in a second

double GetFullCircle(int unit)
{
    switch (unit) {
        case AU_Radians:
            return 2.0 * PI;
        case AU_Gon:
            return 400.0;
        case AU_Degrees:
            return 360.0;
        default:
            break;
    }
    // Settings 1 and 2 are both degrees and differ only in how they are written, so both end in
    // the default.
    switch (UTL::UtilitySettingsC::Get().GetAngleUnit()) {
        case 0:
            return 400.0;
        case 3:
            return 6400.0;
        case 4:
            return 6000.0;
        default:
            return 360.0;
    }
}

}  // namespace

double FromRadians(double radians, int unit)
{
    return unit == AU_Radians ? radians : radians / (2.0 * PI) * GetFullCircle(unit);
}

double ToRadians(double value, int unit)
{
    return unit == AU_Radians ? value : value / GetFullCircle(unit) * (2.0 * PI);
}

void SplitAngle(double radians, int& sign, int& degrees, int& minutes, double& seconds)
{
    // Rounded as a whole before it is cut: half a degree is 30', not 29' 59.999999".
    const auto total = std::llround(std::abs(FromRadians(radians, AU_Degrees)) * 3600.0 * MICROSECONDS);
    // Tested on the rounded total, so that -1e-15 radians, which rounds to 0, gets no minus sign.
    sign = radians < 0.0 && total > 0 ? -1 : 1;
    constexpr long long minute = 60 * static_cast<long long>(MICROSECONDS);
    seconds = static_cast<double>(total % minute) / MICROSECONDS;
    minutes = static_cast<int>(total / minute % 60);
    degrees = static_cast<int>(total / minute / 60);
}

double JoinAngle(int sign, double degrees, double minutes, double seconds)
{
    return (sign < 0 ? -1.0 : 1.0) * ToRadians(degrees + minutes / 60.0 + seconds / 3600.0, AU_Degrees);
}

double ToSexagesimal(double radians)
{
    int sign = 1, degrees = 0, minutes = 0;
    double seconds = 0.0;
    SplitAngle(radians, sign, degrees, minutes, seconds);
    return sign * (degrees + minutes / 100.0 + seconds / 10000.0);
}

double BearingFromDirection(double direction)
{
    const double bearing = std::fmod(PI * 0.5 - direction, 2.0 * PI);
    const double positive = bearing < 0.0 ? bearing + 2.0 * PI : bearing;
    // A tiny negative remainder plus 2π can round to 2π itself, which must come out as 0 to stay
    // below the full circle.
    return positive < 2.0 * PI ? positive : 0.0;
}

double DirectionFromBearing(double bearing)
{
    // Taking an angle from π/2 undoes itself: direction 0 gives bearing π/2, and bearing π/2 gives
    // direction 0.
    return BearingFromDirection(bearing);
}

}  // namespace GMAT
