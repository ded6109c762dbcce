/*
 * Checks the text that passes between the field and the office program, without an instrument or a
 * connection. On the way in, received text is cut into lines, commands are split, and angles,
 * numbers and points in XML are read; on the way out, times and GNSS records are written. Each
 * test builds its own data, so their order does not matter.
 */
#include "GMAT_Constants.h"
#include "GMP_Undefined.h"
#include "QRT_DriverGps.h"
#include "QRT_Lines.h"
#include "QRT_Payload.h"
#include "QRT_Utils.h"
#include "SDI_GpsMeasData.h"
#include "SDI_Position.h"

#include <gtest/gtest.h>

namespace {

using namespace std::string_literals;

// Empties the buffer, so that the next check sees only what came in since. The brackets show where
// one line ends and the next begins; with no whole line waiting the result is an empty string.
std::string TakeAll(QRT::LineBufferC& lines)
{
    std::string all;
    while (const auto line = lines.Take()) {
        all += "[" + *line + "]";
    }
    return all;
}

TEST(OfficeLines, HalfOfALineIsNeverTakenForAWholeOne)
{
    QRT::LineBufferC lines;
    // Empty lines are skipped, and the unfinished command waits in the buffer for its rest.
    lines.Append("\n\nPing\nDOTRENAMED(A1,");
    EXPECT_EQ(TakeAll(lines), "[Ping]");
    lines.Append("B10)\n");
    EXPECT_EQ(TakeAll(lines), "[DOTRENAMED(A1,B10)]");

    // After too many characters without a line feed, everything up to the next one is dropped,
    // here "A,B)" too. Reading goes on with STATE.
    lines.Append("DOTRENAMED(" + std::string(30000, 'x'));
    lines.Append("A,B)\nSTATE\n");
    EXPECT_EQ(TakeAll(lines), "[STATE]") << "the end of a line that is too long looks like one of its own";
    // The suffix s keeps the zero byte, at which a plain literal would end. A line with such a
    // byte is dropped whole.
    lines.Append("DOTRENAMED(A,B\0C)\nSTATE\n"s);
    EXPECT_EQ(TakeAll(lines), "[STATE]");

    lines.Append("DRIVER");
    EXPECT_EQ(TakeAll(lines), "");
    // Gives out a last line that came without a line feed.
    lines.EndLine();
    EXPECT_EQ(TakeAll(lines), "[DRIVER]");
}

TEST(OfficeLines, ParametersEndAtTheLastBracket)
{
    // The inner bracket belongs to the name of the layer and must not end the parameters.
    EXPECT_EQ(QRT::SplitCommand("CADSHOW(DOT,Wall (5))")->m_parameters, "DOT,Wall (5)");
    // A command without brackets is valid and merely has no parameters, unlike the two below,
    // which are no commands at all.
    EXPECT_FALSE(QRT::SplitCommand("AXISNOTIFICATION")->m_parameters);
    EXPECT_FALSE(QRT::SplitCommand("DOTRENAMED(A1,B1")) << "B10 may have been meant";
    EXPECT_FALSE(QRT::SplitCommand("(DOT)"));
}

TEST(OfficeLines, Numbers)
{
    // 100 gon are a quarter of a circle, hence pi / 2, and a number without a unit is taken as
    // radians. Degrees, a decimal comma or a unit without a number give UNDEFINED.
    const std::pair<const char*, double> angles[] = {
        {"100Gon", GMAT::PI / 2},    {"1.5Rad", 1.5},          {"1.5", 1.5},
        {"-100Gon", -GMAT::PI / 2},  {"Gon", GMP::UNDEFINED},  {"nan", GMP::UNDEFINED},
        {"12,5Gon", GMP::UNDEFINED}, {"90Deg", GMP::UNDEFINED}};
    for (const auto& [text, expected] : angles) {
        SCOPED_TRACE(text);
        // UNDEFINED is not equal even to itself, so it needs a check of its own.
        EXPECT_TRUE(GMP::IsNAN(expected) ? GMP::IsNAN(QRT::ParseAngle(text))
                                         : std::abs(QRT::ParseAngle(text) - expected) < 1e-12);
    }
    // It is the text that has to be a number as a whole: the fraction is kept and blanks around it
    // are allowed, but a unit behind it is not.
    EXPECT_EQ(QRT::ParseWholeNumber(" 5200012.5\n"), 5200012.5);
    for (const char* text : {"", " ", "12,5", "12.5 m", "inf", "x"}) {
        EXPECT_TRUE(GMP::IsNAN(QRT::ParseWholeNumber(text))) << text;
    }
}

TEST(OfficePoint, WhatMakesAPoint)
{
    struct CaseT {
        const char* m_szXml;
        bool m_bPoint;
        double m_dX, m_dZ;
    };
    // A point needs a name and either X with Y or a height. The averaged position in Mittelung
    // counts only with Stufe 1, which gives 7 instead of 5. An empty X and Y mean no position, and
    // the height still makes a point, whereas an unreadable "5,1" spoils the point even when its
    // height is good.
    const CaseT cases[] = {
        {"<Punkt Name='A'><Lagen><Lage><X>5</X><Y>6</Y></Lage></Lagen></Punkt>", true, 5, GMP::UNDEFINED},
        {"<Punkt Name='A'><Lagen><Lage><X>5</X><Y>6</Y><Mittelung><X>7</X><Y>8</Y><Stufe>1</Stufe></Mittelung></Lage>"
         "</Lagen></Punkt>",
         true, 7, GMP::UNDEFINED},
        {"<Punkt Name='A'><Lagen><Lage><X>5</X><Y>6</Y><Mittelung><X>7</X><Y>8</Y><Stufe>0</Stufe></Mittelung></Lage>"
         "</Lagen></Punkt>",
         true, 5, GMP::UNDEFINED},
        {"<Punkt "
         "Name='A'><Lagen><Lage><X>5</X><Y>6</Y><Mittelung><Stufe>none</Stufe></Mittelung></Lage></Lagen></Punkt>",
         true, 5, GMP::UNDEFINED},
        {"<Punkt Name='A'><Hoehen><Hoehe><Z>3</Z></Hoehe></Hoehen></Punkt>", true, GMP::UNDEFINED, 3},
        {"<Punkt Name='A'><Lagen><Lage><X>5</X></Lage></Lagen></Punkt>", false, 0, 0},
        {"<Punkt Name='A'><Lagen><Lage><X>5,1</X><Y>6</Y></Lage></Lagen></Punkt>", false, 0, 0},
        {"<Punkt "
         "Name='A'><Lagen><Lage><X>5,1</X><Y>6</Y></Lage></Lagen><Hoehen><Hoehe><Z>3</Z></Hoehe></Hoehen></Punkt>",
         false, 0, 0},
        {"<Punkt Name='A'><Lagen><Lage><X/><Y> </Y></Lage></Lagen><Hoehen><Hoehe><Z>3</Z></Hoehe></Hoehen></Punkt>",
         true, GMP::UNDEFINED, 3},
        {"<Punkt><Hoehen><Hoehe><Z>3</Z></Hoehe></Hoehen></Punkt>", false, 0, 0},
        {"<Punkt Name='A'><Hoehen><Hoehe><Z>3", false, 0, 0},
    };
    const auto isSame = [](double a, double b) { return a == b || (GMP::IsNAN(a) && GMP::IsNAN(b)); };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szXml);
        const auto point = QRT::ReadPoint(c.m_szXml);
        // Ends the test on a mismatch. Where no point is expected, the numbers in the table are
        // not looked at.
        ASSERT_EQ(point.has_value(), c.m_bPoint);
        if (point) {
            EXPECT_TRUE(isSame(point->m_dX, c.m_dX) && isSame(point->m_dZ, c.m_dZ));
        }
    }
    const auto old = QRT::ReadPoint(
        "<?xml version='1.0' encoding='ISO-8859-1'?><Punkt Name='H\xFCtte'><Hoehen><Hoehe><Z>1</Z></Hoehe></Hoehen>"
        "</Punkt>");
    ASSERT_TRUE(old.has_value());
    EXPECT_EQ(old->m_strId, L"H\u00FCtte");
}

TEST(OfficeTimes, NoSecondIsLost)
{
    // GPS week 2371 began on 15 June 2025.
    for (unsigned second = 0; second < 86400; ++second) {
        StringC expected;
        expected.Format(L"2025-06-15T%02d:%02d:%02dZ", second / 3600, second / 60 % 60, second % 60);
        // All 86400 seconds are tried because most of them have no exact value as a fraction of a
        // day, and cutting off instead of rounding would show some of them one second early.
        ASSERT_EQ(QRT::UtilsC::FormatIsoTime(QRT::UtilsC::GpsTimeToMjd(2371, second * 1000)), expected);
    }
}

TEST(GnssRecord, AllFields)
{
    SDI::GpsMeasDataC data;
    data.SetWeek(2371);
    data.SetMilliseconds(3600000);
    // The duration is given in days. These 5 seconds lead to the second time in the measurement
    // record, 01:00:05.
    data.SetDuration(5.0 / 86400.0);
    data.SetCount(6);
    data.SetPhaseProcessed(true);
    // Comes out as RSID 808, which is 9000 less 8192.
    data.SetReferenceStationId(9000);
    data.SetDop(0.7, 1.1, 0.9, 1.3, 1.6);
    data.SetSatellites(0, 14, 18);
    // The expected H is 452, the height of 450 plus these 2 metres.
    data.GetAntenna().SetHeight(2.0F);
    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal));
    position.SetCoordinates({GMAT::PI / 4, GMAT::PI / 18, 450.0});
    position.SetCoordinateSubClass(SDI::PositionC::CSC_GpsPhase);
    // The variances stand at the first, third and last place, and their roots are QB 0.01, QL 0.02
    // and QH 0.03. QP is the root of 0.0005, or 0.0224, and Q3D that of 0.0014, or 0.0374.
    const double covariance[] = {0.0001, 0, 0.0004, 0, 0, 0.0009};
    position.SetQuality(SDI::QualityC(covariance, 1.0, 7));

    const std::string common =
        "FIX PH;SM DPP;DYN S;SYS WGS84;B 45.0000000000;L 10.0000000000;H 452.0000;"
        "QB 0.0100;QL 0.0200;QP 0.0224;QH 0.0300;Q3D 0.0374;"
        "HDOP 0.70;VDOP 1.10;TDOP 0.90;PDOP 1.30;GDOP 1.60;RSID 808;SU 14;SA 18;SEM 10;";
    EXPECT_EQ(QRT::FormatGnssRecord(data, position, QRT::GR_Position).ToUtf8(),
              "POSITION=UTC 2025-06-15T01:00:00Z;" + common);
    EXPECT_EQ(QRT::FormatGnssRecord(data, position, QRT::GR_Measurement).ToUtf8(),
              "MEASUREVALUES=UTC 2025-06-15T01:00:00Z,2025-06-15T01:00:05Z;MR 1.0;MC 6;" + common);
    // With unknown satellite counts there is no record at all, not one with gaps.
    data.SetSatellites(0, -1, -1);
    EXPECT_TRUE(QRT::FormatGnssRecord(data, position, QRT::GR_Position).IsEmpty());
    // The counts are made good again, so that only the coordinate system can be the reason for the
    // next empty record.
    data.SetSatellites(0, 14, 18);
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    EXPECT_TRUE(QRT::FormatGnssRecord(data, position, QRT::GR_Position).IsEmpty()) << "metres are no latitude";
}

}  // namespace
