/*
 * Plays whole competitions through the user interface: keys, typed athletes and a simulated
 * instrument go in, and screen, scoreboard and results file are compared with what they should
 * hold. The fixture places a station, connects a pseudo-terminal as the scoreboard and offers
 * helpers that set up a circle, throw, and read back marks and tables. A throwing test opens an
 * event, sets up its circle and then declares attempts; a second Open stands for the next day and
 * shows what was kept. Helpers that read the scoreboard or the messages also use them up, so their
 * order within a test matters. Settings and set-ups are reached through AppModelC and shared with
 * the running application, which is why some tests put them back.
 */
#include "ABL_SerialDevice.h"
#include "ATH_AppModel.h"
#include "ATH_Application.h"
#include "ATH_Measure.h"
#include "ATH_PoleMeas.h"
#include "ATH_ThrowCentre.h"
#include "GMAT_DateTime.h"
#include "GUI_GeospatialViewCtrl.h"
#include "TPI_Correction.h"
#include "TPI_MeasData.h"
#include "TPI_Sensor.h"
#include "TST_Screen.h"

#include <fcntl.h>
#include <stdlib.h>
#include <unistd.h>
#include <fstream>
#include <utility>

namespace ATH {
namespace {

/// A stadium: circle, board and stands around the instrument, and a scoreboard at port 1.
class CompetitionTest : public TST::ScreenTestC {
protected:
    CompetitionTest()
    {
        // The scoreboard is connected before a test opens the application, so that the port is
        // there for the first result.
        PlugIn();
        m_world.SetTimes(0.0, 0.0, 0.0);
        m_world.PlaceStation(1000.0, 1000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
    }

    ~CompetitionTest() override
    {
        // Ends the application before its port is taken away. Some tests have ended it already, so
        // End has to bear a second call.
        End(EC_KEY_CONT);  // unasked
        Unplug();
    }

    void PlugIn()
    {
        // The test holds the master side, and the application opens the other side by name as if
        // it were a serial port. O_NONBLOCK lets ReadBoard return at once when nothing was sent.
        m_board = posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK);
        // Both calls are needed before the other side can be opened.
        EXPECT_TRUE(grantpt(m_board) == 0 && unlockpt(m_board) == 0);
        ABL::SerialDeviceC::SetPort("Port1", ptsname(m_board), 115200);
    }

    void Unplug() const
    {
        // The application is told to forget the port before the master side goes; from then on a
        // result can't be delivered, as with a scoreboard that is switched off.
        ABL::SerialDeviceC::SetPort("Port1", "", 0);
        close(m_board);
    }

    /// What it got since the last call.
    std::string ReadBoard() const
    {
        char text[4096];
        // Takes whatever is waiting, up to 4096 bytes, so a call whose result is ignored serves to
        // discard earlier results. With nothing waiting read fails, and the text is empty.
        const ssize_t size = read(m_board, text, sizeof text);
        return size > 0 ? std::string(text, static_cast<std::size_t>(size)) : "";
    }

    void Open(int event, bool goOn = false)
    {
        // Messages are answered without the test's help. A question gets a yes only if AnswerYes
        // was called before it; tests that leave this out rely on the other answer.
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        Start(new ApplicationC, APP_ID);
        if (goOn) {
            // Meant for the question whether to resume the set-up from before, so it has to be
            // given before the event is chosen.
            AnswerYes();
        }
        Act(R"([["Item", )" + std::to_string(event) + R"(], ["Key", 0]])");
        // Discards what was said while opening, so that a test counts from zero.
        GetMessages();
    }

    /// F2 with the prism there.
    void Measure(double e, double n, double h = 100.0)
    {
        // The same prism is moved for each measurement. Key 1 is F2, and the second that passes
        // afterwards lets the distance arrive.
        m_world.PlacePrism("P", e, n, h);
        m_world.AimAt("P");
        Act(R"([["Key", 1]])");
        m_clock.Pass(1000);
    }

    void MeasureAndStore(double e, double n, double h = 100.0)
    {
        Measure(e, n, h);
        // Key 2 is F3. What it stores depends on the screen in front: a centre, a point of the
        // edge, the end of a board or a throw.
        Act(R"([["Key", 2]])");
    }

    /// A circle of 1.25 m around 1020, 1020.
    void SetUpCircle()
    {
        // The points lie east, north and west of the centre, each 1.25 away. The third one brings
        // up the result, the next F3 takes it, and item 3 opens the throws, where the helper
        // leaves the test.
        Act(R"([["Item", 2]])");
        MeasureAndStore(1021.25, 1020.0);
        MeasureAndStore(1020.0, 1021.25);
        MeasureAndStore(1018.75, 1020.0);
        Act(R"([["Key", 2], ["Item", 3]])");
    }

    void Throw(const std::string& athlete, double mark, int key = GUI::F3)
    {
        Act(R"([["Enter", 1, ")" + athlete + R"("]])");
        // Throws go due north, and 1021.25 is the northern point of the edge, so the prism stands
        // at the mark itself as long as the radius is 1.25. The key decides what becomes of it: F3
        // sends and logs, SHIFT_F3 logs without sending, F5 declares a foul.
        Measure(1020.0, 1021.25 + mark);
        Press(key);
    }

    static void Press(int key) { Act(R"([["Key", )" + std::to_string(key) + "]]"); }

    static void AnswerYes() { GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes); }

    /// The messages that had to be answered since the last call.
    static int GetMessages()
    {
        // Messages numbered 0 are left out. The list is emptied as well, so a call without a check
        // starts a new count.
        return static_cast<int>(std::ranges::count_if(TakeMessages(), [](unsigned number) { return number != 0; }));
    }

    static std::string GetMark()
    {
        const auto ctrl = GetCtrl(MeasureControllerC::LN_Mark);
        // A missing line gives a word of its own, so that it can't pass for an empty mark.
        return ctrl.is_null() ? "missing" : std::string(ctrl["properties"]["mark"]);
    }

    static std::string GetTable()
    {
        std::string table;
        const auto list = GetCtrl("#0");
        for (const auto& row : list["rows"]) {
            // The ranking has three cells, place, athlete and mark; the list of results has two.
            table += std::string(row["cells"][0]) + " " + std::string(row["cells"][1]) +
                     (row["cells"].size() == 3 ? " " + std::string(row["cells"][2]) : "") + "\n";
        }
        return table;
    }

    static std::string GetLogPath() { return AppModelC::GetConfigModel().GetLogFilePath().ToUtf8(); }

    static int CountInLog(const std::string& text)
    {
        // Opened anew for each count, so that what was written since is seen, and in binary, so
        // that \r\n can be searched for. A file that can't be opened counts as empty.
        std::ifstream file(GetLogFile(), std::ios::binary);
        const std::string log((std::istreambuf_iterator<char>(file)), {});
        int count = 0;
        for (std::size_t place = log.find(text); place != log.npos; place = log.find(text, place + 1)) {
            ++count;
        }
        return count;
    }

    static std::string GetLogFile()
    {
        std::string path = GetLogPath();
        // The application's path may have backslashes, which the host's file functions don't take
        // as separators.
        std::replace(path.begin(), path.end(), '\\', '/');
        return path;
    }

    // Master side of the scoreboard's line; PlugIn sets a new one.
    int m_board = -1;
};

TEST_F(CompetitionTest, ThrowsReachBoardLogAndRanking)
{
    TPI::MeasDataC instrument;
    instrument.Get();
    // A value of the user's own, compared after the application has ended: the height in force
    // must be back by then.
    instrument.SetReflectorHeight(1.75F, 3);
    instrument.Activate();

    Open(AE_Discus);
    SetUpCircle();
    EXPECT_TRUE(GetCtrl(1)["text"].get<std::string>().empty()) << "no athlete by a point id of the job";
    Throw("101", 45.6789);
    // The mark is cut, not rounded, and right-aligned to six places between the bytes 2 and 3. A
    // foul puts an x in the last place, and 7.50 gets two blanks.
    EXPECT_EQ(ReadBoard(), "\x02 45.67\x03\r\n");
    Throw("Team 1", 50.001);
    EXPECT_EQ(ReadBoard(), "\x02 50.00\x03\r\n");
    Throw("Team 2", 61.5, GUI::F5);
    EXPECT_EQ(ReadBoard(), "\x02     x\x03\r\n");
    Throw("Team 2", 7.5);
    EXPECT_EQ(ReadBoard(), "\x02  7.50\x03\r\n");
    Throw("101", 52.345);
    ReadBoard();
    // A foul needs no distance, and nobody is asked.
    Act(R"([["Enter", 1, "102"], ["Key", 4]])");
    EXPECT_EQ(ReadBoard(), "\x02     x\x03\r\n");
    EXPECT_EQ(GetMessages(), 0);
    // Six declarations make six entries, the two fouls among them. The ranking below has three
    // rows, since it takes the best mark of each athlete and 102 has none.
    EXPECT_EQ(CountInLog(">> Discus distance measure (20"), 6);
    EXPECT_EQ(CountInLog(" Distance: Foul\r\n"), 2);

    Press(GUI::SHIFT_F5);
    EXPECT_EQ(GetScreen()["ctrls"][0]["rowCount"], 6);
    Press(GUI::F5);
    EXPECT_EQ(GetTable(), "1 101 52.34\n2 Team 1 50.00\n3 Team 2 7.50\n");

    End();
    instrument.Get();
    EXPECT_EQ(instrument.GetReflectorHeight(), 1.75F) << "as before";

    // The next day, or after a power cut.
    Open(AE_Discus, true);
    // The circle isn't measured again: the resumed set-up gives the menu its third item at once.
    Act(R"([["Item", 3]])");
    Throw("103", 51.0);
    Press(GUI::SHIFT_F5);
    Press(GUI::F5);
    // The marks of the first run come from the results file, and the new 51.00 is sorted in
    // between them.
    EXPECT_EQ(GetTable(), "1 101 52.34\n2 103 51.00\n3 Team 1 50.00\n4 Team 2 7.50\n");
}

/// In another job the same coordinates are another place.
TEST_F(CompetitionTest, ACircleBelongsToItsJob)
{
    Open(AE_Discus);
    SetUpCircle();
    End();
    MakeJob("Arena");
    // The circle was measured in the job that was active before Arena was made; resuming must be
    // offered there and not in Arena.
    for (const auto& [job, isOffered] : {std::pair("Arena", 0), {"Site", 1}}) {
        SCOPED_TRACE(job);
        ASSERT_TRUE(Activate(job, ABL::AppSystemInfoC::JM_MeasJob));
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        Start(new ApplicationC, APP_ID);
        // Open isn't used here because it discards the messages, and the question is what this
        // test counts.
        Act(R"([["Item", 1], ["Key", 0]])");
        constexpr unsigned goOn = 8603;
        EXPECT_EQ(std::ranges::count(TakeMessages(), goOn), isOffered);
        End();
    }
}

TEST_F(CompetitionTest, MarksCountOnTheGround)
{
    TPI::CorrectionC correction;
    correction.Get();
    // With -400 ppm the 71.255 m from the centre to the prism shrink by 0.0285 m in the grid,
    // which would turn 70.005 into 69.97.
    correction.SetPpm(-400.0F);
    correction.Activate();
    Open(AE_Discus);
    SetUpCircle();
    Throw("101", 70.005);
    EXPECT_EQ(ReadBoard(), "\x02 70.00\x03\r\n") << "and not 69.97, as in the job's grid";
}

TEST_F(CompetitionTest, TheLastDeclarationOfAnAttemptCounts)
{
    Open(AE_Discus);
    SetUpCircle();
    Throw("101", 45.0);
    Throw("102", 44.0);
    // The menu was open meanwhile: the attempt is sent once more, and stays one.
    Act(R"([["Escape"], ["Item", 3]])");
    Press(GUI::SHIFT_F2);
    // Sending a recalled attempt as valid again brings a question, and this answers it. The entry
    // count stays at 2 because it is still the same attempt.
    AnswerYes();
    Press(GUI::F3);
    EXPECT_EQ(GetMessages(), 1);
    EXPECT_EQ(CountInLog(">> Discus distance measure (20"), 2);
    // The red flag came late.
    Press(GUI::SHIFT_F2);
    EXPECT_EQ(GetMark(), "44.00");
    Press(GUI::F5);
    EXPECT_EQ(GetMessages(), 0) << "the same athlete";
    // Sent again as valid only after a question, here under another athlete.
    Throw("101", 46.0);
    Press(GUI::SHIFT_F2);
    AnswerYes();
    // The 46.00 passes from 101 to 104. That leaves 101 with the earlier 45.00, while 102 drops
    // out through the late foul.
    Act(R"([["Enter", 1, "104"], ["Key", 2]])");
    EXPECT_EQ(GetMessages(), 1);
    const std::string ranking = "1 104 46.00\n2 101 45.00\n";
    Press(GUI::SHIFT_F5);
    Press(GUI::F5);
    EXPECT_EQ(GetTable(), ranking);
    End();
    Open(AE_Discus, true);
    Act(R"([["Item", 3], ["Key", 10], ["Key", 4]])");
    // The same ranking has to come out of the file alone, so the corrections must have been logged
    // too.
    EXPECT_EQ(GetTable(), ranking) << "from the log";
}

TEST_F(CompetitionTest, AMeasuredThrowIsNotGivenUpUnasked)
{
    Open(AE_Discus);
    SetUpCircle();
    Throw("101", 45.0);
    // 102 has been measured but not declared when SHIFT_F2 asks for the attempt before. Without a
    // yes the 44.00 stays; with it the 45.00 of 101 takes its place.
    Throw("102", 44.0, GUI::SHIFT_F2);  // to correct the one before
    EXPECT_EQ(GetMessages(), 1);
    EXPECT_EQ(GetMark(), "44.00");
    AnswerYes();
    Press(GUI::SHIFT_F2);
    EXPECT_EQ(GetMark(), "45.00");
}

TEST_F(CompetitionTest, TheRankingIsTheSameTheNextTime)
{
    // Neither what was logged or not sent in between, nor the order of the declarations may matter.
    const auto getRanking = [] {
        Press(GUI::SHIFT_F5);
        Press(GUI::F5);
        return GetTable();
    };
    const auto openAgain = [this] {
        End();
        Open(AE_Discus, true);
        Act(R"([["Item", 3]])");
    };
    Open(AE_Discus);
    SetUpCircle();
    Throw("101", 60.0);
    m_clock.Pass(2000);
    Throw("102", 50.0, GUI::SHIFT_F3);
    Press(GUI::SHIFT_F2);
    // SHIFT_F2 recalls the attempt that was sent last. The throw of 102 was logged without being
    // sent, so 101 comes back and not 102.
    EXPECT_EQ(GetMark(), "60.00");
    Press(GUI::F5);
    EXPECT_EQ(getRanking(), "1 102 50.00\n");
    // The ranking is read twice, from the running program and after a restart, and has to agree.
    openAgain();
    EXPECT_EQ(getRanking(), "1 102 50.00\n");

    openAgain();
    // A foul of 103 becomes a valid 55.00 of 104 and then a foul again. Had an intermediate state
    // survived, 103 or 104 would stand above 102.
    Throw("103", 55.0, GUI::F5);
    Press(GUI::SHIFT_F2);
    AnswerYes();
    Act(R"([["Enter", 1, "104"], ["Key", 2]])");
    Press(GUI::SHIFT_F2);
    Press(GUI::F5);
    EXPECT_EQ(getRanking(), "1 102 50.00\n");
    openAgain();
    EXPECT_EQ(getRanking(), "1 102 50.00\n");
}

TEST_F(CompetitionTest, OneAttemptCountsForOneAthlete)
{
    const auto recall = [](const std::string& athlete, int key) {
        Press(GUI::SHIFT_F2);
        AnswerYes();
        Act(R"([["Enter", 1, ")" + athlete + R"("], ["Key", )" + std::to_string(key) + "]]");
    };
    const std::string ranking = "1 101 46.00\n";
    Open(AE_Discus);
    SetUpCircle();
    Throw("101", 46.0, GUI::F5);
    // The foul of 101 is made a valid throw of 102 and then given back to 101, so one row may
    // remain and not two.
    recall("102", GUI::F3);
    recall("101", GUI::F3);
    m_clock.Pass(2000);
    // A foul under another number doesn't take over the valid throw that was recalled: 101 keeps
    // the 46.00, and 103 gets a foul without a mark.
    recall("103", GUI::F5);  // who steps over the edge while the attempt before is still on the screen
    Press(GUI::SHIFT_F2);
    EXPECT_EQ(GetMark(), "") << "nothing was measured for this one";
    Press(GUI::SHIFT_F5);
    Press(GUI::F5);
    EXPECT_EQ(GetTable(), ranking);
    End();
    Open(AE_Discus, true);
    Act(R"([["Item", 3], ["Key", 10], ["Key", 4]])");
    EXPECT_EQ(GetTable(), ranking) << "from the log";
}

TEST_F(CompetitionTest, AFoulOfTheWrongAthleteIsTakenBack)
{
    Open(AE_Discus);
    SetUpCircle();
    Throw("101", 45.0);
    Act(R"([["Enter", 1, "102"], ["Key", 4]])");  // it was 103
    m_clock.Pass(2000);
    Press(GUI::SHIFT_F2);
    // The recalled attempt is a foul, so another number typed for it corrects the athlete: 103
    // replaces 102 in the results.
    EXPECT_EQ(GetText(1), "102");
    AnswerYes();
    Act(R"([["Enter", 1, "103"], ["Key", 4]])");
    // The attempt before is still on the screen when the next athlete steps over the edge.
    m_clock.Pass(2000);
    Throw("104", 44.0);
    Press(GUI::SHIFT_F2);
    AnswerYes();
    // Here the recalled attempt is a valid throw. The foul of 105 is therefore a new attempt, and
    // the 44.00 of 104 stays.
    Act(R"([["Enter", 1, "105"], ["Key", 4]])");
    const std::string results = "101 45.00\n103 X\n104 44.00\n105 X\n";
    for (int i = 0; i < 3; ++i) {
        // The key is pressed once to open the results and then to change their order; GetTable
        // reads what the last press leaves.
        Press(GUI::SHIFT_F5);  // the results, then sorted by athlete
    }
    EXPECT_EQ(GetTable(), results);
    End();
    Open(AE_Discus, true);
    Act(R"([["Item", 3], ["Key", 10]])");
    EXPECT_EQ(GetTable(), results) << "from the log";
}

/// The throw before is still on the screen: logged, and not sent.
TEST_F(CompetitionTest, AFoulIsNoThrowOfTheAthleteBefore)
{
    Open(AE_Discus);
    SetUpCircle();
    Throw("201", 55.5, GUI::SHIFT_F3);
    Act(R"([["Enter", 1, "202"], ["Key", 4]])");
    m_clock.Pass(2000);
    Press(GUI::SHIFT_F2);
    // Discards the x of the foul, so that the next reading shows what the F3 after it sends.
    ReadBoard();
    AnswerYes();
    Press(GUI::F3);
    // The foul has no measurement, so there is nothing to send as valid. The 55.50 on the screen
    // is the throw of 201 and must not be declared for 202.
    EXPECT_EQ(ReadBoard(), "");
    Press(GUI::SHIFT_F5);
    EXPECT_EQ(GetTable(), "202 X\n201 55.50\n");
}

TEST_F(CompetitionTest, FoulsThatNoScoreboardGetsAreEachTheirOwn)
{
    Open(AE_Discus);
    SetUpCircle();
    // Nothing can be sent from here on, so the program can't tell attempts apart by what was sent
    // last.
    Unplug();
    Throw("201", 55.5, GUI::F5);
    for (const char* const athlete : {"202", "203"}) {
        m_clock.Pass(60000);
        Act(R"([["Enter", 1, ")" + std::string(athlete) + R"("], ["Key", 4]])");
    }
    // Repeats the foul of 203 and must not add a fourth row.
    Press(GUI::F5);  // again, for the scoreboard
    Press(GUI::SHIFT_F5);
    EXPECT_EQ(GetTable(), "203 X\n202 X\n201 X\n");
}

TEST_F(CompetitionTest, AnAttemptNeedsAnAthleteOfItsOwn)
{
    Open(AE_Discus);
    SetUpCircle();
    Throw("101", 41.0, GUI::SHIFT_F3);
    // A look at the results and back must not bring the number of 101 along for the next throw.
    Press(GUI::SHIFT_F5);
    Press(GUI::F1);
    MeasureAndStore(1020.0, 1021.25 + 42.0);  // of somebody whose number isn't typed yet
    // The 42.00 has no athlete yet, so F3 sends nothing; it isn't given to 101, and it waits for a
    // number.
    EXPECT_EQ(ReadBoard(), "");
    Act(R"([["Enter", 1, "102"], ["Key", 2]])");
    // Recalling 102 puts its number on the screen, and the throw measured next still needs one of
    // its own.
    Press(GUI::SHIFT_F2);
    MeasureAndStore(1020.0, 1021.25 + 43.0);
    Act(R"([["Enter", 1, "103"], ["Key", 2]])");
    Unplug();
    Throw("104", 44.0);
    PlugIn();
    // The 44.00 of 104 was logged but not delivered. The new distance is another attempt and must
    // not be taken for a repetition of it.
    MeasureAndStore(1020.0, 1021.25 + 45.0);
    Act(R"([["Enter", 1, "104"], ["Key", 8]])");
    Throw("104", 46.0);  // typed again, it counts
    Press(GUI::SHIFT_F5);
    // Latest first. The three marks of 104 are three attempts, because the number was typed for
    // each.
    EXPECT_EQ(GetTable(), "104 46.00\n104 45.00\n104 44.00\n103 43.00\n102 42.00\n101 41.00\n");
}

TEST_F(CompetitionTest, ADeadBoardLosesNothingAndDoublesNothing)
{
    Open(AE_Discus);
    SetUpCircle();
    Unplug();
    Throw("101", 45.0);
    EXPECT_EQ(GetMessages(), 1);
    EXPECT_EQ(GetMark(), "45.00") << "to be sent again";
    // A second try while the line is still dead; the results then show one row and not two.
    Press(GUI::F3);
    Press(GUI::SHIFT_F5);
    EXPECT_EQ(GetTable(), "101 45.00\n") << "it counts all the same";
    EXPECT_EQ(GetTitle(), "Discus by time");
    Press(GUI::F1);
    // Clears the earlier messages, so that the one counted below comes from Escape.
    GUI::ScreenC::Instance()->TakeMessages();
    // The screen can't be left while the result is undelivered.
    ActRefused(R"([["Escape"]])");
    const auto messages = GUI::ScreenC::Instance()->TakeMessages();
    ASSERT_EQ(messages.size(), 1U);
    EXPECT_EQ(messages[0].m_strText.Left(34), L"The result is in the results file,");
    PlugIn();
    Press(GUI::F3);
    EXPECT_EQ(ReadBoard(), "\x02 45.00\x03\r\n");
    // Three presses of F3, the last one delivered, have left one entry in the file.
    EXPECT_EQ(CountInLog("Athlete ID: 101"), 1);
    Press(GUI::SHIFT_F5);
    EXPECT_EQ(GetTable(), "101 45.00\n");

    // What is said of the attempt before isn't that of one that nobody got.
    Press(GUI::F1);
    Unplug();
    Act(R"([["Enter", 1, "102"]])");
    Press(GUI::F5);
    // The foul of 102 reached nobody, so the line that tells of the last sending has to be hidden.
    EXPECT_FALSE(GetCtrl(MeasureControllerC::LN_Status)["visible"]);
    Press(GUI::SHIFT_F2);
    // SHIFT_F2 passes over the undelivered foul and returns to the 45.00 of 101.
    EXPECT_EQ(GetText(MeasureControllerC::LN_Status), "Sent as valid.");
}

TEST_F(CompetitionTest, AMarkFromBeforeIsNeverDeclared)
{
    Open(AE_Discus);
    SetUpCircle();
    Act(R"([["Enter", 1, "101"]])");
    Measure(1020.0, 1061.25);
    EXPECT_EQ(GetMark(), "40.00");
    // The next distance finds no prism.
    m_world.RemovePrisms();
    Press(GUI::F2);
    m_clock.Pass(1000);
    EXPECT_EQ(GetMark(), "");
    Press(GUI::F3);
    EXPECT_EQ(ReadBoard(), "");
    // Without a station a distance has no place.
    m_world.SetUpStation("");
    // With the station taken away the distance can't be turned into coordinates, so there is no
    // mark and a text says why.
    Measure(1020.0, 1061.25);
    EXPECT_EQ(GetMark(), "");
    EXPECT_EQ(GetScreen()["info"], "The instrument has no station. Set it up with Placewise first.");
    m_world.SetUpStation("S1");
    // Without an athlete it is kept until there is one.
    Act(R"([["Enter", 1, ""]])");
    Measure(1020.0, 1051.25);
    // The number is empty, so nothing is sent, but the 30.00 is kept: it goes out below as soon as
    // 102 is typed, without another distance.
    Press(GUI::F3);
    EXPECT_EQ(ReadBoard(), "");
    Act(R"([["Enter", 1, "102"], ["Key", 2]])");
    EXPECT_EQ(ReadBoard(), "\x02 30.00\x03\r\n");
    // A second press has nothing to send.
    Act(R"([["Enter", 1, "102"], ["Key", 2]])");
    EXPECT_EQ(ReadBoard(), "");
}

TEST_F(CompetitionTest, AKeyPressedTooEarlySaysSo)
{
    Open(AE_Discus);
    SetUpCircle();
    m_world.PlacePrism("P", 1020.0, 1061.25, 100.0);
    m_world.AimAt("P");
    // The distance now takes time, and the clock stands still between the two keys that follow, so
    // F3 arrives while the instrument is measuring.
    m_world.SetTimes(2.0, 0.0, 0.0);
    Act(R"([["Enter", 1, "101"], ["Key", 1], ["Key", 2]])");
    EXPECT_EQ(GetScreen()["info"], "The instrument is still at work: nothing is stored yet.");
    m_clock.Pass(3000);
    // The early F3 isn't remembered and carried out later; it has to be pressed again when the
    // distance is there.
    EXPECT_EQ(ReadBoard(), "");
    Press(GUI::F3);
    EXPECT_EQ(ReadBoard(), "\x02 40.00\x03\r\n");
}

TEST_F(CompetitionTest, EachThrowingEventHasItsOwnCentre)
{
    Open(AE_Discus);
    SetUpCircle();
    // Back to the choice of events without ending the application. The circle of the discus must
    // not serve for the javelin.
    Act(R"([["Escape"], ["Escape"], ["Item", 4], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Javelin");
    EXPECT_EQ(GetScreen()["items"].size(), 2U) << "no throws before there is an arc";
    Act(R"([["Item", 2]])");
    // The order of the ends decides on which side the centre lies. This way round it comes to lie
    // in front of the line, at 1030 + 7.7460.
    MeasureAndStore(1022.0, 1030.0);  // the wrong end first
    MeasureAndStore(1018.0, 1030.0);
    EXPECT_TRUE(GetCtrl(3).is_null()) << "two ends agree with any radius";
    Act(R"([["Key", 2], ["Item", 1], ["Tab", 1]])");
    Measure(1020.0, 1030.254);
    // From 1037.7460 the point is 7.4920 away. With the centre on the right side it would be close
    // to 8, so the check gives the wrong order away.
    EXPECT_EQ(GetText(3), "7.4920") << "but not the middle of the arc";
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Escape"], ["Item", 2]])");
    MeasureAndStore(1018.0, 1030.0);
    MeasureAndStore(1022.0, 1030.0);
    Act(R"([["Key", 2], ["Item", 3], ["Enter", 1, "7"]])");
    Measure(1020.0, 1092.255);  // the centre lies 7.7460 behind the line between the ends
    // With the ends in the right order the centre is at 1030 - 7.7460 = 1022.2540. The prism is
    // 70.0010 from it, which leaves 62.00 beyond the radius of 8.
    EXPECT_EQ(GetMark(), "62.00");
}

TEST_F(CompetitionTest, ARadiusPutRightBesideTheArcMovesItsCentre)
{
    Open(AE_Javelin);
    Act(R"([["Item", 2]])");
    MeasureAndStore(1018.0, 1030.0);
    MeasureAndStore(1022.0, 1030.0);
    // From the result the settings are opened, the fourth radius is set to 10, and the result
    // comes back with both ends still known.
    Act(R"([["Key", 6], ["Key", 4], ["Enter", 4, "10"], ["Key", 0], ["Key", 0]])");
    EXPECT_EQ(GetText(ThrowCircleResultDialogC::LN_StoredRadius), "10.0000");
    Act(R"([["Key", 2], ["Item", 3]])");
    Measure(1020.0, 1092.207);  // the centre lies 9.7980 behind the line between the ends
    // The new centre is at 1030 - 9.7980 = 1020.2020, and 72.0050 - 10 gives 62.00. Had it stayed
    // where the radius of 8 put it, the mark would be 59.95.
    EXPECT_EQ(GetMark(), "62.00");
}

TEST_F(CompetitionTest, TheCentreCanBeMeasuredAndChecked)
{
    Open(AE_Hammer);
    Act(R"([["Item", 1]])");
    // The tab is refused as long as no centre has been stored, and the message is the one that
    // says so.
    ActRefused(R"([["Tab", 1]])");
    EXPECT_EQ(GetMessages(), 1) << "no centre to check";
    MeasureAndStore(1020.0, 1020.0);
    Act(R"([["Tab", 1]])");
    Measure(1021.07, 1020.0);
    // 1.0700 is the distance measured from the centre, not the 1.0675 of the settings.
    EXPECT_EQ(GetText(3), "1.0700");
    Press(GUI::F3);
    EXPECT_EQ(CountInLog(" Measured circle radius: \t 1.070000 \r\n"), 1);
    // Measured once more and not stored, so that Escape has something that it could ask about.
    Measure(1021.07, 1020.0);
    GetMessages();
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetMessages(), 0) << "a check may be left as it is";
    Act(R"([["Item", 3], ["Enter", 1, "7"]])");
    Measure(1020.0, 1071.0681);
    // The prism is 51.0681 from the centre; less the 1.0675 of the hammer circle that is 50.0006.
    EXPECT_EQ(GetMark(), "50.00");
}

TEST_F(CompetitionTest, AMeasuredRadiusWaitsOnItsPage)
{
    const std::string centre = " Centre Point: \t X = ";
    const std::string radius = " Measured circle radius: \t 1.070000 \r\n";
    const auto getRadius = [] { return GetText(ThrowCentreControllerC::LN_MeasuredRadius); };
    Open(AE_Hammer);
    Act(R"([["Item", 1]])");
    MeasureAndStore(1020.0, 1020.0);
    // The entries are counted from here, after the one centre that was meant to be stored.
    const int centres = CountInLog(centre);
    Act(R"([["Tab", 1]])");
    Measure(1021.07, 1020.0);
    Act(R"([["Tab", 0]])");
    GetMessages();
    // On the measuring page F3 would store a centre. The point measured on the check page must not
    // be taken for one.
    Press(GUI::F3);
    EXPECT_EQ(GetMessages(), 1) << "it is no centre";
    EXPECT_EQ(CountInLog(centre), centres);
    Act(R"([["Tab", 1], ["Key", 6], ["Key", 4], ["Enter", 2, "1.2"], ["Key", 0], ["Key", 0]])");
    EXPECT_EQ(GetText(ThrowCentreControllerC::LN_StoredRadius), "1.2000");
    // The point waited while the page was changed and the settings were open. The stored radius
    // follows the settings, the measured one doesn't.
    EXPECT_EQ(getRadius(), "1.0700") << "whatever it should be";
    const int checks = CountInLog(radius);
    Press(GUI::F3);
    EXPECT_EQ(CountInLog(radius), checks + 1);
    // Once logged the point is gone, so the same check can't be stored twice.
    EXPECT_EQ(getRadius(), "");

    Measure(1021.07, 1020.0);
    m_world.Fail(3);
    Press(GUI::F2);
    m_clock.Pass(1000);
    // The start of the failed distance has already dropped the point before it; going to the other
    // page and back must not bring it up again.
    Act(R"([["Tab", 0], ["Tab", 1]])");
    EXPECT_EQ(getRadius(), "") << "a distance that failed was to another place";
}

TEST_F(CompetitionTest, AMeasuredThrowGoesByTheRadiusThatWasPutRight)
{
    Open(AE_Hammer);
    Act(R"([["Item", 1]])");
    MeasureAndStore(1020.0, 1020.0);
    Act(R"([["Key", 3], ["Item", 3], ["Enter", 1, "7"]])");
    // With the hammer's own 1.0675 this is 50.18. The 1.25 set afterwards makes it 50.00, on the
    // screen, in the map and at the scoreboard.
    Measure(1020.0, 1071.25);
    Act(R"([["Key", 6], ["Key", 4], ["Enter", 2, "1.25"], ["Key", 0], ["Key", 0]])");
    EXPECT_EQ(GetMark(), "50.00");
    auto* const map = GUI::ScreenC::Instance()->GetMap(std::to_string(MeasureControllerC::LN_Map));
    EXPECT_NE(map->GetSvg(400, 400).find("50.00"), std::string::npos);
    ReadBoard();
    Press(GUI::F3);
    EXPECT_NE(ReadBoard().find("50.00"), std::string::npos);
}

TEST_F(CompetitionTest, ACentreMeasuredAgainIsNotDroppedUnasked)
{
    Open(AE_Hammer);
    Act(R"([["Item", 1]])");
    MeasureAndStore(1020.0, 1020.0);
    // A second centre is measured but not stored, and it lies one metre north of the first.
    Measure(1020.0, 1021.0);
    for (const char* leave : {R"([["Key", 3]])", R"([["Tab", 1]])"}) {  // "Done", and the check
        GetMessages();
        // With a no the screen has to stay, or the second way out couldn't be tried in the same
        // loop.
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
        std::string error;
        // Called on the screen directly with an error text that isn't looked at, as the step is
        // expected to be held back.
        GUI::ScreenC::Instance()->Act(leave, error);
        EXPECT_EQ(GetMessages(), 1) << leave;
    }
    Act(R"([["Key", 2], ["Key", 3], ["Item", 3], ["Enter", 1, "7"]])");
    Measure(1020.0, 1072.0681);
    // 1072.0681 - 1021 - 1.0675 = 50.0006, so the second centre counts. From the first one it
    // would be 51.00.
    EXPECT_EQ(GetMark(), "50.00");
}

TEST_F(CompetitionTest, TheResultOfANewCircleHasNoKeyForTheOldOne)
{
    Open(AE_Discus);
    SetUpCircle();
    End();
    Open(AE_Discus);
    // The menu offers the set-up from before under F4. On the result of a new circle the same key
    // must do nothing, or the old centre would be used by mistake.
    EXPECT_EQ(GetKeyLabel(GUI::F4), "Go on");
    Act(R"([["Item", 2]])");
    MeasureAndStore(1031.25, 1020.0);
    MeasureAndStore(1030.0, 1021.25);
    MeasureAndStore(1028.75, 1020.0);
    ActRefused(R"([["Key", 3]])");
    Act(R"([["Key", 2], ["Item", 3], ["Enter", 1, "7"]])");
    Measure(1030.0, 1071.25);
    // The new centre is at 1030, 1020. From the old one at 1020, 1020 the same prism would give
    // 50.96.
    EXPECT_EQ(GetMark(), "50.00");
}

TEST_F(CompetitionTest, OneEndMeasuredTwiceMakesNoSetUp)
{
    // For these events the chosen item measures two ends, which together fix a line.
    for (const auto& [event, item] : {std::pair(AE_HorizontalJumps, 1), {AE_PoleVault, 2}, {AE_Javelin, 2}}) {
        SCOPED_TRACE(event);
        Open(event);
        Act(R"([["Item", )" + std::to_string(item) + "]]");
        MeasureAndStore(1030.0, 1010.0);
        // Less than a millimetre from the first point: a line through the two would have no
        // reliable direction, so the set-up is refused with a message.
        MeasureAndStore(1030.0004, 1010.0006);
        EXPECT_EQ(GetMessages(), 1);
        EXPECT_EQ(GetKeyLabel(GUI::F4), "");
        End();
    }
}

TEST_F(CompetitionTest, JumpsAreMeasuredFromTheBoard)
{
    Open(AE_HorizontalJumps);
    Act(R"([["Item", 1]])");
    MeasureAndStore(1030.0, 1010.0);
    MeasureAndStore(1030.0, 1011.22);
    // A look at the set-up that is left again changes nothing.
    Act(R"([["Item", 1], ["Key", 5], ["Item", 2], ["Enter", 1, "A 12"]])");
    // The board runs north along 1030, so a jump is the distance east of that line. The landing
    // lies beyond the end at 1011.22 and still counts square to the line: 8.2567, cut to 8.25.
    Measure(1038.2567, 1012.0);
    EXPECT_EQ(GetMark(), "8.25");
    // Shows a third decimal for a while; after ten seconds the mark is back to two.
    Press(GUI::SHIFT_F4);
    EXPECT_EQ(GetMark(), "8.256");
    m_clock.Pass(10100);
    EXPECT_EQ(GetMark(), "8.25");
    // Settings and back: the jump is still there.
    Act(R"([["Key", 6], ["Key", 0]])");
    EXPECT_EQ(GetMark(), "8.25");
    Press(GUI::F3);
    EXPECT_EQ(ReadBoard(), "\x02  8.25\x03\r\n");
    // Cut twice, these would be 8.19.
    Act(R"([["Enter", 1, "B 7"]])");
    // 8.20003 cut to 8.20 may be held as a little less than that, and a second cut would then take
    // away another centimetre.
    Measure(1038.20003, 1010.5);
    EXPECT_EQ(GetMark(), "8.20");
    Press(GUI::F3);
    EXPECT_EQ(ReadBoard(), "\x02  8.20\x03\r\n");
    End();
    Open(AE_HorizontalJumps, true);
    Act(R"([["Item", 2], ["Key", 10], ["Key", 4]])");
    EXPECT_EQ(GetTable(), "1 A 12 8.25\n2 B 7 8.20\n");
}

TEST_F(CompetitionTest, BarsAreSighted)
{
    Open(AE_PoleVault);
    Act(R"([["Item", 1]])");
    // Three points of the ground at 100.00, 100.03 and 100.03. The 0.030 read below is the
    // difference between the highest and the lowest.
    MeasureAndStore(1012.0, 1030.0, 100.0);
    MeasureAndStore(1016.0, 1030.0, 100.03);
    MeasureAndStore(1014.0, 1033.0, 100.03);
    EXPECT_EQ(GetText(4), "0.030");
    Act(R"([["Key", 2], ["Item", 2]])");
    MeasureAndStore(1012.0, 1030.0, 100.0);
    MeasureAndStore(1016.0, 1030.0, 100.03);
    Act(R"([["Item", 3]])");
    m_clock.Pass(1000);
    const auto getHeight = [] { return GetCtrl(PoleMeasControllerC::LN_Height)["properties"]["mark"]; };
    const auto aim = [this](double n, double h) {
        // Sighting needs no key: the height follows the telescope, and a short wait is enough for
        // it to be read.
        m_world.PlacePrism("Bar", 1014.0, n, h, 1);
        m_world.AimAt("Bar");
        m_clock.Pass(300);
    };
    aim(1030.0, 105.7151);
    // 105.7151 - 100.02 = 5.6951. Measured from the mean of the two bases, 100.015, it would be
    // 5.70.
    EXPECT_EQ(getHeight(), "5.69") << "above the mean of 100.02, cut";
    Act(R"([["Enter", 1, "9"], ["Key", 2]])");
    EXPECT_EQ(ReadBoard(), "\x02  5.69\x03\r\n") << "the same number";

    aim(1030.0, 104.19515);
    EXPECT_EQ(getHeight(), "4.17");
    Act(R"([["Enter", 1, "8"], ["Key", 2]])");
    EXPECT_EQ(ReadBoard(), "\x02  4.17\x03\r\n");

    // The scoreboard is away, and the next bar is somebody else's.
    Unplug();
    aim(1030.0, 104.005);
    // The line is dead, so the 3.98 of 7 is logged but not delivered.
    Act(R"([["Enter", 1, "7"], ["Key", 2]])");
    PlugIn();
    aim(1030.0, 104.105);
    Press(GUI::F3);
    // A new bar is in sight, and the number 7 belongs to the one before. Nothing may go out until
    // a number is typed for this one.
    EXPECT_EQ(ReadBoard(), "");

    // The bar is now 0.4 behind the line of the bases, where the next prism stands; 105.8251 -
    // 100.02 gives 5.80.
    Act(R"([["Enter", 2, "0.4"]])");
    aim(1030.4, 105.8251);
    EXPECT_EQ(getHeight(), "5.80");
    // Turned away, the height from before is gone.
    m_world.TurnBy(std::acos(-1.0), 0.0);
    m_clock.Pass(300);
    EXPECT_EQ(getHeight(), "");
    Act(R"([["Enter", 1, "10"], ["Key", 2]])");
    // With the telescope turned away there is no height to declare, so 10 is also missing from the
    // ranking below.
    EXPECT_EQ(ReadBoard(), "");
    Act(R"([["Key", 10], ["Key", 4]])");
    EXPECT_EQ(GetTable(), "1 9 5.69\n2 8 4.17\n3 7 3.98\n");
}

TEST_F(CompetitionTest, BarsStandOnTheGroundBelowTheRod)
{
    constexpr double rod = 1.5;
    TPI::MeasDataC config = TPI::Sensor()->GetConfig();
    config.SetReflectorHeight(static_cast<float>(rod), SDI::OPTMeasDataC::DS_UserSpecified);
    config.PutInForce();
    const auto measureBases = [&](double h) {
        Act(R"([["Item", 2]])");
        // The prism stands on the rod, 1.5 above the ground point that the program has to find.
        MeasureAndStore(1012.0, 1030.0, h + rod);
        MeasureAndStore(1016.0, 1030.0, h + rod);
    };
    const auto countItems = [] { return GetScreen()["items"].size(); };
    Open(AE_PoleVault);
    measureBases(100.0);
    // The bases alone don't open the third item; the ground has to be measured as well.
    EXPECT_EQ(countItems(), 2U);
    Act(R"([["Item", 1]])");
    MeasureAndStore(1012.0, 1029.0, 100.0 + rod);
    MeasureAndStore(1016.0, 1029.0, 100.0 + rod);
    MeasureAndStore(1014.0, 1033.0, 100.0 + rod);
    Act(R"([["Key", 2], ["Item", 3]])");
    m_world.PlacePrism("Bar", 1014.0, 1030.0, 105.705, 1);
    m_world.AimAt("Bar");
    m_clock.Pass(1000);
    // The bar is sighted without a rod: 105.705 - 100.0 = 5.705. If the rod weren't taken off the
    // ground points, the height would be 1.5 too small.
    EXPECT_EQ(GetCtrl(PoleMeasControllerC::LN_Height)["properties"]["mark"], "5.70");

    End(EC_KEY_CONT);
    Open(AE_PoleVault);  // the day after, without the set-up from before
    // The bases are half a metre below the ground of the run before. That ground must not be used
    // with them, so the third item stays away.
    measureBases(99.5);
    EXPECT_EQ(countItems(), 2U) << "the ground is still the old one";
}

TEST_F(CompetitionTest, GoesOnWithTheGroundFromBeforeAPowerCut)
{
    Open(AE_PoleVault);
    // Empties the stored pole set-up, so that the test begins without bases.
    AppModelC::GetSetups().m_pole = {};
    Act(R"([["Item", 1]])");
    MeasureAndStore(1012.0, 1029.0);
    MeasureAndStore(1016.0, 1029.0);
    MeasureAndStore(1014.0, 1033.0);
    Press(GUI::F3);
    End(EC_KEY_CONT);
    Open(AE_PoleVault);  // nothing to ask about: there are no bases yet
    Act(R"([["Item", 2]])");
    MeasureAndStore(1012.0, 1030.0);
    MeasureAndStore(1016.0, 1030.0);
    // These bases are as high as the stored ground, so F4 offers to go on with it, and the menu
    // then has its third item.
    EXPECT_FALSE(GetScreen()["keys"][GUI::F4].is_null());
    Press(GUI::F4);
    EXPECT_EQ(GetScreen()["items"].size(), 3U);
}

TEST_F(CompetitionTest, SettingsOutliveTheRun)
{
    Open(AE_Discus);
    // Code 46 is a point and 49 the digit 1, which breaks the row.
    Act(R"([["Key", 6], ["Code", 46], ["Code", 46], ["Code", 49], ["Code", 46]])");
    EXPECT_FALSE(GetScreen().contains("tabs")) << "not three points in a row";
    // Together with the last point before them these two make three in a row.
    Act(R"([["Code", 46], ["Code", 46]])");
    ASSERT_TRUE(GetScreen().contains("tabs"));
    Act(R"([["Escape"], ["Key", 4]])");  // with a key for who has no keyboard
    ASSERT_TRUE(GetScreen().contains("tabs"));
    // The tabs are visited once more before the settings are left, so that a value lost on a
    // change of page would show. The 0 for the second radius has to be refused in favour of the
    // one from before.
    Act(R"([["Enter", 1, "1.3"], ["Enter", 2, "0"], ["Tab", 1], ["Choose", 1, 1], ["Tab", 2], ["Choose", 3, 1],
            ["Tab", 0], ["Tab", 1], ["Tab", 2], ["Key", 0], ["Key", 0]])");
    End();
    Open(AE_Discus);
    const AppConfigModelC& config = AppModelC::GetConfigModel();
    EXPECT_EQ(config.GetEventSettings(AE_Discus).m_fRadius, 1.3F);
    EXPECT_EQ(config.GetEventSettings(AE_Hammer).m_fRadius, 1.0675F) << "a circle has a radius";
    SetUpCircle();
    Throw("123", 45.67);
    const std::string sentence = ReadBoard();
    // The centre is still at 1020, 1020, but 1.3 is taken off instead of 1.25: 46.92 - 1.3 =
    // 45.62.
    EXPECT_TRUE(sentence.starts_with("$ATH01,1.0,123,1,1,,45.62,1020.0000,1066.9200,2025,06,15,")) << sentence;
    Press(GUI::SHIFT_F5);
    EXPECT_EQ(GetTable(), "123 45.6\n") << "with one decimal";
}

TEST_F(CompetitionTest, FullRecordsAreSentAsAgreed)
{
    class ModelC : public AppModelC {
    public:
        using AppModelC::AppModelC;
    };
    m_clock.Pass(1);
    AppConfigModelC& config = AppModelC::GetConfigModel();
    config.SetDefaults();
    config.m_nMessageFormat = AppConfigModelC::MF_Record;
    ModelC discus(AE_Discus), pole(AE_PoleVault);
    for (AppModelC* const model : {static_cast<AppModelC*>(&discus), static_cast<AppModelC*>(&pole)}) {
        // A fixed time and position make the records the same on each run, so that they can be
        // compared as a whole.
        model->SetTimeAndMark(GMAT::ComposeDateTime(2015, 6, 1, 12, 34, 56), 45.67);
        model->SetCurrentPosition({100.1234, 200.5678, 0});
    }
    EXPECT_TRUE(discus.SendResult("123", true, 45.67));
    EXPECT_EQ(ReadBoard(), "$ATH01,1.0,123,1,1,,45.67,100.1234,200.5678,2015,06,01,12,34,56,60\r\n");
    EXPECT_TRUE(pole.SendResult("123", false, 0.0));
    // An invalid attempt has 0 in the fifth field, and both mark and coordinates stay empty
    // although the model has a position.
    EXPECT_EQ(ReadBoard(), "$ATH01,1.0,123,6,0,,,,,2015,06,01,12,34,56,43\r\n");
    EXPECT_TRUE(discus.SendResult("1234567890123456789012345", false, 0.0));
    // The number of 25 digits is cut to 20.
    EXPECT_TRUE(ReadBoard().starts_with("$ATH01,1.0,12345678901234567890,1,0,"));
    config.m_bOutput = false;
    // Output that is switched off counts as success, so no one is told of a failure when nothing
    // was meant to be sent.
    EXPECT_TRUE(discus.SendResult("123", true, 45.67));
    EXPECT_EQ(ReadBoard(), "");
    // The configuration outlives the models, so it is put back for whoever uses it next.
    config.SetDefaults();
}

TEST_F(CompetitionTest, AMarkIsReadBackAsTheNumberThatWasSent)
{
    m_clock.Pass(1);
    AppModelC::GetConfigModel().SetDefaults();
    struct CaseT {
        double m_dComputed;
        const char* m_szSent;
    };
    // What arithmetic leaves of a whole centimetre, and what is less than one.
    for (const CaseT& c : {CaseT{8.1099999999, "8.11"}, CaseT{8.1100000001, "8.11"}, CaseT{8.2499999999, "8.25"},
                           CaseT{8.249999, "8.24"}, CaseT{8.2400004, "8.24"}}) {
        AppModelC jump(AE_HorizontalJumps);
        jump.SetCurrentMark(c.m_dComputed);
        jump.SetAthleteId("7");
        jump.SetTimeAndMark(GMAT::ComposeDateTime(2026, 6, 1, 12, 34, 56), jump.GetCurrentMark());
        EXPECT_TRUE(jump.WriteMarkToLog());
        EXPECT_TRUE(jump.SendResult("7", true, jump.GetMarkTruncated(2)));
        EXPECT_EQ(ReadBoard(), "\x02  " + std::string(c.m_szSent) + "\x03\r\n");
        AppModelC results(AE_HorizontalJumps);
        results.ReadLog();
        // Read by a second model, so that the figure comes from the file and not from memory. It
        // has to show the same digits as the scoreboard.
        EXPECT_EQ(results.ShowMark(results.GetMarks().front().m_dMark), c.m_szSent);
    }
}

TEST_F(CompetitionTest, TheLogIsReadWhateverStandsInIt)
{
    AppModelC::GetConfigModel().SetDefaults();
    // The temporary stream is closed at the end of the statement, so the whole text is in the file
    // before ReadLog opens it.
    std::ofstream(GetLogFile(), std::ios::binary)
        << "\r\n>> Discus distance measure (2026-06-01 12:34:56)\r\n Athlete ID: Team 1 \r\n"
           " Distance: 45.670000 \tPoint: \t X = 1.0\t Y = 2.0\r\n"
           "\r\n>> Hammer distance measure (2026-06-01 12:35:56)\r\n Athlete ID: 5 \r\n Distance: 70.0 \tPoint\r\n"
           "\r\n>> Disco\r\n"
           "\r\n>> Discus distance measure (2026-06-01 12:36:56)\r\n"  // the power went
           "\r\n>> Discus distance measure (2026-06-01 12:37:56)\r\n Athlete ID: M\xc3\xbcller \r\n Distance: Foul\r\n"
           "Discus circle centre calculation ( 2026-06-01 12:38:00 ):\r\n Point 1 Co-ordinates: \t X = 1 \t Y = 2 \r\n"
           "\n>> Discus distance measure (2026-06-01 12:39:56)\n Athlete ID: 9 \n Distance: 50.5 \tPoint\n"
           "\r\n>> Discus distance measure (2026-06-01 12:40:56)";
    AppModelC model(AE_Discus);
    model.ReadLog();
    StringC marks;
    for (const auto& mark : model.GetMarks()) {
        StringC text;
        text.Format(L"%s=%.2f;", mark.m_strAthleteId, mark.m_dMark);
        marks += text;
    }
    // Latest first. An entry that breaks off after its heading counts as an attempt without
    // athlete or mark, and -1 stands for no valid mark. The hammer, the unfinished word and the
    // circle are passed over, and lines may end with or without \r.
    EXPECT_EQ(marks, L"=-1.00;9=50.50;M\u00fcller=-1.00;=-1.00;Team 1=45.67;");
    ASSERT_EQ(unlink(GetLogFile().c_str()), 0);
    // Without a file the marks read before must go, not stay.
    model.ReadLog();
    EXPECT_TRUE(model.GetMarks().empty());
}

TEST_F(CompetitionTest, AnotherResultsFileIsAnotherCompetition)
{
    Open(AE_Discus);
    SetUpCircle();
    Throw("101", 45.0);
    // A reference into the shared configuration, so that the assignments below change the file
    // under the open application.
    StringC& file = AppModelC::GetConfigModel().m_strLogFile;
    const StringC first = std::exchange(file, "Finals.log");
    Throw("102", 44.0);
    file = first;  // nobody has looked at the results meanwhile
    Press(GUI::SHIFT_F5);
    // The list has to notice that the name has changed back and must not keep the throw of 102.
    EXPECT_EQ(GetTable(), "101 45.00\n");
    Press(GUI::F1);
    file = "Finals.log";
    Press(GUI::SHIFT_F5);
    EXPECT_EQ(GetTable(), "102 44.00\n");
    Press(GUI::F1);
    // It was sent into the wrong one, or belongs there.
    file = first;
    GetMessages();
    Press(GUI::SHIFT_F2);
    EXPECT_EQ(GetMessages(), 1);
    // The last attempt went to the other file, so it isn't recalled without a question, and this
    // one wasn't answered with yes.
    EXPECT_EQ(GetMark(), "");
    for (const int key : {GUI::SHIFT_F2, GUI::F3}) {
        AnswerYes();
        Press(key);
    }
    Press(GUI::SHIFT_F5);
    // After two answers with yes the 44.00 has been entered in the first file as well.
    EXPECT_EQ(GetTable(), "102 44.00\n101 45.00\n");
}

TEST_F(CompetitionTest, AnAttemptThatWasReadBackIsStillTheSame)
{
    Open(AE_Discus);
    AppModelC model(AE_Discus);
    model.SetAthleteId("101");
    // The file keeps whole seconds. The attempt in memory has 7.8 and the one read back has 7;
    // they must still be taken for one, or the foul would add a second entry.
    model.SetTimeAndMark(GMAT::ComposeDateTime(2026, 5, 1, 15, 0, 7.8), 45.0);
    EXPECT_TRUE(model.WriteMarkToLog());
    model.ReadLog();
    model.SetState(AppModelC::AS_Foul);
    EXPECT_TRUE(model.WriteMarkToLog());
    ASSERT_EQ(model.GetMarks().size(), 1U);
    EXPECT_FALSE(model.GetMarks().front().IsValid());
}

TEST_F(CompetitionTest, ARankingWithLastWeeksAthletesSaysSo)
{
    Open(AE_Discus);
    SetUpCircle();
    Throw("101", 45.0);
    Press(GUI::SHIFT_F5);
    Press(GUI::F5);
    EXPECT_EQ(GetScreen()["info"], "");
    End();
    // An older entry with a better mark, added behind the newer one as if the file had been used
    // in another competition.
    std::ofstream(GetLogFile(), std::ios::app)
        << "\r\n>> Discus distance measure (2020-02-01 15:00:00)\r\n Athlete ID: 101 \r\n Distance: 60.0 \r\n";
    Open(AE_Discus, true);
    Act(R"([["Item", 3], ["Key", 10], ["Key", 4]])");
    EXPECT_EQ(GetTable(), "1 101 60.00\n");
    // The 60.00 still leads the ranking; the program leaves it in and tells the user.
    EXPECT_NE(GetScreen()["info"], "");
}

TEST_F(CompetitionTest, WithoutAResultsFileNothingIsSavedThere)
{
    Open(AE_Discus);
    AppModelC::GetConfigModel().m_bWriteLog = false;
    SetUpCircle();
    // Key 8 stores without sending, which makes no sense without a results file.
    ActRefused(R"([["Key", 8]])");
    Throw("101", 45.0);  // to warm up
    AppModelC::GetConfigModel().m_bWriteLog = true;
    // The settings are opened and left again, so that the screen takes up the change that was made
    // behind its back.
    Press(GUI::SHIFT_F1);
    Press(GUI::F1);
    Throw("101", 44.0);
    Press(GUI::SHIFT_F5);
    // The 45.00 from before was sent but not logged, and it must not turn up here.
    EXPECT_EQ(GetTable(), "101 44.00\n");
    AppModelC::GetConfigModel().SetDefaults();
}

TEST_F(CompetitionTest, AResultsFileThatCannotBeWrittenIsTold)
{
    Open(AE_Discus);
    SetUpCircle();
    unlink(GetLogFile().c_str());
    // A directory of the same name can't be opened for writing, which makes logging fail. The file
    // has to be removed first to make room for it.
    std::filesystem::create_directory(GetLogFile());
    Throw("101", 45.0);
    EXPECT_EQ(ReadBoard(), "\x02 45.00\x03\r\n") << "the stadium is told all the same";
    EXPECT_EQ(GetMessages(), 1);
}

}  // namespace
}  // namespace ATH
