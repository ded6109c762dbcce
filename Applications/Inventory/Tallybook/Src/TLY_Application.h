#pragma once

#include "ABL_SurveyControlSelector.h"
#include "GUI_Application.h"
#include "GUI_ModelHandler.h"
#include "TLY_Config.h"

#include <optional>

namespace TLY {

class ControllerFactoryI;
class InventoryModelC;

/// Code data first, then measuring or the items, again and again. What measures comes from the sensors' plug-ins.
class InventoryApplC : public GUI::ApplicationC, public GUI::ModelHandlerC {
public:
    InventoryApplC();

    void OnInitApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    enum ControllerIdT { CTL_CodeData = 0, CTL_Tasks = 1, CTL_Items = 2, CTL_SurveyGps = 3, CTL_SurveyOpt = 4 };

    InventoryModelC& GetInventoryModel() const;
    std::unique_ptr<GUI::ControllerC> CreateController(int id) override;
    void RunSurvey();
    void CreateConfigModels();
    void LoadApplConfigData();
    void StoreApplConfigData() const;

    GUI::ModelHandlerC m_optConfig;
    GUI::ModelHandlerC m_gpsConfig;
    // Only with both sensors: what is changed for this one holds for the other too.
    std::optional<ConfigMergerC> m_optMerger;
    std::optional<ConfigMergerC> m_gpsMerger;
    ABL::SurveyControlSelectorC m_surveySelector{this};
};

}  // namespace TLY
