#include "ABL_SystemState.h"
#include "CVT_CoordinateSystem.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPoint.h"
#include "PCC_PlaneHz.h"
#include "PCC_PlaneHzDrawer.h"
#include "PCC_PointNewController.h"
#include "PCC_ScreenTest.h"
#include "PCC_SurveyGpsController.h"
#include "PCC_SurveyOptController.h"
#include "PCC_Tokens.h"
#include "PCC_VectorPointCloud.h"
#include "TST_ExpectedReport.h"

namespace {

using PCC::AppModel;
using PCC::ProjectionData;

constexpr int SWITCH = 3;

class SurveyTest : public ScreenTestC {
protected:
    SurveyTest()
    {
        m_world.PlaceStation(600000, 5200000, 400, 1.5);
        m_world.SetUpStation("S1");
        m_world.PlacePrism("T1", 600030, 5200040, 403);
        m_world.PlacePrism("T2", 600050, 5199950, 398.5);
        m_world.AimAt("T1");
        auto* plane = new PCC::PlaneHz;
        plane->AddPoint({0, 0, 400}, L"Floor");
        plane->Calculate();
        plane->SetDrawer(std::make_shared<PCC::PlaneHzDrawer>());
        m_model.SetReference(plane, L"Floor");
    }

    static std::string GetText(int token) { return StringC(PCC::AT_AppId, token).ToUtf8(); }

    /// Deviations of the survey cloud, whose points are those of the job.
    std::vector<double> GetDeviations() const
    {
        std::vector<double> deviations;
        const PCC::PointCloudI& cloud = *m_model.GetSurveyCloud();
        EXPECT_EQ(cloud.GetIdCount(), cloud.GetPointCount());
        for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
            deviations.push_back(std::round(cloud.GetScalar(ProjectionData::S_Distance, i) * 1e4) / 1e4);
            const auto stored = ODM::DbTechnicalPointRefC(GetJob(), cloud.GetId(i));
            EXPECT_NEAR(stored->GetPosition().GetHeight(), cloud.GetPoint(i).z, 1e-6);
        }
        return deviations;
    }

    /// Results of the job that belong to a container of this name.
    static unsigned CountRecords(const char* container)
    {
        const auto application = ODM::DbApplicationC::Find(GetJob(), container, PCC::AT_AppId);
        return application.IsNull() ? 0 : static_cast<unsigned>(application->GetPointResults().Count());
    }
};

TEST_F(SurveyTest, MeasuredPointsJoinTheComparison)
{
    Run(new PCC::SurveyOptController);
    EXPECT_EQ(GetScreen()["title"], GetText(PCC::T_PCC_RESULTS_MEAS_TOK)) << "there is nothing else to show";
    EXPECT_EQ(GetKeyLabel(SWITCH), "");

    Act(R"([["Key", 0]])");
    m_clock.Pass(5000);
    EXPECT_EQ(GetDeviations(), std::vector{3.0});
    EXPECT_EQ(GetKeyLabel(SWITCH), GetText(PCC::K_PCC_SWITCH_COMP_TOK));

    // Distance first, then store.
    m_world.AimAt("T2");
    Act(R"([["Key", 1]])");
    m_clock.Pass(5000);
    EXPECT_EQ(GetDeviations().size(), 1U);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetDeviations(), (std::vector{3.0, -1.5}));
    EXPECT_EQ(CountRecords("TessellonSurvey"), 2U);
}

TEST_F(SurveyTest, AFailedDistanceShowsNoValues)
{
    Run(new PCC::SurveyOptController);
    Act(R"([["Key", 0]])");
    m_clock.Pass(5000);
    CountMessages();
    m_world.Fail(3);
    Act(R"([["Key", 0]])");
    m_clock.Pass(5000);
    EXPECT_EQ(CountMessages(), 1U);
    EXPECT_TRUE(m_model.IsItemEmpty(AppModel::MI_DistDiff)) << "those of the point before";
    EXPECT_EQ(GetDeviations().size(), 1U);
}

TEST_F(SurveyTest, NothingIsStoredWithoutAMeasurement)
{
    Run(new PCC::SurveyOptController);
    CountMessages();
    Act(R"([["Key", 2]])");
    EXPECT_EQ(CountMessages(), 1U);
    EXPECT_TRUE(GetDeviations().empty());
    EXPECT_EQ(CountPoints(), 0);
}

TEST_F(SurveyTest, APointThatTheReferenceDoesntReachStaysInTheJobAlone)
{
    struct UnreachableT : PCC::PlaneHz {
        ProjectionData Project(const PCC::Point&) override { return {}; }
    };
    auto* reference = new UnreachableT;
    reference->SetDrawer(std::make_shared<PCC::PlaneHzDrawer>());
    m_model.SetReference(reference, L"Far away");
    Run(new PCC::SurveyOptController);
    const TST::ExpectedReportC report("StoreProjection()");
    Act(R"([["Key", 0]])");
    m_clock.Pass(5000);
    EXPECT_GT(CountPoints(), 0);
    EXPECT_TRUE(GetDeviations().empty());
    EXPECT_EQ(CountRecords("TessellonSurvey"), 0U);
}

TEST_F(SurveyTest, ChangesBetweenResultsAndMeasuring)
{
    auto* cloud = new PCC::VectorPointCloud;
    cloud->AddPoint({600000, 5200000, 401});
    cloud->AddScalar(0, {ProjectionData::S_Distance, 1.0});
    for (const int field :
         {ProjectionData::S_ProjectionX, ProjectionData::S_ProjectionY, ProjectionData::S_ProjectionZ}) {
        cloud->AddScalar(0, {field, 400.0});
    }
    m_model.SetComparedCloud(cloud);
    Run(new PCC::SurveyOptController);
    EXPECT_EQ(GetScreen()["title"], GetText(PCC::T_PCC_RESULTS_COMP_TOK));
    const std::size_t pages = GetScreen()["tabs"].size();

    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetScreen()["title"], GetText(PCC::T_PCC_RESULTS_MEAS_TOK));
    EXPECT_GT(GetScreen()["tabs"].size(), pages);
    // Leaving a running measurement only stops it, leaving the measuring goes back to the results.
    Act(R"([["Key", 1]])");
    ActRefused(R"([["Escape"]])");
    EXPECT_EQ(GetScreen()["title"], GetText(PCC::T_PCC_RESULTS_MEAS_TOK));
    ActRefused(R"([["Escape"]])");
    EXPECT_EQ(GetScreen()["title"], GetText(PCC::T_PCC_RESULTS_COMP_TOK));
    EXPECT_EQ(GetScreen()["tabs"].size(), pages);
    EXPECT_EQ(m_iExitCode, 0);
}

TEST_F(SurveyTest, AReceiverStoresTheMeanOfAnOccupation)
{
    m_world.PlaceRover(600010, 5200010, 402.25);
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
    Run(new PCC::SurveyGpsController);
    m_clock.Pass(1000);
    Act(R"([["Key", 0]])");
    m_clock.Pass(3000);
    ActRefused(R"([["Escape"]])");
    EXPECT_TRUE(GetDeviations().empty()) << "still occupying";
    Act(R"([["Key", 0], ["Key", 0]])");
    ASSERT_EQ(GetDeviations().size(), 1U);
    EXPECT_NEAR(GetDeviations()[0], 2.25, 0.01);
    EXPECT_EQ(CountRecords("TessellonSurvey"), 1U);
}

TEST_F(SurveyTest, APickedPointBecomesAJobPoint)
{
    auto* cloud = new PCC::VectorPointCloud;
    cloud->AddPoint({1, 2, 3});
    cloud->AddPoint({600005, 5200006, 400.5});
    m_model.SetComparedCloud(cloud);
    m_model.SetSurveyCloud(new PCC::VectorPointCloud);
    m_model.m_CurrentPoint.m_iPointIndex = 1;
    m_model.m_CurrentPoint.m_pCloud = cloud;
    m_model.m_CurrentPoint.m_projection = m_model.GetReference()->Project(cloud->GetPoint(1));

    Run(new PCC::PointNewController(&m_model));
    Act(R"([["Key", 0]])");
    EXPECT_EQ(m_iExitCode, EC_KEY_CONT);
    EXPECT_EQ(GetDeviations(), std::vector{0.5});
    EXPECT_NEAR(m_model.GetSurveyCloud()->GetPoint(0).x, 600005, 1e-6);
    EXPECT_EQ(CountRecords("TessellonResults"), 1U);
}

}  // namespace
