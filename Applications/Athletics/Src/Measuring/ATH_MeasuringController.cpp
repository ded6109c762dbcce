/*
 * Carries a distance from the key press to a point with three coordinates, and an attempt from its
 * athlete's id to the scoreboard. Screens start with Measure(), refuse keys through IsTooEarly()
 * while the instrument is busy, read GetMeasuredPoint() and end with FinishMeasurement(), so that
 * one distance is not used twice. Declaring screens take the athlete's id from the survey model's
 * point id, report with Send(), and call Finish() to store and clear the attempt.
 */
#include "ATH_MeasuringController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_Ctrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "TPI_Sensor.h"

namespace ATH {

MeasuringControllerC::MeasuringControllerC(AppModelC* model)
{
    constexpr int guard = 55;
    VERIFY(SetModel(model));
    SetSurveyModel(new TBL::SurveyModelC);
    GetSurveyModel()->SetTarget(TBL::SurveyModelC::TG_Prism);  // it is held on the mark itself
    VERIFY(AddGuardController(guard, CreateMeasStartController()));
}

void MeasuringControllerC::OnControllerActivated()
{
    // An empty id would become the job's next one.
    const StringC id = GetSurveyModel()->GetPointId();
    Activate();
    GetSurveyModel()->SetPointId(id);
    if (TPI::MeasDataC config = TPI::Sensor()->GetConfig(); config.GetEDMMode() == SDI::OPTMeasDataC::EM_Averaging) {
        // Borrowed before the new mode is put in force, so that OnControllerClosed() can give the
        // old one back.
        m_mode.Borrow();  // no page here ends a mean
        config.SetEDMMode(SDI::OPTMeasDataC::EM_Standard);
        config.PutInForce();
    }
    BaseCONFControllerC::OnControllerActivated();
}

void MeasuringControllerC::OnControllerClosed(int exitCode)
{
    MeasurementC::OnControllerClosed(exitCode);
    m_mode.GiveBack();
    BaseCONFControllerC::OnControllerClosed(exitCode);
}

bool MeasuringControllerC::ConfirmClose(bool leaving)
{
    // The first try to leave only ends the measurement and keeps the screen open; the next one
    // reaches the check of the base class.
    if (leaving && IsMeasuring()) {
        StopMeasurement();
        return false;
    }
    return BaseCONFControllerC::ConfirmClose(leaving);
}

/// A distance without a place looks as if nothing had been measured.
void MeasuringControllerC::OnMeasurementEvent(int event, int state)
{
    MeasurementC::OnMeasurementEvent(event, state);
    if (event == TBL::ME_Completed && GetMeasuredPoint().IsEmpty()) {
        GUI::ShowInfoText(StringC(0, HT_NoStation));
    }
}

void MeasuringControllerC::Measure()
{
    // While the instrument is on hold the key does nothing; the message is for a start that
    // failed.
    if (!IsOnHold() && !StartDist()) {
        GUI::ShowHostMessage(HT_NotMeasured);
    }
}

bool MeasuringControllerC::IsTooEarly()
{
    if (!IsOnHold()) {
        return false;
    }
    GUI::ShowInfoText(Text(I_ATH_BUSY));
    return true;
}

void MeasuringControllerC::FinishMeasurement()
{
    StopMeasurement();
    TPI::Sensor()->ResetDist();
    m_bUnsaved = false;
}

GMP::Point3DC MeasuringControllerC::GetMeasuredPoint() const
{
    constexpr int space = 3;
    const SDI::PositionC position = GetSurveyModel()->GetCurrentPosition();
    // A position with only easting and northing comes back as an empty point, so callers test
    // IsEmpty() before they use it.
    if (position.GetNumOfDimensions() != space) {
        return {};
    }
    return {position.GetEasting(), position.GetNorthing(), position.GetHeight()};
}

DeclaringControllerC::DeclaringControllerC(AppModelC* model) : MeasuringControllerC(model)
{
    // Any notification of the survey model clears m_bIdUsed, not only typing, which is why
    // OnControllerActivated() saves and restores the flag.
    m_idObserver.Attach(GetSurveyModel()->GetSubject());
}

void DeclaringControllerC::OnControllerActivated()
{
    const bool isIdUsed = m_bIdUsed;
    MeasuringControllerC::OnControllerActivated();
    m_bIdUsed = isIdUsed;  // it puts the number back, which nobody has typed
}

int DeclaringControllerC::GetLeavingQuestion() const
{
    return GetAppModel().IsLogged() ? M_ATH_EXIT_WITHOUT_SENDING : M_ATH_EXIT_WITHOUT_STORE;
}

StringC DeclaringControllerC::TakeAthleteId()
{
    const StringC id = GetSurveyModel()->GetPointId();
    if (id.IsEmpty()) {
        GUI::ShowInfoText(Text(M_ATH_NO_ATHLETE));
        GetCtrl(CT_AthleteId)->SetFocus();
    }
    return id;
}

bool DeclaringControllerC::Send(bool isValid, double mark)
{
    constexpr unsigned notSent = 8605;
    if (GetAppModel().SendResult(GetAppModel().GetEvent().m_strAthleteId, isValid, mark)) {
        return true;
    }
    GUI::Tell(notSent, GUI::FormatText(APP_ID, M_ATH_MEASURE_SEND_BAD, int{AppModelC::GetConfigModel().m_uPort}),
              GUI::MessageDialogC::MT_Error);
    // The attempt stays in the model, as it is Finish() that clears it, and its id stays marked
    // until the survey model notifies again.
    m_bIdUsed = true;
    return false;
}

// The order matters: the attempt is stored before it is cleared, and AS_Sent is set after both, so
// that observers such as the dialog redraw from the finished state. A failure of the log is told
// last, after the notice.
void DeclaringControllerC::Finish(bool isLogged, int notice)
{
    GetAppModel().StoreEvent();
    GetAppModel().ClearEvent();
    GetSurveyModel()->SetPointId(StringC());  // or the next attempt could count for this athlete
    FinishMeasurement();
    GetAppModel().SetState(AppModelC::AS_Sent);
    GetCtrl(CT_AthleteId)->SetFocus();
    GUI::ShowInfoText(Text(notice));
    TellUnlessLogged(isLogged);
}

}  // namespace ATH
