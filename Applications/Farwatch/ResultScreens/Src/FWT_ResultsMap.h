#pragma once

namespace GSV {
class GeospatialViewCtrlC;
}

namespace FWT {

class MonitoringSet;
class Point;
class Position;

/// A map of results shows nothing of the job, which has a point for each measurement of years.
void SetupResultsMap(GSV::GeospatialViewCtrlC& map);

/// Where the position belongs, with its name and how far it had moved to this place. Without plan coordinates nothing.
void DrawMovedPosition(const Position& position, const Point& measured, const MonitoringSet& set,
                       GSV::GeospatialViewCtrlC& map);

}  // namespace FWT
