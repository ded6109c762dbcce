#pragma once

#include "API_Export.h"

#include <functional>

namespace GUI {

/// Whatever changes what the user sees counts this up; the page asks again when it has changed.
VELLOR_EXPORT void CountRevision();
VELLOR_EXPORT unsigned GetRevision();
/// Once, as a request of the server, when the handler that makes the next change has returned.
VELLOR_EXPORT void CallAfterChange(std::function<void()> function);

}  // namespace GUI
