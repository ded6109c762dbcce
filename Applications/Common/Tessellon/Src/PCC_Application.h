#pragma once

#include "GUI_Application.h"
#include "GUI_ModelHandler.h"
#include "PCC_SurveyOwner.h"

#include <optional>
#include <vector>

namespace PCC {

class AppModel;
class SurveyController;

/// Checks what was built against its design: job, reference, points, colours, calculation, results and survey, one
/// screen after the other. Escape goes one back.
class Application : public GUI::ApplicationC, public GUI::ModelHandlerC, public SurveyOwnerI {
public:
    enum ControllerT {
        CTL_Config = 1,
        CTL_Tools = 2,
        CTL_ReferenceSelection = 3,
        CTL_PointCloudBuilder = 4,
        CTL_ColourScale = 5,
        CTL_Calculation = 6,
        CTL_Survey = 7,
        CTL_JobSpace = 8,
        CTL_CheckMeasurement = 9,
    };

    Application();

    AppModel* GetAppModel() const;
    /// Made when it is missing.
    void SetActiveController(int id, bool run);
    void UpdateFunctionKeys() override;
    void ChooseReference() override { SetActiveController(CTL_ReferenceSelection, true); }

    void OnInitApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnApplicationClosed(int exitCode) override;
    bool ConfirmClose(int exitCode) override;
    void OnSHF1Pressed() override;
    void OnSHF6Pressed() override;

protected:
    std::unique_ptr<GUI::ControllerC> CreateController(int id) override;

private:
    void Begin();
    void AddScreen(int id);
    void CreateConfigController(int id);
    void OpenColourScale();
    void ApplyConfigurationChanges();
    void CalculateAgain();
    void CompareWithNewReference();
    void OnReferenceClosed(bool isChosen);
    void OnPointsClosed(bool areChosen);
    void OpenSurvey();
    void ChangeSurvey();
    SurveyController* GetSurvey() const;

    std::optional<std::vector<unsigned>> m_markedScans;  ///< of the job, as they were before; none until it is chosen
};

}  // namespace PCC
