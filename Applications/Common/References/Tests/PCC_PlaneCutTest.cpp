/*
 * Tests cutting triangles, extruded bodies and a pipe with a plane. The results are compared
 * mainly by line length, which doesn't depend on where an outline starts or which way it runs.
 * CutBody and CreateSection give null or a section made of outlines, while PlaneCut is fed
 * triangle by triangle and then asked for its joined lines.
 */
#include "PCC_Cylinder.h"
#include "PCC_PlaneCut.h"
#include "PCC_Profiles.h"

#include <gtest/gtest.h>
#include <numbers>

namespace {

using PCC::Point;
using LineT = PCC::PlaneCut::LineT;

double GetLength(const LineT& line)
{
    double length = 0.0;
    for (std::size_t i = 1; i < line.size(); ++i) {
        length += line[i].DistanceTo(line[i - 1]);
    }
    return length;
}

/// Terrain that folds back and forth, in pieces of any order: the line runs as the ground does, and stays open.
TEST(PlaneCut, JoinsPiecesAsTheFacesTouch)
{
    // Each piece is 4 long and 3 high, so its slope measures 5: six make 30, while the ends are
    // only 24 apart. Joining by nearness rather than by shared edges could shorten the folds.
    const double heights[] = {0, 3, 0, 3, 0, 3, 0};
    for (const double y : {0.5, 0.0, 1.0}) {  // through the faces, and along edges at both borders
        PCC::PlaneCut cut({0, y, 0}, {0, 1, 0});
        for (const int x : {3, 0, 5, 1, 4, 2}) {
            const Point a{4.0 * x, 0, heights[x]}, b{4.0 * (x + 1), 0, heights[x + 1]};
            const Point c{b.x, 1, b.z}, d{a.x, 1, a.z};
            // At y = 0 and y = 1 one of the two triangles touches the plane in a single corner
            // only; that counts as accepted too and must not add a line.
            EXPECT_TRUE(cut.AddTriangle({a, b, c}));
            EXPECT_TRUE(cut.AddTriangle({a, c, d}));
        }
        const auto lines = cut.GetLines();
        ASSERT_EQ(lines.size(), 1U) << y;
        EXPECT_NEAR(GetLength(lines[0]), 6 * 5.0, 1e-9) << y;
        EXPECT_NEAR(lines[0].front().DistanceTo(lines[0].back()), 24.0, 1e-9) << y;
    }
}

TEST(PlaneCut, CutsHolesOutOfABody)
{
    // A closed square: the first corner is repeated, so GetLength includes the last side.
    const auto ring = [](double from, double to, double z) {
        return LineT{{from, from, z}, {to, from, z}, {to, to, z}, {from, to, z}, {from, from, z}};
    };
    const PCC::DrawnOutT shaft[] = {{ring(0, 10, 0), ring(0, 10, 3)}, {ring(4, 6, 0), ring(4, 6, 3)}};
    const struct {
        const char* m_szName;
        Point m_point, m_normal;
        // Expected perimeters. At x = 5 the hole splits the body into two faces of 4 by 3, 14
        // each; beside it there is one of 10 by 3, 26. The level cut gives the outer 40 and the
        // hole's 8. An empty list means no section.
        std::vector<double> m_lengths;
    } cases[] = {
        {"through the hole", {5, 5, 1}, {1, 0, 0}, {14, 14}},
        {"beside the hole", {2, 0, 0}, {-1, 0, 0}, {26}},
        {"level", {0, 0, 2}, {0, 0, 1}, {40, 8}},
        {"along its first face", {0, 0, 0}, {1, 0, 0}, {26}},
        {"along its last face", {10, 0, 0}, {1, 0, 0}, {26}},
        {"past it", {11, 0, 0}, {1, 0, 0}, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const auto section = PCC::CutBody(shaft, c.m_point, c.m_normal);
        ASSERT_EQ(section == nullptr, c.m_lengths.empty());
        if (section != nullptr) {
            std::vector<double> lengths;
            for (const auto& outline : section->GetProfiles()) {
                lengths.push_back(GetLength(outline.GetVertices()));
            }
            ASSERT_EQ(lengths.size(), c.m_lengths.size());
            for (std::size_t i = 0; i < lengths.size(); ++i) {
                EXPECT_NEAR(lengths[i], c.m_lengths[i], 1e-9);
            }
        }
    }
}

// A plane along the axis cuts a rectangle as wide as the diameter and as long as the pipe: 2 * (4
// + 10) = 28.
TEST(PlaneCut, CutsAPipeAskew)
{
    PCC::Cylinder pipe;
    pipe.AddPoint({0, 0, 0}, "");
    pipe.AddPoint({0, 0, 10}, "");
    pipe.SetRadius(2);
    ASSERT_TRUE(pipe.Calculate());
    const auto along = std::dynamic_pointer_cast<PCC::Profiles>(pipe.CreateSection({0, 0, 5}, {0, 1, 0}, 0));
    ASSERT_NE(along, nullptr);
    ASSERT_EQ(along->GetProfiles().size(), 1U);
    EXPECT_NEAR(GetLength(along->GetProfiles()[0].GetVertices()), 28, 1e-3);
}

}  // namespace
