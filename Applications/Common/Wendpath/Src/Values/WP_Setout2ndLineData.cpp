/*
 * Holds the items of the second line and lets a switch decide whether its defined offset and
 * height difference count.
 */
#include "WP_Setout2ndLineData.h"

namespace WP {

Setout2ndLineDataC::Setout2ndLineDataC()
    : SetoutItemsC(SDT_2ndLine, {{MVI_Nam2ndLine, MVI_Nam2ndLine, StringC()},
                                 {MVI_ActSta2ndLine, MVI_ActSta2ndLine, RCL::ChainageC()},
                                 {MVI_ActHosPnt2ndLine, MVI_ActVosPnt2ndLine, RCL::DoubleC()},
                                 {MVI_ActPrjPnt2ndLine, MVI_ActPrjPnt2ndLine, GMP::Point3DC()},
                                 {MVI_DefOff2ndLine, MVI_DefHgtDif2ndLine, RCL::DoubleC(0.0)},
                                 {MVI_ApplyDefOff2ndLine, MVI_ApplyDefOff2ndLine, false}})
{
}

// While the switch is off, the defined offset and height difference read as 0.0, but the stored
// numbers stay. With 1.5 stored, a caller gets 0.0, and 1.5 again once the switch is on.
bool Setout2ndLineDataC::GetDouble(int id, RCL::DoubleC& value) const
{
    bool apply = true;
    if (id == MVI_DefOff2ndLine || id == MVI_DefHgtDif2ndLine) {
        GetBool(MVI_ApplyDefOff2ndLine, apply);
    }
    if (!apply) {
        value = 0.0;
        return true;
    }
    return SetoutItemsC::GetDouble(id, value);
}

}  // namespace WP
