#pragma once

#include "ABL_SurveyControlSelector.h"
#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"
#include "WP_SelectElementModel.h"

#include <memory>

namespace ABL {
class SurveyModelC;
}

namespace GUI {
class ComboBoxCtrlC;
class ComboLineCtrlC;
}  // namespace GUI

namespace RDT {

class TaskModelC;

/// Layer, line and all else that belongs to a task.
class TaskDialogC : public GUI::StandardDialogC {
public:
    enum CtrlT {
        TD_Task = 1,
        TD_Name = 2,
        TD_Layer = 3,
        TD_Line = 4,
        TD_SecondLine = 5,
        TD_Slope = 6,
        TD_ShiftRight = 7,
        TD_ShiftUp = 8,
        TD_Terrain = 9,
        TD_SecondTerrain = 10,
        TD_Design = 11,
    };

    explicit TaskDialogC(TaskModelC& task);

    /// The tasks of the job, and the one that is chosen.
    void ShowTasks();
    void ShowTask();
    void ShowLines();
    /// At once when they are chosen: whoever has looked into another layer finds them again.
    void TakeLines();
    /// What the user has entered, into the task. False without a name.
    bool TakeTask();
    int GetTaskId() const;

private:
    GUI::ComboLineCtrlC* AddLine(CtrlT id, int token, int kind);
    GUI::ComboLineCtrlC& GetLine(CtrlT id) const;
    GUI::ComboBoxCtrlC& GetBox(CtrlT id) const;
    void ShowTerrain(CtrlT id, int noneToken, const StringC& selected);
    void ShowDesign();

    TaskModelC& m_task;
};

/// The way to the stake screen. The tasks stay in the road job.
class TaskControllerC : public GUI::ControllerC {
public:
    explicit TaskControllerC(int setoutType);
    ~TaskControllerC() override;

    void OnControllerActivated() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override;
    void OnF4Pressed() override;

private:
    TaskDialogC& GetPage() const;
    void UpdateKeys();
    /// @param former whose id, code and notes the next point keeps
    void OpenStake(const ABL::SurveyModelC& former);

    TaskModelC& m_task;
    std::unique_ptr<WP::SelectElementModelC> m_pElements;
    ABL::SurveyControlSelectorC m_surveySelector{this};
};

}  // namespace RDT
