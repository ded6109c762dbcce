#pragma once

#include "ABL_AppSystemInfo.h"
#include "ABL_Business.h"
#include "GMP_Polycurve.h"
#include "RCL_Chainage.h"
#include "RCL_Layer.h"
#include "WP_RoadBusinessConfig.h"

#include <memory>

namespace WP {
class SetoutModelC;
}

namespace WPT {

/// Compares points with a tunnel, without any screen: business object 5001. One at a time, because the road library has
/// one set of models.
class TunnelBusinessC : public ABL::BusinessI {
public:
    TunnelBusinessC();
    ~TunnelBusinessC() override;
    TunnelBusinessC(const TunnelBusinessC&) = delete;
    TunnelBusinessC& operator=(const TunnelBusinessC&) = delete;

    bool SetConfig(const WP::RoadBusinessConfig& config);
    WP::RoadBusinessConfig GetConfig() const;

    /// Of the tunnel job; null when it has no such layer.
    GMP::RefCountPtrC<RCL::LayerC> LoadLayer(unsigned layerId, ABL::AppSystemInfoC::JobModeT);
    /// The values of the point: MVI_ActSta, MVI_ActHosPntCtl, MVI_ActVosPntCtl, MVI_ActProfilePnt and
    /// MVI_ActProfileOffset, which is negative inside.
    const WP::SetoutModelC* CalculateProjection(const GMP::Point3DC& point);
    /// The profile in job coordinates, of the shape that the last projected point met.
    GMP::RefCountPtrC<GMP::PolycurveC> CalculateCrossSection(const RCL::ChainageC& chainage);
    WP::SetoutModelC* GetSetoutModel() const;

private:
    struct DataT;
    std::unique_ptr<DataT> m_Data;
};

}  // namespace WPT
