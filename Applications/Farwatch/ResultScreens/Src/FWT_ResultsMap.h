#pragma once

#include "GSV_ObjectKey.h"

namespace GSV {
class AppDataManagerC;
class GeospatialViewCtrlC;
}  // namespace GSV

namespace FWT {

class MonitoringSet;
class Point;
class Position;

/// How far a position had moved to this place, on a map of results. Without plan coordinates nothing.
void DrawMovedPosition(const Position& position, const Point& measured, const MonitoringSet& set,
                       GSV::AppDataManagerC& map);

/// The points of a set's positions, as maps know them.
GSV::ObjectVecT GetPoints(const MonitoringSet& set);

}  // namespace FWT
