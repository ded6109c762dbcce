#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace GSV {
class GeospatialViewCtrlC;
}

namespace TLY {

class InventoryModelC;

/// The points of the list on a map. A tap makes a point the current one of the list, and its item id is shown.
class ItemsGsvControllerC : public GUI::ControllerC {
public:
    explicit ItemsGsvControllerC(InventoryModelC* model);

    void ShowPoints();   ///< those of the list as it is now
    void ShowCurrent();  ///< selects the current one

    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }

private:
    enum DialogIdT { DLG_Map = 2 };

    InventoryModelC& GetInventoryModel() const;
    void TakeSelection();
    void ShowItemId();

    GSV::GeospatialViewCtrlC* m_pMap;  ///< held by its dialog
    OBS::ObserverC m_selectionObserver;
};

}  // namespace TLY
