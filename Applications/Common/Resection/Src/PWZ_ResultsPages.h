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

/// Base of the pages. The ids of their controls are those of the model's items.
class ResectionPage : public GUI::GControllerC {
public:
    explicit ResectionPage(ResectionResultsModel& results);
    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }
    void OnInitController() override;

protected:
    ResectionResultsModel& GetResults() const;
    /// At the start and after each computation. What isn't as accurate as it has to be catches the eye.
    virtual void Update();

private:
    OBS::ObserverC m_resultsObserver{[this](int, int) { Update(); }};
};

/// Where the station stands. The orientation follows the telescope, as the new station will show it.
class ResultsPage : public ResectionPage {
public:
    explicit ResultsPage(ResectionResultsModel& results);
    ~ResultsPage() override;

    void OnControllerClosed(int exitCode) override;
    void OnPageActivated() override;
    void OnPageDeactivated() override;
    void OnF3Pressed() override;  ///< robust weights, or standard ones
    void OnF4Pressed() override;  ///< the other solution

protected:
    void Update() override;

private:
    void OnPositionChanged(int a, int b);

    std::shared_ptr<ABL::OptPositionHelperI> m_pAngles;  ///< null without an instrument
    OBS::ObserverC m_anglesObserver{[this](int a, int b) { OnPositionChanged(a, b); }};
};

/// What else the new setup carries: id, instrument height, code and scale.
class StationPage : public ResectionPage {
public:
    enum ControllerIdT { CTL_Scale = 1 };

    explicit StationPage(ResectionResultsModel& results);

    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF4Pressed() override;  ///< the instrument's scale
    void OnF5Pressed() override;  ///< factors, or ppm

protected:
    void Update() override;

private:
    void TakeStationId();
    void TakeInstrumentHeight();
};

class QualityPage : public ResectionPage {
public:
    explicit QualityPage(ResectionResultsModel& results);
};

/// What each target serves for, and how it fits.
class TargetsPage : public ResectionPage {
public:
    explicit TargetsPage(ResectionResultsModel& results);

    void OnInitController() override;
    void OnF3Pressed() override;  ///< position and height, one of them, or nothing
    void OnF4Pressed() override;  ///< remove

protected:
    void Update() override;

private:
    std::shared_ptr<ResectionTarget> GetSelectedTarget() const;  ///< null without one

    TargetListCtrl* m_pTargetList;  ///< the dialog's
};

}  // namespace PWZ
