#pragma once

#include "API_Export.h"

namespace SDI {
class PositionC;
}

/// Both take a grid position and convert it with the active coordinate system: 0, or 17, and the angle stays, when
/// that fails.
namespace MAT {

/// Direction of the sun now, from true north, [0, 2π).
VELLOR_EXPORT int SunAzimuth(const SDI::PositionC& position, double& azimuth);

/// Azimuth of grid north: grid bearing = azimuth − convergence.
VELLOR_EXPORT int MeridianConvergence(const SDI::PositionC& position, double& angle);

}  // namespace MAT
