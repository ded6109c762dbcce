/*
 * Checks projection onto a polyline, onto the closed outline of a profile and onto a set of
 * profiles. A profile gathers loose points and an axis; Create() orders the points into the
 * outline, and until then no projection is valid. The sign of a distance tells the side: positive
 * to the right of the direction of travel, negative to the left.
 */
#include "GMP_Polycurve.h"
#include "PCC_Profile.h"
#include "PCC_Profiles.h"
#include "PCC_ReferenceTest.h"
#include "TST_ExpectedReport.h"

#include <cmath>

namespace {

TEST(Polyline3D, IsPositiveToTheRight)
{
    // The first vertex is there twice.
    PCC::Polyline3D polyline({{0, 0, 0}, {0, 0, 0}, {10, 0, 0}, {10, 10, 5}});
    // (5, -2, 1) lies 2 beside and 1 above the segment, hence √5. Beyond the ends the nearest
    // vertex counts: 3 and 4 give 5.
    ExpectProjections(polyline, {
                                    {"right", {5, -2, 1}, {5, 0, 0}, std::sqrt(5.0)},
                                    {"left", {5, 2, 1}, {5, 0, 0}, -std::sqrt(5.0)},
                                    {"before the start", {-3, 0, 4}, {0, 0, 0}, 5},
                                    {"behind the end", {10, 13, 9}, {10, 10, 5}, 5},
                                });
    EXPECT_FALSE(polyline.Project({0, 40000, 0}).IsValid());
    EXPECT_FALSE(PCC::Polyline3D().Project({0, 0, 0}).IsValid());

    PCC::Polyline3D point({{1, 1, 1}});
    ExpectProjections(point, {{"one vertex", {1, 4, 5}, {1, 1, 1}, 5}});
}

TEST(Profile, ClosesScatteredPoints)
{
    PCC::Profile profile;
    profile.SetAxis({2, 10, 1}, {2, 0, 1});  // southwards: seen from its end, east is to the right
    for (const PCC::Point& point : {PCC::Point{0, 5, 0}, {4, 5, 3}, {0, 5, 3}, {4, 5, 0}, {4, 5, 3}}) {
        profile.AddPoint(point);
    }
    EXPECT_FALSE(profile.Project({2, 5, -1}).IsValid());
    ASSERT_TRUE(profile.Create());
    const auto& vertices = profile.GetOutline().GetVertices();
    // Five points with one repeated make four corners; the first is added again to close the
    // outline.
    ASSERT_EQ(vertices.size(), 5u);
    ExpectPoint(vertices[0], {4, 5, 3});
    ExpectPoint(vertices[1], {4, 5, 0});
    ExpectPoint(vertices[4], vertices[0]);
    EXPECT_EQ(profile.GetOutline().ToHostPolyline()->GetSegmentCount(), 4u);
    ExpectPoint(profile.Project({1, 5, -2}).GetProjectedPoint(), {1, 5, 0});
}

TEST(Profile, NeedsPointsAndAxis)
{
    PCC::Profile profile;
    profile.SetAxis({0, 0, 0}, {0, 0, 1});
    EXPECT_FALSE(profile.Create());
    profile.AddPoint({1, 1, 1});
    // 0.001 is not greater than 1e-3, so this axis is too short.
    profile.SetAxis({0, 0, 0}, {0, 0, 0.001});
    const TST::ExpectedReportC report("Normalize() > 1e-3");
    EXPECT_FALSE(profile.Create());
}

// The lowest signed distance wins, not the nearest outline: of +0.5 and -2 it is -2.
TEST(Profiles, InsideOneIsInside)
{
    PCC::Profiles profiles;
    EXPECT_FALSE(profiles.AddProfile({}));
    EXPECT_FALSE(profiles.Project({0, 0, 0}).IsValid());
    EXPECT_TRUE(profiles.AddProfile({{0, 0, 0}, {10, 0, 0}}));
    EXPECT_TRUE(profiles.AddProfile({{0, -2.5, 0}, {10, -2.5, 0}}));
    // Half a metre right of the first, 2 m left of the second.
    ExpectProjections(profiles, {{"between", {5, -0.5, 0}, {5, -2.5, 0}, -2}});
    EXPECT_EQ(profiles.BuildPolylines().size(), 2u);
}

}  // namespace
