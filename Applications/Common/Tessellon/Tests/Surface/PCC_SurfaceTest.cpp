/*
 * Tests the surface that is meshed from points or read from a file, and the projections, cuts and
 * results that it gives. Most tests use a sloping plane whose true distances follow from its
 * normal; others build walls, tunnels and a road bend whose shape is known by formula. A surface
 * collects points, takes its meshing parameters, and is then meshed once; projections and cuts
 * without a mesh give invalid or empty results. Further tests cover cancelled and failed meshing,
 * files, the written XML and the translation of result codes.
 */
#include "C3D_ProgressState.h"
#include "C3D_Surface.h"
#include "GUI_Screen.h"
#include "IO_XmlStreamWriter.h"
#include "PCC_CloudComparison.h"
#include "PCC_Surface.h"
#include "PCC_Triangle.h"
#include "PCC_VectorPointCloud.h"
#include "TST_ExpectedReport.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>
#include <cmath>
#include <fstream>
#include <functional>
#include <numbers>
#include <random>
#include <sstream>

namespace {

using PCC::C3dResult;
using PCC::Point;

// Large coordinates on purpose: at 5200000 a float can only resolve half a metre, so the
// tolerances of 1e-6 below hold only if the calculation is done in double precision or relative to
// a near origin.
constexpr Point ORIGIN{600000, 5200000, 400};
/// Of a slope that rises 3 m over 4 m to the east.
constexpr Point SLOPE_NORMAL{-0.6, 0, 0.8};

// Rises 0.75 m for each metre to the east, so 4 m to the east is 3 m up. Steps to the north stay
// level.
Point OnSlope(double east, double north)
{
    return {ORIGIN.x + east, ORIGIN.y + north, ORIGIN.z + 0.75 * east};
}

/// 40 m by 20 m, a point each metre.
void AddSlope(PCC::Surface& surface)
{
    // Both ends are included, which gives 41 * 21 = 861 points.
    for (int east = 0; east <= 40; ++east) {
        for (int north = 0; north <= 20; ++north) {
            const Point point = OnSlope(east, north);
            surface.AddPoint(point.x, point.y, point.z);
        }
    }
}

// Uses the meshing parameters that the surface has at the time, so a test that needs others sets
// them before. A failed ASSERT returns from this helper only, not from the test that called it.
void MeshSlope(PCC::Surface& surface)
{
    AddSlope(surface);
    ASSERT_TRUE(surface.CreateMesh(nullptr));
    ASSERT_EQ(surface.GetMeshResult().Code, C3dResult::Built);
}

void ExpectNear(const Point& actual, const Point& expected, double tolerance)
{
    EXPECT_LT(actual.DistanceTo(expected), tolerance)
        << actual.x << ' ' << actual.y << ' ' << actual.z << " in place of " << expected.x << ' ' << expected.y << ' '
        << expected.z;
}

TEST(Surface, GathersPointsInClouds)
{
    PCC::Surface surface;
    EXPECT_EQ(surface.GetMeshResult().Code, C3dResult::NotBuilt);
    for (int i = 0; i < 580001; ++i) {
        surface.AddPoint(i, 0, 0);
    }
    // The first 580000 points have filled a cloud, and the last one still waits outside it. Asking
    // for the mesh info passes it on, so the count is one higher afterwards and there are two
    // clouds. The order of these checks matters.
    EXPECT_EQ(surface.GetPointCount(), 580000U);
    EXPECT_EQ(surface.GetMeshInfo().VerticesCount, 580001U);
    EXPECT_EQ(surface.GetPointCount(), 580001U);
    EXPECT_EQ(surface.GetSurfaceEx()->GetClouds().size(), 2U);

    PCC::MeshingParameters parameters{0.01, 5, 2};
    // With so many points method 5 is replaced by 3. Once the surface is cleared, the same request
    // is left as it is.
    surface.SelectMeshStrategy(false, parameters);
    EXPECT_EQ(parameters.MeshMethod, 3);

    surface.Clear();
    EXPECT_EQ(surface.GetMeshInfo().VerticesCount, 0U);
    parameters.MeshMethod = 5;
    surface.SelectMeshStrategy(false, parameters);
    EXPECT_EQ(parameters.MeshMethod, 5);
}

TEST(Surface, TellsWhenThereAreTooManyPointsForAMethod)
{
    PCC::Surface surface;
    // Passes on the points that still wait before a method is selected, so that the last point
    // added counts as well.
    const auto select = [&](int method) {
        PCC::MeshingParameters parameters{0.01, method, 2};
        surface.AddImportedPoints();
        surface.SelectMeshStrategy(true, parameters);
        return parameters.MeshMethod;
    };
    for (int i = 0; i < 200000; ++i) {
        surface.AddPoint(i, 0, 0);
    }
    auto* screen = GUI::ScreenC::Instance();
    // The screen is shared with other tests: messages left from before are taken away first, and
    // the automatic answer is switched off again at the end.
    screen->SetAnswerAll(true);
    screen->TakeMessages();
    EXPECT_EQ(select(5), 5);
    // The 200001st point. Up to 200000, method 5 was accepted; now 4 is replaced by 3 with one
    // message, while 2 is still accepted silently.
    surface.AddPoint(0, 1, 0);
    EXPECT_EQ(select(2), 2);
    EXPECT_TRUE(screen->TakeMessages().empty());
    EXPECT_EQ(select(4), 3);
    EXPECT_EQ(screen->TakeMessages().size(), 1U);
    screen->SetAnswerAll(false);
}

TEST(Surface, ProjectsSquareToTheMesh)
{
    PCC::Surface surface;
    MeshSlope(surface);

    const struct {
        const char* m_szName;
        Point m_foot;
        double m_dDistance;
    } cases[] = {
        {"above", OnSlope(10.3, 5.2), 2.5},
        {"below", OnSlope(30.1, 15.9), -1.25},
        {"a millimetre", OnSlope(20.5, 10.5), 0.001},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        // The point is built from its foot and its distance along the normal, so both have to come
        // back. Distances above the slope are positive, those below it negative.
        const auto projection = surface.Project(c.m_foot.MoveAlong(SLOPE_NORMAL, c.m_dDistance));
        EXPECT_NEAR(projection.Distance, c.m_dDistance, 1e-6);
        ExpectNear(projection.GetProjectedPoint(), c.m_foot, 1e-6);
    }
    // Beyond the border the nearest point is on it: 3 m to the side, 4 m up.
    const Point corner = OnSlope(40, 20);
    // Only the size of the distance is checked: from 3 m beyond a corner, the side of the surface
    // is not what matters.
    const auto projection = surface.Project({corner.x, corner.y + 3, corner.z});
    EXPECT_NEAR(std::abs(projection.Distance), 3, 1e-6);
    ExpectNear(projection.GetProjectedPoint(), corner, 1e-6);
}

TEST(Surface, HasCornersThatWereBuiltTooFarOut)
{
    PCC::Surface surface;
    MeshSlope(surface);
    // Close to the border the surface counts as if it went on, so the distance is the one to its
    // plane: for the point beyond the corner 0.018, not the 0.030 or so to the corner itself.
    // Farther out the nearest border point counts: 0.4 beside and 0.3 before give 0.5.
    const struct {
        const char* m_szName;
        Point m_beside;  ///< on the slope, or on its plane beyond the border
        double m_dBefore;
        double m_dDeviation;
    } cases[] = {
        {"beyond the border, a hair above", OnSlope(20, 20.02), 0.0002, 0.0002},
        {"beyond the border, a hair below", OnSlope(20, 20.02), -0.0002, -0.0002},
        {"beyond a corner and too high", OnSlope(40.01, 20.02), 0.018, 0.018},
        {"within", OnSlope(39.9, 19.9), 0.018, 0.018},
        {"another thing beside it", OnSlope(20, 20.4), 0.3, 0.5},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const Point point = c.m_beside.MoveAlong(SLOPE_NORMAL, c.m_dBefore);
        // One point alone and a list of points have to give the same answer.
        for (const auto& projection : {surface.Project(point), surface.ProjectAll({point}).front()}) {
            EXPECT_NEAR(projection.Distance, c.m_dDeviation, 1e-6);
        }
    }
}

/// Points along a border lie beside it by what they were measured wrong, and the slivers between them face anywhere.
TEST(Surface, GoesOnBeyondABorderThatWasMeasured)
{
    // The noise moves every point by up to 2 mm in each direction, which is why 6 mm are allowed
    // when the distances are checked.
    constexpr double length = 8, height = 4, radius = 3, spacing = 0.1, noise = 0.002;
    constexpr double windowFrom = 3, windowTo = 5;  // along the wall, and 1 m to 3 m high
    struct WallT {
        const char* m_szName;
        std::function<Point(double along, double up, double before)> m_getPoint;
        int m_iMethod;
        double m_dLargestDeviation;
    };
    // The wall runs along {0.8, 0.6} and its normal is {0.6, -0.8}, both of length 1, so all three
    // arguments are metres.
    const auto getFlat = [](double along, double up, double before) {
        return Point{ORIGIN.x + 0.8 * along + 0.6 * before, ORIGIN.y + 0.6 * along - 0.8 * before, ORIGIN.z + up};
    };
    const auto getTunnel = [](double along, double up, double before) {
        // The part of the height that is beyond the arc, negative below it. At up = 4.05 the angle
        // stops at 4 / 3 rad and the remaining 0.05 m follow the tangent, which is how the surface
        // is expected to go on beyond its border.
        const double rest = up < 0 ? up : std::max(0.0, up - height);  // goes on straight
        const double angle = (up - rest) / radius;
        return Point{ORIGIN.x + along, ORIGIN.y + (radius + before) * std::cos(angle) - rest * std::sin(angle),
                     ORIGIN.z + (radius + before) * std::sin(angle) + rest * std::cos(angle)};
    };
    for (const WallT& wall : {WallT{"flat, from every point", getFlat, 4, 0.03},
                              {"flat, 2 mm", getFlat, 1, 0.002},
                              {"tunnel, from every point", getTunnel, 4, 0.03},
                              {"tunnel, 2 mm", getTunnel, 1, 0.002}}) {
        SCOPED_TRACE(wall.m_szName);
        // A fixed seed, so that each run has the same points.
        std::mt19937 random(1);
        // The second range keeps the tested places away from the corners, where two borders meet.
        std::uniform_real_distribution<double> wrong(-noise, noise), place(0.2, 0.8);
        PCC::Surface surface;
        // The quotient is rounded because 0.1 has no exact binary form, and a value just below 80
        // would lose the last row.
        for (int i = 0; i <= std::lround(length / spacing); ++i) {
            for (int j = 0; j <= std::lround(height / spacing); ++j) {
                const double along = i * spacing, up = j * spacing;
                // Leaves out the inside of the window but keeps the points on its edge; the margin
                // of 0.01 absorbs the rounding of i * spacing. So 3.0 is kept and 3.1 is dropped.
                if (along < windowFrom + 0.01 || along > windowTo - 0.01 || up < 1.01 || up > 2.99) {
                    const Point point = wall.m_getPoint(along + wrong(random), up + wrong(random), wrong(random));
                    surface.AddPoint(point.x, point.y, point.z);
                }
            }
        }
        surface.SetMeshingParameters({wall.m_dLargestDeviation, wall.m_iMethod, 0.5});
        ASSERT_TRUE(surface.CreateMesh(nullptr));
        // Which side of the mesh is positive is not fixed, so it is found once with a point
        // clearly before the wall, and the distances below are multiplied by it.
        const double side = surface.Project(wall.m_getPoint(1, 2, 0.5)).Distance < 0 ? -1 : 1;

        // From 2 cm inside the border to half a metre beyond it. The places tested lie at the four
        // outer borders, then at the left and the upper edge of the window, where going beyond
        // means going into the opening.
        for (const double beyond : {-0.02, 0.005, 0.02, 0.05, 0.08, 0.5}) {
            for (const double before : {-0.01, 0.0, 0.03}) {
                for (int i = 0; i < 40; ++i) {
                    const double part = place(random);
                    for (const auto& [along, up] : {std::pair(-beyond, part * height),
                                                    {length + beyond, part * height},
                                                    {part * length, -beyond},
                                                    {part * length, height + beyond},
                                                    {windowFrom + beyond, 1 + 2 * part},
                                                    {windowFrom + 2 * part, 3 - beyond}}) {
                        const Point point = wall.m_getPoint(along, up, before);
                        // A single point is still measured against the continued wall up to 8 cm
                        // beyond; at 0.5 m nothing is asked of its distance.
                        if (beyond < 0.1) {
                            ASSERT_NEAR(side * surface.Project(point).Distance, before, 0.006)
                                << beyond << " beyond at " << along << ' ' << up;
                        }
                        // A scan is stricter: beyond 2 cm its points are left out, even those that
                        // a single projection still measures. At exactly 2 cm neither outcome is
                        // required.
                        if (beyond > 0.02) {
                            ASSERT_FALSE(surface.ProjectScan({point})[0].IsValid())
                                << before << " before, " << beyond << " beyond at " << along << ' ' << up;
                        }
                    }
                }
            }
        }
    }
}

/// An angle of steel has another face 5 cm away, which says nothing about how this one would go on.
TEST(Surface, GoesOnBeyondABorderAsItsLastFaceWasDrawn)
{
    const TST::TempFolderC folder;
    const auto path = folder.GetPath() / "Angle.dxf";
    // The temporary stream closes the file at the end of the statement, before it is read. The two
    // faces are 3 m long and 5 cm wide, one in the plane z = 0 and one in y = 0, and share the
    // edge along x.
    std::ofstream(path)
        << "0\n3DFACE\n10\n0\n20\n0\n30\n0\n11\n3\n21\n0\n31\n0\n12\n3\n22\n0.05\n32\n0\n13\n0\n23\n0.05\n33\n0\n"
           "0\n3DFACE\n10\n0\n20\n0\n30\n0\n11\n3\n21\n0\n31\n0\n12\n3\n22\n0\n32\n0.05\n13\n0\n23\n0\n33\n0.05\n"
           "0\nEOF\n";
    PCC::Surface surface;
    ASSERT_TRUE(surface.CreateMeshFromFile(nullptr, path.c_str(), PCC::Surface::FK_Dxf));
    for (const double beyond : {0.01, 0.04, 0.07}) {
        for (const double before : {-0.03, 0.01}) {
            // Continues the face in y = 0 upwards, so the distance is the offset in y alone. The
            // next line does the same for the face in z = 0.
            EXPECT_NEAR(std::abs(surface.Project({1.3, before, 0.05 + beyond}).Distance), std::abs(before), 1e-6);
            EXPECT_NEAR(std::abs(surface.Project({1.3, 0.05 + beyond, before}).Distance), std::abs(before), 1e-6);
        }
    }
}

TEST(Surface, ProjectsManyAsEachAlone)
{
    PCC::Surface surface;
    MeshSlope(surface);
    std::vector<Point> points;
    for (int i = 0; i < 5000; ++i) {
        // 41 and 21 have no common divisor, so the points go through all 861 places of the grid,
        // borders included, at distances from -2.5 to 2.499 m.
        points.push_back(OnSlope(i % 41, i % 21).MoveAlong(SLOPE_NORMAL, 0.001 * (i - 2500)));
    }
    const auto projections = surface.ProjectAll(points);
    ASSERT_EQ(projections.size(), points.size());
    for (std::size_t i = 0; i < points.size(); ++i) {
        // The results have to be in the order of the points. The index is cast because an unsigned
        // i - 2500 would wrap around for the first half.
        ASSERT_NEAR(projections[i].Distance, 0.001 * (static_cast<int>(i) - 2500), 1e-6) << i;
    }
    EXPECT_TRUE(surface.ProjectAll({}).empty());
}

TEST(Surface, LeavesOutWhatAScanHoldsBesideIt)
{
    PCC::Surface surface;
    MeshSlope(surface);
    // How far a point lies beyond the border decides, not how far before the surface it is: 5 mm
    // beyond and 50 mm before is compared, 50 mm beyond and 20 mm before is not.
    const struct {
        const char* m_szName;
        Point m_beside;  ///< on the slope, beyond its 40 m by 20 m or not
        double m_dBefore;
        bool m_bCompared;
    } cases[] = {
        {"within", OnSlope(20, 10), 0.02, true},
        {"on the border", OnSlope(20, 20), 0.02, true},
        {"a hair beyond it", OnSlope(20, 20.001), 0.0, true},
        {"5 cm beyond it", OnSlope(20, 20.05), 0.0, false},
        {"5 cm beyond it, and a little above", OnSlope(20, 20.05), 0.02, false},
        {"beyond a corner", OnSlope(40.05, 20.05), 0.0, false},
        {"on a bulge at the border", OnSlope(20, 20.005), 0.05, true},
        {"in a dent at a corner", OnSlope(-0.005, -0.005), -0.03, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const auto projections = surface.ProjectScan({c.m_beside.MoveAlong(SLOPE_NORMAL, c.m_dBefore)});
        EXPECT_EQ(projections[0].IsValid(), c.m_bCompared);
        // A projection that was left out is invalid, so its distance means nothing.
        if (c.m_bCompared) {
            EXPECT_NEAR(projections[0].Distance, c.m_dBefore, 1e-6);
        }
    }
}

TEST(Surface, KeepsResultsInTheCloud)
{
    PCC::Surface surface;
    MeshSlope(surface);
    PCC::VectorPointCloud cloud;
    cloud.AddPoint(OnSlope(7, 7));
    cloud.AddPoint(OnSlope(8, 8).MoveAlong(SLOPE_NORMAL, 3));
    auto projection = surface.Project(cloud.GetPoint(1));
    // Compare stores the result for the point named in the projection. Without the index it could
    // not be told which of the two points is meant.
    projection.SetPointIdx(1);
    surface.Compare(&cloud, projection);
    EXPECT_NEAR(surface.GetProjection(cloud, 1).Distance, 3, 1e-6);
    ExpectNear(surface.GetProjection(cloud, 1).GetProjectedPoint(), OnSlope(8, 8), 1e-6);
    // Point 0 was never compared, so it must not show a result although the cloud now has some.
    EXPECT_FALSE(surface.GetProjection(cloud, 0).IsValid());
}

TEST(Surface, AnswersWithoutAMesh)
{
    PCC::Surface surface;
    EXPECT_FALSE(surface.Project(ORIGIN).IsValid());
    EXPECT_TRUE(surface.CutWithPlane({0, 0, 0}, {0, 0, 1}).GetLines().empty());
    EXPECT_EQ(surface.CreateSection(ORIGIN, {1, 0, 0}, 10), nullptr);
    EXPECT_FALSE(surface.CreateTriangle(0));
    std::vector<std::vector<GMP::Point3DC>> lines;
    surface.GetContours(lines);
    surface.CollectTriangles(lines);
    EXPECT_TRUE(lines.empty());

    // Two points span no triangle, so meshing has to fail and still leave the surface in its
    // unbuilt state.
    surface.AddPoint(0, 0, 0);
    surface.AddPoint(1, 0, 0);
    EXPECT_FALSE(surface.CreateMesh(nullptr));
    EXPECT_EQ(surface.GetMeshResult().Code, C3dResult::NotBuilt);
}

/// Beside an edge there is nothing that the distances around a point could tell its direction from.
TEST(Surface, IsShiftedAlongItsNormalAtEdgesToo)
{
    PCC::Surface surface;
    MeshSlope(surface);
    // A corner, two edges and the middle; at all of them the shift has to follow the normal alike.
    for (const Point& place : {OnSlope(0, 0), OnSlope(40, 10), OnSlope(20, 20), OnSlope(20, 10)}) {
        for (const bool inverted : {false, true}) {
            surface.SetSignInverted(inverted);
            PCC::ProjectionData projection = surface.Project(place);
            OffsetProjection(surface, projection, place, 0.05);
            // The point lies on the surface, which moves 0.05 to its positive side, so it ends up
            // 0.05 on the negative side. With the sign inverted the surface moves the other way
            // along the normal, and the distance stays -0.05.
            EXPECT_NEAR(projection.Distance, -0.05, 1e-6);
            ExpectNear(projection.GetProjectedPoint(), place.MoveAlong(SLOPE_NORMAL, inverted ? -0.05 : 0.05), 1e-4);
        }
    }
}

TEST(Surface, IsMeshedOnce)
{
    PCC::Surface surface;
    MeshSlope(surface);
    const unsigned triangles = surface.GetMeshInfo().TrianglesCount;
    {
        // The second attempt has to raise this report; the braces end the expectation before the
        // surface is used again.
        const TST::ExpectedReportC report("m_meshInfo.TrianglesCount == 0");
        EXPECT_FALSE(surface.CreateMesh(nullptr));
    }
    // The refused attempt must leave the existing mesh usable.
    EXPECT_TRUE(surface.Project(OnSlope(5, 5)).IsValid());
    // Required before meshing again, since CreateMesh expects a triangle count of 0. The points
    // are still there, so the same mesh comes out.
    surface.ResetMeshInfo();
    EXPECT_TRUE(surface.CreateMesh(nullptr));
    EXPECT_EQ(surface.GetMeshInfo().TrianglesCount, triangles);
}

TEST(Surface, KeepsItsPointsWhenMeshingIsCancelled)
{
    struct ImpatientT : C3D::ProgressStateC {
        // Asks for the interruption on the first progress that is reported.
        void Progress(float) override { RequestInterruption(); }
    } progress;
    PCC::Surface surface;
    AddSlope(surface);
    EXPECT_FALSE(surface.CreateMesh(&progress));
    EXPECT_EQ(surface.GetMeshResult().Code, C3dResult::Interrupted);
    EXPECT_EQ(surface.GetMeshInfo().TrianglesCount, 0U);
    EXPECT_EQ(surface.GetPointCount(), 41U * 21U);
    // Works without a reset or new points, because the cancelled attempt left no triangles behind.
    EXPECT_TRUE(surface.CreateMesh(nullptr));
}

TEST(Surface, TellsWhyPointsGiveNoMesh)
{
    PCC::Surface surface;
    // AllMethodsMesh meshes the same points with the same deviation and method; only the last
    // value differs, 0.5 here and 5 there. The failure has to come with a message for the user.
    surface.SetMeshingParameters({0.03, 1, 0.5});
    AddSlope(surface);
    EXPECT_FALSE(surface.CreateMesh(nullptr));
    EXPECT_EQ(surface.GetMeshResult().Code, C3dResult::NotBuilt);
    EXPECT_FALSE(surface.GetMeshResult().Message.IsEmpty());
}

TEST(Surface, AllMethodsMesh)
{
    for (int method = 1; method <= 5; ++method) {
        SCOPED_TRACE(method);
        PCC::Surface surface;
        // Set before MeshSlope, which meshes with whatever the surface holds.
        surface.SetMeshingParameters({0.03, method, 5});
        MeshSlope(surface);
        // A method may leave points out within the largest deviation of 0.03, so the distance can
        // be off by as much.
        EXPECT_NEAR(surface.Project(OnSlope(20, 10).MoveAlong(SLOPE_NORMAL, 1)).Distance, 1, 0.03);
        // The last two take every point.
        if (method >= 4) {
            EXPECT_EQ(surface.GetMeshInfo().VerticesCount, 41U * 21U);
        }
    }
}

TEST(Surface, LetsATriangleStandInForTheMesh)
{
    PCC::Surface surface;
    MeshSlope(surface);
    // Far outside the mesh, where only the endless plane of the triangle is near.
    const Point outside = OnSlope(500, 10).MoveAlong(SLOPE_NORMAL, 2);
    // From here on projections use the plane of this triangle, without its limits, in place of the
    // mesh.
    ASSERT_TRUE(surface.CreateTriangle(0));
    ASSERT_NE(surface.GetPickedTriangle(), nullptr);
    const auto projection = surface.Project(outside);
    EXPECT_NEAR(std::abs(projection.Distance), 2, 1e-6);
    EXPECT_FALSE(PCC::IsUndefined(projection.DistA));
    // ProjectAll has to respect the picked triangle as well.
    EXPECT_EQ(surface.ProjectAll({outside})[0].Distance, projection.Distance);

    PCC::VectorPointCloud cloud;
    cloud.AddPoint(outside);
    auto kept = projection;
    kept.SetPointIdx(0);
    surface.Compare(&cloud, kept);
    // The triangle's own values have to survive being stored in the cloud and read back.
    EXPECT_EQ(surface.GetProjection(cloud, 0).DistA, projection.DistA);

    // An index of -1 gives the triangle up again. The mesh ends at 40 m to the east, so the point
    // at 500 m is hundreds of metres from it, where the plane was 2 m away.
    ASSERT_TRUE(surface.CreateTriangle(-1));
    EXPECT_GT(std::abs(surface.Project(outside).Distance), 400);
}

TEST(Surface, IsCutAcrossATunnel)
{
    constexpr double radius = 5;
    PCC::Surface surface;
    // 61 rings, 0.5 m apart, make 30 m of tunnel, with a point every 5 degrees.
    for (int along = 0; along <= 60; ++along) {
        for (int step = 0; step < 72; ++step) {
            const double angle = step * std::numbers::pi / 36;
            surface.AddPoint(ORIGIN.x + 0.5 * along, ORIGIN.y + radius * std::cos(angle),
                             ORIGIN.z + radius * std::sin(angle));
        }
    }
    ASSERT_TRUE(surface.CreateMesh(nullptr)) << surface.GetMeshResult().Message;
    // Above the crown is outside and positive, below it is inside and negative.
    EXPECT_NEAR(surface.Project({ORIGIN.x + 15, ORIGIN.y, ORIGIN.z + radius + 1}).Distance, 1, 0.05);
    EXPECT_NEAR(surface.Project({ORIGIN.x + 15, ORIGIN.y, ORIGIN.z + radius - 1}).Distance, -1, 0.05);

    // Midway between the rings at 10.0 and 10.5, so the plane cuts through triangles and not
    // through measured points.
    const Point centre{ORIGIN.x + 10.25, ORIGIN.y, ORIGIN.z};
    const auto section = surface.CreateSection(centre, {1, 0, 0}, 20);
    ASSERT_NE(section, nullptr);
    for (int step = 0; step < 360; step += 30) {
        const double angle = step * std::numbers::pi / 180;
        const Point wall{centre.x, centre.y + radius * std::cos(angle), centre.z + radius * std::sin(angle)};
        EXPECT_NEAR(section->Project(wall).Distance, 0, 0.05) << step;
    }
    const auto lines = surface.CutWithPlane(centre, {1, 0, 0}).GetLines();
    ASSERT_EQ(lines.size(), 1U);
    ASSERT_GT(lines[0].size(), 8U);
    // A closed line repeats its first point at the end, hence the exact comparison.
    EXPECT_EQ(lines[0].front().DistanceTo(lines[0].back()), 0.0) << "closed";
    for (const Point& point : lines[0]) {
        EXPECT_NEAR(point.x, centre.x, 1e-6);
        EXPECT_NEAR(point.DistanceTo(centre), radius, 0.05);
    }
}

TEST(Surface, IsCutBetweenTheProfilesOfATunnel)
{
    // Points are 3 cm apart within a profile, but the profiles are 1 m apart, so the triangles
    // between them are long and thin although the wall is continuous.
    constexpr double radius = 3.0, apart = 1.0, spacing = 0.03;
    for (const double noise : {0.0, 0.002}) {
        SCOPED_TRACE(noise);
        std::mt19937 random(1);
        // Scales a random number to the range from -noise to noise; with a noise of 0 the profiles
        // are exact.
        const auto getNoise = [&] { return noise * (2.0 * random() / std::mt19937::max() - 1.0); };
        PCC::Surface surface;
        for (double along = 0; along <= 6; along += apart) {
            for (double angle = 0; angle < 2 * std::numbers::pi; angle += spacing / radius) {
                const double measured = radius + getNoise();
                surface.AddPoint(ORIGIN.x + measured * std::cos(angle), ORIGIN.y + along + getNoise(),
                                 ORIGIN.z + measured * std::sin(angle));
            }
        }
        surface.SetMeshingParameters({.MeshMethod = 4, .FilterMinDistanceBetweenPoints = 1000});
        ASSERT_TRUE(surface.CreateMesh(nullptr));
        // Must not take the long triangles between two profiles for gaps.
        surface.OpenGaps();
        double length = 0;
        // Midway between the profiles at 2 and 3 m, where only those long triangles can be cut.
        for (const auto& line : surface.CutWithPlane({ORIGIN.x, ORIGIN.y + 2.5, ORIGIN.z}, {0, 1, 0}).GetLines()) {
            for (std::size_t i = 1; i < line.size(); ++i) {
                length += line[i].DistanceTo(line[i - 1]);
            }
        }
        // The pieces are added up because the cut may consist of several lines. The whole
        // circumference is 18.85 m, so a missing stretch of more than 0.3 m fails.
        EXPECT_NEAR(length, 2 * std::numbers::pi * radius, 0.3);
    }
}

/// A strip of road round a bend, a point each quarter of a metre: the mesh also spans what lies inside the bend.
TEST(Surface, IsNotCutWhereNothingWasMeasured)
{
    constexpr double inner = 20, outer = 26, spacing = 0.25;
    PCC::Surface surface;
    for (double radius = inner; radius <= outer; radius += spacing) {
        // The step is 0.25 m at the inner edge and grows to about 0.33 m at the outer one.
        for (double angle = 0; angle <= std::numbers::pi; angle += spacing / inner) {
            surface.AddPoint(ORIGIN.x + radius * std::cos(angle), ORIGIN.y + radius * std::sin(angle), ORIGIN.z);
        }
    }
    surface.SetMeshingParameters({.MeshMethod = 4, .FilterMinDistanceBetweenPoints = 1000});
    ASSERT_TRUE(surface.CreateMesh(nullptr));
    const Point inside{ORIGIN.x, ORIGIN.y + 5, ORIGIN.z};
    // Before the gaps are opened, one line runs from one leg of the bend to the other, straight
    // across the empty inside.
    EXPECT_EQ(surface.CutWithPlane(inside, {0, 1, 0}).GetLines().size(), 1U);
    surface.OpenGaps();
    const auto lines = surface.CutWithPlane(inside, {0, 1, 0}).GetLines();
    // Now each leg has a line of its own, and no point of either may lie within the inner radius.
    EXPECT_EQ(lines.size(), 2U);
    for (const auto& line : lines) {
        for (const Point& point : line) {
            EXPECT_GT(std::hypot(point.x - ORIGIN.x, point.y - ORIGIN.y), inner - 0.01);
        }
    }
}

TEST(Surface, ReadsMeshFiles)
{
    const TST::TempFolderC folder;
    // The temporary stream is closed before the path is returned, so the file is complete when the
    // surface opens it.
    const auto write = [&](const char* name, const char* text) {
        std::ofstream(folder.GetPath() / name) << text;
        return StringC((folder.GetPath() / name).string());
    };
    const StringC stl = write("a.stl",
                              "solid a\nfacet normal 0 0 1\nouter loop\nvertex 0 0 5\nvertex 10 0 5\nvertex 0 10 5\n"
                              "endloop\nendfacet\nendsolid a\n");
    PCC::Surface surface;
    ASSERT_TRUE(surface.CreateMeshFromFile(nullptr, stl, PCC::Surface::FK_Stl));
    EXPECT_EQ(surface.GetMeshInfo().TrianglesCount, 1U);
    EXPECT_EQ(surface.GetMeshInfo().VerticesCount, 3U);
    EXPECT_NEAR(surface.Project({2, 2, 7}).Distance, 2, 1e-9);

    EXPECT_FALSE(surface.CreateMeshFromFile(nullptr, write("b.stl", "solid b\nvertex"), PCC::Surface::FK_Stl));
    EXPECT_EQ(surface.GetMeshResult().Code, C3dResult::Failed);
    EXPECT_EQ(surface.GetMeshResult().Message, L"Plexmold error");
    // A file that cannot be read also takes away the triangle of the file before, so the surface
    // does not show an old mesh as if it were the new one.
    EXPECT_EQ(surface.GetMeshInfo().TrianglesCount, 0U);
}

std::string WriteXml(PCC::Surface& surface)
{
    const TST::TempFolderC folder;
    const auto path = folder.GetPath() / "a.xml";
    {
        // The braces destroy the writer before the file is read, so that everything has been
        // written by then.
        IO::XmlStreamWriterC writer(StringC(path.string()));
        surface.WriteXml(writer);
    }
    std::stringstream text;
    text << std::ifstream(path).rdbuf();
    return text.str();
}

TEST(Surface, WritesHowFarItMayLieBesideItsPoints)
{
    PCC::Surface simplified;
    MeshSlope(simplified);
    EXPECT_NE(WriteXml(simplified).find("largestDeviation=\"0.030000\""), std::string::npos);

    PCC::Surface whole;
    // Method 4 takes every point, so there is no deviation to state. The default method may leave
    // points out and states its 0.03.
    whole.SetMeshingParameters({.MeshMethod = 4});
    MeshSlope(whole);
    EXPECT_EQ(WriteXml(whole).find("largestDeviation"), std::string::npos);
}

TEST(Surface, WritesItsSettings)
{
    PCC::Surface surface;
    surface.AddPoint(1, 2, 3);
    // Passes the point on so that the mesh info counts it: one vertex although there is no mesh.
    surface.AddImportedPoints();
    const std::string text = WriteXml(surface);
    const std::string expected =
        "<Surface>\n"
        "<MeshingParameters filterMinDistanceBetweenPoints=\"5.000000\" meshStrategy=\"1\" "
        "deviationError=\"0.030000\"/>\n"
        "<MeshInfo vertices=\"1\" triangles=\"0\"/>\n"
        "</Surface>";
    EXPECT_NE(text.find(expected), std::string::npos) << text;
}

TEST(Surface, RefusesScansThatCantBeRead)
{
    PCC::Surface surface;
    // The refusal has to raise this report, and no point may be left behind by the attempt.
    const TST::ExpectedReportC report("res == CPI::RC_OK");
    EXPECT_FALSE(surface.AddPointsFromScan(L"/nowhere/a.sdb"));
    EXPECT_EQ(surface.GetPointCount(), 0U);
}

TEST(C3dResult, TellsFailuresApart)
{
    const StringC interruption = L"Escape! An interruption request";
    // Message and number decide together. 25 normally becomes 4 and keeps its message, but it
    // becomes 5 with an empty message when the text goes on after the interruption phrase; the
    // phrase alone stays 4. A number without a meaning of its own, such as 17, becomes 1 and keeps
    // its text.
    const struct {
        unsigned m_uResult;
        StringC m_strMessage;
        int m_iCode;
        StringC m_strShown;
    } cases[] = {
        {0, L"", 0, L""},
        {23, L"Less points, please.", 3, L"Less points, please."},
        {24, L"", 5, L""},
        {25, L"No luck.", 4, L"No luck."},
        {17, L"Odd.", 1, L"Odd."},
        {25, interruption + L" came.", 5, L""},
        {25, interruption, 4, interruption},
    };
    for (const auto& c : cases) {
        const C3dResult result = PCC::ToC3dResult(c.m_uResult, c.m_strMessage);
        EXPECT_EQ(result.Code, c.m_iCode) << c.m_uResult << ' ' << c.m_strMessage;
        EXPECT_EQ(result.Message, c.m_strShown);
    }
}

}  // namespace
