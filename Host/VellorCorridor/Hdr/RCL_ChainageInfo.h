#pragma once

#include "RCL_Chainage.h"
#include "RCL_Double.h"

namespace RCL {

/// Chainages of a line, with its shift. On a profile of a tunnel the start is where the profile applies.
struct ChainageInfoC {
    ChainageC start;
    ChainageC end;
    DoubleC minimum;
    DoubleC maximum;
};

}  // namespace RCL
