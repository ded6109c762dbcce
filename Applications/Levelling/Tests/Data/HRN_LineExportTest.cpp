/*
 * Checks the bytes that HRN::ExportText writes for the lines built by LineTest, once in metres and
 * once in feet. The first test compares the whole text; the second takes one row apart with
 * ReadRow, so that quoting and columns are checked as a spreadsheet would see them.
 */
#include "ABL_PointCode.h"
#include "HRN_LineExport.h"
#include "HRN_LineTest.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "UTL_UtilitySettings.h"

namespace {

class LineExport : public LineTest {
protected:
    // The unit is one setting for the whole process, so later tests would export feet without
    // this.
    ~LineExport() override { UTL::UtilitySettingsC::Get().SetDistanceUnit(0); }
};

TEST_F(LineExport, AsTextForSpreadsheets)
{
    const auto line = MakeLineOfOneStation("Canal");
    ODM::DbTechnicalPointGenResultAccessorC(FindPoint(line, "Gully")).SetPointAnnotation(1, L"cover \"B\"");
    ABL::StorePointCode(FindPoint(line, "TP1"), "PEG, wood", {});

    const auto file = HRN::ExportText({line});
    ASSERT_TRUE(file);
    // One each for BM1, STN1, Gully and TP1: the station has a row of its own.
    EXPECT_EQ(file->m_iCount, 4);
    EXPECT_EQ(file->m_bytes,
              "Line: Canal\r\n"
              "Description: Canal, north bank\r\n"
              "Operator: \r\n"
              "Date: 04.05.2026\r\n"
              "Time: 08:30:00\r\n"
              "Status: Open\r\n"
              "Total distance: 80.500 m\r\n"
              "Distance balance: 0.500 m\r\n"
              "\r\n"
              "Point id,Role,Date,Time,Prism height,Height difference,Height,"
              "Note 1,Note 2,Note 3,Note 4,Code,Code attributes\r\n"
              "BM1,Backsight,04.05.2026,08:31:00,1.500,1.500,100.000\r\n"
              "STN1,Station,04.05.2026,08:31:00,,,101.500\r\n"
              "Gully,Intermediate,04.05.2026,08:31:00,1.500,0.625,100.875,,\"cover \"\"B\"\"\"\r\n"
              "TP1,Foresight,04.05.2026,08:31:00,1.500,1.750,99.750,,,,,\"PEG, wood\"\r\n"
              "\r\n");
}

/// What a spreadsheet reads in the first row with this beginning.
std::vector<std::string> ReadRow(const std::string& file, const std::string& beginning)
{
    // Outside quotes a comma opens a field and CR ends the row; inside, both are text, and a
    // doubled quote stands for one. A beginning that isn't found gives npos, on which at() throws.
    std::vector<std::string> fields(1);
    bool quoted = false;
    for (std::size_t i = file.find(beginning); quoted || file.at(i) != '\r'; ++i) {
        if (file[i] == '"') {
            if (quoted && file[i + 1] == '"') {
                fields.back() += file[++i];
            } else {
                quoted = !quoted;
            }
        } else if (file[i] == ',' && !quoted) {
            fields.emplace_back();
        } else {
            fields.back() += file[i];
        }
    }
    return fields;
}

TEST_F(LineExport, FeetAndInchesBecomeDecimalFeet)
{
    const auto line = MakeLineOfOneStation("Canal");
    // The ß is outside ASCII, which is why this file begins with the UTF-8 mark and the other one
    // doesn't.
    ABL::StorePointCode(FindPoint(line, "TP1"), L"Stra\u00DFe \"A\"", {});
    UTL::UtilitySettingsC::Get().SetDistanceUnit(2);

    const auto file = HRN::ExportText({line, MakeLine("Empty", 0.0)});
    ASSERT_TRUE(file);
    EXPECT_TRUE(file->m_bytes.starts_with("\xEF\xBB\xBFLine: Canal\r\n"));
    const auto fields = ReadRow(file->m_bytes, "TP1,");
    ASSERT_EQ(fields.size(), 12U);
    // 1.5 m / 0.3048 = 4.921 ft.
    EXPECT_EQ(fields[4], "4.921");
    EXPECT_EQ(fields[11], "Stra\u00DFe \"A\"");
    EXPECT_NE(file->m_bytes.find("\r\n\r\nLine: Empty\r\n"), std::string::npos);
}

}  // namespace
