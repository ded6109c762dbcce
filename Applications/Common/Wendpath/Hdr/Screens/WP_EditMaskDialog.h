#pragma once

#include "GUI_ModelHandler.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "WP_InfoPageConfig.h"

#include <array>

namespace ABL {
class DisplayMaskCtrlC;
}
namespace GUI {
class CheckBoxCtrlC;
class ComboLineCtrlC;
}  // namespace GUI

namespace WP {

class RoadConfigModelC;

/// Page on which the user puts the lines of the active setout's information page together, and chooses whether a page
/// of survey values is shown beside it.
class EditMaskDialogC : public GUI::StandardDialogC {
public:
    explicit EditMaskDialogC(RoadConfigModelC* settings);

    /// For the key that edits the survey page.
    bool FocusDisplayMask();
    /// With the other settings: to turn to another page is not to accept this one.
    void Store();

    void OnInitDialog() override;
    void RefreshControls() override;
    void OnF4Pressed() override;    ///< no line shows anything
    void OnSHF5Pressed() override;  ///< every line shows its default

private:
    RoadConfigModelC& GetSettings() const;
    /// Null, and reported, without an active setout that has such a page.
    InfoPageConfigC* FindInfoPage() const;
    void SelectLines(bool defaults);
    void OnShowChanged();
    bool StoreDisplayMask();

    GUI::ModelHandlerC m_settings;
    OBS::ObserverC m_showObserver;
    OBS::ObserverC m_maskObserver;
    // Held by the dialog.
    GUI::CheckBoxCtrlC* m_pShowDspMaskCheckBox = nullptr;
    ABL::DisplayMaskCtrlC* m_pDspMaskCtrl = nullptr;
    std::array<GUI::ComboLineCtrlC*, InfoPageConfigC::LINE_COUNT> m_lines{};
};

}  // namespace WP
