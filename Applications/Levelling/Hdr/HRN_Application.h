#pragma once

#include "ABL_JobSpaceController.h"
#include "ABL_SensorUse.h"
#include "ABL_SystemState.h"
#include "GUI_Application.h"
#include "GUI_ModelHandler.h"

namespace HRN {

class ModelC;

/// Levelling from the choice of the line to its end, one screen after the other.
class HeightrunApplicationC : public GUI::ApplicationC, public GUI::ModelHandlerC {
public:
    HeightrunApplicationC();

    void OnInitApplication() override;
    bool ConfirmClose(int exitCode) override;
    void OnApplicationClosed(int exitCode) override;
    void OnActiveDialogClosed(int id, int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnSHF1Pressed() override;

private:
    enum ChildT {
        CTL_JobSpace = 1,
        CTL_SelectLine = 2,
        CTL_Welcome = 3,
        CTL_Edit = 4,
        CTL_FirstBacksight = 5,
        CTL_Survey = 6,
        CTL_Config = 7,
    };

    ModelC& GetHeightrunModel() const;
    void WriteState() const;
    void OpenJobs();
    void ShowFirstScreen();
    void Show(int id);  ///< made anew, but for the settings
    std::unique_ptr<GUI::ControllerC> CreateController(int id) override;
    void LeaveFirstScreen(int exitCode);

    const ABL::SensorUseC m_sensor{ABL::SystemStateC::SK_Opt};
    ABL::JobSpaceCheckC m_jobSpaceCheck;
    bool m_bConfigAfterEdit = false;  ///< a new line goes on from the settings to its first backsight
};

}  // namespace HRN
