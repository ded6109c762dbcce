/*
 * Runs the measuring, storing and telescope turning of the plumbing application, by hand or at
 * intervals. A completed measurement, or the mean of two faces, goes from the survey model through
 * CalculateDeviation into the application model; Store then takes it to the job, the interface and
 * the log. Three flags steer this: m_bMeasuredSinceKept says that there is something new to keep,
 * m_bFace1Kept that the second face is due, and m_bMeasuringByItself that nobody is there to
 * answer. A failed automatic measurement may be repeated at once or after a turn to the last
 * stored prism position.
 */
#include "PBR_PlumbMeasurement.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GMAT_Angle.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "OS_EventLoop.h"
#include "PBR_Models.h"
#include "PBR_Records.h"
#include "PBR_SessionGuard.h"
#include "PBR_Tokens.h"
#include "RSC_VoicePromptManager.h"
#include "SDI_Position.h"
#include "TBL_MeasProgram.h"
#include "TBL_MeasResults.h"
#include "TBL_TelescopeControllers.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

#include <utility>

namespace PBR {
namespace {

constexpr const char* LOG = "PBR_Plumbright";

StringC Text(int token)
{
    return StringC(AT_AppId, token);
}

}  // namespace

PlumbMeasurement::PlumbMeasurement()
{
    VERIFY(AddGuardController(CID_MeasStart, CreateMeasStartController()));
    // The line moves, and the reference point may have its points' id, too: their mean says nothing.
    GetMeasResults()->SetAveraging(false);
    GetMeasResults()->SetSource(SDI::PositionC::CSRC_TotalStation);
}

AppModel& PlumbMeasurement::GetAppModel() const
{
    // The cast is not checked, so an AppModel must have been set before a method that comes
    // through here is called.
    return static_cast<AppModel&>(*GetModel());
}

/// With the first point that is stored from it: a look at another reference changes nothing in the job.
void PlumbMeasurement::WriteReferenceRecord()
{
    const AppModel& model = GetAppModel();
    GetMeasResults()->SetApplication(GetReferenceRecord(model.GetReferenceId(), model.GetReferencePosition()));
}

StringC PlumbMeasurement::GetLineId() const
{
    const auto& settings = GetAppModel().GetSettings();
    // Store compares the current point id with this one to find out whether the point still bears
    // the name made for the line.
    return MakePointId(GetAppModel().GetReferenceId(), settings.m_iAffixType, settings.m_strAffix);
}

void PlumbMeasurement::UpdateNextPointId()
{
    GetAppModel().GetSurveyModel()->SetPointId(GetLineId());
}

// Measuring.

bool PlumbMeasurement::ExecuteAll()
{
    GetAppModel().ResetResult();
    RefreshPages();  // the instrument may not even begin
    // A face kept before this start must not be paired with one measured after it.
    m_bFace1Kept = false;
    return GetAppModel().GetSettings().m_bTwoFaces ? StartTwoFaces(1, 1, 1) : MeasurementC::ExecuteAll();
}

void PlumbMeasurement::CaptureFace1()
{
    // Own copies of both faces are needed, because CreateTwoFaceAverage compares them when the
    // survey model has moved on to the second.
    m_face1 = GetSurveyModel()->GetCurrentMeasurement();
    m_bFace1Kept = true;
    MeasurementC::CaptureFace1();
}

void PlumbMeasurement::CaptureFace2()
{
    m_face2 = GetSurveyModel()->GetCurrentMeasurement();
    MeasurementC::CaptureFace2();
}

void PlumbMeasurement::CreateTwoFaceAverage(bool flag)
{
    API::Log(LOG, 3, "CreateTwoFaceAverage: %d", flag);
    // Both faces must have been captured by now. A corrected second face has to be handed back
    // before the base class forms the mean, or the mean would still contain the uncorrected one.
    if (CorrectSecondFace(m_face1, m_face2)) {
        SetSecondFace(m_face2);
    }
    m_bFace1Kept = false;
    MeasurementC::CreateTwoFaceAverage(flag);
}

void PlumbMeasurement::CreateTwoFaceAverageResult(bool flag)
{
    API::Log(LOG, 3, "CreateTwoFaceAverageResult: %d", flag);
    // The base class goes first, since CalculateDeviation reads whatever the survey model holds as
    // current. Marking the result FK_Mean lets a refused storing be repeated without measuring a
    // face again.
    MeasurementC::CreateTwoFaceAverageResult(flag);
    m_bMeasuredSinceKept = true;
    GetAppModel().CalculateDeviation(SDI::OPTMeasDataC::FK_Mean);
    RefreshPages();
}

void PlumbMeasurement::OnMeasurementEvent(int event, int state)
{
    API::Log(LOG, 3, "OnDistMeasMethodEvent %d, %d", event, state);
    if (event == TBL::ME_Started) {
        GetAppModel().ResetResult();  // if this one fails, the one before must not stand for it
        m_bMeasuredSinceKept = false;
        RefreshPages();
    }
    if (event == TBL::ME_Completed) {
        m_bMeasuredSinceKept = true;
        // Calculated before the event is passed on, so that whatever the base class does with a
        // completed measurement finds the new deviation and not an empty result.
        GetAppModel().CalculateDeviation();
        RefreshPages();
    }
    MeasurementC::OnMeasurementEvent(event, state);
}

void PlumbMeasurement::OnTargetPointMeasFinished(int result)
{
    API::Log(LOG, 3, "OnTargetPointMeasFinished(%d)", result);
    MeasurementC::OnTargetPointMeasFinished(result);
    UpdateDisplay(GetMeasState());
    // Zero clears the count of failures and one adds to it; other results leave the count as it
    // is.
    if (result == 0) {
        m_interval.ClearFailures();
        if (m_bFace1Kept) {
            GUI::ShowInfoText(Text(I_PBR_SECOND_FACE));
        }
    }
    if (result != 1) {
        return;
    }
    // Failures are counted for measurements started by hand as well, but automatic measuring alone
    // acts on the answer. The argument tells whether a stored result exists whose position the
    // telescope could be turned to.
    const auto next = m_interval.CountFailure(m_lastResult.IsPresent());
    if (!m_bMeasuringByItself) {
        return;
    }
    if (next == IntervalMeasuring::ST_MeasureAgain) {
        ExecuteAll();
        return;
    }
    // Set before the turn begins, because OnActiveControllerClosed reads it to measure again once
    // the telescope has stopped. If turning was not the chosen step, or cannot be started, the
    // flag is taken back and the surveyor is told of the failure.
    m_bTurningToRetry = next == IntervalMeasuring::ST_TurnToPrism;
    if (!m_bTurningToRetry || !PositTelescope(m_lastResult.m_position)) {
        m_bTurningToRetry = false;
        GUI::ShowInfoText(Text(I_PBR_MEASURE_FAILED));
    }
}

// Storing.

void PlumbMeasurement::StoreOrChangeFace()
{
    if (IsOnHold()) {
        return;
    }
    // Nothing new has been measured and nothing is running, so there is nothing to keep. The text
    // depends on the reason: the second face is due, the result is in the job already, or there is
    // no measurement that counts.
    if (!m_bMeasuredSinceKept && !IsMeasuring()) {
        if (GetAppModel().HasResult() && (m_bFace1Kept || m_bInJob)) {
            GUI::ShowInfoText(Text(m_bFace1Kept ? I_PBR_SECOND_FACE : I_PBR_STORED_ALREADY));
        } else {  // what was measured for another reference, or only for the log, does not count
            GUI::ShowHostMessage(HT_NoMeasurement);
        }
        return;
    }
    // The steps run in the order in which they are appended. With two faces the first call gives
    // KeepFirst and ChangeFace, the second KeepSecond, Average and Store. With one face, or with a
    // mean that is ready, the program is Store alone.
    TBL::MeasProgramC program;
    // The mean of both faces is there already when its storing was refused.
    const bool isMean = GetAppModel().GetResult().m_angles.GetFaceKind() == SDI::OPTMeasDataC::FK_Mean;
    if (GetAppModel().GetSettings().m_bTwoFaces && !isMean) {
        // A measurement is still running here, otherwise the check further up would have returned.
        // A face that is not finished cannot be kept.
        if (!m_bMeasuredSinceKept) {
            GUI::ShowHostMessage(HT_NoMeasurement);
            return;
        }
        // Cleared now, so that another call before the next measurement cannot keep the same face
        // twice.
        m_bMeasuredSinceKept = false;
        // The telescope may have stayed in the first face, unplugged or stopped while it turned.
        if (!m_bFace1Kept || !AreBothFaces(m_face1, GetSurveyModel()->GetCurrentMeasurement())) {
            program.Append(TBL::MeasProgramC::MP_KeepFirst);
            program.Append(TBL::MeasProgramC::MP_ChangeFace);
            RunProgram(program, 0.0, 0.0, false);
            UpdateDisplay(GetMeasState());
            return;
        }
        program.Append(TBL::MeasProgramC::MP_KeepSecond);
        program.Append(TBL::MeasProgramC::MP_Average);
    }
    program.Append(TBL::MeasProgramC::MP_Store);
    RunProgram(program, 0.0, 0.0, false);
}

/// What was kept as the first of two is a measurement like any other.
void PlumbMeasurement::ForgetFirstFace()
{
    // The exchange clears the flag and tells whether it was set. If no face was kept,
    // m_bMeasuredSinceKept stays as it is, and a result that is already stored does not become new
    // again.
    if (std::exchange(m_bFace1Kept, false)) {
        m_bMeasuredSinceKept = GetAppModel().HasResult();
    }
}

/// It may be corrected after the measurement.
void PlumbMeasurement::FollowReflectorHeight()
{
    AppModel& model = GetAppModel();
    // A corrected height shows as a current position that differs from the one in the result. The
    // face is passed on, since recalculating a mean without it would take the face from the
    // current measurement.
    if (!(model.GetSurveyModel()->GetCurrentPosition() == model.GetResult().m_position)) {
        model.CalculateDeviation(model.GetResult().m_angles.GetFaceKind());
    }
}

void PlumbMeasurement::UpdateResult()
{
    // After storing, both flags are off, so a later change of height does not alter the result
    // that was stored.
    if ((m_bMeasuredSinceKept || m_bFace1Kept) && GetAppModel().HasResult()) {
        FollowReflectorHeight();
        RefreshPages();
    }
}

bool PlumbMeasurement::ValidateMeasData()
{
    API::Log(LOG, 3, "ValidateMeasData");
    if (m_bMeasuringByItself && GetSurveyModel()->GetPointId().IsEmpty()) {
        UpdateNextPointId();  // nobody is there to type one
    }
    if (!MeasurementC::ValidateMeasData()) {
        return false;
    }
    // The questions below need somebody to answer them. In automatic measuring the point goes
    // through, and ReportStored tells afterwards that it is out of tolerance.
    if (m_bMeasuringByItself) {
        return true;
    }
    if (GetSurveyModel()->GetCurrentPosition().GetNumOfDimensions() < 2) {  // somebody set the instrument up anew
        GUI::ShowInfoText(Text(M_PBR_NO_STATION));
        return false;
    }
    if (GetAppModel().IsCalculationMeasValid()) {
        return true;
    }
    using MessageT = GUI::MessageDialogC;
    StringC text;
    text.Format(Text(M_PBR_POSITION_DIFF), GUI::FormatValue(GetAppModel().GetResult().GetHorizontalDifference()));
    // The tolerance is a warning and not a limit: any answer other than Refuse lets the point be
    // stored.
    return GUI::ShowMessageBox(MessageT::MT_Warning, 0, text, MessageT::MBR_Ok | MessageT::MBR_Refuse) !=
           MessageT::MBR_Refuse;
}

bool PlumbMeasurement::Store()
{
    API::Log(LOG, 3, "Store");
    if (!HasMeasurement() || IsOnHold() || !PrepareStore()) {
        return false;
    }
    AppModel& model = GetAppModel();
    FollowReflectorHeight();
    // A point measured by hand goes to the job whatever the setting says; an automatic one may go
    // to the log or the interface alone.
    const bool toJob = !m_bMeasuringByItself || model.GetSettings().m_bStoreToJob;
    if (toJob && GetMeasResults()->GetApplication().IsNull()) {
        WriteReferenceRecord();
    }
    // The application is still null if the reference record could not be made. Returning here
    // leaves the flags untouched, so the same measurement can be stored again.
    if (toJob && (GetMeasResults()->GetApplication().IsNull() || !StorePoint(*GetMeasResults(), model.GetResult()))) {
        return false;
    }
    // The message, the log row and a later turn back to the prism work from this copy, which
    // outlives a reset of the model's result.
    m_lastResult = model.GetResult();
    if (toJob) {
        ReportStored();
    }
    if (model.GetSettings().m_bSendMessage) {
        model.SendResult(m_lastResult);
    }
    WriteLog();
    // ReportStored reads this flag to choose its text, so it may not be cleared any earlier.
    m_bMeasuringByItself = false;
    m_bMeasuredSinceKept = false;
    m_bInJob = toJob;
    RefreshPages();
    // Asked before AfterStore, which can change the point id. A name that the surveyor typed
    // differs from the line's id and is left to the base class.
    const bool isNamedAfterLine = model.GetSurveyModel()->GetPointId() == GetLineId();
    MeasurementC::AfterStore();
    if (isNamedAfterLine) {
        UpdateNextPointId();  // counted on, it would name another reference point
    }
    if (IsAutomatic()) {
        // Saved after the point id has been settled, so that a restart goes on with the next name
        // and not with the one just used.
        SessionGuard::Instance().Save(1, model);
    }
    UpdateDisplay(GetMeasState());
    return true;
}

void PlumbMeasurement::ReportStored()
{
    // By hand, ValidateMeasData deals with the tolerance by a question. The warning text is
    // therefore kept for automatic points, and they get no sound when they are out.
    const bool isOut = m_bMeasuringByItself && !GetAppModel().IsCalculationMeasValid();
    StringC text;
    text.Format(Text(isOut ? I_PBR_POINT_OUT_TOLERANCE : I_PBR_POINT_STORED), GetSurveyModel()->GetPointId());
    GUI::ShowInfoText(text);
    if (!isOut) {
        RSC::PlaySystemSound("AUTO_LOGGED_POINTS");
    }
}

void PlumbMeasurement::WriteLog()
{
    AppModel& model = GetAppModel();
    ResultLog& log = model.GetLog();
    const auto& settings = model.GetSettings();
    // Once the log is disabled the space is not checked again, which keeps the message from coming
    // back with every point.
    if (!log.IsLogDisabled() && (settings.m_bLog || settings.m_bStoreToJob) && ResultLog::IsDeviceFull()) {
        log.DisableLog();
        // Not from here: while it waits for an answer, automatic measuring goes on.
        OS::EventLoopC::Get().Post([] { GUI::Tell(9003, Text(M_PBR_NO_FREE_SPACE)); });
    }
    // A disabled log reports success, so the message about the full device is not followed by this
    // one.
    if (settings.m_bLog && !log.WriteLogRow(settings.m_strLogFile, model.GetRow(m_lastResult))) {
        // The row may be the only record of the measurement.
        GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_PBR_LOG_NOT_WRITTEN, settings.m_strLogFile));
    }
}

// Measuring by itself.

void PlumbMeasurement::StartAutomatic()
{
    API::Log(LOG, 4, "Automatic measure ON");
    m_interval.PrepareInstrument();
    m_prismObserver.Attach(GetSurveyModel()->GetConfigSubject());
    // The first measurement starts at once and not after one interval. The next time can be asked
    // for after Start, when the timer has been set.
    MeasureByItself();
    m_interval.Start(GetAppModel().GetSettings().m_dInterval);
    GetAppModel().SetNextMeasTime(m_interval.GetNextTime());
    RefreshPages();
}

/// The battery fell out while it measured by itself: it goes on.
void PlumbMeasurement::RestoreAutomatic()
{
    if (IsAutomaticStored()) {
        // Must come before Save, which takes prism, height, point id and code from the survey
        // model. The other way round, the stored values would be overwritten before they were put
        // back.
        SessionGuard::Instance().PutInForce(*GetSurveyModel());
        m_interval.Resume();
        GetAppModel().SetNextMeasTime(m_interval.GetNextTime());
        SessionGuard::Instance().Save(1, GetAppModel());
        m_prismObserver.Attach(GetSurveyModel()->GetConfigSubject());
    }
}

void PlumbMeasurement::MeasureByItself()
{
    // Set before ExecuteAll, because the events of the measurement read it to know that nobody can
    // answer a question. Store clears it again.
    m_bMeasuringByItself = true;
    m_interval.ClearFailures();
    ExecuteAll();
}

void PlumbMeasurement::OnTimer()
{
    API::Log(LOG, 4, "Automatic measure");
    // A tick that falls into a running measurement or turn is dropped and not made up for. The
    // interval goes on below in either case, so the next tick gets its chance.
    if (IsMeasuring() || GetController(CID_PositTelescop) != nullptr) {
        API::Log(LOG, 4, "Can not start a new measure when other is running. Increase the timer.");
    } else {
        MeasureByItself();
    }
    if (m_interval.Continue(GetAppModel().GetSettings().m_dInterval)) {
        UpdateDisplay(GetMeasState());
    }
    GetAppModel().SetNextMeasTime(m_interval.GetNextTime());
    RefreshPages();
}

void PlumbMeasurement::StopAutomatic()
{
    API::Log(LOG, 4, "Automatic measure OFF");
    StopMeasurement();
    m_prismObserver.Detach();
    m_interval.End();
    m_bMeasuringByItself = false;
    m_bTurningToRetry = false;
    // Without this, IsAutomaticStored could still answer yes at a later start, and
    // RestoreAutomatic would take up measuring that the surveyor had ended.
    StoreAutomatic(false);
    GetAppModel().SetNextMeasTime(-1.0);
    GetAppModel().GetLog().CloseLog();
    RefreshPages();
}

void PlumbMeasurement::OnControllerClosed(int exitCode)
{
    m_prismObserver.Detach();  // the surveyor gets his own back
    MeasuringControllerC::OnControllerClosed(exitCode);
}

// Turning the telescope.

void PlumbMeasurement::PositTelescopeToZenith()
{
    API::Log(LOG, 3, "PositTelescopeToZenith");
    if (!PositTelescope(ZENITH)) {
        GUI::ShowInfoText(StringC(0, HT_NotTurned));
    }
}

void PlumbMeasurement::PositTelescopeToReference()
{
    API::Log(LOG, 3, "PositTelescopeToReference");
    if (!PositTelescope(GetAppModel().GetReferencePosition())) {
        GUI::ShowInfoText(StringC(0, HT_NotTurned));
    }
}

bool PlumbMeasurement::PositTelescope(const SDI::PositionC& target)
{
    TPI::InstrumentSetupC setup;
    const double scale = SDI::OPTCorrectionC::ConvertPPMToScaleFactor(TPI::Sensor()->GetCorrection().GetPpm());
    // Without a station setup there is no direction to calculate; the method then returns false
    // and the telescope stays where it is.
    const auto direction = setup.Get() ? FindDirection(setup, target, scale) : std::nullopt;
    return direction && PositTelescope(*direction);
}

bool PlumbMeasurement::PositTelescope(const DirectionT& direction)
{
    SDI::OPTMeasDataC angles;
    // A direction may lack either angle. Without a horizontal one the telescope keeps the angle it
    // has, which must be read from the sensor; without a vertical one the turn is given the
    // horizontal angle alone. In the log, -1 radian stands for the missing vertical angle.
    if (!direction.m_hz && !TPI::Sensor()->GetAngles(angles)) {
        return false;
    }
    const double hz = direction.m_hz.value_or(angles.GetHz());
    API::Log(LOG, 4, "PositTelescope %.4f, %.4f\n", GMAT::FromRadians(hz, GMAT::AU_Gon),
             GMAT::FromRadians(direction.m_v.value_or(-1.0), GMAT::AU_Gon));
    auto turn = std::make_unique<TBL::PositTelescopeControllerC>();
    if (direction.m_v) {
        turn->SetTarget(hz, *direction.m_v);
    } else {
        turn->SetDirection(hz);
    }
    if (!AddController(CID_PositTelescop, std::move(turn))) {
        return false;  // it turns already
    }
    return VERIFY(SetActiveController(CID_PositTelescop, true));
}

void PlumbMeasurement::OnActiveControllerClosed(int id, int exitCode)
{
    API::Log(LOG, 3, "OnActiveControllerClosed(%d %d)", id, exitCode);
    // Read before the controller is removed and the base class is told, since both may lead to
    // further calls. The exit code is not asked: the measurement is tried again however the turn
    // ended.
    const bool mayRetry = id == CID_PositTelescop && m_bTurningToRetry;
    if (id != -1) {
        // Frees the id. While a turning controller is registered, OnTimer skips its measurement
        // and another turn cannot be added.
        RemoveController(id);
    }
    MeasuringControllerC::OnActiveControllerClosed(id, exitCode);
    if (mayRetry) {
        m_bTurningToRetry = false;
        ExecuteAll();
    }
}

}  // namespace PBR
