#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <vector>

namespace TLY {

// Several texts in one, with commas between; U+001F stands for a comma inside one of them.

VELLOR_EXPORT StringC JoinTexts(const std::vector<StringC>& texts);
VELLOR_EXPORT std::vector<StringC> SplitTexts(const StringC& joined);  ///< at least one, be it empty

}  // namespace TLY
