/*
 * Works out what follows from a list of triangles: normals, search structures made on demand,
 * edges, facing and open boundaries. GetEdges is the base of the last three, as it puts the sides
 * between the same two vertices next to each other for ForEachEdge to hand out in runs. FindSides
 * spreads over such shared edges to align each connected piece, and FindFacing then decides
 * whether the piece as a whole must turn. FindSides only marks triangles; TurnTriangles changes
 * them.
 */
#include "C3D_Mesh.h"

#include "C3D_Border.h"
#include "C3D_Stage.h"
#include "C3D_TriangleTree.h"
#include "C3D_Vector.h"

#include <algorithm>
#include <mutex>
#include <numeric>
#include <unordered_map>

namespace C3D {

MeshC::MeshC() = default;
// Has to stand here, where the tree and the border are complete types that their pointers can
// delete.
MeshC::~MeshC() = default;

Point3DT MeshC::GetAreaNormal(unsigned triangle) const
{
    const Point3DT a = GetCorner(triangle, 0);
    return Cross(GetCorner(triangle, 1) - a, GetCorner(triangle, 2) - a);
}

const TriangleTreeC& MeshC::GetTree()
{
    if (m_pTree == nullptr) {
        static std::mutex mutex;
        const std::lock_guard lock(mutex);
        if (m_pTree == nullptr) {
            m_pTree = std::make_unique<TriangleTreeC>(*this);
        }
    }
    return *m_pTree;
}

const BorderC& MeshC::GetBorder()
{
    // One thread builds while others wait. If building throws, the next call tries again.
    std::call_once(m_borderMade, [this] { m_pBorder = std::make_unique<BorderC>(*this); });
    return *m_pBorder;
}

void MeshC::CountMemory()
{
    // A tree counts only if it exists by now; one made later is included at the next call.
    m_memory.Set(m_vertices.capacity() * sizeof(Point3DT) + m_triangles.capacity() * sizeof(TriangleT) +
                 (m_pTree != nullptr ? m_pTree->GetSize() : 0));
}

std::vector<EdgeT> GetEdges(const std::vector<TriangleT>& triangles)
{
    unsigned vertices = 0;
    for (const TriangleT& triangle : triangles) {
        vertices = std::max({vertices, triangle[0] + 1, triangle[1] + 1, triangle[2] + 1});
    }
    // A counting sort by the lower vertex leaves only short runs to be sorted.
    std::vector<std::size_t> starts(vertices + 2, 0);
    const auto forEachSide = [&triangles](const auto& visit) {
        for (unsigned triangle = 0; triangle < triangles.size(); ++triangle) {
            for (std::size_t i = 0; i < 3; ++i) {
                visit(triangle, triangles[triangle][i], triangles[triangle][(i + 1) % 3]);
            }
        }
    };
    // Counting two places further on makes starts[v + 1] the start of v after summing. Filling
    // moves it to the end of v, which is the start of v + 1, so that starts[v] is right in the
    // end. Triangle (0,1,2) has the lower vertices 0, 1, 0: the sums 0, 0, 2, 3, 3 become 0, 2, 3,
    // 3, 3.
    forEachSide([&](unsigned, unsigned from, unsigned to) { ++starts[std::min(from, to) + 2]; });
    std::partial_sum(starts.begin(), starts.end(), starts.begin());
    // Each start moves on to that of the next vertex.
    std::vector<EdgeT> sorted(triangles.size() * 3);
    forEachSide([&](unsigned triangle, unsigned from, unsigned to) {
        const unsigned low = std::min(from, to);
        sorted[starts[low + 1]++] = {low, std::max(from, to), triangle, from < to};
    });
    for (unsigned vertex = 0; vertex < vertices; ++vertex) {
        // The triangle number as second key gives the same order on every run.
        std::sort(sorted.begin() + static_cast<long>(starts[vertex]),
                  sorted.begin() + static_cast<long>(starts[vertex + 1]), [](const EdgeT& a, const EdgeT& b) {
                      return std::pair(a.m_uHigh, a.m_uTriangle) < std::pair(b.m_uHigh, b.m_uTriangle);
                  });
    }
    return sorted;
}

namespace {

constexpr unsigned NONE = ~0U;

/// Calls visit(begin, end) for the sides between each two vertices.
template <class VisitT>
void ForEachEdge(const std::vector<EdgeT>& edges, const VisitT& visit)
{
    // Relies on the order from GetEdges. A run of one is an open side, a run of two a shared edge,
    // and a longer one a place where several sheets meet.
    for (std::size_t begin = 0; begin < edges.size();) {
        std::size_t end = begin + 1;
        while (end < edges.size() && edges[end].m_uLow == edges[begin].m_uLow &&
               edges[end].m_uHigh == edges[begin].m_uHigh) {
            ++end;
        }
        visit(begin, end);
        begin = end;
    }
}

struct NeighbourT {
    unsigned m_uTriangle = NONE;
    bool m_bSameWay = false;  ///< both face the same way already
};
using NeighboursT = std::vector<std::array<NeighbourT, 3>>;

/// Across edges of exactly two triangles.
NeighboursT FindNeighbours(const std::vector<TriangleT>& triangles)
{
    NeighboursT neighbours(triangles.size());
    // Takes the first free slot, so a slot's position does not tell which side it belongs to.
    // Three are enough, because each side adds at most one neighbour.
    const auto add = [&neighbours](unsigned triangle, unsigned other, bool sameWay) {
        for (NeighbourT& neighbour : neighbours[triangle]) {
            if (neighbour.m_uTriangle == NONE) {
                neighbour = {other, sameWay};
                return;
            }
        }
    };
    const std::vector<EdgeT> edges = GetEdges(triangles);
    ForEachEdge(edges, [&](std::size_t begin, std::size_t end) {
        if (end - begin == 2) {
            const EdgeT& a = edges[begin];
            const EdgeT& b = edges[begin + 1];
            // Triangles that face the same way run along their shared edge in opposite directions:
            // (0,1,2) goes from 1 to 2, (2,1,3) from 2 to 1.
            add(a.m_uTriangle, b.m_uTriangle, a.m_bUp != b.m_bUp);
            add(b.m_uTriangle, a.m_uTriangle, a.m_bUp != b.m_bUp);
        }
    });
    return neighbours;
}

struct PieceT {
    std::vector<unsigned> m_triangles;
    std::vector<bool> m_turned;  ///< against the side that it had
    // False as soon as one triangle has a side without exactly one partner, so an edge of three
    // triangles opens the piece too.
    bool m_bClosed = true;
};

struct FacingT {
    bool m_bWrong = false;   ///< the piece has to face the other way
    bool m_bVessel = false;  ///< it is open and taken for a vessel, which faces outwards
};

// Tries the rules from the surest to the weakest: ground faces up, closed pieces and tubes face
// outwards, walls from points go by the compass, and the rest keeps the side that most of its
// triangles had. Expects the triangles to be aligned with each other through m_turned.
FacingT FindFacing(const MeshC& mesh, const PieceT& piece)
{
    const auto getNormal = [&](std::size_t i) {
        return mesh.GetAreaNormal(piece.m_triangles[i]) * (piece.m_turned[i] ? -1.0 : 1.0);
    };
    Point3DT sum{};
    Point3DT middle{};
    double area = 0.0;
    for (std::size_t i = 0; i < piece.m_triangles.size(); ++i) {
        const unsigned triangle = piece.m_triangles[i];
        const Point3DT normal = getNormal(i);
        const double size = Length(normal);
        sum = sum + normal;
        area += size;
        // The mean of the corners weighted by size gives the middle of the surface, however finely
        // parts of it are divided.
        middle = middle + (mesh.GetCorner(triangle, 0) + mesh.GetCorner(triangle, 1) + mesh.GetCorner(triangle, 2)) *
                              (size / 3.0);
    }
    // Without any area there is no direction to judge and no middle to divide by.
    if (area == 0.0) {
        return {};
    }
    middle = middle * (1.0 / area);

    constexpr double terrain = 0.5;  // a slope of 60 degrees, or a hemisphere
    // The sum of the normals is as long as the area only for a flat piece. In a closed one the
    // normals cancel out, so it passes on to the volume.
    if (std::abs(sum.z) >= terrain * area) {
        return {sum.z < 0.0};
    }
    double volume = 0.0;
    double outwards = 0.0;
    for (std::size_t i = 0; i < piece.m_triangles.size(); ++i) {
        const Point3DT normal = getNormal(i);
        // For a closed piece these add up to six times its volume, negative when the normals point
        // inwards. Only the sign is used.
        const double distance = Dot(mesh.GetCorner(piece.m_triangles[i], 0) - middle, normal);
        volume += distance;
        outwards += distance > 0.0 ? Length(normal) : 0.0;
    }
    constexpr double flat = 0.5;
    constexpr double clear = 0.75;
    // The normals of a tube largely cancel out, and nearly all of them point away from the middle
    // or nearly all towards it. Of an area of 100, more than 75 or less than 25 has to face
    // outwards.
    const bool isTube = Length(sum) < flat * area && (outwards > clear * area || outwards < (1.0 - clear) * area);
    if (piece.m_bClosed || isTube) {
        return {volume < 0.0, !piece.m_bClosed};
    }
    if (mesh.m_bAnySide) {
        return {IsMinusSide(sum)};
    }
    // With 6 of 10 triangles turned, turning the whole piece again leaves only 4 changed. A tie
    // stays as aligned.
    return {std::ranges::count(piece.m_turned, true) * 2 > static_cast<long>(piece.m_turned.size())};
}

}  // namespace

bool IsMinusSide(const Point3DT& normal)
{
    constexpr Point3DT plus{-0.3827, -0.9239, 0.0};  // 202.5 degrees from north
    // A normal to the south gives 0.9239 and is plus; one to the north is minus. Exactly across
    // gives 0 and counts as plus.
    return Dot(normal, plus) < 0.0;
}

SidesT FindSides(const MeshC& mesh, const StageC& stage)
{
    constexpr std::size_t often = 65536;

    stage.Check();
    const NeighboursT neighbours = FindNeighbours(mesh.m_triangles);
    std::vector<char> isDone(mesh.m_triangles.size(), 0);
    SidesT sides{std::vector<char>(mesh.m_triangles.size(), 0)};
    // The alignment is written straight into the result.
    std::vector<char>& isTurned = sides.m_wrong;
    for (unsigned first = 0; first < mesh.m_triangles.size(); ++first) {
        if (isDone[first] != 0) {
            continue;
        }
        PieceT piece;
        piece.m_triangles.push_back(first);
        isDone[first] = 1;
        // The list of the piece is also the queue of the search and grows in the loop.
        for (std::size_t i = 0; i < piece.m_triangles.size(); ++i) {
            if (i % often == 0) {
                stage.Check();
            }
            const unsigned triangle = piece.m_triangles[i];
            for (const NeighbourT& neighbour : neighbours[triangle]) {
                if (neighbour.m_uTriangle == NONE) {
                    piece.m_bClosed = false;
                } else if (isDone[neighbour.m_uTriangle] == 0) {
                    isDone[neighbour.m_uTriangle] = 1;
                    // Relative to the first triangle of the piece, which stays unturned. Where
                    // paths disagree, as on a one-sided surface, the first to arrive decides.
                    isTurned[neighbour.m_uTriangle] = neighbour.m_bSameWay ? isTurned[triangle] : !isTurned[triangle];
                    piece.m_triangles.push_back(neighbour.m_uTriangle);
                }
            }
        }
        for (const unsigned triangle : piece.m_triangles) {
            piece.m_turned.push_back(isTurned[triangle] != 0);
        }
        const FacingT facing = FindFacing(mesh, piece);
        // One open tube is enough to make the whole mesh a vessel.
        sides.m_bVessel = sides.m_bVessel || facing.m_bVessel;
        if (facing.m_bWrong) {
            for (const unsigned triangle : piece.m_triangles) {
                // Flips the marks rather than setting them: a triangle that was turned to match
                // the others goes back to its given side.
                isTurned[triangle] = !isTurned[triangle];
            }
        }
    }
    return sides;
}

void TurnTriangles(MeshC& mesh, const std::vector<char>& which)
{
    for (std::size_t i = 0; i < which.size(); ++i) {
        if (which[i] != 0) {
            // Swapping two corners reverses the direction and with it the normal. The list must
            // not be longer than the triangles.
            std::swap(mesh.m_triangles[i][1], mesh.m_triangles[i][2]);
        }
    }
}

std::vector<std::vector<unsigned>> GetBoundaries(const std::vector<TriangleT>& triangles)
{
    const std::vector<EdgeT> edges = GetEdges(triangles);
    // Several open edges can leave one vertex where boundaries touch, so a plain map would lose
    // some.
    std::unordered_multimap<unsigned, unsigned> followers;
    std::vector<std::pair<unsigned, unsigned>> open;
    ForEachEdge(edges, [&](std::size_t begin, std::size_t end) {
        if (end - begin == 1) {
            const EdgeT& edge = edges[begin];
            const auto [from, to] =
                edge.m_bUp ? std::pair(edge.m_uLow, edge.m_uHigh) : std::pair(edge.m_uHigh, edge.m_uLow);
            followers.emplace(from, to);
            open.emplace_back(from, to);
        }
    });
    std::vector<std::vector<unsigned>> chains;
    const auto take = [&followers](unsigned from, unsigned& to) {
        const auto found = followers.find(from);
        if (found == followers.end()) {
            return false;
        }
        to = found->second;
        // Each edge is used once, which also guarantees an end.
        followers.erase(found);
        return true;
    };
    for (const auto& [from, ignored] : open) {
        unsigned next = 0;
        // Repeats for the same vertex, as more than one chain can start there.
        while (take(from, next)) {
            std::vector<unsigned>& chain = chains.emplace_back(std::vector{from, next});
            // A closed chain names its first vertex again at the end: 0 to 1, 1 to 2, 2 to 0 gives
            // 0, 1, 2, 0. Otherwise the chain ends where no edge follows.
            while (next != from && take(next, next)) {
                chain.push_back(next);
            }
        }
    }
    return chains;
}

}  // namespace C3D
