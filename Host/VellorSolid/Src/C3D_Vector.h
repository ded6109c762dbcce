/*
 * Arithmetic on points as vectors, inline and without state; Length and Normalise build on Dot.
 */
#pragma once

#include "C3D_Point3D.h"

#include <cmath>

namespace C3D {

inline Point3DT operator+(const Point3DT& a, const Point3DT& b)
{
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
inline Point3DT operator-(const Point3DT& a, const Point3DT& b)
{
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
inline Point3DT operator*(const Point3DT& a, double f)
{
    return {a.x * f, a.y * f, a.z * f};
}
inline double Dot(const Point3DT& a, const Point3DT& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
// Right-handed: x cross y is z, and swapping the arguments turns the sign. Parallel vectors give
// zero, which Normalise leaves as it is.
inline Point3DT Cross(const Point3DT& a, const Point3DT& b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline double Length(const Point3DT& a)
{
    return std::sqrt(Dot(a, a));
}
/// Zero stays zero.
inline Point3DT Normalise(const Point3DT& a)
{
    const double length = Length(a);
    return length > 0.0 ? a * (1.0 / length) : a;
}

}  // namespace C3D
