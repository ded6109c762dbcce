#pragma once

#include "API_Export.h"

namespace GUI {

/// The user reads lengths in feet and inches.
VELLOR_EXPORT bool UsesInches();

}  // namespace GUI
