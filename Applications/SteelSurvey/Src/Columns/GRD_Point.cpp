/*
 * Plane and spatial geometry for the column calculation: distances, projections, intersections,
 * triangle quality and the order of points around a centre. An undefined coordinate is carried as
 * NaN through the arithmetic, so a missing height or place shows in the result instead of turning
 * into a number. Lines too short or too parallel to give a direction are caught by small limits
 * before a division. PointCollection sorts the caller's own vector, while the methods of Point and
 * Line here return new values.
 */
#include "GRD_Point.h"

#include "API_Assert.h"
#include "GMP_Line.h"
#include "GMP_Point3D.h"
#include "PCC_Point.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace GRD {
namespace {

/// Of squared lengths and of areas, in square metres: below it a line has no direction.
constexpr double SMALLEST_AREA = 1e-8;

bool IsSame(double a, double b)
{
    constexpr double tolerance = 1e-6;
    // With one value undefined the difference is NaN and the comparison false, so a point with
    // height never equals one without.
    return std::abs(a - b) < tolerance || (GMP::IsNAN(a) && GMP::IsNAN(b));
}

/// From north through east, south and west, seen from the centre; on one ray the farther point first.
bool IsClockwiseBefore(const Point& a, const Point& b, const Point& centre)
{
    const double ax = a.GetX() - centre.GetX();
    const double ay = a.GetY() - centre.GetY();
    const double bx = b.GetX() - centre.GetX();
    const double by = b.GetY() - centre.GetY();
    // The sign of the cross product orders directions only within half a turn, so the east half,
    // with the north-south axis, is put before the west half.
    if ((ax >= 0.0) != (bx >= 0.0)) {
        return ax >= 0.0;
    }
    // On the axis the cross product is zero for north and south alike, so the coordinates decide:
    // north before south, and the farther point first on either side.
    if (ax == 0.0 && bx == 0.0) {
        return ay >= 0.0 || by >= 0.0 ? ay > by : ay < by;
    }
    const double turn = ax * by - bx * ay;
    // North (0, 1) against east (1, 0) gives 0 * 0 - 1 * 1 = -1, so north comes first.
    return turn != 0.0 ? turn < 0.0 : ax * ax + ay * ay > bx * bx + by * by;
}

}  // namespace

Point::Point(const GMP::VertexC& vertex) : Point(vertex.GetX(), vertex.GetY(), vertex.GetZ()) {}

Point::Point(const SDI::CoordinatePointC& point) : Point(point.GetEasting(), point.GetNorthing(), point.GetHeight()) {}

// The other library marks a missing height in its own way; without the translation Is2D would take
// the mark for a height.
Point::Point(const PCC::Point& point) : Point(point.x, point.y, PCC::IsUndefined(point.z) ? GMP::UNDEFINED : point.z) {}

bool Point::operator==(const Point& other) const
{
    return IsSame(m_dX, other.m_dX) && IsSame(m_dY, other.m_dY) && IsSame(m_dZ, other.m_dZ);
}

double Point::Distance2DTo(const Point& other) const
{
    return std::hypot(other.m_dX - m_dX, other.m_dY - m_dY);
}

double Point::Distance3DTo(const Point& other) const
{
    return std::hypot(other.m_dX - m_dX, other.m_dY - m_dY, other.m_dZ - m_dZ);
}

GMP::Point3DC Point::ToGMP() const
{
    return {m_dX, m_dY, m_dZ};
}

double Line::Length() const
{
    // One missing height would make the distance in space undefined, hence the plan length for
    // such lines.
    return Is3D() ? m_start.Distance3DTo(m_end) : m_start.Distance2DTo(m_end);
}

Point Line::MidPoint() const
{
    return {std::midpoint(m_start.GetX(), m_end.GetX()), std::midpoint(m_start.GetY(), m_end.GetY()),
            std::midpoint(m_start.GetZ(), m_end.GetZ())};
}

int Line::PointPosition(const Point& point) const
{
    // Twice the area of the triangle of line and point. For the line (0, 0) to (0, 10) and the
    // point (2, 5) it is 2 * 10 - (-5) * 0 = 20, so the point is on the right. As an area, the
    // limit allows less offset on a longer line: on 10 m it is 1e-9 m.
    const double area = (point.GetX() - m_end.GetX()) * (m_end.GetY() - m_start.GetY()) -
                        (point.GetY() - m_end.GetY()) * (m_end.GetX() - m_start.GetX());
    return std::abs(area) < SMALLEST_AREA ? 0 : area > 0.0 ? 1 : -1;
}

Point Line::Project2D(const Point& point) const
{
    const double dx = m_end.GetX() - m_start.GetX();
    const double dy = m_end.GetY() - m_start.GetY();
    const double square = dx * dx + dy * dy;
    if (square < SMALLEST_AREA) {
        return m_start;
    }
    // The share of the line at which the foot lies. On the line (0, 0) to (10, 0) the point (4, 3)
    // gives 40 / 100 = 0.4 and the foot (4, 0). Below 0 or above 1 the foot lies beyond an end.
    const double part = ((point.GetX() - m_start.GetX()) * dx + (point.GetY() - m_start.GetY()) * dy) / square;
    return {m_start.GetX() + part * dx, m_start.GetY() + part * dy};
}

Point Line::Project3D(const Point& point) const
{
    const double dx = m_end.GetX() - m_start.GetX();
    const double dy = m_end.GetY() - m_start.GetY();
    const double dz = m_end.GetZ() - m_start.GetZ();
    const double square = dx * dx + dy * dy + dz * dz;
    if (square < SMALLEST_AREA) {
        return m_start;
    }
    // Line and point all need heights: a missing one makes the share undefined and the result
    // empty.
    const double part = ((point.GetX() - m_start.GetX()) * dx + (point.GetY() - m_start.GetY()) * dy +
                         (point.GetZ() - m_start.GetZ()) * dz) /
                        square;
    return {m_start.GetX() + part * dx, m_start.GetY() + part * dy, m_start.GetZ() + part * dz};
}

Line Line::Enlarge(double length) const
{
    const double whole = Length();
    // Written as a negation so that the undefined length of an empty line is caught as well as
    // zero.
    if (!(whole > 0.0)) {
        return *this;
    }
    // A 10 m line enlarged by 2 gets a share of 0.1, so 1 m at each end and 12 m in all. A
    // negative length shortens it.
    const double part = length / 2.0 / whole;
    const double dx = part * (m_end.GetX() - m_start.GetX());
    const double dy = part * (m_end.GetY() - m_start.GetY());
    const double dz = part * (m_end.GetZ() - m_start.GetZ());
    return {{m_start.GetX() - dx, m_start.GetY() - dy, m_start.GetZ() - dz},
            {m_end.GetX() + dx, m_end.GetY() + dy, m_end.GetZ() + dz}};
}

Point Line::Intersect(const Line& other) const
{
    constexpr double shortest = 1e-6;
    if (IsEmpty() || other.IsEmpty() || Length() < shortest || other.Length() < shortest) {
        return {};
    }
    // Near the origin, where products of coordinates keep their digits.
    const double x0 = (m_start.GetX() + m_end.GetX() + other.m_start.GetX() + other.m_end.GetX()) / 4.0;
    const double y0 = (m_start.GetY() + m_end.GetY() + other.m_start.GetY() + other.m_end.GetY()) / 4.0;
    const double x1 = m_start.GetX() - x0, y1 = m_start.GetY() - y0;
    const double x2 = m_end.GetX() - x0, y2 = m_end.GetY() - y0;
    const double x3 = other.m_start.GetX() - x0, y3 = other.m_start.GetY() - y0;
    const double x4 = other.m_end.GetX() - x0, y4 = other.m_end.GetY() - y0;
    const double determinant = (x1 - x2) * (y3 - y4) - (y1 - y2) * (x3 - x4);
    // The determinant is the product of both plan lengths and the sine of the angle between them,
    // so short lines count as parallel sooner. A vertical line passes the length test above by its
    // heights and ends here.
    if (std::abs(determinant) < SMALLEST_AREA) {
        return {};
    }
    const double first = x1 * y2 - y1 * x2;
    const double second = x3 * y4 - x4 * y3;
    // The lines (0, 0) to (10, 0) and (4, -2) to (4, 2) have x0 = 4.5, determinant 40, first 0 and
    // second -2. That gives x = -20 / 40 + 4.5 = 4 and y = 0.
    return {(first * (x3 - x4) - second * (x1 - x2)) / determinant + x0,
            (first * (y3 - y4) - second * (y1 - y2)) / determinant + y0};
}

GMP::RefCountPtrC<GMP::SegmentC> Line::ToGMP() const
{
    return {new GMP::LineC(m_start.ToGMP(), m_end.ToGMP())};
}

Triangle::Triangle(const Point& a, const Point& b, const Point& c)
    : m_vertices{a, b, c}, m_sides{b.Distance2DTo(c), a.Distance2DTo(c), a.Distance2DTo(b)}
{
}

double Triangle::CalcCQ() const
{
    constexpr double smallest = 1e-10;
    const auto [a, b, c] = m_sides;
    const double product = a * b * c;
    // Sides 3, 4 and 5 give 2 * 6 * 4 / 60 = 0.8. The limit avoids a division by zero when
    // vertices coincide.
    return product < smallest ? 0.0 : (a + b - c) * (b + c - a) * (a + c - b) / product;
}

Point PointCollection::CalculateCentroid() const
{
    if (!VERIFY(!m_points.empty())) {
        return {};
    }
    // Offsets from the first point: sums of whole coordinates would lose digits.
    const Point& first = m_points.front();
    double x = 0.0, y = 0.0, z = 0.0;
    for (const Point& point : m_points) {
        x += point.GetX() - first.GetX();
        y += point.GetY() - first.GetY();
        z += point.GetZ() - first.GetZ();
    }
    const auto count = static_cast<double>(m_points.size());
    // A single point without height leaves the centroid without one; its place in plan is not
    // affected.
    return {first.GetX() + x / count, first.GetY() + y / count, first.GetZ() + z / count};
}

void PointCollection::SortClockwise()
{
    VERIFY(m_points.size() <= 4);
    if (!m_points.empty()) {
        SortClockwise(CalculateCentroid());
    }
}

void PointCollection::SortClockwise(const Point& centre)
{
    // The centre must not refer to an element of the list itself, because the sort moves those
    // while it compares. Points without coordinates would break the consistent order that the sort
    // requires.
    std::ranges::sort(m_points, [&](const Point& a, const Point& b) { return IsClockwiseBefore(a, b, centre); });
}

}  // namespace GRD
