/*
 * Runs monitoring against simulated prisms and simulated time, and checks what reaches the job,
 * the screen and the model. A test first shapes the set and the world, then calls Open, which
 * saves the set and runs a new controller on it. Key 0 starts the measuring, and the same key
 * later asks whether to stop. Pass lets the clock run, so that rounds, timers and messages take
 * place. Model and tests share the positions of m_set, so results can be read there without
 * loading them. An answer has to be laid ready with AnswerNext before the key that raises the
 * question.
 */
#include "FWT_Accessors.h"
#include "FWT_EndedRuns.h"
#include "FWT_MeasModel.h"
#include "FWT_MonitoringMeasController.h"
#include "FWT_MonitoringModel.h"
#include "FWT_SessionGuard.h"
#include "GUI_GeospatialViewCtrl.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbTransaction.h"
#include "SDI_OPTMeasData.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"
#include "TPI_Sensor.h"
#include "TST_FullCard.h"
#include "TST_Screen.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <functional>
#include <numbers>

namespace {

using FWT::MeasurementEngineI;
using FWT::MonitoringSet;

constexpr int F1 = GUI::FunctionKeyI::F1;

/// Four prisms around a station, measured every ten minutes.
class FarwatchMonitoring : public TST::ScreenTestC {
protected:
    FarwatchMonitoring()
    {
        m_world.SetTimes(2.0, 0.5, 3.0);
        m_world.PlaceStation(1000.0, 2000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        AddPosition("East", 1050.0, 2000.0);
        AddPosition("South", 1000.0, 1950.0);
        AddPosition("West", 950.0, 2000.0);
        AddPosition("North", 1001.0, 2050.0);
        m_set->SetName("Dam");
        m_set->SetUseTwoFaces(false);
        // Short, so that an error message does not hold up a round for long. Tests that need a
        // message to stay open set 60 instead.
        m_set->SetMeasErrorTimeout(1);
        m_set->SetSleepOn(true);
        m_set->SetSleepSeconds(600);
    }
    // Puts a prism into the world and a position of the same name into the set. Both begin at the
    // same place, so a movement is 0 until a test moves the prism.
    void AddPosition(const std::string& name, double easting, double northing)
    {
        m_world.PlacePrism(name, easting, northing, 101.5);
        const auto position = FWT::Position::Create();
        position->SetName(name.c_str());
        position->SetReflectorName("ROUND");
        // Northing comes first here, while PlacePrism takes the easting first. Swapped, East would
        // be looked for at easting 2000 and northing 1050.
        position->SetCoordinates({northing, easting, 101.5});
        // The coordinates stay the reference for movements, while the expected position may follow
        // the prism. They are equal only at the start.
        position->SetExpected(position->GetCoordinates());
        m_set->GetCollection()->Add(position);
    }
    /// Opens the screen, as the application does.
    void Open()
    {
        // The set has to be in the database before the run, because tests load it again by its
        // name, as after a restart.
        FWT::MonitoringModel().SaveSet(m_set, FWT::DB_APPL_MONITORING_SET);
        auto* const model = new FWT::MeasModel;
        model->SetPositionSet(m_set);
        model->SetOption(FWT::MeasModel::O_KeyStop);
        model->SetOption(FWT::MeasModel::O_KeyPause);
        model->SetOption(FWT::MeasModel::O_KeySkip);
        // Each call replaces m_pController, so a test may open the screen again once the run
        // before has been closed.
        m_pController = new FWT::MonitoringMeasController;
        m_pController->SetModel(model);
        Run(m_pController);
    }
    // Counts in the active job, so the result depends on which job is active at the time of the
    // call.
    static int CountMeasured(const StringC& name)
    {
        int count = 0;
        for (auto point = ODM::DbAbstractPointC::Find(GetJob(), name)->GetTechnicalPoints().Query(); !point.IsAtEnd();
             point.Next()) {
            // A point may have technical points of other classes too. Only measured ones count,
            // one for each time the prism was measured and stored: three rounds give 3.
            count += point.Get()->GetCoordinateClass() == SDI::PositionC::CC_Measured ? 1 : 0;
        }
        return count;
    }
    /// As the lists of sets show it.
    int CountRounds() const
    {
        // Reads the count from the stored application, whereas m_set->GetSetCount() asks the set
        // in memory.
        FWT::DbMonitoringMeasResultAccessor set;
        set.Attach(*m_set->m_refApplication);
        return set.GetSetCount();
    }
    // The clock counts in milliseconds, as do the timers of the event loop: Pass(600) advances it
    // by 600,000.
    void Pass(int seconds) { m_clock.Pass(seconds * 1000); }
    FWT::PositionPtrT Find(const char* name) const { return m_set->GetCollection()->Find(name); }
    // Compares eastings only, so a prism carried north or sunk reads as 0 here. The difference is
    // taken from the fixed coordinates, not from the target that may have followed the prism.
    double GetMoved(const char* name) const
    {
        return Find(name)->GetLastMeasured().GetEasting() - Find(name)->GetCoordinates().GetEasting();
    }
    // Where the telescope would be aimed next, easting only. Tests that move a prism north ask the
    // model for the northing themselves.
    double GetTarget(const char* name) const
    {
        return m_pController->GetMeasModel()->GetTarget(*Find(name)).GetEasting();
    }
    // Names each target by its first letter, so the positions of a test that uses this must begin
    // with different letters.
    std::string GetOrder() const
    {
        std::string order;
        for (const auto& target : m_pController->GetMeasModel()->GetPass()) {
            order += target.Pos->GetName().ToUtf8()[0];
        }
        return order;
    }

    std::shared_ptr<MonitoringSet> m_set = MonitoringSet::Create();
    FWT::MonitoringMeasController* m_pController = nullptr;
};

TEST_F(FarwatchMonitoring, TurnsOneWayThroughAllTargets)
{
    // Four gaps of 90 degrees, but for the prism that stands a little east of north: the widest is the one before it.
    Open();
    EXPECT_EQ(GetOrder(), "NESW");
    // West now lies at an azimuth of about 358.9 degrees. The widest gap, about 179 degrees, runs
    // from South to West, so the pass begins with West and reaches North 2.3 degrees later.
    Find("West")->SetExpected({2050.0, 999.0, 101.5});  // nearly north as well
    // The pass is a list made beforehand. A changed expected position has no effect on the order
    // until the list is made again.
    m_pController->GetMeasModel()->CreateIterator();
    EXPECT_EQ(GetOrder(), "WNES");
}

TEST_F(FarwatchMonitoring, MeasuresAtItsIntervalAndCountsTheCycles)
{
    m_set->SetAlignmentAz(std::numbers::pi / 2.0);
    Open();
    Act(R"([["Key", 0]])");
    // The first round is over well before 300 seconds, and the second is due at 600. Passing 600
    // at a time from here on keeps each check midway between two rounds.
    Pass(300);
    EXPECT_EQ(m_pController->GetState(), MeasurementEngineI::S_Paused);
    EXPECT_EQ(CountMeasured("East"), 1);
    m_world.PlacePrism("East", 1050.030, 2000.0, 101.490);
    Pass(600);
    EXPECT_EQ(CountMeasured("East"), 2);
    EXPECT_NEAR(Find("East")->GetLastMeasured().GetEasting(), 1050.030, 0.001);
    EXPECT_EQ(CountRounds(), 2);
    // Found again after a restart.
    FWT::MonitoringModel model;
    model.Load("Dam", model.GetAppId());
    EXPECT_NEAR(model.GetSet()->GetCollection()->Find("East")->GetLastMeasured().GetEasting(), 1050.030, 0.001);
    // Measuring leaves the reference coordinates alone. If they moved along, the movement of 0.030
    // would be lost after a restart.
    EXPECT_EQ(model.GetSet()->GetCollection()->Find("East")->GetCoordinates().GetEasting(), 1050.0);
}

TEST_F(FarwatchMonitoring, ARoundCountsAsSoonAsTheResultsHaveAnythingOfIt)
{
    Open();
    Act(R"([["Key", 0]])");
    // Long enough for North, the first of the pass, but not for West, the last, so the round is
    // stopped in the middle.
    Pass(8);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(CountMeasured("North"), 1);
    EXPECT_EQ(CountMeasured("West"), 0);
    EXPECT_EQ(CountRounds(), 1);
    // Starting again begins a new round at North instead of finishing the old one, hence two
    // measurements of North and two rounds.
    Act(R"([["Key", 0]])");
    Pass(60);
    EXPECT_EQ(CountMeasured("North"), 2);
    EXPECT_EQ(CountRounds(), 2);
}

TEST_F(FarwatchMonitoring, CyclesOfAFullCardAreCountedLaterAndNotLeftBehindUnasked)
{
    Open();
    Act(R"([["Key", 0]])");
    Pass(60);
    {
        // The card is full as long as this object lives. The end of the block makes room again.
        const TST::FullCardC card(0);
        Pass(1200);
        // Two rounds fall due within 1200 seconds, at 600 and 1200, and each has four prisms: 8
        // points wait.
        EXPECT_EQ(GetTitle(), "Card full or out: 8 not stored");
    }
    Pass(60);
    EXPECT_TRUE(GetTitle().starts_with("Next round at ")) << GetTitle();
    // One round was stored at once and two came from memory. Both points and rounds have to catch
    // up, so both are checked.
    EXPECT_EQ(CountMeasured("East"), 3);
    EXPECT_EQ(CountRounds(), 3);
    // Takes the clock to 1860 seconds, past the fourth round at 1800, which is stored as usual.
    // The fifth at 2400 then meets a full card.
    Pass(540);
    {
        const TST::FullCardC card(0);
        Pass(600);
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        Act(R"([["Key", 0]])");
        // The run is stopped already, so this answers another question: whether to leave although
        // points still wait. No keeps the screen open. With room on the card, the same key below
        // leaves without an answer laid ready.
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
        ActRefused(R"([["Escape"]])");
    }
    Act(R"([["Escape"]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
    EXPECT_EQ(CountMeasured("East"), 5);
    EXPECT_EQ(CountRounds(), 5);
}

TEST_F(FarwatchMonitoring, WhatWaitsForRoomIsStoredInItsJobThoughTheRunHasEnded)
{
    MakeJob("Other");
    // In the first pass one round is stored before the card fills up; in the second nothing of the
    // run has been stored when it ends.
    for (const bool isFullFromTheBeginning : {false, true}) {
        SCOPED_TRACE(isFullFromTheBeginning);
        Open();
        // The second pass works in the same job and finds the points of the first there, so only
        // the increase can be checked.
        const int before = isFullFromTheBeginning ? CountMeasured("East") : 0;
        int rounds = 0;
        if (!isFullFromTheBeginning) {
            Act(R"([["Key", 0]])");
            Pass(60);
            ++rounds;
        }
        {
            const TST::FullCardC card(0);
            if (isFullFromTheBeginning) {
                Act(R"([["Key", 0]])");
                Pass(60);
                ++rounds;
            }
            Pass(600);
            ++rounds;
            m_pController->StopAndClose(EC_KEY_ESC);  // as the office does, which asks nobody
            // The run closes while the card is still full. What it could not store has to outlive
            // it in EndedRuns.
            Pass(120);
        }
        EXPECT_FALSE(FWT::EndedRuns::Get().IsEmpty());
        // There is room now, but in the wrong job. The points must go on waiting instead of
        // landing in whichever job is active.
        Activate("Other", ABL::AppSystemInfoC::JM_MeasJob);
        Pass(120);
        EXPECT_EQ(CountPoints(), 0);
        Activate("Site", ABL::AppSystemInfoC::JM_MeasJob);
        Pass(120);
        EXPECT_TRUE(FWT::EndedRuns::Get().IsEmpty());
        // Each pass has two rounds. East is counted 0 + 2 = 2 times after the first and 2 + 2 = 4
        // times after the second, while the set count below is 2 both times, as it belongs to one
        // run.
        EXPECT_EQ(CountMeasured("East"), before + rounds);
        FWT::MonitoringModel stored;
        stored.Load("Dam", stored.GetAppId());
        FWT::DbMonitoringMeasResultAccessor set;
        set.Attach(*stored.GetSet()->m_refApplication);
        EXPECT_EQ(set.GetSetCount(), rounds);
    }
}

TEST_F(FarwatchMonitoring, ShowsHowFarATargetHasMoved)
{
    // An alignment of 90 degrees points east. The easting difference of 0.030 is then the distance
    // along it, and 0.020 to the north lies on its left, which gives an offset of -0.020.
    m_set->SetAlignmentAz(std::numbers::pi / 2.0);
    m_world.PlacePrism("West", 950.030, 2000.020, 101.490);
    Open();
    Act(R"([["Key", 0]])");
    Pass(60);
    const FWT::MeasModel& model = *m_pController->GetMeasModel();
    EXPECT_EQ(model.GetItemWStr(FWT::MeasModel::MI_MeasuredId), "West");
    // The spatial distance is the root of 0.030² + 0.020² + 0.010² = 0.0014, which is 0.0374. The
    // map below shows it rounded to 0.037.
    const std::pair<int, double> expected[] = {
        {FWT::MeasModel::MI_DeltaX, 0.030},    {FWT::MeasModel::MI_DeltaY, 0.020},  {FWT::MeasModel::MI_DeltaZ, -0.010},
        {FWT::MeasModel::MI_DistAlong, 0.030}, {FWT::MeasModel::MI_Offset, -0.020}, {FWT::MeasModel::MI_Dist3D, 0.0374},
    };
    for (const auto& [item, metres] : expected) {
        double value = 0.0;
        EXPECT_TRUE(model.GetItemVal(item, value)) << item;
        EXPECT_NEAR(value, metres, 0.0005) << item;
    }
    Act(R"([["Tab", 1]])");
    const std::string map = GUI::ScreenC::Instance()->GetMap("#0")->GetSvg(800, 600);
    for (const char* label : {"West  0.037 m", "North  0.000 m"}) {
        EXPECT_NE(map.find(label), map.npos) << label;
    }
}

TEST_F(FarwatchMonitoring, AMovementReadsAsBadWhenItIsWarnedOf)
{
    struct RoundT {
        const char* m_szName;
        double m_dEast;
        double m_dUp;
        bool m_bWarned;
    };
    // The limit of 0.02 applies to the step from the last accepted place, not to the whole way.
    // From 0 to 0.0199 and on to 0.0398 are steps of 0.0199 and are accepted. 0.0599 is 0.0201
    // farther, so it warns and is not accepted. The next round is therefore compared with 0.0398
    // again: no step to the east, and the 0.05 downwards raises no warning. Back at 0.001 the step
    // is 0.0388, which warns.
    const RoundT rounds[] = {
        {"just within the limit", 0.0199, 0.0, false},     {"as far again: it creeps", 0.0398, 0.0, false},
        {"just beyond the limit", 0.0599, 0.0, true},      {"where it crept to, but sunk", 0.0398, -0.05, false},
        {"at once back where it began", 0.001, 0.0, true},
    };
    m_set->SetUseBlander(true);
    m_set->SetBlander(0.02F);
    Open();
    Act(R"([["Key", 0], ["Tab", 3]])");
    Pass(300);
    for (const RoundT& round : rounds) {
        SCOPED_TRACE(round.m_szName);
        m_world.PlacePrism("West", 950.0 + round.m_dEast, 2000.0, 101.5 + round.m_dUp);
        // Throws away what earlier rounds have said, so that a warning found below belongs to this
        // round.
        GUI::ScreenC::Instance()->TakeMessages();
        Pass(600);
        const auto messages = GUI::ScreenC::Instance()->TakeMessages();
        EXPECT_EQ(std::ranges::any_of(
                      messages, [](const auto& message) { return message.m_strText.Find("more than allowed") >= 0; }),
                  round.m_bWarned);
        const auto moved = GetCtrl(FWT::MeasModel::MI_Dist3D);
        // The distance shown is the whole way from the reference coordinates, whatever was
        // accepted. The sunk prism reads hypot(0.0398, 0.05) = 0.0639 and still is not beyond the
        // limit.
        EXPECT_NEAR(moved["value"], std::hypot(round.m_dEast, round.m_dUp), 0.0001);
        // A control without this entry counts as not beyond.
        EXPECT_EQ(moved.value("beyond", false), round.m_bWarned);
    }
}

TEST_F(FarwatchMonitoring, BetweenTheRoundsTheTargetIsShownThatHasMovedMost)
{
    struct RoundT {
        const char* m_szName;
        std::function<void()> m_change;
        const char* m_szShown;
        double m_dMoved;
        bool m_bWarned = false;
    };
    // Carry adds to where the prism stands, so the rounds build on each other: South is at 0.015
    // and then 0.030. North with 0.025 goes before it only because its step exceeds 0.02, and
    // falls behind again at 0.001. A prism that the latest round did not find is left out of the
    // choice, so hiding South brings up North although it moved just a millimetre.
    const RoundT rounds[] = {
        {"not the last one of the pass", [&] { m_world.Carry("South", 0.015, 0.0, 0.0); }, "South", 0.015},
        {"it creeps", [&] { m_world.Carry("South", 0.015, 0.0, 0.0); }, "South", 0.030},
        {"who is warned of comes first", [&] { m_world.Carry("North", 0.025, 0.0, 0.0); }, "North", 0.025, true},
        {"it is back", [&] { m_world.Carry("North", -0.024, 0.0, 0.0); }, "South", 0.030},
        {"it is hidden, and may have moved", [&] { m_world.HidePrism("South"); }, "North", 0.001},
        {"without a limit", [&] { m_set->SetUseBlander(false), m_world.Carry("East", 0.050, 0.0, 0.0); }, "East",
         0.050},
    };
    m_set->SetUseBlander(true);
    m_set->SetBlander(0.02F);
    Open();
    Act(R"([["Key", 0]])");
    Pass(300);
    for (const RoundT& round : rounds) {
        SCOPED_TRACE(round.m_szName);
        round.m_change();
        Pass(600);
        EXPECT_EQ(GetText(FWT::MeasModel::MI_MeasuredId), round.m_szShown);
        EXPECT_NEAR(GetCtrl(FWT::MeasModel::MI_Dist3D)["value"], round.m_dMoved, 0.0001);
        EXPECT_EQ(GetCtrl(FWT::MeasModel::MI_Dist3D).value("beyond", false), round.m_bWarned);
    }
    const std::string time = GetText(FWT::MeasModel::MI_MeasuredTime);
    // South is still hidden from the rounds above, so now no prism is left to be found.
    for (const char* name : {"North", "East", "West"}) {
        m_world.HidePrism(name);
    }
    Pass(600);
    EXPECT_EQ(GetText(FWT::MeasModel::MI_MeasuredTime), time) << "nothing was measured: this is no movement of today";
}

TEST_F(FarwatchMonitoring, AHiddenPrismIsTriedThreeTimesAndLeftOut)
{
    m_world.HidePrism("South");
    Open();
    Act(R"([["Key", 0]])");
    m_world.TakeLog();
    Pass(300);
    EXPECT_EQ(CountMeasured("South"), 0);
    // West comes after South in the pass. Its measurement shows that the round went on after the
    // failed attempts.
    EXPECT_EQ(CountMeasured("West"), 1);
    constexpr unsigned notFound = 1454;
    EXPECT_EQ(std::ranges::count(TakeMessages(), notFound), 3);
    m_world.HidePrism("South", false);
    // Having failed in one round does not exclude a prism from the next.
    Pass(600);
    EXPECT_EQ(CountMeasured("South"), 1);
    EXPECT_EQ(CountMeasured("West"), 2);
}

TEST_F(FarwatchMonitoring, FollowsASlideButNotAGrossError)
{
    m_set->SetUseBlander(true);
    m_set->SetBlander(0.1F);
    m_set->SetAsSolid(true);
    m_set->SetMaster("East", true);
    Open();
    m_world.PlacePrism("East", 1050.05, 2000.0, 101.5);
    // 0.2 is beyond the limit of 0.1, so North is stored but its target stays. East moved by 0.05,
    // which is within the limit, and its target follows.
    m_world.PlacePrism("North", 1001.2, 2050.0, 101.5);
    Act(R"([["Key", 0]])");
    Pass(300);
    EXPECT_EQ(CountMeasured("North"), 1);
    EXPECT_NEAR(GetTarget("North"), 1001.0, 0.001) << "it was measured before the master";
    EXPECT_NEAR(GetTarget("East"), 1050.05, 0.001);
    EXPECT_NEAR(GetMoved("North"), 0.2, 0.001) << "what was measured is told whatever the limit says";
}

TEST_F(FarwatchMonitoring, APrismThatRaisedTheAlarmIsShownAndNotLost)
{
    m_set->SetUseBlander(true);
    m_set->SetBlander(0.02F);
    Open();
    Act(R"([["Key", 0], ["Tab", 1]])");
    Pass(300);
    // A step of 0.035 against a limit of 0.02: it raises the alarm, and the place is not accepted
    // as the new target.
    m_world.PlacePrism("East", 1050.0, 2000.035, 101.5);
    Pass(600);
    const std::string map = GUI::ScreenC::Instance()->GetMap("#0")->GetSvg(800, 600);
    EXPECT_NE(map.find("East  0.035 m"), map.npos);
    constexpr int rounds = 20;
    constexpr double farther = 2.0;  // than the telescope looks around the place where it was accepted
    m_world.MovePrism("East", 1050.0, 2000.0 + farther, 101.5, rounds * 600);
    // The prism moves 0.1 from round to round and needs 20 rounds for the way. One more round
    // finds it at rest, so its last position can be checked to the millimetre.
    Pass((rounds + 1) * 600);
    // The first round, the one with the alarm and 21 since then make 23, so not one round has lost
    // the prism.
    EXPECT_EQ(CountMeasured("East"), rounds + 3);
    EXPECT_NEAR(Find("East")->GetLastMeasured().GetNorthing(), 2000.0 + farther, 0.001);
    // The accepted target has stayed where it was. The telescope therefore has to search from the
    // last measured place, or the prism would have been out of its sight long ago.
    EXPECT_NEAR(m_pController->GetMeasModel()->GetTarget(*Find("East")).GetNorthing(), 2000.0, 0.001);
}

TEST_F(FarwatchMonitoring, TheMasterLeavesAloneWhatThisRoundHasMeasured)
{
    m_set->SetAsSolid(true);
    // The pass runs North, East, South, West. East has its own result when the master is measured,
    // and West has not.
    m_set->SetMaster("South", true);  // the third one
    m_world.PlacePrism("East", 1050.01, 2000.0, 101.5);
    m_world.PlacePrism("South", 1000.01, 1950.0, 101.5);
    m_world.PlacePrism("West", 950.01, 2000.0, 101.5);
    Open();
    Act(R"([["Key", 0]])");
    Pass(300);
    for (const char* name : {"East", "South", "West"}) {
        EXPECT_NEAR(GetMoved(name), 0.01, 0.001) << name;
        // Each target must have shifted by 0.01 once. Were the master's movement added to East as
        // well, its target would be off by 0.02.
        EXPECT_NEAR(GetTarget(name), Find(name)->GetCoordinates().GetEasting() + 0.01, 0.001) << name;
    }
}

TEST_F(FarwatchMonitoring, AnUnsteadyTelescopeTakesNoMovementAway)
{
    // In radians, about four seconds of arc. At 50 metres this is roughly a millimetre, far below
    // the tolerance of 0.02 used here.
    constexpr double fourSeconds = 2e-5;
    m_world.SetNoise(fourSeconds, 0.0);
    for (const char* name : {"East", "South", "West", "North"}) {
        m_world.Carry(name, 0.5, 0.5, 0.0);
    }
    Open();
    Act(R"([["Key", 0]])");
    // Many rounds, because a small error that each round passes on to the next would show only
    // after a while.
    for (int round = 0; round < 15; ++round) {
        Pass(600);
        for (const char* name : {"East", "South", "West", "North"}) {
            ASSERT_NEAR(GetMoved(name), 0.5, 0.02) << name << " in round " << round;
        }
    }
}

TEST_F(FarwatchMonitoring, ACycleThatIsDueWhileNothingCanBeMeasuredIsMadeUpFor)
{
    Open();
    Act(R"([["Key", 0]])");
    Pass(300);
    // The round due at 600 seconds falls into this time and cannot begin.
    m_pController->SetTimerInactive(true);
    Pass(600);
    EXPECT_EQ(CountMeasured("East"), 1);
    m_pController->SetTimerInactive(false);
    // The clock ends at 960 seconds. The next regular round would come at 1200, so the second
    // measurement can only be the one made up for.
    Pass(60);
    EXPECT_EQ(CountMeasured("East"), 2);
}

TEST_F(FarwatchMonitoring, CyclesLongerThanTheIntervalFollowEachOtherOnce)
{
    // Shorter than a pass over four prisms takes, so the next round is already due when one ends.
    m_set->SetSleepSeconds(5);
    Open();
    OBS::ObserverC release([this](int notice, int) {
        if (notice == FWT::MeasController::NT_SetCompleted) {  // as the application does after each cycle
            // Switching the timer off and on again must not start a second round beside the one
            // that is due. If it did, the counts of North, West and the set would drift apart.
            m_pController->SetTimerInactive(true);
            m_pController->SetTimerInactive(false);
        }
    });
    // The subject belongs to the controller, so there is nothing to attach to before Open.
    release.Attach(m_pController->GetSubject());
    Act(R"([["Key", 0]])");
    Pass(3600);
    const int cycles = CountMeasured("North");
    EXPECT_GT(cycles, 100);
    EXPECT_NEAR(CountMeasured("West"), cycles, 1);
    EXPECT_NEAR(m_set->GetSetCount(), cycles, 1);
}

TEST_F(FarwatchMonitoring, AStationThatIsLostForAWhileGoesOn)
{
    Open();
    m_world.SetUpStation("");
    Act(R"([["Key", 0]])");
    Pass(60);
    EXPECT_EQ(CountMeasured("East"), 0);
    m_world.SetUpStation("S1");
    Act(R"([["Key", 0]])");
    Pass(60);
    EXPECT_EQ(CountMeasured("East"), 1);
    m_world.SetUpStation("");
    // Two rounds fall due in this time, and neither can be measured.
    Pass(1200);
    m_world.SetUpStation("S1");
    const int before = CountMeasured("East");
    Pass(90);
    EXPECT_EQ(CountMeasured("East"), before + 1) << "at once, not when the next round is due";
    Pass(1110);
    // One round was made up for, and two more came at their regular times. The two that were
    // missed are not both repeated, or there would be four.
    EXPECT_EQ(CountMeasured("East"), before + 3);
}

TEST_F(FarwatchMonitoring, FromAStationInDoubtNothingIsWatchedUntilSomebodyConfirmsIt)
{
    TPI::InstrumentSetupC setup;
    setup.Get();
    setup.SetInDoubt();
    setup.PutInForce();
    Open();
    // Goes on as after a restart in the middle of a run, without a key press. Nobody has confirmed
    // the station, so this alone must not lead to a measurement.
    m_pController->TakeUp(FWT::SessionGuard::MS_Measuring);
    Pass(120);
    EXPECT_EQ(CountMeasured("East"), 0);
    EXPECT_EQ(GetTitle(), "Still at S1? \"Measure now\" asks");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 1]])");
    Pass(60);
    EXPECT_EQ(CountMeasured("East"), 1);
}

TEST_F(FarwatchMonitoring, AnInstrumentThatIsAwayForAMinuteCostsNoRound)
{
    m_set->SetSleepSeconds(6 * 3600);
    Open();
    Act(R"([["Key", 0]])");
    // The instrument goes away 30 seconds before the round is due and returns 30 seconds after.
    Pass(6 * 3600 - 30);
    m_world.Connect(SIM::SE_Opt, false);
    Pass(60);
    m_world.Connect(SIM::SE_Opt);
    Pass(120);
    EXPECT_EQ(CountMeasured("East"), 2);
    // The second round was due at 21,600 seconds and the third is due at 43,200. The clock ends at
    // 43,350, so a schedule that had slipped by more than 150 seconds would miss it.
    Pass(6 * 3600);
    EXPECT_EQ(CountMeasured("East"), 3) << "and the next one comes when it would have come";
}

TEST_F(FarwatchMonitoring, WhateverEndsTheWaitingForTheInstrumentMeasuresAllPrisms)
{
    // Three ways to end the waiting: the key for measuring now, the office, and saying no when
    // asked whether to stop.
    const std::function<void()> ends[] = {
        [] { Act(R"([["Key", 1]])"); },
        [this] { m_pController->Resume(); },  // the office
        [] {
            GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
            Act(R"([["Key", 0]])");
        },
    };
    m_set->SetSleepSeconds(1800);
    Open();
    Act(R"([["Key", 0]])");
    int rounds = 1;
    int passed = 0;
    for (const auto& end : ends) {
        // Goes to 30 seconds before the next round, whatever has passed: 1770 at first, then 3600
        // - 30 - 1935 = 1635 more to reach 3570. The 45 seconds without an instrument then cover
        // the time at which the round is due.
        Pass(rounds * 1800 - 30 - passed);
        m_world.Connect(SIM::SE_Opt, false);
        Pass(45);
        EXPECT_EQ(GetKeys(), "Stop Measure now");
        m_world.Connect(SIM::SE_Opt);
        end();
        Pass(120);
        passed = rounds * 1800 + 15 + 120;
        ++rounds;
        for (const char* name : {"East", "South", "West", "North"}) {
            EXPECT_EQ(CountMeasured(name), rounds) << name;
        }
    }
}

TEST_F(FarwatchMonitoring, WhoDoesNotStopBetweenTwoRoundsBeginsNone)
{
    Open();
    Act(R"([["Key", 0]])");
    Pass(60);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    // Key 0 asks here too, although only the break is running. No has to leave the break as it is
    // and not be taken for a start.
    Act(R"([["Key", 0]])");
    Pass(60);
    EXPECT_EQ(CountMeasured("East"), 1);
    EXPECT_EQ(m_pController->GetState(), MeasurementEngineI::S_Paused);
}

TEST_F(FarwatchMonitoring, WhoDoesNotStopAPausedRoundGoesOnWithIt)
{
    Open();
    Act(R"([["Key", 0]])");
    Pass(8);
    Act(R"([["Key", 1]])");
    // A question that nobody answers counts like a no: the paused round is finished, and no second
    // one is begun.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_TimeOut);
    Act(R"([["Key", 0]])");
    Pass(60);
    EXPECT_EQ(m_set->GetSetCount(), 1U);
}

TEST_F(FarwatchMonitoring, ATargetThatCannotBeAimedAtFailsAndTheOthersAreMeasured)
{
    AddPosition("Flat", 1000.0, 2050.0);
    // Without a height and without an expected position there is no direction in which to turn the
    // telescope.
    Find("Flat")->SetCoordinates({2050.0, 1000.0, GMP::UNDEFINED});
    Find("Flat")->SetExpected({});
    int failed = 0;
    OBS::ObserverC observer([&failed](int notice, int) { failed += notice == FWT::MeasController::NT_PositionFailed; });
    Open();
    observer.Attach(m_pController->GetSubject());
    Act(R"([["Key", 0]])");
    Pass(300);
    EXPECT_EQ(failed, 1);
    // The bad target is left out after one failure notice, and the round still counts as complete.
    EXPECT_EQ(CountMeasured("East") + CountMeasured("West"), 2);
    EXPECT_EQ(m_set->GetSetCount(), 1U);
}

TEST_F(FarwatchMonitoring, AStationWithoutAHeightIsTold)
{
    TPI::InstrumentSetupC setup;
    setup.Get();
    SDI::PositionC position = setup.GetStationPosition();
    position.SetHeight(GMP::UNDEFINED, SDI::CrsC::HK_None);
    setup.SetStationPosition(position);
    setup.Activate();
    Open();
    // The height is missing only in the setup; the world still has one. The hint must come up at
    // the start, not after a failed round.
    Act(R"([["Key", 0]])");
    EXPECT_TRUE(std::string(GetScreen()["info"]).starts_with("The station has no height.")) << GetScreen()["info"];
}

TEST_F(FarwatchMonitoring, TiltStopsNobodyAndTheUsersSettingsComeBack)
{
    TPI::MeasDataC before;
    before.Get();
    // Settings a monitoring run does not use itself, so that a value left over from the run can be
    // told from the user's own.
    before.SetEDMMode(TPI::MeasDataC::EM_Tracking);
    before.SetReflectorHeight(1.7F, 3);
    before.Activate();
    Open();
    m_world.SetTilt(0.002, 0.0);
    Act(R"([["Key", 0]])");
    Pass(300);
    EXPECT_EQ(CountMeasured("East"), 0);
    m_world.SetTilt(0.0, 0.0);
    Pass(600);
    EXPECT_EQ(CountMeasured("East"), 1);
    // With the user's 1.7 still in force the height would come out as 99.8.
    EXPECT_NEAR(Find("East")->GetLastMeasured().GetHeight(), 101.5, 0.001) << "measured with a reflector height of 0";

    // Interrupted for a station setup, and ended before it goes on.
    m_pController->Close(FWT::MonitoringMeasController::EC_AUTORESECTION_TIME_REACHED);
    // Closing is finished from the event loop, so the settings are back only after the clock has
    // moved.
    Pass(1);
    TPI::MeasDataC after;
    after.Get();
    EXPECT_EQ(after.GetEDMMode(), TPI::MeasDataC::EM_Tracking);
    EXPECT_EQ(after.GetReflectorHeight(), 1.7F);
}

TEST_F(FarwatchMonitoring, ATargetWithoutAReflectorHasNotThatOfTheOneBefore)
{
    Find("North")->SetReflectorName("SMALL");
    Find("East")->SetReflectorName("");
    TPI::MeasDataC before;
    // Read before the run, as the run sets reflectors of its own.
    before.Get();
    Open();
    Act(R"([["Key", 0]])");
    Pass(300);
    const auto getReflector = [](const char* name) {
        const auto point = ODM::DbTechnicalPointC::Find(GetJob(), name, SDI::PositionC::CCF_Measured);
        return point->GetMeasurement()->GetMeasData().GetReflectorName();
    };
    EXPECT_EQ(getReflector("North"), "SMALL");
    // North is measured just before East, so a reflector left over from it would show up here as
    // SMALL.
    EXPECT_EQ(getReflector("East"), before.GetReflectorName());
}

TEST_F(FarwatchMonitoring, GoesOnWhenSomebodyLevelsItAndLeaves)
{
    m_set->SetMeasErrorTimeout(60);
    for (const bool hasBreaks : {true, false}) {
        SCOPED_TRACE(hasBreaks);
        m_set->SetSleepOn(hasBreaks);
        Open();
        m_world.SetTilt(0.002, 0.0);
        // Pressed while Pass is running, as somebody at the instrument would. The timer has to be
        // set before the measuring starts.
        OS::EventLoopC::Get().StartTimer(10'000, 0, [] { Act(R"([["Key", 0]])"); });
        Act(R"([["Key", 0]])");
        Pass(60);
        EXPECT_EQ(GetTitle(), "Level");
        m_world.SetTilt(0.0, 0.0);
        const auto before = CountMeasured("East");
        // Nobody presses a key in this time. The run has to notice by itself that the instrument
        // is level again.
        Pass(1300);
        EXPECT_GT(CountMeasured("East"), before);

        m_world.SetTilt(0.002, 0.0);
        OS::EventLoopC::Get().StartTimer(610'000, 0, [] { Act(R"([["Key", 0]])"); });
        Pass(620);
        EXPECT_EQ(GetTitle(), "Level");
        m_world.SetTilt(0.0, 0.0);
        const auto levelled = CountMeasured("East");
        Act(R"([["Key", 0]])");
        Pass(40);
        EXPECT_GT(CountMeasured("East"), levelled) << "\"Continue\" goes on at once";
        // The second turn of the loop opens a new screen, so this one has to be gone first.
        m_pController->Close(EC_KEY_QUIT);
        Pass(1);
    }
}

TEST_F(FarwatchMonitoring, ClosesUnderAnOpenMessage)
{
    m_set->SetMeasErrorTimeout(60);
    m_world.HidePrism("North");
    Open();
    Act(R"([["Key", 0]])");
    bool isMessageOpen = false;
    // At 20 seconds the message about North is open, as its timeout is 60. Closing from a timer
    // therefore happens while the message is still waiting for its answer.
    OS::EventLoopC::Get().StartTimer(20'000, 0, [&] {
        isMessageOpen = !GetScreen()["message"].is_null();
        m_pController->StopAndClose(EC_KEY_ESC);
    });
    Pass(40);
    // Without this the test would also pass if no message had been there to close under.
    EXPECT_TRUE(isMessageOpen);
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
}

TEST_F(FarwatchMonitoring, ARunWithoutBreaksCanBeLeft)
{
    m_set->SetSleepOn(false);
    Open();
    Act(R"([["Key", 0]])");
    Pass(5);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    // The refused key must neither end the run nor cost the prism that is being measured its place
    // in the round.
    ActRefused(R"([["Escape"]])");
    Pass(60);
    EXPECT_GT(CountMeasured("West"), 1);
    EXPECT_NEAR(CountMeasured("North"), CountMeasured("West"), 1) << "nobody is left out for the question";
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
}

TEST_F(FarwatchMonitoring, ClosesAsSoonAsTheMessageOfAnErrorIsAnswered)
{
    m_set->SetMeasErrorTimeout(60);
    m_world.HidePrism("North");
    Open();
    Act(R"([["Key", 0]])");
    bool isOpenUnderMessage = false;
    bool isOpenBehindIt = true;
    OS::EventLoopC::Get().StartTimer(20'000, 0, [&] {
        // Close refuses while the message is open, but the wish to leave is kept: after the answer
        // the screen closes without being asked again.
        isOpenUnderMessage = !m_pController->Close(EC_KEY_ESC) && !GetScreen()["message"].is_null();
        Act(R"([["Answer", 2]])");
    });
    // One second after the answer, to show that closing does not wait for the rest of the round.
    OS::EventLoopC::Get().StartTimer(21'000, 0,
                                     [&] { isOpenBehindIt = GUI::ScreenC::Instance()->GetApplication() != nullptr; });
    Pass(40);
    EXPECT_TRUE(isOpenUnderMessage);
    EXPECT_FALSE(isOpenBehindIt);
}

TEST_F(FarwatchMonitoring, OnePrismIsFollowedWhereverItGoes)
{
    for (const char* name : {"North", "South", "West"}) {
        m_set->GetCollection()->Remove(name);
    }
    m_set->SetMeasureMode(MonitoringSet::MM_SynchroTrack);
    m_set->SetSleepOn(false);
    Open();
    EXPECT_EQ(GetScreen()["info"], "");
    Act(R"([["Key", 0]])");
    Pass(60);
    const int atFirst = CountMeasured("East");
    EXPECT_GT(atFirst, 10);
    m_world.MovePrism("East", 1050.0, 2030.0, 101.5, 60);  // half a metre a second
    Pass(60);
    EXPECT_GT(CountMeasured("East"), atFirst + 10);
    // The prism is still moving when the time is up, so the last measurement may lag behind by up
    // to 2 metres, four seconds of its way. Once it rests, the millimetre counts again.
    EXPECT_NEAR(Find("East")->GetLastMeasured().GetNorthing(), 2030.0, 2.0);
    Pass(10);
    EXPECT_NEAR(Find("East")->GetLastMeasured().GetNorthing(), 2030.0, 0.001);
}

TEST_F(FarwatchMonitoring, SeveralPositionsAreNotTracked)
{
    constexpr const char* tracking = "Tracking works with one point";
    m_set->SetMeasureMode(MonitoringSet::MM_SynchroTrack);
    m_set->SetSleepOn(false);
    Open();
    EXPECT_TRUE(std::string(GetScreen()["info"]).starts_with(tracking)) << GetScreen()["info"];
    // The hint does not prevent the start. The positions are measured one after the other in
    // rounds, each at its own place.
    Act(R"([["Key", 0]])");
    Pass(120);
    for (const char* name : {"North", "East", "South", "West"}) {
        SCOPED_TRACE(name);
        EXPECT_GT(CountMeasured(name), 1);
        EXPECT_NEAR(Find(name)->GetLastMeasured().GetEasting(), Find(name)->GetCoordinates().GetEasting(), 0.001);
    }
}

TEST_F(FarwatchMonitoring, SkipsAndPausesByKey)
{
    Open();
    ActRefused(R"([["Key", 1]])");                   // it would begin with a pause
    Act(R"([["Key", 0], ["Key", 4], ["Key", 4]])");  // north and east
    Pass(8);
    Act(R"([["Key", 1]])");
    EXPECT_EQ(GetKeys(), "Stop Resume Skip");
    // A pause lets the measurement of South finish and then holds the round: West stays at 0
    // however long it lasts.
    Pass(60);
    EXPECT_EQ(CountMeasured("North") + CountMeasured("East"), 0);
    EXPECT_EQ(CountMeasured("South"), 1);
    EXPECT_EQ(CountMeasured("West"), 0);
    Act(R"([["Key", 1]])");
    Pass(30);
    EXPECT_EQ(CountMeasured("West"), 1);
    // Two prisms were skipped and the round was interrupted, yet it counts as one.
    EXPECT_EQ(m_set->GetSetCount(), 1U);
    ActRefused(R"([["Key", 4]])");  // between two rounds there is nobody to leave out
}

// The long form: FARWATCH_POINTS=2600000 FarwatchEngineTests --gtest_filter=*Years
TEST_F(FarwatchMonitoring, ACycleCostsTheSameAfterYears)
{
    const char* const wanted = std::getenv("FARWATCH_POINTS");
    // A value that is not a number gives 0, and then no points are added at all.
    const int stored = wanted != nullptr ? std::atoi(wanted) : 40'000;
    // Gives real seconds for one cycle, while the 30 cycles take five hours on the simulated
    // clock.
    const auto measureCycles = [this] {
        constexpr int cycles = 30;
        const auto begin = std::chrono::steady_clock::now();
        Pass(cycles * 600);
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count() / cycles;
    };
    Open();
    constexpr int mostLines = 10;
    for (int i = 0; i < mostLines; ++i) {
        TPI::Sensor()->StopRunning();  // reading the angles for the screen would cost more than the cycles
    }
    Act(R"([["Key", 0]])");
    Pass(300);
    const double atFirst = measureCycles();

    ODM::DbTransactionC transaction(GetJob());
    // One transaction for all points, since one for each would make the preparation far slower.
    transaction.Begin();
    const auto run = ODM::DbApplicationC::Find(GetJob(), "TM_Measurements");
    for (const char* name : {"East", "South", "West", "North"}) {
        const auto id = ODM::DbAbstractPointC::Find(GetJob(), name);
        // Every added point copies a real measurement of the same prism, so the first round must
        // have been stored before.
        const auto like = ODM::DbTechnicalPointC::Find(GetJob(), name, SDI::PositionC::CCF_Measured);
        for (int i = 0; i < stored / 4; ++i) {
            const auto point = ODM::DbTechnicalPointC::Create(GetJob(), id, like->GetPosition(), run);
            ODM::DbOPTMeasurementC::Create(point, like->GetMeasurement()->GetMeasData());
        }
    }
    transaction.Commit();
    // The result is dropped: the first cycles after so many insertions should not count in the
    // comparison.
    measureCycles();
    const double atLast = measureCycles();
    RecordProperty("milliseconds", std::to_string(atFirst * 1000.0) + " " + std::to_string(atLast * 1000.0));
    // By default the job grows from about 120 points to more than 40,000. A cost that rose with
    // their number would be hundreds of times higher, so a factor of 4 still tells the two apart.
    EXPECT_LT(atLast, atFirst * 4.0) << atFirst << " s before";  // other programs may be busy
}

}  // namespace
