/*
 * Finds the sun's azimuth and the meridian convergence at a position, in radians. SunAzimuth first
 * converts the position to geodetic WGS84, then turns the clock's UTC into the sun's place in the
 * sky and this into a horizontal direction. On failure it returns before the azimuth is written.
 */
#include "MAT_Sun.h"

#include "CVT_Converter.h"
#include "GMAT_Constants.h"
#include "MAT_Angle.h"
#include "MAT_Result.h"
#include "OS_Clock.h"

#include <cmath>

namespace MAT {

namespace {

constexpr double DEGREE = GMAT::PI / 180.0;

struct SkyPlaceT {
    double m_dRightAscension;
    double m_dDeclination;
};

/// Low-precision formulas of the astronomical almanac, good to 0.01°.
SkyPlaceT GetSun(double daysSince2000)
{
    const double meanLongitude = (280.460 + 0.9856474 * daysSince2000) * DEGREE;
    const double meanAnomaly = (357.528 + 0.9856003 * daysSince2000) * DEGREE;
    const double longitude =
        meanLongitude + (1.915 * std::sin(meanAnomaly) + 0.020 * std::sin(2.0 * meanAnomaly)) * DEGREE;
    const double obliquity = (23.439 - 0.0000004 * daysSince2000) * DEGREE;
    return {std::atan2(std::cos(obliquity) * std::sin(longitude), std::cos(longitude)),
            std::asin(std::sin(obliquity) * std::sin(longitude))};
}

}  // namespace

int SunAzimuth(const SDI::PositionC& position, double& azimuth)
{
    SDI::PositionC geodetic = position;
    try {
        const SDI::CrsC wgs84(SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal);
        if (!CVT::ConverterC().Convert(geodetic, wgs84)) {
            return MAT_NotConvertible;
        }
    } catch (const CVT::ErrorC&) {
        return MAT_NotConvertible;
    }
    const double latitude = geodetic.GetNorthing();
    const double longitude = geodetic.GetEasting();

    constexpr long long noonOf2000 = 946728000;  // 1 January, seconds since 1970
    // Microseconds become days from noon: 1066419030 s gives 119691030 / 86400 = 1385.3128 days.
    const double days = (static_cast<double>(OS::ClockC::Get().GetUtc()) / 1e6 - noonOf2000) / 86400.0;
    const SkyPlaceT sun = GetSun(days);
    // Grows by a full turn a day and isn't reduced, as it ends in sines and cosines.
    const double siderealTime = (280.46061837 + 360.98564736629 * days) * DEGREE;
    const double hourAngle = siderealTime + longitude - sun.m_dRightAscension;

    // East part over north part: on the meridian with declination 0 at 45° north, atan2(-0, -0.71)
    // is -π, which AdjustAngle makes π, south.
    azimuth = std::atan2(-std::cos(sun.m_dDeclination) * std::sin(hourAngle),
                         std::sin(sun.m_dDeclination) * std::cos(latitude) -
                             std::cos(sun.m_dDeclination) * std::cos(hourAngle) * std::sin(latitude));
    AdjustAngle(azimuth);
    return 0;
}

int MeridianConvergence(const SDI::PositionC& position, double& angle)
{
    // Comes along with the convergence and is dropped.
    double scale = 0.0;
    return CVT::ConverterC().GetPointFactors(position.GetNorthing(), position.GetEasting(), scale, angle)
               ? 0
               : MAT_NotConvertible;
}

}  // namespace MAT
