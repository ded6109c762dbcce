#pragma once

#include "FWT_Point.h"
#include "GMP_RefCountPtr.h"
#include "GMP_Segment.h"

#include <vector>

namespace FWT {

/// From start to end. Projections and intersections take it as endless.
class Line {
public:
    Line() = default;
    Line(const Point& start, const Point& end) : m_start(start), m_end(end) {}

    Point GetStart() const { return m_start; }
    Point GetEnd() const { return m_end; }
    void SetStart(const Point& start) { m_start = start; }
    void SetEnd(const Point& end) { m_end = end; }
    void SetEmpty() { m_start.SetEmpty(); }

    bool IsEmpty() const { return m_start.IsEmpty() || m_end.IsEmpty(); }
    bool Is2D() const { return m_start.Is2D() || m_end.Is2D(); }
    bool Is3D() const { return !Is2D(); }

    double Length() const;  ///< in plan when a height is missing
    Point MidPoint() const;
    int PointPosition(const Point& point) const;  ///< 1 right of the line, -1 left, 0 on it
    // The foot of the perpendicular; the start of a line without length.
    Point Project2D(const Point& point) const;
    Point Project3D(const Point& point) const;
    /// Half of the amount at each end. A line without length has no direction and stays as it is.
    Line Enlarge(double amount) const;
    /// In plan. Empty for parallel lines and for those shorter than a micrometre.
    Point Intersect(const Line& other) const;

    GMP::RefCountPtrC<GMP::SegmentC> ToGMP() const;
    std::vector<SDI::CoordinatePointC> ToSDI() const { return {m_start.ToSDI(), m_end.ToSDI()}; }

private:
    Point m_start;
    Point m_end;
};

}  // namespace FWT
