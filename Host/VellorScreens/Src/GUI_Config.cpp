/*
 * Hands out the one shared ConfigC and reads the distance decimals afresh from the utility
 * settings.
 */
#include "GUI_Config.h"

#include "UTL_UtilitySettings.h"

namespace GUI {

ConfigC* ConfigC::Instance()
{
    static ConfigC config;
    return &config;
}

int ConfigC::GetDecimalPlacesDistance() const
{
    return UTL::UtilitySettingsC::Get().GetDistanceDecimals();
}

}  // namespace GUI
