/*
 * Plays surveys with a total station and a GNSS receiver in a simulated world, from the key press
 * to the stored record. The fixture sets up the station, two prisms and a reference plane at
 * height 400; a test runs a controller, sends keys with Act and lets the simulated clock pass,
 * since a measurement ends only as time goes on. Afterwards the survey cloud, the points of the
 * job and the result records are compared, which have to agree. The sensor kind has to suit the
 * controller before Run, so the receiver tests change it first.
 */
#include "ABL_SystemState.h"
#include "API_HostTexts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_MessageDialog.h"
#include "ODM_DbCodeGroup.h"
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
#include "TPI_MeasData.h"

#include <sqlite3.h>

namespace {

using PCC::AppModel;
using PCC::ProjectionData;

// Index of the key that changes between results and measuring, the 3 in the scripts for Act.
constexpr int SWITCH = 3;

class SurveyTest : public ScreenTestC {
protected:
    SurveyTest()
    {
        m_world.PlaceStation(600000, 5200000, 400, 1.5);
        m_world.SetUpStation("S1");
        // Against the floor at 400 this prism gives a deviation of 3.0 and the next one -1.5, the
        // two numbers that the tests expect.
        m_world.PlacePrism("T1", 600030, 5200040, 403);
        m_world.PlacePrism("T2", 600050, 5199950, 398.5);
        m_world.AimAt("T1");
        ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt);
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
        // Each measured point needs the id of its job point, or the lookup below would have
        // nothing to go by.
        EXPECT_EQ(cloud.GetIdCount(), cloud.GetPointCount());
        for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
            // Rounded to a tenth of a millimetre so that tests can compare with ==: 2.99996
            // becomes 30000 / 10000 = 3.0.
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
        // The container need not exist before the first result is stored, so a missing one counts
        // as none.
        return application.IsNull() ? 0 : static_cast<unsigned>(application->GetPointResults().Count());
    }
    /// A job that takes points, but no results until it has a group of codes of the name "repaired".
    void UseDamagedJob()
    {
        // The new job is changed while it is not yet the active one, and the database is closed
        // again before Activate opens the job.
        MakeJob("Damaged");
        const std::string path = (GetJobsFolder() + "Damaged/Damaged.job").ToUtf8();
        sqlite3* file = nullptr;
        ASSERT_EQ(sqlite3_open(path.c_str(), &file), SQLITE_OK);
        // SQLite checks the condition at every insertion, so results are let in as soon as an
        // object of that name exists, without removing the trigger.
        EXPECT_EQ(sqlite3_exec(file,
                               "CREATE TRIGGER refuse BEFORE INSERT ON point_result "
                               "WHEN NOT EXISTS(SELECT 1 FROM object WHERE name = 'repaired') "
                               "BEGIN SELECT RAISE(ABORT, 'refused'); END",
                               nullptr, nullptr, nullptr),
                  SQLITE_OK);
        sqlite3_close(file);
        ASSERT_TRUE(Activate("Damaged", ABL::AppSystemInfoC::JM_MeasJob));
        // The model's items are set up again because the job has changed under it.
        m_model.InitItems();
    }

    /// One that has its deviation.
    void SetComparedPoint()
    {
        auto* cloud = new PCC::VectorPointCloud;
        cloud->AddPoint({600000, 5200000, 401});
        // The deviation and foot are given as finished scalars, 401 - 400 = 1.0, so no calculation
        // has to run before the screen opens with results.
        cloud->AddScalar(0, {ProjectionData::S_Distance, 1.0});
        for (const int field :
             {ProjectionData::S_ProjectionX, ProjectionData::S_ProjectionY, ProjectionData::S_ProjectionZ}) {
            cloud->AddScalar(0, {field, 400.0});
        }
        m_model.SetComparedCloud(cloud);
    }

    /// The last one since the call before.
    static std::string TakeNotice()
    {
        std::string notice;
        for (const auto& message : GUI::ScreenC::Instance()->TakeMessages()) {
            // Messages with an answer other than 0 are passed over. Without any left the result is
            // empty, which tests use as "no notice".
            notice = message.m_iAnswer == 0 ? message.m_strText.ToUtf8() : notice;
        }
        return notice;
    }
};

TEST_F(SurveyTest, MeasuredPointsJoinTheComparison)
{
    // No compared cloud is set, so the screen starts with measuring and the switch key has no
    // label until a result exists.
    Run(new PCC::SurveyOptController);
    EXPECT_EQ(GetScreen()["title"], GetText(PCC::T_PCC_RESULTS_MEAS_TOK)) << "there is nothing else to show";
    EXPECT_EQ(GetKeyLabel(SWITCH), "");

    // This key measures and stores in one go; the clock has to pass for the measurement to finish.
    Act(R"([["Key", 0]])");
    m_clock.Pass(5000);
    EXPECT_EQ(GetDeviations(), std::vector{3.0});
    EXPECT_EQ(GetKeyLabel(SWITCH), GetText(PCC::K_PCC_SWITCH_COMP_TOK));

    // Distance first, then store.
    m_world.AimAt("T2");
    // The distance alone leaves the cloud at one point; only the next key adds T2 with 398.5 - 400
    // = -1.5.
    Act(R"([["Key", 1]])");
    m_clock.Pass(5000);
    EXPECT_EQ(GetDeviations().size(), 1U);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetDeviations(), (std::vector{3.0, -1.5}));
    EXPECT_EQ(CountRecords("TessellonSurvey"), 2U);
}

TEST_F(SurveyTest, ThePrismAfterAPointOfTheMapShowsTheIdThatItGets)
{
    auto* survey = new PCC::SurveyOptController;
    Run(survey);
    Act(R"([["Key", 0]])");
    m_clock.Pass(5000);
    const auto getId = [survey] { return static_cast<PCC::SurveyController*>(survey)->GetSurveyModel()->GetPointId(); };
    // The id that the next prism is going to get.
    const StringC shown = getId();

    // Chooses the stored point as a tap on the map would. The new point is then given the very id
    // that the survey still shows, so the survey has to move on to another.
    m_model.m_CurrentPoint.m_iPointIndex = 0;
    m_model.m_CurrentPoint.m_pCloud = m_model.GetSurveyCloud();
    survey->StorePoint();
    OS::EventLoopC::Get().ProcessPending();
    Act(R"([["Enter", "#0", ")" + shown.ToUtf8() + R"("], ["Key", 0]])");
    EXPECT_NE(getId(), shown) << "another point has it now";
}

TEST_F(SurveyTest, TheMapFollowsPointsBesideTheReference)
{
    auto* const view = new PCC::SurveyOptController;
    Run(view);
    const auto measure = [&](const char* prism) {
        m_world.AimAt(prism);
        Act(R"([["Key", 0]])");
        m_clock.Pass(5000);
        // Draws the map at a fixed size before its window is read, so windows from different
        // measurements can be compared.
        view->GetGsv()->GetSvg(800, 600);
        return nlohmann::json::parse(view->GetGsv()->GetJson())["window"];
    };
    const auto first = measure("T1");
    EXPECT_NE(measure("T2"), first);
    // T2 lay outside the first window and made the map move. The zoom then stands for the user's
    // own view, which the following measurements may leave only for a point outside it.
    view->GetGsv()->Zoom(3.0, 600050, 5199950);
    const auto zoomed = measure("T1");
    EXPECT_NE(zoomed, first);
    EXPECT_EQ(measure("T2"), zoomed) << "all lie within what was shown: the user's view stays";
}

TEST_F(SurveyTest, OpenedWithoutTheCardItStoresOnceThatIsBack)
{
    // Renaming the job file stands in for the card that is taken out.
    const std::filesystem::path job = GetJob()->GetPath().ToUtf8();
    const std::filesystem::path away = job.string() + ".away";
    std::filesystem::rename(job, away);
    // Questions are answered only while the screen opens without the job.
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Run(new PCC::SurveyOptController);
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    std::filesystem::rename(away, job);
    Act(R"([["Key", 0]])");
    m_clock.Pass(5000);
    EXPECT_EQ(GetDeviations(), std::vector{3.0});
    EXPECT_EQ(CountRecords("TessellonSurvey"), 1U);

    // Here the file disappears between distance and storing. The failed attempt must keep the
    // measurement, as the second press of the store key has to succeed without measuring again.
    Act(R"([["Key", 1]])");
    m_clock.Pass(5000);
    std::filesystem::rename(job, away);
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Key", 2]])");
    EXPECT_FALSE(m_model.IsItemEmpty(AppModel::MI_DistDiff)) << "it can still be stored";
    std::filesystem::rename(away, job);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetDeviations().size(), 2U);
}

TEST_F(SurveyTest, AFailedDistanceShowsNoValues)
{
    Run(new PCC::SurveyOptController);
    Act(R"([["Key", 0]])");
    m_clock.Pass(5000);
    EXPECT_FALSE(m_model.IsItemEmpty(AppModel::MI_DistDiff)) << "the surveyor wants to read what he has stored";
    // Called only to start the count anew, so that the 1 below is the message of the failed
    // measurement.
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
    // Not even the station is in the job yet; after a first measurement the count includes it.
    EXPECT_EQ(CountPoints(), 0);
}

/// A floor that ends in the east.
struct TerraceT : PCC::PlaneHz {
    TerraceT()
    {
        AddPoint({0, 0, 400}, L"Terrace");
        Calculate();
        SetDrawer(std::make_shared<PCC::PlaneHzDrawer>());
    }
    ProjectionData Project(const PCC::Point& point) override
    {
        // From x = 600020 on it returns an empty projection. T1 at 600030 is therefore off the
        // terrace, while a rover at 600010 is on it.
        return point.x < 600020 ? PlaneHz::Project(point) : ProjectionData();
    }
};

TEST_F(SurveyTest, WhatCantBeComparedStaysInTheJobAloneAndSaysSo)
{
    // The point itself is still worth keeping, so it goes into the job, but neither into the cloud
    // nor into a result record.
    m_model.SetReference(new TerraceT, L"Terrace");
    Run(new PCC::SurveyOptController);
    Act(R"([["Key", 0]])");
    m_clock.Pass(5000);
    EXPECT_EQ(CountPoints(), 2) << "with the station";
    EXPECT_NE(TakeNotice().find("the reference does not reach it"), std::string::npos);

    // Without a setup the point has no coordinates at all. That is another reason, and the notice
    // has to name it instead of the reference.
    m_world.SetUpStation("");
    Act(R"([["Key", 0]])");
    m_clock.Pass(5000);
    EXPECT_EQ(CountPoints(), 3);
    EXPECT_NE(TakeNotice().find("coordinates"), std::string::npos);
    EXPECT_TRUE(m_model.IsItemEmpty(AppModel::MI_Easting));

    EXPECT_TRUE(GetDeviations().empty());
    EXPECT_EQ(CountRecords("TessellonSurvey"), 0U);
}

TEST_F(SurveyTest, OnlyStopStoresAveragedDistances)
{
    Run(new PCC::SurveyOptController);
    TPI::MeasDataC config;
    // The configuration is read first so that only the distance mode differs, and it counts once
    // Activate has succeeded.
    ASSERT_TRUE(config.Get() && config.SetEDMMode(SDI::OPTMeasDataC::EM_Averaging) && config.Activate());
    // Returns how many points the given keys add while an averaging measurement runs. After about
    // a second the first two keys read Stop and Clear; once it has ended the second reads Distance
    // again.
    const auto measureAnd = [this](const char* call) {
        const std::size_t before = GetDeviations().size();
        Act(R"([["Key", 0]])");
        m_clock.Pass(1050);
        EXPECT_EQ(GetKeyLabel(0), StringC(0, HT_Stop).ToUtf8());
        EXPECT_EQ(GetKeyLabel(1), StringC(0, HT_Clear).ToUtf8());
        std::string error;
        // The result is not checked, because Escape may be refused here although it ends the
        // measurement.
        GUI::ScreenC::Instance()->Act(call, error);
        m_clock.Pass(1000);
        EXPECT_EQ(GetKeyLabel(1), StringC(0, HT_Distance).ToUtf8());
        return GetDeviations().size() - before;
    };
    // Clear and Escape discard the average, and only Stop adds a point.
    EXPECT_EQ(measureAnd(R"([["Key", 1]])"), 0U);
    EXPECT_EQ(measureAnd(R"([["Escape"]])"), 0U);
    EXPECT_EQ(measureAnd(R"([["Key", 0]])"), 1U);
}

TEST_F(SurveyTest, APointAndItsDeviationAreStoredTogetherOrNotAtAll)
{
    UseDamagedJob();
    Run(new PCC::SurveyOptController);
    Act(R"([["Key", 0]])");
    m_clock.Pass(5000);
    // The result is refused, so the point must not stay in the job alone, nor may the cloud keep a
    // deviation that was not stored.
    EXPECT_TRUE(ODM::DbTechnicalPointC::Find(GetJob(), L"1").IsNull());
    EXPECT_TRUE(GetDeviations().empty());
    const std::string notice = TakeNotice();
    EXPECT_FALSE(notice.empty());
    EXPECT_EQ(notice.find("Deviation"), std::string::npos) << notice;

    // This name satisfies the trigger's condition, so from here on results are accepted.
    ODM::DbCodeGroupC::Create(GetJob(), L"repaired");
    Act(R"([["Key", 2]])");  // the measurement is still there
    EXPECT_FALSE(ODM::DbTechnicalPointC::Find(GetJob(), L"1").IsNull());
    EXPECT_EQ(GetDeviations(), std::vector{3.0});
    EXPECT_EQ(CountRecords("TessellonSurvey"), 1U);
}

TEST_F(SurveyTest, OffTheDesignNoValueOfThePlaceBeforeIsLeft)
{
    m_model.SetReference(new TerraceT, L"Terrace");
    m_world.PlaceRover(600010, 5200010, 402.25);
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
    Run(new PCC::SurveyGpsController);
    // Gives the receiver two seconds to update the model, then rounds to centimetres; -1.0 stands
    // for an empty item.
    const auto getShown = [this](int item) {
        double value = 0.0;
        m_clock.Pass(2000);
        return m_model.GetItemVal(item, value) ? std::round(value * 100) / 100 : -1.0;
    };
    EXPECT_EQ(getShown(AppModel::MI_DistDiff), 2.25);
    m_world.PlaceRover(600030, 5200010, 402.25);
    // The height above 400 is the same as before, but at 600030 there is no design below the
    // rover, so 2.25 must not linger.
    EXPECT_EQ(getShown(AppModel::MI_DistDiff), -1.0);
    EXPECT_EQ(getShown(AppModel::MI_ProjectedHeight), -1.0);
    EXPECT_EQ(getShown(AppModel::MI_Easting), 600030) << "where the surveyor stands is known";
    m_world.PlaceRover(600010, 5200010, 402.25);
    EXPECT_EQ(getShown(AppModel::MI_DistDiff), 2.25);
    // After this no position is left, and the easting has to go as well.
    m_world.SetSolution(0, 0, 0);
    EXPECT_EQ(getShown(AppModel::MI_DistDiff), -1.0);
    EXPECT_EQ(getShown(AppModel::MI_Easting), -1.0);
    // Drops earlier notices, so that the next one comes from the key.
    TakeNotice();
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeNotice(), "There is no GNSS position.");
}

TEST_F(SurveyTest, ChangesBetweenResultsAndMeasuring)
{
    SetComparedPoint();
    // The compared point makes the screen open with the results; its number of pages is kept to
    // recognise them later.
    Run(new PCC::SurveyOptController);
    EXPECT_EQ(GetScreen()["title"], GetText(PCC::T_PCC_RESULTS_COMP_TOK));
    const std::size_t pages = GetScreen()["tabs"].size();

    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetScreen()["title"], GetText(PCC::T_PCC_RESULTS_MEAS_TOK));
    EXPECT_GT(GetScreen()["tabs"].size(), pages);
    // Starts a distance and goes to the results before it is done. There the keys for distance and
    // storing must have no label.
    Act(R"([["Key", 1], ["Key", 3]])");  // back while it measures
    EXPECT_EQ(GetKeyLabel(0), StringC(0, 4980).ToUtf8());
    EXPECT_EQ(GetKeyLabel(1) + GetKeyLabel(2), "");
    Act(R"([["Key", 3]])");
    // Leaving a running measurement only stops it, leaving the measuring goes back to the results.
    Act(R"([["Key", 1]])");
    // Both presses count as refused because the application stays open, as the exit code of 0
    // confirms at the end. The first ends the measurement, the second the measuring.
    ActRefused(R"([["Escape"]])");
    EXPECT_EQ(GetScreen()["title"], GetText(PCC::T_PCC_RESULTS_MEAS_TOK));
    ActRefused(R"([["Escape"]])");
    EXPECT_EQ(GetScreen()["title"], GetText(PCC::T_PCC_RESULTS_COMP_TOK));
    EXPECT_EQ(GetScreen()["tabs"].size(), pages);
    EXPECT_EQ(m_iExitCode, 0);
}

TEST_F(SurveyTest, OnlyWhoMeasuresIsAskedAboutTheStation)
{
    m_world.SetUpStation("");
    SetComparedPoint();
    CountMessages();
    Run(new PCC::SurveyOptController);
    EXPECT_EQ(GetScreen()["title"], GetText(PCC::T_PCC_RESULTS_COMP_TOK));
    // Looking at results needs no station, so opening must not ask about it.
    EXPECT_EQ(CountMessages(), 0U);
    // Refused twice before it is accepted, to show that a No is not remembered and the question
    // comes again at each attempt.
    for (const int answer : {GUI::MessageDialogC::MBR_No, GUI::MessageDialogC::MBR_No, GUI::MessageDialogC::MBR_Yes}) {
        GUI::ScreenC::Instance()->AnswerNext(answer);
        Act(R"([["Key", 3]])");
        EXPECT_EQ(CountMessages(), 1U);
        EXPECT_EQ(GetScreen()["title"], GetText(answer == GUI::MessageDialogC::MBR_Yes ? PCC::T_PCC_RESULTS_MEAS_TOK
                                                                                       : PCC::T_PCC_RESULTS_COMP_TOK));
    }
}

TEST_F(SurveyTest, AReceiverStoresTheMeanOfAnOccupation)
{
    m_world.PlaceRover(600010, 5200010, 402.25);
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
    Run(new PCC::SurveyGpsController);
    m_clock.Pass(1000);
    Act(R"([["Key", 0]])");
    m_clock.Pass(3000);
    // Neither Escape nor the switch key may leave during an occupation; each gives the notice, and
    // the first key still offers to stop.
    for (const char* away : {R"([["Escape"]])", R"([["Key", 3]])"}) {
        std::string error;
        GUI::ScreenC::Instance()->Act(away, error);
        m_clock.Pass(0);
        EXPECT_EQ(TakeNotice(), GetText(PCC::I_PCC_OCCUPATION_RUNS_TOK));
        EXPECT_EQ(GetKeyLabel(0), StringC(0, 5206).ToUtf8()) << "to stop it";
    }
    EXPECT_TRUE(GetDeviations().empty()) << "still occupying";
    // The occupation ends with the first press, and after the second the mean is stored.
    Act(R"([["Key", 0], ["Key", 0]])");
    ASSERT_EQ(GetDeviations().size(), 1U);
    // Looser than the other comparisons, because a mean of receiver positions need not hit 402.25
    // exactly.
    EXPECT_NEAR(GetDeviations()[0], 2.25, 0.01);
    EXPECT_EQ(CountRecords("TessellonSurvey"), 1U);
}

TEST_F(SurveyTest, APickedPointBecomesAJobPoint)
{
    auto* cloud = new PCC::VectorPointCloud;
    // A point that is not chosen; if the index were ignored, this one would be stored and the
    // deviation would not be 0.5.
    cloud->AddPoint({1, 2, 3});
    cloud->AddPoint({600005, 5200006, 400.5});
    m_model.SetComparedCloud(cloud);
    m_model.SetSurveyCloud(new PCC::VectorPointCloud);
    m_model.m_CurrentPoint.m_iPointIndex = 1;
    m_model.m_CurrentPoint.m_pCloud = cloud;
    // The controller takes the projection from the model, so it is set here as the map would do:
    // 400.5 - 400 = 0.5.
    m_model.m_CurrentPoint.m_projection = m_model.GetReference()->Project(cloud->GetPoint(1));

    Run(new PCC::PointNewController(&m_model));
    Act(R"([["Key", 0]])");
    EXPECT_EQ(m_iExitCode, EC_KEY_CONT);
    EXPECT_EQ(GetDeviations(), std::vector{0.5});
    EXPECT_NEAR(m_model.GetSurveyCloud()->GetPoint(0).x, 600005, 1e-6);
    // A point picked from the results is filed in another container than the measured ones, which
    // go to "TessellonSurvey".
    EXPECT_EQ(CountRecords("TessellonResults"), 1U);
}

}  // namespace
