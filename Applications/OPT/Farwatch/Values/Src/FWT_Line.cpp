/*
 * Does the geometry of a line through two points, in plan or, where the line is 3D, in space.
 * Projecting and intersecting treat it as endless, so results may lie beyond its ends. Each method
 * works out its result anew from the start and the end and leaves the line as it is. Lines too
 * short to have a direction are caught before anything is divided by their length.
 */
#include "FWT_Line.h"

#include "GMP_Line.h"

#include <cmath>

namespace FWT {
namespace {

// Also the limit for a squared length, where it stands for 0.1 mm.
constexpr double NO_AREA = 1e-8;   // square metres
constexpr double SHORTEST = 1e-6;  // metres

}  // namespace

double Line::Length() const
{
    return Is3D() ? m_start.Distance3DTo(m_end) : m_start.Distance2DTo(m_end);
}

Point Line::MidPoint() const
{
    return {(m_start.GetX() + m_end.GetX()) / 2.0, (m_start.GetY() + m_end.GetY()) / 2.0,
            (m_start.GetZ() + m_end.GetZ()) / 2.0};
}

int Line::PointPosition(const Point& point) const
{
    // Twice the area of the triangle with the point, positive to the right of the direction. From
    // (0,0) to (10,0), the point (5,-1) gives 10 and so 1.
    const double cross = (point.GetX() - m_end.GetX()) * (m_end.GetY() - m_start.GetY()) -
                         (m_end.GetX() - m_start.GetX()) * (point.GetY() - m_end.GetY());
    return std::abs(cross) < NO_AREA ? 0 : cross > 0.0 ? 1 : -1;
}

Point Line::Project2D(const Point& point) const
{
    const double x = m_end.GetX() - m_start.GetX();
    const double y = m_end.GetY() - m_start.GetY();
    const double square = x * x + y * y;
    if (square < NO_AREA) {
        return m_start;
    }
    // The share of the way from start to end, not limited to 0 to 1: on a line from 0 to 10, a
    // point at 15 gives 1.5.
    const double along = ((point.GetX() - m_start.GetX()) * x + (point.GetY() - m_start.GetY()) * y) / square;
    return {m_start.GetX() + along * x, m_start.GetY() + along * y};
}

Point Line::Project3D(const Point& point) const
{
    const double x = m_end.GetX() - m_start.GetX();
    const double y = m_end.GetY() - m_start.GetY();
    const double z = m_end.GetZ() - m_start.GetZ();
    const double square = x * x + y * y + z * z;
    if (square < NO_AREA) {
        return m_start;
    }
    const double along = ((point.GetX() - m_start.GetX()) * x + (point.GetY() - m_start.GetY()) * y +
                          (point.GetZ() - m_start.GetZ()) * z) /
                         square;
    return {m_start.GetX() + along * x, m_start.GetY() + along * y, m_start.GetZ() + along * z};
}

Line Line::Enlarge(double amount) const
{
    const double length = Length();
    // Written as a negation so that a length of NaN ends here too.
    if (!(length > 0.0)) {
        return *this;
    }
    // Half the amount goes to each end: 2 on a length of 10 gives 0.1, which moves both ends by 1.
    // A negative amount shortens.
    const double part = amount / 2.0 / length;
    const double x = (m_end.GetX() - m_start.GetX()) * part;
    const double y = (m_end.GetY() - m_start.GetY()) * part;
    if (Is2D()) {
        return {{m_start.GetX() - x, m_start.GetY() - y}, {m_end.GetX() + x, m_end.GetY() + y}};
    }
    const double z = (m_end.GetZ() - m_start.GetZ()) * part;
    return {{m_start.GetX() - x, m_start.GetY() - y, m_start.GetZ() - z},
            {m_end.GetX() + x, m_end.GetY() + y, m_end.GetZ() + z}};
}

Point Line::Intersect(const Line& other) const
{
    if (other.IsEmpty() || IsEmpty() || other.Length() < SHORTEST || Length() < SHORTEST) {
        return {};
    }
    // Around their common middle, or grid coordinates of seven digits would cost the micrometres.
    const double middleX = (MidPoint().GetX() + other.MidPoint().GetX()) / 2.0;
    const double middleY = (MidPoint().GetY() + other.MidPoint().GetY()) / 2.0;
    const auto reduce = [&](const Point& point) { return Point(point.GetX() - middleX, point.GetY() - middleY); };
    const Point a = reduce(m_start), b = reduce(m_end), c = reduce(other.m_start), e = reduce(other.m_end);

    const double abX = a.GetX() - b.GetX(), abY = a.GetY() - b.GetY();
    const double ceX = c.GetX() - e.GetX(), ceY = c.GetY() - e.GetY();
    // Zero for parallel lines, also when they lie on each other. A vertical 3D line passes the
    // check of lengths above and is caught here, as it has no extent in plan.
    const double determinant = abX * ceY - ceX * abY;
    if (std::abs(determinant) < NO_AREA) {
        return {};
    }
    const double ab = a.GetX() * b.GetY() - b.GetX() * a.GetY();
    const double ce = c.GetX() * e.GetY() - c.GetY() * e.GetX();
    return {middleX + (ab * ceX - ce * abX) / determinant, middleY + (ab * ceY - ce * abY) / determinant};
}

GMP::RefCountPtrC<GMP::SegmentC> Line::ToGMP() const
{
    GMP::RefCountPtrC<GMP::SegmentC> line(new GMP::LineC(m_start.ToGMP(), m_end.ToGMP()));
    // The caller gets a segment for an empty line too, not a null pointer.
    if (IsEmpty()) {
        line->Clear();
    }
    return line;
}

}  // namespace FWT
