/*
 * Gathers the automatic positioning settings of the active road configuration in one structure.
 * Without such a configuration the structure comes back with its initial values.
 */
#include "WP_Positioning.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadConfigModel.h"
#include "WP_ScaleFactor.h"

namespace WP {

PositioningInfoT GetPositioningInfo()
{
    using C = RoadConfigModelC;
    PositioningInfoT info;
    const C* settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (!VERIFY(settings != nullptr)) {
        return info;
    }
    // The items are short while the fields are int, so the value goes through a local; a failed
    // read leaves the field alone.
    const auto readNumber = [settings](int item, int& value) {
        short number = 0;
        if (VERIFY(settings->GetItemVal(item, number))) {
            value = number;
        }
    };
    readNumber(C::MI_nAutoPositionType, info.m_iType);
    VERIFY(settings->GetItemVal(C::MI_dAutoPositLimit, info.m_dPositTol));
    VERIFY(settings->GetItemVal(C::MI_dAutoPositHgtLimit, info.m_dHeightTol));
    VERIFY(settings->GetItemVal(C::MI_dAutoPositChainLimit, info.m_dChainageTol));
    // Limits along and across the line are ground distances and become grid distances here: with a
    // factor of 1.0002, 0.02 turns into about 0.019996. The position and height limits stay
    // unscaled.
    info.m_dChainageTol = GroundDistToGrid(info.m_dChainageTol).GetDbl();
    VERIFY(settings->GetItemVal(C::MI_dAutoPositOffsetLimit, info.m_dOffsetTol));
    info.m_dOffsetTol = GroundDistToGrid(info.m_dOffsetTol).GetDbl();
    readNumber(C::MI_nAutoPositLayerOn, info.m_iLaser);
    readNumber(C::MI_nAutoPositIterationsMax, info.m_iIterationsMax);
    return info;
}

}  // namespace WP
