#pragma once

#include "API_Export.h"
#include "GMP_Point3D.h"
#include "RCL_Chainage.h"
#include "RCL_Double.h"

#include <vector>

namespace ODM {
class DbRoadSuperElevationC;
}

namespace RCL {

class StringlineC;

/// How far a tunnel's profile turns about its origin with the cross fall of the road: positive, and then clockwise,
/// when the right side falls. Between two records by distance along the centreline; before the first and after the
/// last their value holds. False, and both undefined, without records, centreline or a place for the chainage.
VELLOR_EXPORT bool CalcProfileRotation(const ChainageC& chainage, const GMP::RefCountPtrC<StringlineC>& centreline,
                                       const std::vector<const ODM::DbRoadSuperElevationC*>& records, DoubleC& angle,
                                       GMP::Point3DC& pivot);

}  // namespace RCL
