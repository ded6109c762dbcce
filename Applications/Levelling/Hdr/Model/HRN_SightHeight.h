#pragma once

namespace HRN {

/// Where one face sees the reflector, freed from the curvature of the earth and of the line of sight. Metres.
struct SightHeightT {
    double m_dHeight;      ///< above the tilting axis
    double m_dHzDistance;  ///< at the height of the axis
};

/// @param zenithAngle of either face
/// @param refraction coefficient k, 0 for none
SightHeightT ComputeSightHeight(double zenithAngle, double slopeDistance, double refraction);

}  // namespace HRN
