/*
 * Checks which drawer the factory gives to each kind of reference, and what such drawers put on
 * the map. A test builds a reference, lets AssignDrawer store a drawer in it, and gets that drawer
 * ready for the canvas from BindDrawer. DrawSurface then shows the whole reference, while Draw
 * shows the place a projection falls on. The canvas is cleared after a drawing that left items, so
 * that GetItems lists one drawing at a time.
 */
#include "IfcObject.h"
#include "PCC_CanvasTest.h"
#include "PCC_CircleDrawer.h"
#include "PCC_Cone.h"
#include "PCC_CylinderDrawer.h"
#include "PCC_HollowCylinderDrawer.h"
#include "PCC_HollowProfileDrawer.h"
#include "PCC_IfcMeshDrawer.h"
#include "PCC_IfcObject.h"
#include "PCC_NullDrawer.h"
#include "PCC_ProfileDefDrawer.h"
#include "PCC_ProfileDrawer.h"
#include "PCC_ProfilesDrawer.h"
#include "PCC_ReferenceCompositeDrawer.h"
#include "PCC_ReferenceDrawerFactory.h"
#include "PCC_SurfaceDrawer.h"
#include "PCC_Triangle.h"
#include "TST_ExpectedReport.h"

namespace {

using PCC::Point;

/// The profile's x is north, its y is up, and it is extruded 3 m to the east.
template <class ProfileT>
void Extrude(ProfileT& profile)
{
    // Read row by row, this takes the profile point (x, y) at depth z to (z, x, y), so the corner
    // (1, 0) lands at 0 1 0.
    profile.SetPlacement({0, 0, 1, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1});
    PCC::ExtrudableI axis;
    axis.m_origin = {0, 0, 0};
    axis.m_direction = {1, 0, 0};
    axis.m_length = 3;
    ASSERT_TRUE(profile.SetExtrusion(axis));
}

std::vector<GMAT::Vector2C> MakeSquare(double size)
{
    // The first corner is repeated to close the outline, which makes five points.
    return {{0, 0}, {size, 0}, {size, size}, {0, size}, {0, 0}};
}

std::shared_ptr<PCC::IfcProfile> MakeBeam()
{
    auto beam = std::make_shared<PCC::IfcProfile>();
    EXPECT_TRUE(beam->Create(MakeSquare(1), 0, nullptr, nullptr));
    Extrude(*beam);
    return beam;
}

/// A roof of two faces that meet at a ridge 2 m up.
struct RoofT : IfcElementApiI {
    const std::vector<IfcPointT>& GetVertices() override { return m_vertices; }
    const std::vector<IfcPointT>& GetNormals() override { return m_vertices; }
    const std::vector<unsigned>& GetFaces() override { return m_faces; }
    void GetBoundingBox(IfcPointT&, IfcPointT&) override {}

    std::vector<IfcPointT> m_vertices{{-3, 0, 0}, {0, 0, 2}, {0, 6, 2}, {3, 0, 0}};
    // Three indices make a face; vertices 1 and 2 form the ridge and belong to both faces.
    std::vector<unsigned> m_faces{0, 2, 1, 1, 2, 3};
};

class ReferenceDrawerFactoryTest : public CanvasTestC {
protected:
    PCC::ReferenceDrawerFactory m_factory;
};

TEST_F(ReferenceDrawerFactoryTest, KnowsKindsOfReference)
{
    // The types are held by reference because type_info cannot be copied. Cone and Triangle get a
    // NullDrawer from this factory, although both have drawers of their own.
    const std::pair<std::shared_ptr<PCC::ReferenceI>, const std::type_info&> cases[] = {
        {std::make_shared<PCC::Cylinder>(), typeid(PCC::CylinderDrawer)},
        {std::make_shared<PCC::HollowCylinder>(), typeid(PCC::HollowCylinderDrawer)},
        {std::make_shared<PCC::Surface>(), typeid(PCC::SurfaceDrawer)},
        {std::make_shared<PCC::IfcProfile>(), typeid(PCC::ProfileDefDrawer)},
        {std::make_shared<PCC::IfcHollowProfile>(), typeid(PCC::HollowProfileDrawer)},
        {std::make_shared<PCC::IfcMesh>(), typeid(PCC::IfcMeshDrawer)},
        {std::make_shared<PCC::Profile>(), typeid(PCC::ProfileDrawer)},
        {std::make_shared<PCC::Profiles>(), typeid(PCC::ProfilesDrawer)},
        {std::make_shared<PCC::Circle3D>(), typeid(PCC::CircleDrawer)},
        {std::make_shared<PCC::ReferenceComposite>(), typeid(PCC::ReferenceCompositeDrawer)},
        {std::make_shared<PCC::Cone>(), typeid(PCC::NullDrawer)},
        {std::make_shared<PCC::Triangle>(), typeid(PCC::NullDrawer)},
    };
    for (const auto& [reference, drawerType] : cases) {
        SCOPED_TRACE(drawerType.name());
        PCC::AssignDrawer(reference.get(), m_factory);
        const auto drawer = reference->GetDrawer();
        EXPECT_TRUE(typeid(*drawer) == drawerType);
    }
}

TEST_F(ReferenceDrawerFactoryTest, BuildingElementsAreDrawnByTheirGeometry)
{
    const auto beam = MakeBeam();
    PCC::IfcObject element(nullptr);
    element.SetReference(beam);
    PCC::AssignDrawer(&element, m_factory);

    const auto drawer = PCC::BindDrawer(&element, &m_canvas);
    ASSERT_NE(drawer, nullptr);
    drawer->DrawSurface();
    // The outline at the far end comes first, then the one at the origin, then an edge for each of
    // the four corners; the repeated fifth point gets no edge.
    EXPECT_EQ(GetItems(),
              (ItemsT{"polyline 0 #f7931e: 3 0 0, 3 1 0, 3 1 1, 3 0 1, 3 0 0",
                      "polyline 0 #f7931e: 0 0 0, 0 1 0, 0 1 1, 0 0 1, 0 0 0", "line 0 #f7931e: 3 0 0, 0 0 0",
                      "line 0 #f7931e: 3 1 0, 0 1 0", "line 0 #f7931e: 3 1 1, 0 1 1", "line 0 #f7931e: 3 0 1, 0 0 1"}));
    m_canvas.Clear();
    drawer->Draw(element.Project({1, 5, 0.5}), {1, 5, 0.5});
    EXPECT_EQ(GetItems(), ItemsT{"polyline 0 #f7931e: 1 0 0, 1 1 0, 1 1 1, 1 0 1, 1 0 0"});
}

TEST_F(ReferenceDrawerFactoryTest, HollowProfileDrawsInsideBeforeOutside)
{
    PCC::IfcHollowProfile tube;
    ASSERT_TRUE(tube.CreateInner(MakeSquare(1), 0, nullptr, nullptr));
    ASSERT_TRUE(tube.CreateOuter(MakeSquare(2), 0, nullptr, nullptr));
    Extrude(tube);
    PCC::AssignDrawer(&tube, m_factory);
    const auto drawer = PCC::BindDrawer(&tube, &m_canvas);
    // The section stands at 2 because the projection says so; the measured point is left at its
    // default.
    drawer->Draw(tube.Project({2, 9, 1}), {});
    EXPECT_EQ(GetItems(), (ItemsT{"polyline 0 #f7931e: 2 0 0, 2 1 0, 2 1 1, 2 0 1, 2 0 0",
                                  "polyline 0 #f7931e: 2 0 0, 2 2 0, 2 2 2, 2 0 2, 2 0 0"}));
    m_canvas.Clear();
    drawer->DrawSurface();
    // Each of the two squares gives two outlines and four edges: 2 * 6 = 12.
    EXPECT_EQ(GetItems().size(), 12U);
}

TEST_F(ReferenceDrawerFactoryTest, MeshOfABuildingElementMarksTheNearestFace)
{
    RoofT roof;
    PCC::IfcMesh mesh;
    ASSERT_TRUE(mesh.Create(&roof));
    PCC::AssignDrawer(&mesh, m_factory);
    const auto drawer = PCC::BindDrawer(&mesh, &m_canvas);
    drawer->DrawSurface();
    EXPECT_EQ(GetItems(), ItemsT());

    m_canvas.m_Options.ShowMeshFacesNormals = true;
    // The projection is empty, so the face is found from the measured point: at -1 it lies west of
    // the ridge, above the first face.
    drawer->Draw({}, {-1, 2, 5});
    const ItemsT items = GetItems();
    ASSERT_EQ(items.size(), 2U);
    // The corners are looked for one by one, so their order in the outline does not matter.
    for (const char* corner : {"-3 0 0", "0 0 2", "0 6 2"}) {
        EXPECT_NE(items[0].find(corner), std::string::npos) << items[0];
    }
    EXPECT_EQ(m_map.GetSelection()->GetItem(0).GetUniqueId(), 1U);
}

TEST_F(ReferenceDrawerFactoryTest, CompositeDrawsAllPartsOrTheOneProjectedOn)
{
    const auto axis = [](double north) {
        PCC::ExtrudableI line;
        line.m_origin = {0, north, 0};
        line.m_direction = {1, 0, 0};
        line.m_length = 3;
        return line;
    };
    PCC::ReferenceComposite composite;
    for (const double north : {0.0, 20.0}) {
        auto cylinder = std::make_shared<PCC::Cylinder>();
        cylinder->SetAxisAndRadius(axis(north), 1);
        composite.AddReference(cylinder, {0, north - 1, -1}, {3, north + 1, 1});
    }
    PCC::AssignDrawer(&composite, m_factory);
    const auto drawer = PCC::BindDrawer(&composite, &m_canvas);
    drawer->DrawSurface();
    // Two circles and nine edges for each cylinder: 2 * 11 = 22.
    EXPECT_EQ(GetItems().size(), 22U);

    m_canvas.Clear();
    // The point is 2 m from the axis at north 20 and 18 m from the one at 0, so just the second
    // cylinder gets a section.
    drawer->Draw(composite.Project({2, 18, 0}), {2, 18, 0});
    ASSERT_EQ(GetItems().size(), 1U);
    ExpectCircle(0, {2, 20, 0}, {1, 0, 0}, 1);

    m_canvas.Clear();
    // The composite cannot draw with a plain ReferenceDrawer. It reports this for the second
    // cylinder, while the first is still drawn in full with its 11 items.
    composite.GetChildren()[1]->SetDrawer(std::make_shared<PCC::ReferenceDrawer>());
    const TST::ExpectedReportC report("drawer != nullptr");
    drawer->DrawSurface();
    EXPECT_EQ(GetItems().size(), 11U);
}

}  // namespace
