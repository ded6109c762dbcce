#pragma once

#include "GUI_StandardDialog.h"
#include "HRN_Model.h"
#include "OBS_Observer.h"

#include <array>

namespace GUI {
class ComboLineCtrlC;
}

namespace HRN {

/// The backsight above, below it the foresight or the intermediate sight. The title tells what is measured next.
class SurveyDialogC : public GUI::StandardDialogC {
public:
    explicit SurveyDialogC(ModelC& model);

    /// False, and the focus on its line, when the next sight has no reflector height yet.
    bool ValidateReflectorHeight();
    /// Where the surveyor goes on.
    void FocusNextSight();

    void OnInitDialog() override;
    void OnDialogActivated() override;
    void RefreshControls() override;
    void OnFocusedCtrlChanged(int ctrlId) override;
    void OnCtrlTapped(int ctrlId) override;

private:
    enum LineT {
        LN_BsPointId = 1,
        LN_BsElevation,
        LN_BsReflectorHeight,
        LN_BsHeightDiffFace1,
        LN_BsHeightDiffFace2,
        LN_BsHeightAverage,
        LN_InstrumentElevation,
        LN_FsPointId,
        LN_FsReflectorHeight,
        LN_FsHeightDiffFace1,
        LN_FsHeightDiffFace2,
        LN_FsHeightAverage,
        LN_FsElevation,
    };

    GUI::ComboLineCtrlC& GetLine(int line) const { return *m_lines[static_cast<std::size_t>(line)]; }
    void ShowValue(int line, double value, bool isKnown) const;
    void ShowSight(const LevelPointC& sight, int firstLine, bool hasMean) const;
    void OnCtrlValueChanged(int line);
    void RefreshTitle();
    bool IsNothingMeasured() const;

    ModelC& m_model;
    ModelC::SightKindT m_nextSight = ModelC::SK_None;                ///< before a line was tapped
    std::array<GUI::ComboLineCtrlC*, LN_FsElevation + 1> m_lines{};  ///< held by the page, by their ids
    OBS::ObserverC m_inputObserver;
};

}  // namespace HRN
