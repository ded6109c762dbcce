#pragma once

#include "GUI_StandardDialog.h"

namespace GUI {
class RadioButtonCtrlC;
}

namespace HRN {

class ModelC;

/// A new line, or one of the job.
class WelcomeDialogC : public GUI::StandardDialogC {
public:
    explicit WelcomeDialogC(ModelC& model);

    void OnDialogActivated() override;
    void UpdateData() override;
    void OnF1Pressed() override;

private:
    ModelC& m_model;
    bool m_bNewVisit = true;  ///< false on the way back from the settings
    // Held by the page.
    GUI::RadioButtonCtrlC* m_pCreateNewLine;
    GUI::RadioButtonCtrlC* m_pSelectExistingLine;
};

}  // namespace HRN
