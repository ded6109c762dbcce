/*
 * Checks each kind of projection against known coordinates, forwards and back, and then the scale
 * and convergence of a UTM grid. Small helpers build the projections from degrees and metres; each
 * case joins one with an ellipsoid in a system of its own, and a converter takes a point from
 * local latitude and longitude to the grid.
 */
#include "CVT_Converter.h"
#include "CVT_TestSystems.h"

#include <gtest/gtest.h>

using namespace TestSystems;
using CVT::ProjectionC;

namespace {

struct ProjectionCaseT {
    const char* m_szName;
    ProjectionC m_projection;
    double m_dAxis, m_dInverseFlattening;
    double m_dLatitude, m_dLongitude;  ///< degrees
    double m_dEasting, m_dNorthing;
    double m_dTolerance;
};

// The sign belongs before the call, as in -Degrees(76, 56, 37.26) for −76.943683; with negative
// degrees the minutes and seconds would count the wrong way.
double Degrees(double degrees, double minutes, double seconds)
{
    return degrees + minutes / 60.0 + seconds / 3600.0;
}

// The number alone selects a national grid with its parameters. Number 6 gives the same
// coordinates for the same point as the double stereographic case, which spells them out.
ProjectionC Customized(int kind)
{
    ProjectionC projection;
    projection.kind = ProjectionC::PK_Customized;
    projection.customKind = kind;
    return projection;
}

// Angles are given in degrees and stored in radians; kinds without standard parallels leave phi1
// and phi2 at zero.
ProjectionC Make(int kind, double phi0, double lambda0, double scale0, double falseE, double falseN, double phi1 = 0.0,
                 double phi2 = 0.0)
{
    ProjectionC projection;
    projection.kind = kind;
    projection.phi0 = phi0 * DEGREE;
    projection.lambda0 = lambda0 * DEGREE;
    projection.scale0 = scale0;
    projection.falseE = falseE;
    projection.falseN = falseN;
    projection.phi1 = phi1 * DEGREE;
    projection.phi2 = phi2 * DEGREE;
    return projection;
}

ProjectionC MakeOblique(int kind, double angle, int angleChoice, bool rectify)
{
    ProjectionC projection = Make(kind, 45, 9, 0.9999, 50000, 60000);
    projection.angle = angle * DEGREE;
    projection.angleChoice = angleChoice;
    projection.rectify = rectify;
    return projection;
}

// Hemisphere 1 is the south, where northings count from 10,000,000 m at the equator: latitude
// −33.2 gives 6326429.3368.
ProjectionC MakeUtm(int zone, int hemisphere)
{
    ProjectionC projection;
    projection.kind = ProjectionC::PK_Utm;
    projection.zoneNumber = zone;
    projection.hemisphere = hemisphere;
    return projection;
}

}  // namespace

// Those with centimetres are worked examples of the survey authorities and of the EPSG guidance notes; the others come
// from the command-line tools of the projection library.
TEST(Projection, AgreesWithPublishedExamplesBothWays)
{
    // The Texas example is in US survey feet of 1200/3937 m, so its easting of 2963503.91 becomes
    // 903277.80 m. Kind 9 occurs in two forms: with phi0 at the pole and a scale, or with phi0 as
    // the parallel of true scale.
    const ProjectionCaseT cases[] = {
        {"British grid", Make(1, 49, -2, 0.9996012717, 400000, -100000), 6377563.396, 299.3249646, 50.5, 0.5, 577274.99,
         69740.50, 0.01},
        {"UTM 33 south", MakeUtm(33, 1), 6378137.0, 298.257223563, -33.2, 15.5, 546602.4900, 6326429.3368, 1e-4},
        {"Lambert, one parallel: Jamaica", Make(3, 18, -77, 1, 250000, 150000), 6378206.4, 294.978698214,
         Degrees(17, 55, 55.80), -Degrees(76, 56, 37.26), 255966.58, 142493.51, 0.01},
        {"Lambert, two parallels: Texas",
         Make(8, Degrees(27, 50, 0), -99, 1, 2000000 * 1200.0 / 3937, 0, Degrees(28, 23, 0), Degrees(30, 17, 0)),
         6378206.4, 294.978698214, 28.5, -96, 2963503.91 * 1200 / 3937, 254759.80 * 1200 / 3937, 0.01},
        {"double stereographic: Netherlands",
         Make(11, Degrees(52, 9, 22.178), Degrees(5, 23, 15.5), 0.9999079, 155000, 463000), 6377397.155, 299.1528128,
         53, 6, 196105.283, 557057.739, 0.001},
        {"polar stereographic with scale", Make(9, 90, 0, 0.994, 2000000, 2000000), 6378137.0, 298.257223563, 73, 44,
         3320416.75, 632668.43, 0.01},
        {"polar stereographic with parallel", Make(9, -71, 70, 1, 6000000, 6000000), 6378137.0, 298.257223563, -75, 120,
         7255380.79, 7053389.56, 0.01},
        {"Mercator", Make(7, 0, 110, 1, 3900000, 900000), 6377397.155, 299.1528128, -3, 120, 5013065.7806, 568155.2845,
         1e-4},
        {"Cassini-Soldner", Make(6, 47.5, 9.5, 1, 1000, 2000), 6377397.155, 299.1528128, 48, 10, 38307.8802, 57707.4581,
         1e-4},
        {"oblique Mercator", MakeOblique(5, 30, 1, false), 6378137.0, 298.257222101, 45.1, 9.1, 57870.1704, 71117.0240,
         1e-4},
        {"Switzerland", Customized(1), 6377397.155, 299.1528128, Degrees(47, 3, 28.95659233),
         Degrees(8, 29, 11.11127154), 679520.05, 212273.44, 0.01},
        {"Netherlands", Customized(6), 6377397.155, 299.1528128, 53, 6, 196105.283, 557057.739, 0.001},
        {"Czechia", Customized(17), 6377397.155, 299.1528128, Degrees(50, 12, 32.442), Degrees(16, 50, 59.179),
         -568991.00, -1050538.63, 0.01},
        {"Malaya", Customized(3), 6377295.664, 300.8017, 3.25, 103.5, 611593.1056, 359346.0190, 1e-3},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const CVT::ConverterC converter(MakeSystem(c.m_dAxis, c.m_dInverseFlattening, c.m_projection));
        // Starting on the local datum leaves out any datum change, so the projection alone is
        // tested.
        SDI::PositionC position = MakePosition(LOCAL, c.m_dLatitude * DEGREE, c.m_dLongitude * DEGREE, GMP::UNDEFINED);
        ASSERT_TRUE(converter.Convert(position));
        EXPECT_NEAR(position.GetEasting(), c.m_dEasting, c.m_dTolerance);
        EXPECT_NEAR(position.GetNorthing(), c.m_dNorthing, c.m_dTolerance);

        // Goes back from the calculated coordinates, not the published ones, so the strict
        // tolerance holds even where an example gives only centimetres.
        ASSERT_TRUE(converter.Convert(position, LOCAL));
        constexpr double tenthOfMillimetre = 1.5e-11;
        EXPECT_NEAR(position.GetNorthing(), c.m_dLatitude * DEGREE, tenthOfMillimetre);
        EXPECT_NEAR(position.GetEasting(), c.m_dLongitude * DEGREE, tenthOfMillimetre);
    }
}

TEST(Projection, ScaleAndConvergence)
{
    double scale = 0.0;
    double convergence = 0.0;
    const CVT::ConverterC utm(MakeUtm32());
    ASSERT_TRUE(utm.GetPointFactors(5317388.799, 611891.935, scale, convergence));
    EXPECT_NEAR(scale, 0.99975384, 1e-8);
    EXPECT_NEAR(convergence, 1.11483230 * DEGREE, 1e-8);  // east of the central meridian
    // On the central meridian, at easting 500000, the scale is 0.9996 and grid north is true
    // north.
    ASSERT_TRUE(utm.GetPointFactors(5317388.799, 500000.0, scale, convergence));
    EXPECT_NEAR(scale, 0.9996, 1e-8);
    EXPECT_NEAR(convergence, 0.0, 1e-8);
}
