/*
 * Keeps the slope in step with the horizontal distance, and the rise free of plan scaling.
 */
#include "SDI_OPTMeasData.h"

#include <cmath>

namespace SDI {

double OPTMeasDataC::GetHorizontalDistance() const
{
    // V counts from the vertical: slope 10 with cos V = 0.6 gives 8.
    return m_bHorizontalDistance ? m_dHorizontalDistance : m_dSlopeDistance * std::abs(std::sin(m_dV));
}

void OPTMeasDataC::SetHorizontalDistance(double distance)
{
    // Record and computed point must not contradict each other.
    if (const double before = GetHorizontalDistance(); before != 0.0) {
        // Slope 10 with 8 horizontal becomes 5 for a new 4; a zero before offers no ratio, so the
        // slope stays.
        m_dSlopeDistance *= distance / before;
    }
    m_dHorizontalDistance = distance;
    m_bHorizontalDistance = true;
}

void OPTMeasDataC::ScaleDistance(double factor)
{
    m_dSlopeDistance *= factor;
    m_dHorizontalDistance *= factor;
    m_dPlanScale *= factor;
}

double OPTMeasDataC::GetRise() const
{
    // Dividing by the plan scale undoes ScaleDistance, so the rise stays the same.
    return m_dSlopeDistance / m_dPlanScale * std::cos(m_dV);
}

void OPTMeasDataC::Clear()
{
    m_dHz = m_dV = m_dSlopeDistance = m_dHorizontalDistance = m_dHeightDifference = 0.0;
    m_dOffsetLength = m_dOffsetRight = m_dOffsetUp = 0.0;
    m_dPlanScale = 1.0;
    m_bHorizontalDistance = false;
    m_uValidity = 0;
}

void OPTMeasDataC::RestoreDistances(double slope, double horizontal, bool hasHorizontal)
{
    m_dSlopeDistance = slope;
    m_dHorizontalDistance = horizontal;
    m_bHorizontalDistance = hasHorizontal;
}

}  // namespace SDI
