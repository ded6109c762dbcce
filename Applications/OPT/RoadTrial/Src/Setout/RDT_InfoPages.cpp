/*
 * Sets up which values the stake and check screens can show, which of them they show by default,
 * and which tools the stake menu offers. Each page that lists its own items adds them first, then
 * assigns the default lines by position, and loads the mask at the end. The Make functions create
 * a new object at each call and leave it to the caller.
 */
#include "RDT_InfoPages.h"

#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "WP_CheckLayerInfoPageConfig.h"
#include "WP_ExtraMenuExecTester.h"
#include "WP_InfoPageConfig.h"
#include "WP_MenuConfig.h"
#include "WP_SetoutItem.h"
#include "WP_SetoutType.h"

namespace RDT {

namespace {

class StakeInfoPageC : public WP::InfoPageConfigC {
public:
    // All setout types get the common items. Stringlines and slopes add those of their reference
    // line or hinge, and any other type stays with the common ones.
    StakeInfoPageC(int setoutType, int nameToken) : InfoPageConfigC(setoutType, nameToken)
    {
        using namespace WP;
        AddStakeOutInfoMaskItems();
        for (const int item : {MVI_ActSta, MVI_DelSta, MVI_ActHosPntCtl, MVI_DelHosPntStk, MVI_DelVosPntStk,
                               MVI_ActHgtCtl, MVI_ActTngCtl, MVI_ActRadCtl, MVI_ActTypCtl, MVI_ActEst, MVI_ActNor,
                               MVI_ActHgt, MVI_DesHgt, MVI_3DCoordQuality}) {
            VERIFY(AddInfoMaskItem(item));
        }
        if (setoutType == SO_StakeStringline) {
            for (const int item : {MVI_StlNamRef, MVI_StlActHosPntRef, MVI_StlActVosPntRef, MVI_ActDirPntDefTng}) {
                VERIFY(AddInfoMaskItem(item));
            }
        } else if (setoutType == SO_StakeSlope) {
            for (const int item :
                 {MVI_NamHng, MVI_ActHosPntHng, MVI_ActVosPntHng, MVI_ActRatSlp, MVI_ActHosPntSlp, MVI_ActVosPntSlp}) {
                VERIFY(AddInfoMaskItem(item));
            }
        }
        // The separator has to be among the items too, as the default lines below use it.
        VERIFY(AddInfoMaskItem(ABL::SMC_TYP_Separator, 0));
        VERIFY(AddInfoMaskItem(ABL::SMC_TYP_UnusedLine, 0));

        // Positions count from 0: the separator is at 3 and the coordinate quality at 7. An item
        // put in between moves all that follow.
        unsigned short line = 0;
        for (const int item :
             {int{MVI_StkOutGoInOut}, int{MVI_StkOutGoLftRgt}, int{MVI_DelVosPntStk}, int{ABL::SMC_TYP_Separator},
              int{MVI_ActSta}, int{MVI_ActHosPntCtl}, int{MVI_DesHgt}, int{MVI_3DCoordQuality}}) {
            VERIFY(SetDfltInfoLineId(line++, item));
        }
        // Comes after the items and the defaults, so that both are complete when the mask is
        // loaded.
        LoadInfoMask();
    }
};

/// Which chainage is meant the measured point tells, so there is no way to it.
class CheckLineInfoPageC : public WP::InfoPageConfigC {
public:
    // The deviations from the line take the upper places here, where the stake page shows the way
    // to the point.
    CheckLineInfoPageC() : InfoPageConfigC(WP::SO_CheckStringline, WP::L_WP_LIST_INFO_CHECK_CHO_TOK)
    {
        using namespace WP;
        for (const int item :
             {MVI_StlNamRef, MVI_ActSta, MVI_StlActHosPntRef, MVI_StlActVosPntRef, MVI_DelHosPntStk, MVI_DelVosPntStk,
              MVI_ActHosPntCtl, MVI_ActVosPntCtl, MVI_ActHgtCtl, MVI_ActTngCtl, MVI_ActRadCtl, MVI_ActTypCtl,
              MVI_ActEst, MVI_ActNor, MVI_ActHgt, MVI_DesHgt, MVI_3DCoordQuality}) {
            VERIFY(AddInfoMaskItem(item));
        }
        VERIFY(AddInfoMaskItem(ABL::SMC_TYP_Separator, 0));
        VERIFY(AddInfoMaskItem(ABL::SMC_TYP_UnusedLine, 0));

        // The same eight positions as on the stake page, again with the separator at 3, so the
        // lower block begins at 4 on both.
        unsigned short line = 0;
        for (const int item :
             {int{MVI_ActSta}, int{MVI_StlActHosPntRef}, int{MVI_StlActVosPntRef}, int{MVI_DelVosPntStk},
              int{ABL::SMC_TYP_Separator}, int{MVI_ActHosPntCtl}, int{MVI_DesHgt}, int{MVI_3DCoordQuality}}) {
            VERIFY(SetDfltInfoLineId(line++, item));
        }
        LoadInfoMask();
    }
};

/// Where a terrain takes the place of the design, the height over the layer isn't what is checked.
class CheckLayerInfoPageC : public WP::CheckLayerInfoPageConfigC {
public:
    CheckLayerInfoPageC()
    {
        constexpr unsigned short firstUnused = 3;
        // Counted from 0 this is the fourth line. The three before it stay as the base class has
        // them.
        VERIFY(SetDfltInfoLineId(firstUnused, WP::MVI_DelVosPntStk));
        LoadInfoMask();
    }
};

class StakeMenuC : public WP::MenuConfigC {
public:
    // Staking an individual point is offered for stringlines alone, the current chainage for each
    // type. Both ids need a factory in the command registry and a handler on the stake screen to
    // be of use.
    explicit StakeMenuC(int setoutType)
    {
        if (setoutType == WP::SO_StakeStringline) {
            Add(WP::EXC_StakePoint);
        }
        Add(WP::EXC_ApplyCurrentChainage);
    }

private:
    void Add(int command)
    {
        // Just the command id is set; the rest of the item keeps its defaults.
        WP::MenuItemT item;
        item.m_iCommandId = command;
        AddItem(item);
    }
};

}  // namespace

// The type decides which items are added, so it must be the one of the setout method that gets the
// page.
WP::InfoPageConfigC* MakeStakeInfoPage(int setoutType, int nameToken)
{
    return new StakeInfoPageC(setoutType, nameToken);
}

WP::InfoPageConfigC* MakeCheckLineInfoPage()
{
    return new CheckLineInfoPageC;
}

WP::InfoPageConfigC* MakeCheckLayerInfoPage()
{
    return new CheckLayerInfoPageC;
}

WP::MenuConfigC* MakeStakeMenu(int setoutType)
{
    return new StakeMenuC(setoutType);
}

}  // namespace RDT
