#pragma once

#include "SDI_Position.h"

namespace ODM {

/// Levelling stored the point.
/// @param status that of the technical point
inline bool IsLevelled(unsigned status)
{
    constexpr unsigned levelled = 2;
    return (status & levelled) != 0;
}

/// A levelled station has a height and made-up plan coordinates, at the far end of most jobs' grids: it belongs neither
/// on a map nor among latitudes.
/// @param status, coordinateClass those of its technical point
inline bool IsLevelledStation(unsigned status, int coordinateClass)
{
    return IsLevelled(status) && coordinateClass == SDI::PositionC::CC_Adjusted;
}

}  // namespace ODM
