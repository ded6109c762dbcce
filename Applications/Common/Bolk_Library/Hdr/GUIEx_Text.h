#pragma once

#include "API_String.h"

namespace GUIEx {

/// "1.5 KiB", with one decimal from 1024 bytes on.
StringC FileSizeToString_IEC(unsigned long long bytes);

/// "2026-05-04T09:08:07.50", without time zone.
StringC DateTimeToString_ISO8601(double dateTime);

// What the user typed in one of the formats of UTL::UtilitySettingsC, as a date-time. What is missing comes from its
// first day, 17 November 1858, 0:00.
double TextToDate(const StringC& text, int dateFormat);
double TextToTime(const StringC& text, int timeFormat);  ///< whole seconds

}  // namespace GUIEx
