#pragma once

#include "GUI_GController.h"
#include "OBS_Observer.h"
#include "PWZ_ResectionTarget.h"

namespace PWZ {

class AppModel;
class ResectionResultsController;
class TargetListCtrl;

/// What each target serves for, and how it fits. Rows have the order of the targets.
class TargetsPage : public GUI::ControllerC {
public:
    TargetsPage(ResectionResultsController& results, AppModel* model);

    void OnInitController() override;
    void OnF3Pressed() override;  ///< position and height, one of them, or nothing
    void OnF4Pressed() override;  ///< remove

private:
    AppModel* GetAppModel() const;
    std::shared_ptr<ResectionTarget> GetSelectedTarget() const;
    void FillTargetList();
    void Recalculate();

    ResectionResultsController& m_results;
    TargetListCtrl* m_pTargetList;  ///< held by the dialog
    OBS::ObserverC m_modelObserver;
};

}  // namespace PWZ
