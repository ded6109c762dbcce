/*
 * Fills m_designs with walls, terrain, round bodies, a road and a tunnel, each paired with points
 * whose deviation from it is known beforehand. Every design goes through Add, which takes a
 * factory for the design and a formula giving the place for a distance along, a distance or angle
 * aside, and an offset. Factory and formula are written apart, so both must describe the same
 * shape or the expected deviations are wrong. Factories run only when called, whereas the drawings
 * and the sample road and tunnel are made at once in the constructor, using the folder and job of
 * the base class.
 */
#include "PCC_BuiltDesignsTest.h"

#include "GMAT_Constants.h"
#include "IfcObject.h"
#include "PCC_Cone.h"
#include "PCC_HollowCylinder.h"
#include "PCC_IfcMesh.h"
#include "PCC_IfcProfile.h"
#include "PCC_Plane.h"
#include "PCC_ReferenceComposite.h"
#include "PCC_RoadLayer.h"
#include "PCC_Surface.h"
#include "PCC_TunnelLayer.h"
#include "RCL_SampleDesign.h"

#include <array>
#include <cmath>
#include <fstream>
#include <iomanip>

namespace PCC {

namespace {

using FaceT = std::array<Point, 3>;
using SystemT = ABL::AppSystemInfoC;

constexpr double LENGTH = 4.0;
constexpr double HEIGHT = 3.0;

// Shifts local metres to coordinates as large as those of a map. At 5200000 a float can only step
// by half a metre, so a fault of 2 cm survives only where doubles are kept throughout.
Point At(double x, double y, double z)
{
    return {600000.0 + x, 5200000.0 + y, 400.0 + z};
}

/// 20 cm thick behind its front, with a window of 1 m by 1 m.
std::vector<FaceT> MakeWall()
{
    const auto ring = [](double y, double from, double to, double bottom, double top) {
        return std::array{At(from, y, bottom), At(to, y, bottom), At(to, y, top), At(from, y, top)};
    };
    // All four rings start at the lower left and turn the same way, so index i means the same
    // corner in each and neighbouring rings can be joined by quads.
    const auto front = ring(0.0, 0.0, LENGTH, 0.0, HEIGHT), back = ring(0.2, 0.0, LENGTH, 0.0, HEIGHT);
    const auto window = ring(0.0, 1.0, 2.0, 1.0, 2.0), inside = ring(0.2, 1.0, 2.0, 1.0, 2.0);
    std::vector<FaceT> faces;
    const auto add = [&faces](const Point& a, const Point& b, const Point& c, const Point& d) {
        faces.push_back({a, b, c});
        faces.push_back({a, c, d});
    };
    // Each side of the frame gives four quads: front, back, outer edge and window reveal, hence 32
    // triangles in all. The corner order turns every normal out of the material; for the front
    // that is towards -y, where the offsets of the wall points count as positive.
    for (std::size_t i = 0; i < 4; ++i) {
        const std::size_t next = (i + 1) % 4;
        add(front[i], front[next], window[next], window[i]);
        add(back[next], back[i], inside[i], inside[next]);
        add(front[next], front[i], back[i], back[next]);
        add(window[i], window[next], inside[next], inside[i]);
    }
    return faces;
}

bool IsWindow(double along, double up)
{
    // The bounds are exclusive: points on the window's edge still lie on the wall and are kept. On
    // a grid of 0.25 m this drops nine points, at 1.25, 1.5 and 1.75 each way.
    return along > 1.0 && along < 2.0 && up > 1.0 && up < 2.0;
}

/// The same wall as an element of a building model, whose faces run clockwise.
struct WallElementT : IfcElementApiI {
    WallElementT()
    {
        for (const FaceT& face : MakeWall()) {
            // Taking the corners as 0, 2, 1 reverses the winding. The index is read before the
            // vertex is added, so it names that vertex; corners are not shared, and the normals
            // stay empty.
            for (const std::size_t corner : {0, 2, 1}) {
                m_faces.push_back(static_cast<unsigned>(m_vertices.size()));
                m_vertices.push_back({face[corner].x, face[corner].y, face[corner].z});
            }
        }
    }
    const std::vector<IfcPointT>& GetVertices() override { return m_vertices; }
    const std::vector<IfcPointT>& GetNormals() override { return m_normals; }
    const std::vector<unsigned>& GetFaces() override { return m_faces; }
    void GetBoundingBox(IfcPointT&, IfcPointT&) override {}

    std::vector<IfcPointT> m_vertices, m_normals;
    std::vector<unsigned> m_faces;
};

std::unique_ptr<ReferenceI> MakeModel(std::shared_ptr<ReferenceI> element)
{
    auto model = std::make_unique<ReferenceComposite>();
    model->AddReference(std::move(element), At(0.0, 0.0, 0.0), At(LENGTH, 0.2, HEIGHT));
    return model;
}

/// Drawn out upwards, as walls are.
std::unique_ptr<ReferenceI> MakeExtrudedWall()
{
    auto wall = std::make_shared<IfcProfile>();
    // The outline is closed by repeating its first point. It is given in local metres, and the
    // placement below moves it to the map, with the shift in the last column of each row.
    EXPECT_TRUE(wall->Create({{0, 0}, {LENGTH, 0}, {LENGTH, 0.2}, {0, 0.2}, {0, 0}}, 0, nullptr, nullptr));
    const Point start = At(0.0, 0.0, 0.0);
    wall->SetPlacement({1, 0, 0, start.x, 0, 1, 0, start.y, 0, 0, 1, start.z, 0, 0, 0, 1});
    ExtrudableI axis;
    axis.m_origin = start;
    axis.m_direction = {0.0, 0.0, HEIGHT};
    EXPECT_TRUE(axis.ComputeLength());
    EXPECT_TRUE(wall->SetExtrusion(axis));
    return MakeModel(std::move(wall));
}

/// Waves across the axis, straight between whole metres.
double GetGround(double x)
{
    // Interpolates between the sines at the whole metres on either side: at 0.5 it is halfway
    // between 0 and 0.505, so 0.252. A mesh with its corners on whole metres therefore meets this
    // ground exactly, with no error from curvature.
    const double before = std::floor(x);
    const auto wave = [](double place) { return 0.6 * std::sin(place); };
    return wave(before) + (x - before) * (wave(before + 1.0) - wave(before));
}

// Radii must be set before this call, since it calculates the body at once from the two axis
// points.
template <class PipeT>
std::unique_ptr<ReferenceI> Finish(std::unique_ptr<PipeT> pipe)
{
    pipe->AddPoint(At(0, 0, 0), "A");
    pipe->AddPoint(At(LENGTH, 0, 0), "B");
    EXPECT_TRUE(pipe->Calculate());
    return pipe;
}

// Angle 0 is the top of the ring, and a quarter turn leads to -y.
Point OnRing(double along, double angle, double radius)
{
    return At(along, -radius * std::sin(angle), radius * std::cos(angle));
}

Point OnAxis(const Point& start, double bearing, double distance, double across, double height)
{
    // The bearing runs clockwise from +y, and a positive across lies to the right: at 90 degrees
    // the distance goes to +x and across to -y. The height is absolute, not relative to start.
    const double angle = bearing * GMAT::PI / 180.0;
    return {start.x + distance * std::sin(angle) + across * std::cos(angle),
            start.y + distance * std::cos(angle) - across * std::sin(angle), height};
}

}  // namespace

BuiltDesignsTest::BuiltDesignsTest()
{
    AddWalls();
    AddTerrain();
    AddRoundBodies();
    AddRoadAndTunnel();
}

// Samples the design in rows 0.25 m apart, skipping openings, and stores each point together with
// the offset it was placed at. The name is kept as a bare pointer, so it must outlive the design,
// as a literal does.
void BuiltDesignsTest::Add(const char* name, const std::function<std::unique_ptr<ReferenceI>()>& makeDesign,
                           const PlaceT& place, const SizeT& size, const std::function<bool(double, double)>& isOpening)
{
    constexpr double step = 0.25;
    const double middle = size.m_dFrom + 0.25 * (size.m_dTo - size.m_dFrom);
    BuiltDesignT design{name, makeDesign, {}, place(0.0, 0.0, 0.0), place(size.m_dLength, 0.0, 0.0)};
    for (double along = 0.0; along <= size.m_dLength; along += step) {
        // The small allowance keeps the last column when a step such as pi/24 adds up to slightly
        // more than the end.
        for (double aside = size.m_dFrom; aside <= size.m_dTo + 1e-9; aside += size.m_dStep) {
            if (isOpening && isOpening(along, aside)) {
                continue;
            }
            // A dent near the beginning, a bulge at the end.
            const bool isWrong = std::abs(aside - middle) < 1.5 * size.m_dStep;
            // The fault covers the columns within one and a half steps of a quarter of the width:
            // for the walls 0.5, 0.75 and 1.0 m up. There the rows from 0.25 to 0.75 m are dented
            // and those from 3.25 to 4 m bulge, while the first row stays exact.
            const double off = !isWrong || along == 0.0       ? 0.0
                               : along < 1.0                  ? -FAULT
                               : along > size.m_dLength - 1.0 ? FAULT
                                                              : 0.0;
            design.m_points.push_back({place(along, aside, off), off});
        }
    }
    m_designs.push_back(std::move(design));
}

std::string BuiltDesignsTest::WriteDrawing(const std::string& name, const std::vector<FaceT>& faces) const
{
    const std::string path = (m_folder.GetPath() / name).string();
    std::ofstream file(path);
    // Without fixed notation the stream would keep six significant digits and lose the metres of
    // the northing.
    file << std::fixed << std::setprecision(6) << "0\nSECTION\n2\nENTITIES\n";
    for (const FaceT& face : faces) {
        file << "0\n3DFACE\n8\n0\n";
        for (int i = 0; i < 4; ++i) {
            // A 3DFACE has four corners, so a triangle repeats its third one.
            const Point& corner = face[static_cast<std::size_t>(std::min(i, 2))];
            file << 10 + i << '\n' << corner.x << '\n' << 20 + i << '\n' << corner.y << '\n';
            file << 30 + i << '\n' << corner.z << '\n';
        }
    }
    file << "0\nENDSEC\n0\nEOF\n";
    return path;
}

void BuiltDesignsTest::AddWalls()
{
    const auto onFront = [](double along, double up, double off) { return At(along, -off, up); };
    const SizeT size{LENGTH, 0.0, HEIGHT, 0.25};
    // The path is captured by value because the factory outlives this call; the drawing is read
    // anew each time it runs.
    const auto fromDrawing = [](const std::string& path) {
        return [path] {
            auto surface = std::make_unique<Surface>();
            EXPECT_TRUE(surface->CreateMeshFromFile(nullptr, StringC(path), Surface::FK_Dxf));
            return surface;
        };
    };
    Add(
        "plane",
        [] {
            auto plane = std::make_unique<Plane>();
            // Start, along, up: by the right-hand rule this order faces -y, the side that onFront
            // counts as positive.
            for (const Point& point : {At(0, 0, 0), At(LENGTH, 0, 0), At(0, 0, HEIGHT)}) {
                plane->AddPoint(point, "");
            }
            EXPECT_TRUE(plane->Calculate());
            return plane;
        },
        onFront, size);
    Add("wall with a window, from a drawing", fromDrawing(WriteDrawing("wall.dxf", MakeWall())), onFront, size,
        IsWindow);
    Add(
        "wall with a window, from a building model",
        [] {
            WallElementT element;
            auto wall = std::make_shared<IfcMesh>();
            EXPECT_TRUE(wall->Create(&element));
            return MakeModel(std::move(wall));
        },
        onFront, size, IsWindow);
    Add("wall drawn out upwards", MakeExtrudedWall, onFront, size);
}

void BuiltDesignsTest::AddTerrain()
{
    constexpr int width = 12;
    const auto onGround = [](double along, double aside, double off) {
        return At(along, aside, GetGround(aside) + off);
    };
    std::vector<FaceT> faces;
    for (int y = 0; y < width; ++y) {
        for (int x = 0; x < static_cast<int>(LENGTH); ++x) {
            const Point a = onGround(x, y, 0), b = onGround(x + 1, y, 0);
            const Point c = onGround(x + 1, y + 1, 0), d = onGround(x, y + 1, 0);
            faces.push_back({a, b, c});
            faces.push_back({a, c, d});
        }
    }
    const SizeT size{LENGTH, 0.0, width, 0.25};
    // Deviations are those from the slope, not upright.
    const auto square = [onGround](double along, double aside, double off) {
        // The slope is that of the one-metre strip holding the point. At 2.75 m aside it is
        // -0.461, so a dent of 2 cm moves the point by -0.008 in y and -0.018 in z.
        const double rise = GetGround(std::floor(aside) + 1.0) - GetGround(std::floor(aside));
        const double length = std::hypot(1.0, rise);
        const Point foot = onGround(along, aside, 0.0);
        return foot.MoveAlong({0.0, -rise / length, 1.0 / length}, off);
    };
    const std::string path = WriteDrawing("terrain.dxf", faces);
    Add(
        "terrain, from a drawing",
        [path] {
            auto surface = std::make_unique<Surface>();
            EXPECT_TRUE(surface->CreateMeshFromFile(nullptr, StringC(path), Surface::FK_Dxf));
            return surface;
        },
        square, size);
    Add(
        "terrain, from points",
        [onGround] {
            auto surface = std::make_unique<Surface>();
            // Points every 0.25 m include the whole metres, so the creases of the ground fall on
            // points.
            for (int y = 0; y <= 4 * width; ++y) {
                for (int x = 0; x <= 4 * static_cast<int>(LENGTH); ++x) {
                    const Point point = onGround(0.25 * x, 0.25 * y, 0.0);
                    surface->AddPoint(point.x, point.y, point.z);
                }
            }
            surface->SetMeshingParameters({.MeshMethod = 4});
            EXPECT_TRUE(surface->CreateMesh(nullptr));
            return surface;
        },
        square, size);
}

void BuiltDesignsTest::AddRoundBodies()
{
    constexpr double radius = 2.0;
    constexpr double step = GMAT::PI / 24.0;
    // Ends one step short of the full turn, giving 48 points a ring without measuring the top
    // twice.
    const SizeT around{LENGTH, 0.0, 47.0 * step, step};
    Add(
        "pipe",
        [] {
            auto pipe = std::make_unique<Cylinder>();
            pipe->SetRadius(radius);
            return Finish(std::move(pipe));
        },
        [](double along, double angle, double off) { return OnRing(along, angle, radius + off); }, around);
    Add(
        "inside of a tube",
        [] {
            auto tube = std::make_unique<HollowCylinder>();
            tube->SetRadius(radius + 0.3);
            tube->SetInnerRadius(radius);
            // The inner face looks towards the axis, so a positive offset shortens the radius.
            return Finish(std::move(tube));
        },
        [](double along, double angle, double off) { return OnRing(along, angle, radius - off); }, around);
    Add(
        "cone",
        [] {
            auto cone = std::make_unique<Cone>();
            cone->SetRadii(radius, radius + 0.1 * LENGTH);
            return Finish(std::move(cone));
        },
        [](double along, double angle, double off) { return OnRing(along, angle, radius + 0.1 * along + off); },
        around);
    // Add took the line along the top, which climbs by 0.4 m as the cone widens; cross sections
    // need the true axis. This must directly follow the cone's Add, as it changes the last design.
    m_designs.back().m_axisStart = At(0, 0, 0);
    m_designs.back().m_axisEnd = At(LENGTH, 0, 0);
}

void BuiltDesignsTest::AddRoadAndTunnel()
{
    const unsigned road = RCL::CreateSampleRoad(GetJob()).GetUniqueId();
    const unsigned tunnel = RCL::CreateSampleTunnel(GetJob()).GetUniqueId();
    const ODM::DbDatabaseInfoC info = GetJob()->GetInfo();
    // The samples were created in the measurement job, so that same job is activated for roads and
    // tunnels too.
    for (const auto mode : {SystemT::JM_RoadJob, SystemT::JM_TunnelJob}) {
        EXPECT_TRUE(SystemT::Instance()->ActivateJob(&info, SystemT::eInternalMemory, mode));
    }
    // The road rises by 2.5 % and falls as much to both sides; the tunnel falls by 1.5 %, and its walls stand 4.5 m
    // beside the axis.
    constexpr double start = 100.0;
    Add(
        "road",
        [road] {
            auto layer = std::make_unique<RoadLayer>();
            EXPECT_TRUE(layer->LoadLayer(road));
            return layer;
        },
        [](double along, double across, double off) {
            // At the first row the axis is at 422.5 m, and 4 m to either side the surface is at
            // 422.4 m. The offset is upright here.
            return OnAxis({600000.0, 5200000.0, 0.0}, 40.0, start + along, across,
                          420.0 + 0.025 * (start + along - std::abs(across)) + off);
        },
        {LENGTH, -4.0, 4.0, 0.25});
    Add(
        "wall of a tunnel",
        [tunnel] {
            auto layer = std::make_unique<TunnelLayer>();
            EXPECT_TRUE(layer->LoadLayer(tunnel));
            return layer;
        },
        [](double along, double up, double off) {
            // Offsets lead away from the axis, to the right. In the first row the points reach
            // from 377.5 to 380 m.
            return OnAxis({601000.0, 5201000.0, 0.0}, 110.0, start + along, 4.5 + off,
                          380.0 - 0.015 * (start + along) + up);
        },
        {LENGTH, -1.0, 1.5, 0.25});
}

}  // namespace PCC
