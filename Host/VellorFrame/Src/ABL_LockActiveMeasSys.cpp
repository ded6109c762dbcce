/*
 * Locks the sensor on activation and frees it on deactivation or destruction; m_bLocked makes
 * repeated calls harmless and keeps the calls paired.
 */
#include "ABL_LockActiveMeasSys.h"

#include "ABL_SystemState.h"

namespace ABL {

LockActiveMeasSysC::~LockActiveMeasSysC()
{
    OnDeactivate();
}

void LockActiveMeasSysC::OnActivate()
{
    if (!m_bLocked) {
        m_bLocked = true;
        ABL_SystemState()->LockSensor(true);
    }
}

void LockActiveMeasSysC::OnDeactivate()
{
    if (m_bLocked) {
        m_bLocked = false;
        ABL_SystemState()->LockSensor(false);
    }
}

}  // namespace ABL
