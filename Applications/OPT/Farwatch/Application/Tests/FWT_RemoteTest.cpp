/*
 * Tests the station as an office sees it over the serial line: orders, queries, answers and the
 * messages that the station sends by itself. The fixture simulates a site with two prisms,
 * switches remote control on and starts the application, with an OfficeC at the other end of the
 * line. Ask sends one request and returns its answer in short form, while TakeMeasured and
 * Describe condense what came unasked. Time passes only through the office, so that it can
 * acknowledge while the station works.
 */
#include "FWT_AppConfigModel.h"
#include "FWT_Application.h"
#include "FWT_ComAdapter.h"
#include "FWT_MeasModel.h"
#include "FWT_MonitoringMeasController.h"
#include "FWT_MonitoringModel.h"
#include "FWT_Office.h"
#include "FWT_SessionGuard.h"
#include "FWT_Texts.h"
#include "GUI_Message.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"
#include "TST_FullCard.h"
#include "TST_Screen.h"

#include <algorithm>
#include <filesystem>

namespace {

// The 2 after the name announces how many positions have to follow, the 600 is the seconds from
// one round to the next, and the last field names the reflector.
constexpr const char* DAM = "Dam,2,0,1,5,1,0.000,0,0,1,600,ROUND";
constexpr const char* EAST = "East,1050,2000,101.5,ROUND";
constexpr const char* WEST = "West,950,2000,101.5,ROUND";

/// The station as the office has it.
class FarwatchRemote : public TST::ScreenTestC {
protected:
    FarwatchRemote()
    {
        m_world.SetTimes(2.0, 0.5, 3.0);
        m_world.PlaceStation(1000.0, 2000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        m_world.PlacePrism("East", 1050.0, 2000.0, 101.5);
        m_world.PlacePrism("West", 950.0, 2000.0, 101.5);
        // Stored before Start, so that the application comes up with these settings.
        FWT::AppConfigModel config;
        config.Load();
        config.SetRemoteControl(true);
        config.SetRebootEveryHours(0);
        config.Store();
        Start();
    }
    // Runs before the members are destroyed, so the station ends while the office still holds the
    // line.
    ~FarwatchRemote() override { End(); }

    void Start()
    {
        m_pApplication = ScreenTestC::Start(new FWT::Application, FWT::AT_AppId);
        Pass(1);
    }
    void Pass(int seconds) { m_office.Pass(seconds * 1000); }
    /// The answer: its number, then its data.
    std::string Ask(const std::string& request, const std::string& data = "")
    {
        const std::string transaction = std::to_string(++m_iTransaction);
        m_office.SendMessage(request + "," + transaction + ":" + data);
        std::string answer;
        for (int i = 0; i < 100 && answer.empty(); ++i) {
            m_office.Pass(10);
            answer = m_office.TakeAnswer(transaction);
        }
        return answer.substr(0, answer.find(',')) + answer.substr(std::min(answer.find(':'), answer.size()));
    }
    void SendSet()
    {
        EXPECT_EQ(Ask("S,10", DAM), "1:10,0");
        EXPECT_EQ(Ask("S,11", EAST), "1:11,0");
        EXPECT_EQ(Ask("S,11", WEST), "1:11,0");
    }
    /// The station is set up anew each half an hour.
    void SendSetup()
    {
        // A third prism, as this set announces three positions. It shares East and West with the
        // set Dam.
        m_world.PlacePrism("North", 1000.0, 2050.0, 101.5);
        EXPECT_EQ(Ask("S,13", "Firm,3,0,1,5,1800,1,0.0020,0.025,0.025,3,1,0"), "1:13,0");
        for (const char* position : {EAST, WEST, "North,1000,2050,101.5,ROUND"}) {
            EXPECT_EQ(Ask("S,14", position), "1:14,0");
        }
    }
    /// "East West" for the positions that the office was told of, in the order in which they came.
    std::string TakeMeasured()
    {
        std::string names;
        for (const std::string& event : m_office.TakeEvents()) {
            if (event.starts_with("12,")) {
                const std::string data = event.substr(event.find(':') + 1);
                names += (names.empty() ? "" : " ") + data.substr(0, data.find(','));
            }
        }
        return names;
    }

    OfficeC m_office;
    FWT::Application* m_pApplication = nullptr;
    // Counts up with each request, so a late answer to an earlier one is not taken for the present
    // one. The tests use small numbers where they write a message themselves.
    int m_iTransaction = 100;
};

TEST_F(FarwatchRemote, TheOfficeRunsTheStation)
{
    // In these tests the answer to Q,4 is 2 while the station waits for orders, 3 while it
    // monitors, 4 while it finds its own position and 0 when somebody has left the remote screen.
    EXPECT_EQ(Ask("Q,4"), "4:2");
    SendSet();
    EXPECT_EQ(Ask("Q,10"), "10:" + std::string(DAM));
    // Each query gives the next position; after the last one comes the result 6.
    EXPECT_EQ(Ask("Q,11"), "11:East,1050.000,2000.000,101.500,ROUND");
    EXPECT_EQ(Ask("Q,11"), "11:West,950.000,2000.000,101.500,ROUND");
    EXPECT_EQ(Ask("Q,11"), "1:11,6");
    EXPECT_EQ(Ask("Q,9"), "1:9,4") << "nothing runs";

    EXPECT_EQ(Ask("S,12"), "1:12,0");
    EXPECT_EQ(Ask("Q,4"), "4:3");
    ActRefused(R"([["Key", 0]])");  // only the office stops it
    Pass(60);
    EXPECT_EQ(Ask("Q,5"), "5:Dam,3,1");
    std::string events;
    // What the station reports about its state bears the transaction 0. A refused acknowledgement
    // of such a report would bear it too and so show up in the text.
    for (std::string event; !(event = m_office.TakeAnswer("0")).empty();) {
        events += event + " ";
    }
    EXPECT_EQ(events, "4,0:2 4,0:3 ") << "and none of its acknowledgements was refused";
    EXPECT_EQ(TakeMeasured(), "West East");
    Act(R"([["Tab", 4]])");
    EXPECT_EQ(GetRows(), "East West") << "how far each has moved, for a visitor";
    Pass(600);
    EXPECT_EQ(TakeMeasured(), "West East");
    EXPECT_EQ(Ask("S,12"), "1:12,0") << "now, not when it is due";
    // The same request pauses and goes on. In the answer to Q,5 the 3 stands for a run that is not
    // measuring at the moment, whether paused or waiting for its next round, the 2 for one that is
    // measuring, the 1 for one that was stopped.
    EXPECT_EQ(Ask("S,7"), "1:7,0");
    EXPECT_EQ(Ask("Q,5"), "5:Dam,3,1");
    EXPECT_EQ(Ask("S,7"), "1:7,0");
    EXPECT_EQ(Ask("Q,5"), "5:Dam,2,1");
    // Passes over the prism in turn. West comes first in a round, so only East is reported.
    EXPECT_EQ(Ask("S,8"), "1:8,0");
    Pass(60);
    EXPECT_EQ(TakeMeasured(), "East") << "the first was skipped";
    EXPECT_EQ(Ask("S,9"), "1:9,0");
    EXPECT_EQ(Ask("Q,5"), "5:Dam,1,1");
    EXPECT_EQ(Ask("S,7"), "1:7,0");
    EXPECT_EQ(Ask("Q,5"), "5:Dam,1,1") << "a run that was stopped can't pause";

    // Not with Ask, which gives up after a second; the change may take longer.
    m_office.SendMessage("S,4,1:2");
    Pass(10);
    EXPECT_EQ(Ask("Q,4"), "4:2");
    EXPECT_EQ(m_pApplication->GetSurvey(), nullptr);
    EXPECT_NE(GetText().find("The set Dam is stored"), std::string::npos) << GetText();
}

TEST_F(FarwatchRemote, WhatCannotBeIsAnsweredAndDoesNoHarm)
{
    // One conversation, in which the order counts: each line meets the state that the lines before
    // have left. The same position may come twice without being counted twice, which the count of
    // 2 at the end confirms. Of the results, 2 stands for data that can't be read, 3 for a value
    // that is not to be had, 4 for an unknown request and 6 for one that does not fit the present
    // state.
    const std::tuple<const char*, std::string, const char*> cases[] = {
        {"S,11", EAST, "1:11,6"},                                              // before any set
        {"S,12", "", "1:12,6"},                                                // nothing to measure
        {"S,10", "Dam,2,0,1,5,1,0.000,0,0,1,600,NOSUCH", "1:10,3"},            // a reflector that nobody has
        {"S,10", "D\xC3(m,2,0,1,5,1,0.000,0,0,1,600,ROUND", "1:10,2"},         // no UTF-8
        {"S,10", "D\xED\xA0\xBDm,2,0,1,5,1,0.000,0,0,1,600,ROUND", "1:10,2"},  // half a character
        {"S,10", ",2,0,1,5,1,0.000,0,0,1,600,ROUND", "1:10,2"},                // no name
        {"S,10", DAM + std::string(",") + std::string(255, 'M'), "1:10,2"},    // masters that the job can't keep
        {"S,10", DAM, "1:10,0"},                                               //
        {"S,11", "East,1050,2000,101.5", "1:11,2"},                            //
        {"S,11", EAST, "1:11,0"},                                              //
        {"S,11", EAST, "1:11,0"},                                              // the answer was lost
        {"Q,10", "", "1:10,6"},                                                // not whole yet
        {"S,11", WEST, "1:11,0"},                                              //
        {"S,11", WEST, "1:11,0"},                                              //
        {"S,11", "North,1000,2050,101.5,ROUND", "1:11,6"},                     // one too many
        {"S,4", "3", "1:4,3"},                                                 //
        {"S,4", "2,2", "1:4,8"},                                               //
        {"S,6", "0,7", "1:6,3"},                                               //
        {"S,99", "", "1:99,4"},                                                //
        {"S,12", "", "1:12,0"},                                                //
        {"S,10", DAM, "1:10,6"},                                               // while it is being measured
    };
    for (const auto& [request, data, answer] : cases) {
        EXPECT_EQ(Ask(request, data), answer) << request << " " << data;
    }
    // Noise between messages, far more than a line can hold, and at last a message without an end,
    // so that the office's next acknowledgement comes right behind it. The round has to be
    // reported all the same.
    m_office.Send("%FWQ,2,5:*00\r\n" + std::string(50'000, 'x') + "%FW\r\r\n%\r\n%FWS,12,7:");
    Pass(60);
    EXPECT_EQ(TakeMeasured(), "West East");
    EXPECT_EQ(m_pApplication->GetSurvey()->GetMeasModel()->GetPositionSet()->GetCollection()->Count(), 2);
}

TEST_F(FarwatchRemote, ARepeatedPauseDoesNotGoOn)
{
    SendSet();
    Ask("S,12");
    // Both bear the transaction 9, so the second is a repetition and not a new order. Taken as
    // new, it would let the run go on, and the answer below would have a 2.
    m_office.SendMessage("S,7,9:");
    m_office.SendMessage("S,7,9:");
    Pass(1);
    EXPECT_EQ(Ask("Q,5"), "5:Dam,3,1");
}

TEST_F(FarwatchRemote, AfterADeadLineEverythingComesInOrder)
{
    SendSet();
    Ask("S,12");
    Pass(60);
    TakeMeasured();
    m_office.SetCut(true);
    // Three rounds find the line dead. The office hears nothing at the moment when the line is
    // back, but with the fourth round it gets all four, the oldest first.
    Pass(3 * 600);
    m_office.SetCut(false);
    EXPECT_EQ(TakeMeasured(), "");
    Pass(600);
    EXPECT_EQ(TakeMeasured(), "West East West East West East West East");
}

TEST_F(FarwatchRemote, LostMessagesAreSentAgainAsTheSettingsSayWhenTheRunStarts)
{
    const auto setBackup = [](bool on) {
        FWT::AppConfigModel config;
        config.Load();
        FWT::MonitoringDefaults defaults = config.GetMonitoringDefaults();
        defaults.BackupOn = on;
        config.SetMonitoringDefaults(defaults);
        config.Store();
    };
    // Off while the set is sent and on before the run starts. Only if the setting is read at the
    // start does the round from the dead line come after all.
    setBackup(false);
    SendSet();
    setBackup(true);
    Ask("S,12");
    Pass(60);
    TakeMeasured();
    m_office.SetCut(true);
    Pass(600);
    m_office.SetCut(false);
    Pass(600);
    EXPECT_EQ(TakeMeasured(), "West East West East");
}

TEST_F(FarwatchRemote, WhatAModemGivesBackIsNoAnswer)
{
    SendSet();
    Ask("S,12");
    Pass(60);
    TakeMeasured();
    // The station now gets its own messages back. If it took them for acknowledgements, it would
    // drop the round, and only one would arrive below instead of two.
    m_office.SetEchoing(true);
    Pass(600);
    m_office.SetEchoing(false);
    EXPECT_EQ(TakeMeasured(), "");
    Pass(600);
    EXPECT_EQ(TakeMeasured(), "West East West East");
}

TEST_F(FarwatchRemote, AnyTimeOutOfTheOfficeEnds)
{
    // Like DAM, but with a timeout of 30 instead of 5.
    EXPECT_EQ(Ask("S,10", "Dam,2,0,1,30,1,0.000,0,0,1,600,ROUND"), "1:10,0");
    EXPECT_EQ(Ask("S,11", EAST), "1:11,0");
    EXPECT_EQ(Ask("S,11", WEST), "1:11,0");
    m_world.HidePrism("West");
    EXPECT_EQ(Ask("S,12"), "1:12,0");
    // Long enough for the search to end, yet less than the 600 s to the next round, so what
    // follows comes from a single one.
    Pass(400);
    EXPECT_EQ(TakeMeasured(), "West East") << "the first as not found";
}

TEST_F(FarwatchRemote, ARestartLosesNeitherTheRunNorWhatTheOfficeDidNotGet)
{
    // With a name that no file can have.
    EXPECT_EQ(Ask("S,10", std::string(1000, 'D') + ",2,0,1,5,1,0.000,0,0,1,600,ROUND"), "1:10,0");
    EXPECT_EQ(Ask("S,11", EAST), "1:11,0");
    EXPECT_EQ(Ask("S,11", WEST), "1:11,0");
    Ask("S,12");
    Pass(60);
    TakeMeasured();
    // The second round is measured while the line is cut, and the application ends before it could
    // deliver it. It has to come from what was stored.
    m_office.SetCut(true);
    Pass(600);
    End(EC_KEY_QUIT);  // the archive says what it would after a power cut
    Start();
    m_office.SetCut(false);
    Pass(60);
    // Nobody has sent S,12 again: the station has taken up the run by itself.
    ASSERT_NE(m_pApplication->GetSurvey(), nullptr);
    Pass(600);
    EXPECT_EQ(TakeMeasured(), "West East West East");
    EXPECT_EQ(Ask("Q,4"), "4:3");

    // One log at a time.
    StringC root;
    CPI::Sensor()->GetPath(CPI::SensorC::DE_Internal, CPI::SensorC::ftRoot, root);
    const std::filesystem::path logs = root.ToUtf8() + "RemoteLogs";
    // The application has started twice by now, and the log of the first start must not remain
    // beside the second.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(logs), {}), 1);
}

/// All events of these numbers, each with its first fields.
std::string Describe(const std::vector<std::string>& events, const std::string& wanted)
{
    std::string text;
    for (const std::string& event : events) {
        const std::string id = event.substr(0, event.find(','));
        if (wanted.find(" " + id + " ") != std::string::npos) {
            const std::size_t data = event.find(':') + 1;
            text += (text.empty() ? "" : " ") + id + "=" + event.substr(data, event.find(',', data) - data);
        }
    }
    return text;
}

TEST_F(FarwatchRemote, AnOfficeThatIsToldOfAMessageAnswersIt)
{
    using MessageT = GUI::MessageDialogC;
    constexpr int number = 77;
    GUIEx::MessageAutocloser& messages = m_pApplication->GetCom();
    // ShowMessageBox does not return before there is an answer, so the office's part has to run
    // from a timer, inside the loop of the box.
    OS::EventLoopC::Get().StartTimer(1, 0, [&] {
        GUIEx::MessageAutocloser::MessageData data;
        data.Nr = number;
        data.Text = "Goes on?";
        // F4 alone is allowed, although F6 has a handler as well.
        data.AllowedKeys.set(GUI::F4);
        data.Owner[GUI::F4] = GUI::ScreenC::Instance()->GetKey(GUI::F4).Handler;
        data.Owner[GUI::F6] = GUI::ScreenC::Instance()->GetKey(GUI::F6).Handler;
        // Leaves only what raising and closing the message bring about.
        m_office.TakeEvents();
        messages.RaiseMessage(data);
        EXPECT_EQ(Ask("S,6", "0,5"), "1:6,3") << "that is for somebody on site";
        EXPECT_EQ(Ask("S,6", "0,3"), "1:6,0");
        messages.CloseMessage(number);
        Pass(1);
        EXPECT_EQ(Describe(m_office.TakeEvents(), " 19 20 "), "19=0 20=0");
        EXPECT_EQ(Ask("S,6", "0,3"), "1:6,3") << "it is closed";
    });
    // Nobody touches the screen here, so the Yes can only come from the office's "0,3".
    EXPECT_EQ(GUI::ShowMessageBox(MessageT::MT_Question, number, "Goes on?"), MessageT::MBR_Yes);
}

TEST_F(FarwatchRemote, TheStationFindsItsOwnPositionForTheOffice)
{
    m_world.PlacePrism("North", 1000.0, 2050.0, 101.5);
    EXPECT_EQ(Ask("S,15"), "1:15,6") << "without a set";
    EXPECT_EQ(Ask("S,13", "Firm,3,0,1,5,1800,1,0.0020,0.025,0.025,3,1,0"), "1:13,0");
    EXPECT_EQ(Ask("S,14", EAST), "1:14,0");
    EXPECT_EQ(Ask("S,14", WEST), "1:14,0");
    // Two of the three announced positions are there, so the set can't be given back yet.
    EXPECT_EQ(Ask("Q,13"), "1:13,6");
    EXPECT_EQ(Ask("S,14", "North,1000,2050,101.5,ROUND"), "1:14,0");
    EXPECT_EQ(Ask("Q,13"), "13:Firm,3,0,1,5,1800,1,0.0020,0.025,0.025,3,1,0");
    SendSet();

    EXPECT_EQ(Ask("S,15"), "1:15,0");
    EXPECT_EQ(Ask("Q,4"), "4:4");
    ActRefused(R"([["Key", 1]])");  // a visitor can't pause it
    m_office.TakeEvents();
    Pass(60);
    EXPECT_EQ(Ask("Q,4"), "4:2");

    // The ground gives way while the station watches.
    EXPECT_EQ(Ask("S,12"), "1:12,0");
    Pass(60);
    m_office.TakeEvents();
    // The station moves 10 mm to the east without being told. If it still believed in its old
    // place, it would find East at 1049.990, well outside the 2 mm allowed at the end. The setup
    // that is due within 1800 s has to discover the new place.
    m_world.PlaceStation(1000.010, 2000.0, 100.0, 1.5);
    Pass(1800);
    const std::vector<std::string> events = m_office.TakeEvents();
    // The setup interrupts the run and afterwards goes back to it: state 4, the result, state 3
    // again.
    EXPECT_EQ(Describe(events, " 4 16 "), "4=4 16=1 4=3");
    EXPECT_EQ(Ask("Q,4"), "4:3");
    EXPECT_EQ(Ask("Q,5"), "5:Dam,3,1");
    Pass(600);
    EXPECT_EQ(TakeMeasured(), "West East");
    EXPECT_NEAR(m_pApplication->GetSurvey()
                    ->GetMeasModel()
                    ->GetPositionSet()
                    ->GetCollection()
                    ->Find("East")
                    ->GetLastMeasured()
                    .GetEasting(),
                1050.0, 0.002);
}

TEST_F(FarwatchRemote, TheStationIsSetUpAgainInTheFollowUpJob)
{
    SendSetup();
    EXPECT_EQ(Ask("S,10", DAM), "1:10,0");
    EXPECT_EQ(Ask("S,11", EAST), "1:11,0");
    // Lets the job grow before the card is limited to the size that its file of changes has
    // reached.
    for (int i = 0; i < 60; ++i) {
        StorePoint(StringC(std::to_string(i)));
    }
    {
        // The job can't grow, but there is room for another one.
        const auto changes = m_folder.GetPath() / "Internal/Jobs/Site/Site.job-wal";
        const TST::FullCardC card(std::filesystem::file_size(changes));
        EXPECT_EQ(Ask("S,11", WEST), "1:11,8");
    }
    // The refused position has led to a new job, in which the monitoring set is missing. It is
    // sent once more, but the setup is not: that it still takes place after half an hour shows
    // that it came along.
    ASSERT_EQ(ABL::GetMeasurementJob()->GetJobName(), "Site_01");
    SendSet();
    EXPECT_EQ(Ask("S,12"), "1:12,0");
    Pass(60);
    m_office.TakeEvents();
    Pass(1800);
    EXPECT_EQ(Describe(m_office.TakeEvents(), " 16 "), "16=1");
}

TEST_F(FarwatchRemote, ASetupThatTheOfficePausesAndForgetsDoesNotEndMonitoring)
{
    SendSetup();
    SendSet();
    EXPECT_EQ(Ask("S,12"), "1:12,0");
    // Looks each second for the beginning of the setup, which is due after 1800 s at the latest,
    // and leaves the loop as soon as it runs.
    for (int second = 0; second < 1900 && Ask("Q,4") != "4:4"; ++second) {
        Pass(1);
    }
    EXPECT_EQ(Ask("S,7"), "1:7,0");
    // For ten minutes the pause holds. Without any further order the station has to give it up
    // within the next half hour and go back to monitoring.
    Pass(600);
    EXPECT_EQ(Ask("Q,4"), "4:4");
    m_office.TakeEvents();
    Pass(1800);
    EXPECT_EQ(Ask("Q,4"), "4:3");
    EXPECT_NE(TakeMeasured(), "");
}

TEST_F(FarwatchRemote, WhoWorksOnTheStationMayRefuse)
{
    Act(R"([["Escape"]])");
    EXPECT_EQ(Ask("Q,4"), "4:0");
    Act(R"([["Key", 6]])");
    // The answer has to be laid ready before the request, as the question comes up while Ask is
    // waiting.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    EXPECT_EQ(Ask("S,4", "2"), "1:4,6");
    m_office.SendMessage("S,4,1:2");
    // Longer than the station waits for somebody to object; silence counts as consent, unlike the
    // No before.
    Pass(15);  // nobody answers
    EXPECT_EQ(Ask("Q,4"), "4:2");
}

/// Else it would stand still for the night, and the office take it for a pause.
TEST_F(FarwatchRemote, WhoLeavesTheStationToTheOfficeIsAskedWhetherItStillStandsThere)
{
    // The doubt is put in force while no application runs, so that the next start finds it. The
    // Yes is laid ready beforehand, because the question comes during that start.
    End();
    TPI::InstrumentSetupC station = TPI::Sensor()->GetSetup();
    station.SetInDoubt();
    station.PutInForce();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Start();
    SendSet();
    EXPECT_EQ(Ask("S,12"), "1:12,0");
    Pass(60);
    EXPECT_EQ(TakeMeasured(), "West East");
}

TEST_F(FarwatchRemote, ANewSetThatWasBeingEditedGoesWhenTheOfficeTakesOver)
{
    // Leaves the remote screen and opens the editor for a new set, in which nothing is entered or
    // stored.
    Act(R"([["Escape"]])");
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 1]])");
    EXPECT_EQ(GetTitle(), "New set");
    m_office.SendMessage("S,4,1:2");
    Pass(15);
    EXPECT_EQ(Ask("Q,4"), "4:2");
    FWT::MonitoringModel sets;
    // The set that was begun must not remain in the job after the office has taken over.
    EXPECT_EQ(sets.Load({}, sets.GetAppId()), FWT::MonitoringModel::E_NO_SET);
}

}  // namespace
