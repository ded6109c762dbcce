/*
 * Copies the instrument's description from SIM::WorldC, after a reset, so that a failed call
 * leaves nothing of an earlier instrument behind.
 */
#include "TPI_InstrumentInfo.h"

#include "SIM_World.h"

namespace TPI {

bool InstrumentInfoC::Get()
{
    const SIM::WorldC& world = SIM::WorldC::Get();
    *this = InstrumentInfoC();
    if (!world.IsConnected(SIM::SE_Opt)) {
        return false;
    }
    m_uCapabilities = world.GetCapabilities();
    m_strName = StringC(world.GetName());
    m_strSerialNumber = StringC(world.GetSerialNumber());
    m_bClockDrift = world.HasClockDrift();
    return true;
}

}  // namespace TPI
