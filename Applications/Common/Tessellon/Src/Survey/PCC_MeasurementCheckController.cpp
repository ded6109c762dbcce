/*
 * Puts the host's measurement start in front as a guard when an instrument is available, then
 * closes itself.
 */
#include "PCC_MeasurementCheckController.h"

#include "API_Assert.h"
#include "GUI_StandardDialog.h"
#include "TBL_Instrument.h"
#include "TBL_SurveyModel.h"

namespace PCC {

MeasurementCheckController::MeasurementCheckController()
{
    constexpr int measStart = 1;
    constexpr int dialog = 1;

    SetSurveyModel(new TBL::SurveyModelC);
    if (TBL::IsAvailable()) {
        VERIFY(AddGuardController(measStart, CreateMeasStartController(TBL::MSF_Null)));
    }
    VERIFY(AddDialog(dialog, new GUI::StandardDialogC, true));
}

void MeasurementCheckController::OnControllerActivated()
{
    GUI::ControllerC::OnControllerActivated();
    // There is nothing to show here, so activation ends at once with the continue code.
    GUI::ControllerC::Close(EC_KEY_CONT, false);
}

}  // namespace PCC
