/*
 * Checks dates, angles, lengths, planes and matrices against known numbers, with most weight on
 * values where rounding could tip a result over. Exact comparison is used where the code promises
 * whole or identical values, and a tolerance where a double cannot hold the value. The tests share
 * no state and can run in any order.
 */
#include "GMAT_Angle.h"
#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"
#include "GMAT_Length.h"
#include "GMAT_Transformation4.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace {

using namespace GMAT;

TEST(DateTime, SplitsAndComposes)
{
    struct CaseT {
        long m_year, m_month, m_day, m_hour, m_minute;
        double m_second;
        double m_mjd;
    };
    // The rows cover a plain midnight, noon on the day the count starts, an ordinary moment, the
    // last microsecond of a leap day, and both ends of the accepted range. The number in the 2024
    // row is the midnight that follows, and that row is checked only through the split.
    const CaseT cases[] = {
        {2000, 1, 1, 0, 0, 0.0, 51544.0},
        {1858, 11, 17, 12, 0, 0.0, 0.5},
        {2026, 12, 22, 12, 34, 56.0, 61396.52425925926},
        {2024, 2, 29, 23, 59, 59.999999, 60370.0},
        {100, 1, 1, 0, 0, 0.0, -642416.0},
        {9999, 12, 31, 23, 59, 59.0, MaxOleDateTimeAsMjd()},
    };
    for (const CaseT& c : cases) {
        // Names the year in a failure message, which tells the rows apart.
        SCOPED_TRACE(c.m_year);
        const double composed = ComposeDateTime(c.m_year, c.m_month, c.m_day, c.m_hour, c.m_minute, c.m_second);
        if (c.m_year != 2024) {
            EXPECT_NEAR(composed, c.m_mjd, 1e-9);
        }
        long year, month, day, hour, minute;
        double second;
        SplitDateTime(composed, year, month, day, hour, minute, second);
        EXPECT_EQ(std::tuple(year, month, day, hour, minute),
                  std::tuple(c.m_year, c.m_month, c.m_day, c.m_hour, c.m_minute));
        // Far from our days a double has no microseconds.
        EXPECT_NEAR(second, c.m_second, c.m_year == 9999 ? 5e-5 : 1.1e-6);
    }
}

// Most multiples of 1/86400 are not exact in a double, so each second of the day must come back
// whole through rounding. The assertion stops at the first failure instead of reporting thousands.
TEST(DateTime, EverySecondOfADaySplitsWhole)
{
    for (int i = 0; i < 86400; ++i) {
        long year, month, day, hour, minute;
        double second;
        SplitDateTime(61396.0 + i / 86400.0, year, month, day, hour, minute, second);
        ASSERT_EQ(hour * 3600 + minute * 60 + second, i);
    }
}

TEST(DateTime, TakesWhatUsersType)
{
    EXPECT_EQ(ComposeDateTime(2023, 2, 31, 0, 0, 0), ComposeDateTime(2023, 2, 28, 0, 0, 0));
    EXPECT_EQ(ComposeDateTime(2023, 13, 1, 25, 0, 0), ComposeDateTime(2023, 12, 1, 23, 0, 0));
    // Starts at 1 so that the 0 expected below must have been written by the split.
    long year = 1, month, day, hour, minute;
    double second;
    SplitDateTime(std::numeric_limits<double>::quiet_NaN(), year, month, day, hour, minute, second);
    EXPECT_EQ(year, 0);

    long days, hours, minutes, seconds;
    DateTimeDifference(61396.0 + 10.0 / 86400.0, 61396.0, days, hours, minutes, seconds);
    EXPECT_EQ(seconds, 10);
    // One and a half days backwards: every part is cut towards zero, so day and hours are both
    // negative.
    DateTimeDifference(61396.0, 61397.5, days, hours, minutes, seconds);
    EXPECT_TRUE(days == -1 && hours == -12 && minutes == 0 && seconds == 0);
}

TEST(Angle, ConvertsBothWays)
{
    // 10.5 of 400 gon is 0.02625 of a circle, times 2π about 0.16493.
    EXPECT_DOUBLE_EQ(ToRadians(10.5, AU_Gon), 0.16493361431346415);
    EXPECT_DOUBLE_EQ(JoinAngle(1, 0, 0, 0.1), 4.84813681109536e-07);
    // 12° 30' 45" is written as 12 + 0.30 + 0.0045, with the sign put on at the end.
    EXPECT_DOUBLE_EQ(ToSexagesimal(JoinAngle(-1, 12, 30, 45)), -12.3045);
    int sign, degrees, minutes;
    double seconds;
    // Half a degree is 1,800,000,000 microseconds of arc, which is 30 minutes with no remainder.
    SplitAngle(0.5 * PI / 180.0, sign, degrees, minutes, seconds);
    EXPECT_TRUE(sign == 1 && degrees == 0 && minutes == 30 && seconds == 0.0);
    SplitAngle(-1e-15, sign, degrees, minutes, seconds);
    EXPECT_EQ(sign, 1);

    EXPECT_DOUBLE_EQ(BearingFromDirection(0.0), PI / 2.0);
    EXPECT_DOUBLE_EQ(BearingFromDirection(PI), 1.5 * PI);
    EXPECT_EQ(BearingFromDirection(PI / 2.0), 0.0);
    EXPECT_LT(BearingFromDirection(PI / 2.0 + 1e-17), 2.0 * PI);
    // A rise of 0.03 is a direction of about 0.0300, and 1.5708 - 0.0300 gives 1.5408.
    EXPECT_DOUBLE_EQ(BearingFromDirection(std::atan(0.03)), 1.5408053219380187);
}

TEST(Length, RoundsToTheSameBits)
{
    // The counts 52000001234.4 and 52000001233.6 both round to 52000001234, and dividing the same
    // count by 10000 gives the same bits.
    EXPECT_EQ(Round(5200000.12344, 0.0001), Round(5200000.12336, 0.0001));
    EXPECT_EQ(Round(0.00005, 0.0001), 0.0001);
    EXPECT_FALSE(std::signbit(Round(-0.3)));
    // The product is just below 45296, and the step left out here must round it to a whole number.
    EXPECT_EQ(Round(12.582222222 * 3600.0), 45296.0);
    EXPECT_DOUBLE_EQ(100.0 / M_TO_USFOOT, 30.480060960152887);
    EXPECT_DOUBLE_EQ(ConvertLength(0.3048, LU_InternationalFoot), 1.0);
}

TEST(Vector, FindsPlanesAndKeepsFromNothing)
{
    double a, b, c, d = 7.0;
    // A level triangle at height 10, counter-clockwise seen from above: the normal is (0, 0, 1),
    // and d is -10 because the plane must give zero at its own points.
    ASSERT_TRUE(PlaneFromPoints({600000, 5200000, 10}, {600001, 5200000, 10}, {600000, 5200001, 10}, a, b, c, d));
    EXPECT_TRUE(a == 0.0 && b == 0.0 && c == 1.0 && d == -10.0);
    EXPECT_FALSE(PlaneFromPoints({0, 0, 0}, {1, 1, 1}, {2, 2, 2}, a, b, c, d));
    // On one line, too, but for the last bits.
    EXPECT_FALSE(PlaneFromPoints({600004.305, 5200000.389, 10}, {600004.506, 5200000.395, 10},
                                 {600005.109, 5200000.413, 10}, a, b, c, d));
    Vector3C nothing{0, 0, 1e-11};
    nothing.Normalise();
    EXPECT_EQ(nothing, NULL_VECTOR3);
}

TEST(Transformation4, InvertsAndDivides)
{
    // A quarter turn with a shift and a last row of 2: (1, 2, 3) first becomes (8, 21, 33, 2), and
    // the division gives (4, 10.5, 16.5).
    Transformation4C turned(0, -1, 0, 10, 1, 0, 0, 20, 0, 0, 1, 30, 0, 0, 0, 2);
    double x = 1, y = 2, z = 3;
    turned.Transform(x, y, z);
    EXPECT_TRUE(x == 4.0 && y == 10.5 && z == 16.5);
    ASSERT_TRUE(turned.Invert());
    turned.Transform(x, y, z);
    EXPECT_NEAR(x, 1.0, 1e-12);
    EXPECT_NEAR(y, 2.0, 1e-12);
    EXPECT_NEAR(z, 3.0, 1e-12);
    // The first two rows are equal, so elimination leaves no pivot in the second column.
    EXPECT_FALSE(Transformation4C(1, 1, 0, 0, 1, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1).Invert());
}

}  // namespace
