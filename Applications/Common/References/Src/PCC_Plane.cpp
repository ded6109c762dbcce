/*
 * Derives the normal of a plane from three points; a fourth one trips the check in AddPoint.
 */
#include "PCC_Plane.h"

#include "API_Assert.h"
#include "GMAT_Vector.h"

namespace PCC {

namespace {

GMAT::Vector3C ToVector(const NamedPoint& point)
{
    return {point.m_point.x, point.m_point.y, point.m_point.z};
}

}  // namespace

void Plane::AddPoint(const Point& point, const StringC& name)
{
    VERIFY(AddPointUpTo(3, point, name) || !"Only 3 point to define a plane");
}

bool Plane::Calculate()
{
    // The normal is worked out in a local, so m_normal stays as it was when the points give no
    // plane.
    Point normal;
    double d;
    if (m_points.size() < 3 || !GMAT::PlaneFromPoints(ToVector(m_points[0]), ToVector(m_points[1]),
                                                      ToVector(m_points[2]), normal.x, normal.y, normal.z, d)) {
        return false;
    }
    m_normal = normal;
    return true;
}

}  // namespace PCC
