/*
 * Checks the geometry of points and lines and the switch of the alignment azimuth with cases that
 * can be worked out by hand. Besides plain cases, these are the limits: coinciding points, steep
 * sights, lines without length, parallel lines and large coordinates. Points are mostly compared
 * with their own operator, so a micrometre is allowed there, and a missing height equals only a
 * missing one.
 */
#include "FWT_AlignmentAzimuth.h"
#include "FWT_Line.h"

#include <gtest/gtest.h>

#include <numbers>

using FWT::Line;
using FWT::Point;

TEST(FarwatchPoint, BearingsAreClockwiseFromNorth)
{
    const struct {
        Point m_to;
        double m_dDegrees;
    } cases[] = {
        {{0, 1}, 0},    {{1, 1}, 45},   {{1, 0}, 90},   {{1, -1}, 135},
        {{0, -1}, 180}, {{-1, 0}, 270}, {{-1, 1}, 315}, {{0, 0}, 0},
    };
    for (const auto& c : cases) {
        EXPECT_NEAR(Point(0, 0).AzimuthTo(c.m_to), c.m_dDegrees * std::numbers::pi / 180.0, 1e-12) << c.m_dDegrees;
    }
}

TEST(FarwatchPoint, SteepnessNeedsATenthOfAMillimetre)
{
    const Point from(600000, 5200000, 400);
    // A rise of 0.09 mm is below the limit and counts as level, though the point is straight
    // above.
    EXPECT_EQ(from.ElevationAngleTo({600000, 5200000, 400.00009}), 0.0);
    EXPECT_DOUBLE_EQ(from.ElevationAngleTo({600000, 5200000, 401}), std::numbers::pi / 2);
    EXPECT_DOUBLE_EQ(from.ElevationAngleTo({600000, 5200000, 399}), -std::numbers::pi / 2);
    // 3 and 4 make a distance of 5 in plan, and the rise is 5 as well: 45 degrees.
    EXPECT_NEAR(from.ElevationAngleTo({600003, 5200004, 405}), std::numbers::pi / 4, 1e-12);
}

TEST(FarwatchLine, ProjectsAndIntersectsEndless)
{
    const Line east({0, 0, 1}, {10, 0, 1});
    EXPECT_EQ(east.PointPosition({5, -1}), 1);
    EXPECT_EQ(east.PointPosition({5, 1}), -1);
    EXPECT_EQ(east.PointPosition({50, 0}), 0);
    // Beyond the end at 10, and without the height that Project3D gives below.
    EXPECT_TRUE(east.Project2D({15, 7, 3}) == Point(15, 0));
    EXPECT_TRUE(east.Project3D({15, 7, 3}) == Point(15, 0, 1));
    // A line without length gives its start, here with its height even in plan.
    EXPECT_TRUE(Line({1, 2, 3}, {1, 2, 3}).Project2D({9, 9}) == Point(1, 2, 3));
    // The second line ends at y = -4 and meets the first only when extended.
    EXPECT_TRUE(east.Intersect({{5, -5}, {5, -4}}) == Point(5, 0));
    EXPECT_TRUE(east.Intersect({{0, 1}, {10, 1}}).IsEmpty());
    EXPECT_TRUE(east.Intersect(Line()).IsEmpty());

    // The same crossing with coordinates of a national grid keeps its micrometres.
    const double e = 2600000, n = 5200000;
    // The diagonals of a square of 10 m meet in its centre. With full coordinates, products such
    // as e * n, about 1.35e13, would be exact to only about 0.002.
    const Point crossing = Line({e, n}, {e + 10, n + 10}).Intersect({{e, n + 10}, {e + 10, n}});
    EXPECT_NEAR(crossing.GetX(), e + 5, 1e-8);
    EXPECT_NEAR(crossing.GetY(), n + 5, 1e-8);
}

TEST(FarwatchLine, GetsLongerAtBothEnds)
{
    const Line longer = Line({0, 0, 0}, {0, 10, 0}).Enlarge(2);
    EXPECT_TRUE(longer.GetStart() == Point(0, -1, 0));
    EXPECT_TRUE(longer.GetEnd() == Point(0, 11, 0));
    // The start has no height, so the length is 5 in plan. Half of 10 at each end adds the whole
    // way of (3, 4) once more.
    const Line inPlan = Line({0, 0}, {3, 4, 7}).Enlarge(10);
    EXPECT_TRUE(inPlan.GetStart() == Point(-3, -4));
    EXPECT_TRUE(inPlan.GetEnd() == Point(6, 8));
    const Point place(1, 2, 3);
    EXPECT_TRUE(Line(place, place).Enlarge(1).GetEnd() == place);
}

TEST(FarwatchAlignment, NorthSwitchedOffStaysOff)
{
    FWT::AlignmentAzimuth azimuth;
    EXPECT_FALSE(azimuth.IsActive());
    azimuth = 0.0;
    EXPECT_TRUE(azimuth.IsActive());
    azimuth.SetActive(false);
    // The value passes through a plain double here, and even for north, which is 0, that has to
    // carry the switched-off state.
    EXPECT_FALSE(FWT::AlignmentAzimuth(double(azimuth)).IsActive());
    azimuth = 0.5;
    azimuth.SetActive(false);
    // Switching off keeps the angle, so it is there again afterwards.
    azimuth.SetActive(true);
    EXPECT_DOUBLE_EQ(azimuth, 0.5);
}
