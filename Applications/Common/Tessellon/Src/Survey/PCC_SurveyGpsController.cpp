/*
 * Ties the function keys and the closing of the screen to the state of a GNSS occupation. In
 * measure mode F1 moves the occupation on; a running occupation holds back F4 and leaving, and an
 * occupied point is put before the user when F1 is pressed in the results or the screen is to
 * close. AskToStore() settles such a point through Store() or Reset(), and its result tells the
 * caller whether it may go on.
 */
#include "PCC_SurveyGpsController.h"

#include "ABL_IdGenerator.h"
#include "ABL_SystemState.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_Message.h"
#include "ODM_DbApplication.h"
#include "PCC_Tokens.h"

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

}  // namespace

bool SurveyGpsController::IsSensorAvailable()
{
    return ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Gnss) &&
           ABL_SystemState()->IsSensorPresent(ABL::SystemStateC::SK_Gnss);
}

void SurveyGpsController::OnInitController()
{
    // The option is bound, reset and switched on before the base class initialises, so that step
    // already finds it on.
    constexpr int optionKey = 8;

    GetOption()->Bind(optionKey, this);
    GetOption()->Reset();
    GetOption()->SetOn(true);
    SurveyController::OnInitController();
}

void SurveyGpsController::OpenSurveyContainer()
{
    OpenContainer(ODM::DbApplicationC::RK_Gnss, SDI::PositionC::CSRC_Gnss);
}

void SurveyGpsController::UpdateDisplay(int state)
{
    API::Log(CHANNEL, 3, "UpdateDisplay(%d)", state);
    // In the results, or under another screen, F1 has a different meaning, so its text must not be
    // replaced.
    if (!HasMeasureKeys()) {
        return;
    }
    SetKey(F1, GetGoOnText());
    RefreshKeys();
}

void SurveyGpsController::OnF1Pressed()
{
    if (!IsMeasureMode()) {
        // F4 lets an occupied point pass to the results, so it can still be waiting here and has
        // to be settled before F1 does its work.
        if (GetMeasState() != MS_Occupied || AskToStore()) {
            SurveyController::OnF1Pressed();
        }
    } else {
        if (GetMeasState() == MS_Ready) {
            EndPicking();
            ClearSelection();  // the values of a tapped point would pass for those of the new one
        }
        GoOn();
    }
}

void SurveyGpsController::OnF4Pressed()
{
    if (!TellOccupation()) {  // nothing in the results would show that it goes on
        SurveyController::OnF4Pressed();
    }
}

/// True while one runs.
bool SurveyGpsController::TellOccupation()
{
    if (GetMeasState() != MS_Occupying) {
        return false;
    }
    GUI::ShowInfoText(StringC(AT_AppId, I_PCC_OCCUPATION_RUNS_TOK));
    return true;
}

/// The occupied point. False when it is still neither stored nor given up.
bool SurveyGpsController::AskToStore()
{
    StopOccupation();
    const int answer = GUI::ShowHostMessage(HT_ConfirmStore);
    if (answer == GUI::MessageDialogC::MBR_Yes) {
        return Store();
    }
    if (answer == GUI::MessageDialogC::MBR_No) {
        Reset(true);
        return true;
    }
    // Any answer but yes or no keeps the point, and the caller has to stay where it is.
    return false;
}

void SurveyGpsController::OnSHF3Pressed()
{
    GetOption()->SetOn(!GetOption()->IsOn());
}

bool SurveyGpsController::ConfirmClose(bool leaving)
{
    if (!leaving) {  // another instrument was chosen
        StopOccupation();
        // The state is read after the stop, so a point that the stop leaves occupied is asked
        // about too.
        if (GetMeasState() == MS_Occupied && !AskToStore()) {
            ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss);  // which still has its point
            return false;
        }
        return SurveyController::ConfirmClose(leaving);
    }
    if (TellOccupation()) {
        return false;
    }
    if (GetMeasState() == MS_Occupied) {
        // Leaving is refused whatever the answer: this key press settles the point, and the next
        // one closes.
        AskToStore();
        return false;
    }
    return SurveyController::ConfirmClose(leaving);
}

void SurveyGpsController::OnControllerClosed(int exitCode)
{
    API::Log(CHANNEL, 3, "SurveyGpsController::OnControllerClosed(%d)", exitCode);
    SensorSurveyController::OnControllerClosed(exitCode);
}

bool SurveyGpsController::Store()
{
    // A failure returns before the number advances and before Reset(), so the point is still there
    // for another attempt under the same number.
    if (IsOnHold() || !PrepareStore() || !StoreMeasured()) {
        return false;
    }
    GetIdGenerator()->Advance();
    ClearSelection();
    Reset(true);
    return true;
}

}  // namespace PCC
