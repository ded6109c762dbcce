/*
 * Converts between plan coordinates and direction with distance. Directions are in radians,
 * anticlockwise from the x axis; RectToPolar measures them, and PolarPoint sets out a point
 * through OffsetPoint, which also knows a sideways distance.
 */
#include "RCL_PolarPoint.h"

#include "GMAT_Constants.h"

#include <cmath>

namespace RCL {

// Either output may be null. Points nearer than the tolerance get direction 0, as rounding would
// decide their angle. Negative angles are turned up by a full circle: a point straight below in y
// gives 3/2 pi instead of -1/2 pi.
double RectToPolar(const GMP::Point3DC& from, const GMP::Point3DC& to, double* direction, double* second,
                   double tolerance)
{
    const double distance = GMP::PlanDistance(from, to);
    if (direction != nullptr) {
        double angle = std::atan2(to.GetY() - from.GetY(), to.GetX() - from.GetX());
        angle = distance < tolerance ? 0.0 : angle;
        *direction = angle < 0.0 ? angle + 2.0 * GMAT::PI : angle;
    }
    if (second != nullptr) {
        *second = distance;
    }
    return distance;
}

GMP::Point3DC PolarPoint(const GMP::Point3DC& base, const DoubleC& direction, const DoubleC& distance,
                         double heightDifference)
{
    GMP::Point3DC point = OffsetPoint(base, direction, distance, 0.0);
    // OffsetPoint hands on the base's height, so the difference is put on afterwards.
    point.SetZ(base.GetZ() + heightDifference);
    return point;
}

// Across is positive to the right: with direction 0, along 2 and across 3 the point moves by +2 in
// x and -3 in y.
GMP::Point3DC OffsetPoint(const GMP::Point3DC& base, const DoubleC& direction, const DoubleC& along,
                          const DoubleC& across)
{
    const double cosine = std::cos(direction.GetDbl());
    const double sine = std::sin(direction.GetDbl());
    return {base.GetX() + along.GetDbl() * cosine + across.GetDbl() * sine,
            base.GetY() + along.GetDbl() * sine - across.GetDbl() * cosine, base.GetZ()};
}

}  // namespace RCL
