#include "GMAT_Vector.h"

#include <algorithm>
#include <cmath>

namespace GMAT {
namespace {

constexpr double SHORTEST = 1e-10;

Vector3C Cross(const Vector3C& a, const Vector3C& b)
{
    return {a.GetY() * b.GetZ() - a.GetZ() * b.GetY(), a.GetZ() * b.GetX() - a.GetX() * b.GetZ(),
            a.GetX() * b.GetY() - a.GetY() * b.GetX()};
}

}  // namespace

double Vector2C::Normalise()
{
    const double length = std::hypot(m_dX, m_dY);
    *this = length > SHORTEST ? *this * (1.0 / length) : NULL_VECTOR2;
    return length;
}

double Vector2C::GetDistance(const Vector2C& other) const
{
    return std::hypot(m_dX - other.m_dX, m_dY - other.m_dY);
}

double Vector3C::Normalise()
{
    const double length = std::hypot(m_dX, m_dY, m_dZ);
    *this = length > SHORTEST ? *this * (1.0 / length) : NULL_VECTOR3;
    return length;
}

double Vector3C::GetDistance(const Vector3C& other) const
{
    return std::hypot(m_dX - other.m_dX, m_dY - other.m_dY, m_dZ - other.m_dZ);
}

bool PlaneFromPoints(const Vector3C& p1, const Vector3C& p2, const Vector3C& p3, double& a, double& b, double& c,
                     double& d)
{
    Vector3C first = p2 - p1;
    Vector3C second = p3 - p1;
    // Sides of length 1, so that the test on one line does not depend on the size of the triangle.
    const double shorter = std::min(first.Normalise(), second.Normalise());
    Vector3C normal = Cross(first, second);
    const double sine = normal.Normalise();
    // What the third point lies off the line may be nothing but the rounding of coordinates with seven digits.
    const double rounding = 1e-15 * (std::abs(p1.GetX()) + std::abs(p1.GetY()) + std::abs(p1.GetZ()));
    if (!(shorter > SHORTEST && sine > SHORTEST && sine * shorter > rounding)) {
        return false;
    }
    a = normal.GetX();
    b = normal.GetY();
    c = normal.GetZ();
    d = -(a * p1.GetX() + b * p1.GetY() + c * p1.GetZ());
    return true;
}

}  // namespace GMAT
