#pragma once

#include "GUI_Controller.h"

namespace DCW {

class PipelineModelC;

/// What each code of the job and its attributes stand for in a pipeline. Only shown when the code-rules file says it.
/// Closes with EC_KEY_CONT.
class CodeMappingControllerC : public GUI::ControllerC {
public:
    explicit CodeMappingControllerC(PipelineModelC* model);

    void OnControllerActivated() override;
    void OnF1Pressed() override;

private:
    enum DialogIdT { DLG_CodeMapping = 1 };
};

}  // namespace DCW
