/*
 * Runs the report screen on a small job and reads back what it leaves on disk. The constructor
 * compares two points with a floor and puts one picture in the job; a test then starts a
 * controller with Run, drives it with Act and looks at the files. Without a stylesheet in the
 * formats folder the result is Site.xml, while WritePage first copies one there and gets
 * Site.html. Answers to message boxes are queued before the step that needs them.
 */
#include "PCC_ReportController.h"

#include "GMAT_DateTime.h"
#include "IO_Utils.h"
#include "ODM_DbImgImage.h"
#include "PCC_CalculationCommand.h"
#include "PCC_PlaneHz.h"
#include "PCC_ScreenTest.h"
#include "PCC_VectorPointCloud.h"

#include <fstream>

namespace {

using ModelC = PCC::AppModel;

/// Two points above a floor, and a picture of them in the job.
class ReportControllerTest : public ScreenTestC {
protected:
    ReportControllerTest()
    {
        auto* floor = new PCC::PlaneHz;
        floor->AddPoint({10.0, 20.0, 100.0}, "F1");
        EXPECT_TRUE(floor->Calculate());
        m_model.SetReference(floor, "Floor");
        auto* cloud = new PCC::VectorPointCloud;
        cloud->AddPoint({10.0, 20.0, 100.01});
        cloud->AddPoint({11.0, 20.0, 99.98});
        m_model.SetComparedCloud(cloud);
        // The reports need distances, so the calculation has to follow both the reference and the
        // cloud: 100.01 and 99.98 against a floor at 100 give +0.01 and -0.02.
        PCC::CalculationCommand calculation;
        calculation.SetModel(&m_model);
        EXPECT_TRUE(calculation.Execute());

        SDI::ImgImageC image;
        image.SetName("Wall");
        image.SetExtension("jpg");
        image.SetTimeStamp(GMAT::Now());
        ODM::DbImgImageC::Create(GetJob(), image);
        std::filesystem::create_directories(GetFolder(IO::F_MeasJob) / "Images");
        // The stream is a temporary, so the file is written and closed by the end of the
        // statement.
        std::ofstream(GetFolder(IO::F_MeasJob) / "Images" / "Wall.jpg") << "picture";
    }

    static std::filesystem::path GetFolder(int folder) { return IO::Utils::GetFolderPath(folder).ToUtf8(); }

    /// With the stylesheet that comes with the application.
    std::string WritePage()
    {
        const std::filesystem::path stylesheet = TEST_DATA "/../../Resources/15035/Formats/Inspection.xsl";
        // The target is a folder, so the file keeps its name. Copying onto an existing file
        // throws, so a test can call this once only.
        std::filesystem::copy(stylesheet.lexically_normal(), GetFolder(IO::F_Formats));
        Run(new PCC::ReportController);
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
        Act(R"([["Key", 0]])");
        return Read(GetFolder(IO::F_Data) / "Site.html");
    }

    static std::string Read(const std::filesystem::path& path)
    {
        // A file that can't be opened reads as empty text, so a missing report shows up as a
        // failed comparison.
        std::ifstream file(path);
        return {std::istreambuf_iterator<char>(file), {}};
    }
};

TEST_F(ReportControllerTest, WritesPointsWithThePicturesBeside)
{
    Run(new PCC::ReportController);
    Act(R"([["Key", 0]])");
    const std::string report = Read(GetFolder(IO::F_Data) / "Site.xml");
    EXPECT_NE(report.find("dist=\"-0.020000\""), std::string::npos) << report;
    EXPECT_NE(report.find("folder=\"Site_Images\""), std::string::npos);
    EXPECT_EQ(Read(GetFolder(IO::F_Data) / "Site_Images" / "Wall.jpg"), "picture");
}

TEST_F(ReportControllerTest, TheFirstReportIsAPage)
{
    const std::string page = WritePage();
    // The two Base64 texts are the start of a PNG file, for the drawn deviations, and the word
    // "picture", which is the content of Wall.jpg.
    for (const char* text : {"Floor", "F1", "-0.020", "below the design", "base64,iVBOR", "base64,cGljdHVyZQ=="}) {
        EXPECT_NE(page.find(text), std::string::npos) << text;
    }
}

TEST_F(ReportControllerTest, ThePictureNamesPointsOfTheJob)
{
    PCC::PointCloudI& cloud = *m_model.GetComparedCloud();
    for (const char* id : {"P7", "P8"}) {
        // IDs follow the order of the points, so P8 belongs to the second one, 20 mm below the
        // floor.
        cloud.AddId(StorePoint(id).GetUniqueId());
    }
    EXPECT_NE(WritePage().find(">P8</text>"), std::string::npos);
}

TEST_F(ReportControllerTest, PointsFarFromTheDesignDontLookPerfect)
{
    auto* cloud = new PCC::VectorPointCloud;
    // This point is 10 m above the floor. The new cloud has no distances yet, hence the second
    // calculation.
    cloud->AddPoint({10.0, 20.0, 110.0});
    m_model.SetComparedCloud(cloud);
    PCC::CalculationCommand calculation;
    calculation.SetModel(&m_model);
    ASSERT_TRUE(calculation.Execute());
    const std::string page = WritePage();
    EXPECT_NE(page.find("None of the points lies near the design."), std::string::npos) << page;
    // An empty page would pass here too; the check before it proves that there is a page.
    EXPECT_EQ(page.find("+0.000"), std::string::npos) << page;
}

TEST_F(ReportControllerTest, NamesThePicturesInTheJobsFolder)
{
    Run(new PCC::ReportController);
    // This choice sends the report to the job's own folder. Wall.jpg already lies in Images there,
    // so the report refers to that folder instead of Site_Images.
    Act(R"([["Choose", 79, 5], ["Key", 0]])");
    const std::string report = Read(GetFolder(IO::F_MeasJob) / "Site.xml");
    EXPECT_NE(report.find("folder=\"Images\""), std::string::npos) << report;
    EXPECT_NE(report.find("filename=\"Wall.jpg\""), std::string::npos);
}

TEST_F(ReportControllerTest, WritesWhatTheStylesheetMakesAsOftenAsWanted)
{
    // The variable fileExt decides the extension, here Site.txt, and the template writes nothing
    // but the number of points, 2 for this cloud.
    std::ofstream(GetFolder(IO::F_Formats) / "Count.xsl") << R"x(<?xml version="1.0"?>
<xsl:stylesheet version="1.0" xmlns:xsl="http://www.w3.org/1999/XSL/Transform" xmlns:t="urn:Tessellon-3.00">
  <xsl:output method="text"/>
  <xsl:variable name="fileExt" select="'txt'"/>
  <xsl:variable name="xmlVersion" select="'3.00'"/>
  <xsl:template match="/"><xsl:value-of select="count(//t:PointCloud//t:Point)"/></xsl:template>
</xsl:stylesheet>)x";
    const auto answer = [](int result) { GUI::ScreenC::Instance()->AnswerNext(result); };
    Run(new PCC::ReportController);
    answer(GUI::MessageDialogC::MBR_No);  // no other report
    Act(R"([["Choose", 77, "Count.xsl"], ["Key", 0]])");
    EXPECT_EQ(Read(GetFolder(IO::F_Data) / "Site.txt"), "2");
    EXPECT_EQ(m_iExitCode, EC_KEY_CONT);

    // The old text tells whether a later run wrote over the file or beside it.
    std::ofstream(GetFolder(IO::F_Data) / "Site.txt") << "of yesterday";
    Run(new PCC::ReportController);       // remembers the stylesheet
    answer(GUI::MessageDialogC::MBR_No);  // no other report
    Act(R"([["Key", 0]])");
    EXPECT_EQ(Read(GetFolder(IO::F_Data) / "Site.txt"), "of yesterday");
    EXPECT_EQ(Read(GetFolder(IO::F_Data) / "Site (2).txt"), "2");
    Run(new PCC::ReportController);
    // Site.txt and Site (2).txt are taken by now, so the next free number is proposed.
    EXPECT_EQ(GetText(80), "Site (3).txt");
    // Entering a name that is taken is allowed, but only a yes lets the report replace the file;
    // one is queued ahead of each step.
    for (const char* step : {R"([["Enter", 80, "Site.txt"]])", R"([["Key", 0]])"}) {
        answer(GUI::MessageDialogC::MBR_Yes);  // overwrite
        Act(step);
    }
    EXPECT_EQ(Read(GetFolder(IO::F_Data) / "Site.txt"), "2");
    // The walk covers the whole test folder, since an intermediate file could be left beside the
    // report or elsewhere. For a name such as Site.xml.part, extension() gives just .part.
    for (const auto& file : std::filesystem::recursive_directory_iterator(m_folder.GetPath())) {
        EXPECT_NE(file.path().extension(), ".tmp");
        EXPECT_NE(file.path().extension(), ".part");
    }
}

}  // namespace
