/*
 * Drives the results view through its map and menu and checks what the model and the drawn items
 * make of it. The fixture gives the model a horizontal reference at height 100, so the deviation
 * of a point is its height minus 100 unless a test changes the settings or the reference. A test
 * sets its clouds first, then calls Open, which calculates the deviations, connects the view to
 * the model and starts an application around it. From then on taps and menu commands go in through
 * the map, and results are read back from the model, the controls and the map's own items. The
 * helpers that touch the map or a control need Open to have run.
 */
#include "PCC_ResultsController.h"

#include "ABL_MapCommandIds.h"
#include "API_File.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Screen.h"
#include "GUI_SingleControllerApp.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "ODM_DbTechnicalPoint.h"
#include "OS_EventLoop.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CalculationCommand.h"
#include "PCC_ColorScale.h"
#include "PCC_LogIfcCommand.h"
#include "PCC_PlaneHz.h"
#include "PCC_PlaneHzDrawer.h"
#include "PCC_ReferenceSource.h"
#include "PCC_Surface.h"
#include "PCC_SurfaceDrawer.h"
#include "PCC_VectorPointCloud.h"
#include "TST_Screen.h"

#include <cmath>
#include <filesystem>

namespace {

using PCC::AppModel;

/// Points above and below a floor at height 100, on the results view.
class ResultsTest : public TST::ScreenTestC {
protected:
    ResultsTest()
    {
        // Questions are answered without a user, so no test waits for a dialog; a test that needs
        // a certain answer queues it with AnswerNext.
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        auto* floor = new PCC::PlaneHz;
        floor->AddPoint({0, 0, 100}, "F");
        // One point is enough for a horizontal plane, but it has to be there before Calculate.
        floor->Calculate();
        floor->SetDrawer(std::make_shared<PCC::PlaneHzDrawer>());
        m_pModel->SetReference(floor, "Floor");
    }

    ~ResultsTest() override { End(EC_KEY_QUIT); }

    // A point keeps its place in the list as its index, which the tests rely on when they check
    // m_iPointIndex or read a scalar.
    static PCC::VectorPointCloud* MakeCloud(const std::vector<PCC::Point>& points)
    {
        auto* cloud = new PCC::VectorPointCloud;
        for (const PCC::Point& point : points) {
            cloud->AddPoint(point);
        }
        return cloud;
    }

    void Open()
    {
        // The deviations are calculated before the view gets the model, so it opens on finished
        // results. Without a compared cloud this has to succeed as well, since
        // AMeshIsSeenBeforeAnythingIsComparedWithIt opens that way.
        PCC::CalculationCommand calculation;
        calculation.SetModel(m_pModel);
        ASSERT_TRUE(calculation.Execute());
        m_pView = new PCC::ResultsController;
        ASSERT_TRUE(m_pView->SetModel(m_pModel));
        auto* application = new GUI::SingleControllerAppC(15035);
        application->SetController(m_pView);
        Start(application, 15035);
    }

    /// Colours of the items that answer taps, in the order of drawing.
    std::string GetColors(GSV::AppDataKindT kind) const
    {
        std::string colors;
        const GSV::AppDataManagerC& items = *m_pView->GetGsv()->GetAppDataManager();
        for (const int id : items.GetItemIds()) {
            GSV::AppDataItemC item;
            if (items.GetItem(id, item) && item.kind == kind && (item.flags & GSV::ADF_Selectable) != 0) {
                // A blank follows each colour, so two items read "#0000ff #ff0000 " and no item at
                // all gives an empty string.
                colors += item.colour + " ";
            }
        }
        return colors;
    }

    double GetValue(int item) const
    {
        // Starts from NOT_SET, so that a call that writes nothing is not mistaken for a deviation
        // of 0.
        double value = PCC::NOT_SET;
        m_pModel->GetItemVal(item, value);
        return value;
    }

    bool IsShown(int item) const { return !m_pView->GetCtrl(item)->IsHidden(); }

    /// Chooses an entry of the map's menu; false when it is disabled.
    bool Choose(int commandId)
    {
        // The menu is opened anew for each choice, because what is enabled depends on the
        // selection at that moment. ChooseMenuEntry takes the position in this list, not the
        // command id. An entry that is absent gives false just like a disabled one.
        const auto entries = m_pView->GetGsv()->OpenContextMenu(0, 0);
        for (unsigned i = 0; i < entries.size(); ++i) {
            if (entries[i].id == commandId && entries[i].enabled) {
                return m_pView->GetGsv()->ChooseMenuEntry(i);
            }
        }
        return false;
    }

    // Initialised before the constructor's body runs, which already sets the reference on it.
    AppModel* m_pModel = new AppModel;
    // Null until Open; GetColors, IsShown and Choose go through it.
    PCC::ResultsController* m_pView = nullptr;
};

TEST_F(ResultsTest, DrawsPointsInTheColorOfTheirDeviation)
{
    // The deviations are +0.5, -0.5 and +0.501. The last one is over the limit and gets no
    // selectable item, so two colours remain, with the lower point first although it was added
    // second.
    m_pModel->SetComparedCloud(MakeCloud({{10, 10, 100.5}, {20, 10, 99.5}, {30, 10, 100.501}}));
    m_pModel->SetSurveyCloud(MakeCloud({{10, 30, 99.9}}));
    Open();
    // The largest deviation that counts is half a metre. What lies above is drawn later.
    EXPECT_EQ(GetColors(GSV::ADK_Point), "#0000ff #ff0000 ");
    // The only arrow is that of the survey point, 0.1 below the floor and therefore blue.
    EXPECT_EQ(GetColors(GSV::ADK_Arrow), "#0000ff ");

    // With normal vectors on, the same two deviations have to appear as lines and no longer as
    // points. DrawAll brings the map up to date with the changed setting.
    m_pModel->GetConfigModel()->SetItemVal(PCC::AppConfigModel::MI_ShowNormalVector, true);
    m_pView->DrawAll();
    EXPECT_EQ(GetColors(GSV::ADK_Point), "");
    EXPECT_EQ(GetColors(GSV::ADK_Line), "#0000ff #ff0000 ");
}

TEST_F(ResultsTest, ATapShowsThePointAndASecondOneClears)
{
    m_pModel->SetComparedCloud(MakeCloud({{10, 10, 100.2}, {50, 10, 99.9}}));
    Open();
    GSV::GeospatialViewCtrlC& map = *m_pView->GetGsv();
    EXPECT_FALSE(Choose(773));  // nothing to store

    // Hits the second point of the cloud: 99.9 - 100 = -0.1, with its foot on the floor at 100.
    ASSERT_TRUE(map.Tap(50, 10));
    EXPECT_NEAR(GetValue(AppModel::MI_DistDiff), -0.1, 1e-9);
    EXPECT_NEAR(GetValue(AppModel::MI_ProjectedHeight), 100.0, 1e-9);
    EXPECT_TRUE(IsShown(AppModel::MI_Easting));
    EXPECT_FALSE(IsShown(AppModel::MI_Radius));
    EXPECT_FALSE(IsShown(AppModel::MI_PointName));
    EXPECT_EQ(m_pModel->m_CurrentPoint.m_iPointIndex, 1);
    EXPECT_EQ(m_pModel->m_CurrentPoint.m_pCloud, m_pModel->GetComparedCloud());
    // There is no survey cloud here, so this arrow belongs to the tapped point and has the colour
    // of its sign.
    EXPECT_EQ(GetColors(GSV::ADK_Arrow), "#0000ff ");

    ASSERT_TRUE(map.Tap(10, 10));
    EXPECT_NEAR(GetValue(AppModel::MI_DistDiff), 0.2, 1e-9);
    EXPECT_EQ(GetColors(GSV::ADK_Arrow), "#ff0000 ");

    // The same place again takes the selection back: value, arrow and selected object all have to
    // go.
    ASSERT_TRUE(map.Tap(10, 10));
    EXPECT_TRUE(m_pModel->IsItemEmpty(AppModel::MI_DistDiff));
    EXPECT_EQ(GetColors(GSV::ADK_Arrow), "");
    EXPECT_EQ(map.GetSelection()->GetItemCount(), 0u);
}

TEST_F(ResultsTest, ADeviationBeyondTheColoursCatchesTheEye)
{
    m_pModel->SetComparedCloud(MakeCloud({{10, 10, 100.2}, {50, 10, 99.9}}));
    Open();
    // A scale, and whether the deviations +0.2 and -0.1 of the two points lie beyond it. Upwards
    // the highest step decides, not the top: in the third row 0.2 is beyond a step of 0.15 though
    // the scale ends at 0.3. A limit of zero marks nothing: in the fourth row 0.2 is above a step
    // of 0.0, in the fifth -0.1 is below a lowest value of 0.0, and neither counts as beyond.
    struct ScaleT {
        double m_dLowest, m_dHighest, m_dHighestStep;
        bool m_bAboveIsBeyond, m_bBelowIsBeyond;
    };
    for (const ScaleT& c : {ScaleT{-0.05, 0.3, 0.3, false, true},
                            {-0.3, 0.05, 0.05, true, false},
                            {-0.3, 0.3, 0.15, true, false},
                            {-0.3, 0.3, 0.0, false, false},
                            {0.0, 0.05, 0.05, true, false}}) {
        constexpr PCC::Color blue{0, 0, 255}, red{255, 0, 0};
        const auto scale = PCC::ColorScale::Create();
        // The stops go in from low to high. Where the highest step equals the top, as in the first
        // row with 0.3, two red stops share one value, and CalculateScale has to accept that.
        scale->AddStop({blue, c.m_dLowest});
        scale->AddStop({red, c.m_dHighestStep});
        scale->AddStop({red, c.m_dHighest});
        ASSERT_TRUE(scale->CalculateScale());
        m_pModel->GetConfigModel()->m_ColorScale = scale;
        // The taps alternate between the two points, also from one round to the next, because a
        // second tap on the same point would clear the selection instead of showing its text. The
        // new scale takes effect without another calculation.
        ASSERT_TRUE(m_pView->GetGsv()->Tap(10, 10));
        EXPECT_EQ(GetCtrl(AppModel::MI_DistDiff).contains("beyond"), c.m_bAboveIsBeyond);
        ASSERT_TRUE(m_pView->GetGsv()->Tap(50, 10));
        EXPECT_EQ(GetCtrl(AppModel::MI_DistDiff).contains("beyond"), c.m_bBelowIsBeyond);
    }
}

TEST_F(ResultsTest, ShowsWhatTheSettingsMakeOfADeviation)
{
    // All settings are made before Open, so the calculation already works with them.
    m_pModel->GetConfigModel()->SetItemVal(PCC::AppConfigModel::MI_InvertProjectionSign, true);
    m_pModel->SetItemVal(AppModel::MI_UseProjectionOffset, true);
    m_pModel->SetItemVal(AppModel::MI_ProjectionOffset, 0.01);
    m_pModel->SetComparedCloud(MakeCloud({{10, 10, 100.025}}));
    Open();
    // The positive side is now below, and the floor 10 mm deeper.
    const auto projection = m_pView->ComputePointProjection({10, 10, 100.025}, "P");
    // The point is 0.025 above the floor; inverted that is -0.025, and the offset of 0.01 takes it
    // to -0.035. The foot moves down with the offset, from 100 to 99.99.
    EXPECT_NEAR(projection.Distance, -0.035, 1e-9);
    EXPECT_NEAR(projection.ProjectionZ, 99.99, 1e-9);
    EXPECT_EQ(m_pModel->GetItemWStr(AppModel::MI_PointName), StringC("P"));

    // The same foot, but another point.
    EXPECT_NEAR(m_pView->ComputePointProjection({10, 10, 100.1}, "P").Distance, -0.11, 1e-9);
}

TEST_F(ResultsTest, JobPointsAndMeasuredOnesBelongTogether)
{
    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, 2));
    position.SetCoordinates(SDI::CoordinatePointC(20, 10, 100.3));
    const auto point =
        ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), "P7"), position);
    // The same place as the job point: the cloud has {10, 20} where the coordinate object was
    // given 20, 10, so the two take the horizontal values in opposite order.
    auto* survey = MakeCloud({{10, 20, 100.3}});
    // The id ties the cloud's first point to the job point, which is what lets a selection of one
    // find the other.
    survey->AddId(point.GetUniqueId());
    m_pModel->SetSurveyCloud(survey);
    Open();
    GSV::GeospatialViewCtrlC& map = *m_pView->GetGsv();

    const GSV::ObjectKeyC jobPoint{GetJob(), GSV::OT_Point, point.GetUniqueId()};
    // Selects the job's object by its key, not by its place, so no point of a cloud is chosen and
    // the index stays at -1. Name and deviation have to come through the job point.
    ASSERT_TRUE(map.Tap(jobPoint));
    EXPECT_EQ(m_pModel->GetItemWStr(AppModel::MI_PointName), StringC("P7"));
    EXPECT_NEAR(GetValue(AppModel::MI_DistDiff), 0.3, 1e-9);
    EXPECT_EQ(m_pModel->m_CurrentPoint.m_iPointIndex, -1);
    m_pView->OnControllerActivated();  // after a look at another screen
    EXPECT_EQ(m_pModel->GetItemWStr(AppModel::MI_PointName), StringC("P7"));
    EXPECT_NEAR(GetValue(AppModel::MI_DistDiff), 0.3, 1e-9);
    // Starts afresh; with the job point still selected, the arrow below could not show that it
    // selects that point by itself.
    m_pView->ClearSelection();

    // The arrow of the survey selects its job point, too; a tap on that one takes both back.
    unsigned arrow = 0;
    // Ends with the id of the last arrow among the drawn items, which Tap then takes as an object
    // key without a job.
    for (const int id : map.GetAppDataManager()->GetItemIds()) {
        GSV::AppDataItemC item;
        map.GetAppDataManager()->GetItem(id, item);
        arrow = item.kind == GSV::ADK_Arrow ? id : arrow;
    }
    ASSERT_TRUE(map.Tap({nullptr, GSV::OT_AppData, arrow}));
    EXPECT_TRUE(map.GetSelection()->IsSelected(jobPoint));
    EXPECT_EQ(m_pModel->GetItemWStr(AppModel::MI_PointName), StringC("P7"));
    EXPECT_EQ(m_pModel->m_CurrentPoint.m_pCloud, survey);
    ASSERT_TRUE(map.Tap(jobPoint));
    EXPECT_EQ(map.GetSelection()->GetItemCount(), 0u);
    EXPECT_TRUE(m_pModel->IsItemEmpty(AppModel::MI_DistDiff));
}

TEST_F(ResultsTest, ATappedPointOfTheJobHasItsId)
{
    // The job point has a default position, so its name can be found only through the id in the
    // cloud, not by comparing coordinates.
    const auto point =
        ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), "P7"), SDI::PositionC());
    auto* chosen = MakeCloud({{10, 10, 100.2}});
    chosen->AddId(point.GetUniqueId());
    m_pModel->SetComparedCloud(chosen);
    Open();
    ASSERT_TRUE(m_pView->GetGsv()->Tap(10, 10));
    EXPECT_EQ(m_pModel->GetItemWStr(AppModel::MI_PointName), StringC("P7"));
    EXPECT_TRUE(IsShown(AppModel::MI_PointName));
    // Exactly one enabled entry may have this text, otherwise the host's own would stand beside
    // that of the view.
    EXPECT_EQ(std::ranges::count_if(m_pView->GetGsv()->OpenContextMenu(0, 0),
                                    [](const auto& entry) { return entry.enabled && entry.text == L"Turn to point"; }),
              1)
        << "the host's would keep the zenith angle";
    m_pView->ClearSelection();
    EXPECT_FALSE(IsShown(AppModel::MI_PointName));
}

TEST_F(ResultsTest, ATappedPartOfTheBuildingIsShownUntilItIsHidden)
{
    constexpr unsigned beam = 30;

    const std::filesystem::path house = TEST_DATA "/../../../../../Host/Ifc/Tests/Data/house.ifc";
    // The model is put into the job folder before Open, so that the view finds it when it starts.
    std::filesystem::copy(house.lexically_normal(), GetJob()->GetJobFolder());
    m_pModel->SetComparedCloud(MakeCloud({{10, 10, 100.2}}));
    Open();
    // The part is tapped by its object key, which needs no knowledge of where it is drawn.
    m_pView->GetGsv()->GetSelection()->Tap({nullptr, GSV::OT_Ifc, beam});
    EXPECT_EQ(m_pModel->GetItemWStr(AppModel::MI_IfcName), StringC("Beam 1"));
    m_pView->OnControllerActivated();
    EXPECT_EQ(m_pModel->GetItemWStr(AppModel::MI_IfcName), StringC("Beam 1")) << "after a look at another screen";
    EXPECT_TRUE(Choose(ABL::CMD_HIDE_IFC_OBJECTS));
    // Hiding the part must also remove its name, which would otherwise describe something no
    // longer visible.
    EXPECT_TRUE(m_pModel->IsItemEmpty(AppModel::MI_IfcName));
}

TEST_F(ResultsTest, ClearsThroughTheMenu)
{
    m_pModel->SetComparedCloud(MakeCloud({{10, 10, 100.2}}));
    Open();
    // The command is disabled while nothing is chosen; after the tap it is offered and empties the
    // values.
    EXPECT_FALSE(Choose(1021));
    ASSERT_TRUE(m_pView->GetGsv()->Tap(10, 10));
    EXPECT_TRUE(Choose(1021));
    EXPECT_TRUE(m_pModel->IsItemEmpty(AppModel::MI_DistDiff));
    EXPECT_FALSE(Choose(774));  // a plane has no triangles
}

TEST_F(ResultsTest, OneTriangleStandsInForAMesh)
{
    auto* roof = new PCC::Surface;
    for (int x = 0; x <= 10; ++x) {
        for (int y = 0; y <= 10; ++y) {
            // A grid of 11 by 11 points that falls from 100.5 at x = 0 to 100.0 at x = 5 and rises
            // again to 100.5 at x = 10. Both compared points lie 0.1 above it, one on each side,
            // since the surface is at 100.3 for x = 2 and for x = 8.
            roof->AddPoint(x, y, 100.0 + 0.1 * std::abs(x - 5));
        }
    }
    roof->SetDrawer(std::make_shared<PCC::SurfaceDrawer>());
    // Takes the place of the floor that the fixture set.
    m_pModel->SetReference(roof, "Roof");
    m_pModel->SetComparedCloud(MakeCloud({{2, 5, 100.4}, {8, 5, 100.4}}));
    Open();
    const double before = m_pModel->GetComparedCloud()->GetScalar(PCC::ProjectionData::S_Distance, 1);

    // Command 775 needs a picked triangle and 774 starts the picking, so the second is not offered
    // again while that goes on.
    EXPECT_FALSE(Choose(775));
    ASSERT_TRUE(Choose(774));
    EXPECT_FALSE(Choose(774));
    // Faces are lines: a tap near a side takes one.
    ASSERT_TRUE(m_pView->GetGsv()->Tap(2.01, 5.0));
    EXPECT_GE(m_pModel->m_CurrentPoint.m_iTriangle, 0);
    EXPECT_TRUE(m_pModel->IsItemEmpty(AppModel::MI_DistDiff));
    ASSERT_TRUE(Choose(775));
    EXPECT_NE(roof->GetPickedTriangle(), nullptr);
    EXPECT_EQ(m_pModel->m_CurrentPoint.m_mode, AppModel::CurrentPointT::Normal);
    // The plane of the western side rises no more to the east.
    EXPECT_GT(m_pModel->GetComparedCloud()->GetScalar(PCC::ProjectionData::S_Distance, 1), before + 0.3);

    ASSERT_TRUE(Choose(776));
    EXPECT_EQ(roof->GetPickedTriangle(), nullptr);
    // Compared exactly: with the whole mesh back, the same calculation has to give the same
    // number.
    EXPECT_EQ(m_pModel->GetComparedCloud()->GetScalar(PCC::ProjectionData::S_Distance, 1), before);
}

TEST_F(ResultsTest, AMeshIsSeenBeforeAnythingIsComparedWithIt)
{
    auto* wall = new PCC::Surface;
    // All corners have y = 0, so seen from above the wall is only a line, and yet something has to
    // be drawn for it.
    for (const PCC::Point& corner : {PCC::Point{0, 0, 100}, {4, 0, 100}, {4, 0, 103}, {0, 0, 103}}) {
        wall->AddPoint(corner.x, corner.y, corner.z);
    }
    wall->SetDrawer(std::make_shared<PCC::SurfaceDrawer>());
    m_pModel->SetReference(wall, "Wall");
    Open();
    EXPECT_FALSE(m_pView->GetGsv()->GetAppDataManager()->GetItemIds().empty());
}

TEST_F(ResultsTest, ComparesWithPartsOfABuilding)
{
    constexpr unsigned beam = 30;  // runs east from (1005, 2000, 403), 6.5 mm thick in the middle

    const std::filesystem::path house = TEST_DATA "/../../../../../Host/Ifc/Tests/Data/house.ifc";
    std::filesystem::copy(house.lexically_normal(), GetJob()->GetJobFolder());
    m_pModel->SetComparedCloud(MakeCloud({{1007, 2000, 403}}));
    Open();
    EXPECT_FALSE(Choose(772));
    const GSV::ObjectKeyC key{nullptr, GSV::OT_Ifc, beam};
    // Select marks the part without a tap, as a precondition for both the log and command 772.
    m_pView->GetGsv()->GetSelection()->Select(key);

    PCC::LogIfcCommand log;
    log.SetGsvCtrl(m_pView->GetGsv());
    EXPECT_TRUE(log.Execute());
    const StringC file = IO::Path::Combine(IO::Utils::GetFolderPath(IO::F_Data), "IfcLogger.xml");
    const auto size = IO::File::GetSize(API::ToSystemPath(file));
    EXPECT_GT(size, 0u);
    // With nothing selected the command asks first. The queued answer makes it return false, and
    // the unchanged size shows that the file of the beam was left alone.
    m_pView->GetGsv()->GetSelection()->Clear();
    GUI::ScreenC::Instance()->AnswerNext(8);  // the whole model would take the place of the beam
    EXPECT_FALSE(log.Execute());
    EXPECT_EQ(IO::File::GetSize(API::ToSystemPath(file)), size);

    // The selection was cleared above, and 772 is disabled without one.
    m_pView->GetGsv()->GetSelection()->Select(key);
    EXPECT_TRUE(Choose(772));
    EXPECT_EQ(m_pModel->GetReferenceSource(), PCC::RS_Ifc);
    // The point lies on the axis of the beam, so the nearest face is half the thickness away:
    // 0.0065 / 2 = 0.00325, negative because the point is inside.
    EXPECT_NEAR(m_pModel->GetComparedCloud()->GetScalar(PCC::ProjectionData::S_Distance, 0), -0.0065 / 2, 1e-6);
    ASSERT_TRUE(m_pView->GetGsv()->Tap(1007, 2000));
    EXPECT_FALSE(m_pModel->GetItemWStr(AppModel::MI_IfcName).IsEmpty());
    EXPECT_TRUE(IsShown(AppModel::MI_IfcName));

    // The name of a tapped part doesn't stand beside the deviation of a point.
    m_pView->GetGsv()->GetSelection()->Tap(key);
    EXPECT_FALSE(m_pModel->GetItemWStr(AppModel::MI_IfcName).IsEmpty());
    EXPECT_TRUE(m_pModel->IsItemEmpty(AppModel::MI_DistDiff));
}

TEST_F(ResultsTest, ATappedPointOutlastsALookAtAnotherScreen)
{
    m_pModel->SetComparedCloud(MakeCloud({{10, 10, 100.2}, {50, 10, 99.9}}));
    Open();
    ASSERT_TRUE(m_pView->GetGsv()->Tap(50, 10));
    // Opens the screen for a new point; Escape leaves it without storing, and the choice from
    // before must still be there and ready to store.
    ASSERT_TRUE(Choose(773));
    Act(R"([["Escape"]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetActiveController(), m_pView);
    EXPECT_NEAR(GetValue(AppModel::MI_DistDiff), -0.1, 1e-9);
    EXPECT_EQ(m_pModel->m_CurrentPoint.m_iPointIndex, 1);
    EXPECT_TRUE(Choose(773));
}

TEST_F(ResultsTest, APickedPointBecomesAJobPoint)
{
    m_pModel->SetComparedCloud(MakeCloud({{10, 10, 100.2}}));
    // An empty survey cloud, so that the stored point has somewhere to go and is its only one
    // afterwards.
    m_pModel->SetSurveyCloud(new PCC::VectorPointCloud);
    Open();
    ASSERT_TRUE(m_pView->GetGsv()->Tap(10, 10));
    ASSERT_TRUE(Choose(773));
    // The new screen has to be open before keys are sent to it; the second call further down lets
    // it close and the map follow.
    OS::EventLoopC::Get().ProcessPending();
    std::string error;
    ASSERT_TRUE(GUI::ScreenC::Instance()->Act(R"([["Enter", 5480, "N1"], ["Key", 0]])", error)) << error;
    OS::EventLoopC::Get().ProcessPending();

    const auto point = ODM::DbTechnicalPointC::Find(GetJob(), L"N1");
    ASSERT_FALSE(point.IsNull());
    // Exact on purpose: the height must reach the job without any rounding.
    EXPECT_EQ(point->GetPosition().GetHeight(), 100.2);
    ASSERT_EQ(m_pModel->GetSurveyCloud()->GetPointCount(), 1u);
    EXPECT_NEAR(m_pModel->GetSurveyCloud()->GetScalar(PCC::ProjectionData::S_Distance, 0), 0.2, 1e-9);
    EXPECT_EQ(GetColors(GSV::ADK_Arrow), "#ff0000 ");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetActiveController(), m_pView);
}

TEST_F(ResultsTest, AsksBeforeResultsAreLost)
{
    m_pModel->SetComparedCloud(MakeCloud({{10, 10, 100.2}}));
    Open();
    std::string error;
    // The first answer keeps the application, so Act reports failure and exactly one message was
    // shown. The other answer further down lets it end.
    GUI::ScreenC::Instance()->AnswerNext(8);
    EXPECT_FALSE(GUI::ScreenC::Instance()->Act(R"([["Escape"]])", error));
    const auto messages = GUI::ScreenC::Instance()->TakeMessages();
    ASSERT_EQ(messages.size(), 1u);
    EXPECT_EQ(messages[0].m_uNumber, 8002u);
    GUI::ScreenC::Instance()->AnswerNext(4);
    EXPECT_TRUE(GUI::ScreenC::Instance()->Act(R"([["Escape"]])", error)) << error;
    // The application is gone only after the pending events have run.
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
}

}  // namespace
