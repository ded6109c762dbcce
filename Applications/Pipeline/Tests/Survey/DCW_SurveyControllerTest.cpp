/*
 * Runs the survey screen with a simulated total station and a simulated receiver, from the
 * measurement to the stored item. The fixture sets up station, reference line and screen;
 * BeginToMeasure and Measure hide how the two instruments differ, and the tests then fill in the
 * item and read the screen or the job. Covered are the depth of cover, bends, the rest of a joint,
 * and chainage and offset after repeated measurements. Time passes when m_clock is told so, and
 * answers have to be queued before the action that asks.
 */
#include "DCW_SurveyController.h"

#include "ABL_DMPointEditController.h"
#include "ABL_DataManagementController.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "API_HostTexts.h"
#include "DCW_Bends.h"
#include "DCW_ConfigModel.h"
#include "DCW_Cover.h"
#include "DCW_CutJoints.h"
#include "DCW_KnownItem.h"
#include "DCW_PipelineTest.h"
#include "GMP_Polycurve.h"
#include "ODM_DbFeature.h"
#include "ODM_StoreWhole.h"
#include "TLY_GpsMeasuring.h"
#include "TLY_OptMeasuring.h"
#include "TLY_SamePlace.h"
#include "TST_FullCard.h"

namespace DCW {
namespace {

/// Each test runs with the total station and with the receiver.
class SurveyScreenTestC : public PipelineTestC, public testing::WithParamInterface<const char*> {
protected:
    enum AnswerT { OK = 2, YES = 4, NO = 8 };
    static constexpr int LN_Cover = 4;

    SurveyScreenTestC()
    {
        m_world.PlaceStation(1000.0, 1000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        m_world.SetTimes(2.0, 0.5, 0.0);
        GMP::RefCountPtrC<GMP::Polyline3DC> line(new GMP::Polyline3DC);
        // The line runs due east at north 990 and height 98, so the chainage is the easting less
        // 1000 and the offset to the right is 990 less the northing. A point at 1050.0, 989.90,
        // 98.5 gets "STA0+050.00 R0.10 F0.50", the last being its height above the line.
        line->AddSegment(GMP::LineC({1000.0, 990.0, 98.0}, {1100.0, 990.0, 98.0}));
        m_model.m_refReferenceLine = ODM::DbFeatureC::Create(GetJob(), L"Pipeline", line);
        Open();
    }

    void Open()
    {
        // A new configuration with each call: what a test has set in the old one is lost, and
        // m_pConfig has to be used afresh. Cover is off until a test turns it on.
        m_pConfig = new ConfigModelC;
        m_pConfig->m_settings.m_bComputeDepthOfCover = false;
        m_model.SetConfigModel(m_pConfig);
        if (IsOpt()) {
            Run(new TLY::OptMeasuringC<SurveyControllerC>(&m_model, m_pConfig));
        } else {
            Run(new TLY::GpsMeasuringC<SurveyControllerC>(&m_model, m_pConfig));
        }
    }

    // The parameter is a plain character pointer; the std::string makes this a comparison of the
    // text and not of addresses.
    static bool IsOpt() { return GetParam() == std::string("TotalStation"); }

    /// Up to the moment when the instrument is busy.
    void BeginToMeasure(double east, double north, double height = 98.5)
    {
        // Prism and rover go to the same place, so a test needn't know which instrument it runs
        // with.
        m_world.PlacePrism("Pipe", east, north, height);
        m_world.AimAt("Pipe");
        m_world.PlaceRover(east, north, height);
        m_clock.Pass(1000);
        Act(R"([["Key", 0]])");
        m_clock.Pass(1000);
        EXPECT_EQ(GetKeyLabel(GUI::F1), "Stop");
    }

    /// Up to the screen for the item of the point.
    void Measure(double east, double north, double height = 98.5)
    {
        BeginToMeasure(east, north, height);
        // The total station finishes by itself once the time has passed, while the receiver needs
        // two more keys.
        if (IsOpt()) {
            m_clock.Pass(2000);
        } else {
            Act(R"([["Key", 0], ["Key", 0]])");
        }
    }

    /// The depth of cover counts from this point on.
    void BeginWithGround()
    {
        m_pConfig->m_settings.m_bComputeDepthOfCover = true;
        GUI::ScreenC::Instance()->AnswerNext(YES);  // there is no ground yet
        // This ground lies at 100.0, so a pipe measured at 98.4 has a cover of 1.600, the value
        // that many of the tests expect.
        Measure(1010.0, 990.0, 100.0);
        Act(R"([["Choose", 104, "GROUND"], ["Key", 0]])");
    }

    // The three answers are used up in the order of the questions that key 3 raises, so they have
    // to be queued before it.
    static void BeginBend()
    {
        for (const int answer : {NO, YES, OK}) {  // not manufactured, with several points
            GUI::ScreenC::Instance()->AnswerNext(answer);
        }
        Act(R"([["Key", 3], ["Enter", 1, "B1"], ["Key", 0]])");
        EXPECT_EQ(GetTitle(), "Measure a bend");
    }

    /// "B1: 1010 1011", with the eastings of its points.
    std::string DescribeBends() const
    {
        std::string text;
        for (const BendT& bend : ReadBends(m_model)) {
            text += bend.m_strItemId.ToUtf8() + ":";
            for (const auto& point : bend.m_points) {
                // Rounded to whole metres, so small deviations of a measurement don't show in the
                // text.
                text += " " + std::to_string(std::lround(point->GetPosition().GetEasting()));
            }
        }
        return text;
    }

    // A control without the mark counts as not beyond its limit.
    static bool IsBeyond(int line) { return GetCtrl(line).value("beyond", false); }

    ConfigModelC* m_pConfig = nullptr;  ///< the model's
};

/// The settings may change while the page stands.
TEST_P(SurveyScreenTestC, APipeThatIsTooShallowOrOffItsLineCatchesTheEye)
{
    ConfigModelDataC& settings = m_pConfig->m_settings;
    settings.m_bComputeDepthOfCover = true;
    GUI::ScreenC::Instance()->AnswerNext(YES);  // there is no ground yet
    Measure(1010.0, 990.0);
    Act(R"([["Choose", 104, "GROUND"], ["Enter", 102, "G1"], ["Key", 0]])");
    m_clock.Pass(1000);
    EXPECT_EQ(GetText(TX_DepthOfCover), "0.000");
    EXPECT_FALSE(IsBeyond(TX_DepthOfCover)) << "it is the ground";

    // The ground was stored at 98.5, so the pipe at 97.1 has a cover of 1.400, and north 989.7
    // puts it 0.300 off the line.
    BeginToMeasure(1010.0, 989.7, 97.1);
    if (IsOpt()) {
        Act(R"([["Key", 0], ["Key", 1]])");  // the distance alone
        m_clock.Pass(4000);
    }
    for (const double least : {1.5, 1.3}) {
        // A cover of 1.400 is too little for 1.5 but enough for 1.3. The check of the offset is
        // switched along with it, so both marks have to vanish in the second pass, without the
        // page being opened again.
        settings.m_dWeldDepthLimit = least;
        settings.m_bCheckWeldReferenceLineOffset = least == 1.5;
        m_clock.Pass(1000);
        EXPECT_EQ(GetText(TX_DepthOfCover), "1.400");
        EXPECT_EQ(IsBeyond(TX_DepthOfCover), least == 1.5);
        Act(R"([["Tab", 1]])");
        EXPECT_EQ(GetText(TX_Offset), "0.300");
        EXPECT_EQ(IsBeyond(TX_Offset), least == 1.5);
        Act(R"([["Tab", 0]])");
    }
    if (IsOpt()) {
        // The loop has left the limit at 1.3, with which nothing would be marked.
        settings.m_dWeldDepthLimit = 1.5;
        Act(R"([["Key", 2]])");
        Act(R"([["Escape"]])");
        m_clock.Pass(1000);
        EXPECT_EQ(GetText(TX_DepthOfCover), "1.400");
        EXPECT_TRUE(IsBeyond(TX_DepthOfCover)) << "it is stored, and the surveyor may see it only now";
    }
}

/// After a ground point the next one is offered as ground, too.
TEST_P(SurveyScreenTestC, AWeldThatWasStoredAsGroundIsMeasuredAgain)
{
    BeginWithGround();
    Measure(1010.0, 991.0, 98.4);
    Act(R"([["Key", 0], ["Enter", 150, "2"]])");
    // The same point id as before: point 2 turns from ground into a weld. If it still counted as
    // ground, the cover would be 0.000 instead of 100.0 - 98.4 = 1.600.
    Measure(1010.0, 991.0, 98.4);
    Act(R"([["Choose", 104, "WELD"]])");
    ASSERT_EQ(GetText(LN_Cover), "1.600") << "it doesn't lie under itself";
    Act(R"([["Key", 0]])");
    Measure(1011.0, 991.0, 98.4);
    EXPECT_EQ(GetText(LN_Cover), "1.600") << "nor does the next one";
    Act(R"([["Choose", 104, "GROUND"], ["Key", 0]])");
    GUI::ScreenC::Instance()->AnswerNext(YES);
    Measure(1030.0, 991.0, 98.4);
    Act(R"([["Key", 0], ["Enter", 150, "4"]])");
    // Point 4 was ground here and becomes a weld. The nearest ground left is point 3 at 1011, some
    // 19 m away, which is too far to count.
    Measure(1030.0, 991.0, 98.4);
    Act(R"([["Choose", 104, "WELD"]])");
    EXPECT_EQ(GetText(LN_Cover), "") << "no ground is near";
}

/// As the next point, which gets the item id.
TEST_P(SurveyScreenTestC, NoGroundIsWhereAWeldTookItsItemId)
{
    BeginWithGround();
    Measure(1010.0, 991.0, 98.4);
    Act(R"([["Enter", 102, "W1"], ["Key", 0]])");
    Measure(1010.0, 991.0, 98.41);
    for (const int answer : {YES, YES}) {  // it gets the id, and lies under itself
        GUI::ScreenC::Instance()->AnswerNext(answer);
    }
    Act(R"([["Enter", 102, "W1"], ["Choose", 104, "WELD"], ["Key", 0]])");
    // The old W1 has lost its item id to the weld and is no ground any more. The cover is
    // therefore reckoned from the first ground at 100.0; from W1 at 98.4 it would be 0.000.
    Measure(1011.0, 991.0, 98.4);
    EXPECT_EQ(GetText(LN_Cover), "1.600");
}

/// The rod was longer. It doesn't come back to the same spot.
TEST_P(SurveyScreenTestC, AGroundPointStaysUntilAnotherOneWithItsItemIdIsStored)
{
    // Gives the point just measured the id G2, and says yes to the question whether it may have
    // it.
    const auto takeItemId = [] {
        GUI::ScreenC::Instance()->AnswerNext(YES);
        Act(R"([["Enter", 102, "G2"], ["Key", 0]])");
    };
    const auto leave = [] {
        GUI::ScreenC::Instance()->AnswerNext(YES);
        Act(R"([["Escape"]])");
    };
    const auto getCover = [this] {
        Measure(1010.0, 992.0, 98.4);
        Act(R"([["Choose", 104, "WELD"]])");
        return GetText(LN_Cover);
    };
    // The nearest ground decides, so the cover tells which of the two points is G2: 100.5 - 98.4 =
    // 2.100 for the old one and 100.1 - 98.4 = 1.700 for the new one.
    m_pConfig->m_settings.m_eCoverReference = CR_NearestGroundPoint;
    BeginWithGround();
    Measure(1010.0, 992.0, 100.5);
    Act(R"([["Enter", 102, "G2"], ["Key", 0]])");
    Measure(1010.2, 992.0, 100.1);
    {
        // The card is full until the end of this block, so the new G2 can't be stored. The old one
        // must not be lost over that.
        const TST::FullCardC card(0);
        takeItemId();
    }
    leave();
    EXPECT_EQ(getCover(), "2.100");
    leave();
    Measure(1010.2, 992.0, 100.1);
    takeItemId();
    // The pipe is measured exactly where the old G2 was, 0.2 m from the new one. Had the old one
    // stayed, it would be the nearest and the cover still 2.100.
    EXPECT_EQ(getCover(), "1.700");
}

/// With the total station a prism height of 0 is told first.
TEST_P(SurveyScreenTestC, AMissingDesignHeightIsTold)
{
    // The screen is closed and opened again, so that it starts with the changed source of the
    // design height. No height has been typed at that time.
    End();
    m_model.m_eDesignHeightSource = DHS_UserEntered;
    Open();
    if (IsOpt()) {
        Measure(1010.0, 990.0);
    }
    EXPECT_EQ(GetScreen()["info"], "There is no design height yet. Type it under \"Offset\".");
}

/// There is nothing to change on the screen of its item.
TEST_P(SurveyScreenTestC, AGroundPointThatWasMeasuredAgainIsTheLastOne)
{
    BeginWithGround();
    Measure(1010.0, 991.0, 101.0);
    Act(R"([["Choose", 104, "GROUND"], ["Key", 0]])");
    Act(R"([["Enter", 150, "1"]])");
    // Point 1 again: its mean is (100.0 + 100.02) / 2 = 100.01, and it is now the last ground. The
    // cover is 100.01 - 98.4 = 1.610; from point 2 at 101.0 it would be 2.600.
    Measure(1010.0, 990.0, 100.02);
    Act(R"([["Escape"]])");
    Measure(1010.0, 991.0, 98.4);
    Act(R"([["Choose", 104, "WELD"]])");
    EXPECT_EQ(GetText(LN_Cover), "1.610");
}

/// The ground came later, or the mean lies deeper. The screen of the item has shown it.
TEST_P(SurveyScreenTestC, AWeldThatWasMeasuredAgainHasItsCoverThoughItsItemIsLeft)
{
    m_pConfig->m_settings.m_bComputeDepthOfCover = true;
    GUI::ScreenC::Instance()->AnswerNext(YES);
    Measure(1010.0, 991.0, 98.4);
    Act(R"([["Choose", 104, "WELD"], ["Key", 0]])");
    BeginWithGround();
    // In the first pass the mean stays at 98.4 and just the ground is new. In the second it is
    // (98.4 + 98.4 + 98.37) / 3 = 98.39, which gives 1.61.
    for (const auto& [height, cover] : {std::pair(98.4, "1.6"), {98.37, "1.61"}}) {
        Act(R"([["Enter", 150, "1"]])");
        Measure(1010.0, 991.0, height);
        ASSERT_EQ(GetTitle(), "Item");
        // Kept before Escape, because the item is read from the job after its screen has been
        // left.
        const auto weld = m_model.m_refItemTP;
        Act(R"([["Escape"]])");
        EXPECT_EQ(ReadItemOfPoint(weld).GetValue("Cover").ToUtf8(), cover);
    }
}

/// The pipe was measured for the joint, and its height is corrected twice.
TEST_P(SurveyScreenTestC, AWeldAtThePlaceOfItsJointHasTheCoverThere)
{
    BeginWithGround();
    Measure(1010.0, 991.0, 98.4);
    // The weld made with key 9 shares the place of this joint. The corrections below are typed for
    // the joint alone and have to reach the weld.
    const auto joint = m_model.m_refItemTP;
    GUI::ScreenC::Instance()->AnswerNext(OK);
    Act(R"([["Choose", 104, "JOINT"], ["Key", 0], ["Key", 9]])");
    Act(R"([["Choose", 104, "WELD"], ["Enter", 102, "W1"], ["Key", 0], ["Escape"]])");
    End();
    for (const auto& [height, cover] : {std::pair("98.3", "1.7"), {"98.2", "1.8"}}) {
        auto* model = new ABL::DataManagementModelC(GetJob());
        model->SetSelectedPoint(joint);
        Run(new ABL::DMPointEditControllerC(model));
        Act(R"([["Enter", )" + std::to_string(HT_Height) + R"(, ")" + std::string(height) + R"("], ["Key", 0]])");
        // The cover is a stored value of the item, so a new height doesn't show in it until it is
        // renewed: 100.0 - 98.3 = 1.7, then 100.0 - 98.2 = 1.8.
        RenewCovers(m_model);
        EXPECT_EQ(ReadItemOfPoint(m_model.FindItem("W1")).GetValue("Cover").ToUtf8(), cover);
    }
}

/// Typed after the pipe was measured: the pole is 0.200 m longer, and the pipe lies deeper.
TEST_P(SurveyScreenTestC, ACorrectedHeightOfThePoleCorrectsTheCover)
{
    BeginWithGround();
    BeginToMeasure(1010.0, 991.0, 98.4);
    // Reflector and antenna height are separate fields, and so are the keys that store: 2 for the
    // total station, 0 for the receiver.
    const int line = IsOpt() ? ABL::SMC_TYP_ReflectorHeight : ABL::SMC_TYP_AntennaHeight;
    const double height = std::stod(GetText(line)) + 0.2;
    Act(R"([["Key", 0]])");
    if (IsOpt()) {
        Act(R"([["Key", 1]])");
        m_clock.Pass(4000);
    }
    Act(R"([["Enter", )" + std::to_string(line) + R"(, ")" + std::to_string(height) + R"("], ["Key", )" +
        (IsOpt() ? "2" : "0") + "]]");
    Act(R"([["Choose", 104, "WELD"]])");
    // With the pole 0.2 longer the pipe lies at 98.2 instead of 98.4, and the cover grows from
    // 1.600 to 1.800.
    EXPECT_EQ(GetText(LN_Cover), "1.800");
    EXPECT_NEAR(m_model.m_refItemTP->GetPosition().GetHeight(), 98.2, 1e-3);
}

/// The pole goes to the ground point first.
TEST_P(SurveyScreenTestC, APipeThatWaitsForItsGroundIsMeasuredAnew)
{
    m_pConfig->m_settings.m_bComputeDepthOfCover = true;
    GUI::ScreenC::Instance()->AnswerNext(NO);
    Measure(1010.0, 990.0);
    // The pole has left the pipe, so the first key has to offer a new measurement and not go on
    // with the old one.
    m_world.PlaceRover(1010.0, 991.0, 100.0);
    m_clock.Pass(1000);
    EXPECT_EQ(GetKeyLabel(GUI::F1), "Measure");
}

// The joints before and after the bend must not be among its points, and the item B1 has to be
// found at the last of them, 1012.
TEST_P(SurveyScreenTestC, ABendHasThePointsThatWereMeasuredForIt)
{
    Measure(1005.0, 1000.0);
    Act(R"([["Choose", 104, "JOINT"], ["Enter", 102, "J101"], ["Key", 0]])");
    BeginBend();
    for (const double east : {1010.0, 1011.0, 1012.0}) {
        Measure(east, 1000.0);
        EXPECT_EQ(GetTitle(), "Bend point");
        Act(R"([["Key", 0]])");
    }
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetText(102), "B1");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Measure the pipeline");
    Measure(1020.0, 1000.0);
    Act(R"([["Choose", 104, "JOINT"], ["Enter", 102, "J102"], ["Key", 0]])");

    EXPECT_EQ(DescribeBends(), "B1: 1010 1011 1012");
    const auto bend = FindKnownItem(m_model, L"B1");
    ASSERT_TRUE(bend && !bend->m_point.IsNull());
    EXPECT_EQ(bend->m_strCode, StringC("FIELD BEND"));
    EXPECT_NEAR(bend->m_point->GetPosition().GetEasting(), 1012.0, 1e-3);
}

TEST_P(SurveyScreenTestC, ABendThatIsGivenUpTakesItsPointsAlong)
{
    Measure(1005.0, 1000.0);
    Act(R"([["Choose", 104, "JOINT"], ["Enter", 102, "J101"], ["Key", 0]])");
    BeginBend();
    Measure(1010.0, 1000.0);
    Act(R"([["Key", 0]])");
    // Counted with the bend point already stored, so giving up the bend has to leave one point
    // less, while J101 stays.
    const int points = CountPoints();
    GUI::ScreenC::Instance()->AnswerNext(NO);
    ActRefused(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Measure a bend") << "it goes on";
    GUI::ScreenC::Instance()->AnswerNext(YES);
    ActRefused(R"([["Escape"]])");  // the screen stays, the bend is gone
    EXPECT_EQ(GetTitle(), "Measure the pipeline");
    EXPECT_EQ(DescribeBends(), "");
    EXPECT_EQ(CountPoints(), points - 1);
}

/// The measurement waits for another point id.
TEST_P(SurveyScreenTestC, AWeldIsNoPointOfABend)
{
    Measure(1005.0, 1000.0);
    Act(R"([["Choose", 104, "WELD"], ["Enter", 102, "W1"], ["Key", 0]])");
    BeginBend();
    // Clears the messages so far, so that 8529 is known to come from the measurement below.
    TakeMessages();
    Act(R"([["Enter", 150, "1"]])");
    GUI::ScreenC::Instance()->AnswerNext(OK);
    Measure(1005.01, 1000.0);
    EXPECT_EQ(TakeMessages(), std::vector{8529U});
    // The refused measurement isn't repeated: with a free point id it is stored as it is and
    // becomes a bend point.
    Act(R"([["Enter", 150, "5"]])");
    Act(IsOpt() ? R"([["Key", 2]])" : R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Bend point");
}

// Outside a bend, Escape leaves the point in the job without a code. Inside one, it takes away the
// point and, as that was the first one, the bend as well, so the count is that from before
// BeginBend.
TEST_P(SurveyScreenTestC, APointStaysWhoseItemIsLeftButNotThatOfABend)
{
    Measure(1005.0, 1000.0);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetScreen()["info"], "1 is stored, without a code.");
    const int points = CountPoints();
    BeginBend();
    Measure(1010.0, 1000.0);
    GUI::ScreenC::Instance()->AnswerNext(YES);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Measure the pipeline");
    EXPECT_EQ(GetScreen()["info"], "");
    EXPECT_EQ(CountPoints(), points);
}

TEST_P(SurveyScreenTestC, AStopInTheMiddleOfABendStoresNothingAndTheBendGoesOn)
{
    BeginBend();
    const int points = CountPoints();
    BeginToMeasure(1010.0, 1000.0);
    // While the instrument is busy, key 3 must not finish the bend, and Escape stops the
    // measurement without leaving the screen.
    ActRefused(R"([["Key", 3]])");  // nor does the bend end now
    ActRefused(R"([["Escape"]])");
    // Long enough for a measurement that was not really stopped to come in and be counted.
    m_clock.Pass(5000);
    EXPECT_EQ(GetTitle(), "Measure a bend");
    EXPECT_EQ(GetKeyLabel(GUI::F1), "Measure");
    EXPECT_EQ(CountPoints(), points);

    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(OK);
    Act(R"([["Key", 3]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8542}) << "there is nothing to finish yet";
    // The bend still takes points after the stop and after the message that there is nothing to
    // finish.
    Measure(1011.0, 1000.0);
    Act(R"([["Key", 0], ["Key", 3], ["Key", 0]])");
    EXPECT_EQ(DescribeBends(), "B1: 1011");
}

/// Whoever was asked about the rest, or had begun with its PUP.
TEST_P(SurveyScreenTestC, TheRestOfAJointOutlastsAPowerCut)
{
    End();
    const auto joint = StoreItem("5", 1000.0, "J102", "JOINT", {11.0, L"H8"});
    // The rest is written to the job before the screen opens, which therefore has to find it there
    // and ask about it.
    ASSERT_TRUE(ODM::StoreWhole(GetJob(), [&] { AddRest(m_model, joint, 0.98); }));
    for (int i = 0; i < 2; ++i) {
        TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(YES);
        Open();
        EXPECT_EQ(TakeMessages().front(), 8519U);
        EXPECT_EQ(GetTitle(), "New PUP");
        if (i == 0) {
            // Closed in the middle of the new PUP, as by a power cut. The joint then gets another
            // position and a mean, and the rest has to be found all the same.
            End();
            const auto again =
                ODM::DbTechnicalPointC::Create(GetJob(), joint->GetAbstractPoint(), joint->GetPosition());
            ABL::StorePointMean(again);  // by another application
        }
    }
    // Just this confirmation uses up the rest: J102_1 has its length of 0.98, and the next opening
    // asks nothing.
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Measure the pipeline");
    EXPECT_EQ(FindKnownItem(m_model, L"J102_1")->GetValue(L"Length"), StringC("0.98"));
    End();
    Open();
    EXPECT_EQ(GetTitle(), "Measure the pipeline") << "it is done";
}

/// Coordinates, chainage and what the check of a weld reads are those of one place, also after a third time. Without
/// the worst measurement the others count again.
TEST_P(SurveyScreenTestC, WhatIsMeasuredAgainLiesOnTheLineWhereItsMeanLies)
{
    // Positions are those measured, chainage and offset those of the mean so far. After the second
    // case the mean is 1050.02, 989.81, so 50.02 and 0.19; after the third the northing is 989.82
    // and the offset 0.18.
    const struct {
        double m_dEast, m_dNorth, m_dChainage, m_dOffset;
        const char* m_szNote;
        int m_iQuestions;  ///< the same item? And as far away as that?
    } cases[] = {{1050.0, 989.90, 50.0, 0.10, "STA0+050.00 R0.10 F0.50", 0},
                 {1050.04, 989.72, 50.02, 0.19, "STA0+050.02 R0.19 F0.50", 2},
                 {1050.02, 989.84, 50.02, 0.18, "STA0+050.02 R0.18 F0.50", 1}};
    // Reads the same place in three ways, from the line results, the coordinates and the stored
    // note, because they have to change together.
    const auto check = [this](double chainage, double offset, const char* note) {
        const auto point = m_model.FindItem("W1");
        const LineResultsT results = ReadLineResults(point);
        EXPECT_NEAR(results.m_chainage.value_or(0.0), chainage, 1e-3);
        EXPECT_NEAR(results.m_offset.value_or(0.0), offset, 1e-3);
        EXPECT_NEAR(point->GetPosition().GetEasting(), 1000.0 + chainage, 1e-3);
        StringC stored;
        ODM::DbTechnicalPointGenResultAccessorC(*point).GetPointAnnotation(0, stored);
        EXPECT_EQ(stored.ToUtf8(), note);
    };
    // J1 and J1_1 are never measured themselves; they share the place of W1 and have to follow
    // each change of its mean.
    const auto checkItemsThere = [this](double chainage) {
        for (const wchar_t* there : {L"J1", L"J1_1"}) {
            const auto item = m_model.FindItem(there);
            EXPECT_NEAR(ReadLineResults(item).m_chainage.value_or(0.0), chainage, 1e-3);
            EXPECT_NEAR(item->GetPosition().GetEasting(), 1000.0 + chainage, 1e-3);
        }
    };
    std::vector<ODM::DbTechnicalPointRefC> measurements;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szNote);
        Act(R"([["Enter", 150, "7"]])");
        for (int i = 0; i < c.m_iQuestions; ++i) {
            GUI::ScreenC::Instance()->AnswerNext(YES);
        }
        Measure(c.m_dEast, c.m_dNorth);
        if (GetTitle() != "Item") {  // the two that differ
            EXPECT_NE(GetScreen().dump().find(c.m_szNote), std::string::npos);
            Act(R"([["Key", 0]])");
        }
        // The item is at the mean by now, so the single measurement is looked up and kept to be
        // deleted later on.
        measurements.push_back(ABL::FindLastMeasurement(m_model.m_refItemTP->GetAbstractPoint()));
        // Code and item id are typed the first time; later the item is already known and just
        // confirmed.
        Act(c.m_iQuestions == 0 ? R"([["Choose", 104, "GROUND"], ["Enter", 102, "W1"], ["Key", 0]])"
                                : R"([["Key", 0]])");
        check(c.m_dChainage, c.m_dOffset, c.m_szNote);
        if (c.m_iQuestions == 0) {
            GUI::ScreenC::Instance()->AnswerNext(OK);
            Act(R"([["Key", 9], ["Enter", 102, "J1"], ["Key", 0], ["Escape"]])");
            StoreWhole(GetJob(), [this] {  // as a PUP of that joint
                TLY::InventoryModelC::SetItemId(*TLY::CreateBatchPoint(m_model.FindItem("J1"), "J1_1"), "J1_1");
            });
        }
        checkItemsThere(c.m_dChainage);
    }
    const auto drop = [&](std::size_t index) {
        m_clock.Pass(1000);
        ASSERT_TRUE(ODM::StoreWhole(GetJob(), [&] {
            // The mean is found by way of the measurement, so this has to come before the
            // measurement is deleted.
            const auto mean = ABL::FindPointMean(measurements[index]->GetAbstractPoint());
            measurements[index]->Delete();
            ABL::RenewPointMean(mean->GetAbstractPoint());
        }));
    };
    // Without the second measurement the mean is that of the first and third: (50.00 + 50.02) / 2
    // = 50.01, and (0.10 + 0.16) / 2 = 0.13.
    drop(1);
    const LineResultsT mean = ReadLineResults(m_model.FindItem("W1"));
    EXPECT_NEAR(mean.m_chainage.value_or(0.0), 50.01, 1e-3);
    EXPECT_NEAR(mean.m_offset.value_or(0.0), 0.13, 1e-3);
    checkItemsThere(50.01);
    // One measurement is left, so the values are its own: 50.02 and 0.16.
    drop(0);
    check(50.02, 0.16, "STA0+050.02 R0.16 F0.50");
    checkItemsThere(50.02);
}

// A note of the user's own takes the place of the computed one and must not be overwritten when
// the item is confirmed. The chainage still has to become that of the mean, 50.02.
TEST_P(SurveyScreenTestC, ANoteThatIsTypedOnTheScreenOfTheMeanStays)
{
    Act(R"([["Enter", 150, "7"]])");
    Measure(1050.0, 989.90);
    Act(R"([["Choose", 104, "GROUND"], ["Enter", 102, "W1"], ["Key", 0], ["Enter", 150, "7"]])");
    for (int i = 0; i < 2; ++i) {
        GUI::ScreenC::Instance()->AnswerNext(YES);
    }
    Measure(1050.04, 989.72);
    ASSERT_NE(GetTitle(), "Item");
    Act(R"([["Enter", )" + std::to_string(HT_Annotation1) + R"(, "bent"], ["Key", 0]])");
    ASSERT_EQ(GetTitle(), "Item");
    Act(R"([["Key", 0]])");

    const auto mean = m_model.FindItem("W1");
    StringC note;
    ODM::DbTechnicalPointGenResultAccessorC(*mean).GetPointAnnotation(0, note);
    EXPECT_EQ(note, StringC("bent"));
    EXPECT_NEAR(ReadLineResults(mean).m_chainage.value_or(0.0), 50.02, 1e-3);
}

/// Typed coordinates count there, and no mean is reported.
TEST_P(SurveyScreenTestC, TheMeanAtAKnownPointHasItsNoteToo)
{
    SDI::PositionC known;
    // The northing comes first here, unlike in the points of the reference line, where the easting
    // does.
    known.SetCoordinates({989.9, 1050.0, 98.5});
    known.SetCoordinateClass(SDI::PositionC::CC_Control);
    ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), "7"), known);
    // The two measurements have their mean at 1050.02, and the note goes by it. The typed
    // coordinates would give STA0+050.00.
    for (const double east : {1050.0, 1050.04}) {
        Act(R"([["Enter", 150, "7"]])");
        GUI::ScreenC::Instance()->AnswerNext(YES);
        Measure(east, 989.9);
        ASSERT_EQ(GetTitle(), "Item");
        Act(east == 1050.0 ? R"([["Choose", 104, "GROUND"], ["Enter", 102, "W1"], ["Key", 0]])" : R"([["Key", 0]])");
    }
    const auto mean = m_model.FindItem("W1");
    EXPECT_EQ(mean->GetCoordinateClass(), SDI::PositionC::CC_Averaged);
    StringC note;
    ODM::DbTechnicalPointGenResultAccessorC(*mean).GetPointAnnotation(0, note);
    EXPECT_EQ(note, StringC("STA0+050.02 R0.10 F0.50"));
}

/// A row of the export has the coordinates that were typed: chainage and offset would be those of the wrong ones.
TEST_P(SurveyScreenTestC, WhereOtherCoordinatesWereTypedNothingIsLeftOfTheMeasuredPlace)
{
    // The easting serves as point id, too, so "1020" further down is the point of W2.
    const auto measure = [this](const char* weld, int east) {
        Act(R"([["Enter", 150, ")" + std::to_string(east) + R"("]])");
        Measure(east, 990.0);
        Act(R"([["Choose", 104, "GROUND"], ["Enter", 102, ")" + std::string(weld) + R"("], ["Key", 0]])");
        return m_model.FindItem(weld);
    };
    const auto getOffset = [this](const char* item) { return ReadLineResults(m_model.FindItem(item)).m_offset; };
    const auto edited = measure("W1", 1010);
    GUI::ScreenC::Instance()->AnswerNext(OK);
    Act(R"([["Key", 9], ["Enter", 102, "J1"], ["Key", 0], ["Escape"]])");
    measure("W2", 1020);
    const auto again = measure("W3", 1030);
    Act(R"([["Enter", 150, "1030"]])");
    GUI::ScreenC::Instance()->AnswerNext(YES);  // the same item
    // W3 is measured twice and so has a mean, unlike W1, which lets the correction below meet both
    // kinds of point.
    Measure(1030.0, 990.02);
    Act(R"([["Key", 0]])");
    End();
    // Makes sure that the offsets were there, since otherwise their absence at the end would prove
    // nothing.
    for (const char* item : {"W1", "J1", "W2", "W3"}) {
        EXPECT_TRUE(getOffset(item)) << item;
    }

    m_clock.Pass(1000);
    // W1 and W3 get a new northing in the point editor.
    for (const auto& point : {edited, again}) {
        auto* model = new ABL::DataManagementModelC(GetJob());
        model->SetSelectedPoint(point);
        Run(new ABL::DMPointEditControllerC(model));
        Act(R"([["Enter", 5113, "989.7"], ["Key", 0]])");
        End();
    }
    // W2 gets its other coordinates in another way: a control position is added under its point
    // id, and the measurement itself isn't touched.
    SDI::PositionC known = m_model.FindItem("W2")->GetPosition();
    known.SetCoordinates({989.7, 1020.0, 98.5});
    known.SetCoordinateClass(SDI::PositionC::CC_Control);
    ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Find(GetJob(), "1020"), known);
    // J1 was not edited either, but it lies at the place of W1 and has to lose its offset along
    // with it.
    for (const char* item : {"W1", "J1", "W2", "W3"}) {
        EXPECT_FALSE(getOffset(item)) << item;
    }
}

// The parameter becomes part of the test name, so it has to consist of letters, digits or
// underscores. IsOpt takes whatever isn't "TotalStation" for the receiver.
INSTANTIATE_TEST_SUITE_P(With, SurveyScreenTestC, testing::Values("TotalStation", "Receiver"),
                         [](const auto& info) { return std::string(info.param); });

}  // namespace
}  // namespace DCW
