#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace OS {

/// Encrypts a text for this user on this controller. Empty stays empty.
VELLOR_EXPORT StringC Protect(const StringC& text);

/// What cannot be restored (another controller, a changed text) reads as empty.
VELLOR_EXPORT StringC Unprotect(const StringC& text);

}  // namespace OS
