#pragma once

#include "GUI_Controller.h"

namespace GUI {
class ComboLineCtrlC;
}

namespace PLS {

class PulseModelC;

/// The four annotations of the event's point; the surveyor writes the first and the last.
class AnnotationsControllerC : public GUI::ControllerC {
public:
    explicit AnnotationsControllerC(PulseModelC* model);

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    PulseModelC& m_model;
    GUI::ComboLineCtrlC* m_pFirst = nullptr;  ///< held by the dialog, as the next one
    GUI::ComboLineCtrlC* m_pLast = nullptr;
};

}  // namespace PLS
