#pragma once

#include "API_Export.h"

namespace API {

/// Microseconds since 1970.
using LogClockT = long long (*)();

/// Lines of the log carry its time, so that they fit what was stored at that moment. Null: the computer's.
VELLOR_EXPORT void SetLogClock(LogClockT clock);

}  // namespace API
