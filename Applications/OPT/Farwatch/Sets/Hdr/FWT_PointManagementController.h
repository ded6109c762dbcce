#pragma once

#include "GUIEx_PointListController.h"
#include "OBS_Observer.h"

namespace GSV {
class SelectionC;
}

namespace FWT {

/// The user marks the points that become positions of a set, in the list or on the map. Confirmed, all of them can be
/// aimed at and lie in the measurement job, whatever job they came from.
class PointManagementController : public GUIEx::PointListController {
public:
    using PointListController::PointListController;

    void OnInitController() override;
    void OnTabChange(int entered, int left) override;
    bool ConfirmClose(bool leaving) override;
    void OnSHF4Pressed() override;

private:
    void AddMap();
    void ShowMarksOnMap();
    void OnTapped(unsigned id);
    bool CanBePositions(ABL::PointListIteratorC& points);
    static bool CopyToMeasurementJob(ABL::PointListIteratorC& points);

    GSV::SelectionC* m_pMapSelection = nullptr;  ///< the map's
    OBS::ObserverC m_tapObserver{[this](int id, int) { OnTapped(static_cast<unsigned>(id)); }};
};

}  // namespace FWT
