/*
 * Turns a stake delta into its plan length, or into undefined unless both coordinate differences
 * are known.
 */
#include "MAT_StakeDelta.h"

#include "GMP_Undefined.h"

#include <cmath>

namespace MAT {

double StakeDeltaC::GetDistance() const
{
    double northing = 0.0;
    double easting = 0.0;
    return GetDeltaNorthing(northing) && GetDeltaEasting(easting) ? std::hypot(northing, easting) : GMP::UNDEFINED;
}

}  // namespace MAT
