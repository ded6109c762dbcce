#pragma once

#include "GMP_Polycurve.h"
#include "RCL_Chainage.h"
#include "WP_DesignBusiness.h"

namespace WPT {

/// Compares points with a tunnel: business object 5001. Of a point it gives MVI_ActSta, MVI_ActHosPntCtl,
/// MVI_ActVosPntCtl, MVI_ActProfilePnt and MVI_ActProfileOffset, which is negative inside.
class TunnelBusinessC : public WP::DesignBusinessC {
public:
    TunnelBusinessC();

    /// The profile in job coordinates, of the shape that the last projected point met. Null without one.
    GMP::RefCountPtrC<GMP::PolycurveC> CalculateCrossSection(const RCL::ChainageC& chainage);

private:
    void Prepare(WP::RoadConfigModelC& settings, RCL::LayerC& layer) override;
};

}  // namespace WPT
