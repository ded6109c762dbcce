/*
 * Builds the coordinate systems and positions that tests of the conversions start from. The
 * constants pair a kind of coordinates with a datum and a kind of height; MakePosition stamps one
 * of them on three numbers. Both ready-made systems go through MakeSystem, which joins an
 * ellipsoid and a projection; a datum transformation is added afterwards where one is wanted.
 */
#pragma once

#include "CVT_CoordinateSystem.h"
#include "SDI_Position.h"

#include <numbers>

namespace TestSystems {

constexpr double DEGREE = std::numbers::pi / 180.0;
constexpr double SECOND = DEGREE / 3600.0;

// The only one with orthometric heights; the four below carry ellipsoidal ones.
inline const SDI::CrsC GRID(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric);
inline const SDI::CrsC WGS84(SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal);
inline const SDI::CrsC WGS84_CARTESIAN(SDI::CrsC::CS_Cartesian, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal);
inline const SDI::CrsC LOCAL(SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_Local, SDI::CrsC::HK_Ellipsoidal);
inline const SDI::CrsC LOCAL_CARTESIAN(SDI::CrsC::CS_Cartesian, SDI::CrsC::GD_Local, SDI::CrsC::HK_Ellipsoidal);

// Takes the numbers as they stand, so angles for a geodetic system must already be in radians.
inline SDI::PositionC MakePosition(const SDI::CrsC& crs, double first, double second, double third)
{
    SDI::PositionC position;
    position.SetCRS(crs);
    position.SetCoordinates(SDI::CoordinatePointC(first, second, third));
    return position;
}

/// Latitude and longitude in degrees.
inline SDI::PositionC MakeWgs84(double latitude, double longitude, double height)
{
    return MakePosition(WGS84, latitude * DEGREE, longitude * DEGREE, height);
}

inline CVT::CoordinateSystemC MakeSystem(double semiMajorAxis, double inverseFlattening,
                                         const CVT::ProjectionC& projection)
{
    CVT::CoordinateSystemC system(1);
    system.SetName(L"Test system");
    // An inverse flattening of 0 stands for a sphere and avoids the division; 298.257223563 gives
    // a flattening of about 0.00335281.
    system.SetEllipsoid(L"Ellipsoid", semiMajorAxis, inverseFlattening == 0.0 ? 0.0 : 1.0 / inverseFlattening);
    system.SetProjection(projection);
    return system;
}

inline CVT::CoordinateSystemC MakeUtm32()
{
    CVT::ProjectionC utm;
    utm.name = L"UTM 32";
    utm.kind = CVT::ProjectionC::PK_Utm;
    // The zone is the only parameter given; the meridian and false easting keep the projection's
    // defaults.
    utm.zoneNumber = 32;
    return MakeSystem(6378137.0, 298.257223563, utm);
}

/// Bessel's ellipsoid, three-degree zone 3 and seven parameters from WGS84.
inline CVT::CoordinateSystemC MakeGaussKrueger()
{
    CVT::ProjectionC projection;
    projection.name = L"GK 3";
    projection.kind = CVT::ProjectionC::PK_TransverseMercator;
    projection.lambda0 = 9.0 * DEGREE;
    // The zone number leads the easting: zone 3 has its meridian at 3 * 3 = 9 degrees and 500 km
    // there becomes 3,500,000.
    projection.falseE = 3500000.0;

    CVT::TransformationC datum;
    datum.name = L"Seven parameters";
    datum.kind = CVT::TransformationC::TK_Helmert3D;
    datum.shift = {-598.1, -73.7, -418.2};
    // Seconds of arc turned into radians.
    datum.rotation = {-0.202 * SECOND, -0.045 * SECOND, 2.455 * SECOND};
    // A factor near 1, not parts per million: 0.9999933 shortens 1000 km by 6.7 m.
    datum.scale = 1.0 - 6.7e-6;

    CVT::CoordinateSystemC system = MakeSystem(6377397.155, 299.1528128, projection);
    system.SetDatumTransformation(datum);
    return system;
}

}  // namespace TestSystems
