#pragma once

#include "API_String.h"

namespace PLS {

/// Time of a receiver event as "2018:07:26:12:05:22.845123270", year to nanosecond.
/// @param week since 6 January 1980 @param ms of the week @param ns below the millisecond
/// @param leapSeconds GPS minus UTC
StringC FormatEventTime(int week, unsigned ms, unsigned ns, int leapSeconds);

/// Its time of day; empty for a text that is too short.
StringC GetTimeOfDay(const StringC& eventTime);

}  // namespace PLS
