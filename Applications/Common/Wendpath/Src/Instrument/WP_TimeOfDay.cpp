/*
 * Gives the time of day in seconds and the time passed between two such values.
 */
#include "WP_TimeOfDay.h"

#include "GMAT_DateTime.h"

#include <cmath>

namespace WP {

double GetLocalTimeInSeconds()
{
    constexpr double hundredthsOfDay = 8640000.0;
    const double now = GMAT::Now();
    // The remainder turns a last instant that rounds up to 24:00 into 0.
    return std::fmod(std::round((now - std::floor(now)) * hundredthsOfDay), hundredthsOfDay) / 100.0;
}

double DelayedForXSeconds(double now, double start)
{
    constexpr double day = 86400.0;
    // A smaller now means midnight has passed: 10 after 86390 gives 20.
    return now < start ? now - start + day : now - start;
}

}  // namespace WP
