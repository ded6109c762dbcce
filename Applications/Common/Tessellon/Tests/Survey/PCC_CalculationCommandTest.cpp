/*
 * Runs the calculation command on a model and reads the results back from the scalar fields of its
 * clouds. Each test sets a reference, clouds and settings in the model, calls Execute, and often
 * calls it again after a change to see which values are kept, turned or made anew. Messages and
 * key presses go through the one screen object, which the fixture prepares and resets.
 */
#include "GUI_Screen.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CalculationCommand.h"
#include "PCC_PlaneHz.h"
#include "PCC_Surface.h"
#include "PCC_VectorPointCloud.h"
#include "TST_Job.h"

namespace {

using PCC::AppConfigModel;
using PCC::AppModel;
using PCC::Point;
using PCC::ProjectionData;

/// Its chainage is the easting.
struct AlignmentT : PCC::ReferenceI {
    ProjectionData Project(const Point& point) override
    {
        ProjectionData projection;
        projection.Chainage = point.x;
        return projection;
    }
    // Writes the chainage and no distance, so distances found in a cloud after a run with this
    // alignment come from the other reference.
    void Compare(PCC::PointCloudI* cloud, const ProjectionData& projection) override
    {
        PCC::AppendScalars(cloud, projection, {ProjectionData::S_Chainage});
    }
    ProjectionData GetProjection(const PCC::PointCloudI& cloud, unsigned index) override
    {
        return PCC::ReadScalars(cloud, index, {ProjectionData::S_Chainage});
    }
};

class CalculationCommandTest : public TST::JobTestC {
protected:
    CalculationCommandTest()
    {
        m_command.SetModel(&m_model);
        // The screen outlives the fixture, so the destructor has to take this setting back for
        // later tests.
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        // Drops messages left from before, since tests count those of their own runs.
        GUI::ScreenC::Instance()->TakeMessages();
    }
    ~CalculationCommandTest() override { GUI::ScreenC::Instance()->SetAnswerAll(false); }

    // A single point is enough to fix a horizontal plane at its height. The caller gets a raw
    // pointer and passes it on to the model.
    static PCC::ReferenceI* MakePlane(double height)
    {
        auto* plane = new PCC::PlaneHz;
        plane->AddPoint({0, 0, height}, L"1");
        plane->Calculate();
        return plane;
    }

    // All points share x and y of 50, which puts them inside the meshed surface below and gives
    // them a chainage of 50 with AlignmentT.
    static PCC::PointCloudI* MakeCloud(const std::vector<double>& heights)
    {
        auto* cloud = new PCC::VectorPointCloud;
        for (const double height : heights) {
            cloud->AddPoint({50, 50, height});
        }
        return cloud;
    }

    // Rounds to six decimals so that results can be compared exactly with literals: 101 - 100.05
    // is not quite 0.95 in floating point, but is after rounding.
    static std::vector<double> GetValues(const PCC::PointCloudI& cloud, int field = ProjectionData::S_Distance)
    {
        std::vector<double> values;
        for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
            values.push_back(std::round(cloud.GetScalar(field, i) * 1e6) / 1e6);
        }
        return values;
    }

    AppModel& m_model = *new AppModel;  // the command holds it
    PCC::CalculationCommand m_command;
};

TEST_F(CalculationCommandTest, MeshesASurfaceOnce)
{
    // A flat grid of 34 by 34 points, 3 m apart at height 10. The cloud heights 12 and 9.5
    // therefore give 2 and -0.5.
    auto* surface = new PCC::Surface;
    for (int i = 0; i <= 99; i += 3) {
        for (int j = 0; j <= 99; j += 3) {
            surface->AddPoint(i, j, 10);
        }
    }
    m_model.SetReference(surface, L"Floor");
    m_model.SetComparedCloud(MakeCloud({12, 9.5}));
    ASSERT_TRUE(m_command.Execute());
    EXPECT_EQ(GetValues(*m_model.GetComparedCloud()), (std::vector{2.0, -0.5}));
    unsigned triangles = 0;
    m_model.GetItemVal(AppModel::MI_ReferenceTotalTriangles, triangles);
    EXPECT_EQ(triangles, surface->GetMeshInfo().TrianglesCount);
    EXPECT_EQ(GUI::ScreenC::Instance()->TakeMessages().size(), 1U);

    // Nothing has changed since the first run, which gave one message. A silent second run shows
    // that the surface is not meshed again.
    ASSERT_TRUE(m_command.Execute());
    EXPECT_TRUE(GUI::ScreenC::Instance()->TakeMessages().empty());
}

TEST_F(CalculationCommandTest, TellsWhyASurfaceHasNoMesh)
{
    // Six by five points, 100 m apart, from (0, 0) to (500, 400).
    auto* surface = new PCC::Surface;
    for (int i = 0; i < 30; ++i) {
        surface->AddPoint(100.0 * (i % 6), 100.0 * (i / 6), 10);
    }
    m_model.SetReference(surface, L"Floor");
    m_model.SetComparedCloud(MakeCloud({12}));
    EXPECT_FALSE(m_command.Execute());
    EXPECT_FALSE(m_model.GetComparedCloud()->HasScalarField(ProjectionData::S_Distance));
    const auto messages = GUI::ScreenC::Instance()->TakeMessages();
    ASSERT_EQ(messages.size(), 1U);
    EXPECT_EQ(messages[0].m_uNumber, 8009U);
    // The message has to carry the reason held in the surface's own mesh result; Find gives -1
    // when the text is not in it.
    EXPECT_NE(messages[0].m_strText.Find(surface->GetMeshResult().Message), -1) << messages[0].m_strText;
}

TEST_F(CalculationCommandTest, ShowsDistancesAsTheUserWantsThem)
{
    // The offset of 0.05 moves the plane towards its plus side, which inverting turns downwards.
    // With the offset alone the plane is at 100.05, and 101 gives 0.95. With both it is at 99.95,
    // and 101 gives -(101 - 99.95) = -1.05.
    const struct {
        bool m_bInverted, m_bOffset;
        std::vector<double> m_distances, m_projectedHeights;
    } cases[] = {
        {false, false, {1, -1}, {100, 100}},
        {true, false, {-1, 1}, {100, 100}},
        {false, true, {0.95, -1.05}, {100.05, 100.05}},
        {true, true, {-1.05, 0.95}, {99.95, 99.95}},
    };
    m_model.SetReference(MakePlane(100), L"Floor");
    for (const auto& c : cases) {
        m_model.GetConfigModel()->SetItemVal(AppConfigModel::MI_InvertProjectionSign, c.m_bInverted);
        m_model.SetItemVal(AppModel::MI_UseProjectionOffset, c.m_bOffset);
        // A new cloud for each case, so no distances made under the previous settings are left in
        // it.
        m_model.SetComparedCloud(MakeCloud({101, 99}));
        ASSERT_TRUE(m_command.Execute());
        EXPECT_EQ(GetValues(*m_model.GetComparedCloud()), c.m_distances);
        EXPECT_EQ(GetValues(*m_model.GetComparedCloud(), ProjectionData::S_ProjectionZ), c.m_projectedHeights);

        // One more point makes all new, and no distance is turned or moved twice.
        m_model.GetComparedCloud()->AddPoint({0, 0, 101});
        ASSERT_TRUE(m_command.Execute());
        auto expected = c.m_distances;
        // The added point is as high as the first one, and on a horizontal plane x and y make no
        // difference, so both have the same distance.
        expected.push_back(expected.front());
        EXPECT_EQ(GetValues(*m_model.GetComparedCloud()), expected);
    }
}

TEST_F(CalculationCommandTest, GivesDistancesThatAreThereTheNewSign)
{
    const auto calculate = [this](bool isInverted) {
        m_model.GetConfigModel()->SetItemVal(AppConfigModel::MI_InvertProjectionSign, isInverted);
        EXPECT_TRUE(m_command.Execute());
        return GetValues(*m_model.GetComparedCloud());
    };
    m_model.SetReference(MakePlane(100), L"Floor");
    m_model.SetComparedCloud(MakeCloud({101}));
    EXPECT_EQ(calculate(false), std::vector{1.0});
    EXPECT_EQ(calculate(true), std::vector{-1.0});
    // The sign is the same as in the run before, so the distance must not be turned back to 1.
    EXPECT_EQ(calculate(true), std::vector{-1.0});
    m_model.SetItemVal(AppModel::MI_UseProjectionOffset, true);
    // Without its scalars the cloud has to be measured again, now with the offset.
    m_model.GetComparedCloud()->ClearScalars();
    EXPECT_EQ(calculate(true), std::vector{-1.05});
    // Negating -1.05 would give 1.05. The offset changes sides as well, taking the plane from
    // 99.95 to 100.05, so the result is 0.95.
    EXPECT_EQ(calculate(false), std::vector{0.95});
}

TEST_F(CalculationCommandTest, AddsChainagesToDistancesThatAreThere)
{
    m_model.GetConfigModel()->SetItemVal(AppConfigModel::MI_InvertProjectionSign, true);
    m_model.SetReference(MakePlane(100), L"Floor");
    m_model.SetComparedCloud(MakeCloud({101}));
    m_model.SetSurveyCloud(MakeCloud({102}));
    ASSERT_TRUE(m_command.Execute());
    // The distances are already inverted when the alignment arrives. The second run must add
    // chainages only; turning the sign again would make -1 into 1.
    m_model.SetAlignment(new AlignmentT);
    ASSERT_TRUE(m_command.Execute());
    EXPECT_EQ(GetValues(*m_model.GetComparedCloud()), std::vector{-1.0});
    EXPECT_EQ(GetValues(*m_model.GetSurveyCloud()), std::vector{-2.0});
    EXPECT_EQ(GetValues(*m_model.GetSurveyCloud(), ProjectionData::S_Chainage), std::vector{50.0});
}

TEST_F(CalculationCommandTest, CanBeCancelled)
{
    m_model.SetReference(MakePlane(100), L"Floor");
    m_model.SetComparedCloud(MakeCloud(std::vector<double>(5000, 101.0)));
    auto* screen = GUI::ScreenC::Instance();
    // Served when the dialog appears; pressed once it can be.
    screen->PostRequest([screen] {
        std::string error;
        EXPECT_TRUE(screen->Act(R"([["Key", 5]])", error)) << error;
    });
    EXPECT_FALSE(m_command.Execute());
    // A cancelled run leaves no partial distances that a later run could take for finished ones.
    EXPECT_EQ(m_model.GetComparedCloud()->GetScalarCount(ProjectionData::S_Distance), 0U);
    // The key press was posted only once, so this run goes through to its end.
    EXPECT_TRUE(m_command.Execute());
}

TEST_F(CalculationCommandTest, HasNothingToDoWithoutPoints)
{
    m_model.SetReference(MakePlane(100), L"Floor");
    // With no compared cloud set, and below with an empty one, there is no work, which counts as
    // success.
    EXPECT_TRUE(m_command.Execute());
    m_model.SetComparedCloud(new PCC::VectorPointCloud);
    EXPECT_TRUE(m_command.Execute());
}

}  // namespace
