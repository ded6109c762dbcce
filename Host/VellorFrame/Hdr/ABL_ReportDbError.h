#pragma once

#include "API_Export.h"

namespace ODM {
class DbErrorC;
}

namespace ABL {

/// Logs the error and shows its text unless kind is 0. Waits for no answer, because unattended stations report too.
VELLOR_EXPORT void ReportDbError(const ODM::DbErrorC& error, int kind = 1, int number = 7777);

}  // namespace ABL
