/*
 * Declares the application object that builds its screens by id, hears of their closing with an
 * exit code, and gives access to the shared model.
 */
#pragma once

#include "ABL_SensorUse.h"
#include "ABL_SystemState.h"
#include "GUI_Application.h"
#include "GUI_ModelHandler.h"

namespace OCL {

class OCLModelC;

/// Measures points that the instrument cannot see, with reflectors on a rod.
class OclApplicationC : public GUI::ApplicationC, public GUI::ModelHandlerC {
public:
    enum ControllerIdT { CTL_Config = 1, CTL_SelectionMenu = 2, CTL_SurveyPoint = 3, CTL_ResultPanel = 4 };

    OclApplicationC();

    OCLModelC& GetOclModel() const;

    void OnInitApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnSHF1Pressed() override;

private:
    std::unique_ptr<GUI::ControllerC> CreateController(int id) override;
    void Begin();

    // Being a member, the sensor use lasts exactly as long as the application object.
    const ABL::SensorUseC m_sensor{ABL::SystemStateC::SK_Opt};
};

}  // namespace OCL
