#pragma once

#include "PCC_DataSelectionController.h"
#include "PCC_PointList.h"

namespace PCC {

class PointCloudI;

/// The choice of job points: those ticked in the list and those tapped on the map.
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

protected:
    bool TakeSelection() override;

private:
    unsigned m_uMinimumCount = 0;
    PointList m_pointList;
};

}  // namespace PCC
