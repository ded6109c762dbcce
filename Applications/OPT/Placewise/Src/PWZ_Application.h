#pragma once

#include "GUI_Application.h"
#include "GUI_ModelHandler.h"

#include <vector>

namespace PWZ {

class AppModel;

/// Station information, way of measuring, measuring, results: one screen after the other, and back.
class Application : public GUI::ApplicationC, public GUI::ModelHandlerC {
public:
    enum ControllerIdT {
        CTL_Config = 1,
        CTL_StationInfo = 2,
        CTL_SelectMeasureMode = 3,
        CTL_Survey = 4,
        CTL_ResectionResults = 5,
    };

    Application();

    void OnInitApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnApplicationClosed(int exitCode) override;
    void OnSHF1Pressed() override;

private:
    AppModel* GetAppModel() const;
    static bool CanRun();
    std::unique_ptr<GUI::ControllerC> CreateController(int id) override;
    void RunController(int id);
    void GoBack();
    void OnConfigClosed(int exitCode);
    void SetConfigKey() override;

    std::vector<int> m_controllersLoaded;  ///< those passed, the present one last
};

}  // namespace PWZ
