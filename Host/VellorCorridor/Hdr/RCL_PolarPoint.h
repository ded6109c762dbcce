#pragma once

#include "API_Export.h"
#include "GMP_Point3D.h"
#include "RCL_Double.h"

namespace RCL {

// For points in plan and in the plane of a section. Directions are mathematical; undefined arguments give undefined
// results.

/// Plan distance, also written to `second`. `direction` is that of `to` seen from `from`, 0 when they are nearer than
/// the tolerance. Both pointers may be null.
VELLOR_EXPORT double RectToPolar(const GMP::Point3DC& from, const GMP::Point3DC& to, double* direction, double* second,
                                 double tolerance);
/// A negative distance goes backwards.
VELLOR_EXPORT GMP::Point3DC PolarPoint(const GMP::Point3DC& base, const DoubleC& direction, const DoubleC& distance,
                                       double heightDifference);
/// Moves along the direction and to its right; keeps the height of the base.
VELLOR_EXPORT GMP::Point3DC OffsetPoint(const GMP::Point3DC& base, const DoubleC& direction, const DoubleC& along,
                                        const DoubleC& across);

}  // namespace RCL
