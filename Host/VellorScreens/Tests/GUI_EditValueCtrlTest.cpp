/*
 * Checks how a numeric input reads typed text, keeps its value and shows it again. Values are held
 * in base units such as metres and radians, while typing and display follow the units that a local
 * UnitsC sets for its scope. Most tests type through Operate("Enter"), then compare the stored
 * value with the text that Describe writes into JSON. Others cover ranges, times and dates, slider
 * levels and the extra digits of values beyond a limit.
 */
#include "GUI_EditValueCtrl.h"

#include "GMP_Undefined.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Events.h"
#include "GUI_Units.h"

#include <gtest/gtest.h>
#include <bit>
#include <cmath>
#include <nlohmann/json.hpp>

using namespace GUI;

namespace {

// Radians in one degree; the expected angles are written in degrees times this factor.
constexpr double degree = 3.14159265358979323846 / 180;

struct TypingCaseT {
    int m_iDistanceUnit, m_iAngleUnit;
    int m_iKind;
    const char* m_szTyped;
    double m_dValue;  ///< undefined: refused
    const char* m_szShown;
};

std::string Enter(EditValueCtrlC& input, const std::string& text)
{
    std::string error;
    return input.Operate("Enter", {text}, error) ? "" : error;
}

}  // namespace

TEST(EditValue, TypedInTheUsersUnit)
{
    const double refused = GMP::UNDEFINED;
    // A lone comma is a decimal sign, but mixed or repeated separators are refused as ambiguous.
    // Feet and inches add up before conversion: 5' 4" is 64 inches, and 64 * 0.0254 = 1.6256 m. A
    // leading minus covers the whole entry, so "-12 30" is -12.5 degrees. With two dots,
    // "12.30.45" means degrees, minutes and seconds, while "12.5" stays decimal. The shown text
    // may be rounded, as 45.5" reads 46", but the stored value keeps the half second.
    const TypingCaseT cases[] = {
        {0, 0, IC_Distance, "12.34567", 12.34567, "12.346"},
        {0, 0, IC_Distance, " 12.5 m ", 12.5, "12.500"},
        {0, 0, IC_Distance, "1,5", 1.5, "1.500"},
        {0, 0, IC_Distance, "1,234.5", refused, ""},
        {0, 0, IC_Distance, "1,234,567", refused, ""},
        {0, 0, IC_Distance, "12x", refused, ""},
        {0, 0, IC_Distance, "nan", refused, ""},
        {0, 0, IC_Distance, "1e9", refused, ""},
        {0, 0, IC_Distance, "-0", 0, "0.000"},
        {1, 0, IC_Distance, "10.5", 3.2004, "10.500"},
        {3, 0, IC_Distance, "3937", 1200, "3937.000"},
        {2, 0, IC_Distance, "5' 4\"", 1.6256, "5' 4.000\""},
        {2, 0, IC_Distance, "-5' 4 1/2\"", -1.6383, "-5' 4.500\""},
        {2, 0, IC_Distance, "5’ 4 1/2”", 1.6383, "5' 4.500\""},
        {2, 0, IC_Distance, "5’ 4 1/2’’", 1.6383, "5' 4.500\""},
        {2, 0, IC_Distance, "5.5", 1.6764, "5' 6.000\""},
        {2, 0, IC_Distance, "3/4\"", 0.01905, "0' 0.750\""},
        {2, 0, IC_Distance, "5' 13\"", refused, ""},
        {2, 0, IC_Distance, "5' 11/8\"", refused, ""},
        {2, 0, IC_Distance, "3,280' 10\"", refused, ""},
        {0, 0, IC_Chainage, "1+234.567", 1234.567, "1+234.567"},
        {0, 0, IC_Chainage, "1+234,567", 1234.567, "1+234.567"},
        {0, 0, IC_Chainage, "1234.567", 1234.567, "1+234.567"},
        {0, 0, IC_Chainage, "-0+012.5", -12.5, "-0+012.500"},
        {0, 0, IC_Chainage, "1+2345", refused, ""},
        {1, 0, IC_Chainage, "37+65.5", 1147.7244, "37+65.500"},
        {0, 0, IC_Angle, "10.5", 9.45 * degree, "10.5000"},
        {0, 1, IC_Angle, "12°30'45\"", 12.5125 * degree, "12°30'45\""},
        {0, 1, IC_Angle, "12° 30' 45.5\"", (12 + 1845.5 / 3600) * degree, "12°30'46\""},
        {0, 1, IC_Angle, "12°30’45”", 12.5125 * degree, "12°30'45\""},
        {0, 1, IC_Angle, "20\"", 20.0 / 3600 * degree, "0°00'20\""},
        {0, 1, IC_Angle, "-1'30''", -90.0 / 3600 * degree, "-0°01'30\""},
        {0, 1, IC_Angle, "30'", 0.5 * degree, "0°30'00\""},
        {0, 1, IC_Angle, "2' 15", 135.0 / 3600 * degree, "0°02'15\""},
        {0, 1, IC_Angle, "12°45\"", 12.0125 * degree, "12°00'45\""},
        {0, 1, IC_Angle, "-12 30", -12.5 * degree, "-12°30'00\""},
        {0, 1, IC_Angle, "12.30.45", 12.5125 * degree, "12°30'45\""},
        {0, 1, IC_Angle, "12,30,45", 12.5125 * degree, "12°30'45\""},
        {0, 1, IC_Angle, "12.5", 12.5 * degree, "12°30'00\""},
        {0, 1, IC_Angle, "12°60'", refused, ""},
        {0, 1, IC_Angle, "12.5°30'", refused, ""},
        {0, 3, IC_Azimuth, "1600", 90 * degree, "1600.0000"},
        {0, 0, IC_Grade, "3", 0.03, "3.00"},
        {0, 0, IC_Slope, "1:40", 0.025, "1:40.00"},
        {0, 0, IC_Slope, "-40", -0.025, "1:-40.00"},
        {0, 0, IC_Ppm, "12.5", 0.0000125, "12.5"},
        {0, 0, IC_IpAddress, "10.0.0.255", 167772415, "10.0.0.255"},
        {0, 0, IC_IpAddress, "10.0.0.256", refused, ""},
        {0, 0, IC_Int, "12", 12, "12"},
        {0, 0, IC_Int, "12.5", refused, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szTyped);
        // Has to live until Describe is done, because both reading and showing use the units it
        // sets.
        const UnitsC units(c.m_iDistanceUnit, c.m_iAngleUnit);
        EditValueCtrlC input(c.m_iKind);
        const std::string refusal = Enter(input, c.m_szTyped);
        EXPECT_EQ(refusal.empty(), !GMP::IsNAN(c.m_dValue));
        // A refused entry leaves the new input empty, which is why the refused rows expect "" as
        // their text.
        EXPECT_EQ(input.IsEmpty(), GMP::IsNAN(c.m_dValue));
        if (!input.IsEmpty()) {
            // Converting from the typed unit may round in the last bits, so this comparison allows
            // a few of them.
            EXPECT_DOUBLE_EQ(input.GetValueStd(), c.m_dValue);
        }
        nlohmann::json state;
        input.Describe(state, 0, 0);
        EXPECT_EQ(state["text"], c.m_szShown);
    }
}

TEST(EditValue, UntouchedValuesComeBackBitForBit)
{
    for (const int unit : {0, 1, 2, 3}) {
        const UnitsC units(unit, unit);
        // Numbers that would change on a detour through display units or decimal text. The first
        // is a full circle, which an azimuth shows as zero but must not store as zero.
        for (const double value : {2 * 3.14159265358979323846, 5200000.123456789, std::nextafter(0.1, 1), -1e-17}) {
            EditValueCtrlC input(unit == 3 ? IC_Azimuth : IC_Distance);
            input.SetValueStd(value);
            nlohmann::json state;
            input.Describe(state, 0, 0);
            // Compares the bit patterns, without any tolerance.
            EXPECT_EQ(std::bit_cast<long long>(input.GetValue()), std::bit_cast<long long>(value));
            EXPECT_EQ(state["value"].get<double>(), value);
        }
    }
}

TEST(EditValue, RefusesWhatLiesOutsideAndTellsNobody)
{
    const UnitsC units;
    EditValueCtrlC input(IC_Distance);
    EventsC events(input);
    input.SetRangeStd(0.01, 1);
    // Setting by code ignores the range: 5 is stored although the upper limit is 1, and only
    // CheckInput reports it, with 2.
    input.SetValueStd(5);  // code may
    EXPECT_EQ(input.CheckInput(), 2);

    EXPECT_NE(Enter(input, "1.001"), "");
    // A refused entry changes nothing, so the former 5 stays and observers hear nothing.
    EXPECT_EQ(input.GetValueStd(), 5);
    EXPECT_EQ(events.Take(), "");
    EXPECT_EQ(Enter(input, "1"), "");
    EXPECT_EQ(events.Take(), "5 6");
    EXPECT_EQ(input.CheckInput(), 0);

    // The lower limit is 0.0328... feet; as shown it lies below.
    const UnitsC feet(1);
    EXPECT_EQ(Enter(input, "0.033"), "");
    // 0.033 feet are 0.0100584 m, which is inside the range, so the typed value is taken as it is.
    EXPECT_DOUBLE_EQ(input.GetValueStd(), 0.033 * 0.3048);
    input.SetRangeStd(0.0101, 1);  // 0.03314 feet
    EXPECT_EQ(Enter(input, "0.033"), "");
    // Now 0.0100584 m lies below 0.0101 m, but the limit itself reads 0.033 feet. Someone who
    // types the limit as shown gets exactly the limit.
    EXPECT_EQ(input.GetValueStd(), 0.0101);
    // The same at the upper end: 3.281 feet are about 1.00005 m and become 1. The entry of 0,033
    // in between moves the value away, so that each spelling has to bring it back.
    for (const char* longest : {"3.281", "3,281", "3.2810", "3.281 ft"}) {  // 3.28084 feet
        EXPECT_EQ(Enter(input, longest), "");
        EXPECT_EQ(input.GetValueStd(), 1);
        EXPECT_EQ(Enter(input, "0,033"), "");
        EXPECT_EQ(input.GetValueStd(), 0.0101);
    }
    // 3.282 no longer reads like the limit, so it is refused instead of being pulled to 1.
    EXPECT_NE(Enter(input, "3.282"), "");

    EXPECT_EQ(Enter(input, ""), "");
    EXPECT_TRUE(input.IsEmpty());
    EXPECT_TRUE(GMP::IsNAN(input.GetValue()));
    // An empty input gives 1, where a value out of range gave 2 and a good one 0.
    EXPECT_EQ(input.CheckInput(), 1);
    input.SetCtrlState(CS_FocusUnable);
    EXPECT_EQ(input.CheckInput(), 0);  // nobody could fill it
    EXPECT_NE(Enter(input, "0.5"), "");
}

TEST(EditValue, SpansOfTimeAreExactToTheSecond)
{
    const UnitsC units;
    EditValueCtrlC input(IC_Time);
    input.SetTimeSpan(true);
    input.SetRangeStd(10 / 3600.0, 99);
    for (const auto& [typed, seconds] : {std::pair("0:00:10", 10), {"0:01:55", 115}, {"99:00:00", 356400}}) {
        EXPECT_EQ(Enter(input, typed), "");
        // Spans are held in hours, so 115 seconds are 0.03194... and need rounding to compare as
        // whole seconds.
        EXPECT_EQ(std::lround(input.GetValue() * 3600), seconds);
        nlohmann::json state;
        input.Describe(state, 0, 0);
        EXPECT_EQ(state["text"], typed);
    }
    // Parts count from the seconds upwards: "60" is seconds and "1:30" is 90 of them. The leading
    // part may exceed 59, as in "90:00", which is 5400 seconds.
    for (const auto& [typed, seconds] : {std::pair("60", 60), {"1:30", 90}, {"90:00", 5400}, {"7200", 7200}}) {
        EXPECT_EQ(Enter(input, typed), "");
        EXPECT_EQ(std::lround(input.GetValue() * 3600), seconds);
    }
    // A part after a colon must stay below 60, and fractions of a second are refused. The message
    // is compared in full because it is what the user reads.
    for (const char* typed : {"1:60", "1,5", "0:01:30.5"}) {
        EXPECT_EQ(Enter(input, typed), "Enter seconds (90), minutes (1:30) or hours (1:30:00).");
    }
    EXPECT_EQ(Enter(input, "0:00:09"), "Enter a time from 0:00:10 to 99:00:00.");
    EXPECT_EQ(Enter(input, ""), "");
    nlohmann::json state;
    input.Describe(state, 0, 0);
    EXPECT_EQ(state["text"], "");
}

TEST(EditValue, TimeAndDateReplaceTheirOwnPart)
{
    const UnitsC units;
    EditValueCtrlC time(IC_Time);
    time.SetValueStd(51544.25);
    EXPECT_EQ(Enter(time, "18:00"), "");
    // The whole number is the day and the fraction the time, so 18:00 turns .25 into .75 and
    // leaves day 51544 alone.
    EXPECT_DOUBLE_EQ(time.GetValue(), 51544.75);
    EXPECT_NE(Enter(time, "24:00"), "");
    EXPECT_NE(Enter(time, "6.5:30"), "");

    EditValueCtrlC date(IC_Date);
    date.SetValueStd(51544.25);
    EXPECT_EQ(Enter(date, "29.2.2000"), "");
    // 51544 is 1 January 2000 and 29 February comes 59 days later, giving 51603; the .25 for six
    // o'clock stays.
    EXPECT_DOUBLE_EQ(date.GetValue(), 51603.25);
    EXPECT_NE(Enter(date, "30.2.2000"), "");
    EXPECT_DOUBLE_EQ(date.GetValue(), 51603.25);
    EXPECT_NE(Enter(date, "1.5/2/2000"), "");
}

TEST(EditValue, LevelsOfASlider)
{
    EditValueCtrlC slider(IC_Slider);
    EventsC events(slider);
    slider.SetLevels(3, 1, 5);
    std::string error;
    EXPECT_TRUE(slider.Operate("Level", {5}, error));
    EXPECT_TRUE(slider.Operate("Level", {5}, error));
    EXPECT_FALSE(slider.Operate("Level", {6}, error));
    EXPECT_EQ(slider.GetLevel(), 5);
    // Entering level 5 again succeeds but changes nothing, so one event is recorded for two calls.
    EXPECT_EQ(events.Take(), "1");
}

TEST(EditValue, BeyondItsLimitItReadsSo)
{
    const UnitsC units;
    constexpr int usersDecimals = -1;
    const struct {
        double m_dValue, m_dLimit;
        int m_iDecimals;
        const char* m_szShown;
        bool m_bBeyond;
    } cases[] = {
        {0.012, 0.02, usersDecimals, "0.012", false},
        {0.1 + 0.2, 0.3, usersDecimals, "0.300", false},  // 0.30000000000000004
        {0.035, 0.02, usersDecimals, "0.035", true},
        {-0.0204, 0.02, usersDecimals, "-0.0204", true},
        {0.035, 0.02, 4, "0.0350", true},
        {0.035, GMP::UNDEFINED, usersDecimals, "0.035", false},
        {GMP::UNDEFINED, 0.02, usersDecimals, "", false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szShown);
        EditValueCtrlC input(IC_Distance);
        input.SetValueStd(c.m_dValue);
        input.SetLimit(c.m_dLimit);
        input.SetDecimalPlaces(c.m_iDecimals);
        nlohmann::json state;
        input.Describe(state, 0, 0);
        EXPECT_EQ(state["text"], c.m_szShown);
        // The default covers a state without the key "beyond".
        EXPECT_EQ(state.value("beyond", false), c.m_bBeyond);
    }
}
