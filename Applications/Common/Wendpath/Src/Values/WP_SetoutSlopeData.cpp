/*
 * Keeps the setout values of the slope task. The constructor hands SetoutItemsC a table of value
 * ids with their starting values, and the base class does the storing. Two accessors sit on top of
 * it: reading text fetches the two line names at the time of the call, and writing a number keeps
 * the manual hinge shift defined. Other ids pass straight through to the base class.
 */
#include "WP_SetoutSlopeData.h"

#include "WP_TaskNames.h"

namespace WP {

SetoutSlopeDataC::SetoutSlopeDataC()
    : SetoutItemsC(SDT_Slope, {{MVI_ActHosPntSlp, MVI_Slp157, RCL::DoubleC()},
                               {MVI_Slp158, MVI_Slp158, false},
                               {MVI_Slp159, MVI_ManSlpDir, 0},
                               {MVI_Slp161, MVI_Slp161, true},
                               {MVI_ManSlpCutRatio, MVI_ManSlpCutRatio, RCL::DoubleC(), RS_Never},
                               {MVI_Slp163, MVI_Slp163, true},
                               {MVI_ManSlpFillRatio, MVI_ManSlpFillRatio, RCL::DoubleC(), RS_Never},
                               {MVI_Slp165, MVI_Slp165, false},
                               {MVI_ManSlpHngOff, MVI_ManSlpHngHgtDif, RCL::DoubleC(0.0)},
                               {MVI_ManSlpHngType, MVI_ManSlpHngType, 1},
                               {MVI_Slp170, MVI_Slp170, false},
                               {MVI_Slp171, MVI_Slp171, RCL::DoubleC()},
                               {MVI_ManSlpHngApply, MVI_ManSlpHngApply, false},
                               {MVI_CatPnt, MVI_CatPnt, GMP::Point3DC()},
                               {MVI_NamCatPnt, MVI_NamCatPnt, StringC()},
                               {MVI_CatSta, MVI_CatSta, RCL::ChainageC()},
                               {MVI_CatDelVos, MVI_CatRatSlp, RCL::DoubleC()},
                               {MVI_CatSta2, MVI_CatSta2, RCL::ChainageC()},
                               {MVI_CatDelVos2, MVI_CatDelHos2, RCL::DoubleC()},
                               {MVI_CatSta3, MVI_CatSta3, RCL::ChainageC()},
                               {MVI_CatDelVos3, MVI_CatDelHos3, RCL::DoubleC()}})
{
}

bool SetoutSlopeDataC::GetStr(int id, StringC& value) const
{
    switch (id) {
        case MVI_NamHng:
            return GetSetoutLineName(value);
        case MVI_Nam2nd:
            return GetSecondLineName(value);
        default:
            return SetoutItemsC::GetStr(id, value);
    }
}

bool SetoutSlopeDataC::SetDouble(int id, const RCL::DoubleC& value)
{
    // Clearing one of these fields stores 0.0, the value the constructor gives them too, so an
    // emptied hinge shift means no shift. The test relies on the order of the ids: whatever is
    // inserted between MVI_ManSlpHngOff and MVI_ManSlpHngHgtDif gets the same treatment.
    const bool hinge = id >= MVI_ManSlpHngOff && id <= MVI_ManSlpHngHgtDif;
    return SetoutItemsC::SetDouble(id, hinge && !value.IsValid() ? 0.0 : value);
}

}  // namespace WP
