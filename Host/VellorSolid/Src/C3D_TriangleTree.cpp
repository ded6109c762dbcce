#include "C3D_TriangleTree.h"

#include "C3D_Mesh.h"
#include "C3D_Parallel.h"
#include "C3D_Vector.h"

#include <algorithm>
#include <cmath>
#include <future>

namespace C3D {
namespace {

constexpr unsigned LEAF = 1U << 31;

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
    struct MiddleT {
        float m_values[3];
        unsigned m_uTriangle;
    };
    struct BoxT {
        float m_min[3] = {INFINITY, INFINITY, INFINITY};
        float m_max[3] = {-INFINITY, -INFINITY, -INFINITY};
    };

    TriangleTreeC& m_tree;
    std::vector<MiddleT> m_middles;

    /// Halves again and again across the longest side; every leaf but the last is full.
    void Sort(std::size_t begin, std::size_t end)
    {
        constexpr std::size_t worthAThread = 20000;
        if (end - begin <= WIDTH) {
            return;
        }
        BoxT box;
        for (std::size_t i = begin; i < end; ++i) {
            for (int axis = 0; axis < 3; ++axis) {
                box.m_min[axis] = std::min(box.m_min[axis], m_middles[i].m_values[axis]);
                box.m_max[axis] = std::max(box.m_max[axis], m_middles[i].m_values[axis]);
            }
        }
        int axis = 0;
        for (int other = 1; other < 3; ++other) {
            axis = box.m_max[other] - box.m_min[other] > box.m_max[axis] - box.m_min[axis] ? other : axis;
        }
        const std::size_t middle = GetMiddle(begin, end);
        std::nth_element(m_middles.begin() + static_cast<long>(begin), m_middles.begin() + static_cast<long>(middle),
                         m_middles.begin() + static_cast<long>(end), [axis](const MiddleT& a, const MiddleT& b) {
                             return a.m_values[axis] != b.m_values[axis] ? a.m_values[axis] < b.m_values[axis]
                                                                         : a.m_uTriangle < b.m_uTriangle;
                         });
        if (end - begin > worthAThread) {
            const auto other = std::async(std::launch::async, [=, this] { Sort(begin, middle); });
            Sort(middle, end);
        } else {
            Sort(begin, middle);
            Sort(middle, end);
        }
    }

    /// How many triangles a child of a node over so many holds, for all nodes but the last of each level to be full.
    static std::size_t GetPart(std::size_t triangles)
    {
        std::size_t part = WIDTH;
        while (part * WIDTH < triangles) {
            part *= WIDTH;
        }
        return part;
    }

    static std::size_t GetMiddle(std::size_t begin, std::size_t end)
    {
        const std::size_t part = GetPart(end - begin);
        const std::size_t parts = (end - begin + part - 1) / part;
        return begin + (parts + 1) / 2 * part;
    }

    BoxT FillLeaf(std::size_t leaf)
    {
        BoxT box;
        LeafT& own = m_tree.m_leaves[leaf];
        for (unsigned i = 0; i < WIDTH; ++i) {
            const std::size_t place = leaf * WIDTH + i;
            if (place >= m_tree.m_order.size()) {
                own.m_a[0][i] = NAN;  // as far away as nothing else
                continue;
            }
            Point3DT corners[3];
            for (int corner = 0; corner < 3; ++corner) {
                corners[corner] = m_tree.m_mesh.GetCorner(m_tree.m_order[place], corner) - m_tree.m_middle;
            }
            const auto set = [&](int axis, double a, double b, double c) {
                own.m_a[axis][i] = static_cast<float>(a);
                own.m_ab[axis][i] = static_cast<float>(b - a);
                own.m_ac[axis][i] = static_cast<float>(c - a);
                box.m_min[axis] = std::min(box.m_min[axis], static_cast<float>(std::min({a, b, c})));
                box.m_max[axis] = std::max(box.m_max[axis], static_cast<float>(std::max({a, b, c})));
            };
            set(0, corners[0].x, corners[1].x, corners[2].x);
            set(1, corners[0].y, corners[1].y, corners[2].y);
            set(2, corners[0].z, corners[1].z, corners[2].z);
        }
        return box;
    }

    /// Gives the box around the triangles; `child` gets the place of their node or leaf.
    BoxT Build(std::size_t begin, std::size_t end, const std::vector<BoxT>& leaves, unsigned& child)
    {
        if (end - begin <= WIDTH) {
            child = static_cast<unsigned>(begin / WIDTH) | LEAF;
            return leaves[begin / WIDTH];
        }
        const std::size_t part = GetPart(end - begin);
        child = static_cast<unsigned>(m_tree.m_nodes.size());
        m_tree.m_nodes.emplace_back();
        BoxT all;
        for (unsigned i = 0; i < WIDTH; ++i) {
            unsigned place = 0;
            const std::size_t start = begin + i * part;
            const BoxT box = start < end ? Build(start, std::min(start + part, end), leaves, place) : BoxT();
            NodeT& node = m_tree.m_nodes[child];
            node.m_children[i] = place;
            for (int axis = 0; axis < 3; ++axis) {
                node.m_min[axis][i] = box.m_min[axis];
                node.m_max[axis][i] = box.m_max[axis];
                all.m_min[axis] = std::min(all.m_min[axis], box.m_min[axis]);
                all.m_max[axis] = std::max(all.m_max[axis], box.m_max[axis]);
            }
        }
        return all;
    }
};

TriangleTreeC::TriangleTreeC(const MeshC& mesh) : m_mesh(mesh), m_order(mesh.m_triangles.size())
{
    if (m_order.empty()) {
        return;
    }
    Point3DT low = mesh.GetCorner(0, 0);
    Point3DT high = low;
    for (const Point3DT& vertex : mesh.m_vertices) {
        low = {std::min(low.x, vertex.x), std::min(low.y, vertex.y), std::min(low.z, vertex.z)};
        high = {std::max(high.x, vertex.x), std::max(high.y, vertex.y), std::max(high.z, vertex.z)};
    }
    m_middle = (low + high) * 0.5;
    m_dSize = std::max({high.x - low.x, high.y - low.y, high.z - low.z}) / 2.0;

    constexpr std::size_t block = 10000;
    BuilderT builder{*this, std::vector<BuilderT::MiddleT>(m_order.size())};
    ForBlocks(m_order.size(), block, [&](std::size_t begin, std::size_t end) {
        for (std::size_t i = begin; i < end; ++i) {
            const auto triangle = static_cast<unsigned>(i);
            const Point3DT sum = mesh.GetCorner(triangle, 0) + mesh.GetCorner(triangle, 1) +
                                 mesh.GetCorner(triangle, 2) - m_middle * 3.0;
            builder.m_middles[i] = {{static_cast<float>(sum.x), static_cast<float>(sum.y), static_cast<float>(sum.z)},
                                    triangle};
        }
    });
    builder.Sort(0, m_order.size());

    m_leaves.resize((m_order.size() + WIDTH - 1) / WIDTH);
    std::vector<BuilderT::BoxT> boxes(m_leaves.size());
    ForBlocks(m_leaves.size(), block / WIDTH, [&](std::size_t begin, std::size_t end) {
        for (std::size_t leaf = begin; leaf < end; ++leaf) {
            for (std::size_t i = leaf * WIDTH; i < std::min((leaf + 1) * WIDTH, m_order.size()); ++i) {
                m_order[i] = builder.m_middles[i].m_uTriangle;
            }
            boxes[leaf] = builder.FillLeaf(leaf);
        }
    });
    unsigned root = 0;
    builder.Build(0, m_order.size(), boxes, root);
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

// Compiled twice, and the processor chooses. Vectors stay inside: how functions take them depends on the processor,
// too.
#ifdef __x86_64__
[[gnu::target_clones("avx2", "default")]]
#endif
void TriangleTreeC::Walk(const TriangleTreeC& tree, const float* point, SearchT& search)
{
    struct WaitingT {
        float m_fSquare;
        unsigned m_uPlace;
    };
    WaitingT waiting[WIDTH * 12];  // each level is an eighth of the one above it
    unsigned count = 0;
    waiting[count++] = {0.0F, tree.m_nodes.empty() ? LEAF : 0};
    const FloatsT zero{};
    while (count > 0) {
        const WaitingT present = waiting[--count];
        if (present.m_fSquare > search.m_fLimit) {
            continue;
        }
        if ((present.m_uPlace & LEAF) == 0) {
            const NodeT& node = tree.m_nodes[present.m_uPlace];
            FloatsT squares = zero;
            for (int axis = 0; axis < 3; ++axis) {
                const FloatsT below = node.m_min[axis] - point[axis];
                const FloatsT above = point[axis] - node.m_max[axis];
                const FloatsT outside = below > above ? below : above;
                const FloatsT beside = outside > zero ? outside : zero;
                squares += beside * beside;
            }
            // The nearest one is looked at first: it comes last.
            const unsigned first = count;
            for (unsigned i = 0; i < WIDTH; ++i) {
                const float square = squares[i];
                if (square <= search.m_fLimit) {
                    unsigned place = count++;
                    for (; place > first && waiting[place - 1].m_fSquare < square; --place) {
                        waiting[place] = waiting[place - 1];
                    }
                    waiting[place] = {square, node.m_children[i]};
                    if ((node.m_children[i] & LEAF) != 0) {
                        const char* const leaf =
                            reinterpret_cast<const char*>(&tree.m_leaves[node.m_children[i] & ~LEAF]);
                        for (unsigned line = 0; line < sizeof(LeafT); line += 64) {
                            __builtin_prefetch(leaf + line);
                        }
                    }
                }
            }
            continue;
        }
        const unsigned place = present.m_uPlace & ~LEAF;
        const LeafT& leaf = tree.m_leaves[place];
        const FloatsT& ux = leaf.m_ab[0];
        const FloatsT& uy = leaf.m_ab[1];
        const FloatsT& uz = leaf.m_ab[2];
        const FloatsT& vx = leaf.m_ac[0];
        const FloatsT& vy = leaf.m_ac[1];
        const FloatsT& vz = leaf.m_ac[2];
        const FloatsT x = point[0] - leaf.m_a[0];
        const FloatsT y = point[1] - leaf.m_a[1];
        const FloatsT z = point[2] - leaf.m_a[2];
        const FloatsT uu = ux * ux + uy * uy + uz * uz;
        const FloatsT uv = ux * vx + uy * vy + uz * vz;
        const FloatsT vv = vx * vx + vy * vy + vz * vz;
        const FloatsT pu = x * ux + y * uy + z * uz;
        const FloatsT pv = x * vx + y * vy + z * vz;
        const FloatsT pp = x * x + y * y + z * z;

        // From each side.
        FloatsT squares = zero + INFINITY;
        const auto lookAtSide = [&](const FloatsT& sx, const FloatsT& sy, const FloatsT& sz, const FloatsT& fx,
                                    const FloatsT& fy, const FloatsT& fz, const FloatsT& along, const FloatsT& length)
            __attribute__((always_inline))
        {
            const FloatsT one = zero + 1.0F;
            FloatsT share = along / length;
            share = share > zero ? share : zero;
            share = share < one ? share : one;
            const FloatsT dx = fx - share * sx;
            const FloatsT dy = fy - share * sy;
            const FloatsT dz = fz - share * sz;
            const FloatsT square = dx * dx + dy * dy + dz * dz;
            squares = squares < square ? squares : square;
        };
        lookAtSide(ux, uy, uz, x, y, z, pu, uu);
        lookAtSide(vx, vy, vz, x, y, z, pv, vv);
        lookAtSide(vx - ux, vy - uy, vz - uz, x - ux, y - uy, z - uz, pv - pu - uv + uu, vv - uv - uv + uu);

        // From the plane, where the foot may lie in the triangle.
        const FloatsT nx = uy * vz - uz * vy;
        const FloatsT ny = uz * vx - ux * vz;
        const FloatsT nz = ux * vy - uy * vx;
        const FloatsT nn = nx * nx + ny * ny + nz * nz;
        const FloatsT height = x * nx + y * ny + z * nz;
        const FloatsT b = vv * pu - uv * pv;
        const FloatsT c = uu * pv - uv * pu;
        // So near to a side single precision doesn't tell whether the foot lies in the triangle.
        constexpr float rounding = 1e-11F;  // squared
        const FloatsT slack = rounding * uu * vv * pp;
        const FloatsT a = nn - b - c;
        const auto isNearSide = (a * a < slack * (uu + vv)) | (b * b < slack * vv) | (c * c < slack * uu);
        const auto isInside = (a > zero) & (b > zero) & (c > zero);
        const FloatsT plane = height * height / nn;
        const FloatsT least = (isInside | isNearSide) & (plane < squares) ? plane : squares;
        const FloatsT most = isInside & ~isNearSide ? plane : squares;
        float nearest = most[0];
        for (unsigned i = 1; i < WIDTH; ++i) {
            nearest = most[i] < nearest ? most[i] : nearest;
        }
        if (nearest < search.m_fLimit) {
            search.SetLimit(std::sqrt(nearest) + search.m_dRounding);
        }
        for (unsigned i = 0; i < WIDTH; ++i) {
            if (least[i] <= search.m_fLimit) {
                search.AddCandidate(least[i], place * WIDTH + i);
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

std::vector<unsigned> TriangleTreeC::FindAtPlane(const Point3DT& normal, double distance) const
{
    std::vector<unsigned> found;
    if (m_nodes.empty()) {
        return m_order;
    }
    std::vector<unsigned> waiting = {0};
    const double values[3] = {normal.x, normal.y, normal.z};
    const double rounding = m_dSize * 1e-6;
    while (!waiting.empty()) {
        const NodeT& node = m_nodes[waiting.back()];
        waiting.pop_back();
        for (unsigned i = 0; i < WIDTH; ++i) {
            double low = Dot(normal, m_middle) - distance - rounding;
            double high = low + 2.0 * rounding;
            for (int axis = 0; axis < 3; ++axis) {
                const double a = values[axis] * node.m_min[axis][i];
                const double b = values[axis] * node.m_max[axis][i];
                low += std::min(a, b);
                high += std::max(a, b);
            }
            if (!(low <= 0.0 && high >= 0.0)) {
                continue;  // or there is no child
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

}  // namespace C3D
