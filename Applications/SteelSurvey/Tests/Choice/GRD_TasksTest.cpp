/*
 * Drives the whole application through its screens, from the menu to the stored result, by keys,
 * entries and taps on the map. Act takes a list of steps as JSON: key 0 is F1, which goes from the
 * choice to the result and back, and key 2 is F3, which stores. In a task tab 0 has the fields and
 * tab 1 the map, so a test switches to tab 1 before it taps. Fields 7, 8 and 9 are the chosen
 * columns, 10 is the first deviation, 14 a distance and 17 the tolerance. Some tests also change
 * the model directly, as a new measurement would.
 */
#include "GRD_Application.h"
#include "GRD_GsvCanvas.h"
#include "GRD_SteelTest.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_TabbedController.h"
#include "GUI_TabbedDialog.h"
#include "ODM_DbApplication.h"

namespace GRD {
namespace {

/// From the menu of the tasks to the stored result, with three columns of which the last stands 12 mm too far east.
class TasksTest : public SteelTest {
protected:
    TasksTest()
    {
        // The design columns stand 6 m apart on one line from west to east. Of the measured ones
        // only M3 is out of its place, and it is so along that line.
        for (const auto& [name, east] : {std::pair("C1", 1012.15), {"C2", 1018.15}, {"C3", 1024.15}}) {
            AddPoint(GetDesign(), name, {east, 1016.15, 100.0});
        }
        for (const auto& [name, east] : {std::pair("M1", 1012.15), {"M2", 1018.15}, {"M3", 1024.162}}) {
            m_columns.push_back(StoreColumn(name, east, 1016.15));
        }
        // The points have to be in the jobs before this: key 0 leaves the job screen, and the
        // application then loads its columns.
        m_application = Start(new Application, AT_AppId);
        Act(R"([["Key", 0]])");
    }

    // The number of a task is also the id of its item in the menu.
    static void Open(AppModel::TaskT task) { Act("[[\"Item\", " + std::to_string(task) + "], [\"Key\", 0]]"); }

    /// The map of the screen in front.
    GSV::GeospatialViewCtrlC* GetMap() const
    {
        // Controllers are nested, so the walk goes down to the innermost active one. That one must
        // have tabs, or the cast to a reference throws; without a map in its dialog the result is
        // null.
        GUI::ControllerC* screen = m_application->GetActiveController();
        while (screen->GetActiveController() != nullptr) {
            screen = screen->GetActiveController();
        }
        const auto* const dialog = dynamic_cast<GUI::TabbedControllerC&>(*screen).GetTabbedDialog();
        for (GUI::CtrlC* ctrl = dialog->GetFirstCtrl(); ctrl != nullptr; ctrl = dialog->GetNextCtrl(ctrl)) {
            if (auto* const map = dynamic_cast<GSV::GeospatialViewCtrlC*>(ctrl)) {
                return map;
            }
        }
        return nullptr;
    }

    // Columns count from 1 as in their names: Tap(3) hits the point of M3, which is m_columns[2].
    void Tap(int column) const
    {
        const auto point = m_columns[static_cast<std::size_t>(column - 1)]->GetTechPoint();
        EXPECT_TRUE(GetMap()->Tap({GetJob(), GSV::OT_Point, point.GetUniqueId()}));
    }

    bool IsOnMap(int column) const
    {
        const std::string drawing = GetMap()->GetSvg(400, 400);
        const auto getNumber = [&drawing](const std::string& name) {
            return std::stod(drawing.substr(drawing.find(name) + name.size()));
        };
        // The drawing tells its left edge in metres and its scale in pixels per metre. At a scale
        // of 40 its 400 pixels would reach 10 m to the east. North is not looked at.
        const double west = getNumber("data-left=\"");
        const double easting = m_columns[static_cast<std::size_t>(column - 1)]->GetCenter().GetX();
        return easting > west && easting < west + 400.0 / getNumber("data-scale=\"");
    }

    static int CountRecords(const char* name)
    {
        int count = 0;
        for (auto each = ODM::DbApplicationExtentC(GetJob()).Query(); !each.IsAtEnd(); each.Next()) {
            count += each.Get()->GetName() == StringC(name) ? 1 : 0;
        }
        return count;
    }

    ColumnVecT m_columns;
    Application* m_application;
};

TEST_F(TasksTest, FindTheColumnOutOfItsPlace)
{
    Open(AppModel::CM_ColumnPositionAtBase);
    EXPECT_EQ(GetText(7), "M1");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Position at the base");
    // M1 stands exactly on C1, so the first result is zero.
    EXPECT_EQ(GetText(10), "0.000");
    Act(R"([["Tab", 1]])");
    EXPECT_TRUE(IsOnMap(1) && !IsOnMap(3));
    Act(R"([["Tab", 0], ["Enter", 7, "M3"], ["Tab", 1]])");
    EXPECT_TRUE(IsOnMap(3)) << "or its result stands beside another column";
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText(10), "-0.012");
    EXPECT_EQ(GetText(17), "0.010");
    EXPECT_TRUE(GetCtrl(10).contains("beyond")) << "or it looks like all other values";
    EXPECT_FALSE(GetCtrl(11).contains("beyond"));

    // The newest tap counts, also one on the column that is chosen already.
    Act(R"([["Tab", 1]])");
    Tap(2);
    Tap(1);
    Tap(3);
    // The second tap on M3 must not take it out of the choice again.
    Tap(3);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(CountRecords("GirderonColPositionAtBase"), 0);
    // One answer is prepared for several presses of F3. Neither changing the tab nor tapping M3
    // again may lead to a second record.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 2], ["Key", 2], ["Tab", 0], ["Tab", 1], ["Key", 2]])");
    Tap(3);
    Act(R"([["Key", 2], ["Tab", 0]])");
    EXPECT_EQ(CountRecords("GirderonColPositionAtBase"), 1) << "one result is stored once";
    EXPECT_EQ(GetText(7), "M3");
    EXPECT_EQ(GetText(10), "-0.012");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Choose columns");

    // Who chooses on the map stays there.
    Act(R"([["Tab", 1]])");
    Tap(3);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Position at the base");
    EXPECT_TRUE(IsOnMap(3));
    EXPECT_EQ(GetScreen()["tabs"][1]["active"], true);
    EXPECT_EQ(GetKeyLabel(GUI::F3), "Store");
    Act(R"([["Escape"], ["Escape"]])");
    EXPECT_EQ(GetTitle(), "Choose a task");
}

TEST_F(TasksTest, TakeTheColumnsThatWereTappedLast)
{
    Open(AppModel::CM_ColumnSpacing);
    // Field 7 has M1 already, so both ends would be the same column and F1 has to stay on the
    // choice.
    Act(R"([["Enter", 8, "M1"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Choose columns") << "a column has no distance from itself";
    Act(R"([["Enter", 8, "M2"], ["Key", 0]])");
    EXPECT_EQ(GetText(14), "6.000");
    Act(R"([["Tab", 1]])");
    Tap(3);
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText(7) + GetText(8), "M2M3") << "the oldest one goes";
    // 6.000 m of design less 6.012 m measured, as M3 stands 12 mm too far east.
    EXPECT_EQ(GetText(10), "-0.012");

    // Of a building the first end stays.
    Act(R"([["Key", 0], ["Escape"]])");
    Open(AppModel::CM_ColumnBuildingLength);
    Act(R"([["Key", 0], ["Tab", 1]])");
    // For the spacing the same tap moved on to M2 and M3. A building keeps M1 and changes its far
    // end, 1024.162 - 1012.15 = 12.012.
    Tap(3);
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText(7) + GetText(8), "M1M3");
    EXPECT_EQ(GetText(14), "12.012");
}

TEST_F(TasksTest, BeginWithTheColumnsThatWereLeft)
{
    const struct {
        AppModel::TaskT m_eTask;
        const char* m_szColumn;
    } cases[] = {{AppModel::CM_ColumnSpacing, "M3"},
                 {AppModel::CM_ColumnPositionAtBase, "M2"},
                 {AppModel::CM_ColumnAlignmentGenerally, "#C2"},
                 {AppModel::CM_ColumnLevelAtBase, "#C3"},
                 {AppModel::CM_ColumnInclinationGenerallyE, "Bolt"}};
    AddPoint(GetJob(), "Bolt", {1012.15, 1016.15, 99.0});
    m_world.SetUpStation("S1");
    // Every task is left with its own column before the first one is opened again. A memory shared
    // by all of them would show the last entry, Bolt, everywhere.
    for (const auto& each : cases) {
        Open(each.m_eTask);
        Act(std::string(R"([["Enter", 7, ")") + each.m_szColumn + R"("], ["Escape"]])");
    }
    for (const auto& each : cases) {
        Open(each.m_eTask);
        EXPECT_EQ(GetText(7), each.m_szColumn);
        Act(R"([["Escape"]])");
    }

    Open(AppModel::CM_ColumnPositionAtBase);
    Act(R"([["Key", 4], ["Toggle", 4], ["Enter", 5, "M3"], ["Key", 0]])");
    Act(R"([["Key", 4], ["Key", 0]])");
    Act(R"([["Escape"]])");
    Open(AppModel::CM_ColumnPositionAtBase);
    EXPECT_EQ(GetText(7), "M3") << "measured for this field";
    Act(R"([["Escape"]])");

    auto& model = dynamic_cast<AppModel&>(*m_application->GetModel());
    // The remembered M3 is then no longer among the measured columns, so the field has to begin
    // empty.
    model.GetMeasuredColumns().clear();
    Open(AppModel::CM_ColumnPositionAtBase);
    EXPECT_EQ(GetText(7), "") << "deleted meanwhile";
}

/// Base, top and design lie at one place on the map.
TEST_F(TasksTest, EachTapAtAPlaceTakesTheNextThingThere)
{
    m_columns.push_back(StoreColumn("M1 top", 1012.17, 1016.15, 104.0));
    // The application has loaded its columns by now, so a point stored later must be given to the
    // model as well.
    dynamic_cast<AppModel&>(*m_application->GetModel()).AddMeasuredColumn(m_columns.back());
    constexpr int top = 4;
    Open(AppModel::CM_ColumnPositionAtBase);
    Act(R"([["Enter", 7, "M2"], ["Tab", 1]])");
    // The same point is tapped each time. M1 and its top are 20 mm apart on the map, so the taps
    // take turns between them.
    for (const char* expected : {"M1", "M1 top", "M1"}) {
        Tap(top);
        Act(R"([["Tab", 0]])");
        EXPECT_EQ(GetText(7), expected);
        Act(R"([["Tab", 1]])");
    }
    Act(R"([["Key", 0]])");
    for (const char* expected : {"M1", "M1 top", "M1"}) {
        Act(R"([["Tab", 1]])");
        Tap(top);
        Act(R"([["Tab", 0]])");
        EXPECT_EQ(GetText(7), expected) << "beside its result";
    }
    Act(R"([["Key", 0], ["Escape"]])");

    Open(AppModel::CM_ColumnInclinationGenerallyE);
    Act(R"([["Tab", 1]])");
    Tap(top);
    Tap(top);
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText(7) + ", " + GetText(8), "M1, M1 top");
    // M1 at 100 m is the base and the column at 104 m the top; a tap on either must not swap them.
    for (const int tapped : {1, top}) {
        Act(R"([["Key", 0], ["Tab", 1]])");
        Tap(tapped);
        Act(R"([["Tab", 0]])");
        EXPECT_EQ(GetText(7) + ", " + GetText(8), "M1, M1 top") << "or it leans the other way";
        Act(R"([["Key", 0]])");
    }
}

TEST_F(TasksTest, CheckTheColumnAndNotItsDesign)
{
    Open(AppModel::CM_ColumnAlignmentGenerally);
    EXPECT_EQ(GetText(9), "M1") << "or who only goes on reads 0.000 for a column that was never measured";
    // The # marks a column of the design. c2 is found without it and in small letters, and the
    // field then shows the full name.
    Act(R"([["Enter", 7, "#C1"], ["Enter", 8, "c2"], ["Enter", 9, "M3"]])");
    EXPECT_EQ(GetText(8), "#C2") << "typed as the design has it";
    Act(R"([["Key", 0], ["Tab", 1]])");
    // C3 of the design lies 12 mm beside M3, yet the second tap must not put it in the place of
    // the measured column.
    Tap(3);
    Tap(3);
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText(9), "M3");
    EXPECT_EQ(GetKeyLabel(GUI::F3), "Store");
    // M3 would now be an end of the line and also the column checked against it. The value and the
    // key for storing have to vanish together.
    Act(R"([["Enter", 7, "M3"]])");
    EXPECT_EQ(GetText(10), "") << "0.000 would read as if the column had been checked";
    EXPECT_EQ(GetText(4), "No result: a column is chosen twice. Choose another one.");
    EXPECT_EQ(GetKeyLabel(GUI::F3), "");
}

TEST_F(TasksTest, TakeTheColumnAndNotItsDesignInTheSameJob)
{
    for (const auto& [name, east] : {std::pair("C1", 1012.15), {"C2", 1018.15}, {"C3", 1024.15}}) {
        AddPoint(GetJob(), name, {east, 1016.15, 99.0});
    }
    Activate("Site", ABL::AppSystemInfoC::JM_DataJob);
    // A new application is started because the columns are loaded when its job screen is left; the
    // old one would not know the added points.
    m_application = Start(new Application, AT_AppId);
    Act(R"([["Key", 0]])");
    Open(AppModel::CM_ColumnAlignmentGenerally);
    Act(R"([["Tab", 1]])");
    for (const int column : {1, 2, 3}) {
        Tap(column);
    }
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText(7) + GetText(8) + GetText(9), "M1M2M3");
    Act(R"([["Key", 0], ["Tab", 1]])");
    Tap(3);
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText(9), "M3");
}

/// What is cleared on the map must not be stored as a result.
TEST_F(TasksTest, KeepNoResultWithoutColumns)
{
    Open(AppModel::CM_ColumnSpacing);
    Act(R"([["Key", 0], ["Tab", 1]])");
    const auto entries = GetMap()->OpenContextMenu(1018.15, 1016.15);
    // ChooseMenuEntry wants the position in the menu and not the id, so the entry is looked up
    // first.
    const auto clear = std::ranges::find(entries, 1022, &GSV::MenuEntryC::id);
    ASSERT_NE(clear, entries.end());
    EXPECT_TRUE(GetMap()->ChooseMenuEntry(static_cast<unsigned>(clear - entries.begin())));
    EXPECT_EQ(GetKeyLabel(GUI::F3), "");
    Act(R"([["Key", 2]])");
    EXPECT_EQ(CountRecords("GirderonColSpacing"), 0);
    // One column makes no spacing, so there is still nothing to store. The next tap completes the
    // pair in the order of tapping, M3 before M1.
    Tap(3);
    EXPECT_EQ(GetKeyLabel(GUI::F3), "");
    Tap(1);
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText(7) + GetText(8), "M3M1");
    EXPECT_EQ(GetText(14), "12.012");
}

/// 4.1 m high, it may lean 13.667 mm: beside 0.014 or 0.0137 the lean would look smaller than its tolerance.
TEST_F(TasksTest, ShowALeanBeyondItsToleranceAsTheLargerOne)
{
    auto& model = dynamic_cast<AppModel&>(*m_application->GetModel());
    const auto point = AddPoint(GetJob(), "Top", {1012.15, 1016.15, 104.1});
    // The point stays the same and only the place of the column changes, so each call replaces the
    // measurement before it and the open result has to follow.
    const auto measureTop = [&](double lean) {
        model.AddMeasuredColumn(Column::Create(Column::MT_Single, "Top", point, {1012.15 + lean, 1016.15, 104.1}));
    };
    measureTop(0.0138);
    Open(AppModel::CM_ColumnInclinationGenerallyE);
    Act(R"([["Enter", 7, "M1"], ["Enter", 8, "Top"], ["Key", 0]])");
    // Four decimals are enough to tell 0.0138 from 0.0137. For 0.01368 they would give 0.0137 on
    // both sides, so a fifth is needed. The lean of 0.0136 at the end is allowed, and three
    // decimals may then look equal.
    EXPECT_EQ(GetText(10) + " " + GetText(17), "0.0138 0.0137");
    measureTop(0.01368);
    EXPECT_EQ(GetText(10) + " " + GetText(17), "0.01368 0.01367");
    measureTop(0.0136);
    EXPECT_EQ(GetText(10) + " " + GetText(17), "0.014 0.014");
}

/// The crane has moved it meanwhile.
TEST_F(TasksTest, FollowAColumnThatIsMeasuredAgain)
{
    Open(AppModel::CM_ColumnAlignmentGenerally);
    Act(R"([["Enter", 7, "M1"], ["Enter", 8, "M2"], ["Enter", 9, "M3"], ["Key", 0]])");
    // The 12 mm by which M3 is too far east lie along the line, so they do not count here.
    EXPECT_EQ(GetText(10), "0.000");
    const auto moved =
        Column::Create(Column::MT_Single, "M3", m_columns[2]->GetTechPoint(), {1024.162, 1016.18, 100.0});
    dynamic_cast<AppModel&>(*m_application->GetModel()).AddMeasuredColumn(moved);
    // 1016.18 - 1016.15 = 0.030, without leaving the result screen in between.
    EXPECT_EQ(GetText(10), "0.030");
}

/// The line stands on the map of the choice, before there is a result and after.
TEST_F(TasksTest, DrawTheLineWhereItIsChosen)
{
    Open(AppModel::CM_ColumnAlignmentGenerally);
    Act(R"([["Enter", 7, "#C1"], ["Enter", 8, "#C2"], ["Enter", 9, "M3"], ["Tab", 1]])");
    const auto countLines = [this] {
        int lines = 0;
        const GSV::AppDataManagerC& drawing = *GetMap()->GetAppDataManager();
        for (const int id : drawing.GetItemIds()) {
            GSV::AppDataItemC item;
            // The colour picks the line out of everything else that is drawn.
            lines += drawing.GetItem(id, item) && item.colour == GsvCanvas::REFERENCE ? 1 : 0;
        }
        return lines;
    };
    EXPECT_EQ(countLines(), 1);
    Act(R"([["Tab", 0], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Alignment of columns");
    EXPECT_EQ(GetText(10), "0.000");
    Act(R"([["Key", 0], ["Enter", 8, "#C3"], ["Tab", 1]])");
    // The line to #C2 has to go when #C3 takes its place, or two would be counted.
    EXPECT_EQ(countLines(), 1);
}

}  // namespace
}  // namespace GRD
