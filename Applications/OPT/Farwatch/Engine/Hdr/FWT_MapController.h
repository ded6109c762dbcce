#pragma once

#include "GUI_Controller.h"

namespace GSV {
class AppDataManagerC;
class GeospatialViewCtrlC;
}  // namespace GSV

namespace FWT {

class MeasModel;
class MonitoringSet;
class Position;

/// The positions of a set on the map: where each belongs, how far it has moved, and whose turn it is.
class MapController : public GUI::ControllerC {
public:
    MapController();

    /// Takes only a MeasModel.
    bool SetModel(GUI::ModelC* model) override;
    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }
    void OnInitController() override;
    void OnUpdate() override;

    void Refresh();  ///< after a measurement, and when another position is being measured

    // Also for the maps of the results.
    /// It shows nothing of the job, which has a point for each measurement of years.
    static void Setup(GSV::GeospatialViewCtrlC& map);
    static void DrawPosition(const Position& position, const MonitoringSet& set, GSV::AppDataManagerC& map);
    /// Where the position belongs, with its name and how far it had moved. The id of the drawn item.
    static int DrawName(const Position& position, GSV::AppDataManagerC& map, bool isMean = false);

private:
    MeasModel& GetMeasModel() const;

    GSV::GeospatialViewCtrlC* m_pGsv;  ///< the dialog's
};

}  // namespace FWT
