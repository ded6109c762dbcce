#pragma once

#include "API_Export.h"
#include "GMP_Polycurve.h"
#include "RCL_Collection.h"
#include "RCL_SectionEdge.h"
#include "RCL_SectionNode.h"

#include <vector>

namespace RCL {

/// A cross section: nodes and edges, each in the order in which they were added. Copies share them.
class VELLOR_EXPORT SectionC : public GMP::RefCountC {
public:
    virtual bool IsEmpty() const { return m_nodes.empty() && m_edges.empty(); }
    virtual void SetEmpty();
    virtual void CreateEdges() {}

    unsigned GetNodeCount() const { return static_cast<unsigned>(m_nodes.size()); }
    unsigned GetEdgeCount() const { return static_cast<unsigned>(m_edges.size()); }
    // False past the end.
    bool GetNode(unsigned index, GMP::RefCountPtrC<SectionNodeC>& node) const;
    bool GetEdge(unsigned index, GMP::RefCountPtrC<SectionEdgeC>& edge) const;
    // False for null.
    bool AddNode(const GMP::RefCountPtrC<SectionNodeC>& node);
    bool AddEdge(const GMP::RefCountPtrC<SectionEdgeC>& edge);
    bool ReplaceNode(unsigned index, const GMP::RefCountPtrC<SectionNodeC>& node);
    bool RemoveNode(unsigned index);
    void RemoveEdges();

    /// Ascending, undefined offsets last; equal ones keep their order.
    bool SortByOffset();
    bool IsSortedByOffset() const;

    /// The nearest node.
    bool FindNode(const DoubleC& offset, const DoubleC& height, unsigned& index) const;
    /// Their number; the collection then holds just them.
    unsigned FindNodesOfLine(unsigned stringlineId, CollectionC<GMP::RefCountPtrC<SectionNodeC>>& nodes) const;
    /// The edge over or under the position, of several the nearest in height; beyond the section the outermost on that
    /// side. With `perpendicular` the nearest in the section's plane. False without edges or offset.
    bool FindEdge(const DoubleC& offset, const DoubleC& height, bool perpendicular,
                  GMP::RefCountPtrC<SectionEdgeC>& edge) const;
    /// By distance to the edge's curve itself, the first of equals.
    bool FindNearestEdge(double x, double y, GMP::RefCountPtrC<SectionEdgeC>& edge, unsigned& index) const;
    /// One segment for each edge; null without edges or when one has no geometry.
    GMP::RefCountPtrC<GMP::PolycurveC> GetOutline() const;

private:
    std::vector<GMP::RefCountPtrC<SectionNodeC>> m_nodes;
    std::vector<GMP::RefCountPtrC<SectionEdgeC>> m_edges;
    // Asked for several times with each point.
    mutable GMP::RefCountPtrC<GMP::PolycurveC> m_pOutline;
    mutable bool m_bOutlineKnown = false;
};

}  // namespace RCL
