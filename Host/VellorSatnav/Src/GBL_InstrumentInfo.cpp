/*
 * Copies the name and serial number of the connected receiver; both are cleared first, so that a
 * failed Get() leaves nothing of an earlier one.
 */
#include "GBL_InstrumentInfo.h"

#include "SIM_World.h"

namespace GBL {

bool InstrumentInfoC::Get()
{
    const SIM::WorldC& world = SIM::WorldC::Get();
    *this = InstrumentInfoC();
    if (!world.IsConnected(SIM::SE_Gnss)) {
        return false;
    }
    m_strName = StringC(world.GetReceiverName());
    m_strSerialNumber = StringC(world.GetReceiverSerialNumber());
    return true;
}

}  // namespace GBL
