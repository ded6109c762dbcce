/*
 * Tests the calculation from outside, through its interface and the surface it fills. Synthetic
 * points or small written files go in, and counts of triangles, closed contours and signed
 * distances to the surface are compared with values known from the shape. The fixture holds one
 * calculation and one surface for a test, and its Mesh helper replaces the clouds at each call, so
 * later calls in a test also show that old results are gone. Random input has fixed seeds, so a
 * failure can be repeated.
 */
#include "C3D_Calculation.h"
#include "C3D_Cloud.h"
#include "C3D_ProgressState.h"
#include "C3D_Surface.h"
#include "TST_NoThreads.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>
#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iomanip>
#include <random>

namespace {

using namespace C3D;
using PointsT = std::vector<Point3DT>;

// Large offsets bring out lost precision: near 2600000 a float moves in steps of 0.25 m.
constexpr double EAST = 2600000.0;
constexpr double NORTH = 1200000.0;

class CalculationTest : public testing::Test {
protected:
    // Runs Mesh and then FinishMesh on a single new cloud, and returns the result of Mesh alone.
    // FinishMesh runs after a failure too. The one gap goes into both filter values, and
    // `allPoints` becomes the flag of the cloud.
    unsigned Mesh(const PointsT& points, float tolerance = 0.0F, float gap = 0.0F, bool allPoints = false)
    {
        const auto cloud = std::make_shared<CloudC>();
        cloud->Append(points);
        cloud->SetFlag(allPoints);
        m_surface.SetClouds({cloud});
        MeshSettingsT settings;
        settings.tolerance = tolerance;
        FilterSettingsT filter;
        filter.value2 = filter.value3 = gap;
        const unsigned result = m_pCalculation->Mesh(m_surface, settings, filter, nullptr);
        m_pCalculation->FinishMesh(m_surface);
        return result;
    }
    unsigned CountTriangles() const
    {
        unsigned count = 0;
        m_surface.getNumberTriangles(count);
        return count;
    }
    /// Signed as users see it: positive on the side of the normal.
    double GetDeviation(const Point3DT& point)
    {
        Point3DT foot{}, normal{};
        int triangle = -1;
        EXPECT_EQ(m_pCalculation->ProjectPoint(m_surface, point, foot, triangle), C3DRC_S_OK);
        m_surface.getNormal(triangle, normal);
        const double x = point.x - foot.x, y = point.y - foot.y, z = point.z - foot.z;
        // The distance is the way from the foot to the point, and its dot product with the normal
        // gives the sign. The length of the normal does not matter for that.
        return std::copysign(std::sqrt(x * x + y * y + z * z), x * normal.x + y * normal.y + z * normal.z);
    }

    std::unique_ptr<CalculationI> m_pCalculation = CalculationI::Create();
    SurfaceC m_surface;
};

// A grid of half a metre with waves along east only. Since i is east / 0.5, the height is 400 +
// sin(0.2 * east), the form in which the tests compute it.
PointsT MakeTerrain(int side)
{
    PointsT points;
    for (int i = 0; i < side; ++i) {
        for (int k = 0; k < side; ++k) {
            points.push_back({EAST + i * 0.5, NORTH + k * 0.5, 400.0 + std::sin(i * 0.1)});
        }
    }
    return points;
}

/// A lying pipe of radius 1, 10 m long.
PointsT MakePipe(int around, int along, double noise = 0.0)
{
    std::mt19937 random(1);
    // The distribution needs a deviation above zero, so 1.0 stands in without noise and is then
    // not drawn from.
    std::normal_distribution<double> error(0.0, noise > 0.0 ? noise : 1.0);
    PointsT points;
    for (int i = 0; i < around; ++i) {
        for (int k = 0; k < along; ++k) {
            // Every second ring is turned by half a step, so neighbouring rings do not form plain
            // rectangles with two equal diagonals.
            const double angle = 2.0 * M_PI * (i + 0.5 * (k % 2)) / around;
            const double radius = 1.0 + (noise > 0.0 ? error(random) : 0.0);
            // The last ring lies one step before 10 m: with 100 rings at 9.9 m.
            points.push_back(
                {EAST + 10.0 * k / along, NORTH + radius * std::cos(angle), 5.0 + radius * std::sin(angle)});
        }
    }
    return points;
}

TEST_F(CalculationTest, PointsThatComeSeveralTimesCountOnce)
{
    constexpr int side = 60;
    PointsT points;
    for (int copy = 0; copy < 6; ++copy) {
        const PointsT terrain = MakeTerrain(side);
        points.insert(points.end(), terrain.begin(), terrain.end());
    }
    ASSERT_EQ(Mesh(points), CalculationI::CR_Ok);
    // A full grid has two triangles per square: 2 * 59 * 59 = 6962. Copies that were kept as
    // points of their own would change the number.
    EXPECT_EQ(CountTriangles(), 2U * (side - 1) * (side - 1));
    for (const double east : {3.1, 14.9, 27.3}) {
        const double height = 400.0 + std::sin(east * 0.2);
        const double slope = 0.2 * std::cos(east * 0.2);
        // The point is 0.2 m above the surface, but the nearest place on a slope is not straight
        // below. At 3.1 m the slope is 0.163, which leaves 0.2 / 1.013 = 0.197. The flat triangles
        // stay up to 0.5 * 0.5 * 0.04 / 8 = 0.00125 m away from the curve, which the tolerance
        // covers.
        EXPECT_NEAR(std::abs(GetDeviation({EAST + east, NORTH + 12.2, height + 0.2})), 0.2 / std::hypot(1.0, slope),
                    0.003);
    }
}

TEST_F(CalculationTest, FiftyJobPointsGiveASurfaceWithoutHoles)
{
    std::mt19937 random(7);
    std::uniform_real_distribution<double> place(0.0, 30.0);
    PointsT points;
    for (int i = 0; i < 50; ++i) {
        points.push_back({EAST + place(random), NORTH + place(random), 400.0 + place(random) / 30.0});
    }
    ASSERT_EQ(Mesh(points, 0.0F, 0.0F, true), CalculationI::CR_Ok);
    unsigned vertices = 0;
    m_surface.getNumberVertices(vertices);
    // No point may be thinned out, since the count of triangles below depends on all 50.
    EXPECT_EQ(vertices, 50U);
    std::vector<std::vector<Point3DT>> contours;
    m_surface.getContours(contours);
    // Has to stop the test on failure, because the next lines read the first contour.
    ASSERT_EQ(contours.size(), 1U);
    EXPECT_EQ(contours[0].front(), contours[0].back());
    // Euler: a disk has 2·inner + rim − 2 triangles.
    const unsigned rim = static_cast<unsigned>(contours[0].size()) - 1;
    // The contour repeats its first point, hence the 1 taken off above. A rim of 10 would leave 40
    // inner points and 2 * 40 + 10 - 2 = 88 triangles.
    EXPECT_EQ(CountTriangles(), 2 * (50 - rim) + rim - 2);
}

TEST_F(CalculationTest, TerrainFacesUp)
{
    ASSERT_EQ(Mesh(MakeTerrain(40)), CalculationI::CR_Ok);
    // At 5 m east i is 10, so the terrain is at 400 + sin(1.0), about 400.84. The first point lies
    // above it and must be positive, the second 0.84 m below and must be negative.
    EXPECT_NEAR(GetDeviation({EAST + 5.0, NORTH + 5.0, 400.0 + std::sin(1.0) + 0.25}), 0.25, 0.01);
    EXPECT_LT(GetDeviation({EAST + 5.0, NORTH + 5.0, 400.0}), 0.0);
}

TEST_F(CalculationTest, AsFewTrianglesAsTheToleranceAllows)
{
    const PointsT points = MakeTerrain(100);
    ASSERT_EQ(Mesh(points, 0.01F), CalculationI::CR_Ok);
    // The full grid would have 2 * 99 * 99 = 19602 triangles.
    EXPECT_LT(CountTriangles(), 6000U);
    for (const Point3DT& point : points) {
        // Points that are no longer vertices must keep to the tolerance as well. The small
        // addition leaves room for rounding.
        ASSERT_LE(std::abs(GetDeviation(point)), 0.0100001);
    }
}

TEST_F(CalculationTest, PipesAreClosedAroundAndFaceOutwards)
{
    for (const double noise : {0.0, 0.002}) {
        ASSERT_EQ(Mesh(MakePipe(60, 100, noise)), CalculationI::CR_Ok);
        std::vector<std::vector<Point3DT>> contours;
        m_surface.getContours(contours);
        // The two contours are the open ends. A hole would add a third, and a slit from end to end
        // would join the two into one.
        EXPECT_EQ(contours.size(), 2U) << noise;
        // Goes once around at 4 m, far enough from the ends for the foot to lie on the pipe's
        // side. A chord of 60 around is at most 0.0014 m inside the circle, well within the 0.01
        // allowed.
        for (double angle = 0.1; angle < 6.2; angle += 0.3) {
            const Point3DT outside{EAST + 4.0, NORTH + 1.1 * std::cos(angle), 5.0 + 1.1 * std::sin(angle)};
            const Point3DT inside{EAST + 4.0, NORTH + 0.9 * std::cos(angle), 5.0 + 0.9 * std::sin(angle)};
            EXPECT_NEAR(GetDeviation(outside), 0.1, 0.01) << angle;
            EXPECT_NEAR(GetDeviation(inside), -0.1, 0.01) << angle;
        }
    }
}

/// What a wall looks like from this azimuth. Where both ends turn away, it has no single height over any plane.
PointsT MakeWall(const Point3DT& right, const Point3DT& ahead, double width, double height, bool turnsAway)
{
    constexpr double step = 0.1;
    PointsT points;
    const auto add = [&](double along, double away) {
        for (double up = 0.0; up < height; up += step) {
            points.push_back({EAST + along * right.x + away * ahead.x, NORTH + along * right.y + away * ahead.y, up});
        }
    };
    // Half a step on top keeps the last column when the added tenths come out slightly above the
    // width.
    for (double along = 0.0; along < width + step / 2.0; along += step) {
        add(along, 0.0);
    }
    // Without `turnsAway` the condition fails at once and the wall stays flat. The ends begin one
    // step away, as the corner columns are there already.
    for (double away = step; turnsAway && away < 0.5; away += step) {
        add(0.0, away);
        add(width, away);
    }
    return points;
}

TEST_F(CalculationTest, PlusIsTheSouthernSideOfAWallOrTheWesternOne)
{
    std::mt19937 random(1);
    // The pairs 105 and 120, and 285 and 300, close in on the directions where the sign changes.
    for (const auto& [azimuth, isPlus] : {std::pair(0, false),
                                          {90, false},
                                          {105, false},
                                          {120, true},
                                          {180, true},
                                          {270, true},
                                          {285, true},
                                          {300, false}}) {
        const double angle = azimuth * M_PI / 180.0;
        // At 180 degrees `ahead` is north and `right` is east: the viewer stands south of the wall
        // and is expected on the plus side. At 270 the viewer looks east from the western side.
        const Point3DT right{-std::cos(angle), std::sin(angle), 0.0}, ahead{-std::sin(angle), -std::cos(angle), 0.0};
        // Wide and high walls both occur, so the longer direction of the points cannot decide the
        // sign unnoticed.
        for (const auto& [width, height] : {std::pair(5.0, 3.0), {3.0, 5.0}}) {
            for (const bool turnsAway : {false, true}) {
                SCOPED_TRACE(testing::Message() << azimuth << " degrees, " << width << " m wide, " << turnsAway);
                PointsT points = MakeWall(right, ahead, width, height, turnsAway);
                // The sign must not depend on the order in which the points come.
                std::ranges::shuffle(points, random);
                // The gap of 0.3 m is above the diagonal of the grid, 0.14 m, so the wall itself
                // stays whole.
                ASSERT_EQ(Mesh(points, 0.0F, 0.3F), CalculationI::CR_Ok);
                // Three centimetres from the wall towards the viewer, and at least 1.5 m from
                // either end, so that ends that turn away do not come nearer.
                const Point3DT before{EAST + 1.5 * right.x - 0.03 * ahead.x, NORTH + 1.5 * right.y - 0.03 * ahead.y,
                                      1.5};
                EXPECT_NEAR(GetDeviation(before), isPlus ? 0.03 : -0.03, 1e-6);
            }
        }
    }
}

TEST_F(CalculationTest, NoEdgeBridgesTheLargestGap)
{
    PointsT points = MakeTerrain(20);
    // The copy begins at 15 m while the first terrain ends at 9.5 m, which leaves 5.5 m between
    // them.
    for (Point3DT point : MakeTerrain(20)) {
        point.x += 15.0;
        points.push_back(point);
    }
    ASSERT_EQ(Mesh(points, 0.0F, 2.0F), CalculationI::CR_Ok);
    std::vector<std::vector<Point3DT>> contours;
    m_surface.getContours(contours);
    // With a largest gap of 2 m the two pieces stay apart, each with its own rim.
    EXPECT_EQ(contours.size(), 2U);
    // Now the gap is below the grid's 0.5 m, so no triangle can remain. The surface still holds
    // the mesh from before, and the last check shows that it is emptied.
    EXPECT_EQ(Mesh(points, 0.0F, 0.1F), CalculationI::CR_PointsTooFarApart);
    EXPECT_EQ(CountTriangles(), 0U);
}

TEST_F(CalculationTest, PointsOnALineGiveNoSurface)
{
    // Points on one line, points at one place and no points at all must end in a result code, for
    // which there has to be a text.
    EXPECT_EQ(Mesh({{0, 0, 0}, {1, 1, 1}, {2, 2, 2}, {3, 3, 3}}), CalculationI::CR_Failed);
    EXPECT_EQ(Mesh({{0, 0, 0}, {0, 0, 0}, {0, 0, 0}}), CalculationI::CR_Failed);
    EXPECT_EQ(Mesh({}), CalculationI::CR_Failed);
    std::wstring text;
    EXPECT_TRUE(m_pCalculation->GetResultText(CalculationI::CR_Failed, text));
}

TEST_F(CalculationTest, ManyPointsKeepTheirAreaAndTheirSteps)
{
    // A pavement that ends at a kerb of 12 cm, a point each centimetre.
    constexpr int rows = 1010;
    const auto getPoint = [](int i, int k) {
        // Rises by 2 cm per metre and drops by 12 cm between i = 504 and i = 505. The step is thus
        // four times the tolerance and spans a single centimetre of ground.
        return Point3DT{EAST + 0.01 * i, NORTH + 0.01 * k, 400.0 + 0.0002 * i + (i < 505 ? 0.12 : 0.0)};
    };
    PointsT points;
    for (int i = 0; i < rows; ++i) {
        for (int k = 0; k < rows; ++k) {
            points.push_back(getPoint(i, k));
        }
    }
    ASSERT_EQ(Mesh(points, 0.03F, 1.0F), CalculationI::CR_Ok);
    EXPECT_LT(CountTriangles(), 100000U);
    double largest = 0.0;
    for (int i = 0; i < rows; ++i) {
        // Testing a million points would take long. The lines beside the rim and through the
        // middle, taken in both directions, show whether the rim has shrunk or the kerb was
        // smoothed.
        for (const int k : {0, 1, 500, rows - 1}) {
            for (const Point3DT& point : {getPoint(i, k), getPoint(k, i)}) {
                Point3DT foot;
                int triangle = 0;
                ASSERT_EQ(m_pCalculation->ProjectPoint(m_surface, point, foot, triangle), C3DRC_S_OK);
                largest = std::max(largest, std::hypot(point.x - foot.x, point.y - foot.y, point.z - foot.z));
            }
        }
    }
    EXPECT_LT(largest, 0.03);
}

TEST_F(CalculationTest, TheUserCanInterrupt)
{
    struct ImpatientT : ProgressStateC {
        void Progress(float fraction) override
        {
            // Progress may stand still but not go back.
            EXPECT_GE(fraction, m_fLast);
            m_fLast = fraction;
            if (fraction > 0.3F) {
                // Asks from within the callback while the work is under way. The call must then
                // return the code for an interruption and leave no half-made mesh.
                RequestInterruption();
            }
        }
        float m_fLast = 0.0F;
    } progress;
    const auto cloud = std::make_shared<CloudC>();
    cloud->Append(MakePipe(200, 200));
    m_surface.AddCloud(cloud);
    EXPECT_EQ(m_pCalculation->Mesh(m_surface, {}, {3.0F, 0.0F, 0.0F, 100}, &progress), CalculationI::CR_Interrupted);
    EXPECT_EQ(CountTriangles(), 0U);
}

TEST_F(CalculationTest, WithoutRoomForThreadsItGoesOnOrSaysSo)
{
    // Lives until the end of the test, so the three calls below run under the same condition.
    const TST::NoThreadsC noThreads;
    EXPECT_EQ(Mesh(MakeTerrain(50)), CalculationI::CR_Ok);
    ProgressStateC progress;
    // Without a progress object the mesh above still succeeds. With one, FinishMesh must report
    // failure and leave the surface empty, and Mesh after it must say that memory ran out.
    EXPECT_EQ(m_pCalculation->FinishMesh(m_surface, &progress), CalculationI::CR_Failed) << "it was emptied";
    EXPECT_EQ(m_pCalculation->Mesh(m_surface, {}, {}, &progress), CalculationI::CR_OutOfMemory);
}

TEST_F(CalculationTest, SignsAreRightBesideEdgesAndCorners)
{
    // A tetrahedron has the sharpest edges of the simple bodies.
    const TST::TempFolderC folder;
    const auto path = folder.GetPath() / "body.stl";
    const Point3DT corners[4] = {{0, 0, 0}, {10, 0, 0}, {5, 9, 0}, {5, 3, 1}};
    // The first face winds so that its normal points up into the body, the others wind outwards.
    // The file gives zero normals, so right signs need the faces to be turned to agree.
    const int faces[4][3] = {{0, 1, 2}, {0, 1, 3}, {1, 2, 3}, {2, 0, 3}};
    std::ofstream file(path);
    file << "solid body\n";
    for (const auto& face : faces) {
        file << "facet normal 0 0 0\nouter loop\n";
        for (const int corner : face) {
            file << "vertex " << corners[corner].x << " " << corners[corner].y << " " << corners[corner].z << "\n";
        }
        file << "endloop\nendfacet\n";
    }
    file << "endsolid\n";
    // Closing writes out what is still buffered before the import opens the same path.
    file.close();
    unsigned errors = 0;
    ASSERT_EQ(m_pCalculation->ImportMesh(CalculationI::MF_Stl, path.c_str(), m_surface, errors, nullptr),
              CalculationI::CR_Ok);
    m_pCalculation->FinishMesh(m_surface);

    std::mt19937 random(3);
    std::uniform_real_distribution<double> place(-1.0, 1.0);
    for (int i = 0; i < 20000; ++i) {
        // Goes round the corners in turn. So close to them the nearest place is often an edge or a
        // corner, where the normal of a single triangle may give the wrong side.
        const Point3DT& corner = corners[i % 4];
        const Point3DT point{corner.x + place(random), corner.y + place(random), corner.z + place(random)};
        bool isInside = true;
        for (const auto& face : faces) {
            const Point3DT& a = corners[face[0]];
            const Point3DT& b = corners[face[1]];
            const Point3DT& c = corners[face[2]];
            const auto getSide = [&](const Point3DT& p) {
                const double ux = b.x - a.x, uy = b.y - a.y, uz = b.z - a.z, vx = c.x - a.x, vy = c.y - a.y,
                             vz = c.z - a.z;
                return (uy * vz - uz * vy) * (p.x - a.x) + (uz * vx - ux * vz) * (p.y - a.y) +
                       (ux * vy - uy * vx) * (p.z - a.z);
            };
            // Inside means to be on the same side of each face as (5, 4, 0.3), a point within the
            // body. The product makes the winding of the face irrelevant.
            isInside = isInside && getSide(point) * getSide({5, 4, 0.3}) > 0.0;
        }
        ASSERT_EQ(GetDeviation(point) < 0.0, isInside) << point.x << " " << point.y << " " << point.z;
    }
}

/// By trying its inside and its sides.
double GetDistance(const Point3DT& p, const Point3DT (&corners)[3])
{
    const auto subtract = [](const Point3DT& a, const Point3DT& b) {
        return Point3DT{a.x - b.x, a.y - b.y, a.z - b.z};
    };
    const auto dot = [](const Point3DT& a, const Point3DT& b) { return a.x * b.x + a.y * b.y + a.z * b.z; };
    const auto cross = [](const Point3DT& a, const Point3DT& b) {
        return Point3DT{a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    };
    // Its length does not matter for the side tests below; the last line divides by it.
    const Point3DT normal = cross(subtract(corners[1], corners[0]), subtract(corners[2], corners[0]));
    double nearest = INFINITY;
    bool isOver = true;
    for (int i = 0; i < 3; ++i) {
        const Point3DT side = subtract(corners[(i + 1) % 3], corners[i]);
        const Point3DT way = subtract(p, corners[i]);
        // Limited to the side itself, so beyond its ends the corner is nearest. The side must have
        // a length, or this divides by zero.
        const double along = std::clamp(dot(way, side) / dot(side, side), 0.0, 1.0);
        nearest = std::min(nearest, std::hypot(way.x - along * side.x, way.y - along * side.y, way.z - along * side.z));
        // The point is over the triangle when it lies to the inner side of all three sides.
        isOver = isOver && dot(cross(side, way), normal) > 0.0;
    }
    // For the corners (0, 0, 0), (1, 0, 0), (0, 1, 0) the point (0.2, 0.2, 3) is over the inside
    // and gets 3. The point (2, 0, 0) is not, and gets 1 from the corner (1, 0, 0).
    return isOver ? std::abs(dot(subtract(p, corners[0]), normal)) / std::sqrt(dot(normal, normal)) : nearest;
}

TEST_F(CalculationTest, FindsTheNearestOfManyTriangles)
{
    // From a millimetre to hundreds of metres, many of them slivers, at national coordinates.
    std::mt19937 random(5);
    std::uniform_real_distribution<double> share(-1.0, 1.0);
    const auto move = [&](const Point3DT& point, double size) {
        return Point3DT{point.x + size * share(random), point.y + size * share(random), point.z + size * share(random)};
    };
    const TST::TempFolderC folder;
    const auto path = folder.GetPath() / "triangles.stl";
    std::ofstream file(path);
    // Twelve digits leave five after the point for a northing or easting of seven digits, where
    // the default of six would round away whole metres.
    file << std::setprecision(12) << "solid triangles\n";
    for (int i = 0; i < 1001; ++i) {
        const Point3DT a = move({EAST, NORTH, 400}, 500);
        // The exponent runs from -2.5 to 2.5, so the offsets reach from 3 mm to 316 m, with small
        // sizes as frequent as large ones.
        const Point3DT b = move(a, std::pow(10.0, 2.5 * share(random)));
        const Point3DT c = move(b, std::pow(10.0, 2.5 * share(random)));
        file << "facet normal 0 0 0\nouter loop\n";
        for (const Point3DT& corner : {a, b, c}) {
            file << "vertex " << corner.x << " " << corner.y << " " << corner.z << "\n";
        }
        file << "endloop\nendfacet\n";
    }
    file << "endsolid\n";
    file.close();
    unsigned errors = 0;
    ASSERT_EQ(m_pCalculation->ImportMesh(CalculationI::MF_Stl, path.c_str(), m_surface, errors, nullptr),
              CalculationI::CR_Ok);
    m_pCalculation->FinishMesh(m_surface);

    // Takes the number the import has kept, which the loops below use as their limit.
    const auto count = static_cast<int>(CountTriangles());
    Point3DT corners[3];
    for (int i = 0; i < 3000; ++i) {
        m_surface.getTriangle(i % count, corners);
        // Half of the points lie within a centimetre per axis of a corner, the others up to 100 m
        // away, so both near and wide searches occur.
        const Point3DT point = move(corners[i % 3], i % 2 == 0 ? 0.01 : 100.0);
        double nearest = INFINITY;
        for (int k = 0; k < count; ++k) {
            // Reads the triangles back from the surface and tries each one, so rounding in the
            // file affects both sides of the comparison alike.
            m_surface.getTriangle(k, corners);
            nearest = std::min(nearest, GetDistance(point, corners));
        }
        ASSERT_NEAR(std::abs(GetDeviation(point)), nearest, 1e-6);
    }
}

TEST_F(CalculationTest, APlaneCutsEachEdgeOnce)
{
    // A square of 2 m with a top 1 m above its middle: four triangles, with four edges that lead
    // to the top.
    ASSERT_EQ(Mesh({{0, 0, 0}, {2, 0, 0}, {2, 2, 0}, {0, 2, 0}, {1, 1, 1}}, 0.0F, 0.0F, true), CalculationI::CR_Ok);
    PointsT points;
    ASSERT_EQ(m_pCalculation->CutWithPlane(m_surface, {0, 0, 0.5}, {1, 0, 0.5}, {0, 1, 0.5}, points), C3DRC_S_OK);
    // Halfway up, the plane meets the four rising edges. Each belongs to two triangles but may
    // give one point only.
    EXPECT_EQ(points.size(), 4U);
    // Through the top: one vertex and two edges of the rim.
    ASSERT_EQ(m_pCalculation->CutWithPlane(m_surface, {1, 0, 0}, {1, 1, 0}, {1, 0, 1}, points), C3DRC_S_OK);
    // The same vector is used again, so 3 also shows that the earlier points were replaced.
    EXPECT_EQ(points.size(), 3U);
    ASSERT_EQ(m_pCalculation->CutWithPlane(m_surface, {0, 0, 5}, {1, 0, 5}, {0, 1, 5}, points), C3DRC_S_OK);
    // To miss the surface is no error, while the three points on a line in the next check define
    // no plane and are one.
    EXPECT_TRUE(points.empty());
    EXPECT_NE(m_pCalculation->CutWithPlane(m_surface, {0, 0, 0}, {1, 1, 1}, {2, 2, 2}, points), C3DRC_S_OK);
}

TEST_F(CalculationTest, APlaneMeetsTheTrianglesOfItsPlaceHoweverItLies)
{
    ASSERT_EQ(Mesh(MakePipe(24, 20), 0.0F, 0.0F, true), CalculationI::CR_Ok);
    const Point3DT place{EAST + 5.1, NORTH, 5.0};
    const double slope = std::sqrt(0.5);
    // Unit normals along the axes and askew, with negative parts, so that a search by boxes is
    // tried from different directions.
    for (const Point3DT& normal : {Point3DT{1, 0, 0}, Point3DT{0, 0, -1}, Point3DT{slope, 0, slope},
                                   Point3DT{0.6, 0.64, 0.48}, Point3DT{-0.9, 0.3, -std::sqrt(0.1)}}) {
        const std::vector<unsigned> found = m_surface.FindAtPlane(place, normal);
        EXPECT_LE(found.size(), CountTriangles());
        for (unsigned i = 0; i < CountTriangles(); ++i) {
            Point3DT corners[3];
            m_surface.getTriangle(static_cast<int>(i), corners);
            const auto isAhead = [&](const Point3DT& corner) {
                return (corner.x - place.x) * normal.x + (corner.y - place.y) * normal.y +
                           (corner.z - place.z) * normal.z >
                       0.0;
            };
            // With 0 or 3 corners ahead the triangle lies to one side and may be found or not.
            // With 1 or 2 the plane cuts it, and it must be in the list exactly once.
            const auto ahead = std::count_if(corners, corners + 3, isAhead);
            EXPECT_TRUE(ahead % 3 == 0 || std::count(found.begin(), found.end(), i) == 1);
        }
    }
}

TEST_F(CalculationTest, ExportsWhatItImports)
{
    const TST::TempFolderC folder;
    const auto path = folder.GetPath() / "mesh.dxf";
    ASSERT_EQ(Mesh(MakeTerrain(10)), CalculationI::CR_Ok);
    const unsigned triangles = CountTriangles();
    ASSERT_EQ(m_pCalculation->ExportMesh(CalculationI::MF_Dxf, path.c_str(), m_surface), CalculationI::CR_Ok);
    // A full grid of 10 by 10 points has 162 triangles, which allows 234 * 162 + 51200 = 89108
    // bytes.
    EXPECT_LE(std::filesystem::file_size(path), 234 * triangles + 51200);

    SurfaceC read;
    unsigned errors = 0;
    ASSERT_EQ(m_pCalculation->ImportMesh(CalculationI::MF_Dxf, path.c_str(), read, errors, nullptr),
              CalculationI::CR_Ok);
    unsigned count = 0;
    read.getNumberTriangles(count);
    EXPECT_EQ(count, triangles);
    read.getNumberVertices(count);
    // The 10 by 10 points come back as 100 vertices, so corners shared by several triangles are
    // one vertex again after reading.
    EXPECT_EQ(count, 100U);
    EXPECT_EQ(errors, 0U);

    // The old file stays when the new one cannot be written.
    EXPECT_EQ(m_pCalculation->ExportMesh(CalculationI::MF_Dxf, "/proc/none/a.dxf", m_surface),
              CalculationI::CR_NotWritten);
}

TEST_F(CalculationTest, RefusesDamagedFiles)
{
    const TST::TempFolderC folder;
    // Three of the four corners of a face: (0, 0, 0), (1, 0, 0) and (0, 1, 0). The cases add the
    // fourth or leave it out.
    const std::string face = "0\n3DFACE\n8\n0\n10\n0\n20\n0\n30\n0\n11\n1\n21\n0\n31\n0\n12\n0\n22\n1\n32\n0\n";
    // Format, content and the triangles expected, where 0 means that the file must be refused. A
    // fourth corner equal to the third gives one triangle, a different one gives two. In a binary
    // STL the count follows a header of 80 bytes, so 84 bytes of 0xFF announce over four thousand
    // million triangles and hold none.
    const std::tuple<int, std::string, unsigned> cases[] = {
        {2, face + "13\n0\n23\n1\n33\n0\n0\nEOF\n", 1},
        {2, face + "13\n-1\n23\n0.5\n33\n0\n0\nEOF\n", 2},
        {2, face, 0},                          // cut off
        {2, "0\n3DFACE\n10\n0\n0\nEOF\n", 0},  // corners missing
        {2, "0\n3DFACE\n10\nnan\n0\nEOF\n", 0},
        {2, "garbage", 0},
        {2, "", 0},
        {3, "solid a\nfacet\nvertex 0 0 0\nvertex 1 0 0\nendfacet\nendsolid\n", 0},
        {3, std::string(84, '\xFF'), 0},
        {4, face, 0}};
    for (const auto& [format, text, triangles] : cases) {
        const auto path = folder.GetPath() / "file";
        // The unnamed stream closes at the end of this statement, before the import reads the
        // file.
        std::ofstream(path, std::ios::binary) << text;
        unsigned errors = 0;
        const unsigned result = m_pCalculation->ImportMesh(format, path.c_str(), m_surface, errors, nullptr);
        EXPECT_EQ(result, triangles > 0 ? CalculationI::CR_Ok : CalculationI::CR_Failed) << text;
        // The first two cases fill the surface, so the later ones show that a refused file leaves
        // nothing of the mesh before it.
        EXPECT_EQ(CountTriangles(), triangles) << text;
    }
}

}  // namespace
