/*
 * Sets up the info page for checking a layer: which items the user may choose, which lines show by
 * default, and what was stored earlier. The base class does the work, and its calls depend on
 * their order: items, then defaults, then loading.
 */
#include "WP_CheckLayerInfoPageConfig.h"

#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "WP_SetoutItem.h"

namespace WP {

CheckLayerInfoPageConfigC::CheckLayerInfoPageConfigC() : InfoPageConfigC(SO_CheckLayer, L_WP_LIST_INFO_CHECK_LAYER_TOK)
{
    // The order here is the order in the selection list. An item listed twice would be refused and
    // trip the VERIFY.
    for (const int item :
         {MVI_NamTskLay,       MVI_NamLay,          MVI_ActSta,          MVI_ActHosPntLay,    MVI_ActVosPntLay,
          MVI_DelVosPntStk,    MVI_NamStlLft,       MVI_ActHosPntStlLft, MVI_ActVosPntStlLft, MVI_NamStlRht,
          MVI_ActHosPntStlRht, MVI_ActVosPntStlRht, MVI_ActRatSlp,       MVI_ActRatXsl,       MVI_ActSosPnt,
          MVI_ActVosPntCtl,    MVI_ActVosPntCtlCF,  MVI_ActHgtCtl,       MVI_ActRadCtl,       MVI_ActTypCtl,
          MVI_ActHosPntCtl,    MVI_ActTngCtl,       MVI_DelStaNeaHzTng,  MVI_DelStaNeaVtTng,  MVI_ActSqrVosPntCtl,
          MVI_ActVtlLenPntCtl, MVI_ActRatXslCtl,    MVI_ActEst,          MVI_ActNor,          MVI_ActHgt,
          MVI_DesEst,          MVI_DesNor,          MVI_DesHgt,          MVI_3DCoordQuality}) {
        VERIFY(AddInfoMaskItem(item));
    }
    // Application id 0 skips the lookup in the value lines, which only serves items under TEXTS.
    VERIFY(AddInfoMaskItem(ABL::SMC_TYP_Separator, 0));
    VERIFY(AddInfoMaskItem(ABL::SMC_TYP_UnusedLine, 0));

    // The other lines stay unused.
    VERIFY(SetDfltInfoLineId(0, MVI_ActSta));
    // A default is refused unless its item was added above.
    VERIFY(SetDfltInfoLineId(1, MVI_ActHosPntCtl));
    VERIFY(SetDfltInfoLineId(2, MVI_ActVosPntLay));
    // Comes last because it copies the defaults when no valid stored lines are found.
    LoadInfoMask();
}

}  // namespace WP
