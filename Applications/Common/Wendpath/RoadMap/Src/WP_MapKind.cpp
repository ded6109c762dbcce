/*
 * Numbers the map by job mode and screen: each of three modes has a block of four, and other modes
 * give 0.
 */
#include "WP_MapKind.h"

#include "WP_ConfigContainer.h"

namespace WP {

int GetMapKind(bool amongStakePages)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    // From 0 to 3: a rail job with check setout active among the stake pages gives 10 + 3 = 13.
    const int use = (configs.IsCheckSetoutActive() ? 2 : 0) + (amongStakePages ? 1 : 0);
    switch (configs.GetActiveJobMode()) {
        case ABL::AppSystemInfoC::JM_RoadJob:
            return 6 + use;
        case ABL::AppSystemInfoC::JM_RailJob:
            return 10 + use;
        case ABL::AppSystemInfoC::JM_TunnelJob:
            return 14 + use;
        default:
            return 0;
    }
}

}  // namespace WP
