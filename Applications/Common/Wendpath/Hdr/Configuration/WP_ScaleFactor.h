#pragma once

#include "RCL_Double.h"

namespace WP {

/// Ground distance of a grid distance of 1; 1 unless the road configuration applies a factor.
RCL::DoubleC GetRoadScaleFactor();
RCL::DoubleC GridDistToGround(const RCL::DoubleC& distance);
RCL::DoubleC GroundDistToGrid(const RCL::DoubleC& distance);
RCL::DoubleC GridChainToGround(const RCL::DoubleC& chainage, const RCL::DoubleC& referenceChainage);
RCL::DoubleC GroundChainToGrid(const RCL::DoubleC& chainage, const RCL::DoubleC& referenceChainage);

}  // namespace WP
