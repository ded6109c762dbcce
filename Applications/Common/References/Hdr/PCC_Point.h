#pragma once

#include "GMP_Point3D.h"
#include "SDI_Position.h"

#include <limits>
#include <vector>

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

    /// This point, moved by so many times the vector.
    Point MoveAlong(const Point& vector, double times) const
    {
        return {x + vector.x * times, y + vector.y * times, z + vector.z * times};
    }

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

constexpr double DotProduct(const Point& a, const Point& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

constexpr Point CrossProduct(const Point& a, const Point& b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

/// The point at this distance in the direction of the bearing, at the same height.
Point PolarPoint(const Point& point, double distance, double bearing);

/// Each coordinate closer than 1 mm.
bool IsSamePoint(const Point& a, const Point& b);

/// The mean; NOT_SET without points.
Point ComputeCentroid(const std::vector<Point>& points);

/// By their distance from the origin in plan. Points to the left of the direction come first, the farthest of them
/// before all others.
void SortAlongLine(std::vector<Point>& points, const Point& origin, const Point& direction);

/// Puts points of one plane in clockwise order around their centroid, seen from the side to which the normal points,
/// beginning at the top. What is there twice goes.
void OrderPointsInPlane(const Point& normal, std::vector<Point>& points);

}  // namespace PCC
