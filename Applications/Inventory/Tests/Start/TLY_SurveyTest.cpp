/*
 * Drives the survey screen of the inventory against a simulated world, once for each of two
 * instruments. The fixture sets up the station and opens the screen; a test then places prism and
 * rover at an easting, sends keys and texts as scripts, and lets simulated time pass. Answers to
 * questions are queued before the step that raises them. Results are read back from the labels,
 * the messages and the points of the job. The model is shared by all screens that a test opens one
 * after another, so what one leaves there the next can find.
 */
#include "ABL_DBCommonFunctions.h"
#include "ABL_DMPointEditController.h"
#include "ABL_DataManagementController.h"
#include "GUI_MessageDialog.h"
#include "TLY_GpsMeasuring.h"
#include "TLY_InventoryTest.h"
#include "TLY_OptMeasuring.h"
#include "TPI_MeasData.h"
#include "TPI_ReflectorConfig.h"

namespace {

/// Each test runs with the total station and with the receiver.
class SurveyScreen : public InventoryTestC, public testing::WithParamInterface<const char*> {
protected:
    // The station stands and the model is filled before Run, because the screen already looks at
    // its surroundings while it opens.
    SurveyScreen()
    {
        m_world.PlaceStation(1000.0, 1000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        m_world.SetTimes(2.0, 0.5, 0.0);
        m_pModel->m_bUseItemId = true;
        m_pModel->m_strLastInventoryDataFile = L"None";
        constexpr const ABL::AppConfigModelC* defaults = nullptr;
        if (IsOpt()) {
            Run(new TLY::OptMeasuringC<TLY::SurveyControllerC>(m_pModel, defaults));
        } else {
            Run(new TLY::GpsMeasuringC<TLY::SurveyControllerC>(m_pModel, defaults));
        }
    }

    // The std::string makes this a comparison of characters; two const char* would be compared by
    // address.
    static bool IsOpt() { return GetParam() == std::string("TotalStation"); }

    /// Up to the moment when the instrument is busy.
    void BeginToMeasure(double east)
    {
        // Prism and rover get the same place, so that a test can expect the same easting from
        // either instrument.
        m_world.PlacePrism("Sign", east, 1000.0, 98.5);
        m_world.AimAt("Sign");
        m_world.PlaceRover(east, 1000.0, 98.5);
        m_clock.Pass(1000);
        Act(R"([["Key", 0]])");
        m_clock.Pass(1000);
        // The label shows that the measurement is running, which tests that interrupt it rely on.
        EXPECT_EQ(GetKeyLabel(GUI::F1), "Stop");
    }

    /// Up to the screen for the item of the point.
    void Measure(double east)
    {
        BeginToMeasure(east);
        // The total station gets to its end by time alone, while the receiver has to be led on by
        // keys.
        if (IsOpt()) {
            m_clock.Pass(2000);
        } else {
            Act(R"([["Key", 0], ["Key", 0]])");
        }
    }

    /// "1 S1 1010, 2 S2 1010": point, item and easting, in the order of storing.
    static std::string DescribeItems()
    {
        std::string text;
        for (auto points = ODM::DbTechnicalPointExtentC(GetJob()).Query(); !points.IsAtEnd(); points.Next()) {
            const auto point = points.Get();
            // Points without an item id are left out, among them pegs and points whose item was
            // left.
            if (const StringC item = TLY::InventoryModelC::GetItemId(point); !item.IsEmpty()) {
                // Rounding to whole metres keeps means out of the text: 1010.02 and 1010.2 both
                // read 1010. Tests that care about centimetres compare the position itself.
                text += (text.empty() ? "" : ", ") + point->GetName().ToUtf8() + " " + item.ToUtf8() + " " +
                        std::to_string(std::lround(point->GetPosition().GetEasting()));
            }
        }
        return text;
    }
};

TEST_P(SurveyScreen, MeasuresPrismsWhateverWasMeasuredBefore)
{
    using ReflectorT = TPI::ReflectorConfigC;
    // Reads a new configuration on each call, so it sees what is active at that moment and not the
    // copy that the test activated.
    const auto isReflectorless = [] {
        TPI::MeasDataC config;
        return config.Get() && config.GetReflectorType() == ReflectorT::RT_None;
    };
    // The screen from the fixture has to go first, since the reflector must be switched off before
    // the screen under test opens.
    End();
    TPI::MeasDataC config;
    ASSERT_TRUE(config.Get() && config.SetReflector(L"none") && config.Activate());
    if (IsOpt()) {
        Run(new TLY::OptMeasuringC<TLY::SurveyControllerC>(m_pModel, static_cast<ABL::AppConfigModelC*>(nullptr)));
        EXPECT_FALSE(isReflectorless());
        End();
    }
    // The total station's screen may use a prism for itself, but End has to bring back the setting
    // it found. With the receiver no screen was opened in between.
    EXPECT_TRUE(isReflectorless()) << "the next application goes on as before";
}

TEST_P(SurveyScreen, TellsWhoOpensItThatTheRodHasNoHeight)
{
    // Takes the last message and keeps 16 characters, so the expected texts below are cut in the
    // middle of a word.
    const auto getTold = [] {
        const auto messages = GUI::ScreenC::Instance()->TakeMessages();
        return messages.empty() ? "" : messages.back().m_strText.ToUtf8().substr(0, 16);
    };
    // This message comes from the screen that the fixture opened, before the test has set any
    // height.
    EXPECT_EQ(getTold(), IsOpt() ? "The prism height" : "");
    // The first round has a height and a connection, and nothing is told. The second lacks both,
    // and the last message is then about the connection, not the height. Both use the total
    // station's screen, whatever the parameter.
    for (const bool isConnected : {true, false}) {
        End();
        TPI::MeasDataC config;
        ASSERT_TRUE(config.Get());
        config.SetReflectorHeight(isConnected ? 1.5F : 0.0F, TPI::MeasDataC::DS_UserSpecified);
        ASSERT_TRUE(config.Activate());
        m_world.Connect(SIM::SE_Opt, isConnected);
        Run(new TLY::OptMeasuringC<TLY::SurveyControllerC>(m_pModel, static_cast<ABL::AppConfigModelC*>(nullptr)));
        EXPECT_EQ(getTold(), isConnected ? "" : "The total statio");
    }
}

TEST_P(SurveyScreen, ItemsAtTheSamePlaceHavePointsOfTheirOwn)
{
    constexpr const char* samePlace = R"([["Key", 9]])";
    // Drops what was told at opening, such as the missing prism height, so that the next check
    // sees the answer to the key alone.
    TakeMessages();
    Act(samePlace);
    EXPECT_EQ(TakeMessages(), std::vector{8456U}) << "there is none yet";
    Measure(1010.0);
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0]])");
    EXPECT_EQ(GetScreen()["info"], "Point 1 is stored.");
    Act(samePlace);
    // One press of key 9 opens a series: after S2 is stored the screen is ready for S3 at the same
    // place, until Escape ends it.
    Act(R"([["Enter", 102, "S2"], ["Key", 0], ["Enter", 102, "S3"], ["Key", 0], ["Escape"]])");
    Measure(1020.0);
    Act(R"([["Enter", 102, "S4"], ["Key", 0]])");
    // S2 and S3 share the easting of S1 but take the point ids 2 and 3, so the next measured point
    // is 4.
    EXPECT_EQ(DescribeItems(), "1 S1 1010, 2 S2 1010, 3 S3 1010, 4 S4 1020");
}

TEST_P(SurveyScreen, TheNextPointIsOfferedTheCodeOfTheOneBefore)
{
    Measure(1010.0);
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0], ["Key", 9]])");
    Act(R"([["Enter", 104, "Pipe"], ["Enter", 102, "P1"], ["Key", 0]])");
    // Two codes are remembered apart: Pipe holds within the series at one place, while the next
    // measured point is offered Sign again, the code of the last measured item.
    EXPECT_EQ(GetText(104), "Pipe") << "at the same place the last one there counts";
    Act(R"([["Escape"]])");
    Measure(1020.0);
    EXPECT_EQ(GetText(104), "Sign");
    // Leaves the item of the second point and then an empty series, neither of which may change
    // the code on offer.
    Act(R"([["Escape"], ["Key", 9], ["Escape"]])");
    Measure(1030.0);
    EXPECT_EQ(GetText(104), "Sign") << "nothing was stored meanwhile";
}

/// He has agreed to go on with the item, and then stored nothing.
TEST_P(SurveyScreen, AnItemStaysAtItsPointWhenTheNextOneGetsTheSamePlace)
{
    Measure(1010.0);
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0], ["Enter", 150, "1"]])");
    // The answers are used up in this order: yes to going on with point 1, which has an item, then
    // no to the mean of 1010.0 and 1010.2.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);  // no mean of places that lie so far apart
    Measure(1010.2);
    if (!IsOpt()) {
        ActRefused(R"([["Escape"]])");  // the measurement would wait for another point id
    }
    Act(R"([["Key", 9], ["Enter", 102, "S2"], ["Key", 0], ["Escape"]])");
    // S2 gets a point of its own, and S1 must neither move there nor vanish. Both eastings round
    // to 1010, so it is the point ids that tell.
    EXPECT_EQ(DescribeItems(), "1 S1 1010, 2 S2 1010");
}

TEST_P(SurveyScreen, TheSamePlaceIsTheOneThatCounts)
{
    Measure(1010.0);
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0], ["Enter", 150, "1"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // it carries the item already
    Measure(1010.04);
    Act(R"([["Key", 0], ["Key", 9], ["Enter", 102, "S2"], ["Key", 0], ["Escape"]])");
    const auto second = m_pModel->GetItem(L"S2");
    ASSERT_FALSE(second.IsNull());
    // The mean of 1010.0 and 1010.04 is 1010.02. The tolerance of a millimetre tells it from
    // either single measurement.
    EXPECT_NEAR(second->GetPosition().GetEasting(), 1010.02, 0.001);
}

TEST_P(SurveyScreen, AnItemThatWasStakedStaysTheSameWhenItIsMeasuredAgain)
{
    Measure(1010.0);
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0], ["Enter", 150, "1"]])");
    const auto item = m_pModel->GetItem(L"S1");
    // A staked peg is one more technical point under the same abstract point, newer than the
    // item's but without an item id. The next measurement must still find S1 behind it.
    const auto peg = ODM::DbTechnicalPointC::Create(GetJob(), item->GetAbstractPoint(), item->GetPosition());
    ODM::DbPointResultC::Create(GetJob(), "Stakeout", item->GetApplication(), peg);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // it carries the item already
    Measure(1010.02);
    EXPECT_EQ(GetText(102), "S1");
    Act(R"([["Key", 0]])");
    // One entry means that the new measurement took over the item and did not leave S1 on two
    // points.
    EXPECT_EQ(DescribeItems(), "1 S1 1010");
}

TEST_P(SurveyScreen, AnItemThatWasBuiltAtItsPegStaysTheSameWhenThePegIsSetAnew)
{
    const auto id = ODM::DbAbstractPointC::Create(GetJob(), L"P");
    SDI::PositionC place = StorePoint(L"?")->GetPosition();
    // Coordinates go in as northing, easting, height, whereas the simulated world takes the
    // easting first. This is the place where BeginToMeasure puts the prism for 1010.0.
    place.SetCoordinates({1000.0, 1010.0, 98.5});
    const auto run = ODM::DbApplicationC::Create(GetJob(), L"Run", 2, ODM::DbApplicationC::AT_Inventory);
    // Hands the peg back, because it has to be marked as deleted before the next one takes its
    // place.
    const auto setPeg = [&] {
        const auto peg = ODM::DbTechnicalPointC::Create(GetJob(), id, place, run);
        ODM::DbPointResultC::Create(GetJob(), "Stakeout", run, peg);
        return peg;
    };
    auto before = setPeg();
    Act(R"([["Enter", 150, "P"]])");
    Measure(1010.0);
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0], ["Enter", 150, "P"]])");
    // A note at annotation 0 is the mark by which the test recognises the item's data later on.
    ODM::DbTechnicalPointGenResultAccessorC(*m_pModel->GetItem(L"S1")).SetPointAnnotation(0, L"bent");
    // The peg at which S1 was built is gone when the point is measured again, so the item must be
    // found without it.
    before->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
    before = setPeg();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // it carries the item already
    Measure(1010.02);
    EXPECT_EQ(GetText(102), "S1");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(DescribeItems(), "P S1 1010") << "once";
    const auto item = m_pModel->GetItem(L"S1");
    StringC note;
    ODM::DbTechnicalPointGenResultAccessorC(*item).GetPointAnnotation(0, note);
    EXPECT_EQ(note.ToUtf8(), "bent");

    // With the id taken away, the item can't be recognised by it, and the note has to come along
    // by way of the point.
    TLY::InventoryModelC::SetItemId(item, StringC());  // many work without
    before->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
    setPeg();
    Act(R"([["Enter", 150, "P"]])");
    Measure(1010.03);
    // Emptied first, or the text read above would let the check pass whatever is stored now.
    note = StringC();
    ODM::DbTechnicalPointGenResultAccessorC(*m_pModel->m_refItemTP).GetPointAnnotation(0, note);
    EXPECT_EQ(note.ToUtf8(), "bent");
}

TEST_P(SurveyScreen, TheSamePlaceIsTheKnownOne)
{
    const auto known = StorePoint("K1", GetJob(), SDI::PositionC::CC_Control);
    // The position is changed as a copy and then set, which leaves the known point 3 cm away from
    // where the prism will stand.
    auto position = known->GetPosition();
    position.SetCoordinates({1000.0, 1010.03, 98.5});
    known->SetPosition(position);
    Act(R"([["Enter", 150, "K1"]])");
    Measure(1010.0);
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0], ["Key", 9], ["Enter", 102, "S2"], ["Key", 0]])");
    // S2 takes the known 1010.03 and not the measured 1010.0, for the control coordinates are the
    // ones that count.
    EXPECT_NEAR(m_pModel->GetItem(L"S2")->GetPosition().GetEasting(), 1010.03, 0.001);
}

TEST_P(SurveyScreen, ItemsAtTheSamePlaceFollowTheirPoint)
{
    const auto check = [this](double east) {
        for (const wchar_t* item : {L"S1", L"S2"}) {
            EXPECT_NEAR(m_pModel->GetItem(item)->GetPosition().GetEasting(), east, 0.001);
        }
    };
    Measure(1010.0);
    // Kept now, since the model's reference moves on with later measurements and this first one is
    // to be deleted below.
    const auto first = m_pModel->m_refItemTP;
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0]])");
    Act(R"([["Key", 9], ["Enter", 102, "S2"], ["Key", 0], ["Escape"], ["Enter", 150, "1"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // it carries the item already
    Measure(1010.04);
    Act(R"([["Key", 0]])");
    // First the mean of 1010.0 and 1010.04, then 1010.04 alone once the first is deleted, and at
    // last 1010.05 as the mean of 1010.04 and 1010.06. S2 has to follow S1 through each step.
    check(1010.02);
    // The worse one is deleted, in the list of points.
    ASSERT_EQ(ABL::DBCommonFunctionsC::DeletePoint(GetJob(), first), ABL::OD_DeleteSuccess);
    check(1010.04);
    Act(R"([["Enter", 150, "1"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Measure(1010.06);
    // Checked before the item is confirmed: the places follow as soon as the point is measured.
    check(1010.05);
}

/// What is typed for one of them is its own place from then on.
TEST_P(SurveyScreen, ItemsAtTheSamePlaceFollowWhatIsTypedForTheirPoint)
{
    Measure(1010.0);
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0], ["Key", 9], ["Enter", 102, "S2"], ["Key", 0],
            ["Enter", 102, "S3"], ["Key", 0], ["Escape"]])");
    End();
    const auto type = [this](const wchar_t* item, const char* east) {
        auto* model = new ABL::DataManagementModelC(GetJob());
        model->SetSelectedPoint(m_pModel->GetItem(item));
        Run(new ABL::DMPointEditControllerC(model));
        Act(R"([["Enter", 5114, ")" + std::string(east) + R"("], ["Key", 0]])");
    };
    // S3 is typed first on purpose. When S1 moves to 1010.1 afterwards, S2 goes with it, and S3
    // shows that it no longer follows by staying at 1010.3.
    type(L"S3", "1010.3");
    type(L"S1", "1010.1");
    EXPECT_NEAR(m_pModel->GetItem(L"S2")->GetPosition().GetEasting(), 1010.1, 0.001);
    EXPECT_NEAR(m_pModel->GetItem(L"S3")->GetPosition().GetEasting(), 1010.3, 0.001);
}

TEST_P(SurveyScreen, AStopInTheMiddleStoresNothing)
{
    const int points = CountPoints();
    BeginToMeasure(1010.0);
    ActRefused(R"([["Key", 9]])");  // no place can be shared now
    if (IsOpt()) {
        Act(R"([["Key", 0]])");
    } else {
        ActRefused(R"([["Escape"]])");
    }
    // Longer than a measurement takes in Measure, so a result that still arrived after the stop
    // would show in the count.
    m_clock.Pass(5000);
    EXPECT_EQ(GetTitle(), "Measure items");
    EXPECT_EQ(CountPoints(), points);
    Measure(1011.0);
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0]])");
    // The point has the id 1, so the measurement that was stopped has used up none.
    EXPECT_EQ(DescribeItems(), "1 S1 1011");
}

TEST_P(SurveyScreen, WhoeverChoosesAnotherInstrumentIsAskedForAPointThatIsNotStored)
{
    using enum GUI::MessageDialogC::MessageBoxResultT;
    // Closing is asked of this same controller each time, whichever screen has come up meanwhile.
    GUI::ControllerC* const screen = GUI::ScreenC::Instance()->GetActiveController();
    BeginToMeasure(1010.0);
    if (IsOpt()) {
        Act(R"([["Key", 0], ["Key", 1]])");  // the distance alone
        m_clock.Pass(4000);
    }
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(MBR_Cancel);
    // Cancel keeps the screen open with its measurement, which the second attempt then offers to
    // store again.
    EXPECT_FALSE(screen->Close(EC_KEY_CONT, true));
    // The rover leaves before the point is stored. The easting of 1010 further down shows that the
    // place of the measurement is kept and not the one where the rover stands at the end.
    m_world.PlaceRover(1020.0, 1000.0, 98.5);
    m_clock.Pass(5000);
    GUI::ScreenC::Instance()->AnswerNext(MBR_Yes);
    EXPECT_FALSE(screen->Close(EC_KEY_CONT, true)) << "its item is next";
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{HT_ConfirmStore, HT_ConfirmStore}));
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0]])");
    EXPECT_EQ(DescribeItems(), "1 S1 1010");
    TakeMessages();
    if (IsOpt()) {
        Act(R"([["Key", 1]])");
        m_clock.Pass(4000);
        // An empty id doesn't spare the user the question, and after No the screen closes without
        // storing.
        Act(R"([["Enter", 150, ""]])");  // another id is to come
        GUI::ScreenC::Instance()->AnswerNext(MBR_No);
        EXPECT_TRUE(screen->Close(EC_KEY_CONT, true));
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>{HT_ConfirmStore});
        return;
    }
    // The receiver has no new measurement since its item was stored, so it closes without asking.
    EXPECT_TRUE(screen->Close(EC_KEY_CONT, true));
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>());
}

TEST_P(SurveyScreen, TheOtherInstrumentGoesOnWithTheIdThatWasTyped)
{
    // Typed but never used for a measurement: the id has to reach the next screen through the
    // shared model.
    Act(R"([["Enter", 150, "200"]])");
    EXPECT_TRUE(GUI::ScreenC::Instance()->GetActiveController()->Close(EC_KEY_CONT, true));
    constexpr const ABL::AppConfigModelC* defaults = nullptr;
    Run(new TLY::GpsMeasuringC<TLY::SurveyControllerC>(m_pModel, defaults));
    EXPECT_EQ(GetText(150), "200");
}

TEST_P(SurveyScreen, SaysThatAPointStaysWhoseItemIsLeft)
{
    Measure(1010.0);
    Act(R"([["Escape"]])");
    // Escape gives up the item, not the point, which was stored before the item's screen came up.
    EXPECT_EQ(GetScreen()["info"], "1 is stored, without a code.");
}

/// A swipe from the edge of a phone leaves, too.
TEST_P(SurveyScreen, WhoeverLeavesAnItemIsAskedForWhatHeHasTyped)
{
    // The number of the question that comes up when typed text would be lost.
    constexpr unsigned notStoredYet = 20071;
    m_pModel->m_eItemIdIncrement = TLY::II_Up;
    Measure(1010.0);
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0]])");
    TakeMessages();
    Measure(1020.0);
    EXPECT_EQ(GetText(102), "S2");
    Act(R"([["Escape"]])");
    // S2 was filled in by counting up from S1. Nothing was typed, so nothing is asked, and S2 is
    // on offer again for the point after this one.
    EXPECT_EQ(std::ranges::count(TakeMessages(), notStoredYet), 0) << "that was only offered";

    Measure(1030.0);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    // No keeps the item open, hence the refused Escape. It is stored afterwards with key 0.
    ActRefused(R"([["Key", 2], ["Enter", 1, "leans"], ["Key", 0], ["Escape"]])");
    EXPECT_EQ(TakeMessages(), std::vector{notStoredYet});
    Act(R"([["Key", 0], ["Key", 9]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Enter", 102, "S7"], ["Escape"]])");
    // Point 2 stays without an item, point 3 has taken S2, and S7 is missing because Yes let it
    // go.
    EXPECT_EQ(DescribeItems(), "1 S1 1010, 3 S2 1030");
}

/// Two measurements of one point that lie apart: the user sees their mean before the item.
TEST_P(SurveyScreen, APointThatWasMeasuredElsewhereIsShownFirst)
{
    constexpr int LN_Easting = 5114;
    Measure(1010.0);
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0]])");
    Act(R"([["Enter", 150, "1"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // it carries the item already
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // the mean all the same
    Measure(1010.2);
    // Halfway between 1010.0 and 1010.2, as the screen shows it with three decimals.
    EXPECT_EQ(GetText(LN_Easting), "1010.100");
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Item");
}

/// It was the wrong id, and so was that of the item.
TEST_P(SurveyScreen, APointThatGetsAnotherIdThereGetsAnotherItemId)
{
    Measure(1010.0);
    Act(R"([["Enter", 104, "Sign"], ["Enter", 102, "S1"], ["Key", 0], ["Enter", 150, "1"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Measure(1010.2);
    Act(R"([["Enter", )" + std::to_string(ABL::DMPointEditControllerC::ID_PointId) + R"(, "9"], ["Key", 0]])");
    // Stops here when another screen is up, as the entries that follow would go to the wrong
    // fields.
    ASSERT_EQ(GetTitle(), "Item");
    Act(R"([["Enter", 102, "S9"], ["Key", 0]])");
    // The measurement moves to point 9 with a new item, while point 1 keeps S1 and its own
    // easting.
    EXPECT_EQ(DescribeItems(), "1 S1 1010, 9 S9 1010");
}

// The first value must match the text in IsOpt, and any other counts as the receiver. Both also
// end the test names, where letters, digits and underscores are allowed.
INSTANTIATE_TEST_SUITE_P(With, SurveyScreen, testing::Values("TotalStation", "Receiver"),
                         [](const auto& info) { return std::string(info.param); });

}  // namespace
