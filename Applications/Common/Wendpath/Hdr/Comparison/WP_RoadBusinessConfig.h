#pragma once

namespace WP {

/// Settings of a comparison with a road or tunnel.
struct RoadBusinessConfig {
    enum ProjectionTypeT { PT_Vertical = 1, PT_Perpendicular = 2 };
    enum TunnelCfg { TP_Vertical = 0, TP_Perpendicular = 1 };

    struct RoadT {
        double WorkingCorridor = 0.0;  ///< metres to both sides of the centreline
        ProjectionTypeT ProjectionType = PT_Vertical;
    };
    struct TunnelT {
        TunnelCfg ProfileDefinition = TP_Vertical;  ///< how the profiles stand
    };

    RoadT Road;
    TunnelT Tunnel;
};

}  // namespace WP
