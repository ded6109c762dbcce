/*
 * Tests how sections are placed along an axis, filled with measured points, drawn, tapped, deleted
 * and reported. The fixture compares a scan of a pipe with its design and attaches a sections
 * model; tests then either run the sections command themselves or open the builder and send it
 * scripted input through Act. In both cases the comparison has to run before the cut, since
 * sections take their deviations from its results. Several tests replace the reference or the
 * cloud and compare again.
 */
#include "GMATEx_Transformations.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_MessageDialog.h"
#include "GUI_Screen.h"
#include "GUI_SingleControllerApp.h"
#include "IO_Utils.h"
#include "OS_EventLoop.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CalculationCommand.h"
#include "PCC_Cylinder.h"
#include "PCC_SectionsBuilderCmd.h"
#include "PCC_SectionsBuilderController.h"
#include "PCC_SectionsModel.h"
#include "PCC_Surface.h"
#include "PCC_VectorPointCloud.h"
#include "TST_Screen.h"
#include "TST_TempFolder.h"

#include <array>
#include <cmath>
#include <fstream>
#include <nlohmann/json.hpp>
#include <numbers>

namespace PCC {
namespace {

TEST(SectionTest, HasItsOwnCoordinates)
{
    Section section;
    section.m_Center = {100.0, 200.0, 10.0};
    // The normal has length 2 on purpose: the results 3 and 2 below are still in metres, so its
    // length must not scale the drawing.
    section.m_Normal = {0.0, 2.0, 0.0};
    const Point point = GMATEx::TransformPoint(section.GetTransformation(), {103.0, 200.0, 12.0});
    EXPECT_NEAR(point.x, 3.0, 1e-12);
    // The point lies in the plane of the section, yet its y is 1: that is where the transformation
    // puts the plane when it gets no argument.
    EXPECT_NEAR(point.y, 1.0, 1e-12);
    EXPECT_NEAR(point.z, 2.0, 1e-12);
}

// The end gets a station of its own even where the interval does not reach it, as 25 does after
// 20. An end that is past a station only by rounding adds none, so 20.000000000000082 still gives
// 3. A range without length needs no interval, and a start behind the end gives no station.
TEST(SectionTest, StandsAtEachStationAndAtTheEnd)
{
    using StationsT = std::vector<double>;
    EXPECT_EQ(GetStations(0.0, 30.0, 10.0), (StationsT{0.0, 10.0, 20.0, 30.0}));
    EXPECT_EQ(GetStations(0.0, 25.0, 10.0), (StationsT{0.0, 10.0, 20.0, 25.0}));
    EXPECT_EQ(GetStations(0.0, 20.000000000000082, 10.0).size(), 3U);
    EXPECT_EQ(GetStations(5.0, 5.0, 0.0), (StationsT{5.0}));
    EXPECT_EQ(GetStations(6.0, 5.0, 1.0), StationsT());
}

/// A pipe of 2 m radius and 20 m length towards north-east, measured 5 cm too wide.
class SectionsTest : public TST::ScreenTestC {
protected:
    SectionsTest()
    {
        // Makes {s, s, 0} a unit vector, so the factors given to MoveAlong below are metres along
        // the axis.
        const double s = std::numbers::sqrt2 / 2.0;
        const Point a{1000.0, 2000.0, 50.0};
        auto* pipe = new Cylinder;
        pipe->SetRadius(2.0);
        pipe->AddPoint(a, "A");
        pipe->AddPoint(a.MoveAlong({s, s, 0.0}, 20.0), "B");
        // A constructor cannot use ASSERT, which returns from the function, so failures here are
        // only recorded.
        EXPECT_TRUE(pipe->Calculate());
        m_model.SetReference(pipe, "Pipe");
        auto* cloud = new VectorPointCloud;
        // 41 rings, 0.5 m apart, cover the pipe from 0 to 20 m, each with 48 points at steps of
        // 7.5 degrees.
        for (int ring = 0; ring <= 40; ++ring) {
            for (int i = 0; i < 48; ++i) {
                const double angle = i * std::numbers::pi / 24.0;
                // The circle is spanned by the horizontal {s, -s, 0}, which is square to the axis,
                // and by the vertical. For i = 0 the point lies about 1.45 m to the east and 1.45
                // m to the south of the axis, which is 2.05 m away.
                const Point around{s * 2.05 * std::cos(angle), -s * 2.05 * std::cos(angle), 2.05 * std::sin(angle)};
                cloud->AddPoint(a.MoveAlong({s, s, 0.0}, 0.5 * ring).MoveAlong(around, 1.0));
            }
        }
        m_model.SetComparedCloud(cloud);
        CalculationCommand calculation;
        calculation.SetModel(&m_model);
        EXPECT_TRUE(calculation.Execute());
        m_sections.SetModel(m_model.m_sectionsModel = new SectionsModel);
        m_holder.SetModel(&m_model);
    }

    // The application is ended first, while its controller can still reach the sections model.
    // Only then is the model detached, before the handlers are destroyed.
    ~SectionsTest() override
    {
        End();
        m_model.m_sectionsModel = nullptr;
    }

    // Needs a model with reference, cloud and sections model in place. The pending events are
    // processed before it returns, so that input can follow at once.
    void Open()
    {
        auto* application = new GUI::SingleControllerAppC;
        auto* builder = new SectionsBuilderController;
        ASSERT_TRUE(builder->SetModel(&m_model));
        application->SetController(builder);
        Start(application, 15035);
        OS::EventLoopC::Get().ProcessPending();
    }

    /// Compares the cloud and cuts it every 5 m: each section has more points than these, all this far off the design.
    void ExpectSections(const Point& from, const Point& to, unsigned points, double deviation, double accuracy)
    {
        constexpr double interval = 5.0;
        const double length = from.DistanceTo(to);
        CalculationCommand calculation;
        calculation.SetModel(&m_model);
        ASSERT_TRUE(calculation.Execute());
        // A new sections model for each call, so that no setting or section of a previous call
        // counts here.
        m_sections.SetModel(m_model.m_sectionsModel = new SectionsModel);
        SectionsModel& sections = *m_model.m_sectionsModel;
        sections.SetAxis(from, to);
        sections.SetItemVal(SectionsModel::MI_SecStartDist, 0.0);
        sections.SetItemVal(SectionsModel::MI_SecEndDist, length);
        sections.SetItemVal(SectionsModel::MI_SecInterval, interval);
        SectionsBuilderCmd command;
        command.SetModel(&m_model);
        ASSERT_TRUE(command.Execute());
        // One section at each full interval and one at the end: 11.358 m gives 0, 5, 10 and
        // 11.358, which is ceil(2.27) + 1 = 4, and 10 m gives 0, 5 and 10.
        ASSERT_EQ(sections.m_Sections.size(), std::ceil(length / interval) + 1.0);
        for (const auto& section : sections.m_Sections) {
            SCOPED_TRACE(section->m_Chainage);
            EXPECT_GT(section->m_Points.GetPointCount(), points);
            for (unsigned i = 0; i < section->m_Points.GetPointCount(); ++i) {
                EXPECT_NEAR(section->m_Points.GetScalar(ProjectionData::S_Distance, i), deviation, accuracy);
            }
        }
    }

    // Declared before the handlers and initialized before the body of the constructor, which
    // already fills it.
    AppModel& m_model = *new AppModel;
    GUI::ModelHandlerC m_holder;
    GUI::ModelHandlerC m_sections;
};

/// Chainages that grow with the northing.
struct NorthwardsT : ReferenceI {
    // Compare writes these scalars and GetProjection reads them; both have to use the same list in
    // the same order.
    static constexpr std::initializer_list<int> FIELDS = {ProjectionData::S_Chainage, ProjectionData::S_OffsetHz,
                                                          ProjectionData::S_OffsetVt};

    ProjectionData Project(const Point& point) override
    {
        ProjectionData projection;
        projection.Chainage = point.y - 1500.0;
        projection.OffsetHz = point.x - 1000.0;
        projection.OffsetVt = point.z - 50.0;
        return projection;
    }
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override
    {
        AppendScalars(cloud, projection, FIELDS);
    }
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override
    {
        return ReadScalars(cloud, pointIndex, FIELDS);
    }
};

TEST_F(SectionsTest, StandAtBothEndsOfWhatWasMeasuredBeyond)
{
    constexpr double length = 11.358;
    // Too wide, too narrow, and too narrow with a dense scan. The sign shows on which side of the
    // wall the points lie.
    const struct {
        double m_dDeviation, m_dSpacing;
    } scans[] = {{0.02, 0.4}, {-0.02, 0.4}, {-0.02, 0.05}};
    for (const auto& scan : scans) {
        SCOPED_TRACE(scan.m_dDeviation);
        auto* pipe = new Cylinder;
        pipe->SetRadius(0.5);
        pipe->AddPoint({1000.0, 2000.0, 50.0}, "A");
        pipe->AddPoint({1000.0 + length, 2000.0, 50.0}, "B");
        ASSERT_TRUE(pipe->Calculate());
        m_model.SetReference(pipe, "Pipe");
        auto* cloud = new VectorPointCloud;
        const double radius = 0.5 + scan.m_dDeviation;
        // The angle between points of a ring, from an arc of at most 0.2 m on the design radius. A
        // spacing of 0.4 gives 0.4 rad and 16 points a ring; 0.05 gives 0.1 rad and 63 points.
        // Both exceed the 12 expected in each section.
        const double turn = std::min(scan.m_dSpacing, 0.2) / 0.5;
        // The scan starts before the pipe and stops behind it, so both end sections have points on
        // either side: with 0.4 m spacing, the last one at 11.358 lies between the rings at 11.3
        // and 11.7.
        for (double along = -0.3; along < length + 0.4; along += scan.m_dSpacing) {
            for (double angle = 0.0; angle < 2.0 * std::numbers::pi; angle += turn) {
                cloud->AddPoint({1000.0 + along, 2000.0 + radius * std::cos(angle), 50.0 + radius * std::sin(angle)});
            }
        }
        m_model.SetComparedCloud(cloud);
        ExpectSections(pipe->m_origin, pipe->GetEndPoint(), 12, scan.m_dDeviation, 0.002);
    }
}

/// A wall of 10 m with a window, from a drawing; measured 20 mm in front of it, beyond both corners, and behind the
/// window.
TEST_F(SectionsTest, StandAtBothCornersOfAWallAndShowNothingInItsWindow)
{
    const TST::TempFolderC folder;
    const auto path = folder.GetPath() / "wall.stl";
    std::ofstream file(path);
    file << "solid wall\n";
    // Corners are given as distance along the wall and height, and written into the plane y =
    // 2000.
    const auto addTriangle = [&file](const std::array<std::array<double, 2>, 3>& corners) {
        file << "facet normal 0 0 0\nouter loop\n";
        for (const auto& [along, up] : corners) {
            file << "vertex " << 1000.0 + along << " 2000 " << 50.0 + up << "\n";
        }
        file << "endloop\nendfacet\n";
    };
    // Four rectangles leave the window open: the wall to its left and right at full height, and
    // the pieces below and above it from 4 to 6 m. Each is split along its diagonal into two
    // triangles.
    for (const auto& [left, right, low, high] :
         std::initializer_list<std::array<double, 4>>{{0, 4, 0, 3}, {6, 10, 0, 3}, {4, 6, 0, 1}, {4, 6, 2, 3}}) {
        addTriangle({{{left, low}, {right, low}, {right, high}}});
        addTriangle({{{left, low}, {right, high}, {left, high}}});
    }
    file << "endsolid\n";
    // The text has to be on disk before the surface reads the file by its path.
    file.close();
    auto wall = std::make_unique<Surface>();
    ASSERT_TRUE(wall->CreateMeshFromFile(nullptr, StringC(path.c_str()), Surface::FK_Stl));
    m_model.SetReference(wall.release(), "Wall");
    auto* cloud = new VectorPointCloud;
    for (double along = -0.47; along < 10.5; along += 0.07) {
        for (double up = 0.03; up < 3.0; up += 0.07) {
            // Points in the window lie 1 m behind the wall. If one of them got into a section, its
            // deviation could not be near the 0.02 expected of all points.
            const bool isWindow = along > 4.0 && along < 6.0 && up > 1.0 && up < 2.0;
            cloud->AddPoint({1000.0 + along, isWindow ? 2001.0 : 1999.98, 50.0 + up});
        }
    }
    m_model.SetComparedCloud(cloud);
    // The section at 5 m goes through the window. Of 43 heights between 0.03 and 2.97 m, the 15
    // from 1.01 to 1.99 m fall into it and 28 remain, hence the limit of 25.
    ExpectSections({1000.0, 2000.0, 50.0}, {1010.0, 2000.0, 50.0}, 25, 0.02, 0.001);
}

/// Between the rings of the scan, on top of the pipe.
TEST_F(SectionsTest, ShowWhatWasMeasuredBesideAScanAsItIs)
{
    constexpr unsigned id = 7;
    const double s = std::numbers::sqrt2 / 2.0;
    auto* measured = new VectorPointCloud;
    // 5.3 m along the pipe is between the rings at 5.0 and 5.5 m, and 0.3 m away from the section
    // at 5 m. A height of 52.02 is 20 mm above the pipe, while the scan is 50 mm above it.
    measured->AddPoint(Point{1000.0, 2000.0, 52.02}.MoveAlong({s, s, 0.0}, 5.3));
    measured->AddId(id);
    m_model.SetSurveyCloud(measured);
    CalculationCommand calculation;
    calculation.SetModel(&m_model);
    ASSERT_TRUE(calculation.Execute());
    Open();
    Act(R"([["Enter", 85, "5"], ["Key", 0]])");
    const auto& sections = m_model.m_sectionsModel->m_Sections;
    ASSERT_EQ(sections.size(), 5U);
    for (const auto& section : sections) {
        const VectorPointCloud& points = section->m_Points;
        // Only the section at 5 m takes the single point, and it comes first in that section, so
        // index 0 has to read 0.02 and the others 0.05.
        const unsigned single = section == sections[1] ? 1 : 0;
        ASSERT_EQ(points.GetIdCount(), single);
        for (unsigned i = 0; i < points.GetPointCount(); ++i) {
            EXPECT_NEAR(points.GetScalar(ProjectionData::S_Distance, i), i < single ? 0.02 : 0.05, 0.005);
        }
    }
    Act(R"([["Key", 2]])");
    const auto map = nlohmann::json::parse(GUI::ScreenC::Instance()->GetMap("#0")->GetJson());
    std::string topmost;
    for (const auto& item : map["items"]) {
        // Keeps the colour of the last item of this kind, as later items are taken to cover
        // earlier ones.
        topmost = item["kind"] == 0 ? std::string(item["colour"]) : topmost;
    }
    EXPECT_EQ(topmost, "#ffaa00") << "its own; the scan is red";
}

/// On a slope of 1 in 2, 0.4 m behind the section.
TEST_F(SectionsTest, HaveInTheirDrawingWhatWasMeasuredBesideThem)
{
    auto slope = std::make_unique<Surface>();
    for (const auto& [along, aside] :
         std::initializer_list<std::array<double, 2>>{{0, -5}, {10, -5}, {10, 5}, {0, 5}}) {
        slope->AddPoint(1000.0 + along, 2000.0 + aside, 50.0 + 0.5 * along);
    }
    slope->SetMeshingParameters({.MeshMethod = 4, .FilterMinDistanceBetweenPoints = 20.0});
    ASSERT_TRUE(slope->CreateMesh(nullptr));
    m_model.SetReference(slope.release(), "Slope");
    auto* measured = new VectorPointCloud;
    // Lies exactly on the slope: 50 + 0.5 * 3.4 = 51.7.
    measured->AddPoint({1003.4, 2001.0, 51.7});
    measured->AddId(1);
    m_model.SetComparedCloud(measured);
    CalculationCommand calculation;
    calculation.SetModel(&m_model);
    ASSERT_TRUE(calculation.Execute());
    SectionsModel& sections = *m_model.m_sectionsModel;
    sections.SetAxis({1000.0, 2000.0, 50.0}, {1010.0, 2000.0, 50.0});
    // Only the start is set, and that has to give a single section.
    sections.SetItemVal(SectionsModel::MI_SecStartDist, 3.0);
    SectionsBuilderCmd command;
    command.SetModel(&m_model);
    ASSERT_TRUE(command.Execute());
    ASSERT_EQ(sections.m_Sections.size(), 1U);
    const Section& section = *sections.m_Sections.front();
    ASSERT_EQ(section.m_Points.GetPointCount(), 1U);
    const Point drawn = GMATEx::TransformPoint(section.GetTransformation(0), section.m_Points.GetPoint(0));
    // Seen along the axis to the east, north is on the left, so a point 1 m to the north is drawn
    // at -1.
    EXPECT_NEAR(drawn.x, -1.0, 0.001);
    // The slope is at 51.5 where the section stands, 1.5 above the axis. The point is drawn there
    // and not at its own height of 1.7, or it would seem to float 0.2 m above the design.
    EXPECT_NEAR(drawn.z, 1.5, 0.001);
}

TEST_F(SectionsTest, AreProposedForAllOfTheNextPipeUnlessTheUserWantedLess)
{
    // Each call has its own sections model, so a range that lives on from one pipe to the next
    // must be kept elsewhere. The values of -1 would show if GetRange filled in nothing. EXPECT is
    // used because ASSERT cannot leave a lambda that returns a value.
    const auto open = [this](double length) {
        auto* pipe = new Cylinder;
        pipe->SetRadius(2.0);
        pipe->AddPoint({1000.0, 2000.0, 50.0}, "A");
        pipe->AddPoint({1000.0, 2000.0 + length, 50.0}, "B");
        EXPECT_TRUE(pipe->Calculate());
        m_model.SetReference(pipe, "Pipe");
        m_sections.SetModel(m_model.m_sectionsModel = new SectionsModel);
        Open();
        double start = -1.0, end = -1.0, interval = -1.0;
        m_model.m_sectionsModel->GetRange(start, end, interval);
        return std::pair(start, end);
    };
    // Accepts the input and ends the application, which has to happen before open starts the next
    // one.
    const auto goOn = [this] {
        Act(R"([["Key", 0]])");
        End();
    };
    EXPECT_EQ(open(50.0), std::pair(0.0, 50.0));
    goOn();
    // The 50 m accepted before were only a proposal, so they must not be carried over to a pipe of
    // 5 m.
    EXPECT_EQ(open(5.0), std::pair(0.0, 5.0));
    goOn();
    EXPECT_EQ(open(10.0), std::pair(0.0, 10.0));
    Act(R"([["Enter", 83, "2"], ["Enter", 84, "8"]])");
    goOn();
    // Here the user had changed the range to 2 to 8, and it stays although this pipe is 20 m long.
    EXPECT_EQ(open(20.0), std::pair(2.0, 8.0));
}

TEST_F(SectionsTest, HaveTheirPointsOnTheAlignment)
{
    m_model.SetAlignment(new NorthwardsT);
    SectionsModel& sections = *m_model.m_sectionsModel;
    sections.SetAxis({1000.0, 2000.0, 50.0}, {1010.0, 2010.0, 50.0});
    SectionsBuilderCmd command;
    command.SetModel(&m_model);
    ASSERT_TRUE(command.Execute());
    ASSERT_FALSE(sections.m_Sections.empty());
    const VectorPointCloud& cloud = sections.m_Sections.front()->m_Points;
    ASSERT_GT(cloud.GetPointCount(), 0U);
    for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
        // Each point needs the chainage of its own place, not one shared by the section. The axis
        // runs to the north-east, so the northing changes across the section as well: a point at
        // 2001 has 501.
        EXPECT_DOUBLE_EQ(cloud.GetScalar(ProjectionData::S_Chainage, i), cloud.GetPoint(i).y - 1500.0);
    }
}

TEST_F(SectionsTest, TakeTheLimitsForTheSignThatTheUserSees)
{
    AppConfigModel& settings = *m_model.GetConfigModel();
    settings.SetItemVal(AppConfigModel::MI_InvertProjectionSign, true);
    settings.SetItemVal(AppConfigModel::MI_CalcMinDist, -0.1);
    settings.SetItemVal(AppConfigModel::MI_CalcMaxDist, 0.01);
    // Drops the results that the constructor had calculated with the other sign.
    m_model.GetComparedCloud()->ClearScalars();
    CalculationCommand calculation;
    calculation.SetModel(&m_model);
    ASSERT_TRUE(calculation.Execute());
    SectionsModel& sections = *m_model.m_sectionsModel;
    sections.SetAxis({1000.0, 2000.0, 50.0}, {1010.0, 2010.0, 50.0});
    SectionsBuilderCmd command;
    command.SetModel(&m_model);
    ASSERT_TRUE(command.Execute());
    ASSERT_FALSE(sections.m_Sections.empty());
    // The pipe was measured 0.05 too wide, which reads -0.05 once inverted. That is within -0.1 to
    // 0.01, whereas 0.05 is not, so points are left only if the limits are applied after the
    // inversion.
    EXPECT_NEAR(sections.m_Sections.front()->m_Points.GetScalar(ProjectionData::S_Distance, 0), -0.05, 0.005);
}

TEST_F(SectionsTest, AreTappedInPlanWhereChainagesOccurTwice)
{
    Open();
    Act(R"([["Enter", 85, "5"], ["Key", 0]])");
    const auto& sections = m_model.m_sectionsModel->m_Sections;
    ASSERT_EQ(sections.size(), 5U);
    for (const auto& section : sections) {
        // With equal chainages, the tapped section can be told from the others only by its place.
        section->m_Chainage = 1.0;
    }
    // A reference into the section, used only until the settings below cut the sections anew.
    const Point& centre = sections[3]->m_Center;
    const std::string place = std::to_string(centre.x) + ", " + std::to_string(centre.y);
    Act(R"([["ShowView", "#0", )" + std::to_string(GSV::VT_Plan) + R"(], ["Zoom", "#0", 100000, )" + place +
        R"(], ["Tap", "#0", )" + place + "]]");
    ASSERT_GE(m_model.m_sectionsModel->m_SelectedPoint, 0);
    double easting = 0.0;
    EXPECT_TRUE(m_model.m_sectionsModel->GetItemVal(AppModel::MI_Easting, easting));
    // The centre is 15 m along the pipe. Neighbouring sections are 5 m away, which is about 3.5 m
    // in easting, so half a metre is enough to tell them apart.
    EXPECT_NEAR(easting, centre.x, 0.5);

    Act(R"([["Key", 6], ["Toggle", 3], ["Key", 0]])");  // other settings cut anew
    double after = 0.0;
    EXPECT_TRUE(m_model.m_sectionsModel->GetItemVal(AppModel::MI_Easting, after));
    // The selection has to survive the new cut and still mean the same point.
    EXPECT_EQ(after, easting);
}

TEST_F(SectionsTest, AreCutAlongThePipe)
{
    Open();
    // Refers to the list inside the sections model, so it shows the result of each later cut and
    // deletion.
    const auto& sections = m_model.m_sectionsModel->m_Sections;
    Act(R"([["Enter", 85, ""], ["Key", 0]])");
    EXPECT_TRUE(sections.empty()) << "without an interval";
    Act(R"([["Enter", 85, "5"], ["Key", 0]])");
    ASSERT_EQ(sections.size(), 5U);
    for (const auto& section : sections) {
        // A ring has 48 points, so the section has to go nearly all the way round.
        EXPECT_GT(section->m_Points.GetPointCount(), 40U) << section->m_Chainage;
        EXPECT_NEAR(section->m_Points.GetScalar(ProjectionData::S_Distance, 0), 0.05, 0.005);
    }
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetScreen()["ctrls"][1]["text"], "0+005.000");

    // The other sign, for the sections and for the cloud; then a limit between the two signs.
    const auto getDistance = [](const PointCloudI& cloud) { return cloud.GetScalar(ProjectionData::S_Distance, 0); };
    Act(R"([["Key", 6], ["Toggle", 3], ["Key", 0]])");
    EXPECT_NEAR(getDistance(sections.front()->m_Points), -0.05, 0.005);
    EXPECT_NEAR(getDistance(*m_model.GetComparedCloud()), -0.05, 0.005);
    // Opening the settings and accepting them unchanged must not invert the sign a second time.
    Act(R"([["Key", 6], ["Key", 0]])");
    EXPECT_NEAR(getDistance(sections.front()->m_Points), -0.05, 0.005);
    // A limit of 0.01 keeps -0.05 but would drop 0.05, so the five sections show that it is
    // applied to the inverted values.
    Act(R"([["Key", 6], ["Enter", 2, "0.01"], ["Key", 0]])");
    ASSERT_EQ(sections.size(), 5U);
    EXPECT_NEAR(getDistance(sections.front()->m_Points), -0.05, 0.005);
    EXPECT_NEAR(getDistance(*m_model.GetComparedCloud()), -0.05, 0.005);
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetScreen()["ctrls"][0]["rowCount"], 5);

    // The answer has to be set before the key that raises the question.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 3]])");
    EXPECT_EQ(sections.size(), 4U);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Act(R"([["Key", 0], ["Key", 11], ["Item", 1], ["Key", 0]])");
    std::ifstream file(IO::Utils::ComposePath(1, IO::F_Data).ToUtf8() + "/Site.xml");
    const std::string report{std::istreambuf_iterator<char>(file), {}};
    EXPECT_NE(report.find("<Section chainage=\"0.000000\">"), std::string::npos);
    // The section at 5 m, shown before, is the one that was deleted; the report is read to see
    // that it is missing there while the first one is still present.
    EXPECT_EQ(report.find("<Section chainage=\"5.000000\">"), std::string::npos);

    // All deleted.
    Act(R"([["Key", 3]])");
    // One round for each of the four sections left, each with its own answer.
    for (int i = 0; i < 4; ++i) {
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        Act(R"([["Key", 3]])");
    }
    EXPECT_TRUE(sections.empty());
    // With nothing left to delete, the key itself has to disappear.
    EXPECT_TRUE(GetScreen()["keys"][3].is_null());
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetScreen()["ctrls"][1]["empty"], true);
}

}  // namespace
}  // namespace PCC
