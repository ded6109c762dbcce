/*
 * Runs the Farwatch application against a simulated world and clock, and checks how the repeated
 * station setup on the ground prisms gets along with the repeated rounds on the wall. The fixture
 * stores both sets before the application starts; a test then changes the world, the sets or the
 * power, moves time on with Pass and reads the outcome from the station, the screens and the job.
 * StartMonitoring already uses 120 seconds of the first interval, so many waits subtract 120. A
 * successful setup shows as a new station name such as S1#001, while a failed or waiting one
 * leaves S1 in force.
 */
#include "ABL_JobManagementController.h"
#include "CPI_SystemArchive.h"
#include "FWT_AppConfigModel.h"
#include "FWT_Application.h"
#include "FWT_MeasModel.h"
#include "FWT_MonitoringMeasController.h"
#include "FWT_MonitoringModel.h"
#include "FWT_Office.h"
#include "FWT_ResectionModel.h"
#include "FWT_Targets.h"
#include "FWT_Texts.h"
#include "GUI_BaseCtrl.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbResectionResultAccessor.h"
#include "TPI_InstrumentSetup.h"
#include "TST_FullCard.h"
#include "TST_Screen.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int HOUR = 3600;
constexpr int ROUND = 600;
constexpr double ACCURACY =
    0.002;  // of a prism 50 m away: 0.3 mgon and 1 mm, seen from a station computed with the same

/// A wall with one prism, and three prisms on firm ground. The wall is measured every ten minutes, the station set up
/// every hour.
class FarwatchResection : public TST::ScreenTestC {
protected:
    FarwatchResection()
    {
        m_world.SetTimes(2.0, 0.5, 3.0);
        m_world.PlaceStation(1000.0, 2000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        // The first value is 0.3 mgon in radians. At the 50 m of W1 it shifts a point sideways by
        // about 0.24 mm, well inside ACCURACY.
        m_world.SetNoise(4.7e-6, 0.0005);
        SaveSets(true);
    }
    // Puts the prism into the world and the same place into the set, so that both agree at the
    // start. The world takes easting first, the target northing first; swapping them would still
    // compile.
    static void AddPosition(FWT::PositionSet& set, const char* name, double easting, double northing, double height)
    {
        SIM::WorldC::Get().PlacePrism(name, easting, northing, height);
        AddTarget(set, name, {northing, easting, height});
    }
    // Tests call this again to change the pauses. It also puts W1 and the ground prisms back where
    // they started, which undoes the prism part of MoveAll.
    static void SaveSets(bool pauses)
    {
        const auto wall = MakeMonitoringSet("Wall", ROUND);
        wall->SetSleepOn(pauses);
        AddPosition(*wall, "W1", 1050.0, 2000.0, 101.5);
        FWT::MonitoringModel().SaveSet(wall, FWT::DB_APPL_MONITORING_SET);
        // No interval is set here, so the tests that count in HOUR rest on the default of a new
        // ResectionSet.
        const auto ground = FWT::ResectionSet::Create();
        ground->SetName("Ground");
        AddPosition(*ground, "F1", 960.0, 2030.0, 104.0);
        AddPosition(*ground, "F2", 1010.0, 2060.0, 99.0);
        AddPosition(*ground, "F3", 985.0, 1945.0, 101.0);
        FWT::ResectionModel().SaveSet(ground, FWT::DB_APPL_RESECTION_SET);
    }
    // Each call makes a new application and replaces m_pApplication, so whatever a test took from
    // the old one must be fetched again after a restart.
    void Start() { m_pApplication = ScreenTestC::Start(new FWT::Application, FWT::AT_AppId); }
    /// The settings of the station setup are stored, and the wall is measured.
    void StartMonitoring()
    {
        Start();
        MonitorFromMenu();
    }
    // The first two steps deal with the station setup and end on the main menu, the other three
    // start the wall. Tests that need other steps between Start and monitoring call this directly.
    void MonitorFromMenu()
    {
        Act(R"([["Toggle", 2], ["Key", 0]])");
        Act(R"([["Key", 0]])");
        EXPECT_EQ(GetTitle(), "Farwatch");
        Act(R"([["Toggle", 1], ["Key", 0]])");
        Act(R"([["Key", 0]])");
        Act(R"([["Key", 0]])");
        Pass(120);
    }
    /// The tripod sinks, leans over and turns; the wall moves by a centimetre.
    void MoveAll()
    {
        // The station goes 22 mm east, 15 mm south and 6 mm down. Against the old station
        // coordinates W1 therefore seems to go 10 - 22 = -12 mm in easting, though it really went
        // +10 mm.
        m_world.PlaceStation(1000.022, 1999.985, 99.994, 1.5, 2e-4);
        m_world.PlacePrism("W1", 1050.010, 2000.0, 101.5);
    }
    void Pass(int seconds) { m_clock.Pass(seconds * 1000); }
    double GetMoved(int item) const
    {
        // An item that the model does not fill stays UNDEFINED instead of being an uninitialised
        // number.
        double value = GMP::UNDEFINED;
        m_pApplication->GetSurvey()->GetMeasModel()->GetItemVal(item, value);
        return value;
    }
    void ExpectTrueMove() const
    {
        EXPECT_NEAR(GetMoved(FWT::MeasModel::MI_DeltaX), 0.010, ACCURACY);
        EXPECT_NEAR(GetMoved(FWT::MeasModel::MI_DeltaY), 0.0, ACCURACY);
        EXPECT_NEAR(GetMoved(FWT::MeasModel::MI_DeltaZ), 0.0, ACCURACY);
    }
    static StringC GetStationId()
    {
        TPI::InstrumentSetupC setup;
        setup.Get();
        return setup.GetStationId();
    }

    /// As the results know it.
    static StringC GetStationOfLastMeasurement()
    {
        // Keeps the point that the query gives last, so it relies on the points coming in the
        // order of measuring. W1 must be in the job and have been measured at least once.
        ODM::DbTechnicalPointRefC last;
        for (auto point = ODM::DbAbstractPointC::Find(GetJob(), "W1")->GetTechnicalPoints().Query(); !point.IsAtEnd();
             point.Next()) {
            last = point.Get();
        }
        return last->GetMeasurement()->GetSetup()->GetStationPoint()->GetName();
    }

    FWT::Application* m_pApplication = nullptr;
};

// Runs once with the pauses between rounds and once without. Both runs share one job, so the
// second has to restore the world and the station itself.
TEST_F(FarwatchResection, AfterASetupTheMovementsAreThoseOfTheWall)
{
    for (const bool pauses : {true, false}) {
        SCOPED_TRACE(pauses);
        SaveSets(pauses);
        m_world.PlaceStation(1000.0, 2000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        StartMonitoring();
        MoveAll();
        Pass(ROUND);
        // The error expected here is the 22 mm of the station, hence a bound of 15 mm. W1 lies due
        // east of the station, so a small turn shows in northing and hardly disturbs this value.
        EXPECT_GT(std::abs(GetMoved(FWT::MeasModel::MI_DeltaX) - 0.010), 0.015) << "the station has moved as well";
        Pass(HOUR);
        // The run with pauses comes first and takes #001; the job still holds that station when
        // the second run sets up its own.
        EXPECT_EQ(GetStationId(), pauses ? "S1#001" : "S1#002");
        ExpectTrueMove();
        EXPECT_EQ(GetStationOfLastMeasurement(), GetStationId());
        EXPECT_NE(m_pApplication->GetSurvey()->GetState(), FWT::MeasController::S_Stopped);
        End();
    }
}

TEST_F(FarwatchResection, ABadSetupLeavesTheStationAndMonitoringGoesOn)
{
    struct CaseT {
        const char* m_szWhat;
        // A plain function pointer, so the lambdas below cannot capture the fixture and reach the
        // world through SIM::WorldC::Get().
        void (*m_pHappens)();
    };
    // The cases build on each other: F2 is still hidden when F1 and F3 follow, and the last case
    // shows all three again before it moves F2 by about 18 cm. Their order matters.
    const CaseT cases[] = {
        {"one of three prisms is hidden", [] { SIM::WorldC::Get().HidePrism("F2"); }},
        {"all are hidden",
         [] {
             SIM::WorldC::Get().HidePrism("F1");
             SIM::WorldC::Get().HidePrism("F3");
         }},
        {"one stands elsewhere",
         [] {
             for (const char* name : {"F1", "F2", "F3"}) {
                 SIM::WorldC::Get().HidePrism(name, false);
             }
             SIM::WorldC::Get().PlacePrism("F2", 1010.15, 2060.1, 99.0);
         }},
    };
    StartMonitoring();
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szWhat);
        c.m_pHappens();
        const unsigned rounds = m_pApplication->GetSurvey()->GetMeasModel()->GetPositionSet()->GetSetCount();
        Pass(HOUR);
        EXPECT_EQ(GetStationId(), "S1");
        Act(R"([["Tab", 2]])");
        EXPECT_TRUE(GetText(5).ends_with("(the last one failed)")) << GetText(5);
        // An hour holds 3600 / 600 = 6 rounds, and the failed setup must not cost one of them.
        EXPECT_EQ(m_pApplication->GetSurvey()->GetMeasModel()->GetPositionSet()->GetSetCount(), rounds + HOUR / ROUND);
    }
    End(EC_KEY_QUIT);  // the power goes
    // The note on the failed setup has to outlive the restart; the 30 seconds are too short for
    // another setup to fall due and write it anew.
    Start();
    Pass(30);
    Act(R"([["Tab", 2]])");
    EXPECT_TRUE(GetText(5).ends_with("(the last one failed)")) << GetText(5);
}

TEST_F(FarwatchResection, BehindASetupThePageHasWhatWasMeasuredLastAsFarAsItIsStillTrue)
{
    // Not a multiple of ROUND, so that setups and rounds fall apart: rounds near 600, 1200 and
    // 1800 seconds, setups near 1000 and 2000. That leaves time to read the page after a setup and
    // before the next round.
    constexpr int setupInterval = 1000;
    const auto wall = MakeMonitoringSet("Wall", ROUND);
    wall->SetSleepOn(true);
    AddPosition(*wall, "W1", 1050.0, 2000.0, 101.5);
    AddPosition(*wall, "W2", 1040.0, 2030.0, 101.5);
    FWT::MonitoringModel().SaveSet(wall, FWT::DB_APPL_MONITORING_SET);
    FWT::ResectionModel ground;
    ground.Load("Ground", ground.GetAppId());
    ground.GetResectionSet()->SetInterval(setupInterval);
    ground.UpdateSet();
    const auto read = [](int first, int last) {
        std::vector<std::string> texts;
        for (int line = first; line <= last; ++line) {
            texts.push_back(GetText("#" + std::to_string(line)));
        }
        return texts;
    };
    StartMonitoring();
    Act(R"([["Tab", 0]])");
    Pass(ROUND);
    const auto measured = read(0, 7);
    // Without this, the later comparison could succeed on lines that were empty all along.
    EXPECT_EQ(std::ranges::count(measured, ""), 0);

    m_world.PlacePrism("F2", 1010.15, 2060.1, 99.0);
    // Goes from 720 to 1120 seconds, past the setup at 1000, which fails because F2 is displaced.
    Pass(setupInterval - ROUND);
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetStationId(), "S1");
    EXPECT_EQ(read(0, 7), measured) << "the station is the same";

    m_world.PlacePrism("F2", 1010.0, 2060.0, 99.0);
    // Ends at 1920 seconds, behind the round at 1800 and before the setup at 2000. The next 200
    // seconds contain that setup but no round, so a change on the page can come from the setup
    // alone.
    Pass(setupInterval - 200);
    Act(R"([["Tab", 0]])");
    const auto place = read(0, 3);
    Pass(200);
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetStationId(), "S1#001");
    EXPECT_EQ(read(0, 3), place);
    // Four empty strings: these lines have to be blank until the next round, while the place in
    // the first four lines still holds.
    EXPECT_EQ(read(4, 7), std::vector<std::string>(4)) << "angles and distances from a station that is gone";

    Act(R"([["Key", 1]])");
    Pass(1);
    EXPECT_NE(GetText("#0"), place[0]);
    EXPECT_TRUE(GetText("#1").empty() || GetCtrl("#1")["state"] == int(GUI::CS_Disabled)) << "that of the other prism";
}

// Storing the ground points gives the setup something more to write while the card is full.
// Station and movements must be right all the same.
TEST_F(FarwatchResection, TheStationCountsThoughTheCardIsFull)
{
    FWT::ResectionModel ground;
    ground.Load("Ground", ground.GetAppId());
    ground.GetSet()->SetStoreMeasPoint(true);
    ground.UpdateSet();
    StartMonitoring();
    MoveAll();
    {
        // The card is full as long as this object lives. The round after the block can be stored
        // again and must refer to the station that was set up meanwhile.
        const TST::FullCardC card(0);
        Pass(HOUR + ROUND);
        EXPECT_EQ(GetStationId(), "S1#001");
        ExpectTrueMove();
    }
    Pass(ROUND);
    EXPECT_EQ(GetStationOfLastMeasurement(), "S1#001");
}

TEST_F(FarwatchResection, ASetupThatSomebodyPausedGoesOnWithTheNextOne)
{
    StartMonitoring();
    // 120 + 3485 = 3605 seconds, so the setup has been running for five seconds and is still at
    // its first prism.
    Pass(HOUR - 120 + 5);
    ASSERT_EQ(GetTitle(), "Point 1 of 3, Station setup");
    Act(R"([["Key", 1]])");
    // Ends at 7145 seconds, just before the second setup is due at 7200. The pause must have held
    // until then; the 180 seconds after it bring the setup.
    Pass(HOUR - 60);
    EXPECT_EQ(GetStationId(), "S1");
    Pass(180);
    EXPECT_EQ(GetStationId(), "S1#001");
    EXPECT_TRUE(GetTitle().starts_with("Next round at ")) << GetTitle();
}

TEST_F(FarwatchResection, APausedSetupGoesOnWithoutAWordOnTheStationThatItReplaces)
{
    StartMonitoring();
    Pass(HOUR - 120 + 5);
    TPI::InstrumentSetupC station;
    station.Get();
    // Puts the current station in doubt while the setup is under way. The first key press below
    // pauses the setup and the second resumes it; a question about the old station would hold it
    // up, with nobody there to answer.
    station.SetInDoubt();
    station.PutInForce();
    Act(R"([["Key", 1]])");
    Act(R"([["Key", 1]])");
    Pass(120);
    EXPECT_EQ(GetStationId(), "S1#001");
}

TEST_F(FarwatchResection, TheTimerGoesOnAfterThePowerWasGone)
{
    StartMonitoring();
    Pass(HOUR / 2);
    End(EC_KEY_QUIT);
    MoveAll();
    Start();
    // Reaches 4440 seconds in all. A timer that began anew at the restart would be due only at
    // 1920 + 3600 = 5520, so the new station proves that the old one was kept.
    Pass(HOUR / 2 + ROUND + 120);
    EXPECT_EQ(GetStationId(), "S1#001");
    ExpectTrueMove();
}

// After a regular end the application does not go on by itself, so the keys start monitoring
// again. None of them opens the station setup, yet its repetition has to run.
TEST_F(FarwatchResection, TheRepetitionComesWithMonitoring)
{
    StartMonitoring();
    End();
    Start();
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    Pass(HOUR + ROUND);
    EXPECT_EQ(GetStationId(), "S1#001");
}

TEST_F(FarwatchResection, AStationKeepsThePointsThatItStandsOn)
{
    FWT::ResectionModel ground;
    ground.Load("Ground", ground.GetAppId());
    for (const FWT::PositionPtrT& position : *ground.GetSet()->GetCollection()) {
        position->m_refPR->GetTechnicalPoint()->SetApplication(ground.GetApplicationRef());  // copies of measured ones
    }
    StartMonitoring();
    Pass(HOUR);
    End();
    ground.DeleteSet("Ground", ground.GetAppId());
    // Shows that deleting the set really removed its point; otherwise the check of the sources
    // below would prove nothing.
    EXPECT_TRUE(ODM::DbTechnicalPointC::Find(GetJob(), "F1", SDI::PositionC::CCF_Control).IsNull());
    const auto setup = ODM::DbApplicationC::Find(GetJob(), "TM_Setup");
    ASSERT_FALSE(setup.IsNull());
    const ODM::DbResectionResultAccessorC results(setup->GetGenericResult());
    for (int slot = 1; slot <= 3; ++slot) {
        EXPECT_TRUE(results.GetTargetSource(slot).IsInDB()) << slot;
    }
}

// In plan, two prisms give two directions and two distances, and easting, northing, orientation
// and scale use up all four. No contradiction would be left to reveal a prism that moved.
TEST_F(FarwatchResection, TwoPrismsGiveNoScaleThatWouldHideAMovement)
{
    FWT::ResectionModel ground;
    ground.Load("Ground", ground.GetAppId());
    ground.GetResectionSet()->SetMinReflectors(2);
    ground.GetResectionSet()->SetCalcScale(true);
    ground.UpdateSet();
    m_world.HidePrism("F3");
    StartMonitoring();
    // F2 lies 50 m east and 30 m north of F1, so this carries it along their line by exactly one
    // percent. A scale of 1.01 would absorb that in plan, which makes it the hardest case to
    // notice.
    m_world.Carry("F2", 0.5, 0.3, 0.0);
    Pass(HOUR + ROUND);
    EXPECT_EQ(GetStationId(), "S1");
}

// Cuts the power at three stages of a setup and expects it to be done within two minutes of the
// restart, not an hour later.
TEST_F(FarwatchResection, ASetupThatThePowerCutIsMadeUpFor)
{
    int setups = 0;
    for (const int secondsBehindItsTime : {1, 8, 20}) {  // due; at the first prism; at the last
        SCOPED_TRACE(secondsBehindItsTime);
        m_world.SetUpStation("S1");
        StartMonitoring();
        Pass(HOUR - 120 + secondsBehindItsTime);
        ASSERT_EQ(GetStationId(), "S1");
        End(EC_KEY_QUIT);
        Start();
        Pass(120);
        // The numbers run on over the passes because the job keeps the earlier stations: S1#001,
        // S1#002, S1#003.
        StringC id;
        id.Format("S1#%03d", ++setups);
        EXPECT_EQ(GetStationId(), id);
        End();
    }
}

TEST_F(FarwatchResection, WhatTheOfficeMissedDoesNotBringTheSetupBetweenTheSurveyAndItsStart)
{
    OfficeC office;  // its line is open, but it never answers
    FWT::AppConfigModel config;
    config.Load();
    config.SetRemoteControl(true);
    config.Store();
    Start();
    Act(R"([["Escape"]])");
    MonitorFromMenu();
    // 120 + 2882 = 3002 seconds, two seconds into a round. The power goes in the middle of the
    // survey, as the check of the state confirms.
    Pass(HOUR - ROUND - 120 + 2);
    ASSERT_EQ(m_pApplication->GetSurvey()->GetState(), FWT::MeasController::S_Measuring);
    End(EC_KEY_QUIT);
    // The hour passes with no application running, so the setup due at 3600 seconds is overdue at
    // the restart, together with the interrupted round.
    Pass(HOUR);
    Start();
    Pass(180);
    EXPECT_EQ(GetStationId(), "S1#001");
    const unsigned rounds = m_pApplication->GetSurvey()->GetMeasModel()->GetPositionSet()->GetSetCount();
    Pass(ROUND);
    EXPECT_EQ(m_pApplication->GetSurvey()->GetMeasModel()->GetPositionSet()->GetSetCount(), rounds + 1);
}

TEST_F(FarwatchResection, TheMenuCountsDownToTheNextSetupAndBeginsIt)
{
    Start();
    EXPECT_EQ(GetText(6), "hidden");
    Act(R"([["Toggle", 2], ["Key", 0]])");
    Act(R"([["Key", 0]])");
    Pass(60);
    EXPECT_EQ(GetText(6), "0:59:00");
    Pass(HOUR);
    EXPECT_EQ(GetStationId(), "S1#001");
    EXPECT_EQ(GetTitle(), "Farwatch");
}

TEST_F(FarwatchResection, TheMenuCountsOnAfterThePowerWasGone)
{
    Start();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    Act(R"([["Key", 0]])");
    // Keeps a copy of the session from before the end and stores it again afterwards, because End
    // changes the archive in a way that a real power cut could not.
    CPI::SystemArchiveC session(FWT::AT_AppId, 1);
    ASSERT_TRUE(session.Load());
    End(EC_KEY_QUIT);
    ASSERT_TRUE(session.Store()) << "nobody ended it";
    Start();
    Pass(60);
    EXPECT_EQ(GetText(6), "0:59:00");
}

TEST_F(FarwatchResection, ASetupWaitsUntilTheStationIsFree)
{
    Start();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 6]])");  // the settings
    // The setup falls due while the settings are open and must not start over them. It follows
    // within a minute of leaving them.
    Pass(HOUR + 60);
    EXPECT_EQ(GetStationId(), "S1");
    Act(R"([["Escape"]])");
    Pass(60);
    EXPECT_EQ(GetStationId(), "S1#001");
    EXPECT_EQ(GetTitle(), "Farwatch");
}

TEST_F(FarwatchResection, ASetupWaitsWhileTheRestartIsAnnounced)
{
    constexpr int untilRestart = 3 * HOUR;
    FWT::AppConfigModel config;
    config.Load();
    config.SetRebootEveryHours(3);
    config.Store();
    FWT::MonitoringModel wall;
    wall.Load("Wall", wall.GetAppId());
    // Rounds of 600 seconds would meet the restart at 10800 = 18 * 600. With 700 the nearest ones
    // are at 10500 and 11200.
    std::dynamic_pointer_cast<FWT::MonitoringSet>(wall.GetSet())->SetSleepSeconds(700);  // not at the restart
    wall.UpdateSet();
    FWT::ResectionModel ground;
    ground.Load("Ground", ground.GetAppId());
    ground.GetResectionSet()->SetInterval(untilRestart + 15);
    ground.UpdateSet();
    int resets = 0;
    ABL::JobManagementControllerC::SetReset([&resets] { ++resets; });
    StartMonitoring();
    int screenBelowMessage = 0;  // ten seconds after the setup fell due
    // Set at 120 seconds, it fires at 10825, ten seconds after the setup fell due at 10815. The
    // wait below covers that moment, so the locals it refers to still exist.
    OS::EventLoopC::Get().StartTimer((untilRestart - 120 + 25) * 1000, 0, [&] {
        screenBelowMessage = GetScreen()["message"].is_null() ? 0 : m_pApplication->GetActiveControllerID();
    });
    Pass(untilRestart);
    EXPECT_EQ(screenBelowMessage, FWT::Application::CTL_MonitoringMeas);
    EXPECT_EQ(resets, 1);
    EXPECT_EQ(GetStationId(), "S1");
    // Leads from 10920 to 11620 seconds, over the round at 11200, behind which the setup is made
    // up for.
    Pass(700);
    EXPECT_EQ(GetStationId(), "S1#001") << "made up for behind the next round";
    // The handler holds a reference to the local counter and must be gone before the test returns.
    ABL::JobManagementControllerC::SetReset({});
}

TEST_F(FarwatchResection, TheSurveyorAcceptsWhatHeAskedFor)
{
    Start();
    MoveAll();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    Act(R"([["Key", 3]])");
    Pass(60);
    EXPECT_EQ(GetTitle(), "Resection results");
    EXPECT_NEAR(GetCtrl(2)["value"], 1999.985, 0.001);
    EXPECT_EQ(GetStationId(), "S1");
    // The answers are lined up before the key press, since the messages open while Act is still
    // running.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetStationId(), "S1#001");
    EXPECT_EQ(GetTitle(), "Farwatch");
}

// A setup that the surveyor asked for ends at its results and sets nothing by itself, even when a
// pause stretched it over an hour.
TEST_F(FarwatchResection, TheSurveyorSeesTheResultHoweverLongItTook)
{
    Start();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    Act(R"([["Key", 3]])");
    Pass(2);
    Act(R"([["Key", 1]])");  // a pause, which ends with the next setup
    Pass(HOUR + 60);
    EXPECT_EQ(GetTitle(), "Resection results");
    EXPECT_EQ(GetStationId(), "S1");
}

// Leaves the results open in one pass and the question about them in the other. The next
// repetition must clear either away and set the station without an answer.
TEST_F(FarwatchResection, ResultsThatNobodyLooksAtDoNotStopTheRepetition)
{
    GUI::ScreenC::Instance()->SetMessageOpened({});  // the question stays open for an hour
    for (const char* left : {"[]", R"([["Key", 0]])"}) {  // the results, or the question whether to set them
        SCOPED_TRACE(left);
        m_world.SetUpStation("S1");
        Start();
        MoveAll();
        Act(R"([["Toggle", 2], ["Key", 0]])");
        Act(R"([["Key", 3]])");
        Pass(60);
        // A height typed in but not accepted. The repeated setup has to use the 1.5 m in force,
        // which is checked below.
        Act(R"([["Tab", 1], ["Enter", 7, "1.75"]])");
        Act(left);
        Pass(HOUR + 60);
        EXPECT_NE(GetStationId(), "S1");
        TPI::InstrumentSetupC setup;
        setup.Get();
        EXPECT_NEAR(setup.GetStationPosition().GetNorthing(), 1999.985, 0.001);
        EXPECT_NEAR(setup.GetInstrumentHeight(), 1.5, 1e-6);
        EXPECT_EQ(GetTitle(), "Farwatch");
        End();
    }
}

TEST_F(FarwatchResection, WithoutAnyStationTheSurveyorReadsWhatComesFirst)
{
    Start();
    m_world.SetUpStation("");
    Act(R"([["Toggle", 2], ["Key", 0]])");
    Act(R"([["Key", 3]])");
    Pass(1);
    EXPECT_EQ(GetScreen()["info"], "The instrument has no station. Set it up with Placewise first.");
    EXPECT_EQ(GetTitle(), "Farwatch");
}

TEST_F(FarwatchResection, ALevelThatIsLeftOpenKeepsNobodyFromMeasuring)
{
    constexpr std::pair<int, int> cases[] = {
        // where the instrument leans, and since when
        {FWT::Application::CTL_ResectionMeas, HOUR - 60},
        {FWT::Application::CTL_MonitoringMeas, HOUR - ROUND - 60},  // and the setup falls due under the open level
    };
    for (const auto& [screen, second] : cases) {
        SCOPED_TRACE(screen);
        StartMonitoring();
        // StartMonitoring used 120 seconds, so the instrument leans from 3540 or 2940 seconds on,
        // a minute before the setup at 3600 or the round at 3000.
        Pass(second - 120);
        m_world.SetTilt(0.002, 0.0);
        bool isLevelOpen = false;
        // Looks once a second for the message on the expected screen and presses its key a single
        // time; the flag keeps later ticks from pressing again on the open level.
        const int visitor = OS::EventLoopC::Get().StartTimer(1000, 1000, [&, screen = screen] {
            if (!isLevelOpen && m_pApplication->GetActiveControllerID() == screen &&
                !GetScreen()["message"].is_null()) {
                isLevelOpen = true;
                Act(R"([["Key", 0]])");
            }
        });
        Pass(HOUR - second + 120);
        // The timer refers to locals of this pass, so it has to stop before they go out of scope.
        OS::EventLoopC::Get().StopTimer(visitor);
        EXPECT_TRUE(isLevelOpen);
        m_world.SetTilt(0.0, 0.0);
        Pass(2 * ROUND);
        const auto set = m_pApplication->GetSurvey()->GetMeasModel()->GetPositionSet();
        const unsigned rounds = set->GetSetCount();
        Pass(ROUND);
        EXPECT_EQ(set->GetSetCount(), rounds + 1);
        End();
    }
}

TEST_F(FarwatchResection, TheSurveyorMayLeaveTheStationAsItIs)
{
    Start();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    Act(R"([["Key", 3]])");
    Pass(60);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetStationId(), "S1");
    EXPECT_EQ(GetTitle(), "Station setup settings");
}

}  // namespace
