#pragma once

#include "GRD_MeasScreen.h"
#include "GUI_GController.h"
#include "GUI_UserEventHandler.h"

namespace GRD {

class TaskCmd;

/// A result page of a task that measures. Its controls show the items of the AppModel.
class TabPage : public GUI::GControllerC {
public:
    bool CanRun(WhereToRunFlagT where) override { return (where & WTR_TabbedDialog) != 0; }
    /// Makes the dialog and its controls.
    virtual void BuildPage() {}
};

/// Checks each measured point with the task's command, and stores the result beside it.
class MeasController : public MeasScreen {
public:
    enum OptionT {
        MO_PointsFromMap = 1,  ///< a point tapped on the map counts as measured
    };

    /// Borrowed, before the screen opens.
    void SetTaskCmd(TaskCmd* command);
    void SetOption(OptionT option) { m_uOptions |= static_cast<unsigned>(option); }

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnMeasurementEvent(int event, int state) override;
    void OnF2Pressed() override;
    bool ValidateMeasData() override;
    bool Store() override;

    void ClearResults();  ///< numbers and drawing
    virtual void OnGsvSelectionEvent(int id, int type);

protected:
    /// Before each point; what the user has entered stays.
    virtual void ClearNumbers();
    void RunCommand();

private:
    void TakePlace(const Point& place);
    void TakeMeasured();

    TaskCmd* m_cmd = nullptr;
    Point m_place;  ///< measured or tapped; commands put their own points in its place in the model
    unsigned m_uOptions = 0;
    OBS::ObserverC m_selectionObserver{[this](int id, int type) { OnGsvSelectionEvent(id, type); }};
    OBS::ObserverC m_positionObserver{[this](int, int) { TakeMeasured(); }};
};

}  // namespace GRD
