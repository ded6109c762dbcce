/*
 * Intersects straight courses and circles in plan and returns the number of solutions as a code,
 * except that IntersectCourses answers 0 for success. Bearings are in radians, clockwise from the
 * y axis, and Move turns a bearing with offsets ahead and to the right into coordinates. The
 * intersections are therefore solved as distances along a bearing and placed by Move, which leaves
 * their height undefined. Outputs that a result code does not cover keep their old values.
 */
#include "MAT_Intersection.h"

#include "GMP_Point3D.h"
#include "MAT_Result.h"

#include <algorithm>
#include <cmath>

namespace MAT {

namespace {

constexpr int PARALLEL = 1;
constexpr int NONE = 1;
// Applies to both sides of exact contact, so circles or courses that just miss each other still
// give one point.
constexpr double TOUCH_TOLERANCE = 1e-4;

/// Place that lies `ahead` of the point and `right` of it, seen along the bearing; without height.
GMP::Point3DC Move(const GMP::Point3DC& from, double bearing, double ahead, double right)
{
    const double s = std::sin(bearing);
    const double c = std::cos(bearing);
    return {from.GetX() + ahead * s + right * c, from.GetY() + ahead * c - right * s, GMP::UNDEFINED};
}

}  // namespace

int IntersectCourses(const GMP::Point3DC& a, double bearingA, double shiftA, const GMP::Point3DC& b, double bearingB,
                     double shiftB, GMP::Point3DC& out)
{
    constexpr double smallestAngle = 1e-9;

    const GMP::Point3DC startA = Move(a, bearingA, 0.0, shiftA);
    const GMP::Point3DC startB = Move(b, bearingB, 0.0, shiftB);
    const double dx = startB.GetX() - startA.GetX();
    const double dy = startB.GetY() - startA.GetY();
    const double sine = std::sin(bearingB - bearingA);
    // A course has no ends, so a negative value, behind the start, is valid too. From (0, 0) with
    // bearing 0 and (10, 5) with bearing π/2 it is 5, which gives the point (0, 5).
    const double ahead = (dy * std::sin(bearingB) - dx * std::cos(bearingB)) / sine;
    // Checked after the division, as a zero sine only yields an infinite or undefined value. The
    // negated comparison also rejects undefined input.
    if (!(std::abs(sine) > smallestAngle) || !std::isfinite(ahead)) {
        return PARALLEL;
    }
    out = Move(startA, bearingA, ahead, 0.0);
    return 0;
}

int IntersectCircles(const GMP::Point3DC& centre1, double radius1, const GMP::Point3DC& centre2, double radius2,
                     GMP::Point3DC& p1, GMP::Point3DC& p2)
{
    const double r1 = std::abs(radius1);
    const double r2 = std::abs(radius2);
    const double dx = centre2.GetX() - centre1.GetX();
    const double dy = centre2.GetY() - centre1.GetY();
    const double distance = std::hypot(dx, dy);
    const double bearing = std::atan2(dx, dy);

    // How far the circles reach into each other: from outside, and the inner one towards the rim of the outer.
    const double outerOverlap = r1 + r2 - distance;
    const double innerOverlap = distance - std::abs(r1 - r2);
    // Circles with the same centre have no bearing between them and end here, even when their
    // radii are equal.
    if (!(distance > 0.0) || !(std::min(outerOverlap, innerOverlap) >= -TOUCH_TOLERANCE)) {
        return NONE;
    }
    if (std::min(outerOverlap, innerOverlap) <= TOUCH_TOLERANCE) {
        const bool isFromOutside = outerOverlap < innerOverlap;
        // Where each rim crosses the line through the centres, measured from centre1; the result
        // is the middle of the two. Radii 5 and 2 at distance 3 touch from inside: 5 and 3 + 2 =
        // 5.
        const double on1 = isFromOutside || r1 > r2 ? r1 : -r1;
        const double on2 = distance + (isFromOutside || r2 > r1 ? -r2 : r2);
        p1 = Move(centre1, bearing, (on1 + on2) / 2.0, 0.0);
        return MAT_OneSolution;
    }
    // Foot of the common chord, seen from centre1. Radii 13 and 15 at distance 14 give (14 - 4) /
    // 2 = 5 ahead and 12 aside; p1 lies to the left, p2 to the right.
    const double ahead = (distance + (r1 - r2) * (r1 + r2) / distance) / 2.0;
    const double aside = std::sqrt(std::max(0.0, (r1 - ahead) * (r1 + ahead)));
    const GMP::Point3DC centre = centre1;  // the results may be the same objects
    p1 = Move(centre, bearing, ahead, -aside);
    p2 = Move(centre, bearing, ahead, aside);
    return MAT_TwoSolutions;
}

int IntersectCourseCircle(const GMP::Point3DC& a, double bearing, double shift, const GMP::Point3DC& centre,
                          double radius, GMP::Point3DC& p1, GMP::Point3DC& p2)
{
    const double r = std::abs(radius);
    const GMP::Point3DC start = Move(a, bearing, 0.0, shift);
    const double dx = centre.GetX() - start.GetX();
    const double dy = centre.GetY() - start.GetY();
    const double ahead = dx * std::sin(bearing) + dy * std::cos(bearing);
    const double aside = std::abs(dx * std::cos(bearing) - dy * std::sin(bearing));

    if (!(aside <= r + TOUCH_TOLERANCE)) {
        return NONE;
    }
    if (aside >= r - TOUCH_TOLERANCE) {
        p1 = Move(start, bearing, ahead, 0.0);
        return MAT_OneSolution;
    }
    // Half the chord. A course north from (0, 0) and a circle of radius 5 around (3, 10) give
    // ahead 10, aside 3 and half 4, so p1 is at y = 6 and p2 at y = 14.
    const double half = std::sqrt((r - aside) * (r + aside));
    p1 = Move(start, bearing, ahead - half, 0.0);
    p2 = Move(start, bearing, ahead + half, 0.0);
    return MAT_TwoSolutions;
}

// Unlike Move, this keeps the height of the base.
GMP::Point3DC PolarPoint(const GMP::Point3DC& base, double bearing, double distance)
{
    return {base.GetX() + distance * std::sin(bearing), base.GetY() + distance * std::cos(bearing), base.GetZ()};
}

}  // namespace MAT
