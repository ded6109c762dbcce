/*
 * Writes reports from a small model and checks their content by XPath. The constructor compares
 * three points with a floor, so a test can call Write at once; one that needs distances for a new
 * cloud has to call Compare again first. Read then loads Report.xml from the test folder and
 * returns one value. The last test sends the XML on through stylesheets, and both there and after
 * a cancelled run the file that was there before has to survive.
 */
#include "PCC_Report.h"

#include "IO_File.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbInstrument.h"
#include "ODM_DbTechnicalPoint.h"
#include "OS_XmlDocument.h"
#include "OS_XmlNode.h"
#include "PCC_AppModel.h"
#include "PCC_CalculationCommand.h"
#include "PCC_PlaneHz.h"
#include "PCC_Progress.h"
#include "PCC_SectionsModel.h"
#include "PCC_Stylesheet.h"
#include "PCC_VectorPointCloud.h"
#include "SDI_Position.h"
#include "TST_Job.h"
#include "TST_Medium.h"

#include <fstream>

namespace PCC {
namespace {

// A test sets the flag before it calls Write, so the writer learns of the cancellation whenever it
// first asks.
struct SinkT final : ProgressI {
    void SetProgress(float) override {}
    bool IsCancelled() override { return m_bCancelled; }

    bool m_bCancelled = false;
};

/// Three points above a floor, one of them beyond the limits of the settings.
class ReportTest : public TST::JobTestC {
protected:
    ReportTest()
    {
        m_report.SetModel(&m_model);
        auto* floor = new PlaneHz;
        floor->AddPoint({10.0, 20.0, 100.0}, "F1");
        // This is an EXPECT because GoogleTest's ASSERT macros can't be used in a constructor.
        EXPECT_TRUE(floor->Calculate());
        // The quotation marks and the ampersand have to be escaped in an XML attribute; the test
        // reads the name back to prove that they are.
        m_model.SetReference(floor, "Floor \"A\" & B");
        auto* cloud = new VectorPointCloud;
        // The deviations are +0.01, -0.02 and +3 m. The last one is counted as excluded, which
        // leaves two points for the list.
        for (const double height : {100.01, 99.98, 103.0}) {
            cloud->AddPoint({10.0, 20.0, height});
        }
        m_model.SetComparedCloud(cloud);
        Compare();
        // Execute doesn't stand in for these two calls here: the statistics and the histogram are
        // brought up to date from the fresh distances, so they come after Compare.
        m_model.UpdateStatistics();
        m_model.UpdateHistogram();
    }

    void Compare()
    {
        CalculationCommand calculation;
        calculation.SetModel(&m_model);
        EXPECT_TRUE(calculation.Execute());
    }

    StringC GetPath(const char* name) const { return StringC((m_folder.GetPath() / name).string()); }

    // The file is loaded anew for each value, so a test may write the report again and read on.
    // Where the path finds nothing, the tests expect an empty string.
    StringC Read(const char* xpath)
    {
        OS::XmlDocumentC document;
        EXPECT_TRUE(document.Load(GetPath("Report.xml")));
        return document.SelectFirst(xpath).GetText();
    }

    AppModel& m_model = *new AppModel;
    Report m_report;
    SinkT m_progress;
};

// The elements are in the namespace urn:Tessellon-3.00, so a plain name in XPath wouldn't find
// them; local-name() ignores the namespace.
constexpr const char* ROOT = "/*[local-name()='Tessellon']";

TEST_F(ReportTest, HasPointsAndStatistics)
{
    ASSERT_TRUE(m_report.Write(GetPath("Report.xml"), m_progress));
    // The expected values follow from the fixture: 99.98 less 100 gives -0.020000, which is also
    // the first peak, as 20 mm below outweighs 10 mm above. XPath counts from 1, so Point[2] is
    // the second point added.
    const std::pair<const char*, const char*> cases[] = {
        {"/@xmlVersion", "3.00"},
        {"/*[local-name()='ReferenceInfo']/@name", "Floor \"A\" & B"},
        {"/*[local-name()='Statistics']/@excludedPointCount", "1"},
        {"/*[local-name()='Statistics']/@errorMin", "-0.020000"},
        {"/*[local-name()='PointCloud']//*[local-name()='Point'][2]/@z", "99.980000"},
        {"/*[local-name()='PointCloud']//*[local-name()='Point'][2]/*/@dist", "-0.020000"},
        {"/*[local-name()='PointCloud']//*[local-name()='Point'][3]", ""},
        {"/*[local-name()='Job']/@name", "Site"},
        {"//*[local-name()='Peak'][1]/*/@dist", "-0.020000"},
        {"//*[local-name()='Peak'][1]/@side", "below"}};
    for (const auto& [path, value] : cases) {
        EXPECT_EQ(Read((std::string(ROOT) + path).c_str()), StringC(value)) << path;
    }
    // The estimate may be too small by a factor of three at most: a file of 3000 bytes needs an
    // estimate of at least 1000.
    EXPECT_GE(m_report.CalculateSize() * 3, IO::File::GetSize(m_folder.GetPath() / "Report.xml"));
}

TEST_F(ReportTest, AStrayPointHidesNoDent)
{
    auto* cloud = new VectorPointCloud;
    // Multiplying by 100 spreads the points in x, to 55, 12, 8 and 10.1, so that they are metres
    // apart and can be peaks of their own. The stray 0.45 m mustn't raise the bar so far that the
    // 20 mm are lost, yet 1 mm must still not count.
    for (const double deviation : {0.45, 0.02, -0.02, 0.001}) {
        cloud->AddPoint({10.0 + 100.0 * deviation, 20.0, 100.0 + deviation});
    }
    m_model.SetComparedCloud(cloud);
    Compare();
    ASSERT_TRUE(m_report.Write(GetPath("Report.xml"), m_progress));
    EXPECT_NE(Read("//*[local-name()='Peak'][3]/@z"), StringC());
    EXPECT_EQ(Read("//*[local-name()='Peak'][4]/@z"), StringC()) << "noise";
}

TEST_F(ReportTest, ScanPointsAreLeftOutWhereNobodyListsThem)
{
    // The fixture's points have no IDs and therefore no names. They vanish from the list, but the
    // peaks are still found among them.
    m_report.LeaveOutUnnamedPoints();
    ASSERT_TRUE(m_report.Write(GetPath("Report.xml"), m_progress));
    EXPECT_EQ(Read("//*[local-name()='PointCloud']//*[local-name()='Point']/@z"), StringC());
    EXPECT_EQ(Read("//*[local-name()='Peak'][1]/@z"), StringC("99.980000"));
}

TEST_F(ReportTest, TheFileBeforeSurvivesACancelledOne)
{
    std::ofstream(m_folder.GetPath() / "Report.xml") << "of yesterday";
    auto* cloud = new VectorPointCloud;
    for (int i = 0; i < 5000; ++i) {
        cloud->AddPoint({10.0, 20.0, 100.01});
    }
    m_model.SetComparedCloud(cloud);
    Compare();
    // The flag is set after the comparison, so only the writing is cancelled.
    m_progress.m_bCancelled = true;
    EXPECT_FALSE(m_report.Write(GetPath("Report.xml"), m_progress));
    std::string text;
    std::getline(std::ifstream(m_folder.GetPath() / "Report.xml"), text);
    EXPECT_EQ(text, "of yesterday");
    // The unfinished report has a name of its own, and neither it nor a partial Report.xml may
    // remain.
    EXPECT_FALSE(std::filesystem::exists(m_folder.GetPath() / "Report.xml.part"));
}

TEST_F(ReportTest, NamesMeasuredPointsAndTheInstrumentInUse)
{
    ODM::DbInstrumentC::Create(GetJob(), "Borrowed");
    // The job has two instruments, and the report has to pick this one, known by its serial
    // number.
    ODM::DbInstrumentC::Create(GetJob(), "Own")->SetSerialNumber("4711");
    const auto point =
        ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), "P7"), SDI::PositionC());
    auto* measured = new VectorPointCloud;
    // The job has no point 999999. Such a point gets no name to check, but it must still be listed
    // with its distance of 0.02 m.
    for (const unsigned id : {point.GetUniqueId(), 999999U}) {
        measured->AddPoint({10.0, 20.0, 100.02});
        measured->AddId(id);
    }
    m_model.SetSurveyCloud(measured);
    Compare();
    ASSERT_TRUE(m_report.Write(GetPath("Report.xml"), m_progress));
    EXPECT_EQ(Read("//*[local-name()='SurveyCloud']//*[local-name()='Point'][1]/@name"), StringC("P7"));
    EXPECT_EQ(Read("//*[local-name()='SurveyCloud']//*[local-name()='Point'][2]/*/@dist"), StringC("0.020000"));
    EXPECT_EQ(Read("//*[local-name()='Instrument']/@serial"), StringC("4711"));

    SDI::PositionC located;
    // From here on the only measured point comes from GNSS. The compared cloud goes too, so
    // nothing is left that the total station could have measured, and the report must not name it.
    located.SetInstrumentGroup(SDI::PositionC::IG_GNSS);
    point->SetPosition(located);
    measured = new VectorPointCloud;
    measured->AddPoint({10.0, 20.0, 100.02});
    measured->AddId(point.GetUniqueId());
    m_model.SetSurveyCloud(measured);
    m_model.SetComparedCloud(nullptr);
    Compare();
    ASSERT_TRUE(m_report.Write(GetPath("Report.xml"), m_progress));
    EXPECT_EQ(Read("//*[local-name()='Instrument']/@serial"), StringC()) << "the total station didn't measure it";
}

TEST_F(ReportTest, HasSectionsWithoutDesign)
{
    SectionsModel& sections = *new SectionsModel;
    GUI::ModelHandlerC holder;
    holder.SetModel(&sections);
    for (const double chainage : {0.0, 10.0}) {
        const auto section = Section::Create();
        // Sections are listed in the order they are added, so the second one has chainage 10,
        // written with six decimals.
        section->m_Chainage = chainage;
        section->m_Center = {0.0, chainage, 0.0};
        section->m_Normal = {0.0, 1.0, 0.0};
        sections.m_Sections.push_back(section);
    }
    m_model.m_sectionsModel = &sections;
    EXPECT_TRUE(m_report.Write(GetPath("Report.xml"), m_progress));
    EXPECT_EQ(Read("//*[local-name()='Section'][2]/@chainage"), StringC("10.000000"));
    // The holder ends with the test body while the model belongs to the fixture, so the pointer is
    // taken out before the sections lose their holder.
    m_model.m_sectionsModel = nullptr;
}

/// One is shown by both sections, as happens near the end.
TEST_F(ReportTest, TellsHowManyMeasuredPointsAreInNoSection)
{
    auto* measured = new VectorPointCloud;
    for (const unsigned id : {1, 2, 3}) {
        measured->AddPoint({10.0, 20.0, 100.0});
        measured->AddId(id);
    }
    m_model.SetSurveyCloud(measured);
    SectionsModel& sections = *new SectionsModel;
    GUI::ModelHandlerC holder;
    holder.SetModel(&sections);
    for (int i = 0; i < 2; ++i) {
        const auto section = sections.m_Sections.emplace_back(Section::Create());
        section->m_Center = {0.0, 0.0, 0.0};
        section->m_Normal = {0.0, 1.0, 0.0};
        // Both sections show point 1, so points 2 and 3 are in none and the answer is 2.
        // Subtracting each mention from the three points would give 1.
        section->m_Points.AddId(1);
    }
    m_model.m_sectionsModel = &sections;
    EXPECT_TRUE(m_report.Write(GetPath("Report.xml"), m_progress));
    EXPECT_EQ(Read("//*[local-name()='Sections']/@pointsInNone"), StringC("2"));
    m_model.m_sectionsModel = nullptr;
}

TEST_F(ReportTest, GoesThroughAStylesheet)
{
    // The text stops inside the open template, so whoever uses it has to add the body and the
    // closing tags. Used alone it isn't well-formed XML, which the end of the test relies on.
    constexpr const char* begin = R"(<?xml version="1.0"?>
<xsl:stylesheet version="1.0"
  xmlns:xsl="http://www.w3.org/1999/XSL/Transform"
  xmlns:t="urn:Tessellon-3.00">
  <xsl:output method="text"/>
  <xsl:variable name="fileExt" select="'csv' "/>
  <xsl:variable name="xmlVersion">3.00</xsl:variable>
  <xsl:template match="/">)";
    std::ofstream(m_folder.GetPath() / "Good.xsl")
        << begin << R"x(<xsl:value-of select="count(//t:PointCloud//t:Point)"/></xsl:template></xsl:stylesheet>)x";
    // No template is called "none", so this stylesheet is well-formed but can't be carried out.
    std::ofstream(m_folder.GetPath() / "Bad.xsl")
        << begin << R"(<xsl:call-template name="none"/></xsl:template></xsl:stylesheet>)";
    ASSERT_TRUE(m_report.Write(GetPath("Report.xml"), m_progress));

    StringC error;
    const XslVariables variables = ReadStylesheetVariables(error, GetPath("Good.xsl"));
    // The extension is given as an XPath string in select and the version as element text. Both
    // forms have to work, without the quotation marks or the blank after them.
    EXPECT_EQ(variables.m_strFileExt, StringC("csv"));
    EXPECT_EQ(variables.m_strXmlVersion, StringC("3.00"));
    EXPECT_TRUE(IsReportStylesheet(GetPath("Good.xsl")));
    // Being XML isn't enough to be offered as a stylesheet.
    EXPECT_FALSE(IsReportStylesheet(GetPath("Report.xml")));

    std::ofstream(m_folder.GetPath() / "Points.csv") << "of yesterday";
    TransformReportWithXsl(error, GetPath("Report.xml"), GetPath("Good.xsl"), GetPath("Points.csv"));
    EXPECT_EQ(error, StringC());
    EXPECT_TRUE(TST::IsOnMedium(m_folder.GetPath() / "Points.csv")) << "a power failure would leave it empty";
    // The report before survives a stylesheet that fails.
    TransformReportWithXsl(error, GetPath("Report.xml"), GetPath("Bad.xsl"), GetPath("Points.csv"));
    EXPECT_NE(error, StringC());
    std::string text;
    std::getline(std::ifstream(m_folder.GetPath() / "Points.csv"), text);
    // This is still the result of the good stylesheet: the two points within the limits.
    EXPECT_EQ(text, "2");

    // What the user reads names the file to look at.
    TransformReportWithXsl(error, GetPath("Report.xml"), GetPath("Good.xsl"), GetPath("no card/Points.csv"));
    EXPECT_NE(error.Find("Points.csv"), -1) << error;
    // Opening the stream empties the file first, so just the unclosed beginning is left and
    // parsing fails.
    std::ofstream(m_folder.GetPath() / "Bad.xsl") << begin;
    ReadStylesheetVariables(error, GetPath("Bad.xsl"));
    EXPECT_NE(error.Find("Bad.xsl"), -1) << error;
}

}  // namespace
}  // namespace PCC
