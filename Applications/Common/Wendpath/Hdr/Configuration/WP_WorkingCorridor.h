#pragma once

#include "RCL_Double.h"

namespace WP {

/// How far from the centreline points still count; 10 km unless configured.
RCL::DoubleC GetHzWorkingCorridor();

}  // namespace WP
