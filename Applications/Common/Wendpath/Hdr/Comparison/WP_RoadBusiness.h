#pragma once

#include "GMP_Polycurve.h"
#include "RCL_Chainage.h"
#include "WP_DesignBusiness.h"

namespace WP {

/// Compares points with a road design: business object 5000. Of a point it gives MVI_ActSta, MVI_ActHosPntCtl,
/// MVI_ActVosPntLay, MVI_ActSosPnt, MVI_DesEst and the rest.
class RoadBusinessC : public DesignBusinessC {
public:
    RoadBusinessC();

    /// The layer at the last projected point, in job coordinates.
    GMP::RefCountPtrC<GMP::PolycurveC> CalculateCrossSection(const RCL::ChainageC&) const;

private:
    void Prepare(RoadConfigModelC& settings, RCL::LayerC& layer) override;
};

}  // namespace WP
