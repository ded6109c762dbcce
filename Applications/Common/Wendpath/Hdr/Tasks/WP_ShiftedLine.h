#pragma once

#include "RCL_Chainage.h"
#include "RCL_Double.h"

namespace WP {

/// How far the task moves its line at a chainage, to the right or, with `horizontal` false, up. The range is that of
/// the task, as chainages of the centreline. False, and undefined, where the task has no shift and when it can't be
/// told.
bool CalcShiftedLine(const RCL::ChainageC& chainage, const RCL::ChainageC& begin, const RCL::ChainageC& end,
                     RCL::DoubleC& shift, bool horizontal);

}  // namespace WP
