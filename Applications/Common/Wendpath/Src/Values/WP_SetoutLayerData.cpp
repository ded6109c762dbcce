/*
 * Holds the offset and height difference to the layer and takes the names of the layer and of its
 * two lines from the current selection.
 */
#include "WP_SetoutLayerData.h"

#include "WP_TaskNames.h"

namespace WP {

SetoutLayerDataC::SetoutLayerDataC() : SetoutItemsC(SDT_Layer, {{MVI_ActHosPntLay, MVI_ActVosPntLay, RCL::DoubleC()}})
{
}

// Left and right mean the slope lines here, whereas SetoutCrownDataC answers the same ids with the
// crown lines.
bool SetoutLayerDataC::GetStr(int id, StringC& value) const
{
    switch (id) {
        case MVI_NamLay:
            return GetSelectedLayerName(value);
        case MVI_NamStlLft:
            return GetSelectedLineName(ObjectWizardModelC::LINE_LftSlope, value);
        case MVI_NamStlRht:
            return GetSelectedLineName(ObjectWizardModelC::LINE_RgtSlope, value);
        default:
            return SetoutItemsC::GetStr(id, value);
    }
}

}  // namespace WP
