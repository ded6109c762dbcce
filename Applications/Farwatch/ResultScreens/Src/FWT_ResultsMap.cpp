#include "FWT_ResultsMap.h"

#include "FWT_MapController.h"
#include "FWT_MonitoringSet.h"
#include "FWT_Point.h"
#include "GSV_AppDataManager.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Format.h"

namespace FWT {

void SetupResultsMap(GSV::GeospatialViewCtrlC& map)
{
    map.OfferViewType(GSV::VT_Plan);
    map.OfferViewType(GSV::VT_Navigation);
}

void DrawMovedPosition(const Position& position, const Point& measured, const MonitoringSet& set,
                       GSV::GeospatialViewCtrlC& map)
{
    if (GMP::IsNAN(measured.GetX()) || GMP::IsNAN(measured.GetY())) {
        return;
    }
    // The set's own position keeps the place where it is aimed at.
    const PositionPtrT moved = position.Clone();
    moved->SetLastMeasured(measured.ToSDI());
    moved->m_bLastMeasured = true;
    GSV::AppDataManagerC& drawing = *map.GetAppDataManager();
    MapController::DrawPosition(*moved, set, drawing);
    // On a map of the site nobody sees millimetres.
    const double distance = Point(position.GetCoordinates()).Distance2DTo(measured);
    drawing.AddSymbol(position.GetCoordinates(), GSV::SYM_NominalPoint,
                      position.GetName() + "  " + GUI::FormatValue(distance));
}

}  // namespace FWT
