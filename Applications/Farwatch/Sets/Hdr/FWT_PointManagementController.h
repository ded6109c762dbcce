#pragma once

#include "GUIEx_PointListController.h"

namespace FWT {

/// The user marks the points that become positions of a set. Confirmed, all of them can be aimed at and lie in the
/// measurement job, whatever job they came from.
class PointManagementController : public GUIEx::PointListController {
public:
    using PointListController::PointListController;

    void OnInitController() override;
    bool ConfirmClose(bool leaving) override;

private:
    bool CanBePositions(ABL::PointListIteratorC& points);
    static bool CopyToMeasurementJob(ABL::PointListIteratorC& points);
};

}  // namespace FWT
