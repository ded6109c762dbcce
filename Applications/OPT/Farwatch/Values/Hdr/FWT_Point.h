#pragma once

#include "GMP_Point3D.h"
#include "SDI_CoordinatePoint.h"

namespace FWT {

/// X easting, Y northing, Z height, in metres. Each can be undefined; bearings are clockwise from north.
class Point {
public:
    Point() = default;
    Point(double x, double y, double z = GMP::UNDEFINED) : m_dX(x), m_dY(y), m_dZ(z) {}
    Point(const GMP::VertexC& vertex) : Point(vertex.GetX(), vertex.GetY(), vertex.GetZ()) {}
    Point(const SDI::CoordinatePointC& point) : Point(point.GetEasting(), point.GetNorthing(), point.GetHeight()) {}

    double GetX() const { return m_dX; }
    double GetY() const { return m_dY; }
    double GetZ() const { return m_dZ; }
    void SetX(double x) { m_dX = x; }
    void SetY(double y) { m_dY = y; }
    void SetZ(double z) { m_dZ = z; }
    void Set(double x, double y, double z) { *this = Point(x, y, z); }
    void SetEmpty() { m_dX = GMP::UNDEFINED; }

    bool IsEmpty() const { return GMP::IsNAN(m_dX); }
    bool Is2D() const { return GMP::IsNAN(m_dZ); }
    bool Is3D() const { return !Is2D(); }
    /// Closer than a micrometre on each axis.
    bool operator==(const Point& other) const;

    double Distance2DTo(const Point& other) const;
    double Distance3DTo(const Point& other) const;
    double AzimuthTo(const Point& other) const;         ///< [0, 2π), 0 to the same place
    double ElevationAngleTo(const Point& other) const;  ///< positive upwards; 0 below 0.1 mm of height

    GMP::Point3DC ToGMP() const { return {m_dX, m_dY, m_dZ}; }
    SDI::CoordinatePointC ToSDI() const { return {m_dY, m_dX, m_dZ}; }

private:
    double m_dX = GMP::UNDEFINED;
    double m_dY = GMP::UNDEFINED;
    double m_dZ = GMP::UNDEFINED;
};

}  // namespace FWT
