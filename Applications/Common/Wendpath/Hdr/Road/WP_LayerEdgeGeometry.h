#pragma once

#include "RCL_Double.h"

namespace WP {

/// A point P beside the straight line through two layer nodes A and B, in the plane of the section: offset and height.
/// What can't be computed is undefined.
class LayerEdgeGeometryC {
public:
    LayerEdgeGeometryC(const RCL::DoubleC& offsetA, const RCL::DoubleC& heightA, const RCL::DoubleC& offsetB,
                       const RCL::DoubleC& heightB, const RCL::DoubleC& offsetP, const RCL::DoubleC& heightP);
    LayerEdgeGeometryC(const LayerEdgeGeometryC&) = delete;
    LayerEdgeGeometryC& operator=(const LayerEdgeGeometryC&) = delete;

    void Set(const RCL::DoubleC& offsetA, const RCL::DoubleC& heightA, const RCL::DoubleC& offsetB,
             const RCL::DoubleC& heightB, const RCL::DoubleC& offsetP, const RCL::DoubleC& heightP);
    void Calculate();

    /// From the vertical, towards growing offsets: level is π/2, less is rising, more is falling.
    const RCL::DoubleC& GetEdgeAngle() const { return m_edgeAngle; }
    const RCL::DoubleC& GetEdgeHeight() const { return m_edgeHeight; }  ///< at the point's offset
    /// Positive when the point lies below the line.
    const RCL::DoubleC& GetVerticalDifference() const { return m_verticalDifference; }
    /// Positive when the line, at the point's height, lies further right.
    const RCL::DoubleC& GetHorizontalDifference() const { return m_horizontalDifference; }
    /// Positive when the point lies below a line that runs to the right.
    const RCL::DoubleC& GetPerpendicularDistance() const { return m_perpendicularDistance; }

private:
    RCL::DoubleC m_offsetA, m_heightA;
    RCL::DoubleC m_offsetB, m_heightB;
    RCL::DoubleC m_offsetP, m_heightP;

    RCL::DoubleC m_edgeAngle;
    RCL::DoubleC m_edgeHeight;
    RCL::DoubleC m_verticalDifference;
    RCL::DoubleC m_horizontalDifference;
    RCL::DoubleC m_perpendicularDistance;
};

}  // namespace WP
