#pragma once

#include "PCC_Point.h"

namespace PCC {

/// A straight axis from a start, with direction and length.
struct ExtrudableI {
    struct FootT {
        double m_dRadius;  ///< from the axis to the point
        Point m_foot;
        double m_dAlong;  ///< from the start to the foot; not limited to the length
    };

    Point m_origin{NOT_SET, NOT_SET, NOT_SET};
    Point m_direction{NOT_SET, NOT_SET, NOT_SET};  ///< from start to end until ComputeLength, then of length 1
    double m_length = NOT_SET;

    /// Once, after start and direction were set; false for an axis without length.
    bool ComputeLength();
    bool IsValid() const;

    FootT ProjectPoint(const Point& point) const;
    Point GetPointAt(double along) const { return m_origin.MoveAlong(m_direction, along); }
    Point GetEndPoint() const { return GetPointAt(m_length); }
    /// Before the start or behind the end.
    bool IsOutside(const Point& point) const;
    /// Whether a plane stands across the axis, whichever way it faces.
    bool IsSquareTo(const Point& normal) const;
};

}  // namespace PCC
