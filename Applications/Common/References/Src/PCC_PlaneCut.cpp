/*
 * Cuts faces with a plane and joins the resulting pieces into lines. Faces are added first: each
 * edge that passes through the plane gives an end, and the ends of a face are paired into pieces.
 * This is done twice, once counting corners in the plane as above it and once as below. GetCuts
 * then builds a graph from the pieces of one side and walks it, and CutBody uses all this to make
 * the section of an extruded body.
 */
#include "PCC_PlaneCut.h"

#include "PCC_Profiles.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <iterator>
#include <tuple>

namespace PCC {

namespace {

/// Ends of pieces that belong together differ by the rounding of job coordinates.
using KeyT = std::array<std::int64_t, 3>;

// Rounds to a grid of 0.0001, so that 1.23456 and 1.23458 both become 12346 and meet in one node.
KeyT ToKey(const Point& point)
{
    constexpr double step = 0.0001;
    return {std::llround(point.x / step), std::llround(point.y / step), std::llround(point.z / step)};
}

// A place where pieces meet. Each piece is recorded at both of its ends, and a neighbour is listed
// once at most.
struct NodeT {
    PlaneCut::CutT m_cut;
    std::vector<KeyT> m_neighbours;
};

using GraphT = std::map<KeyT, NodeT>;

// Removes a piece from both ends, so that no walk can use it again. Both keys must be in the
// graph, or at() throws.
void Separate(GraphT& graph, const KeyT& a, const KeyT& b)
{
    std::erase(graph.at(a).m_neighbours, b);
    std::erase(graph.at(b).m_neighbours, a);
}

// Walks from piece to piece and uses each one up, until it is back at the start or can go no
// further. A closed line therefore ends with its first point repeated. The start must have a
// neighbour, since front() is called before anything is tested.
std::vector<PlaneCut::CutT> TakeLine(GraphT& graph, const KeyT& start)
{
    std::vector<PlaneCut::CutT> line{graph.at(start).m_cut};
    KeyT last = start;
    do {
        const KeyT next = graph.at(last).m_neighbours.front();
        Separate(graph, last, next);
        line.push_back(graph.at(next).m_cut);
        last = next;
    } while (last != start && !graph.at(last).m_neighbours.empty());
    return line;
}

}  // namespace

PlaneCut::PlaneCut(const Point& point, const Point& normal) : m_point(point), m_normal(normal)
{
    // With a unit normal the dot product in GetHeight is a true distance, which its tolerance
    // relies on.
    m_normal.Normalize();
}

double PlaneCut::GetHeight(const Point& point) const
{
    constexpr double inPlane = 1e-6;
    const double height = DotProduct(m_normal, point.Subtract(m_point));
    // Heights within the tolerance become exactly zero, so that AddCrossing can compare with 0.0.
    return std::abs(height) < inPlane ? 0.0 : height;
}

void PlaneCut::AddCrossing(const Point& a, const Point& b, double heightA, double heightB, SideT side,
                           std::vector<EndT>& ends)
{
    // A corner in the plane belongs to one side only, so a line through it is counted once: for
    // Above, heights -1, 0, 1 cross on the way from -1 to 0 but not from 0 to 1.
    const auto isAbove = [side](double height) { return side == Above ? height >= 0.0 : height > 0.0; };
    if (isAbove(heightA) == isAbove(heightB)) {
        return;
    }
    // The corner itself is used, without interpolation, and marked, because GetCuts treats pieces
    // between two corners differently.
    if (heightA == 0.0 || heightB == 0.0) {
        const Point& corner = heightA == 0.0 ? a : b;
        ends.push_back({{corner, corner, corner}, true});
        return;
    }
    // The same numbers for both faces beside the edge.
    const bool isOrdered = std::tie(a.x, a.y, a.z) < std::tie(b.x, b.y, b.z);
    const Point& from = isOrdered ? a : b;
    // Heights 3 and -1 give 3 / 4, so the cut lies three quarters of the way along. The heights
    // have opposite signs here, so the divisor is not zero.
    const double part = (isOrdered ? heightA : heightB) / (isOrdered ? heightA - heightB : heightB - heightA);
    const Point& to = isOrdered ? b : a;
    ends.push_back({{from.MoveAlong(to.Subtract(from), part), from, to}, false});
}

/// All ends of a face lie on one line, which leaves and enters it in turn.
void PlaneCut::AddPieces(std::vector<EndT>& ends, SideT side)
{
    // Two ends make one piece in either order. More have to be sorted along their common line,
    // whose direction is most exact towards the end farthest from the first.
    if (ends.size() > 2) {
        const auto farthest = std::ranges::max_element(
            ends, {}, [&ends](const EndT& end) { return end.m_point.DistanceTo(ends.front().m_point); });
        const Point way = farthest->m_point.Subtract(ends.front().m_point);
        // This is a copy, since the sort moves the ends about while the keys are still being
        // computed.
        const Point start = ends.front().m_point;
        std::ranges::sort(ends, {}, [&](const EndT& end) { return DotProduct(way, end.m_point.Subtract(start)); });
    }
    // Pairs the first end with the second, the third with the fourth and so on; the stretch
    // between two pairs lies outside the face.
    for (std::size_t i = 1; i < ends.size(); i += 2) {
        m_pieces[side].push_back({ends[i - 1], ends[i]});
    }
    // The caller passes one of the m_ends buffers, which must be empty for the next face.
    ends.clear();
}

bool PlaneCut::AddTriangle(const std::array<Point, 3>& corners)
{
    const double heights[3] = {GetHeight(corners[0]), GetHeight(corners[1]), GetHeight(corners[2])};
    const auto [lowest, highest] = std::ranges::minmax(heights);
    // A triangle that only touches the plane goes on and counts as hit.
    if (lowest > 0.0 || highest < 0.0) {
        return false;
    }
    for (const SideT side : {Above, Below}) {
        for (std::size_t i = 0; i < 3; ++i) {
            const std::size_t next = (i + 1) % 3;
            AddCrossing(corners[i], corners[next], heights[i], heights[next], side, m_ends[side]);
        }
        AddPieces(m_ends[side], side);
    }
    return true;
}

// All rings of a face are collected before the ends are paired, so that holes are left out: an
// outline cut at 0 and 10 with a hole cut at 4 and 6 gives the pieces 0 to 4 and 6 to 10. Each
// ring must repeat its first point at the end, since no closing edge is added.
bool PlaneCut::AddFace(std::span<const LineT> rings)
{
    double lowest = NOT_SET;
    double highest = -NOT_SET;
    for (const LineT& ring : rings) {
        for (std::size_t i = 1; i < ring.size(); ++i) {
            const double from = GetHeight(ring[i - 1]);
            const double to = GetHeight(ring[i]);
            lowest = std::min({lowest, from, to});
            highest = std::max({highest, from, to});
            for (const SideT side : {Above, Below}) {
                AddCrossing(ring[i - 1], ring[i], from, to, side, m_ends[side]);
            }
        }
    }
    for (const SideT side : {Above, Below}) {
        AddPieces(m_ends[side], side);
    }
    return lowest <= 0.0 && highest >= 0.0;
}

std::vector<PlaneCut::LineT> PlaneCut::GetLines() const
{
    std::vector<LineT> lines;
    for (const std::vector<CutT>& cuts : GetCuts()) {
        std::ranges::transform(cuts, std::back_inserter(lines.emplace_back()), &CutT::m_point);
    }
    return lines;
}

std::vector<std::vector<PlaneCut::CutT>> PlaneCut::GetCuts() const
{
    std::vector<std::vector<CutT>> lines;
    for (const auto& pieces : m_pieces) {
        GraphT graph;
        for (const auto& [from, to] : pieces) {
            const KeyT a = ToKey(from.m_point);
            const KeyT b = ToKey(to.m_point);
            // A face that touches the plane with a single corner gives a piece without length.
            if (a == b) {
                continue;
            }
            NodeT& start = graph.try_emplace(a, NodeT{from, {}}).first->second;
            NodeT& end = graph.try_emplace(b, NodeT{to, {}}).first->second;
            // The same piece can come from two faces. It is entered once, and a second one between
            // two corners cancels it.
            if (std::ranges::find(start.m_neighbours, b) == start.m_neighbours.end()) {
                start.m_neighbours.push_back(b);
                end.m_neighbours.push_back(a);
            } else if (from.m_bIsCorner && to.m_bIsCorner) {
                Separate(graph, a, b);  // both faces lie on one side: the plane only touches their edge
            }
        }
        // Open lines from one of their ends, then the closed ones.
        for (const bool isOpen : {true, false}) {
            for (const auto& [key, node] : graph) {
                // A node with an odd number of pieces is an end of an open line. Once those lines
                // are taken every node has an even number, so each remaining walk comes back to
                // its start. Only neighbours change meanwhile, so iterating over the map stays
                // valid.
                while (isOpen ? node.m_neighbours.size() % 2 == 1 : !node.m_neighbours.empty()) {
                    lines.push_back(TakeLine(graph, key));
                }
            }
        }
        // The second side is used only if the first gives nothing. For a box standing on the
        // plane, Above finds no crossing, while Below finds the outline of its base from the side
        // faces.
        if (!lines.empty()) {
            break;
        }
    }
    return lines;
}

// Returns null if the plane misses the body. Each outline must be closed, and its end needs at
// least as many points as its start, because the two are matched by index.
std::shared_ptr<Profiles> CutBody(std::span<const DrawnOutT> outlines, const Point& point, const Point& normal)
{
    PlaneCut cut(point, normal);
    std::vector<PlaneCut::LineT> starts;
    std::vector<PlaneCut::LineT> ends;
    for (const auto& [start, end] : outlines) {
        for (std::size_t i = 1; i < start.size(); ++i) {
            // The side between two neighbouring outline points is a ring of four corners, with the
            // first repeated to close it.
            cut.AddFace(std::array{PlaneCut::LineT{start[i - 1], start[i], end[i], end[i - 1], start[i - 1]}});
        }
        starts.push_back(start);
        ends.push_back(end);
    }
    // All outlines go in as one face, so that an outline within another acts as a hole.
    cut.AddFace(starts);
    cut.AddFace(ends);
    const auto lines = cut.GetLines();
    if (lines.empty()) {
        return nullptr;
    }
    auto section = std::make_shared<Profiles>();
    section->SetNormal(normal);
    for (const PlaneCut::LineT& line : lines) {
        section->AddProfile(line);
    }
    return section;
}

}  // namespace PCC
