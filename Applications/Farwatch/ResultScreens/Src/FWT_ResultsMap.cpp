#include "FWT_ResultsMap.h"

#include "FWT_MapController.h"
#include "FWT_MonitoringSet.h"
#include "FWT_Point.h"

namespace FWT {

void DrawMovedPosition(const Position& position, const Point& measured, const MonitoringSet& set,
                       GSV::AppDataManagerC& map)
{
    if (GMP::IsNAN(measured.GetX()) || GMP::IsNAN(measured.GetY())) {
        return;
    }
    // The set's own position keeps the place where it is aimed at.
    const PositionPtrT moved = position.Clone();
    moved->SetLastMeasured(measured.ToSDI());
    moved->m_bLastMeasured = true;
    MapController::DrawPosition(*moved, set, map);
}

GSV::ObjectVecT GetPoints(const MonitoringSet& set)
{
    GSV::ObjectVecT points;
    for (const PositionPtrT& position : *set.GetCollection()) {
        if (position->m_refPR.IsNull()) {
            continue;
        }
        if (const auto point = position->m_refPR->GetTechnicalPoint(); !point.IsNull()) {
            points.push_back({point.GetDatabase(), GSV::OT_Point, point.GetUniqueId()});
        }
    }
    return points;
}

}  // namespace FWT
