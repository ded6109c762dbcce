#pragma once

#include "UTL_UtilitySettings.h"

/// The user's units for one test; they are those of a new user again afterwards.
class UnitsC {
public:
    explicit UnitsC(int distanceUnit = 0, int angleUnit = 0) { Set(distanceUnit, angleUnit); }
    ~UnitsC()
    {
        Set(0, 0);
        UTL::UtilitySettingsC& settings = UTL::UtilitySettingsC::Get();
        settings.SetFootInchFraction(0);
        settings.SetDateFormat(0);
        settings.SetTimeFormat(0);
    }

    UnitsC(const UnitsC&) = delete;
    UnitsC& operator=(const UnitsC&) = delete;

private:
    static void Set(int distanceUnit, int angleUnit)
    {
        UTL::UtilitySettingsC::Get().SetDistanceUnit(distanceUnit);
        UTL::UtilitySettingsC::Get().SetAngleUnit(angleUnit);
    }
};
