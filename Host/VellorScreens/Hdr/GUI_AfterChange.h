#pragma once

#include "API_Export.h"

#include <functional>

namespace GUI {

/// Once, as a request of the server, when the handler that makes the next change of the screen has returned.
VELLOR_EXPORT void CallAfterChange(std::function<void()> function);

}  // namespace GUI
