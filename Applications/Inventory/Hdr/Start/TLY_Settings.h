#pragma once

#include "API_Export.h"

namespace CPI {
class ArchiveC;
}

namespace TLY {

class InventoryModelC;

// The user's choices, as each inventory application keeps them between its runs; it may store its own behind them.

VELLOR_EXPORT void ReadSettings(CPI::ArchiveC& archive, InventoryModelC& model);  ///< what is missing stays as it is
VELLOR_EXPORT void WriteSettings(CPI::ArchiveC& archive, const InventoryModelC& model);

}  // namespace TLY
