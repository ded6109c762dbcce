// The application as a road crew uses it, on the sample road.

#include "RDT_StakeScreenTest.h"
#include "API_HostTexts.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbJob.h"
#include "ODM_DbTransformationSet.h"
#include "RDT_Texts.h"
#include "WP_ACS_DbHeaderAccessor.h"
#include "WP_ExtraMenuExecTester.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadLayer.h"
#include "WP_SetoutMethod.h"

#include <random>

namespace RDT {
namespace {

// Stakes and stores five points through the screen alone, 2.5 m to the right and 0.1 m below the
// line. The steps handed to Act are a JSON list that is worked through in order.
TEST_F(StakeScreenTest, FivePointsByTheArrows)
{
    Act(R"([["Item", 1], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Stake a line");
    Act(R"([["Tab", 1], ["Toggle", 3], ["Enter", 5, "2.5"], ["Enter", 6, "-0.1"], ["Tab", 0]])");
    // In a curve, on a straight; then back, where right is left.
    struct StakedT {
        const char* m_szChainage;
        const char* m_szStep;
        double m_dDistance;
    };
    for (const StakedT& staked : {StakedT{"1500", "20", 500.0},
                                  {"1520", "20", 520.0},
                                  {"1250", "-10", 250.0},
                                  {"1240", "-10", 240.0},
                                  {"2200", "-10", 1200.0}}) {
        SCOPED_TRACE(staked.m_szChainage);
        // A negative step means that the user walks back along the road, so the arrows have to
        // lead him to the same side of the road with left and right exchanged.
        Act(std::string(R"([["Enter", 6, ")") + staked.m_szStep + R"("], ["Enter", 5, ")" + staked.m_szChainage +
            R"("]])");
        EXPECT_LT(FollowArrows(), 300);
        ExpectStandsAt(staked.m_dDistance, 2.5);
        // The rod is put 0.35 m below the axis where 0.1 m below is wanted: -0.1 - (-0.35) gives
        // 0.250 m to fill.
        StandAt(staked.m_dDistance, 2.5, -0.35);
        EXPECT_EQ(GetCutFill(), "Fill 0.250 m");
        constexpr int yes = GUI::MessageDialogC::MBR_Yes;
        // The answer is laid ready before the key is pressed, as the question comes up while Act
        // is still running.
        GUI::ScreenC::Instance()->AnswerNext(yes);  // store it, out of tolerance
        Act(R"([["Key", 2]])");
    }
    const auto results = GetResults(GetJob());
    ASSERT_EQ(results.size(), 5U);
    WP::ACS::DbPointsAccessorC last;
    // Results come in the order of storing, so the last is that of 2200. The stored height
    // difference is design minus measured, positive for fill like the text on the screen.
    last.Attach(*results.back());
    EXPECT_NEAR(last.GetCurrentChainage(), 2200.0, 0.001);
    EXPECT_NEAR(last.GetOffsetCentreLine(), 2.5, 0.001);
    EXPECT_NEAR(last.GetDeltaHeight(), 0.25, 0.001);
    const auto record = WP::ConfigContainerC::Instance()->GetActiveSetoutModel()->GetDbApplication();
    // This test doesn't choose an instrument, and the record names GNSS as the one that was used.
    EXPECT_EQ(record->GetKind(), ODM::DbApplicationC::RK_Gnss);
}

// Forward and right are meant from where the user looks, not from the direction of the chainages.
// Turning him round changes the signs of both arrows and leaves the place to stake where it is.
TEST_F(StakeScreenTest, ArrowsAreAsTheUserLooks)
{
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    StandAt(245.0, 2.0);
    const auto expectArrows = [](double ahead, double right) {
        EXPECT_NEAR(GetArrow("forward"), ahead, 1e-4);
        EXPECT_NEAR(GetArrow("right"), right, 1e-4);
    };
    // He stands 5 m before the peg and 2 m to the right of it, looking along the road.
    expectArrows(5.0, -2.0);
    GetMap().ShowView(GSV::VT_CrossSection);
    // Turning by hand is refused in this view, so the test goes back to the plan before it presses
    // the key again.
    ActRefused(R"([["Key", 9]])");  // the section turns by itself
    GetMap().ShowView(GSV::VT_Plan);
    Act(R"([["Key", 9]])");
    expectArrows(-5.0, 2.0);
    Act(R"([["Tab", 2]])");
    // The labels follow the arrows after the turn: -5 reads as back and 2 as right.
    EXPECT_EQ(GetCtrl("#1")["label"], "Go back") << "as the arrow points";
    EXPECT_EQ(GetCtrl("#2")["label"], "Go right");

    // 3 m at 50 gon lead back as far as to the right.
    Act(R"([["Tab", 1], ["Toggle", 3], ["Enter", 5, "3"], ["Toggle", 8], ["Enter", 9, "50"]])");
    // 50 gon are 45 degrees, so 3 m split into two legs of 2.121 m. The point lies at 247.879 m,
    // 2.121 m to the right.
    const double leg = 3.0 * std::numbers::sqrt2 / 2.0;
    StandAt(245.0, 2.0);
    // From 245 m and 2 m that is 2.879 m along and 0.121 m to the right; both are negative because
    // he still looks back.
    expectArrows(-(5.0 - leg), -(leg - 2.0));
    FollowArrows();
    ExpectStandsAt(250.0 - leg, leg);
}

// 2360 lies at 1360 m and again at 1410 m, since the chainages go back by 50 m at 1400 m. The user
// has to say which of them he means.
TEST_F(StakeScreenTest, ChainageThatOccursTwice)
{
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    StandAt(245.0, 0.0);
    constexpr int choose = 1 << GUI::F4;
    GUI::ScreenC::Instance()->AnswerNext(choose);
    Act(R"([["Enter", 5, "2360"]])");
    EXPECT_EQ(GetTitle(), "Chainage found twice");
    EXPECT_EQ(GetKeys(), "Continue") << "nothing is stored and stepped from here";
    // A new position arrives while the choice is open; the choice must still work after it.
    StandAt(246.0, 0.0);
    Act(R"([["Choose", "#0", 1], ["Key", 0]])");
    // The second entry was chosen, so 1410 m is 5 m ahead. The first would lie 45 m behind.
    StandAt(1405.0, 1.0);
    EXPECT_NEAR(GetArrow("forward"), 5.0, 1e-4);
}

// Old figures must go when the receiver loses its position. They are checked before the loss, so
// that 0 and the empty text afterwards show a change.
TEST_F(StakeScreenTest, NoFiguresWithoutAPosition)
{
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    StandAt(245.0, 0.0, -0.1);
    EXPECT_NEAR(GetArrow("forward"), 5.0, 1e-4);
    m_world.SetSolution(0, 0.0, 0.0);
    // The loss is noticed with time, so the clock has to run before the screen is read.
    m_clock.Pass(1100);
    EXPECT_EQ(GetArrow("forward"), 0.0);
    EXPECT_EQ(GetCutFill(), "");
}

// The key is named after what it does next. Starting and stopping a measurement must not cut the
// screen off from the positions that go on arriving.
TEST_F(StakeScreenTest, FollowsTheRoverAfterStop)
{
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    StandAt(249.0, 0.0);
    for (const char* label : {"Stop", "Measure", "Stop"}) {
        Act(R"([["Key", 0]])");
        m_clock.Pass(3000);
        EXPECT_EQ(GetKeyLabel(0), label);
    }
    // The loop ends with "Stop" on the key, so one more press ends the measurement before the
    // rover moves.
    Act(R"([["Key", 0]])");
    StandAt(245.0, 0.0);
    EXPECT_NEAR(GetArrow("forward"), 5.0, 1e-4);
}

// The receiver has a position, but without a coordinate system it can't be turned into grid
// coordinates. Measuring and storing both have to say so and leave nothing in the job.
TEST_F(StakeScreenTest, WithoutAPlaceInTheGridNothingIsStaked)
{
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    m_world.PlaceRoverWgs84(0.8, 0.2, 450.0);  // the job has no coordinate system
    m_clock.Pass(1100);
    for (const char* key : {R"([["Key", 0]])", R"([["Key", 2]])"}) {
        // Takes away what was said before, so that a message found afterwards belongs to this key.
        TakeMessages();
        Act(key);
        EXPECT_FALSE(TakeMessages().empty()) << key;
        EXPECT_EQ(GetKeyLabel(0), "Measure");
    }
    EXPECT_TRUE(GetResults(GetJob()).empty());
}

// A total station gives a distance for one direction. Its figures hold until the telescope turns,
// unless the user has set them to stay.
TEST_F(StakeScreenTest, FiguresOfTheLastDistance)
{
    EXPECT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt));
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    const GMP::Point3DC rod = m_road.GetPoint(245.0, 0.0);
    m_world.PlacePrism("Rod", rod.GetX(), rod.GetY(), rod.GetZ());
    for (const bool stay : {false, true}) {
        // The second round switches the setting on; the rest is the same and only the last
        // expectation differs.
        if (stay) {
            Act(R"([["Key", 6], ["Tab", 6], ["Toggle", 34], ["Key", 0]])");
        }
        // Needed in both rounds, as each ends with the telescope turned away from the prism.
        m_world.AimAt("Rod");
        Act(R"([["Key", 0]])");
        m_clock.Pass(5000);
        constexpr int store = GUI::MessageDialogC::MBR_Ok;
        // The rod is 5 m from the peg, so storing asks first. Neither the stored point nor the
        // question may clear the figures.
        GUI::ScreenC::Instance()->AnswerNext(store);
        Act(R"([["Key", 0], ["Key", 2]])");
        EXPECT_NEAR(GetArrow("forward"), 5.0, 1e-3) << "until the telescope moves";
        m_world.TurnBy(0.1, 0.0);
        m_clock.Pass(500);
        EXPECT_NEAR(GetArrow("forward"), stay ? 5.0 : 0.0, 1e-3);
    }
}

// The instrument is changed twice while the staking screen is open. The task, its chainage and the
// typed point name have to live on, and the figures have to come from the new instrument.
TEST_F(StakeScreenTest, GoesOnWithTheInstrumentThatIsChosen)
{
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 3, "Peg 7"], ["Enter", 5, "1250"]])");
    EXPECT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt));
    MeasureRod(245.0);
    EXPECT_NEAR(GetArrow("forward"), 5.0, 1e-3);
    EXPECT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
    // 5 m further back than the rod was, so the 10 m can't be a figure left over from the total
    // station.
    StandAt(240.0, 0.0);
    EXPECT_NEAR(GetArrow("forward"), 10.0, 1e-3);
    EXPECT_EQ(GetText(3), "Peg 7");

    // A single point doesn't outlast the change: the screen returns to the line and tells the user
    // to choose the point again.
    StakePoint(StoreKnownPoint("Inlet", m_road.GetPoint(245.0, -3.0)), false);
    EXPECT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt));
    EXPECT_EQ(GetScreen()["info"], "Back to the line. Choose the point again.");
}

// A positive interval means that it beeps and a negative one that it is silent. At 249.9 m the rod
// is 0.1 m from the peg, near enough for the sound.
TEST_F(StakeScreenTest, TheBeepEndsWithTheDistances)
{
    EXPECT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt));
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"], ["Key", 6], ["Tab", 1], ["Toggle", 8], ["Key", 0]])");
    MeasureRod(249.9);
    EXPECT_GT(GetScreen()["sound"]["interval"], 0);
    // No new distance comes after the stop, so the sound has to be ended by it; otherwise it would
    // go on for a rod that has moved away.
    Act(R"([["Key", 0], ["Tab", 2]])");
    EXPECT_LT(GetScreen()["sound"]["interval"], 0);
}

// While another page covers the staking screen, positions keep coming but must neither sound nor
// raise questions over it.
TEST_F(StakeScreenTest, NeitherAsksNorBeepsWhileTheDataIsLookedAt)
{
    Act(R"([["Item", 3], ["Key", 0], ["Enter", 5, "1250"], ["Key", 6], ["Tab", 1], ["Toggle", 8], ["Key", 0]])");
    StandAt(249.9, 0.0);
    EXPECT_GT(GetScreen()["sound"]["interval"], 0);
    Act(R"([["Key", 10]])");
    EXPECT_LT(GetScreen()["sound"]["interval"], 0);
    // 8 m from the axis is beside the layer, which would bring up a question on the staking
    // screen.
    StandAt(249.9, 8.0);
    EXPECT_TRUE(TakeMessages().empty());
    Act(R"([["Escape"]])");
    // The same place once more, now with the page closed: it asks once, so the silence before came
    // from the page and not from the place.
    StandAt(249.9, 8.0);
    EXPECT_EQ(TakeMessages().size(), 1U) << "beside the layer";
}

/// The rod may be anywhere by now: a green 0.000 m from before would have it stand at the peg.
TEST_F(StakeScreenTest, NoFiguresAfterTheInstrumentHasGone)
{
    EXPECT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt));
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    // Two ways to lose the rod: the connection to the instrument breaks, or the prism goes out of
    // sight.
    for (const char* loss : {R"([["Connect", 2, false]])", R"([["HidePrism", "Rod", true]])"}) {
        SCOPED_TRACE(loss);
        MeasureRod(245.0);
        EXPECT_NEAR(GetArrow("forward"), 5.0, 1e-3);
        std::string error;
        EXPECT_TRUE(m_world.Run(loss, error)) << error;
        // Long enough for either loss to be noticed; figures must be gone by then from the main
        // page and from the page with the values.
        m_clock.Pass(15000);
        EXPECT_EQ(GetArrow("forward"), 0.0);
        EXPECT_EQ(GetCutFill(), "");
        Act(R"([["Tab", 2]])");
        EXPECT_EQ(GetText(1), "");
        Act(R"([["Tab", 0]])");
        // Both losses are undone whichever it was, so the second round starts like the first.
        m_world.Connect(2);
        m_world.HidePrism("Rod", false);
        // If the key still offers to stop, a measurement is running. It is ended here, as the next
        // round begins with one of its own.
        if (GetKeyLabel(0) == "Stop") {
            Act(R"([["Key", 0]])");
        }
        m_clock.Pass(2000);
    }
}

// The user confirms the figures that he was asked about. What the receiver reports while he reads
// the question must not slip into the stored point.
TEST_F(StakeScreenTest, TheConfirmedPointIsStored)
{
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    StandAt(249.0, 0.0);
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    // Posted before the key is pressed: Act doesn't return while the question is open, so the
    // rover is moved and the answer given from the event loop.
    OS::EventLoopC::Get().Post([this] {
        StandAt(300.0, 5.0);  // while the question is open
        Act(R"([["Answer", 2]])");
    });
    Act(R"([["Key", 2]])");
    const auto results = GetResults(GetJob());
    ASSERT_EQ(results.size(), 1U);
    WP::ACS::DbPointsAccessorC stored;
    stored.Attach(*results.front());
    // 1249 is where the key was pressed; 1300 would be the place that he had reached when he
    // answered.
    EXPECT_NEAR(stored.GetCurrentChainage(), 1249.0, 0.001);
    StandAt(245.0, 0.0);
    EXPECT_NEAR(GetArrow("forward"), 5.0, 1e-4) << "follows again";
}

// The map shows the user and the peg together and closes in as the way gets shorter: 20 m, then 1
// m, then 3 cm.
TEST_F(StakeScreenTest, MapShowsTheWay)
{
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    StandAt(230.0, 0.0);
    const double way = GetMapWidth();
    EXPECT_GT(way, 20.0);
    EXPECT_LT(way, 60.0);
    StandAt(249.0, 0.0);
    EXPECT_LT(GetMapWidth(), way / 2.0) << "closer when it is closer";
    StandAt(249.97, 0.0);
    EXPECT_LT(GetMapWidth(), 0.5) << "the last centimetres";
    // Switches the closing in off, after which the same 3 cm no longer give a view below half a
    // metre.
    Act(R"([["Key", 6], ["Tab", 1], ["Toggle", 7], ["Key", 0]])");
    EXPECT_GT(GetMapWidth(), 2.0) << "unless the user wants none of that";
    // The first press shows the road in its whole length of 2000 m, the second goes back to the
    // view near the peg.
    Act(R"([["Key", 7]])");
    EXPECT_GT(GetMapWidth(), 1000.0) << "the whole road";
    Act(R"([["Key", 7]])");
    EXPECT_LT(GetMapWidth(), way / 2.0);
}

// A slope of 1:1.5 is followed from the road's edge down to the ground. Where it ends depends on
// the height under the user's feet, so he gets there step by step, and then sets two pegs further
// out that refer to the point found.
TEST_F(StakeScreenTest, CatchPointWithTwoPegs)
{
    // The ground falls away from the road by 10 %, from 1 m below its edge on.
    const auto getGround = [this](const GMP::Point3DC& point) {
        // Turns coordinates back into an offset from the axis at 250 m. The edge is 4.5 m out and
        // 0.1125 m below the axis.
        const KnownRoadC::PlaceT place = m_road.GetPlace(250.0);
        const double right = (point.GetX() - place.x) * std::cos(place.m_dDirection) -
                             (point.GetY() - place.y) * std::sin(place.m_dDirection);
        return place.z - 0.1125 - 1.0 - 0.1 * (right - 4.5);
    };
    Act(R"([["Item", 2], ["Choose", 4, "Road surface 4.5"], ["Enter", 6, "1.5"], ["Key", 0], ["Enter", 5, "1250"]])");
    Act(R"([["Tab", 1], ["Toggle", 3], ["Enter", 6, "0.6"], ["Tab", 0]])");
    // This first call sets m_user, from which the next one takes the place to ask for the height
    // of the ground.
    StandAt(m_road.GetPoint(250.0, 10.0));
    StandAt({m_user.GetX(), m_user.GetY(), getGround(m_user)});
    // 1:1.5 from the edge meets it where (x - 4.5) / 1.5 = 1 + 0.1 (x - 4.5).
    const double catchOffset = 4.5 + 1.0 / (1.0 / 1.5 - 0.1);
    // The arrow is right for the height where he stands, and the ground changes by 10 % on the
    // way. So 0.15 of the error remains each time: from 3.735 m to 0.560, 0.084 and 0.013 m.
    for (int tries = 0; tries < 3; ++tries) {
        const double right = GetArrow("right");
        const double bearing = m_road.GetPlace(250.0).m_dDirection;
        const GMP::Point3DC next(m_user.GetX() + right * std::cos(bearing), m_user.GetY() - right * std::sin(bearing),
                                 0);
        StandAt({next.GetX(), next.GetY(), getGround(next)});
    }
    const GMP::Point3DC found = m_road.GetPoint(250.0, catchOffset);
    EXPECT_LT(std::hypot(m_user.GetX() - found.GetX(), m_user.GetY() - found.GetY()), 0.02) << "after three tries";
    // 0.6 was typed as height offset, so on the ground he is out of tolerance in height and is
    // asked.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);  // he stands 0.6 m too low
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetTitle(), "Catch point");
    EXPECT_EQ(GetText(281), "Road surface 4.5");
    EXPECT_EQ(GetText(282), "1+250.000");
    // The number follows the first blank, after the word for cut or fill. Although 0.6 m are
    // missing at the stake, this figure is about the slope itself.
    EXPECT_NEAR(std::stod(GetText(283).substr(GetText(283).find(' '))), 0.0, 0.02) << "on the slope";
    // The minus stands for a slope that falls outwards.
    EXPECT_EQ(GetText(287), "1:-1.50");

    // Two pegs further out; each says where the catch point is.
    const double height = getGround(found);
    for (const double out : {2.0, 3.0}) {
        Act(R"([["Key", 1]])");
        EXPECT_EQ(GetTitle(), "Stake offset point");
        ActRefused(R"([["Key", 4]])");  // the peg belongs to the chainage of the catch point
        // The peg is put 0.5 m below the catch point, which gives the fill that is expected for it
        // below.
        StandAt({m_road.GetPoint(250.0, catchOffset + out).GetX(), m_road.GetPoint(250.0, catchOffset + out).GetY(),
                 height - 0.5});
        Act(R"([["Tab", 2]])");
        EXPECT_EQ(GetCtrl(3)["label"], "Height to go");
        EXPECT_FALSE(GetCtrl(3).contains("beyond")) << "the peg stands there on purpose";
        Act(R"([["Tab", 0], ["Key", 2]])");
        // The three figures of the first peg start at 288 and those of the second at 291.
        const int first = out == 2.0 ? 288 : 291;
        EXPECT_EQ(GetText(first), "1+250.000");
        EXPECT_EQ(GetText(first + 1).substr(0, 7), "Fill 0.");
        // The pegs are further to the right than the catch point, so the way back from them leads
        // to the left by the 2 or 3 m.
        EXPECT_EQ(GetText(first + 2).substr(0, 2), "L ") << "the way back";
        EXPECT_NEAR(std::stod(GetText(first + 2).substr(2)), out, 0.02);
    }
    EXPECT_EQ(GetKeyLabel(1), "") << "no third one";
    // Leaving the pegs brings back the slope with its chainage, and the keys for stepping that
    // were refused meanwhile.
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Stake a slope");
    EXPECT_EQ(GetText(5), "1+250.000");
    EXPECT_EQ(GetKeyLabel(3), "Chain. -");
}

// Which tools are offered depends on the kind of task: a line offers staking a single point, a
// slope doesn't. Both can take over the chainage where the user stands.
TEST_F(StakeScreenTest, ToolsThatWorkThere)
{
    const auto getTools = [] {
        std::vector<int> tools;
        const auto screen = GetScreen();
        for (const auto& item : screen["items"]) {
            tools.push_back(item["id"]);
        }
        return tools;
    };
    using ToolsT = std::vector<int>;
    Act(R"([["Item", 1], ["Key", 0]])");
    StandAt(245.0, 6.0);
    Act(R"([["Key", 11]])");
    EXPECT_EQ(getTools(), (ToolsT{WP::EXC_StakePoint, WP::EXC_ApplyCurrentChainage}));
    // Three times back, from the tools to the place where the next task is chosen.
    Act(R"([["Escape"], ["Escape"], ["Escape"], ["Item", 2], ["Key", 0], ["Enter", 5, "1250"]])");
    StandAt(245.0, 6.0);
    Act(R"([["Key", 11]])");
    EXPECT_EQ(getTools(), ToolsT{WP::EXC_ApplyCurrentChainage}) << "a catch point lies where the ground is";
}

// A check has no peg to go to. It shows chainage, offset and height against the line wherever the
// user is, and asks before it stores a point that is too far off.
TEST_F(StakeScreenTest, PointsBesideALineThatIsChecked)
{
    Act(R"([["Item", 7], ["Choose", 4, "Road surface 4.5"], ["Key", 0], ["Tab", 2]])");
    EXPECT_EQ(GetTitle(), "Check a line");
    constexpr double edge = -0.1125;
    // 1.5 m out from the line at 4.5 m and 1 cm above it. The height is within its limit, the
    // offset isn't.
    StandAt(245.0, 6.0, edge + 0.01);
    EXPECT_EQ(GetText(1), "1+245.000");
    EXPECT_EQ(GetText(2), "1.500");
    EXPECT_EQ(GetText(3), "0.010");
    EXPECT_TRUE(GetCtrl(2).contains("beyond"));
    Act(R"([["Key", 2]])");
    // No answer was laid ready for this question, and nothing is stored; the same key with a
    // confirmation stores one point.
    EXPECT_TRUE(GetResults(GetJob()).empty()) << "he is asked, and doesn't want it";
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 2]])");
    StandAt(300.0, 4.0, edge - 0.02);
    EXPECT_EQ(GetText(1), "1+300.000") << "wherever he goes";
    EXPECT_LT(GetMapWidth(), 50.0);
    EXPECT_EQ(GetText(2), "-0.500");
    EXPECT_EQ(GetText(3), "-0.020");

    const auto results = GetResults(GetJob());
    ASSERT_EQ(results.size(), 1U);
    WP::ACS::DbPointsAccessorC stored;
    stored.Attach(*results.front());
    EXPECT_NEAR(stored.GetCurrentChainage(), 1245.0, 0.001);
    // The record holds design minus measured, so 1 cm above the line is stored as -0.01 although
    // the page shows 0.010.
    EXPECT_NEAR(stored.GetDeltaHeight(), -0.01, 0.001);
}

// Upper and lower limits for the height work separately, may have either sign and count from the
// height to be built. The value on the page and the map have to agree about them.
TEST_F(StakeScreenTest, WhatIsBeyondItsLimitShowsIt)
{
    static constexpr int height = 3;  // the third line of either page
    const auto isBeyond = [] {
        const bool isLineBeyond = GetCtrl(height).contains("beyond");
        EXPECT_EQ(nlohmann::json::parse(GetMap().GetJson())["beyond"], isLineBeyond) << "cut or fill on the map";
        return isLineBeyond;
    };
    // Typed in the settings without moving the rover, so a change in the colour of the value has
    // to come from the limit alone.
    const auto setUpperLimit = [](const char* typed) {
        Act(std::string(R"([["Key", 6], ["Tab", 1], ["Enter", 31, ")") + typed + R"("], ["Key", 0]])");
    };
    Act(R"([["Item", 7], ["Key", 0], ["Tab", 2]])");
    StandAt(245.0, 0.0, 0.015);
    EXPECT_FALSE(isBeyond());
    setUpperLimit("0.01");
    EXPECT_TRUE(isBeyond()) << "at once, not with the next position";
    // With three digits 0.0103 would read like the limit of 0.010 that it exceeds, so a fourth is
    // shown.
    StandAt(245.0, 0.0, 0.0103);
    EXPECT_EQ(nlohmann::json::parse(GetMap().GetJson())["info"], "Cut 0.0103 m") << "0.010 m is its limit";
    StandAt(245.0, 0.0, -0.015);
    EXPECT_FALSE(isBeyond()) << "downwards another limit counts";
    // With an upper limit of -0.01, -0.015 is low enough and -0.005 is too high.
    setUpperLimit("-0.01");
    EXPECT_FALSE(isBeyond());
    StandAt(245.0, 0.0, -0.005);
    EXPECT_TRUE(isBeyond()) << "he wants it below the design";
    // The limit is set back, as the rest of the test needs one that allows 1 cm and refuses 3 cm.
    setUpperLimit("0.02");

    // The formation is 0.5 m below the line: storing it warns of nothing.
    Act(R"([["Tab", 1], ["Toggle", 3], ["Enter", 6, "-0.5"], ["Tab", 2]])");
    // The page gives the height above the line, -0.490, but the limit is held against the
    // formation at -0.5: 1 cm too high, which is within 0.02.
    StandAt(245.0, 0.0, -0.49);
    EXPECT_EQ(GetText(height), "-0.490");
    EXPECT_FALSE(isBeyond());

    Act(R"([["Escape"], ["Escape"], ["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    Act(R"([["Tab", 1], ["Toggle", 3], ["Enter", 6, "-0.5"], ["Tab", 2]])");
    StandAt(249.0, 0.0, -0.47);
    // Staking shows what is still to do, -0.5 - (-0.47) = -0.030. The sign is opposite to that of
    // a check, yet it is the upper limit that is exceeded.
    EXPECT_EQ(GetText(height), "-0.030");
    EXPECT_TRUE(isBeyond());
    EXPECT_TRUE(GetCtrl(1).contains("beyond")) << "the way to the stake is checked, too";
    StandAt(250.01, 0.0, -0.5);
    EXPECT_FALSE(GetCtrl(1).contains("beyond"));
}

// A line that covers part of the road takes chainages within its own length, and a line without
// heights is staked in plan.
TEST_F(StakeScreenTest, LinesThatEndEarlyOrLackHeights)
{
    AddLayer("Short", 100.0, 250.0, 0.0);
    AddLayer("Flat", 0.0, 250.0, GMP::UNDEFINED);
    Act(R"([["Item", 1], ["Choose", 3, "Short"], ["Choose", 4, "Edge"], ["Key", 0], ["Enter", 5, "1200"]])");
    StandAt(199.0, 6.0);
    EXPECT_NEAR(GetArrow("forward"), 1.0, 1e-4);
    Act(R"([["Enter", 5, "1050"]])");
    // 1050 lies before the start of the line at 1100. The entry is dropped and the former chainage
    // stays, for the arrows as well.
    EXPECT_EQ(GetText(5), "1+200.000") << "where the line is";
    StandAt(199.0, 6.0);
    EXPECT_NEAR(GetArrow("forward"), 1.0, 1e-4);

    Act(R"([["Escape"], ["Escape"], ["Item", 1], ["Choose", 1, "New task"], ["Choose", 3, "Flat"]])");
    Act(R"([["Choose", 4, "Edge"], ["Key", 0], ["Enter", 5, "1050"]])");
    StandAt(49.0, 6.0);
    EXPECT_NEAR(GetArrow("forward"), 1.0, 1e-4);
    EXPECT_NEAR(GetArrow("right"), -1.0, 1e-4);
    // The arrows work without a height, but there is none to compare with: the text has to be
    // empty, not 0.000.
    EXPECT_EQ(GetCutFill(), "");
}

// While the list of points is open, a position past the end of the line must neither bring up a
// message nor close the list.
TEST_F(StakeScreenTest, RestsBehindTheListOfPoints)
{
    AddLayer("Short", 100.0, 250.0, 0.0);
    Act(R"([["Item", 1], ["Choose", 3, "Short"], ["Choose", 4, "Edge"], ["Key", 0]])");
    StandAt(245.0, 5.0);
    Act(R"([["Key", 11], ["Item", 5007]])");
    const std::string list = GetTitle();
    // Clears earlier messages, so that the check below sees those of the new position only.
    GUI::ScreenC::Instance()->TakeMessages();
    StandAt(300.0, 5.0);  // beyond the end of the line
    EXPECT_TRUE(GUI::ScreenC::Instance()->TakeMessages().empty());
    EXPECT_EQ(GetTitle(), list);
    Act(R"([["Escape"]])");
    // A new position, after the list is closed, brings the message that was held back.
    StandAt(301.0, 5.0);
    EXPECT_FALSE(GUI::ScreenC::Instance()->TakeMessages().empty()) << "now it may ask";
}

// Staking a single point overrides chainage, offset and perhaps height for a while. The task has
// to come out of it with its own values, even if the power fails in between.
TEST_F(StakeScreenTest, ASinglePointLeavesNothingBehind)
{
    // Reads the stored settings into a model of its own, which shows what a restart would find. It
    // starts with true, so a value that isn't read can't pass for the expected one.
    const auto isManualStored = [] {
        WP::RoadConfigModelC stored;
        stored.LoadConfigData();
        bool isManual = true;
        EXPECT_TRUE(stored.GetItemVal(WP::RoadConfigModelC::MI_bUseManualHeight, isManual));
        return isManual;
    };
    const GMP::Point3DC manhole = m_road.GetPoint(300.0, -7.0, 1.0);
    const auto point = StoreKnownPoint("Manhole", manhole);
    const auto next = StoreKnownPoint("Gully", m_road.GetPoint(305.0, 4.0, 2.0));

    Act(R"([["Item", 1], ["Key", 0], ["Enter", 6, "10"], ["Enter", 5, "1250"]])");
    Act(R"([["Tab", 1], ["Toggle", 3], ["Enter", 5, "3"], ["Tab", 0]])");
    StakePoint(point, true);
    EXPECT_EQ(GetText(5), "1+300.000");
    FollowArrows();
    ExpectStandsAt(300.0, -7.0);
    // With true the height of the point itself counts: standing on the manhole, 1 m above the
    // axis, leaves nothing to fill.
    StandAt(manhole);
    EXPECT_EQ(GetCutFill(), "Fill 0.000 m");
    EXPECT_FALSE(isManualStored()) << "if the battery fell out now";

    StakePoint(next, false);
    FollowArrows();
    ExpectStandsAt(305.0, 4.0);
    // The gully lies 2 m above the axis, yet there is nothing to fill at the height of the axis:
    // with false the height comes from the design.
    StandAt(305.0, 0.0);
    EXPECT_EQ(GetCutFill(), "Fill 0.000 m") << "not the height of the one before";

    // The task was at 1250 with steps of 10, so its next place after 305 m is 1310. Its offset of
    // 3 m is in force again, too.
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetText(5), "1+310.000") << "the next one of the task, not 10 m from the gully";
    FollowArrows();
    ExpectStandsAt(310.0, 3.0);
    StandAt(315.0, 3.0);
    EXPECT_EQ(GetCutFill(), "Fill 0.000 m") << "the design counts again";
}

// A peg staked earlier has a measured position of its own. Choosing it means the point that it was
// meant for, not the spot where the peg ended up.
TEST_F(StakeScreenTest, WhoChoosesAPegStakesItsPoint)
{
    using UserT = ODM::DbApplicationC;
    const auto point = StoreKnownPoint("Manhole", m_road.GetPoint(300.0, -7.0, 1.0));
    SDI::PositionC halfAMetreOff = point->GetPosition();
    halfAMetreOff.SetCoordinateClass(SDI::PositionC::CC_Measured);
    // The peg is half a metre to the east of its point, far enough to tell which of the two the
    // arrows lead to.
    halfAMetreOff.SetEasting(halfAMetreOff.GetEasting() + 0.5);
    const auto peg = ODM::DbTechnicalPointC::Create(GetJob(), point->GetAbstractPoint(), halfAMetreOff);
    ODM::DbPointResultC::Create(GetJob(), ODM::DbTechnicalPointC::STAKEOUT,
                                UserT::Create(GetJob(), "Last week", UserT::RK_TotalStation, 16998), peg);

    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    StakePoint(peg, true);
    FollowArrows();
    ExpectStandsAt(300.0, -7.0);
}

// Three ways lead from a single point back to the task: entering a chainage, choosing another line
// on the map and going back with Escape. Neither the offset nor the height of the point may
// remain.
TEST_F(StakeScreenTest, ASinglePointEndsWithItsChainageItsLineAndTheTask)
{
    constexpr int setAsWorkingLine = 1;
    const auto point = StoreKnownPoint("Inlet", m_road.GetPoint(245.0, -3.278, 3.0));
    // Standing on the line at its own height has to give 0 to the side and 0 to fill. The inlet,
    // 3.278 m to the left and 3 m up, would show in both.
    const auto expectOnLine = [this](double distance, double offset, double above) {
        StandAt(distance, offset, above);
        EXPECT_NEAR(GetArrow("right"), 0.0, 1e-4);
        EXPECT_EQ(GetCutFill(), "Fill 0.000 m");
    };
    Act(R"([["Item", 1], ["Enter", 2, "Kerb"], ["Key", 0], ["Enter", 5, "1250"]])");
    StakePoint(point, true);
    StandAt(245.0, 0.0);
    EXPECT_NEAR(GetArrow("right"), -3.278, 1e-4);
    // With no chainage the line is staked wherever the user is, so the next check can be at 150 m.
    Act(R"([["Enter", 5, ""]])");
    expectOnLine(150.0, 0.0, 0.0);

    Act(R"([["Enter", 5, "1250"]])");
    StakePoint(point, true);
    ChooseOnMap(FindLine("Road surface 4.5"), setAsWorkingLine);
    EXPECT_EQ(GetText(5), "1+250.000") << "not beside the inlet";
    expectOnLine(245.0, 4.5, -0.1125);

    // Two points in a row: the second must not take the values of the first for those of the task,
    // or 1250 would be lost on the way back.
    StakePoint(point, true);
    StakePoint(point, false);
    Act(R"([["Escape"], ["Key", 0]])");
    EXPECT_EQ(GetText(5), "1+250.000");
}

// Changing to the next layer keeps the chainage that was typed, although the rod is 2 m before it.
TEST_F(StakeScreenTest, TheNextLayerIsStakedAtTheSameChainage)
{
    Act(R"([["Item", 1], ["Enter", 2, "Courses"], ["Key", 0], ["Enter", 5, "1250"]])");
    ShowLayers();
    StandAt(248.0, 0.0);
    StandAt(248.0, 0.0);
    UseBaseCourse();
    const WP::ObjectWizardModelC& task = *WP::ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    EXPECT_EQ(task.GetSelectedLayer()->GetName(), "Base course");
    EXPECT_EQ(GetText(5), "1+250.000") << "not where the rod stands";
}

// Each stored result points to a header with the name of its layer. Changing the layer must not
// rename what was stored before, so points and settings are listed with both names.
TEST_F(StakeScreenTest, PointsTellTheLayerThatTheyWereStakedOn)
{
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    ShowLayers();
    StandAt(250.0, 0.0);
    StandAt(250.0, 0.0);
    Act(R"([["Key", 2]])");
    UseBaseCourse();
    Act(R"([["Key", 6], ["Escape"]])");  // settings
    // The base course is 0.25 m below the road surface, so this is on its design height.
    StandAt(250.0, 0.0, -0.25);
    StandAt(250.0, 0.0, -0.25);
    Act(R"([["Key", 2], ["Escape"]])");
    std::vector<std::string> layers;
    for (const ODM::DbPointResultRefC& result : GetResults(GetJob())) {
        WP::ACS::DbHeaderAccessorC header;
        header.Attach(*result->GetApplication());
        layers.push_back(std::string(result->GetRoleName()) + " " + StringC(header.GetLayerName()).ToUtf8());
    }
    EXPECT_EQ(layers, (std::vector<std::string>{"WPPoints Road surface", "Settings Road surface",
                                                "WPPoints Base course", "Settings Base course"}));
}

// With a total station that has stopped, no new position arrives to set off a calculation. The
// design height still has to change to that of the new layer at the place last measured.
TEST_F(StakeScreenTest, TheNextLayerIsStakedAfterStop)
{
    EXPECT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt));
    Act(R"([["Item", 3], ["Key", 0], ["Enter", 5, "1250"]])");
    MeasureRod(248.0);
    Act(R"([["Key", 0]])");
    ShowLayers();
    UseBaseCourse();
    constexpr double baseCourse = -0.25;
    // The task is for a layer, so the height is that below the rod at 248 m and not that at 1250.
    EXPECT_NEAR(WP::ConfigContainerC::Instance()->GetActiveSetoutModel()->GetDouble(WP::MVI_DefHgt).GetDbl(),
                m_road.GetPoint(248.0, 0.0, baseCourse).GetZ(), 1e-3);
}

TEST_F(StakeScreenTest, ALineIsStakedOnWithThatOfTheNextLayer)
{
    for (const auto& [line, offset, next] :
         {std::tuple("Road surface -4.5", -4.5, "Base course -5.0"),
          std::tuple("Road surface 3.5", 3.5, "Base course 5.0"), std::tuple("Centreline", 0.0, "Base course 0.0")}) {
        SCOPED_TRACE(line);
        Act(R"([["Item", 1], ["Choose", 3, "Road surface"], ["Choose", 4, ")" + std::string(line) +
            R"("], ["Key", 0]])");
        ExpectLineOfBaseCourse(offset, next);
    }
}

// The middle of the base course is replaced by a line that runs straight from 500 m to 510 m. It
// has to be recognised as the counterpart of the centreline though it isn't quite on it.
TEST_F(StakeScreenTest, AMiddleInChordsTakesThePlaceOfTheCentreline)
{
    Act(R"([["Item", 2], ["Choose", 3, "Base course"]])");
    // The wizard is opened just to learn the number of the layer, which is needed to find it in
    // the database.
    const unsigned id =
        WP::ConfigContainerC::Instance()->GetActiveObjectWizardModel()->GetSelectedLayer()->GetUniqueId();
    Act(R"([["Escape"]])");
    AddLayer("Chords", 500.0, 510.0, -0.25, 0.0);
    ODM::DbDatabaseC* const job = GetJob(SystemT::JM_RoadJob);
    ODM::DbTransactionC transaction(job);
    transaction.Begin();
    // The layer has its lines through links. The link to the old middle goes and one to the chord
    // takes its place, in one transaction.
    const ODM::DbFeatureRefC baseCourse = ODM::DbFeatureExtentC(job).Find(id);
    for (const ODM::DbLayerLinkRefC& link : baseCourse->GetLayerLinks()) {
        if (link->GetLine()->GetName() == "Base course 0.0") {
            link->Delete();
        }
    }
    ODM::DbLayerLinkC::Create(baseCourse, ODM::DbFeatureC::Find(job, "Edge"));
    transaction.Commit();

    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1505"]])");
    ShowLayers();
    StandAt(505.0, 0.0);
    StandAt(505.0, 0.0);
    UseBaseCourse();
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetText(3), "Base course");
    // A chord of 10 m in a bend of 300 m is off by 10 * 10 / (8 * 300) = 0.042 m in its middle, at
    // 505 m.
    EXPECT_EQ(GetText(4), "Edge") << "4 cm beside it in the bend";
}

// For a slope the side on which the user stands decides about the edge of the next layer. Each
// round starts from the left edge of the road surface, and still 6 m to the right have to lead to
// the right edge.
TEST_F(StakeScreenTest, ASlopeBeginsAtTheEdgeOfTheNextLayer)
{
    // The base course has a lay-by on the right, which ends before.
    Act(R"([["Item", 2], ["Choose", 3, "Base course"]])");
    const auto baseCourse = WP::ConfigContainerC::Instance()->GetActiveObjectWizardModel()->GetSelectedLayer();
    // It ends at 100 m, so it must not be taken for an edge where the road has no lay-by any more.
    AddLayer("Lay-by", 0.0, 100.0, 0.0);
    ODM::DbDatabaseC* const job = GetJob(SystemT::JM_RoadJob);
    ODM::DbTransactionC transaction(job);
    transaction.Begin();
    ODM::DbLayerLinkC::Create(ODM::DbFeatureExtentC(job).Find(baseCourse->GetUniqueId()),
                              ODM::DbFeatureC::Find(job, "Edge"));
    transaction.Commit();
    Act(R"([["Escape"]])");

    for (const auto& [offset, edge] : {std::pair(-6.0, "Base course -5.0"), std::pair(6.0, "Base course 5.0")}) {
        Act(R"([["Item", 2], ["Choose", 3, "Road surface"], ["Choose", 4, "Road surface -4.5"], ["Key", 0]])");
        ExpectLineOfBaseCourse(offset, edge);
    }
}

// A job without a coordinate system accepts the road's. If it has one that differs from it, the
// task isn't even opened and the list of jobs stays on the screen.
TEST_F(StakeScreenTest, ARoadInAnotherGridIsNotStaked)
{
    const auto useGrid = [](ODM::DbDatabaseC* job, const char* ellipsoid) {
        const auto system = ODM::DbTransformationSetC::Create(job, "Grid");
        system->SetEllipsoid(ODM::DbEllipsoidC::Create(job, ellipsoid));
        job->GetJob()->SetCoordinateSystem(system);
    };
    useGrid(GetJob(SystemT::JM_RoadJob), "Bessel");
    Act(R"([["Item", 1]])");
    EXPECT_EQ(GetTitle(), "Define line task") << "the job has no system: it is that of the road";
    Act(R"([["Escape"]])");
    // This system has the same name as that of the road but no ellipsoid, so the name alone must
    // not make them equal.
    GetJob()->GetJob()->SetCoordinateSystem(ODM::DbTransformationSetC::Create(GetJob(), "Grid"));
    TakeMessages();
    Act(R"([["Item", 1]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{M_RDT_JOB_UNFIT});
    EXPECT_EQ(GetTitle(), "Jobs");
}

// The angle is switched on in a line task and remains set. Tasks for slopes and layers have no use
// for it and must give the plain distance along the axis.
TEST_F(StakeScreenTest, AnAngleForOffsetsCountsInLineTasksOnly)
{
    Act(R"([["Item", 1], ["Key", 0], ["Tab", 1], ["Toggle", 3], ["Toggle", 8], ["Tab", 0], ["Escape"], ["Escape"]])");
    for (const char* task : {R"([["Item", 2], ["Choose", 4, "Road surface 4.5"], ["Enter", 6, "1.5"], ["Key", 0]])",
                             R"([["Item", 3], ["Key", 0]])"}) {
        Act(task);
        Act(R"([["Enter", 5, "1500"]])");  // in a bend
        // Both places are in the right bend, 50 m apart along the axis; an offset at an angle
        // would change that figure.
        StandAt(450.0, 0.0);
        EXPECT_NEAR(GetArrow("forward"), 50.0, 1e-4) << task;
        Act(R"([["Escape"], ["Escape"]])");
    }
}

// The same task can be checked and staked. Offsets and axis are kept separately for the two uses,
// and a check doesn't change the line of a task that has been staked.
TEST_F(StakeScreenTest, ACheckLeavesWhatIsStaked)
{
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 6, "10"], ["Enter", 5, "1250"]])");
    Act(R"([["Tab", 1], ["Toggle", 3], ["Enter", 6, "0.2"], ["Escape"], ["Escape"], ["Item", 7], ["Key", 0]])");
    StandAt(245.0, 0.0);
    // The 0.2 m typed for staking doesn't count in the check.
    EXPECT_EQ(GetCutFill(), "Fill 0.000 m") << "the line itself is checked";
    constexpr int setAsCentreline = 0;
    ChooseOnMap(FindLine("Road surface 3.5"), setAsCentreline);  // its chainages begin at 0
    Act(R"([["Tab", 1], ["Toggle", 3], ["Enter", 6, "0.5"], ["Escape"], ["Escape"]])");
    // Renames the task and tries to give it another line and a shift of 1 m upwards. The name is
    // the one thing that staking sees of this.
    Act(R"([["Item", 7], ["Enter", 2, "Axis"], ["Choose", 4, "Road surface 4.5"], ["Enter", 8, "1"], ["Key", 0]])");
    Act(R"([["Escape"], ["Escape"], ["Item", 1]])");
    EXPECT_EQ(GetText(2), "Axis") << "a name is only a name";
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText(5), "1+250.000");
    EXPECT_EQ(GetText(6), "10.000");
    StandAt(245.0, 0.0);
    // The 0.2 m are those of staking; the 0.5 m typed during the check stay with the check.
    EXPECT_EQ(GetCutFill(), "Fill 0.200 m");
    EXPECT_NEAR(GetArrow("forward"), 5.0, 1e-4);
    Act(R"([["Escape"], ["Escape"], ["Item", 7], ["Key", 0]])");
    StandAt(245.0, 0.0);
    // Its own offset has come back, on the line of the task: neither the edge, 0.1125 m lower, nor
    // the shift of 1 m was kept.
    EXPECT_EQ(GetCutFill(), "Fill 0.500 m") << "as he checked before";

    // A task of its own may change.
    Act(R"([["Escape"], ["Escape"], ["Item", 7], ["Choose", 1, "New task"]])");
    // Time has to pass between two uses, as the task offered first is found by when it was used.
    m_clock.Pass(1000);  // it comes back as the one used last
    Act(R"([["Key", 0], ["Escape"], ["Choose", 4, "Road surface 4.5"], ["Key", 0], ["Escape"], ["Escape"], ["Item", 7]])");
    EXPECT_EQ(GetText(4), "Road surface 4.5");
}

// The record was made by a check and is then given values in the fields of staking. As the task
// was never staked, they are no wish of the user for staking and must not count.
TEST_F(StakeScreenTest, WhatAnOldCheckHasTypedIsNotStaked)
{
    Act(R"([["Item", 7], ["Key", 0], ["Escape"], ["Escape"]])");
    ODM::DbDatabaseC* const job = WP::ConfigContainerC::Instance()->GetActiveJob();
    ODM::DbTransactionC transaction(job);
    transaction.Begin();
    WP::DbRoadTaskAccessorC task;
    task.Attach(GetResults(job).front());
    // Offset, height and switches are set together: if one of them got through, the fill at the
    // axis would not be 0.
    task.SetDefVosStkRef(0.3);  // where staking has its own
    task.SetManualHeight(101.0);
    task.SetOffsetSwitches(1);
    transaction.Commit();
    Act(R"([["Item", 1], ["Key", 0]])");
    StandAt(245.0, 0.0);
    EXPECT_EQ(GetCutFill(), "Fill 0.000 m");
}

// With the line in the middle, the typed offset goes to the side where the user stands. That side
// is judged from the shifted line, not from the axis: at 3 m right of the axis he is on the left
// of it.
TEST_F(StakeScreenTest, BesideTheMiddleOfTheRoadTheUsersSideCounts)
{
    constexpr double shift = 8.0;  // of the whole line
    Act(R"([["Item", 1], ["Choose", 3, "Subgrade"], ["Choose", 4, "Subgrade 0.0"], ["Enter", 7, "8"], ["Key", 0]])");
    Act(R"([["Tab", 1], ["Toggle", 3], ["Enter", 5, "5.5"], ["Toggle", 7], ["Tab", 0]])");
    for (const int distance : {250, 500, 1100}) {  // straight on, and in a bend to either side
        Act(R"([["Enter", 5, ")" + std::to_string(1000 + distance) + R"("]])");
        for (const double side : {-1.0, 1.0}) {
            SCOPED_TRACE(distance * side);
            StandAt(distance - 0.5, shift + side * 5.0);
            // The points are 5.5 m to either side of the shifted line and he stands 5 m from it,
            // so 0.5 m are missing outwards.
            EXPECT_NEAR(GetArrow("right"), side * 0.5, 0.01);
            EXPECT_NEAR(GetArrow("forward"), 0.5, 0.02);
        }
    }
}

// From the middle a slope could fall to either side; the user's position decides.
TEST_F(StakeScreenTest, ASlopeFromTheMiddleOfTheRoadFallsToTheUsersSide)
{
    Act(R"([["Item", 2], ["Choose", 3, "Subgrade"], ["Choose", 4, "Subgrade 0.0"], ["Enter", 6, "2"], ["Key", 0]])");
    for (const int distance : {250, 500, 1100}) {
        Act(R"([["Enter", 5, ")" + std::to_string(1000 + distance) + R"("]])");
        for (const double side : {-1.0, 1.0}) {
            SCOPED_TRACE(distance * side);
            StandAt(distance, side * 5.0, -1.0);  // 0.4 below the subgrade's middle
            // At 1:2 a drop of 0.4 m ends 0.8 m from the middle. He is 5 m out, so he has to come
            // back by 4.2 m on his side.
            EXPECT_NEAR(GetArrow("right"), side * (0.8 - 5.0), 0.01);
        }
    }
}

// The screens for staking and checking each offer the task used last, but a check counts for
// staking only as long as nothing was staked. Staking counts for both.
TEST_F(StakeScreenTest, StakingGoesOnWithWhatWasStakedLast)
{
    struct UseT {
        const char* m_szKind;  ///< "1" stakes a line, "7" checks one
        const char* m_szChosen;
        const char* m_szName;
        const char* m_szToStake;  ///< offered after it
        const char* m_szToCheck;
    };
    // The order matters, as each row builds on those before it: after Kerb was staked, the checks
    // of Ditch and Edge change what is offered for a check and leave Kerb for staking.
    for (const UseT& use : {UseT{"7", "New task", "Ditch", "Ditch", "Ditch"},
                            {"7", "New task", "Gutter", "Gutter", "Gutter"},
                            {"1", "New task", "Edge", "Edge", "Edge"},
                            {"1", "New task", "Kerb", "Kerb", "Kerb"},
                            {"7", "Ditch", "Ditch", "Kerb", "Ditch"},
                            {"7", "Edge", "Edge", "Kerb", "Edge"},
                            {"1", "Gutter", "Gutter", "Gutter", "Gutter"}}) {
        SCOPED_TRACE(std::string(use.m_szKind) + " " + use.m_szName);
        Act(std::string(R"([["Item", )") + use.m_szKind + R"(], ["Choose", 1, ")" + use.m_szChosen +
            R"("], ["Enter", 2, ")" + use.m_szName + R"("], ["Key", 0], ["Escape"], ["Escape"]])");
        // The clock moves on between uses and looks. If merely opening the screen counted as a
        // use, it would be the latest one and the wrong task would be offered.
        m_clock.Pass(1000);
        Act(R"([["Item", 1]])");
        EXPECT_EQ(GetText(2), use.m_szToStake);
        m_clock.Pass(1000);
        Act(R"([["Escape"], ["Item", 7]])");
        EXPECT_EQ(GetText(2), use.m_szToCheck) << "to have looked is no use";
        Act(R"([["Escape"]])");
    }
}

// The record in the database is read while the task is still open, without leaving the screen: an
// entry has to be stored when it is made, as after a power cut there is no later moment.
TEST_F(StakeScreenTest, TaskOutlastsAPowerCut)
{
    const auto expectStored = [](double chainage, double step, double offset) {
        const auto records = GetResults(WP::ConfigContainerC::Instance()->GetActiveJob());
        // One record for the task, changed in place, however often something is typed.
        ASSERT_EQ(records.size(), 1U);
        WP::DbRoadTaskAccessorC task;
        task.Attach(records.front());
        EXPECT_NEAR(task.GetDefSta().GetDbl(), chainage, 1e-6);
        EXPECT_NEAR(task.GetDefStaInc().GetDbl(), step, 1e-6);
        EXPECT_NEAR(task.GetDefHosStkRef().GetDbl(), offset, 1e-6);
    };
    Act(R"([["Item", 1], ["Enter", 2, "Kerb"], ["Key", 0], ["Enter", 5, "1250"], ["Enter", 6, "10"]])");
    expectStored(1250.0, 10.0, 0.0);
    Act(R"([["Key", 4]])");
    // A step by key counts like a typed chainage and is stored as well.
    expectStored(1260.0, 10.0, 0.0);
    Act(R"([["Tab", 1], ["Toggle", 3], ["Enter", 5, "3"]])");
    expectStored(1260.0, 10.0, 3.0);
}

// The road gets 5000 as its first chainage after the task was left at 1250. That figure no longer
// exists on the road, so the field has to come back empty and the arrows stay at 0.
TEST_F(StakeScreenTest, ChainageThatTheRoadHasNoLonger)
{
    Act(R"([["Item", 1], ["Enter", 2, "Kerb"], ["Key", 0], ["Enter", 5, "1250"], ["Escape"], ["Escape"]])");
    Act(R"([["Item", 5], ["Key", 2], ["Tab", 1], ["Enter", 2, "5000"], ["Key", 0], ["Escape"]])");
    Act(R"([["Item", 1], ["Choose", 1, "Kerb"], ["Key", 0]])");
    StandAt(249.0, 0.0);
    EXPECT_EQ(GetText(5), "");
    EXPECT_EQ(GetArrow("forward"), 0.0) << "not 4000 m back, to nowhere";
    // The same place as 1250 before: 250 m from the start, 1 m ahead of the rover.
    Act(R"([["Enter", 5, "5250"]])");
    StandAt(249.0, 0.0);
    EXPECT_NEAR(GetArrow("forward"), 1.0, 1e-4);
}

// The same key opens details on two pages, for the start chainage on one and for an element on the
// other.
TEST_F(StakeScreenTest, RoadDataOfTheJob)
{
    Act(R"([["Item", 5], ["Key", 3]])");
    EXPECT_EQ(GetTitle(), "1+000.000");
    Act(R"([["Tab", 2], ["Key", 3]])");
    EXPECT_EQ(GetTitle(), "Start of the element");
}

// Chainages can be counted along chords of a given length in the bends, so they fall behind the
// true length of the axis. 630 m is the end of the first arc, where the whole of it has taken
// effect.
TEST_F(StakeScreenTest, ChainagesAlongChords)
{
    const auto getChainage = [this] {
        Act(R"([["Item", 7], ["Key", 0], ["Tab", 2]])");
        StandAt(630.0, 0.0);
        const std::string chainage = GetText(1);
        Act(R"([["Escape"], ["Escape"]])");
        return chainage;
    };
    EXPECT_EQ(getChainage(), "1+630.000");
    Act(R"([["Item", 5], ["Key", 6], ["Tab", 3], ["Toggle", 21], ["Enter", 22, "100"], ["Key", 0], ["Escape"]])");
    // On the arc of 250 m, and a third as much on the 80 m before it, 100 m count on 100.469 m of road.
    EXPECT_EQ(getChainage(), "1+628.709");
}

// A line picked on the map replaces that of the task at once: in the figures without a new
// position, and in the database without leaving the task.
TEST_F(StakeScreenTest, LineChosenOnTheMapIsTheTasks)
{
    const unsigned edge = FindLine("Road surface 4.5");
    Act(R"([["Item", 1], ["Enter", 2, "Kerb"], ["Key", 0], ["Enter", 5, "1250"]])");
    StandAt(249.0, 4.0);
    constexpr int setAsWorkingLine = 1;
    ChooseOnMap(edge, setAsWorkingLine);
    EXPECT_NEAR(GetArrow("right"), 0.5, 1e-4);
    // The rod is at the height of the axis and the edge 0.1125 m below it, which is rounded to
    // 0.113.
    EXPECT_EQ(GetCutFill(), "Cut 0.113 m") << "at once, not with the next position";

    WP::DbRoadTaskAccessorC task;
    task.Attach(GetResults(WP::ConfigContainerC::Instance()->GetActiveJob()).front());
    EXPECT_EQ(task.GetSelectedLine(WP::LINE_Mid).GetUniqueId(), edge) << "also if power fails";
}

// A task remembers the axis on which its chainages were typed. If the design gets another one
// later, the old task keeps its pegs in place and doesn't write its axis back into the layer.
TEST_F(StakeScreenTest, CentrelineOfATaskIsNotThatOfTheDesign)
{
    constexpr int setAsCentreline = 0;
    Act(R"([["Item", 1], ["Enter", 2, "Kerb"], ["Key", 0]])");
    const unsigned layer =
        WP::ConfigContainerC::Instance()->GetActiveObjectWizardModel()->GetSelectedLayer()->GetUniqueId();
    ChooseOnMap(FindLine("Road surface 3.5"), setAsCentreline);
    Act(R"([["Enter", 5, "250"]])");  // this axis begins at 0
    StandAt(245.0, 3.5);
    // The axis of the other line is measured along that line itself, so 5 m are expected roughly
    // here. The exact figure is kept to compare it after the task is opened again.
    const double ahead = GetArrow("forward");
    EXPECT_NEAR(ahead, 5.0, 0.2);
    Act(R"([["Escape"], ["Escape"]])");
    // Choosing the axis on the map has also changed the layer in the road job, which is undone
    // below.
    EXPECT_EQ(GetStoredCentreline(layer), "Road surface 3.5");

    // In the office the design gets its axis back.
    ODM::DbDatabaseC* const job = GetJob(SystemT::JM_RoadJob);
    ODM::DbTransactionC transaction(job);
    transaction.Begin();
    for (const ODM::DbLayerLinkRefC& link : ODM::DbFeatureExtentC(job).Find(layer)->GetLayerLinks()) {
        const bool isAxis = link->GetLine()->GetName() == "Centreline";
        // The first argument sets flags and the second clears them, so just the line named
        // Centreline keeps the mark.
        link->SetFlags(isAxis ? ODM::DbLayerLinkC::LLF_Centreline : 0, isAxis ? 0 : ODM::DbLayerLinkC::LLF_Centreline);
    }
    transaction.Commit();

    Act(R"([["Item", 1], ["Choose", 1, "Kerb"], ["Key", 0]])");
    StandAt(245.0, 3.5);
    EXPECT_EQ(GetText(5), "0+250.000");
    EXPECT_NEAR(GetArrow("forward"), ahead, 1e-4) << "the peg where it was";
    EXPECT_EQ(GetStoredCentreline(layer), "Centreline") << "who works on an old task changes no design";
    // A new task starts with the axis of the design, where chainages begin at 1000 again.
    Act(R"([["Escape"], ["Choose", 1, "New task"], ["Key", 0], ["Enter", 5, "1250"]])");
    StandAt(245.0, 3.5);
    EXPECT_NEAR(GetArrow("forward"), 5.0, 1e-4);
}

// Numbers of lines are unique within one job. A task with a line from the site job must not end up
// on the road's line that happens to have the same number.
TEST_F(StakeScreenTest, LineOfAnotherJobIsChosenAnew)
{
    MakeJob("Fences");
    ASSERT_TRUE(Activate("Fences", SystemT::JM_DataJob));
    ODM::DbDatabaseC* const site = GetJob(SystemT::JM_DataJob);
    unsigned fence = 0;
    // Makes fences until one has the number wanted. This needs a job whose numbers are still below
    // it, hence the new job.
    while (fence != FindLine("Road surface 4.5")) {  // the same number as that of a line of the road
        GMP::MultipointCurveC curve;
        curve.Create(m_road.GetPoint(0.0, 8.0), m_road.GetPoint(300.0, 8.0));
        auto* const line = new GMP::Polyline3DC;
        const GMP::RefCountPtrC<GMP::GeometryBaseC> geometry(line);
        line->AddSegment(curve);
        fence = ODM::DbFeatureC::Create(site, "Fence", geometry)->GetUniqueId();
    }
    Act(R"([["Item", 1], ["Enter", 2, "Kerb"], ["Key", 0]])");
    WP::ObjectWizardModelC& task = *WP::ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    const WP::ElementIdentityC identity(fence, WP::SD_DataJob, site);
    // The line has to be in the layer before it can be selected; the task is then stored with it.
    ASSERT_TRUE(task.GetSelectedLayer().Cast<WP::RoadLayerC>()->LoadStringlineFromJob(identity));
    ASSERT_TRUE(task.SetSelectedLine(identity, WP::LINE_Mid));
    ASSERT_TRUE(task.StoreTask(true));
    // Once by going back to the wizard, once by leaving it and opening the task from its record.
    for (const char* way : {R"([["Escape"]])", R"([["Escape"], ["Item", 1]])"}) {
        Act(way);
        EXPECT_EQ(GetText(4), "");
        Act(R"([["Key", 0]])");
        // Continue is pressed with an empty line, and the field is still there: the wizard waits
        // for a choice.
        EXPECT_EQ(GetCtrl(4)["label"], "Line") << "not on to another line";
    }
}

// Heights can come from a terrain model in place of the road. The pit is more than 6 m below the
// axis at 250 m, so a height taken from the wrong source shows at once.
TEST_F(StakeScreenTest, HeightsOfAPitBesideTheRoad)
{
    constexpr double bottom = 420.0;
    const GMP::Point3DC a = m_road.GetPoint(200.0, 8.0), b = m_road.GetPoint(280.0, 8.0);
    const GMP::Point3DC c = m_road.GetPoint(280.0, 20.0), d = m_road.GetPoint(200.0, 20.0);
    const GMP::Point3DC within = m_road.GetPoint(240.0, 12.0);
    // The job activated last receives the model, so Pit comes second. Level stays without one for
    // the end of the test.
    for (const char* job : {"Level", "Pit"}) {
        MakeJob(job);
        ASSERT_TRUE(Activate(job, SystemT::JM_DtmJob));
    }
    // Four corners in two triangles, from 200 to 280 m and from 8 to 20 m to the right; the offset
    // of 12 m typed below is inside.
    ODM::DbFeatureC::Create(GetJob(SystemT::JM_DtmJob), "Pit",
                            new GMP::TerrainModelC({a.GetX(), a.GetY(), bottom, b.GetX(), b.GetY(), bottom, c.GetX(),
                                                    c.GetY(), bottom, d.GetX(), d.GetY(), bottom},
                                                   {0, 1, 2, 0, 2, 3}));
    // For a line, then for a layer: there the offsets are still on.
    for (const auto& [item, offsets] : {std::pair("1", 3), std::pair("3", 4)}) {
        SCOPED_TRACE(item);
        Act(std::string(R"([["Item", )") + item + R"(], ["Choose", 9, "Pit"], ["Enter", 8, "-0.3"], ["Key", 0]])");
        Act(R"([["Tab", 1], ["Toggle", )" + std::to_string(offsets) + R"(], ["Enter", 5, "12"], ["Enter", 6, "0.2"]])");
        Act(R"([["Tab", 0], ["Enter", 5, "1250"]])");
        EXPECT_NEAR(WP::ConfigContainerC::Instance()->GetActiveSetoutModel()->GetDouble(WP::MVI_DefHgt).GetDbl(),
                    bottom - 0.3 + 0.2, 1e-6);
        StandAt({within.GetX(), within.GetY(), bottom});
        EXPECT_EQ(GetCutFill(), "Cut 0.100 m");
        Act(R"([["Escape"], ["Escape"]])");
    }

    Act(R"([["Item", 7], ["Key", 0], ["Tab", 2]])");
    EXPECT_EQ(GetCtrl(4)["label"], "Height to go");
    EXPECT_TRUE(GetCtrl(4).contains("answer")) << "not how far it is above the road";
    Act(R"([["Escape"], ["Escape"]])");

    // The terrain job is another one for a while.
    ASSERT_TRUE(Activate("Level", SystemT::JM_DtmJob));
    Act(R"([["Item", 1]])");
    // There is no terrain named Pit in this job. The field is empty and the wizard doesn't go on,
    // as heights of the road would be several metres off without a word.
    EXPECT_EQ(GetText(9), "");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetCtrl(9)["label"], "Heights of") << "not on to the heights of the road";
    Act(R"([["Escape"]])");
    ASSERT_TRUE(Activate("Pit", SystemT::JM_DtmJob));
    Act(R"([["Item", 1]])");
    // The name was kept in the task while it couldn't be used, so it is back with its job.
    EXPECT_EQ(GetText(9), "Pit");
}

// Two presses at one place without time in between count as one. After the peg was moved by 1 cm
// and two seconds have passed, the point is stored a second time.
TEST_F(StakeScreenTest, ADoubleTapStoresOnceAndACorrectedPegAgain)
{
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    const auto count = [] { return GetResults(GetJob()).size(); };
    StandAt(250.0, 0.01);
    Act(R"([["Key", 2], ["Key", 2]])");
    EXPECT_EQ(count(), 1U);
    StandAt(250.0, 0.0);
    m_clock.Pass(2000);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(count(), 2U);
}

// Without a station the direction and distance of the instrument lead to no coordinates. The
// figures go although the rod is exactly at the peg, and the key to store has no effect.
TEST_F(StakeScreenTest, NothingIsStoredWithoutAStation)
{
    EXPECT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt));
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 5, "1250"]])");
    MeasureRod(250.0);
    m_world.SetUpStation("");
    m_clock.Pass(1000);
    EXPECT_EQ(GetScreen()["info"], StringC(0, HT_NoStation).ToUtf8());
    EXPECT_EQ(GetCutFill(), "");
    Act(R"([["Key", 2]])");
    EXPECT_TRUE(GetResults(GetJob()).empty());
}

/// Settings opened and left, or a task left and opened again, change nothing.
TEST_F(StakeScreenTest, LookingChangesNothing)
{
    SDI::PositionC position;
    position.SetCoordinateClass(SDI::PositionC::CC_Control);
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, 2));
    const GMP::Point3DC manhole = m_road.GetPoint(300.0, -7.0, 1.0);
    // Northing comes first here, so y and x of the geometry change places.
    position.SetCoordinates({manhole.GetY(), manhole.GetX(), manhole.GetZ()});
    const auto point =
        ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), "Manhole"), position);
    const auto stakePoint = [&point] {
        ABL::ApplicationCommandHandlerC* const command = ABL::ApplicationCommandHandlerC::Find(1000000);
        command->SetPoint(point);
        constexpr int yes = GUI::MessageDialogC::MBR_Yes;
        GUI::ScreenC::Instance()->AnswerNext(yes);
        EXPECT_TRUE(command->Action());
    };
    // What a user may do between two looks, in an order drawn below. Steps have to work from the
    // main page and end there.
    const std::function<void()> steps[] = {
        [] { Act(R"([["Enter", 5, "1250"]])"); },
        [] { Act(R"([["Enter", 6, "10"], ["Key", 4]])"); },
        [] { Act(R"([["Enter", 6, ""]])"); },
        [] { Act(R"([["Tab", 1], ["Toggle", 3], ["Tab", 0]])"); },
        [] {
            Act(R"([["Tab", 1]])");
            // The field for the offset is there only while offsets are switched on, and an earlier
            // step may have switched them off.
            if (GetText(5) != "hidden") {
                Act(R"([["Enter", 5, "3"]])");
            }
            Act(R"([["Tab", 0]])");
        },
        [] { Act(R"([["Key", 9]])"); },
        [] { Act(R"([["Key", 6], ["Tab", 3], ["Toggle", 30], ["Key", 0]])"); },
        stakePoint,
    };
    // Puts the rover at one fixed place and collects cut or fill, arrows and the visible fields of
    // the three pages, so that a change in the task shows as a different text.
    const auto look = [this] {
        StandAt(246.0, 2.0, 0.1);
        std::string seen = GetCutFill();
        for (const char* arrow : {"forward", "right"}) {
            seen += " " + std::to_string(GetArrow(arrow));
        }
        // Page 0 comes last because the next step expects the main page.
        for (const int page : {1, 2, 0}) {
            Act("[[\"Tab\", " + std::to_string(page) + "]]");
            const auto screen = GetScreen();
            for (const auto& ctrl : screen["ctrls"]) {
                if (ctrl["visible"]) {
                    // The state of a check box isn't in its text and is added for these.
                    seen += "\n" + ctrl.value("label", "") + " " + ctrl.value("text", "") +
                            (ctrl["class"] == "CheckBoxCtrl" ? ctrl["value"].dump() : "");
                }
            }
        }
        return seen;
    };
    // With a fixed seed the same 30 steps run each time; the trace gives their number and kind if
    // one of them fails.
    std::mt19937 random(5);
    Act(R"([["Item", 1], ["Enter", 2, "Kerb"], ["Key", 0]])");
    for (int i = 0; i < 30; ++i) {
        const unsigned step = random() % std::size(steps);
        SCOPED_TRACE(std::to_string(i) + ": " + std::to_string(step));
        steps[step]();
        const std::string before = look();
        Act(R"([["Key", 6], ["Escape"]])");
        ASSERT_EQ(look(), before) << "settings";
        // A single point ends when the task is left, so the screen would rightly look different
        // after that.
        if (!WP::ConfigContainerC::Instance()->GetActiveSetoutMethod()->IsSinglePointStaked()) {
            Act(R"([["Escape"], ["Escape"], ["Item", 1], ["Key", 0]])");
            ASSERT_EQ(look(), before) << "the task";
        }
    }
}

// The shifts of 0.5 m to the right and 0.1 m up belong to the line of the task. With another axis
// for the chainages they still count from the same line, and neither from the new axis.
TEST_F(StakeScreenTest, ShiftsOutlastAnotherAxis)
{
    Act(R"([["Item", 1], ["Enter", 7, "0.5"], ["Enter", 8, "0.1"], ["Key", 0]])");
    Act(R"([["Key", 6], ["Tab", 4], ["Toggle", 15], ["Key", 0]])");  // lines end where they end
    constexpr int setAsCentreline = 0;
    ChooseOnMap(FindLine("Road surface 3.5"), setAsCentreline);
    Act(R"([["Enter", 5, "250"]])");  // the new axis begins at 0
    StandAt(249.0, 3.0);
    EXPECT_NEAR(GetArrow("forward"), 1.0, 1e-4);
    EXPECT_NEAR(GetArrow("right"), -2.5, 1e-4);
    EXPECT_EQ(GetCutFill(), "Fill 0.100 m");
}

// Two road jobs hold the same road, one of them 50 m further east. Changing between them must
// neither mix up their tasks nor leave the geometry of the other road in use.
TEST_F(StakeScreenTest, AnotherRoadJobInBetween)
{
    constexpr double toEast = 50.0;
    MakeJob("Other");
    ASSERT_TRUE(Activate("Other", SystemT::JM_RoadJob));
    RCL::CreateSampleRoad(GetJob(SystemT::JM_RoadJob), 900.0 + toEast, 800.0);
    // Places the user on the first road, moved by the shift of the road that is meant. Figures
    // from the wrong road would be off by the 50 m.
    const auto expectAhead = [&](double east, double ahead) {
        const GMP::Point3DC point = m_road.GetPoint(250.0 - ahead, 3.0);
        StandAt({point.GetX() + east, point.GetY(), point.GetZ()});
        EXPECT_NEAR(GetArrow("forward"), ahead, 1e-4);
        EXPECT_NEAR(GetArrow("right"), -3.0, 1e-4);
    };
    ASSERT_TRUE(Activate("Road", SystemT::JM_RoadJob));
    Act(R"([["Item", 1], ["Enter", 2, "Kerb"], ["Key", 0], ["Enter", 5, "1250"]])");
    expectAhead(0.0, 5.0);
    Act(R"([["Escape"], ["Escape"]])");
    ASSERT_TRUE(Activate("Other", SystemT::JM_RoadJob));
    Act(R"([["Item", 1]])");
    EXPECT_EQ(GetText(1), "New task") << "each road has its own";
    Act(R"([["Key", 0], ["Enter", 5, "1250"]])");
    expectAhead(toEast, 5.0);
    Act(R"([["Escape"], ["Escape"]])");
    ASSERT_TRUE(Activate("Road", SystemT::JM_RoadJob));
    Act(R"([["Item", 1], ["Key", 0]])");
    EXPECT_EQ(GetText(5), "1+250.000");
    // 4 m and not 5 as before, so a figure that was merely left standing would be noticed.
    expectAhead(0.0, 4.0);
}

// After the axis changes, 1250 means nothing on the new one. The task goes on from the chainage
// where the user stands, and steps count from there.
TEST_F(StakeScreenTest, StepsGoOnAlongAnotherAxis)
{
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 6, "10"], ["Enter", 5, "1250"]])");
    StandAt(245.0, 3.5);
    constexpr int setAsCentreline = 0;
    ChooseOnMap(FindLine("Road surface 3.5"), setAsCentreline);  // begins at 0
    EXPECT_EQ(GetText(5), "0+245.000");
    Act(R"([["Key", 4]])");
    // 10 m on from 245, not the next round figure of 250.
    EXPECT_EQ(GetText(5), "0+255.000");
    Act(R"([["Enter", 5, "245"], ["Key", 3]])");
    EXPECT_EQ(GetText(5), "0+235.000");
}

// What was typed for a task is found again after the application was ended and started anew: line,
// shift, chainage, step, offset, manual height and the direction in which the user looks. Another
// task used since must not leave its values in it.
TEST_F(StakeScreenTest, YesterdaysTaskComesBack)
{
    Act(R"([["Item", 1], ["Enter", 2, "Kerb"], ["Choose", 4, "Road surface 4.5"], ["Enter", 7, "0.25"], ["Key", 0]])");
    Act(R"([["Enter", 6, "10"], ["Enter", 5, "1200"], ["Tab", 1], ["Toggle", 3], ["Enter", 5, "3"], ["Tab", 0]])");
    // The setting has to come first, as it brings up the field into which the height is typed.
    Act(R"([["Key", 6], ["Tab", 3], ["Toggle", 30], ["Key", 0], ["Enter", 8, "426.5"], ["Key", 9]])");
    const std::string backKey = GetKeyLabel(9);
    Act(R"([["Escape"], ["Escape"]])");
    // Another one since, without offsets.
    Act(R"([["Item", 1], ["Choose", 1, "New task"], ["Enter", 2, "Kerb"], ["Key", 0]])");
    // The second task can't have the same name, so the wizard stays on its page until another one
    // is typed.
    EXPECT_EQ(GetText(2), "Kerb") << "the list could not tell them apart";
    // Switches offsets on in the other task as well, with no value of its own, before the
    // application ends.
    Act(R"([["Enter", 2, "Line"], ["Key", 0], ["Tab", 1], ["Toggle", 3], ["Escape"], ["Escape"]])");
    End();

    ScreenTestC::Start(new ApplicationC);
    Act(R"([["Item", 1], ["Choose", 1, "Kerb"]])");
    EXPECT_EQ(GetText(4), "Road surface 4.5");
    EXPECT_EQ(GetText(7), "0.250");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText(5), "1+200.000");
    EXPECT_EQ(GetText(6), "10.000");
    EXPECT_EQ(GetText(8), "426.500");
    EXPECT_EQ(GetKeyLabel(9), backKey) << "he still looks back";
    FollowArrows();
    // Line, shift and offset add up to 7.75 m.
    ExpectStandsAt(200.0, 4.5 + 0.25 + 3.0);
    // The axis is at 420 + 0.025 * 200 = 425.0 m there, 1.5 m below the height of 426.5 that was
    // typed.
    EXPECT_EQ(GetCutFill(), "Fill 1.500 m");
}

}  // namespace
}  // namespace RDT
