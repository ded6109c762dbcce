#pragma once

#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"

#include <functional>
#include <initializer_list>
#include <utility>
#include <vector>

namespace ABL {
class DataManagementPointCtrlC;
}
namespace GUI {
class CheckBoxCtrlC;
class ComboLineCtrlC;
}  // namespace GUI

namespace DCW {

struct ConfigModelDataC;

/// A page of settings, each tied to its line. What depends on another one is hidden until it counts.
class SettingsPageDialogC : public GUI::StandardDialogC {
public:
    SettingsPageDialogC(ConfigModelDataC& settings, int helpId);

    void RefreshControls() override;
    void UpdateData() override;

protected:
    // The controls are the page's.
    GUI::CheckBoxCtrlC* AddBox(int label, bool& setting);
    GUI::ComboLineCtrlC* AddLength(int label, double& setting, double min, double max);
    GUI::ComboLineCtrlC* AddChoice(int label, short& setting, std::initializer_list<std::pair<int, int>> entries);

    virtual void ShowWhatCounts() = 0;

    ConfigModelDataC& m_settings;
    std::vector<std::function<void()>> m_show;
    std::vector<std::function<void()>> m_take;

private:
    OBS::ObserverC m_observer{[this](int, int) { ShowWhatCounts(); }};
};

/// What happens when joints are cut.
class GeneralPageDialogC : public SettingsPageDialogC {
public:
    explicit GeneralPageDialogC(ConfigModelDataC& settings);

private:
    void ShowWhatCounts() override;

    GUI::CheckBoxCtrlC* m_pPromptForPUP;
    GUI::ComboLineCtrlC* m_pPUPLengthLimit;
};

/// What is compared before a weld is stored.
class ChecksPageDialogC : public SettingsPageDialogC {
public:
    explicit ChecksPageDialogC(ConfigModelDataC& settings);

private:
    void ShowWhatCounts() override;

    GUI::CheckBoxCtrlC* m_pCheckWeldAdjacentJoints;
    GUI::ComboLineCtrlC* m_pWeldAdjacentJointsLengthLimit;
    GUI::ComboLineCtrlC* m_pWeldAdjacentJointsLengthType;
    GUI::CheckBoxCtrlC* m_pCheckWeldReferenceLineOffset;
    GUI::ComboLineCtrlC* m_pWeldReferenceLineOffsetLimit;
};

/// Where the height of the ground comes from, and how deep a weld has to lie.
class HeightsPageDialogC : public SettingsPageDialogC {
public:
    explicit HeightsPageDialogC(ConfigModelDataC& settings);

private:
    void ShowWhatCounts() override;

    GUI::CheckBoxCtrlC* m_pComputeDepthOfCover;
    GUI::ComboLineCtrlC* m_pCoverReference;
    GUI::ComboLineCtrlC* m_pHorizontalDistanceLimit;
    ABL::DataManagementPointCtrlC* m_pFixedHeightPoint;
    GUI::CheckBoxCtrlC* m_pCheckWeldDepthOfCover;
    GUI::ComboLineCtrlC* m_pWeldDepthLimit;
};

}  // namespace DCW
