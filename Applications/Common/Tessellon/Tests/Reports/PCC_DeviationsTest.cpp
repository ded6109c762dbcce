/*
 * Checks the search for peaks, the deviation picture and the Base64 text on a wall made by
 * formula. Since the bulge and the dent sit exactly on grid points, the expected places and
 * heights can be worked out by hand. The same wall, laid flat, serves as terrain for the view from
 * above.
 */
#include "PCC_Deviations.h"

#include "PCC_ColorScale.h"

#include <gtest/gtest.h>
#include <cmath>

namespace PCC {
namespace {

constexpr double EAST = 2600000.0;
constexpr double NORTH = 1200000.0;

/// A wall of 12 x 3 m that runs north-east, with a bulge of 31 mm at 8 m and a dent of 20 mm at 3 m.
std::vector<DeviationT> MakeWall()
{
    std::vector<DeviationT> deviations;
    for (int i = 0; i <= 240; ++i) {
        for (int k = 0; k <= 60; ++k) {
            const double along = i * 0.05, height = k * 0.05;
            const double bulge = 0.031 * std::exp(-(std::pow(along - 8.0, 2) + std::pow(height - 2.0, 2)) / 0.3);
            const double dent = 0.02 * std::exp(-(std::pow(along - 3.0, 2) + std::pow(height - 1.0, 2)) / 0.1);
            // The direction (0.6, 0.8) has length 1, so metres along the wall stay metres in the
            // plane: the bulge at 8 m lies 4.8 m east and 6.4 m north.
            deviations.push_back({bulge - dent, {EAST + 0.6 * along, NORTH + 0.8 * along, 400.0 + height}, nullptr, 0});
        }
    }
    SortLargestFirst(deviations);
    return deviations;
}

TEST(Deviations, EachBulgeAndEachDentCountsOnce)
{
    const auto wall = MakeWall();
    // The peaks are indexes into the sorted list, so the list mustn't be sorted again before they
    // are used.
    const auto peaks = FindPeaks(wall, 0.5, 2);
    ASSERT_EQ(peaks.size(), 2u);
    EXPECT_TRUE(wall[peaks[0]].m_point.IsEqual({EAST + 4.8, NORTH + 6.4, 402.0}, 1e-6));
    EXPECT_NEAR(wall[peaks[0]].m_dDistance, 0.031, 1e-6);
    EXPECT_TRUE(wall[peaks[1]].m_point.IsEqual({EAST + 1.8, NORTH + 2.4, 401.0}, 1e-6));
    EXPECT_NEAR(wall[peaks[1]].m_dDistance, -0.02, 1e-6);
}

TEST(Deviations, PicturesShowTheSideThatThereIsMostOf)
{
    ColorScale scale;
    scale.AddStop({{0, 0, 255}, -0.04});
    scale.AddStop({{255, 0, 0}, 0.04});
    ASSERT_TRUE(scale.CalculateScale());

    const DeviationPicture wall(MakeWall(), scale);
    EXPECT_EQ(wall.GetViewpoint(), "south-east");
    const auto low = wall.GetPlace({EAST, NORTH, 400.0});
    // This is the far upper corner: 12 m along gives 7.2 m and 9.6 m, and 3 m up gives 403.
    const auto high = wall.GetPlace({EAST + 7.2, NORTH + 9.6, 403.0});
    EXPECT_NEAR(high.m_dRight - low.m_dRight, 12.0, 1e-6);
    EXPECT_NEAR(low.m_dDown - high.m_dDown, 3.0, 1e-6);
    EXPECT_GT(high.m_dDown, 0.0);
    EXPECT_LT(low.m_dDown, wall.GetHeight());
    // A PNG file starts with a byte that isn't text, so the letters begin at index 1.
    EXPECT_EQ(wall.GetPng().substr(1, 3), "PNG");

    auto terrain = MakeWall();
    for (DeviationT& deviation : terrain) {
        std::swap(deviation.m_point.y, deviation.m_point.z);
        // After the swap y holds 400 to 403, which becomes a northing, and the height stays within
        // 31 mm of 500: a flat strip.
        deviation.m_point = {deviation.m_point.x, deviation.m_point.y + NORTH, 500.0 + deviation.m_dDistance};
    }
    const DeviationPicture plan(terrain, scale);
    EXPECT_EQ(plan.GetViewpoint(), "above");
    EXPECT_LT(plan.GetPlace({EAST, NORTH + 403.0, 500.0}).m_dDown, plan.GetPlace({EAST, NORTH + 400.0, 500.0}).m_dDown);
}

TEST(Deviations, BytesBecomeText)
{
    // One byte left over needs two padding signs, two bytes need one, and three need none.
    const std::pair<const char*, const char*> cases[] = {{"", ""}, {"M", "TQ=="}, {"Ma", "TWE="}, {"Man", "TWFu"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(ToBase64(bytes), text);
    }
}

}  // namespace
}  // namespace PCC
