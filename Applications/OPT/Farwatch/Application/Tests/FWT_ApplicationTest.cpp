/*
 * Runs the whole application against a simulated instrument and clock, and checks what the
 * surveyor sees on the screen. The fixture stores a set with one prism, Wall, in the job; the
 * tests start it by keys, let time pass, and cut the power by quitting and starting again on the
 * same archive. Most look at what comes back after that: the question, the paused or running
 * state, the rounds and the movements. Others cover the periodic restart of the instrument, the
 * clock offset of a run and the settings. Messages pile up until they are taken, so a test takes
 * the old ones before it checks for new ones.
 */
#include "ABL_JobManagementController.h"
#include "FWT_AppConfigModel.h"
#include "FWT_Application.h"
#include "FWT_MeasModel.h"
#include "FWT_MonitoringMeasController.h"
#include "FWT_MonitoringModel.h"
#include "FWT_SessionGuard.h"
#include "FWT_Targets.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUI_BaseCtrl.h"
#include "GUI_GeospatialViewCtrl.h"
#include "OS_Clock.h"
#include "OS_EventLoop.h"
#include "TST_Screen.h"

#include <algorithm>
#include <filesystem>

namespace {

namespace fs = std::filesystem;
using FWT::SessionGuard;

constexpr unsigned RESTORE = 8002;
constexpr unsigned WARNING = 8022;
constexpr int HOUR = 3600;

class FarwatchApplication : public TST::ScreenTestC {
protected:
    FarwatchApplication()
    {
        m_world.SetTimes(2.0, 0.5, 3.0);
        m_world.PlaceStation(1000.0, 2000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        m_world.PlacePrism("P1", 1050.0, 2000.0, 101.5);
        // The interval is 600 seconds, which the waiting times in the tests are built on.
        const auto set = MakeMonitoringSet("Wall", 600);
        // The target has its northing first, while PlacePrism takes the easting first. Both mean
        // easting 1050 and northing 2000.
        AddTarget(*set, "P1", {2000.0, 1050.0, 101.5});
        FWT::MonitoringModel().SaveSet(set, FWT::DB_APPL_MONITORING_SET);
        ABL::JobManagementControllerC::SetReset([this] { ++m_iResets; });
    }
    // The hook holds this fixture, so it has to go before the fixture does.
    ~FarwatchApplication() override { ABL::JobManagementControllerC::SetReset({}); }

    void Start() { m_pApplication = ScreenTestC::Start(new FWT::Application, FWT::AT_AppId); }
    static void StartFirstSet()
    {
        Act(R"([["Key", 0]])");  // to the sets,
        Act(R"([["Key", 0]])");  // with the first one to the survey,
        Act(R"([["Key", 0]])");  // which starts
    }
    void StartMeasuring()
    {
        Start();
        StartFirstSet();
        // Long enough for the first round to end; the survey then waits for the next.
        Pass(60);
    }
    fs::path FindFile(const std::string& name) const
    {
        for (const auto& entry : fs::recursive_directory_iterator(m_folder.GetPath())) {
            if (entry.path().filename() == name) {
                return entry.path();
            }
        }
        return {};
    }
    /// The power goes while the archive says what it says.
    void CutPower()
    {
        // Quitting by this code skips the question and leaves the session on record, unlike an
        // Escape confirmed with Yes.
        End(EC_KEY_QUIT);
        m_pApplication = nullptr;
    }
    void Pass(int seconds) { m_clock.Pass(seconds * 1000); }
    // Needs a survey, so a test that restarts should first assert that there is one.
    unsigned GetRounds() const { return m_pApplication->GetSurvey()->GetMeasModel()->GetPositionSet()->GetSetCount(); }
    int GetState() const { return m_pApplication->GetSurvey()->GetState(); }

    FWT::Application* m_pApplication = nullptr;
    int m_iResets = 0;
};

TEST_F(FarwatchApplication, LeadsFromTheMenuToTheSurveyAndBack)
{
    Start();
    EXPECT_EQ(GetTitle(), "Farwatch");
    EXPECT_EQ(GetKeys(), "Continue Settings");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Sets");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetKeys(), "Start");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Point 1 of 1, round 1");
    Pass(60);
    EXPECT_TRUE(GetTitle().starts_with("Next round at ")) << GetTitle();
    Act(R"([["Tab", 2]])");
    EXPECT_EQ(GetText(1), "Wall");
    // One round is complete, and the page already shows the number of the next.
    EXPECT_EQ(GetText(2), "2");
    EXPECT_NE(GetText(4), "");
    Act(R"([["Tab", 4]])");
    EXPECT_EQ(GetCtrl("#0")["rows"][0]["cells"][0], "P1") << "how far each has moved";
    // The answer has to be laid ready first, because the key brings up the question at once.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Sets");
    // A 0 here means that no further round is planned, so a restart would find nothing to take up.
    EXPECT_EQ(SessionGuard::Instance()->GetMonitoringWakeUp(), 0.0);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Farwatch");
    EXPECT_EQ(GetKeys(), "Continue Settings");
}

TEST_F(FarwatchApplication, AKeyThatTheSurveyDoesNotShowLeavesItAlone)
{
    StartMeasuring();
    ActRefused(R"([["Key", 6]])");  // the settings are the menu's
    EXPECT_TRUE(GetTitle().starts_with("Next round at ")) << GetTitle();
}

TEST_F(FarwatchApplication, AfterACleanEndNobodyIsAsked)
{
    StartMeasuring();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    // Three steps back: out of the survey, with the Yes from above, out of the sets, and out of
    // the menu.
    Act(R"([["Escape"]])");
    Act(R"([["Escape"]])");
    Act(R"([["Escape"]])");
    TakeMessages();
    Start();
    Pass(60);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>());
    EXPECT_EQ(GetTitle(), "Farwatch");
}

TEST_F(FarwatchApplication, APausedRunComesBackPausedAndMeasuresWhenItIsDue)
{
    FWT::MonitoringModel wall;
    wall.Load("Wall", wall.GetAppId());
    const auto set = std::dynamic_pointer_cast<FWT::MonitoringSet>(wall.GetSet());
    set->SetUseBlander(true);
    set->SetBlander(0.02F);
    wall.UpdateSet();
    // Moved by 0.03 with a limit of 0.02, so the first round already finds the point beyond it.
    m_world.Carry("P1", 0.03, 0.0, 0.0);
    StartMeasuring();
    CutPower();
    Start();
    // More than the 10 seconds of the question, which is left unanswered and so counts as consent.
    Pass(30);
    EXPECT_EQ(TakeMessages().front(), RESTORE);
    ASSERT_NE(m_pApplication->GetSurvey(), nullptr);
    EXPECT_EQ(GetState(), FWT::MeasurementEngineI::S_Paused);
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText("#1"), "1050.030") << "as before the restart";
    Act(R"([["Tab", 2]])");
    EXPECT_EQ(GetText(2), "2") << "the next round";
    Act(R"([["Tab", 3]])");
    EXPECT_EQ(GetText("#0"), "P1");
    EXPECT_EQ(GetText("#1"), "0.030");
    EXPECT_TRUE(GetCtrl("#1").value("beyond", false)) << "it was warned of";
    Act(R"([["Tab", 4]])");
    EXPECT_EQ(GetCtrl("#0")["rows"][0]["cells"][1], "0.030 m");
    // Since the start 60 + 30 + 600 = 690 seconds have gone by: the round at 600 is done, the one
    // at 1200 is not yet due.
    Pass(600);
    EXPECT_EQ(GetRounds(), 2U);
}

TEST_F(FarwatchApplication, APrismThatIsGoneIsToldFromOneThatStandsStill)
{
    const auto expectGone = [](const char* when) {
        Act(R"([["Tab", 4]])");
        const auto cells = GetCtrl("#0")["rows"][0]["cells"];
        EXPECT_TRUE(std::string(cells[4]).ends_with(", not measured since")) << when << cells;
        Act(R"([["Tab", 1]])");
        const std::string map = GUI::ScreenC::Instance()->GetMap("#0")->GetSvg(800, 600);
        EXPECT_NE(map.find("P1"), map.npos) << when;
        // A movement of 0.0 beside the name would make a lost prism look like one that stands
        // still.
        EXPECT_EQ(map.find("P1  0.0"), map.npos) << when;
    };
    StartMeasuring();
    // Hidden after its first round, so there is an old measurement that could be mistaken for a
    // new one.
    m_world.HidePrism("P1");
    Pass(900);
    expectGone("a round later");
    CutPower();
    Start();
    Pass(30);
    expectGone("after a restart");
}

TEST_F(FarwatchApplication, ARunThatComesBackPausedShowsWhatItMeasuredAndHasBegunNoRound)
{
    m_world.PlacePrism("P2", 1000.0, 2050.0, 101.5);
    // Saved under the same name with two targets, so that a run that comes back could wrongly move
    // on to the second point.
    const auto set = MakeMonitoringSet("Wall", 600);
    AddTarget(*set, "P1", {2000.0, 1050.0, 101.5});
    AddTarget(*set, "P2", {2050.0, 1000.0, 101.5});
    FWT::MonitoringModel().SaveSet(set, FWT::DB_APPL_MONITORING_SET);
    StartMeasuring();
    // Taken before the power goes, to compare the screen after the restart with it.
    const std::string keys = GetKeys();
    const std::string point = GetText("#0");
    const std::string easting = GetText("#1");
    EXPECT_EQ(GetCtrl("#1")["state"], int(GUI::CS_FocusUnable)) << "not in grey: it is this point's";
    CutPower();
    Start();
    Pass(30);
    EXPECT_EQ(GetKeys(), keys) << "nothing can be skipped";
    EXPECT_EQ(GetText("#0"), point);
    EXPECT_EQ(GetText("#1"), easting);

    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText("#0"), point) << "whose easting still stands there";
    EXPECT_EQ(GetText("#1"), easting);
}

TEST_F(FarwatchApplication, ARunWithoutPausesGoesOnThoughTheInstrumentWasAwayWhenThePowerWent)
{
    FWT::MonitoringModel wall;
    wall.Load("Wall", wall.GetAppId());
    // Without sleep the rounds follow each other directly and do not wait for the interval.
    std::dynamic_pointer_cast<FWT::MonitoringSet>(wall.GetSet())->SetSleepOn(false);
    wall.UpdateSet();
    StartMeasuring();
    // The instrument is missing when the power goes, and back before the application starts. That
    // must not be taken for a pause by the surveyor.
    m_world.Connect(SIM::SE_Opt, false);
    Pass(40);
    CutPower();
    m_world.Connect(SIM::SE_Opt);
    Start();
    Pass(180);
    ASSERT_NE(m_pApplication->GetSurvey(), nullptr);
    // With the interval of 600 seconds there could be no more than one or two rounds by now.
    EXPECT_GT(GetRounds(), 5U);

    // One that the surveyor paused stays so.
    Act(R"([["Key", 1]])");
    const unsigned rounds = GetRounds();
    CutPower();
    Start();
    Pass(180);
    EXPECT_EQ(GetState(), FWT::MeasurementEngineI::S_Paused);
    // One more is allowed for a round that was under way; a run that had gone on would have many
    // more after 180 seconds.
    EXPECT_LE(GetRounds(), rounds + 1);
}

TEST_F(FarwatchApplication, APowerCutDuringTheQuestionIsNoPause)
{
    FWT::MonitoringModel wall;
    wall.Load("Wall", wall.GetAppId());
    std::dynamic_pointer_cast<FWT::MonitoringSet>(wall.GetSet())->SetSleepOn(false);
    wall.UpdateSet();
    StartMeasuring();
    int kept = 0;
    // Act returns when the question is over, so a timer looks at the stored state one second into
    // it, when a power cut would find it.
    OS::EventLoopC::Get().StartTimer(1000, 0, [&kept] { kept = SessionGuard::Instance()->GetMeasuringState(); });
    Act(R"([["Key", 0]])");  // without an answer it goes on
    Pass(10);
    EXPECT_EQ(kept, SessionGuard::MS_Measuring);
}

TEST_F(FarwatchApplication, WhoDeclinesIsNotAskedAgain)
{
    StartMeasuring();
    CutPower();
    // Laid ready before the start, since the question comes up while the application is starting.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Start();
    EXPECT_EQ(GetTitle(), "Farwatch");
    CutPower();
    // Clears the question of the first restart, so that the check below sees the second restart
    // alone.
    TakeMessages();
    Start();
    Pass(30);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>());
}

TEST_F(FarwatchApplication, WithoutItsSetTheSessionEndsInTheMenu)
{
    StartMeasuring();
    CutPower();
    // The session still names the set, but there is none to load. The survey does not come up, and
    // SessionRestore declines and shows the menu.
    FWT::MonitoringModel().DeleteSet("Wall", FWT::DB_APPL_MONITORING_SET);
    Start();
    Pass(30);
    EXPECT_EQ(GetTitle(), "Farwatch");
    EXPECT_FALSE(SessionGuard::Instance()->IsRestoring());
}

TEST_F(FarwatchApplication, TheInstrumentRestartsBetweenTwoCycles)
{
    FWT::AppConfigModel config;
    config.Load();
    config.SetRebootEveryHours(3);
    config.Store();
    StartMeasuring();
    // With the 60 seconds already passed this is one minute short of three hours, so no restart is
    // due yet.
    Pass(3 * HOUR - 120);
    EXPECT_EQ(m_iResets, 0);
    // Now three minutes past the three hours, with room for a round to end first.
    Pass(240);
    EXPECT_EQ(m_iResets, 1);
    EXPECT_EQ(GetState(), FWT::MeasurementEngineI::S_Paused);
}

TEST_F(FarwatchApplication, ItDoesNotRestartWhileNothingWouldGoOnAfterIt)
{
    FWT::AppConfigModel config;
    config.Load();
    config.SetRebootEveryHours(3);
    config.Store();
    Start();
    const fs::path session = FindFile("2299-1");
    fs::remove(session);
    // A directory under the name of the session file makes writing it fail.
    fs::create_directory(session);  // as in a full memory, nothing can be written there
    StartFirstSet();
    EXPECT_EQ(std::ranges::count(TakeMessages(), WARNING), 1) << "a power cut would end the run";
    // The restart is overdue, but the run could not be taken up after it, so it is held back.
    Pass(3 * HOUR + 240);
    EXPECT_EQ(m_iResets, 0);
    fs::remove(session);
    Pass(3 * HOUR);
    // Once the session can be written again the restart is made up for, and just once.
    EXPECT_EQ(m_iResets, 1);
}

TEST_F(FarwatchApplication, WorkThatWasInterruptedWaitsForItsJob)
{
    StartMeasuring();
    CutPower();
    // With another job open the session is left as it is, and nobody is asked about it.
    MakeJob("Other");
    Activate("Other", ABL::AppSystemInfoC::JM_MeasJob);
    TakeMessages();
    Start();
    Pass(30);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>());
    End();
    Activate("Site", ABL::AppSystemInfoC::JM_MeasJob);
    Start();
    Pass(600);
    EXPECT_EQ(TakeMessages().front(), RESTORE);
    ASSERT_NE(m_pApplication->GetSurvey(), nullptr);
    // The second round shows that the start with the other job has not used up the session.
    EXPECT_EQ(GetRounds(), 2U);
}

TEST_F(FarwatchApplication, ARunEndsWithItsSummerTimeThoughStationSetupsGoOn)
{
    const auto setClocks = [](const char* zone) {
        // In this notation the sign is reversed: CEST-2 is two hours ahead of UTC, CET-1 one hour.
        setenv("TZ", zone, 1);
        tzset();
    };
    const auto getHours = [] { return OS::ClockC::Get().GetLocalOffset(0) / 3600; };
    setClocks("CEST-2");
    StartMeasuring();
    // 0.04 days are 3456 seconds, so the setup is still to come when the run ends below.
    SessionGuard::Instance()->SetResectionWakeUp(GMAT::Now() + 0.04);
    setClocks("CET-1");
    Pass(600);
    // The zone has changed during the run, but the run keeps the offset it was started with.
    EXPECT_EQ(getHours(), 2);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    // Ends the run with the Yes from above. The new offset applies from then on, although a setup
    // is still planned.
    Act(R"([["Key", 0]])");
    EXPECT_EQ(getHours(), 1);
    // The variable belongs to the whole process and would otherwise reach the tests that follow.
    unsetenv("TZ");
    tzset();
}

TEST_F(FarwatchApplication, WhoStartsARunThatStoresNothingIsTold)
{
    Start();
    FWT::AppConfigModel config;
    config.Load();
    config.SetRemoteControl(true);
    FWT::MonitoringDefaults defaults = config.GetMonitoringDefaults();
    // With storing switched off the run leaves no points in the job, which the warning has to say
    // once.
    defaults.StoreMeasPoint = false;
    config.SetMonitoringDefaults(defaults);
    config.Store();
    StartFirstSet();
    EXPECT_EQ(std::ranges::count(TakeMessages(), WARNING), 1);
}

TEST_F(FarwatchApplication, KeepsItsSettings)
{
    Start();
    // Opens the settings, chooses three hours, changes two switches on the second page and stores
    // with the key.
    Act(R"([["Key", 6], ["Choose", 1, 3], ["Tab", 1], ["Toggle", 1], ["Toggle", 3], ["Key", 0]])");
    FWT::AppConfigModel config;
    config.Load();
    EXPECT_EQ(config.GetRebootEveryHours(), 3);
    EXPECT_TRUE(config.GetRemoteControl());
    EXPECT_FALSE(config.GetMonitoringDefaults().BackupOn);
    EXPECT_TRUE(config.GetMonitoringDefaults().StoreMeasPoint);
    // Leaves the settings by Escape after a change, so the three hours must still be there.
    Act(R"([["Escape"], ["Key", 6], ["Choose", 1, 0], ["Escape"]])");
    config.Load();
    EXPECT_EQ(config.GetRebootEveryHours(), 3);
}

}  // namespace
