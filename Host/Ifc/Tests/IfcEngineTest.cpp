/*
 * Runs the IFC engine against a small house file and checks tree, properties, profiles and bodies.
 * Many tests take the text of that file, swap or add entities by their numbers, write the result
 * to a temporary folder and read it through Open. The current file is shared by the whole process,
 * so opening another one replaces what the engine gives. Bodies are judged by their volume,
 * computed here from the triangles and compared with one worked out by hand. Two generators, one
 * for faceted walls and one for openings, write the larger bodies, while a fixture puts a body in
 * the place of the wall's.
 */
#include "IfcEngine.h"
#include "IfcObject.h"
#include "TST_Damage.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>
#include <array>
#include <cmath>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <sstream>

namespace {

// Entity numbers in house.ifc, which the engine also gives as the ids of its objects. Entities
// added by the tests refer to the same wall as #50, so the number must agree with the file and
// with those texts.
constexpr int BEAM = 30;
constexpr int WALL = 50;

// Makes the path the current file, then asks for its engine, in that order. The answer is null
// when the file can't be read, so callers check it before they use it.
IfcEngineI* Open(const std::string& path)
{
    SetIfcFile(StringC(path));
    return GetIfcEngine();
}

/// Positive for triangles that run clockwise seen from outside; each edge is shared by two triangles.
double GetVolume(IfcElementApiI& body, bool sharesEdges = true)
{
    // Counts how many triangles use each edge. The key has the smaller index first, so an edge
    // that two neighbours walk in opposite directions still lands in one entry.
    std::map<std::pair<unsigned, unsigned>, int> edges;
    const auto& vertices = body.GetVertices();
    const auto& faces = body.GetFaces();
    double volume = 0.0;
    for (std::size_t i = 0; i < faces.size(); i += 3) {
        // Corners are taken relative to the first one. For a closed body the origin doesn't change
        // the sum, but the models lie far from zero, and products of large coordinates would lose
        // the digits that the tolerances need.
        const IfcPointT& o = vertices[faces[0]];
        double p[3][3];
        for (std::size_t k = 0; k < 3; ++k) {
            ++edges[std::minmax(faces[i + k], faces[i + (k + 1) % 3])];
            for (std::size_t axis = 0; axis < 3; ++axis) {
                p[k][axis] = vertices[faces[i + k]][axis] - o[axis];
            }
        }
        // The determinant divided by 6 is the signed volume of the tetrahedron between o and the
        // triangle. It is positive for corners that run counterclockwise seen from outside, so
        // subtracting it makes clockwise bodies positive. A body turned inside out therefore gives
        // a negative volume and fails the comparison.
        volume -=
            (p[0][0] * (p[1][1] * p[2][2] - p[1][2] * p[2][1]) - p[0][1] * (p[1][0] * p[2][2] - p[1][2] * p[2][0]) +
             p[0][2] * (p[1][0] * p[2][1] - p[1][1] * p[2][0])) /
            6.0;
    }
    for (const auto& [edge, count] : edges) {
        // A count of 1 means a gap in the surface, or neighbours that use different indices for
        // the same corner. More than 2 means that faces lie on each other.
        EXPECT_TRUE(count == 2 || !sharesEdges);
    }
    return volume;
}

TEST(IfcEngine, ReadsTreeBodiesAndProfiles)
{
    IfcEngineI* engine = Open(TEST_DATA "/house.ifc");
    ASSERT_NE(engine, nullptr);
    EXPECT_EQ(engine->GetRoot()->GetIfcObjectApi(), nullptr);
    ASSERT_EQ(engine->GetRoot()->GetChildCount(), 1);
    IfcNodeI* storey = engine->GetRoot()->GetFirstChild()->GetFirstChild()->GetFirstChild();
    ASSERT_NE(storey, nullptr);
    EXPECT_EQ(storey->GetIfcObjectApi()->GetName(), StringC("Ground floor"));
    EXPECT_EQ(storey->GetIfcObjectApi()->GetElement(), nullptr);
    ASSERT_EQ(storey->GetChildCount(), 2);
    EXPECT_EQ(storey->GetFirstChild()->GetIfcObjectApi()->GetUniqueId(), BEAM);
    // The node keeps the position of the walk: GetFirstChild above starts it and each GetNextChild
    // goes one further, so the order of these lines matters.
    EXPECT_EQ(storey->GetNextChild()->GetIfcObjectApi()->GetUniqueId(), WALL);
    EXPECT_EQ(storey->GetNextChild(), nullptr);
    // Asked a second time because a walk that has ended must stay at its end and not start again.
    EXPECT_EQ(storey->GetNextChild(), nullptr);

    // The beam runs east from (1005, 2000, 403).
    IfcObjectApi* beam = engine->GetObject(BEAM);
    EXPECT_EQ(engine->GetElementType(beam), 8);
    EXPECT_EQ(beam->GetClassName(), StringC("IfcBeam"));
    // The profile has to be opened before GetProfileInstance is used. ASSERT stops the test here,
    // since the lines below use the instance without a check.
    ASSERT_TRUE(engine->OpenProfileData(beam));
    IfcProfileInstanceApiI* profile = beam->GetProfileInstance();
    EXPECT_NEAR(profile->GetExtrusionLength(), 4.0, 1e-9);
    EXPECT_NEAR(profile->GetExtrusionDirection()[0], 1.0, 1e-9);
    EXPECT_NEAR(profile->GetLocation()[0], 1005.0, 1e-9);
    EXPECT_NEAR(profile->GetLocation()[2], 403.0, 1e-9);
    double value = 0.0;
    EXPECT_EQ(profile->GetProfileDescription()->GetKind(), ProfileDescriptionApiI::ePD_IShape);
    EXPECT_TRUE(profile->GetProfileDescription()->GetParameter(ProfileDescriptionApiI::ePP_WebThickness, value));
    EXPECT_NEAR(value, 0.0065, 1e-12);
    // The file leaves the radius unset. The answer must then be false, so that a missing value
    // can't be taken for a radius of 0.
    EXPECT_FALSE(profile->GetProfileDescription()->GetParameter(ProfileDescriptionApiI::ePP_Radius, value));
    // Two flanges of 0.2 x 0.01 m and a web of 0.17 x 0.0065 m make 0.005105 m² of section, and
    // over 4 m that is 0.02042 m³.
    EXPECT_NEAR(GetVolume(*beam->GetElement()), 4.0 * (2 * 0.2 * 0.01 + 0.17 * 0.0065), 1e-6);

    // A wall with a door is no plain profile.
    IfcObjectApi* wall = engine->GetObject(WALL);
    EXPECT_FALSE(engine->OpenProfileData(wall));
    // The wall has 4.5 m³ and the door takes 0.6 m³ out of it, which leaves 3.9 m³.
    EXPECT_NEAR(GetVolume(*wall->GetElement()), 6.0 * 0.3 * 2.5 - 1.0 * 0.3 * 2.0, 1e-6);
    IfcPointT min, max;
    wall->GetElement()->GetBoundingBox(min, max);
    EXPECT_NEAR(min[0], 997.0, 1e-6);
    EXPECT_NEAR(max[2], 402.5, 1e-6);
    EXPECT_EQ(engine->GetObject(60), nullptr);  // openings are no objects
    // The outline is closed by repeating its first corner, hence five points for a rectangle. It
    // runs counterclockwise seen from above, at the height of the wall's foot, and the door leaves
    // no mark in it.
    const std::vector<IfcPointT> outline = {
        {997, 1999.85, 400}, {1003, 1999.85, 400}, {1003, 2000.15, 400}, {997, 2000.15, 400}, {997, 1999.85, 400}};
    // The sizes have to agree before the loop, which indexes both lists by the length of the
    // expected one.
    ASSERT_EQ(engine->GetOutline(wall).size(), outline.size());
    for (std::size_t i = 0; i < outline.size(); ++i) {
        for (std::size_t axis = 0; axis < 3; ++axis) {
            EXPECT_NEAR(engine->GetOutline(wall)[i][axis], outline[i][axis], 1e-6);
        }
    }
}

TEST(IfcEngine, MeasuresInTheUnitsOfTheFile)
{
    std::ifstream house(TEST_DATA "/house.ifc");
    std::string text((std::istreambuf_iterator<char>(house)), std::istreambuf_iterator<char>());
    // Changes the first place where the old text occurs. If the text isn't there, find gives npos
    // and std::string::replace throws, so an edited house.ifc makes the test fail instead of
    // letting it run on an unchanged model.
    const auto replace = [&text](const std::string& old, const std::string& with) {
        text.replace(text.find(old), old.size(), with);
    };
    // Turns the file's angles into degrees and declares a foot, each as a factor to an SI unit (#9
    // and #73). The foot in #71 has no effect on the building, whose own length unit stays as it
    // was; it is there for the map to refer to.
    replace("#7=IFCSIUNIT(*,.PLANEANGLEUNIT.,$,.RADIAN.);",
            "#7=IFCCONVERSIONBASEDUNIT(#8,.PLANEANGLEUNIT.,'DEGREE',#9);\n"
            "#8=IFCDIMENSIONALEXPONENTS(0,0,0,0,0,0,0);\n"
            "#9=IFCMEASUREWITHUNIT(IFCPLANEANGLEMEASURE(0.0174532925199433),#70);\n"
            "#70=IFCSIUNIT(*,.PLANEANGLEUNIT.,$,.RADIAN.);\n"
            "#71=IFCCONVERSIONBASEDUNIT(#72,.LENGTHUNIT.,'US SURVEY FOOT',#73);\n"
            "#72=IFCDIMENSIONALEXPONENTS(1,0,0,0,0,0,0);\n"
            "#73=IFCMEASUREWITHUNIT(IFCLENGTHMEASURE(0.304800609601219),#74);\n"
            "#74=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);");
    // The last attribute of the map's coordinate system is its unit. With #71 there, the map's
    // offsets count in feet.
    replace("'EPSG:2056',$,$,$,$,$,$", "'EPSG:2225',$,$,$,$,$,#71");
    // Sets the last value of the beam's profile, its flange slope, to 8 in the angle unit of the
    // file.
    replace("6.5,10.,$,$,$);", "6.5,10.,$,$,8.);");
    const TST::TempFolderC folder;
    const std::string path = (folder.GetPath() / "units.ifc").string();
    std::ofstream(path) << text;
    IfcEngineI* engine = Open(path);
    ASSERT_NE(engine, nullptr);
    ASSERT_TRUE(engine->OpenProfileData(engine->GetObject(BEAM)));
    IfcProfileInstanceApiI* profile = engine->GetObject(BEAM)->GetProfileInstance();
    double slope = 0.0;
    EXPECT_TRUE(profile->GetProfileDescription()->GetParameter(ProfileDescriptionApiI::ePP_FlangeSlope, slope));
    // 8 degrees times 0.0174532925199433 is 0.13962634 rad. Without the conversion the value would
    // come back as 8.
    EXPECT_NEAR(slope, 0.1396263401595464, 1e-9);
    // A map in feet, a building in millimetres.
    EXPECT_NEAR(profile->GetLocation()[0], 304.800609601219 + 5.0, 1e-9);
    // 400 map feet are 121.920243840488 m, and the 3 m inside the building are added after that.
    // Applying the foot to both parts would give about 122.83 m.
    EXPECT_NEAR(profile->GetLocation()[2], 121.920243840488 + 3.0, 1e-9);
    EXPECT_NEAR(profile->GetExtrusionLength(), 4.0, 1e-9);
}

using WindowsT = std::vector<std::pair<int, int>>;  ///< metres from the wall's lower left corner

// The ways in which MakeFacetedWall can write the same wall. Polygons and Huge refer by index to
// one common list of points, while the others give each loop its own point entities. Surface
// differs from Brep only in what wraps the shell, and Huge differs from Polygons only in the
// length unit that the test puts into the file.
enum FormT {
    Brep,
    HolesFirst,
    Rounded,  ///< corners up to 2 µm beside their place
    Surface,
    Cut,  ///< the outline of the front goes from its first corner to each window and back
    Polygons,
    OnFloor,  ///< windows 0.2 m lower, so that the lowest touch the outline
    Huge,     ///< polygons, a thousand times as large
};

/// A wall of 4 x 0.2 x 3 m with windows of 0.6 x 0.6 m, each face of its body written down by itself.
std::string MakeFacetedWall(const WindowsT& windows, FormT form)
{
    const bool hasPolygons = form == Polygons || form == Huge;
    std::ostringstream text;
    int id = 100;
    // Writes an entity under the next number and gives back its reference. Numbers start at 101,
    // which leaves #53 free for the body itself. In nested calls the inner entity is written
    // first, so its number is known when the outer one names it.
    const auto add = [&](const std::string& entity) {
        text << '#' << ++id << '=' << entity << ";\n";
        return '#' + std::to_string(id);
    };
    using LoopT = std::vector<std::array<int, 3>>;
    // Collects the corners for the common point list, with count as their index, which starts at 1
    // as IFC indices do. A corner gets a new entry in every loop it belongs to, so neighbouring
    // faces share no index and the reader has to join them by place.
    std::string places;
    int count = 0;
    const auto addLoop = [&](const LoopT& loop) {
        std::string corners;
        for (const auto& [x, y, z] : loop) {
            // For Rounded the last digits depend on the corner alone, so faces that meet there
            // still agree while edges and planes are no longer quite straight. Example: (4000, 0,
            // 0) gives (20 + 0 + 0) % 3 = 2, so x becomes 4000.002 and z becomes 0.002, while y
            // stays whole.
            const std::string end = form == Rounded ? ".00" + std::to_string((x / 200 + z / 100 + y) % 3) : ".";
            const std::string place =
                "(" + std::to_string(x) + end + ',' + std::to_string(y) + ".," + std::to_string(z) + end + ')';
            places += (places.empty() ? "" : ",") + place;
            corners += (corners.empty() ? "" : ",") +
                       (hasPolygons ? std::to_string(++count) : add("IFCCARTESIANPOINT(" + place + ")"));
        }
        return hasPolygons ? "(" + corners + ")" : add("IFCPOLYLOOP((" + corners + "))");
    };
    std::string faces;
    // Expects the outline as the first loop and the holes after it. Loops are written before the
    // face that refers to them.
    const auto addFace = [&](const std::vector<LoopT>& loops) {
        std::string outline = addLoop(loops.front());
        std::string holes;
        for (std::size_t i = 1; i < loops.size(); ++i) {
            const std::string hole = addLoop(loops[i]);
            holes += (i > 1 ? "," : "") + (hasPolygons ? hole : add("IFCFACEBOUND(" + hole + ",.T.)"));
        }
        std::string face;
        if (hasPolygons) {
            face = holes.empty() ? "IFCINDEXEDPOLYGONALFACE(" + outline + ")"
                                 : "IFCINDEXEDPOLYGONALFACEWITHVOIDS(" + outline + ",(" + holes + "))";
        } else {
            outline = add("IFCFACEOUTERBOUND(" + outline + ",.T.)");
            // With HolesFirst the outer bound stands last, so a reader must go by the kind of the
            // bound and not by its position in the list.
            face = "IFCFACE((" +
                   (holes.empty()        ? outline
                    : form == HolesFirst ? holes + "," + outline
                                         : outline + "," + holes) +
                   "))";
        }
        faces += (faces.empty() ? "" : ",") + add(face);
    };
    // Runs counterclockwise seen from the front, that is from negative y, so a face at y = 0 looks
    // out of the wall. The back face needs the reversed order to look the other way.
    const auto ring = [](int y, int left, int right, int bottom, int top) {
        return LoopT{{left, y, bottom}, {right, y, bottom}, {right, y, top}, {left, y, top}};
    };
    // Keeps the first corner and turns the order of the others, so 0 1 2 3 becomes 0 3 2 1.
    // Because the first corner stays, two loops that are both turned still have the same corner at
    // the same index.
    const auto reversed = [](LoopT loop) {
        std::reverse(loop.begin() + 1, loop.end());
        return loop;
    };
    std::vector<LoopT> front = {ring(0, 0, 4000, 0, 3000)}, back = {reversed(ring(200, 0, 4000, 0, 3000))};
    // Joins two loops by four quads. Corner i of one must lie straight behind corner i of the
    // other, which is why callers reverse one of them. Each quad walks its edge of the outside
    // loop backwards, against the direction in which the face of that loop walks it, so all faces
    // look outwards.
    const auto addSides = [&](const LoopT& outside, const LoopT& inside) {
        for (std::size_t i = 0; i < 4; ++i) {
            const std::size_t next = (i + 1) % 4;
            addFace({{outside[next], outside[i], inside[i], inside[next]}});
        }
    };
    addSides(front[0], reversed(back[0]));
    for (const auto& [x, z] : windows) {
        // Windows sit on a grid of 1 m with a margin of 0.2 m. Window (1, 2) goes from 1200 to
        // 1800 in x and from 2200 to 2800 in z; with OnFloor, window (1, 0) starts at z = 0, on
        // the wall's own edge.
        const int left = 1000 * x + 200, bottom = 1000 * z + (form == OnFloor ? 0 : 200);
        const LoopT window = ring(0, left, left + 600, bottom, bottom + 600);
        const LoopT inside = ring(200, left, left + 600, bottom, bottom + 600);
        // In the front face the window runs against the outline, as a hole must. In the back face,
        // whose outline is reversed, the plain ring is the one that runs against it.
        front.push_back(reversed(window));
        back.push_back(inside);
        addSides(front.back(), reversed(inside));
    }
    // Draws the holes into the outline one after another. The path returns to the first corner,
    // goes to the window, round it, and back to the window's first corner; from there the next
    // round, or the closing edge, leads back. Each cut is thus walked once in both directions, and
    // two windows give 4 + 2 * 6 = 16 corners in a single loop. The back face keeps its holes.
    for (; form == Cut && front.size() > 1; front.erase(front.begin() + 1)) {
        front[0].push_back(front[0][0]);
        front[0].insert(front[0].end(), front[1].begin(), front[1].end());
        front[0].push_back(front[1][0]);
    }
    addFace(front);
    addFace(back);
    if (hasPolygons) {
        // The point list can be written only now, after the last face has added its corners. The
        // faces refer to its entries by index, not by entity number.
        const std::string list = add("IFCCARTESIANPOINTLIST3D((" + places + "))");
        return text.str() + "#53=IFCPOLYGONALFACESET(" + list + ",.T.,(" + faces + "),$);\n";
    }
    const std::string shell = add("IFCCLOSEDSHELL((" + faces + "))");
    // A surface model holds the same closed shell, but doesn't declare it to be a solid.
    return text.str() + (form == Surface ? "#53=IFCSHELLBASEDSURFACEMODEL((" + shell + "));\n"
                                         : "#53=IFCFACETEDBREP(" + shell + ");\n");
}

TEST(IfcEngine, TakesFacesWithHoles)
{
    std::ifstream house(TEST_DATA "/house.ifc");
    const std::string text((std::istreambuf_iterator<char>(house)), std::istreambuf_iterator<char>());
    const TST::TempFolderC folder;
    int number = 0;
    const WindowsT rows = {{0, 1}, {1, 2}, {2, 1}, {2, 2}};
    const WindowsT all = {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {0, 1}, {1, 1},
                          {2, 1}, {3, 1}, {0, 2}, {1, 2}, {2, 2}, {3, 2}};
    for (const auto& [windows, form] : {std::pair(WindowsT{{1, 1}}, Brep),
                                        {{{1, 1}}, HolesFirst},
                                        {rows, Brep},
                                        {all, Rounded},
                                        {rows, Surface},
                                        {{{0, 0}, {1, 1}}, Cut},
                                        {rows, Polygons},
                                        {{{1, 0}, {2, 0}}, OnFloor},
                                        {rows, Huge}}) {
        SCOPED_TRACE(number);
        std::string changed = text;
        // Replaces a whole line together with its line break, so an empty text removes the line.
        const auto replaceLine = [&changed](const std::string& begin, const std::string& with) {
            const std::size_t place = changed.find(begin);
            changed.replace(place, changed.find('\n', place) + 1 - place, with);
        };
        replaceLine("#53=", MakeFacetedWall(windows, form));
        // Without #67 the door is not cut out of the wall; the expected values below count only
        // the windows.
        replaceLine("#67=", "");
        if (form == Huge) {
            // The numbers in the file stay the same and now mean metres, so lengths grow by 1000
            // and the volume by 1e9, which the check below divides out.
            replaceLine("#6=", "#6=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);\n");
        }
        const std::string path = (folder.GetPath() / (std::to_string(number++) + ".ifc")).string();
        std::ofstream(path) << changed;
        IfcEngineI* engine = Open(path);
        ASSERT_NE(engine, nullptr);
        IfcElementApiI* body = engine->GetObject(WALL)->GetElement();
        ASSERT_NE(body, nullptr);
        // Where a window touches the outline, a long edge lies beside two short ones.
        const bool sharesEdges = form != OnFloor;
        // A polygon with n corners and h holes splits into n + 2h - 2 triangles. Front and back
        // have 4 + 4h corners each and so give 2 + 6h triangles; the sides add 8 for the outline
        // and 8 for each window. Together that is 12 + 20h, or 92 triangles for four windows. A
        // higher count means needless corners, a lower one lost faces.
        EXPECT_TRUE(body->GetFaces().size() == 3U * (12U + 20U * windows.size()) || !sharesEdges);
        // Each window takes 0.36 m² out of 12 m². Four of them leave 10.56 m², which makes 2.112
        // m³ at 0.2 m of thickness.
        EXPECT_NEAR(GetVolume(*body, sharesEdges) / (form == Huge ? 1e9 : 1.0),
                    (4.0 * 3.0 - 0.36 * static_cast<double>(windows.size())) * 0.2, 1e-6);
    }
}

// A body for the house's wall and what must come out of it. The entities have to define #53
// themselves and may use numbers from #98 up. From the house they take #10 as the context, #11 as
// the place, #12 as the origin and #13 as the upward direction.
struct BodyCaseT {
    const char* m_szName;
    std::string m_strEntities;  ///< in the place of the wall's body, #53; millimetres
    // With 0 the test expects that the wall has no body and that the engine counts one missing
    // shape.
    double m_dVolume;           ///< 0 for none
    bool m_bDoor = false;       ///< 1 x 0.5 x 2 m, 0.1 m above the floor
};

// Two arcs between points alone, on circles that are turned, and two lines: a quarter of a ring.
#define CURVED_WALL                                                                        \
    "#100=IFCCARTESIANPOINT((10150.,0.));#101=IFCCARTESIANPOINT((0.,10150.));"             \
    "#102=IFCCARTESIANPOINT((9850.,0.));#103=IFCCARTESIANPOINT((0.,9850.));"               \
    "#104=IFCCARTESIANPOINT((0.,0.));#105=IFCDIRECTION((0.6,0.8));"                        \
    "#106=IFCAXIS2PLACEMENT2D(#104,#105);#107=IFCCIRCLE(#106,10150.);"                     \
    "#108=IFCCIRCLE(#106,9850.);#109=IFCTRIMMEDCURVE(#107,(#100),(#101),.T.,.CARTESIAN.);" \
    "#110=IFCTRIMMEDCURVE(#108,(#102),(#103),.T.,.CARTESIAN.);"                            \
    "#111=IFCPOLYLINE((#101,#103));#112=IFCPOLYLINE((#102,#100));"                         \
    "#113=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#109);"                                \
    "#114=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#111);"                                \
    "#115=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.F.,#110);"                                \
    "#116=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#112);"                                \
    "#117=IFCCOMPOSITECURVE((#113,#114,#115,#116),.F.);"                                   \
    "#118=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#117);"

/// Extruded by 0.3 m from its place, and cut out of the house's wall.
std::string MakeOpening(int id, const std::string& profile, double x, double y, double z, const char* axis)
{
    // An opening takes eight numbers, from id to id + 7, so callers that write several of them
    // step by ten.
    const auto name = [id](int offset) { return '#' + std::to_string(id + offset); };
    std::ostringstream text;
    // The point is forced because STEP wants one in every real number; 1300 alone would be an
    // integer. The opening is placed relative to #20, the wall's own placement, and is extruded
    // along the given axis. #99 gives the direction of the profile's width, and the caller has to
    // define it, as well as #98 where that is the axis.
    text << std::showpoint << name(0) << "=IFCCARTESIANPOINT((" << x << ',' << y << ',' << z << "));" << name(1)
         << "=IFCAXIS2PLACEMENT3D(" << name(0) << ',' << axis << ",#99);" << name(2) << "=IFCLOCALPLACEMENT(#20,"
         << name(1) << ");" << name(3) << "=IFCEXTRUDEDAREASOLID(" << profile << ",#11,#13,300.);" << name(4)
         << "=IFCSHAPEREPRESENTATION(#10,'Body','SweptSolid',(" << name(3) << "));" << name(5)
         << "=IFCPRODUCTDEFINITIONSHAPE($,$,(" << name(4) << "));" << name(6) << "=IFCOPENINGELEMENT('o" << id
         << "',$,$,$,$," << name(2) << ',' << name(5) << ",$,$);" << name(7) << "=IFCRELVOIDSELEMENT('v" << id
         << "',$,$,$,#50," << name(6) << ");";
    return text.str();
}

/// As deep as the wall, six on each side of the door.
std::string MakeWindows()
{
    std::string text =
        "#98=IFCDIRECTION((0.,1.,0.));#99=IFCDIRECTION((1.,0.,0.));#100=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,1000.,1200.);"
        "#101=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,18000.,300.);#53=IFCEXTRUDEDAREASOLID(#101,#11,#13,3000.);";
    for (int i = 0; i < 12; ++i) {
        // Windows come in pairs to the left and right of the door, at 1300, 2550 and so on up to
        // 7550 mm from the middle. With a width of 1000 mm this leaves 250 mm between neighbours,
        // and the last one ends at 8050 mm, inside the half length of 9000 mm.
        const double x = 1300.0 + 1250.0 * (i / 2);
        text += MakeOpening(200 + 10 * i, "#100", i % 2 == 0 ? x : -x, -150.0, 1500.0, "#98");
    }
    return text;
}

/// In a wall of 7 x 0.3 x 3 m, 1 m wide and up to its top, and 2 x 0.45 m beside that.
std::string MakeNiches(const std::string& wall)
{
    // The given wall has to define #100 and #53 and must leave alone the numbers used here. The
    // first opening reaches from 1300 to 3300 mm in height, so 300 mm stick out of the top and
    // just 1.7 m of it count. Its right side and the left side of the second one both lie at x =
    // -350 mm, one above the other, so their edges are in line without touching.
    return "#98=IFCDIRECTION((0.,1.,0.));#99=IFCDIRECTION((1.,0.,0.));#101=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,1000.,"
           "2000.);"
           "#102=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,2000.,450.);" +
           wall + MakeOpening(200, "#101", -850.0, -150.0, 2300.0, "#98") +
           MakeOpening(210, "#102", 650.0, -150.0, 325.0, "#98");
}

/// Beside the door, 15 x 5 m.
std::string MakeFloor()
{
    std::string text =
        "#99=IFCDIRECTION((1.,0.,0.));#100=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,200.,200.);"
        "#101=IFCCARTESIANPOINT((17500.,2500.));#102=IFCAXIS2PLACEMENT2D(#101,$);"
        "#103=IFCRECTANGLEPROFILEDEF(.AREA.,$,#102,15000.,5000.);#53=IFCEXTRUDEDAREASOLID(#103,#11,#13,300.);";
    // Thirty columns and ten rows, 500 mm apart. Opening 31 is in column 1 and row 1, with its
    // middle at (10750, 750). They take 12 of the floor's 75 m², and the door lies outside the
    // floor, so it takes nothing although it is still in the file.
    for (int i = 0; i < 300; ++i) {
        text += MakeOpening(200 + 10 * i, "#100", 10250.0 + 500.0 * (i % 30), 250.0 + 500.0 * (i / 30), 0.0, "#13");
    }
    return text;
}

/// 3 x 3 m, with five holes of 0.6 x 0.6 m in its own outline.
std::string MakeHollowFloor()
{
    std::ostringstream text;
    text << std::showpoint;
    // Writes the corners under id and the curve through them under id + 1. The curve ends at its
    // fourth corner, so the last side is left for the reader to close.
    const auto addSquare = [&text](int id, double x, double y, double size) {
        text << '#' << id << "=IFCCARTESIANPOINTLIST2D(((" << x << ',' << y << "),(" << x + size << ',' << y << "),("
             << x + size << ',' << y + size << "),(" << x << ',' << y + size << ")));#" << id + 1
             << "=IFCINDEXEDPOLYCURVE(#" << id << ",$,.F.);";
    };
    addSquare(100, 0.0, 0.0, 3000.0);
    std::string holes;
    for (const auto& [column, row] : {std::pair(0, 1), {0, 2}, {1, 0}, {1, 1}, {2, 0}}) {
        // A square needs two numbers, and this formula keeps them apart. Hole (1, 1) gets #222 for
        // its points and #223 for its curve, and goes from 1200 to 1800 mm both ways.
        const int id = 200 + 20 * column + 2 * row;
        addSquare(id, 200.0 + 1000.0 * column, 200.0 + 1000.0 * row, 600.0);
        holes += (holes.empty() ? "#" : ",#") + std::to_string(id + 1);
    }
    text << "#102=IFCARBITRARYPROFILEDEFWITHVOIDS(.AREA.,$,#101,(" << holes
         << "));#53=IFCEXTRUDEDAREASOLID(#102,#11,#13,300.);";
    return text.str();
}

/// Half of the roof each, bounded by the wall's own outline.
constexpr const char* GABLE =
    "#98=IFCDIRECTION((0.,1.,0.));#100=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,4000.,300.);"
    "#101=IFCEXTRUDEDAREASOLID(#100,#11,#13,5000.);#102=IFCCARTESIANPOINT((0.,0.,4000.));"
    "#103=IFCDIRECTION((-1.,0.,2.));#104=IFCAXIS2PLACEMENT3D(#102,#103,#98);#105=IFCPLANE(#104);"
    "#106=IFCDIRECTION((1.,0.,2.));#107=IFCAXIS2PLACEMENT3D(#102,#106,#98);#108=IFCPLANE(#107);"
    "#110=IFCCARTESIANPOINT((-2000.,-150.));#111=IFCCARTESIANPOINT((0.,-150.));#112=IFCCARTESIANPOINT((2000.,-150.));"
    "#113=IFCCARTESIANPOINT((2000.,150.));#114=IFCCARTESIANPOINT((0.,150.));#115=IFCCARTESIANPOINT((-2000.,150.));"
    "#116=IFCPOLYLINE((#110,#111,#114,#115,#110));#117=IFCPOLYLINE((#111,#112,#113,#114,#111));"
    "#120=IFCPOLYGONALBOUNDEDHALFSPACE(#105,.F.,#11,#116);#121=IFCPOLYGONALBOUNDEDHALFSPACE(#108,.F.,#11,#117);"
    "#122=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#101,#120);#53=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#122,#121);";

// Holds the folder and the file counter, so that the cases of one test write their files side by
// side under different names.
class IfcBodyTest : public ::testing::Test {
protected:
    /// The house with another body for its wall.
    IfcObjectApi* Read(const BodyCaseT& c)
    {
        std::ifstream house(TEST_DATA "/house.ifc");
        std::string text((std::istreambuf_iterator<char>(house)), std::istreambuf_iterator<char>());
        // Leaves the line break in place, unlike the helper of the faceted walls. An empty text
        // thus leaves an empty line, which means nothing in a STEP file.
        const auto replaceLine = [&text](const std::string& begin, const std::string& with) {
            const std::size_t place = text.find(begin);
            text.replace(place, text.find('\n', place) - place, with);
        };
        // Askew, so that what lies on each other is a little apart.
        replaceLine("#20=",
                    "#20=IFCLOCALPLACEMENT($,#90);#90=IFCAXIS2PLACEMENT3D(#91,#13,#92);"
                    "#91=IFCCARTESIANPOINT((62291.17,74033.94,3000.));#92=IFCDIRECTION((0.955336,0.29552,0.));");
        // The replacement for #20 above takes #90 to #92, so the entities of a case must not
        // define those numbers.
        replaceLine("#53=", c.m_strEntities);
        if (!c.m_bDoor) {
            replaceLine("#67=", "");
        }
        const std::string path = (m_folder.GetPath() / (std::to_string(m_iNumber++) + ".ifc")).string();
        std::ofstream(path) << text;
        IfcEngineI* const engine = Open(path);
        // ASSERT_NE would not compile here, since it returns without a value and this method has
        // one. The failure is noted instead, and the null below lets the caller stop.
        EXPECT_NE(engine, nullptr);
        return engine != nullptr ? engine->GetObject(WALL) : nullptr;
    }

private:
    TST::TempFolderC m_folder;
    int m_iNumber = 0;
};

// Reads one body after another in the place of the wall's and compares the volume of its triangles
// with one that follows from the numbers in the file. The position and turn that Read gives the
// wall don't change the volume.
TEST_F(IfcBodyTest, IsAsLargeAsTheFileSays)
{
    constexpr double pi = 3.14159265358979;
    // Some volumes need more than a product. The tapered body is a frustum: 3 / 3 * (2 + 0.5 +
    // sqrt(2 * 0.5)) = 3.5. The mirrored profile covers -2 to 1 m and the profile itself -1 to 2
    // m, so 1 x 1 m remains over a height of 2 m. The round column has 1.256637 m³, and the door,
    // 0.5 m deep, takes a strip of 0.372167 m² over 2 m of height, which leaves 0.512303 m³.
    const BodyCaseT cases[] = {
        {"outline by numbers",
         "#100=IFCCARTESIANPOINTLIST2D(((0.,0.),(4000.,0.),(4000.,3000.),(0.,3000.)));"
         "#101=IFCINDEXEDPOLYCURVE(#100,$,.F.);#102=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#101);"
         "#53=IFCEXTRUDEDAREASOLID(#102,#11,#13,200.);",
         2.4},
        {"outline by numbers, two half circles between two lines",
         "#100=IFCCARTESIANPOINTLIST2D(((0.,-500.),(4000.,-500.),(4500.,0.),(4000.,500.),(0.,500.),(-500.,0.)));"
         "#101=IFCINDEXEDPOLYCURVE(#100,(IFCLINEINDEX((1,2)),IFCARCINDEX((2,3,4)),\n IFCLINEINDEX((4,5)),"
         "IFCARCINDEX((5,6,1))),.F.);#102=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#101);"
         "#53=IFCEXTRUDEDAREASOLID(#102,#11,#13,1000.);",
         4.0 + pi / 4.0},
        {"curved wall", CURVED_WALL "#53=IFCEXTRUDEDAREASOLID(#118,#11,#13,2500.);",
         pi / 4.0 * (10.15 * 10.15 - 9.85 * 9.85) * 2.5},
        {"the same with the curve of an older edition",
         std::regex_replace(CURVED_WALL, std::regex("IFCCOMPOSITECURVE\\("), "IFC2DCOMPOSITECURVE(") +
             "#53=IFCEXTRUDEDAREASOLID(#118,#11,#13,2500.);",
         pi / 4.0 * (10.15 * 10.15 - 9.85 * 9.85) * 2.5},
        {"curved wall, revolved",
         "#100=IFCCARTESIANPOINT((-10000.,0.,0.));#101=IFCDIRECTION((0.,1.,0.));#102=IFCAXIS1PLACEMENT(#100,#101);"
         "#103=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,300.,2500.);#53=IFCREVOLVEDAREASOLID(#103,#11,#102,1.5707963267949);",
         0.3 * 2.5 * 10.0 * pi / 2.0},
        {"round column with a door",
         "#100=IFCCIRCLEPROFILEDEF(.AREA.,$,$,400.);#53=IFCEXTRUDEDAREASOLID(#100,#11,#13,2500.);", 0.512303, true},
        {"thin pipe",
         "#100=IFCCARTESIANPOINT((4000.,0.,0.));#101=IFCPOLYLINE((#12,#100));#53=IFCSWEPTDISKSOLID(#101,50.,$,$,$);",
         pi * 0.05 * 0.05 * 4.0},
        {"upright post",
         "#100=IFCCARTESIANPOINT((0.,0.,3000.));#101=IFCPOLYLINE((#12,#100));#53=IFCSWEPTDISKSOLID(#101,50.,$,$,$);",
         pi * 0.05 * 0.05 * 3.0},
        {"short bolt",
         "#100=IFCCARTESIANPOINT((0.,0.,250.));#101=IFCPOLYLINE((#12,#100));#53=IFCSWEPTDISKSOLID(#101,50.,$,$,$);",
         pi * 0.05 * 0.05 * 0.25},
        {"arch",
         "#100=IFCCARTESIANPOINT((0.,0.,1000.));#102=IFCCARTESIANPOINT((2000.,0.,1000.));"
         "#103=IFCCARTESIANPOINT((2000.,0.,0.));#101=IFCPOLYLINE((#12,#100,#102,#103));"
         "#53=IFCSWEPTDISKSOLID(#101,50.,$,$,$);",
         pi * 0.05 * 0.05 * 4.0},
        {"two profiles in one",
         "#100=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,1000.,500.);#101=IFCCARTESIANPOINT((3000.,0.));"
         "#102=IFCAXIS2PLACEMENT2D(#101,$);#103=IFCRECTANGLEPROFILEDEF(.AREA.,$,#102,1000.,1000.);"
         "#104=IFCCOMPOSITEPROFILEDEF(.AREA.,$,(#100,#103),$);#53=IFCEXTRUDEDAREASOLID(#104,#11,#13,2000.);",
         3.0},
        {"tapered",
         "#100=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,2000.,1000.);#101=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,1000.,500.);"
         "#53=IFCEXTRUDEDAREASOLIDTAPERED(#100,#11,#13,3000.,#101);",
         3.5},
        {"what its mirrored profile leaves of it",
         "#100=IFCCARTESIANPOINT((500.,0.));#101=IFCAXIS2PLACEMENT2D(#100,$);"
         "#102=IFCRECTANGLEPROFILEDEF(.AREA.,$,#101,3000.,1000.);#103=IFCMIRROREDPROFILEDEF(.AREA.,$,#102,*,$);"
         "#104=IFCEXTRUDEDAREASOLID(#102,#11,#13,2000.);#105=IFCEXTRUDEDAREASOLID(#103,#11,#13,2000.);"
         "#53=IFCBOOLEANRESULT(.DIFFERENCE.,#104,#105);",
         2.0},
        {"beam with unequal flanges",
         "#100=IFCASYMMETRICISHAPEPROFILEDEF(.AREA.,$,$,300.,400.,10.,20.,$,200.,10.,$,$,$,$,$);"
         "#53=IFCEXTRUDEDAREASOLID(#100,#11,#13,5000.);",
         (0.3 * 0.02 + 0.2 * 0.01 + 0.37 * 0.01) * 5.0},
        {"twice as thick by its mapping",
         "#100=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,2000.,1000.);#101=IFCEXTRUDEDAREASOLID(#100,#11,#13,1000.);"
         "#102=IFCSHAPEREPRESENTATION(#10,'Body','SweptSolid',(#101));#103=IFCREPRESENTATIONMAP(#11,#102);"
         "#104=IFCCARTESIANTRANSFORMATIONOPERATOR3DNONUNIFORM($,$,#12,1.,$,2.,1.);#53=IFCMAPPEDITEM(#103,#104);",
         4.0},
        {"faces by numbers",
         "#100=IFCCARTESIANPOINTLIST3D(((0.,0.,0.),(1000.,0.,0.),(0.,1000.,0.),(0.,0.,3000.)));"
         "#53=IFCTRIANGULATEDFACESET(#100,$,.T.,((1,3,2),(1,2,4),(2,3,4),(3,1,4)),$);",
         0.5},
        {"faces that touch without sharing their corners, inside out but for one",
         "#100=IFCCARTESIANPOINTLIST3D(((-2000.,-250.,0.),(2000.,-250.,0.),(2000.,250.,0.),(-2000.,250.,0.),"
         "(-2000.,-250.,2500.),(2000.,-250.,2500.),(2000.,250.,2500.),(-2000.,250.,2500.),(-1500.,-250.,0.),"
         "(-1500.,-250.,2500.)));"
         "#101=IFCINDEXEDPOLYGONALFACE((2,3,4,1));#102=IFCINDEXEDPOLYGONALFACE((8,7,6,5));"
         "#103=IFCINDEXEDPOLYGONALFACE((5,10,9,1));#104=IFCINDEXEDPOLYGONALFACE((10,6,2,9));"
         "#105=IFCINDEXEDPOLYGONALFACE((6,7,3,2));#106=IFCINDEXEDPOLYGONALFACE((3,4,8,7));"
         "#107=IFCINDEXEDPOLYGONALFACE((8,5,1,4));"
         "#53=IFCPOLYGONALFACESET(#100,.T.,(#101,#102,#103,#104,#105,#106,#107),$);",
         4.0 * 0.5 * 2.5 - 1.0 * 0.5 * 2.0, true},
        {"a door through all of it, as thick as the wall",
         "#100=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,3000.,500.);#53=IFCEXTRUDEDAREASOLID(#100,#11,#13,2500.);",
         3.0 * 0.5 * 2.5 - 1.0 * 0.5 * 2.0, true},
        {"windows as deep as the wall", MakeWindows(), 0.3 * (18.0 * 3.0 - 12 * 1.0 * 1.2 - 1.0 * 2.0), true},
        {"openings beside each other",
         MakeNiches("#100=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,7000.,300.);#53=IFCEXTRUDEDAREASOLID(#100,#11,#13,3000.);"),
         0.3 * (7.0 * 3.0 - 1.0 * 1.7 - 2.0 * 0.45)},
        {"the same in faces whose corners are rounded",
         MakeNiches(
             "#100=IFCCARTESIANPOINTLIST3D(((-3500.,-150.,0.01),(3500.,-150.01,0.),(3500.,150.01,0.),"
             "(-3500.,149.99,-0.01),(-3500.,-150.,3000.),(3500.,-150.,2999.99),(3500.,150.,3000.01),"
             "(-3500.,150.,3000.01)));#103=IFCINDEXEDPOLYGONALFACE((1,4,3,2));#104=IFCINDEXEDPOLYGONALFACE((5,6,7,8));"
             "#105=IFCINDEXEDPOLYGONALFACE((1,2,6,5));#106=IFCINDEXEDPOLYGONALFACE((2,3,7,6));"
             "#107=IFCINDEXEDPOLYGONALFACE((3,4,8,7));#108=IFCINDEXEDPOLYGONALFACE((4,1,5,8));"
             "#53=IFCPOLYGONALFACESET(#100,.T.,(#103,#104,#105,#106,#107,#108),$);"),
         0.3 * (7.0 * 3.0 - 1.0 * 1.7 - 2.0 * 0.45)},
        {"a foil in front of a wall, cut with it",
         "#98=IFCDIRECTION((0.,1.,0.));#99=IFCDIRECTION((1.,0.,0.));#102=IFCCARTESIANPOINT((0.,-149.9));"
         "#103=IFCAXIS2PLACEMENT2D(#102,$);#100=IFCRECTANGLEPROFILEDEF(.AREA.,$,#103,4000.,0.2);"
         "#101=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,1000.,2000.);#53=IFCEXTRUDEDAREASOLID(#100,#11,#13,2500.);" +
             MakeOpening(200, "#101", 0.0, -150.0, 1200.0, "#98"),
         0.0002 * (4.0 * 2.5 - 1.0 * 2.0)},
        {"a wall with a door, and with a sheet cut out of its foot",
         "#98=IFCDIRECTION((0.,1.,0.));#99=IFCDIRECTION((1.,0.,0.));#100=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,4000.,300.);"
         "#101=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,1000.,0.2);#53=IFCEXTRUDEDAREASOLID(#100,#11,#13,3000.);" +
             MakeOpening(200, "#101", 1200.0, -150.0, 0.1, "#98"),
         0.3 * (4.0 * 3.0 - 1.0 * 2.0), true},
        {"a floor with 300 openings", MakeFloor(), 0.3 * (15.0 * 5.0 - 300 * 0.2 * 0.2), true},
        {"a floor with holes in its outline", MakeHollowFloor(), 0.3 * (3.0 * 3.0 - 5 * 0.6 * 0.6)},
        {"a wall that ends at the roof", GABLE, 0.3 * (4.0 * 3.5 - 1.0 * 2.0), true},
        {"a narrow wall whose roof would end below its foot",
         "#98=IFCDIRECTION((0.,1.,0.));#100=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,1000.,300.);"
         "#101=IFCEXTRUDEDAREASOLID(#100,#11,#13,3000.);#102=IFCCARTESIANPOINT((-500.,0.,2000.));"
         "#103=IFCDIRECTION((3.,0.,1.));#104=IFCAXIS2PLACEMENT3D(#102,#103,#98);#105=IFCPLANE(#104);"
         "#106=IFCCARTESIANPOINTLIST2D(((-500.,-150.),(500.,-150.),(500.,150.),(-500.,150.)));"
         "#107=IFCINDEXEDPOLYCURVE(#106,$,.F.);#108=IFCPOLYGONALBOUNDEDHALFSPACE(#105,.F.,#11,#107);"
         "#53=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#101,#108);",
         0.3 * 2.0 * (2.0 / 3.0) / 2.0},
        {"a block that begins at its place",
         "#100=IFCCARTESIANPOINT((-2000.,-250.,0.));#101=IFCAXIS2PLACEMENT3D(#100,$,$);"
         "#102=IFCBLOCK(#101,4000.,500.,2500.);#53=IFCCSGSOLID(#102);",
         4.0 * 0.5 * 2.5 - 1.0 * 0.5 * 2.0, true},
        {"curved faces", "#100=IFCCLOSEDSHELL(());#53=IFCADVANCEDBREP(#100);", 0.0},
        {"a mapping into itself",
         "#103=IFCREPRESENTATIONMAP(#11,#52);#104=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#12,1.,$);"
         "#53=IFCMAPPEDITEM(#103,#104);",
         0.0},
    };
    for (const BodyCaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        IfcObjectApi* const wall = Read(c);
        ASSERT_NE(wall, nullptr);
        // An exact comparison is right here, as 0.0 is written in the table as a mark and never
        // computed.
        if (c.m_dVolume == 0.0) {
            EXPECT_EQ(wall->GetElement(), nullptr);
            EXPECT_EQ(GetIfcEngine()->GetMissingCount(), 1);
        } else if (wall->GetElement() == nullptr) {
            // Notes the failure and goes on, so that one body that is missing doesn't hide the
            // results of the cases after it.
            ADD_FAILURE() << "no body";
        } else {
            // Half a millimetre beside the arc counts most in a thin pipe.
            EXPECT_NEAR(GetVolume(*wall->GetElement()) / c.m_dVolume, 1.0, c.m_dVolume < 0.1 ? 0.02 : 0.004);
            // The profile is asked for in every case that has a body, but the answer counts only
            // where the name ends in "mapping". There the mapping stretches the two axes of the
            // section differently, so it must not pass for the plain profile. Renaming that case
            // would switch the check off.
            EXPECT_FALSE(GetIfcEngine()->OpenProfileData(wall) && std::string_view(c.m_szName).ends_with("mapping"));
            EXPECT_EQ(GetIfcEngine()->GetMissingCount(), 0);
        }
    }
}

// Goes through the texts, reals and integers of the beam, each kind with a walk of its own.
TEST(IfcEngine, GivesEachPropertyUnderAKeyOfItsOwn)
{
    IfcEngineI* engine = Open(TEST_DATA "/house.ifc");
    ASSERT_NE(engine, nullptr);
    IfcObjectApi* beam = engine->GetObject(BEAM);
    std::map<std::string, std::string> texts;
    StringC key, text;
    for (bool more = beam->GetFirstText(key, text); more; more = beam->GetNextText(key, text)) {
        // A key given twice would overwrite the earlier text here, and the map would end up
        // smaller than the expected one. That is how the test notices two properties called
        // Reference that are not told apart; the second has to come as "Other Reference".
        texts[key.ToUtf8()] = text.ToUtf8();
    }
    const std::map<std::string, std::string> expected = {{"Description", "Lintel"},
                                                         {"ObjectType", "HEA 200"},
                                                         {"Tag", "B1"},
                                                         {"Reference", "HEA200"},
                                                         {"Other Reference", "second"}};
    EXPECT_EQ(texts, expected);
    double real = 0.0;
    int integer = 0;
    EXPECT_TRUE(beam->GetFirstReal(key, real));
    // Equality without a tolerance works because 4000.5 has an exact value as a double.
    EXPECT_EQ(real, 4000.5);
    EXPECT_TRUE(beam->GetFirstInteger(key, integer));
    EXPECT_EQ(integer, 3);
    EXPECT_FALSE(beam->GetNextInteger(key, integer));
}

TEST(IfcEngine, BrokenFilesGiveNoEngineAndKeptObjectsLiveOn)
{
    IfcObjectApi* beam = Open(TEST_DATA "/house.ifc")->GetObject(BEAM);
    // Must be taken while the house is still the current file. The beam is used again after other
    // files have been opened, and this handle is what keeps it alive until then.
    const std::shared_ptr<const void> objects = KeepIfcObjects();
    const TST::TempFolderC folder;
    std::ifstream whole(TEST_DATA "/house.ifc");
    const std::string content((std::istreambuf_iterator<char>(whole)), std::istreambuf_iterator<char>());
    // From nothing at all to a file that lacks only its last 20 characters: a model that is cut
    // off must be refused and not shown in part. The last text has a frame but an entity that
    // breaks off.
    const std::string cases[] = {"", "no model", content.substr(0, 200), content.substr(0, content.size() - 20),
                                 "ISO-10303-21;\nDATA;\n#1=IFCWALL(;\nENDSEC;"};
    int number = 0;
    for (const std::string& text : cases) {
        const auto path = folder.GetPath() / (std::to_string(number++) + ".ifc");
        std::ofstream(path) << text;
        EXPECT_EQ(Open(path.string()), nullptr) << text;
        // The message has to name the file that failed. Since the names differ from case to case,
        // a message left over from the case before would not pass.
        EXPECT_NE(GetIfcProblem().Find(StringC(path.filename().string())), -1);
    }
    EXPECT_EQ(Open((folder.GetPath() / "missing.ifc").string()), nullptr);
    // The beam comes from the first file and still answers after all the failed ones.
    EXPECT_EQ(beam->GetName(), StringC("Beam 1"));
    // An empty path closes the current file, after which there is no engine.
    SetIfcFile(StringC());
    EXPECT_EQ(GetIfcEngine(), nullptr);
}

/// Takes a moment to read: the wall's body again and again.
void WriteLargeModel(const std::filesystem::path& path, int walls)
{
    std::ifstream house(TEST_DATA "/house.ifc");
    std::string text((std::istreambuf_iterator<char>(house)), std::istreambuf_iterator<char>());
    std::string entities, ids;
    for (int i = 0; i < walls; ++i) {
        // Each wall takes two numbers, an even one for itself and the odd one after it for the
        // relation that cuts the door. Wall 0 is #1000 with #1001, and wall 599 is #2198 with
        // #2199. They share the shape #51, the place #20 and the opening #60, so the file stays
        // small while the reader has a body to cut for each.
        const std::string wall = '#' + std::to_string(1000 + 2 * i), door = '#' + std::to_string(1001 + 2 * i);
        entities += wall + "=IFCWALL('w" + std::to_string(i) + "',$,'Wall',$,$,#20,#51,$,$);" + door +
                    "=IFCRELVOIDSELEMENT('v" + std::to_string(i) + "',$,$,$," + wall + ",#60);\n";
        ids += (i > 0 ? "," : "") + wall;
    }
    entities += "#900=IFCRELCONTAINEDINSPATIALSTRUCTURE('c',$,$,$,(" + ids + "),#22);\n";
    // The header has an ENDSEC of its own, so the search starts from the end to find the one that
    // closes the data.
    std::ofstream(path) << text.insert(text.rfind("ENDSEC;"), entities);
}

// Interrupts the reading of a large model in two ways and then opens the same path again. The
// second reading has to start from scratch and give a whole model, with nothing kept from the
// first.
TEST(IfcEngine, AModelWhoseReadingBrokeOffIsReadWhole)
{
    const TST::TempFolderC folder;
    const StringC path((folder.GetPath() / "large.ifc").string());
    WriteLargeModel(folder.GetPath() / "large.ifc", 600);
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"another job is looked at", [] { SetIfcFile(StringC()); }},
        {"the system ends the reader, since no memory is left",
         [] {
             pid_t reader = 0;
             // Linux lists here the children of the calling thread, so this finds the reader only
             // when the watcher runs in the thread that started it.
             std::ifstream("/proc/thread-self/children") >> reader;
             // The check has to come before kill: with 0 as the process number the signal would go
             // to the whole process group of the test itself.
             ASSERT_GT(reader, 0);
             kill(reader, SIGKILL);
         }},
    };
    for (const auto& [name, breakOff] : cases) {
        SCOPED_TRACE(name);
        bool isBroken = false;
        // The first function makes a progress function, which refers to isBroken and breakOff of
        // this round. No reading may go on with it once the round is over, so the next round sets
        // a new one and the end of the test removes the last.
        SetIfcWatcher(
            [&] {
                return [&](int percent) {
                    // Breaks off once, at the first report of 30 % or more. The flag stays set, so
                    // the second reading runs through under the same watcher.
                    if (percent >= 30 && !std::exchange(isBroken, true)) {
                        breakOff();
                    }
                    // The answer is the same throughout, so a reading that ends early does so
                    // because of breakOff.
                    return true;
                };
            },
            nullptr);
        SetIfcFile(path);
        EXPECT_EQ(GetIfcEngine(), nullptr);
        // Shows that the reading got as far as 30 % and was really interrupted; a null engine
        // alone could have another cause.
        EXPECT_TRUE(isBroken);

        // True means that there is something to read, even where the path is the one set before,
        // as after the reader was killed. A broken reading must not count as done.
        EXPECT_TRUE(SetIfcFile(path));
        IfcEngineI* const engine = GetIfcEngine();
        ASSERT_NE(engine, nullptr);
        EXPECT_EQ(engine->GetMissingCount(), 0);
        // After a reading that succeeded, the same path is no change.
        EXPECT_FALSE(SetIfcFile(path));
        // Closes the file, so that the next round can set the same path again and have it read
        // anew.
        SetIfcFile(StringC());
    }
    // Takes the watcher away, which would otherwise stay in place for the tests that follow and
    // refer to variables that are gone.
    SetIfcWatcher(nullptr, nullptr);
}

// Adds entities that are odd but can be parsed, and expects that the house's own beam and wall
// keep their bodies.
TEST(IfcEngine, OddEntitiesCostTheirObjectAtMost)
{
    std::ifstream house(TEST_DATA "/house.ifc");
    const std::string text((std::istreambuf_iterator<char>(house)), std::istreambuf_iterator<char>());
    // Numbers start at #900, above those of the house. The strings refer to its wall #50, its
    // building #21 and its storey #22, so the odd entity is tied to the model and not just lying
    // beside it.
    const char* const cases[] = {
        // a door without a placement
        "#900=IFCOPENINGELEMENT('a',$,'Door',$,$,$,#901,$,$);#901=IFCPRODUCTDEFINITIONSHAPE($,$,(#62));"
        "#902=IFCRELVOIDSELEMENT('b',$,$,$,#50,#900);",
        // a property without a name
        "#900=IFCPROPERTYSINGLEVALUE($,$,$,$);#901=IFCPROPERTYSET('a',$,'P',$,(#900));"
        "#902=IFCRELDEFINESBYPROPERTIES('b',$,$,$,(#50),#901);",
        // a storey that contains its building
        "#900=IFCRELAGGREGATES('a',$,$,$,#22,(#21));",
        // a direction without numbers, in a body that crashes the foreign reader
        "#900=IFCDIRECTION(());#901=IFCAXIS1PLACEMENT(#12,#900);#902=IFCREVOLVEDAREASOLID(#54,#11,#901,1.);"
        "#903=IFCSHAPEREPRESENTATION(#10,'Body','SweptSolid',(#902));#904=IFCPRODUCTDEFINITIONSHAPE($,$,(#903));"
        "#905=IFCWALL('a',$,'Wall 2',$,$,#20,#904,$,$);#906=IFCRELCONTAINEDINSPATIALSTRUCTURE('b',$,$,$,(#905),#22);"};
    const TST::TempFolderC folder;
    int number = 0;
    for (const char* entities : cases) {
        SCOPED_TRACE(entities);
        const std::string path = (folder.GetPath() / (std::to_string(number++) + ".ifc")).string();
        std::string changed = text;
        std::ofstream(path) << changed.insert(changed.rfind("ENDSEC;"), entities);
        IfcEngineI* const engine = Open(path);
        ASSERT_NE(engine, nullptr);
        EXPECT_NE(engine->GetObject(BEAM)->GetElement(), nullptr);
        EXPECT_NE(engine->GetObject(WALL)->GetElement(), nullptr);
    }
}

// Whatever has a shape must either come with a body or raise the count of missing ones by one, so
// that nothing disappears unnoticed.
TEST(IfcEngine, WhatHasAShapeIsShownOrCounted)
{
    struct CaseT {
        const char* m_szName;
        const char* m_szEntities;  ///< #900 is what has the shape
        bool m_bShown;
    };
    const CaseT cases[] = {
        {"a basin in a room",
         "#900=IFCSANITARYTERMINAL('a',$,'Basin',$,$,#20,#51,$,$);#901=IFCSPACE('b',$,'101',$,$,#20,#51,$,$,$,$);"
         "#902=IFCRELAGGREGATES('c',$,$,$,#22,(#901));#903=IFCRELCONTAINEDINSPATIALSTRUCTURE('d',$,$,$,(#900),#901);",
         true},
        {"corners with names",
         "#900=IFCWALL('a',$,'Wall',$,$,#20,#901,$,$);#901=IFCPRODUCTDEFINITIONSHAPE($,$,(#902));"
         "#902=IFCSHAPEREPRESENTATION(#10,'Body','Tessellation',(#903));"
         "#903=IFCTRIANGULATEDFACESET(#904,.T.,$,((1,3,2),(1,2,4),(2,3,4),(3,1,4)),$);"
         "#904=IFCCARTESIANPOINTLIST3D(((0.,0.,0.),(1000.,0.,0.),(0.,1000.,0.),(0.,0.,3000.)),('a;(','b''',$,'d)'));"
         "#905=IFCRELCONTAINEDINSPATIALSTRUCTURE('b',$,$,$,(#900),#22);",
         true},
        {"a pavement in front of a wall",
         "#900=IFCPAVEMENT('a',$,'Road',$,$,#20,#901,$,$);#901=IFCPRODUCTDEFINITIONSHAPE($,$,(#52));"
         "#902=IFCRELCONTAINEDINSPATIALSTRUCTURE('b',$,$,$,(#900,#903),#22);#903=IFCWALL('c',$,'',$,$,#20,#51,$,$);",
         false},
        {"a fuse box of older editions on a wall",
         "#900=IFCELECTRICDISTRIBUTIONPOINT('a',$,'Fuses',$,$,#20,#901,$,.OTHER.,$);"
         "#901=IFCPRODUCTDEFINITIONSHAPE($,$,(#52));#903=IFCWALL('c',$,'',$,$,#20,#51,$,$);"
         "#902=IFCRELCONTAINEDINSPATIALSTRUCTURE('b',$,$,$,(#900,#903),#22);",
         false},
        {"terrain",
         "#900=IFCGEOGRAPHICELEMENT('a',$,'Ground',$,$,#20,#901,$,$);#901=IFCPRODUCTDEFINITIONSHAPE($,$,(#902));"
         "#902=IFCSHAPEREPRESENTATION(#10,'Body','Tessellation',(#903));"
         "#903=IFCTRIANGULATEDIRREGULARNETWORK(#904,.F.,$,((1,2,3)),$,(0));"
         "#904=IFCCARTESIANPOINTLIST3D(((0.,0.,0.),(1000.,0.,0.),(0.,1000.,0.)),$);"
         "#905=IFCRELCONTAINEDINSPATIALSTRUCTURE('b',$,$,$,(#900),#22);",
         false},
        {"a beam of a bridge",
         "#900=IFCBEAM('a',$,'Girder',$,$,#20,#51,$,$);#901=IFCBRIDGE('b',$,'Bridge',$,$,#20,$,$,$,$);"
         "#902=IFCRELAGGREGATES('c',$,$,$,#1,(#901));#903=IFCRELCONTAINEDINSPATIALSTRUCTURE('d',$,$,$,(#900),#901);",
         false}};
    std::ifstream house(TEST_DATA "/house.ifc");
    std::string text((std::istreambuf_iterator<char>(house)), std::istreambuf_iterator<char>());
    // Pavements, bridges and irregular networks belong to the IFC 4.3 schema, so the header has to
    // name that edition before these entities are known. The 6 is the length of the old name with
    // its quotes.
    text.replace(text.find("'IFC4'"), 6, "'IFC4X3_ADD2'");
    const TST::TempFolderC folder;
    int number = 0;
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const std::string path = (folder.GetPath() / (std::to_string(number++) + ".ifc")).string();
        std::string changed = text;
        std::ofstream(path) << changed.insert(changed.rfind("ENDSEC;"), c.m_szEntities);
        IfcEngineI* const engine = Open(path);
        ASSERT_NE(engine, nullptr);
        IfcObjectApi* const object = engine->GetObject(900);
        // Not shown can mean that there is no object at all or that the object has no body, and
        // both are accepted.
        EXPECT_EQ(object != nullptr && object->GetElement() != nullptr, c.m_bShown);
        // The count has to be exactly 1. The walls that two of the cases add beside the odd object
        // must be read as usual, and the room around the basin, which has a shape too, must not be
        // counted.
        EXPECT_EQ(engine->GetMissingCount(), c.m_bShown ? 0 : 1);
        EXPECT_EQ(engine->GetObject(901), nullptr);  // neither rooms nor shapes
    }
}

TEST(IfcEngine, KnowsNewerEditionsAndTheScaleOfTheMap)
{
    std::ifstream house(TEST_DATA "/house.ifc");
    std::string text((std::istreambuf_iterator<char>(house)), std::istreambuf_iterator<char>());
    text.replace(text.find("'IFC4'"), 6, "'IFC4X3_ADD2'");
    const TST::TempFolderC folder;
    int number = 0;
    // Some programs count the step from millimetres to metres into it, or the way back.
    for (const char* scale : {"0.9996);", "0.0009996);", "999.6);"}) {
        std::string changed = text;
        // The scale is the last attribute of the map conversion and unset in the house, so the
        // first "$);" after that name is the one to fill.
        changed.replace(changed.find("$);", changed.find("IFCMAPCONVERSION")), 3, scale);
        const std::string path = (folder.GetPath() / (std::to_string(number++) + ".ifc")).string();
        std::ofstream(path) << changed;
        IfcEngineI* const engine = Open(path);
        ASSERT_NE(engine, nullptr);
        IfcPointT min, max;
        engine->GetObject(BEAM)->GetElement()->GetBoundingBox(min, max);
        // The beam ends 9 m east of the map's origin, and 9 * 0.9996 puts its end at 1008.9964.
        // The result is the same for the three spellings, so a factor of 1000 has to be recognised
        // and taken out.
        EXPECT_NEAR(max[0], 1000.0 + 9.0 * 0.9996, 1e-6);
        // Heights keep their full length. Scaled as well, the 3.1 m above the origin would shrink
        // by about 1.2 mm, far more than the tolerance.
        EXPECT_NEAR(max[2], 403.1, 1e-6);
        // Scaled in plan but not in height, the beam is no longer a plain extruded profile,
        // although the same beam opens as one without a scale.
        EXPECT_FALSE(engine->OpenProfileData(engine->GetObject(BEAM)));
    }
}

/// For as long as one likes: SECONDS=600 IfcTests --gtest_also_run_disabled_tests --gtest_filter='*Damaged*'
TEST(IfcEngine, DISABLED_DamagedFiles)
{
    const TST::TempFolderC folder;
    const std::string path = (folder.GetPath() / "house.ifc").string();
    std::ifstream house(TEST_DATA "/house.ifc");
    // Expects nothing of the results: a damaged file may give no engine, an object may be absent
    // or have no body. What matters is that the calls come back.
    TST::ReadDamagedCopies({std::istreambuf_iterator<char>(house), {}}, path, [&path] {
        IfcEngineI* const engine = Open(path);
        for (const int id : {BEAM, WALL}) {
            IfcObjectApi* const object = engine != nullptr ? engine->GetObject(id) : nullptr;
            // A profile is released only if it was opened, so the two calls stay in pairs however
            // the file is damaged.
            if (object != nullptr && engine->OpenProfileData(object)) {
                engine->ReleaseProfileData(object);
            }
            if (object != nullptr && object->GetElement() != nullptr) {
                object->GetElement()->GetFaces();
            }
        }
    });
}

}  // namespace
