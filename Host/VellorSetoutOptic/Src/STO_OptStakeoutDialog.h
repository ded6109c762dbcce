#pragma once

#include "STO_StakePageDialog.h"
#include "STO_StakeoutDialog.h"

namespace GUI {
class ComboLineCtrlC;
}

namespace STO::OPT {

class OptStakeoutControllerC;

class OptStakeoutDialogC : public StakeoutDialogC {
public:
    explicit OptStakeoutDialogC(OptStakeoutControllerC* controller);

    GUI::StandardDialogC* CreateStakePage() override;
};

/// Adds what the person at the instrument calls out, and the reflector with its height.
class OptStakePageDialogC : public StakePageDialogC {
public:
    explicit OptStakePageDialogC(OptStakeoutControllerC* controller);

    void FillPointList() override;
    void RefreshControls() override;

protected:
    StringC GetWaitingText() const override;

private:
    GUI::ComboLineCtrlC* m_pFromInstrument;  ///< held by the page
};

}  // namespace STO::OPT
