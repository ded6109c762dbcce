/*
 * Sets up layer staking and layer checking by their information pages; staking also gets a menu of
 * tools, checking none.
 */
#include "RDT_LayerMethods.h"

#include "RDT_InfoPages.h"
#include "WP_SetoutType.h"
#include "WP_Tokens.h"

namespace RDT {

StakeLayerMethodC::StakeLayerMethodC()
{
    SetInfoPageConfig(MakeStakeInfoPage(WP::SO_StakeLayer, WP::L_WP_LIST_INFO_STAKE_LAYER_TOK));
    SetExtraMenuConfig(MakeStakeMenu(WP::SO_StakeLayer));
}

CheckLayerMethodC::CheckLayerMethodC()
{
    SetInfoPageConfig(MakeCheckLayerInfoPage());
}

}  // namespace RDT
