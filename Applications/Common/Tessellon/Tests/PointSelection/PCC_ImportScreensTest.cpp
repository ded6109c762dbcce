/*
 * Writes small files into the data folder, drives the import and export screens with scripted
 * input and looks at what reaches the model. A usable file closes the screen and fills the
 * reference or the compared cloud. A file without faces, too few points or a full memory leave it
 * open with a message. One test calls the point import directly, to see where a cloud stops taking
 * points.
 */
#include "CPI_Sensor.h"
#include "PCC_ExportMeshController.h"
#include "PCC_ImportResult.h"
#include "PCC_PointsImporterController.h"
#include "PCC_ReferenceScreenTest.h"
#include "PCC_Surface.h"
#include "PCC_SurfaceImporterController.h"
#include "PCC_VectorPointCloud.h"
#include "TST_FullCard.h"

#include <filesystem>
#include <fstream>

namespace {

using ModelC = PCC::AppModel;

class ImportScreensTest : public ReferenceScreenTest {
protected:
    static std::filesystem::path GetDataFolder()
    {
        StringC folder;
        CPI::Sensor()->GetPath(ABL::AppSystemInfoC::eInternalMemory, CPI::SensorC::ftUserAscii, folder);
        return folder.ToUtf8();
    }
    static void WriteFile(const char* name, const std::string& text)
    {
        // Binary keeps the line ends as given, so the size of a file equals that of its text.
        std::ofstream(GetDataFolder() / name, std::ios::binary) << text;
    }
    unsigned GetCount(int item) const
    {
        unsigned count = 0;
        m_pModel->GetItemVal(item, count);
        return count;
    }
};

/// A level square of 10 m, 5 m high, in millimetres.
const std::string square =
    "0\r\n3DFACE\r\n10\r\n0\r\n20\r\n0\r\n30\r\n5000\r\n11\r\n10000\r\n21\r\n0\r\n31\r\n5000\r\n"
    "12\r\n10000\r\n22\r\n10000\r\n32\r\n5000\r\n13\r\n0\r\n23\r\n10000\r\n33\r\n5000\r\n0\r\nEOF\r\n";

TEST_F(ImportScreensTest, FacesBecomeTheReferenceAndGoBackIntoAFile)
{
    WriteFile("Slab v1.2.dxf", square);
    WriteFile("Points.pts", "1 2 3\n");
    Open<PCC::SurfaceImporterController>();
    Act(R"([["Choose", 30, "Millimetres"], ["Key", 0]])");
    EXPECT_FALSE(IsOpen());
    // Only the last extension is taken off; the dot in v1.2 stays.
    EXPECT_EQ(m_pModel->GetItemWStr(ModelC::MI_ReferenceName), StringC("Slab v1.2"));
    // The four corners of the one face make two triangles.
    EXPECT_EQ(GetCount(ModelC::MI_ReferenceTotalTriangles), 2u);
    // With millimetres chosen, 5000 in the file is 5 m, and a height of 5.25 lies 0.25 above it.
    EXPECT_NEAR(Measure({3, 4, 5.25}), 0.25, 1e-6);

    // The proposed name is that of the source, which is never overwritten.
    Open<PCC::ExportMeshController>();
    Act(R"([["Key", 0]])");
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(std::filesystem::file_size(GetDataFolder() / "Slab v1.2.dxf"), square.size());
    PCC::Surface copy;
    const std::filesystem::path exported = GetDataFolder() / "Slab v1.2 (2).dxf";
    ASSERT_TRUE(std::filesystem::exists(exported));
    // The scale is 1.0 this time, so the distance of 0.25 below also shows that the export wrote
    // metres.
    ASSERT_EQ(
        PCC::SurfaceImporterController::ImportSurface(copy, StringC(exported.c_str()), PCC::RS_FromDxf3DFace, 1.0),
        PCC::IR_Done);
    EXPECT_NEAR(copy.Project({3, 4, 5.25}).Distance, 0.25, 1e-6);
    // Neither the import nor the export may leave a temporary file anywhere below the test's
    // folder.
    for (const auto& file : std::filesystem::recursive_directory_iterator(m_folder.GetPath())) {
        EXPECT_EQ(file.path().filename().string().find("QV_TempFile"), std::string::npos);
    }
}

TEST_F(ImportScreensTest, PointFilesAreChosenByTypeAndRememberIt)
{
    WriteFile("Slab.dxf", square);
    WriteFile("Site.pts", "0 0 1\n10 0 1\n0 10 1\n10 10 1\n");
    Open<PCC::SurfaceImporterController>();
    Act(R"x([["Choose", 29, "Point cloud (PTS)"], ["Key", 0]])x");
    EXPECT_EQ(m_pModel->GetItemWStr(ModelC::MI_ReferenceName), StringC("Site"));
    EXPECT_EQ(GetCount(ModelC::MI_ReferenceTotalPoints), 4u);
    EXPECT_EQ(GetCount(ModelC::MI_ReferenceTotalTriangles), 0u);

    // Empties the model, or the name from the first import would satisfy the check below.
    m_pModel->InitItems();
    Open<PCC::SurfaceImporterController>();
    // No type is chosen here. Slab.dxf lies in the folder too, so getting Site shows that the last
    // type was remembered.
    Act(R"([["Key", 0]])");
    EXPECT_EQ(m_pModel->GetItemWStr(ModelC::MI_ReferenceName), StringC("Site"));
}

TEST_F(ImportScreensTest, AFileWithoutFacesLeavesTheScreenOpen)
{
    WriteFile("Empty.dxf", "0\nEOF\n");
    Open<PCC::SurfaceImporterController>();
    Act(R"([["Key", 0]])");
    EXPECT_TRUE(IsOpen());
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8011});
    EXPECT_EQ(m_pModel->GetReference(), nullptr);
}

TEST_F(ImportScreensTest, ALookAtAnotherTypeKeepsTheFile)
{
    // Comes before Wall.txt in the alphabet, so a list that merely started again at its first file
    // would be noticed.
    WriteFile("A.txt", "1 0 0 1\n");
    WriteFile("Wall.txt", "1 0 0 1\n2 10 0 1\n3 0 10 1\n");
    Open<PCC::SurfaceImporterController>();
    Act(R"([["Choose", 29, "Text: point id, easting, northing, height"], ["Choose", 33, "Wall.txt"]])");
    Act(R"([["Choose", 29, "DXF"], ["Choose", 29, "Text: point id, easting, northing, height"]])");
    EXPECT_EQ(GetText(33), "Wall.txt");
}

TEST_F(ImportScreensTest, TooFewPointsAreNoReference)
{
    // Two points span no surface. The message is the same as for a file without faces.
    WriteFile("Two.pts", "0 0 1\n10 0 1\n");
    Open<PCC::SurfaceImporterController>();
    Act(R"x([["Choose", 29, "Point cloud (PTS)"], ["Key", 0]])x");
    EXPECT_TRUE(IsOpen());
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8011});
    EXPECT_EQ(m_pModel->GetReference(), nullptr);
}

TEST_F(ImportScreensTest, AFullMemoryHasItsRoomBack)
{
    std::string faces;
    for (int i = 0; i < 500; ++i) {
        // Takes the face without the end of the file, so that 500 of them can follow each other
        // before a single end.
        faces += square.substr(0, square.find("0\r\nEOF"));
    }
    WriteFile("Slab.dxf", faces + "0\r\nEOF\r\n");
    Open<PCC::SurfaceImporterController>();
    {
        // Lives only in this block: the file is written before it, and the checks come after it.
        const TST::FullCardC card(20000);
        Act(R"([["Key", 0]])");
    }
    EXPECT_TRUE(IsOpen());
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8012});
    for (const auto& file : std::filesystem::recursive_directory_iterator(m_folder.GetPath())) {
        EXPECT_EQ(file.path().filename().string().find("QV_TempFile"), std::string::npos);
    }
}

TEST_F(ImportScreensTest, PointsBecomeTheComparedCloud)
{
    // The heading and the line with nan give no point, so two remain of four lines. The separators
    // may differ from line to line.
    WriteFile("Measured.txt", "Name E N H\nP1,1000,2000,3000\nP2;nan;2;3\nP3 4000 5000 6000\n");
    Open<PCC::PointsImporterController>();
    Act(R"([["Choose", 34, "Text: point id, northing, easting, height"], ["Choose", 35, "Millimetres"], ["Key", 0]])");
    EXPECT_FALSE(IsOpen());
    ASSERT_NE(m_pModel->GetComparedCloud(), nullptr);
    ASSERT_EQ(m_pModel->GetComparedCloud()->GetPointCount(), 2u);
    // This format has the northing first: 1000 becomes y = 1 m and 2000 becomes x = 2 m.
    EXPECT_DOUBLE_EQ(m_pModel->GetComparedCloud()->GetPoint(0).x, 2.0);
    EXPECT_DOUBLE_EQ(m_pModel->GetComparedCloud()->GetPoint(0).y, 1.0);
    // Unlike the name of a reference, that of a cloud keeps the extension.
    EXPECT_EQ(m_pModel->GetItemWStr(ModelC::MI_ComparedName), StringC("Measured.txt"));
}

TEST_F(ImportScreensTest, TakesThePointsThatACloudCanHold)
{
    std::string text;
    // Ten lines more than the cloud takes. The surplus is dropped, and the import still counts as
    // done.
    for (int i = 0; i < 900010; ++i) {
        text += "1 2 3\n";
    }
    WriteFile("Many.pts", text);
    PCC::VectorPointCloud cloud;
    EXPECT_EQ(PCC::PointsImporterController::ImportPoints(StringC((GetDataFolder() / "Many.pts").c_str()), cloud,
                                                          PCC::RS_FromPts, 1.0),
              PCC::IR_Done);
    EXPECT_EQ(cloud.GetPointCount(), 900000u);
}

}  // namespace
