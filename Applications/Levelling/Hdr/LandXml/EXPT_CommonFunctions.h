#pragma once

#include "SDI_OPTMeasData.h"

#include <optional>

namespace EXPT {

/// The sight to the reflector itself, from one whose angles and distance lead to the point beside it that the offsets
/// describe. Nothing when a value is missing or no reflector can have stood there.
std::optional<SDI::OPTMeasDataC> ReduceOffsetObservation(const SDI::OPTMeasDataC& observation);

}  // namespace EXPT
