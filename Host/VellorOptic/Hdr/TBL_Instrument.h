#pragma once

#include "API_Export.h"

namespace TBL {

/// A total station can measure now.
VELLOR_EXPORT bool IsAvailable(int = 0);

/// Instrument connected and ready, setup valid; when asked to, it tells the user itself with a notice that does not
/// wait.
VELLOR_EXPORT bool CheckInstrument(bool tell);

}  // namespace TBL
