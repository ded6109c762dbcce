#pragma once

#include "GMP_Point3D.h"
#include "RCL_Chainage.h"
#include "RCL_Double.h"

namespace WPT {

class TunnelLayerC;

/// Turns the points of a profile as the road in the tunnel leans.
class ProfileRotationC {
public:
    ProfileRotationC(const RCL::ChainageC& chainage, const TunnelLayerC& layer);

    /// False, and `rotated` unchanged, when nothing tells how the road leans.
    bool Rotate(const GMP::Point3DC& point, GMP::Point3DC& rotated) const;
    /// Clockwise.
    RCL::DoubleC GetAngle() const { return m_dAngle; }

private:
    RCL::DoubleC m_dAngle;
    GMP::Point3DC m_pivot;
};

}  // namespace WPT
