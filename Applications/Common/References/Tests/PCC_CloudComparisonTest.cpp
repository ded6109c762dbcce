/*
 * Tests comparing a whole cloud with a horizontal plane at 100 m: each result must land at its own
 * point, a cancelled run must leave no results, and an offset must move stored results as if the
 * plane had been moved. Compare wires a SinkT to a ProgressCounter, so that a test can both read
 * the progress and stop the run at a chosen percentage.
 */
#include "PCC_CloudComparison.h"
#include "PCC_PlaneHz.h"
#include "PCC_Progress.h"
#include "PCC_ProgressCounter.h"
#include "PCC_VectorPointCloud.h"

#include <gtest/gtest.h>

namespace {

using PCC::Point;
using PCC::ProjectionData;

// Cancels once the reported progress reaches m_fEnd; the default of 1000 lies beyond a full run's
// 100 percent, so nothing is cancelled.
struct SinkT final : PCC::ProgressI {
    explicit SinkT(float end = 1000) : m_fEnd(end) {}
    void SetProgress(float percentage) override { m_fReached = percentage; }
    bool IsCancelled() override { return m_fReached >= m_fEnd; }

    float m_fEnd;  ///< cancels there
    float m_fReached = 0;
};

/// At the height of 100 m.
void DefinePlane(PCC::PlaneHz& plane)
{
    plane.AddPoint({0, 0, 100}, L"1");
    ASSERT_TRUE(plane.Calculate());
}

bool Compare(PCC::PointCloudI& cloud, PCC::ReferenceI& reference, SinkT& sink)
{
    PCC::ProgressCounter progress(&sink);
    progress.Init(cloud.GetPointCount());
    return PCC::CompareCloud(cloud, reference, progress);
}

TEST(CloudComparison, GivesEachPointItsOwnResult)
{
    PCC::PlaneHz plane;
    DefinePlane(plane);

    // Several blocks and a rest.
    PCC::VectorPointCloud cloud;
    // Each point has its own x and height, so a result stored at the wrong index shows: point
    // 20000 is at 120 m and must read 20.
    for (unsigned i = 0; i < 30001; ++i) {
        cloud.AddPoint({0.005 * i, 7, 100 + 0.001 * i});
    }
    SinkT sink;
    ASSERT_TRUE(Compare(cloud, plane, sink));
    ASSERT_EQ(cloud.GetScalarCount(ProjectionData::S_Distance), 30001U);
    for (unsigned i = 0; i < 30001; ++i) {
        ASSERT_NEAR(cloud.GetScalar(ProjectionData::S_Distance, i), 0.001 * i, 1e-9) << i;
        ASSERT_NEAR(cloud.GetScalar(ProjectionData::S_ProjectionX, i), 0.005 * i, 1e-9) << i;
    }
    EXPECT_GT(sink.m_fReached, 99);
}

TEST(CloudComparison, LeavesNothingBehindWhenCancelled)
{
    PCC::PlaneHz plane;
    DefinePlane(plane);
    PCC::VectorPointCloud cloud;
    for (int i = 0; i < 1000; ++i) {
        cloud.AddPoint({0, 0, 1.0 * i});
    }
    SinkT sink(50);
    EXPECT_FALSE(Compare(cloud, plane, sink));
    // The run has to stop soon after 50 percent, and results already worked out must not reach the
    // cloud.
    EXPECT_LT(sink.m_fReached, 52);
    EXPECT_EQ(cloud.GetScalarCount(ProjectionData::S_Distance), 0U);
    EXPECT_EQ(cloud.GetPointCount(), 1000U);
}

TEST(CloudComparison, MovesTheReferenceByAnOffset)
{
    PCC::PlaneHz plane;
    DefinePlane(plane);
    constexpr double offset = 0.05;
    const struct {
        double m_dHeight, m_dDistance, m_dProjectedHeight;
    } cases[] = {
        {101, 0.95, 100.05},
        {99, -1.05, 100.05},
        {100.02, -0.03, 100.05},
    };
    PCC::VectorPointCloud cloud;
    for (const auto& c : cases) {
        cloud.AddPoint({5, 5, c.m_dHeight});
    }
    // This point lies on the plane, so its projection coincides with it and gives no direction for
    // the move. Its distance must still become -0.05 without a shift in x.
    cloud.AddPoint({5, 5, 100});
    SinkT sink;
    ASSERT_TRUE(Compare(cloud, plane, sink));
    // Added after the comparison, this point has an unset distance and no projection; the offset
    // must leave it unset.
    cloud.AddPoint({5, 5, 100});
    cloud.AddScalar(4, {ProjectionData::S_Distance, PCC::NOT_SET});
    PCC::OffsetReference(cloud, plane, offset);

    for (unsigned i = 0; i < std::size(cases); ++i) {
        EXPECT_NEAR(cloud.GetScalar(ProjectionData::S_Distance, i), cases[i].m_dDistance, 1e-9);
        EXPECT_NEAR(cloud.GetScalar(ProjectionData::S_ProjectionZ, i), cases[i].m_dProjectedHeight, 1e-9);
        EXPECT_NEAR(cloud.GetScalar(ProjectionData::S_ProjectionX, i), 5, 1e-9);
    }
    EXPECT_NEAR(cloud.GetScalar(ProjectionData::S_Distance, 3), -offset, 1e-9);
    EXPECT_NEAR(cloud.GetScalar(ProjectionData::S_ProjectionX, 3), 5, 1e-9) << "moved sideways";
    EXPECT_EQ(cloud.GetScalar(ProjectionData::S_Distance, 4), PCC::NOT_SET);
}

}  // namespace
