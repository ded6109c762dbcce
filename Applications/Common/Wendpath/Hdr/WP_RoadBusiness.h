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

/// Compares points with a road design, without any screen: business object 5000. One at a time, because the road
/// library has one set of models.
class RoadBusinessC : public ABL::BusinessI {
public:
    RoadBusinessC();
    ~RoadBusinessC() override;
    RoadBusinessC(const RoadBusinessC&) = delete;
    RoadBusinessC& operator=(const RoadBusinessC&) = delete;

    bool SetConfig(const RoadBusinessConfig& config);
    RoadBusinessConfig GetConfig() const;

    /// Of the road job; null when it has no such layer.
    GMP::RefCountPtrC<RCL::LayerC> LoadLayer(unsigned layerId, ABL::AppSystemInfoC::JobModeT);
    /// The values of the point: MVI_ActSta, MVI_ActHosPntCtl, MVI_ActVosPntLay, MVI_ActSosPnt, MVI_DesEst and the rest.
    const SetoutModelC* CalculateProjection(const GMP::Point3DC& point);
    /// The layer at the last projected point, in job coordinates.
    GMP::RefCountPtrC<GMP::PolycurveC> CalculateCrossSection(const RCL::ChainageC&) const;

private:
    struct DataT;
    std::unique_ptr<DataT> m_Data;
};

}  // namespace WP
