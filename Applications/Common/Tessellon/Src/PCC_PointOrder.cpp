/*
 * Two orders for points: by x, then y, then z, or clockwise about a centre, leaving z out.
 */
#include "PCC_PointOrder.h"

#include <tuple>

namespace PCC {

bool PointLess(const Point& a, const Point& b)
{
    return std::tie(a.x, a.y, a.z) < std::tie(b.x, b.y, b.z);
}

bool ClockwiseAbout::operator()(const Point& a, const Point& b) const
{
    const double xa = a.x - m_center.x;
    const double ya = a.y - m_center.y;
    const double xb = b.x - m_center.x;
    const double yb = b.y - m_center.y;

    if ((xa >= 0) != (xb >= 0)) {
        return xa >= 0;
    }
    if (xa == 0 && xb == 0) {
        return ya >= 0 || yb >= 0 ? a.y > b.y : a.y < b.y;
    }
    // North (0, 1) against east (1, 0) gives 0 * 0 - 1 * 1 = -1, so north comes first.
    const double cross = xa * yb - xb * ya;
    if (cross != 0) {
        return cross < 0;
    }
    return xa * xa + ya * ya > xb * xb + yb * yb;
}

}  // namespace PCC
