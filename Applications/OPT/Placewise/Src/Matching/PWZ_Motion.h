#pragma once

#include "PWZ_Point.h"

#include <cmath>
#include <vector>

namespace PWZ {

/// Two points that are said to be the same.
struct PointPairT {
    PointC m_source;
    PointC m_target;
    double m_dWeight = 1.0;
};

/// Turns and moves points of a levelled instrument's frame into that of the known points.
class MotionC {
public:
    /// With the least squares between the pairs, two or more; their heights give the height. Scaled when asked.
    static MotionC Fit(const std::vector<PointPairT>& pairs, bool withScale);

    /// Without height where the motion has none.
    PointC Apply(const PointC& point) const;
    double GetScale() const { return std::hypot(m_dCosine, m_dSine); }

private:
    double m_dCosine = 1.0;  ///< both times the scale
    double m_dSine = 0.0;
    double m_dX = 0.0;
    double m_dY = 0.0;
    double m_dZ = GMP::UNDEFINED;
};

}  // namespace PWZ
