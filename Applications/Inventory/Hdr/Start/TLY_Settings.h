#pragma once

#include "API_Export.h"

#include <functional>
#include <initializer_list>

namespace CPI {
class ArchiveC;
}

namespace TLY {

class InventoryModelC;

// The user's choices, as each inventory application keeps them between its runs; it may store its own behind them,
// and flags for its own part of the export with those for the rest.

/// False when some are missing; these stay as they are, and the archive has nothing more to read.
VELLOR_EXPORT bool ReadSettings(CPI::ArchiveC& archive, InventoryModelC& model,
                                std::initializer_list<bool*> ownExportFlags = {});
VELLOR_EXPORT void WriteSettings(CPI::ArchiveC& archive, const InventoryModelC& model,
                                 std::initializer_list<const bool*> ownExportFlags = {});

// Behind all others: the filter by code ends with its job, or it would thin out the exports of the next.
VELLOR_EXPORT void ReadFilterJob(CPI::ArchiveC& archive, InventoryModelC& model);
VELLOR_EXPORT void WriteFilterJob(CPI::ArchiveC& archive, const InventoryModelC& model);

/// The first screen was left without "Continue": its choices are those that were stored. What was merged from there
/// counts all the same.
/// @param load reads the stored settings into the model
VELLOR_EXPORT void DropChoices(InventoryModelC& model, const std::function<void()>& load);

}  // namespace TLY
