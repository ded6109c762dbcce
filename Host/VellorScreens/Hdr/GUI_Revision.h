#pragma once

#include "API_Export.h"

namespace GUI {

/// Whatever changes what the user sees counts this up; the page asks again when it has changed.
VELLOR_EXPORT void CountRevision();
VELLOR_EXPORT unsigned GetRevision();

}  // namespace GUI
