#pragma once

#include "API_Export.h"
#include "GUI_TabbedDialog.h"
#include "OBS_Command.h"

#include <vector>

namespace GUI {
class StandardDialogC;
}

namespace STO {

class StakeoutControllerC;
class StakeoutModelC;

/// The map with the stake page, and the pages that an application adds before OnInitDialog of this class. Behind the
/// stake page comes the display mask that the settings name.
class VELLOR_EXPORT StakeoutDialogC : public OBS::CommandC, public GUI::TabbedDialogC {
public:
    enum PageT { PG_Stake = 1, PG_Mask = 2 };

    StakeoutDialogC(StakeoutControllerC* controller, StakeoutModelC* model, int stakeValue);

    int GetStakeValue() const { return m_iStakeValue; }

    /// Base: a StakePageDialogC. The dialog puts it in front of the others as PG_Stake.
    virtual GUI::StandardDialogC* CreateStakePage();
    using GUI::TabbedDialogC::SetTitle;
    /// Base: the item "MainTitle", else the host's own.
    virtual void SetTitle();

    void OnInitDialog() override;
    void OnDialogActivated() override;

protected:
    StakeoutControllerC* GetController() const { return m_pController; }

private:
    void UpdateMaskPage();

    StakeoutControllerC* m_pController;
    StakeoutModelC* m_pModel;
    int m_iStakeValue;
    int m_iMask = -1;  ///< that the page shows, with its lines
    std::vector<int> m_maskLines;
};

}  // namespace STO
