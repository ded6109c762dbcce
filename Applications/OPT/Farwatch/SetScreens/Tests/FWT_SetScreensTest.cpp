/*
 * Operates the set screens as a user would, with steps written as JSON, and checks titles, rows,
 * keys and messages. What was stored is read back through a new model, so these checks see the
 * database and not what an open editor still holds. The fixture supplies a station and three
 * points, and most tests start from a set with A and B.
 */
#include "FWT_MeasModel.h"
#include "FWT_MonitoringModel.h"
#include "FWT_PositionSetTable.h"
#include "GUI_BaseCtrl.h"
#include "ODM_DbOPTMeasurement.h"
#include "SDI_OPTMeasData.h"
#include "TST_FullCard.h"
#include "TST_Screen.h"

#include <numbers>

namespace {

using FWT::MonitoringSet;

// As TakeMessages returns them. NO_POINTS is the number that F1 uses in the table and in the
// editor; EXISTS and CHECK_INPUT stand for the editor's two host messages about the name.
constexpr unsigned NO_POINTS = 8006;
constexpr unsigned CHECK_SET = 9999;
constexpr unsigned EXISTS = 65;
constexpr unsigned CHECK_INPUT = 66;
constexpr unsigned NOT_STORED_YET = 20071;

/// The table of sets, in a job with the points A, B and C around the station S1.
class FarwatchSetScreens : public TST::ScreenTestC {
protected:
    FarwatchSetScreens()
    {
        m_world.PlaceStation(1000.0, 2000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        // A lies 50 m east of the station, B 50 m north and C 50 m west, so each can be recognised
        // by its coordinates.
        StorePlace("A", 1050.0, 2000.0);
        StorePlace("B", 1000.0, 2050.0);
        StorePlace("C", 950.0, 2000.0);
    }
    static void StorePlace(const StringC& id, double easting, double northing)
    {
        auto point = StorePoint(id, GetJob(), SDI::PositionC::CC_Control);
        SDI::PositionC position = point->GetPosition();
        // The northing comes first here, the other way round from this helper's own parameters.
        position.SetCoordinates({northing, easting, 101.5});
        point->SetPosition(position);
    }
    static void Open()
    {
        auto* const table = new FWT::MonitorigSetTableController;
        table->SetModel(new FWT::MonitoringModel);
        Run(table);
    }
    /// In the editor's tab of points, from the list.
    static void AddPoints(const char* marks)
    {
        // Keys count from 0, so "Key" 1 is F2. Tab 3 is the page of points, the last one in the
        // editor.
        Act(R"([["Tab", 3], ["Key", 1]])");
        Act(marks);
        Act(R"([["Key", 0]])");
    }
    /// Of a set with A and B, made on the screen.
    static void MakeSet(const std::string& name)
    {
        // The name goes into the JSON text as it is, so it must not contain quotes or backslashes.
        Act(R"([["Key", 1], ["Enter", 1, ")" + name + R"("]])");
        AddPoints(R"([["Mark", "#0", "A"], ["Mark", "#0", "B"]])");
        Act(R"([["Key", 0]])");
    }
    static std::shared_ptr<MonitoringSet> Load(const char* name)
    {
        // A fresh model, which can know nothing of changes that were never stored.
        FWT::MonitoringModel model;
        EXPECT_EQ(model.Load(name, model.GetAppId()), FWT::MonitoringModel::E_OK) << name;
        return std::dynamic_pointer_cast<MonitoringSet>(model.GetSet());
    }
};

TEST_F(FarwatchSetScreens, ASetIsMadeFromPointsOfTheJob)
{
    Open();
    EXPECT_EQ(GetKeys(), "New");
    ActRefused(R"([["Key", 0]])");  // a key of the keyboard is there all the same
    ActRefused(R"([["Key", 2]])");
    Act(R"([["Key", 1], ["Enter", 1, "Wall"], ["Toggle", 4], ["Enter", 5, "0:10:00"], ["Toggle", 6], ["Enter", 7, "100"]])");
    Act(R"([["Tab", 1], ["Toggle", 1], ["Toggle", 4], ["Enter", 5, "0.02"]])");
    // A is marked in the list, C by a tap on the place where it lies, so both ways of choosing are
    // covered.
    AddPoints(R"([["Mark", "#0", "A"], ["Tab", 1], ["Tap", "#0", 950.0, 2000.0]])");
    EXPECT_EQ(GetRows(), "A C");
    Act(R"([["Choose", "#0", "C"], ["Key", 2], ["Choose", 5, "Mini prism"], ["Key", 0]])");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetRows(), "Wall");
    EXPECT_EQ(GetKeys(), "Measure New Edit Delete");

    const auto set = Load("Wall");
    EXPECT_TRUE(set->GetSleepOn());
    // The "0:10:00" typed above is 10 times 60 seconds.
    EXPECT_EQ(set->GetSleepSeconds(), 600);
    // The 100 typed above is in gon: 400 make a full circle, so 100 are a quarter of it, or half
    // of pi.
    EXPECT_NEAR(set->GetAlignmentAz(), std::numbers::pi / 2.0, 1e-12);
    EXPECT_FALSE(set->GetUseTwoFaces());
    EXPECT_TRUE(set->GetUseBlander());
    EXPECT_FLOAT_EQ(set->GetBlander(), 0.02F);
    ASSERT_EQ(set->GetCollection()->Count(), 2);
    // A was not edited and has the round prism; the choice of the mini prism holds for C alone.
    EXPECT_EQ(set->GetCollection()->Find("A")->GetReflectorName(), "ROUND");
    EXPECT_EQ(set->GetCollection()->Find("C")->GetReflectorName(), "SMALL");
    EXPECT_EQ(set->GetCollection()->Find("C")->GetCoordinates().GetEasting(), 950.0);
}

TEST_F(FarwatchSetScreens, ASetThatCannotBeMeasuredIsRefused)
{
    struct CaseT {
        const char* m_szWhat;
        const char* m_szEdit;
        unsigned m_uMessage;
        int m_iTab;  ///< that comes to the front
    };
    // Each edit spoils one thing in a set that is otherwise valid. The tab is the one that the
    // refusal must bring to the front, whichever page the edit was made on.
    const CaseT cases[] = {
        {"tracking several points", R"([["Tab", 2], ["Choose", 1, 3]])", CHECK_SET, 2},
        {"moves with a master, and there is none", R"([["Tab", 1], ["Toggle", 3]])", CHECK_SET, 3},
        {"the name of another set", R"([["Enter", 1, "Other"]])", EXISTS, 0},
        {"the same in other letters", R"([["Enter", 1, "oTHER"]])", EXISTS, 0},
        {"no name", R"([["Enter", 1, ""]])", CHECK_INPUT, 0},
    };
    Open();
    MakeSet("Other");
    MakeSet("Wall");
    // Drops what making the two sets may have told, so the first case sees its own message alone.
    TakeMessages();
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szWhat);
        Act(R"([["Choose", "#0", "Wall"], ["Key", 2]])");
        Act(c.m_szEdit);
        // The answer has to be waiting before the key is pressed, since the message appears while
        // the key is handled.
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        Act(R"([["Key", 0]])");
        EXPECT_EQ(TakeMessages(), std::vector{c.m_uMessage});
        EXPECT_EQ(GetTitle(), "Edit set");
        EXPECT_TRUE(GetScreen()["tabs"][c.m_iTab]["active"]);
        // Yes gives up the spoiled inputs, so the next case starts from the same stored set.
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        Act(R"([["Escape"]])");
        TakeMessages();
        EXPECT_EQ(GetRows(), "Other Wall");
    }
    EXPECT_EQ(Load("Wall")->GetMeasureMode(), MonitoringSet::MM_Standard);

    // A new set without points: the editor looks for points before it checks the set, so tracking
    // is not what it complains about.
    Act(R"([["Key", 1], ["Tab", 2], ["Choose", 1, 3]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector{NO_POINTS}) << "one point can be tracked";
}

TEST_F(FarwatchSetScreens, APrismIsWatchedAlsoByWhoComesBackToChooseIt)
{
    Open();
    // Opens the selection before the point exists, as a surveyor would who then goes off to
    // measure it.
    Act(R"([["Key", 1], ["Tab", 3], ["Key", 1]])");
    SDI::OPTMeasDataC data;
    data.SetReflectorHeight(1.5F, 3);
    const auto measured = StorePoint("M1");
    ODM::DbOPTMeasurementC::Create(measured, data);
    Act(R"([["Escape"]])");
    // The second visit begins a minute after the measurement. The prism must be recognised all the
    // same, because the time that counts is when the page was made.
    m_clock.Pass(60'000);
    Act(R"([["Key", 1], ["Mark", "#0", "M1"], ["Key", 0], ["Key", 2]])");
    // The position shown is that of the prism, 1.5 m above the stored point.
    EXPECT_NEAR(std::stod(GetText(4)), measured->GetPosition().GetHeight() + 1.5, 1e-3);
}

TEST_F(FarwatchSetScreens, LeavingANewSetTakesBackThatOneAlone)
{
    Open();
    MakeSet("Wall");
    Act(R"([["Key", 1]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    // Changing pages writes the name into the new set, which is then called "Wall" like the stored
    // one. Taking it back by name could remove the wrong set.
    Act(R"([["Enter", 1, "Wall"], ["Tab", 1], ["Tab", 0], ["Escape"]])");
    EXPECT_EQ(GetRows(), "Wall");
    EXPECT_EQ(Load("Wall")->GetCollection()->Count(), 2);
}

TEST_F(FarwatchSetScreens, TrackingLeavesNoRoomForPausesAndTwoFaces)
{
    Open();
    MakeSet("Wall");
    // Switches the pause on first, then chooses tracking, so the pause has something to lose when
    // its page returns.
    Act(R"([["Key", 2], ["Toggle", 4], ["Tab", 2], ["Choose", 1, 3], ["Tab", 0]])");
    EXPECT_EQ(GetCtrl(4)["state"], int(GUI::CS_Disabled));
    EXPECT_EQ(GetText(5), "hidden");
    Act(R"([["Tab", 1]])");
    EXPECT_EQ(GetCtrl(1)["state"], int(GUI::CS_Disabled));
    EXPECT_FALSE(GetCtrl(1)["value"]);
    // With the standard mode back, the pause can be edited again.
    Act(R"([["Tab", 2], ["Choose", 1, 1], ["Tab", 0]])");
    EXPECT_EQ(GetCtrl(4)["state"], int(GUI::CS_ReadWrite));
}

TEST_F(FarwatchSetScreens, ARemovedPointIsNoMasterAnyMore)
{
    Open();
    MakeSet("Wall");
    // Makes the set move with a master and ticks A as that master in its own editor.
    Act(R"([["Key", 2], ["Tab", 1], ["Toggle", 3], ["Tab", 3], ["Choose", "#0", "A"], ["Key", 2], ["Toggle", 6]])");
    Act(R"([["Key", 3]])");  // the tick stays when the next one is shown
    // The first press closes the point's editor, the second one stores the set.
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(Load("Wall")->GetMasterReflects(), "A");

    Act(R"([["Key", 2], ["Tab", 3], ["Choose", "#0", "A"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetRows(), "B");
    // B is left but is no master, so the set is refused and the editor stays open.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Edit set");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    // Removes all the remaining points; the one question was answered in advance.
    Act(R"([["Key", 9]])");
    EXPECT_EQ(GetRows(), "");
    EXPECT_EQ(GetKeys(), "Store Add");
    ActRefused(R"([["Key", 2]])");
    // The set was not stored after the removal, yet the points are gone: they are removed in the
    // job at once.
    EXPECT_EQ(Load("Wall")->GetCollection()->Count(), 0);
}

TEST_F(FarwatchSetScreens, APointIsLookedForWhereTheSurveyorCorrectedIt)
{
    Open();
    MakeSet("Wall");
    // Moves A from easting 1050 to 1055, while B keeps its 1000 for comparison.
    Act(R"([["Key", 2], ["Tab", 3], ["Choose", "#0", "A"], ["Key", 2], ["Enter", 2, "1055"], ["Key", 0]])");
    Act(R"([["Key", 0]])");
    const auto set = Load("Wall");
    FWT::MeasModel run;
    run.SetPositionSet(set);
    EXPECT_EQ(run.GetTarget(*set->GetCollection()->Find("A")).GetEasting(), 1055.0);
    EXPECT_EQ(run.GetTarget(*set->GetCollection()->Find("B")).GetEasting(), 1000.0);
}

TEST_F(FarwatchSetScreens, AStoredPointStaysWhenItsSetIsLeft)
{
    Open();
    MakeSet("Wall");
    // The new name and the switch for the master belong to the set and are not stored here. What
    // follows changes points, which are.
    Act(R"([["Key", 2], ["Enter", 1, "Dam"], ["Tab", 1], ["Toggle", 3], ["Tab", 3], ["Choose", "#0", "A"], ["Key", 2]])");
    // "Key" 3 stores A with its prism and its tick and goes on to B, whose new easting is still
    // open.
    Act(R"([["Choose", 5, "Mini prism"], ["Toggle", 6], ["Key", 3], ["Enter", 2, "1000.018"]])");
    {
        // Storing fails as long as this object lives; the end of the block makes room again.
        const TST::FullCardC card(0);
        // Failure may bring more than one message, so all are answered instead of a fixed number.
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        Act(R"([["Key", 0]])");
        GUI::ScreenC::Instance()->SetAnswerAll(false);
        EXPECT_FALSE(TakeMessages().empty());
        EXPECT_EQ(GetTitle(), "Edit point") << "until the card has room";
    }
    // The same inputs once more, now with room on the card.
    Act(R"([["Key", 0]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Escape"]])");
    const auto set = Load("Wall");
    // The switch was given up with the editor, while the master, the prism and the corrected
    // easting, stored with their points, remain.
    EXPECT_FALSE(set->GetAsSolid());
    EXPECT_EQ(set->GetMasterReflects(), "A");
    EXPECT_EQ(set->GetCollection()->Find("A")->GetReflectorName(), "SMALL");
    EXPECT_NEAR(set->GetCollection()->Find("B")->GetCoordinates().GetEasting(), 1000.018, 1e-9);

    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 2], ["Tab", 3], ["Choose", "#0", "A"], ["Key", 3]])");
    // Leaves without storing the set; the removal must have cleared the master by itself.
    Act(R"([["Escape"]])");
    EXPECT_EQ(Load("Wall")->GetMasterReflects(), "") << "it was removed";
}

TEST_F(FarwatchSetScreens, WhoLeavesIsAskedOnlyWhenSomethingIsLost)
{
    struct CaseT {
        const char* m_szWhat;
        const char* m_szSteps;
        bool m_bAsked;
    };
    // A question is due when the set differs from the stored one at the end, not when something
    // was touched on the way. Hence the pairs in which a change is made and then undone, some of
    // them across a change of page.
    const CaseT cases[] = {
        {"a look at all pages", R"([["Key", 2], ["Tab", 1], ["Tab", 2], ["Tab", 3], ["Tab", 0]])", false},
        {"a name on a page that came back", R"([["Key", 2], ["Enter", 1, "Dam"], ["Tab", 1], ["Tab", 0]])", true},
        {"the old name again", R"([["Key", 2], ["Enter", 1, "Dam"], ["Tab", 1], ["Tab", 0], ["Enter", 1, "Wall"]])",
         false},
        {"a box with a line below", R"([["Key", 2], ["Toggle", 4]])", true},
        {"the same from another page", R"([["Key", 2], ["Toggle", 4], ["Tab", 1]])", true},
        {"the same and back", R"([["Key", 2], ["Toggle", 4], ["Tab", 3], ["Tab", 0], ["Toggle", 4], ["Tab", 1]])",
         false},
        {"a look at tracking",
         R"([["Key", 2], ["Tab", 2], ["Choose", 1, 3], ["Tab", 1], ["Tab", 2], ["Choose", 1, 1]])", false},
        {"a limit and the old one again",
         R"([["Key", 2], ["Tab", 1], ["Toggle", 4], ["Enter", 5, "0.03"], ["Tab", 2], ["Tab", 1], ["Enter", 5, "0.5"],
               ["Toggle", 4]])",
         false},
        {"another prism", R"([["Key", 2], ["Tab", 2], ["Choose", 2, 3], ["Tab", 0]])", true},
        {"the same and back", R"([["Key", 2], ["Tab", 2], ["Choose", 2, 3], ["Tab", 0], ["Tab", 2], ["Choose", 2, 1]])",
         false},
        {"a look at a point", R"([["Key", 2], ["Tab", 3], ["Key", 2]])", false},
        {"a height", R"([["Key", 2], ["Tab", 3], ["Key", 2], ["Enter", 4, "101"]])", true},
        {"a look at a new set", R"([["Key", 1], ["Tab", 1]])", false},
        {"the points of a new set", R"([["Key", 1], ["Tab", 3], ["Key", 1], ["Mark", "#0", "A"], ["Key", 0]])", true},
    };
    Open();
    MakeSet("Wall");
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szWhat);
        Act(c.m_szSteps);
        const std::string title = GetTitle();
        // Messages from the steps themselves must not count as questions about leaving.
        TakeMessages();
        if (c.m_bAsked) {
            // No has to keep the screen open; the Yes below then lets the same key through.
            GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
            ActRefused(R"([["Escape"]])");
            EXPECT_EQ(GetTitle(), title);
            GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        }
        Act(R"([["Escape"]])");
        EXPECT_NE(GetTitle(), title);
        // Two questions where something is lost, one answered with No and one with Yes; otherwise
        // none.
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>(c.m_bAsked ? 2 : 0, NOT_STORED_YET));
        // Some cases end in the editor of a point, with the set's editor still below it.
        if (GetRows() != "Wall") {
            Act(R"([["Escape"]])");
        }
        EXPECT_EQ(GetRows(), "Wall");
    }
    // This Yes is for the removal of the point, not for leaving.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 1], ["Tab", 3], ["Key", 1], ["Mark", "#0", "A"], ["Key", 0], ["Key", 3]])");
    TakeMessages();
    Act(R"([["Escape"]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>()) << "the point was removed again";
}

TEST_F(FarwatchSetScreens, OnlyTrackingThatIsStoredTakesThePauseAndTheOtherFace)
{
    Open();
    MakeSet("Wall");
    Act(R"([["Key", 2], ["Toggle", 4], ["Tab", 2], ["Choose", 1, 3], ["Tab", 0]])");
    // Tracking shows the pause as off, though it was switched on just before.
    EXPECT_FALSE(GetCtrl(4)["value"]);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Tab", 1], ["Tab", 2], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector{CHECK_SET}) << "there are two points";
    // Back in the standard mode the pause and the second face are still there: a mode that was
    // merely tried, or refused, must not cost them.
    Act(R"([["Choose", 1, 1], ["Key", 0]])");
    EXPECT_TRUE(Load("Wall")->GetSleepOn());
    EXPECT_TRUE(Load("Wall")->GetUseTwoFaces());

    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    // With A removed one point is left, so tracking can be stored, and now it does clear both.
    Act(R"([["Key", 2], ["Tab", 3], ["Choose", "#0", "A"], ["Key", 3], ["Tab", 2], ["Choose", 1, 3], ["Key", 0]])");
    EXPECT_FALSE(Load("Wall")->GetSleepOn());
    EXPECT_FALSE(Load("Wall")->GetUseTwoFaces());
}

TEST_F(FarwatchSetScreens, APointHasItsOwnDirectionUntilItIsSwitchedOff)
{
    Open();
    MakeSet("Wall");
    // Edits A and returns its direction as stored; the two presses at the end close the point's
    // editor and store the set.
    const auto setDirection = [](const char* edit) {
        Act(R"([["Key", 2], ["Tab", 3], ["Choose", "#0", "A"], ["Key", 2]])");
        Act(edit);
        Act(R"([["Key", 0]])");
        Act(R"([["Key", 0]])");
        return Load("Wall")->GetCollection()->Find("A")->m_alignmentAzimuth;
    };
    const FWT::AlignmentAzimuth north = setDirection(R"([["Toggle", 7], ["Enter", 8, "0"]])");
    // North is azimuth 0, so the value can't tell whether a direction is set; the separate flag
    // must.
    EXPECT_TRUE(north.IsActive());
    EXPECT_EQ(north.GetAzimuth(), 0.0);
    EXPECT_FALSE(setDirection(R"([["Toggle", 7]])").IsActive());
}

TEST_F(FarwatchSetScreens, ALookAtAnotherPageBringsNoKeys)
{
    MakeJob("Control");
    // A data job that is not the measurement job, without which F2 would skip the menu.
    Activate("Control", ABL::AppSystemInfoC::JM_DataJob);
    Open();
    Act(R"([["Key", 1], ["Tab", 3], ["Key", 1]])");
    const std::string keys = GetKeys();  // of the choice between the jobs
    EXPECT_EQ(keys.find("Add"), keys.npos) << keys;
    // Coming back activates the page again, which sets the keys anew; the menu is still in front,
    // so they must be the same.
    Act(R"([["Tab", 0], ["Tab", 3]])");
    EXPECT_EQ(GetKeys(), keys);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetKeys(), "Store Add");
}

TEST_F(FarwatchSetScreens, WhatWasTypedOutlastsAnApplicationOverIt)
{
    Open();
    Act(R"([["Key", 1], ["Enter", 1, "Wall"]])");
    auto* const over = Run(new GUI::ControllerC);
    // While the other controller is on top the page's controls are gone, so the text has to
    // survive elsewhere.
    EXPECT_EQ(GetText(1), "missing");
    over->Close(EC_KEY_ESC);
    // The page returns only when the pending events have been handled.
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_EQ(GetText(1), "Wall");

    AddPoints(R"([["Mark", "#0", "A"]])");
    Act(R"([["Key", 2], ["Enter", 2, "1055"]])");
    Run(new GUI::ControllerC)->Close(EC_KEY_ESC);
    OS::EventLoopC::Get().ProcessPending();
    // Three decimals where "1055" was typed: the input came back as a formatted value.
    EXPECT_EQ(GetText(2), "1055.000");
}

}  // namespace
