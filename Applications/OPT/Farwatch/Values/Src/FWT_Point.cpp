/*
 * Compares points and derives distances and angles between them, in radians. Differences too small
 * to give a direction yield fixed values instead of noise.
 */
#include "FWT_Point.h"

#include "GMAT_Angle.h"

#include <cmath>
#include <numbers>

namespace FWT {

bool Point::operator==(const Point& other) const
{
    constexpr double tolerance = 1e-6;
    const auto isSame = [](double a, double b) {
        // NaN is unequal even to itself, so a coordinate that is missing in both points needs a
        // test of its own.
        return std::abs(a - b) < tolerance || (GMP::IsNAN(a) && GMP::IsNAN(b));
    };
    return isSame(m_dX, other.m_dX) && isSame(m_dY, other.m_dY) && isSame(m_dZ, other.m_dZ);
}

double Point::Distance2DTo(const Point& other) const
{
    return std::hypot(other.m_dX - m_dX, other.m_dY - m_dY);
}

double Point::Distance3DTo(const Point& other) const
{
    return std::hypot(other.m_dX - m_dX, other.m_dY - m_dY, other.m_dZ - m_dZ);
}

double Point::AzimuthTo(const Point& other) const
{
    // For equal places atan2 would give 0, the same as for a point due east.
    if (other.m_dX == m_dX && other.m_dY == m_dY) {
        return 0.0;
    }
    return GMAT::BearingFromDirection(std::atan2(other.m_dY - m_dY, other.m_dX - m_dX));
}

double Point::ElevationAngleTo(const Point& other) const
{
    constexpr double noDifference = 0.0001;
    const double rise = other.m_dZ - m_dZ;
    if (std::abs(rise) < noDifference) {
        return 0.0;
    }
    const double distance = Distance2DTo(other);
    // Straight up or down, by the sign of the rise.
    if (distance < noDifference) {
        return std::copysign(std::numbers::pi / 2.0, rise);
    }
    return std::atan2(rise, distance);
}

}  // namespace FWT
