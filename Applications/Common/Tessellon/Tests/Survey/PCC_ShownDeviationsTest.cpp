/*
 * Checks that a deviation reads the same wherever the program gives it: in the projection behind
 * the map, for a tapped point, in the statistics, in the report, in the job record and in the
 * survey cloud. Each built design brings points with known deviations and is opened once for each
 * entry of SETTINGS. A round goes from Open over the report and the single points to Store and
 * ends with Close, which has to come before the next Open because both use the one screen.
 * SettingsT::Apply gives the expected number, independent of the code under test.
 */
#include "ABL_RunApplication.h"
#include "GUI_ExitCode.h"
#include "GUI_Screen.h"
#include "GUI_SingleControllerApp.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbPointResult.h"
#include "OS_EventLoop.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_BuiltDesignsTest.h"
#include "PCC_CalculationCommand.h"
#include "PCC_CanvasDrawer.h"
#include "PCC_Progress.h"
#include "PCC_Reference.h"
#include "PCC_Report.h"
#include "PCC_ResultsController.h"
#include "PCC_Tokens.h"
#include "PCC_VectorPointCloud.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>

namespace PCC {
namespace {

constexpr double TOLERANCE = 1e-4;

struct SettingsT {
    const char* m_szName;
    bool m_bInverted;
    double m_dShift;

    // The sign is turned first and the shift taken off afterwards, so the shift itself is never
    // inverted: with the second setting a deviation of 0.02 becomes -0.02 - 0.05 = -0.07.
    double Apply(double deviation) const { return (m_bInverted ? -deviation : deviation) - m_dShift; }
};

constexpr SettingsT SETTINGS[] = {{"as delivered", false, 0.0}, {"inverted and shifted", true, 0.05}};

/// The results of a design, and every number that they give of a point.
class ShownDeviationsTest : public BuiltDesignsTest {
protected:
    void Open(const BuiltDesignT& design, const SettingsT& settings)
    {
        m_model = new AppModel;
        m_model->GetConfigModel()->SetItemVal(AppConfigModel::MI_InvertProjectionSign, settings.m_bInverted);
        auto reference = design.m_makeDesign();
        reference->SetDrawer(std::make_shared<CanvasDrawer>());  // numbers only
        // The model takes the bare pointer; release gives up ownership here so that the design is
        // not deleted at the end of Open.
        m_model->SetReference(reference.release(), "Design");
        // A shift of zero switches the offset off instead of applying one of zero.
        m_model->SetItemVal(AppModel::MI_UseProjectionOffset, settings.m_dShift != 0.0);
        m_model->SetItemVal(AppModel::MI_ProjectionOffset, settings.m_dShift);
        auto* cloud = new VectorPointCloud;
        // Keeps the order of the design, so index i means the same point in the cloud, the report
        // and m_points.
        for (const auto& built : design.m_points) {
            cloud->AddPoint(built.m_point);
        }
        m_model->SetComparedCloud(cloud);
        m_model->SetSurveyCloud(new VectorPointCloud);
        m_view = new ResultsController;
        ASSERT_TRUE(m_view->SetModel(m_model));
        CalculationCommand calculation;
        calculation.SetModel(m_model);
        ASSERT_TRUE(calculation.Execute());
        auto* application = new GUI::SingleControllerAppC;
        application->SetController(m_view);
        ASSERT_EQ(ABL::RunApplication(application, nullptr, AT_AppId, 0, 0), 1);
        OS::EventLoopC::Get().ProcessPending();
    }

    static void Close()
    {
        // The pending events have to run after Close, so that the application is gone before the
        // next one starts.
        GUI::ScreenC::Instance()->GetApplication()->Close(EC_KEY_QUIT);
        OS::EventLoopC::Get().ProcessPending();
    }

    /// Of the record that "Store point" leaves in the job.
    double Store(unsigned index, const ProjectionData& shown)
    {
        // Sets by hand what a tap would leave in the model; StorePoint then opens a screen, and
        // the key confirms it.
        m_model->m_CurrentPoint.m_iPointIndex = static_cast<int>(index);
        m_model->m_CurrentPoint.m_pCloud = m_model->GetComparedCloud();
        m_model->m_CurrentPoint.m_projection = shown;
        m_view->StorePoint();
        OS::EventLoopC::Get().ProcessPending();
        std::string error;
        EXPECT_TRUE(GUI::ScreenC::Instance()->Act(R"([["Key", 0]])", error)) << error;
        OS::EventLoopC::Get().ProcessPending();
        double distance = NOT_SET;
        // Goes through the results of the whole job and keeps the last field named "Distance";
        // without one NOT_SET is returned. The inner loop ends when GetField finds no field for
        // the index.
        for (auto result = ODM::DbPointResultExtentC(GetJob()).Query(); !result.IsAtEnd(); result.Next()) {
            std::string key;
            ODM::DbVariantC value;
            for (int i = 0; result.Get()->GetGenericResult()->GetField(i, key, value); ++i) {
                distance = key == "Distance" ? value.GetDoubleVal() : distance;
            }
        }
        return distance;
    }

    /// Of the compared points, one after the other, as the report has them.
    std::vector<double> WriteReport()
    {
        // Takes progress without showing it and never cancels, so the report is written to its
        // end.
        struct SinkT final : ProgressI {
            void SetProgress(float) override {}
            bool IsCancelled() override { return false; }
        } sink;
        const auto path = m_folder.GetPath() / "Report.xml";
        Report report;
        report.SetModel(m_model);
        EXPECT_TRUE(report.Write(StringC(path.string()), sink));
        std::vector<double> deviations;
        bool isInCloud = false;
        const std::string attribute = " dist=\"";
        std::ifstream file(path);
        for (std::string line; std::getline(file, line);) {
            // Once the point cloud has begun the flag stays set, so distances further up in the
            // report are not counted.
            isInCloud = isInCloud || line.find("<PointCloud>") != std::string::npos;
            if (const auto at = line.find(attribute); isInCloud && at != std::string::npos) {
                // Expects at most one distance on a line; stod stops by itself at the closing
                // quote. The blank that begins the search text keeps longer attribute names ending
                // in "dist" from matching.
                deviations.push_back(std::stod(line.substr(at + attribute.size())));
            }
        }
        return deviations;
    }

    AppModel* m_model = nullptr;  ///< held by the view
    ResultsController* m_view = nullptr;
};

TEST_F(ShownDeviationsTest, MapPageStatisticsReportAndJobTellTheSame)
{
    for (const BuiltDesignT& design : m_designs) {
        for (const SettingsT& settings : SETTINGS) {
            SCOPED_TRACE(std::string(design.m_szName) + ", " + settings.m_szName);
            // A failed assertion inside Open leaves only Open; this macro ends the test as well,
            // before the pointers are used.
            ASSERT_NO_FATAL_FAILURE(Open(design, settings));
            const PointCloudI& cloud = *m_model->GetComparedCloud();
            const std::vector<double> reported = WriteReport();
            // Has to be an assertion, because reported is indexed with the cloud's indices below.
            ASSERT_EQ(reported.size(), cloud.GetPointCount());
            // Start values that work as long as some expected deviation is at most 1 and some is
            // at least -1.
            double least = 1.0, most = -1.0;
            unsigned wrong = 0;
            for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
                const double expected = settings.Apply(design.m_points[i].m_dDeviation);
                least = std::min(least, expected);
                most = std::max(most, expected);
                const double drawn = m_view->GetReference()->GetProjection(cloud, i).Distance;
                const double tapped = m_view->ComputePointProjection(cloud.GetPoint(i), "").Distance;
                // Written as "not within" rather than "greater than", so that a NaN counts as
                // wrong too.
                const bool isWrong = std::ranges::any_of(
                    std::array{drawn, tapped, reported[i]},
                    [expected](double deviation) { return !(std::abs(deviation - expected) <= TOLERANCE); });
                wrong += isWrong ? 1 : 0;
            }
            // Counted over the cloud, so a broken design gives one failure and not one for each
            // point.
            EXPECT_EQ(wrong, 0U);

            double value = NOT_SET;
            m_model->GetItemVal(AppModel::MI_MinimumError, value);
            // Both limits are taken after Apply, since an inverted sign turns the largest
            // deviation into the smallest.
            EXPECT_NEAR(value, least, TOLERANCE);
            m_model->GetItemVal(AppModel::MI_MaximumError, value);
            EXPECT_NEAR(value, most, TOLERANCE);

            // Looks for a point whose deviation is exactly -FAULT, so each design has to contain
            // one. Inverted and shifted it is expected as FAULT - 0.05.
            const auto dent = std::ranges::find(design.m_points, -FAULT, &BuiltDesignT::PointT::m_dDeviation);
            const auto index = static_cast<unsigned>(dent - design.m_points.begin());
            const ProjectionData shown = m_view->ComputePointProjection(dent->m_point, "");
            EXPECT_NEAR(Store(index, shown), settings.Apply(-FAULT), TOLERANCE);
            // Storing also adds the point to the survey cloud, which Open left empty, hence index
            // 0.
            EXPECT_NEAR(m_model->GetSurveyCloud()->GetScalar(ProjectionData::S_Distance, 0), settings.Apply(-FAULT),
                        TOLERANCE);
            Close();
        }
    }
}

}  // namespace
}  // namespace PCC
