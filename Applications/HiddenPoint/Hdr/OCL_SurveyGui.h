#pragma once

#include "ABL_QuickCodeHandler.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "OBS_Observer.h"

#include <functional>

namespace GUI {
class ComboLineCtrlC;
}

namespace OCL {

class OCLModelC;

/// The measuring screen.
class SurveyTabbedDlgC : public GUI::TabbedDialogC {
public:
    /// @param onCode called after a code was typed in digits; the model has it then
    SurveyTabbedDlgC(OCLModelC& model, std::function<void()> onCode);

    void OnDialogActivated() override;
    bool OnKeyDown(int code) override;

private:
    ABL::QuickCodeHandlerC m_quickCode;
    std::function<void()> m_onCode;
};

/// The reflector that is being measured, and the length of the rod, which some change from point to point.
class HptSurveyPageDialogC : public GUI::StandardDialogC {
public:
    enum { CT_RodLength = 1 };

    /// @param onLength called after another length of the rod was entered; the settings have it then
    HptSurveyPageDialogC(OCLModelC& model, std::function<void()> onLength);

    void OnInitDialog() override;
    void RefreshControls() override;
    void UpdateData() override;

private:
    OCLModelC& m_model;
    std::function<void()> m_onLength;
    GUI::ComboLineCtrlC* m_pRodLength = nullptr;  ///< held by the page
    OBS::ObserverC m_lengthObserver{[this](int, int) { UpdateData(); }};
    OBS::ObserverC m_configObserver{[this](int, int) { RefreshControls(); }};
};

}  // namespace OCL
