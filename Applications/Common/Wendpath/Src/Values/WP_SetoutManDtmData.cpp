/*
 * Declares the items of the manual DTM; its id outlives Init() and goes back to 0 through
 * InitValue().
 */
#include "WP_SetoutManDtmData.h"

namespace WP {

SetoutManDtmDataC::SetoutManDtmDataC()
    : SetoutItemsC(SDT_ManDtm, {{MVI_NamDtm, MVI_NamDtm, StringC()},
                                {MVI_HgtDtm, MVI_ActRatFlwManDtm, RCL::DoubleC()},
                                {MVI_DtmId, MVI_DtmId, 0, RS_Singly}})
{
}

}  // namespace WP
