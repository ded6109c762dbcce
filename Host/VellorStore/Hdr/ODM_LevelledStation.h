#pragma once

#include "API_Export.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"

#include <unordered_set>

namespace ODM {

class DbDatabaseC;

/// Levelling stored the point.
/// @param status that of the technical point
inline bool IsLevelled(unsigned status)
{
    return (status & DbTechnicalPointC::TS_Levelled) != 0;
}

/// A levelled station has a height and made-up plan coordinates, at the far end of most jobs' grids: it belongs neither
/// on a map nor among latitudes.
/// @param status, coordinateClass those of its technical point
inline bool IsLevelledStation(unsigned status, int coordinateClass)
{
    return IsLevelled(status) && coordinateClass == SDI::PositionC::CC_Adjusted;
}

/// Technical points that only levelling itself needs, by record id: its stations, the first backsight of a line, which
/// repeats the height of the start, and of the records that each sight leaves under a point id all but the last, which
/// has the mean. Lists and files of points leave them out.
VELLOR_EXPORT std::unordered_set<unsigned> FindInnerLevelling(DbDatabaseC* job);

}  // namespace ODM
