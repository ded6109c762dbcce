#pragma once

#include "GMP_Point3D.h"
#include "SDI_Position.h"

#include <limits>

namespace PCC {

/// Marks a value that is not set, in points, projections and scalar fields. Ask with IsUndefined.
inline constexpr double NOT_SET = std::numeric_limits<double>::max();

constexpr bool IsUndefined(double value)
{
    return !(value < NOT_SET);
}

/// A point in job coordinates, or a vector. Not set when all three hold NOT_SET.
struct Point {
    double x = 0.0;
    double y = 0.0;
    double z = 0.0;

    Point Subtract(const Point& other) const { return {x - other.x, y - other.y, z - other.z}; }
    double DistanceTo(const Point& other) const;
    /// Each coordinate by itself, strictly closer than the tolerance.
    bool IsEqual(const Point& other, double tolerance) const;

    /// To length 1; gives the former length. One not longer than 1e-10 takes the direction GMAT::NULL_VECTOR3.
    double Normalize();

    GMP::Point3DC ToPoint3D() const { return {x, y, z}; }
    GMP::Point3DC ToGmpPoint() const { return ToPoint3D(); }
    static Point FromGmpPoint(const GMP::Point3DC& point) { return {point.GetX(), point.GetY(), point.GetZ()}; }

    SDI::CoordinatePointC ToSensorPoint() const { return {y, x, z}; }
    static Point FromSensorPoint(const SDI::CoordinatePointC& point)
    {
        return {point.GetEasting(), point.GetNorthing(), point.GetHeight()};
    }
};

}  // namespace PCC
