/*
 * Decides which settings each configuration page offers, in which order, and how they are grouped.
 * Each constructor fills m_controls through AddControl and then, except for the heights list,
 * names groups by their first and last id. Some choices depend on the state at construction: the
 * active setout type, the active sensor or the option bits passed in. A list is therefore fixed
 * once built and doesn't follow later changes of that state.
 */
#include "WP_ConfiguratorControls.h"

#include "WP_ConfigContainer.h"
#include "WP_ConfigControlsFactory.h"
#include "WP_RoadConfigModel.h"
#include "WP_SetoutModel.h"

#include <algorithm>

namespace WP {

using C = RoadConfigModelC;

void ConfiguratorControlsC::AddControl(int id)
{
    // A repeated id is ignored and keeps its first position, so the ends of a group don't move.
    if (std::ranges::find(m_controls, id) == m_controls.end()) {
        m_controls.push_back(id);
    }
}

RoadConfigGeneralControlsC::RoadConfigGeneralControlsC()
{
    constexpr int lastStakeType = 50;
    const int setoutType = ConfigContainerC::Instance()->GetActiveSetoutType();
    // Only types 1 to 50 count as staking. Type 3 gets both settings, while type 501 gets the
    // point id alone.
    const bool stakes = setoutType >= 1 && setoutType <= lastStakeType;
    AddControl(C::MI_ShowPointIdInOffsets);
    if (stakes) {
        AddControl(C::MI_ShowStakeChainageInOffsets);
    }
    // The group must end on an id that was added, so without staking it starts and ends on the
    // same one.
    GroupControls(C::MI_ShowPointIdInOffsets, stakes ? C::MI_ShowStakeChainageInOffsets : C::MI_ShowPointIdInOffsets);
}

RoadConfigGraphicsControlsC::RoadConfigGraphicsControlsC()
{
    const int orientation = IsGpsSensorActive() ? C::MI_nGPSOrientateType : C::MI_nOPTOrientateType;
    // The enumerators are converted to int because orientation is an int and a braced list in a
    // range-for needs one common type.
    for (const int id : {orientation, int{C::MI_strDesignPoint}, int{C::MI_strOrientatePoint},
                         int{C::MI_nStakeModeType}, int{C::MI_bBullsEyeNearestHalfMeter}, int{C::MI_bBeepFaster},
                         int{C::MI_nBeepFasterDistType}, int{C::MI_dBeepStartDistance}}) {
        AddControl(id);
    }
    // The first group starts at whichever orientation id was chosen above, since the other one
    // isn't in the list.
    GroupControls(orientation, C::MI_nStakeModeType);
    GroupControls(C::MI_bBullsEyeNearestHalfMeter, C::MI_dBeepStartDistance);
}

RoadConfigQualityControlsC::RoadConfigQualityControlsC()
{
    for (const int id : {C::MI_bQualityCheck, C::MI_nQualityCheckType, C::MI_dChainageLimit, C::MI_dOffsetLimit,
                         C::MI_dPositionLimit, C::MI_dHeightLimitDown, C::MI_dHeightLimitUp}) {
        AddControl(id);
    }
    GroupControls(C::MI_bQualityCheck, C::MI_dHeightLimitUp);
}

RoadConfigHeightsControlsC::RoadConfigHeightsControlsC()
{
    AddControl(C::MI_bUseManualHeight);
}

RoadConfigDesignControlsC::RoadConfigDesignControlsC(unsigned options)
{
    constexpr unsigned chords = 1;
    for (const int id : {C::MI_dWorkingCorridor, C::MI_bShowTangentPoint, C::MI_nTangentType, C::MI_nSlopeSignsType,
                         C::MI_nExtendSlopesType, C::MI_bExtendLine, C::MI_bApplyScaleFactor, C::MI_dScaleFactor}) {
        AddControl(id);
    }
    // Only the lowest bit is tested: options 1 or 3 add the two chord settings, 0 or 2 leave them
    // out. They lie between the ends of the group below, so that call holds in both cases.
    if ((options & chords) != 0) {
        AddControl(C::MI_bCalcChainAlongChord);
        AddControl(C::MI_dChainCalcChordLength);
    }
    AddControl(C::MI_bForceInitialIntersection);
    AddControl(ConfigControlsFactoryC::INTERSECTION_TEXT);
    GroupControls(C::MI_dWorkingCorridor, C::MI_bForceInitialIntersection);
}

RoadConfigOptControlsC::RoadConfigOptControlsC()
{
    for (const int id : {C::MI_bUpdateOnlyIsDistance, C::MI_nAutoPositionType, C::MI_dAutoPositLimit,
                         C::MI_dAutoPositHgtLimit, C::MI_nAutoPositLayerOn, C::MI_nAutoPositIterationsMax}) {
        AddControl(id);
    }
    GroupControls(C::MI_bUpdateOnlyIsDistance, C::MI_bUpdateOnlyIsDistance);
    GroupControls(C::MI_nAutoPositionType, C::MI_nAutoPositIterationsMax);
}

}  // namespace WP
