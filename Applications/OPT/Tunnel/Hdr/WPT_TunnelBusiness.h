#pragma once

#include "ABL_AppSystemInfo.h"
#include "ABL_Business.h"
#include "API_String.h"
#include "GMP_Polycurve.h"
#include "RCL_Chainage.h"
#include "RCL_Layer.h"
#include "WP_RoadBusinessConfig.h"

#include <memory>

namespace WP {
class SetoutModelC;
}

namespace WPT {

/// Compares points with a tunnel, without any screen: business object 5001. Several may live at once, as WP::
/// RoadBusinessC.
class TunnelBusinessC : public ABL::BusinessI {
public:
    TunnelBusinessC();
    ~TunnelBusinessC() override;
    TunnelBusinessC(const TunnelBusinessC&) = delete;
    TunnelBusinessC& operator=(const TunnelBusinessC&) = delete;

    /// Of the road's part the working corridor.
    bool SetConfig(const WP::RoadBusinessConfig& config);
    WP::RoadBusinessConfig GetConfig() const { return m_config; }

    /// Of the tunnel job as it is now; null when it has no such layer. Layers of other tunnel jobs can't be compared
    /// with any more.
    GMP::RefCountPtrC<RCL::LayerC> LoadLayer(unsigned layerId, ABL::AppSystemInfoC::JobModeT);
    /// The values of the point, until the next one: MVI_ActSta, MVI_ActHosPntCtl, MVI_ActVosPntCtl, MVI_ActProfilePnt
    /// and MVI_ActProfileOffset, which is negative inside.
    const WP::SetoutModelC* CalculateProjection(const GMP::Point3DC& point);
    /// The profile in job coordinates, of the shape that the last projected point met. Null without one.
    GMP::RefCountPtrC<GMP::PolycurveC> CalculateCrossSection(const RCL::ChainageC& chainage);
    WP::SetoutModelC* GetSetoutModel() const;

private:
    class LibraryC;

    bool Use();

    std::shared_ptr<LibraryC> m_pLibrary;
    WP::RoadBusinessConfig m_config;
    unsigned m_uLayerId = 0;
    StringC m_strJob;  ///< path of the layer's job; empty without a layer
};

}  // namespace WPT
