/*
 * Keeps one cross-section as two separate lists, nodes with offset and height and edges that join
 * nodes, and finds the node or edge nearest to a place. The searches share one pattern: a helper
 * measures a distance, infinity stands for "no distance", the least wins, and the search succeeds
 * once something finite was seen. Ties go to the item that comes first in the list. Changing the
 * edge list drops the outline, which is built again on the next request; changing the nodes
 * touches neither edges nor outline.
 */
#include "RCL_Section.h"

#include "GMP_Line.h"
#include "GMP_PointCollection.h"

#include <algorithm>
#include <cmath>

namespace RCL {
namespace {

using NodeT = GMP::RefCountPtrC<SectionNodeC>;
using EdgeT = GMP::RefCountPtrC<SectionEdgeC>;

// Greater than any real distance, so a plain "distance < nearest" passes over whatever can't be
// measured.
constexpr double NONE = std::numeric_limits<double>::infinity();

// Equal offsets give false both ways, which lets a stable sort keep their order. A node without a
// valid offset is never left of another.
bool IsLeftOf(const NodeT& a, const NodeT& b)
{
    return a->GetOffset().IsValid() && !(a->GetOffset() >= b->GetOffset());
}

/// From the curve itself, not from its continuation.
double GetDistance(const SectionEdgeC& edge, double x, double y)
{
    // The counted pointer must outlive the raw one below, which may point into it.
    const GMP::RefCountPtrC<GMP::SegmentC> own = edge.GetGeometry();
    GMP::LineC straight;
    const GMP::SegmentC* curve = own.Get();
    if (curve == nullptr && edge.GetFirstNode() && edge.GetSecondNode()) {
        // An edge without a curve of its own is measured as the straight line between its nodes.
        straight = GMP::LineC(edge.GetFirstNode()->GetSectionPoint(), edge.GetSecondNode()->GetSectionPoint());
        curve = &straight;
    }
    if (curve == nullptr || curve->IsEmpty()) {
        return NONE;
    }
    const double length = curve->GetLength();
    // The foot is held within the curve: on a length of 10, a foot at -3 becomes 0, the start. A
    // curve without length has just that one place.
    const GMP::PlaceT foot = curve->GetPlace(length > 0.0 ? std::clamp(curve->FindFoot(x, y), 0.0, length) : 0.0);
    // Beside an arc's ends the foot is no help: the other end may be nearer.
    const auto getDistance = [x, y](const GMP::Point3DC& end) { return std::hypot(x - end.GetX(), y - end.GetY()); };
    return std::min(
        {std::hypot(x - foot.x, y - foot.y), getDistance(*curve->GetFromPoint()), getDistance(*curve->GetToPoint())});
}

/// How far the edge runs under or over a place; infinite when it doesn't.
double GetHeightDistance(const SectionEdgeC& edge, double offset, double height)
{
    // Both nodes must exist; FindEdge checks this before it calls.
    const NodeT first = edge.GetFirstNode();
    const NodeT second = edge.GetSecondNode();
    const double x1 = first->GetOffset().GetDbl();
    const double x2 = second->GetOffset().GetDbl();
    double nearest = NONE;
    // Without a height every hit counts as distance 0, so the first edge in the list that reaches
    // the offset wins.
    const auto look = [&](double at) { nearest = std::min(nearest, GMP::IsNAN(height) ? 0.0 : std::abs(at - height)); };
    const GMP::RefCountPtrC<GMP::SegmentC> own = edge.GetGeometry();
    // A curve can pass the same offset more than once; each meeting with the upright is looked at
    // and the nearest in height counts.
    if (own && own->GetGeometryType() != GMP::GeometryBaseC::GT_LineSegment) {
        const GMP::LineC upright(GMP::Point3DC(offset, 0.0, 0.0), GMP::Point3DC(offset, 1.0, 0.0));
        GMP::PointCollectionC points;
        upright.Intersect(*own, points, GMP::SegmentC::IS_Other);
        GMP::Point3DC point;
        for (unsigned i = 0; points.GetItem(i, point); ++i) {
            look(point.GetY());
        }
    } else if (offset >= std::min(x1, x2) && offset <= std::max(x1, x2)) {
        const double y1 = first->GetHeight().GetDbl();
        const double y2 = second->GetHeight().GetDbl();
        // An upright edge has no single height at its offset and would divide by zero below. The
        // height is clamped to the edge instead: from 2 to 5, a height of 7 gives 5 and a distance
        // of 2, a height of 3 gives 0.
        if (x1 == x2) {
            look(std::clamp(GMP::IsNAN(height) ? y1 : height, std::min(y1, y2), std::max(y1, y2)));
        } else {
            // From (0, 10) to (4, 12), offset 1 gives 10.5; a height of 10.2 then lies 0.3 away.
            look(y1 + (y2 - y1) * (offset - x1) / (x2 - x1));
        }
    }
    return nearest;
}

}  // namespace

void SectionC::SetEmpty()
{
    m_nodes.clear();
    RemoveEdges();
    for (auto& line : m_missing) {
        line = {};
    }
}

bool SectionC::GetNode(unsigned index, NodeT& node) const
{
    if (index >= m_nodes.size()) {
        return false;
    }
    node = m_nodes[index];
    return true;
}

bool SectionC::GetEdge(unsigned index, EdgeT& edge) const
{
    if (index >= m_edges.size()) {
        return false;
    }
    edge = m_edges[index];
    return true;
}

bool SectionC::AddNode(const NodeT& node)
{
    if (node.IsNull()) {
        return false;
    }
    m_nodes.push_back(node);
    return true;
}

bool SectionC::AddEdge(const EdgeT& edge)
{
    if (edge.IsNull()) {
        return false;
    }
    m_edges.push_back(edge);
    // The outline was joined from the former edges and has to be built anew.
    m_bOutlineKnown = false;
    return true;
}

bool SectionC::ReplaceNode(unsigned index, const NodeT& node)
{
    if (index >= m_nodes.size() || node.IsNull()) {
        return false;
    }
    // Edges hold their own references, so an edge made with the former node keeps that node.
    m_nodes[index] = node;
    return true;
}

bool SectionC::RemoveNode(unsigned index)
{
    if (index >= m_nodes.size()) {
        return false;
    }
    // Later nodes move down by one index; edges that refer to the removed node keep it alive.
    m_nodes.erase(m_nodes.begin() + index);
    return true;
}

void SectionC::RemoveEdges()
{
    m_edges.clear();
    m_bOutlineKnown = false;
}

bool SectionC::SortByOffset()
{
    std::ranges::stable_sort(m_nodes, IsLeftOf);
    return true;
}

bool SectionC::IsSortedByOffset() const
{
    return std::ranges::is_sorted(m_nodes, IsLeftOf);
}

bool SectionC::FindNode(const DoubleC& offset, const DoubleC& height, unsigned& index) const
{
    double nearest = NONE;
    for (unsigned i = 0; i < m_nodes.size(); ++i) {
        const double across = (m_nodes[i]->GetOffset() - offset).GetDbl();
        const DoubleC up = m_nodes[i]->GetHeight() - height;
        // Where either height is missing, only the offset decides. With no node at a finite
        // distance, index stays as the caller left it.
        const double distance = std::hypot(across, up.IsValid() ? up.GetDbl() : 0.0);
        if (distance < nearest) {
            nearest = distance;
            index = i;
        }
    }
    return nearest < NONE;
}

unsigned SectionC::FindNodesOfLine(unsigned stringlineId, CollectionC<NodeT>& nodes) const
{
    nodes.Clear();
    for (const NodeT& node : m_nodes) {
        if (node->GetStringlineId() == stringlineId) {
            nodes.Add(node);
        }
    }
    return nodes.GetItemCount();
}

void SectionC::SetMissingLine(bool right, const GMP::RefCountPtrC<StringlineC>& line)
{
    // The flag is the index: slot 0 is left, slot 1 is right, the same choice that GetMissingLine
    // makes by the sign of the offset.
    m_missing[right] = line;
}

GMP::RefCountPtrC<StringlineC> SectionC::GetMissingLine(const DoubleC& offset) const
{
    constexpr double onCentreline = 1e-5;

    return offset.Abs() > onCentreline ? m_missing[offset > 0.0] : GMP::RefCountPtrC<StringlineC>();
}

// With perpendicular set and a height given, the edge nearest in the plane of the section wins.
// Otherwise the edge nearest straight above or below is taken, and if none reaches the offset, the
// one with the nearest end. A side whose line is missing yields no edge at all.
bool SectionC::FindEdge(const DoubleC& offset, const DoubleC& height, bool perpendicular, EdgeT& edge) const
{
    if (m_edges.empty() || !offset.IsValid() || GetMissingLine(offset)) {
        return false;
    }
    const auto hasNodes = [](const EdgeT& own) { return own->GetFirstNode() && own->GetSecondNode(); };
    // Two lines that run at the same place, rounded: the way from one to the other is no slope that goes on.
    const auto hasSlope = [&](const EdgeT& own) {
        constexpr double shortest = 0.01;
        return hasNodes(own) &&
               std::hypot((own->GetSecondNode()->GetOffset() - own->GetFirstNode()->GetOffset()).GetDbl(),
                          (own->GetSecondNode()->GetHeight() - own->GetFirstNode()->GetHeight()).GetDbl()) >= shortest;
    };
    if (perpendicular && height.IsValid()) {
        double nearest = NONE;
        for (const EdgeT& own : m_edges) {
            const double distance = hasSlope(own) ? GetDistance(*own, offset.GetDbl(), height.GetDbl()) : NONE;
            if (distance < nearest) {
                nearest = distance;
                edge = own;
            }
        }
        return nearest < NONE;
    }
    double nearest = NONE;
    for (const EdgeT& own : m_edges) {
        // Very short edges do count here, unlike in the other two searches, since they are not
        // extended.
        const double distance = hasNodes(own) ? GetHeightDistance(*own, offset.GetDbl(), height.GetDbl()) : NONE;
        if (distance < nearest) {
            nearest = distance;
            edge = own;
        }
    }
    if (nearest < NONE) {
        return true;
    }
    // Beyond the section: the edge whose end reaches furthest to that side, of several the nearest.
    std::pair nearestEnd(NONE, NONE);
    for (const EdgeT& own : m_edges) {
        if (!hasSlope(own)) {
            continue;
        }
        const double away = std::min((own->GetFirstNode()->GetOffset() - offset).Abs().GetDbl(),
                                     (own->GetSecondNode()->GetOffset() - offset).Abs().GetDbl());
        // Pairs compare the first value, then the second. At offset 12, edges ending at 10 and 8
        // are 2 and 4 away, so the first wins; two edges ending at 10 are told apart by their
        // distance from the point.
        const std::pair end(away, height.IsValid() ? GetDistance(*own, offset.GetDbl(), height.GetDbl()) : 0.0);
        if (end < nearestEnd) {
            nearestEnd = end;
            edge = own;
        }
    }
    return nearestEnd.first < NONE;
}

bool SectionC::FindNearestEdge(double x, double y, EdgeT& edge, unsigned& index) const
{
    double nearest = NONE;
    for (unsigned i = 0; i < m_edges.size(); ++i) {
        const double distance = GetDistance(*m_edges[i], x, y);
        if (distance < nearest) {
            nearest = distance;
            index = i;
        }
    }
    // Index was only written along with a finite distance, so it may be used below this test.
    if (nearest == NONE) {
        return false;
    }
    edge = m_edges[index];
    return true;
}

GMP::RefCountPtrC<GMP::PolycurveC> SectionC::GetOutline() const
{
    if (!m_bOutlineKnown) {
        // Set before the work, so that a failed attempt is remembered too and not repeated on each
        // call.
        m_bOutlineKnown = true;
        m_pOutline = m_edges.empty() ? nullptr : new GMP::PolycurveC;
        for (const EdgeT& edge : m_edges) {
            const auto geometry = edge->GetGeometry();
            // All or nothing: one edge without geometry, or one that can't be joined, leaves no
            // outline rather than part of one.
            if (geometry.IsNull() || m_pOutline->AddSegment(*geometry) != S_OK) {
                m_pOutline = {};
                break;
            }
        }
    }
    return m_pOutline;
}

}  // namespace RCL
