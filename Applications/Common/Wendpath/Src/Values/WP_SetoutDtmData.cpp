/*
 * Holds the height and flow values of a DTM and takes the name of the DTM from the current
 * selection.
 */
#include "WP_SetoutDtmData.h"

#include "WP_TaskNames.h"

namespace WP {

SetoutDtmDataC::SetoutDtmDataC() : SetoutItemsC(SDT_Dtm, {{MVI_ActHgtDtm, MVI_ActRatFlwDtm, RCL::DoubleC()}}) {}

bool SetoutDtmDataC::GetStr(int id, StringC& value) const
{
    return id == MVI_NamSelDtm ? GetSelectedDtmName(value) : SetoutItemsC::GetStr(id, value);
}

}  // namespace WP
