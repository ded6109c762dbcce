#pragma once

#include "API_Export.h"
#include "GMP_Point3D.h"
#include "RCL_Chainage.h"
#include "RCL_Double.h"

#include <limits>
#include <memory>
#include <vector>

namespace ODM {
class DbRoadSuperElevationC;
}

namespace RCL {

class LayerC;

/// What a point is to a road or tunnel. What the state rules out is undefined.
struct DesignCheckResultT {
    enum StateT {
        DC_Done,
        DC_NoPosition,    ///< the point has no coordinates
        DC_NoCentreline,  ///< or one without length
        DC_BeforeStart,
        DC_InGap,
        DC_BeyondEnd,
        DC_NoDesign,  ///< where the layer's lines end, or before the tunnel's first profile
        DC_NoHeight,  ///< of the point or of the centreline
    };

    StateT m_state = DC_NoPosition;
    ChainageC m_chainage;
    DoubleC m_distance;           ///< along the centreline from its start, in plan
    DoubleC m_offset;             ///< from the centreline, positive to the right of travel
    DoubleC m_aboveCentreline;    ///< height of the point minus that of the centreline
    DoubleC m_deviation;          ///< from the design; positive above a road and outside a tunnel
    GMP::Point3DC m_designPoint;  ///< the place of the design from which the deviation is measured
};

struct DesignCheckSettingsT {
    /// Measures at right angles to a road's surface, not up and down. The profiles of a tunnel stand at right angles to
    /// its inclined axis, not upright.
    bool m_bPerpendicular = false;
    /// Lines of a road that are further from the centreline don't count.
    double m_dCorridor = std::numeric_limits<double>::infinity();
    /// The profiles of a tunnel turn with them.
    std::vector<const ODM::DbRoadSuperElevationC*> m_superElevations = {};
};

/// Compares points with a layer: a road's surface, which goes on beyond its outermost lines, or a tunnel when the layer
/// holds profiles. A snapshot of the layer that many threads can ask at the same time; it is made and destroyed on the
/// GUI thread.
class VELLOR_EXPORT DesignCheckC {
public:
    explicit DesignCheckC(const LayerC& layer, const DesignCheckSettingsT& settings = {});
    ~DesignCheckC();
    DesignCheckC(const DesignCheckC&) = delete;
    DesignCheckC& operator=(const DesignCheckC&) = delete;

    DesignCheckResultT Check(const GMP::Point3DC& point) const;

private:
    class ImplC;
    std::unique_ptr<ImplC> m_pImpl;
};

}  // namespace RCL
