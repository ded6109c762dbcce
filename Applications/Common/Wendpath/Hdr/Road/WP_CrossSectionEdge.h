#pragma once

#include "RCL_SectionEdge.h"

namespace WP {

/// Edge of a road or tunnel cross section: a straight or an arc.
class CrossSectionEdgeC : public RCL::SectionEdgeC {
public:
    /// The map draws by these numbers. Up to 2 edges between nodes of lines, from 3 free ones.
    enum UsageTypeT : int {
        UT_None = 0,
        UT_Normal = 1,
        UT_Selected = 2,
        UT_Terrain = 3,
        UT_Extension = 4,  ///< of the layer's outermost edge, to a point beside it
        UT_Profile = 5,
        UT_Design = 6,   ///< the edge that a point is compared with
        UT_Drawing = 7,  ///< cut of a drawn mesh, in its colour
    };
    using NodeT = GMP::RefCountPtrC<RCL::SectionNodeC>;

    CrossSectionEdgeC() = default;
    /// Positive radii turn clockwise from the first to the second end; an undefined one makes a straight. An arc is the
    /// shorter of the two unless `isLongArc`.
    CrossSectionEdgeC(const RCL::DoubleC& offset1, const RCL::DoubleC& height1, const RCL::DoubleC& offset2,
                      const RCL::DoubleC& height2, UsageTypeT usage, double radius, bool isLongArc = false);
    CrossSectionEdgeC(const NodeT& node1, const NodeT& node2, UsageTypeT usage, double radius, bool isLongArc = false);
    /// A copy is black again; an assigned edge takes the colour.
    CrossSectionEdgeC(const CrossSectionEdgeC& other);
    CrossSectionEdgeC& operator=(const CrossSectionEdgeC&) = default;

    UsageTypeT GetUsageType() const { return m_eUsage; }
    void SetUsageType(UsageTypeT usage) { m_eUsage = usage; }
    double GetRadius() const { return m_dRadius; }
    void SetRadius(double radius);
    bool IsLongArc() const { return m_bLongArc; }
    unsigned GetColor() const { return m_uColour; }
    void SetColor(const unsigned& colour) { m_uColour = colour; }

    /// Null without both ends, and when the radius doesn't fit them.
    GMP::SegmentC* CreateGeometry() const override;

private:
    UsageTypeT m_eUsage = UT_Normal;
    double m_dRadius = GMP::UNDEFINED;
    bool m_bLongArc = false;
    unsigned m_uColour = 0xFF000000;
};

}  // namespace WP
