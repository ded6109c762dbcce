#pragma once

#include "WP_RoadConfigModel.h"

namespace WPT {

/// The user's settings of tunnels, with those of roads. Metres.
class TunnelConfigModelC : public WP::RoadConfigModelC {
public:
    enum TunnelItemT {
        MI_NotUsed = 42,
        MI_nTunnelProfileType = 43,  ///< a WP::RoadBusinessConfig::TunnelCfg
        MI_dQualityProfileUpperLimit = 44,
        MI_dQualityProfileLowerLimit = 45,
        // Of scans.
        MI_nScanRotationType = 46,
        MI_nScanTightBehaviourType = 47,
        MI_dScanTightTolerance = 48,
        MI_dScanTightIgnore = 49,
        MI_nScanAreaMethodType = 50,
        MI_nJumboGuidanceType = 51,  ///< 0 parallel to the axis, 1 as the drill points
        MI_strAutoPosition = 52,
    };

    TunnelConfigModelC();

    /// Only what tunnels have of their own.
    void Init() override;

protected:
    bool Load(CPI::ConfigSetArchiveC* archive) override;
};

}  // namespace WPT
