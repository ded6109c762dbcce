// What the readers make of damaged files. Run on demand, for as long as one likes, with the sanitizers:
//   SECONDS=600 TessellonPartsTests --gtest_also_run_disabled_tests --gtest_filter='DamagedFiles*'

#include "IO_IOException.h"
#include "PCC_ColorScale.h"
#include "PCC_ColorScaleTemplates.h"
#include "PCC_PointsImporterController.h"
#include "PCC_ReferenceSource.h"
#include "PCC_Surface.h"
#include "PCC_SurfaceImporterController.h"
#include "PCC_VectorPointCloud.h"
#include "PCC_VellorSolid.h"
#include "SIO_SdbReader.h"
#include "TST_Damage.h"
#include "TST_Job.h"

#include <boost/property_tree/ptree.hpp>

#include <fstream>

namespace PCC {
namespace {

// Small, but it leads through many branches: units, a layer with a colour, a block that inserts
// itself, an INSERT with factor, angle, three columns and two rows, a polyface mesh, a bulge, and
// entities outside of blocks. Even undamaged it needs a reader that stops at the block within
// itself.
constexpr char DRAWING[] =
    "0\nSECTION\n2\nHEADER\n9\n$"
    "INSUNITS\n70\n6\n0\nENDSEC\n0\nSECTION\n2\nTABLES\n0\nTABLE\n2\nLAYER\n70\n1\n0\nLAYER\n"
    "2\nWalls\n70\n0\n62\n3\n0\nENDTAB\n0\nENDSEC\n0\nSECTION\n2\nBLOCKS\n0\nBLOCK\n2\nWindow\n10\n0\n20\n0\n30\n0\n0\n"
    "3DFACE\n8\n0\n10\n0\n20\n0\n30\n0\n11\n1\n21\n0\n31\n0\n12\n1\n22\n1\n32\n0\n13\n0\n23\n1\n33\n0\n0\nINSERT\n2\n"
    "Window\n10\n1\n20\n1\n0\nENDBLK\n0\nENDSEC\n0\nSECTION\n2\nENTITIES\n0\nINSERT\n8\nWalls\n2\nWindow\n10\n5\n20\n"
    "6\n30\n7\n41\n2\n50\n30\n70\n3\n71\n2\n44\n2\n45\n2\n0\nPOLYLINE\n8\nWalls\n66\n1\n70\n64\n71\n4\n72\n1\n0\nVERTEX"
    "\n"
    "70\n192\n10\n0\n20\n0\n30\n0\n0\nVERTEX\n70\n192\n10\n1\n20\n0\n30\n0\n0\nVERTEX\n70\n192\n10\n1\n20\n1\n30\n0\n0"
    "\n"
    "VERTEX\n70\n128\n71\n1\n72\n2\n73\n3\n0\nSEQEND\n0\nLWPOLYLINE\n90\n2\n70\n1\n43\n0\n10\n0\n20\n0\n42\n0."
    "5\n10\n3\n"
    "20\n4\n0\nLINE\n10\n0\n20\n0\n30\n0\n11\n5\n21\n5\n31\n5\n0\nPOINT\n10\n3\n20\n4\n30\n5\n0\n3DFACE\n8\nWalls\n10\n"
    "0\n"
    "20\n0\n30\n0\n11\n9\n21\n0\n31\n0\n12\n9\n22\n9\n32\n0\n13\n0\n23\n9\n33\n1\n0\nENDSEC\n0\nEOF\n";

class DamagedFilesTest : public TST::JobTestC {
protected:
    std::string GetFile(const char* name) const { return (m_folder.GetPath() / name).string(); }

    static std::string ReadFile(const std::string& path)
    {
        std::ifstream file(path, std::ios::binary);
        // Reads to the end byte by byte. A file that can't be opened gives an empty string.
        return {std::istreambuf_iterator<char>(file), {}};
    }

    // Reads damaged copies of the content once for each type. The callback gets no data but reads
    // from path, so the copies have to be there under this name. The result of the import isn't
    // checked, since a damaged copy may still be readable.
    void ImportSurfaces(const std::string& content, const char* name, std::initializer_list<int> types)
    {
        const std::string path = GetFile(name);
        for (const int type : types) {
            TST::ReadDamagedCopies(content, path, [&] {
                // IOException is the accepted way to refuse a file; any other exception leaves the
                // callback. The surface is new for each copy, so nothing remains from the last
                // one.
                try {
                    Surface surface;
                    SurfaceImporterController::ImportSurface(surface, StringC(path), type, 1.0);
                } catch (const IO::IOException&) {
                    // Told to the user.
                }
            });
        }
    }
};

TEST_F(DamagedFilesTest, DISABLED_Drawing)
{
    ImportSurfaces(DRAWING, "wall.dxf", {RS_FromDxf3DFace, RS_FromDxf3DFacePoints, RS_FromDxfPoints});
}

TEST_F(DamagedFilesTest, DISABLED_Stl)
{
    // A binary STL file has a header of 80 bytes, a count of 4 bytes and 50 bytes per triangle:
    // twelve floats for normal and corners, then two bytes of attributes. Two triangles make 184
    // bytes. The header is blank because a text file begins with "solid".
    std::string binary(80, ' ');
    // The length is needed, as the string would otherwise end at the first zero byte.
    binary += std::string("\x02\0\0\0", 4);
    for (const std::initializer_list<float>& triangle :
         {std::initializer_list<float>{0, 0, 1, 0, 0, 0, 1, 0, 0, 1, 1, 0}, {0, 0, 1, 0, 0, 0, 1, 1, 0, 0, 1, 0}}) {
        binary.append(reinterpret_cast<const char*>(triangle.begin()), triangle.size() * sizeof(float));
        binary += std::string(2, '\0');
    }
    ImportSurfaces(binary, "binary.stl", {RS_FromStl});
    ImportSurfaces(
        "solid wall\nfacet normal 0 0 1\nouter loop\nvertex 0 0 0\nvertex 1 0 0\nvertex 1 1 0\nendloop\n"
        "endfacet\nendsolid wall\n",
        "text.stl", {RS_FromStl});
}

TEST_F(DamagedFilesTest, DISABLED_Points)
{
    const std::string path = GetFile("points.txt");
    for (const int type : {RS_FromPts, RS_FromPtsXY, RS_FromPtsYX}) {
        // The lines mix separators, so that each type finds some it can read: the third suits the
        // plain type, the ones with names suit the other two. An empty line and one without
        // coordinates are there as well.
        TST::ReadDamagedCopies("A1;1.5;2.5;3.5\nA2,2,3,4\n1.5 2.5 3.5 200 10 20 30\n\n# x\nA3\t1e3\t2\t3\n", path, [&] {
            try {
                VectorPointCloud cloud;
                PointsImporterController::ImportPoints(StringC(path), cloud, type, 1.0);
            } catch (const IO::IOException&) {
                // Told to the user.
            }
        });
    }
}

TEST_F(DamagedFilesTest, DISABLED_ColourScales)
{
    const std::string path = GetFile("scales.xml");
    const auto scale = ColorScale::Create();
    scale->m_strName = L"Walls";
    scale->AddStop({{255, 0, 0}, -0.04});
    scale->AddStop({{0, 0, 255}, 0.04});
    scale->CalculateScale();
    // The file comes from the program's own writer and holds two scales, so damage can also hit
    // the transition between them.
    ASSERT_TRUE(WriteColorScaleFile(StringC(path), {scale, scale}));
    // ReadFile runs before the first copy is made, so the intact content is in memory when the
    // file at path is replaced.
    TST::ReadDamagedCopies(ReadFile(path), path, [&] {
        try {
            ReadColorScaleFile(StringC(path), [](const std::shared_ptr<ColorScale>& read) {
                // Damage can cost a scale its stops, and it is calculated only with at least two.
                // The value 0.01 lies between the stops at -0.04 and 0.04.
                if (read->StopCount() > 1) {
                    read->CalculateScale();
                    read->GetColor(0.01);
                }
            });
        } catch (const boost::property_tree::ptree_error&) {
            // Told to the user.
        } catch (const IO::IOException&) {
            // The same.
        }
    });
}

TEST_F(DamagedFilesTest, DISABLED_Scan)
{
    const std::string path = GetFile("scan.sdb");
    const std::vector<SIO::SdbPointC> points(500, {1.0, 2.0, 3.0, 100, {1, 2, 3}});
    SIO::SdbWriterC writer;
    ASSERT_EQ(writer.Create(StringC(path)), 0);
    ASSERT_EQ(writer.WritePoints(points.data(), 500), 0);
    // Closed before ReadFile, so that the file is complete when its bytes are taken.
    ASSERT_EQ(writer.Close(), 0);
    // Nothing is caught here, so an exception from ReadScanClouds would leave the callback.
    TST::ReadDamagedCopies(ReadFile(path), path, [&] {
        std::vector<std::shared_ptr<C3D::CloudC>> clouds;
        ReadScanClouds(StringC(path), clouds);
    });
}

}  // namespace
}  // namespace PCC
