/*
 * Feeds small drawings to the DXF parser and compares what it hands to its processor, written down
 * as text. Read writes the pairs of a test to a temporary file, passes them one by one to the
 * parser and returns the lines that WriterT has collected. The parser may move the reader back
 * while it handles a pair, which is how the content of a block is read again for each INSERT. The
 * last test leaves the parser out and checks the change from object to world coordinates on its
 * own.
 */
#include "DXF_DxfParser.h"

#include "DXF_DxfProcessor.h"
#include "DXF_Number.h"
#include "GMAT_Constants.h"
#include "IO_StreamReader.h"
#include "TST_ExpectedReport.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iomanip>
#include <sstream>

namespace {

// Rounds to six decimals, so expected values with more digits are compared only that far. A
// coordinate that isn't set shows as "-".
std::string ToText(double value)
{
    std::ostringstream text;
    if (GMP::IsNAN(value)) {
        text << "-";
    } else {
        // Rounding -1e-9 gives -0, and adding 0.0 makes it 0, so no sign gets into the text.
        text << std::setprecision(9) << std::round(value * 1e6) / 1e6 + 0.0;  // no -0
    }
    return text.str();
}

std::string ToText(const GMP::Point3DC& point)
{
    return "(" + ToText(point.GetX()) + " " + ToText(point.GetY()) + " " + ToText(point.GetZ()) + ")";
}

// Writes start and end, and for an arc in between its sense, centre and sweep in degrees. Other
// segments look like lines.
std::string ToText(const GMP::SegmentC& segment)
{
    std::string text = ToText(*segment.GetFromPoint());
    if (const auto* arc = dynamic_cast<const GMP::CircularArcC*>(&segment)) {
        // Length by radius is the sweep in radians: a half circle of radius 2 has a length of 2
        // pi, which gives 180. The sign of the radius must not count, hence std::abs.
        text += (arc->IsClockwise() ? " right around " : " left around ") + ToText(arc->GetCenter()) + " by " +
                ToText(arc->GetLength() / std::abs(arc->GetRadius()) * 180 / GMAT::PI);
    }
    return text + " " + ToText(*segment.GetToPoint());
}

/// Writes down what it gets, one line for each entity.
struct WriterT : DXF::DxfProcessorI {
    // False makes the parser skip the entity together with what belongs to it, such as the
    // vertices of a polyline.
    bool BeginEntity(const DXF::ParserDataC& data) override { return data.m_nEntity != m_nRefused; }
    void ProcessPoint(const DXF::PointC& point) override { Add("point " + ToText(point), point); }
    void ProcessLine(const DXF::LineC& line) override { Add("line " + ToText(line), line); }
    void ProcessArc(const DXF::ArcC& arc) override { Add("arc " + ToText(arc), arc); }
    void ProcessPolyline(const DXF::PolylineC& polyline) override
    {
        std::string text = "polyline";
        for (unsigned i = 0; i < polyline.GetSegmentCount(); ++i) {
            GMP::RefCountPtrC<GMP::SegmentC> segment;
            polyline.GetSegment(i, segment);
            text += (i > 0 ? ", " : " ") + ToText(*segment);
        }
        Add(text, polyline);
    }
    bool Process3DFace(const DXF::PointC& c1, const DXF::PointC& c2, const DXF::PointC& c3,
                       const DXF::PointC& c4) override
    {
        if (m_bTakesFaces) {
            m_strText += "face " + ToText(c1) + " " + ToText(c2) + " " + ToText(c3) + " " + ToText(c4) + "\n";
        }
        // After false the parser offers the same face again as a closed polyline, see
        // LeavesOutWhatTheProcessorRefuses.
        return m_bTakesFaces;
    }
    void ProcessLayer(const char* name) override { m_strText += std::string("layer ") + name + "\n"; }

    void Add(std::string text, const DXF::AttributesC& attributes)
    {
        // A colour of 0 isn't written, so black can't be told from no colour. Red is in the lowest
        // byte: ff is red, ff0000 is blue.
        if (attributes.m_RGB != 0) {
            std::ostringstream color;
            color << " colour " << std::hex << attributes.m_RGB;
            text += color.str();
        }
        m_strText += text + "\n";
    }

    int m_nRefused = -1;
    bool m_bTakesFaces = true;
    std::string m_strText;
};

/// Pairs as "code value", separated by "|".
void WriteDrawing(const std::filesystem::path& path, const std::string& pairs)
{
    // Binary, so that the line ends stay as written here on each platform.
    std::ofstream file(path, std::ios::binary);
    std::istringstream rest(pairs + "|0 EOF");
    for (std::string pair; std::getline(rest, pair, '|');) {
        // Only the first blank separates, so values can have blanks or be empty: "1 " gives the
        // code 1 with an empty value. A pair without any blank would be written as both code and
        // value.
        const auto blank = pair.find(' ');
        file << "  " << pair.substr(0, blank) << "\r\n" << pair.substr(blank + 1) << "\r\n";
    }
}

// The writer is a copy, so each call starts with the text the caller gave it and leaves the
// caller's own untouched. Without movesReader the parser can't go back to a block.
std::string Read(const std::string& pairs, WriterT writer = {}, double scale = 1.0, bool movesReader = true)
{
    // Declared before the reader, so it is destroyed after it and the file is no longer in use
    // when the folder goes.
    const TST::TempFolderC folder;
    WriteDrawing(folder.GetPath() / "drawing.dxf", pairs);
    IO::StreamReaderC reader(StringC((folder.GetPath() / "drawing.dxf").c_str()));
    reader.Open(IO::StreamReaderC::SR_Text);
    DXF::DxfParserC parser(writer);
    parser.m_Scale = scale;
    if (movesReader) {
        parser.SetReader(&reader);
    }
    int pairCount = 0;
    while (const char* const code = reader.ReadLine()) {
        // Turned into a number before the next line is read, so nothing depends on the text of the
        // code after that.
        const int number = DXF::ToInteger(code);
        parser.ProcessGroup(number, reader.ReadLine());
        // A parser that keeps going back, for instance into a block that inserts itself, would
        // never reach the end. The limit turns that into a failure instead of a hang.
        if (++pairCount > 1000000) {
            ADD_FAILURE() << "reads without end";
            break;
        }
    }
    return writer.m_strText;
}

// Starts with "|" and therefore has to follow another pair.
const std::string line = "|0 LINE|10 1|20 0|30 0|11 2|21 0|31 0";
const std::string block = "0 BLOCK|8 0|2 A|70 0|10 0|20 0|30 0|3 A|1 " + line + "|0 ENDBLK";

TEST(DxfParser, ReadsEntities)
{
    struct CaseT {
        const char* m_szName;
        std::string m_strPairs;
        std::string m_strExpected;
    };
    // An arc runs counterclockwise, so 270 to 90 passes east and sweeps 180 degrees. A bulge of 1
    // is the tangent of a quarter of the angle, thus a half circle too. The old polyline has the
    // flags 1 and 8, closed and 3D: each vertex keeps its height and a last segment leads back. In
    // the mesh the sign of a corner number is dropped, and a face of three corners repeats the
    // third. Values of one entity must not reach the next: the second arc has no radius and gives
    // nothing.
    const CaseT cases[] = {
        {"line", "0 LINE|8 0|10 1.5|20 -2|30 3e2|11 4|21 5|31 6", "line (1.5 -2 300) (4 5 6)\n"},
        {"no name with a blank after it", "0 LINE |10 1|20 2|11 4|21 5|0 POINT|10 1|20 2|30 3", "point (1 2 3)\n"},
        {"arc across east", "0 ARC|10 5|20 5|30 1|40 2|50 270|51 90",
         "arc (5 3 1) left around (5 5 -) by 180 (5 7 1)\n"},
        {"circle", "0 CIRCLE|10 5|20 5|30 1|40 2", "arc (7 5 1) left around (5 5 -) by 360 (7 5 1)\n"},
        {"arc without radius, after one with", "0 ARC|10 5|20 5|30 1|40 2|50 270|51 90|0 ARC|10 5|20 5|30 1|50 0|51 90",
         "arc (5 3 1) left around (5 5 -) by 180 (5 7 1)\n"},
        {"closed, with a half circle", "0 LWPOLYLINE|90 2|70 1|10 0|20 0|42 1|10 2|20 0",
         "polyline (0 0 -) left around (1 0 -) by 180 (2 0 -), (2 0 -) (0 0 -)\n"},
        {"elevation", "0 LWPOLYLINE|70 0|38 5|10 0|20 0|10 2|20 0|10 2|20 3",
         "polyline (0 0 5) (2 0 5), (2 0 5) (2 3 5)\n"},
        {"seen from below", "0 LWPOLYLINE|70 0|38 5|10 1|20 0|10 2|20 0|210 0|220 0|230 -1",
         "polyline (-1 0 -5) (-2 0 -5)\n"},
        {"one vertex", "0 LWPOLYLINE|70 0|10 0|20 0|0 POINT|10 1|20 2|30 3", "point (1 2 3)\n"},
        {"old polyline",
         "0 POLYLINE|66 1|10 0|20 0|30 9|70 9|0 VERTEX|10 0|20 0|30 1|0 VERTEX|10 3|20 0|30 2|"
         "0 VERTEX|10 3|20 4|30 3|0 SEQEND|8 0|0 POINT|10 1|20 2|30 3",
         "polyline (0 0 1) (3 0 2), (3 0 2) (3 4 3), (3 4 3) (0 0 1)\npoint (1 2 3)\n"},
        // The number 9 stands for no vertex, 5 for a face.
        {"polyface mesh",
         "0 POLYLINE|70 64|0 VERTEX|10 0|20 0|30 1|0 VERTEX|10 1|20 0|30 1|0 VERTEX|10 1|20 1|30 1|"
         "0 VERTEX|10 0|20 1|30 1|0 VERTEX|10 0|20 0|30 0|71 1|72 2|73 -3|0 VERTEX|10 0|20 0|30 0|71 1|72 3|73 4|74 2|"
         "0 VERTEX|71 1|72 5|73 9|0 SEQEND",
         "face (0 0 1) (1 0 1) (1 1 1) (1 1 1)\nface (0 0 1) (1 1 1) (0 1 1) (1 0 1)\n"
         "face (0 0 1) (- - -) (- - -) (- - -)\n"},
        {"colours",
         "0 LAYER|62 5|2 Red|62 1|0 LAYER|2 Off|62 -1|0 LAYER|70 0|62 1|0 POINT|8 Red|10 1|20 0|30 0|"
         "0 POINT|8 Off|62 256|10 2|20 0|30 0|0 POINT|8 Off|62 -5|10 3|20 0|30 0|0 POINT|8 Red|62 7|10 4|20 0|30 0",
         "layer Red\nlayer Off\npoint (1 0 0) colour ff\npoint (2 0 0)\npoint (3 0 0) colour ff0000\n"
         "point (4 0 0)\n"},
    };
    for (const CaseT& c : cases) {
        EXPECT_EQ(Read(c.m_strPairs), c.m_strExpected) << c.m_szName;
    }
}

TEST(DxfParser, ReadsMeshesWithMoreCornersThan16BitsCount)
{
    std::string pairs = "0 POLYLINE|70 64";
    for (int i = 1; i <= 40000; ++i) {
        // Vertex i lies at x = i, so the corners in the result show directly which vertices were
        // taken.
        pairs += "|0 VERTEX|10 " + std::to_string(i) + "|20 0|30 0";
    }
    // 32768 is one more than a signed 16-bit number holds. The minus of -40000 is dropped, and the
    // missing fourth corner repeats the third.
    EXPECT_EQ(Read(pairs + "|0 VERTEX|71 1|72 32768|73 -40000|0 SEQEND"),
              "face (1 0 0) (32768 0 0) (40000 0 0) (40000 0 0)\n");
}

TEST(DxfParser, InsertsBlocks)
{
    struct CaseT {
        const char* m_szName;
        std::string m_strPairs;
        std::string m_strExpected;
    };
    // A point is taken relative to the base point, scaled, turned and then moved. For "scaled and
    // turned" x = 1 becomes 2, turns to y = 2 and ends at (10, 22). For "base point" y is 0 + 3 +
    // 20 = 23, as only x has a factor. Arcs keep radius and angles: the centre goes from (1, 0) to
    // (3, 0), then (0, 3), then (10, 3), while the radius stays 2. The block that inserts itself
    // is drawn once, without its inner INSERT, and a new BLOCK ends one that is still open.
    const CaseT cases[] = {
        {"never inserted", block, ""},
        {"twice", block + "|0 INSERT|2 A|10 10|20 0|30 5|0 INSERT|2 A|10 20|20 0|30 0|8 0|0 POINT|10 1|20 2|30 3",
         "line (11 0 5) (12 0 5)\nline (21 0 0) (22 0 0)\npoint (1 2 3)\n"},
        {"scaled and turned", block + "|0 INSERT|2 A|10 10|20 20|30 0|41 2|50 90|0 INSERT|2 A|10 0|20 0|30 0",
         "line (10 22 0) (10 24 0)\nline (1 0 0) (2 0 0)\n"},
        {"no heights", "0 BLOCK|2 A|10 0|20 0" + line + "|0 ENDBLK|0 INSERT|2 A|10 10|20 20" + line,
         "line (11 20 0) (12 20 0)\nline (1 0 0) (2 0 0)\n"},
        {"base point", "0 BLOCK|2 A|10 1|20 -3|30 2" + line + "|0 ENDBLK|0 INSERT|2 A|10 10|20 20|30 0|41 2",
         "line (10 23 -2) (12 23 -2)\n"},
        {"mirrored", block + "|0 INSERT|2 A|10 10|20 20|30 7|210 0|220 0|230 -1", "line (-11 20 -7) (-12 20 -7)\n"},
        {"arcs move but don't turn",
         "0 BLOCK|2 A|10 0|20 0|30 0|0 ARC|10 1|20 0|30 0|40 2|50 0|51 180|0 ENDBLK|"
         "0 INSERT|2 A|10 10|20 0|30 0|41 3|50 90",
         "arc (12 3 0) left around (10 3 -) by 180 (8 3 0)\n"},
        {"the first of two with one name",
         block + "|0 BLOCK|2 A|10 0|20 0|30 0|0 POINT|10 0|20 0|30 0|0 ENDBLK|"
                 "0 INSERT|2 A|10 10|20 0|30 0",
         "line (11 0 0) (12 0 0)\n"},
        // B lies at 10 in A, and A is turned: east becomes north.
        {"block in a block",
         block +
             "|0 BLOCK|2 B|10 0|20 0|30 0|0 INSERT|2 A|10 10|20 0|30 0|0 POINT|10 5|20 0|30 0|"
             "0 INSERT|2 A|10 20|20 0|30 0|0 ENDBLK|0 INSERT|2 B|10 100|20 0|30 0|50 90" +
             line,
         "line (100 11 0) (100 12 0)\npoint (100 5 0)\nline (100 21 0) (100 22 0)\nline (1 0 0) (2 0 0)\n"},
        {"a block in itself",
         "0 BLOCK|2 A|10 0|20 0|30 0|0 INSERT|2 A|10 10|20 0|30 0" + line + "|0 ENDBLK|0 INSERT|2 A|10 100|20 0|30 0" +
             line,
         "line (101 0 0) (102 0 0)\nline (1 0 0) (2 0 0)\n"},
        {"a block without its end",
         "0 BLOCK|2 B|10 0|20 0|30 0" + line + "|" + block + "|0 INSERT|2 B|10 10|20 0|30 0|0 POINT|10 1|20 2|30 3",
         "line (11 0 0) (12 0 0)\npoint (1 2 3)\n"},
        {"extended data", block + "|0 INSERT|2 A|10 10|20 0|30 0|1001 X" + line, "line (1 0 0) (2 0 0)\n"},
    };
    for (const CaseT& c : cases) {
        EXPECT_EQ(Read(c.m_strPairs), c.m_strExpected) << c.m_szName;
    }

    // The block can't be read again here, so the INSERT itself arrives as a point. Its place is
    // still converted: with the normal pointing down, x and z change sign.
    EXPECT_EQ(Read(block + "|0 INSERT|2 A|10 1|20 2|30 3|210 0|220 0|230 -1", {}, 1.0, false), "point (-1 2 -3)\n")
        << "without a reader to move";

    // Both drawings below look for a block that isn't found. The second one shows that "a" and "A"
    // are different names; in both, the line after the INSERT is read as usual.
    const TST::ExpectedReportC unknown("itr != m_Blocks.end()");
    EXPECT_EQ(Read("0 BLOCK|8 0" + line + "|0 ENDBLK|0 INSERT" + line), "line (1 0 0) (2 0 0)\n") << "no names";
    EXPECT_EQ(Read(block + "|0 INSERT|2 a|10 10|20 0|30 0|41 5" + line), "line (1 0 0) (2 0 0)\n");
}

TEST(DxfParser, ScalesLengthsOnly)
{
    // The scale applies to coordinates, elevation and radius, but not to factors, bulges or
    // angles. The point lies at (3000 - 1000) * 2 + 5000 = 9000, which makes 9.
    EXPECT_EQ(
        Read("0 BLOCK|2 A|10 1000|20 0|30 0|0 POINT|10 3000|20 0|30 0|0 ENDBLK|0 INSERT|2 A|10 5000|20 0|30 0|41 2|"
             "0 LWPOLYLINE|38 4000|10 0|20 0|42 1|10 2000|20 0|0 ARC|10 0|20 0|30 0|40 1000|50 0|51 90",
             {}, 0.001),
        "point (9 0 0)\npolyline (0 0 4) left around (1 0 -) by 180 (2 0 4)\n"
        "arc (1 0 0) left around (0 0 -) by 90 (0 1 0)\n");
}

TEST(DxfParser, LeavesOutWhatTheProcessorRefuses)
{
    const std::string pairs =
        "0 POLYLINE|70 0|0 VERTEX|10 0|20 0|30 1|0 VERTEX|10 3|20 0|30 2|0 SEQEND|"
        "0 3DFACE|10 0|20 0|30 0|11 1|21 0|31 0|12 1|22 1|32 0|13 0|23 1|33 0|"
        "0 3DFACE|10 0|20 0|30 0|11 1|21 0|31 0|12 1|22 1|32 0|13 1|23 1|33 0";
    WriterT writer;
    writer.m_nRefused = DXF::CE_POLYLINE;
    // The faces still arrive as polylines, although m_nRefused names polylines: BeginEntity
    // refuses by the entity in the file, and that is a 3DFACE. The second face repeats its third
    // corner and gets three segments, none of zero length.
    writer.m_bTakesFaces = false;
    EXPECT_EQ(Read(pairs, writer),
              "polyline (0 0 0) (1 0 0), (1 0 0) (1 1 0), (1 1 0) (0 1 0), (0 1 0) (0 0 0)\n"
              "polyline (0 0 0) (1 0 0), (1 0 0) (1 1 0), (1 1 0) (0 0 0)\n");
}

// The x axis is the Y axis cross the normal if the normal is close to Z, otherwise Z cross the
// normal. For a normal to the east, x points north and y up, so (1, 2, 3) becomes (3, 1, 2). The
// normals needn't have length 1, and a zero normal leaves the point as it is.
TEST(DxfEntities, ObjectCoordinates)
{
    struct CaseT {
        const char* m_szName;
        double m_normal[3];
        GMP::Point3DC m_point, m_world;
    };
    // The point (1, 0, 0) returns the x axis itself. At 0.0156 it is still almost east, at 0.0157
    // it is north, so a tiny change in the normal turns the axes by a right angle.
    const double below = 0.0156;  // 1/64 decides which axis x is made from
    const double above = 0.0157;
    const CaseT cases[] = {
        {"upright", {0, 0, 1}, {1, 2, 3}, {1, 2, 3}},
        {"from below", {0, 0, -1}, {1, 2, 3}, {-1, 2, -3}},
        {"wall to the east", {1, 0, 0}, {1, 2, 3}, {3, 1, 2}},
        {"no height", {0, 0, -1}, {1, 2, GMP::UNDEFINED}, {-1, 2, GMP::UNDEFINED}},
        {"no direction", {0, 0, 0}, {1, 2, 3}, {1, 2, 3}},
        {"nearly upright", {below, 0, 1}, {1, 0, 0}, {0.999878342, 0, -0.015598102}},
        {"a little less", {above, 0, 1}, {1, 0, 0}, {0, 1, 0}},
    };
    for (const CaseT& c : cases) {
        DXF::ExtrusionC extrusion;
        extrusion.m_X = c.m_normal[0];
        extrusion.m_Y = c.m_normal[1];
        extrusion.m_Z = c.m_normal[2];
        // Transform changes the point in place, and the case is const.
        GMP::Point3DC point = c.m_point;
        extrusion.Transform(point);
        EXPECT_EQ(ToText(point), ToText(c.m_world)) << c.m_szName;
    }
}

}  // namespace
