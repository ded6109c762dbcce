#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace GLL {
class SelectionItemC;
}

namespace GSV {
class GeospatialViewDialogC;
}

namespace GTK {

class GtkModelC;

/// The lines on the map; a tap on one makes it the current row of the list.
class GtkReferencesMapControllerC : public GUI::ControllerC {
public:
    GtkReferencesMapControllerC(int mapDialogId, GtkModelC* model);

    bool HasSelection() const;
    GLL::SelectionItemC GetSelectedObject() const;  ///< the line or area tapped last; empty without one
    void HighlightCurrentFeature();

    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }

private:
    GtkModelC& GetGtkModel() const;
    void OnGsvSelectionEventArrived();

    GSV::GeospatialViewDialogC* m_pMap;
    OBS::ObserverC m_selectionObserver;
};

}  // namespace GTK
