#include "C3D_Border.h"

#include "C3D_Mesh.h"
#include "C3D_TriangleTree.h"
#include "C3D_Vector.h"

#include <algorithm>
#include <numeric>

namespace C3D {
namespace {

/// Across the longest side.
double GetWidth(const MeshC& mesh, unsigned triangle)
{
    const Point3DT a = mesh.GetCorner(triangle, 0);
    const Point3DT b = mesh.GetCorner(triangle, 1);
    const Point3DT c = mesh.GetCorner(triangle, 2);
    return Length(mesh.GetAreaNormal(triangle)) / std::max({Length(b - a), Length(c - b), Length(a - c)});
}

}  // namespace

BorderC::BorderC(MeshC& mesh) : m_mesh(mesh), m_sides(mesh.m_triangles.size()), m_vertices(mesh.m_vertices.size())
{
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
        m_sides[triangle] |= static_cast<char>(1 << (start - mesh.m_triangles[triangle].begin()));
        m_vertices[low] = m_vertices[high] = 1;
    }
}

bool BorderC::IsNear(unsigned triangle) const
{
    return std::ranges::any_of(m_mesh.m_triangles[triangle],
                               [this](unsigned vertex) { return m_vertices[vertex] != 0; });
}

bool BorderC::Contains(const Point3DT& place, unsigned triangle, const Point3DT& normal) const
{
    // Points along a straight border lie beside it by what they were measured wrong, and its sides are chords of a
    // round one, which may lie deeper.
    const double accuracy = m_mesh.m_bMeasured ? 0.01 : 1e-6;
    const double depth = m_mesh.m_bMeasured ? 0.05 : 1e-6;

    const auto isAtSide = [&](const Point3DT& from, const Point3DT& to) {
        const Point3DT side = to - from;
        const Point3DT beside = place - from - side * std::clamp(Dot(place - from, side) / Dot(side, side), 0.0, 1.0);
        return Length(beside) < depth && Length(beside - normal * Dot(beside, normal)) < accuracy;
    };
    return IsNear(triangle) && std::ranges::any_of(m_mesh.GetTree().FindAround(place, depth), [&](unsigned near) {
               for (int i = 0; i < 3; ++i) {
                   if ((m_sides[near] & 1 << i) != 0 &&
                       isAtSide(m_mesh.GetCorner(near, i), m_mesh.GetCorner(near, (i + 1) % 3))) {
                       return true;
                   }
               }
               return false;
           });
}

/// How a surface goes on, a wide triangle tells alone. The slivers between points of a border face anywhere, and count
/// for as little as they have area.
Point3DT BorderC::GetNormal(const Point3DT& place, unsigned triangle, double distance) const
{
    constexpr double wide = 0.07;
    constexpr std::size_t enough = 100;
    constexpr double otherWall = 0.5;  // cosine of 60 degrees

    if (!m_mesh.m_bMeasured || !IsNear(triangle) || GetWidth(m_mesh, triangle) >= std::min(2.0 * distance, wide)) {
        return Normalise(m_mesh.GetAreaNormal(triangle));
    }
    double radius = distance / 4.0;
    std::vector<unsigned> near = m_mesh.GetTree().FindAround(place, radius);
    while (near.size() < enough && radius < 2.0 * distance) {
        radius *= 2.0;
        near = m_mesh.GetTree().FindAround(place, radius);
    }

    std::vector<Point3DT> normals;  // as long as the part that is near has area
    for (const unsigned other : near) {
        const Point3DT a = m_mesh.GetCorner(other, 0);
        const Point3DT ab = m_mesh.GetCorner(other, 1) - a;
        const Point3DT ac = m_mesh.GetCorner(other, 2) - a;
        const double nearness = 1.0 - Length(FindFoot(a, ab, ac, place) - place) / radius;
        if (nearness > 0.0) {
            const double longest = std::max({Dot(ab, ab), Dot(ac, ac), Dot(ac - ab, ac - ab)});
            normals.push_back(Cross(ab, ac) * (nearness * std::min(1.0, 4.0 * radius * radius / longest)));
        }
    }
    const Point3DT facing = Normalise(std::accumulate(normals.begin(), normals.end(), Point3DT{}));
    std::erase_if(normals, [&](const Point3DT& normal) { return Dot(normal, facing) < otherWall * Length(normal); });
    return Normalise(std::accumulate(normals.begin(), normals.end(), Point3DT{}));
}

}  // namespace C3D
