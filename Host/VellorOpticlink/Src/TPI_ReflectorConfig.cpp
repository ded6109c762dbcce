/*
 * Walks through the REFLECTORS table with an index as its cursor. Get fetches the name of the
 * reflector in use and sets the cursor to the first entry.
 */
#include "TPI_ReflectorConfig.h"

#include "SIM_World.h"
#include "TPI_MeasData.h"
#include "TPI_Reflectors.h"

namespace TPI {

bool ReflectorConfigC::Get()
{
    MeasDataC config;
    if (SIM::WorldC::Get().IsRefused("Reflectors.Get") || !config.Get()) {
        return false;
    }
    m_strCurrent = config.GetReflectorName();
    return First();
}

bool ReflectorConfigC::First()
{
    m_uIndex = 0;
    return true;
}

bool ReflectorConfigC::Next()
{
    // At the last entry the index stays put, so the getters still have a valid row.
    if (m_uIndex + 1 >= std::size(REFLECTORS)) {
        return false;
    }
    ++m_uIndex;
    return true;
}

StringC ReflectorConfigC::GetName() const
{
    return REFLECTORS[m_uIndex].m_szName;
}

int ReflectorConfigC::GetType() const
{
    return REFLECTORS[m_uIndex].m_iType;
}

double ReflectorConfigC::GetConstant() const
{
    return REFLECTORS[m_uIndex].m_dConstant;
}

}  // namespace TPI
