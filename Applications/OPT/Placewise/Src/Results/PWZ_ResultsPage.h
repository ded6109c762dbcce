#pragma once

#include "GUI_GController.h"
#include "OBS_Observer.h"

#include <memory>

namespace ABL {
class OptPositionHelperI;
}

namespace PWZ {

class AppModel;
class ResectionResultsController;

/// Coordinates and orientation. The orientation follows the telescope, as the new station will show it.
class ResultsPage : public GUI::GControllerC {
public:
    ResultsPage(ResectionResultsController& results, AppModel* model);
    ~ResultsPage() override;

    void OnInitController() override;
    void OnPageActivated() override;
    void OnPageDeactivated() override;
    void OnF3Pressed() override;  ///< robust weights, or standard ones
    void OnF4Pressed() override;  ///< the other solution

private:
    AppModel* GetAppModel() const;
    void StopFollowing();
    void OnPositionUpdate(int handle, int value);
    void Update();

    ResectionResultsController& m_results;
    std::shared_ptr<ABL::OptPositionHelperI> m_pPositionHelper;
    bool m_bFollowing = false;
    OBS::ObserverC m_positionObserver;
};

}  // namespace PWZ
