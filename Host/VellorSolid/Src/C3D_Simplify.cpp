/*
 * Thins out a triangle mesh by taking away single vertices and closing each hole with a fan of
 * triangles between its corners. A removal first walks around the vertex, then tries fans, and
 * changes the mesh only when the vertex and those that went earlier beside it are near enough to
 * the new triangles. Passes over all vertices repeat until they gain little. Triangles keep their
 * numbers meanwhile, as the lists of the class refer to them; dropped ones are just marked and
 * erased at the end.
 */
#include "C3D_Simplify.h"

#include "C3D_Stage.h"
#include "C3D_TriangleTree.h"
#include "C3D_Vector.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

namespace C3D {
namespace {

constexpr unsigned GONE = ~0U;
constexpr unsigned NO_POINT = ~0U;

class SimplifierC {
public:
    // Keeps references to both arrays, and each corner number must be a valid index into the
    // vertices.
    SimplifierC(const std::vector<Point3DT>& vertices, std::vector<TriangleT>& triangles, double tolerance)
        : m_vertices(vertices),
          m_triangles(triangles),
          m_dTolerance(tolerance),
          m_fans(vertices.size()),
          m_firstPoints(triangles.size(), NO_POINT),
          m_nextPoints(vertices.size(), NO_POINT),
          m_isLocked(vertices.size(), 0)
    {
        for (unsigned triangle = 0; triangle < triangles.size(); ++triangle) {
            for (const unsigned vertex : triangles[triangle]) {
                m_fans[vertex].push_back(triangle);
            }
        }
    }

    /// Tries each vertex once; neighbours of one that went stay for this time, so that triangles keep their shape.
    /// Gives how many went.
    std::size_t Pass(const StageC& stage, float begin, float end)
    {
        std::ranges::fill(m_isLocked, 0);
        std::size_t removed = 0;
        for (unsigned vertex = 0; vertex < m_vertices.size(); ++vertex) {
            if (vertex % 4096 == 0) {
                stage.Report(std::lerp(begin, end, static_cast<float>(vertex) / static_cast<float>(m_vertices.size())));
            }
            // A vertex that went has an empty fan, so later passes skip it too.
            removed += m_isLocked[vertex] == 0 && !m_fans[vertex].empty() && Remove(vertex);
        }
        return removed;
    }

private:
    /// The vertices around, in order. False on a boundary and where sheets touch.
    bool WalkAround(unsigned vertex)
    {
        m_ring.clear();
        m_sides.clear();
        for (const unsigned triangle : m_fans[vertex]) {
            const TriangleT& corners = m_triangles[triangle];
            const std::size_t place = corners[0] == vertex ? 0 : corners[1] == vertex ? 1 : 2;
            // The edge opposite the vertex, in the direction of the triangle. Triangles (v,1,2),
            // (v,2,3) and (v,3,1) give 1-2, 2-3 and 3-1, which link up to the ring 1, 2, 3.
            m_sides.emplace_back(corners[(place + 1) % 3], corners[(place + 2) % 3]);
        }
        // Needs at least one triangle at the vertex, which Pass has checked.
        unsigned next = m_sides.front().first;
        for (std::size_t i = 0; i < m_sides.size(); ++i) {
            const auto side = std::ranges::find(m_sides, next, &std::pair<unsigned, unsigned>::first);
            if (side == m_sides.end() || std::ranges::find(m_ring, next) != m_ring.end()) {
                // No side goes on from here: a boundary. A corner met twice before all sides are
                // used: several sheets share the vertex.
                return false;
            }
            m_ring.push_back(next);
            next = side->second;
        }
        return next == m_ring.front();
    }

    bool AreConnected(unsigned a, unsigned b) const
    {
        return std::ranges::any_of(m_fans[a], [&](unsigned triangle) {
            return std::ranges::find(m_triangles[triangle], b) != m_triangles[triangle].end();
        });
    }

    bool Remove(unsigned vertex)
    {
        if (!WalkAround(vertex) || m_ring.size() < 3) {
            return false;
        }
        // The hole is closed by a fan from one of its corners: from the one that comes nearest to the vertex.
        std::vector<std::pair<double, std::size_t>>& corners = m_corners;
        corners.clear();
        for (std::size_t i = 0; i < m_ring.size(); ++i) {
            if (MakeFan(i)) {
                // Measures the fan that MakeFan has just left in m_fan.
                corners.emplace_back(GetDistance(m_vertices[vertex]), i);
            }
        }
        std::ranges::sort(corners);
        constexpr std::size_t attempts = 2;
        // The list is sorted, so the first fan beyond the tolerance ends the search.
        for (std::size_t i = 0; i < std::min(corners.size(), attempts) && corners[i].first <= m_dTolerance; ++i) {
            // m_fan still holds the last fan tried and must be built again for this corner.
            MakeFan(corners[i].second);
            if (IsAllNear(vertex)) {
                Replace(vertex);
                return true;
            }
        }
        return false;
    }

    /// False when triangles would fold over or an edge would get a third one.
    bool MakeFan(std::size_t start)
    {
        m_fan.clear();
        const std::size_t count = m_ring.size();
        const unsigned centre = m_ring[start];
        const Point3DT normal = GetRingNormal();
        for (std::size_t i = 1; i + 1 < count; ++i) {
            const unsigned a = m_ring[(start + i) % count];
            const unsigned b = m_ring[(start + i + 1) % count];
            // For i = 1 the edge from centre to a belongs to the ring and exists anyway. Later
            // ones are new diagonals; if the mesh already has such an edge elsewhere, it would get
            // too many triangles.
            if (i > 1 && AreConnected(centre, a)) {
                return false;
            }
            const Point3DT area = Cross(m_vertices[a] - m_vertices[centre], m_vertices[b] - m_vertices[centre]);
            const Point3DT side = m_vertices[b] - m_vertices[centre];
            constexpr double slimmest = 0.01;
            // Rejects triangles tilted more than about 78 degrees from the hole's normal, and
            // those whose height over side centre-b is below a hundredth of it. With a side of 2
            // and a height of 0.01, Length(area) is 0.02, less than 0.01 * 4. Zero area fails the
            // first test.
            if (Dot(area, normal) <= 0.2 * Length(area) || Length(area) < slimmest * Dot(side, side)) {
                return false;
            }
            m_fan.push_back({centre, a, b});
        }
        return true;
    }

    /// Of the hole, unit length.
    Point3DT GetRingNormal() const
    {
        Point3DT sum{};
        const Point3DT& first = m_vertices[m_ring[0]];
        for (std::size_t i = 1; i + 1 < m_ring.size(); ++i) {
            // The cross products add up to twice the area vector of the ring, so dents cancel out
            // properly.
            sum = sum + Cross(m_vertices[m_ring[i]] - first, m_vertices[m_ring[i + 1]] - first);
        }
        return Normalise(sum);
    }

    double GetDistance(const Point3DT& point, std::size_t* nearest = nullptr) const
    {
        double best = INFINITY;
        for (std::size_t i = 0; i < m_fan.size(); ++i) {
            const Point3DT& a = m_vertices[m_fan[i][0]];
            const Point3DT foot = FindFoot(a, m_vertices[m_fan[i][1]] - a, m_vertices[m_fan[i][2]] - a, point);
            const double distance = Length(point - foot);
            if (distance < best) {
                best = distance;
                if (nearest != nullptr) {
                    *nearest = i;
                }
            }
        }
        return best;
    }

    /// Looks up for each point that went before which new triangle it belongs to.
    bool IsAllNear(unsigned vertex)
    {
        // Only collects; the chains stay untouched until Replace, so giving up halfway does no
        // harm.
        m_assigned.clear();
        const auto assign = [this](unsigned point) {
            std::size_t nearest = 0;
            if (GetDistance(m_vertices[point], &nearest) > m_dTolerance) {
                return false;
            }
            m_assigned.emplace_back(nearest, point);
            return true;
        };
        // Points that went before are measured again from their own positions, so errors don't add
        // up over the passes.
        return assign(vertex) && std::ranges::all_of(m_fans[vertex], [&](unsigned triangle) {
                   for (unsigned point = m_firstPoints[triangle]; point != NO_POINT; point = m_nextPoints[point]) {
                       if (!assign(point)) {
                           return false;
                       }
                   }
                   return true;
               });
    }

    void Replace(unsigned vertex)
    {
        const std::vector<unsigned> old = std::move(m_fans[vertex]);
        // A moved-from vector needn't be empty, but empty is what marks the vertex as gone.
        m_fans[vertex].clear();
        for (const unsigned corner : m_ring) {
            m_isLocked[corner] = 1;
            std::erase_if(m_fans[corner],
                          [&old](unsigned triangle) { return std::ranges::find(old, triangle) != old.end(); });
        }
        for (std::size_t i = 0; i < old.size(); ++i) {
            m_firstPoints[old[i]] = NO_POINT;
            // The fan has two triangles fewer than the ring has corners: of six old numbers four
            // are used again and two marked.
            if (i >= m_fan.size()) {
                m_triangles[old[i]][0] = GONE;
                continue;
            }
            m_triangles[old[i]] = m_fan[i];
            for (const unsigned corner : m_fan[i]) {
                m_fans[corner].push_back(old[i]);
            }
        }
        for (const auto& [place, point] : m_assigned) {
            // Puts the point at the head of its new triangle's chain. The loop above must have
            // emptied the old chains first; their points are all in m_assigned.
            m_nextPoints[point] = std::exchange(m_firstPoints[old[place]], point);
        }
    }

    const std::vector<Point3DT>& m_vertices;
    std::vector<TriangleT>& m_triangles;
    double m_dTolerance;
    std::vector<std::vector<unsigned>> m_fans;  ///< triangles around each vertex
    // Vertices that went: the first one next to each triangle, and to each the one after it.
    std::vector<unsigned> m_firstPoints;
    std::vector<unsigned> m_nextPoints;
    std::vector<char> m_isLocked;

    // For one vertex, kept for their memory.
    std::vector<unsigned> m_ring;
    std::vector<std::pair<unsigned, unsigned>> m_sides;
    std::vector<std::pair<double, std::size_t>> m_corners;
    std::vector<TriangleT> m_fan;
    std::vector<std::pair<std::size_t, unsigned>> m_assigned;
};

}  // namespace

void SimplifyMesh(std::vector<Point3DT>& vertices, std::vector<TriangleT>& triangles, double tolerance,
                  const StageC& stage)
{
    SimplifierC simplifier(vertices, triangles, tolerance);
    std::size_t left = vertices.size();
    float done = 0.0F;
    // Goes on while the last pass took more than 2% of what it left. If 10 of 700 went, 500 is not
    // above 690 and it ends. The start value lets the first pass run unless there are no vertices.
    for (std::size_t removed = left; removed * 50 > left; left -= removed) {
        constexpr float share = 0.17F;  // of what is left: mostly there are 10 to 20 passes, which take alike
        // Ends at 0.17, then 0.311 and so on, never quite reaching 1 however many passes follow.
        const float next = std::lerp(done, 1.0F, share);
        removed = simplifier.Pass(stage, std::exchange(done, next), next);
    }
    std::erase_if(triangles, [](const TriangleT& triangle) { return triangle[0] == GONE; });
}

}  // namespace C3D
