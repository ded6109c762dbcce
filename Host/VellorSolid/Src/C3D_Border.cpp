#include "C3D_Border.h"

#include "C3D_Mesh.h"
#include "C3D_TriangleTree.h"
#include "C3D_Vector.h"

#include <algorithm>
#include <numeric>

namespace C3D {
namespace {

constexpr unsigned NEAR = 8;  ///< above the bits of the three sides

/// Points along a straight border lie beside it by what they were measured wrong, and its sides are chords of a round
/// one, which may lie deeper.
constexpr double ACCURACY = 0.01;
constexpr double DEPTH = 0.05;

/// Across the longest side.
double GetWidth(const MeshC& mesh, unsigned triangle)
{
    const Point3DT a = mesh.GetCorner(triangle, 0);
    const Point3DT b = mesh.GetCorner(triangle, 1);
    const Point3DT c = mesh.GetCorner(triangle, 2);
    return Length(mesh.GetAreaNormal(triangle)) / std::max({Length(b - a), Length(c - b), Length(a - c)});
}

}  // namespace

BorderC::BorderC(MeshC& mesh) : m_mesh(mesh), m_flags(mesh.m_triangles.size())
{
    constexpr double step = 0.1;  // a long side has more than its share of triangles in the box around it

    const std::vector<EdgeT> edges = GetEdges(mesh.m_triangles);
    const auto isSame = [&edges](std::size_t a, std::size_t b) {
        return edges[a].m_uLow == edges[b].m_uLow && edges[a].m_uHigh == edges[b].m_uHigh;
    };
    for (std::size_t i = 0; i < edges.size(); ++i) {
        if ((i > 0 && isSame(i, i - 1)) || (i + 1 < edges.size() && isSame(i, i + 1))) {
            continue;
        }
        const auto& [low, high, triangle, isUp] = edges[i];
        const auto start = std::ranges::find(mesh.m_triangles[triangle], isUp ? low : high);
        m_flags[triangle] |= static_cast<unsigned char>(1U << (start - mesh.m_triangles[triangle].begin()));

        const Point3DT side = mesh.m_vertices[high] - mesh.m_vertices[low];
        const double parts = std::ceil(Length(side) / step);
        for (double part = 0.5; part < parts; ++part) {
            const Point3DT middle = mesh.m_vertices[low] + side * (part / parts);
            for (const unsigned near : mesh.GetTree().FindAround(middle, step / 2.0 + DEPTH)) {
                m_flags[near] |= NEAR;
            }
        }
    }
}

bool BorderC::Contains(const Point3DT& place, unsigned triangle, const Point3DT& normal) const
{
    const auto isAtSide = [&](const Point3DT& from, const Point3DT& to) {
        const auto flatten = [&normal](const Point3DT& line) { return line - normal * Dot(line, normal); };
        const Point3DT side = flatten(to - from);
        const Point3DT line = place - from;
        const double along = std::clamp(Dot(line, side) / Dot(side, side), 0.0, 1.0);
        return Length(flatten(line) - side * along) < ACCURACY && Length(line - (to - from) * along) < DEPTH;
    };
    return (m_flags[triangle] & NEAR) != 0 &&
           std::ranges::any_of(m_mesh.GetTree().FindAround(place, DEPTH), [&](unsigned near) {
               for (int i = 0; i < 3; ++i) {
                   if ((m_flags[near] & 1U << i) != 0 &&
                       isAtSide(m_mesh.GetCorner(near, i), m_mesh.GetCorner(near, (i + 1) % 3))) {
                       return true;
                   }
               }
               return false;
           });
}

/// A triangle tells about twice as far as it is wide how a surface goes on. The slivers between points of a border face
/// anywhere, and count for as little as they have area.
Point3DT BorderC::GetNormal(const Point3DT& place, unsigned triangle, double distance) const
{
    constexpr std::size_t enough = 200;
    constexpr double otherWall = 0.5;  // cosine of 60 degrees

    const double reach = 2.0 * distance;
    if ((m_flags[triangle] & NEAR) == 0 || GetWidth(m_mesh, triangle) >= reach) {
        return Normalise(m_mesh.GetAreaNormal(triangle));
    }
    double radius = reach / 8.0;
    std::vector<unsigned> near = m_mesh.GetTree().FindAround(place, radius);
    while (near.size() < enough && radius < reach) {
        radius *= 2.0;
        near = m_mesh.GetTree().FindAround(place, radius);
    }

    std::vector<Point3DT> normals;  // as long as the part that is near has area
    Point3DT sum{};
    for (const unsigned other : near) {
        const Point3DT a = m_mesh.GetCorner(other, 0);
        const Point3DT foot = FindFoot(a, m_mesh.GetCorner(other, 1) - a, m_mesh.GetCorner(other, 2) - a, place);
        const double nearness = 1.0 - Length(foot - place) / radius;
        if (nearness <= 0.0) {
            continue;
        }
        const Point3DT normal = m_mesh.GetAreaNormal(other);
        const double width = GetWidth(m_mesh, other);
        const double part = std::min(1.0, 2.0 * radius * width / Length(normal));
        normals.push_back(normal * (part * part * nearness));
        sum = sum + normals.back();
    }
    const Point3DT facing = Normalise(sum);
    std::erase_if(normals, [&](const Point3DT& normal) { return Dot(normal, facing) < otherWall * Length(normal); });
    return Normalise(std::accumulate(normals.begin(), normals.end(), Point3DT{}));
}

}  // namespace C3D
