/*
 * Declares the stakeout dialog for satellite positioning and the stake page that it creates
 * through CreateStakePage, which a derived dialog can override to put in a page of its own.
 */
#pragma once

#include "API_Export.h"
#include "STO_StakePageDialog.h"
#include "STO_StakeoutDialog.h"

namespace STO::GPS {

class GpsStakeoutControllerC;
class StoGpsStakeoutModelC;

class VELLOR_EXPORT GpsStakeoutDialogC : public StakeoutDialogC {
public:
    GpsStakeoutDialogC(GpsStakeoutControllerC* controller, StoGpsStakeoutModelC* model, int stakeValue);

    /// A GpsStakePageDialogC.
    GUI::StandardDialogC* CreateStakePage() override;
};

/// Adds the quality of the position.
class VELLOR_EXPORT GpsStakePageDialogC : public StakePageDialogC {
public:
    GpsStakePageDialogC(int applicationId, GpsStakeoutControllerC* controller, int stakeValue);
};

}  // namespace STO::GPS
