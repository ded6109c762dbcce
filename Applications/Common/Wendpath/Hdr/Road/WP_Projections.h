#pragma once

#include "GMP_RefCountPtr.h"
#include "RCL_Collection.h"
#include "RCL_Double.h"
#include "RCL_Intersect3DResult.h"
#include "RCL_Polyline3DInfo.h"
#include "RCL_Project3DResult.h"

namespace WP {

/// Leaves one of several projections: the nearest to the distance along the line, or without one the nearest to the
/// line, positions on the line before those on extensions. Gives how many are left.
unsigned GetClosestProjection(RCL::CollectionC<GMP::RefCountPtrC<RCL::Polyline3DInfoI>>& polylines,
                              RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>>& results,
                              const RCL::DoubleC* referenceDistance);
/// Crossings as if they were projections. False when there is none.
bool GetProjectResultCollection(const RCL::CollectionC<GMP::RefCountPtrC<RCL::Intersect3DResultC>>& intersections,
                                RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>>& results);

}  // namespace WP
