/*
 * Checks when the screen tells the user that plus is outside. Each case writes an open pit as a
 * text STL file, meshes it into a surface and makes that the reference. It then measures a point
 * just above the floor, opens the controller and looks up the hint among the controls.
 */
#include "PCC_CalculationController.h"

#include "PCC_AppConfigModel.h"
#include "PCC_ReferenceScreenTest.h"
#include "PCC_Surface.h"

#include <algorithm>
#include <array>
#include <fstream>

namespace PCC {
namespace {

using CalculationControllerTest = ReferenceScreenTest;

/// 20 m by 12 m with upright walls, and none of the ground around it.
void DrawPit(const std::string& path, double depth)
{
    std::ofstream file(path);
    // Splits a four-cornered face along the diagonal from corner 0 to corner 2, so the corners
    // must be given in order around the edge. The normals are written as zero; only the vertex
    // order tells which way a face looks.
    const auto addFace = [&file](const std::array<Point, 4>& corners) {
        for (const std::array<std::size_t, 3>& triangle : {std::array<std::size_t, 3>{0, 1, 2}, {0, 2, 3}}) {
            file << "facet normal 0 0 0\nouter loop\n";
            for (const std::size_t corner : triangle) {
                file << "vertex " << corners[corner].x << ' ' << corners[corner].y << ' ' << corners[corner].z << '\n';
            }
            file << "endloop\nendfacet\n";
        }
    };
    const std::array<Point, 4> floor{Point{0, 0, -depth}, {20, 0, -depth}, {20, 12, -depth}, {0, 12, -depth}};
    file << "solid pit\n";
    addFace(floor);
    for (std::size_t i = 0; i < 4; ++i) {
        // The remainder closes the ring: the last wall runs from corner 3 back to corner 0.
        const Point &from = floor[i], &to = floor[(i + 1) % 4];
        addFace({from, to, {to.x, to.y, 0}, {from.x, from.y, 0}});
    }
    file << "endsolid\n";
}

TEST_F(CalculationControllerTest, TellsWherePlusIsWhenAPitPassesForAVessel)
{
    const struct {
        const char* m_szName;
        double m_dDepth;
        bool m_bInverted;
        double m_dAboveFloor;  ///< of a point 30 mm above it, before its sign is inverted
        bool m_bTold;
    } cases[] = {
        {"deep", 6.0, false, -0.03, true}, {"shallow", 3.0, false, 0.03, false}, {"inverted", 6.0, true, -0.03, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const std::string path = (m_folder.GetPath() / "pit.stl").string();
        DrawPit(path, c.m_dDepth);
        auto pit = std::make_unique<Surface>();
        ASSERT_TRUE(pit->CreateMeshFromFile(nullptr, StringC(path), Surface::FK_Stl));
        m_pModel->SetReference(pit.release(), "Pit");
        m_pModel->GetConfigModel()->SetItemVal(AppConfigModel::MI_InvertProjectionSign, c.m_bInverted);
        // The point is above the middle of the floor and at least 6 m from any wall, so the floor
        // is nearest.
        EXPECT_NEAR(Measure({10, 6, 0.03 - c.m_dDepth}), c.m_dAboveFloor, 1e-6);
        Open<CalculationController>();
        const auto ctrls = GetScreen()["ctrls"];
        const auto text = std::ranges::find_if(
            ctrls, [](const auto& ctrl) { return ctrl.contains("text") && ctrl["text"] == "Plus is outside."; });
        // The control must exist even where the hint is hidden; only its visibility differs
        // between cases.
        ASSERT_NE(text, ctrls.end());
        EXPECT_EQ((*text)["visible"], c.m_bTold);
        End();
    }
}

}  // namespace
}  // namespace PCC
