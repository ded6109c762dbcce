/*
 * Builds the shape of a cross section edge between its two nodes: a straight line if the radius is
 * undefined, otherwise a circular arc. The sign of the radius gives the direction of turn, and a
 * flag picks the longer of the two possible arcs.
 */
#include "WP_CrossSectionEdge.h"

#include "GMP_CircularArc.h"
#include "GMP_Line.h"

#include <memory>

namespace WP {

CrossSectionEdgeC::CrossSectionEdgeC(const RCL::DoubleC& offset1, const RCL::DoubleC& height1,
                                     const RCL::DoubleC& offset2, const RCL::DoubleC& height2, UsageTypeT usage,
                                     double radius, bool isLongArc)
    : SectionEdgeC(offset1, height1, offset2, height2), m_eUsage(usage), m_dRadius(radius), m_bLongArc(isLongArc)
{
}

CrossSectionEdgeC::CrossSectionEdgeC(const NodeT& node1, const NodeT& node2, UsageTypeT usage, double radius,
                                     bool isLongArc)
    : SectionEdgeC(node1, node2), m_eUsage(usage), m_dRadius(radius), m_bLongArc(isLongArc)
{
}

CrossSectionEdgeC::CrossSectionEdgeC(const CrossSectionEdgeC& other)
    : SectionEdgeC(other), m_eUsage(other.m_eUsage), m_dRadius(other.m_dRadius), m_bLongArc(other.m_bLongArc)
{
}

void CrossSectionEdgeC::SetRadius(double radius)
{
    m_dRadius = radius;
    // Geometry made with the old radius must not be used any further.
    ResetGeometry();
}

// The caller receives a new object, or null if a node or its point is missing or no arc fits, for
// instance when the radius is too small for the chord.
GMP::SegmentC* CrossSectionEdgeC::CreateGeometry() const
{
    const NodeT first = GetFirstNode();
    const NodeT second = GetSecondNode();
    if (first.IsNull() || second.IsNull()) {
        return nullptr;
    }
    const GMP::Point3DC from = first->GetSectionPoint();
    const GMP::Point3DC to = second->GetSectionPoint();
    if (from.IsEmpty() || to.IsEmpty()) {
        return nullptr;
    }
    if (GMP::IsNAN(m_dRadius)) {
        return new GMP::LineC(from, to);
    }
    auto arc = std::make_unique<GMP::CircularArcC>();
    const bool isClockwise = m_dRadius > 0.0;
    if (arc->Create(from, to, m_dRadius, isClockwise) != S_OK) {
        return nullptr;
    }
    if (m_bLongArc) {
        // Its centre lies on the other side of the chord.
        const GMP::Point3DC centre = arc->GetCenter();
        // Mirrors the centre at the middle of the chord. From (0, 0) to (6, 0) with radius 5, a
        // centre at (3, -4) becomes (3, 4). With the same ends and direction of turn, this gives
        // the long way round.
        const GMP::Point3DC opposite(from.GetX() + to.GetX() - centre.GetX(), from.GetY() + to.GetY() - centre.GetY(),
                                     GMP::UNDEFINED);
        if (arc->Create(from, to, opposite, isClockwise) != S_OK) {
            return nullptr;
        }
    }
    return arc.release();
}

}  // namespace WP
