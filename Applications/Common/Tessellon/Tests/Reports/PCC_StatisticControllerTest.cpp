/*
 * Checks the histogram of the statistics screen twice: first the control alone, by the exact JSON
 * text it hands out, then inside the running screen. For the second test the model gets its
 * distances by hand, and the statistics and histogram are calculated before the controller is
 * started. The texts are then read from the JSON description of the screen, and a key press closes
 * it.
 */
#include "PCC_StatisticController.h"

#include "GUI_Screen.h"
#include "GUI_SingleControllerApp.h"
#include "OS_EventLoop.h"
#include "PCC_AppModel.h"
#include "PCC_HistogramCtrl.h"
#include "PCC_PlaneHz.h"
#include "PCC_VectorPointCloud.h"
#include "TST_ExpectedReport.h"
#include "TST_Screen.h"

#include <nlohmann/json.hpp>

namespace {

constexpr PCC::Color BLUE{0, 0, 255};
constexpr PCC::Color RED{255, 0, 0};

TEST(HistogramCtrl, DescribesScaleAndBothHistograms)
{
    const auto scale = PCC::ColorScale::Create();
    scale->AddStop({BLUE, -0.01});
    scale->AddStop({RED, 0.01});
    // The colours and limits have to be calculated before the control gets the scale.
    scale->CalculateScale();
    PCC::HistogramCtrl ctrl;
    ctrl.SetColorScale(scale, -0.5, 0.5);

    // The positions of the line come out counted from the other end: 0.75 with 2 becomes 0.250,
    // and 0.25 with 6 becomes 0.750.
    ctrl.SetData({{0.5F, 7}}, {{0.75F, 2}, {0.25F, 6}});
    EXPECT_EQ(
        ctrl.GetProperty(PCC::HistogramCtrl::PR_Bins).GetString(),
        StringC(
            R"({"units":"m","metres":1.000000000,"frequencies":[7],"intervals":[-0.0100,0.0100],"colors":["#0000ff","#ff0000"],)"
            R"("line":[[0.250,2],[0.750,6]]})"));
    // One point makes no line, so the key "line" is left out altogether, whereas empty bars still
    // give an empty list.
    ctrl.SetData({}, {{0.5F, 1}});
    EXPECT_EQ(
        ctrl.GetProperty(PCC::HistogramCtrl::PR_Bins).GetString(),
        StringC(
            R"({"units":"m","metres":1.000000000,"frequencies":[],"intervals":[-0.0100,0.0100],"colors":["#0000ff","#ff0000"]})"));

    // The expected report has to exist before the call that sets it off, here a null scale.
    const TST::ExpectedReportC report("colorScale != nullptr");
    ctrl.SetColorScale(nullptr, 0.0, 1.0);
}

class StatisticControllerTest : public TST::ScreenTestC {};

TEST_F(StatisticControllerTest, StatisticsShowTheLastComparison)
{
    auto* model = new PCC::AppModel;
    auto* cloud = new PCC::VectorPointCloud;
    // The limits of 0.5 m count as inside on both sides: 0.5, -0.5 and 0.1 are calculated, and
    // 0.51 is excluded.
    for (const double distance : {0.5, -0.5, 0.51, 0.1}) {
        cloud->AddPoint({});
        // The distance belongs to the point just added, whose index is the count less one. Setting
        // it directly makes a reference and a calculation unnecessary.
        cloud->AddScalar(cloud->GetPointCount() - 1, {PCC::ProjectionData::S_Distance, distance});
    }
    model->SetComparedCloud(cloud);
    model->SetComparedName("Wall");
    model->UpdateStatistics();
    model->UpdateHistogram();

    auto* controller = new PCC::StatisticController;
    controller->SetModel(model);
    auto* application = new GUI::SingleControllerAppC(15035);
    application->SetController(controller);
    Start(application, 15035);

    std::map<int, std::string> texts;
    const auto screen = nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson());
    for (const auto& ctrl : screen["ctrls"]) {
        // Controls without a text get an empty one, so that they too are in the map.
        texts[ctrl["id"]] = ctrl.value("text", "");
    }
    EXPECT_EQ(texts[PCC::AppModel::MI_ComparedName], "Wall");
    EXPECT_EQ(texts[PCC::AppModel::MI_CalculatedPointCount], "3");
    EXPECT_EQ(texts[PCC::AppModel::MI_ExcludedPointCount], "1");
    // Looking it up with brackets would add an empty entry; count() tells a control that isn't on
    // the screen from one without text.
    EXPECT_EQ(texts.count(PCC::AppModel::MI_MinimumChainage), 0u);  // nothing gives chainages
    const auto* histogram =
        dynamic_cast<PCC::HistogramCtrl*>(controller->GetCtrl(PCC::StatisticController::CI_Histogram));
    ASSERT_NE(histogram, nullptr);
    EXPECT_GE(histogram->GetProperty(1).GetString().Find("\"line\""), 0);

    std::string error;
    EXPECT_TRUE(GUI::ScreenC::Instance()->Act(R"([["Key", 0]])", error)) << error;
    // The screen is closed by way of the event loop, so the pending events have to run before the
    // application is gone.
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
}

}  // namespace
