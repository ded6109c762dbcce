/*
 * Builds the stakeout dialog for satellite positioning, whose stake page adds lines for 3D quality
 * and antenna height, fed by the controller's survey model, to the base page.
 */
#include "STO_GpsStakeoutDialog.h"

#include "ABL_CreateCtrl.h"
#include "GUI_BaseCtrl.h"
#include "STO_GpsStakeoutController.h"
#include "STO_StoGpsStakeoutModel.h"
#include "STO_Texts.h"

namespace STO::GPS {

GpsStakeoutDialogC::GpsStakeoutDialogC(GpsStakeoutControllerC* controller, StoGpsStakeoutModelC* model, int stakeValue)
    : StakeoutDialogC(controller, model, stakeValue)
{
}

GUI::StandardDialogC* GpsStakeoutDialogC::CreateStakePage()
{
    return new GpsStakePageDialogC(RESOURCES, static_cast<GpsStakeoutControllerC*>(GetController()), GetStakeValue());
}

GpsStakePageDialogC::GpsStakePageDialogC(int applicationId, GpsStakeoutControllerC* controller, int stakeValue)
    : StakePageDialogC(applicationId, controller, stakeValue)
{
    for (const int kind : {ABL::SMC_TYP_Quality3D, ABL::SMC_TYP_AntennaHeight}) {
        // A kind for which CreateCtrl returns null is left out of the page.
        if (GUI::BaseCtrlC* const line = ABL::CreateCtrl(kind, controller->GetSurveyModel())) {
            AddCtrl(line);
        }
    }
}

}  // namespace STO::GPS
