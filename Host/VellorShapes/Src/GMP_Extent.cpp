/*
 * Keeps a box as the lowest and highest value on each of three axes. Reset turns it inside out, so
 * the first value added replaces both limits, and from then on adding can only widen it. Contains
 * and Overlaps look at plan alone and ignore heights.
 */
#include "GMP_Extent.h"

#include "GMP_Point3D.h"

#include <algorithm>

namespace GMP {

void ExtentC::Reset()
{
    std::ranges::fill(m_min, std::numeric_limits<double>::max());
    std::ranges::fill(m_max, -std::numeric_limits<double>::max());
}

void ExtentC::Add(double x, double y, double z)
{
    const double values[] = {x, y, z};
    for (int axis = 0; axis < 3; ++axis) {
        // False for an undefined value, which thus is left out.
        if (values[axis] < m_min[axis]) {
            m_min[axis] = values[axis];
        }
        if (values[axis] > m_max[axis]) {
            m_max[axis] = values[axis];
        }
    }
}

void ExtentC::Add(const ExtentC& other)
{
    for (int axis = 0; axis < 3; ++axis) {
        // A box fresh from Reset changes nothing here, since its limits lose each comparison.
        m_min[axis] = std::min(m_min[axis], other.m_min[axis]);
        m_max[axis] = std::max(m_max[axis], other.m_max[axis]);
    }
}

HRESULT ExtentC::Contains(const Point3DC& point, bool& contains) const
{
    if (point.IsEmpty()) {
        return E_UNEXPECTED;
    }
    // Points on the edge count as inside. For an empty point the result is left untouched.
    contains =
        point.GetX() >= m_min[0] && point.GetX() <= m_max[0] && point.GetY() >= m_min[1] && point.GetY() <= m_max[1];
    return S_OK;
}

bool ExtentC::Overlaps(const ExtentC& other) const
{
    // Boxes that merely touch overlap: x from 0 to 5 meets x from 5 to 9.
    return m_min[0] <= other.m_max[0] && other.m_min[0] <= m_max[0] && m_min[1] <= other.m_max[1] &&
           other.m_min[1] <= m_max[1];
}

}  // namespace GMP
