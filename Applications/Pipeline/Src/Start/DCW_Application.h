#pragma once

#include "ABL_JobSpaceController.h"
#include "ABL_SurveyControlSelector.h"
#include "GUI_Application.h"
#include "GUI_ModelHandler.h"

namespace DCW {

class ConfigControllerC;
class PipelineModelC;

/// Pipeline data first, then measuring, the items or the welds, again and again. What measures comes from the sensors'
/// plug-ins.
class PipelineApplC : public GUI::ApplicationC, public GUI::ModelHandlerC {
public:
    PipelineApplC();

    void OnInitApplication() override;
    void OnApplicationClosed(int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnSHF1Pressed() override;

private:
    enum ControllerIdT {
        CTL_ConfigGps = 1,
        CTL_ConfigOpt = 2,
        CTL_DesignJobSelection = 3,
        CTL_PipelineData = 4,
        CTL_Tasks = 5,
        CTL_Items = 6,
        CTL_WeldMapping = 7,
        CTL_SurveyGps = 8,
        CTL_SurveyOpt = 9,
    };

    PipelineModelC& GetPipelineModel() const;
    std::unique_ptr<GUI::ControllerC> CreateController(int id) override;
    void RunSurvey();
    void RunTask();
    /// Of the sensor in use, or else of the only one whose plug-in is there.
    ConfigControllerC* GetConfigController() const;
    void CreateConfig();
    void MergeConfigChange(int source, int target);
    void LoadApplConfigData();
    void StoreApplConfigData() const;
    void LoadDesignHeight();
    void DropChanges();

    ABL::JobSpaceCheckC m_jobSpaceCheck;
    ABL::SurveyControlSelectorC m_surveySelector{this};
};

}  // namespace DCW
