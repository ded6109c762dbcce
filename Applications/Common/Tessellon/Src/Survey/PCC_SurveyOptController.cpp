/*
 * Runs the survey with a total station, where the texts and effects of F1 to F3 follow the
 * measuring state: ready, measuring or averaging. Outside measure mode these keys pass to the
 * results. ContinueMeas() shows a new position ahead of the storing step, while F3 calls Store()
 * directly, which projects the position itself. Changing to the results and closing both stop the
 * measurement before the base class takes over.
 */
#include "PCC_SurveyOptController.h"

#include "ABL_IdGenerator.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_Message.h"
#include "ODM_DbApplication.h"
#include "TBL_Instrument.h"
#include "TPI_Sensor.h"

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

}  // namespace

bool SurveyOptController::ConfirmStation()
{
    return MayMeasure();
}

bool SurveyOptController::IsSensorAvailable()
{
    return TBL::IsAvailable();
}

void SurveyOptController::OpenSurveyContainer()
{
    OpenContainer(ODM::DbApplicationC::RK_TotalStation, SDI::PositionC::CSRC_TotalStation);
}

void SurveyOptController::UpdateDisplay(int state)
{
    API::Log(CHANNEL, 3, "UpdateDisplay(%d)", state);
    if (!HasMeasureKeys()) {
        return;
    }
    // The mean of averaged distances is taken by F1 and dropped by F2.
    SetKey(F1, StringC(0, state == MS_Ready ? HT_MeasureOptic : HT_Stop));
    if (state == MS_Measuring) {
        RemoveKey(F2);
    } else {
        SetKey(F2, StringC(0, state == MS_Ready ? HT_Distance : HT_Clear));
    }
    SetKey(F3, StringC(0, HT_Store));
    // Hidden while averaging, when OnF3Pressed() ignores the key: the mean has to be taken or
    // dropped first.
    ShowKey(F3, state != MS_Averaging);
    RefreshKeys();
}

void SurveyOptController::OnF1Pressed()
{
    if (!IsMeasureMode()) {
        SurveyController::OnF1Pressed();
    } else if (GetMeasState() == MS_Averaging) {
        EndAveraging();
    } else if (GetMeasState() == MS_Measuring) {
        StopMeasurement();
    } else {
        EndPicking();
        ClearSelection();
        ExecuteAll();
    }
}

void SurveyOptController::OnF2Pressed()
{
    if (!IsMeasureMode()) {
        SurveyController::OnF2Pressed();
        return;
    }
    // A distance alone also gives new values, so a tapped point must give way here as it does for
    // F1.
    EndPicking();
    ClearSelection();
    if (GetMeasState() == MS_Averaging) {
        StopMeasurement();
        // The sensor's distance goes with the averaging that was stopped, so F2 starts afresh next
        // time.
        TPI::Sensor()->ResetDist();
    } else if (!StartDist()) {
        GUI::ShowHostMessage(HT_NotMeasured);
    }
}

void SurveyOptController::OnF3Pressed()
{
    if (IsMeasureMode()) {
        if (GetMeasState() != MS_Averaging) {
            Store();
        }
    } else {
        SurveyController::OnF3Pressed();
    }
}

bool SurveyOptController::ConfirmClose(bool leaving)
{
    // The first attempt to leave just stops the measurement and the screen stays; a second one,
    // with nothing running, goes on to the base class. A change of instrument isn't held up here.
    if (leaving && IsMeasuring()) {
        StopMeasurement();
        return false;
    }
    return SurveyController::ConfirmClose(leaving);
}

void SurveyOptController::OnControllerClosed(int exitCode)
{
    API::Log(CHANNEL, 3, "SurveyOptController::OnControllerClosed(%d)", exitCode);
    StopMeasurement();
    SensorSurveyController::OnControllerClosed(exitCode);
}

void SurveyOptController::SwitchToResults()
{
    StopMeasurement();
    TPI::Sensor()->ResetDist();
    SensorSurveyController::SwitchToResults();
}

bool SurveyOptController::Store()
{
    // The checks run from left to right, so nothing is prepared without a measurement or while on
    // hold.
    if (!HasMeasurement() || IsOnHold() || !PrepareStore()) {
        return false;
    }
    ClearSelection();
    ProjectMeasuredPosition();  // in view also while it can't be stored
    if (!StoreMeasured()) {
        return false;
    }
    // A measurement that still runs keeps its distance; in the other states the distance is
    // dropped once its point is stored.
    if (GetMeasState() != MS_Measuring) {
        TPI::Sensor()->ResetDist();
    }
    AfterStore();
    // Reached after a successful store alone, so a failed attempt uses up no point number.
    GetIdGenerator()->Advance();
    ShowWhetherStored();
    return true;
}

bool SurveyOptController::ContinueMeas(int error, int step, int next)
{
    constexpr int store = 5;

    API::Log(CHANNEL, 3, "ContinueMeas(%d,%d,%d)", error, step, next);
    if (error == 0 && next == store) {  // after a failure the position is still that of the last point
        ProjectMeasuredPosition();
    }
    // Errors are passed on unchanged; the override adds the display and leaves the sequence to the
    // base class.
    return MeasurementC::ContinueMeas(error, step, next);
}

void SurveyOptController::OnTargetPointMeasFinished(int result)
{
    API::Log(CHANNEL, 3, "OnTargetPointMeasFinished(%d)", result);
    MeasurementC::OnTargetPointMeasFinished(result);
}

}  // namespace PCC
