/*
 * Runs the drawers directly, without the factory, on small references whose drawings can be worked
 * out by hand. The helpers DrawSurface and Draw both go through Bind, which empties the canvas and
 * connects drawer and reference, and then return the map's items as text. Circles and edges are
 * measured instead, since their points are too many or too uneven to write down. SurfaceDrawerTest
 * adds a mesh of two triangles, read from a file, to check the display options, the tapped
 * triangle and the selection.
 */
#include "PCC_CanvasTest.h"
#include "PCC_CircleDrawer.h"
#include "PCC_ConeDrawer.h"
#include "PCC_CylinderDrawer.h"
#include "PCC_HollowCylinderDrawer.h"
#include "PCC_PlaneDrawer.h"
#include "PCC_PlaneHzDrawer.h"
#include "PCC_PlaneVtDrawer.h"
#include "PCC_ProfileDrawer.h"
#include "PCC_ProfilesDrawer.h"
#include "PCC_SurfaceDrawer.h"
#include "PCC_Triangle.h"
#include "PCC_TriangleDrawer.h"
#include "TST_ExpectedReport.h"
#include "TST_TempFolder.h"

#include <fstream>

namespace {

using PCC::Point;
using PCC::ProjectionData;

constexpr Point UP{0, 0, 1};

class ReferenceDrawersTest : public CanvasTestC {
protected:
    void Bind(PCC::CanvasDrawer& drawer, PCC::ReferenceI& reference)
    {
        // Clearing first keeps items of an earlier drawing out of the result. Canvas and reference
        // are handed over by address, so both have to outlive the drawing.
        m_canvas.Clear();
        drawer.SetCanvas(&m_canvas);
        drawer.SetReference(&reference);
    }
    /// What the whole reference puts on an empty map.
    ItemsT DrawSurface(PCC::CanvasDrawer& drawer, PCC::ReferenceI& reference)
    {
        Bind(drawer, reference);
        drawer.DrawSurface();
        return GetItems();
    }
    /// The same for the projection of a point.
    ItemsT Draw(PCC::CanvasDrawer& drawer, PCC::ReferenceI& reference, const Point& measured)
    {
        Bind(drawer, reference);
        // The drawer gets both points: the projection tells where on the reference to draw, and
        // the measured point is where it came from.
        drawer.Draw(reference.Project(measured), measured);
        return GetItems();
    }

    /// Nine lines, each between the points of both circles that lie in the same direction from an upright axis.
    void ExpectEdges(std::size_t firstItem, double heightA, double radiusA, double heightB, double radiusB) const
    {
        const auto* manager = m_map.GetAppDataManager();
        const auto ids = manager->GetItemIds();
        ASSERT_GE(ids.size(), firstItem + 9);
        for (std::size_t i = firstItem; i < firstItem + 9; ++i) {
            const auto line = GetItem(*manager, ids[i]);
            ASSERT_EQ(line.points.size(), 2U);
            const Point a = Point::FromSensorPoint(line.points[0]);
            const Point b = Point::FromSensorPoint(line.points[1]);
            EXPECT_NEAR(a.z, heightA, 1e-9);
            EXPECT_NEAR(b.z, heightB, 1e-9);
            EXPECT_NEAR(std::hypot(a.x, a.y), radiusA, 1e-9);
            EXPECT_NEAR(std::hypot(b.x, b.y), radiusB, 1e-9);
            // The dot product equals the product of the radii only if both points lie in the same
            // direction: for radii 2 and 1 it has to be 2. At an apex the radius is 0 and both
            // sides are 0.
            EXPECT_NEAR(a.x * b.x + a.y * b.y, radiusA * radiusB, 1e-9);
        }
    }
};

template <class PrimitiveT>
void BuildUpright(PrimitiveT& primitive, double length)
{
    // The two points define the axis from the origin upwards. Callers set the radii before this,
    // so they are in place for Calculate.
    primitive.AddPoint({0, 0, 0}, "A");
    primitive.AddPoint({0, 0, length}, "B");
    ASSERT_TRUE(primitive.Calculate());
}

TEST_F(ReferenceDrawersTest, Cylinder)
{
    PCC::CylinderDrawer drawer;
    PCC::Cylinder cylinder;
    cylinder.SetRadius(1);
    BuildUpright(cylinder, 2);

    // A circle at each end and nine edges.
    EXPECT_EQ(DrawSurface(drawer, cylinder).size(), 11U);
    ExpectCircle(0, {0, 0, 0}, UP, 1);
    ExpectCircle(1, {0, 0, 2}, UP, 1);
    ExpectEdges(2, 0, 1, 2, 1);

    // The point is 5 m from the axis, but the circle keeps the cylinder's radius of 1 and takes
    // just the height from the projection.
    EXPECT_EQ(Draw(drawer, cylinder, {3, 4, 0.5}).size(), 1U);
    ExpectCircle(0, {0, 0, 0.5}, UP, 1);
    {
        // The inner scope ends the expectation before the valid drawings below.
        const TST::ExpectedReportC report("along <= axis.m_length");
        m_canvas.Clear();
        // The axis is 2 m long, so distances from 0 to 2 are valid. One value lies before it, one
        // beyond it and one is not set; each is reported once and draws nothing.
        for (const double along : {-0.5, 2.5, PCC::NOT_SET}) {
            ProjectionData projection;
            projection.DistAlongLine = along;
            drawer.Draw(projection, {});
        }
        EXPECT_EQ(report.GetCount(), 3);
        EXPECT_EQ(GetItems(), ItemsT());
    }
    // The option hides the surface, but the section at a projected point is still drawn.
    m_canvas.m_Options.ShowPrimitives = false;
    EXPECT_EQ(DrawSurface(drawer, cylinder), ItemsT());
    EXPECT_EQ(Draw(drawer, cylinder, {3, 4, 0.5}).size(), 1U);
}

TEST_F(ReferenceDrawersTest, HollowCylinderDrawsInsideBeforeOutside)
{
    PCC::HollowCylinderDrawer drawer;
    PCC::HollowCylinder tube;
    tube.SetRadius(2);
    tube.SetInnerRadius(1);
    BuildUpright(tube, 3);

    EXPECT_EQ(Draw(drawer, tube, {5, 0, 1}).size(), 2U);
    ExpectCircle(0, {0, 0, 1}, UP, 1);
    ExpectCircle(1, {0, 0, 1}, UP, 2);

    // The whole surface has the opposite order to a section: items 0 to 10 are the outer cylinder
    // and 11 to 21 the inner one.
    EXPECT_EQ(DrawSurface(drawer, tube).size(), 22U);
    ExpectCircle(1, {0, 0, 3}, UP, 2);
    ExpectEdges(2, 0, 2, 3, 2);
    ExpectCircle(11, {0, 0, 0}, UP, 1);
    ExpectEdges(13, 0, 1, 3, 1);
}

TEST_F(ReferenceDrawersTest, ConeWithAnApex)
{
    PCC::ConeDrawer drawer;
    PCC::Cone cone;
    cone.SetRadii(2, 0);
    BuildUpright(cone, 4);

    const auto items = DrawSurface(drawer, cone);
    // The axis, one circle and nine edges: the apex gets no circle.
    ASSERT_EQ(items.size(), 11U);
    EXPECT_EQ(items[0], "line 2 #f7931e: 0 0 0, 0 0 4");
    ExpectCircle(1, {0, 0, 0}, UP, 2);
    ExpectEdges(2, 0, 2, 4, 0);

    EXPECT_EQ(Draw(drawer, cone, {5, 0, 1}).size(), 1U);
    // The radius falls from 2 to 0 over 4 m, by 0.5 for each metre along the axis, so a circle 1 m
    // up would have a radius of 1.5.
    ExpectCircle(0, {0, 0, cone.Project({5, 0, 1}).DistAlongLine}, UP, 2 - cone.Project({5, 0, 1}).DistAlongLine / 2);
}

TEST_F(ReferenceDrawersTest, Planes)
{
    PCC::PlaneHzDrawer horizontal;
    PCC::PlaneVtDrawer vertical;
    PCC::PlaneDrawer general;
    struct {
        const char* m_szName;
        PCC::CanvasDrawer& m_drawer;
        std::shared_ptr<PCC::PlanePrimitive> m_pPlane;
        std::vector<Point> m_points;
        // Inversion turns the normal arrow round, from 50 up to 55 into 50 down to 45, and leaves
        // the other two arrows alone.
        bool m_bInverted;
        // A vertical plane is a rectangle that starts at the lower point and is as high as the
        // points are far apart in space. For (0, 0, 162) and (3, 4, 150) that is sqrt(9 + 16 +
        // 144) = 13, from 150 to 163. The normal arrow starts in its middle, at 156.5, and is 13
        // long too. The arrow of a general plane starts at the mean of its points and has the mean
        // length of the sides: (3 + 3 + 4.243) / 3 = 3.414.
        ItemsT m_items;
    } const cases[] = {
        {"horizontal",
         horizontal,
         std::make_shared<PCC::PlaneHz>(),
         {{100, 200, 50}},
         false,
         {"arrow 0 #f7931e: 100 200 50, 110 200 50", "arrow 0 #f7931e: 100 200 50, 100 210 50",
          "arrow 2 #f7931e: 100 200 50, 100 200 55"}},
        {"horizontal, inverted",
         horizontal,
         std::make_shared<PCC::PlaneHz>(),
         {{100, 200, 50}},
         true,
         {"arrow 0 #f7931e: 100 200 50, 110 200 50", "arrow 0 #f7931e: 100 200 50, 100 210 50",
          "arrow 2 #f7931e: 100 200 50, 100 200 45"}},
        {"horizontal without its point", horizontal, std::make_shared<PCC::PlaneHz>(), {}, false, {}},
        {"vertical",
         vertical,
         std::make_shared<PCC::PlaneVt>(),
         {{0, 0, 10}, {3, 4, 10}},
         false,
         {"symbol 18: 0 0 10", "symbol 18: 3 4 10", "line 2 #f7931e: 0 0 10, 3 4 10", "line 0 #f7931e: 0 0 10, 3 4 10",
          "line 0 #f7931e: 3 4 10, 3 4 15", "line 0 #f7931e: 3 4 15, 0 0 15", "line 0 #f7931e: 0 0 15, 0 0 10",
          "arrow 2 #f7931e: 1.5 2 12.5, 5.5 -1 12.5"}},
        {"vertical, high up and not level",
         vertical,
         std::make_shared<PCC::PlaneVt>(),
         {{0, 0, 162}, {3, 4, 150}},
         false,
         {"symbol 18: 0 0 162", "symbol 18: 3 4 150", "line 2 #f7931e: 0 0 162, 3 4 150",
          "line 0 #f7931e: 0 0 150, 3 4 150", "line 0 #f7931e: 3 4 150, 3 4 163", "line 0 #f7931e: 3 4 163, 0 0 163",
          "line 0 #f7931e: 0 0 163, 0 0 150", "arrow 2 #f7931e: 1.5 2 156.5, -8.9 9.8 156.5"}},
        {"vertical, half defined",
         vertical,
         std::make_shared<PCC::PlaneVt>(),
         {{1, 2, 3}},
         false,
         {"symbol 18: 1 2 3"}},
        {"general",
         general,
         std::make_shared<PCC::Plane>(),
         {{0, 0, 0}, {3, 0, 0}, {0, 3, 0}},
         false,
         {"symbol 18: 0 0 0", "symbol 18: 3 0 0", "symbol 18: 0 3 0", "line 0 #f7931e: 0 0 0, 3 0 0",
          "line 0 #f7931e: 0 0 0, 0 3 0", "line 0 #f7931e: 3 0 0, 0 3 0", "arrow 2 #f7931e: 1 1 0, 1 1 3.414"}},
        {"general, points in one line",
         general,
         std::make_shared<PCC::Plane>(),
         {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}},
         false,
         {"symbol 18: 0 0 0", "symbol 18: 1 0 0", "symbol 18: 2 0 0", "line 0 #f7931e: 0 0 0, 1 0 0",
          "line 0 #f7931e: 0 0 0, 2 0 0", "line 0 #f7931e: 1 0 0, 2 0 0"}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        for (const Point& point : c.m_points) {
            c.m_pPlane->AddPoint(point, "");
        }
        // The result is not checked, because some cases have too few points or points in one line.
        // They show what is drawn of a plane without a normal.
        c.m_pPlane->Calculate();
        c.m_pPlane->SetSignInverted(c.m_bInverted);
        EXPECT_EQ(DrawSurface(c.m_drawer, *c.m_pPlane), c.m_items);
    }
}

TEST_F(ReferenceDrawersTest, TriangleShowsTheWayToItsEdges)
{
    PCC::TriangleDrawer drawer;
    PCC::Triangle triangle;
    for (const Point& point : {Point{0, 0, 0}, Point{4, 0, 0}, Point{0, 4, 0}}) {
        triangle.AddPoint(point, "");
    }
    ASSERT_TRUE(triangle.Calculate());
    // The point projects to 1 1 0. Each edge gets a labelled line from there to the nearest place
    // on the edge, such as 2 2 0 on the slanted one, and a line from a corner to that place.
    EXPECT_EQ(
        Draw(drawer, triangle, {1, 1, 2}),
        (ItemsT{"line 2 #f7931e a: 1 1 0, 1 0 0", "line 2 #f7931e: 0 0 0, 1 0 0", "line 2 #f7931e b: 1 1 0, 2 2 0",
                "line 2 #f7931e: 4 0 0, 2 2 0", "line 2 #f7931e c: 1 1 0, 0 1 0", "line 2 #f7931e: 0 4 0, 0 1 0"}));

    m_canvas.m_Options.ProjectionOffset = 0.5;
    const ItemsT moved = Draw(drawer, triangle, {1, 1, 2});
    // The shifted outline and three lines joining its corners to the real ones come before the six
    // lines: 1 + 3 + 6 = 10.
    ASSERT_EQ(moved.size(), 10U);
    EXPECT_EQ(moved[0], "polyline 0 #f7931e: 0 0 0.5, 4 0 0.5, 0 4 0.5, 0 0 0.5");
    EXPECT_EQ(moved[2], "line 3 #f7931e: 4 0 0.5, 4 0 0");
    // Starts on the triangle itself but ends on the shifted edge.
    EXPECT_EQ(moved[4], "line 2 #f7931e a: 1 1 0, 1 0 0.5");
}

TEST_F(ReferenceDrawersTest, Outlines)
{
    PCC::Profile profile;
    profile.SetAxis({0, 0, 0}, {0, 0, 1});
    for (const Point& point : {Point{0, 0, 5}, Point{2, 0, 5}, Point{2, 1, 5}, Point{0, 1, 5}}) {
        profile.AddPoint(point);
    }
    ASSERT_TRUE(profile.Create());
    PCC::Profiles profiles;
    profiles.AddProfile({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 0}});
    profiles.AddProfile({{5, 5, 0}, {6, 5, 0}, {5, 6, 0}, {5, 5, 0}});
    const ItemsT triangles{"polyline 0 #f7931e: 0 0 0, 1 0 0, 0 1 0, 0 0 0",
                           "polyline 0 #f7931e: 5 5 0, 6 5 0, 5 6 0, 5 5 0"};
    PCC::Circle3D circle({1, 2, 3}, {0, 0.6, 0.8}, 2);

    PCC::ProfileDrawer profileDrawer;
    PCC::ProfilesDrawer profilesDrawer;
    PCC::CircleDrawer circleDrawer;
    // They are seen without regard to this setting.
    m_canvas.m_Options.ShowPrimitives = false;
    const ItemsT rectangle = DrawSurface(profileDrawer, profile);
    ASSERT_EQ(rectangle.size(), 1U);
    // Four commas separate five points: the four corners and the first one again.
    EXPECT_EQ(std::ranges::count(rectangle[0], ','), 4);
    EXPECT_EQ(Draw(profileDrawer, profile, {}), rectangle);
    EXPECT_EQ(DrawSurface(profilesDrawer, profiles), triangles);
    EXPECT_EQ(Draw(profilesDrawer, profiles, {}), triangles);
    EXPECT_EQ(m_canvas.GetLayerSelected()->GetItemIds().size(), 2U);
    EXPECT_EQ(DrawSurface(circleDrawer, circle).size(), 1U);
    ExpectCircle(0, {1, 2, 3}, {0, 0.6, 0.8}, 2);
    // The circle is on the map but not among the items of the selected layer, unlike the two
    // profiles above.
    EXPECT_EQ(m_canvas.GetLayerSelected()->GetItemIds().size(), 0U);
    EXPECT_EQ(Draw(circleDrawer, circle, {5, 5, 5}).size(), 1U);
    ExpectCircle(0, {1, 2, 3}, {0, 0.6, 0.8}, 2);
}

TEST_F(ReferenceDrawersTest, AnotherKindOfReferenceIsNotDrawn)
{
    PCC::CylinderDrawer drawer;
    PCC::Circle3D circle;
    // The cylinder drawer does not accept a circle as its reference, so each of the two drawing
    // calls finds none, reports it and draws nothing.
    const TST::ExpectedReportC report("m_pReference != nullptr");
    EXPECT_EQ(DrawSurface(drawer, circle), ItemsT());
    EXPECT_EQ(Draw(drawer, circle, {}), ItemsT());
    EXPECT_EQ(report.GetCount(), 2);
}

/// A square of 10 m at a height of 5 m, in two triangles that face up.
class SurfaceDrawerTest : public ReferenceDrawersTest {
protected:
    SurfaceDrawerTest()
    {
        const TST::TempFolderC folder;
        const auto path = folder.GetPath() / "square.stl";
        // The stream is a temporary that is closed at the end of this statement, so the file is
        // complete when the surface reads it.
        std::ofstream(path) << "solid a\n"
                               "facet normal 0 0 1\nouter loop\n"
                               "vertex 0 0 5\nvertex 10 0 5\nvertex 0 10 5\nendloop\nendfacet\n"
                               "facet normal 0 0 1\nouter loop\n"
                               "vertex 10 0 5\nvertex 10 10 5\nvertex 0 10 5\nendloop\nendfacet\nendsolid a\n";
        EXPECT_TRUE(m_surface.CreateMeshFromFile(nullptr, StringC(path.string()), PCC::Surface::FK_Stl));
    }

    static std::string GetFirst(const std::string& colour)
    {
        return "line 0 " + colour + ": 0 0 5, 10 0 5, 0 10 5, 0 0 5";
    }
    static std::string GetSecond(const std::string& colour)
    {
        return "line 0 " + colour + ": 10 0 5, 10 10 5, 0 10 5, 10 0 5";
    }
    int GetSelectedItem() const { return static_cast<int>(m_map.GetSelection()->GetItem(0).GetUniqueId()); }

    PCC::Surface m_surface;
    PCC::SurfaceDrawer m_drawer;
};

TEST_F(SurfaceDrawerTest, ShowsWhatTheUserWants)
{
    EXPECT_EQ(DrawSurface(m_drawer, m_surface), ItemsT());
    EXPECT_EQ(m_drawer.GetTriangleIndex(0), -1);

    m_canvas.m_Options.ShowMeshFaces = true;
    EXPECT_EQ(DrawSurface(m_drawer, m_surface), (ItemsT{GetFirst("#909090"), GetSecond("#909090")}));

    m_canvas.m_Options.ShowMeshFaces = false;
    m_canvas.m_Options.ShowMeshFacesNormals = true;
    // The lines start at the centroids, such as 10 / 3 = 3.333, and are 0.2 long; inverting the
    // sign turns them down to 4.8.
    EXPECT_EQ(DrawSurface(m_drawer, m_surface), (ItemsT{"line 0 #de4c8a: 3.333 3.333 5, 3.333 3.333 5.2",
                                                        "line 0 #de4c8a: 6.667 6.667 5, 6.667 6.667 5.2"}));
    m_surface.SetSignInverted(true);
    EXPECT_EQ(DrawSurface(m_drawer, m_surface)[0], "line 0 #de4c8a: 3.333 3.333 5, 3.333 3.333 4.8");

    m_canvas.m_Options.ShowMeshFacesNormals = false;
    m_canvas.m_Options.ShowMeshContour = true;
    const ItemsT contour = DrawSurface(m_drawer, m_surface);
    ASSERT_EQ(contour.size(), 1U);
    EXPECT_EQ(contour[0].substr(0, 20), "polyline 0 #f7931e: ");
    // Five points, so the contour follows the square and leaves out the diagonal shared by the
    // triangles.
    EXPECT_EQ(std::ranges::count(contour[0], ','), 4);
}

TEST_F(SurfaceDrawerTest, TellsTheTappedTriangle)
{
    m_canvas.m_pDM->AddSymbol({}, GSV::SYM_Node);
    Bind(m_drawer, m_surface);
    m_canvas.AddPoint({-50, -50, 0}, "black", 1);
    m_drawer.DrawTriangles(true);
    m_canvas.AddPoint({50, 50, 0}, "black", 1);
    // Item 0 is the point added before the triangles. A triangle's index therefore differs from
    // its place on the map, and GetTriangleIndex has to allow for that.
    EXPECT_EQ(GetItems()[2], GetSecond("black"));

    m_map.GetSvg(800, 600);
    for (const auto& [place, triangle] : {std::pair(5.0, 0), {10.0, 1}, {-50.0, -1}, {50.0, -1}}) {
        SCOPED_TRACE(place);
        // Triangle 0 is tapped at (5, 0) on its lower edge, and the other places lie on the line
        // where east equals north: (10, 10) is a corner of triangle 1 alone, and -50 and 50 are
        // the two points, which belong to no triangle.
        ASSERT_TRUE(m_map.Tap(place, triangle == 0 ? 0.0 : place));
        EXPECT_EQ(m_drawer.GetTriangleIndex(GetSelectedItem()), triangle);
    }
}

TEST_F(SurfaceDrawerTest, MarksTheFaceUnderAPoint)
{
    EXPECT_EQ(Draw(m_drawer, m_surface, {8, 8, 7}), ItemsT());
    m_canvas.m_Options.ShowMeshFaces = true;
    const std::string face = "polyline 0 #f7931e: 10 0 5, 10 10 5, 0 10 5, 10 0 5";
    // 8 + 8 is more than 10, so the point lies beyond the diagonal, over the second triangle.
    EXPECT_EQ(Draw(m_drawer, m_surface, {8, 8, 7}), ItemsT{face});

    // The offset goes to the side on which distances are positive, wherever the point is.
    for (const double height : {7.0, 3.0}) {
        SCOPED_TRACE(height);
        m_canvas.m_Options.ProjectionOffset = 0.5;
        EXPECT_EQ(Draw(m_drawer, m_surface, {8, 8, height}),
                  (ItemsT{face, "polyline 0 #f7931e: 10 0 5.5, 10 10 5.5, 0 10 5.5, 10 0 5.5",
                          "line 3 #f7931e: 10 0 5.5, 10 0 5", "line 3 #f7931e: 10 10 5.5, 10 10 5",
                          "line 3 #f7931e: 0 10 5.5, 0 10 5"}));
        // The real face stays selected, not its shifted copy.
        EXPECT_EQ(GetSelectedItem(), m_canvas.GetLayerSelected()->GetItemIds()[0]);
    }
}

TEST_F(SurfaceDrawerTest, ShowsThePickedTriangle)
{
    ASSERT_TRUE(m_surface.CreateTriangle(1));
    EXPECT_EQ(DrawSurface(m_drawer, m_surface), ItemsT{GetSecond("#f7931e")});
    // Without the mesh faces around it the picked triangle is drawn but not selected.
    EXPECT_EQ(m_map.GetSelection()->GetItemCount(), 0U);

    m_canvas.m_Options.ShowMeshFaces = true;
    EXPECT_EQ(DrawSurface(m_drawer, m_surface),
              (ItemsT{GetFirst("#dfdfdf"), GetSecond("#dfdfdf"), GetSecond("#f7931e")}));
    // The two faces come first, now in a paler grey than without a picked triangle, so index 2 is
    // the outline.
    const int outline = m_canvas.m_pDM->GetItemIds()[2];
    EXPECT_EQ(GetSelectedItem(), outline);

    m_map.GetSelection()->Clear();
    // Called on the drawer itself, because the helper would clear the canvas. The six lines to the
    // edges are added to the three items already there, which makes 9, and the outline is selected
    // again.
    m_drawer.Draw(m_surface.Project({8, 8, 7}), {8, 8, 7});
    EXPECT_EQ(GetItems().size(), 9U);
    EXPECT_EQ(GetItems()[3], "line 2 #f7931e a: 8 8 5, 10 8 5");
    EXPECT_EQ(GetSelectedItem(), outline);
}

}  // namespace
