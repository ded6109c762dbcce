#pragma once

#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"

namespace GTK {
class GtkReferenceComboLineC;
}
namespace GUI {
class ComboLineCtrlC;
}

namespace DCW {

class PipelineModelC;

/// The lines of the control data live as long as this page, which lists them.
class ReferenceDialogC : public GUI::StandardDialogC {
public:
    explicit ReferenceDialogC(PipelineModelC& model);

    /// The chosen line, or none, becomes the model's. False when it cannot be built, which is told.
    bool TakeLine();

    void OnInitDialog() override;
    void OnDialogActivated() override;

private:
    void ShowLine();

    PipelineModelC& m_model;
    bool m_bLineGone = false;  ///< the one that was chosen before
    // The page's.
    GTK::GtkReferenceComboLineC* m_pLineName = nullptr;
    GUI::ComboLineCtrlC* m_pLineType = nullptr;
    GUI::ComboLineCtrlC* m_pLineLength = nullptr;
    GUI::ComboLineCtrlC* m_pStartChainage = nullptr;
    GUI::ComboLineCtrlC* m_pHeight = nullptr;
    OBS::ObserverC m_lineObserver{[this](int, int) { ShowLine(); }};
};

}  // namespace DCW
