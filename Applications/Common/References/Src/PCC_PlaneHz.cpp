/*
 * Keeps a level plane through a single point, where a new point replaces the old and only its
 * height must be set.
 */
#include "PCC_PlaneHz.h"

namespace PCC {

void PlaneHz::AddPoint(const Point& point, const StringC& name)
{
    m_points.assign(1, {point, name});
}

bool PlaneHz::Calculate()
{
    if (m_points.empty() || IsUndefined(m_points.front().m_point.z)) {
        return false;
    }
    m_normal = Point{0.0, 0.0, 1.0};
    return true;
}

}  // namespace PCC
