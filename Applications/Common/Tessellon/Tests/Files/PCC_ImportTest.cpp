/*
 * Runs whole imports on small files and checks the result code, the points or faces that arrive
 * and the progress. The fixture writes the text of a test to a source file and either fills
 * m_surface from it, with points or a drawing, or turns the drawing into a second file of
 * triangles, from which a mesh can be made. Surface and sink live as long as the test, so the
 * points and reports of several imports in one test add up.
 */
#include "DXF_ParserData.h"
#include "IO_IOException.h"
#include "PCC_AsciiImporter.h"
#include "PCC_DxfImporter.h"
#include "PCC_DxfModifier.h"
#include "PCC_ImportResult.h"
#include "PCC_Progress.h"
#include "PCC_ReferenceSource.h"
#include "PCC_Surface.h"
#include "PCC_SurfaceImporterController.h"
#include "TST_ExpectedReport.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

namespace {

// Stands in for the progress bar and its cancel button. A test sets m_bCancelled before the import
// and thus cancels at the first time it is asked.
struct SinkT final : PCC::ProgressI {
    void SetProgress(float percentage) override { m_reported.push_back(percentage); }
    bool IsCancelled() override { return m_bCancelled; }

    std::vector<float> m_reported;
    bool m_bCancelled = false;
};

class Import : public testing::Test {
protected:
    StringC Write(const std::string& text)
    {
        // The temporary stream is closed at the end of the statement, so the file is complete
        // before its path is returned. A second call replaces the text.
        std::ofstream(m_folder.GetPath() / "source", std::ios::binary) << text;
        return StringC((m_folder.GetPath() / "source").c_str());
    }
    StringC GetTarget() const { return StringC((m_folder.GetPath() / "faces.dxf").c_str()); }
    std::string ReadTarget() const
    {
        std::ostringstream text;
        text << std::ifstream(m_folder.GetPath() / "faces.dxf", std::ios::binary).rdbuf();
        return text.str();
    }
    int ImportPoints(const std::string& text, int fileType, double scale = 1.0)
    {
        PCC::AsciiImporter importer;
        importer.SetFileType(fileType);
        importer.SetSurface(&m_surface);
        importer.m_Scale = scale;
        importer.m_Reader.SetPath(Write(text));
        return importer.Import(&m_sink);
    }
    int ImportDrawing(const std::string& text, int entity)
    {
        PCC::DxfImporter importer;
        importer.m_Surface = &m_surface;
        importer.m_EntityType = entity;
        importer.SetFile(Write(text));
        return importer.Import(&m_sink);
    }
    int WriteFaces(const std::string& text, double unitFactor = 1.0)
    {
        PCC::DxfModifier modifier;
        modifier.SetFile(Write(text));
        modifier.m_UnitFactor = unitFactor;
        modifier.SetOutputFile(GetTarget());
        const int result = modifier.WriteTempDxfFaces(&m_sink);
        // The modifier ends with this method, so its count is kept for the test.
        m_uFaceCount = modifier.m_FaceCount;
        return result;
    }

    TST::TempFolderC m_folder;
    PCC::Surface m_surface;
    SinkT m_sink;
    unsigned m_uFaceCount = 0;
};

// Corners 1 and 2 are fixed at (0, 0, 1) and (10, 0, 1). The others come as text, so that a test
// can leave them out or damage them.
std::string Face(const std::string& corner3, const std::string& corner4)
{
    return "0\n3DFACE\n10\n0\n20\n0\n30\n1\n11\n10\n21\n0\n31\n1\n" + corner3 + corner4;
}

const std::string corner3 = "12\n10\n22\n10\n32\n1\n";
const std::string point = "0\nPOINT\n10\n1\n20\n2\n30\n3\n";
/// A quadrilateral, a triangle, one without a fourth corner, one without a third, and points in and outside of a block.
const std::string drawing = "0\nBLOCK\n2\nA\n10\n0\n20\n0\n30\n0\n" + point + "0\nENDBLK\n0\nINSERT\n2\nA\n10\n0\n" +
                            Face(corner3, "13\n0\n23\n10\n33\n1\n") + Face(corner3, "13\n10\n23\n10\n33\n1\n") +
                            Face(corner3, "") + Face("12\nnan\n22\n10\n32\n1\n", "13\n10\n23\n10\n33\n1\n") + point +
                            point + point + "0\nEOF\n";

TEST_F(Import, LongTextsCostNoFaces)
{
    const std::string face = Face("12\n10\n22\n10\n32\n1\n", "13\n0\n23\n10\n33\n1\n");
    std::string umlauts;
    for (int i = 0; i < 1500; ++i) {
        umlauts += "\xC3\xA4";
    }
    // If the rest of a long line were taken for the next line, codes and values would change
    // places and the faces behind it would be lost. The umlauts have 3000 bytes but half as many
    // characters. Two quadrilaterals give four triangles.
    for (const std::string& text : {std::string(2049, 'x'), std::string(2050, 'x'), std::string(9000, 'x'), umlauts}) {
        SCOPED_TRACE(text.size());
        EXPECT_EQ(WriteFaces("0\nTEXT\n1\n" + text + "\n" + face + face + "0\nEOF\n"), PCC::IR_Done);
        EXPECT_EQ(m_uFaceCount, 4u);
    }
}

TEST_F(Import, ADrawingIsWholeOnceItsEndWasRead)
{
    const std::string faces = Face(corner3, "13\n0\n23\n10\n33\n1\n");
    // Empty lines after the end do no harm. Without EOF the result is IR_CutOff, although the face
    // before it was complete.
    for (const auto& [end, result] : std::initializer_list<std::pair<const char*, int>>{
             {"0\nEOF\n", PCC::IR_Done}, {"0\nEOF\n\n\n", PCC::IR_Done}, {"0\nPOINT\n", PCC::IR_CutOff}}) {
        for (const int type : {PCC::RS_FromDxf3DFace, PCC::RS_FromDxf3DFacePoints}) {
            PCC::Surface surface;
            EXPECT_EQ(PCC::SurfaceImporterController::ImportSurface(surface, Write(faces + end), type, 1.0), result);
        }
    }
}

TEST_F(Import, CornersOfFaces)
{
    EXPECT_EQ(ImportDrawing(drawing, DXF::CE_3DFACE), PCC::IR_Done);
    // The face with "nan" in its third corner adds nothing, not even its good corners.
    EXPECT_EQ(m_surface.GetPointCount(), 4u + 3u + 3u);
}

TEST_F(Import, PointsOutsideOfBlocks)
{
    EXPECT_EQ(ImportDrawing(drawing, DXF::CE_POINT), PCC::IR_Done);
    // The point in the block doesn't count, although the block is inserted.
    EXPECT_EQ(m_surface.GetPointCount(), 3u);
}

TEST_F(Import, NothingToImport)
{
    EXPECT_EQ(ImportDrawing("0\nLINE\n10\n1\n20\n1\n0\nEOF\n", DXF::CE_3DFACE), PCC::IR_TooLittle);
    // The heading, the empty line and the one with "nan" are passed over. The two points left are
    // too few for success but stay in the surface.
    EXPECT_EQ(ImportPoints("Point X Y Z\n\nP1 1 2 3\nP2 nan 2 3\nP3 4 5 6\n", PCC::RS_FromPtsXY), PCC::IR_TooLittle);
    EXPECT_EQ(m_surface.GetPointCount(), 2u);
    // There is no EOF here either, but IR_TooLittle is the answer. The target is still a complete
    // drawing without entities.
    EXPECT_EQ(WriteFaces(point), PCC::IR_TooLittle);
    EXPECT_EQ(ReadTarget(),
              "999\r\n   Tessellon temporary dxf file in metres\r\n  0\r\nSECTION\r\n  2\r\nENTITIES\r\n"
              "  0\r\nENDSEC\r\n  0\r\nEOF\r\n");

    PCC::DxfImporter importer;
    importer.SetFile("/nowhere/drawing.dxf");
    {
        // The missing surface is noticed before the file is opened, otherwise the path would
        // already throw here. The block ends the expected report before the second attempt.
        const TST::ExpectedReportC noSurface("m_Surface != nullptr");
        EXPECT_EQ(importer.Import(&m_sink), PCC::IR_Failed);
    }
    importer.m_Surface = &m_surface;
    EXPECT_THROW(importer.Import(&m_sink), IO::IOException);
}

TEST_F(Import, WritesTriangles)
{
    // The quadrilateral is split between corners 1 and 3 into 1-2-3 and 3-4-1, each with its last
    // corner repeated. With feet as the unit 10 becomes 3.048. The height -1e-7 is rounded to six
    // decimals and keeps its sign, hence "-0.000000".
    EXPECT_EQ(WriteFaces(Face(corner3, "13\n0\n23\n10\n33\n-1e-7\n") + "0\nEOF\n", 0.3048), PCC::IR_Done);
    EXPECT_EQ(m_uFaceCount, 2u);
    EXPECT_EQ(ReadTarget(),
              "999\r\n   Tessellon temporary dxf file in metres\r\n  0\r\nSECTION\r\n  2\r\nENTITIES\r\n"
              "  0\r\n3DFACE\r\n  8\r\n0\r\n"
              " 10\r\n0.000000\r\n 20\r\n0.000000\r\n 30\r\n0.304800\r\n"
              " 11\r\n3.048000\r\n 21\r\n0.000000\r\n 31\r\n0.304800\r\n"
              " 12\r\n3.048000\r\n 22\r\n3.048000\r\n 32\r\n0.304800\r\n"
              " 13\r\n3.048000\r\n 23\r\n3.048000\r\n 33\r\n0.304800\r\n"
              "  0\r\n3DFACE\r\n  8\r\n0\r\n"
              " 10\r\n3.048000\r\n 20\r\n3.048000\r\n 30\r\n0.304800\r\n"
              " 11\r\n0.000000\r\n 21\r\n3.048000\r\n 31\r\n-0.000000\r\n"
              " 12\r\n0.000000\r\n 22\r\n0.000000\r\n 32\r\n0.304800\r\n"
              " 13\r\n0.000000\r\n 23\r\n0.000000\r\n 33\r\n0.304800\r\n"
              "  0\r\nENDSEC\r\n  0\r\nEOF\r\n");
}

TEST_F(Import, TrianglesMakeAMesh)
{
    ASSERT_EQ(WriteFaces(drawing), PCC::IR_Done);
    ASSERT_TRUE(m_surface.CreateMeshFromFile(nullptr, GetTarget(), PCC::Surface::FK_Dxf));
    EXPECT_EQ(m_surface.GetMeshInfo().TrianglesCount, m_uFaceCount);
    // The faces lie at height 1, and (5, 2) is inside of them, so the distance is 1.25 - 1.
    EXPECT_NEAR(m_surface.Project({5, 2, 1.25}).Distance, 0.25, 1e-9);
}

TEST_F(Import, CancelsAndStillEndsTheFile)
{
    std::string faces;
    for (int i = 0; i < 1000; ++i) {
        faces += Face(corner3, "");
    }
    m_sink.m_bCancelled = true;
    EXPECT_EQ(WriteFaces(faces), PCC::IR_Cancelled);
    // Cancelling takes effect at the first progress report, after some faces but long before the
    // thousandth. The file still gets its last lines, so it can be read.
    EXPECT_EQ(m_sink.m_reported.size(), 1u);
    EXPECT_GT(m_uFaceCount, 0u);
    EXPECT_LT(m_uFaceCount, 100u);
    EXPECT_TRUE(ReadTarget().ends_with("  0\r\nENDSEC\r\n  0\r\nEOF\r\n"));
    EXPECT_EQ(ImportDrawing(faces, DXF::CE_3DFACE), PCC::IR_Cancelled);
}

// A block that is inserted again and again is read each time; the bar must not move back, and the user can still
// cancel.
TEST_F(Import, ProgressInsideBlocks)
{
    std::string text = "0\nBLOCK\n2\nA\n10\n0\n20\n0\n30\n0\n";
    for (int i = 0; i < 1000; ++i) {
        text += Face(corner3, "");
    }
    text += "0\nENDBLK\n";
    for (int i = 0; i < 20; ++i) {
        text += "0\nINSERT\n2\nA\n10\n0\n";
    }
    EXPECT_EQ(WriteFaces(text + "0\nEOF\n"), PCC::IR_Done);
    // One triangle for each of the 1000 faces, times 20 inserts.
    EXPECT_EQ(m_uFaceCount, 20000u);
    EXPECT_TRUE(std::ranges::is_sorted(m_sink.m_reported));
    // Writing the faces takes up no more than the first half of the bar, unlike the point import,
    // which goes to 100.
    EXPECT_LE(m_sink.m_reported.back(), 50.0F);
}

TEST_F(Import, FurtherColumnsGiveNoPoints)
{
    std::string text;
    for (int i = 0; i < 10; ++i) {
        text += "P" + std::to_string(i) + " 1 2 3";
        for (int column = 0; column < 200; ++column) {
            text += " 7.5";
        }
        text += "\n";
    }
    EXPECT_EQ(ImportPoints(text, PCC::RS_FromPtsXY), PCC::IR_Done);
    // If a long line were read in pieces, the rest would look like further points, with 7.5 as
    // name and coordinates.
    EXPECT_EQ(m_surface.GetPointCount(), 10u);
}

TEST_F(Import, PointFile)
{
    std::string text;
    // One line short of 8192, where progress is reported for the first time, so this import
    // reports nothing. The line added below completes the number and, being the last, gives 100.
    for (int i = 0; i < 8191; ++i) {
        text += "1 2 3\r\n";
    }
    EXPECT_EQ(ImportPoints(text, PCC::RS_FromPts), PCC::IR_Done);
    EXPECT_TRUE(m_sink.m_reported.empty());
    EXPECT_EQ(ImportPoints(text + "1000 2000 3000\r\n", PCC::RS_FromPts, 0.001), PCC::IR_Done);
    EXPECT_EQ(m_sink.m_reported, std::vector<float>{100.0F});
    // Equal points are all kept: 8191 from the first import and 8192 from the second.
    EXPECT_EQ(m_surface.GetPointCount(), 2u * 8191u + 1u);
    m_sink.m_bCancelled = true;
    // Again 8192 lines, so that the import gets as far as its progress step.
    EXPECT_EQ(ImportPoints(text + "1 2 3\r\n", PCC::RS_FromPts), PCC::IR_Cancelled);
}

}  // namespace
