#pragma once

#include "GUI_StandardDialog.h"

namespace GUI {
class RadioButtonCtrlC;
}

namespace HRN {

class ModelC;

/// Asks what becomes of the line: ended, without its last station, or measured further, now or later. The model gets
/// the answer.
class LineEndRequestDialogC : public GUI::StandardDialogC {
public:
    /// @param isLeaving a station without its foresight: that is then offered
    LineEndRequestDialogC(ModelC& model, bool isLeaving);

    void OnInitDialog() override;
    void UpdateData() override;
    void OnF1Pressed() override;

private:
    ModelC& m_model;
    const bool m_bLeaving;
    GUI::RadioButtonCtrlC* m_pKeepPoints = nullptr;  ///< held by the page
};

}  // namespace HRN
