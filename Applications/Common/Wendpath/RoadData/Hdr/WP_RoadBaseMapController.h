#pragma once

#include "GUI_Controller.h"
#include "WP_RoadMapHandler.h"

namespace GSV {
class GeospatialViewDialogC;
}

namespace WP {

/// A page with a map of the road.
class RoadBaseMapControllerC : public RoadMapHandlerC, public GUI::ControllerC {
public:
    /// @param createDialog the map is this controller's own; else a derived class brings one
    RoadBaseMapControllerC(MapStyleT style, int mapDialogId, ODM::DbDatabaseC* roadJob, bool createDialog);

    GSV::GeospatialViewDialogC* GetGsvDialog() const { return m_pDialog; }

    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }
    void OnInitController() override;

private:
    GSV::GeospatialViewDialogC* m_pDialog = nullptr;  ///< of the controller
};

}  // namespace WP
