/*
 * Declares a block of one chainage, a run of numbers that start undefined and a switch that starts
 * as false.
 */
#include "WP_SetoutBoxData.h"

namespace WP {

SetoutBoxDataC::SetoutBoxDataC()
    : SetoutItemsC(SDT_Box, {{MVI_Box237, MVI_Box237, RCL::ChainageC()},
                             {MVI_Box238, MVI_Box244, RCL::DoubleC()},
                             {MVI_Box245, MVI_Box245, false}})
{
}

}  // namespace WP
