/*
 * Declares which values the tunnel models hold, as tables handed to SetoutItemsC. Each row gives
 * two ids and an initial value, and that value also sets the type the row is read with. For
 * example, the row with MVI_ActDistAlongProfile and MVI_ActProfileOffset starts as RCL::DoubleC,
 * and the tunnel model reads both with GetDouble. A row for a single item repeats its id.
 */
#include "WPT_TunnelData.h"

namespace WPT {

using namespace WP;

TunnelDataC::TunnelDataC()
    : SetoutItemsC(SDT_Tunnel, {{MVI_DefDistAlongProfile, MVI_DefProfileOffset, RCL::DoubleC()},
                                {MVI_DefTunnelElement, MVI_DefTunnelElement, 0},
                                {MVI_DefPercentAlongElement, MVI_DefPercentAlongElement, RCL::DoubleC()},
                                {MVI_DefProfilePntType, MVI_DefProfilePntType, 0},
                                {MVI_ActDistAlongProfile, MVI_ActProfileOffset, RCL::DoubleC()},
                                {MVI_ActTunnelElement, MVI_ActTunnelElement, 0},
                                {MVI_ActPercentAlongElement, MVI_ActPercentAlongElement, RCL::DoubleC()},
                                {MVI_ActHgtCtlPrp, MVI_ActHgtCtlPrp, RCL::DoubleC()},
                                {MVI_ActProfilePntSec, MVI_ActProfilePntSec, GMP::Point3DC()},
                                {MVI_DefDistFromTop, MVI_ActProfileRot, RCL::DoubleC()},
                                {MVI_JumboSta, MVI_JumboSta, RCL::ChainageC()},
                                {MVI_ActHosRotPntCtl, MVI_ActVosRotPntCtl, RCL::DoubleC()},
                                {MVI_JumboHzAngCorr, MVI_JumboHosPntCtl, RCL::DoubleC()},
                                {MVI_ActProfilePnt, MVI_ActProfilePnt, GMP::Point3DC()},
                                {MVI_ActStaVtl, MVI_ActStaPrp, RCL::ChainageC()},
                                {MVI_DelDistVtl, MVI_DelDistPrp, RCL::DoubleC()}})
{
}

// Holds the two profile names as text, which StoreApplSettings reads with GetStr and leaves out
// when empty.
CheckDataC::CheckDataC() : SetoutItemsC(SDT_ProfileCheck, {{MVI_NamStlProfBack, MVI_NamStlProfAhead, StringC()}}) {}

}  // namespace WPT
