/*
 * Distance, comparison and normalising of points, the last by way of a GMAT vector.
 */
#include "PCC_Point.h"

#include "GMAT_Vector.h"

#include <cmath>

namespace PCC {

double Point::DistanceTo(const Point& other) const
{
    return std::hypot(x - other.x, y - other.y, z - other.z);
}

// Compares axis by axis and strictly: a difference equal to the tolerance counts as unequal.
bool Point::IsEqual(const Point& other, double tolerance) const
{
    return std::abs(x - other.x) < tolerance && std::abs(y - other.y) < tolerance && std::abs(z - other.z) < tolerance;
}

double Point::Normalize()
{
    GMAT::Vector3C vector(x, y, z);
    const double length = vector.Normalise();
    *this = {vector.GetX(), vector.GetY(), vector.GetZ()};
    return length;
}

}  // namespace PCC
