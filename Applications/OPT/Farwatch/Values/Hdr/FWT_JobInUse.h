#pragma once

#include "API_String.h"

namespace FWT {

/// The measurement job with its device: two cards may have jobs of one name. Empty without a job, and while its card is
/// out.
StringC GetJobInUse();

}  // namespace FWT
