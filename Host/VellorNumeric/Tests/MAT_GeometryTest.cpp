/*
 * Checks angle reduction, the intersections of courses and circles, and the weighted mean against
 * values that can be worked out by hand. The intersection calls answer with a code: 0 for two
 * courses that meet, 8 for two points, 7 for one point of contact and 1 for none. Several cases
 * use coordinates of six and seven digits, so that a loss of precision in the differences shows
 * up.
 */
#include "GMAT_Constants.h"
#include "GMP_Point3D.h"
#include "MAT_Angle.h"
#include "MAT_Intersection.h"
#include "MAT_Statistics.h"

#include <gtest/gtest.h>
#include <cmath>
#include <limits>

namespace {

constexpr double PI = GMAT::PI;

}  // namespace

TEST(Angle, AdjustedIntoOneTurn)
{
    // -1e-17 is the hard one: adding 2π to it rounds to 2π itself, which lies outside the
    // half-open turn, so 0 is expected.
    const double cases[][2] = {{0.0, 0.0},     {2.0 * PI, 0.0},       {-1e-17, 0.0},
                               {7.0 * PI, PI}, {-PI / 2.0, 1.5 * PI}, {1.0, 1.0}};
    for (const auto& [angle, expected] : cases) {
        double adjusted = angle;
        EXPECT_TRUE(MAT::AdjustAngle(adjusted));
        EXPECT_NEAR(adjusted, expected, 1e-14) << angle;
        EXPECT_LT(adjusted, 2.0 * PI);
        // A result of -0.0 would pass the comparisons above.
        EXPECT_FALSE(std::signbit(adjusted));
    }
    for (double invalid : {std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::infinity()}) {
        EXPECT_FALSE(MAT::AdjustAngle(invalid));
        EXPECT_FALSE(MAT::AdjustAngle(invalid, -PI, PI));
        EXPECT_FALSE(std::isfinite(invalid));
    }
}

TEST(Angle, AdjustedIntoLimits)
{
    struct CaseT {
        double m_dAngle, m_dLow, m_dHigh, m_dExpected;
    };
    // Both limits belong to the range, so 2π stays 2π, and -π and π stay as they are. The last
    // case needs five turns: -9π - 0.1 + 10π = π - 0.1.
    const CaseT cases[] = {
        {2.0 * PI, 0.0, 2.0 * PI, 2.0 * PI},
        {-0.5, 0.0, 2.0 * PI, 2.0 * PI - 0.5},
        {PI, -PI, PI, PI},
        {-PI, -PI, PI, -PI},
        {1.5 * PI, -PI, PI, -PI / 2.0},
        {-9.0 * PI - 0.1, -PI, PI, PI - 0.1},
    };
    for (const CaseT& c : cases) {
        double angle = c.m_dAngle;
        EXPECT_TRUE(MAT::AdjustAngle(angle, c.m_dLow, c.m_dHigh));
        EXPECT_NEAR(angle, c.m_dExpected, 1e-14);
    }
}

TEST(Angle, DifferenceAcrossNorth)
{
    EXPECT_NEAR(MAT::AngleDifference(0.1, 2.0 * PI - 0.1), 0.2, 1e-14);
    EXPECT_NEAR(MAT::AngleDifference(2.0 * PI - 0.1, 0.1), -0.2, 1e-14);
    // 0 - π is -π, yet the half turn comes out positive.
    EXPECT_EQ(MAT::AngleDifference(0.0, PI), PI);
}

TEST(Intersection, Courses)
{
    // Northwards along x = 600003, shifted from x = 600000; eastwards along y = 5200010, shifted from 5200012.
    GMP::Point3DC out;
    ASSERT_EQ(MAT::IntersectCourses({600000, 5200000, 5}, 0.0, 3.0, {600100, 5200012, 6}, PI / 2.0, 2.0, out), 0);
    EXPECT_NEAR(out.GetX(), 600003.0, 1e-8);
    EXPECT_NEAR(out.GetY(), 5200010.0, 1e-8);
    EXPECT_TRUE(GMP::IsNAN(out.GetZ()));
    // Opposite directions are parallel too; the failed call leaves the earlier point in place.
    EXPECT_EQ(MAT::IntersectCourses({0, 0, 0}, 0.3, 0.0, {10, 0, 0}, 0.3 + PI, 0.0, out), 1);
    EXPECT_NEAR(out.GetX(), 600003.0, 1e-8);
}

TEST(Intersection, Circles)
{
    struct CaseT {
        const char* m_szName;
        double m_dX, m_dRadius1, m_dRadius2;  ///< second centre (x, 0)
        int m_iCode;
        double m_dFirstX, m_dFirstY;
    };
    // Near contact, the point is put midway between the two rims. With a gap these are at 4 and
    // 9.00008 - 5 = 4.00008, hence 4.00004; from within at 5 and 5.00004, hence 5.00002.
    const CaseT cases[] = {
        {"3-4-5 triangle", 6.0, 5.0, 5.0, 8, 3.0, 4.0},
        {"apart", 10.0, 4.0, 5.0, 1, 0.0, 0.0},
        {"one within the other", 1.0, 2.0, 5.0, 1, 0.0, 0.0},
        {"concentric", 0.0, 5.0, 5.0, 1, 0.0, 0.0},
        {"touching with a gap", 9.00008, 4.0, 5.0, 7, 4.00004, 0.0},
        {"touching with an overlap", 8.99992, 4.0, 5.0, 7, 3.99996, 0.0},
        {"touching from within", 1.00004, 5.0, 4.0, 7, 5.00002, 0.0},
        {"touching from without the first", 1.00004, 4.0, 5.0, 7, -3.99998, 0.0},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        GMP::Point3DC p1;
        GMP::Point3DC p2;
        const double x0 = 434500.0;
        const double y0 = 5812400.0;
        ASSERT_EQ(MAT::IntersectCircles({x0, y0, 1}, c.m_dRadius1, {x0 + c.m_dX, y0, 2}, c.m_dRadius2, p1, p2),
                  c.m_iCode);
        if (c.m_iCode != 1) {
            EXPECT_NEAR(p1.GetX(), x0 + c.m_dFirstX, 1e-8);
            // Which of the two points comes first is left open, so the sign is dropped here and
            // the symmetry checked below.
            EXPECT_NEAR(std::abs(p1.GetY() - y0), c.m_dFirstY, 1e-8);
        }
        if (c.m_iCode == 8) {
            EXPECT_NEAR(p1.GetY() + p2.GetY(), 2.0 * y0, 1e-8);
        }
    }
}

TEST(Intersection, CourseWithCircle)
{
    GMP::Point3DC p1;
    GMP::Point3DC p2;
    // The course runs along x = 3, where a radius of 5 leaves y = ±4; the point met first is p1.
    ASSERT_EQ(MAT::IntersectCourseCircle({0, -20, 0}, 0.0, 3.0, {0, 0, 0}, 5.0, p1, p2), 8);
    EXPECT_NEAR(p1.GetX(), 3.0, 1e-12);
    EXPECT_NEAR(p1.GetY(), -4.0, 1e-12);
    EXPECT_NEAR(p2.GetY(), 4.0, 1e-12);
    // A miss of 0.00008 still counts as contact, one of 0.001 doesn't.
    ASSERT_EQ(MAT::IntersectCourseCircle({0, -20, 0}, 0.0, 5.00008, {0, 0, 0}, 5.0, p1, p2), 7);
    EXPECT_NEAR(p1.GetY(), 0.0, 1e-12);
    EXPECT_EQ(MAT::IntersectCourseCircle({0, -20, 0}, 0.0, 5.001, {0, 0, 0}, 5.0, p1, p2), 1);
}

TEST(WeightedMean, SevenDigitsKeepTheirTenthsOfMillimetres)
{
    const double values[] = {5812398.7651, 5812398.7653, 5812398.7658};
    const double ones[] = {1.0, 1.0, 1.0};
    const double weights[] = {1.0, 2.0, 1.0};
    const double errors[] = {0.0, 0.0, 0.0};
    double mean = 0.0;
    double sdMean = 0.0;
    double sdSingle = 0.0;
    ASSERT_EQ(MAT::WeightedMean(3, values, ones, errors, mean, sdMean, sdSingle), 0);
    // Offsets from the first value are 0, 2 and 7 tenths of a millimetre: 9 / 3 = 3, and with
    // weights 1, 2, 1 it is 11 / 4 = 2.75.
    EXPECT_NEAR(mean, 5812398.7654, 1e-8);
    EXPECT_NEAR(sdSingle, 3.605551e-4, 1e-8);  // √((9 + 1 + 16) / 2)
    EXPECT_NEAR(sdMean, 2.081666e-4, 1e-8);
    ASSERT_EQ(MAT::WeightedMean(3, values, weights, errors, mean, sdMean, sdSingle), 0);
    EXPECT_NEAR(mean, 5812398.765375, 1e-8);
    ASSERT_EQ(MAT::WeightedMean(1, values, ones, errors, mean, sdMean, sdSingle), 0);
    EXPECT_EQ(mean, values[0]);
    EXPECT_EQ(sdMean + sdSingle, 0.0);
    EXPECT_EQ(MAT::WeightedMean(0, values, ones, errors, mean, sdMean, sdSingle), 2);
}
