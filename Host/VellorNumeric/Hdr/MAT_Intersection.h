#pragma once

#include "API_Export.h"

namespace GMP {
class Point3DC;
}

/// Plan geometry with bearings: radians, clockwise from north. Shifts are positive to the right of the bearing.
namespace MAT {

/// Two endless lines. 0, or 1 for parallels.
VELLOR_EXPORT int IntersectCourses(const GMP::Point3DC& a, double bearingA, double shiftA, const GMP::Point3DC& b,
                                   double bearingB, double shiftB, GMP::Point3DC& out);

/// 7 one point (`p1`), 8 two, 1 none. Circles that touch within 0.1 mm have one.
VELLOR_EXPORT int IntersectCircles(const GMP::Point3DC& centre1, double radius1, const GMP::Point3DC& centre2,
                                   double radius2, GMP::Point3DC& p1, GMP::Point3DC& p2);

/// An endless line with a circle; answers as above.
VELLOR_EXPORT int IntersectCourseCircle(const GMP::Point3DC& a, double bearing, double shift,
                                        const GMP::Point3DC& centre, double radius, GMP::Point3DC& p1,
                                        GMP::Point3DC& p2);

/// With the height of the base.
VELLOR_EXPORT GMP::Point3DC PolarPoint(const GMP::Point3DC& base, double bearing, double distance);

}  // namespace MAT
