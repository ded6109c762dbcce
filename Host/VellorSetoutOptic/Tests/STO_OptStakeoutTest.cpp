/*
 * Drives the total station stakeout from key press to stored point against a simulated world of
 * station, prisms and clock. A test places the rod, starts the screen through the factory, presses
 * keys by index and lets time pass, since turning and measuring end only as the clock moves. Then
 * it reads the guide, the messages or the job. Keys count from 0: 0 guides or stops, 2 stores, 4
 * goes to the next point.
 */
#include "ABL_CreateController.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "STO_OptStakeoutController.h"
#include "STO_OptStakeoutModel.h"
#include "STO_StakeCalculator.h"
#include "STO_StakeoutTest.h"
#include "TBL_MeasResults.h"
#include "TPI_MeasData.h"

namespace {

class OptStakeoutTest : public StakeoutTestC {
protected:
    // The sight starts at height 101.5, and the circle reads 0.4 rad less than the bearing. The
    // rod begins 2 m west and 4 m south of P1, about 4.47 m away from it.
    OptStakeoutTest()
    {
        m_world.PlaceStation(1000, 1000, 100, 1.5, 0.4);
        m_world.SetUpStation("S1");
        m_world.PlacePrism("Rod", 1018, 1026, 101);
    }

    /// As an application without this library does it.
    static GUI::ControllerC* Make() { return ABL::CreateController(1002); }
    static STO::StakeoutModelC& GetModel(GUI::ControllerC* screen)
    {
        return *dynamic_cast<STO::StakeoutModelC*>(screen->GetModel());
    }
    /// With the rod where this peg of the design job should stand, or beside it.
    void Stake(GUI::ControllerC* screen, const ODM::DbTechnicalPointRefC& target, double beside = 0.0)
    {
        auto& stakeout = dynamic_cast<STO::OPT::OptStakeoutControllerC&>(*screen);
        stakeout.GetStakeoutModel()->SetTarget(target);
        stakeout.ShowTarget();
        const SDI::PositionC place = stakeout.GetStakeoutModel()->GetTargetPosition();
        m_world.PlacePrism("Rod", place.GetEasting() + beside, place.GetNorthing(), 101);
        // ShowTarget may have sent the telescope off; this brings it onto the rod before Guide is
        // pressed.
        m_world.AimAt("Rod");
        Act(R"([["Key", 0]])");
        m_clock.Pass(5000);
        Act(R"([["Key", 2]])");
        m_clock.Pass(3000);
    }
    static std::vector<double> GetPlaces(const wchar_t* id)
    {
        std::vector<double> eastings;
        const ODM::DbTechPointStatusFilterC visible(0, ODM::DbTechnicalPointC::TS_LogDeleted);
        for (auto point = ODM::DbAbstractPointC::Find(GetJob(), id)->GetTechnicalPoints().Query(&visible);
             !point.IsAtEnd(); point.Next()) {
            // Rounded to the millimetre, so that whole lists can be compared for equality.
            eastings.push_back(std::round(point.Get()->GetPosition().GetEasting() * 1000.0) / 1000.0);
        }
        return eastings;
    }
    static void SetPrismHeight(double metres)
    {
        TPI::MeasDataC config;
        // Loads the present settings first, so that Activate changes nothing but the height.
        config.Get();
        config.SetReflectorHeight(static_cast<float>(metres), SDI::OPTMeasDataC::DS_UserSpecified);
        config.Activate();
    }
    // Adds the 0.4 rad of the set-up and wraps at a full turn: a reading of 6.0 gives 6.4, thus
    // 0.117.
    double GetBearing() const { return std::fmod(m_world.Read().hz + 0.4, 2.0 * 3.14159265358979); }
};

TEST_F(OptStakeoutTest, WhoFollowsOnlyTheArrowEndsOnThePoint)
{
    TPI::MeasDataC config;
    config.Get();
    const int mode = config.GetEDMMode();
    auto* const screen = dynamic_cast<STO::OPT::OptStakeoutControllerC*>(Run(Make()));
    m_clock.Pass(5000);
    EXPECT_NEAR(GetBearing(), std::atan2(20, 30), 1e-4) << "the instrument has turned to the target";

    m_world.AimAt("Rod");
    Act(R"([["Key", 0]])");
    m_clock.Pass(2000);
    WalkerC walker(1018, 1026);
    // Each step leaves about a tenth of the way: 4.47 m, 0.45 m, 0.045 m. The limit of 50 ends the
    // loop if the arrow leads astray.
    for (int steps = 0; steps < 50 && GetGuide()["distance"] > GetGuide()["tolerance"]; ++steps) {
        // He looks at the instrument all the time.
        walker.m_dFacing = std::atan2(1000 - walker.m_dEast, 1000 - walker.m_dNorth);
        const double along = GetGuide()["along"], across = GetGuide()["across"];
        walker.Step(0.9 * along, 0.9 * across);
        m_world.PlacePrism("Rod", walker.m_dEast, walker.m_dNorth, 101);
        m_clock.Pass(1000);
    }
    EXPECT_LT(std::hypot(walker.m_dEast - 1020, walker.m_dNorth - 1030), 0.02);

    Act(R"([["Key", 2]])");
    m_clock.Pass(3000);
    const auto stored = ODM::DbTechnicalPointC::Find(GetJob(), L"P1");
    ASSERT_FALSE(stored.IsNull());
    EXPECT_NEAR(stored->GetPosition().GetEasting(), 1020, 0.02);
    EXPECT_EQ(FindPeg(L"P1")->GetFlags(), 8U);
    EXPECT_EQ(screen->GetStakeoutModel()->GetTargetId(), StringC(L"P2"));
    // P2 lies at atan2(40, 30), about 0.93; the 0.59 expected here shows that a tracking telescope
    // is not turned to the new target.
    EXPECT_NEAR(GetBearing(), std::atan2(20, 30), 0.01) << "and still follows the rod";
    // P2 is 20 m east of P1, and the rod is within 0.02 m of P1.
    EXPECT_TRUE(GetGuide()["distance"] > 19.9);

    // Closing cannot reach the instrument now, so the mode has to come back once it is connected
    // again.
    m_world.Connect(SIM::SE_Opt, false);
    screen->Close(2);
    m_world.Connect(SIM::SE_Opt, true);
    config.Get();
    EXPECT_EQ(config.GetEDMMode(), mode) << "other screens do not track";
}

// F5 must walk from peg to peg although one of them has 250 measured rounds stored under it.
TEST_F(OptStakeoutTest, TheNextPointMayStandBehindTheRoundsOfAYear)
{
    const auto watch = ODM::DbApplicationC::Create(GetDesign(), L"Slope", ODM::DbApplicationC::RK_TotalStation,
                                                   ODM::DbApplicationC::AT_Farwatch);
    SDI::PositionC round = FindPeg(L"P3")->GetPosition();
    round.SetCoordinateClass(SDI::PositionC::CC_Measured);
    for (int i = 0; i < 250; ++i) {
        // The rounds share the abstract point of P3 and its place, so they are not further pegs.
        ODM::DbTechnicalPointC::Create(GetDesign(), FindPeg(L"P3")->GetAbstractPoint(), round, watch);
    }
    AddPeg(L"Hidden", 1021, 1030, 101);
    // Deleted logically, it was created between P3 and P4 and must be passed over.
    FindPeg(L"Hidden")->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
    AddPeg(L"P4", 1024, 1030, 101);

    auto* const screen = Run(Make());
    // The screen starts at P1. The second P4 shows that the last peg stays when there is no next
    // one.
    for (const wchar_t* const next : {L"P2", L"P3", L"P4", L"P4"}) {
        Act(R"([["Key", 4]])");
        EXPECT_EQ(GetModel(screen).GetTargetId(), StringC(next));
    }
}

// OnF3Pressed has to change averaging to the standard mode, or the measurement would not end by
// itself; closing gives averaging back.
TEST_F(OptStakeoutTest, StoresAlsoWhereDistancesAreAveraged)
{
    TPI::MeasDataC config;
    config.Get();
    config.SetEDMMode(TPI::MeasDataC::EM_Averaging);
    ASSERT_TRUE(config.Activate());
    m_world.PlacePrism("Rod", 1020, 1030, 101);
    auto* const screen = Run(Make());
    m_clock.Pass(5000);
    Act(R"([["Key", 2]])");
    m_clock.Pass(3000);
    EXPECT_FALSE(ODM::DbTechnicalPointC::Find(GetJob(), L"P1").IsNull());
    screen->Close(2);
    config.Get();
    EXPECT_EQ(config.GetEDMMode(), TPI::MeasDataC::EM_Averaging);
}

TEST_F(OptStakeoutTest, GuidesAsSoonAsTheTelescopeHasTurned)
{
    m_world.PlacePrism("Rod", 1020, 1030, 101);
    Run(Make());
    // No time has passed since Run, so the telescope is still turning and the request waits
    // without a complaint.
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetInfo(), "");
    m_clock.Pass(10000);
    ASSERT_TRUE(GetGuide()["distance"].is_number());
    EXPECT_NEAR(GetGuide()["distance"], 0.0, 0.001);
}

TEST_F(OptStakeoutTest, StoresAsSoonAsTheTelescopeHasTurned)
{
    const auto isStored = [](const wchar_t* id) { return !ODM::DbTechnicalPointC::Find(GetJob(), id).IsNull(); };
    m_world.PlacePrism("Rod", 1020, 1030, 101);
    m_world.PlacePrism("Strange", 1040, 1030, 101);  // where P2 should stand
    Run(Make());
    m_clock.Pass(100);
    // F5 shows P2, and OnTargetShown drops the waiting store; otherwise the strange prism could be
    // stored as P2.
    Act(R"([["Key", 2], ["Key", 4]])");  // then he goes on without it
    m_clock.Pass(10000);
    EXPECT_FALSE(isStored(L"P1") || isStored(L"P2"));

    auto* const screen = Run(Make());
    m_clock.Pass(100);
    Act(R"([["Key", 2]])");
    // Ends within a step of 100 after the store, so that the next tap falls into the turn to P2.
    for (int tenth = 0; tenth < 200 && !isStored(L"P1"); ++tenth) {
        m_clock.Pass(100);
    }
    ASSERT_TRUE(isStored(L"P1"));
    EXPECT_EQ(GetModel(screen).GetTargetId(), StringC(L"P2"));
    m_clock.Pass(100);
    // IsStillAtStored holds here, so the tap gives a hint instead of a store that waits.
    Act(R"([["Key", 2]])");  // he taps twice
    EXPECT_EQ(GetInfo(), "P1 was stored here. Go on to P2, or choose the point yourself.");
    m_clock.Pass(10000);
    EXPECT_FALSE(isStored(L"P2"));
}

TEST_F(OptStakeoutTest, NamesGuideOnlyWhereItCanBePressed)
{
    Run(Make());
    m_clock.Pass(5000);
    EXPECT_EQ(GetGuide()["hint"], "Aim at the rod and press Guide");
    Act(R"([["Key", 0]])");  // the rod stands elsewhere
    // No prism is found there, so the measurement keeps running and the key offers to end it.
    EXPECT_EQ(GetKeyLabel(0), "Stop");
    EXPECT_EQ(GetGuide()["hint"], "Aim at the rod");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetGuide()["hint"], "Aim at the rod and press Guide");
}

TEST_F(OptStakeoutTest, FindsThePrismAtItsNewHeight)
{
    constexpr double ground = 101.0;
    const auto guide = [this] {
        Act(R"([["Key", 0]])");
        m_clock.Pass(3000);
        return GetGuide()["distance"];
    };
    // With the prism at the ground the telescope aims at 101; the 2 m typed later must lift it to
    // 103.
    SetPrismHeight(0.0);
    Run(Make());
    m_clock.Pass(5000);
    SetPrismHeight(2.0);
    m_world.PlacePrism("Rod", 1020, 1030, ground + 2.0);
    m_clock.Pass(5000);
    // A zenith angle: 36.06 m away and 1.5 m above the start of the sight make about 1.529.
    ASSERT_NEAR(m_world.Read().v, std::atan2(std::hypot(20, 30), ground + 2.0 - 101.5), 1e-4);
    ASSERT_TRUE(guide().is_number());

    // A rod that the telescope follows or was aimed at is where it is, whatever is typed.
    m_world.PlacePrism("Rod", 1018, 1026, ground + 2.0);
    m_clock.Pass(3000);
    SetPrismHeight(1.0);
    m_clock.Pass(3000);
    EXPECT_NEAR(GetBearing(), std::atan2(18, 26), 1e-4);
    Act(R"([["Key", 0]])");
    // The state is MS_Ready again, but the bearings 0.6055 and 0.5880 differ by more than the 0.01
    // rad of FollowPrismHeight, so the telescope still does not turn.
    SetPrismHeight(2.0);
    m_clock.Pass(3000);
    EXPECT_NEAR(GetBearing(), std::atan2(18, 26), 1e-4);
    ASSERT_TRUE(guide().is_number());

    // Also where the ground is still too low.
    m_world.PlacePrism("Rod", 1020, 1030, ground);
    m_clock.Pass(3000);
    Act(R"([["Key", 0]])");
    // Over the peg the direction fits, but the telescope looks at 101 where a height of 2 expects
    // 103. That is 0.055 rad, so it counts as aimed elsewhere.
    SetPrismHeight(1.0);
    m_clock.Pass(3000);
    ASSERT_NEAR(m_world.Read().v, std::atan2(std::hypot(20, 30), ground - 101.5), 1e-4);
    SetPrismHeight(2.0);
    ASSERT_TRUE(guide().is_number());

    // It grows at the peg, while nobody measures.
    m_world.PlacePrism("Rod", 1020, 1030, ground + 2.0);
    m_clock.Pass(3000);
    Act(R"([["Key", 0]])");
    m_world.PlacePrism("Rod", 1020, 1030, ground + 4.0);
    // This time the telescope stands where the old height of 2 would send it, so the new height
    // turns it.
    SetPrismHeight(4.0);
    m_clock.Pass(5000);
    EXPECT_NEAR(guide(), 0.0, 0.001);
}

TEST_F(OptStakeoutTest, AnotherPrismHeightOfAScreenInFrontWaits)
{
    constexpr int inFront = 77;
    SetPrismHeight(0.0);
    GUI::ControllerC* const screen = Run(Make());
    m_clock.Pass(5000);
    const double before = m_world.Read().v;
    auto other = std::unique_ptr<GUI::ControllerC>(Make());
    // The screen in front must not turn the telescope itself, or the test would not show who did.
    GetModel(other.get()).SetItem("AutoPosUse", false);
    ASSERT_TRUE(screen->AddController(inFront, std::move(other)));
    ASSERT_TRUE(screen->SetActiveController(inFront, true));
    SetPrismHeight(2.0);
    m_clock.Pass(5000);
    EXPECT_EQ(m_world.Read().v, before);
    Act(R"([["Escape"]])");
    m_clock.Pass(5000);
    // 2 m more at 36.06 m lower the zenith angle by about 0.055.
    EXPECT_LT(m_world.Read().v, before - 0.04);
}

TEST_F(OptStakeoutTest, ShowsNoOldDistanceForAnotherPrism)
{
    m_world.PlacePrism("Rod", 1020, 1030, 101);
    m_world.PlacePrism("Strange", 1040, 1012, 101);
    Run(Make());
    m_clock.Pass(5000);
    Act(R"([["Key", 0]])");
    m_clock.Pass(3000);
    ASSERT_EQ(GetGuide()["hint"], "");
    m_world.Fail(3);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    m_clock.Pass(3000);
    // The telescope moves without a new distance, which is when FollowTelescope has to clear the
    // guide.
    m_world.AimAt("Strange");
    m_clock.Pass(1000);
    EXPECT_NE(GetGuide()["hint"], "") << GetGuide();
}

TEST_F(OptStakeoutTest, StakesOnePositionAndCloses)
{
    GUI::ControllerC* const screen = Make();
    STO::StakeoutModelC& model = GetModel(screen);
    // Set before Run, because the items are read at activation.
    model.SetItem("MainTitle", "Stake the centre");
    model.SetItem("StkPos", true);
    model.SetItem("StkPosE", 1018.0);
    model.SetItem("StkPosN", 1026.0);
    model.SetItem("StkPosH", 101.0);
    model.SetItem("StoreClose", true);
    model.SetItem("HideFK5", true);
    Run(screen);
    m_clock.Pass(5000);
    const auto state = nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson());
    EXPECT_EQ(state["title"], "Stake the centre");
    EXPECT_TRUE(state["keys"][4].is_null() || state["keys"][4]["label"] == "");
    Act(R"([["Key", 2]])");
    m_clock.Pass(3000);
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
    EXPECT_FALSE(ODM::DbTechnicalPointC::Find(GetJob(), L"1").IsNull());
}

TEST_F(OptStakeoutTest, APegThatIsSetAnewStandsAtItsNewPlaceAlone)
{
    auto* const screen = dynamic_cast<STO::OPT::OptStakeoutControllerC*>(Run(Make()));
    const auto stake = [&](double east) {
        screen->GetStakeoutModel()->SetTarget(FindPeg(L"P1"));
        screen->ShowTarget();
        m_world.PlacePrism("Rod", east, 1030, 101);
        m_world.AimAt("Rod");
        Act(R"([["Key", 0]])");
        m_clock.Pass(5000);
        Act(R"([["Key", 2]])");
        m_clock.Pass(3000);
    };
    stake(1020.3);
    const auto wrong = ODM::DbTechnicalPointC::Find(GetJob(), L"P1");
    ASSERT_FALSE(wrong.IsNull());
    ODM::DbTechnicalPointGenResultAccessorC(wrong).SetPointAnnotation(1, L"beside the wall");
    // Drops what the first stake has told, so that the count below is of the second alone.
    GUI::ScreenC::Instance()->TakeMessages();
    stake(1020.01);
    const auto messages = GUI::ScreenC::Instance()->TakeMessages();
    ASSERT_EQ(messages.size(), 1U) << "nobody wants the mean of both";
    EXPECT_EQ(messages[0].m_strText, "Stored as P1, 0.010 m beside the point.");
    const auto right = ODM::DbTechnicalPointC::Find(GetJob(), L"P1");
    EXPECT_NEAR(right->GetPosition().GetEasting(), 1020.01, 0.001);
    // The earlier one is marked as deleted, and its annotation goes over to the new one.
    EXPECT_NE(wrong->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted, 0U);
    StringC note;
    ODM::DbTechnicalPointGenResultAccessorC(right).GetPointAnnotation(1, note);
    EXPECT_EQ(note, "beside the wall");

    // At another point, with this one still on the screen. The job has the point of the design, too.
    ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Find(GetJob(), L"P1"),
                                   FindPeg(L"P1")->GetPosition());
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    // 1045.0 - 1020.01 is the 24.990 m of the question. With No as the answer the stored peg has
    // to stay.
    stake(1045.0);
    // The filter is needed since the copy of the design point now has the same id.
    EXPECT_EQ(ODM::DbTechnicalPointC::Find(GetJob(), L"P1", SDI::PositionC::CCF_Measured), right);
    EXPECT_EQ(right->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted, 0U);
    const auto told = GUI::ScreenC::Instance()->TakeMessages();
    ASSERT_EQ(told.size(), 1U) << "one question, and not that it is stored";
    EXPECT_TRUE(told[0].m_strText.ToUtf8().starts_with("P1 was measured before, 24.990 m from here. Replace it?"));
}

TEST_F(OptStakeoutTest, PegsOfTwoDesignsMayHaveTheSameId)
{
    Stake(Run(Make()), FindPeg(L"P1"), 0.3);
    MakeJob("Other design");
    Activate("Other design", ABL::AppSystemInfoC::JM_DataJob);
    AddPeg(L"P1", 1060, 1030, 101);
    auto* const screen = Run(Make());
    const auto peg = FindPeg(L"P1");
    GUI::ScreenC::Instance()->TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    // 1060.2 against the 1020.3 of the first design gives 39.9 m. Both are kept, being different
    // pegs.
    Stake(screen, peg, 0.2);
    EXPECT_TRUE(GUI::ScreenC::Instance()->TakeMessages().front().m_strText.ToUtf8().starts_with(
        "The point P1 lies 39.900 m from here."));
    EXPECT_EQ(GetPlaces(L"P1"), (std::vector{1020.3, 1060.2}));

    // Now the right one of them gives way, and nobody is asked again.
    Stake(screen, peg);
    EXPECT_EQ(GetPlaces(L"P1"), (std::vector{1020.3, 1060.0}));

    // Nor when the design is corrected.
    SDI::PositionC place = peg->GetPosition();
    place.SetEasting(1080.0);
    peg->SetPosition(place);
    // The place has moved by 20 m, yet it is still the same design point, so its earlier stake is
    // expected to give way.
    Stake(screen, peg);
    EXPECT_EQ(GetPlaces(L"P1"), (std::vector{1020.3, 1080.0}));
}

TEST_F(OptStakeoutTest, ALampMayHaveTheNumberOfAPeg)
{
    const auto lamp = StorePoint(L"P1");
    SDI::PositionC place = lamp->GetPosition();
    // North, east, height. The rod at 1020.3 / 1030 is hypot(20.3, 30) = 36.223 m away.
    place.SetCoordinates({1000.0, 1000.0, 100.0});
    lamp->SetPosition(place);
    ODM::DbCodeInstanceC::Create(
        ODM::DbCodeDescriptorC::FindOrCreate(GetJob(), "LAMP", ODM::DbCodeDescriptorC::CK_Point, false), lamp);
    auto* const screen = Run(Make());
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Stake(screen, FindPeg(L"P1"), 0.3);
    EXPECT_TRUE(GUI::ScreenC::Instance()->TakeMessages().front().m_strText.ToUtf8().starts_with(
        "The point P1 lies 36.223 m from here. Store the peg all the same?"));
    Stake(screen, FindPeg(L"P1"));  // without a question
    EXPECT_EQ(GetPlaces(L"P1"), (std::vector{1000.0, 1020.0}));
    const ODM::DbTechPointPurposeFilterC pegs({ODM::DbTechnicalPointC::PU_Peg});
    for (auto peg = ODM::DbTechnicalPointExtentC(GetJob()).Query(&pegs); !peg.IsAtEnd(); peg.Next()) {
        // A peg stored under the number of the lamp must not take over its code.
        EXPECT_TRUE(peg.Get()->GetCodeInstances().IsEmpty());
    }
    EXPECT_FALSE(lamp->GetCodeInstances().IsEmpty());
}

TEST_F(OptStakeoutTest, WithoutAStationNothingIsStored)
{
    m_world.SetUpStation("");
    Run(Make());
    m_world.AimAt("Rod");
    // OnF3Pressed ends at HasStation, which gives the info text; the hint comes from
    // GetWaitingText.
    Act(R"([["Key", 2]])");
    m_clock.Pass(3000);
    EXPECT_EQ(GetGuide()["hint"], "The instrument has no station. Set it up with Placewise first.");
    EXPECT_EQ(GetInfo(), "The instrument has no station. Set it up with Placewise first.");
    EXPECT_EQ(CountPoints(), 0);
}

}  // namespace
