#pragma once

namespace WP {

/// When a rotating instrument counts as positioned. Metres on the grid.
struct PositioningInfoT {
    int m_iType = 0;  ///< an AutoPositionT
    double m_dPositTol = 0.005;
    double m_dHeightTol = 0.002;
    double m_dChainageTol = 0.005;
    double m_dOffsetTol = 0.005;
    int m_iLaser = 1;          ///< a LaserT
    int m_iIterationsMax = 4;  ///< a MaxIterationsT
};

PositioningInfoT GetPositioningInfo();

}  // namespace WP
