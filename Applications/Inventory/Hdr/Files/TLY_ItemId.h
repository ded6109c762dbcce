#pragma once

#include "API_String.h"

#include <string>

namespace TLY {

constexpr int TLY_MAX_ITEM_ID_SIZE = 64;

// One rule for job, data files, search and counter: an id in other letters is the same item, which keeps the spelling
// that is there. Only where both spellings are there already, the exact one comes first.

StringC TrimItemId(StringC id);  ///< blanks at both ends don't count

/// The same text for all spellings of an id.
std::wstring FoldItemId(const StringC& id);

/// The order in which people count, for lists: P2 before P10.
bool IsCountedBefore(const StringC& id, const StringC& other);

}  // namespace TLY
