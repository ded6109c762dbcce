/*
 * Stores each user switch in a system archive of its own; one that cannot be loaded or read counts
 * as off.
 */
#include "ABL_UserSwitch.h"

#include "CPI_SystemArchive.h"

namespace ABL {

bool UserSwitchC::IsOn(SwitchT id)
{
    CPI::SystemArchiveC archive(0, id);
    bool isOn = false;
    return archive.Load() && archive.Read(isOn) && isOn;
}

bool UserSwitchC::Set(SwitchT id, bool on)
{
    CPI::SystemArchiveC archive(0, id);
    archive.SetVersionNumber(1);
    archive.Write(on);
    return archive.Store();
}

}  // namespace ABL
