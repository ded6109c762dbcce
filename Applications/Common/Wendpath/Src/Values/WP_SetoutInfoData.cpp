/*
 * Declares the run of stake-out directions, numbers that start undefined.
 */
#include "WP_SetoutInfoData.h"

namespace WP {

SetoutInfoDataC::SetoutInfoDataC() : SetoutItemsC(SDT_Info, {{MVI_StkOutGoInOut, MVI_StkOutTurnLftRgt, RCL::DoubleC()}})
{
}

}  // namespace WP
