/*
 * Holds a place in plan with an optional height, and measures distances in plan or in space.
 */
#pragma once

#include "GMP_Undefined.h"

#include <cmath>

namespace PWZ {

/// Easting, northing and, undefined without one, height.
class PointC {
public:
    PointC() = default;
    PointC(double x, double y, double z) : m_dX(x), m_dY(y), m_dZ(z) {}

    double GetX() const { return m_dX; }
    double GetY() const { return m_dY; }
    double GetZ() const { return m_dZ; }
    bool Is3D() const { return !GMP::IsNAN(m_dZ); }

private:
    double m_dX = 0.0;
    double m_dY = 0.0;
    double m_dZ = GMP::UNDEFINED;
};

inline double GetPlanDistance(const PointC& a, const PointC& b)
{
    return std::hypot(a.GetX() - b.GetX(), a.GetY() - b.GetY());
}

// Needs a height on both sides: an undefined one normally makes the result undefined, and
// comparisons with it false. GetPlanDistance does without.
inline double GetDistance(const PointC& a, const PointC& b)
{
    return std::hypot(GetPlanDistance(a, b), a.GetZ() - b.GetZ());
}

}  // namespace PWZ
