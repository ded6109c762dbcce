#pragma once

#include "FWT_PositionSet.h"
#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace FWT {

class MonitoringSet;
class MovedPointsList;

/// Beside a running survey: how far each position had moved when it was measured last. Follows the survey's subject.
class MovedPointsPage : public GUI::ControllerC {
public:
    MovedPointsPage(const std::shared_ptr<MonitoringSet>& set, OBS::SubjectC* survey);

    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }

private:
    MovedPointsList* m_uxList;  ///< the dialog's
    OBS::ObserverC m_surveyObserver;
};

}  // namespace FWT
