#pragma once

#include "GUI_GController.h"
#include "OBS_Observer.h"

#include <memory>

namespace ABL {
class OptPositionHelperI;
}
namespace PWZ {
class ResectionResultsModel;
class ResectionTarget;
class TargetListCtrl;
}  // namespace PWZ

namespace FWT {

/// Base of the pages. The ids of their controls are those of the model's items.
class ResectionPage : public GUI::GControllerC {
public:
    explicit ResectionPage(PWZ::ResectionResultsModel& results);
    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }

protected:
    PWZ::ResectionResultsModel& GetResults() const;
};

/// Where the station stands. The orientation follows the telescope.
class ResultsPage : public ResectionPage {
public:
    explicit ResultsPage(PWZ::ResectionResultsModel& results);
    ~ResultsPage() override;

    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnPageActivated() override;
    void OnPageDeactivated() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;

private:
    void SetFunctionKeys();
    void OnPositionChanged(int a, int b);

    std::shared_ptr<ABL::OptPositionHelperI> m_pAngles;  ///< null without an instrument
    OBS::ObserverC m_anglesObserver{[this](int a, int b) { OnPositionChanged(a, b); }};
};

/// What else the new setup carries: id, instrument height, code and scale.
class StationPage : public ResectionPage {
public:
    enum ControllerIdT { CTL_Scale = 1 };

    explicit StationPage(PWZ::ResectionResultsModel& results);

    void OnControllerActivated() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF4Pressed() override;
    void OnF5Pressed() override;

private:
    void UpdateScaleCtrls();
    void TakeStationId();
    void TakeInstrumentHeight();
    void TakePointCode();
};

class QualityPage : public ResectionPage {
public:
    explicit QualityPage(PWZ::ResectionResultsModel& results);
};

/// How each target fits. Those that don't can be left out.
class TargetsPage : public ResectionPage {
public:
    explicit TargetsPage(PWZ::ResectionResultsModel& results);

    void OnInitController() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;

private:
    void FillTargetList();
    std::shared_ptr<PWZ::ResectionTarget> GetSelectedTarget() const;  ///< null without one

    PWZ::TargetListCtrl* m_pTargetList;  ///< the dialog's
    OBS::ObserverC m_resultsObserver{[this](int, int) { FillTargetList(); }};
};

}  // namespace FWT
