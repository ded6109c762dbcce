#pragma once

#include "ABL_SensorUse.h"
#include "ABL_SystemState.h"
#include "GUI_Application.h"
#include "GUI_ModelHandler.h"
#include "TPI_Borrowed.h"

namespace PBR {

class AppModel;

/// Plumbs up a zenith line with the total station standing below it: first the reference point, then measuring.
class Application : public GUI::ApplicationC, public GUI::ModelHandlerC {
public:
    enum ControllerIdT { CID_AppSettings = 1, CID_ReferenceMenu = 2, CID_VerticalPlumb = 3 };

    Application();

    AppModel* GetAppModel() const;
    using ApplicationC::RunController;

    void OnInitApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnApplicationClosed(int exitCode) override;
    void OnSHF1Pressed() override;

protected:
    std::unique_ptr<GUI::ControllerC> CreateController(int id) override;

private:
    void PrepareInstrument();
    void SetFunctionKeys();

    const ABL::SensorUseC m_sensor{ABL::SystemStateC::SK_Opt};
    TPI::BorrowedC m_configBefore{TPI::BorrowedC::BS_Configuration};
};

}  // namespace PBR
