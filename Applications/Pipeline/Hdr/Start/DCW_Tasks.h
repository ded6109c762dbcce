#pragma once

#include "GUI_Controller.h"

namespace DCW {

class PipelineModelC;

/// Measure the pipeline, look at its items or at its welds. Closes with EC_KEY_CONT.
class TasksControllerC : public GUI::ControllerC {
public:
    explicit TasksControllerC(PipelineModelC* model);

    void OnF1Pressed() override;

private:
    enum DialogIdT { DLG_Tasks = 1 };
};

}  // namespace DCW
