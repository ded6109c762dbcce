/*
 * Builds a Delaunay triangulation by adding the places one at a time. They are first sorted along
 * a Hilbert curve, so that the walk to each next place starts close to it. Start makes the first
 * triangle and rings it with outer triangles that share an infinite vertex; it must succeed before
 * the first Insert. Insert then finds one triangle in conflict with the place, spreads to the
 * others around it and fills the cavity with a fan of new triangles.
 */
#include "C3D_Delaunay.h"

#include "C3D_Stage.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace C3D {
namespace {

constexpr unsigned INFINITE = ~0U;  ///< the vertex that triangles outside the hull share
// Has the same value as INFINITE, but stands for a missing cell number, not for a vertex.
constexpr unsigned NONE = ~0U;

/// Above 0: c lies to the left of a to b.
std::int64_t GetSide(const PlaceT& a, const PlaceT& b, const PlaceT& c)
{
    // The differences are taken in 32 bits and only the products in 64. Within ±2^27 a difference
    // stays within 2^28 and a product within 2^56, so nothing overflows.
    return std::int64_t{b.x - a.x} * (c.y - a.y) - std::int64_t{b.y - a.y} * (c.x - a.x);
}

/// d lies inside the circle through a, b, c, which run anticlockwise.
bool IsInCircle(const PlaceT& a, const PlaceT& b, const PlaceT& c, const PlaceT& d)
{
    // Moving d to the origin leaves a sum of three products, each a squared distance times a cross
    // product. Places on the circle give exactly 0 and count as outside: for (0,0), (1,0), (0,1)
    // and d = (1,1) the sum is -2 + 1 + 1.
    const std::int64_t ax = a.x - d.x, ay = a.y - d.y;
    const std::int64_t bx = b.x - d.x, by = b.y - d.y;
    const std::int64_t cx = c.x - d.x, cy = c.y - d.y;
    const std::int64_t a2 = ax * ax + ay * ay, b2 = bx * bx + by * by, c2 = cx * cx + cy * cy;
    const std::int64_t ab = ax * by - ay * bx, bc = bx * cy - by * cx, ca = cx * ay - cy * ax;

    const double rough = static_cast<double>(a2) * static_cast<double>(bc) +
                         static_cast<double>(b2) * static_cast<double>(ca) +
                         static_cast<double>(c2) * static_cast<double>(ab);
    const double size = static_cast<double>(a2) * std::abs(static_cast<double>(bc)) +
                        static_cast<double>(b2) * std::abs(static_cast<double>(ca)) +
                        static_cast<double>(c2) * std::abs(static_cast<double>(ab));
    constexpr double roundingError = 1e-15;
    // The quick sum in doubles decides only where it is clearly larger than its possible rounding
    // error. Near the circle its sign could be wrong, so the sum is done again in whole numbers.
    if (std::abs(rough) > roundingError * size) {
        return rough > 0.0;
    }
    __extension__ using WideT = __int128;
    // Each product stays within 2^114, which 64 bits could not hold.
    return WideT{a2} * bc + WideT{b2} * ca + WideT{c2} * ab > 0;
}

/// Place on a Hilbert curve over 2^16 × 2^16 cells: neighbours in this order lie side by side.
std::uint32_t GetHilbertNumber(std::uint32_t x, std::uint32_t y)
{
    std::uint32_t number = 0;
    for (std::uint32_t side = 1U << 15; side > 0; side >>= 1) {
        const bool right = (x & side) != 0;
        const bool upper = (y & side) != 0;
        // The quarters count 0 lower left, 1 upper left, 2 upper right, 3 lower right, each worth
        // side * side places. The largest step, 3 * 2^30, still fits into 32 bits.
        number += side * side * ((3U * right) ^ static_cast<std::uint32_t>(upper));
        // The curve runs mirrored within the two lower quarters, so that it leaves each quarter
        // next to where it enters the following one. Bits above side change too, but are not
        // looked at again.
        if (!upper) {
            if (right) {
                x = 0xFFFF - x;
                y = 0xFFFF - y;
            }
            std::swap(x, y);
        }
    }
    return number;
}

std::vector<unsigned> SortAlongCurve(const std::vector<PlaceT>& places)
{
    // The results are dereferenced below, so places must not be empty.
    const auto [left, right] = std::ranges::minmax_element(places, {}, &PlaceT::x);
    const auto [bottom, top] = std::ranges::minmax_element(places, {}, &PlaceT::y);
    // One size for both axes keeps the proportions. At least 1 avoids a division by zero when all
    // places are equal.
    const std::int64_t size =
        std::max({std::int64_t{right->x} - left->x, std::int64_t{top->y} - bottom->y, std::int64_t{1}});
    const std::int64_t west = left->x, south = bottom->y;
    std::vector<std::pair<std::uint32_t, unsigned>> numbers(places.size());
    for (unsigned i = 0; i < places.size(); ++i) {
        const auto scale = [size](std::int64_t value) { return static_cast<std::uint32_t>(value * 0xFFFF / size); };
        numbers[i] = {GetHilbertNumber(scale(places[i].x - west), scale(places[i].y - south)), i};
    }
    // Pairs compare by curve number and then by index, so equal places follow each other in the
    // order of their indices.
    std::ranges::sort(numbers);
    std::vector<unsigned> order(places.size());
    std::ranges::transform(numbers, order.begin(), &std::pair<std::uint32_t, unsigned>::second);
    return order;
}

/// Inserts one place after the other: the triangles whose circle holds it make room for a fan around it.
class TriangulatorC {
public:
    explicit TriangulatorC(const std::vector<PlaceT>& places) : m_places(places)
    {
        // Together with the outer ones, n different places give 2n - 2 triangles, so this room is
        // enough.
        m_cells.reserve(places.size() * 2 + 4);
    }

    // Reorders the list so that its first three entries span a triangle; the caller inserts from
    // the fourth on. Places passed over stay in the list and get their turn later. False when all
    // places are equal or on one line.
    bool Start(std::vector<unsigned>& order)
    {
        // The first three that do not lie on one line come first.
        const auto isOther = [&](unsigned i) {
            return m_places[i].x != m_places[order[0]].x || m_places[i].y != m_places[order[0]].y;
        };
        const auto second = std::find_if(order.begin() + 1, order.end(), isOther);
        if (second == order.end()) {
            return false;
        }
        std::iter_swap(order.begin() + 1, second);
        const auto third = std::find_if(order.begin() + 2, order.end(), [&](unsigned i) {
            return GetSide(m_places[order[0]], m_places[order[1]], m_places[i]) != 0;
        });
        if (third == order.end()) {
            return false;
        }
        std::iter_swap(order.begin() + 2, third);
        unsigned a = order[0], b = order[1];
        const unsigned c = order[2];
        // Every cell must run anticlockwise, since the circle and side tests depend on it.
        if (GetSide(m_places[a], m_places[b], m_places[c]) < 0) {
            std::swap(a, b);
        }
        // The inner triangle is cell 0. Each outer one holds a hull edge in reverse, so that its
        // left side is the outside: cell 1 has b to a, and lies opposite c in cell 0.
        m_cells = {{{a, b, c}, {2, 3, 1}},
                   {{b, a, INFINITE}, {3, 2, 0}},
                   {{c, b, INFINITE}, {1, 3, 0}},
                   {{a, c, INFINITE}, {2, 1, 0}}};
        return true;
    }

    void Insert(unsigned vertex)
    {
        const PlaceT& place = m_places[vertex];
        const unsigned start = Find(place);
        // An equal place can only be found in a triangle that has it as a corner, so looking at
        // this one triangle is enough to skip duplicates.
        if (IsVertex(start, place)) {
            return;
        }
        m_cavity.clear();
        m_rim.clear();
        Clear(start, place);
        Fill(vertex);
    }

    std::vector<TriangleT> GetTriangles() const
    {
        std::vector<TriangleT> triangles;
        triangles.reserve(m_cells.size());
        for (const CellT& cell : m_cells) {
            if (cell.m_vertices[2] != INFINITE) {
                triangles.push_back(cell.m_vertices);
            }
        }
        return triangles;
    }

private:
    /// Neighbour i lies opposite vertex i. The infinite vertex is always the last one.
    struct CellT {
        TriangleT m_vertices;
        std::array<unsigned, 3> m_neighbours;
        // Set by Clear for cells in the cavity and taken back by Fill, which reuses all of them.
        bool m_bMarked = false;
    };
    struct RimT {
        unsigned m_uFrom, m_uTo;  ///< edge of the cavity, anticlockwise around it
        unsigned m_uOutside;
        unsigned m_uOutsideSide;
    };

    bool IsVertex(unsigned cell, const PlaceT& place) const
    {
        return std::ranges::any_of(m_cells[cell].m_vertices, [&](unsigned vertex) {
            return vertex != INFINITE && m_places[vertex].x == place.x && m_places[vertex].y == place.y;
        });
    }

    bool IsInConflict(const CellT& cell, const PlaceT& place) const
    {
        // Both are real places, because an infinite vertex is kept last.
        const PlaceT& a = m_places[cell.m_vertices[0]];
        const PlaceT& b = m_places[cell.m_vertices[1]];
        if (cell.m_vertices[2] != INFINITE) {
            return IsInCircle(a, b, m_places[cell.m_vertices[2]], place);
        }
        // For an outer triangle the circle widens to the half plane beyond its hull edge.
        const std::int64_t side = GetSide(a, b, place);
        if (side != 0) {
            return side > 0;
        }
        // On the hull's edge itself, between its ends.
        return std::int64_t{a.x - place.x} * (b.x - place.x) + std::int64_t{a.y - place.y} * (b.y - place.y) < 0;
    }

    /// Walks from the last triangle towards the place; gives one whose circle holds it.
    unsigned Find(const PlaceT& place)
    {
        unsigned cell = m_uLast;
        // An outer triangle has no three real sides to test, so the walk starts from the inner one
        // across its hull edge.
        if (m_cells[cell].m_vertices[2] == INFINITE) {
            cell = m_cells[cell].m_neighbours[2];
        }
        for (unsigned step = 0;; ++step) {
            const CellT& present = m_cells[cell];
            if (present.m_vertices[2] == INFINITE) {
                return cell;
            }
            unsigned next = NONE;
            for (unsigned i = 0; i < 3 && next == NONE; ++i) {
                const unsigned side = (i + step) % 3;  // another order each time, or a walk could go round in circles
                const PlaceT& from = m_places[present.m_vertices[(side + 1) % 3]];
                const PlaceT& to = m_places[present.m_vertices[(side + 2) % 3]];
                // Strictly to the right means beyond this side. A place on the side itself does
                // not move the walk on, so it ends in a triangle that holds the place inside or on
                // its border.
                if (GetSide(from, to, place) < 0) {
                    next = present.m_neighbours[side];
                }
            }
            if (next == NONE) {
                return cell;
            }
            cell = next;
        }
    }

    void Clear(unsigned start, const PlaceT& place)
    {
        m_cavity.push_back(start);
        m_cells[start].m_bMarked = true;
        // The list is also the queue and grows during the loop, hence the index instead of
        // iterators.
        for (std::size_t i = 0; i < m_cavity.size(); ++i) {
            const unsigned inside = m_cavity[i];
            for (unsigned side = 0; side < 3; ++side) {
                const unsigned outside = m_cells[inside].m_neighbours[side];
                if (m_cells[outside].m_bMarked) {
                    continue;
                }
                if (IsInConflict(m_cells[outside], place)) {
                    m_cells[outside].m_bMarked = true;
                    m_cavity.push_back(outside);
                } else {
                    const TriangleT& vertices = m_cells[inside].m_vertices;
                    const auto& neighbours = m_cells[outside].m_neighbours;
                    const unsigned from = vertices[(side + 1) % 3];
                    unsigned back = 0;
                    // Two triangles can share two edges while there are only a few: the vertex tells which one.
                    while (neighbours[back] != inside || m_cells[outside].m_vertices[(back + 2) % 3] != from) {
                        ++back;
                    }
                    // The outside triangle stays; back tells Fill which of its links to turn to
                    // the new triangle.
                    m_rim.push_back({from, vertices[(side + 2) % 3], outside, back});
                }
            }
        }
    }

    void Fill(unsigned vertex)
    {
        m_fan.clear();
        // All cells are allotted before any is linked, since a fan triangle names its neighbours
        // by number and growing the vector could move cells. A cavity of k triangles has k + 2
        // edges, so every old cell is used again and two are added.
        for (std::size_t i = 0; i < m_rim.size(); ++i) {
            unsigned place = 0;
            if (i < m_cavity.size()) {
                place = m_cavity[i];
            } else {
                place = static_cast<unsigned>(m_cells.size());
                m_cells.emplace_back();
            }
            m_fan.push_back(place);
        }
        for (std::size_t i = 0; i < m_rim.size(); ++i) {
            const RimT& rim = m_rim[i];
            CellT& cell = m_cells[m_fan[i]];
            // The infinite vertex goes last, the order around stays.
            const TriangleT vertices = {rim.m_uFrom, rim.m_uTo, vertex};
            // Turning all three keeps the direction. With from infinite, {from, to, vertex}
            // becomes {to, vertex, from}.
            const unsigned turn = rim.m_uFrom == INFINITE ? 1 : rim.m_uTo == INFINITE ? 2 : 0;
            const unsigned follower = FindInRim(rim.m_uTo, &RimT::m_uFrom);
            const unsigned leader = FindInRim(rim.m_uFrom, &RimT::m_uTo);
            // In the order of the opposite vertices: across the edge from to to the new vertex
            // lies the follower, across the one at from the leader, and across the rim the old
            // neighbour.
            const std::array<unsigned, 3> neighbours = {m_fan[follower], m_fan[leader], rim.m_uOutside};
            for (unsigned k = 0; k < 3; ++k) {
                cell.m_vertices[k] = vertices[(k + turn) % 3];
                cell.m_neighbours[k] = neighbours[(k + turn) % 3];
            }
            cell.m_bMarked = false;
            m_cells[rim.m_uOutside].m_neighbours[rim.m_uOutsideSide] = m_fan[i];
        }
        // The next place on the curve is probably near, so its walk starts here.
        m_uLast = m_fan.front();
    }

    unsigned FindInRim(unsigned vertex, unsigned RimT::*end) const
    {
        // Needs no end check: the rim is a closed loop in which each vertex starts one edge and
        // ends one.
        unsigned i = 0;
        while (m_rim[i].*end != vertex) {
            ++i;
        }
        return i;
    }

    // Only a reference, so the places must outlive the triangulator.
    const std::vector<PlaceT>& m_places;
    std::vector<CellT> m_cells;
    std::vector<unsigned> m_cavity;
    std::vector<RimT> m_rim;
    std::vector<unsigned> m_fan;
    unsigned m_uLast = 0;
};

}  // namespace

std::vector<TriangleT> TriangulateDelaunay(const std::vector<PlaceT>& places, const StageC& stage)
{
    if (places.size() < 3) {
        return {};
    }
    std::vector<unsigned> order = SortAlongCurve(places);
    TriangulatorC triangulator(places);
    if (!triangulator.Start(order)) {
        return {};
    }
    // Start has already used the first three.
    for (std::size_t i = 3; i < order.size(); ++i) {
        if (constexpr std::size_t often = 4096; i % often == 0) {
            stage.Report(static_cast<float>(i) / static_cast<float>(order.size()));
        }
        triangulator.Insert(order[i]);
    }
    return triangulator.GetTriangles();
}

}  // namespace C3D
