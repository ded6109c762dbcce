#pragma once

#include "GSV_ObjectKey.h"
#include "OBS_Observer.h"
#include "PCC_DataSelectionController.h"
#include "PCC_PointList.h"

namespace PCC {

class PointCloudI;

/// The choice of job points. List and map show the same one.
class PointManagementController : public DataSelectionController {
public:
    explicit PointManagementController(int jobKind);

    void SetMinimumPointCount(unsigned count) { m_uMinimumCount = count; }
    /// Ticks those of the job that the cloud has.
    void MarkPoints(const PointCloudI& cloud);
    const PointList& GetPointList() const { return m_pointList; }

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnTabChange(int entered, int left) override;

protected:
    bool TakeSelection() override;

private:
    GSV::ObjectKeyC GetMapKey(unsigned record) const;
    void ShowTicksOnMap();
    void TickWhatIsOnMap();
    void OnTapped(unsigned id);

    unsigned m_uMinimumCount = 0;
    PointList m_pointList;
    OBS::ObserverC m_tapObserver{[this](int id, int) { OnTapped(static_cast<unsigned>(id)); }};
};

}  // namespace PCC
