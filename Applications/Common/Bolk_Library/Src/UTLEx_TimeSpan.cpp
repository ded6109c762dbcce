/*
 * Converts whole seconds to fractions of hours or days and back; the way back rounds to the
 * nearest second, as the fractions are seldom exact.
 */
#include "UTLEx_TimeSpan.h"

#include <cmath>

namespace UTLEx {
namespace {
constexpr double SECONDS_PER_HOUR = 3600.0;
constexpr double SECONDS_PER_DAY = 86400.0;
}  // namespace

double SecondsToHours(unsigned seconds) { return seconds / SECONDS_PER_HOUR; }

long HoursToSeconds(double hours) { return std::lround(hours * SECONDS_PER_HOUR); }

double SecondsToDays(unsigned seconds) { return seconds / SECONDS_PER_DAY; }

long DaysToSeconds(double days) { return std::lround(days * SECONDS_PER_DAY); }

}  // namespace UTLEx
