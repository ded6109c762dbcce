#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <vector>

namespace ABL {
class AppConfigModelC;
}
namespace ODM {
class DbTechnicalPointRefC;
}

namespace FMT {

/// Adds points that were stored together to the log file that an application's settings ask for: as their format file
/// lays them out, else in one line with commas each. Coordinates are those of the job's grid. All or none are written;
/// false with a text for the user, which says that they are safe in the job and why the log misses them. True also when
/// no log is wanted.
VELLOR_EXPORT bool AddToLog(const ABL::AppConfigModelC& settings, const std::vector<ODM::DbTechnicalPointRefC>& points,
                            StringC& error);

}  // namespace FMT
