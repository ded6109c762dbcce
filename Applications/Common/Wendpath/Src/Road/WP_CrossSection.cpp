/*
 * Holds the nodes and edges of one road cross section and the user's selection in it: a node, an
 * edge, a crown of two neighbouring edges or the whole layer. The selection is a kind and an
 * index, mirrored in the usage types of the nodes and edges concerned. Selecting by stringline
 * looks up an index and passes it to the matching method ending in At, which clears the old marks
 * and sets the new ones; Step uses the same methods. Because the marks are found again through the
 * index, nodes and edges must keep their places while something is selected.
 */
#include "WP_CrossSection.h"

#include "API_Assert.h"
#include "WP_CrossSectionEdge.h"
#include "WP_CrossSectionNode.h"
#include "WP_RoadStringline.h"
#include "WP_WorkingCorridor.h"

namespace WP {
namespace {

using NodeUsageT = CrossSectionNodeC::UsageTypeT;
using EdgeUsageT = CrossSectionEdgeC::UsageTypeT;

// True if the cut met the line itself both in plan and in height, not an extension of it.
bool IsOnLine(const RCL::SectionNodeC& node)
{
    return node.GetExtStatus(RCL::ALN_Horizontal) == RCL::EXT_None &&
           node.GetExtStatus(RCL::ALN_Vertical) == RCL::EXT_None;
}

// The item is assigned in either case, so a caller's old handle does not survive a bad index. A
// null entry counts as missing too.
template <class T>
bool GetItem(const std::vector<T>& items, unsigned index, T& item)
{
    item = index < items.size() ? items[index] : nullptr;
    return !item.IsNull();
}

}  // namespace

bool CrossSectionC::IsEmpty() const
{
    return m_additionalNodes.empty() && m_additionalEdges.empty() && SectionC::IsEmpty();
}

void CrossSectionC::SetEmpty()
{
    m_additionalNodes.clear();
    m_additionalEdges.clear();
    // The selected index would otherwise point into a section that no longer has the element.
    m_eSelection = SEL_None;
    m_uSelected = 0;
    SectionC::SetEmpty();
}

void CrossSectionC::ExtendEdges(RoadStringlineC& centreline)
{
    RemoveEdges();
    AddEdges(&centreline);
}

// Chains the usable nodes in index order. A skipped node does not break the chain: if the second
// of three nodes is left out, one edge joins the first to the third. The nodes therefore have to
// be sorted already.
void CrossSectionC::AddEdges(RoadStringlineC* centreline)
{
    constexpr double samePlace = 1e-5;

    const RCL::DoubleC corridor = GetHzWorkingCorridor();
    NodeT left;
    NodeT right;
    for (unsigned i = 0; GetNode(i, right); ++i) {
        // Nodes on an extension need the further check of the cut; nodes on the line itself pass
        // without it.
        if (!right->IsInLayerSurface() ||
            (!IsOnLine(*right) && HasStringlineCutFailedIncludingExtensions(right, centreline, true))) {
            continue;
        }
        VERIFY(right->GetOffset().IsValid() && right->GetHeight().IsValid());
        if (!(right->GetOffset().Abs() <= corridor)) {
            continue;
        }
        // The earlier of two coinciding nodes stays as the left end, which avoids an edge of no
        // length.
        if (left && GMP::PlanDistance(left->GetSectionPoint(), right->GetSectionPoint()) < samePlace) {
            continue;  // the same line twice
        }
        if (left) {
            AddEdge(new CrossSectionEdgeC(left, right, CrossSectionEdgeC::UT_Normal, GMP::UNDEFINED));
        }
        left = right;
    }
}

bool CrossSectionC::GetAdditionalNode(unsigned index, NodeT& node) const
{
    return GetItem(m_additionalNodes, index, node);
}

bool CrossSectionC::GetAdditionalEdge(unsigned index, EdgeT& edge) const
{
    return GetItem(m_additionalEdges, index, edge);
}

// Collects every node cut from the given line, as one line can appear more than once in a section.
// The result is the number found, and earlier content of the collection is dropped.
unsigned CrossSectionC::GetNodeCollect(const ElementIdentityC& line, RCL::CollectionC<NodeT>& nodes) const
{
    nodes.Clear();
    NodeT node;
    for (unsigned i = 0; GetNode(i, node); ++i) {
        const auto* road = dynamic_cast<const CrossSectionNodeC*>(node.Get());
        if (road != nullptr && road->GetIdentity() == line) {
            nodes.Add(node);
        }
    }
    return nodes.GetItemCount();
}

CrossSectionNodeC* CrossSectionC::GetRoadNode(unsigned index) const
{
    NodeT node;
    return GetNode(index, node) ? dynamic_cast<CrossSectionNodeC*>(node.Get()) : nullptr;
}

// Gives an edge with both its end nodes as road types, or nothing if the index is bad or one of
// the three is of another type. The pointers are plain: they hold only as long as the section
// keeps the edge and its nodes.
std::optional<CrossSectionC::EdgePartsT> CrossSectionC::GetEdgeParts(unsigned index) const
{
    EdgeT edge;
    if (!GetEdge(index, edge)) {
        return std::nullopt;
    }
    const EdgePartsT parts{dynamic_cast<CrossSectionEdgeC*>(edge.Get()),
                           dynamic_cast<CrossSectionNodeC*>(edge->GetFirstNode().Get()),
                           dynamic_cast<CrossSectionNodeC*>(edge->GetSecondNode().Get())};
    return parts.m_pEdge && parts.m_pFirst && parts.m_pSecond ? std::optional(parts) : std::nullopt;
}

bool CrossSectionC::GetSelectedNode(NodeT& node) const
{
    node = {};
    return m_eSelection == SEL_Node && GetNode(m_uSelected, node);
}

bool CrossSectionC::GetSelectedEdge(EdgeT& edge) const
{
    edge = {};
    return m_eSelection == SEL_Edge && GetEdge(m_uSelected, edge);
}

// The index names the left edge of the crown and the right one follows it directly. Both are
// fetched before either is added, so a failure leaves the collection empty.
bool CrossSectionC::GetSelectedCrown(RCL::CollectionC<EdgeT>& edges) const
{
    edges.Clear();
    EdgeT left;
    EdgeT right;
    if (m_eSelection != SEL_Crown || !GetEdge(m_uSelected, left) || !GetEdge(m_uSelected + 1, right)) {
        return false;
    }
    edges.Add(left);
    edges.Add(right);
    return true;
}

bool CrossSectionC::GetSelectedLayer(RCL::CollectionC<EdgeT>& edges) const
{
    edges.Clear();
    if (m_eSelection != SEL_Layer) {
        return false;
    }
    EdgeT edge;
    for (unsigned i = 0; GetEdge(i, edge); ++i) {
        edges.Add(edge);
    }
    return true;
}

// Selects by line only if exactly one node belongs to it, since with two it would be unclear which
// is meant. When it fails, the earlier selection stays.
bool CrossSectionC::SelectNode(const ElementIdentityC& line)
{
    std::optional<unsigned> found;
    for (unsigned i = 0; i < GetNodeCount(); ++i) {
        const CrossSectionNodeC* node = GetRoadNode(i);
        if (node != nullptr && node->GetIdentity() == line) {
            if (found) {
                return false;
            }
            found = i;
        }
    }
    NodeT node;
    return found && GetNode(*found, node) && !HasStringlineCutFailed(node, false) && SelectNodeAt(*found);
}

// The ids have to be given in the order of the edge's nodes; the reverse order does not match. An
// id of 0 finds nothing, and a second match makes the choice ambiguous and fails.
bool CrossSectionC::SelectEdge(unsigned firstId, unsigned secondId)
{
    std::optional<unsigned> found;
    for (unsigned i = 0; firstId != 0 && secondId != 0 && i < GetEdgeCount(); ++i) {
        const auto edge = GetEdgeParts(i);
        if (edge && edge->m_pFirst->GetStringlineId() == firstId && edge->m_pSecond->GetStringlineId() == secondId) {
            if (found) {
                return false;
            }
            found = i;
        }
    }
    return found && SelectEdgeAt(*found);
}

bool CrossSectionC::SelectCrown(unsigned firstId, unsigned middleId, unsigned lastId)
{
    std::optional<unsigned> found;
    // Written as i + 1 because the count is unsigned: with no edges, count - 1 would wrap round to
    // a huge number.
    for (unsigned i = 0; firstId != 0 && middleId != 0 && lastId != 0 && i + 1 < GetEdgeCount(); ++i) {
        const auto left = GetEdgeParts(i);
        const auto right = GetEdgeParts(i + 1);
        if (left && right && left->m_pFirst->GetStringlineId() == firstId &&
            left->m_pSecond->GetStringlineId() == middleId && right->m_pFirst->GetStringlineId() == middleId &&
            right->m_pSecond->GetStringlineId() == lastId) {
            if (found) {
                return false;
            }
            found = i;
        }
    }
    return found && SelectCrownAt(*found);
}

namespace {

// Elements that are not of the road types carry no usage and are passed over.
void MarkAll(const CrossSectionC& section, NodeUsageT nodeUsage, EdgeUsageT edgeUsage)
{
    CrossSectionC::NodeT node;
    for (unsigned i = 0; section.GetNode(i, node); ++i) {
        if (auto* road = dynamic_cast<CrossSectionNodeC*>(node.Get()); road != nullptr) {
            road->SetUsageType(nodeUsage);
        }
    }
    CrossSectionC::EdgeT edge;
    for (unsigned i = 0; section.GetEdge(i, edge); ++i) {
        if (auto* road = dynamic_cast<CrossSectionEdgeC*>(edge.Get()); road != nullptr) {
            road->SetUsageType(edgeUsage);
        }
    }
}

}  // namespace

// Unlike the other selections, this one drops the old selection before it checks for content, so
// an empty section ends up with none.
bool CrossSectionC::SelectLayer()
{
    DeselectAll();
    m_uSelected = 0;
    if (GetNodeCount() == 0 && GetEdgeCount() == 0) {
        return false;
    }
    MarkAll(*this, CrossSectionNodeC::UT_PartOfSelection, CrossSectionEdgeC::UT_Selected);
    m_eSelection = SEL_Layer;
    return true;
}

// Takes the marks back from just the elements the current selection had marked, found by kind and
// index. It must therefore run before either of these is changed.
void CrossSectionC::DeselectAll()
{
    const auto unmark = [this](unsigned index) {
        if (const auto edge = GetEdgeParts(index)) {
            edge->m_pEdge->SetUsageType(CrossSectionEdgeC::UT_Normal);
            edge->m_pFirst->SetUsageType(CrossSectionNodeC::UT_Normal);
            edge->m_pSecond->SetUsageType(CrossSectionNodeC::UT_Normal);
        }
    };
    switch (m_eSelection) {
        case SEL_None:
            break;
        case SEL_Node:
            if (CrossSectionNodeC* node = GetRoadNode(m_uSelected); node != nullptr) {
                node->SetUsageType(CrossSectionNodeC::UT_Normal);
            }
            break;
        case SEL_Crown:
            // A crown is its right edge plus whatever a single edge at the same index would need,
            // hence the fall through.
            unmark(m_uSelected + 1);
            [[fallthrough]];
        case SEL_Edge:
            unmark(m_uSelected);
            break;
        case SEL_Layer:
            MarkAll(*this, CrossSectionNodeC::UT_Normal, CrossSectionEdgeC::UT_Normal);
            break;
    }
    m_eSelection = SEL_None;
}

bool CrossSectionC::SelectNodeAt(unsigned index)
{
    CrossSectionNodeC* node = GetRoadNode(index);
    if (node == nullptr) {
        return false;
    }
    // After the check, so that a bad index keeps the old selection, and before the marking, as the
    // old node may be the new one.
    DeselectAll();
    node->SetUsageType(CrossSectionNodeC::UT_Selected);
    m_eSelection = SEL_Node;
    m_uSelected = index;
    return true;
}

bool CrossSectionC::SelectEdgeAt(unsigned index)
{
    const auto edge = GetEdgeParts(index);
    if (!edge) {
        return false;
    }
    // Neighbouring edges share a node. Moving from edge 2 to edge 3, clearing after marking would
    // wipe the mark of the node between them.
    DeselectAll();
    edge->m_pEdge->SetUsageType(CrossSectionEdgeC::UT_Selected);
    edge->m_pFirst->SetUsageType(CrossSectionNodeC::UT_PartOfSelection);
    edge->m_pSecond->SetUsageType(CrossSectionNodeC::UT_PartOfSelection);
    m_eSelection = SEL_Edge;
    m_uSelected = index;
    return true;
}

bool CrossSectionC::SelectCrownAt(unsigned index)
{
    const auto left = GetEdgeParts(index);
    const auto right = GetEdgeParts(index + 1);
    if (!left || !right) {
        return false;
    }
    DeselectAll();
    left->m_pEdge->SetUsageType(CrossSectionEdgeC::UT_Selected);
    right->m_pEdge->SetUsageType(CrossSectionEdgeC::UT_Selected);
    left->m_pFirst->SetUsageType(CrossSectionNodeC::UT_PartOfSelection);
    // The middle node is the crown itself and is marked as selected, the outer two as parts. The
    // first node of the right edge is not marked separately, as edges chained by AddEdges share
    // that node.
    left->m_pSecond->SetUsageType(CrossSectionNodeC::UT_Selected);
    right->m_pSecond->SetUsageType(CrossSectionNodeC::UT_PartOfSelection);
    m_eSelection = SEL_Crown;
    m_uSelected = index;
    return true;
}

// Indexes are unsigned: one before 0 is past the end.
std::optional<unsigned> CrossSectionC::FindNeighbour(int step, bool heights) const
{
    // Looks from the selected node in the direction of step for the next one that can be selected,
    // without changing the selection. With node 3 selected, step -1 and a failed cut at node 2,
    // the result is 1. With heights set, nodes without a usage are skipped as well.
    const RCL::DoubleC corridor = GetHzWorkingCorridor();
    NodeT node;
    for (unsigned i = m_uSelected + step; GetNode(i, node); i += step) {
        const auto* road = dynamic_cast<const CrossSectionNodeC*>(node.Get());
        if (road != nullptr && road->IsSelectable() && !HasStringlineCutFailed(node, heights) &&
            road->GetOffset().Abs() <= corridor && (!heights || road->GetUsageType() != CrossSectionNodeC::UT_None)) {
            return i;
        }
    }
    return std::nullopt;
}

// Nodes move on to the next usable one, edges and crowns by exactly one place. Past either end the
// lookup fails and the selection stays. A layer has no neighbour to step to.
bool CrossSectionC::Step(int step, bool heights)
{
    switch (m_eSelection) {
        case SEL_Node: {
            const auto next = FindNeighbour(step, heights);
            return next && SelectNodeAt(*next);
        }
        case SEL_Edge:
            return SelectEdgeAt(m_uSelected + step);
        case SEL_Crown:
            return SelectCrownAt(m_uSelected + step);
        default:
            return false;
    }
}

bool CrossSectionC::IsAtBegin(bool heights) const
{
    switch (m_eSelection) {
        case SEL_Node:
            return !FindNeighbour(-1, heights);
        case SEL_Edge:
        case SEL_Crown:
            return m_uSelected == 0;
        default:
            // With nothing or the whole layer selected, both ends count as reached, which agrees
            // with Step refusing to move.
            return true;
    }
}

bool CrossSectionC::IsAtEnd(bool heights) const
{
    switch (m_eSelection) {
        case SEL_Node:
            return !FindNeighbour(1, heights);
        case SEL_Edge:
            return m_uSelected + 1 >= GetEdgeCount();
        case SEL_Crown:
            // A crown takes two edges: of 5 edges the last crown starts at 3 and covers 3 and 4.
            return m_uSelected + 2 >= GetEdgeCount();
        default:
            return true;
    }
}

}  // namespace WP
