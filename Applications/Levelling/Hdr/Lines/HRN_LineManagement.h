#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace HRN {

class LineListCtrlC;
class ModelC;

/// All lines of the job: choose one, make one, change one, look at its sights.
class LineManagementControllerC : public GUI::ControllerC {
public:
    explicit LineManagementControllerC(ModelC* model);

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF5Pressed() override;

private:
    enum ChildT { CTL_Edit = 1, CTL_Data = 2, DLG_Management = 1 };

    void UpdateKeys();
    void EditLine(bool isNew);

    ModelC& m_model;
    LineListCtrlC* m_pList = nullptr;  ///< held by the dialog
    OBS::ObserverC m_listObserver;
};

}  // namespace HRN
