/*
 * Checks the texts made from stored numbers: lengths, angles, grades, dates and deviations from a
 * limit. Input is in base units, and the result depends on the units set by a local UnitsC and on
 * the shared UtilitySettingsC, such as decimals, inch fractions and date format. Those settings
 * outlive a single call, so a test must set the ones it relies on. Much of the attention goes to
 * rounding: it has to happen before a number is split into parts.
 */
#include "GUI_Format.h"

#include "GMP_Undefined.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_FileLength.h"
#include "GUI_Units.h"

#include <gtest/gtest.h>
#include <cmath>

using namespace GUI;

namespace {

// Radians in one degree, as angles are passed to FormatValue in radians.
constexpr double degree = 3.14159265358979323846 / 180;

// Distance units: 0 metre, 1 foot, 2 feet and inches, 3 US survey foot, 6 mile. Angle units: 0 gon, 1 degrees minutes
// seconds, 2 degrees, 3 mil of 6400.
struct FormatCaseT {
    int m_iDistanceUnit, m_iAngleUnit;
    int m_iKind;
    double m_dValue;
    const char* m_szText;
};

}  // namespace

TEST(Format, FilesHaveTheMillimetresThatTheScreenLeavesOut)
{
    // Files get at least millimetres, whatever the user's decimals: 1 still gives three places and
    // 4 gives four. Kilometres need six places for the same precision. Feet and inches become
    // decimal feet, 1.6256 / 0.3048 = 5.333.
    const struct {
        int m_iDistanceUnit, m_iDecimals;
        double m_dMetres;
        const char* m_szText;
    } cases[] = {{0, 1, 1010.4567, "1010.457 m"}, {0, 4, 1010.45678, "1010.4568 m"},
                 {2, 0, 1.6256, "5.333 ft"},  // feet and inches
                 {4, 1, 1200.0, "3937.000 ftUS"}, {5, 3, 1010.4567, "1.010457 km"},
                 {0, 1, GMP::UNDEFINED, ""}};
    UTL::UtilitySettingsC& settings = UTL::UtilitySettingsC::Get();
    const int decimals = settings.GetDistanceDecimals();
    for (const auto& c : cases) {
        const UnitsC units(c.m_iDistanceUnit);
        settings.SetDistanceDecimals(c.m_iDecimals);
        EXPECT_EQ(FormatFileLength(c.m_dMetres, true).ToUtf8(), c.m_szText);
    }
    // The settings are shared by the whole process, so the former decimals go back for the tests
    // that follow.
    settings.SetDistanceDecimals(decimals);
}

TEST(Format, ValuesInTheUsersUnits)
{
    // Rounding first avoids impossible parts: 999.9996 becomes 1+000.000, not 0+1000.000. A number
    // that rounds to zero loses its minus sign. Azimuths and horizontal angles wrap after
    // rounding, so 359.999999 degrees read 0.0000 gon, while a plain angle may show 400. Stations
    // have 1000 metres but 100 feet: 1147.7244 m are 3765.5 feet, hence 37+65.500. A slope of 0
    // has no 1:n form and reads "0".
    const FormatCaseT cases[] = {
        {0, 0, IC_Distance, 12.3456, "12.346 m"},
        {0, 0, IC_Distance, 1.0005, "1.001 m"},  // as a double a little below
        {0, 0, IC_Distance, -0.0004, "0.000 m"},
        {0, 0, IC_Distance, 5200000.1235, "5200000.124 m"},
        {0, 0, IC_Distance, 9.9996, "10.000 m"},
        {1, 0, IC_Distance, 3.2004, "10.500 ft"},
        {3, 0, IC_Distance, 1200.0, "3937.000 ftUS"},
        {6, 0, IC_Distance, 804.672, "0.500 mi"},
        {2, 0, IC_Distance, 1.6256, "5' 4.000\""},
        {2, 0, IC_Distance, -1.6256, "-5' 4.000\""},
        {2, 0, IC_Distance, 0.3047999, "1' 0.000\""},  // not 0' 12"
        {0, 0, IC_Chainage, 1234.567, "1+234.567"},
        {0, 0, IC_Chainage, -12.5, "-0+012.500"},
        {0, 0, IC_Chainage, 999.9996, "1+000.000"},
        {1, 0, IC_Chainage, 1147.7244, "37+65.500"},
        {0, 0, IC_Chainage, 1e20, "100000000000000000+000.000"},
        {0, 0, IC_Angle, 90 * degree, "100.0000 gon"},
        {0, 0, IC_Angle, 360 * degree, "400.0000 gon"},
        {0, 0, IC_Azimuth, 360 * degree, "0.0000 gon"},
        {0, 0, IC_AngleHz, -90 * degree, "300.0000 gon"},
        {0, 0, IC_AngleHz, 359.999999 * degree, "0.0000 gon"},
        {0, 1, IC_Angle, 0.5 * degree, "0°30'00\""},
        {0, 1, IC_AngleV, -12.5125 * degree, "-12°30'45\""},
        {0, 1, IC_Azimuth, 359.9999 * degree, "0°00'00\""},
        {0, 2, IC_Angle, 12.5 * degree, "12.5000 °"},
        {0, 3, IC_Angle, 90 * degree, "1600.0000 mil"},
        {0, 0, IC_Grade, 0.03, "3.00 %"},
        {0, 0, IC_Slope, 0.03, "1:33.33"},
        {0, 0, IC_Slope, -0.5, "1:-2.00"},
        {0, 0, IC_Slope, 0, "0"},
        {0, 0, IC_Ppm, 0.0001, "100.0 ppm"},
        {0, 0, IC_IpAddress, 3232235777.0, "192.168.1.1"},
        {0, 0, IC_Int, 17, "17"},
        {0, 0, IC_Distance, GMP::UNDEFINED, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szText);
        const UnitsC units(c.m_iDistanceUnit, c.m_iAngleUnit);
        EXPECT_EQ(FormatValue(c.m_dValue, c.m_iKind), StringC(c.m_szText));
    }
}

TEST(Format, EveryNumberHasAText)
{
    // A typing error must not leave a screen that can't be shown any more.
    for (const int unit : {0, 1, 2}) {
        const UnitsC units(unit, unit);
        for (int kind = 1; kind < 30; ++kind) {
            // 1e25 and -1e300 exceed any 64-bit integer, and 1e-300 has a reciprocal near the top
            // of the double range, which matters for 1:n slopes.
            for (const double value : {1e25, -1e300, 1e-300}) {
                EXPECT_NO_THROW(FormatValue(value, kind)) << kind << " " << value;
            }
        }
    }
}

TEST(Format, FractionsOfAnInch)
{
    const UnitsC units(2);
    UTL::UtilitySettingsC::Get().SetFootInchFraction(8);
    EXPECT_EQ(FormatValue(1.6256 + 0.0254 * 0.375), StringC("5' 4 3/8\""));
    // 0.75 is six eighths and is reduced to 3/4.
    EXPECT_EQ(FormatValue(1.6256 + 0.0254 * 0.75), StringC("5' 4 3/4\""));
    // 0.3048 - 0.0001 m are about 11.996 inches. They round to 12, which carries into the feet,
    // and a zero fraction is left out.
    EXPECT_EQ(FormatValue(0.3048 - 0.0001), StringC("1' 0\""));
}

TEST(Format, NumbersWithDecimalsOfTheCaller)
{
    EXPECT_EQ(FormatNumber(12.3, 1), StringC("12.3"));
    EXPECT_EQ(FormatNumber(0.3 - 0.1, 1), StringC("0.2"));
    // Halves go away from zero, whereas printf would usually give 2 for this one.
    EXPECT_EQ(FormatNumber(2.5, 0), StringC("3"));
    EXPECT_EQ(FormatNumber(0.0004, 2), StringC("0.00"));
    EXPECT_EQ(FormatNumber(0.996, 2), StringC("1.00"));
    EXPECT_EQ(FormatNumber(1e20, 1), StringC("100000000000000000000.0"));
    // These arguments replace the user's three decimals by one and leave out the unit.
    EXPECT_EQ(FormatValue(12.3456, IC_Distance, 0, 0, 1), StringC("12.3"));
}

TEST(Format, WhatIsBeyondItsLimitReadsSo)
{
    constexpr int feet = 1;
    // A deviation beyond its limit gains decimals until the two texts differ: 0.0203 would read
    // 0.020 like the limit, and -0.02004 needs five places. One within the limit is simply
    // rounded, so 0.0199 may read 0.020. The limit is formatted against the deviation to get
    // matching precision: 0.0201 m and 0.02 m both read 0.066 feet, so both take a fourth place.
    const struct {
        int m_iUnit, m_iDecimals;
        double m_dMetres, m_dLimit;
        const char* m_szText;
        const char* m_szLimit;
    } cases[] = {
        {0, 3, 0.0350, 0.02, "0.035 m", "0.020 m"},        {0, 3, 0.0203, 0.02, "0.0203 m", "0.020 m"},
        {0, 3, -0.02004, 0.02, "-0.02004 m", "0.020 m"},   {0, 3, 0.0200, 0.02, "0.020 m", "0.020 m"},
        {0, 3, 0.0199, 0.02, "0.020 m", "0.020 m"},        {0, 3, GMP::UNDEFINED, 0.02, "", "0.020 m"},
        {0, 2, 0.0060, 0.005, "0.006 m", "0.005 m"},        // the limit alone reads 0.01
        {feet, 3, 0.0201, 0.02, "0.0659 ft", "0.0656 ft"},  // and here 0.066
        {feet, 2, 0.0300, 0.02, "0.10 ft", "0.07 ft"},
    };
    for (const auto& c : cases) {
        const UnitsC units(c.m_iUnit);
        UTL::UtilitySettingsC::Get().SetDistanceDecimals(c.m_iDecimals);
        EXPECT_EQ(FormatDeviation(c.m_dMetres, c.m_dLimit).ToUtf8(), c.m_szText);
        EXPECT_EQ(FormatLimit(c.m_dLimit, c.m_dMetres).ToUtf8(), c.m_szLimit);
    }
    UTL::UtilitySettingsC::Get().SetDistanceDecimals(3);

    constexpr int feetAndInches = 2;
    const UnitsC units(feetAndInches);
    UTL::UtilitySettingsC::Get().SetFootInchFraction(4);
    EXPECT_EQ(FormatDeviation(0.0300, 0.02), StringC("0' 1 1/4\""));
    // 0.0206 m are 0.811 inches and the limit is 0.787. In quarters, eighths and sixteenths both
    // round to the same mark; at 1/32 they become 26 and 25, and 26/32 is reduced to 13/16.
    EXPECT_EQ(FormatDeviation(0.0206, 0.02), StringC("0' 0 13/16\""));
    EXPECT_EQ(FormatLimit(0.02, 0.0206), StringC("0' 0 25/32\""));
    EXPECT_EQ(FormatDeviation(0.0199, 0.02), StringC("0' 0 3/4\""));
}

TEST(Format, DatesAndTimes)
{
    const UnitsC units;
    // Days count from 17 November 1858, which makes 1 January 2000 day 51544; the fraction is the
    // time of day.
    const double dateTime = 51544 + (13 * 3600 + 4 * 60 + 5) / 86400.0;  // 1 January 2000, 13:04:05
    EXPECT_EQ(Date2String(dateTime), StringC("01.01.2000"));
    EXPECT_EQ(Time2String(dateTime), StringC("13:04:05"));
    EXPECT_EQ(Date2String(0), StringC("17.11.1858"));
    EXPECT_EQ(Time2String(0), StringC("00:00:00"));
    EXPECT_EQ(Date2String(GMP::UNDEFINED) + Time2String(GMP::UNDEFINED), StringC());

    UTL::UtilitySettingsC::Get().SetDateFormat(1);
    UTL::UtilitySettingsC::Get().SetTimeFormat(1);
    // The 31st shows which part is the month; 1 January would read alike in both orders.
    EXPECT_EQ(Date2String(dateTime + 30), StringC("01/31/2000"));
    EXPECT_EQ(Time2String(dateTime), StringC("01:04:05 pm"));
    EXPECT_EQ(Time2String(51544), StringC("12:00:00 am"));
}
