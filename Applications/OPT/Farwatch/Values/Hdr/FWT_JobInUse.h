#pragma once

#include "API_String.h"

namespace FWT {

/// The measurement job with its device, for two cards may have jobs of one name. The same while its card is out.
StringC GetJobInUse();

}  // namespace FWT
