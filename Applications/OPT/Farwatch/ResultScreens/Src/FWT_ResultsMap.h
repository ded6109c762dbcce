#pragma once

namespace GSV {
class GeospatialViewCtrlC;
}

namespace FWT {

class MonitoringSet;
class Point;
class Position;

/// Where the position belongs, with its name and how far it had moved to this place. Without plan coordinates of that
/// only where it belongs.
void DrawMovedPosition(const Position& position, const Point& measured, const MonitoringSet& set,
                       GSV::GeospatialViewCtrlC& map, bool isMean = false);

}  // namespace FWT
