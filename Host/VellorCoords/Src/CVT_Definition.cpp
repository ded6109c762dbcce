/*
 * Writes ellipsoids, projections and datum transformations as PROJ definition strings, from which
 * PreparedSystemC creates its operations. Small helpers yield pieces of the form +name=value with
 * a leading blank, so that they can simply be appended to the method's name. The structures hold
 * angles in radians and a datum's scale as a factor, whereas the strings need degrees, arc seconds
 * and parts per million.
 */
#include "CVT_Definition.h"

#include <charconv>
#include <cmath>
#include <numbers>

namespace CVT {

namespace {

std::string Number(double value)
{
    // The shortest form that reads back as the same double takes at most 24 characters, and
    // to_chars ignores the locale, so the decimal sign is a point.
    char buffer[32];
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value).ptr;
    return {buffer, end};
}

std::string Parameter(const char* name, double value)
{
    return std::string(" +") + name + "=" + Number(value);
}

std::string Angle(const char* name, double radians)
{
    // Without exponent: its "e" would be read as "east".
    char buffer[512];
    // Fixed notation can need over 300 characters for a very small or very large value, hence the
    // large buffer. An angle of pi / 4 is written as 45 degrees.
    const auto end =
        std::to_chars(buffer, buffer + sizeof buffer, radians * 180.0 / std::numbers::pi, std::chars_format::fixed).ptr;
    return std::string(" +") + name + "=" + std::string(buffer, end);
}

std::string FalseOrigin(const ProjectionC& p)
{
    return Parameter("x_0", p.falseE) + Parameter("y_0", p.falseN);
}

std::string Centre(const ProjectionC& p)
{
    return Angle("lat_0", p.phi0) + Angle("lon_0", p.lambda0);
}

std::string Scale(const ProjectionC& p)
{
    return Parameter("k_0", p.scale0);
}

std::string ObliqueMercator(const ProjectionC& p)
{
    // In PROJ alpha is the azimuth of the central line at the centre and gamma the bearing of the
    // rectified grid; one is given and PROJ derives the other.
    return "omerc" + Angle("lat_0", p.phi0) + Angle("lonc", p.lambda0) +
           Angle(p.angleChoice == 1 ? "alpha" : "gamma", p.angle) + Scale(p) + FalseOrigin(p);
}

std::string PolarStereographic(const ProjectionC& p)
{
    // The sign of phi0 picks the pole. Off the pole, phi0 is the latitude of true scale and scale0
    // is not used: -71 degrees gives lat_0=-90 with lat_ts=-71. The tolerance of 1e-9 rad is about
    // 6 mm on the ground.
    constexpr double pole = std::numbers::pi / 2.0;
    const bool isCentredOnPole = std::abs(std::abs(p.phi0) - pole) < 1e-9;
    return "stere +lat_0=" + std::string(p.phi0 < 0.0 ? "-90" : "90") + Angle("lon_0", p.lambda0) +
           (isCentredOnPole ? Scale(p) : Angle("lat_ts", p.phi0)) + FalseOrigin(p);
}

/// National projections, with the numbers that job files have for them. The three Danish polynomial systems are not
/// among those that the library knows.
const char* CustomizedProjection(int kind)
{
    switch (kind) {
        case 1:  // Switzerland
            return "somerc +lat_0=46.9524055555556 +lon_0=7.43958333333333 +k_0=1 +x_0=600000 +y_0=200000";
        case 2:  // New Zealand
            return "nzmg +lat_0=-41 +lon_0=173 +x_0=2510000 +y_0=6023150";
        case 3:  // Malaya
            return "omerc +no_uoff +lat_0=4 +lonc=102.25 +alpha=323.0257905 +gamma=323.130102361111 +k=0.99984 "
                   "+x_0=804670.24 +y_0=0";
        case 4:  // Hungary
            return "somerc +lat_0=47.1443937222222 +lon_0=19.0485717777778 +k_0=0.99993 +x_0=650000 +y_0=200000";
        case 6:  // Netherlands
            return "sterea +lat_0=52.1561605555556 +lon_0=5.38763888888889 +k=0.9999079 +x_0=155000 +y_0=463000";
        case 7:  // Finland
            return "tmerc +lat_0=0 +lon_0=27 +k=1 +x_0=3500000 +y_0=0";
        case 8:  // Switzerland 1995
            return "somerc +lat_0=46.9524055555556 +lon_0=7.43958333333333 +k_0=1 +x_0=2600000 +y_0=1200000";
        case 12:  // Slovakia
        case 17:  // Czechia
            return "krovak +lat_0=49.5 +lon_0=24.8333333333333 +alpha=30.2881397527778 +k=0.9999 +x_0=0 +y_0=0";
        case 13:  // Romania
            return "sterea +lat_0=46 +lon_0=25 +k=0.99975 +x_0=500000 +y_0=500000";
        default:
            // Null becomes an empty optional in ProjectionDefinition, which PreparedSystemC
            // reports as UnsupportedProjection.
            return nullptr;
    }
}

}  // namespace

std::string EllipsoidDefinition(const CoordinateSystemC::EllipsoidT& ellipsoid)
{
    return Parameter("a", ellipsoid.m_dSemiMajorAxis) + Parameter("f", ellipsoid.m_dFlattening);
}

std::optional<std::string> ProjectionDefinition(const ProjectionC& p, const CoordinateSystemC::EllipsoidT& ellipsoid)
{
    std::string method;
    switch (p.kind) {
        case ProjectionC::PK_TransverseMercator:
            method = "tmerc" + Centre(p) + Scale(p) + FalseOrigin(p);
            break;
        case ProjectionC::PK_Utm:
            // PROJ derives the central meridian, scale and false origin from the zone, so the
            // other fields for them are not read.
            method = "utm +zone=" + std::to_string(p.zoneNumber) + (p.hemisphere == 1 ? " +south" : "");
            break;
        case ProjectionC::PK_Lambert:
            // With one parallel, lat_1 equals the latitude of origin and the scale factor applies
            // on it; with two parallels, as below, they fix the scale themselves.
            method = "lcc" + Angle("lat_1", p.phi0) + Centre(p) + Scale(p) + FalseOrigin(p);
            break;
        case ProjectionC::PK_Customized: {
            const char* customized = CustomizedProjection(p.customKind);
            if (customized == nullptr) {
                return std::nullopt;
            }
            method = customized;
            break;
        }
        case ProjectionC::PK_ObliqueMercator:
            method = ObliqueMercator(p);
            break;
        case ProjectionC::PK_CassiniSoldner:
            method = "cass" + Centre(p) + FalseOrigin(p);
            break;
        case ProjectionC::PK_Mercator:
            method = "merc" + Angle("lon_0", p.lambda0) + FalseOrigin(p);
            break;
        case ProjectionC::PK_LambertTwoParallels:
            method = "lcc" + Angle("lat_1", p.phi1) + Angle("lat_2", p.phi2) + Centre(p) + FalseOrigin(p);
            break;
        case ProjectionC::PK_PolarStereographic:
            method = PolarStereographic(p);
            break;
        case ProjectionC::PK_RectifiedSkewOrthomorphic:
            // Its false origin is where the central line meets the aposphere's equator, not the centre.
            method = ObliqueMercator(p) + " +no_uoff" + (p.rectify ? "" : " +no_rot");
            break;
        case ProjectionC::PK_DoubleStereographic:
            method = "sterea" + Centre(p) + Scale(p) + FalseOrigin(p);
            break;
        default:
            return std::nullopt;
    }
    return "+proj=" + method + EllipsoidDefinition(ellipsoid);
}

// Geographic WGS84 goes to geocentric coordinates, is shifted, turned and scaled there, and the
// inverse cart step brings it back on the local ellipsoid.
std::string DatumDefinition(const TransformationC& t, const CoordinateSystemC::EllipsoidT& ellipsoid)
{
    // Radians to arc seconds, about 206264.8, so 0.00001 rad is written as about 2.06.
    constexpr double arcSeconds = 180.0 * 3600.0 / std::numbers::pi;

    // Exact rotations, or the way back would miss by millimetres.
    std::string definition = "+proj=pipeline +step +proj=cart +ellps=WGS84 +step +proj=";
    definition += t.model == TransformationC::TM_Molodensky ? "molobadekas" : "helmert";
    definition += " +exact +convention=position_vector";
    definition += Parameter("x", t.shift[0]) + Parameter("y", t.shift[1]) + Parameter("z", t.shift[2]);
    definition += Parameter("rx", t.rotation[0] * arcSeconds) + Parameter("ry", t.rotation[1] * arcSeconds) +
                  Parameter("rz", t.rotation[2] * arcSeconds);
    // A factor of 1.0000025 is written as 2.5 parts per million.
    definition += Parameter("s", (t.scale - 1.0) * 1e6);
    if (t.model == TransformationC::TM_Molodensky) {
        // The rotation of this model is about the given point rather than about the centre of the
        // earth.
        definition += Parameter("px", t.origin[0]) + Parameter("py", t.origin[1]) + Parameter("pz", t.origin[2]);
    }
    return definition + " +step +inv +proj=cart" + EllipsoidDefinition(ellipsoid);
}

}  // namespace CVT
