#pragma once

#include "GUI_TabbedController.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"

namespace PWZ {

class ResectionResultsModel;

/// The surveyor looks through a computed station and changes what took part in it. What is derived from it says how the
/// station is accepted: with F1, which is there while the station has a position. Its model is a ResectionResultsModel.
class ResultsScreen : public GUI::TabbedControllerC {
public:
    bool SetModel(GUI::ModelC* model) override;
    void OnInitController() override;

protected:
    ResectionResultsModel& GetResults() const;
    /// A height that could not be computed is not applied, if the user agrees. False when not.
    bool ConfirmMissingHeight();

private:
    void SetAcceptKey();
    /// What is wrong with the result, one message after the other, as soon as the result can be seen behind them.
    void ShowQualityMessages() const;

    OBS::SubjectC m_opened;
    OBS::ObserverC m_openedObserver{[this](int, int) { ShowQualityMessages(); }};
    OBS::ObserverC m_resultsObserver{[this](int, int) { SetAcceptKey(); }};
};

}  // namespace PWZ
