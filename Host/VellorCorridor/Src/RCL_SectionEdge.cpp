/*
 * Joins two section nodes, either passed in and shared with the caller or made here from offsets
 * and heights, and creates the curve between them on first request.
 */
#include "RCL_SectionEdge.h"

namespace RCL {

SectionEdgeC::SectionEdgeC(const DoubleC& offset1, const DoubleC& height1, const DoubleC& offset2,
                           const DoubleC& height2)
    : m_pFirst(new SectionNodeC(offset1, height1)), m_pSecond(new SectionNodeC(offset2, height2))
{
}

SectionEdgeC::SectionEdgeC(const GMP::RefCountPtrC<SectionNodeC>& node1, const GMP::RefCountPtrC<SectionNodeC>& node2)
    : m_pFirst(node1), m_pSecond(node2)
{
}

GMP::RefCountPtrC<GMP::SegmentC> SectionEdgeC::GetGeometry() const
{
    // A separate flag, because a null curve is also a result worth keeping.
    if (!m_bGeometryKnown) {
        m_pGeometry = CreateGeometry();
        m_bGeometryKnown = true;
    }
    return m_pGeometry;
}

void SectionEdgeC::ResetGeometry()
{
    m_pGeometry = {};
    m_bGeometryKnown = false;
}

}  // namespace RCL
