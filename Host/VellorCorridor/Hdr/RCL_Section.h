#pragma once

#include "API_Export.h"
#include "GMP_Polycurve.h"
#include "RCL_Collection.h"
#include "RCL_SectionEdge.h"
#include "RCL_SectionNode.h"
#include "RCL_Stringline.h"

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
    /// A line of the layer that runs right or left of the centreline, but not here: where it is the only one on its
    /// side, there is no surface, and no edge goes on across the centreline. Null for none.
    void SetMissingLine(bool right, const GMP::RefCountPtrC<StringlineC>& line);
    /// What there would have to be for a surface at an offset; null where nothing is missing.
    GMP::RefCountPtrC<StringlineC> GetMissingLine(const DoubleC& offset) const;

    /// The edge over or under the position, of several the nearest in height; beyond the section the outermost on that
    /// side. With `perpendicular` the nearest in the section's plane. False without edges or offset, and where a line
    /// is missing.
    bool FindEdge(const DoubleC& offset, const DoubleC& height, bool perpendicular,
                  GMP::RefCountPtrC<SectionEdgeC>& edge) const;
    /// By distance to the edge's curve itself, the first of equals.
    bool FindNearestEdge(double x, double y, GMP::RefCountPtrC<SectionEdgeC>& edge, unsigned& index) const;
    /// One segment for each edge; null without edges or when one has no geometry.
    GMP::RefCountPtrC<GMP::PolycurveC> GetOutline() const;

private:
    GMP::RefCountPtrC<StringlineC> m_missing[2];  ///< left and right of the centreline
    std::vector<GMP::RefCountPtrC<SectionNodeC>> m_nodes;
    std::vector<GMP::RefCountPtrC<SectionEdgeC>> m_edges;
    // Asked for several times with each point.
    mutable GMP::RefCountPtrC<GMP::PolycurveC> m_pOutline;
    mutable bool m_bOutlineKnown = false;
};

}  // namespace RCL
