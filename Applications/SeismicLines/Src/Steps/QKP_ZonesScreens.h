#pragma once

#include "GUI_TabbedController.h"
#include "OBS_Observer.h"

namespace GSV {
class GeospatialViewDialogC;
}

namespace QKP {

class QuakepinModelC;

/// The map of the zones that the list beside it has.
class ZonesMapControllerC : public GUI::ControllerC {
public:
    explicit ZonesMapControllerC(QuakepinModelC* model);

    void OnPageActivated() override;

private:
    void OnMapSelection(int id, int type);
    void DrawZones();
    void ShowCurrentZone();
    QuakepinModelC& GetSeismicModel() const;

    GSV::GeospatialViewDialogC* m_pMap;  ///< held by this controller
    OBS::ObserverC m_taps;
};

/// Zones as list and map: those that contain the place of a warning, else all.
class ZoneSelectionControllerC : public GUI::TabbedControllerC {
public:
    explicit ZoneSelectionControllerC(QuakepinModelC* model);

    void OnF1Pressed() override;

private:
    StringC FindTitle() const;
};

}  // namespace QKP
