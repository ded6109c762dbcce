#pragma once

#include "API_Export.h"

#include <functional>

namespace OS {

/// Lets this much time pass as fast as the program can live through it: timers run in their order, open messages run
/// into their time-outs, and the clock is ahead by as much from then on, also after a restart.
///
/// Returns at once, the event loop does it; `done` comes from there. While time passes, more is added to its end.
VELLOR_EXPORT void PassTime(long long seconds, std::function<void()> done = {});

/// The clock stands at this moment from now on, and nobody is told. Gives the seconds that were left, for the program
/// that comes after a restart.
VELLOR_EXPORT long long InterruptTime();

/// Until the time of the last call is over.
VELLOR_EXPORT bool IsTimePassing();

}  // namespace OS
