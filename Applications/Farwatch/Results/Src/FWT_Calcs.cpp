/*
 * Computes coordinate differences between two points and turns them into an alignment's own
 * directions.
 */
#include "FWT_Calcs.h"

#include <cmath>

namespace FWT::Calcs {

Displacements AlignmentDisplacement(const Point& reference, const Point& point, const AlignmentAzimuth& azimuth)
{
    const Point moved = Deltas(reference, point);
    if (!azimuth.IsActive() || GMP::IsNAN(moved.GetX()) || GMP::IsNAN(moved.GetY())) {
        return {};
    }
    const double sine = std::sin(azimuth.GetAzimuth());
    const double cosine = std::cos(azimuth.GetAzimuth());
    // First along the azimuth, then across it: a move of X 3 and Y 4 gives 4 and 3 at azimuth 0,
    // but 3 and -4 at π/2.
    return {moved.GetX() * sine + moved.GetY() * cosine, moved.GetX() * cosine - moved.GetY() * sine};
}

Point Deltas(const Point& from, const Point& to)
{
    return {to.GetX() - from.GetX(), to.GetY() - from.GetY(), to.GetZ() - from.GetZ()};
}

}  // namespace FWT::Calcs
