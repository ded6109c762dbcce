#pragma once

#include "API_String.h"

#include <vector>

namespace TLY {

// An item as the model passes it on: id and values with commas between, U+001F for a comma inside one of them.

StringC JoinItemData(const StringC& itemId, std::vector<StringC> values);
std::vector<StringC> SplitItemData(const StringC& data);  ///< the values alone

}  // namespace TLY
