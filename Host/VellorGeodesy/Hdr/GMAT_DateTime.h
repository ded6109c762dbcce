#pragma once

#include "API_Export.h"

namespace GMAT {

// A date-time is a modified Julian date in local time: days since 17 November 1858, 0:00. Differences × 86400 are
// seconds.

/// Follows summer time, but for a run of measurements; see OS::ClockC::HoldLocalOffset.
VELLOR_EXPORT double Now();

/// All six are 0 for what lies outside the two ends below. Split and composed again, a time is the same to the
/// microsecond.
VELLOR_EXPORT void SplitDateTime(double dateTime, long& year, long& month, long& day, long& hour, long& minute,
                                 double& second);
/// Takes typed values unchecked: a day that the month lacks means its last one, other values outside their range are
/// brought to the nearest end.
VELLOR_EXPORT double ComposeDateTime(long year, long month, long day, long hour, long minute, double second);
/// Days of the first, time of day of the second.
VELLOR_EXPORT double JoinDateTime(double date, double time);
/// Whole units; all zero or negative when the first lies before the second.
VELLOR_EXPORT void DateTimeDifference(double later, double earlier, long& days, long& hours, long& minutes,
                                      long& seconds);
/// From seconds since 1970, such as file times.
VELLOR_EXPORT double DateTimeFromTimeT(long long seconds);

/// 1 January 100, and the last second of 31 December 9999: open ends of ranges.
constexpr double MinOleDateTimeAsMjd()
{
    return -642416.0;
}
constexpr double MaxOleDateTimeAsMjd()
{
    return 2973483.0 + 86399.0 / 86400.0;
}

}  // namespace GMAT
