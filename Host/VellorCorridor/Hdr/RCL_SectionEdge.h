#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GMP_Segment.h"
#include "RCL_SectionNode.h"

namespace RCL {

/// Edge from a left to a right node.
class VELLOR_EXPORT SectionEdgeC : public GMP::RefCountC, public PooledC {
public:
    SectionEdgeC() = default;
    /// Between two free nodes.
    SectionEdgeC(const DoubleC& offset1, const DoubleC& height1, const DoubleC& offset2, const DoubleC& height2);
    SectionEdgeC(const GMP::RefCountPtrC<SectionNodeC>& node1, const GMP::RefCountPtrC<SectionNodeC>& node2);

    GMP::RefCountPtrC<SectionNodeC> GetFirstNode() const { return m_pFirst; }
    GMP::RefCountPtrC<SectionNodeC> GetSecondNode() const { return m_pSecond; }

    /// Segment in the section's plane, a new object for the caller; null when it has none.
    virtual GMP::SegmentC* CreateGeometry() const { return nullptr; }
    /// Created when first asked for, and kept, null too.
    GMP::RefCountPtrC<GMP::SegmentC> GetGeometry() const;
    /// For derived classes whose shape has changed.
    void ResetGeometry();
    /// Label on the map.
    StringC GetName() const { return {}; }

private:
    GMP::RefCountPtrC<SectionNodeC> m_pFirst;
    GMP::RefCountPtrC<SectionNodeC> m_pSecond;
    mutable GMP::RefCountPtrC<GMP::SegmentC> m_pGeometry;
    mutable bool m_bGeometryKnown = false;
};

}  // namespace RCL
