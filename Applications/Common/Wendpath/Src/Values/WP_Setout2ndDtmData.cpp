/*
 * Declares the items of the second DTM; its id is RS_Singly, so Init() keeps it and InitValue()
 * sets it back to 0.
 */
#include "WP_Setout2ndDtmData.h"

namespace WP {

Setout2ndDtmDataC::Setout2ndDtmDataC()
    : SetoutItemsC(SDT_2ndDtm, {{MVI_Nam2ndDtm, MVI_Nam2ndDtm, StringC()},
                                {MVI_Hgt2ndDtm, MVI_ActRatFlw2ndDtm, RCL::DoubleC()},
                                {MVI_2ndDtmId, MVI_2ndDtmId, 0, RS_Singly}})
{
}

}  // namespace WP
