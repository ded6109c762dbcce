/*
 * Checks the text of a streamed record, first format by format with one fixed record, then with
 * single units and odd values changed. MakeRecord() supplies a new record for each check, so a
 * change made for one case doesn't reach the next, and FormatRecord() turns it into text by the
 * number of the format.
 */
#include "FDC_Record.h"

#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"

#include <gtest/gtest.h>

namespace {

/// P12 at 5200000.123 N, 600000.456 E, 412.350 m; Hz 100 gon, V 90 gon, 12.3456 m; 24 December 2026, 12:34:56.78.
FDC::RecordT MakeRecord()
{
    FDC::RecordT record;
    record.m_strPointId = "P12";
    record.m_measurement.SetHz(GMAT::PI / 2);
    record.m_measurement.SetV(GMAT::PI * 0.45);
    record.m_measurement.SetSlopeDistance(12.3456);
    record.m_measurement.SetCrossInclination(0.0001);
    record.m_measurement.SetLengthInclination(-0.0002);
    record.m_measurement.SetReflectorConstant(-0.0344);
    record.m_measurement.SetReflectorHeight(1.5F, 0);
    record.m_measurement.SetEDMKind(2);
    record.m_measurement.SetEDMMode(3);
    record.m_measurement.SetTimeStamp(987654);
    record.m_measurement.SetTime(GMAT::ComposeDateTime(2026, 12, 24, 12, 34, 56.78));
    record.m_position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    record.m_position.SetCoordinates({5200000.123, 600000.456, 412.350});
    // The longitude is 9 degrees and 59.9999999994 minutes. With seven decimals the minutes round
    // up to 60, which has to carry into the degrees: 01000.0000000,W and not 00960.0000000.
    record.m_geodetic = FDC::GeodeticT{44.0 * GMAT::PI / 180.0, -9.99999999999 * GMAT::PI / 180.0, 48.25};
    // 10 and 5 add up to the 15 in word 51; the -034 beside it is the reflector constant of -34.4
    // mm.
    record.m_ppm = {10.0, 0.0, 0.0, 5.0};
    return record;
}

TEST(Record, EachFormatByteForByte)
{
    const std::string times = "24.12.2026,12:34:56.78,987654\r\n";
    const std::string angles = "1.570796326795,1.413716694115";
    // A short word holds eight digits, a long one sixteen. 100 gon become 10000000 with five
    // decimals, and 12.3456 m round to 12346 mm.
    const std::string shortMeasured =
        "110001+00000P12 21.032+10000000 22.032+09000000 31..00+00012346 "
        "51....+0015-034 ";
    const std::string longMeasured =
        "*110001+0000000000000P12 21.032+0000000010000000 22.032+0000000009000000 "
        "31..00+0000000000012346 51....+000000000015-034 ";
    // The position in the list is the number of the format, so an entry can't be moved or left out
    // without shifting those behind it. In the sentences that start with $, the two digits after
    // the asterisk are the exclusive or of the characters between the two signs, so they change
    // with the fields.
    const std::string cases[] = {
        "110001+0000000000000P12 87..10+0000000000001500 \r\n",
        "%R1P,0,0:0," + angles + ",0.0,0.000100000000,-0.000200000000,0.0,12.3456,987654\r\n",
        // The northing has more than eight digits: only the last eight fit.
        shortMeasured + "81..00+00000456 82..00+00000123 83..00+00412350 87..10+00001500 \r\n",
        longMeasured + "87..10+0000000000001500 \r\n",
        "*110001+0000000000000P12 81..00+0000000600000456 82..00+0000005200000123 83..00+0000000000412350 "
        "87..10+0000000000001500 \r\n",
        "P12,5200000.123,600000.456,412.350," + times,
        "P12,600000.456,5200000.123,412.350," + times,
        "$GPGGA,123456.78,4400.0000000,N,01000.0000000,W,1,05,1.0,412.35,M,48.25,M,0.0,0001*56\r\n",
        "$GPGGA,123456.78,5200000.12,N,600000.46,E,1,05,1.0,412.35,M,0.0,M,0.0,0001*4E\r\n",
        shortMeasured + "\r\n",
        longMeasured + "\r\n",
        "P12,5200000.123,600000.456,412.350,24.12.2026,987654\r\n",
        "P12,600000.456,5200000.123,412.350,24.12.2026,987654\r\n",
        "%R1P,0,0:0," + angles + ",0.0,987654,0.000100000000,-0.000200000000,0.0,0,0\r\n",
        "P12,5200000.123,600000.456,412.350," + angles + ",12.3456,2,3," + times,
        "P12,600000.456,5200000.123,412.350," + angles + ",12.3456,2,3," + times,
        "$PSIMSSB,123457,P12,A,,C,N,M,5200000.12,600000.46,412.35,-1.00,N,,*42\r\n",
        "$PSIMSSB,123456.78,P12,A,,C,N,M,5200000.12,600000.46,412.35,-1.00,N,,*62\r\n",
        "$PSIMSSB,123457,P12,A,,C,H,M,600000.46,5200000.12,412.35,-1.00,N,,*44\r\n",
        "$PSIMSSB,123456.78,P12,A,,C,H,M,600000.46,5200000.12,412.35,-1.00,N,,*64\r\n",
    };
    unsigned format = 0;
    for (const std::string& expected : cases) {
        EXPECT_EQ(FDC::FormatRecord(format, MakeRecord()), expected) << "format " << format;
        ++format;
    }
}

TEST(Record, UnitsOfTheUser)
{
    // m_set alters a new record, and m_part is the piece of the text in which the change must
    // show; the rest of the text is not compared.
    struct CaseT {
        const char* m_szName;
        unsigned m_uFormat;
        void (*m_set)(FDC::RecordT&);
        std::string m_part;
    };
    // V is 81 degrees, which makes 1440 mil at 6400 to the circle, and 12.3456 m divided by 0.3048
    // are 40.504 feet. A counter of 10000 takes a fifth digit instead of being cut. Format 16
    // rounds 56.78 s to 57 in the test above, yet 59.7 s have to stay 59.
    const CaseT cases[] = {
        {"degrees, minutes, seconds", 9, [](FDC::RecordT& r) { r.m_units.m_iAngleUnit = 1; }, "22.034+08100000"},
        {"just below a full degree", 9,
         [](FDC::RecordT& r) {
             r.m_units.m_iAngleUnit = 1;
             // Rounded to the last digit of the word this is 30 degrees, so the carry has to run
             // through seconds and minutes; otherwise 29 degrees, 59 minutes and 60 seconds would
             // come out.
             r.m_measurement.SetHz(29.99999999 * GMAT::PI / 180.0);
         },
         "21.034+03000000"},
        {"decimal degrees", 9, [](FDC::RecordT& r) { r.m_units.m_iAngleUnit = 2; }, "22.033+08100000"},
        {"mil", 9, [](FDC::RecordT& r) { r.m_units.m_iAngleUnit = 3; }, "22.035+14400000"},
        {"kilometres stay metres", 9, [](FDC::RecordT& r) { r.m_units.m_iDistanceUnit = 5; }, "31..00+00012346"},
        {"miles become feet", 9, [](FDC::RecordT& r) { r.m_units.m_iDistanceUnit = 6; }, "31..01+00040504"},
        {"feet and inches are feet", 9, [](FDC::RecordT& r) { r.m_units.m_iDistanceUnit = 7; }, "31..01+00040504"},
        {"five decimals", 9, [](FDC::RecordT& r) { r.m_units.m_iDistanceDecimals = 5; }, "31..08+01234560"},
        {"the end of a long id", 9, [](FDC::RecordT& r) { r.m_strPointId = "ABCDEFGHIJ"; }, "110001+CDEFGHIJ "},
        {"an id in a long word", 10, [](FDC::RecordT& r) { r.m_strPointId = "ABCDEFGHIJ"; }, "+000000ABCDEFGHIJ "},
        {"the ten thousandth record", 9, [](FDC::RecordT& r) { r.m_uCounter = 10000; }, "1110000+"},
        {"in the afternoon", 5,
         [](FDC::RecordT& r) {
             r.m_units.m_iTimeFormat = 1;
             // 59.999 s must not round up to 60.00, so the text stops at 59.99.
             r.m_measurement.SetTime(GMAT::ComposeDateTime(2026, 12, 24, 15, 4, 59.999));
         },
         ",03:04:59.99pm,"},
        {"no height of the station", 4,
         [](FDC::RecordT& r) {
             // The northing is set first, while the record begins with the easting in word 81.
             // Without a height word 83 is left out altogether, so 87 follows 82 directly.
             r.m_position.SetCoordinates({12.5, 7.25, GMP::UNDEFINED});
         },
         "81..00+0000000000007250 82..00+0000000000012500 87..10+"},
        {"month first", 5, [](FDC::RecordT& r) { r.m_units.m_iDateFormat = 1; }, ",12/24/2026,"},
        {"no second 60", 16,
         [](FDC::RecordT& r) { r.m_measurement.SetTime(GMAT::ComposeDateTime(2026, 12, 24, 15, 4, 59.7)); },
         "$PSIMSSB,150459,"},
        {"outside the coordinate system", 7, [](FDC::RecordT& r) { r.m_geodetic.reset(); },
         "$GPGGA,123456.78,,,,,,,,,,,,,*70\r\n"},
    };
    for (const CaseT& c : cases) {
        FDC::RecordT record = MakeRecord();
        c.m_set(record);
        const std::string text = FDC::FormatRecord(c.m_uFormat, record);
        EXPECT_NE(text.find(c.m_part), std::string::npos) << c.m_szName << ": " << text;
    }
}

}  // namespace
