#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace API {

/// Always true: the tables work before main runs and while libraries unload.
VELLOR_EXPORT bool IsTextServiceAvailable();

/// The token names of an application, `last` included; they are copied. An application without registered names has
/// the numbers that its text file holds.
VELLOR_EXPORT void RegisterTexts(int applicationId, int first, int last, const StringC* names);
VELLOR_EXPORT void WithdrawTexts(int applicationId);

}  // namespace API
