#pragma once

#include "PCC_Point.h"

namespace PCC {

/// By x, then y, then z.
bool PointLess(const Point& a, const Point& b);

/// Clockwise in plan about a centre, beginning straight above it; on one ray the farther point first.
struct ClockwiseAbout {
    Point m_center;

    bool operator()(const Point& a, const Point& b) const;
};

}  // namespace PCC
