#pragma once

#include "API_Export.h"

#include <memory>

namespace GSV {
class GeospatialViewCtrlC;
}

namespace OBS {
class ObserverC;
}

namespace STO {

class StakeMapC;

/// The part of a screen that has a map.
class VELLOR_EXPORT MapViewControllerC {
public:
    MapViewControllerC();
    virtual ~MapViewControllerC();
    MapViewControllerC(const MapViewControllerC&) = delete;
    MapViewControllerC& operator=(const MapViewControllerC&) = delete;

    /// There from the constructor on, for applications that draw on it. Only job points answer taps.
    GSV::GeospatialViewCtrlC* GetGsvCtrl() const;

    /// A tap on the map; true when it was used.
    virtual bool OnMapSelection(int id, int type);

protected:
    StakeMapC& GetMap() const { return *m_pMap; }
    /// Before the dialogs that show it.
    void DestroyMap();

private:
    std::unique_ptr<StakeMapC> m_pMap;
    std::unique_ptr<OBS::ObserverC> m_pTaps;
};

}  // namespace STO
