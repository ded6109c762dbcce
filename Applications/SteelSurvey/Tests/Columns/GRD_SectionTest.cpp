/*
 * Checks the geometry that finds a column's centre from measured points, and the line helper,
 * against tables of worked cases. Each case holds the measured points, the design position and the
 * expected difference between the two. ComputeFromCorners or ComputeFromFlanges turns the points
 * into a section, and ExpectDeviation compares that section with the table. Other tests cover
 * input that gives no complete section, the spread reported for badly fitting corners, and sides,
 * feet and crossings of lines. Coordinates are in metres, several with seven digits before the
 * point, so that lost precision would show.
 */
#include "GRD_Section.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace GRD {
namespace {

// Stands for a missing height. An expected deviation with it is not 3D, so ExpectDeviation demands
// a centre without a height and skips the comparison of heights.
constexpr double NONE = GMP::UNDEFINED;

struct ColumnCaseT {
    const char* m_szName;
    std::vector<Point> m_measured;
    Point m_design;
    Point m_deviation;  ///< design minus centre, and the height; computed in Python
    // The flange cases leave this default, because their test does not compare the subtype.
    MeasureSubType m_eSubType = MST_None;
};

// How the centre follows depends on the corners. With three, it is the middle of the two that lie
// farthest apart. With two of one face, it lies half the face's length away from the middle of
// that face, on the side of the design. Corners about 11 mm apart, (1.396, 1.404) and (1.404,
// 1.396), count as one at (1.4, 1.4), so those four points give MST_Corners3; corners 30 mm apart
// stay separate. A missing height is left out of the mean: 7.0, 7.002 and 7.004 give 7.002.
const ColumnCaseT CASES[] = {
    {"four corners of a rectangular profile",
     {{1012.0, 1016.1}, {1012.3, 1016.3}, {1012.3, 1016.1}, {1012.0, 1016.3}},
     {1012.15, 1016.2},
     {0.0, 0.0, NONE},
     MST_Corners4},
    {"four corners, turned",
     {{864.0577, 2541.6548, 90.0761},
      {864.2777, 2541.5644, 90.0741},
      {864.3681, 2541.7843, 90.0768},
      {864.1482, 2541.8748, 90.0749}},
     {864.1991, 2541.7182},
     {-0.0138427, -0.0013751, 90.075475},
     MST_Corners4},
    {"four corners, some mm off, seven digits",
     {{600408.6453, 5200460.4713, 103.026},
      {600408.2861, 5200460.9428, 103.0249},
      {600408.2253, 5200460.5261, 103.0236},
      {600408.6966, 5200460.8817, 103.0223}},
     {600408.4988, 5200460.7383},
     {0.0343925, 0.0318997, 103.0242},
     MST_Corners4},
    {"three corners",
     {{1453.043, 5200539.7736, 92.6051}, {1452.761, 5200539.5269, 92.6054}, {1452.7963, 5200540.0556, 92.6039}},
     {1452.7849, 5200539.8287},
     {0.00625, 0.03745, 92.6048},
     MST_Corners3},
    {"three corners, another one in between",
     {{600453.7564, 5200509.7021, 109.931},
      {600453.5742, 5200509.9784, 109.9294},
      {600453.4801, 5200509.5198, 109.9289}},
     {600453.4884, 5200509.7515},
     {-0.0387211, 0.0023941, 109.9297667},
     MST_Corners3},
    {"two opposite corners",
     {{600536.1404, 2070.1169, 105.2262}, {600536.2122, 2070.3284, 105.2286}},
     {600536.1801, 2070.2125},
     {0.0038, -0.01015, 105.2274},
     MST_Corners2D},
    {"two opposite corners of a slender column, 20 mm aside",
     {{10.0, 20.0, 5.0}, {10.1, 20.1, 5.0}},
     {10.0641421, 20.0358579},
     {0.0141421, -0.0141421, 5.0},
     MST_Corners2D},
    {"two corners of one face",
     {{600526.0607, 2432.2874, 104.8851}, {600526.3612, 2432.2016, 104.8847}},
     {600526.1475, 2432.1217},
     {-0.02055, 0.02745, 104.8849},
     MST_Corners2F},
    {"the face on the other side",
     {{351.7145, 2562.7759, 90.4115}, {351.2833, 2562.5488, 90.4125}},
     {351.5674, 2562.4733},
     {-0.04505, 0.02655, 90.412},
     MST_Corners2F},
    {"a corner measured twice",
     {{1.0, 1.0, 7.0}, {1.4, 1.0, 7.0}, {1.396, 1.404, 7.0}, {1.404, 1.396, 7.0}},
     {1.2, 1.2},
     {0.0, 0.0, 7.0},
     MST_Corners3},
    {"a post of 30 mm",
     {{1.0, 1.0, 7.0}, {1.03, 1.0, 7.0}, {1.03, 1.03, 7.0}, {1.0, 1.03, 7.0}},
     {1.015, 1.015},
     {0.0, 0.0, 7.0},
     MST_Corners4},
    {"one height is missing",
     {{1.0, 1.0, 7.0}, {1.4, 1.0}, {1.4, 1.4, 7.002}, {1.0, 1.4, 7.004}},
     {1.2, 1.2},
     {0.0, 0.0, 7.002},
     MST_Corners4},
};

// The plan values are compared as design minus centre, the height as it stands. For the slender
// column the centre is (10.05, 20.05), and 10.0641421 - 10.05 gives the 0.0141421 of the table.
void ExpectDeviation(const ColumnCaseT& expected, const SectionT& section)
{
    constexpr double hundredthOfMm = 1e-5;
    // A failed ASSERT leaves only this helper, and the calling test goes on with its next
    // statement.
    ASSERT_TRUE(section.m_bComplete);
    EXPECT_NEAR(expected.m_design.GetX() - section.m_center.GetX(), expected.m_deviation.GetX(), hundredthOfMm);
    EXPECT_NEAR(expected.m_design.GetY() - section.m_center.GetY(), expected.m_deviation.GetY(), hundredthOfMm);
    // Catches a height that was lost as well as one that was made up.
    EXPECT_EQ(section.m_center.Is3D(), expected.m_deviation.Is3D());
    if (section.m_center.Is3D()) {
        EXPECT_NEAR(section.m_center.GetZ(), expected.m_deviation.GetZ(), hundredthOfMm);
    }
}

TEST(Section, IsTheSameWhateverCornerComesFirst)
{
    for (const ColumnCaseT& each : CASES) {
        SCOPED_TRACE(each.m_szName);
        std::vector<Point> corners = each.m_measured;
        const SectionT section = ComputeFromCorners(corners, each.m_design);
        ExpectDeviation(each, section);
        EXPECT_EQ(section.m_eSubType, each.m_eSubType);
        // Two or three measured corners are completed to four, so the section has four whatever
        // was measured.
        ASSERT_EQ(section.m_corners.size(), 4U);
        for (std::size_t turn = 0; turn < corners.size(); ++turn) {
            std::ranges::rotate(corners, corners.begin() + 1);
            std::swap(corners.front(), corners.back());
            const SectionT other = ComputeFromCorners(corners, each.m_design);
            EXPECT_EQ(other.m_center.GetX(), section.m_center.GetX());
            EXPECT_EQ(other.m_center.GetY(), section.m_center.GetY());
            EXPECT_EQ(other.m_corners, section.m_corners);
            EXPECT_EQ(other.m_axisA.GetStart(), section.m_axisA.GetStart());
        }
    }
}

// The centre is the mean of both points, height included: (1553.2607 + 1553.6821) / 2 = 1553.4714,
// which is 0.0404 more than the design's 1553.431. No design is passed in, and either order of the
// points has to give the same result.
TEST(Section, LiesBetweenItsFlanges)
{
    const ColumnCaseT cases[] = {
        {"across",
         {{1553.2607, 2058.0163, 95.4183}, {1553.6821, 2058.3198, 95.4208}},
         {1553.431, 2058.1867},
         {-0.0404, 0.01865, 95.41955}},
        {"seven digits",
         {{1177.9335, 5200412.5749, 97.8972}, {1177.6581, 5200412.5994, 97.8944}},
         {1177.8151, 5200412.6016},
         {0.0193, 0.01445, 97.8958}},
    };
    for (const ColumnCaseT& each : cases) {
        SCOPED_TRACE(each.m_szName);
        ExpectDeviation(each, ComputeFromFlanges(each.m_measured[0], each.m_measured[1]));
        ExpectDeviation(each, ComputeFromFlanges(each.m_measured[1], each.m_measured[0]));
    }
    // The second point is empty, equal to the first, or the same place without a height. None of
    // these gives a second flange, so the section stays incomplete and its centre is the first
    // point, with its height.
    for (const Point& again : {Point(), Point(3.0, 4.0, 5.0), Point(3.0, 4.0)}) {
        const SectionT one = ComputeFromFlanges({3.0, 4.0, 5.0}, again);
        EXPECT_FALSE(one.m_bComplete);
        EXPECT_EQ(one.m_center, Point(3.0, 4.0, 5.0));
    }
}

TEST(Section, SaysWhenThereIsNone)
{
    // An incomplete section still has a centre if one place is known, as with a single corner or
    // one corner given twice, where the height of 3.0 survives. Three points only 1 mm off a line
    // of 0.6 m give no centre. Five points are refused by their number: merged, these equal ones
    // would have given a centre like the single corner.
    const struct {
        const char* m_szName;
        std::vector<Point> m_corners;
        Point m_center;
        bool m_bComplete;
    } cases[] = {
        {"nothing", {}, {}, false},
        {"one corner is shown", {{1.0, 2.0, 3.0}}, {1.0, 2.0, 3.0}, false},
        {"three nearly on a line", {{0.0, 0.0, 0.0}, {0.3, 0.001, 0.0}, {0.6, 0.0, 0.0}}, {}, false},
        {"one corner twice, once without a height", {{1.0, 2.0, 3.0}, {1.0, 2.0}}, {1.0, 2.0, 3.0}, false},
        {"five", std::vector<Point>(5, Point(1.0, 2.0, 3.0)), {}, false},
        {"two without a design", {{0.0, 0.0, 1.0}, {1.0, 0.0, 2.0}}, {0.5, 0.0, 1.5}, true},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.m_szName);
        // The design is empty here. Two corners are then still complete, with the centre in their
        // middle: (0.5, 0.0, 1.5).
        const SectionT section = ComputeFromCorners(each.m_corners, Point());
        EXPECT_EQ(section.m_bComplete, each.m_bComplete);
        EXPECT_EQ(section.m_center, each.m_center);
    }
}

/// A corner 10 mm outside moves the mean and the crossing of the diagonals apart, which is what the surveyor reads.
TEST(Section, ShowsHowWellTheCornersFit)
{
    // A square of 0.3 m fits exactly, so the mean and the crossing of the diagonals are both 0.15
    // and the spread is zero.
    std::vector<Point> corners = {{0.0, 0.0, 5.0}, {0.3, 0.0, 5.0}, {0.3, 0.3, 5.0}, {0.0, 0.3, 5.0}};
    EXPECT_NEAR(ComputeFromCorners(corners, {}).m_statX.StdDev, 0.0, 1e-9);
    corners[2] = {0.31, 0.31, 5.004};
    const SectionT section = ComputeFromCorners(corners, {});
    // Mean of corners 0.1525, crossing 0.15: half of their difference.
    EXPECT_NEAR(section.m_statX.StdDev, 0.00125, 1e-6);
    // The centre lies midway between the two: (0.1525 + 0.15) / 2.
    EXPECT_NEAR(section.m_center.GetX(), 0.15125, 1e-9);
    // This is the deviation of the mean, not of a single height. The heights 5, 5, 5.004 and 5
    // have a standard deviation of 0.002, and divided by the root of four that is 0.001.
    EXPECT_NEAR(section.m_statHt.StdDev, 0.001, 1e-6);
}

TEST(Line, TellsSidesAndFeet)
{
    // The line runs due north for 10 m. Several checks use places beyond its end at 5200010,
    // because sides, feet and crossings treat it as endless.
    const Line north({600000.0, 5200000.0, 1.0}, {600000.0, 5200010.0, 1.0});
    EXPECT_EQ(north.PointPosition({600001.0, 5200005.0}), 1) << "to the right, east";
    EXPECT_EQ(north.PointPosition({599999.0, 5200005.0}), -1);
    EXPECT_EQ(north.PointPosition({600000.0, 5200050.0}), 0);
    // The foot has no height, though both the line and the point have one.
    EXPECT_EQ(north.Project2D({600003.0, 5200014.0, 7.0}), Point(600000.0, 5200014.0)) << "beyond the end";
    EXPECT_EQ(north.Intersect(Line({600001.0, 5200020.0}, {600002.0, 5200020.0})), Point(600000.0, 5200020.0));
    EXPECT_TRUE(north.Intersect(Line({600001.0, 5200000.0}, {600001.0, 5200010.0})).IsEmpty()) << "parallel";
    // The end moves by 0.1, half of what was asked for.
    EXPECT_EQ(Line({0.0, 0.0}, {1.0, 0.0}).Enlarge(0.2).GetEnd(), Point(1.1, 0.0));
}

}  // namespace
}  // namespace GRD
