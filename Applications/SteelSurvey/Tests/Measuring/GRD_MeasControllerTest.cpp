/*
 * Tests the screen that measures a point, shows its result and stores it, by means of a tiny task:
 * how far a point lies east of 1020. The command takes the coordinates from the model, writes the
 * deviation back and draws an arrow; the tests read both, count the measured points and look at
 * the messages. F2 only measures, F3 stores what is there and F1 does both. While the station
 * averages, F1 stops it and F2 clears it.
 */
#include "ABLEx_SurveyTabbedDialog.h"
#include "ABL_QuickCodeHandler.h"
#include "ABL_SystemState.h"
#include "GRD_GsvCanvas.h"
#include "GRD_MeasController.h"
#include "GRD_SteelTest.h"
#include "GRD_TaskCommand.h"
#include "GRD_Texts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Format.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechPointClassFilter.h"
#include "TPI_MeasData.h"

namespace GRD {
namespace {

/// How far east of 1020 a point lies; 10 mm are allowed.
class EastCmd : public TaskCmd {
public:
    bool CanExecute() const override { return !GetAppModel()->IsItemEmpty(AppModel::MI_Easting); }

    bool Execute() override
    {
        double east = 0.0, north = 0.0;
        GetAppModel()->GetItemVal(AppModel::MI_Easting, east);
        GetAppModel()->GetItemVal(AppModel::MI_Northing, north);
        GetAppModel()->SetItemVal(AppModel::MI_Delta1, east - 1020.0);
        // The old arrow goes first: tracking runs this again for the same screen, and the arrows
        // would pile up.
        GetGsvCanvas()->ClearResults();
        GetGsvCanvas()->DrawResultDiff(
            {east, north}, {1020.0, north},
            IsInTolerance(0.0, east - 1020.0) ? GsvCanvas::IN_TOLERANCE : GsvCanvas::OUT_OF_TOLERANCE);
        return true;
    }

    bool ValidateBeforeStore() const override
    {
        // Without a deviation nothing is stored and nothing is asked. Up to 10 mm nothing is asked
        // either; beyond that the user decides.
        double deviation = 0.0;
        return GetAppModel()->GetItemVal(AppModel::MI_Delta1, deviation) &&
               (IsInTolerance(0.0, deviation) ||
                AskStoreAnyway(M_GRD_WRN_TOLERANCE_EXCEED_POSITION, GUI::FormatValue(deviation)));
    }

    double GetToleranceFor(double) const override { return 0.01; }

    using TaskCmd::StoreResults;
    // This override would hide the other overloads of the base, which the using declaration brings
    // back. A refusal returns false before the result is written.
    bool StoreResults(GUI::ModelC* surveyModel) override
    {
        GUIEx::GModelJvqPersistence values(GUIEx::GModelJvqPersistence::PK_PointResult);
        values.AddItem(AppModel::MI_Delta1, "DeltaE", ODM::DbVariantC::VU_Length);
        return !m_bRefuse && StorePointResult(surveyModel, "East", values);
    }

    bool m_bRefuse = false;
};

class EastController : public MeasController {
public:
    // Only pointers to the model and the command are handed on, so both have to outlive the
    // screen.
    EastController(AppModel& model, EastCmd& command)
    {
        SetModel(&model);
        SetOption(MO_PointsFromMap);
        SetTaskCmd(&command);
    }

protected:
    void SetResultsApplication() override { NameResults("GirderonEast"); }
};

class MeasControllerTest : public SteelTest {
protected:
    MeasControllerTest()
    {
        m_world.SetTimes(0.1, 0.1, 0.1);
        m_world.PlaceStation(1000.0, 1000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        m_world.PlacePrism("P", 1020.004, 1010.0, 101.0);
        m_world.AimAt("P");
    }

    EastController* Open() { return Run(new EastController(MakeModel(), m_command)); }

    void Press(int key)
    {
        Act("[[\"Key\", " + std::to_string(key) + "]]");
        m_clock.Pass(1000);
    }

    /// Without the station.
    static int CountMeasured()
    {
        const ODM::DbTechPointClassFilterC measured(SDI::PositionC::CCF_Measured);
        return ODM::DbTechnicalPointExtentC(GetJob()).Count(&measured);
    }

    static double GetDeviation(const EastController& screen)
    {
        // Starts as undefined, so that an empty item can be told from a deviation of 0.
        double deviation = GMP::UNDEFINED;
        static_cast<const AppModel*>(screen.GetModel())->GetItemVal(AppModel::MI_Delta1, deviation);
        return deviation;
    }

    /// Colours of the arrows on the map.
    static std::string GetArrows(const EastController& screen)
    {
        // The colours are joined without a gap: two arrows would read "greenred" and none gives an
        // empty text, so a comparison also checks how many there are.
        std::string colours;
        const GSV::AppDataManagerC& drawing = *screen.GetGsv()->GetAppDataManager();
        for (const int id : drawing.GetItemIds()) {
            GSV::AppDataItemC item;
            colours += drawing.GetItem(id, item) && item.kind == GSV::ADK_Arrow ? item.colour : "";
        }
        return colours;
    }

    EastCmd m_command;
};

TEST_F(MeasControllerTest, ShowsAndStoresTheDeviationOfEachPoint)
{
    const EastController& screen = *Open();
    Press(GUI::F2);
    EXPECT_NEAR(GetDeviation(screen), 0.004, 3e-4);
    EXPECT_EQ(GetArrows(screen), "green");
    const int before = CountMeasured();
    Press(GUI::F3);
    ASSERT_EQ(CountMeasured(), before + 1);
    EXPECT_TRUE(GMP::IsNAN(GetDeviation(screen))) << "nothing of it stays for the next point";
    EXPECT_EQ(GetArrows(screen), "");

    const auto result = ODM::DbPointResultExtentC(GetJob()).Query().Get();
    ASSERT_FALSE(result.IsNull());
    EXPECT_STREQ(result->GetRoleName(), "East");
    EXPECT_EQ(result->GetApplication()->GetName(), StringC("GirderonEast"));
    ODM::DbVariantC value;
    ASSERT_TRUE(result->GetGenericResult()->GetField("DeltaE", value));
    EXPECT_NEAR(value.GetDoubleVal(), 0.004, 3e-4);

    // 12 mm: seen in red, stored only when the user wants it.
    m_world.PlacePrism("P", 1020.012, 1010.0, 101.0);
    m_world.AimAt("P");
    Press(GUI::F2);
    EXPECT_EQ(GetArrows(screen), "red");
    // A no leaves the measurement and its arrow in place, so the next F3 can ask about the same
    // point again.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Press(GUI::F3);
    EXPECT_EQ(CountMeasured(), before + 1);
    EXPECT_EQ(GetArrows(screen), "red");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Press(GUI::F3);
    EXPECT_EQ(CountMeasured(), before + 2);

    // One key for all of it.
    m_world.PlacePrism("P", 1019.995, 1010.0, 101.0);
    m_world.AimAt("P");
    Press(GUI::F1);
    EXPECT_EQ(CountMeasured(), before + 3);
}

TEST_F(MeasControllerTest, ShowsNoResultOfTheColumnBefore)
{
    const EastController& screen = *Open();
    Press(GUI::F2);
    EXPECT_EQ(GetArrows(screen), "green");
    constexpr int noTarget = 3;
    // The good measurement before this has left an arrow and a deviation, which the failed one has
    // to take away.
    m_world.Fail(noTarget);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Press(GUI::F2);
    EXPECT_TRUE(GMP::IsNAN(GetDeviation(screen)));
    EXPECT_EQ(GetArrows(screen), "");
}

TEST_F(MeasControllerTest, StoresThePointWithItsResultOrNeither)
{
    Open();
    // As its result cannot be stored, the point must not stay in the job alone.
    m_command.m_bRefuse = true;
    const int before = CountMeasured();
    Press(GUI::F2);
    Press(GUI::F3);
    EXPECT_EQ(CountMeasured(), before);
    m_command.m_bRefuse = false;
    Press(GUI::F3);
    EXPECT_EQ(CountMeasured(), before + 1) << "the measurement is still there";
    // Takes the earlier messages away, so that the comparison sees only what the next key brings.
    TakeMessages();
    Press(GUI::F3);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{261U}) << "and now it is not";
}

TEST_F(MeasControllerTest, TakesPointsFromTheMap)
{
    const auto point = AddPoint(GetJob(), "P9", {1020.030, 1008.0, 100.0});
    const EastController& screen = *Open();
    Press(GUI::F2);
    // The tap replaces the result just measured. It uses the coordinates in the job, hence the
    // narrow 1e-6.
    EXPECT_TRUE(screen.GetGsv()->Tap({GetJob(), GSV::OT_Point, point.GetUniqueId()}));
    EXPECT_NEAR(GetDeviation(screen), 0.030, 1e-6);
    EXPECT_EQ(GetArrows(screen), "red");
    const int before = CountMeasured();
    Press(GUI::F3);
    EXPECT_EQ(GetScreen()["info"], "This point is in the job already.");
    EXPECT_EQ(CountMeasured(), before);
    // A new measurement takes the place of the tapped point and ends its selection.
    Press(GUI::F2);
    EXPECT_NEAR(GetDeviation(screen), 0.004, 3e-4);
    EXPECT_EQ(screen.GetGsv()->GetSelection()->GetItemCount(), 0U);
}

TEST_F(MeasControllerTest, HasTheCameraViewOnlyWithACamera)
{
    const std::string showCamera = R"(["ShowView", 0, 3])";
    std::string error;
    EXPECT_TRUE(Open()->GetGsv()->Act(showCamera, error)) << error;
    Act(R"([["Escape"]])");
    // The feature goes away before the second screen opens, which then has to refuse the same
    // request.
    m_world.SetFeature(ABL::SystemStateC::OP_OverviewCamera, false);
    EXPECT_FALSE(Open()->GetGsv()->Act(showCamera, error));
}

TEST_F(MeasControllerTest, AveragesUntilTheUserHasEnough)
{
    TPI::MeasDataC config;
    ASSERT_TRUE(config.Get() && config.SetEDMMode(TPI::MeasDataC::EM_Averaging) && config.Activate());
    const EastController& screen = *Open();
    const int before = CountMeasured();
    Press(GUI::F2);
    EXPECT_EQ(GetKeys(), "Stop Clear View");
    // F2 clears while averaging, so neither a deviation nor anything to store is left.
    Press(GUI::F2);
    EXPECT_EQ(GetKeys(), "Measure Distance Store View");
    EXPECT_TRUE(GMP::IsNAN(GetDeviation(screen)));
    TakeMessages();
    Press(GUI::F3);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{261U}) << "cleared";
    Press(GUI::F2);
    Press(GUI::F1);
    EXPECT_NEAR(GetDeviation(screen), 0.004, 3e-4);
    Press(GUI::F3);
    EXPECT_EQ(CountMeasured(), before + 1);
    Press(GUI::F1);
    // F1 would have stored at the end, but Escape only stops the averaging. What was measured
    // stays, and F3 stores it.
    Act(R"([["Escape"]])");
    m_clock.Pass(1000);
    EXPECT_EQ(CountMeasured(), before + 1) << "only the one who stops it stores";
    Press(GUI::F3);
    EXPECT_EQ(CountMeasured(), before + 2);
}

/// The arrow follows the prism while somebody pushes the column.
TEST_F(MeasControllerTest, FollowsTheColumnWhileTracking)
{
    TPI::MeasDataC config;
    ASSERT_TRUE(config.Get() && config.SetEDMMode(TPI::MeasDataC::EM_Tracking) && config.Activate());
    const EastController& screen = *Open();
    Press(GUI::F2);
    EXPECT_EQ(GetArrows(screen), "green");
    // No key is pressed from here on: the running measurement has to notice the new place by
    // itself, and 25 mm are over the tolerance.
    m_world.PlacePrism("P", 1020.025, 1010.0, 101.0);
    m_world.AimAt("P");
    m_clock.Pass(1000);
    EXPECT_EQ(GetArrows(screen), "red");
    EXPECT_NEAR(GetDeviation(screen), 0.025, 3e-4);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    m_world.HidePrism("P");
    m_clock.Pass(1000);
    EXPECT_EQ(GetArrows(screen), "") << "by now it may be anywhere";
}

TEST_F(MeasControllerTest, ATypedCodeIsTold)
{
    AddPoint(GetJob(), "K1", {1001.0, 1002.0, 100.0}, "KERB");
    auto& dialog = dynamic_cast<ABLEx::SurveyTabbedDialog&>(*Open()->GetTabbedDialog());
    std::string events;
    OBS::ObserverC observer([&events](int event, int) { events += std::to_string(event); });
    observer.Attach(dialog.GetQuickCodeSubject());
    dialog.OnKeyDown('0');
    dialog.OnKeyDown('1');
    EXPECT_EQ(events, "") << "digits choose codes only for those who want it";
    // The switch belongs to no object, so it is turned off again before the test ends.
    ABL::QuickCodeHandlerC::SetOn(true);
    dialog.OnKeyDown('0');
    EXPECT_EQ(events, "");
    dialog.OnKeyDown('1');
    ABL::QuickCodeHandlerC::SetOn(false);
    // Two events have come, 0 and then 1, and both only after the second digit.
    EXPECT_EQ(events, "01");
}

TEST_F(MeasControllerTest, StaysWhenLeavingOnlyEndsTheMeasurement)
{
    m_world.SetTimes(1.0, 1.0, 1.0);
    Open();
    // Act, unlike Press, does not pass the clock, so the measurement still runs when the first
    // Escape comes. That one only ends it; the second one leaves.
    Act(R"([["Key", 1]])");
    ActRefused(R"([["Escape"]])");
    Act(R"([["Escape"]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
}

}  // namespace
}  // namespace GRD
