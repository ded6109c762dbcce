#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace ABL {
class AppConfigModelC;
}
namespace ODM {
class DbTechnicalPointC;
}

namespace FMT {

/// Adds a stored point to the log file that an application's settings ask for: as their format file lays it out, else
/// in one line with commas. Coordinates are those of the job's grid. False, with a sentence for the user, when it could
/// not be written; true also when no log is wanted.
VELLOR_EXPORT bool AddToLog(const ABL::AppConfigModelC& settings, const ODM::DbTechnicalPointC& point, StringC& error);

}  // namespace FMT
