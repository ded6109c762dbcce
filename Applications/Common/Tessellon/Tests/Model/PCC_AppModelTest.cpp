/*
 * Drives AppModel without screens: the tests hand it clouds with ready-made distances and a
 * reference, then read the derived figures back as items. Setting a cloud or a reference also
 * drops what depended on the old one, such as distances, names and the tapped point. After changes
 * made directly in a cloud or in the settings, UpdateStatistics or UpdateHistogram has to be
 * called. The last tests cover temporary files and the choice of a meshing method.
 */
#include "IO_File.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_ColorScale.h"
#include "PCC_Cone.h"
#include "PCC_HollowCylinder.h"
#include "PCC_PlaneHz.h"
#include "PCC_Surface.h"
#include "PCC_VectorPointCloud.h"
#include "TST_ExpectedReport.h"
#include "TST_Job.h"

namespace {

using PCC::AppConfigModel;
using PCC::AppModel;
using PCC::Point;
using PCC::ProjectionData;

class AppModelTest : public TST::JobTestC {
protected:
    // Each point gets its distance as a scalar under its own index, so a comparison has no
    // distance left to calculate. The raw pointer goes to a setter of the model, and no test
    // deletes it.
    static PCC::VectorPointCloud* MakeCloud(const std::vector<double>& distances)
    {
        auto* cloud = new PCC::VectorPointCloud;
        for (const double distance : distances) {
            cloud->AddPoint({0, 0, distance});
            cloud->AddScalar(cloud->GetPointCount() - 1, {ProjectionData::S_Distance, distance});
        }
        return cloud;
    }

    double Get(int item) const
    {
        // Stays NOT_SET when the model writes no value.
        double value = PCC::NOT_SET;
        m_model.GetItemVal(item, value);
        return value;
    }

    unsigned GetCount(int item) const
    {
        unsigned value = 0;
        m_model.GetItemVal(item, value);
        return value;
    }

    AppModel m_model;
};

TEST_F(AppModelTest, NamesTheReportAfterTheJob)
{
    EXPECT_EQ(m_model.GetItemWStr(AppModel::MI_ReportFilename), L"Site.xml");
}

TEST_F(AppModelTest, ANewReferenceDropsWhatBelongedToTheOld)
{
    m_model.SetComparedCloud(MakeCloud({1, 2}));
    // With no reference before it, this one leaves the ready-made distances alone; the second
    // SetReference replaces one and so discards them.
    m_model.SetReference(new PCC::PlaneHz, L"Floor");
    EXPECT_TRUE(m_model.HasCompleteResults());
    m_model.SetReferenceTotalPoints(7);
    m_model.m_Settings.m_ReferenceScanIds = {3};

    m_model.SetReference(new PCC::PlaneHz, L"Ceiling");
    EXPECT_FALSE(m_model.HasCompleteResults());
    EXPECT_TRUE(m_model.NeedsCalculation());
    EXPECT_TRUE(m_model.IsItemEmpty(AppModel::MI_ReferenceTotalPoints));
    EXPECT_TRUE(m_model.m_Settings.m_ReferenceScanIds.empty());
    EXPECT_FALSE(m_model.IsItemEmpty(AppModel::MI_Reference));
    EXPECT_EQ(m_model.GetItemWStr(AppModel::MI_ReferenceName), L"Ceiling");

    m_model.SetReference(nullptr, {});
    EXPECT_TRUE(m_model.IsItemEmpty(AppModel::MI_Reference));
    EXPECT_TRUE(m_model.IsItemEmpty(AppModel::MI_ReferenceName));
}

TEST_F(AppModelTest, CountsThePointsOfBothClouds)
{
    m_model.SetComparedCloud(MakeCloud(std::vector<double>(1200)));
    m_model.SetComparedName(L"Scan");
    m_model.SetSurveyCloud(MakeCloud({1, 2, 3}));
    EXPECT_EQ(GetCount(AppModel::MI_ComparedTotalPoints), 1203U);
    // The point goes straight into the cloud, past the model, so UpdateStatistics has to bring the
    // total up to 1204.
    m_model.GetSurveyCloud()->AddPoint({});
    m_model.UpdateStatistics();
    EXPECT_EQ(GetCount(AppModel::MI_ComparedTotalPoints), 1204U) << "another one was measured";
    m_model.SetSurveyCloud(new PCC::VectorPointCloud);
    EXPECT_EQ(GetCount(AppModel::MI_ComparedTotalPoints), 1200U);
    m_model.SetComparedCloud(nullptr);
    EXPECT_TRUE(m_model.IsItemEmpty(AppModel::MI_ComparedTotalPoints));
    EXPECT_TRUE(m_model.IsItemEmpty(AppModel::MI_ComparedName));
}

TEST_F(AppModelTest, ATappedPointGoesWithItsCloudOnly)
{
    m_model.SetComparedCloud(MakeCloud({1, 2}));
    m_model.SetSurveyCloud(MakeCloud({3}));
    // The tapped point is a pointer to a cloud plus an index, so it must be reset when that cloud
    // is replaced. A new survey cloud leaves it alone, because it refers to the compared one.
    m_model.m_CurrentPoint.m_pCloud = m_model.GetComparedCloud();
    m_model.m_CurrentPoint.m_iPointIndex = 1;
    m_model.SetSurveyCloud(MakeCloud({3, 4}));
    EXPECT_EQ(m_model.m_CurrentPoint.m_iPointIndex, 1);
    m_model.SetComparedCloud(MakeCloud({1, 2}));
    EXPECT_EQ(m_model.m_CurrentPoint.m_pCloud, nullptr);
    EXPECT_EQ(m_model.m_CurrentPoint.m_iPointIndex, -1);
}

TEST_F(AppModelTest, ShowsTheRadiusOfTheNearerWall)
{
    auto* tube = new PCC::HollowCylinder;
    tube->AddPoint({0, 0, 0}, L"A");
    tube->AddPoint({0, 10, 0}, L"B");
    tube->SetRadius(1.5);
    tube->SetInnerRadius(1.0);
    ASSERT_TRUE(tube->Calculate());
    m_model.SetReference(tube, L"Pipe");
    // The walls are at 1.0 and 1.5 and the axis runs along the second coordinate, so the first one
    // is the distance from it. The middle, 1.25, already belongs to the outer wall.
    const std::pair<double, double> cases[] = {{0.9, 1.0}, {1.2, 1.0}, {1.25, 1.5}, {1.3, 1.5}, {2.0, 1.5}};
    for (const auto& [distance, radius] : cases) {
        const Point point{distance, 5, 0};
        m_model.SetPointResult(point, tube->Project(point));
        EXPECT_EQ(Get(AppModel::MI_Radius), radius) << distance;
        EXPECT_EQ(Get(AppModel::MI_Easting), distance);
    }
    // The last case lies at 2.0, east of the axis.
    EXPECT_EQ(m_model.GetItemWStr(AppModel::MI_Side), StringC("east"));
    m_model.ClearPointResult();
    EXPECT_TRUE(m_model.IsItemEmpty(AppModel::MI_Side));
    EXPECT_TRUE(m_model.IsItemEmpty(AppModel::MI_Radius));
    // Without a projection the measured point still shows.
    m_model.SetPointResult({1, 2, 3}, {});
    EXPECT_TRUE(m_model.IsItemEmpty(AppModel::MI_DistDiff));
    EXPECT_EQ(Get(AppModel::MI_Height), 3);
}

TEST_F(AppModelTest, CountsDistancesWithinTheLimits)
{
    // Without a cloud the count stays empty rather than 0.
    m_model.UpdateStatistics();
    EXPECT_TRUE(m_model.IsItemEmpty(AppModel::MI_CalculatedPointCount));

    // 0.5 and -0.5 still count, 0.51 is left out. The remaining 0.5, -0.5 and 0.1 have a mean of
    // 0.0333 and squared differences of 0.50667 in all, which divided by n - 1 = 2 gives a
    // deviation of 0.503322.
    m_model.SetComparedCloud(MakeCloud({0.5, -0.5}));
    m_model.SetSurveyCloud(MakeCloud({0.51, 0.1}));
    m_model.GetSurveyCloud()->AddScalar(0, {ProjectionData::S_Chainage, 120.5});
    m_model.GetSurveyCloud()->AddScalar(1, {ProjectionData::S_Chainage, PCC::NOT_SET});
    m_model.UpdateStatistics();
    EXPECT_EQ(GetCount(AppModel::MI_CalculatedPointCount), 3U);
    EXPECT_EQ(GetCount(AppModel::MI_ExcludedPointCount), 1U);
    EXPECT_EQ(Get(AppModel::MI_MinimumError), -0.5);
    EXPECT_EQ(Get(AppModel::MI_MaximumError), 0.5);
    EXPECT_NEAR(Get(AppModel::MI_StdDeviation), 0.503322, 1e-6);
    EXPECT_EQ(Get(AppModel::MI_MinimumChainage), 120.5);
    EXPECT_EQ(Get(AppModel::MI_MaximumChainage), 120.5) << "of a point beyond the alignment";
}

TEST_F(AppModelTest, ClassesFollowTheColours)
{
    auto scale = PCC::ColorScale::Create();
    // 0.0 and 0.000005 are too close together to make a class of their own, so five stops give
    // three classes: -0.02 to 0, 0 to 0.01 and 0.01 to 0.02. The distance 0.3 falls in none of
    // them.
    for (const double value : {-0.02, 0.0, 0.000005, 0.01, 0.02}) {
        scale->AddStop({{}, value});
    }
    scale->CalculateScale();
    m_model.GetConfigModel()->m_ColorScale = scale;
    m_model.SetComparedCloud(MakeCloud({-0.01, 0.005, 0.006, 0.015, 0.3}));
    const auto getCounts = [this] {
        m_model.UpdateHistogram();
        std::vector<unsigned> counts;
        for (const auto& bin : m_model.m_Histogram) {
            counts.push_back(bin.Count);
        }
        return counts;
    };
    EXPECT_EQ(getCounts(), (std::vector<unsigned>{1, 2, 1}));
    // The filter compares signed values: -0.01 and 0.005 are below 0.0055 and drop out, which
    // leaves 0.006 and 0.015.
    m_model.GetConfigModel()->SetItemVal(PCC::AppConfigModel::MI_CalcMinDist, 0.0055);
    EXPECT_EQ(getCounts(), (std::vector<unsigned>{0, 1, 1})) << "what the filter leaves out";
}

TEST_F(AppModelTest, NeedsACalculationForWhatIsMissing)
{
    m_model.SetComparedCloud(MakeCloud({1}));
    m_model.SetReference(new PCC::PlaneHz, L"Floor");
    EXPECT_FALSE(m_model.NeedsCalculation());
    m_model.SetAlignment(new PCC::PlaneHz);
    EXPECT_TRUE(m_model.NeedsCalculation()) << "chainages";
    m_model.GetComparedCloud()->AddScalar(0, {ProjectionData::S_Chainage, 12.0});
    EXPECT_FALSE(m_model.NeedsCalculation());
    m_model.SetAlignment(nullptr);
    EXPECT_FALSE(m_model.GetComparedCloud()->HasScalarField(ProjectionData::S_Chainage));

    m_model.SetReference(new PCC::Surface, L"Mesh");
    // The change of reference removed the distances. Even with them back, a surface also needs the
    // triangle of the point.
    m_model.GetComparedCloud()->AddScalar(0, {ProjectionData::S_Distance, 1.0});
    EXPECT_TRUE(m_model.NeedsCalculation()) << "triangles";
}

TEST_F(AppModelTest, TemporaryFilesLastUntilTheNextStart)
{
    StringC first;
    StringC second;
    ASSERT_TRUE(IO::File::Create(m_model.MakeTempDxfFileName(first)));
    m_model.MakeTempDxfFileName(second);
    EXPECT_TRUE(first.ToUtf8().ends_with("QV_TempFile_0001.dxf")) << first;
    EXPECT_TRUE(second.ToUtf8().ends_with("QV_TempFile_0002.dxf")) << second;
    // The constructor of another model removes the files left behind, even while m_model still
    // exists.
    const AppModel next;
    EXPECT_FALSE(IO::File::Exists(first));
}

TEST_F(AppModelTest, TheFirstChosenMethodMeshes)
{
    AppConfigModel& settings = *m_model.GetConfigModel();
    // With several methods ticked the first one wins, and the results are 1, 3 and 5 rather than
    // 1, 2 and 3. With none ticked it falls back to 1.
    const struct {
        bool m_bFirst, m_bSecond, m_bThird;
        int m_iMethod;
    } cases[] = {{true, true, true, 1}, {false, true, true, 3}, {false, false, true, 5}, {false, false, false, 1}};
    for (const auto& c : cases) {
        settings.SetItemVal(AppConfigModel::MI_MeshMethod1, c.m_bFirst);
        settings.SetItemVal(AppConfigModel::MI_MeshMethod2, c.m_bSecond);
        settings.SetItemVal(AppConfigModel::MI_MeshMethod3, c.m_bThird);
        PCC::MeshingParameters parameters;
        EXPECT_EQ(settings.GetMeshingParameters(parameters).MeshMethod, c.m_iMethod);
    }
}

}  // namespace
