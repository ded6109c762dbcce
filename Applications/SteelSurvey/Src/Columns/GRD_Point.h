#pragma once

#include "GMP_RefCountPtr.h"
#include "GMP_Undefined.h"
#include "SDI_CoordinatePoint.h"

#include <array>
#include <vector>

namespace GMP {
class Point3DC;
class SegmentC;
class VertexC;
}  // namespace GMP
namespace PCC {
struct Point;
}

namespace GRD {

/// X easting, Y northing, Z height. Without X it is empty, without Z it has a place in plan only.
class Point {
public:
    Point() = default;
    Point(double x, double y, double z = GMP::UNDEFINED) : m_dX(x), m_dY(y), m_dZ(z) {}
    explicit Point(const GMP::VertexC& vertex);
    explicit Point(const SDI::CoordinatePointC& point);
    explicit Point(const PCC::Point& point);

    void Set(double x, double y, double z) { *this = Point(x, y, z); }
    double GetX() const { return m_dX; }
    double GetY() const { return m_dY; }
    double GetZ() const { return m_dZ; }
    void SetX(double x) { m_dX = x; }
    void SetY(double y) { m_dY = y; }
    void SetZ(double z) { m_dZ = z; }

    bool IsEmpty() const { return GMP::IsNAN(m_dX); }
    void SetEmpty() { m_dX = GMP::UNDEFINED; }
    bool Is2D() const { return GMP::IsNAN(m_dZ); }
    bool Is3D() const { return !Is2D(); }

    /// Each coordinate closer than a thousandth of a millimetre; two undefined ones are equal.
    bool operator==(const Point& other) const;

    double Distance2DTo(const Point& other) const;
    double Distance3DTo(const Point& other) const;

    GMP::Point3DC ToGMP() const;
    SDI::CoordinatePointC ToSDI() const { return {m_dY, m_dX, m_dZ}; }

private:
    double m_dX = GMP::UNDEFINED;
    double m_dY = GMP::UNDEFINED;
    double m_dZ = GMP::UNDEFINED;
};

/// From start to end; projections and intersections take it as endless.
class Line {
public:
    Line() = default;
    Line(const Point& start, const Point& end) : m_start(start), m_end(end) {}

    const Point& GetStart() const { return m_start; }
    const Point& GetEnd() const { return m_end; }
    void SetStart(const Point& start) { m_start = start; }
    void SetEnd(const Point& end) { m_end = end; }

    bool IsEmpty() const { return m_start.IsEmpty() || m_end.IsEmpty(); }
    void SetEmpty() { m_start.SetEmpty(); }
    bool Is2D() const { return m_start.Is2D() || m_end.Is2D(); }
    bool Is3D() const { return !Is2D(); }

    double Length() const;  ///< in space when both ends have a height, else in plan
    Point MidPoint() const;
    /// -1 left of the line, 1 right of it, 0 on it.
    int PointPosition(const Point& point) const;
    Point Project2D(const Point& point) const;  ///< foot in plan, without height
    Point Project3D(const Point& point) const;  ///< foot in space
    Line Enlarge(double length) const;          ///< half of it at each end
    Point Intersect(const Line& other) const;   ///< in plan; empty when parallel

    GMP::RefCountPtrC<GMP::SegmentC> ToGMP() const;

private:
    Point m_start;
    Point m_end;
};

class Triangle {
public:
    Triangle(const Point& a, const Point& b, const Point& c);

    const Point& GetVertex(int index) const { return m_vertices[static_cast<std::size_t>(index)]; }
    /// In plan, opposite the vertex of this index.
    double GetSide(int index) const { return m_sides[static_cast<std::size_t>(index)]; }
    /// 1 for an equilateral triangle, 0 for three points on a line.
    double CalcCQ() const;

private:
    std::array<Point, 3> m_vertices;
    std::array<double, 3> m_sides;
};

/// Works on the points of the caller.
class PointCollection {
public:
    explicit PointCollection(std::vector<Point>& points) : m_points(points) {}

    Point CalculateCentroid() const;  ///< of at least one point
    /// Around the centroid, beginning at north.
    void SortClockwise();
    void SortClockwise(const Point& centre);

private:
    std::vector<Point>& m_points;
};

}  // namespace GRD
