/*
 * Runs the streaming application against a simulated instrument and checks what arrives in a log
 * file, over TCP, on the screen and in the job. A test stores its settings and starts the
 * application through Open(), presses keys with Act() and passes time in milliseconds with
 * m_clock. Records are then counted in the log or read by a PeerC. Where a test opens the
 * application more than once, End() has to come before the next Open().
 */
#include "ABL_SystemState.h"
#include "API_File.h"
#include "CPI_SystemArchive.h"
#include "FDC_Application.h"
#include "FDC_ConfigGui.h"
#include "FDC_ConfigModel.h"
#include "FDC_FeedcastGUI.h"
#include "FDC_Peer.h"
#include "FDC_Record.h"
#include "FDC_Texts.h"
#include "GMAT_DateTime.h"
#include "GUI_MessageDialog.h"
#include "ODM_DbApplication.h"
#include "ODM_DbGenericResult.h"
#include "TBL_Measurement.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"
#include "TPI_Sensor.h"
#include "TST_FreePort.h"
#include "TST_Screen.h"

#include <fstream>
#include <iterator>

namespace {

using ItemT = FDC::FDCConfigModelC;

/// A vessel's prism 40 m from the station, tracked ten times a second. Records go into a file.
class FeedcastTest : public TST::ScreenTestC {
protected:
    FeedcastTest()
    {
        m_world.PlaceStation(1000, 1000, 100, 1.5, 0.7);
        m_world.SetUpStation("S1");
        m_world.PlacePrism("Vessel", 1040, 1000, 101.5);
        m_world.AimAt("Vessel");
        m_world.SetTimes(1, 0.1, 3);
        TPI::MeasDataC config;
        config.Get();
        config.SetEdmModeTracking();
        config.Activate();
        m_file = m_folder.GetPath() / "Stream.log";
    }

    // Fills in settings for the log file, stores them and starts the application on top of them.
    // change runs after the defaults, so a test can replace even the interface, as OpenWithPeer()
    // does.
    FDC::FeedcastApplicationC* Open(const std::function<void(FDC::FDCConfigC&)>& change)
    {
        FDC::FDCConfigC config(FDC::AT_Feedcast);
        config.SetStreamingInterface(FDC::SI_File);
        config.SetStreamFile(StringC(m_file.string()));
        config.SetStreamDirectory(1);
        config.SetStreamingFormat(11);
        // Zero leaves out the comparison of clocks, so records can go out from the first
        // distances; 25 would hold them back for about 2.5 s.
        config.SetNumInitSync(0);
        change(config);
        EXPECT_TRUE(config.Store());
        return Start(new FDC::FeedcastApplicationC, FDC::AT_Feedcast);
    }

    /// Sends over TCP, and somebody listens.
    PeerC OpenWithPeer()
    {
        Open([&](FDC::FDCConfigC& config) {
            config.SetStreamingInterface(FDC::SI_Tcp);
            config.SetIpPort(StringC(std::to_string(m_port.Get())));
        });
        PeerC peer;
        EXPECT_TRUE(peer.Connect(m_port.Get()));
        m_clock.Pass(100);
        return peer;
    }

    // Counts carriage returns, as a record ends with exactly one. A log that doesn't exist yet
    // gives 0, because a stream that couldn't be opened is at its end at once.
    int CountRecords() const
    {
        std::ifstream file(m_file, std::ios::binary);
        return static_cast<int>(std::count(std::istreambuf_iterator<char>(file), {}, '\r'));
    }

    TST::FreePortC m_port;
    std::filesystem::path m_file;
};

TEST_F(FeedcastTest, EachConditionSendsWhatItPromises)
{
    struct CaseT {
        const char* m_szName;
        FDC::StreamConditionT m_eCondition;
        std::function<void()> m_move;
        int m_iLeast, m_iMost;
    };
    // The way takes 10 s and the clock runs for 20 s, so the vessel ends at rest and SC_Stationary
    // has time to notice it.
    const auto sail = [&](double e, double h) {
        return [this, e, h] {
            m_world.MovePrism("Vessel", e, 1000, h, 10.0);
            m_clock.Pass(20000);
        };
    };
    // The thresholds are left as FDCConfigC has them. 10 s at 0.2 s make 50 records, give or take
    // one; 10 m at one a metre make 9 or 10; a rise of 3 m at half a metre makes 5 or 6. The same
    // rise gives SC_Distance nothing, as only the horizontal way counts there.
    const CaseT cases[] = {
        {"every 0.2 s", FDC::SC_Time, [&] { m_clock.Pass(10000); }, 49, 51},
        {"every metre", FDC::SC_Distance, sail(1050, 101.5), 9, 10},
        {"every metre, but it only rises", FDC::SC_Distance, sail(1040, 104.5), 0, 0},
        {"every half metre up", FDC::SC_Height, sail(1040, 104.5), 5, 6},
        {"stands still after it has moved", FDC::SC_Stationary, sail(1050, 101.5), 1, 1},
        {"never moved", FDC::SC_Stationary, [&] { m_clock.Pass(10000); }, 0, 0},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        m_world.PlacePrism("Vessel", 1040, 1000, 101.5);
        m_world.AimAt("Vessel");
        // The count on the screen starts anew with each application, so the log has to begin empty
        // for the two to agree below.
        std::filesystem::remove(m_file);
        Open([&](FDC::FDCConfigC& config) {
            config.SetStreamingCondition(c.m_eCondition);
            config.SetAutoStart(true);
        });
        m_clock.Pass(500);
        EXPECT_EQ(GetKeyLabel(GUI::F3), "Stop sending");
        // Taken after the automatic start, so that records sent before the move stay out of the
        // difference.
        const int before = CountRecords();
        c.m_move();
        EXPECT_GE(CountRecords() - before, c.m_iLeast);
        EXPECT_LE(CountRecords() - before, c.m_iMost);
        EXPECT_EQ(GetText(FDC::FeedcastDlgC::CT_Count), std::to_string(CountRecords()));
        End();
    }
}

TEST_F(FeedcastTest, ItEndsWithASentenceWhenAnotherInstrumentIsChosen)
{
    Open([](FDC::FDCConfigC&) {});
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
    m_clock.Pass(1);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{FDC::M_FDC_INSTRUMENT_CHANGED});
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
    ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt);
}

TEST_F(FeedcastTest, ClocksAreComparedFirstAndTheJobTellsIt)
{
    // 25 comparisons at ten a second take 2.5 s: nothing may be sent after 2 s, while after 4 s
    // there has been time for about 15 records.
    Open([](FDC::FDCConfigC& config) { config.SetNumInitSync(25); });
    // Key 1 starts the distance and key 2 the sending.
    Act(R"([["Key", 1], ["Key", 2]])");
    m_clock.Pass(2000);
    EXPECT_EQ(CountRecords(), 0);
    m_clock.Pass(2000);
    EXPECT_GT(CountRecords(), 3);
    const auto record = ODM::DbApplicationC::Find(GetJob(), "ApplFeedcast", FDC::AT_Feedcast);
    ASSERT_FALSE(record.IsNull());
    ODM::DbVariantC value;
    ASSERT_TRUE(record->GetGenericResult()->GetField("_NumTimeStamps", value));
    EXPECT_EQ(value.GetIntVal(), 25);
}

TEST_F(FeedcastTest, SingleMeasurementsGoOutFromTheFirstOn)
{
    TPI::MeasDataC standard;
    standard.Get();
    standard.SetEDMMode(TPI::MeasDataC::EM_Standard);
    standard.Activate();
    Open([](FDC::FDCConfigC& config) {
        config.SetStreamingCondition(FDC::SC_EachMeasurement);
        // The comparison is asked for on purpose: were it applied to single distances, the first
        // 25 would be lost and the count would stay at 0.
        config.SetNumInitSync(25);
    });
    // Sending is switched on once and then waits; each press of key 1 in the loop yields one
    // distance and so one record.
    Act(R"([["Key", 2]])");
    for (int count = 1; count <= 3; ++count) {
        Act(R"([["Key", 1]])");
        m_clock.Pass(3000);
        EXPECT_EQ(CountRecords(), count);
    }
}

TEST_F(FeedcastTest, WhoDoesntTrackIsToldThatNothingIsSent)
{
    TPI::MeasDataC standard;
    standard.Get();
    standard.SetEDMMode(TPI::MeasDataC::EM_Standard);
    standard.Activate();
    // The condition is left alone here, unlike above, where SC_EachMeasurement is chosen. One
    // standard distance doesn't set the stream going, so F3 offers "Send" again.
    Open([](FDC::FDCConfigC& config) { config.SetNumInitSync(25); });
    Act(R"([["Key", 2], ["Key", 1]])");
    m_clock.Pass(3000);
    EXPECT_TRUE(GetScreen()["progress"].is_null());
    EXPECT_NE(GetScreen()["info"], "");
    EXPECT_EQ(GetKeyLabel(GUI::F3), "Send");
}

TEST_F(FeedcastTest, CancelledComparisonStopsTheStream)
{
    // 200 comparisons would take 20 s, so after 1 s key 5 meets one that is still under way.
    Open([](FDC::FDCConfigC& config) { config.SetNumInitSync(200); });
    Act(R"([["Key", 1], ["Key", 2]])");
    m_clock.Pass(1000);
    Act(R"([["Key", 5]])");
    m_clock.Pass(500);
    EXPECT_EQ(GetKeyLabel(GUI::F3), "Send");
}

TEST_F(FeedcastTest, DelayIsMeasuredAndTheReflectorHeightComesBack)
{
    m_world.SetClockDrift(true);
    // Ten comparisons are done after 1 s, but at 2 s the delay is still being measured and nothing
    // has gone out; at 20 s records have.
    for (const int milliseconds : {2000, 20000}) {  // left in the middle of it, and finished
        Open([](FDC::FDCConfigC& config) { config.SetNumInitSync(10); });
        Act(R"([["Key", 1], ["Key", 2]])");
        m_clock.Pass(milliseconds);
        EXPECT_EQ(CountRecords() > 0, milliseconds > 2000);
        End();
        // Read back after End(), because the reflector height must be 0 again whether the
        // measurement of the delay was cut off or completed.
        TPI::MeasDataC config;
        config.Get();
        EXPECT_EQ(config.GetReflectorHeight(), 0.0F);
    }
}

TEST_F(FeedcastTest, RestartedInstrumentIsComparedAnew)
{
    m_world.SetInstrumentClock(1000);
    Open([](FDC::FDCConfigC& config) { config.SetAutoStart(true); });
    // The second time it has run for longer than at the first record, as after a change of the battery.
    for (const unsigned clock : {0U, 90'000U}) {
        m_clock.Pass(200'000);
        // Both values lie behind the last reading, which is what tells a restart. After the first
        // round the clock stands near 2,000 and another 200 s later near 202,000, so 90,000 is a
        // step back although it is ahead of the first record.
        m_world.SetInstrumentClock(clock);
        const int before = CountRecords();
        m_clock.Pass(2000);
        EXPECT_GT(CountRecords(), before + 5);
        constexpr double second = 1.0 / 86400.0;
        // Dates count in days, hence the 86400. A comparison left over from before the restart
        // would put the time on the screen off by more than a minute.
        EXPECT_NEAR(GetCtrl(FDC::FeedcastDlgC::CT_Time)["value"], GMAT::Now(), second);
    }
}

TEST_F(FeedcastTest, AVesselUnderWayStandsStillForNoRestart)
{
    Open([](FDC::FDCConfigC& config) {
        config.SetStreamingCondition(FDC::SC_Stationary);
        config.SetAutoStart(true);
    });
    // The way of 100 m lasts 20 s. The restart comes after 10 s and the last look after 18 s, so
    // the vessel is still moving and even one record would be wrong.
    m_world.MovePrism("Vessel", 1140, 1000, 101.5, 20.0);
    m_clock.Pass(10000);
    m_world.SetInstrumentClock(0);
    m_clock.Pass(8000);
    EXPECT_EQ(CountRecords(), 0);
}

TEST_F(FeedcastTest, WhatHasNoPositionIsNotSentAndTheSurveyorSeesWhy)
{
    Open([](FDC::FDCConfigC& config) {
        config.SetAutoStart(true);
        config.SetStreamingFormat(FDC::RF_WordsCoordinatesLong);
    });
    m_clock.Pass(2000);
    const auto expectSilence = [&](const char* reason) {
        // Half a second lets records already on their way reach the file, and the reason reach the
        // screen, before the count is held against the next 5 s.
        m_clock.Pass(500);
        const int before = CountRecords();
        m_clock.Pass(5000);
        EXPECT_EQ(CountRecords(), before);
        EXPECT_NE(std::string(GetScreen()["text"]).find(reason), std::string::npos) << GetScreen()["text"];
        EXPECT_TRUE(GetCtrl(FDC::FeedcastDlgC::CT_Count).contains("beyond")) << "who stands farther away can't read it";
    };
    m_world.SetUpStation("");
    expectSilence("no position");
    m_world.SetUpStation("S1");
    m_clock.Pass(1000);
    EXPECT_EQ(GetScreen()["text"], "");

    // The answer must be waiting before the prism vanishes, as the clock then runs on inside
    // expectSilence().
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    m_world.HidePrism("Vessel");
    expectSilence("No distance arrives");
    m_world.HidePrism("Vessel", false);
    // No key is pressed after the prism is back: the stream has to resume by itself.
    const int before = CountRecords();
    m_clock.Pass(2000);
    EXPECT_GT(CountRecords(), before + 5);
    EXPECT_EQ(GetScreen()["text"], "");
    EXPECT_FALSE(GetCtrl(FDC::FeedcastDlgC::CT_Count).contains("beyond"));
    std::ifstream file(m_file, std::ios::binary);
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}).find("81..00+0000000000000000"), std::string::npos);
}

TEST_F(FeedcastTest, StartsByItselfWithTheStationOfThisJobOnly)
{
    // With a station set up for the open job, sending starts unasked and without a message. With
    // one that belongs to "Site B" alone, nothing is sent and there is a message instead.
    for (const auto& [job, isSent] : {std::pair(GetJob()->GetJobName(), true), {StringC("Site B"), false}}) {
        TPI::InstrumentSetupC station = TPI::Sensor()->GetSetup();
        station.SetJobs({job});
        station.PutInForce();
        Open([](FDC::FDCConfigC& config) { config.SetAutoStart(true); });
        // The log is not removed between the rounds, so the second starts with the records of the
        // first.
        const int before = CountRecords();
        m_clock.Pass(2000);
        EXPECT_EQ(CountRecords() > before, isSent);
        EXPECT_EQ(TakeMessages().empty(), isSent);
        End();
    }
}

TEST_F(FeedcastTest, AfterAPowerCutTheReceiverKnowsTheStreamAgain)
{
    const auto start = [this] {
        auto* const application = Open([](FDC::FDCConfigC& config) { config.SetAutoStart(true); });
        m_clock.Pass(2000);
        return static_cast<FDC::FeedcastModelC*>(application->GetModel())->GetSurveyModel();
    };
    start()->SetPointId(L"Crane");
    m_clock.Pass(1000);
    // Copies the archive while the application still runs, as a power cut would leave it. After a
    // regular end the next start forgets the point id, so the copy has to be put back after End()
    // and before the start that should know it.
    CPI::SystemArchiveC kept(FDC::AT_Feedcast, 2);
    EXPECT_TRUE(kept.Load());
    End();
    EXPECT_NE(start()->GetPointId(), StringC(L"Crane")) << "who has ended it begins anew";
    End();
    EXPECT_TRUE(kept.Store());  // as the battery leaves it
    EXPECT_EQ(start()->GetPointId(), StringC(L"Crane"));
}

TEST_F(FeedcastTest, SentencesWithoutACoordinateSystemAreEmptyAndTheSurveyorSeesWhy)
{
    Open([](FDC::FDCConfigC& config) {
        config.SetAutoStart(true);
        config.SetStreamingFormat(FDC::RF_Gga);
    });
    m_clock.Pass(3000);
    // Unlike coordinate records without a station, these do go out, with the time and otherwise
    // empty fields up to the checksum.
    EXPECT_GT(CountRecords(), 5);
    std::ifstream file(m_file, std::ios::binary);
    const std::string records(std::istreambuf_iterator<char>(file), {});
    EXPECT_NE(records.find(",,,,,,,,,,,,,*"), std::string::npos) << records;
    EXPECT_NE(std::string(GetScreen()["text"]).find("coordinate system"), std::string::npos);
}

TEST_F(FeedcastTest, AnotherProgramHasThePort)
{
    // A PeerC is bound to its port from its construction on, which is enough to keep the
    // application from opening the same one.
    PeerC other;
    Open([&](FDC::FDCConfigC& config) {
        config.SetStreamingInterface(FDC::SI_Tcp);
        config.SetIpPort(StringC(std::to_string(other.GetPort())));
        config.SetAutoStart(true);
    });
    Act(R"([["Tab", 0]])");
    m_clock.Pass(3000);
    const std::string reason = "The interface cannot be opened.";
    EXPECT_TRUE(std::string(GetScreen()["info"]).starts_with(reason)) << "seen from each page";
    Act(R"([["Tab", 2]])");
    EXPECT_TRUE(std::string(GetScreen()["text"]).starts_with(reason));

    // The number has to be read before the socket is closed, since GetPort() asks the socket for
    // it.
    const int port = other.GetPort();
    other.m_socket.Close();
    // No key is pressed: within 6 s the application has to open the port on its own.
    m_clock.Pass(6000);
    PeerC peer;
    EXPECT_TRUE(peer.Connect(port));
    m_clock.Pass(2000);
    EXPECT_FALSE(peer.Read().empty());
    EXPECT_EQ(GetScreen()["text"], "");
}

TEST_F(FeedcastTest, TheReceiverCommands)
{
    const PeerC peer = OpenWithPeer();

    // A request is a call number, a running number and, after a colon, its arguments; the reply
    // repeats the running number and adds a result code. So "1,2" is answered by "2:0".
    struct CaseT {
        const char* m_szName;
        std::string m_request;
        std::string m_reply;
    };
    // The rows share one session, so their order matters: call 3 gives 27 before call 1 has
    // measured, 0 after it and 27 again after call 2. A target that starts with 1 is northing,
    // easting and height, one that starts with 0 is two angles. The time of 2026 doesn't fit into
    // 32 bits.
    const CaseT cases[] = {
        {"nothing is measured yet", "3,1", "1:27"},
        {"measure", "1,2", "2:0"},
        {"now it runs", "3,3", "3:0"},
        {"not sending", "5,4", "4:53"},
        {"send", "4,5", "5:0"},
        {"sending already", "4,6", "6:51"},
        {"turn away and back to a point", "7,7:1,1000,1040,101.5", "7:0"},
        {"the distance goes on after the turn", "3,8", "8:0"},
        {"search", "6,9:1", "9:0"},
        {"a direction that is none", "7,10:0,nan,1", "10:3080"},
        {"a point without its height", "7,11:1,1000,1040", "11:3080"},
        {"the time of 2026 in milliseconds", "8,12:1798068053156", "12:0,1798068053156,"},
        {"a time before 1970", "8,13:-5", "13:54"},
        {"stop measuring", "2,14", "14:0"},
        {"it has stopped", "3,15", "15:27"},
        {"stop sending", "5,16", "16:0"},
        {"unknown", "12,17", "17:3081"},
    };
    for (const CaseT& c : cases) {
        peer.Write("%R8Q," + c.m_request + "\r");
        std::string replies;
        // Waits up to 10 s in steps of 100 ms. Once sending is on, replies arrive between records,
        // hence the search instead of a comparison.
        for (int i = 0; i < 100 && replies.find("%R8P") == std::string::npos; ++i) {
            m_clock.Pass(100);
            replies += peer.Read();
        }
        EXPECT_NE(replies.find("%R8P,0," + c.m_reply), std::string::npos) << c.m_szName << ": " << replies;
        // Drains what still arrives, so that the next row doesn't begin with leftovers of this
        // one.
        m_clock.Pass(500);
        peer.Read();
    }

    // A turn under way is not cut short, and who comes in between is told so.
    peer.Write("%R8Q,7,20:0,3,1.5\r%R8Q,1,21\r%R8Q,1,22\r%R8Q,6,23\r%R8Q,2,24\r");
    // Answers come as requests are settled, not as they were sent: the turn, number 20, is asked
    // first and answered last.
    m_clock.Pass(10000);
    EXPECT_EQ(peer.Read(), "%R8P,0,21:3107\r\n%R8P,0,22:26\r\n%R8P,0,23:30\r\n%R8P,0,24:0\r\n%R8P,0,20:0\r\n");
    EXPECT_EQ(GetTitle(), "Measure");
}

TEST_F(FeedcastTest, EachRequestHasOneAnswerAndNobodyIsNeededAtTheInstrument)
{
    const PeerC peer = OpenWithPeer();
    peer.Write("%R8Q,8,1:5\r%R8Q,3,2\r%R8Q,8,3:5\r");
    m_clock.Pass(10000);
    // Request 2 overtakes request 1, so a receiver has to match answers by their running number
    // and not by their order.
    EXPECT_TRUE(peer.Read().starts_with("%R8P,0,2:3107\r\n%R8P,0,1:1292\r\n%R8P,0,3:0,5,"));

    constexpr int noDistance = 3;
    m_world.Fail(noDistance);
    // Empties the list, so that the check below sees only messages caused by the request.
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    peer.Write("%R8Q,1,4\r");
    m_clock.Pass(3000);
    EXPECT_EQ(peer.Read(), "%R8P,0,4:28\r\n");
    EXPECT_TRUE(TakeMessages().empty());

    // What can't even begin is answered, and the next one isn't refused for it.
    Act(R"([["Key", 1]])");
    m_clock.Pass(3000);
    for (const auto& [call, request, refusal] :
         {std::tuple("Turn", "%R8Q,7,5:1,1000,1040,101.5\r", "41"), {"Search", "%R8Q,6,5:1\r", "31"}}) {
        m_world.Refuse(call);
        // Refuse() makes one call fail. The first round expects its code, the second sends the
        // same request and expects 0; a request left open after the refusal would turn the second
        // away.
        for (const std::string answer : {refusal, "0"}) {
            peer.Write(request);
            m_clock.Pass(10000);
            EXPECT_EQ(peer.Read(), "%R8P,0,5:" + answer + "\r\n");
            peer.Write("%R8Q,3,6\r");
            m_clock.Pass(1000);
            EXPECT_EQ(peer.Read(), "%R8P,0,6:0\r\n") << "the distance goes on";
        }
    }

    // For the surveyor's own distances there is a message again.
    m_world.Fail(noDistance);
    Act(R"([["Key", 1]])");
    m_clock.Pass(3000);
    EXPECT_FALSE(TakeMessages().empty());
}

TEST_F(FeedcastTest, EachJobHasItsOwnLog)
{
    const auto getLog = [](const char* job) { return API::ToSystemPath(GetJobsFolder()) / job / "Vessel.log"; };
    for (const char* const job : {"Site", "Day 2"}) {
        if (job != std::string("Site")) {
            MakeJob(job);
            Activate(job, ABL::AppSystemInfoC::JM_MeasJob);
            GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // the station serves both
        }
        Open([&](FDC::FDCConfigC& config) {
            config.SetStreamDirectory(0);
            // The settings name the log of "Site" in both rounds. With directory 0 the folder is
            // nevertheless that of the open job, and only the file name is taken from here.
            config.SetStreamFile(StringC(getLog("Site").string()));  // where it was chosen
            config.SetAutoStart(true);
        });
        m_clock.Pass(2000);
        End();
        EXPECT_TRUE(std::filesystem::exists(getLog(job))) << job;
        std::filesystem::remove(getLog(job));
        // Matters in the second round, where it proves that nothing went to the folder named in
        // the settings.
        EXPECT_FALSE(std::filesystem::exists(getLog("Site")));
    }
}

TEST_F(FeedcastTest, TheSurveyorsMeanIsStoredWhileRecordsGoOut)
{
    TPI::MeasDataC averaging;
    averaging.Get();
    averaging.SetEDMMode(TPI::MeasDataC::EM_Averaging);
    averaging.Activate();
    m_world.SetNoise(0, 0.01);
    Open([](FDC::FDCConfigC&) {});
    // Sending starts first; key 0 on the first page then begins the averaging, and pressing it
    // again after 60 s ends it and stores the point.
    Act(R"([["Key", 2], ["Tab", 0], ["Key", 0]])");
    m_clock.Pass(60000);
    Act(R"([["Key", 0]])");
    m_clock.Pass(2000);
    EXPECT_GT(CountRecords(), 50);
    ASSERT_GE(CountPoints(), 1);
    const auto stored = ODM::DbTechnicalPointExtentC(GetJob()).Query().Get();
    // The prism lies due east of the station, so an error of the distance goes fully into the
    // easting. The tolerance is a quarter of the error of one distance, so it takes a mean to
    // pass.
    EXPECT_NEAR(stored->GetPosition().GetEasting(), 1040, 0.0025) << "a single distance is 10 mm off";
}

TEST_F(FeedcastTest, SettingsAreKeptAndAFileIsOnlyOverwrittenWhenAsked)
{
    CPI::Sensor()->SetPresent(CPI::SensorC::DE_SDCard, true);
    Open([](FDC::FDCConfigC& config) {
        config.SetStreamFile(StringC());
        config.SetStreamDirectory(0);
    });
    Act(R"([["Key", 5], ["Choose", 2, 3], ["Enter", 6, "2.5"], ["Tab", 1], ["Choose", 29, 1]])");
    EXPECT_EQ(GetText(FDC::FDCConfigControllerC::CT_NewFile), "Site.log");
    // ".03" is part of the name and not an ending, and blanks alone give no name. Further down
    // ".txt" does give way to ".log", and the name outlasts a change of folder and back.
    for (const auto& [typed, name] : {std::pair("Run 12.03", "Run 12.03.log"), {"  ", ""}, {"Trip", "Trip.log"}}) {
        Act(std::string(R"([["Enter", 126, ")") + typed + R"("]])");
        EXPECT_EQ(GetText(FDC::FDCConfigControllerC::CT_NewFile), name);
    }
    Act(R"([["Enter", 126, "Trip.txt"]])");
    Act(R"([["Choose", 29, 0], ["Choose", 29, 1]])");
    EXPECT_EQ(GetText(FDC::FDCConfigControllerC::CT_NewFile), "Trip.log");
    StringC folder;
    CPI::Sensor()->GetPath(CPI::SensorC::DE_Internal, CPI::SensorC::ftUserAscii, folder);
    const std::filesystem::path trip = std::filesystem::path(folder.ToUtf8()) / "Trip.log";
    // Ten bytes, which the size at the end is compared with: the file must be neither emptied nor
    // extended by then.
    std::ofstream(trip) << "yesterday\r";
    std::ofstream(std::filesystem::path(trip).replace_filename("Walk.log")) << "yesterday\r";
    TakeMessages();

    // A port that there is not would send nothing, and nobody would know why.
    Act(R"([["Choose", 10, 4], ["Enter", 22, "70000"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    // 70000 is above 65535, the highest port. The settings stay open after the message, so the
    // interface can be set back to the file.
    EXPECT_EQ(TakeMessages(), std::vector{48u});
    Act(R"([["Choose", 10, 7]])");

    // No: it is offered as a file to add to.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    // Trip.log exists by now, which raises the question. After No the page stays open and shows it
    // as the existing file.
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector{8570u});
    EXPECT_EQ(GetText(FDC::FDCConfigControllerC::CT_ExistingFile), "Trip.log");
    Act(R"([["Choose", 127, "Walk.log"], ["Choose", 10, 4], ["Choose", 10, 7]])");
    EXPECT_EQ(GetText(FDC::FDCConfigControllerC::CT_ExistingFile), "Walk.log") << "after a look at TCP";
    Act(R"([["Choose", 28, "SD card"]])");
    EXPECT_EQ(GetText(FDC::FDCConfigControllerC::CT_ExistingFile), "") << "the card has none";
    Act(R"([["Choose", 28, "Internal memory"]])");
    EXPECT_EQ(GetText(FDC::FDCConfigControllerC::CT_ExistingFile), "Walk.log");
    Act(R"([["Choose", 127, "Trip.log"]])");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Measure");
    EXPECT_EQ(std::filesystem::file_size(trip), 10u);

    FDC::FDCConfigC stored(FDC::AT_Feedcast);
    stored.Load();
    EXPECT_EQ(stored.GetStreamingCondition(), FDC::SC_DistanceOrHeight);
    EXPECT_EQ(stored.GetStreamingDistDiff(), 2.5);
    EXPECT_TRUE(stored.GetIsExistingFileUsed());
    // equivalent() compares the files themselves, so another spelling of the same path still
    // passes.
    EXPECT_TRUE(std::filesystem::equivalent(stored.GetStreamFile().ToUtf8(), trip));
}

TEST_F(FeedcastTest, TheCardStaysChosenWhileTheFolderIsThatOfTheJob)
{
    constexpr unsigned card = CPI::SensorC::DE_SDCard;
    CPI::Sensor()->SetPresent(card, true);
    Open([](FDC::FDCConfigC& config) {
        config.SetMemoryDevice(card);
        config.SetStreamDirectory(1);
    });
    // Folder 0 is that of the job, so the device shown changes to the internal memory. The card is
    // only hidden by this: it comes back with folder 1, even after the settings were accepted and
    // opened again.
    Act(R"([["Key", 5], ["Tab", 1], ["Choose", 29, 0], ["Tab", 0], ["Tab", 1]])");
    EXPECT_EQ(GetText(ItemT::MI_MemDevice), "Internal memory");
    Act(R"([["Key", 0], ["Key", 5], ["Tab", 1], ["Choose", 29, 1]])");
    EXPECT_EQ(GetText(ItemT::MI_MemDevice), "SD card");
}

TEST_F(FeedcastTest, RecordsGoToTheDeviceThatTheSettingsShow)
{
    CPI::SensorC& devices = *CPI::Sensor();
    const auto getFile = [&devices](unsigned device) {
        StringC folder;
        devices.GetPath(device, CPI::SensorC::ftUserAscii, folder);
        return std::filesystem::path(folder.ToUtf8()) / "Trip.log";
    };
    constexpr unsigned card = CPI::SensorC::DE_SDCard;
    // The card is pulled after the application was opened or is missing from the start. The
    // settings then show the card or the internal memory, and the file stored in the end has to
    // lie on the device shown.
    for (const bool wasThere : {true, false}) {
        // The card has to be in for its file to be written; whether it is there on opening is set
        // afterwards.
        devices.SetPresent(card, true);
        std::ofstream(getFile(card)) << "yesterday\r";
        std::ofstream(getFile(CPI::SensorC::DE_Internal)) << "last week\r";
        devices.SetPresent(card, wasThere);
        Open([](FDC::FDCConfigC& config) {
            config.SetMemoryDevice(card);
            config.SetIsExistingFileUsed(true);
            config.SetStreamFile("Trip.log");
        });
        devices.SetPresent(card, false);
        Act(R"([["Key", 5], ["Tab", 1]])");
        EXPECT_EQ(GetText(ItemT::MI_MemDevice), wasThere ? "SD card" : "Internal memory");
        // The card returns before the settings are accepted, so the files listed may no longer fit
        // the device shown. In that case the first press of key 0 keeps the page open and the
        // second accepts.
        devices.SetPresent(card, true);
        Act(R"([["Key", 0]])");
        EXPECT_EQ(GetTitle(), wasThere ? "Settings" : "Measure") << "the files shown were those of the internal memory";
        if (wasThere) {
            Act(R"([["Key", 0]])");
        }
        FDC::FDCConfigC stored(FDC::AT_Feedcast);
        stored.Load();
        EXPECT_EQ(stored.GetStreamFile().ToUtf8(), getFile(wasThere ? card : CPI::SensorC::DE_Internal));
        End();
    }
}

}  // namespace
