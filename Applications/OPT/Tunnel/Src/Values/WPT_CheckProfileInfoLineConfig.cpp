/*
 * Sets up the info page for checking a profile. The constructor first adds the items that can be
 * shown, then gives ten of them a default line, and finally loads the mask. Each item with a
 * default line has been added before, so an item put into the second list also belongs in one of
 * the first two.
 */
#include "WPT_CheckProfileInfoLineConfig.h"

#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "WP_SetoutItem.h"

namespace WPT {

using namespace WP;

CheckProfileInfoLineConfigC::CheckProfileInfoLineConfigC() : InfoPageConfigC(SO_CheckProfile, L_WPT_CHECK_PROFILE_TOK)
{
    for (const int item :
         {MVI_NamTskStl,       MVI_DelHosPntStk,    MVI_DelVosPntStk,   MVI_DelSta,       MVI_ActSta,
          MVI_StlActHosPntRef, MVI_StlActVosPntRef, MVI_StlNamRef,      MVI_ActVosPntCtl, MVI_ActSqrVosPntCtl,
          MVI_ActVtlLenPntCtl, MVI_ActHgtCtl,       MVI_ActRadCtl,      MVI_ActTypCtl,    MVI_ActHosPntCtl,
          MVI_ActTngCtl,       MVI_DelStaNeaHzTng,  MVI_DelStaNeaVtTng, MVI_ActRatXslCtl, MVI_ActDirPntDefPnt,
          MVI_ActDstPntDefPnt, MVI_DefEst,          MVI_DefNor,         MVI_DefHgt,       MVI_ActEst,
          MVI_ActNor,          MVI_ActHgt,          MVI_3DCoordQuality}) {
        VERIFY(AddInfoMaskItem(item));
    }
    // Pairs an item with the text token passed for it, for items that are not added by their id
    // alone.
    struct NamedT {
        int m_iItem;
        int m_iToken;
    };
    for (const NamedT& named : {NamedT{MVI_ActProfileOffset, V_WPT_ACT_PROFILE_OFFSET_TOK},
                                {MVI_ActTunnelElement, V_WPT_ACT_ELEMENT_NUMBER_TOK},
                                {MVI_ActPercentAlongElement, V_WPT_ACT_PERCENT_PROFILE_ELEMENT_TOK},
                                {MVI_ActDistAlongProfile, V_WPT_ACT_DIST_ALONG_PROFILE_TOK},
                                {MVI_ActDistFromTop, V_WPT_DIST_ALONG_PROF_FROM_TOP_TOK},
                                {MVI_ActHosRotPntCtl, V_WPT_ACT_HOS_ROT_PNT_CTL_TOK},
                                {MVI_ActVosRotPntCtl, V_WPT_ACT_VOS_ROT_PNT_CTL_TOK},
                                {MVI_ActStaVtl, P_WPT_CHAINAGE_VERTICAL_TOK},
                                {MVI_ActStaPrp, P_WPT_CHAINAGE_TILTED_TOK}}) {
        VERIFY(AddInfoMaskItem(named.m_iItem, TEXTS, named.m_iToken));
    }
    VERIFY(AddInfoMaskItem(ABL::SMC_TYP_Separator, 0));
    VERIFY(AddInfoMaskItem(ABL::SMC_TYP_UnusedLine, 0));

    // The other lines stay unused.
    unsigned short line = 0;
    for (const int item : {MVI_ActSta, MVI_ActHosPntCtl, MVI_ActVosPntCtl, MVI_ActProfileOffset, MVI_ActTunnelElement,
                           MVI_ActPercentAlongElement, MVI_ActEst, MVI_ActNor, MVI_ActHgt, MVI_ActHgtCtl}) {
        VERIFY(SetDfltInfoLineId(line++, item));
    }
    // Comes last, when the items and their default lines are in place.
    LoadInfoMask();
}

}  // namespace WPT
