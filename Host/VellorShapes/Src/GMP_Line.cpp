/*
 * Describes a straight element by its two ends alone; direction and feet are computed from them at
 * each call. The constructor accepts ends that coincide, while Create from two points refuses
 * them.
 */
#include "GMP_Line.h"

#include <cmath>

namespace GMP {

LineC::LineC(const Point3DC& from, const Point3DC& to)
{
    // With either end missing the line stays empty as a whole, never half set.
    if (!from.IsEmpty() && !to.IsEmpty()) {
        m_from = from;
        m_to = to;
    }
}

HRESULT LineC::Create(const Point3DC& from, const Point3DC& to)
{
    Clear();
    // The negated comparison also catches an undefined distance. As Clear came first, a failed
    // call leaves the line empty.
    if (!(PlanDistance(from, to) > 0.0)) {
        return E_UNEXPECTED;
    }
    m_from = from;
    m_to = to;
    return S_OK;
}

HRESULT LineC::Create(const Point3DC& from, double direction, double length)
{
    Clear();
    if (from.IsEmpty() || IsNAN(direction) || IsNAN(length)) {
        return E_UNEXPECTED;
    }
    m_from = from;
    // The end takes the height of the start, so the line is level.
    m_to =
        Point3DC(from.GetX() + length * std::cos(direction), from.GetY() + length * std::sin(direction), from.GetZ());
    return S_OK;
}

PlaceT LineC::GetPlace(double along) const
{
    const double direction = std::atan2(m_to.GetY() - m_from.GetY(), m_to.GetX() - m_from.GetX());
    return {m_from.GetX() + along * std::cos(direction), m_from.GetY() + along * std::sin(direction), direction};
}

double LineC::FindFoot(double x, double y) const
{
    const double length = GetLength();
    if (length == 0.0) {
        return x - m_from.GetX();  // it has no direction; GetPlace takes it as running east
    }
    // Projection onto the direction of the line, not limited to its ends. For a line from (0,0) to
    // (3,4) the point (3,0) gives 9 / 5 = 1.8; points behind the start give negative distances.
    return ((x - m_from.GetX()) * (m_to.GetX() - m_from.GetX()) + (y - m_from.GetY()) * (m_to.GetY() - m_from.GetY())) /
           length;
}

}  // namespace GMP
