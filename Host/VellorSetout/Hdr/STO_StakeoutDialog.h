#pragma once

#include "API_Export.h"
#include "GUI_TabbedDialog.h"
#include "OBS_Command.h"

namespace GUI {
class StandardDialogC;
}

namespace STO {

class StakeoutControllerC;
class StakeoutModelC;

/// The map with the stake page, and the pages that an application adds before OnInitDialog of this class.
class VELLOR_EXPORT StakeoutDialogC : public OBS::CommandC, public GUI::TabbedDialogC {
public:
    enum PageT { PG_Stake = 1 };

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
    StakeoutControllerC* m_pController;
    StakeoutModelC* m_pModel;
    int m_iStakeValue;
};

}  // namespace STO
