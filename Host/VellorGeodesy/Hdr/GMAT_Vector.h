#pragma once

#include "API_Export.h"

namespace GMAT {

/// Two coordinates by value.
class VELLOR_EXPORT Vector2C {
public:
    constexpr Vector2C(double x, double y) : m_dX(x), m_dY(y) {}

    constexpr double GetX() const { return m_dX; }
    constexpr double GetY() const { return m_dY; }

    constexpr Vector2C operator+(const Vector2C& other) const { return {m_dX + other.m_dX, m_dY + other.m_dY}; }
    constexpr Vector2C operator-(const Vector2C& other) const { return {m_dX - other.m_dX, m_dY - other.m_dY}; }
    constexpr Vector2C operator*(double factor) const { return {m_dX * factor, m_dY * factor}; }
    constexpr bool operator==(const Vector2C&) const = default;

    /// To length 1; gives the former length. One not longer than 1e-10 becomes NULL_VECTOR2.
    double Normalise();
    double GetDistance(const Vector2C& other) const;

private:
    double m_dX, m_dY;
};

/// Three coordinates by value.
class VELLOR_EXPORT Vector3C {
public:
    constexpr Vector3C(double x, double y, double z) : m_dX(x), m_dY(y), m_dZ(z) {}

    constexpr double GetX() const { return m_dX; }
    constexpr double GetY() const { return m_dY; }
    constexpr double GetZ() const { return m_dZ; }

    constexpr Vector3C operator+(const Vector3C& other) const
    {
        return {m_dX + other.m_dX, m_dY + other.m_dY, m_dZ + other.m_dZ};
    }
    constexpr Vector3C operator-(const Vector3C& other) const
    {
        return {m_dX - other.m_dX, m_dY - other.m_dY, m_dZ - other.m_dZ};
    }
    constexpr Vector3C operator*(double factor) const { return {m_dX * factor, m_dY * factor, m_dZ * factor}; }
    constexpr bool operator==(const Vector3C&) const = default;

    /// To length 1; gives the former length. One not longer than 1e-10 becomes NULL_VECTOR3.
    double Normalise();
    double GetDistance(const Vector3C& other) const;

private:
    double m_dX, m_dY, m_dZ;
};

/// Stand in for the direction of a vector without length. No real axis has these directions.
inline constexpr Vector3C NULL_VECTOR3{0.13381884025086718, 0.8296774165580789, 0.5419666986517021};
inline constexpr Vector2C NULL_VECTOR2{0.15923232528187606, 0.9872411390259862};

/// Plane a·x + b·y + c·z + d = 0 through three points. Points that go counter-clockwise seen from above make distances
/// above the plane positive. False, and nothing changed, for points that coincide or lie on one line.
VELLOR_EXPORT bool PlaneFromPoints(const Vector3C& p1, const Vector3C& p2, const Vector3C& p3, double& a, double& b,
                                   double& c, double& d);

}  // namespace GMAT
