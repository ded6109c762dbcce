#pragma once

#include "GSV_GeospatialViewCtrl.h"
#include "OBS_Observer.h"

namespace QRT {

class QuarrantModelC;

/// The job's map, on which the office program shows its points and its axis and has the user choose a point.
class MapViewCtrlC : public GSV::GeospatialViewCtrlC {
public:
    explicit MapViewCtrlC(QuarrantModelC& model);

    /// What the screen in front hears from the command channel.
    void HandleCommandEvent(int event);
    /// False for a point that the job does not know.
    bool SelectJvqPoint(const StringC& pointId);

private:
    void OnSelectionChanged(int type);
    void RefreshAxisOverlay();

    QuarrantModelC& m_model;
    int m_iAxis = -1;  ///< its item on the map
    OBS::ObserverC m_selectionObserver{[this](int, int type) { OnSelectionChanged(type); }};
};

}  // namespace QRT
