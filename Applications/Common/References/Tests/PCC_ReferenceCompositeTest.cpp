/*
 * Checks a composite that hands a point to the nearest of its children. AddReference() takes a
 * child with its bounding box, and the projection names the child that answered. CalculateAll()
 * projects the points of a cloud one by one and has Compare() keep the answers, which
 * GetProjection() reads back later by cloud and point index. An index that was not compared is
 * reported and gives an invalid projection.
 */
#include "PCC_Cylinder.h"
#include "PCC_PlaneHz.h"
#include "PCC_ReferenceComposite.h"
#include "PCC_ReferenceTest.h"
#include "PCC_VectorPointCloud.h"
#include "TST_ExpectedReport.h"

#include <limits>

namespace {

/// A column 10 m high, 1 m thick.
std::shared_ptr<PCC::Cylinder> MakeColumn(double x)
{
    auto column = std::make_shared<PCC::Cylinder>();
    column->AddPoint({x, 0, 0}, "");
    column->AddPoint({x, 0, 10}, "");
    column->SetRadius(0.5);
    // ASSERT_TRUE would not compile in a function that returns a value.
    EXPECT_TRUE(column->Calculate());
    return column;
}

void AddColumn(PCC::ReferenceComposite& columns, double x)
{
    // The box fits the radius of 0.5 around the axis. GetBounds() is checked against the union of
    // these boxes.
    columns.AddReference(MakeColumn(x), {x - 0.5, -0.5, 0}, {x + 0.5, 0.5, 10});
}

void CalculateAll(PCC::ReferenceI& reference, PCC::PointCloudI& cloud)
{
    for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
        auto projection = reference.Project(cloud.GetPoint(i));
        // Project() gets only coordinates, so the index has to be set before Compare() can file
        // the answer under its point.
        projection.SetPointIdx(static_cast<int>(i));
        reference.Compare(&cloud, projection);
    }
}

TEST(ReferenceComposite, AsksTheNearestChild)
{
    PCC::ReferenceComposite columns;
    for (int i = 0; i < 1000; ++i) {
        AddColumn(columns, 5.0 * i);
    }
    // Column 500 stands at 2500: 1 from its axis less the radius of 0.5 leaves 0.5.
    const auto projection = columns.Project({2501, 0, 4});
    EXPECT_EQ(projection.GetReference(), columns.GetChildren()[500].get());
    EXPECT_NEAR(projection.Distance, 0.5, 1e-9);

    PCC::Point minimum, maximum;
    columns.GetBounds(minimum, maximum);
    ExpectPoint(minimum, {-0.5, -0.5, 0});
    ExpectPoint(maximum, {4995.5, 0.5, 10});
}

/// Rafters of a house that stands askew: a point lies in the boxes of many.
TEST(ReferenceComposite, AsksTheNearestOfSlantingChildren)
{
    PCC::ReferenceComposite rafters;
    for (int i = 0; i < 12; ++i) {
        auto rafter = std::make_shared<PCC::Cylinder>();
        rafter->AddPoint({1.0 * i, 0, 0}, "");
        rafter->AddPoint({i + 10.0, 10, 0}, "");
        rafter->SetRadius(0.1);
        ASSERT_TRUE(rafter->Calculate());
        rafters.AddReference(rafter, {i - 0.1, -0.1, -0.1}, {i + 10.1, 10.1, 0.1});
    }
    for (int i = 0; i < 12; ++i) {
        for (const double above : {0.0, 2.0, 30.0}) {
            // Neighbouring axes are only 0.707 apart. At 30 above, the next rafter is about 30.008
            // away, so the distance to the boxes is not enough to choose by.
            EXPECT_NEAR(rafters.Project({i + 5.0, 5, 0.1 + above}).Distance, above, 1e-9) << i;
        }
    }
}

TEST(ReferenceComposite, GivesEachOfManyPointsItsOwnResult)
{
    struct ThreadSafeColumnT : PCC::Cylinder {
        bool IsThreadSafe() const override { return true; }
    };
    PCC::ReferenceComposite columns;
    for (int i = 0; i < 50; ++i) {
        auto column = std::make_shared<ThreadSafeColumnT>();
        ASSERT_TRUE(column->SetAxisAndRadius(*MakeColumn(5.0 * i), 0.5));
        columns.AddReference(column, {5.0 * i - 0.5, -0.5, 0}, {5.0 * i + 0.5, 0.5, 10});
    }
    std::vector<PCC::Point> points;
    for (int i = 0; i < 5001; ++i) {
        // Successive points belong to different columns and each has its own height, from 1 to 6,
        // so a result in the wrong place shows.
        points.push_back({5.0 * (i % 50) + 0.6, 0, 0.001 * i + 1});
    }
    const auto projections = columns.ProjectAll(points);
    ASSERT_EQ(projections.size(), points.size());
    for (std::size_t i = 0; i < points.size(); ++i) {
        ASSERT_EQ(projections[i].GetReference(), columns.GetChildren()[i % 50].get()) << i;
        ASSERT_NEAR(projections[i].DistAlongLine, points[i].z, 1e-9) << i;
    }
}

TEST(ReferenceComposite, ReadsEachCloudThroughTheChildrenThatAnswered)
{
    PCC::ReferenceComposite columns;
    AddColumn(columns, 0);
    AddColumn(columns, 100);

    PCC::VectorPointCloud scan, measured;
    scan.AddPoint({1, 0, 1});
    scan.AddPoint({102, 0, 2});
    CalculateAll(columns, scan);
    measured.AddPoint({103, 0, 3});
    CalculateAll(columns, measured);

    // Read after the second cloud was compared, whose answers must not replace those of the first.
    EXPECT_EQ(columns.GetProjection(scan, 0).GetReference(), columns.GetChildren()[0].get());
    EXPECT_EQ(columns.GetProjection(scan, 1).GetReference(), columns.GetChildren()[1].get());
    EXPECT_NEAR(columns.GetProjection(scan, 1).DistAlongLine, 2, 1e-9);
    EXPECT_EQ(columns.GetProjection(measured, 0).GetReference(), columns.GetChildren()[1].get());
    EXPECT_NEAR(columns.GetProjection(measured, 0).Distance, 2.5, 1e-9);

    // Added after CalculateAll(), so no answer is kept for index 1.
    measured.AddPoint({1, 0, 0});
    const TST::ExpectedReportC report("position <");
    EXPECT_FALSE(columns.GetProjection(measured, 1).IsValid());  // not compared yet
}

TEST(ReferenceComposite, WithoutAnswerHasNoDistance)
{
    PCC::ReferenceComposite empty;
    PCC::VectorPointCloud cloud;
    cloud.AddPoint({1, 2, 3});
    {
        // The block ends the expectation before the checks below.
        const TST::ExpectedReportC report("GetReference()");
        CalculateAll(empty, cloud);
    }
    EXPECT_EQ(cloud.GetScalarCount(PCC::ProjectionData::S_Distance), 1u);
    EXPECT_FALSE(empty.GetProjection(cloud, 0).IsValid());

    PCC::Point minimum, maximum;
    empty.GetBounds(minimum, maximum);
    // An empty box is inside out, so that joining it with a real box gives that box.
    EXPECT_EQ(minimum.x, std::numeric_limits<double>::max());
    EXPECT_EQ(maximum.z, std::numeric_limits<double>::lowest());
}

TEST(ReferenceComposite, SectionsAskThePieceAtHand)
{
    PCC::ReferenceComposite columns;
    for (int i = 0; i < 20; ++i) {
        AddColumn(columns, 5.0 * i);
    }
    // The columns end at 10, so a cut at 11 meets none.
    EXPECT_EQ(columns.CreateSection({0, 0, 11}, {0, 0, 1}, 0), nullptr);
    const auto section = columns.CreateSection({0, 0, 4}, {0, 0, 1}, 0);
    ASSERT_NE(section, nullptr);
    for (int i = 0; i < 20; ++i) {
        // 0.75 from the axis less the radius of 0.5 leaves 0.25 to the cut circle.
        EXPECT_NEAR(section->Project({5.0 * i + 0.75, 0, 4}).Distance, 0.25, 1e-9) << i;
    }
}

}  // namespace
