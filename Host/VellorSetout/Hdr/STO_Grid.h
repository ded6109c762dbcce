#pragma once

#include "API_Export.h"
#include "SDI_Position.h"

namespace STO {

/// In the job's grid; empty when that can't be.
VELLOR_EXPORT SDI::PositionC ToGrid(SDI::PositionC position);

/// Of two grid positions, clockwise from north; undefined at the same place and without plan coordinates.
VELLOR_EXPORT double GetBearing(const SDI::PositionC& from, const SDI::PositionC& to);

}  // namespace STO
