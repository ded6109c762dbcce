#include "UTL_UtilitySettings.h"

namespace UTL {

UtilitySettingsC& UtilitySettingsC::Get()
{
    static auto* settings = new UtilitySettingsC;  // screens of static objects detach from it at the very end
    return *settings;
}

}  // namespace UTL
