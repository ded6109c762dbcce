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

    void UpdatePoints();  ///< after a measurement
    void Refresh();       ///< another position is being measured

    /// Also for the maps of the results.
    static void DrawPosition(const Position& position, const MonitoringSet& set, GSV::AppDataManagerC& map);

private:
    MeasModel& GetMeasModel() const;

    GSV::GeospatialViewCtrlC* m_pGsv;  ///< the dialog's
};

}  // namespace FWT
