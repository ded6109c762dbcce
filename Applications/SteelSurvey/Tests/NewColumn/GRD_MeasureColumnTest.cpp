/*
 * Drives the measuring of columns through the screens of the application, on a simulated site, and
 * checks what is shown, what the model holds and what the job has stored. A menu, a task or the
 * case itself opens a measuring screen; Measure aims at a prism and presses the key, key 4
 * finishes, and a dialog then stores the centre under a name. Questions are answered ahead:
 * AnswerNext has to be called before the Act that raises the message. TakeMessages is called
 * before a checked step, so that what it returns afterwards belongs to that step alone.
 * Coordinates are in metres, and most columns are squares of 0.3 m.
 */
#include "ABL_CreateController.h"
#include "GRD_ColumnCentreMeasController.h"
#include "GRD_ColumnMeasMenuController.h"
#include "GRD_Controllers.h"
#include "GRD_SteelTest.h"
#include "GRD_SurveyHandler.h"
#include "GRD_Texts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "ODM_DbTechPointClassFilter.h"
#include "TPI_MeasData.h"

#include <filesystem>

namespace GRD {
namespace {

/// Corners of columns on the simulated site, measured through the menu.
class MeasureColumnTest : public SteelTest {
protected:
    // The designed centre C1 fits a square column with corners at 1012.0 and 1012.3 east and
    // 1016.0 and 1016.3 north, which is why these numbers return in the cases. Cases that need a
    // column without a design nearby go about 6 m east, to 1018.
    MeasureColumnTest()
    {
        AddPoint(GetDesign(), "C1", {1012.15, 1016.15, 100.0});
        // With no waiting times a measurement can be over within the key press itself, on which
        // AFieldThatWasMeasuredPassesItsTurnOn relies: it does not advance the clock.
        m_world.SetTimes(0.0, 0.0, 0.0);
        m_world.PlaceStation(1000.0, 1000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
    }

    // Run gets the bare pointer, as it gets released ones from the task cases, so callers use the
    // result but do not delete it. The model is set before the screen runs.
    MeasureMenuController* Open(bool fromTask)
    {
        auto* const menu = new MeasureMenuController(fromTask);
        menu->SetModel(&MakeModel());
        return ScreenTestC::Run(menu);
    }

    // Moves the one prism "P" to the place, so nothing of the previous corner is left to aim at.
    // Key 0 measures only while a measuring screen is in front; in the menu and in the store
    // dialog the same key confirms. The height is fixed at 100.0, and cases that need another one
    // place the prism themselves.
    void Measure(double east, double north)
    {
        m_world.PlacePrism("P", east, north, 100.0);
        m_world.AimAt("P");
        Act(R"([["Key", 0]])");
        m_clock.Pass(1000);
    }

    /// Two more corners, and why they give no centre.
    void FinishWithoutStation()
    {
        // Together with the corner that the caller has measured these make three, which would be
        // enough for a centre if they had coordinates. Emptying the messages before key 4 leaves
        // only the reason for the refusal to compare.
        Measure(1012.0, 1016.0);
        Measure(1012.3, 1016.0);
        TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        Act(R"([["Key", 4]])");
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>{M_GRD_ERR_NO_STATION});
    }

    /// Without the station.
    static int CountMeasured()
    {
        // Counts by coordinate class, so points of the job that were not measured stay out. The
        // columns that StoreColumn prepares do not count either: TakesBackItsOwnPointsAlone finds
        // 2 with one of them in the job.
        const ODM::DbTechPointClassFilterC measured(SDI::PositionC::CCF_Measured);
        return ODM::DbTechnicalPointExtentC(GetJob()).Count(&measured);
    }

    // The cast is unchecked and holds as long as the screens run with a model from MakeModel.
    const AppModel& GetAppModel() const { return static_cast<const AppModel&>(*m_model.GetModel()); }
    // The const_cast is there because GetMeasuredColumns is not const. at(0) throws when no column
    // is stored, which ends the case instead of reading past the list.
    ColumnPtrT GetColumn() const { return const_cast<AppModel&>(GetAppModel()).GetMeasuredColumns().at(0); }
};

// Follows one column from the menu to the database: entry refused, four corners, name, centre,
// design found, and the entry open at last.
TEST_F(MeasureColumnTest, StoresTheCentreOfFourCorners)
{
    const MeasureMenuController& menu = *Open(false);
    // Entry 4 continues a stored column, and there is none yet. Entry 1 starts one by its corners,
    // 2 by its flanges, and 3 measures a single point for a task.
    ActRefused(R"([["Toggle", 4]])");
    Act(R"([["Toggle", 1], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Measure the corners");
    const int before = CountMeasured();
    // The corners come as NE, SW, SE and NW, so the centre can't depend on walking around the
    // column in order. Three of them still leave the Measure key there; the fourth takes it away.
    Measure(1012.3, 1016.3);
    Measure(1012.0, 1016.0);
    Measure(1012.3, 1016.0);
    EXPECT_EQ(GetKeys(), "Measure Distance Store Finish View");
    Measure(1012.0, 1016.3);
    EXPECT_EQ(GetKeys(), "Finish View");
    // The key press itself is not refused, it just has no effect, so the count is what proves it.
    Measure(1012.0, 1016.3);
    EXPECT_EQ(CountMeasured(), before + 4) << "no fifth corner";
    Act(R"([["Tab", 1]])");
    EXPECT_EQ(GetText(ColumnCentreMeasController::CT_Counter), "4");

    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetTitle(), "Store the column");
    // The corners took the ids 1 to 4, so the first column is offered 5.
    EXPECT_EQ(GetText(5480), "5") << "and not the next one of the station";
    Act(R"([["Enter", 5480, "M1"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Girderon");
    EXPECT_EQ(menu.GetColumn()->GetName(), StringC("M1"));
    // Half a millimetre is allowed here, because the place comes from simulated angles and
    // distances and not from typed coordinates.
    EXPECT_NEAR(GetColumn()->GetCenter().GetX(), 1012.15, 5e-4);
    EXPECT_NEAR(GetColumn()->GetCenter().GetY(), 1016.15, 5e-4);
    EXPECT_EQ(GetColumn()->GetCenterDesign()->GetName(), StringC("C1"));
    EXPECT_EQ(AppDbResults().LoadColumns().size(), 1U);
    EXPECT_EQ(GetColumn()->GetCenterMeasured()->GetPosition().GetQuality().GetFlags(), 0U) << "nobody knows it";
    // The entry that was refused at the start is open now that a column is stored.
    Act(R"([["Toggle", 4]])");
}

/// Bolts stand nearer to the corners than the designed centre.
TEST_F(MeasureColumnTest, TwoCornersAreEnoughBesideBolts)
{
    AddPoint(GetDesign(), "West bolt", {1011.95, 1016.15, 100.0});
    AddPoint(GetDesign(), "East bolt", {1012.35, 1016.15, 100.0});
    // The corners at 1012.0, 1016.0 and 1012.3, 1016.3 have their middle on C1. Those of the west
    // face have it at 1012.0, 1016.15, and a square column could then have its centre at 1012.15
    // or 1011.85. The bolts are 0.158 m from the nearest measured corners and C1 is 0.212 m away,
    // so the design nearest to a corner would be the wrong one.
    for (const auto& [name, secondEast] : {std::pair("Opposite", 1012.3), {"Face", 1012.0}}) {
        SCOPED_TRACE(name);
        Open(false);
        Act(R"([["Toggle", 1], ["Key", 0]])");
        Measure(1012.0, 1016.0);
        Measure(secondEast, 1016.3);
        // Comparing doubles with == is sound here, since both sides are the same literal and
        // nothing was computed.
        if (secondEast == 1012.0) {
            GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // the column is square
        }
        Act(R"([["Key", 4], ["Enter", 5480, ")" + std::string(name) + R"("], ["Key", 0]])");
        // Both rounds leave their column in the job, so the new one is the last.
        const ColumnPtrT column = MakeModel().GetMeasuredColumns().back();
        EXPECT_NEAR(GetPlace(column->GetCenterMeasured()).Distance2DTo({1012.15, 1016.15}), 0.0, 5e-4);
        EXPECT_EQ(column->GetCenterDesign()->GetName(), StringC("C1"));
        End();
    }
}

/// Of a column 300 mm wide and 150 mm deep the side that is in sight gives a centre 75 mm off.
TEST_F(MeasureColumnTest, AsksWhatTwoCornersAre)
{
    // "opposite" has its middle 10 mm from C1 and asks nothing. "the wide side" has it 70 mm away,
    // while a square column behind that face would be 80 mm off, so it passes for a diagonal. For
    // "the narrow side" it is 150 mm against 75, and for the post 24 mm against less than 1, so
    // both pass for a face. In the last case C1 is some 6 m away and tells nothing.
    const struct {
        const char* m_szName;
        Point m_first;
        Point m_second;
        std::vector<unsigned> m_questions;
    } cases[] = {
        {"opposite", {1012.01, 1016.075}, {1012.31, 1016.225}, {}},
        {"the wide side", {1012.0, 1016.08}, {1012.3, 1016.08}, {M_GRD_TWO_OPPOSITE}},
        {"the narrow side", {1012.0, 1016.075}, {1012.0, 1016.225}, {M_GRD_TWO_OF_FACE}},
        {"the side of a post", {1012.126, 1016.126}, {1012.126, 1016.175}, {M_GRD_TWO_OF_FACE}},
        {"no design near it", {1018.0, 1016.0}, {1018.3, 1016.3}, {M_GRD_TWO_OPPOSITE}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.m_szName);
        Open(false);
        Act(R"([["Toggle", 1], ["Key", 0]])");
        Measure(each.m_first.GetX(), each.m_first.GetY());
        Measure(each.m_second.GetX(), each.m_second.GetY());
        TakeMessages();
        // An answer is queued only where a question is due, and No leads back to the corners; with
        // Yes the wrong centre would go on to the store dialog.
        if (!each.m_questions.empty()) {
            GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
        }
        Act(R"([["Key", 4]])");
        EXPECT_EQ(TakeMessages(), each.m_questions);
        EXPECT_EQ(GetTitle(), each.m_questions.empty() ? "Store the column" : "Measure the corners");
        End();
    }
}

/// The bolt nearest to the centre isn't that of the last corner, and between two corners it would decide otherwise.
TEST_F(MeasureColumnTest, BoltsAloneLeaveAStoredCentreAlone)
{
    // Taken as one face, the two corners would put a centre at 1018.305, 1015.995, just 64 mm from
    // the bolt SE. Their true middle, 1018.155, 1016.145, has no bolt within 0.27 m, so choosing
    // by the nearest design would move it.
    for (const auto& [name, east, north] : {std::tuple("SW", 1017.95, 1015.95),
                                            {"SE", 1018.35, 1015.95},
                                            {"NE", 1018.35, 1016.35},
                                            {"NW", 1017.95, 1016.35}}) {
        AddPoint(GetDesign(), name, {east, north, 100.0});
    }
    Open(false);
    Act(R"([["Toggle", 1], ["Key", 0]])");
    Measure(1018.005, 1015.995);
    Measure(1018.305, 1016.295);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // opposite ones
    Act(R"([["Key", 4], ["Key", 0]])");
    // Checked twice: in the model that the screens have used, and in one made afresh, where the
    // answer to the question is not at hand and the bolts could decide again.
    EXPECT_NEAR(GetColumn()->GetCenter().Distance2DTo({1018.155, 1016.145}), 0.0, 5e-4);
    EXPECT_NEAR(MakeModel().GetMeasuredColumns()[0]->GetCenter().Distance2DTo({1018.155, 1016.145}), 0.0, 5e-4);
}

/// It was on the next column, whose design would put the centre on the wrong side of the face.
TEST_F(MeasureColumnTest, ACornerThatWasTakenBackDecidesNothing)
{
    AddPoint(GetDesign(), "C2", {1018.15, 1016.15, 100.0});
    Open(false);
    Act(R"([["Toggle", 1], ["Key", 0]])");
    // The east face allows a centre at 1012.15 or at 1012.45. C2, at 1018.15, is nearer to the
    // second, so if the corner taken back still chose the design, the centre would land 0.3 m off.
    Measure(1012.3, 1016.3);
    Measure(1012.3, 1016.0);
    Measure(1018.0, 1016.3);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    // Escape counts as refused because the screen stays: it took back one point instead of
    // leaving.
    ActRefused(R"([["Escape"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // one face of a square column
    Act(R"([["Key", 4], ["Key", 0]])");
    EXPECT_NEAR(GetColumn()->GetCenter().Distance2DTo({1012.15, 1016.15}), 0.0, 5e-4);
}

/// A few millimetres off, the column has a corner nearer to its design than the centre is.
TEST_F(MeasureColumnTest, OppositeCornersAreEnoughBesideDesignedOnes)
{
    AddPoint(GetDesign(), "SW", {1012.0, 1016.0, 100.0});
    AddPoint(GetDesign(), "SE", {1012.3, 1016.0, 100.0});
    AddPoint(GetDesign(), "NE", {1012.3, 1016.3, 100.0});
    AddPoint(GetDesign(), "NW", {1012.0, 1016.3, 100.0});
    Open(false);
    Act(R"([["Toggle", 1], ["Key", 0]])");
    // The middle is 1012.153, 1016.15, which is 3 mm from C1. Read as one face, the same two
    // corners give 1012.3, 1016.0, exactly on the designed SE. No answer is queued, since the
    // diagonal has to be accepted without a question.
    Measure(1012.003, 1016.003);
    Measure(1012.303, 1016.297);
    Act(R"([["Key", 4], ["Key", 0]])");
    EXPECT_NEAR(GetColumn()->GetCenter().Distance2DTo({1012.153, 1016.15}), 0.0, 5e-4);
    EXPECT_EQ(GetColumn()->GetCenterDesign()->GetName(), StringC("C1"));
}

// Ids are counted within the points of this application, so the item I2 of another one must not
// turn the first corner into I3.
TEST_F(MeasureColumnTest, CornersHaveNumbersOfTheirOwn)
{
    // The item is given a measured class and a foreign application, so that only the application
    // can keep it out of the numbering.
    const auto item = AddPoint(GetJob(), "I2", {1030.0, 1040.0, 100.0});
    item->SetCoordinateClass(SDI::PositionC::CC_Measured);
    constexpr int anotherApplication = 15005;
    item->SetApplication(*ODM::DbApplicationC::Create(GetJob(), "Items", 2, anotherApplication));
    Open(false);
    Act(R"([["Toggle", 1], ["Key", 0]])");
    Act(R"([["Tab", 1]])");
    EXPECT_EQ(GetText(5480), "1");
    Measure(1012.0, 1016.0);
    EXPECT_EQ(GetText(5480), "2");
}

/// A corner stands some way beside the centre.
TEST_F(MeasureColumnTest, AsksWhetherOnePointIsTheCentre)
{
    StoreColumn("M1", 1012.15, 1016.15);
    AddPoint(GetJob(), "PILLAR7", {1000.0, 1000.0, 100.0});
    Open(false);
    Act(R"([["Toggle", 1], ["Key", 0]])");
    Measure(1018.3, 1016.3);
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Act(R"([["Key", 4]])");
    // No keeps the surveyor at the corners and Yes takes the point as the centre, so the same key
    // is pressed twice with different answers.
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{M_GRD_ONE_POINT});
    EXPECT_EQ(GetTitle(), "Measure the corners");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetTitle(), "Store the column");
    // The name goes on from the stored column M1 and not from PILLAR7, which is an ordinary point
    // of the job.
    EXPECT_EQ(GetText(5480), "M2");
}

/// Further points would not help.
TEST_F(MeasureColumnTest, SaysThatTheStationWasMissing)
{
    // The station is gone before the screen opens, so none of the three corners has coordinates.
    m_world.SetUpStation("");
    Open(false);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // measure all the same
    Act(R"([["Toggle", 1], ["Key", 0]])");
    Measure(1012.3, 1016.3);
    FinishWithoutStation();
}

/// The one corner that has a place would pass for the centre.
TEST_F(MeasureColumnTest, SaysThatTheStationWentInTheMiddle)
{
    Open(false);
    Act(R"([["Toggle", 1], ["Key", 0]])");
    Measure(1012.3, 1016.3);
    // The first corner keeps its coordinates and the next two get none. The message has to name
    // the station and not ask whether a single point is the centre.
    m_world.SetUpStation("");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // measure all the same
    FinishWithoutStation();
}

/// Leaving takes back one point after the other, never without asking, and none that was there before.
TEST_F(MeasureColumnTest, TakesBackItsOwnPointsAlone)
{
    StoreColumn("M1", 1012.15, 1016.15);
    const int before = CountPoints();
    Open(false);
    // The stored column has its four corners, so measuring isn't offered. Nothing was added during
    // this visit, and Escape leaves at once without a question.
    Act(R"([["Toggle", 4], ["Key", 0]])");
    EXPECT_EQ(GetKeys(), "Finish View");
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Girderon");
    EXPECT_EQ(CountPoints(), before);

    Act(R"([["Toggle", 1], ["Key", 0]])");
    Measure(1018.0, 1016.0);
    Measure(1018.3, 1016.0);
    EXPECT_EQ(CountMeasured(), 2);
    std::string reason;
    // No keeps the point and the screen.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    ActRefused(R"([["Escape"]])");
    EXPECT_EQ(CountMeasured(), 2);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    // Called directly and not through ActRefused, because the reason is wanted. The last point
    // goes first, so 2 is deleted before 1.
    EXPECT_FALSE(GUI::ScreenC::Instance()->Act(R"([["Escape"]])", reason));
    EXPECT_EQ(reason, "Point 2 is deleted.");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    ActRefused(R"([["Escape"]])");
    EXPECT_EQ(CountMeasured(), 0);
    // Nothing of its own is left, so this Escape asks nothing and leaves.
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Girderon");
}

/// To choose another job the surveyor has to leave the screen.
TEST_F(MeasureColumnTest, LetsGoWhileTheCardIsOut)
{
    Open(false);
    Act(R"([["Toggle", 1], ["Key", 0]])");
    Measure(1012.0, 1016.0);
    const std::filesystem::path job = GetJob()->GetPath().ToUtf8();
    // The new name lies in the same folder, because a rename can't be relied on to cross file
    // systems.
    const std::filesystem::path away = job.string() + ".away";
    std::filesystem::rename(job, away);
    // Yes is for the question about deleting. SetAnswerAll covers the messages that may follow
    // while the job can't be reached, and it has to be switched off again for what comes after.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Escape"]])");
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    // The job must be back before CountMeasured reads it. The corner is still there, as it could
    // not be deleted.
    std::filesystem::rename(away, job);
    EXPECT_EQ(GetTitle(), "Girderon");
    EXPECT_EQ(CountMeasured(), 1);
}

// A corner belongs to the job, so it has to be stored even when the design can't be read at that
// moment.
TEST_F(MeasureColumnTest, StoresWhileTheCardWithTheDesignIsOut)
{
    Open(false);
    Act(R"([["Toggle", 1], ["Key", 0]])");
    const std::filesystem::path design = GetDesign()->GetPath().ToUtf8();
    const std::filesystem::path away = design.string() + ".away";
    std::filesystem::rename(design, away);
    Measure(1012.0, 1016.0);
    // The design returns between the two corners, so the second is measured under normal
    // conditions and has to join the first in the same column.
    std::filesystem::rename(away, design);
    Measure(1012.3, 1016.0);
    Act(R"([["Tab", 1]])");
    EXPECT_EQ(GetText(ColumnCentreMeasController::CT_Counter), "2");
    EXPECT_EQ(CountMeasured(), 2);
}

/// The second corner was measured twice: its number is given to the right place.
TEST_F(MeasureColumnTest, ACornerMeasuredUnderItsIdAgainIsCorrected)
{
    Open(false);
    Act(R"([["Toggle", 1], ["Key", 0]])");
    Measure(1012.0, 1016.0);
    Measure(1012.3, 1016.0);
    Measure(1012.3, 1016.0);
    // Point 3 repeated the place of point 2. Entering its id moves it to 1012.3, 1016.3, so the
    // counter stays at 3 and one more corner can follow. A mean with its first place would leave
    // it at 1016.15 north.
    Act(R"([["Tab", 1], ["Enter", 5480, "3"]])");
    Measure(1012.3, 1016.3);
    EXPECT_EQ(GetText(ColumnCentreMeasController::CT_Counter), "3");
    EXPECT_EQ(CountMeasured(), 3);
    Measure(1012.0, 1016.3);
    Act(R"([["Key", 4], ["Enter", 5480, "M1"], ["Key", 0]])");
    EXPECT_NEAR(GetColumn()->GetCenter().GetX(), 1012.15, 5e-4);
    EXPECT_NEAR(GetColumn()->GetCenter().GetY(), 1016.15, 5e-4);
}

/// One corner deleted on the map and measured again moves the centre of the same column.
TEST_F(MeasureColumnTest, MeasuresAColumnOnceMore)
{
    const ColumnPtrT stored = StoreColumn("M1", 1012.15, 1016.15);
    // Other points and programs may refer to the record of the centre, so measuring again has to
    // update it and not replace it. Its id and time are kept here for the comparison at the end.
    const unsigned center = stored->GetCenterMeasured().GetUniqueId();
    const double firstTime = stored->GetCenterMeasured()->GetTimeStamp();
    auto* const screen = new ColumnCentreMeasController(MakeModel().GetMeasuredColumns()[0]);
    screen->SetModel(m_model.GetModel());
    Run(screen);
    // A reference on purpose: the list shrinks with each deletion, and corners[0] is then the next
    // one.
    const auto& corners = screen->GetColumn()->GetCorners()->GetDbPoints();
    for (int i = 0; i < 4; ++i) {
        const unsigned corner = corners[0].GetUniqueId();
        EXPECT_TRUE(screen->GetGsv()->Tap({GetJob(), GSV::OT_Point, corner}));
        // The command acts only on a column of its own type, so the one for flanges stays
        // unavailable although a point is selected.
        DeleteCommand flange(*screen, Column::MT_Flanges);
        flange.SetGsvCtrl(screen->GetGsv());
        EXPECT_FALSE(flange.CanExecute());
        DeleteCommand command(*screen, Column::MT_Corners);
        command.SetGsvCtrl(screen->GetGsv());
        ASSERT_TRUE(command.CanExecute());
        // With No the corner stays and Execute tells so; the same command can then run again.
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
        EXPECT_FALSE(command.Execute());
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        EXPECT_TRUE(command.Execute());
    }
    EXPECT_EQ(screen->GetColumn()->GetPointCount(), 0);
    // Finishing without a corner must leave the screen open for the three that follow.
    Act(R"([["Key", 4]])");
    // Three corners give the middle of the two that are opposite: 1012.01 and 1012.31 make
    // 1012.16. The mean of the three would be 1012.21.
    for (const auto& [x, y] : {std::pair(1012.01, 1016.0), {1012.31, 1016.0}, {1012.31, 1016.3}}) {
        Measure(x, y);
    }
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetTitle(), "Store the column");
    Act(R"([["Key", 0]])");
    const ColumnVecT columns = AppDbResults().LoadColumns();
    ASSERT_EQ(columns.size(), 1U);
    EXPECT_EQ(columns[0]->GetPointCount(), 3);
    EXPECT_EQ(columns[0]->GetCenterMeasured().GetUniqueId(), center);
    EXPECT_NEAR(GetPlace(columns[0]->GetCenterMeasured()).GetX(), 1012.16, 5e-4);
    EXPECT_GT(columns[0]->GetCenterMeasured()->GetTimeStamp(), firstTime);
}

/// Opposite corners from before and after would give the middle of both places, to the millimetre.
TEST_F(MeasureColumnTest, AsksBeforeItMixesTwoPlacesOrTwoColumns)
{
    Open(false);
    Act(R"([["Toggle", 1], ["Key", 0]])");
    // The centre of these two is 1012.17. The first round below measures the same column 20 mm
    // further west, the second one 6 m away, and each has its own question.
    Measure(1012.02, 1016.0);
    Measure(1012.32, 1016.3);
    Act(R"([["Key", 4], ["Enter", 5480, "M1"], ["Key", 0]])");
    for (const auto& [question, east] : {std::pair(M_GRD_SAME_PLACE, 1012.0), {M_GRD_FAR_APART, 1018.0}}) {
        Act(R"([["Toggle", 4], ["Key", 0]])");
        Measure(east, 1016.0);
        Measure(east + 0.3, 1016.3);
        TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
        Act(R"([["Key", 4]])");
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>{static_cast<unsigned>(question)});
        // After No the stored centre has not moved, although the new corners are in the job until
        // the next steps.
        EXPECT_NEAR(GetPlace(GetColumn()->GetCenterMeasured()).GetX(), 1012.17, 5e-4);
        // Two Escapes take back the two corners of this round, and the third leaves. The column is
        // then as it was, which the next round needs.
        for (int i = 0; i < 2; ++i) {
            GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
            ActRefused(R"([["Escape"]])");
        }
        Act(R"([["Escape"]])");
    }
}

/// Its corners lie above those of the base, and the finger takes either.
TEST_F(MeasureColumnTest, DeletesTheCornerOfItsOwnStorey)
{
    // A copy, as the points are still needed after further columns were stored and a corner was
    // deleted.
    const auto base = StoreColumn("M1", 1012.15, 1016.15)->GetCorners()->GetDbPoints();
    StoreColumn("M1 top", 1012.155, 1016.147, 104.0);
    // The top is 5 mm east and 3 mm south of the base, so on the map the corners nearly coincide.
    // The tap hits the base while the screen has the top, and the command must choose the corner
    // from its own column.
    auto* const screen = new ColumnCentreMeasController(MakeModel().GetMeasuredColumns()[1]);
    screen->SetModel(m_model.GetModel());
    Run(screen);
    EXPECT_TRUE(screen->GetGsv()->Tap({GetJob(), GSV::OT_Point, base[2].GetUniqueId()}));
    DeleteCommand command(*screen, Column::MT_Corners);
    command.SetGsvCtrl(screen->GetGsv());
    ASSERT_TRUE(command.CanExecute());
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    EXPECT_TRUE(command.Execute());
    EXPECT_TRUE(base[2]->IsInDB());
    EXPECT_EQ(AppDbResults().LoadColumns()[1]->GetPointCount(), 3);
}

/// Leaving after the centre was stored must not take away the corner that it was computed from.
TEST_F(MeasureColumnTest, KeepsTheCornersOfAStoredCentre)
{
    StoreColumn("M1", 1012.15, 1016.15);
    auto* const screen = new ColumnCentreMeasController(MakeModel().GetMeasuredColumns()[0]);
    screen->SetModel(m_model.GetModel());
    Run(screen);
    EXPECT_TRUE(screen->DeletePoint(screen->GetColumn()->GetCorners()->GetDbPoints()[0].GetUniqueId()));
    Measure(1012.01, 1016.3);
    // Key 4 opens the store dialog and Escape returns from it. The next Escape has no answer
    // queued: the new corner now belongs to the stored centre and isn't offered for deletion.
    Act(R"([["Key", 4], ["Escape"]])");
    EXPECT_EQ(GetTitle(), "Measure the corners");
    Act(R"([["Escape"]])");
    const ColumnVecT columns = AppDbResults().LoadColumns();
    ASSERT_EQ(columns.size(), 1U);
    EXPECT_EQ(columns[0]->GetPointCount(), 4);
}

/// A bolt stands nearer to the last corner, and where two corners alone could have their centre.
TEST_F(MeasureColumnTest, AStoredColumnKeepsItsDesign)
{
    AddPoint(GetDesign(), "Bolt", {1012.33, 1016.15, 100.0});
    // The centre is 40 mm from C1 and 140 mm from the bolt. The corner measured below, at 1012.34,
    // 1016.3, is 0.15 m from the bolt but 0.24 m from C1, so a search from the last corner would
    // change the design.
    StoreColumn("M1", 1012.19, 1016.15);
    auto* const screen = new ColumnCentreMeasController(MakeModel().GetMeasuredColumns()[0]);
    screen->SetModel(m_model.GetModel());
    Run(screen);
    // Copied, because the column's own list changes when a corner is deleted, and points 0 and 3
    // are still needed below.
    const auto corners = screen->GetColumn()->GetCorners()->GetDbPoints();
    EXPECT_TRUE(screen->DeletePoint(corners[2].GetUniqueId()));
    Measure(1012.34, 1016.3);
    Act(R"([["Key", 4], ["Escape"], ["Escape"]])");
    EXPECT_EQ(GetColumn()->GetCenterDesign()->GetName(), StringC("C1")) << "left without another look";
    corners[0]->Delete();
    corners[3]->Delete();
    EXPECT_EQ(MakeModel().GetMeasuredColumns()[0]->GetCenterDesign()->GetName(), StringC("C1")) << "one face is left";
}

/// Whoever reads the job later computes the centre from the corners that it has.
TEST_F(MeasureColumnTest, AColumnThatLosesACornerHasOneCentre)
{
    const auto corners = StoreColumn("M1", 1012.15, 1016.15)->GetCorners()->GetDbPoints();
    // In a true rectangle three corners give the same centre as four. Moving one by 0.11 m makes a
    // lost corner visible in the result.
    SDI::PositionC position = corners[1]->GetPosition();
    position.SetEasting(position.GetEasting() + 0.11);
    corners[1]->SetPosition(position);
    // Looking comes first, since the deletion can't be undone for a second round.
    for (const bool loses : {false, true}) {
        auto* const screen = new ColumnCentreMeasController(MakeModel().GetMeasuredColumns()[0]);
        screen->SetModel(m_model.GetModel());
        Run(screen);
        const Point before = GetPlace(screen->GetColumn()->GetCenterMeasured());
        if (loses) {
            EXPECT_TRUE(screen->DeletePoint(corners[0].GetUniqueId()));
        }
        Act(R"([["Escape"]])");
        const ColumnPtrT column = AppDbResults().LoadColumns().at(0);
        const Point stored = GetPlace(column->GetCenterMeasured());
        // Computes the centre from the corners that were loaded, as a later reader would, and it
        // has to agree with the stored one.
        column->Calculate();
        EXPECT_EQ(stored.Distance2DTo(before) > 0.005, loses) << "who only looks changes nothing";
        EXPECT_LT(stored.Distance2DTo(column->GetCenter()), 1e-6);
    }
}

// Two corners of one face or a single one can't give the centre of the column back, so the stored
// one has to stay, here and when read from the database.
TEST_F(MeasureColumnTest, KeepsTheCentreWhenItsCornersAreDeleted)
{
    StoreColumn("M1", 1018.15, 1016.15);
    // The column is far from C1, so no design can help to find the centre. A single corner taken
    // for it would be 0.15 m off in each direction.
    const MeasureMenuController& menu = *Open(false);
    Act(R"([["Toggle", 4]])");
    for (const int left : {2, 1, 0}) {
        SCOPED_TRACE(left);
        Act(R"([["Key", 0]])");
        // The cast to a reference throws if the menu has another screen there, so a wrong one
        // can't go unnoticed.
        auto& screen =
            dynamic_cast<ColumnCentreMeasController&>(*menu.GetController(MeasureMenuController::CTL_Measure));
        while (screen.GetColumn()->GetPointCount() > left) {
            // Fetched anew in each round, because the list changes with the deletion.
            const auto& corners = screen.GetColumn()->GetCorners()->GetDbPoints();
            const auto& corner = corners.size() == 4 ? corners.front() : corners.back();  // leaves two of one face
            ASSERT_TRUE(screen.DeletePoint(corner.GetUniqueId()));
        }
        Act(R"([["Escape"]])");
        EXPECT_NEAR(GetColumn()->GetCenter().GetX(), 1018.15, 1e-6);
        // Loads the columns into the same model again, so the second check is on what was stored
        // and not on what was kept in memory.
        const_cast<AppModel&>(GetAppModel()).LoadColsMeasured();
        EXPECT_NEAR(GetColumn()->GetCenter().GetX(), 1018.15, 1e-6) << "read again";
    }
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Measure the corners");
    // Without corners there is nothing to finish, so Finish is gone and Measure is back.
    EXPECT_EQ(GetKeys(), "Measure Distance Store View");
}

// Three points in one line have no right angle among them, so no two can be taken as opposite
// corners.
TEST_F(MeasureColumnTest, StaysWhenTheCornersGiveNoCentre)
{
    Open(false);
    Act(R"([["Toggle", 1], ["Key", 0]])");
    for (const double east : {1012.0, 1012.2, 1012.4}) {
        Measure(east, 1016.0);
    }
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 4]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{136U});
    EXPECT_EQ(GetTitle(), "Measure the corners");
}

/// Opened from a task, one measuring step is all, and the task has the column that was measured.
TEST_F(MeasureColumnTest, GivesATaskWhatItHasMeasured)
{
    StoreColumn("M1", 1012.15, 1016.15);
    // The model has to be set before release(), which hands the task over to Run.
    auto task = CreateTaskController(CTL_ColumnSpacing, nullptr);
    task->SetModel(&MakeModel());
    Run(task.release());
    // With a single column in the job both fields start with it.
    EXPECT_EQ(GetText(7) + GetText(8), "M1M1");
    Act(R"([["Focus", 8], ["Key", 4], ["Toggle", 2], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Measure the flanges");
    Measure(1018.0, 1016.15);
    Measure(1018.3, 1016.15);
    // Two flanges are enough, and the Measure key goes after the second, as it does after the
    // fourth corner.
    EXPECT_EQ(GetKeys(), "Finish View");
    Act(R"([["Key", 4], ["Enter", 5480, "M2"], ["Key", 0]])");
    // The menu is skipped on the way back, and only the field that had the focus has changed.
    EXPECT_EQ(GetTitle(), "Choose columns");
    EXPECT_EQ(GetText(7) + GetText(8), "M1M2");
    Act(R"([["Key", 4], ["Escape"]])");
    EXPECT_EQ(GetTitle(), "Choose columns");
}

/// Nobody is led to measure what the task can't use.
TEST_F(MeasureColumnTest, WhatATaskLetsMeasureIsChosenThere)
{
    constexpr struct {
        int m_iTask;
        bool m_bPoints;
    } cases[] = {{CTL_ColumnPositionAtBase, false},       {CTL_ColumnSpacing, false},
                 {CTL_ColumnAlignmentGenerally, false},   {CTL_ColumnAlignmentPerimeter, true},
                 {CTL_ColumnInclinationGenerallyE, true}, {CTL_DistToPlane, true}};
    // Each round moves one metre east and takes a new name, because the columns of the earlier
    // rounds stay in the job.
    int number = 0;
    for (const auto& [id, hasPoints] : cases) {
        SCOPED_TRACE(id);
        auto task = CreateTaskController(id, nullptr);
        task->SetModel(&MakeModel());
        Run(task.release());
        const std::string name = "M" + std::to_string(++number);
        Act(R"([["Focus", 7], ["Key", 4], ["Toggle", 2], ["Key", 0]])");
        Measure(1018.0 + number, 1016.15);
        Measure(1018.3 + number, 1016.15);
        Act(R"([["Key", 4], ["Enter", 5480, ")" + name + R"("], ["Key", 0]])");
        EXPECT_EQ(GetText(7), name);

        Act(R"([["Focus", 7], ["Key", 4]])");
        if (!hasPoints) {
            // Tasks that compare columns refuse the entry for a single point, so there is nothing
            // more to measure for them.
            ActRefused(R"([["Toggle", 3]])");
            continue;
        }
        Act(R"([["Toggle", 3], ["Key", 0]])");
        // Read before measuring: afterwards the screen has closed and the field of the task has to
        // show this id.
        const std::string point = GetText(5480);
        Measure(1012.0 + number, 1016.0);
        EXPECT_EQ(GetText(7), point);
    }
}

// Without a station the point is stored but has no coordinates. The task keeps its choice, #C1,
// and tells why point 1 was not taken.
TEST_F(MeasureColumnTest, APointWithoutAPlaceIsNotTakenForTheOneChosen)
{
    m_world.SetUpStation("");
    auto task = CreateTaskController(CTL_ColumnInclinationGenerallyE, nullptr);
    task->SetModel(&MakeModel());
    Run(task.release());
    Act(R"([["Key", 4], ["Toggle", 3], ["Key", 0]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Measure(1012.0, 1016.0);
    EXPECT_EQ(GetText(7), "#C1");
    EXPECT_NE(GetScreen()["info"].get<std::string>().find("1 is stored without coordinates"), std::string::npos);
}

/// The same keys measure the base, and then the top.
TEST_F(MeasureColumnTest, AFieldThatWasMeasuredPassesItsTurnOn)
{
    auto task = CreateTaskController(CTL_ColumnInclinationGenerallyE, nullptr);
    task->SetModel(&MakeModel());
    Run(task.release());
    for (const double height : {100.0, 104.0}) {
        Act(R"([["Key", 4], ["Toggle", 3], ["Key", 0]])");
        EXPECT_EQ(GetTitle(), "Measure");
        // Measure would put the prism at 100.0 in both rounds, so the height of the top is set
        // here.
        m_world.PlacePrism("P", 1012.15, 1016.15, height);
        m_world.AimAt("P");
        Act(R"([["Key", 0]])");
        EXPECT_EQ(GetTitle(), "Choose columns");
    }
    // No field is focused in between: the first round fills field 7 with point 1, and the turn
    // passes to field 8 for point 2.
    EXPECT_EQ(GetText(7) + GetText(8), "12");
}

/// Plumbed in between, and measured under the same id: half of it would pass for the lean.
TEST_F(MeasureColumnTest, TellsThatATopIsTheMeanOfTwoPlaces)
{
    auto task = CreateTaskController(CTL_ColumnInclinationGenerallyE, nullptr);
    task->SetModel(&MakeModel());
    Run(task.release());
    AddPoint(GetJob(), "DESIGNED", {1012.15, 1016.15, 100.0});
    for (const std::string id : {"TOP", "DESIGNED"}) {
        // The two places make a mean of 1012.16, which is 10 mm from either. The coordinates that
        // DESIGNED had before are not counted as a measurement, so the message says 2 for both
        // ids.
        for (const double east : {1012.17, 1012.15}) {
            Act(R"([["Key", 4], ["Toggle", 3], ["Key", 0]])");
            Act(R"([["Enter", 5480, ")" + id + R"("]])");
            Measure(east, 1016.15);
        }
        EXPECT_EQ(GetScreen()["info"], "2 measurements were averaged.") << id;
        EXPECT_EQ(GetText(7), "TOP") << "another one, because the mean is another record";
    }
}

/// A key on the instrument, of which the screen knows through a subject.
TEST_F(MeasureColumnTest, OneKeyOutsideTheScreenMeasuresAndStores)
{
    TPI::MeasDataC config;
    // The steps are joined by &&, so the mode is set only after the settings were read, and
    // activated only after it was set.
    ASSERT_TRUE(config.Get() && config.SetEDMMode(TPI::MeasDataC::EM_Tracking) && config.Activate());
    const ColumnPtrT column = Column::Create();
    column->SetType(Column::MT_Corners);
    auto* const screen = new ColumnCentreMeasController(column);
    screen->SetModel(&MakeModel());
    Run(screen);
    OBS::SubjectC keys;
    // The hook holds the bare pointer to the screen, so no key may be notified once that is
    // closed. It is declared after the subject and therefore destroyed before it.
    OBS::ObserverC hook([screen](int code, int data) { screen->OnMeasHook(code, data); });
    hook.Attach(&keys);
    m_world.SetTimes(0.1, 0.1, 0.1);
    m_world.PlacePrism("P", 1012.0, 1016.0, 100.0);
    m_world.AimAt("P");
    // Key 1 measures distances without storing, so the column is still empty when the clock has
    // run.
    Act(R"([["Key", 1]])");
    m_clock.Pass(1000);
    EXPECT_EQ(column->GetPointCount(), 0);
    keys.Notify(1);
    EXPECT_EQ(column->GetPointCount(), 1) << "a distance is there, so it is stored";
    // Tracking is stopped before the prism moves, and with no distance at hand the same key then
    // has to measure first and store afterwards.
    screen->StopMeasurement();
    // A code that the screen doesn't handle comes back unchanged.
    EXPECT_EQ(screen->OnMeasHook(7, 0), 7);
    ASSERT_TRUE(config.SetEDMMode(TPI::MeasDataC::EM_Standard) && config.Activate());
    m_world.PlacePrism("P", 1012.3, 1016.0, 100.0);
    m_world.AimAt("P");
    keys.Notify(1);
    m_clock.Pass(1000);
    EXPECT_EQ(column->GetPointCount(), 2);
}

// The pages are added before the survey runs. Each goes to the front, so the last one added is the
// first tab and the active one.
TEST_F(MeasureColumnTest, PagesOfTheApplicationComeFirstInThePointSurvey)
{
    GUI::ControllerC* const survey = ABL::CreateController(ABL::HS_PointSurvey);
    auto* const handler = new SurveyHandler(survey);
    std::string events;
    // The codes are strung together as digits, so "1234" gives the order as well as the number of
    // events.
    OBS::ObserverC observer([&](int event, int) { events += std::to_string(event); });
    observer.Attach(handler->GetSubject());
    for (const char* title : {"Hints", "Plan"}) {
        handler->AddPage(std::make_unique<GUI::StandardDialogC>(), title);
    }
    survey->SetActivateListener(handler);
    Run(survey);
    const auto tabs = GetScreen()["tabs"];
    ASSERT_EQ(tabs.size(), 4U) << tabs;
    EXPECT_EQ(tabs[0]["title"], "Plan");
    EXPECT_EQ(tabs[1]["title"], "Hints");
    EXPECT_EQ(handler->GetTabbedDialog()->GetActivePage(), 0);
    EXPECT_NE(handler->GetGsv(), nullptr);
    EXPECT_EQ(events, "12");

    Measure(1012.0, 1016.0);
    EXPECT_EQ(events, "1234") << "the distance, then its place";
    EXPECT_NEAR(handler->GetSensorPosition().GetEasting(), 1012.0, 1e-3);
    // Activating it again must not bring the events back: the second point is measured as usual,
    // but the observer gets nothing.
    handler->OnDeactivate();
    handler->OnActivate();
    Measure(1013.0, 1016.0);
    EXPECT_EQ(events, "1234") << "it listens no more";
}

}  // namespace
}  // namespace GRD
