#pragma once

#include "API_Export.h"

namespace CPI {
class ArchiveC;
}

namespace TLY {

class InventoryModelC;

// The user's choices, as each inventory application keeps them between its runs; it may store its own behind them.

/// False when some are missing; these stay as they are, and the archive has nothing more to read.
VELLOR_EXPORT bool ReadSettings(CPI::ArchiveC& archive, InventoryModelC& model);
VELLOR_EXPORT void WriteSettings(CPI::ArchiveC& archive, const InventoryModelC& model);

}  // namespace TLY
