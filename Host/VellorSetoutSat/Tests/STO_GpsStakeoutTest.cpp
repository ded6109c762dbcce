/*
 * Tests satellite stakeout from the key to the stored point. A simulated rover is placed, the
 * clock is moved on to bring its position to the screen, and keys, taps or direct calls drive the
 * controller. The fixture starts a ScreenC with the rover at 1000, 1000 and P1 as first target;
 * the tests then read the guide, the info text, the target and the job's points. Where a screen is
 * run anew, ProcessPending comes between closing the old one and starting the next. The last
 * classes replace page, dialog and controller the way an application does.
 */
#include "ABL_DataManagementPointCtrl.h"
#include "ABL_DisplayMasks.h"
#include "API_HostTexts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_PlayRepeating.h"
#include "ODM_DbPointResult.h"
#include "STO_ConfigModel.h"
#include "STO_GpsStakeoutController.h"
#include "STO_GpsStakeoutDialog.h"
#include "STO_StakeCalculator.h"
#include "STO_StakePageDialog.h"
#include "STO_StakeoutTest.h"
#include "STO_StoGpsStakeoutModel.h"
#include "TBL_MeasResults.h"

namespace {

/// An application's screen over the host's, which writes down what it is told.
class ScreenC : public STO::GPS::GpsStakeoutControllerC {
public:
    // With null for both, the controller creates the model and the model its configuration; the 1
    // asks for the host's own dialog.
    ScreenC() : GpsStakeoutControllerC(nullptr, nullptr, nullptr, 1) {}

    void OnStakeoutStarted(int a, int b) override
    {
        GpsStakeoutControllerC::OnStakeoutStarted(a, b);
        Write("started");
    }
    void OnStakeCalculated() override
    {
        GpsStakeoutControllerC::OnStakeCalculated();
        Write("calculated");
    }
    void RefreshDialog() override
    {
        GpsStakeoutControllerC::RefreshDialog();
        Write("refreshed");
    }
    void CheckStakeDeviation(int a) override
    {
        WritePoint("check");
        GpsStakeoutControllerC::CheckStakeDeviation(a);
    }
    bool SelectNextPoint() override
    {
        // Written before the base moves on, so the entry names the point just stored and shows
        // whether its flag is set by then.
        WritePoint("next");
        return GpsStakeoutControllerC::SelectNextPoint();
    }
    // Logs the sum, so event 5001 with payload 1 becomes "event 5002".
    void OnAppEvent(int event, int payload) override { Write("event " + std::to_string(event + payload)); }

    // Empties the log as it returns it, so the next check sees just what came after this one.
    std::string TakeLog() { return std::exchange(m_strLog, {}); }

private:
    void Write(const std::string& what) { m_strLog += what + ", "; }
    void WritePoint(const std::string& what)
    {
        const ODM::DbTechnicalPointRefC target = GetStakeoutModel()->GetTarget();
        Write(what + " " + (target.IsNull() ? "none" : target->GetName().ToUtf8()) +
              (!target.IsNull() && (target->GetFlags() & ODM::DbTechnicalPointC::FL_Staked) != 0 ? " staked" : ""));
    }

    std::string m_strLog;
};

class GpsStakeoutTest : public StakeoutTestC {
protected:
    GpsStakeoutTest()
    {
        m_world.PlaceRover(1000, 1000, 100.5);
        m_pScreen = Run(new ScreenC);
        m_pConfig = m_pScreen->GetStakeoutModel()->GetConfigModel();
        m_clock.Pass(1000);
    }

    // The default height lies 0.5 m below P1, which is at 101.
    void Walk(double east, double north, double height = 100.5)
    {
        m_world.PlaceRover(east, north, height);
        m_clock.Pass(1000);
    }

    ScreenC* m_pScreen;
    STO::ConfigModelC* m_pConfig;
};

TEST_F(GpsStakeoutTest, WhoFollowsOnlyTheArrowEndsOnThePoint)
{
    // The starts lie between about 0.36 m (beside it) and 362 m (far away) from P1 at 1020, 1030.
    const struct {
        const char* m_szName;
        double m_dEast, m_dNorth;
    } starts[] = {{"south-west", 1000, 1000},   {"beyond it", 1035, 1052},     {"due north", 1020, 1055},
                  {"a step off", 1020.6, 1030}, {"beside it", 1019.8, 1029.7}, {"far away", 700, 1200}};
    for (const auto& start : starts) {
        SCOPED_TRACE(start.m_szName);
        m_pScreen->Close(2);
        OS::EventLoopC::Get().ProcessPending();
        m_pScreen = Run(new ScreenC);
        WalkerC walker(start.m_dEast, start.m_dNorth);
        Walk(walker.m_dEast, walker.m_dNorth);
        // The limit of 200 steps lets an arrow that leads astray end in a failed check instead of
        // an endless loop.
        for (int steps = 0; steps < 200 && GetGuide()["distance"] > GetGuide()["tolerance"]; ++steps) {
            walker.Follow(GetGuide());
            Walk(walker.m_dEast, walker.m_dNorth);
        }
        EXPECT_LT(std::hypot(walker.m_dEast - 1020, walker.m_dNorth - 1030), 0.02);
    }
}

TEST_F(GpsStakeoutTest, StoresThePointWithItsDifferencesAndGoesOnToTheNearest)
{
    // In these settings 0 means on: the nearest point comes next, not the following one of the
    // list.
    m_pConfig->SetNextPointUse(0);
    m_pConfig->SetStorePtIDMethod(STO::ConfigModelC::SPM_Suffix);
    m_pConfig->SetPrefixorSuffixStr(L"s");
    m_pScreen->ShowTarget();
    Walk(1020.01, 1029.98, 100.9);
    Act(R"([["Key", 2]])");

    const auto stored = ODM::DbTechnicalPointC::Find(GetJob(), L"P1s");
    ASSERT_FALSE(stored.IsNull());
    EXPECT_EQ(stored->GetPosition().GetCoordinateSourcePos(), SDI::PositionC::CSRC_StakedOut);
    EXPECT_NEAR(stored->GetPosition().GetEasting(), 1020.01, 1e-6);
    const auto results = stored->GetPointResults().Query();
    ASSERT_FALSE(results.IsAtEnd());
    // The differences are staked minus design: 1020.01 - 1020, 1029.98 - 1030 and 100.9 - 101.
    const std::pair<const char*, double> expected[] = {
        {"DeltaEasting", 0.01}, {"DeltaNorthing", -0.02}, {"DeltaHeight", -0.1}};
    for (const auto& [key, difference] : expected) {
        ODM::DbVariantC value;
        EXPECT_TRUE(results.Get()->GetGenericResult()->GetField(key, value));
        EXPECT_NEAR(value.GetDoubleVal(), difference, 1e-6) << key;
    }
    EXPECT_EQ(FindPeg(L"P1")->GetFlags(), 8U);

    // P3 has no height, and is nearer than P2.
    EXPECT_EQ(m_pScreen->GetStakeoutModel()->GetTargetId(), StringC(L"P3"));
    EXPECT_EQ(GetGuide()["heightStr"], "");
    // P3 became the target by itself and the rover still stands at P1, so this press must not
    // store P3 here.
    Act(R"([["Key", 2]])");
    EXPECT_EQ(m_pScreen->GetStakeoutModel()->GetTargetId(), StringC(L"P3")) << "one tap too many";
    EXPECT_EQ(CountPoints(), 1);
    // A walk of about 2.2 m from the last stored place is enough for the key to store again.
    Walk(1022, 1031);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(m_pScreen->GetStakeoutModel()->GetTargetId(), StringC(L"P2"));
    m_pScreen->GetPointSelection()->SetPoint(FindPeg(L"P2"));
    Act(R"([["Key", 2]])");
    EXPECT_TRUE(m_pScreen->GetStakeoutModel()->GetTarget().IsNull());
    EXPECT_EQ(CountPoints(), 3) << "whoever chooses the point himself may store it from here";
    Act(R"([["Key", 2]])");
    EXPECT_EQ(CountPoints(), 3) << "nothing is left to stake";
}

TEST_F(GpsStakeoutTest, InTheOrderOfTheListOnlyWhatHasNoPegComesNext)
{
    const auto getTarget = [this] { return m_pScreen->GetStakeoutModel()->GetTargetId().ToUtf8(); };
    // Chooses a point by hand, stands on it, stores it and returns the id of the next target,
    // which is empty when nothing is left.
    const auto stake = [&](const wchar_t* id) {
        const auto point = FindPeg(id);
        m_pScreen->GetPointSelection()->SetPoint(point);
        Walk(point->GetPosition().GetEasting(), point->GetPosition().GetNorthing());
        Act(R"([["Key", 2]])");
        return getTarget();
    };
    AddPeg(L"P4", 1060, 1030, 100);
    m_pScreen->GetPointSelection()->FillPointList();
    EXPECT_EQ(stake(L"P1"), "P2");
    EXPECT_EQ(stake(L"P3"), "P4");
    // P4 is the last of the list, so the search goes on from its start and finds P2, the one point
    // without a peg.
    EXPECT_EQ(stake(L"P4"), "P2") << "it was passed by";
    // P3 has a peg already. Staking it again begins another round, in which P4 follows although it
    // has a peg too.
    EXPECT_EQ(stake(L"P3"), "P4") << "from here on all are set anew";
    m_pScreen->Close(2);
    OS::EventLoopC::Get().ProcessPending();
    m_pScreen = Run(new ScreenC);
    // The new screen starts at the point without a peg, so what is staked must be known beyond the
    // life of one screen.
    EXPECT_EQ(getTarget(), "P2") << "after a break, too";
    EXPECT_EQ(stake(L"P2"), "") << "all have one";
    EXPECT_EQ(stake(L"P1"), "P2");
}

TEST_F(GpsStakeoutTest, WhoStandsAtAnotherPointThanTheOneShown)
{
    m_pConfig->SetNextPointUse(0);
    m_pScreen->ShowTarget();
    Walk(1040, 1030);
    // The rover stands at P2 while P1 is the target. The first press stores P1 here and makes P2
    // the target; the second is ignored, as the rover has not moved.
    Act(R"([["Key", 2], ["Key", 2]])");
    EXPECT_EQ(CountPoints(), 1) << "a double tap would cover up that it is P1";
    EXPECT_EQ(m_pScreen->GetStakeoutModel()->GetTargetId(), StringC(L"P2"));
    Act(R"([["Enter", "#2", "P2"], ["Key", 2]])");
    EXPECT_EQ(CountPoints(), 2) << "he has chosen the point himself, though it was shown already";
    // The first press is ignored at the unchanged place. Key 1 takes the nearest point, which
    // counts as a choice by hand, so the last press stores.
    Act(R"([["Key", 2], ["Key", 1], ["Key", 2]])");
    EXPECT_EQ(CountPoints(), 3);
}

TEST_F(GpsStakeoutTest, LongIdsOfADesignStayApart)
{
    const auto stake = [this](const StringC& id, double east) {
        m_pScreen->GetPointSelection()->SetPoint(FindPeg(id));
        Walk(east, 1080);
        Act(R"([["Key", 2]])");
    };
    AddPeg(L"ABCDEFGHIJKLMNOPQ", 1020, 1080, 101);
    AddPeg(L"ABCDEFGHIJKLMNOPR", 1040, 1080, 101);
    m_pScreen->GetPointSelection()->FillPointList();
    stake(L"ABCDEFGHIJKLMNOPQ", 1020.5);
    stake(L"ABCDEFGHIJKLMNOPR", 1040);
    // Both ids have 17 characters and share the first 16, so cutting the end off would make them
    // one. The second is stored as its first 7 characters, a tilde and its last 8, which is 16
    // again.
    EXPECT_EQ(GetInfo(), "Stored as ABCDEFG~JKLMNOPR, 0.000 m beside the point.");
    stake(L"ABCDEFGHIJKLMNOPQ", 1020);  // anew, in the place of the first
    // The first id was free to be cut to 16 characters, and staking its point again leads back to
    // that id.
    const auto first = ODM::DbTechnicalPointC::Find(GetJob(), L"ABCDEFGHIJKLMNOP");
    ASSERT_FALSE(first.IsNull());
    EXPECT_NEAR(first->GetPosition().GetEasting(), 1020, 1e-6);
}

TEST_F(GpsStakeoutTest, TellsApplicationsInOrder)
{
    // Nine characters are the length of the first entry; what follows it is left open here.
    EXPECT_EQ(m_pScreen->TakeLog().substr(0, 9), "started, ");
    m_clock.Pass(1000);
    EXPECT_EQ(m_pScreen->TakeLog(), "calculated, refreshed, ");
    m_pConfig->GetNotifier()->Notify(5001, 1);
    EXPECT_EQ(m_pScreen->TakeLog(), "event 5002, ");

    EXPECT_TRUE(m_pScreen->StorePoint());
    // P1 is not yet marked when the deviation is checked, but is when the next point is sought. An
    // override of SelectNextPoint can rely on the flag; entries after these two are left open.
    EXPECT_EQ(m_pScreen->TakeLog().find("check P1, next P1 staked, "), 0U);
    EXPECT_EQ(m_pScreen->GetStakeoutModel()->GetTargetId(), StringC(L"P2"));

    // A child screen in front: positions go on, and the stakeout does not start anew after it.
    m_pScreen->AddController(100, new GUI::ControllerC, true);
    OS::EventLoopC::Get().ProcessPending();
    m_pScreen->TakeLog();
    m_clock.Pass(1000);
    EXPECT_EQ(m_pScreen->TakeLog(), "calculated, refreshed, ");
    m_pScreen->GetController(100)->Close(2);
    m_clock.Pass(1000);
    EXPECT_EQ(m_pScreen->TakeLog().find("started"), std::string::npos);
}

TEST_F(GpsStakeoutTest, WithoutAPositionItWaitsAndStoresNothing)
{
    m_world.SetSolution(0, 0, 0);
    m_clock.Pass(1000);
    EXPECT_EQ(GetGuide()["hint"], "Waiting for a position");
    EXPECT_FALSE(m_pScreen->StorePoint());
    EXPECT_EQ(CountPoints(), 0);
    // A refused store must not mark the point as staked either.
    EXPECT_EQ(FindPeg(L"P1")->GetFlags(), 0U);

    // The job has no coordinate system.
    m_world.SetSolution(SDI::PositionC::CSC_GpsXrtk, 0.01, 0.02);
    m_world.PlaceRoverWgs84(0.85, 0.16, 448);
    m_clock.Pass(1000);
    EXPECT_EQ(GetGuide()["hint"], StringC(0, HT_CheckCoordinateSystem).ToUtf8());
}

TEST_F(GpsStakeoutTest, NobodyIsGuidedToWhereAPointWas)
{
    ASSERT_EQ(m_pScreen->GetStakeoutModel()->GetTargetId(), StringC(L"P1"));
    SDI::PositionC position = FindPeg(L"P1")->GetPosition();
    position.SetEasting(1003);
    position.SetNorthing(1004);
    FindPeg(L"P1")->SetPosition(position);
    m_clock.Pass(1000);
    // The way follows the changed record: 3 m east and 4 m north of the rover make 5 m, while the
    // old place would give about 36 m.
    EXPECT_NEAR(GetGuide()["distance"], 5.0, 0.001);

    FindPeg(L"P1")->Delete();
    m_clock.Pass(1000);
    // Deleting the target does not bring up P2 by itself; there is no target until somebody
    // chooses one.
    EXPECT_EQ(GetGuide()["hint"], "No point left to stake");
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetInfo(), "Choose a point to stake first.");
    EXPECT_EQ(CountPoints(), 0);
}

TEST_F(GpsStakeoutTest, StoresTheMeanOfAnOccupation)
{
    Act(R"([["Key", 0]])");
    Walk(1020.005, 1030);
    Walk(1020.015, 1030);
    Act(R"([["Key", 0]])");
    // The mean of 1020.005 and 1020.015 is 1020.01. The last position alone would be 0.005 m off,
    // far more than the 1e-6 allowed.
    EXPECT_NEAR(ODM::DbTechnicalPointC::Find(GetJob(), L"P1")->GetPosition().GetEasting(), 1020.01, 1e-6);
}

TEST_F(GpsStakeoutTest, AMeanBelongsToThePointThatWasMeasured)
{
    Act(R"([["Key", 0]])");
    // Key 4 steps on to P2, and showing it aborts the occupation that was begun for P1 at 1000,
    // 1000. Otherwise those positions would pull the easting of P2 away from 1040.
    Act(R"([["Key", 4]])");
    Walk(1040, 1030);
    Act(R"([["Key", 2]])");
    EXPECT_NEAR(ODM::DbTechnicalPointC::Find(GetJob(), L"P2")->GetPosition().GetEasting(), 1040, 1e-6);

    // What could not be stored does not hold the guide at its place.
    Act(R"([["Key", 0]])");
    // Without an id the store fails, and StorePoint then resets the measurement, so the guide
    // follows the rover again.
    m_pScreen->GetSurveyModel()->SetPointId(L"");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(CountPoints(), 1);
    Walk(1022, 1041);
    EXPECT_NEAR(GetGuide()["distance"], 10, 1e-6);
}

TEST_F(GpsStakeoutTest, WhoStakesAPointAnewElsewhereIsAsked)
{
    const auto stake = [this](double east) {
        m_pScreen->GetPointSelection()->SetPoint(FindPeg(L"P1"));
        Walk(east, 1030);
        Act(R"([["Key", 2]])");
        return GetInfo();
    };
    EXPECT_EQ(stake(1021), "Stored as P1, 1.000 m beside the point.");
    EXPECT_EQ(stake(1021.02), "Stored as P1, 1.020 m beside the point.");
    for (const int answer : {GUI::MessageDialogC::MBR_No, GUI::MessageDialogC::MBR_Yes}) {
        // At 1020 the rover is about 1 m from both earlier measurements, and the question is
        // answered in advance. No leaves the count at 3, Yes brings it to 4.
        GUI::ScreenC::Instance()->AnswerNext(answer);
        stake(1020);
        EXPECT_EQ(CountPoints(), answer == GUI::MessageDialogC::MBR_Yes ? 4 : 3) << "with the mean";
    }
}

/// Where the design lies in the same job, the list has both.
TEST_F(GpsStakeoutTest, WhoChoosesAPegMeansItsPoint)
{
    Activate("Design", ABL::AppSystemInfoC::JM_MeasJob);
    m_pScreen->Close(2);
    OS::EventLoopC::Get().ProcessPending();
    m_pScreen = Run(new ScreenC);
    const auto point = m_pScreen->GetStakeoutModel()->GetTarget();
    Walk(1015, 1030);
    Act(R"([["Key", 2]])");
    const auto peg = m_pScreen->GetSurveyModel()->GetStoredPoint();
    m_pScreen->GetPointSelection()->FillPointList();
    ASSERT_TRUE(m_pScreen->GetPointSelection()->SetPoint(peg));
    EXPECT_EQ(m_pScreen->GetStakeoutModel()->GetTarget(), point);
    EXPECT_TRUE(m_pScreen->GetPointSelection()->StepToNextPoint()) << "the peg is the last row, its point isn't";

    ASSERT_TRUE(m_pScreen->GetPointSelection()->SetPoint(point));
    Walk(1040.01, 1030);  // where P2 should stand
    Act(R"([["Key", 2], ["Tap", "#0", 1040.01, 1030]])");
    // The tap hits the new peg of P1, which stands 0.01 m from P2. The design point at that place
    // goes before the point that the peg was set for.
    EXPECT_EQ(m_pScreen->GetStakeoutModel()->GetTargetId(), StringC(L"P2")) << "not the point of the peg that is there";

    AddPeg(L"P4", 1040, 1030, 104);  // the floor above
    m_pScreen->GetPointSelection()->FillPointList();
    ASSERT_TRUE(m_pScreen->GetPointSelection()->SetPoint(FindPeg(L"P4")));
    m_pScreen->GetSurveyModel()->SetPointId(L"S4");
    Walk(1040.02, 1030, 103.5);
    Act(R"([["Key", 2]])");
    ASSERT_TRUE(m_pScreen->GetPointSelection()->SetPoint(point));
    Act(R"([["Tap", "#0", 1040.02, 1030]])");
    // P2 and P4 share easting and northing, so the plan cannot tell them apart. The tapped peg S4
    // was set for P4 at 103.5, near the height 104 of P4, and must lead there.
    EXPECT_EQ(m_pScreen->GetStakeoutModel()->GetTargetId(), StringC(L"P4")) << "its peg stands where P2 lies, too";
}

TEST_F(GpsStakeoutTest, TheIdOfThePegFollowsTheSettingsUnlessItWasTyped)
{
    // Changes the prefix while a child screen is in front, closes that screen and returns the id
    // that the stakeout then has.
    const auto change = [this](const wchar_t* prefix) {
        m_pScreen->AddController(100, new GUI::ControllerC, true);
        OS::EventLoopC::Get().ProcessPending();
        m_pConfig->SetStorePtIDMethod(STO::ConfigModelC::SPM_Prefix);
        m_pConfig->SetPrefixorSuffixStr(prefix);
        m_pScreen->GetController(100)->Close(1);
        OS::EventLoopC::Get().ProcessPending();
        return m_pScreen->GetSurveyModel()->GetPointId();
    };
    EXPECT_EQ(change(L"S_"), "S_P1");
    m_pScreen->GetSurveyModel()->SetPointId(L"7");
    EXPECT_EQ(change(L"T_"), "7");
}

TEST_F(GpsStakeoutTest, ShowsTheWayAsTheSettingsWant)
{
    constexpr short on = 0, off = 1;
    const auto getGuide = [this](const char* property) {
        m_clock.Pass(1000);
        return GetGuide()[property];
    };
    // P1 is now 10 m due east and 0.5 m higher, as 101 - 100.5 gives.
    Walk(1010, 1030);
    EXPECT_EQ(getGuide("heightStr"), "Up 0.500 m");
    m_pConfig->SetHeightUse(off);
    EXPECT_EQ(getGuide("heightStr"), "");
    m_pConfig->SetHeightValueUse(on);
    // The value is added to the design height: 101 - 0.7 = 100.3, which is 0.2 m below the rover
    // at 100.5, so the way goes down.
    m_pConfig->SetHeightValue(-0.7);
    EXPECT_EQ(getGuide("heightStr"), "Down 0.200 m");

    EXPECT_EQ(getGuide("bearingStr"), "");
    m_pConfig->SetStakeMode(STO::ConfigModelC::SM_Polar);
    // Due east is a quarter of the full circle of 400 gon, counted from north.
    EXPECT_EQ(getGuide("bearingStr"), "100 gon");
    EXPECT_EQ(getGuide("small"), 0);
    m_pConfig->SetGuideUse(off);
    EXPECT_EQ(getGuide("small"), 1);
}

TEST_F(GpsStakeoutTest, HasAPageOfTheUsersOwn)
{
    constexpr int gnss = 1;
    const auto getTabs = [this] {
        // As after the settings.
        m_pScreen->AddController(100, new GUI::ControllerC, true);
        OS::EventLoopC::Get().ProcessPending();
        m_pScreen->GetController(100)->Close(1);
        OS::EventLoopC::Get().ProcessPending();
        return nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson())["tabs"].size();
    };
    m_pConfig->SetDisplayMaskName(ABL::DisplayMasksC::GetName(0, gnss));
    // Naming a mask is not enough; the page appears once its use is set to 0, which means on.
    EXPECT_LT(getTabs(), 2U);
    m_pConfig->SetMaskUse(0);
    EXPECT_EQ(getTabs(), 2U);
    Act(R"([["Tab", 1]])");
    EXPECT_EQ(getTabs(), 2U);
    // The user's page is in front when it is switched off, so the dialog has to fall back to the
    // stake page.
    m_pConfig->SetMaskUse(1);
    EXPECT_LT(getTabs(), 2U);
    EXPECT_EQ(GetGuide()["id"], "P1") << "the stake page is in front again";
}

TEST_F(GpsStakeoutTest, SoundsQuickerTheNearerOneIs)
{
    m_pConfig->SetBeepUse(0);
    // In plan the 0.5 m that the rover is below P1 does not count, so the offset passed to
    // getInterval is the whole distance.
    m_pConfig->SetDistType(STO::ConfigModelC::DT_Plan);
    m_pConfig->SetBeepDistance(2.0);
    const auto getInterval = [this](double off) {
        Walk(1020, 1030 + off);
        return GUI::GetRepeatedSound().m_iIntervalMs;
    };
    // 2.1 m is outside the beep distance of 2.0 m, and -1 means that no sound repeats.
    EXPECT_EQ(getInterval(2.1), -1);
    const int far = getInterval(1.9);
    const int near = getInterval(0.4);
    EXPECT_GT(far, near);
    EXPECT_GT(near, getInterval(0.01));
    m_pScreen->Close(2);
    OS::EventLoopC::Get().ProcessPending();
    // Closing has to end the sound, or it would go on without its screen.
    EXPECT_EQ(GUI::GetRepeatedSound().m_iIntervalMs, -1);
}

TEST_F(GpsStakeoutTest, TheMapComesNearerUntilSomebodyMovesIt)
{
    const auto getScale = [this] {
        m_pScreen->GetGsvCtrl()->GetSvg(800, 600);
        return nlohmann::json::parse(m_pScreen->GetGsvCtrl()->GetJson())["window"]["scale"].get<double>();
    };
    const double far = getScale();
    Walk(1020, 1029);
    const double near = getScale();
    // P1 was 36 m away at the start and is now 1 m away, so the map must have grown more than
    // tenfold.
    EXPECT_GT(near, 10 * far);
    Act(R"([["Zoom", "#0", 0.5, 1020, 1030]])");
    Walk(1020, 1029.9);
    // The zoom by hand halved the scale, and it stays there although the rover has come nearer.
    EXPECT_NEAR(getScale(), near / 2, near / 100);

    // A tap chooses a point of the list, whichever of its records it hits, and the map is free again.
    const auto peg = FindPeg(L"P2");
    SDI::PositionC place = peg->GetPosition();
    place.SetCoordinateClass(SDI::PositionC::CC_Measured);
    place.SetEasting(place.GetEasting() + 0.03);
    const auto measured = ODM::DbTechnicalPointC::Create(GetDesign(), peg->GetAbstractPoint(), place);
    m_pScreen->GetGsvCtrl()->Tap(GSV::ObjectKeyC{GetDesign(), GSV::OT_Point, measured.GetUniqueId()});
    // The tap hits the measured record 0.03 m to the east, yet the target is the record that the
    // list holds.
    EXPECT_EQ(m_pScreen->GetStakeoutModel()->GetTarget(), peg);
    m_clock.Pass(1000);
    // P2 is 20 m from the rover, so a map that follows again must show much more ground than at 1
    // m.
    EXPECT_LT(getScale(), near / 5);
}

/// Small letters are measured points, capital ones typed, from west to east in one job for all.
TEST_F(GpsStakeoutTest, MeasuredPointsComeNextOnlyForWhoStakesSuch)
{
    // Each letter is a point, 10 m east of the one before, beginning at 1000. An empty m_chosen
    // leaves the target that the new screen starts with.
    const struct {
        const char* m_szName;
        std::string m_points, m_chosen, m_order, m_nearestToThird;
    } cases[] = {
        {"measured between the design", "aBcD", "", "BD", "D"},
        {"who stakes what he has measured", "abcD", "a", "abcD", "c"},
        {"nothing is typed", "abc", "", "abc", "c"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        MakeJob(c.m_szName);
        Activate(c.m_szName, ABL::AppSystemInfoC::JM_MeasJob);
        Activate(c.m_szName, ABL::AppSystemInfoC::JM_DataJob);
        for (std::size_t i = 0; i < c.m_points.size(); ++i) {
            const std::string id = c.m_points.substr(i, 1);
            AddPeg(StringC(id), 1000.0 + 10.0 * static_cast<double>(i), 1000, 100);
            // Capital letters sort before small ones, so this comparison picks just the measured
            // points.
            if (id >= "a") {
                FindPeg(StringC(id))->SetCoordinateClass(SDI::PositionC::CC_Measured);
            }
        }
        m_pScreen->Close(2);
        OS::EventLoopC::Get().ProcessPending();
        m_pScreen = Run(new ScreenC);
        const auto getTarget = [this] { return m_pScreen->GetStakeoutModel()->GetTarget()->GetName().ToUtf8(); };
        const auto choose = [&c, this] {
            return c.m_chosen.empty() || m_pScreen->GetPointSelection()->SetPoint(FindPeg(StringC(c.m_chosen)));
        };
        ASSERT_TRUE(choose());
        std::string order = getTarget();
        while (m_pScreen->GetPointSelection()->StepToNextPoint()) {
            order += getTarget();
        }
        EXPECT_EQ(order, c.m_order);
        Act(R"([["Key", 4]])");
        EXPECT_EQ(GetScreen()["info"], "After " + order.substr(order.size() - 1) + " no point is left to stake.");
        ASSERT_TRUE(choose());
        Walk(1021, 1000);
        Act(R"([["Key", 1]])");
        // The third point at 1020 is 1 m away. In the first case it is the measured c and is
        // passed over: D at 9 m wins over B at 11 m.
        EXPECT_EQ(getTarget(), c.m_nearestToThird);
    }
}

TEST_F(GpsStakeoutTest, SaysWhatIsAhead)
{
    // Goes to P2 and back under the new orientation, so each way returned leads to P1. Along is
    // positive ahead, across is positive to the right.
    const auto getWay = [this](int orientation, const wchar_t* reference = L"") {
        m_pConfig->SetOrientation(static_cast<short>(orientation));
        m_pConfig->SetOrientationReference(orientation, reference);
        m_pScreen->GetStakeoutModel()->SetTarget(FindPeg(L"P2"));
        m_pScreen->ShowTarget();
        m_pScreen->GetPointSelection()->SetPoint(FindPeg(L"P1"));
        const auto& way = *m_pScreen->GetStakeCalculator()->GetWay();
        return std::pair(std::lround(way.m_dAlong), std::lround(way.m_dAcross));
    };
    Walk(1010, 1030);
    // 10 m east of here.
    EXPECT_EQ(getWay(STO::ConfigModelC::OT_North), std::pair(0L, 10L));
    EXPECT_EQ(getWay(STO::ConfigModelC::OT_Point, L"P2"), std::pair(10L, 0L));
    Walk(1010, 1020);
    Walk(1010, 1030);
    Walk(1010, 1020);
    // The last walk went south. P1 is 10 m north and 10 m east of the rover, so it lies behind
    // and, facing south, to the left: both are negative.
    EXPECT_EQ(getWay(STO::ConfigModelC::OT_Walking), std::pair(-10L, -10L));
    Act(R"([["Key", 2]])");
    Walk(1020, 1020);
    // Facing the peg at 1010, 1020 means facing west, and P1, 10 m north, is to the right. Facing
    // P1 itself would give 10 and 0.
    EXPECT_EQ(getWay(STO::ConfigModelC::OT_LastStaked), std::pair(0L, 10L)) << "the peg, not the point that it was for";
}

TEST_F(GpsStakeoutTest, AheadStaysBesideAPegThatIsChosenThereOnly)
{
    Walk(1030, 1030);
    Walk(1039.4, 1030);
    m_pScreen->GetPointSelection()->SetPoint(FindPeg(L"P2"));
    Walk(1039.4, 1030.4);  // a step to the left
    const auto& way = *m_pScreen->GetStakeCalculator()->GetWay();
    // Ahead is still east, the way walked before P2 was chosen, so P2 is 0.6 m ahead and 0.4 m to
    // the right. Had the step north turned it, P2 would be 0.4 m behind and 0.6 m to the right.
    EXPECT_NEAR(way.m_dAlong, 0.6, 1e-6);
    EXPECT_NEAR(way.m_dAcross, 0.4, 1e-6);
}

/// An application's own dialog: a further page, the list limited to some points in an order of its own.
class OwnStakePageC : public STO::GPS::GpsStakePageDialogC {
public:
    using GpsStakePageDialogC::GpsStakePageDialogC;
    void FillPointList() override
    {
        // The base fills the list first; SetPoints afterwards puts P3 before P1 and leaves P2 out.
        GpsStakePageDialogC::FillPointList();
        ODM::DbDatabaseC* const job = GetController()->GetStakeoutJob();
        GetPointCtrl()->SetPoints({ODM::DbTechnicalPointC::Find(job, L"P3"), ODM::DbTechnicalPointC::Find(job, L"P1")});
        OnTargetChanged(1, 0);
    }
};

class OwnDialogC : public STO::GPS::GpsStakeoutDialogC {
public:
    using GpsStakeoutDialogC::GpsStakeoutDialogC;
    GUI::StandardDialogC* CreateStakePage() override
    {
        return new OwnStakePageC(1, static_cast<STO::GPS::GpsStakeoutControllerC*>(GetController()), GetStakeValue());
    }
    void OnInitDialog() override
    {
        auto* const offsets = new GUI::StandardDialogC;
        offsets->SetId(3);
        // Added before the base sets up the dialog, and still the second tab, behind the active
        // stake page.
        AddPage(offsets, L"Offsets");
        GpsStakeoutDialogC::OnInitDialog();
    }
};

class OwnScreenC : public STO::GPS::GpsStakeoutControllerC {
public:
    // ownDialog stays 0, so the host's dialog is not made and DLG_Stakeout is free for the one
    // added here.
    explicit OwnScreenC(STO::GPS::StoGpsStakeoutModelC* model) : GpsStakeoutControllerC(nullptr, nullptr, model)
    {
        AddDialog(DLG_Stakeout, new OwnDialogC(this, model, 1));
        SetActiveDialog(DLG_Stakeout);
    }
};

TEST_F(GpsStakeoutTest, ApplicationsBringTheirOwnDialogAndPages)
{
    auto* const screen = Run(new OwnScreenC(new STO::GPS::StoGpsStakeoutModelC(nullptr)));
    m_clock.Pass(1000);
    const auto state = nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson());
    ASSERT_EQ(state["tabs"].size(), 2U);
    EXPECT_TRUE(state["tabs"][0]["active"]);
    EXPECT_EQ(state["tabs"][1]["title"], "Offsets");
    // P3 comes first because the page's own list is used; with the host's list it would be P1.
    EXPECT_EQ(screen->GetStakeoutModel()->GetTargetId(), StringC(L"P3"));
    EXPECT_TRUE(screen->StorePoint());
    EXPECT_EQ(screen->GetStakeoutModel()->GetTargetId(), StringC(L"P1"));
    // P1 became the target by itself, so the rover has to leave the place where P3 was stored
    // before it can store again.
    Walk(1020, 1030);
    EXPECT_TRUE(screen->StorePoint());
    EXPECT_TRUE(screen->GetStakeoutModel()->GetTarget().IsNull()) << "the list has ended";
    // P2 is in the job but not in the limited list, so it cannot be chosen.
    EXPECT_FALSE(screen->GetPointSelection()->SetPoint(FindPeg(L"P2")));
}

}  // namespace
