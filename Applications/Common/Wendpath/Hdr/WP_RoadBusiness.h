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

/// Compares points with a road design, without any screen: business object 5000. Several may live at once: they share
/// the road library's models, and each puts its own layer and settings in before it computes.
class RoadBusinessC : public ABL::BusinessI {
public:
    RoadBusinessC();
    ~RoadBusinessC() override;
    RoadBusinessC(const RoadBusinessC&) = delete;
    RoadBusinessC& operator=(const RoadBusinessC&) = delete;

    bool SetConfig(const RoadBusinessConfig& config);
    RoadBusinessConfig GetConfig() const { return m_config; }

    /// Of the road job as it is now; null when it has no such layer, or one without a centreline, on which no point has
    /// a place. Layers of other road jobs can't be compared with any more.
    GMP::RefCountPtrC<RCL::LayerC> LoadLayer(unsigned layerId, ABL::AppSystemInfoC::JobModeT);
    /// The values of the point, until the next one: MVI_ActSta, MVI_ActHosPntCtl, MVI_ActVosPntLay, MVI_ActSosPnt,
    /// MVI_DesEst and the rest.
    const SetoutModelC* CalculateProjection(const GMP::Point3DC& point);
    /// The layer at the last projected point, in job coordinates.
    GMP::RefCountPtrC<GMP::PolycurveC> CalculateCrossSection(const RCL::ChainageC&) const;

private:
    class LibraryC;

    bool Use();

    std::shared_ptr<LibraryC> m_pLibrary;
    RoadBusinessConfig m_config;
    unsigned m_uLayerId = 0;
    StringC m_strJob;  ///< path of the layer's job; empty without a layer
};

}  // namespace WP
