#pragma once

#include "ABL_SensorUse.h"
#include "ABL_SystemState.h"
#include "GUI_Application.h"
#include "GUI_ModelHandler.h"

namespace GRD {

class AppModel;

/// Checks steel columns against their design: first the jobs, then one task after the other from a menu.
class Application : public GUI::ApplicationC, public GUI::ModelHandlerC {
public:
    Application();

    AppModel* GetAppModel() const;

    void OnInitApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnApplicationClosed(int exitCode) override;
    void OnSHF1Pressed() override;

private:
    std::unique_ptr<GUI::ControllerC> CreateController(int id) override;
    void RunTask();
    void SetConfigKey() override;

    const ABL::SensorUseC m_sensor{ABL::SystemStateC::SK_Opt};
};

}  // namespace GRD
