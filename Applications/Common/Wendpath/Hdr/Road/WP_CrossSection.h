#pragma once

#include "RCL_Section.h"
#include "WP_ElementIdentity.h"

#include <optional>
#include <vector>

namespace WP {

class RoadStringlineC;

class CrossSectionEdgeC;
class CrossSectionNodeC;

enum SelectionTypeT : int {
    SEL_None = 0,
    SEL_Node = 1,
    SEL_Edge = 2,
    SEL_Crown = 3,  ///< two edges in a row
    SEL_Layer = 4,
};

/// A layer of the road cut across, from left to right. The user selects parts of it and steps through them.
class CrossSectionC : public RCL::SectionC {
public:
    using NodeT = GMP::RefCountPtrC<RCL::SectionNodeC>;
    using EdgeT = GMP::RefCountPtrC<RCL::SectionEdgeC>;

    bool IsEmpty() const override;
    void SetEmpty() override;  ///< the selection, too
    /// Adds edges between neighbours of the layer's surface; lines that end, have a gap here or lie outside the working
    /// corridor are left out.
    void CreateEdges() override { AddEdges(nullptr); }
    /// Anew, beyond the end of the centreline, too, when the user wants that to go on: the layer goes on with it.
    void ExtendEdges(RoadStringlineC& centreline);

    // What is shown with the section without being design, such as the point to stake.
    void AddAdditionalNode(const NodeT& node) { m_additionalNodes.push_back(node); }
    void AddAdditionalEdge(const EdgeT& edge) { m_additionalEdges.push_back(edge); }
    void RemoveAdditionalNodes() { m_additionalNodes.clear(); }
    void RemoveAdditionalEdges() { m_additionalEdges.clear(); }
    unsigned GetAdditionalNodeCount() const { return static_cast<unsigned>(m_additionalNodes.size()); }
    unsigned GetAdditionalEdgeCount() const { return static_cast<unsigned>(m_additionalEdges.size()); }
    // False, and null, past the end.
    bool GetAdditionalNode(unsigned index, NodeT& node) const;
    bool GetAdditionalEdge(unsigned index, EdgeT& edge) const;

    /// Nodes of one line; their number.
    unsigned GetNodeCollect(const ElementIdentityC& line, RCL::CollectionC<NodeT>& nodes) const;

    SelectionTypeT GetSelectionType() const { return m_eSelection; }
    /// Of the node, of the edge, or of the first edge of the crown.
    unsigned GetSelectedIndex() const { return m_uSelected; }
    // False, and null or empty, unless this kind is selected.
    bool GetSelectedNode(NodeT& node) const;
    bool GetSelectedEdge(EdgeT& edge) const;
    bool GetSelectedCrown(RCL::CollectionC<EdgeT>& edges) const;
    bool GetSelectedLayer(RCL::CollectionC<EdgeT>& edges) const;

    // By lines, from left to right. False, and nothing changed, unless exactly one place fits.
    bool SelectNode(const ElementIdentityC& line);
    bool SelectEdge(unsigned firstId, unsigned secondId);
    bool SelectCrown(unsigned firstId, unsigned middleId, unsigned lastId);
    bool SelectLayer();  ///< false, and nothing selected, when the section is empty
    void DeselectAll();

    // To the right and to the left; false, and nothing changed, when there is nothing more. With `heights` nodes
    // without a height are skipped.
    bool SelectNext(bool heights) { return Step(1, heights); }
    bool SelectPrev(bool heights) { return Step(-1, heights); }
    bool IsAtBegin(bool heights) const;
    bool IsAtEnd(bool heights) const;

private:
    void AddEdges(RoadStringlineC* centreline);
    struct EdgePartsT {
        CrossSectionEdgeC* m_pEdge;
        CrossSectionNodeC* m_pFirst;
        CrossSectionNodeC* m_pSecond;
    };

    CrossSectionNodeC* GetRoadNode(unsigned index) const;
    std::optional<EdgePartsT> GetEdgeParts(unsigned index) const;
    /// The next one that can be selected.
    std::optional<unsigned> FindNeighbour(int step, bool heights) const;
    bool Step(int step, bool heights);
    bool SelectNodeAt(unsigned index);
    bool SelectEdgeAt(unsigned index);
    bool SelectCrownAt(unsigned index);

    std::vector<NodeT> m_additionalNodes;
    std::vector<EdgeT> m_additionalEdges;
    SelectionTypeT m_eSelection = SEL_None;
    unsigned m_uSelected = 0;
};

}  // namespace WP
