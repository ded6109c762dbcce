/*
 * Measures the positions of a set one after the other, round after round, until it is stopped or
 * paused. MeasurePosition aims and starts a measuring program; when that ends,
 * OnTargetPointMeasFinished measures again, pauses or goes on to MeasureNext, which begins a new
 * round after the last position. The state tells whether a run may go on, and m_uChange counts its
 * changes: code that calls observers or waits for the event loop compares the count to see whether
 * somebody has steered meanwhile. The user's measuring configuration is kept while the run uses
 * its own.
 */
#include "FWT_MeasController.h"

#include "ABL_AppConfigModel.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "FWT_Accessors.h"
#include "FWT_MapController.h"
#include "FWT_MeasModel.h"
#include "FWT_MeasPages.h"
#include "FWT_OpenMessage.h"
#include "FWT_Texts.h"
#include "GMAT_Angle.h"
#include "GMAT_DateTime.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_Resource.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_StoreWhole.h"
#include "TBL_Instrument.h"
#include "TBL_MeasProgram.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModel.h"
#include "TPI_MeasError.h"
#include "TPI_Sensor.h"

#include <algorithm>
#include <utility>

namespace FWT {
namespace {

// Three attempts in all, with the first.
constexpr int MAX_RETRIES = 2;

// Seen from face 2 the program is: turn to 2, measure, keep first, turn to 1, measure, keep
// second, average, store. Following a running measurement is possible in one face only, so follow
// has no effect with two.
TBL::MeasProgramC MakeProgram(bool twoFaces, bool follow)
{
    using ProgramT = TBL::MeasProgramC;
    ProgramT program;
    if (twoFaces) {
        // Begins in the face in which the telescope stands.
        const bool isInFace2 = TPI::Sensor()->GetFace() == 2;
        program.Append(isInFace2 ? ProgramT::MP_TurnFace2 : ProgramT::MP_TurnFace1);
        program.Append(ProgramT::MP_Measure);
        program.Append(ProgramT::MP_KeepFirst);
        program.Append(isInFace2 ? ProgramT::MP_TurnFace1 : ProgramT::MP_TurnFace2);
        program.Append(ProgramT::MP_Measure);
        program.Append(ProgramT::MP_KeepSecond);
    } else {
        follow ? program.AppendFollow(ProgramT::MP_TurnFace1) : program.Append(ProgramT::MP_TurnFace1);
        program.Append(ProgramT::MP_Measure);
    }
    program.Append(ProgramT::MP_Average);
    program.Append(ProgramT::MP_Store);
    return program;
}

}  // namespace

MeasController::MeasController()
    : m_unreachableObserver([this](int change, int) {
          // The number posted is the change count of that moment. If the run was paused, stopped
          // or started again since, the counts differ and the late event must not move it on.
          if (m_state == S_Measuring && static_cast<unsigned>(change) == m_uChange) {
              OnPositionMeasError(0);
              MeasureNext();
          }
      })
{
    VERIFY(AddGuardController(CTL_MeasStart, CreateMeasStartController(TBL::MSF_Null)));
    m_closerObserver.Attach(m_closer.GetSubject());
    m_unreachableObserver.Attach(&m_unreachable);
}

/// A run that was interrupted for a station setup may end without having been opened again.
MeasController::~MeasController()
{
    // Does nothing when OnControllerClosed has already given the configuration back.
    GiveBackMeasConfig();
}

MeasModel* MeasController::GetMeasModel() const
{
    // Null when there is no model of this type, which the callers that can run early check for.
    // SetModel refuses other types.
    auto* const model = dynamic_cast<MeasModel*>(GetModel());
    VERIFY(model != nullptr);
    return model;
}

bool MeasController::SetModel(GUI::ModelC* model)
{
    return dynamic_cast<MeasModel*>(model) != nullptr && TabbedControllerC::SetModel(model);
}

// The screen's life.

void MeasController::OnInitController()
{
    API::Log(LOG, 3, "MC.OnInitController");
    MeasModel* const model = GetMeasModel();
    if (model == nullptr) {
        return;
    }
    SetSurveyModel(new TBL::SurveyModelC(0));
    // Both have to use the same survey model, since the angles are computed by the one and
    // measured with the other's setup and configuration.
    model->SetModel(GetSurveyModel());
    GetMeasResults()->SetAveraging(false);  // the mean of a target that moves says nothing
    CreatePages();
    UpdateFunctionKeys();
    TabbedControllerC::OnInitController();
}

void MeasController::OnControllerActivated()
{
    API::Log(LOG, 3, "MC.OnControllerActivated");
    MeasModel* const model = GetMeasModel();
    if (model == nullptr) {
        return;
    }
    if (IsReturning()) {  // from the level: the run is paused, not over
        Activate();
        TabbedControllerC::OnControllerActivated();
        return;
    }
    // Read just while no backup is held. When the screen is opened again for an interrupted run,
    // the active configuration may be the run's own, and saving that would lose the user's. It has
    // to come before ApplyMeasConfig for the same reason.
    if (TPI::MeasDataC config; !m_measConfigBackup && VERIFY(config.Get())) {
        m_measConfigBackup = config;
    }
    ApplyMeasConfig();
    const PositionSet& set = *model->GetPositionSet();
    // Clears the entry of an earlier run, so that CanStore makes a new one. If that fails now,
    // Store tries again with each position.
    GetMeasResults()->SetApplication({});
    CanStore();
    Activate();
    m_errorHandler.SetTimeOut(SecondsToTimeOut(set.GetMeasErrorTimeout()));
    m_errorHandler.SetHideErrors(!set.GetShowMeasErrors());
    // Errors concern the handler just while measuring; SetState switches it on.
    m_errorHandler.SetActive(false);
    m_errorHandler.Enable();
    model->CreateIterator();
    UpdateTitle();
    if (model->CheckOption(MeasModel::O_AutoStart)) {
        Start();
    }
    TabbedControllerC::OnControllerActivated();
}

void MeasController::PrepareMeasResults()
{
    constexpr int totalStation = 2;
    constexpr int monitoring = 15030;
    constexpr int source = 80;
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    GetMeasResults()->SetApplication(
        CreateApplicationRecord("TM_Measurements", totalStation, monitoring, version.GetNumber()));
    GetMeasResults()->SetSource(source);
}

void MeasController::StopAndClose(int exitCode)
{
    API::Log(LOG, 3, "MC.StopAndClose");
    // Closing a message may leave a measurement whose end is still to be reported. Whether this is
    // so has to be found out before Stop, which changes the answer.
    const bool isMessageClosed = CloseActiveCancelDialog() || CloseActiveOkDialog();
    const bool isEndAwaited = isMessageClosed && IsMeasuring();
    Stop();
    if (isEndAwaited) {
        // OnTargetPointMeasFinished takes this code and closes then.
        m_pendingClose = exitCode;
    } else {
        Close(exitCode);
    }
}

bool MeasController::Close(int exitCode, bool ask)
{
    // The controller cannot go while the error message is open. The exit code is kept, the closer
    // is started, and false tells the caller that nothing has closed yet.
    if (m_errorHandler.IsMessageOpen()) {
        API::Log(LOG, 3, "IsDlgErrorActive");
        constexpr unsigned seconds = 10;
        m_iCloserCode = exitCode;
        m_closer.Start(seconds);
        return false;
    }
    return TabbedControllerC::Close(exitCode, ask);
}

bool MeasController::ConfirmClose(bool leaving)
{
    API::Log(LOG, 3, "MC.ConfirmClose - Meas state %d", GetState());
    // Leaving during a measurement just stops the measurement and refuses; the request has to come
    // again once that has ended.
    if (leaving && IsMeasuring()) {
        StopMeasurement();
        return false;
    }
    // A run that is going or paused needs the user's consent, a stopped one does not.
    if ((m_state == S_Measuring || m_state == S_Paused) && !IsStopConfirmed()) {
        return false;
    }
    SetState(S_Stopped);
    return true;
}

void MeasController::OnControllerClosed(int exitCode)
{
    API::Log(LOG, 3, "MC.OnControllerClosed(%d)", exitCode);
    // Both base classes have their own handling of the end, so each is called by name.
    MeasurementC::OnControllerClosed(exitCode);
    m_errorHandler.Disable();
    GiveBackMeasConfig();
    TabbedControllerC::OnControllerClosed(exitCode);
}

void MeasController::GiveBackMeasConfig()
{
    // The exchange empties the backup, so the configuration is activated once, even though both
    // closing and the destructor come here.
    if (auto config = std::exchange(m_measConfigBackup, std::nullopt)) {
        VERIFY(config->Activate());
    }
}

void MeasController::OnActiveControllerClosed(int id, int exitCode)
{
    API::Log(LOG, 3, "MC.OnActiveControllerClosed(%d,%d)", id, exitCode);
    // Quitting from a subordinate screen quits this one as well instead of returning to it.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
    } else {
        TabbedControllerC::OnActiveControllerClosed(id, exitCode);
    }
}

// Steering.

bool MeasController::SetState(EngineStateT state)
{
    // Returns false when an observer has changed the state again during the notification; the
    // caller must then leave off. Say the count goes from 4 to 5 and an observer pauses, making it
    // 6: Start gets false and does not measure in a paused run.
    m_state = state;
    m_errorHandler.SetActive(state == S_Measuring);
    const unsigned change = ++m_uChange;
    m_subject.Notify(NT_State, state);
    return change == m_uChange;
}

void MeasController::Start()
{
    API::Log(LOG, 3, "MC.Start");
    MeasModel* const model = GetMeasModel();
    if (model == nullptr) {
        return;
    }
    if (model->GetCurrent() == nullptr) {
        model->CreateIterator();  // a station that was lost may be there again
    }
    if (model->GetCurrent() != nullptr) {
        // Begins the round anew if it was left in the middle. At index 0 there is nothing to
        // reset, and OnBeginSet is not called.
        if (model->GetIndex() > 0) {
            API::Log(LOG, 3, "Reset iterator. Current index: %d", model->GetIndex());
            model->Restart();
            OnBeginSet();
        }
        // The first program of a run must not follow an earlier measurement.
        m_bFirstStep = true;
        m_iRetries = 0;
        if (SetState(S_Measuring)) {
            MeasurePosition();
        }
    } else {
        OnNotReady();
    }
    UpdateTitle();
    UpdateFunctionKeys();
}

void MeasController::Stop()
{
    API::Log(LOG, 3, "MC.Stop");
    CloseActiveCancelDialog();
    StopMeasurement();
    // Observers hear of the end once, even if Stop is called again.
    if (m_state != S_Stopped) {
        SetState(S_Stopped);
    }
    UpdateTitle();
    UpdateFunctionKeys();
}

// For a request from outside, when a measurement may be going on. PauseByItself is for the places
// where it has already ended or was not begun.
void MeasController::Pause()
{
    API::Log(LOG, 3, "MC.Pause");
    CloseActiveCancelDialog();
    StopMeasurement();
    PauseByItself();
}

void MeasController::PauseByItself()
{
    m_iRetries = 0;
    SetState(S_Paused);
    UpdateFunctionKeys();
}

void MeasController::PauseUntilReady()
{
    // The state changes first, so that OnNotReady finds the run paused.
    PauseByItself();
    OnNotReady();
}

void MeasController::Resume()
{
    API::Log(LOG, 3, "MC.Resume");
    CloseActiveOkDialog();
    // The position that was interrupted is measured again, since nothing has advanced in the pass.
    m_bFirstStep = true;
    if (SetState(S_Measuring)) {
        MeasurePosition();
    }
    UpdateFunctionKeys();
}

void MeasController::Skip()
{
    API::Log(LOG, 3, "MC.Skip");
    CloseActiveCancelDialog();
    StopMeasurement();
    MeasModel* const model = GetMeasModel();
    if (model == nullptr || model->GetCurrent() == nullptr || (m_state != S_Measuring && m_state != S_Paused)) {
        return;
    }
    // Going on from a pause needs the measuring state, as MeasurePosition insists on it. If an
    // observer objects, the position is not passed over.
    if (m_state == S_Paused && !SetState(S_Measuring)) {
        return;
    }
    UpdateFunctionKeys();
    // The skipped position has no result in this round.
    model->GetCurrent()->Pos->m_bLastMeasured = false;
    MeasureNext();
}

bool MeasController::IsStopConfirmed()
{
    using MessageT = GUI::MessageDialogC;
    constexpr unsigned number = 8001;
    constexpr int seconds = 5;
    // The question has a time limit, so that a run is not held up by it for long. Anything but an
    // explicit yes means no.
    return GUI::ShowMessageBox(MessageT::MT_Question, number, StringC(AT_AppId, M_FWT_CONFIRM_STOP_MONITORING),
                               MessageT::MBR_Yes | MessageT::MBR_No, seconds) == MessageT::MBR_Yes;
}

void MeasController::OnF1Pressed()
{
    API::Log(LOG, 3, "MC.OnF1Pressed");
    if (m_state == S_Measuring || m_state == S_Paused) {
        // The instrument rests while the question is open. During that time somebody else may stop
        // or resume the run, so it is resumed only if it is still paused.
        Pause();
        if (IsStopConfirmed()) {
            Stop();
        } else if (m_state == S_Paused) {
            Resume();
        }
    } else if (TBL::CheckInstrument(true)) {
        Start();
    }
}

void MeasController::OnF2Pressed()
{
    API::Log(LOG, 3, "MC.OnF2Pressed");
    if (m_state != S_Paused) {
        Pause();
    } else if (TBL::CheckInstrument(true)) {
        Resume();
    }
}

void MeasController::OnF5Pressed()
{
    API::Log(LOG, 3, "MC.OnF5Pressed");
    Skip();
}

// One position after the other.

void MeasController::MeasureNext()
{
    API::Log(LOG, 3, "MC.MeasureNext");
    MeasModel* const model = GetMeasModel();
    if (model == nullptr) {
        return;
    }
    if (!model->Advance()) {
        // OnSetCompleted calls observers, who may pause, stop or start. An unchanged count means
        // that the round's end has had no such effect and the next one begins here.
        const unsigned change = m_uChange;
        OnSetCompleted();
        if (change != m_uChange) {
            return;  // paused, or the next cycle, which fell due meanwhile, has begun
        }
        // The next round gets a new pass instead of the old order.
        model->CreateIterator();
        OnBeginSet();
    }
    UpdateTitle();
    MeasurePosition();
}

void MeasController::MeasurePosition()
{
    MeasModel* const model = GetMeasModel();
    if (!VERIFY(m_state == S_Measuring) || model == nullptr) {
        return;
    }
    // The wish to measure again belongs to the previous attempt and would otherwise count for this
    // one.
    m_errorHandler.ResetRemeasure();
    const MeasModel::PositionData* const current = model->GetCurrent();
    // Going on would find nothing either, so the run pauses instead of circling.
    if (current == nullptr) {
        API::Log(LOG, 6, "No position can be aimed at");
        PauseUntilReady();
        return;
    }
    API::Log(LOG, 3, "Measure %S", current->Pos->GetName());
    GetSurveyModel()->SetPointId(current->Pos->GetName(), false);
    // Comes before ComputeAngles, which takes the reflector height from the configuration that may
    // be changed here.
    SetReflector();
    double hz = 0.0;
    double v = 0.0;
    if (!ComputeAngles(hz, v)) {
        API::Log(LOG, 6, "Position '%s' not processed", current->Pos->GetName());
        PassUnreachable();
        return;
    }
    // Counts unreachable positions in a row, so one that can be aimed at starts the count again.
    m_iUnreachable = 0;
    // Following needs a measurement that is still running. After a start, a resume or a retry the
    // first step is made in full.
    const bool isTracking = GetMeasState() == MS_Measuring;
    RunProgram(MakeProgram(model->GetPositionSet()->GetUseTwoFaces(), isTracking && !m_bFirstStep), hz, v, true);
}

/// It counts as failed, and the next one follows from the event loop.
void MeasController::PassUnreachable()
{
    // With three positions in the pass the first two unreachable ones are passed over, and the
    // third in a row pauses the run. Otherwise a station from which nothing can be aimed at would
    // go round without end.
    if (++m_iUnreachable >= static_cast<int>(GetMeasModel()->GetPass().size())) {
        m_iUnreachable = 0;
        PauseUntilReady();
    } else {
        // Calling MeasureNext directly would nest one call in the other for each such position;
        // through the loop, keys and messages get their turn between them.
        m_unreachable.Post(static_cast<int>(m_uChange));
    }
}

void MeasController::SetReflector()
{
    const StringC name = GetMeasModel()->GetCurrent()->Pos->GetReflectorName();
    TPI::MeasDataC config = GetSurveyModel()->GetMeasConfig();
    // The configuration is set just when the reflector differs, whatever the case of the letters.
    if (VERIFY(!name.IsEmpty()) && name.CompareNoCase(config.GetReflectorName()) != 0) {
        VERIFY(config.SetReflector(name.c_str()));
        GetSurveyModel()->SetMeasConfig(config, false, true);
    }
}

bool MeasController::ComputeAngles(double& hz, double& v)
{
    MeasModel& model = *GetMeasModel();
    Position& position = *model.GetCurrent()->Pos;
    SDI::CoordinatePointC target = model.GetTarget(position);
    AdjustTarget(target);
    // Until Store succeeds the position holds the place that is aimed at, and the cleared flag
    // says that this is not a measured one.
    position.SetLastMeasured(target);
    position.m_bLastMeasured = false;

    const SDI::PositionC station = GetSurveyModel()->GetSetup().GetStationPosition();
    API::Log(LOG, 3, "ComputeAngles");
    API::Log(LOG, 3, " station : %.4f ; %.4f ; %.4f", station.GetNorthing(), station.GetEasting(), station.GetHeight());
    API::Log(LOG, 3, " position: %.4f ; %.4f ; %.4f", target.GetNorthing(), target.GetEasting(), target.GetHeight());
    // False makes the caller treat the position as unreachable; no program is started.
    if (!model.ComputeAngles(target, GetSurveyModel()->GetMeasConfig().GetReflectorHeight(), hz, v)) {
        return false;
    }
    API::Log(LOG, 3, " inverse Hz: %.4f Vt: %.4f", GMAT::FromRadians(hz), GMAT::FromRadians(v));
    return true;
}

bool MeasController::ContinueMeas(int error, int, int)
{
    // An error, or a run that was paused or stopped meanwhile, ends the measurement.
    return m_state == S_Measuring && error == 0;
}

/// A run that began on a full card gets its entry as soon as there is room. Without one nothing would be stored, and
/// nobody told.
bool MeasController::CanStore()
{
    // A set that keeps no points needs no entry, so a full card does not hinder it.
    if (!GetMeasModel()->GetPositionSet()->GetStoreMeasPoint()) {
        return true;
    }
    if (GetMeasResults()->GetApplication().IsNull()) {
        PrepareMeasResults();
    }
    return !GetMeasResults()->GetApplication().IsNull();
}

bool MeasController::Store()
{
    API::Log(LOG, 3, "MC.Store");
    MeasModel* const model = GetMeasModel();
    // CanStore comes before the storing, so that the point is not stored without the run's entry.
    // On false neither the position nor the observers learn of a result.
    if (model == nullptr || !VERIFY(model->GetCurrent() != nullptr) || !CanStore() || !MeasurementC::Store()) {
        return false;
    }
    const SDI::CoordinatePointC measured = GetSurveyModel()->GetCurrentPosition().GetCoordinates();
    model->GetCurrent()->Hz = GetSurveyModel()->GetCurrentMeasurement().GetHz();
    model->GetCurrent()->Vt = GetSurveyModel()->GetCurrentMeasurement().GetV();
    // A derived class can return false to reject the result; the position then keeps its state
    // from before the measurement. The version here accepts whatever comes.
    if (OnPositionMeas(measured)) {
        KeepMeasured(measured);
    }
    AfterStore();
    // The map comes last, when the position holds its new values. It is null in a job with many
    // points.
    if (m_pMap != nullptr) {
        m_pMap->UpdatePoints();
    }
    return true;
}

void MeasController::KeepMeasured(const SDI::CoordinatePointC& measured)
{
    MeasModel& model = *GetMeasModel();
    Position& position = *model.GetCurrent()->Pos;
    position.SetLastMeasured(measured);
    position.m_dLastMeasTime = GMAT::Now();
    // Now the coordinates are a result, no longer the place aimed at in ComputeAngles.
    position.m_bLastMeasured = true;
    if (model.GetPositionSet()->GetStoreMeasPoint()) {
        GetMeasResults()->ShowPointStoreMessage();
    } else {
        GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_FWT_PT_MEASURED, position.GetName()));
    }
    // A position that is not in the database has its values in memory alone.
    if (!position.m_refPR.IsInDB()) {
        return;
    }
    ODM::StoreWhole(position.m_refPR.GetDatabase(), [&] {
        DbPositionAccessor accessor;
        accessor.Attach(*position.m_refPR);
        accessor.SetLastMeasured(measured);
    });
}

void MeasController::OnTargetPointMeasFinished(int result)
{
    enum ResultT { MR_Done = 0, MR_Fail = 1 };
    API::Log(LOG, 3, "MC.OnTargetPointMeasFinished(%d)", result);
    // Has to come before the look at the state: StopAndClose has already set it to stopped, so the
    // next check would return and the screen would stay open.
    if (const auto exitCode = std::exchange(m_pendingClose, std::nullopt)) {
        API::Log(LOG, 3, "Closing after Stop");
        Close(*exitCode);
        return;
    }
    if (m_state != S_Measuring) {
        return;
    }
    if (result == MR_Done) {
        m_iRetries = 0;
        // Stays true until a measurement has ended with the instrument still measuring, for only
        // then can the next program follow it.
        m_bFirstStep = m_bFirstStep && GetMeasState() != MS_Measuring;
    } else if (result == MR_Fail && HandleFailure()) {
        return;
    }
    // HandleFailure returns false also after pausing, so the state decides between going on and
    // coming to rest.
    if (m_state == S_Measuring) {
        MeasureNext();
    } else {
        StopMeasurement();
        UpdateFunctionKeys();
    }
}

/// True when the position is measured again, or the level is shown.
bool MeasController::HandleFailure()
{
    const int code = m_errorHandler.TakeLastError();
    API::Log(LOG, 4, "MR_Fail (%d)", code);
    const bool isIncline =
        code == TPI::ME_AngleGeneral || code == TPI::ME_InclineOutOfRange || code == TPI::ME_InclineMeasFail;
    // The level is asked for just when the error has to do with the tilt. The run is paused before
    // it opens, and OnControllerActivated finds it so on return.
    if (GUI::ControllerC* const level = isIncline ? m_errorHandler.TakeErrorController() : nullptr) {
        PauseByItself();
        VERIFY(AddController(CTL_ErrorHandler, level));
        VERIFY(SetActiveController(CTL_ErrorHandler, true));
        return true;
    }
    // Another attempt or another position would not help here. This one is reported as failed
    // before the run pauses.
    if (code == TPI::ME_MOTSideCoverError) {
        OnPositionMeasError(code);
        PauseUntilReady();
        return false;
    }
    if (!TBL::CheckInstrument(true)) {
        PauseUntilReady();
        return false;
    }
    if (m_errorHandler.IsRemeasureWanted()) {
        // Failures with the count at 0 and 1 lead to a new attempt; at 2 the position is ignored
        // and the run goes on.
        if (m_iRetries < MAX_RETRIES) {
            API::Log(LOG, 4, "Retry (%d)", m_iRetries);
            ++m_iRetries;
            // The telescope is turned to the position again instead of following on.
            m_bFirstStep = true;
            MeasurePosition();
            return true;
        }
        API::Log(LOG, 4, "Retry (%d). Remeasure canceled! Continue with next point", m_iRetries);
        Position& position = *GetMeasModel()->GetCurrent()->Pos;
        position.m_bLastMeasured = false;
        GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_FWT_PT_IGNORED, position.GetName()));
    }
    // The next position has all its attempts again.
    m_iRetries = 0;
    OnPositionMeasError(code);
    return false;
}

bool MeasController::OnPositionMeas(const SDI::CoordinatePointC&)
{
    API::Log(LOG, 3, "MC.OnPositionMeas");
    m_subject.Notify(NT_PositionMeas);
    return true;
}

void MeasController::OnPositionMeasError(int)
{
    API::Log(LOG, 3, "MC.OnPositionMeasError");
    m_subject.Notify(NT_PositionFailed);
}

void MeasController::OnSetCompleted()
{
    API::Log(LOG, 3, "MC.OnSetCompleted");
    PositionSet& set = *GetMeasModel()->GetPositionSet();
    // Raised before the notification, so that the observers get the number of the round just
    // finished: after the fifth, 5.
    set.SetSetCount(set.GetSetCount() + 1);
    m_subject.Notify(NT_SetCompleted, static_cast<int>(set.GetSetCount()));
}

// Pages, title and keys.

void MeasController::CreatePages()
{
    constexpr int fewPoints = 1000;  // the map draws the whole job
    MeasModel* const model = GetMeasModel();
    VERIFY(AddPage(new MeasPage(model), StringC(0, HT_SurveyTab),
                   GUI::GetAppResourceUrl(AT_AppId, "survey_$SCALEFACTOR$.png")));
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    // At 999 points there is a map, at 1000 none. m_pMap stays null then, and likewise without a
    // job, so each use of it is checked.
    if (job != nullptr && ODM::DbTechnicalPointExtentC(job).Count() < fewPoints) {
        m_pMap = new MapController;
        m_pMap->SetModel(model);
        VERIFY(AddPage(m_pMap, StringC(AT_AppId, TT_FWT_MAP)));
    }
}

void MeasController::UpdateTitle()
{
    MeasModel* const model = GetMeasModel();
    if (model == nullptr) {
        return;
    }
    const MeasModel::PositionData* const current = model->GetCurrent();
    if (current == nullptr) {
        model->SetItemEmpty(MeasModel::MI_PointId);
        SetTitle(model->GetTitleBase());
    } else {
        model->SetItemVal(MeasModel::MI_PointId, current->Pos->GetName());
        // Index and count start at 0 and are shown from 1: the first of three positions in the
        // first round gives 1, 3 and round 1.
        SetTitle(GUI::FormatText(AT_AppId, T_FWT_MEAS_FORMAT, model->GetIndex() + 1, model->GetPass().size()) + ", " +
                 GUI::FormatText(AT_AppId, T_FWT_ROUND_FORMAT, model->GetPositionSet()->GetSetCount() + 1));
    }
    if (m_pMap != nullptr) {
        m_pMap->Refresh();
    }
}

void MeasController::UpdateFunctionKeys()
{
    MeasModel* const model = GetMeasModel();
    if (model == nullptr) {
        return;
    }
    const bool isRunning = m_state == S_Measuring || m_state == S_Paused;
    if (model->CheckOption(MeasModel::O_KeyStop)) {
        SetKey(F1, StringC(0, isRunning ? int(HT_Stop) : int(HT_Start)));
    }
    if (model->CheckOption(MeasModel::O_KeyPause)) {
        // The empty text leaves the key without a label while nothing runs.
        SetKey(F2, m_state == S_Paused      ? StringC(0, HT_Resume)
                   : m_state == S_Measuring ? StringC(0, HT_Pause)
                                            : StringC());
    }
    // With a single position, skipping would lead back to the same one.
    if (model->CheckOption(MeasModel::O_KeySkip) && model->GetPositionSet()->GetCollection()->Count() > 1) {
        SetKey(F5, StringC(AT_AppId, K_FWT_SKIP));
    }
    RefreshKeys();
}

}  // namespace FWT
