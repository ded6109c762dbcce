#pragma once

#include "GUI_Controller.h"
#include "GUI_GraphMenuDialog.h"
#include "OBS_Observer.h"

#include <vector>

namespace WP {

class RoadTabbedDialogC;

/// An entry of the tools menu.
struct ToolT {
    int m_iCommand;  ///< with which the menu closes
    StringC m_strIcon;
    StringC m_strFocusIcon;
    StringC m_strTitle;
};

/// Tools of the stake screen's own. The others are commands of the host.
enum StakeToolT {
    TL_ZigZag = 10100,
    TL_SameDirection = 10101,
    TL_ManualCodes = 10102,
    TL_StoreTemplate = 10103,
    TL_LoadTemplate = 10104,
    TL_CutSheet = 10105,
};

/// What the active setout offers now, with this frame of the stake pages.
std::vector<ToolT> GetTools(RoadTabbedDialogC& dialog);

class ExtrasMenuDlgC : public GUI::GraphMenuDialogC {
public:
    explicit ExtrasMenuDlgC(const std::vector<ToolT>& tools);
};

/// Closes with the command that was chosen.
class ExtrasMenuControllerC : public GUI::ControllerC {
public:
    explicit ExtrasMenuControllerC(std::vector<ToolT> tools);

    void OnInitController() override;

private:
    void OnItemChosen(int event, int command);

    std::vector<ToolT> m_tools;
    OBS::ObserverC m_choice;
};

}  // namespace WP
