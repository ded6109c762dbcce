/*
 * Tests the primitives around an axis, and the circle, by projecting points whose foot and
 * distance can be worked out by hand. Upright supplies the same 10 m axis along z to the cylinder,
 * the tube and the cone; each test then sets the radii and calls Calculate before it projects. The
 * tables list the point, the expected foot, the signed distance and, for the primitives with an
 * axis, the position along it.
 */
#include "PCC_Circle3D.h"
#include "PCC_Cone.h"
#include "PCC_HollowCylinder.h"
#include "PCC_ReferenceTest.h"

#include <cmath>

namespace {

using PCC::Point;

/// 10 m upwards from the origin.
template <class PrimitiveT>
PrimitiveT Upright()
{
    PrimitiveT primitive;
    primitive.AddPoint({0, 0, 0}, "A");
    // The third point takes the place of this one as the end of the axis; the name B and the end
    // at 10 m in the tests show it.
    primitive.AddPoint({5, 5, 5}, "wrong");
    primitive.AddPoint({0, 0, 10}, "B");
    return primitive;
}

TEST(Cylinder, MeasuresFromWallAndEndFaces)
{
    auto cylinder = Upright<PCC::Cylinder>();
    EXPECT_FALSE(cylinder.Calculate());  // no radius
    cylinder.SetRadius(1);
    ASSERT_TRUE(cylinder.Calculate());
    EXPECT_EQ(cylinder.GetNameB(), StringC("B"));

    // The distance is negative inside the wall and the position is held within 0 and 10. Beside
    // the end the foot is on the rim, 2 m in and 2 m down, hence the root of 8. On the axis no
    // direction is nearest, yet a foot on the wall must come out. A point 1e-10 beyond an end
    // still counts as between the ends; otherwise it would read about 0 instead of -0.02.
    ExpectProjections(cylinder, {
                                    {"outside", {2, 0, 5}, {1, 0, 5}, 1, 5},
                                    {"inside", {0.5, 0, 5}, {1, 0, 5}, -0.5, 5},
                                    {"above the end", {0.5, 0, 12}, {0.5, 0, 10}, 2, 10},
                                    {"beside the end", {3, 0, 12}, {1, 0, 10}, std::sqrt(8.0), 10},
                                    {"below the start", {0, 0.5, -1}, {0, 0.5, 0}, 1, 0},
                                    {"on the axis", {0, 0, 5}, {-1, 0, 5}, -1, 5},
                                    {"in the end, by rounding beyond", {0.98, 0, 10 + 1e-10}, {1, 0, 10}, -0.02, 10},
                                    {"in the start, by rounding beyond", {0.98, 0, -1e-10}, {1, 0, 0}, -0.02, 0},
                                });
}

// A scan of an open pipe drops points 0.3 m beyond its ends but keeps those exactly at them. For a
// solid body there is an end face to measure from, so the same point counts.
TEST(Cylinder, LeavesOutWhatWasScannedBeyondItsEnds)
{
    auto pipe = Upright<PCC::Cylinder>();
    pipe.SetRadius(1);
    ASSERT_TRUE(pipe.Calculate());
    const std::vector<Point> scan = {{0.98, 0, -0.3}, {0.98, 0, 0}, {0.98, 0, 10}, {0.98, 0, 10.3}};
    const auto ofPipe = pipe.ProjectScan(scan);
    EXPECT_FALSE(ofPipe[0].IsValid());
    EXPECT_NEAR(ofPipe[1].Distance, -0.02, 1e-9);
    EXPECT_NEAR(ofPipe[2].Distance, -0.02, 1e-9);
    EXPECT_FALSE(ofPipe[3].IsValid());
    pipe.SetSolid();
    EXPECT_NEAR(pipe.ProjectScan(scan)[3].Distance, 0.3, 1e-9) << "above the top of a column";
}

/// A prism 3 mm beyond the end reads how the pipe was built, not those 3 mm.
TEST(Cylinder, GoesOnAtItsRim)
{
    // The pipe's wall goes on a little past its end, so a point near the rim is measured across
    // the wall. The body measures to its surface instead: 0.04 out and 0.03 up give 0.05. A point
    // 0.3 m inside the wall is taken as lying on a lid, and at 0.2 m past the end the pipe doesn't
    // go on either.
    const struct {
        const char* m_szName;
        Point m_point;
        double m_dOfPipe, m_dOfBody;
    } cases[] = {
        {"too narrow", {0.98, 0, 10.003}, -0.02, 0.003}, {"as designed, before the start", {0, 1, -0.003}, 0.0, 0.003},
        {"too wide", {1.04, 0, 10.03}, 0.04, 0.05},      {"a lid", {0.7, 0, 10.003}, 0.003, 0.003},
        {"far beyond", {1, 0, 10.2}, 0.2, 0.2},
    };
    auto pipe = Upright<PCC::Cylinder>();
    pipe.SetRadius(1);
    ASSERT_TRUE(pipe.Calculate());
    PCC::Cylinder body = pipe;
    body.SetSolid();
    for (const auto& c : cases) {
        EXPECT_NEAR(pipe.Project(c.m_point).Distance, c.m_dOfPipe, 1e-9) << c.m_szName;
        EXPECT_NEAR(body.Project(c.m_point).Distance, c.m_dOfBody, 1e-9) << c.m_szName;
    }
    auto thin = Upright<PCC::Cylinder>();
    thin.SetRadius(0.05);
    ASSERT_TRUE(thin.Calculate());
    // Here the wall is only 0.04 m away, but the point is close to the axis, so it has to read as
    // a lid.
    EXPECT_NEAR(thin.Project({0.01, 0, 10.003}).Distance, 0.003, 1e-9) << "the lid of a thin one";
}

// Inside a solid the nearest face decides: 0.005 below the top beats 0.8 to the wall, while at
// radius 0.95 and height 9.9 the wall at 0.05 beats the top at 0.1.
TEST(Cylinder, OfABodyHasEndFacesWithin)
{
    auto column = Upright<PCC::Cylinder>();
    column.SetRadius(1);
    ASSERT_TRUE(column.Calculate());
    column.SetSolid();
    ExpectProjections(column, {
                                  {"below the top", {0.2, 0, 9.995}, {0.2, 0, 10}, -0.005, 9.995},
                                  {"above the foot", {0, 0.5, 0.1}, {0, 0.5, 0}, -0.1, 0.1},
                                  {"nearer to the wall", {0.95, 0, 9.9}, {1, 0, 9.9}, -0.05, 9.9},
                                  {"in the top", {0.95, 0, 10}, {0.95, 0, 10}, 0, 10},
                                  {"outside", {2, 0, 9.9}, {1, 0, 9.9}, 1, 9.9},
                              });
}

// The point is the middle of a level axis that isn't parallel to a coordinate axis, at large
// coordinates. Which way the foot lies is left open; only its distance of 2 m is checked, from the
// point and from the axis.
TEST(Cylinder, OfASkewAxisIsHitFromTheAxisToo)
{
    PCC::Cylinder cylinder;
    cylinder.AddPoint({600000, 5200000, 400}, "");
    cylinder.AddPoint({600006, 5200008, 400}, "");
    cylinder.SetRadius(2);
    ASSERT_TRUE(cylinder.Calculate());
    const auto projection = cylinder.Project({600003, 5200004, 400});
    EXPECT_NEAR(projection.GetProjectedPoint().DistanceTo({600003, 5200004, 400}), 2, 1e-9);
    EXPECT_NEAR(cylinder.ProjectPoint(projection.GetProjectedPoint()).m_dRadius, 2, 1e-9);
}

// Two equal points give no direction. SetAxisAndRadius can still supply the axis from another
// cylinder, but refuses a radius of 0.00009; after it succeeds, Project works without a further
// Calculate.
TEST(Cylinder, NeedsAnAxis)
{
    PCC::Cylinder cylinder;
    cylinder.AddPoint({1, 2, 3}, "A");
    cylinder.AddPoint({1, 2, 3}, "A");
    cylinder.SetRadius(1);
    EXPECT_FALSE(cylinder.Calculate());

    auto complete = Upright<PCC::Cylinder>();
    complete.SetRadius(1);
    ASSERT_TRUE(complete.Calculate());
    EXPECT_FALSE(cylinder.SetAxisAndRadius(complete, 0.00009));
    EXPECT_TRUE(cylinder.SetAxisAndRadius(complete, 2));
    EXPECT_NEAR(cylinder.Project({3, 0, 5}).Distance, 1, 1e-12);
}

TEST(HollowCylinder, HasMaterialBetweenItsWalls)
{
    auto tube = Upright<PCC::HollowCylinder>();
    tube.SetRadius(2);
    tube.SetInnerRadius(1);
    ASSERT_TRUE(tube.Calculate());
    // The sign tells material from air: negative between the radii 1 and 2, positive in the hole
    // and outside. Above the hole the foot is on the inner rim, 0.5 across and 1 down, which makes
    // the root of 1.25.
    ExpectProjections(tube, {
                                {"in the hole", {0.5, 0, 5}, {1, 0, 5}, 0.5, 5},
                                {"near the inner wall", {1.2, 0, 5}, {1, 0, 5}, -0.2, 5},
                                {"midway", {1.5, 0, 5}, {2, 0, 5}, -0.5, 5},
                                {"outside", {2.5, 0, 5}, {2, 0, 5}, 0.5, 5},
                                {"above the hole", {0.5, 0, 11}, {1, 0, 10}, std::sqrt(1.25), 10},
                                {"above the ring", {1.2, 0, 11}, {1.2, 0, 10}, 1, 10},
                            });
    // A place 1e-9 past the end is still cut, and the position is drawn back to exactly 10.
    const auto section = tube.CreateSection({5, 0, 10 + 1e-9}, {0, 0, 1}, 0);  // the very end
    ASSERT_NE(section, nullptr);
    EXPECT_EQ(dynamic_cast<PCC::HollowCylinder&>(*section).GetSectionPosition(), 10);
}

TEST(Cone, IsCutAtTheAxis)
{
    auto cone = Upright<PCC::Cone>();
    cone.SetRadii(2, 1);
    ASSERT_TRUE(cone.Calculate());
    // At half height the radius is 1.5. The distance is taken square to the axis, 2.5 - 1.5 = 1,
    // not square to the sloping wall.
    ExpectProjections(cone, {
                                {"alongside", {2.5, 0, 5}, {1.5, 0, 5}, 1, 5},
                                {"below the wide end", {1.9, 0, -1}, {1.9, 0, 0}, 1, 0},
                            });

    // The place is off the axis, as on an alignment beside it.
    const auto section = std::dynamic_pointer_cast<PCC::Circle3D>(cone.CreateSection({7, 0, 5}, {0, 0, 1}, 0));
    ASSERT_NE(section, nullptr);
    ExpectPoint(section->GetCentre(), {0, 0, 5});
    EXPECT_NEAR(section->GetRadius(), 1.5, 1e-12);

    // The direction of the normal doesn't matter, but 1 mm past the end there is no section.
    EXPECT_NE(cone.CreateSection({0, 0, 5}, {0, 0, -1}, 0), nullptr);
    EXPECT_EQ(cone.CreateSection({0, 0, 10.001}, {0, 0, 1}, 0), nullptr);
}

// The distance goes to the circle line itself, with the sign from the side: 3 m outside and 4 m up
// make 5. Above the centre, 2 m across and 1 m up make the root of 5, negative as it is inside.
TEST(Circle3D, HasAnInside)
{
    PCC::Circle3D circle({10, 0, 0}, {0, 0, 1}, 2);
    ExpectProjections(circle, {
                                  {"inside", {11, 0, 0}, {12, 0, 0}, -1},
                                  {"outside", {10, 3, 0}, {10, 2, 0}, 1},
                                  {"outside and above", {10, 5, 4}, {10, 2, 0}, 5},
                              });
    EXPECT_NEAR(circle.Project({10, 0, 1}).Distance, -std::sqrt(5.0), 1e-12);
}

}  // namespace
