#pragma once

#include "GUI_GController.h"
#include "OBS_Observer.h"
#include "PWZ_ResectionTarget.h"

namespace GUI {
class ListMultiColCtrlC;
}

namespace PWZ {

class AppModel;
class ResectionResultsController;

/// What each target serves for, and how it fits. Rows have the order of the targets.
class TargetsPage : public GUI::ControllerC {
public:
    TargetsPage(ResectionResultsController& results, AppModel* model);

    void OnInitController() override;
    void OnF3Pressed() override;  ///< position and height, one of them, or nothing
    void OnF4Pressed() override;  ///< remove

private:
    enum ColumnT {
        CH_ErrorFlag,
        CH_PointId,
        CH_Use,
        CH_DeltaHz,
        CH_DeltaDist,
        CH_DeltaHeight,
        CH_DeltaEast,
        CH_DeltaNorth
    };

    AppModel* GetAppModel() const;
    std::shared_ptr<ResectionTarget> GetSelectedTarget() const;
    void FillTargetList();
    void FillRow(short row, const ResectionTarget& target);
    void Recalculate();

    ResectionResultsController& m_results;
    GUI::ListMultiColCtrlC* m_pTargetList;  ///< held by the dialog
    OBS::ObserverC m_modelObserver;
};

}  // namespace PWZ
