#pragma once

#include <nlohmann/json_fwd.hpp>

namespace MAT {
class StakeCalculatorC;
}

namespace GSV {

/// What the guidance panel shows: the valid values by name in metres and radians, and as "panel" its lines, each with
/// its text in the user's units and whether it is a large one and within the tolerance. Empty when the panel is off.
nlohmann::json DescribeGuidance(MAT::StakeCalculatorC& calculator);

}  // namespace GSV
