#pragma once

#include "GSV_GeospatialViewDialog.h"
#include "GUI_Controller.h"

namespace ODM {
class DbFeatureRefC;
}

namespace GSV {
class GeospatialViewCtrlC;
}

namespace GTK {

class GtkModelC;
class GtkReference2DC;

/// Selects a line or area of a job on a map, in place of the one before.
void SelectOnMap(GSV::GeospatialViewCtrlC& map, const ODM::DbFeatureRefC& feature);

/// Base of the screens about one line.
class GtkMapViewControllerC : public GUI::ControllerC {
public:
    GtkModelC* GetGtkModel() const;  ///< null, and reported, for another model
    virtual GSV::GeospatialViewDialogC* GetMapViewDialog() const = 0;

    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }
};

/// The map with the list's current line selected, or its profile while that is edited.
class GtkMapViewDialogC : public GSV::GeospatialViewDialogC {
public:
    explicit GtkMapViewDialogC(GtkModelC* model);
    void RefreshProfile();  ///< after an edit; nothing to do in plan

private:
    const GtkReference2DC* m_pProfile = nullptr;  ///< null in plan
};

}  // namespace GTK
