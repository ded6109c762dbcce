/*
 * Holds the values of the point relative to the centreline, with starting values that the rest of
 * the model relies on. Two items are not kept in the table but fetched at each read: the
 * horizontal working corridor and the name of the selected middle line.
 */
#include "WP_SetoutCentrelineData.h"

#include "RCL_ExtStatus.h"
#include "WP_TaskNames.h"
#include "WP_WorkingCorridor.h"

namespace WP {

// The increment starts at 0.0, and the run of undefined numbers therefore begins one id after it.
// The element type starts as a gap, for which no type or radius is stored with a point.
SetoutCentrelineDataC::SetoutCentrelineDataC()
    : SetoutItemsC(SDT_Centreline, {{MVI_DefSta, MVI_DefSta, RCL::ChainageC()},
                                    {MVI_Sta47, MVI_ActSta, RCL::ChainageC()},
                                    {MVI_DefStaInc, MVI_DefStaInc, RCL::DoubleC(0.0)},
                                    {MVI_DefStaInc + 1, MVI_ActRatXslCtl, RCL::DoubleC()},
                                    {MVI_ActTypCtl, MVI_ActTypCtl, int(RCL::ET_Gap)},
                                    {MVI_ActPrjPntCtl, MVI_BasPnt, GMP::Point3DC()},
                                    {MVI_ActOffLineCtl, MVI_ActOffLineCtl, GMP::LineC()},
                                    {MVI_ActSqrVosPntCtl, MVI_DefDirOff, RCL::DoubleC()},
                                    {MVI_DefPntCtl, MVI_DefPntCtl, GMP::Point3DC()},
                                    {MVI_ActVosPntCtlCF, MVI_ActVosPntCtlCF, RCL::DoubleC()},
                                    {MVI_DefTngCtl, MVI_DefTngCtl, RCL::DoubleC()}})
{
}

bool SetoutCentrelineDataC::GetDouble(int id, RCL::DoubleC& value) const
{
    if (id != MVI_HzWrkCor) {
        return SetoutItemsC::GetDouble(id, value);
    }
    value = GetHzWorkingCorridor();
    return true;
}

// Where no middle line is found the result is false, and the model goes on to ask the next block.
bool SetoutCentrelineDataC::GetStr(int id, StringC& value) const
{
    return id == MVI_StlNamRef ? GetSelectedLineName(ObjectWizardModelC::LINE_Mid, value)
                               : SetoutItemsC::GetStr(id, value);
}

}  // namespace WP
