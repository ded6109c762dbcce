#include "C3D_TriangleTree.h"

#include "C3D_Mesh.h"
#include "C3D_Parallel.h"
#include "C3D_Vector.h"

#include <algorithm>
#include <future>
#include <numeric>

namespace C3D {
namespace {

constexpr unsigned LEAF_SIZE = 4;

/// Nodes of the trees over n and n + 1 triangles. Halving gives only two sizes on each level.
std::pair<unsigned, unsigned> CountNodes(unsigned n)
{
    const auto leafOr = [](unsigned triangles, unsigned nodes) { return triangles <= LEAF_SIZE ? 1U : nodes; };
    if (n <= LEAF_SIZE) {
        return {1, leafOr(n + 1, 3)};
    }
    const auto [half, halfAndOne] = CountNodes(n / 2);
    return n % 2 == 0 ? std::pair(1 + 2 * half, 1 + half + halfAndOne)
                      : std::pair(1 + half + halfAndOne, 1 + 2 * halfAndOne);
}

}  // namespace

// By the regions around a triangle, after Ericson.
Point3DT FindFoot(const Point3DT& a, const Point3DT& ab, const Point3DT& ac, const Point3DT& p)
{
    const Point3DT ap = p - a;
    const double d1 = Dot(ab, ap);
    const double d2 = Dot(ac, ap);
    if (d1 <= 0.0 && d2 <= 0.0) {
        return a;
    }
    const Point3DT bp = ap - ab;
    const double d3 = Dot(ab, bp);
    const double d4 = Dot(ac, bp);
    if (d3 >= 0.0 && d4 <= d3) {
        return a + ab;
    }
    const double vc = d1 * d4 - d3 * d2;
    if (vc <= 0.0 && d1 >= 0.0 && d3 <= 0.0) {
        return a + ab * (d1 / (d1 - d3));
    }
    const Point3DT cp = ap - ac;
    const double d5 = Dot(ab, cp);
    const double d6 = Dot(ac, cp);
    if (d6 >= 0.0 && d5 <= d6) {
        return a + ac;
    }
    const double vb = d5 * d2 - d1 * d6;
    if (vb <= 0.0 && d2 >= 0.0 && d6 <= 0.0) {
        return a + ac * (d2 / (d2 - d6));
    }
    const double va = d3 * d6 - d5 * d4;
    if (va <= 0.0 && d4 - d3 >= 0.0 && d5 - d6 >= 0.0) {
        return a + ab + (ac - ab) * ((d4 - d3) / ((d4 - d3) + (d5 - d6)));
    }
    const double scale = 1.0 / (va + vb + vc);
    return a + ab * (vb * scale) + ac * (vc * scale);
}

struct TriangleTreeC::BuilderT {
    const MeshC& m_mesh;
    std::vector<NodeT>& m_nodes;
    std::vector<unsigned> m_order;
    std::vector<std::array<float, 3>> m_middles;

    void SetBox(NodeT& node, const unsigned* begin, const unsigned* end) const
    {
        double low[3] = {INFINITY, INFINITY, INFINITY};
        double high[3] = {-INFINITY, -INFINITY, -INFINITY};
        for (const unsigned* triangle = begin; triangle != end; ++triangle) {
            for (int corner = 0; corner < 3; ++corner) {
                const Point3DT point = m_mesh.GetCorner(*triangle, corner);
                const double values[3] = {point.x, point.y, point.z};
                for (int axis = 0; axis < 3; ++axis) {
                    low[axis] = std::min(low[axis], values[axis]);
                    high[axis] = std::max(high[axis], values[axis]);
                }
            }
        }
        for (int axis = 0; axis < 3; ++axis) {
            // Rounded outwards, so that a box never misses its triangles.
            node.m_min[axis] = std::nextafter(static_cast<float>(low[axis]), -INFINITY);
            node.m_max[axis] = std::nextafter(static_cast<float>(high[axis]), INFINITY);
        }
    }

    int FindLongestAxis(unsigned begin, unsigned end) const
    {
        float low[3] = {INFINITY, INFINITY, INFINITY};
        float high[3] = {-INFINITY, -INFINITY, -INFINITY};
        for (unsigned i = begin; i < end; ++i) {
            for (std::size_t axis = 0; axis < 3; ++axis) {
                low[axis] = std::min(low[axis], m_middles[m_order[i]][axis]);
                high[axis] = std::max(high[axis], m_middles[m_order[i]][axis]);
            }
        }
        const float lengths[3] = {high[0] - low[0], high[1] - low[1], high[2] - low[2]};
        return static_cast<int>(std::max_element(lengths, lengths + 3) - lengths);
    }

    void Build(unsigned place, unsigned begin, unsigned end)
    {
        NodeT& node = m_nodes[place];
        if (end - begin <= LEAF_SIZE) {
            SetBox(node, &m_order[begin], &m_order[begin] + (end - begin));
            node.m_uStart = begin;
            node.m_uCount = end - begin;
            return;
        }
        const auto axis = static_cast<std::size_t>(FindLongestAxis(begin, end));
        const unsigned middle = begin + (end - begin) / 2;
        std::nth_element(m_order.begin() + begin, m_order.begin() + middle, m_order.begin() + end,
                         [this, axis](unsigned a, unsigned b) {
                             return std::pair(m_middles[a][axis], a) < std::pair(m_middles[b][axis], b);
                         });
        const unsigned first = place + 1;
        const unsigned second = first + CountNodes(middle - begin).first;
        constexpr unsigned worthAThread = 50000;
        if (end - begin > worthAThread) {
            auto other = std::async(std::launch::async, [=, this] { Build(first, begin, middle); });
            Build(second, middle, end);
            other.get();
        } else {
            Build(first, begin, middle);
            Build(second, middle, end);
        }
        const NodeT& a = m_nodes[first];
        const NodeT& b = m_nodes[second];
        for (int i = 0; i < 3; ++i) {
            node.m_min[i] = std::min(a.m_min[i], b.m_min[i]);
            node.m_max[i] = std::max(a.m_max[i], b.m_max[i]);
        }
        node.m_uStart = second;
        node.m_uCount = 0;
    }
};

TriangleTreeC::TriangleTreeC(const MeshC& mesh)
{
    const auto count = static_cast<unsigned>(mesh.m_triangles.size());
    if (count == 0) {
        return;
    }
    m_nodes.resize(CountNodes(count).first);
    BuilderT builder{mesh, m_nodes, std::vector<unsigned>(count), std::vector<std::array<float, 3>>(count)};
    std::iota(builder.m_order.begin(), builder.m_order.end(), 0U);
    ForBlocks(count, 10000, [&](std::size_t begin, std::size_t end) {
        for (std::size_t i = begin; i < end; ++i) {
            const auto triangle = static_cast<unsigned>(i);
            const Point3DT sum =
                mesh.GetCorner(triangle, 0) + mesh.GetCorner(triangle, 1) + mesh.GetCorner(triangle, 2);
            builder.m_middles[i] = {static_cast<float>(sum.x), static_cast<float>(sum.y), static_cast<float>(sum.z)};
        }
    });
    builder.Build(0, 0, count);

    m_corners.resize(count);
    m_places.resize(count);
    ForBlocks(count, 10000, [&](std::size_t begin, std::size_t end) {
        for (std::size_t i = begin; i < end; ++i) {
            const unsigned triangle = builder.m_order[i];
            const Point3DT a = mesh.GetCorner(triangle, 0);
            m_corners[i] = {a, mesh.GetCorner(triangle, 1) - a, mesh.GetCorner(triangle, 2) - a, triangle};
            m_places[triangle] = static_cast<unsigned>(i);
        }
    });
}

double TriangleTreeC::GetSquare(const NodeT& node, const Point3DT& point)
{
    const double x = std::max({node.m_min[0] - point.x, point.x - node.m_max[0], 0.0});
    const double y = std::max({node.m_min[1] - point.y, point.y - node.m_max[1], 0.0});
    const double z = std::max({node.m_min[2] - point.z, point.z - node.m_max[2], 0.0});
    return x * x + y * y + z * z;
}

/// The nearest place found so far, and all triangles that meet there.
struct TriangleTreeC::SearchT {
    const Point3DT m_point;
    double m_dLimit = INFINITY;  ///< squares up to this one count as equal: one edge, computed from two triangles
    double m_dSquare = INFINITY;
    Point3DT m_foot{};
    const CornersT* m_nearest[64] = {};
    unsigned m_uCount = 0;

    void Try(const CornersT& corners)
    {
        const Point3DT foot = FindFoot(corners.m_a, corners.m_ab, corners.m_ac, m_point);
        const Point3DT line = m_point - foot;
        const double square = Dot(line, line);
        if (square > m_dLimit) {
            return;
        }
        constexpr double nanometre = 1e-9;
        const double limit = square + 2.0 * std::sqrt(square) * nanometre + nanometre * nanometre;
        if (limit < m_dSquare) {
            m_uCount = 0;
        }
        if (m_uCount == 0 || square < m_dSquare) {
            m_dSquare = square;
            m_dLimit = limit;
            m_foot = foot;
        }
        if (m_uCount < std::size(m_nearest) &&
            std::find(m_nearest, m_nearest + m_uCount, &corners) == m_nearest + m_uCount) {
            m_nearest[m_uCount++] = &corners;
        }
    }

    /// Part of a small circle around the foot that lies in the triangle.
    double GetAngle(const CornersT& corners) const
    {
        const Point3DT vertices[3] = {corners.m_a, corners.m_a + corners.m_ab, corners.m_a + corners.m_ac};
        for (int i = 0; i < 3; ++i) {
            const Point3DT offset = m_foot - vertices[i];
            constexpr double same = 1e-16;
            if (Dot(offset, offset) < same) {
                const Point3DT a = Normalise(vertices[(i + 1) % 3] - vertices[i]);
                const Point3DT b = Normalise(vertices[(i + 2) % 3] - vertices[i]);
                return std::acos(std::clamp(Dot(a, b), -1.0, 1.0));
            }
        }
        return M_PI;
    }

    /// The normals around the foot, weighted with their angles, tell inside from outside even beside sharp corners.
    HitT GetHit() const
    {
        const Point3DT line = m_point - m_foot;
        double heights[std::size(m_nearest)];
        double side = 0.0;
        for (unsigned i = 0; i < m_uCount; ++i) {
            heights[i] = Dot(Normalise(Cross(m_nearest[i]->m_ab, m_nearest[i]->m_ac)), line);
            side += m_uCount > 1 ? heights[i] * GetAngle(*m_nearest[i]) : 0.0;
        }
        unsigned best = 0;
        for (unsigned i = 1; i < m_uCount; ++i) {
            const double sign = side < 0.0 ? -1.0 : 1.0;
            best = heights[i] * sign > heights[best] * sign ? i : best;
        }
        return {m_foot, m_nearest[best]->m_uTriangle};
    }
};

TriangleTreeC::HitT TriangleTreeC::FindNearest(const Point3DT& point, unsigned likely) const
{
    SearchT search{point};
    search.Try(m_corners[m_places[likely < m_places.size() ? likely : 0]]);

    struct WaitingT {
        double m_dSquare;
        unsigned m_uNode;
    };
    WaitingT waiting[64];  // halving reaches one triangle after 32 steps
    int count = 0;
    unsigned node = 0;
    for (;;) {
        const NodeT& present = m_nodes[node];
        if (present.m_uCount > 0) {
            for (unsigned i = 0; i < present.m_uCount; ++i) {
                search.Try(m_corners[present.m_uStart + i]);
            }
        } else {
            WaitingT nearer{GetSquare(m_nodes[node + 1], point), node + 1};
            WaitingT farther{GetSquare(m_nodes[present.m_uStart], point), present.m_uStart};
            if (farther.m_dSquare < nearer.m_dSquare) {
                std::swap(nearer, farther);
            }
            if (farther.m_dSquare <= search.m_dLimit) {
                waiting[count++] = farther;
            }
            if (nearer.m_dSquare <= search.m_dLimit) {
                node = nearer.m_uNode;
                continue;
            }
        }
        do {
            if (count == 0) {
                return search.GetHit();
            }
            --count;
        } while (waiting[count].m_dSquare > search.m_dLimit);
        node = waiting[count].m_uNode;
    }
}

std::vector<unsigned> TriangleTreeC::FindAtPlane(const Point3DT& normal, double distance) const
{
    std::vector<unsigned> found;
    std::vector<unsigned> waiting;
    if (!m_nodes.empty()) {
        waiting.push_back(0);
    }
    const double values[3] = {normal.x, normal.y, normal.z};
    while (!waiting.empty()) {
        const unsigned place = waiting.back();
        waiting.pop_back();
        const NodeT& node = m_nodes[place];
        double low = -distance;
        double high = -distance;
        for (int axis = 0; axis < 3; ++axis) {
            const double a = values[axis] * node.m_min[axis];
            const double b = values[axis] * node.m_max[axis];
            low += std::min(a, b);
            high += std::max(a, b);
        }
        if (low > 0.0 || high < 0.0) {
            continue;
        }
        if (node.m_uCount == 0) {
            waiting.push_back(place + 1);
            waiting.push_back(node.m_uStart);
        }
        for (unsigned i = 0; i < node.m_uCount; ++i) {
            found.push_back(m_corners[node.m_uStart + i].m_uTriangle);
        }
    }
    return found;
}

}  // namespace C3D
