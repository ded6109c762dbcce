#pragma once

#include "API_Export.h"
#include "GMP_Point3D.h"
#include "RCL_Chainage.h"
#include "RCL_Double.h"

#include <functional>
#include <memory>
#include <vector>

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
        DC_NoDesign,  ///< beside the layer, where its lines end, or before the tunnel's first profile
        DC_NoHeight,  ///< of the point or of the centreline
    };

    StateT m_state = DC_NoPosition;
    ChainageC m_chainage;
    DoubleC m_distance;         ///< along the centreline from its start, in plan
    DoubleC m_offset;           ///< from the centreline, positive to the right of travel
    DoubleC m_aboveCentreline;  ///< height of the point minus that of the centreline
    DoubleC m_designHeight;     ///< of the layer under or over the point
    DoubleC m_cut;              ///< height above the layer: what is too much; negative = fill
    DoubleC m_overbreak;        ///< distance from the tunnel's outline, positive outside; negative = underbreak
};

/// Compares points with a layer: a road's surface, or a tunnel when the layer holds profiles. A snapshot of the layer
/// that many threads can ask at the same time; it is made and destroyed on the GUI thread.
class VELLOR_EXPORT DesignCheckC {
public:
    /// How a tunnel's profiles stand on an inclined axis.
    enum ProfilePlaneT { PP_Vertical = 0, PP_Perpendicular = 1 };

    explicit DesignCheckC(const LayerC& layer, ProfilePlaneT plane = PP_Vertical);
    ~DesignCheckC();
    DesignCheckC(const DesignCheckC&) = delete;
    DesignCheckC& operator=(const DesignCheckC&) = delete;

    DesignCheckResultT Check(const GMP::Point3DC& point) const;

    /// Gets the share that is done, in the calling thread; false stops.
    using ProgressT = std::function<bool(double share)>;
    /// A whole cloud on all cores. False when stopped; what was not reached then is DC_NoPosition.
    bool Check(const std::vector<GMP::Point3DC>& points, std::vector<DesignCheckResultT>& results,
               const ProgressT& progress = {}) const;

private:
    class ImplC;
    std::unique_ptr<ImplC> m_pImpl;
};

}  // namespace RCL
