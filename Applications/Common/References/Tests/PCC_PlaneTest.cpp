/*
 * Tests the horizontal plane, the vertical plane and the triangle: how many points each needs,
 * which side is positive and where the foot lies. The last test follows a projection through a
 * cloud, stored by Compare and read back by GetProjection. Where a misuse is to be reported, a
 * TST::ExpectedReportC with the expected text is set up before the call.
 */
#include "PCC_PlaneHz.h"
#include "PCC_PlaneVt.h"
#include "PCC_ReferenceTest.h"
#include "PCC_Triangle.h"
#include "PCC_VectorPointCloud.h"
#include "TST_ExpectedReport.h"

#include <cmath>

namespace {

TEST(PlaneHz, IsPositiveAbove)
{
    PCC::PlaneHz plane;
    EXPECT_FALSE(plane.Calculate());
    EXPECT_FALSE(plane.Project({1, 2, 7}).IsValid());
    plane.AddPoint({0, 0, 3}, "1");
    plane.AddPoint({10, 20, 5.5}, "2");
    ASSERT_TRUE(plane.Calculate());
    // The height used is that of the second point, 5.5, not the first one's 3 or the mean of both.
    ExpectProjections(plane, {{"above", {1, 2, 7}, {1, 2, 5.5}, 1.5}});
}

TEST(PlaneVt, KeepsItsSideAndItsPrecisionAtEachHeight)
{
    // From (600000, 5200000) to a point 3 m east and 4 m north; 5 m to the right of it.
    struct CaseT {
        double m_dHeight, m_dDistance;
    };
    // The sign is the same up to a height of 100 and opposite at 150. In the second case the two
    // points lie on either side of 100, as the other one is 1 m higher. The foot keeps the height
    // of the projected point, 7.
    for (const auto& c : {CaseT{10, 5}, CaseT{99.999999, 5}, CaseT{100, 5}, CaseT{150, -5}}) {
        SCOPED_TRACE(c.m_dHeight);
        PCC::PlaneVt plane;
        plane.AddPoint({600000, 5200000, c.m_dHeight}, "1");
        plane.AddPoint({600003, 5200004, c.m_dHeight + 1}, "2");
        ASSERT_TRUE(plane.Calculate());
        ExpectProjections(plane, {{"right", {600004, 5199997, 7}, {600000, 5200000, 7}, c.m_dDistance}});
    }
}

// Places are compared in plan: 0.000009 apart counts as the same, and a difference in height
// doesn't help. A third point is reported and not kept.
TEST(PlaneVt, NeedsTwoPlaces)
{
    PCC::PlaneVt above;
    above.AddPoint({1, 1, 5}, "1");
    EXPECT_FALSE(above.Calculate());
    above.AddPoint({1.000009, 1, 9}, "2");
    EXPECT_FALSE(above.Calculate());

    const TST::ExpectedReportC report("Only 2 point to define a vertical plane");
    above.AddPoint({7, 7, 7}, "3");
    EXPECT_EQ(above.GetPoints().size(), 2u);
}

PCC::Triangle MakeTriangle()
{
    PCC::Triangle triangle;
    triangle.AddPoint({0, 0, 10}, "1");
    triangle.AddPoint({4, 0, 10}, "2");
    triangle.AddPoint({0, 4, 10}, "3");
    EXPECT_TRUE(triangle.Calculate());
    return triangle;
}

TEST(Triangle, TellsHowFarItsEdgesAre)
{
    auto triangle = MakeTriangle();
    const auto inside = triangle.Project({1, 1, 12});
    EXPECT_NEAR(inside.Distance, 2, 1e-12);
    // The foot is (1, 1): 1 from each of the edges along the axes, and (4 - 1 - 1) / root of 2 =
    // root of 2 from the slanting one.
    EXPECT_NEAR(inside.DistA, 1, 1e-12);
    EXPECT_NEAR(inside.DistB, std::sqrt(2.0), 1e-12);
    EXPECT_NEAR(inside.DistC, 1, 1e-12);
    EXPECT_NEAR(triangle.Project({9, 0, 9}).Distance, -1, 1e-12);  // beside it, below its plane
    ExpectPoint(triangle.ProjectOnEdge({9, 3, 10}, 0), {9, 0, 10});
    ExpectPoint(triangle.ProjectOnEdge({-1, 1, 10}, 2), {0, 1, 10});
}

TEST(Triangle, NeedsThreeCornersOffOneLine)
{
    // The third corner once repeats the second and once lies on the line through the first two;
    // neither spans a plane.
    for (const PCC::Point& third : {PCC::Point{4, 0, 0}, PCC::Point{8, 0, 0}}) {
        PCC::Triangle triangle;
        triangle.AddPoint({0, 0, 0}, "1");
        triangle.AddPoint({4, 0, 0}, "2");
        EXPECT_FALSE(triangle.Calculate());
        triangle.AddPoint(third, "3");
        EXPECT_FALSE(triangle.Calculate());
    }
    auto complete = MakeTriangle();
    const TST::ExpectedReportC report("Only 3 point to define a plane");
    complete.AddPoint({7, 7, 7}, "4");
    ExpectPoint(complete.GetVertex(2), {0, 4, 10});
}

TEST(Reference, KeepsProjectionsInTheCloud)
{
    auto triangle = MakeTriangle();
    PCC::VectorPointCloud cloud;
    auto projection = triangle.Project({1, 1, 12});
    {
        // Compare refuses a projection without a valid point index, in an empty cloud as well as
        // in a filled one, and stores nothing.
        const TST::ExpectedReportC report("cloud->GetPointCount() > index");
        triangle.Compare(&cloud, projection);
        cloud.AddPoint({5, 5, 5});
        cloud.AddPoint({1, 1, 12});
        triangle.Compare(&cloud, projection);  // no index yet
    }
    {
        const TST::ExpectedReportC report("cloud != nullptr");
        triangle.Compare(nullptr, projection);
    }
    EXPECT_FALSE(cloud.HasScalarField(PCC::ProjectionData::S_Distance));

    projection.SetPointIdx(1);
    triangle.Compare(&cloud, projection);
    projection.Distance = 99;
    // Compare appends and lookups take the first value, so the 99 doesn't replace the 2 stored
    // before.
    triangle.Compare(&cloud, projection);
    const auto kept = triangle.GetProjection(cloud, 1);
    EXPECT_NEAR(kept.Distance, 2, 1e-12);
    ExpectPoint(kept.GetProjectedPoint(), {1, 1, 10});
    EXPECT_EQ(kept.DistB, projection.DistB);
    // A field that wasn't stored comes back undefined rather than as 0.
    EXPECT_TRUE(PCC::IsUndefined(kept.Chainage));
    EXPECT_FALSE(cloud.HasScalarField(PCC::ProjectionData::S_DistAlongLine));
}

}  // namespace
