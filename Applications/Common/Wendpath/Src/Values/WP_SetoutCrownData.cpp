/*
 * Holds the values of the crown and answers for the names of its left, middle and right lines from
 * the current selection. The ids for left and right are also answered by SetoutLayerDataC, so in a
 * model with both the block added first wins.
 */
#include "WP_SetoutCrownData.h"

#include "WP_TaskNames.h"

namespace WP {

SetoutCrownDataC::SetoutCrownDataC()
    : SetoutItemsC(SDT_Crown, {{MVI_ActLirPntCrn, MVI_ActLirPntCrn, StringC()},
                               {MVI_ActRatXslCrnLft, MVI_ActWidXslRht, RCL::DoubleC()}})
{
}

bool SetoutCrownDataC::GetStr(int id, StringC& value) const
{
    switch (id) {
        case MVI_NamStlLft:
            return GetSelectedLineName(ObjectWizardModelC::LINE_LftCrown, value);
        case MVI_NamCrnStlMid:
            return GetSelectedLineName(ObjectWizardModelC::LINE_MidCrown, value);
        case MVI_NamStlRht:
            return GetSelectedLineName(ObjectWizardModelC::LINE_RgtCrown, value);
        default:
            return SetoutItemsC::GetStr(id, value);
    }
}

}  // namespace WP
