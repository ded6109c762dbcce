#include "C3D_Mesh.h"
#include "C3D_TriangleTree.h"
#include "C3D_Vector.h"

#include <algorithm>
#include <cmath>

namespace C3D {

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

/// The nearest place found so far, and all triangles that meet there.
struct TriangleTreeC::SearchT {
    SearchT(const TriangleTreeC& tree, const Point3DT& point, double rounding)
        : m_tree(tree), m_mesh(tree.m_mesh), m_point(point), m_dRounding(rounding)
    {
    }

    /// Nothing farther is looked at any more.
    void SetLimit(double distance)
    {
        const double limit = distance + m_dRounding;
        m_fLimit = std::min(m_fLimit, static_cast<float>(limit * limit));
    }

    /// @param least, most squares of the distances from its triangles
    [[gnu::always_inline]] void AddLeaf(unsigned leaf, const FloatsT& least, const FloatsT& most)
    {
        float nearest = most[0];
        for (unsigned i = 1; i < WIDTH; ++i) {
            nearest = most[i] < nearest ? most[i] : nearest;
        }
        if (nearest < m_fLimit) {
            SetLimit(std::sqrt(nearest) + m_dRounding);
        }
        for (unsigned i = 0; i < WIDTH; ++i) {
            if (least[i] <= m_fLimit) {
                AddCandidate(least[i], leaf * WIDTH + i);
            }
        }
    }

    /// @param square the least that its distance may be
    /// @param place in the order of the leaves
    void AddCandidate(float square, unsigned place)
    {
        if (m_uCandidates == std::size(m_candidates)) {
            TryCandidates();
        }
        m_candidates[m_uCandidates++] = {square, place};
    }

    void TryCandidates()
    {
        for (unsigned i = 0; i < m_uCandidates; ++i) {
            if (m_candidates[i].m_fSquare <= m_fLimit) {
                Try(m_tree.m_order[m_candidates[i].m_uPlace]);
            }
        }
        m_uCandidates = 0;
    }

    void Try(unsigned triangle)
    {
        const Point3DT a = m_mesh.GetCorner(triangle, 0);
        const Point3DT foot =
            FindFoot(a, m_mesh.GetCorner(triangle, 1) - a, m_mesh.GetCorner(triangle, 2) - a, m_point);
        const Point3DT line = m_point - foot;
        const double square = Dot(line, line);
        if (square > m_dLimit) {
            return;
        }
        constexpr double nanometre = 1e-9;
        const double distance = std::sqrt(square);
        const double limit = square + 2.0 * distance * nanometre + nanometre * nanometre;
        if (limit < m_dSquare) {
            m_uCount = 0;
        }
        if (m_uCount == 0 || square < m_dSquare) {
            m_dSquare = square;
            m_dLimit = limit;
            SetLimit(distance);
            m_foot = foot;
        }
        if (m_uCount < std::size(m_nearest) &&
            std::find(m_nearest, m_nearest + m_uCount, triangle) == m_nearest + m_uCount) {
            m_nearest[m_uCount++] = triangle;
        }
    }

    /// Part of a small circle around the foot that lies in the triangle.
    double GetAngle(unsigned triangle) const
    {
        for (int i = 0; i < 3; ++i) {
            const Point3DT vertex = m_mesh.GetCorner(triangle, i);
            const Point3DT offset = m_foot - vertex;
            constexpr double same = 1e-16;
            if (Dot(offset, offset) < same) {
                const Point3DT a = Normalise(m_mesh.GetCorner(triangle, (i + 1) % 3) - vertex);
                const Point3DT b = Normalise(m_mesh.GetCorner(triangle, (i + 2) % 3) - vertex);
                return std::acos(std::clamp(Dot(a, b), -1.0, 1.0));
            }
        }
        return M_PI;
    }

    /// The normals around the foot, weighted with their angles, tell inside from outside even beside sharp corners.
    HitT GetHit() const
    {
        if (m_uCount == 1) {
            return {m_foot, m_nearest[0]};
        }
        const Point3DT line = m_point - m_foot;
        double heights[std::size(m_nearest)];
        double side = 0.0;
        for (unsigned i = 0; i < m_uCount; ++i) {
            heights[i] = Dot(Normalise(m_mesh.GetAreaNormal(m_nearest[i])), line);
            side += heights[i] * GetAngle(m_nearest[i]);
        }
        unsigned best = 0;
        for (unsigned i = 1; i < m_uCount; ++i) {
            const double sign = side < 0.0 ? -1.0 : 1.0;
            best = heights[i] * sign > heights[best] * sign ? i : best;
        }
        return {m_foot, m_nearest[best]};
    }

    const TriangleTreeC& m_tree;
    const MeshC& m_mesh;
    const Point3DT m_point;
    const double m_dRounding;    ///< single precision may be wrong by so much
    float m_fLimit = INFINITY;   ///< squared
    double m_dLimit = INFINITY;  ///< squares up to this one count as equal: one edge, computed from two triangles
    double m_dSquare = INFINITY;
    Point3DT m_foot{};
    unsigned m_uCount = 0;
    unsigned m_nearest[64];
    struct CandidateT {
        float m_fSquare;
        unsigned m_uPlace;
    };
    unsigned m_uCandidates = 0;
    CandidateT m_candidates[64];
};

/// A leaf is read from memory while others are looked at.
[[gnu::always_inline]] inline void TriangleTreeC::Prefetch(unsigned place) const
{
    constexpr unsigned cacheLine = 64;
    if ((place & LEAF) != 0) {
        const char* const leaf = reinterpret_cast<const char*>(&m_leaves[place & ~LEAF]);
        for (unsigned offset = 0; offset < sizeof(LeafT); offset += cacheLine) {
            __builtin_prefetch(leaf + offset);
        }
    }
}

/// Nodes and leaves still to look at, the nearest of each level last.
struct TriangleTreeC::WaitingT {
    struct PlaceT {
        float m_fSquare;
        unsigned m_uPlace;
    };

    /// Among those of the same node, which begin at `first`.
    [[gnu::always_inline]] void Insert(unsigned first, const PlaceT& added)
    {
        unsigned place = m_uCount++;
        for (; place > first && m_places[place - 1].m_fSquare < added.m_fSquare; --place) {
            m_places[place] = m_places[place - 1];
        }
        m_places[place] = added;
    }

    unsigned m_uCount = 0;
    PlaceT m_places[WIDTH * 12];  // each level is an eighth of the one above it
};

/// Distances from eight boxes or triangles at a time, all squared. Always inside Walk, which is compiled twice: how
/// functions take vectors depends on the processor.
struct TriangleTreeC::EightT {
    struct VectorsT {
        FloatsT x, y, z;
    };

    [[gnu::always_inline]] static void MeasureBoxes(const NodeT& node, const float* point, FloatsT& squares)
    {
        const FloatsT zero{};
        squares = zero;
        for (int axis = 0; axis < 3; ++axis) {
            const FloatsT below = node.m_min[axis] - point[axis];
            const FloatsT above = point[axis] - node.m_max[axis];
            const FloatsT outside = below > above ? below : above;
            const FloatsT beside = outside > zero ? outside : zero;
            squares += beside * beside;
        }
    }

    /// Lowers the squares to the distance from a side, given by its start as seen from the point.
    [[gnu::always_inline]] static void MeasureSide(const VectorsT& side, const VectorsT& toPoint, const FloatsT& along,
                                                   const FloatsT& length, FloatsT& squares)
    {
        const FloatsT zero{};
        const FloatsT one = zero + 1.0F;
        FloatsT share = along / length;
        share = share > zero ? share : zero;
        share = share < one ? share : one;
        const FloatsT x = toPoint.x - share * side.x;
        const FloatsT y = toPoint.y - share * side.y;
        const FloatsT z = toPoint.z - share * side.z;
        const FloatsT square = x * x + y * y + z * z;
        squares = squares < square ? squares : square;
    }

    /// Each triangle is as far away as `least` to `most`: single precision doesn't tell more.
    [[gnu::always_inline]] static void MeasureTriangles(const LeafT& leaf, const float* point, FloatsT& least,
                                                        FloatsT& most)
    {
        const FloatsT zero{};
        const VectorsT u{leaf.m_ab[0], leaf.m_ab[1], leaf.m_ab[2]};
        const VectorsT v{leaf.m_ac[0], leaf.m_ac[1], leaf.m_ac[2]};
        const VectorsT p{point[0] - leaf.m_a[0], point[1] - leaf.m_a[1], point[2] - leaf.m_a[2]};
        const FloatsT uu = u.x * u.x + u.y * u.y + u.z * u.z;
        const FloatsT uv = u.x * v.x + u.y * v.y + u.z * v.z;
        const FloatsT vv = v.x * v.x + v.y * v.y + v.z * v.z;
        const FloatsT pu = p.x * u.x + p.y * u.y + p.z * u.z;
        const FloatsT pv = p.x * v.x + p.y * v.y + p.z * v.z;
        const FloatsT pp = p.x * p.x + p.y * p.y + p.z * p.z;

        FloatsT sides = zero + INFINITY;
        MeasureSide(u, p, pu, uu, sides);
        MeasureSide(v, p, pv, vv, sides);
        MeasureSide({v.x - u.x, v.y - u.y, v.z - u.z}, {p.x - u.x, p.y - u.y, p.z - u.z}, pv - pu - uv + uu,
                    vv - uv - uv + uu, sides);

        // From the plane, where the foot may lie in the triangle.
        const VectorsT normal{u.y * v.z - u.z * v.y, u.z * v.x - u.x * v.z, u.x * v.y - u.y * v.x};
        const FloatsT nn = normal.x * normal.x + normal.y * normal.y + normal.z * normal.z;
        const FloatsT height = p.x * normal.x + p.y * normal.y + p.z * normal.z;
        const FloatsT plane = height * height / nn;
        const FloatsT b = vv * pu - uv * pv;
        const FloatsT c = uu * pv - uv * pu;
        const FloatsT a = nn - b - c;
        const auto isInside = (a > zero) & (b > zero) & (c > zero);
        // So near to a side single precision doesn't tell whether the foot lies in the triangle.
        constexpr float rounding = 1e-11F;  // squared
        const FloatsT slack = rounding * uu * vv * pp;
        const auto isNearSide = (a * a < slack * (uu + vv)) | (b * b < slack * vv) | (c * c < slack * uu);
        least = (isInside | isNearSide) & (plane < sides) ? plane : sides;
        most = isInside & ~isNearSide ? plane : sides;
    }
};

// Compiled twice, and the processor chooses.
#ifdef __x86_64__
[[gnu::target_clones("avx2", "default")]]
#endif
void TriangleTreeC::Walk(const TriangleTreeC& tree, const float* point, SearchT& search)
{
    WaitingT waiting;
    waiting.Insert(0, {0.0F, tree.m_nodes.empty() ? LEAF : 0});
    while (waiting.m_uCount > 0) {
        const WaitingT::PlaceT present = waiting.m_places[--waiting.m_uCount];
        if (present.m_fSquare > search.m_fLimit) {
            continue;
        }
        if ((present.m_uPlace & LEAF) != 0) {
            const unsigned leaf = present.m_uPlace & ~LEAF;
            FloatsT least, most;
            EightT::MeasureTriangles(tree.m_leaves[leaf], point, least, most);
            search.AddLeaf(leaf, least, most);
            continue;
        }
        const NodeT& node = tree.m_nodes[present.m_uPlace];
        FloatsT squares;
        EightT::MeasureBoxes(node, point, squares);
        const unsigned first = waiting.m_uCount;
        for (unsigned i = 0; i < WIDTH; ++i) {
            if (squares[i] <= search.m_fLimit) {
                waiting.Insert(first, {squares[i], node.m_children[i]});
                tree.Prefetch(node.m_children[i]);
            }
        }
    }
}

TriangleTreeC::HitT TriangleTreeC::FindNearest(const Point3DT& point, unsigned likely) const
{
    constexpr double rounding = 1e-6;  // of single precision, several times

    const Point3DT own = point - m_middle;
    const double size = m_dSize + std::max({std::abs(own.x), std::abs(own.y), std::abs(own.z)});
    SearchT search(*this, point, size * rounding);
    search.Try(likely < m_order.size() ? likely : 0);
    const float place[3] = {static_cast<float>(own.x), static_cast<float>(own.y), static_cast<float>(own.z)};
    Walk(*this, place, search);
    search.TryCandidates();
    return search.GetHit();
}

/// @param meets tells for a node and the number of a child whether the child's box is wanted
template <class MeetsT>
std::vector<unsigned> TriangleTreeC::Collect(const MeetsT& meets) const
{
    std::vector<unsigned> found;
    if (m_nodes.empty()) {
        return m_order;
    }
    std::vector<unsigned> waiting = {0};
    while (!waiting.empty()) {
        const NodeT& node = m_nodes[waiting.back()];
        waiting.pop_back();
        for (unsigned i = 0; i < WIDTH; ++i) {
            if (node.m_min[0][i] > node.m_max[0][i] || !meets(node, i)) {  // without triangles, or elsewhere
                continue;
            }
            const unsigned child = node.m_children[i];
            if ((child & LEAF) == 0) {
                waiting.push_back(child);
                continue;
            }
            const std::size_t first = static_cast<std::size_t>(child & ~LEAF) * WIDTH;
            found.insert(found.end(), m_order.begin() + static_cast<long>(first),
                         m_order.begin() + static_cast<long>(std::min(first + WIDTH, m_order.size())));
        }
    }
    return found;
}

std::vector<unsigned> TriangleTreeC::FindAtPlane(const Point3DT& normal, double distance) const
{
    const double values[3] = {normal.x, normal.y, normal.z};
    const double rounding = m_dSize * 1e-6 + 1e-5;  // what lies in the plane may seem to lie beside it
    return Collect([&](const NodeT& node, unsigned child) {
        double low = Dot(normal, m_middle) - distance - rounding;
        double high = low + 2.0 * rounding;
        for (int axis = 0; axis < 3; ++axis) {
            const double a = values[axis] * node.m_min[axis][child];
            const double b = values[axis] * node.m_max[axis][child];
            low += std::min(a, b);
            high += std::max(a, b);
        }
        return low <= 0.0 && high >= 0.0;
    });
}

std::vector<unsigned> TriangleTreeC::FindAround(const Point3DT& point, double reach) const
{
    const Point3DT own = point - m_middle;
    const double place[3] = {own.x, own.y, own.z};
    return Collect([&](const NodeT& node, unsigned child) {
        for (int axis = 0; axis < 3; ++axis) {
            if (node.m_min[axis][child] > place[axis] + reach || node.m_max[axis][child] < place[axis] - reach) {
                return false;
            }
        }
        return true;
    });
}

}  // namespace C3D
