/*
 * Relates a point P to the edge through A and B in a cross section: the edge's angle, its height
 * at P, and the vertical, horizontal and perpendicular distances between them. Set takes new
 * points and recalculates at once, so the results match the points held.
 */
#include "WP_LayerEdgeGeometry.h"

#include <cmath>
#include <initializer_list>
#include <numbers>

namespace WP {

LayerEdgeGeometryC::LayerEdgeGeometryC(const RCL::DoubleC& offsetA, const RCL::DoubleC& heightA,
                                       const RCL::DoubleC& offsetB, const RCL::DoubleC& heightB,
                                       const RCL::DoubleC& offsetP, const RCL::DoubleC& heightP)
{
    Set(offsetA, heightA, offsetB, heightB, offsetP, heightP);
}

void LayerEdgeGeometryC::Set(const RCL::DoubleC& offsetA, const RCL::DoubleC& heightA, const RCL::DoubleC& offsetB,
                             const RCL::DoubleC& heightB, const RCL::DoubleC& offsetP, const RCL::DoubleC& heightP)
{
    m_offsetA = offsetA, m_heightA = heightA;
    m_offsetB = offsetB, m_heightB = heightB;
    m_offsetP = offsetP, m_heightP = heightP;
    Calculate();
}

void LayerEdgeGeometryC::Calculate()
{
    // Level and upright edges divide by zero: infinities lead to the right angles, and what stays infinite is dropped.
    const double grade = ((m_heightB - m_heightA) / (m_offsetB - m_offsetA)).GetDbl();
    const double ratio = 1.0 / grade;
    const double inclination = std::atan(grade);

    // The angle from the upright, between 0 and pi: a level edge gives pi/2, and falling edges are
    // lifted out of the negative range.
    m_edgeAngle = std::atan(ratio) + (ratio < 0.0 ? std::numbers::pi : 0.0);
    // With A (0, 100), B (10, 101) and P (5, 100) the grade is 0.1, the edge height 100.5, the
    // vertical difference 0.5, the horizontal one -5 and the perpendicular distance about 0.4975.
    m_edgeHeight = m_heightA + (m_offsetP - m_offsetA) * grade;
    m_verticalDifference = m_edgeHeight - m_heightP;
    m_horizontalDifference = m_offsetA + (m_heightP - m_heightA) / grade - m_offsetP;
    m_perpendicularDistance =
        (m_heightA - m_heightP) * std::cos(inclination) - (m_offsetA - m_offsetP) * std::sin(inclination);

    for (RCL::DoubleC* result :
         {&m_edgeAngle, &m_edgeHeight, &m_verticalDifference, &m_horizontalDifference, &m_perpendicularDistance}) {
        // A level edge has no horizontal difference and an upright one no height at P.
        if (!std::isfinite(result->GetDbl())) {
            result->Reset();
        }
    }
}

}  // namespace WP
