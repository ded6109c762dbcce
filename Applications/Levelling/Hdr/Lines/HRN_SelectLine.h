#pragma once

#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"

namespace GUI {
class ComboLineCtrlC;
}

namespace HRN {

class ModelC;

/// The chosen line with all that is known of it.
class SelectLineDialogC : public GUI::StandardDialogC {
public:
    explicit SelectLineDialogC(ModelC* model);

    void OnInitDialog() override;
    void RefreshControls() override;

    static constexpr int LN_Line = 1;

private:
    ModelC& m_model;
    // Held by the page.
    GUI::ComboLineCtrlC* m_pLineId = nullptr;
    GUI::ComboLineCtrlC* m_pDescription = nullptr;
    GUI::ComboLineCtrlC* m_pOperator = nullptr;
    GUI::ComboLineCtrlC* m_pDate = nullptr;
    GUI::ComboLineCtrlC* m_pTime = nullptr;
    GUI::ComboLineCtrlC* m_pStatus = nullptr;
    GUI::ComboLineCtrlC* m_pTotalDistance = nullptr;
    GUI::ComboLineCtrlC* m_pDistanceBalance = nullptr;
};

/// Chooses the line that is measured next.
class SelectLineControllerC : public GUI::ControllerC {
public:
    explicit SelectLineControllerC(ModelC* model);

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override;
    void OnF5Pressed() override;

private:
    enum ChildT { CTL_Data = 1 };

    void UpdateKeys();

    ModelC& m_model;
    SelectLineDialogC* m_pDialog = nullptr;  ///< held by this controller
};

}  // namespace HRN
