#pragma once

#include "GUI_GController.h"

namespace ABL {
class JobComboLineC;
}

namespace PWZ {

class AppModel;

/// What the surveyor says of the station before anything is measured.
class StationInfoController : public GUI::GControllerC {
public:
    StationInfoController();

    bool SetModel(GUI::ModelC* model) override;
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override;
    void OnF4Pressed() override;  ///< scale
    void OnF5Pressed() override;  ///< atmosphere
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    enum ControllerIdT { CTL_Scale = 1, CTL_Atmos = 2 };

    AppModel* GetAppModel() const;
    void CreateDialog();
    bool ValidateStationId();
    bool ValidateInstrumentHeight();
    bool ApplyControlJob();

    ABL::JobComboLineC* m_pclJob = nullptr;  ///< held by the dialog
};

}  // namespace PWZ
