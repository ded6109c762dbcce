/*
 * Draws a position on the map together with a place it was measured at, using a clone so that the
 * set stays unchanged.
 */
#include "FWT_ResultsMap.h"

#include "FWT_MapController.h"
#include "FWT_MonitoringSet.h"
#include "FWT_Point.h"
#include "GSV_GeospatialViewCtrl.h"

namespace FWT {

void DrawMovedPosition(const Position& position, const Point& measured, const MonitoringSet& set,
                       GSV::GeospatialViewCtrlC& map, bool isMean)
{
    // The set's own position keeps what was measured last.
    const PositionPtrT moved = position.Clone();
    moved->SetLastMeasured(measured.ToSDI());
    // Both plan coordinates are needed for a displacement; a missing height does not matter here.
    moved->m_bLastMeasured = !GMP::IsNAN(measured.GetX()) && !GMP::IsNAN(measured.GetY());
    MapController::DrawPosition(*moved, set, *map.GetAppDataManager());
    MapController::DrawName(*moved, *map.GetAppDataManager(), isMean);
}

}  // namespace FWT
