#pragma once

#include "GUI_TabbedController.h"
#include "OBS_Observer.h"

namespace PWZ {
class ResectionResultsModel;
}

namespace FWT {

/// The surveyor looks through a computed station, changes what took part in it, and puts it in force. Closes with
/// EC_KEY_CONT once it is; with any other code the station from before stays. Its model is a
/// PWZ::ResectionResultsModel.
class ResectionResultsController : public GUI::TabbedControllerC {
public:
    bool SetModel(GUI::ModelC* model) override;
    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;

private:
    PWZ::ResectionResultsModel& GetResults() const;
    void CreatePages();
    void SetFunctionKeys();
    void ShowQualityMessages() const;
    void ShowAppliedMessage() const;

    OBS::ObserverC m_resultsObserver{[this](int, int) { SetFunctionKeys(); }};
};

}  // namespace FWT
