/*
 * Keeps the setout values of the cross slope task in SetoutItemsC and works out three texts on
 * request. Two are the names of the selected left and right lines; the third says which side is
 * the reference and is built from the active task and setout model, so both must exist for it.
 */
#include "WP_SetoutXSlopeData.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_SetoutModel.h"
#include "WP_TaskNames.h"
#include "WP_Tokens.h"

namespace WP {

SetoutXSlopeDataC::SetoutXSlopeDataC()
    : SetoutItemsC(SDT_XSlope, {{MVI_ActRatXsl, MVI_ActRatXsl, RCL::DoubleC()},
                                {MVI_XslActHosPntRef, MVI_WidXsl, RCL::DoubleC()},
                                {MVI_Xsl219, MVI_Xsl219, false},
                                {MVI_Xsl220, MVI_Xsl222, 0},
                                {MVI_Xsl223, MVI_ActXslHgtDif, RCL::DoubleC()},
                                {MVI_Xsl255, MVI_Xsl258, RCL::DoubleC()}})
{
}

bool SetoutXSlopeDataC::GetStr(int id, StringC& value) const
{
    switch (id) {
        case MVI_NamStlLft:
            return GetSelectedLineName(ObjectWizardModelC::LINE_LftXSlope, value);
        case MVI_NamStlRht:
            return GetSelectedLineName(ObjectWizardModelC::LINE_RgtXSlope, value);
        case MVI_ActRefXsl:
            break;
        default:
            return SetoutItemsC::GetStr(id, value);
    }
    const ConfigContainerC& container = *ConfigContainerC::Instance();
    const ObjectWizardModelC* task = container.GetActiveObjectWizardModel();
    const SetoutModelC* model = container.GetActiveSetoutModel();
    if (!VERIFY(task != nullptr && model != nullptr)) {
        return false;
    }
    // With MVI_ApplyTogHos on, the model's own side flag decides. Otherwise the task's hinge line
    // does, and anything but RHL_Left counts as right.
    const bool right =
        model->GetBool(MVI_ApplyTogHos) ? model->GetBool(MVI_RefSideRht) : task->GetRefHingeLine() != RHL_Left;
    return value.LoadTxt(TEXTS, right ? P_WP_RIGHT_TOK : P_WP_LEFT_TOK);
}

}  // namespace WP
