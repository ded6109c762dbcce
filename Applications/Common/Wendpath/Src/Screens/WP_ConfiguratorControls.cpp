/*
 * Lists the control ids of each settings page in the order in which the page adds them. The first
 * and last id also bound the page's group, so moving them changes the group. Conditions are
 * evaluated once, at construction.
 */
#include "WP_ConfiguratorControls.h"

#include "WP_ConfigContainer.h"
#include "WP_RoadConfigModel.h"
#include "WP_SetoutType.h"

namespace WP {

using C = RoadConfigModelC;

RoadConfigGeneralControlsC::RoadConfigGeneralControlsC()
{
    m_controls = {C::MI_ShowPointIdInOffsets};
    // The stake chainage is offered for stake types alone.
    if (IsStakeType(ConfigContainerC::Instance()->GetActiveSetoutType())) {
        m_controls.push_back(C::MI_ShowStakeChainageInOffsets);
    }
}

RoadConfigGraphicsControlsC::RoadConfigGraphicsControlsC()
{
    // The orientation item is asked for here because the factory has separate lists for OPT and
    // GPS.
    m_controls = {
        C::GetOrientationItem(),         C::MI_strDesignPoint, C::MI_strOrientatePoint,   C::MI_nStakeModeType,
        C::MI_bBullsEyeNearestHalfMeter, C::MI_bBeepFaster,    C::MI_nBeepFasterDistType, C::MI_dBeepStartDistance};
}

RoadConfigQualityControlsC::RoadConfigQualityControlsC()
{
    m_controls = {C::MI_bQualityCheck,  C::MI_nQualityCheckType, C::MI_dChainageLimit, C::MI_dOffsetLimit,
                  C::MI_dPositionLimit, C::MI_dHeightLimitDown,  C::MI_dHeightLimitUp};
}

RoadConfigHeightsControlsC::RoadConfigHeightsControlsC()
{
    m_controls = {C::MI_bUseManualHeight};
}

RoadConfigDesignControlsC::RoadConfigDesignControlsC(unsigned options)
{
    // Tested as a bit: options 1 and 3 add the two chord controls, 0 and 2 do not.
    constexpr unsigned chords = 1;
    m_controls = {C::MI_dWorkingCorridor,  C::MI_bShowTangentPoint, C::MI_nTangentType,      C::MI_nSlopeSignsType,
                  C::MI_nExtendSlopesType, C::MI_bExtendLine,       C::MI_bApplyScaleFactor, C::MI_dScaleFactor};
    if ((options & chords) != 0) {
        m_controls.insert(m_controls.end(), {C::MI_bCalcChainAlongChord, C::MI_dChainCalcChordLength});
    }
    // Stays last so that the explaining text, which DesignPageDialogC adds afterwards, follows it
    // directly.
    m_controls.push_back(C::MI_bForceInitialIntersection);
}

RoadConfigOptControlsC::RoadConfigOptControlsC()
{
    m_controls = {C::MI_bUpdateOnlyIsDistance, C::MI_nAutoPositionType, C::MI_dAutoPositLimit,
                  C::MI_dAutoPositHgtLimit,    C::MI_nAutoPositLayerOn, C::MI_nAutoPositIterationsMax};
}

}  // namespace WP
