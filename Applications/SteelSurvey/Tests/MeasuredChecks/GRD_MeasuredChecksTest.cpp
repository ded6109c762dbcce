/*
 * Tests the tasks that compare a measured point with a line, a plane, the designed height of a
 * column base or a bolt. Some tests put coordinates into the application model, run a command on
 * it and read the result from the same model. The others open a task's screen on that model, aim a
 * simulated station at a prism, press keys, and read the fields and the stored result. The answer
 * to a question has to be queued before the key that raises it, and one screen is ended before the
 * next one opens.
 */
#include "../Checks/GRD_CheckTest.h"
#include "CPI_ConfigSetArchive.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "GRD_ColumnAlignmentPerimeterController.h"
#include "GRD_Controllers.h"
#include "GRD_DistToPlaneController.h"
#include "ODM_DbFeature.h"
#include "ODM_DbPointResult.h"

namespace GRD {
namespace {

class MeasuredChecksTest : public CheckTest {
protected:
    MeasuredChecksTest()
    {
        // Without the design line the command works on the columns that a test chooses.
        m_appModel.SetItemVal(AppModel::MI_UseDesignLine, false);
        m_world.SetTimes(0.0, 0.0, 0.0);
        m_world.PlaceStation(1000.0, 1000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
    }

    bool Check(TaskCmd& command, const Point& measured)
    {
        // The command reads its point here and may write the foot back into the same items, so
        // they are set anew before each run.
        m_appModel.SetNumber(AppModel::MI_Easting, measured.GetX());
        m_appModel.SetNumber(AppModel::MI_Northing, measured.GetY());
        m_appModel.SetNumber(AppModel::MI_Height, measured.GetZ());
        return Run(command);
    }

    /// A line or an area.
    template <class GeometryT>
    static void AddFeature(ODM::DbDatabaseC* job, const char* name, const std::vector<GMP::Point3DC>& corners)
    {
        const GMP::RefCountPtrC<GeometryT> line(new GeometryT);
        // n corners give n - 1 segments, so an outline closes only when its first corner is
        // repeated at the end.
        for (std::size_t i = 1; i < corners.size(); ++i) {
            line->AddSegment(GMP::LineC(corners[i - 1], corners[i]));
        }
        ODM::DbFeatureC::Create(job, name, line);
    }

    void OpenTask(int controllerId)
    {
        auto task = CreateTaskController(controllerId, nullptr);
        task->SetModel(&m_appModel);
        ScreenTestC::Run(task.release());
    }

    void Aim(double east, double north, double height)
    {
        m_world.PlacePrism("P", east, north, height);
        m_world.AimAt("P");
    }

    void Press(int key)
    {
        Act("[[\"Key\", " + std::to_string(key) + "]]");
        // Lets the measurement that the key started go on before the test looks at the screen.
        m_clock.Pass(1000);
    }

    static double GetStoredResult(const char* role, const char* key)
    {
        ODM::DbVariantC value;
        // The loop goes on after a match, so of several results with the same role the later one
        // counts. Without a match the answer is undefined, which no comparison accepts.
        for (auto each = ODM::DbPointResultExtentC(GetJob()).Query(); !each.IsAtEnd(); each.Next()) {
            if (std::string_view(each.Get()->GetRoleName()) == role) {
                each.Get()->GetGenericResult()->GetField(key, value);
            }
        }
        return value.IsNull() ? GMP::UNDEFINED : value.GetDoubleVal();
    }
};

TEST_F(MeasuredChecksTest, OffsetsFromALineOfColumns)
{
    // The line goes 30 m east and 40 m north, so it is 50 m long with the direction (0.6, 0.8),
    // and it rises 5 m.
    Choose({1000.0, 2000.0, 100.0});
    Choose({1030.0, 2040.0, 105.0});
    // Offset and distance along have no sign. The last point is (1, -7) from the first column:
    // along 0.6 - 5.6 = -5, shown as 5, and the line goes on before its start with the height 100
    // - 5 * 5 / 50 = 99.5. The third is (14.992, 20.006) from it: along 8.9952 + 16.0048 = 25,
    // aside 0.010.
    const struct {
        const char* m_szName;
        Point m_measured;
        double m_dOffset, m_dAlong, m_dHeight;
        const char* m_szColour;
    } cases[] = {
        {"on the line", {1015.0, 2020.0, 102.5}, 0.0, 25.0, 102.5, "green"},
        {"3 m up a column that stands on the line", {1015.0, 2020.0, 105.5}, 0.0, 25.0, 102.5, "green"},
        {"10 mm to the left", {1014.992, 2020.006, 102.0}, 0.010, 25.0, 102.5, "green"},
        {"5 m to the right, before the first column", {1001.0, 1993.0, 99.0}, 5.0, 5.0, 99.5, "red"},
    };
    ColumnAlignmentPerimeterCmd command;
    for (const auto& each : cases) {
        SCOPED_TRACE(each.m_szName);
        ASSERT_TRUE(Check(command, each.m_measured));
        EXPECT_NEAR(m_appModel.GetNumber(AppModel::MI_Delta1), each.m_dOffset, 1e-6);
        EXPECT_NEAR(m_appModel.GetNumber(AppModel::MI_Delta2), each.m_dAlong, 1e-6);
        EXPECT_NEAR(m_appModel.GetNumber(AppModel::MI_Height), each.m_dHeight, 1e-6);
        EXPECT_EQ(GetColours(), each.m_szColour);
    }
}

TEST_F(MeasuredChecksTest, TheProjectedHeightIsThatOfTheLineThere)
{
    // The ramp rises 1 m in 20 m, so 5 m along it is at 100.25, and at 1034, which is 4 m past its
    // end, at 101.2.
    AddFeature<GMP::Polyline3DC>(GetDesign(), "Ramp", {{1010.0, 1010.0, 100.0}, {1030.0, 1010.0, 101.0}});
    m_appModel.SetItemVal(AppModel::MI_UseDesignLine, true);
    m_appModel.SetItemVal(AppModel::MI_LineName, StringC("Ramp"));
    ColumnAlignmentPerimeterCmd command;
    for (const auto& [easting, height] :
         {std::pair(1010.0, 100.0), {1015.0, 100.25}, {1028.0, 100.9}, {1034.0, 101.2}}) {
        ASSERT_TRUE(Check(command, {easting, 1009.995, 103.0}));
        EXPECT_NEAR(m_appModel.GetNumber(AppModel::MI_Height), height, 1e-6) << easting;
    }
}

/// Seen from a corner no side has a foot, and that is where the outer columns stand.
TEST_F(MeasuredChecksTest, OffsetsAtTheCornersOfALine)
{
    AddFeature<GMP::Polyline3DC>(GetDesign(), "Building",
                                 {{1010.0, 1010.0, 100.0},
                                  {1030.0, 1010.0, 100.0},
                                  {1030.0, 1025.0, 100.0},
                                  {1010.0, 1025.0, 100.0},
                                  {1010.0, 1010.0, 100.0}});
    m_appModel.SetItemVal(AppModel::MI_UseDesignLine, true);
    m_appModel.SetItemVal(AppModel::MI_LineName, StringC("Building"));
    ColumnAlignmentPerimeterCmd command;
    // The steps of 6 and 8 mm lead away from the building on both axes, so the corner is 10 mm
    // away and the projection onto either side that meets there misses it.
    for (const auto& [corner, outwards] : {std::pair(Point(1010.0, 1010.0), Point(-0.006, -0.008)),
                                           {Point(1030.0, 1010.0), Point(0.006, -0.008)},
                                           {Point(1030.0, 1025.0), Point(0.006, 0.008)},
                                           {Point(1010.0, 1025.0), Point(-0.006, 0.008)}}) {
        SCOPED_TRACE(testing::Message() << corner.GetX() << " " << corner.GetY());
        ASSERT_TRUE(Check(command, {corner.GetX() + outwards.GetX(), corner.GetY() + outwards.GetY(), 100.0}));
        EXPECT_NEAR(m_appModel.GetNumber(AppModel::MI_Delta1), 0.010, 1e-6);
        EXPECT_NEAR(m_appModel.GetNumber(AppModel::MI_Easting), corner.GetX(), 1e-6);
        EXPECT_NEAR(m_appModel.GetNumber(AppModel::MI_Northing), corner.GetY(), 1e-6);
    }

    // Stored is the side that counted.
    OpenTask(CTL_ColumnAlignmentPerimeter);
    Act(R"([["Key", 0]])");
    Aim(1008.0, 1006.0, 101.0);
    Press(GUI::F2);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Press(GUI::F3);
    // The sides are 20 m and 15 m long, so either passes, but not a stretch that has shrunk to the
    // corner.
    EXPECT_GT(std::hypot(GetStoredResult("AlgPerim", "AlignPtB_E") - GetStoredResult("AlgPerim", "AlignPtA_E"),
                         GetStoredResult("AlgPerim", "AlignPtB_N") - GetStoredResult("AlgPerim", "AlignPtA_N")),
              14.0);
    End();

    // The line is none for a task that needs an area.
    OpenTask(CTL_DistToPlane);
    Act(R"([["Toggle", 5]])");
    EXPECT_EQ(GetScreen()["info"], "The job \"Design\" has no areas.");
    EXPECT_EQ(GetCtrl(5)["value"], false);
}

TEST_F(MeasuredChecksTest, DistancesFromAPlane)
{
    // z = 100 + x / 2, so 1 m over it is 2 / sqrt(5) m from it.
    Choose({0.0, 0.0, 100.0});
    Choose({10.0, 0.0, 105.0});
    Choose({0.0, 8.0, 100.0});
    DistToPlaneCmd command;
    // Three chosen columns are not enough: CreateTriangle has to come before the first check.
    EXPECT_FALSE(Check(command, {2.0, 3.0, 102.0})) << "no plane yet";
    ASSERT_TRUE(command.CreateTriangle());
    ASSERT_TRUE(Check(command, {2.0, 3.0, 102.0}));
    // The plane is at 101 here, 1 m under the point. Back along the normal (-1, 0, 2) / sqrt(5)
    // the foot is at 2 + 0.4 = 2.4 and 102 - 0.8 = 101.2.
    EXPECT_NEAR(m_appModel.GetNumber(AppModel::MI_Delta1), 0.894427, 1e-6);
    EXPECT_NEAR(m_appModel.GetNumber(AppModel::MI_Easting), 2.4, 1e-6);
    EXPECT_NEAR(m_appModel.GetNumber(AppModel::MI_Height), 101.2, 1e-6);
    EXPECT_NEAR(m_appModel.GetNumber(AppModel::MI_Delta2), 3.0, 1e-6);       // side a runs along y = 0
    EXPECT_NEAR(m_appModel.GetNumber(AppModel::MI_Delta4), 2.683282, 1e-6);  // side c along x = 0: 2.4 * sqrt(5) / 2
    ASSERT_TRUE(Check(command, {2.0, 3.0, 100.0}));
    EXPECT_NEAR(m_appModel.GetNumber(AppModel::MI_Delta1), -0.894427, 1e-6);
    // A point without a height has no distance from the plane.
    EXPECT_FALSE(Check(command, {2.0, 3.0}));

    m_appModel.ClearSelectedColumns();
    for (const double x : {0.0, 5.0, 10.0}) {
        Choose({x, x, 100.0});
    }
    EXPECT_FALSE(command.CreateTriangle()) << "three points on a line";
}

/// The model shows the foot on the line, and coming back to the screen must not measure that.
TEST_F(MeasuredChecksTest, KeepsThePointThatWasMeasured)
{
    AddFeature<GMP::Polyline3DC>(GetDesign(), "Outer columns", {{1012.0, 1016.0, 100.0}, {1024.0, 1016.0, 100.0}});
    AddFeature<GMP::Polyline3DC>(GetJob(), "Fence", {{1000.0, 1010.0, 100.0}, {1030.0, 1010.0, 100.0}});
    OpenTask(CTL_ColumnAlignmentPerimeter);
    EXPECT_EQ(GetText(6), "Fence");
    Act(R"([["Choose", 6, "Outer columns"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Outer columns in line");
    Aim(1018.0, 1016.025, 101.0);
    Press(GUI::F2);
    // Only the last five characters are compared, whatever stands before the number. A shorter
    // text makes substr throw, which fails the test.
    EXPECT_EQ(GetText(10).substr(GetText(10).size() - 5), "0.025");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Press(GUI::F3);
    // Had the foot on the line been taken for the measurement after the refusal, 0.000 would stand
    // here.
    EXPECT_EQ(GetText(10).substr(GetText(10).size() - 5), "0.025");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Press(GUI::F3);
    // Measured values may differ by 0.3 mm, the end of the designed line by no more than 1e-6. The
    // sign of the offset is left open.
    EXPECT_NEAR(std::abs(GetStoredResult("AlgPerim", "Offset")), 0.025, 3e-4);
    EXPECT_NEAR(GetStoredResult("AlgPerim", "DistAlong"), 6.0, 3e-4);
    EXPECT_NEAR(GetStoredResult("AlgPerim", "AlignPtB_E"), 1024.0, 1e-6);
}

TEST_F(MeasuredChecksTest, ReportsTheDistanceToADesignedPlane)
{
    // A level triangle at 104 m; the prism is 50 mm under it, so the distance is negative.
    AddFeature<GMP::Area2DC>(
        GetDesign(), "Roof",
        {{1012.0, 1016.0, 104.0}, {1024.0, 1016.0, 104.0}, {1018.0, 1022.0, 104.0}, {1012.0, 1016.0, 104.0}});
    OpenTask(CTL_DistToPlane);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Distance to the plane");
    Aim(1018.0, 1018.0, 103.95);
    Press(GUI::F1);
    EXPECT_NEAR(GetStoredResult("DistToPlane", "Distance"), -0.05, 3e-4);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Choose the plane");

    // The job remembers the choice.
    Act(R"([["Toggle", 5]])");
    EXPECT_EQ(GetText(6), "hidden");
    EXPECT_NE(GetText(7), "hidden");
    End();
    // The toggle was moved but not confirmed with key 0 before the screen closed, so the designed
    // plane is back.
    OpenTask(CTL_DistToPlane);
    EXPECT_EQ(GetText(6), "Roof");
}

TEST_F(MeasuredChecksTest, LevelsTheBaseWithItsPlate)
{
    AddPoint(GetDesign(), "C1", {1012.15, 1016.15, 100.0});
    AddPoint(GetDesign(), "C2", {1018.15, 1016.15});
    // The points came into the design after the model was made, so it has to read them again.
    m_appModel.ReloadColumns();
    OpenTask(CTL_ColumnLevelAtBase);
    EXPECT_EQ(GetText(7), "#C1");
    EXPECT_EQ(GetText(19), "100.000");
    Aim(1012.0, 1016.0, 99.976);
    Press(GUI::F2);
    EXPECT_EQ(GetText(10), "-0.024");
    // With 0.1 m more rod the point under it is 0.1 m lower, and the result follows without a new
    // measurement.
    Act(R"([["Tab", 2], ["Enter", "#3", "0.1"], ["Tab", 1]])");
    EXPECT_EQ(GetText(10), "-0.124") << "the rod was pulled out";
    Act(R"([["Tab", 2], ["Enter", "#3", "0"], ["Tab", 1]])");
    // The plate adds to the measured height: 99.976 + 0.020 - 100 = -0.004.
    Act(R"([["Enter", 11, "0.02"]])");
    EXPECT_EQ(GetText(10), "-0.004");
    Press(GUI::F3);
    EXPECT_NEAR(GetStoredResult("ColLevelAtBase", "DeltaHeight"), -0.004, 3e-4);
    EXPECT_NEAR(GetStoredResult("ColLevelAtBase", "PlateThickness"), 0.02, 1e-9);
    EXPECT_EQ(GetText(10), "");
    EXPECT_EQ(GetScreen()["info"], "Point 1 is stored. Above the design: -0.004 m");
    EXPECT_EQ(GetText(11) + " " + GetText(19), "0.020 100.000") << "for the next point";
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetPanel(*GUI::ScreenC::Instance()->GetMap("#0")), "") << "which nobody has measured yet";
    Act(R"([["Tab", 1]])");

    // A design without a height stays one, also after a store.
    Act(R"([["Enter", 7, "#C2"]])");
    Press(GUI::F2);
    // The 100.000 of the column before must not stand in for the missing height.
    EXPECT_EQ(GetText(19) + GetText(10), "");
    Press(GUI::F3);
    EXPECT_EQ(GetScreen()["info"].get<std::string>().substr(0, 10), "No result:");
    // The measurement still counts, so the typed height alone gives 99.976 + 0.020 - 99.996 =
    // 0.000.
    Act(R"([["Enter", 19, "99.996"]])");
    EXPECT_EQ(GetText(10), "0.000");
    // This corrects #C1 in the list and leaves with Escape, so the height typed for #C2 has to
    // stay. The next step corrects #C2 itself, and there the design replaces what was typed.
    Act(R"([["Open", 7], ["Choose", "#0", "#C1"], ["Key", 2], ["Enter", 5110, "100.01"], ["Key", 0], ["Escape"]])");
    EXPECT_EQ(GetText(7) + " " + GetText(19), "#C2 99.996") << "another column was corrected";
    Act(R"([["Open", 7], ["Key", 2], ["Enter", 5110, "99.99"], ["Key", 0], ["Key", 0]])");
    EXPECT_EQ(GetText(19), "99.990") << "corrected in the design itself";

    // Read while the screen is still open, so the thickness must have been written before closing.
    CPI::ConfigSetArchiveC thickness(AT_AppId, 104);
    EXPECT_TRUE(thickness.Load()) << "a power cut comes before the screen closes";
    End();
    OpenTask(CTL_ColumnLevelAtBase);
    EXPECT_EQ(GetText(11), "0.020") << "plates are alike on a site";
}

TEST_F(MeasuredChecksTest, SetsOutTheBolts)
{
    AddPoint(GetDesign(), "B1", {1012.0, 1016.0, 100.0});
    OpenTask(CTL_BoltStakeout);
    EXPECT_EQ(GetTitle(), "Stake Bolts");
    Aim(1012.01, 1016.0, 100.0);
    Press(GUI::F3);
    bool isNamed = false;
    for (auto each = ODM::DbTechnicalPointExtentC(GetJob()).Query(); !each.IsAtEnd(); each.Next()) {
        const auto application = each.Get()->GetApplication();
        // A point may have no application, so that is asked before its name. One point with the
        // right name is enough.
        isNamed = isNamed || (!application.IsNull() && application->GetName() == StringC("GirderonBoltStakeout"));
    }
    EXPECT_TRUE(isNamed);
}

}  // namespace
}  // namespace GRD
