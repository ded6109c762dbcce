// How long the inspection of a million points takes. Run on demand, in an optimised build:
//   TessellonPartsTests --gtest_also_run_disabled_tests --gtest_filter='Speed*'

#include "GMP_MultipointCurve.h"
#include "GUI_Screen.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbTransaction.h"
#include "PCC_AppModel.h"
#include "PCC_CalculationCommand.h"
#include "PCC_Cylinder.h"
#include "PCC_IfcMesh.h"
#include "PCC_IfcObject.h"
#include "PCC_IfcRingTest.h"
#include "PCC_ProgressDialog.h"
#include "PCC_ReferenceComposite.h"
#include "PCC_Report.h"
#include "PCC_RoadLayer.h"
#include "PCC_SectionsBuilderCmd.h"
#include "PCC_SectionsModel.h"
#include "PCC_Surface.h"
#include "PCC_TunnelLayer.h"
#include "PCC_VectorPointCloud.h"
#include "RCL_SampleDesign.h"
#include "TST_Job.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>

namespace PCC {
namespace {

/// ROWS=250 in the environment takes a quarter of the points.
const int ROWS = std::getenv("ROWS") != nullptr ? std::atoi(std::getenv("ROWS")) : 1000;
// With 1,000 rows the grids have a million points. Where a shape divides by ROWS, fewer rows make
// it coarser but not smaller.
constexpr int COLUMNS = 1000;
constexpr double LENGTH = 40.0;

// Takes a callable that returns true on success; a failure is reported but still timed. Wall time
// comes from the steady clock and processor time from std::clock, so 2 s beside 8 s means four
// busy cores on average.
template <class WorkT>
void Measure(const char* what, const WorkT& work)
{
    const auto start = std::chrono::steady_clock::now();
    const std::clock_t workBefore = std::clock();
    EXPECT_TRUE(work()) << what;
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
    const double allCores = static_cast<double>(std::clock() - workBefore) / CLOCKS_PER_SEC;
    std::printf("%-40s %7.2f s, all cores together %7.2f s\n", what, seconds.count(), allCores);
    std::fflush(stdout);
}

/// Millimetres of noise, the same in each run.
double GetNoise(int i)
{
    // The product of sine and cosine stays between -1 and 1, so the result stays within 2 mm. It
    // depends on the index alone, which keeps runs comparable.
    return 0.002 * std::sin(i * 12.9898) * std::cos(i * 78.233);
}

/// A wall towards east with bulges.
Point GetWallPoint(int row, int column, double inFront)
{
    // The double comes first in the product, so no integer division cuts off the fraction: column
    // 250 gives 40.0 * 250 / 1000 = 10 m.
    const double along = LENGTH * column / COLUMNS;
    const double height = 20.0 * row / ROWS;
    return {500000 + along, 5000000 + inFront + 0.05 * std::sin(along) * std::cos(height), 100 + height};
}

/// A tunnel of 5 m radius towards east.
Point GetTunnelPoint(int row, int column, double outside)
{
    // Row ROWS itself is never reached, so no point at the full turn repeats the one at 0. Row 250
    // of 1,000 is a quarter turn, straight above the axis.
    const double angle = 2.0 * std::numbers::pi * row / ROWS;
    const double radius = 5.0 + outside;
    return {500000 + LENGTH * column / COLUMNS, 5000000 + radius * std::cos(angle), 100 + radius * std::sin(angle)};
}

// Adds the points row by row, so the point of (row, column) is number row * COLUMNS + column, from
// 0. The tests hand the returned pointer straight to SetComparedCloud.
template <class GetPointT>
PointCloudI* MakeCloud(const GetPointT& getPoint)
{
    auto* cloud = new VectorPointCloud;
    for (int row = 0; row < ROWS; ++row) {
        for (int column = 0; column < COLUMNS; ++column) {
            cloud->AddPoint(getPoint(row, column));
        }
    }
    return cloud;
}

// Shares one model between the set-up of a test and the calculation command. Messages are answered
// automatically, since nobody sits at the screen during a measurement.
class SpeedTest : public TST::JobTestC {
protected:
    SpeedTest()
    {
        m_calculation.SetModel(&m_model);
        GUI::ScreenC::Instance()->SetAnswerAll(true);
    }
    // The screen is a single instance that outlives the test, so the setting has to be taken back.
    ~SpeedTest() override { GUI::ScreenC::Instance()->SetAnswerAll(false); }

    AppModel& m_model = *new AppModel;  // the command holds it
    CalculationCommand m_calculation;
};

// Each step builds on what the earlier ones left in the model: mesh, distances, statistics,
// report. Their order matters.
TEST_F(SpeedTest, DISABLED_Wall)
{
    auto* wall = new Surface;
    for (int row = 0; row < ROWS; ++row) {
        for (int column = 0; column < COLUMNS; ++column) {
            const Point point = GetWallPoint(row, column, GetNoise(row * COLUMNS + column));
            wall->AddPoint(point.x, point.y, point.z);
        }
    }
    m_model.SetReference(wall, "Wall");
    // The noise is numbered by columns here and by rows in the wall: with 1,000 rows, point (1, 0)
    // takes number 1 instead of 1000. With equal numbers it would cancel out and leave a plain
    // shift of 10 mm.
    m_model.SetComparedCloud(
        MakeCloud([](int row, int column) { return GetWallPoint(row, column, 0.01 + GetNoise(row + column * ROWS)); }));
    Measure("mesh a wall", [&] { return m_calculation.CalculateMesh(); });
    std::printf("  %u triangles\n", wall->GetMeshInfo().TrianglesCount);
    Measure("compare", [&] { return m_calculation.CalculateProjections(); });
    Measure("statistics and histogram", [&] {
        m_model.UpdateStatistics();
        m_model.UpdateHistogram();
        return !m_model.IsItemEmpty(AppModel::MI_StdDeviation);
    });
    Measure("report", [&] {
        Report report;
        ProgressDialog progress;
        return report.SetModel(&m_model) &&
               report.Write(StringC((m_folder.GetPath() / "report.xml").string()), progress);
    });
}

// The cylinder's axis runs 40 m east, and the points lie about 20 mm outside its radius. Sections
// every 0.1 m over that length, with both ends, make 40 / 0.1 + 1 = 401.
TEST_F(SpeedTest, DISABLED_Sections)
{
    auto* tunnel = new Cylinder;
    tunnel->SetRadius(5.0);
    tunnel->AddPoint({500000, 5000000, 100}, "A");
    tunnel->AddPoint({500000 + LENGTH, 5000000, 100}, "B");
    ASSERT_TRUE(tunnel->Calculate());
    m_model.SetReference(tunnel, "Tunnel");
    m_model.SetComparedCloud(MakeCloud(
        [](int row, int column) { return GetTunnelPoint(row, column, 0.02 + GetNoise(row * COLUMNS + column)); }));
    Measure("compare with a cylinder", [&] { return m_calculation.Execute(); });

    GUI::ModelHandlerC holder;
    holder.SetModel(m_model.m_sectionsModel = new SectionsModel);
    SectionsModel& sections = *m_model.m_sectionsModel;
    sections.SetAxis({500000, 5000000, 100}, {500000 + LENGTH, 5000000, 100});
    sections.SetItemVal(SectionsModel::MI_SecEndDist, LENGTH);
    sections.SetItemVal(SectionsModel::MI_SecInterval, 0.1);
    SectionsBuilderCmd command;
    command.SetModel(&m_model);
    Measure("mesh and cut 401 sections", [&] { return command.Execute(); });
    Measure("cut them again", [&] { return command.Execute(); });
    std::printf("  %zu sections, %u points in the first\n", sections.m_Sections.size(),
                sections.m_Sections.front()->m_Points.GetPointCount());
    // The holder goes at the end of this scope and the fixture's model later, so the model must
    // let go of the pointer first.
    m_model.m_sectionsModel = nullptr;
}

TEST_F(SpeedTest, DISABLED_BuildingModel)
{
    RingT ring;
    auto mesh = std::make_shared<IfcMesh>();
    ASSERT_TRUE(mesh->Create(&ring));
    auto element = std::make_shared<IfcObject>(nullptr);
    element->SetReference(mesh);
    auto* model = new ReferenceComposite;
    model->AddReference(element, {599988, 5199988, 398}, {600012, 5200012, 402});
    m_model.SetReference(model, "Ring");
    // Both arguments run from 0 to 0.00628 * 999 = 6.27, just short of 2 pi. Fewer rows cover a
    // smaller range here: 250 of them end at 1.56.
    m_model.SetComparedCloud(MakeCloud([](int row, int column) {
        return RingT::GetPoint(0.00628 * row, 0.00628 * column, 2.0 + GetNoise(row * COLUMNS + column));
    }));
    Measure("compare with a body of 14,400 faces", [&] { return m_calculation.Execute(); });
}

/// A panel of a facade, 1 m wide, 0.8 m high and 0.3 m thick.
struct PanelT : IfcElementApiI {
    // The bits of i pick the corner: bit 0 the width, bit 1 the thickness, bit 2 the height.
    // Number 5 is binary 101 and lies at +1.0, +0.0, +0.8.
    explicit PanelT(const Point& corner)
    {
        for (int i = 0; i < 8; ++i) {
            m_vertices.push_back({corner.x + (i & 1) * 1.0, corner.y + (i >> 1 & 1) * 0.3, corner.z + (i >> 2) * 0.8});
        }
    }

    const std::vector<IfcPointT>& GetVertices() override { return m_vertices; }
    const std::vector<IfcPointT>& GetNormals() override { return m_normals; }
    const std::vector<unsigned>& GetFaces() override { return m_faces; }
    void GetBoundingBox(IfcPointT& minimum, IfcPointT& maximum) override
    {
        // Corner 0 has no bit set and corner 7 has all three, so in an upright panel the first and
        // the last are the extremes.
        minimum = m_vertices.front();
        maximum = m_vertices.back();
    }

    std::vector<IfcPointT> m_vertices, m_normals;
    // Two triangles for each of the six sides. They run anticlockwise seen from outside: 0, 1, 5
    // has its normal towards -y, away from the body. Another numbering of the corners would turn
    // faces inwards.
    std::vector<unsigned> m_faces{0, 1, 5, 0, 5, 4, 2, 6, 7, 2, 7, 3, 0, 4, 6, 0, 6, 2,
                                  1, 3, 7, 1, 7, 5, 0, 2, 3, 0, 3, 1, 4, 5, 7, 4, 7, 6};
};

// The panels stand in 40 columns and 25 rows and cover the 40 m by 20 m of the wall points. Bulges
// of 5 cm and the shift of -0.05 keep the points 0 to 10 cm in front of the panels.
TEST_F(SpeedTest, DISABLED_Facade)
{
    auto* facade = new ReferenceComposite;
    // Create gets a bare pointer, so each panel has its own allocation, whose address stays the
    // same while the vector grows.
    std::vector<std::unique_ptr<PanelT>> panels;
    for (int i = 0; i < 1000; ++i) {
        const Point corner{500000.0 + i % 40, 5000000.0, 100.0 + 0.8 * (i / 40)};
        panels.push_back(std::make_unique<PanelT>(corner));
        auto mesh = std::make_shared<IfcMesh>();
        ASSERT_TRUE(mesh->Create(panels.back().get()));
        auto element = std::make_shared<IfcObject>(nullptr);
        element->SetReference(mesh);
        facade->AddReference(element, corner, {corner.x + 1.0, corner.y + 0.3, corner.z + 0.8});
    }
    m_model.SetReference(facade, "Facade");
    m_model.SetComparedCloud(MakeCloud([](int row, int column) { return GetWallPoint(row, column, -0.05); }));
    Measure("compare with 1,000 panels", [&] { return m_calculation.Execute(); });
}

/// 10 x 16 cm, over 20 m at 45 degrees to the grid, rising to 6 m.
struct RafterT : PanelT {
    // The base supplies eight corners and the faces, then the loop moves the corners. Bit 0 leads
    // 14 m east, 14 m north and 6 m up, together 20.7 m; bit 1 leads 7 cm west and 7 cm north, 9.9
    // cm wide. The faces still point outwards.
    explicit RafterT(const Point& foot) : PanelT(foot)
    {
        for (std::size_t i = 0; i < m_vertices.size(); ++i) {
            const double along = (i & 1) * 14.0, across = (i >> 1 & 1) * 0.07;
            m_vertices[i] = {foot.x + along - across, foot.y + along + across,
                             foot.z + (i & 1) * 6.0 + (i >> 2) * 0.16};
        }
    }
};

// The rafters lie parallel and 0.71 m apart, but the box of each measures 14.07 m along both axes.
// It overlaps those of up to 28 neighbours on either side, so boxes alone can't tell which rafter
// is nearest.
TEST_F(SpeedTest, DISABLED_Roof)
{
    auto* roof = new ReferenceComposite;
    std::vector<std::unique_ptr<RafterT>> rafters;
    const auto getFoot = [](double number) { return Point{500000.0 + 0.5 * number, 5000000.0 - 0.5 * number, 100.0}; };
    for (int i = 0; i < 800; ++i) {
        rafters.push_back(std::make_unique<RafterT>(getFoot(i)));
        auto mesh = std::make_shared<IfcMesh>();
        ASSERT_TRUE(mesh->Create(rafters.back().get()));
        const Point foot = getFoot(i);
        roof->AddReference(mesh, {foot.x - 0.07, foot.y, foot.z}, {foot.x + 14.0, foot.y + 14.07, foot.z + 6.16});
    }
    m_model.SetReference(roof, "Roof");
    for (const double above : {0.01, 30.0}) {
        m_model.SetComparedCloud(MakeCloud([&](int row, int column) {
            // Columns advance by 0.8 of a rafter: column 5 lies on rafter 4, column 1 between
            // rafters 0 and 1.
            const Point foot = getFoot(0.8 * column);
            const double along = 14.0 * row / ROWS;
            return Point{foot.x + along, foot.y + along, foot.z + 0.16 + along * 6.0 / 14.0 + above};
        }));
        Measure(above < 1.0 ? "compare with 800 rafters" : "the same from far away",
                [&] { return m_calculation.Execute(); });
    }
}

/// A winding road of 2 km, 30 lines with 1,000 vertices each.
unsigned CreateWideRoad(ODM::DbDatabaseC* job)
{
    constexpr int lines = 30;
    constexpr int vertices = 1000;
    ODM::DbTransactionC transaction(job);
    transaction.Begin();
    const auto road = ODM::DbFeatureC::Create(job, "Wide road", {});
    for (int line = 0; line < lines; ++line) {
        const double offset = line - lines / 2;
        std::vector<GMP::Point3DC> points;
        double x = 500000, y = 5000000;
        for (int i = 0; i < vertices; ++i) {
            // The heading swings by up to 0.8 rad to either side. Each line repeats the same walk
            // along the centre in steps of 2 m and sets its offset off at right angles, so
            // vertices with equal i share a cross-section.
            const double direction = 0.8 * std::sin(i / 150.0);
            points.emplace_back(x + offset * std::sin(direction), y - offset * std::cos(direction),
                                400 + i * 0.04 - 0.02 * std::abs(offset));
            x += 2.0 * std::cos(direction);
            y += 2.0 * std::sin(direction);
        }
        GMP::MultipointCurveC curve;
        curve.Create(points.front(), points.back());
        std::for_each(points.begin() + 1, points.end() - 1, [&curve](const auto& point) { curve.AddPoint(point); });
        auto* polyline = new GMP::Polyline3DC;
        const GMP::RefCountPtrC<GMP::GeometryBaseC> geometry(polyline);
        polyline->AddSegment(curve);
        auto link = ODM::DbLayerLinkC::Create(road, ODM::DbFeatureC::Create(job, "Line", geometry));
        if (offset == 0.0) {
            link.SetFlags(ODM::DbLayerLinkC::LLF_Centreline);
        }
    }
    transaction.Commit();
    return road.GetUniqueId();
}

TEST_F(SpeedTest, DISABLED_RoadAndTunnel)
{
    const unsigned road = RCL::CreateSampleRoad(GetJob()).GetUniqueId();
    const unsigned wideRoad = CreateWideRoad(GetJob());
    const unsigned tunnel = RCL::CreateSampleTunnel(GetJob()).GetUniqueId();
    const ODM::DbDatabaseInfoC info("Site");
    for (const auto mode : {ABL::AppSystemInfoC::JM_RoadJob, ABL::AppSystemInfoC::JM_TunnelJob}) {
        ASSERT_TRUE(ABL::AppSystemInfoC::Instance()->ActivateJob(&info, ABL::AppSystemInfoC::eInternalMemory, mode));
    }
    // ASSERT leaves just this lambda, so after a layer that fails to load the test goes on with
    // the next. Loading comes first because the centreline is taken from the loaded layer.
    const auto compare = [this](const char* what, WendpathLayer* layer, unsigned id) {
        ASSERT_TRUE(layer->LoadLayer(id));
        const auto axis = layer->GetLayer()->GetCentreline();
        m_model.SetReference(layer, what);
        // Sweeps from side to side along the whole line.
        m_model.SetComparedCloud(MakeCloud([&axis](int row, int column) {
            // Runs from -4.5 to 4.491 m. Along the axis, the added 0.5 aims at the middle of each
            // row's stretch, so neither end of the line is hit.
            const double across = 9.0 * column / COLUMNS - 4.5;
            return Point::FromGmpPoint(
                axis->ComputePoint(axis->GetLength() * (row + 0.5) / ROWS, across, GetNoise(column))->GetPoint());
        }));
        Measure(what, [this] { return m_calculation.Execute(); });
    };
    compare("compare with a road of 5 lines", new RoadLayer, road);
    compare("compare with a road of 30 lines", new RoadLayer, wideRoad);
    compare("compare with a tunnel", new TunnelLayer, tunnel);
}

}  // namespace
}  // namespace PCC
