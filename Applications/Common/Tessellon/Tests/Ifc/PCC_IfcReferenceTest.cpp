/*
 * Checks how building elements become references that points are measured against, either as a
 * triangle mesh or as a profile extruded along a line. BodyT and RingT supply meshes of known
 * shape, and ObjectT plays both engine and object so that IfcConverter can run without a model
 * file. Converted references are then projected onto and cut by planes, with results compared to
 * values worked out by hand. The last tests run the command on a real model, through the engine
 * that SetIfcFile sets for the whole process, and read back what the logger writes.
 */
#include "GMP_Polycurve.h"
#include "GSV_Selection.h"
#include "IO_XmlStreamWriter.h"
#include "IfcEngine.h"
#include "IfcObject.h"
#include "PCC_CmdCreateRefFromIfcs.h"
#include "PCC_IfcConverter.h"
#include "PCC_IfcHollowProfile.h"
#include "PCC_IfcLogger.h"
#include "PCC_IfcMesh.h"
#include "PCC_IfcObject.h"
#include "PCC_IfcProfile.h"
#include "PCC_IfcRingTest.h"
#include "PCC_Profiles.h"
#include "PCC_VectorPointCloud.h"
#include "TST_ExpectedReport.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <map>
#include <numbers>
#include <sstream>

namespace {

using DescriptionT = ProfileDescriptionApiI;
using PCC::Point;

/// A box, turned around the vertical and moved to where jobs lie.
struct BodyT : IfcElementApiI {
    BodyT(const Point& size, double turn)
    {
        // The bits of i choose the corner: 1 for x, 2 for y, 4 for z. Corner 5 is thus (size.x, 0,
        // size.z).
        for (int i = 0; i < 8; ++i) {
            m_vertices.push_back(Place({i & 1 ? size.x : 0, i & 2 ? size.y : 0, i & 4 ? size.z : 0}, turn));
        }
        // Two triangles per side, wound so that their normals point into the box: 0, 1, 3 in the
        // floor turns upward. RingT winds the other way, so the mesh has to find out by itself
        // which side is inside.
        m_faces = {0, 1, 3, 0, 3, 2, 4, 6, 7, 4, 7, 5, 0, 4, 5, 0, 5, 1,
                   2, 3, 7, 2, 7, 6, 0, 2, 6, 0, 6, 4, 1, 5, 7, 1, 7, 3};
    }
    static IfcPointT Place(const Point& p, double turn)
    {
        // Turns first and moves afterwards; the other order would swing the box around the far
        // origin.
        return {600000 + p.x * std::cos(turn) - p.y * std::sin(turn),
                5200000 + p.x * std::sin(turn) + p.y * std::cos(turn), 400 + p.z};
    }
    const std::vector<IfcPointT>& GetVertices() override { return m_vertices; }
    const std::vector<IfcPointT>& GetNormals() override { return m_normals; }
    const std::vector<unsigned>& GetFaces() override { return m_faces; }
    void GetBoundingBox(IfcPointT& min, IfcPointT& max) override
    {
        // Deliberately unrelated to the vertices, so that a caller shows whether it took the box
        // from here or computed its own. Convert looks for the 6.
        min = {1, 2, 3};
        max = {4, 5, 6};
    }

    std::vector<IfcPointT> m_vertices, m_normals;
    std::vector<unsigned> m_faces;
};

Point At(const Point& p, double turn = 0.0)
{
    const IfcPointT placed = BodyT::Place(p, turn);
    return {placed[0], placed[1], placed[2]};
}

TEST(IfcMesh, TellsInsideFromOutside)
{
    const struct {
        const char* m_szName;
        Point m_point;
        double m_dDistance;
    } cases[] = {
        {"centre: the way up meets the edge between two faces", {2, 1, 1.5}, -1.0},
        {"beside the centre", {2.1, 1, 1.2}, -1.0},
        {"near the floor", {1, 0.5, 0.2}, -0.2},
        {"above", {2, 1, 3.5}, 0.5},
        {"below: the way up meets floor and ceiling", {2, 1, -0.25}, 0.25},
        {"off a corner", {-3, -4, -12}, 13.0},
        {"another country", {-400000, 1, 1}, 400000.0},
    };
    for (const double turn : {0.0, 0.3}) {
        BodyT body({4, 2, 3}, turn);
        PCC::IfcMesh mesh;
        ASSERT_TRUE(mesh.Create(&body));
        for (const auto& c : cases) {
            // Near 5200000 neighbouring doubles are about 1e-9 apart, so this tolerance leaves
            // room for only a few rounding steps.
            EXPECT_NEAR(mesh.Project(At(c.m_point, turn)).Distance, c.m_dDistance, 1e-8) << c.m_szName << ' ' << turn;
        }
    }
}

TEST(IfcMesh, FindsTheNearestOfManyFaces)
{
    RingT ring;
    PCC::IfcMesh mesh;
    ASSERT_TRUE(mesh.Create(&ring));
    for (int i = 0; i < 2000; ++i) {
        // Runs from 0.05 to about 6.05 and passes the surface at i = 650, so both signs occur. It
        // must stay below RingT::RADIUS, or the far side of the ring could be nearer and the
        // expected distance would no longer hold.
        const double fromCore = 0.05 + 0.003 * i;
        const Point point = RingT::GetPoint(0.37 * i, 0.61 * i, fromCore);
        const auto projection = mesh.Project(point);
        // The flat faces lie up to 7 mm inside the true ring, which 0.01 covers. The next check is
        // far stricter, since distance and foot come from the same projection.
        EXPECT_NEAR(projection.Distance, fromCore - RingT::THICKNESS, 0.01) << i;
        EXPECT_NEAR(point.DistanceTo(projection.GetProjectedPoint()), std::abs(projection.Distance), 1e-9) << i;
    }
}

TEST(IfcMesh, KeepsResultsInTheCloud)
{
    BodyT body({4, 2, 3}, 0.0);
    PCC::IfcMesh mesh;
    ASSERT_TRUE(mesh.Create(&body));
    PCC::VectorPointCloud cloud;
    cloud.AddPoint(At({2, 1, 5}));
    auto projection = mesh.Project(At({2, 1, 5}));
    // The projection has to know its cloud point before Compare, because the result is read back
    // under the same index.
    projection.SetPointIdx(0);
    mesh.Compare(&cloud, projection);
    const auto kept = mesh.GetProjection(cloud, 0);
    EXPECT_EQ(kept.Distance, 2.0);
    EXPECT_EQ(kept.ProjectionZ, 403.0);
    // A mesh has no line to measure along, unlike a profile, which fills this value.
    EXPECT_TRUE(PCC::IsUndefined(kept.DistAlongLine));

    Point p0, p1, p2;
    ASSERT_TRUE(mesh.GetNearestFaceVertices(At({3.5, 0.2, 5}), p0, p1, p2));
    // BodyT lists the ceiling face below this point as 4, 7, 5, which turns downward. The vertices
    // must come back in an order that turns outward.
    EXPECT_GT(PCC::CrossProduct(p1.Subtract(p0), p2.Subtract(p0)).z, 0.0);  // out of the ceiling
}

TEST(IfcMesh, RefusesDamagedFaces)
{
    BodyT body({4, 2, 3}, 0.0);
    PCC::IfcMesh mesh;
    // Eight vertices have the indexes 0 to 7, so 8 is the first one out of range.
    body.m_faces.back() = 8;
    EXPECT_FALSE(mesh.Create(&body));
    body.m_faces.clear();
    EXPECT_FALSE(mesh.Create(&body));
    // After a failed Create the mesh can still be asked and answers with an undefined distance.
    EXPECT_TRUE(PCC::IsUndefined(mesh.Project({0, 0, 0}).Distance));
    body.m_faces = {0, 1};
    const TST::ExpectedReportC report("faces.size() % 3 == 0");
    EXPECT_FALSE(mesh.Create(&body));
}

/// Of the only outline; negative without one.
double GetCircumference(PCC::ReferenceI* section)
{
    // The cast also yields null for a null section, so callers may pass on the result of a cut
    // that missed.
    const auto* profiles = dynamic_cast<PCC::Profiles*>(section);
    if (profiles == nullptr || profiles->GetProfiles().size() != 1) {
        return -1.0;
    }
    const auto& vertices = profiles->GetProfiles()[0].GetVertices();
    double length = 0.0;
    // Adds no closing side: the outline has to repeat its first vertex, or the sum comes out one
    // side short.
    for (std::size_t i = 1; i < vertices.size(); ++i) {
        length += vertices[i].DistanceTo(vertices[i - 1]);
    }
    return length;
}

TEST(IfcMesh, CutsWholeOutlines)
{
    for (const double turn : {0.0, 0.3, 1.234567}) {
        SCOPED_TRACE(turn);
        BodyT body({4, 2, 3}, turn);
        PCC::IfcMesh mesh;
        ASSERT_TRUE(mesh.Create(&body));
        const Point east = {std::cos(turn), std::sin(turn), 0};
        // Across the long axis the cut is 2 by 3, which makes 10; the level cut below is 4 by 2,
        // which makes 12. The direction there has length 5, so it need not be a unit vector.
        EXPECT_NEAR(GetCircumference(mesh.CreateSection(At({1.3, 0, 0}, turn), east, 0).get()), 10.0, 1e-3);
        EXPECT_NEAR(GetCircumference(mesh.CreateSection(At({2, 0, 0}, turn), {0, 0, 5}, 0).get()), 12.0, 1e-3)
            << "in the floor";
        EXPECT_NEAR(GetCircumference(mesh.CreateSection(At({0, 0, 0}, turn), east, 0).get()), 10.0, 1e-3)
            << "in the first wall";
        EXPECT_NEAR(GetCircumference(mesh.CreateSection(At({4, 0, 0}, turn), east, 0).get()), 10.0, 1e-3)
            << "in the last wall";
        // A plane past the body gives null, whereas one that only touches it gives a section
        // without outlines, as below. Callers have to tell the two apart.
        EXPECT_EQ(mesh.CreateSection(At({4.1, 0, 0}, turn), east, 0), nullptr);

        // Through one upright edge only.
        const auto touched =
            mesh.CreateSection(At({0, 0, 0}, turn), {std::cos(turn + 0.7), std::sin(turn + 0.7), 0}, 0);
        ASSERT_NE(touched, nullptr);
        EXPECT_TRUE(dynamic_cast<PCC::Profiles&>(*touched).GetProfiles().empty());
    }
}

/// A profile that stands upright at (10, 20, 100), 3 m high.
struct ObjectT : IfcObjectApi, IfcEngineI, IfcProfileInstanceApiI, ProfileDescriptionApiI {
    ObjectT(int kind, std::map<int, double> values) : m_iKind(kind), m_values(std::move(values)) {}

    int GetKind() override { return m_iKind; }
    bool GetParameter(int id, double& value) override
    {
        const auto found = m_values.find(id);
        if (found == m_values.end()) {
            // Leaves value untouched, so the caller must look at the result. Leaving an id out of
            // m_values is how a test makes a parameter missing.
            return false;
        }
        value = found->second;
        return true;
    }
    double GetExtrusionLength() override { return 3.0; }
    IfcPointT GetExtrusionDirection() override { return {0, 0, 1}; }
    IfcPointT GetLocation() override { return {10, 20, 100}; }
    std::array<std::array<double, 4>, 4> GetTransformation() override
    {
        return {{{1, 0, 0, 10}, {0, 1, 0, 20}, {0, 0, 1, 100}, {0, 0, 0, 1}}};
    }
    ProfileDescriptionApiI* GetProfileDescription() override { return this; }

    IfcNodeI* GetRoot() override { return nullptr; }
    IfcObjectApi* GetObject(int) override { return this; }
    int GetElementType(IfcObjectApi*) override { return 15; }
    // Counts up here and down in ReleaseProfileData; Convert expects 0 afterwards, so an early
    // return that forgets the release shows up.
    bool OpenProfileData(IfcObjectApi*) override { return ++m_iOpen > 0; }
    void ReleaseProfileData(IfcObjectApi*) override { --m_iOpen; }
    const std::vector<IfcPointT>& GetOutline(IfcObjectApi*) override { return m_body.GetVertices(); }
    int GetMissingCount() override { return 0; }
    std::unordered_set<int>& GetHidden() override { return m_hidden; }

    StringC GetName() override { return "Post"; }
    StringC GetClassName() override { return "IfcColumn"; }
    StringC GetGlobalId() override { return "0"; }
    int GetUniqueId() override { return 77; }
    int GetHandle() override { return 77; }
    bool GetFirstText(StringC& key, StringC& value) override
    {
        // The three attribute names differ only in one character. Once space and slash have become
        // underscores two of them coincide, which XML forbids within one element; the logger test
        // checks how they are kept apart.
        key = "Fire Rating";
        value = "F90 & more";
        return true;
    }
    bool GetNextText(StringC&, StringC&) override { return false; }
    bool GetFirstReal(StringC& key, double& value) override
    {
        key = "Fire-Rating";
        value = 90.0;
        return true;
    }
    bool GetNextReal(StringC&, double&) override { return false; }
    bool GetFirstInteger(StringC& key, int& value) override
    {
        key = "Fire/Rating";
        value = 90;
        return true;
    }
    bool GetNextInteger(StringC&, int&) override { return false; }
    IfcElementApiI* GetElement() override { return &m_body; }
    IfcProfileInstanceApiI* GetProfileInstance() override { return this; }

    int m_iKind;
    std::map<int, double> m_values;
    int m_iOpen = 0;
    std::unordered_set<int> m_hidden;
    BodyT m_body{{1, 1, 1}, 0};
};

std::unique_ptr<PCC::ReferenceI> Convert(ObjectT& object)
{
    PCC::IfcConverter converter(object);
    auto reference = converter.CreateReference(object);
    EXPECT_EQ(object.m_iOpen, 0);
    // ObjectT's box answers 6 here, while its vertices would give 401.
    EXPECT_EQ(converter.GetBoxMaximum().z, 6.0);
    return reference;
}

// Distances in the middle of the height, from places that tell the shapes apart. Worked out on paper.
TEST(IfcConverter, BuildsProfiles)
{
    const double slope = std::atan(0.1);
    const struct {
        const char* m_szName;
        int m_iKind;
        std::map<int, double> m_values;
        // Relative to the profile's own origin. The hollow of a tube or box beam counts as
        // outside: with half a width of 1 and a wall of 0.2, the centre is at +0.8.
        std::vector<std::array<double, 3>> m_places;  ///< x, y, distance
    } cases[] = {
        {"circle", DescriptionT::ePD_Circle, {{0, 0.5}}, {{0, 0, -0.5}, {2, 0, 1.5}}},
        {"tube", DescriptionT::ePD_CircleHollow, {{0, 0.5}, {1, 0.1}}, {{0, 0, 0.4}, {0.45, 0, -0.05}}},
        {"rectangle", DescriptionT::ePD_Rectangle, {{4, 4}, {5, 2}}, {{0, 0, -1}, {1.9, 0, -0.1}, {0, 3, 2}}},
        // The corner's arc has its centre at (1.5, 0.5).
        {"rounded", DescriptionT::ePD_RectangleRounded, {{4, 4}, {5, 2}, {8, 0.5}}, {{2, 1, std::sqrt(0.5) - 0.5}}},
        {"box beam",
         DescriptionT::ePD_RectangleHollow,
         {{4, 4}, {5, 2}, {1, 0.2}},
         {{0, 0, 0.8}, {1.95, 0, -0.05}, {1.82, 0, -0.02}, {3, 0, 1}}},
        {"trapezium",
         DescriptionT::ePD_Trapezium,
         {{9, 4}, {10, 2}, {5, 2}, {11, 0}},
         {{-1, 0.9, -0.1}, {-0.5, 2, 1}, {1, 1, std::sqrt(0.5)}}},
        {"C",
         DescriptionT::ePD_CShape,
         {{12, 4}, {13, 2}, {1, 0.2}, {14, 0.8}},
         {{0, 0, 0.8}, {-0.9, 0, -0.1}, {0.9, 1.5, -0.1}, {0.9, 1.0, 0.2}}},
        {"I",
         DescriptionT::ePD_IShape,
         {{17, 2}, {16, 4}, {26, 0.2}, {18, 0.4}},
         {{0, 0, -0.1}, {0.6, 0, 0.5}, {0.9, 1.8, -0.1}}},
        // At x = 0.6 the sloped flange is 0.01 thinner than in its middle, at 0.5; the face leans by a tenth.
        {"I with sloped flanges",
         DescriptionT::ePD_IShape,
         {{17, 2}, {16, 4}, {26, 0.2}, {18, 0.4}, {30, slope}},
         {{0.6, -1.3, std::cos(slope) * 0.31}, {-0.6, 1.3, std::cos(slope) * 0.31}}},
        {"I with a narrow top",
         DescriptionT::ePD_AsymmetricIShape,
         {{17, 2}, {16, 4}, {26, 0.2}, {18, 0.4}, {31, 1}},
         {{0.9, -1.8, -0.1}, {0.9, 1.8, 0.4}}},
        {"L", DescriptionT::ePD_LShape, {{12, 4}, {20, 0.4}}, {{0, 0, 1.6}, {-1.8, 0, -0.2}, {0, -1.8, -0.2}}},
        {"T",
         DescriptionT::ePD_TShape,
         {{12, 4}, {25, 2}, {18, 0.4}, {26, 0.4}},
         {{0, -1, -0.2}, {0.7, 0, 0.5}, {0.8, 1.8, -0.2}}},
        {"U",
         DescriptionT::ePD_UShape,
         {{12, 4}, {25, 2}, {26, 0.2}, {18, 0.4}},
         {{0, 0, 0.8}, {-0.9, 0, -0.1}, {0.5, 1.9, -0.1}}},
        // At x = 0.5 the sloped flange is 0.05 thicker than in its middle; the face leans by a tenth.
        {"U with sloped flanges",
         DescriptionT::ePD_UShape,
         {{12, 4}, {25, 2}, {26, 0.2}, {18, 0.4}, {30, slope}},
         {{0.5, 1.5, std::cos(slope) * 0.15}}},
        {"Z",
         DescriptionT::ePD_ZShape,
         {{12, 4}, {25, 1}, {26, 0.2}, {18, 0.4}},
         {{0, 0, -0.1}, {0.8, -1.8, -0.1}, {-0.8, -1.8, 0.7}}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        ObjectT object(c.m_iKind, c.m_values);
        const auto reference = Convert(object);
        ASSERT_NE(reference, nullptr);
        // A fallback to the mesh would also be a valid reference, so the kind is checked before
        // the distances.
        EXPECT_EQ(dynamic_cast<PCC::IfcMesh*>(reference.get()), nullptr);
        for (const auto& [x, y, distance] : c.m_places) {
            // At half height both ends are 1.5 away, farther than the deepest place at -1, so only
            // the outline decides.
            EXPECT_NEAR(reference->Project({10 + x, 20 + y, 101.5}).Distance, distance, 1e-9) << x << ' ' << y;
        }
    }
}

TEST(IfcConverter, TakesTheMeshOtherwise)
{
    const struct {
        int m_iKind;
        std::map<int, double> m_values;
        const char* m_szReport;
    } cases[] = {
        {DescriptionT::ePD_Rectangle, {{4, 4}}, nullptr},
        {DescriptionT::ePD_Circle, {{0, 0.00001}}, nullptr},
        {DescriptionT::ePD_LShape, {{12, 100}, {13, 100}, {20, 10}, {22, std::numbers::pi / 4}}, nullptr},
        {DescriptionT::ePD_Ellipse, {}, "ePD_Ellipse - Not implemented"},
        {42, {}, "New profile type"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_iKind);
        // Optional because some cases expect no report. It is declared outside the if so that it
        // lives through Convert.
        std::optional<TST::ExpectedReportC> report;
        if (c.m_szReport != nullptr) {
            report.emplace(c.m_szReport);
        }
        ObjectT object(c.m_iKind, c.m_values);
        const auto reference = Convert(object);
        auto* mesh = dynamic_cast<PCC::IfcMesh*>(reference.get());
        ASSERT_NE(mesh, nullptr);
        EXPECT_EQ(mesh->GetIfcObjectId(), 77);
    }
}

TEST(IfcProfile, CountsItsEnds)
{
    ObjectT object(DescriptionT::ePD_Rectangle, {{4, 1}, {5, 1}});
    const auto profile = Convert(object);
    const struct {
        const char* m_szName;
        Point m_point;
        double m_dDistance, m_dAlong, m_dFootZ;
    } cases[] = {
        {"over the top", {10, 20, 103.1}, 0.1, 3, 103},       {"beside and over the top", {13.5, 20, 107}, 5, 3, 103},
        {"near a side", {10.3, 20, 101.5}, -0.2, 1.5, 101.5}, {"near the start", {10.3, 20, 100.1}, -0.1, 0.1, 100},
        {"near the end", {10.3, 20, 102.9}, -0.1, 2.9, 103},  {"beside", {11, 20, 102}, 0.5, 2, 102},
    };
    for (const auto& c : cases) {
        const auto projection = profile->Project(c.m_point);
        EXPECT_NEAR(projection.Distance, c.m_dDistance, 1e-9) << c.m_szName;
        EXPECT_NEAR(projection.DistAlongLine, c.m_dAlong, 1e-9) << c.m_szName;
        EXPECT_NEAR(projection.ProjectionZ, c.m_dFootZ, 1e-9) << c.m_szName;
    }

    const auto section = profile->CreateSection({10, 20, 102}, {0, 0, 1}, 0);
    ASSERT_NE(section, nullptr);
    EXPECT_NEAR(dynamic_cast<PCC::IfcProfile&>(*section).GetStation(), 2.0, 1e-12);
    // A plane a rounding error past the end still cuts, one 0.1 past it doesn't. The sense of the
    // direction makes no difference.
    EXPECT_NE(profile->CreateSection({10, 20, 103 + 1e-9}, {0, 0, 1}, 0), nullptr);
    EXPECT_EQ(profile->CreateSection({10, 20, 103.1}, {0, 0, 1}, 0), nullptr);
    EXPECT_NE(profile->CreateSection({10, 20, 102}, {0, 0, -1}, 0), nullptr);
    // Upright, at right angles and askew; past it.
    EXPECT_NEAR(GetCircumference(profile->CreateSection({10, 20, 0}, {1, 0, 0}, 0).get()), 8.0, 1e-9);
    EXPECT_NEAR(GetCircumference(profile->CreateSection({10, 20, 0}, {1, 1, 0}, 0).get()),
                6.0 + 2.0 * std::numbers::sqrt2, 1e-9);
    EXPECT_EQ(profile->CreateSection({10.6, 20, 0}, {1, 0, 0}, 0), nullptr);
}

TEST(IfcProfile, DrawsBendsAsChords)
{
    // Four quarter circles of radius 1 with 56 chords each, and four sides.
    ObjectT object(DescriptionT::ePD_RectangleRounded, {{4, 4}, {5, 4}, {8, 1}});
    const auto profile = Convert(object);
    const auto polyline = dynamic_cast<PCC::IfcProfile&>(*profile).GetOutlinePolyline(2.0);
    EXPECT_EQ(polyline->GetSegmentCount(), 4u * 56u + 4u);
    // Sides of 4 less two radii leave 2 each, and the bends add up to one full circle. The chords
    // are about 0.0002 shorter in total, well within the tolerance.
    EXPECT_NEAR(polyline->GetLength(), 8.0 + 2.0 * std::numbers::pi, 1e-3);
    // The argument 2.0 is the station along the post, so the outline lies at 100 + 2.
    EXPECT_NEAR(polyline->GetFromPoint()->GetZ(), 102.0, 1e-9);
}

TEST(IfcConversion, TakesSelectedObjectsOrTheWholeModel)
{
    constexpr int beam = 30;

    const std::filesystem::path file(TEST_DATA "/../../../../../Host/Ifc/Tests/Data/house.ifc");
    SetIfcFile(StringC(file.lexically_normal().string()));
    GSV::SelectionC selection([](int) { return GSV::AppDataKindT(); });
    // Nothing is selected yet, so the first two runs take the model as a whole, less what is
    // hidden.
    PCC::CmdCreateRefFromIfcs command(&selection);
    ASSERT_TRUE(command.CanExecute());
    ASSERT_TRUE(command.Execute());
    auto whole = command.TakeResult();
    ASSERT_EQ(whole->GetChildren().size(), 2u);
    EXPECT_EQ(whole->GetChildren()[1]->GetId(), 2);
    const StringC name = command.GetReferenceName();
    EXPECT_FALSE(name.IsEmpty());
    // The beam runs east from (1005, 2000, 403), the wall is a mesh.
    EXPECT_NEAR(whole->Project({1007, 2000, 403}).Distance, -0.0065 / 2, 1e-6);

    GetIfcEngine()->GetHidden() = {beam};
    ASSERT_TRUE(command.Execute());
    EXPECT_EQ(command.TakeResult()->GetChildren().size(), 1u);
    EXPECT_NE(command.GetReferenceName(), name) << "a report of a part of the building has to say so";

    // The beam is still hidden at this point: an explicit selection outweighs that.
    selection.Select({nullptr, GSV::OT_Ifc, beam});
    ASSERT_TRUE(command.Execute());
    const auto selected = command.TakeResult();
    ASSERT_EQ(selected->GetChildren().size(), 1u);
    EXPECT_EQ(dynamic_cast<PCC::IfcObject&>(*selected->GetChildren()[0]).GetIfcObjectApi()->GetUniqueId(), beam);
    SetIfcFile("");
}

TEST(IfcLogger, WritesWhatXmlAllows)
{
    const TST::TempFolderC folder;
    const auto path = folder.GetPath() / "IfcLogger.xml";
    ObjectT object(DescriptionT::ePD_Rectangle, {{4, 2}, {5, 1}});
    // Only 8 vertices exist. The bad index still counts among the 37 written as the number of
    // faces, but must not appear as a vertex.
    object.m_body.m_faces.push_back(99);
    PCC::IfcLogger logger(StringC(path.c_str()));
    logger.WriteObject(&object, &object);
    // Has to come before reading, so that the file is complete.
    logger.Close();

    std::ostringstream content;
    content << std::ifstream(path).rdbuf();
    // Hyphens are allowed in names and stay. The integer and the text would both be called
    // Fire_Rating, so the later one gets another underscore.
    for (const char* part : {"<Attrs Fire-Rating=\"90.000000\" Fire_Rating=\"90\" Fire_Rating_=\"F90 &amp; more\"/>",
                             "<IfcObject type=\"15\">", "<Vertices count=\"8\">", "<Faces count=\"37\">",
                             "<ProfileDescriptionApiI type=\"ePD_Rectangle\">",
                             "<Prop name=\"ePP_XDim\" value=\"2.000000000\"/>", "<Extrusion length=\"3.000000\" x="}) {
        EXPECT_NE(content.str().find(part), std::string::npos) << part << "\n" << content.str();
    }
    EXPECT_EQ(content.str().find("vId=\"99\""), std::string::npos);
}

}  // namespace
