#pragma once

#include "FWT_AlignmentAzimuth.h"
#include "FWT_Displacements.h"
#include "FWT_Point.h"

namespace GUIEx {
class ProgressManager;
}

namespace FWT {

class DbPositionMeasureListIterator;
class MonitoringSet;
struct PositionResults;

/// How far a target has moved.
namespace Calcs {

/// Empty when the alignment is not in use, or a plan coordinate is missing.
Displacements AlignmentDisplacement(const Point& reference, const Point& point, const AlignmentAzimuth& azimuth);
/// From the nominal place, along the alignment of the position, else of the set.
Displacements AlignmentDisplacement(const PositionResults& results, const MonitoringSet& set, const Point& point);

Point Deltas(const Point& from, const Point& to);
// From the nominal place.
Point CoordsDeltas(const PositionResults& results);  ///< of the mean
Point CoordsDeltas(const PositionResults& results, const Point& point);

/// Mean, spread and newest of the measurements from the present one on. Cancelled, it changes nothing.
void CoordsStatistics(PositionResults& results, DbPositionMeasureListIterator& measurements,
                      GUIEx::ProgressManager& progress);

}  // namespace Calcs
}  // namespace FWT
