#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"

#include <functional>
#include <utility>
#include <vector>

namespace TLY {

class InventoryModelC;

/// What a screen of tasks says: numbers of the application's texts, and of its help.
struct TaskTextsT {
    int application;
    int helpId;
    int title;
    int question;
    std::vector<std::pair<int, int>> tasks;  ///< text and value of each
};

/// Asks what to do next. Closes with EC_KEY_CONT.
class VELLOR_EXPORT TaskChoiceControllerC : public GUI::ControllerC {
public:
    /// @param choose is given the value of the task that the user has left chosen
    TaskChoiceControllerC(GUI::ModelC* model, const TaskTextsT& texts, int chosen, std::function<void(int)> choose);

    void OnF1Pressed() override;

private:
    enum DialogIdT { DLG_Tasks = 1 };
};

/// Measure items or look at them: the model's m_eTask.
class VELLOR_EXPORT TasksControllerC : public TaskChoiceControllerC {
public:
    explicit TasksControllerC(InventoryModelC* model);
};

}  // namespace TLY
