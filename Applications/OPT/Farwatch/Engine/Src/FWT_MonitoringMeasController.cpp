/*
 * Measures a set of targets round after round. The sleep timer calls for each round; if the
 * controller is inactive, held back or still measuring, the call waits in m_bMeasurePending.
 * StorePoint works out how far a target has moved, tells the office and then stores the point or
 * queues it in m_pUnstored, while NoteMeasured brings the round counts in the job up to date. A
 * finished set pauses until the timer calls again. Changes of state arrive in OnStateChanged,
 * which starts and stops the timers, and KeepSession hands state and wake-up time to SessionGuard
 * so that a restart can go on from there.
 */
#include "FWT_MonitoringMeasController.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "FWT_EndedRuns.h"
#include "FWT_InfoDialog.h"
#include "FWT_JobInUse.h"
#include "FWT_MeasModel.h"
#include "FWT_MeasPages.h"
#include "FWT_MonitoringSet.h"
#include "FWT_PositionMeasData.h"
#include "FWT_RunEntry.h"
#include "FWT_SessionGuard.h"
#include "FWT_ShowMessage.h"
#include "FWT_SurveyLine.h"
#include "FWT_Texts.h"
#include "FWT_UnstoredPoints.h"
#include "GMAT_DateTime.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_Resource.h"
#include "GUI_TabbedDialog.h"
#include "TBL_Instrument.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModel.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"
#include "UTLEx_TimeSpan.h"

#include <algorithm>
#include <cmath>

namespace FWT {
namespace {

// Times are counted in days, so a difference multiplied by this gives seconds: 0.001 of a day is
// 86.4 s.
constexpr double SECONDS_A_DAY = 86400.0;

}  // namespace

// The observers are only bound here; OnInitController attaches them. When the retry timer fires on
// an active controller whose instrument still isn't ready, OnNotReady sets the timer for another
// minute. In the other cases StartWhenFree decides, which for an inactive controller only notes
// that a round is due.
MonitoringMeasController::MonitoringMeasController()
    : m_pUnstored(std::make_unique<UnstoredPoints>()),
      m_noticeObserver([this](int notice, int value) { OnMeasControllerEvent(notice, value); }),
      m_wakeUpObserver([this](int event, int value) { OnSleepTimerWakeUp(event, value); }),
      m_retryObserver(
          [this](int, int) { IsActive() && !TBL::CheckInstrument(false) ? OnNotReady() : StartWhenFree(); }),
      m_storeObserver([this](int, int) { StoreLate(); })
{
}

/// Whoever ends the run, also the office: what waits for room on the card isn't lost.
MonitoringMeasController::~MonitoringMeasController()
{
    // The ids of both entries, the round and the uncounted rounds go along, so that the points can
    // be stored and counted without this object. The move leaves m_pUnstored null: nothing may ask
    // for unstored points after it.
    if (HasUnstoredPoints()) {
        EndedRuns::Get().Add({.m_points = std::move(m_pUnstored),
                              .m_uEntry = GetMeasResults()->GetApplication().GetUniqueId(),
                              .m_uSet = GetSet()->m_refApplication.GetUniqueId(),
                              .m_iRound = GetRound(),
                              .m_iUncounted = m_iUncounted,
                              .m_strJob = GetJobInUse()});
    }
}

void MonitoringMeasController::SetComAdapter(ComAdapter& com, const Message* request)
{
    // Has to be set before OnInitController if the office is to follow the run, because the backup
    // is set up there. Without it m_pLine stays null and the run goes on without telling anybody.
    m_pLine = std::make_unique<SurveyLine>(com, *this, request);
}

std::shared_ptr<MonitoringSet> MonitoringMeasController::GetSet() const
{
    // The model hands out its set as the base type, and the cast gives null for a set of another
    // kind. Most of this class uses the result unchecked, so the model must hold a MonitoringSet
    // before a run begins.
    auto set = std::dynamic_pointer_cast<MonitoringSet>(GetMeasModel()->GetPositionSet());
    VERIFY(set != nullptr);
    return set;
}

// The screen's life.

void MonitoringMeasController::OnInitController()
{
    API::Log(LOG, 3, "MMC.OnInitController");
    MeasModel* const model = GetMeasModel();
    if (model == nullptr || GetSet() == nullptr) {
        return;
    }
    // Attached before RestoreTimer and the base class's own start, so that a wake-up or a change
    // of state that comes out of these already finds its handler.
    m_noticeObserver.Attach(GetSubject());
    m_wakeUpObserver.Attach(m_sleepTimer.GetSubject());
    m_retryObserver.Attach(m_retryTimer.GetSubject());
    m_storeObserver.Attach(m_storeTimer.GetSubject());
    if (m_pLine != nullptr) {
        m_pLine->SetupRemoteBackup(*GetSet());
    }
    RestoreTimer();
    MeasController::OnInitController();

    const auto getIcon = [](const char* name) { return GUI::GetAppResourceUrl(AT_AppId, name); };
    m_pInfo = new InfoDialog(*model, {&m_sleepTimer, m_pSetupTimer, m_pRebootTimer});
    VERIFY(AddPage(m_pInfo, StringC(AT_AppId, TT_FWT_MONITORING_INFO), getIcon("info_$SCALEFACTOR$.png")));
    VERIFY(AddPage(new CalcsPage(model), StringC(AT_AppId, TT_FWT_DISPLACEMENTS),
                   getIcon("Tab_Displacements_$SCALEFACTOR$.png")));
    SetActivePage(GetTabbedDialog()->GetPageCount() - 1);  // whoever passes by wants to know what has moved
    // Only a fresh start clears the mark of a failed setup; a restored run leaves it as it was.
    if (SessionGuard::Instance()->IsRestoring()) {
        model->TakeUpRun();
    } else {
        SessionGuard::Instance()->SetSetupFailed(false);
    }
}

/// Rounds come when they would have come without the restart.
void MonitoringMeasController::RestoreTimer()
{
    // Zero stands for no wake-up, and the negated comparison turns away NaN as well.
    double wakeUp = SessionGuard::Instance()->GetMonitoringWakeUp();
    if (!SessionGuard::Instance()->IsRestoring() || !(wakeUp > 0.0) || !GetSet()->GetSleepOn()) {
        return;
    }
    API::Log(LOG, 3, "Monitoring wakeup %S", FormatLogTime(wakeUp));
    API::Log(LOG, 3, "Now               %S", FormatLogTime(GMAT::Now()));
    const auto seconds = static_cast<unsigned>(GetSet()->GetSleepSeconds());
    // How many rounds are overdue, negative while the wake-up still lies ahead. With 600 s between
    // rounds and a wake-up 25 minutes ago this is 2.5; rounded up to 3 it moves the wake-up on by
    // 30 minutes, to 5 minutes from now, which keeps the old rhythm. If no round was being
    // measured, the overdue time goes to ResumeLoop unchanged.
    const double rounds = (GMAT::Now() - wakeUp) / UTLEx::SecondsToDays(seconds);
    // A round that was interrupted begins again at once, and makes up for those that are overdue.
    if (rounds > 0.0 && SessionGuard::Instance()->GetMeasuringState() == SessionGuard::MS_Measuring) {
        wakeUp += std::ceil(rounds) * UTLEx::SecondsToDays(seconds);
    }
    m_sleepTimer.ResumeLoop(seconds, wakeUp);
}

void MonitoringMeasController::OnControllerActivated()
{
    API::Log(LOG, 3, "MMC.OnControllerActivated");
    if (m_pLine != nullptr) {
        m_pLine->RegisterRemoteCommands();
    }
    MeasController::OnControllerActivated();
    if (GetState() != S_Measuring) {
        if (!IsReturning()) {
            GetMeasModel()->ShowLastMeasured();
        }
        ShowNextTime();
    }
    // However many wake-ups came while this was inactive, the flag makes a single round of them.
    if (m_bMeasurePending) {
        StartPending();
    } else {
        SessionGuard::Instance()->SetMonitoringMeasController(this);
    }
    RefreshInfo();
}

bool MonitoringMeasController::ConfirmClose(bool leaving)
{
    using MessageT = GUI::MessageDialogC;
    constexpr unsigned number = 8019;
    constexpr int seconds = 60;
    // The order matters: the points are tried once more only after the base class has agreed, and
    // the question appears only if some still can't be stored. Any result but Yes refuses to
    // close.
    return MeasController::ConfirmClose(leaving) &&
           (StoreUnstored() ||
            GUI::ShowMessageBox(MessageT::MT_Question, number, StringC(AT_AppId, M_FWT_LEAVE_UNSTORED),
                                MessageT::MBR_Yes | MessageT::MBR_No, seconds) == MessageT::MBR_Yes);
}

void MonitoringMeasController::OnControllerClosed(int exitCode)
{
    API::Log(LOG, 3, "MMC.OnControllerClosed(%d)", exitCode);
    // StoreUnstored is also true when nothing waits, so rounds whose count the job refused earlier
    // get another chance here.
    if (StoreUnstored() && m_iUncounted > 0) {  // a setup that follows makes another station
        NoteMeasured();
    }
    if (m_pLine != nullptr) {
        m_pLine->UnregisterRemoteCommands();
    }
    // With these exit codes MeasController's own closing is passed over and the kept state stays
    // as it is. CloseForSetup leaves this way after writing MS_Measuring, so the run counts as one
    // in progress.
    if (exitCode != EC_KEY_ESC && exitCode != EC_KEY_QUIT) {
        MeasurementC::OnControllerClosed(exitCode);  // the run goes on later, with its settings
        return;
    }
    if (GetState() == S_Stopped) {
        // The wake-up of 0 makes RestoreTimer leave the sleep timer alone after a restart.
        SessionGuard::Instance()->SetMeasuringState(SessionGuard::MS_Stopped, 0.0);
    }
    MeasController::OnControllerClosed(exitCode);
}

/// Measuring doesn't wait for whoever reads this.
void MonitoringMeasController::OnF1Pressed()
{
    constexpr unsigned number = 8022;
    // Taken before the key is handled, because the warnings below are meant for a run that this
    // very key has begun. One that was measuring or paused before gets none.
    const bool isRunning = GetState() == S_Measuring || GetState() == S_Paused;
    MeasController::OnF1Pressed();
    if (isRunning || GetState() != S_Measuring) {
        return;
    }
    const bool isStored = GetSet()->GetStoreMeasPoint();
    if (!SessionGuard::Instance()->IsKept()) {
        ShowMessage(GUI::MessageDialogC::MT_Warning, number, StringC(AT_AppId, M_FWT_SESSION_NOT_KEPT));
    }
    if (!isStored) {
        ShowMessage(GUI::MessageDialogC::MT_Warning, number, StringC(AT_AppId, M_FWT_POINTS_NOT_STORED));
    }
}

/// Nobody may be there to say whether the instrument still stands in its place. If not, all prisms would have moved.
void MonitoringMeasController::Start()
{
    // Sits in Start because StartWhenFree, StartPending, TakeUp and the office's command all come
    // through here. While the station is in doubt, OnNotReady has the question asked again each
    // minute, and the round begins once the doubt is gone.
    if (const TPI::InstrumentSetupC station = TPI::Sensor()->GetSetup(); station.IsInDoubt()) {
        API::Log(LOG, 6, "Nobody has confirmed the station '%S'", station.GetStationId());
        OnNotReady();
    } else {
        MeasController::Start();
    }
}

void MonitoringMeasController::CloseForSetup()
{
    GetMeasModel()->ResetOption(MeasModel::O_AutoStart);
    if (GetState() == S_Measuring) {
        // The flag lets the round begin again on the next activation; a pause doesn't clear it,
        // only stopped or idle does. MS_Measuring has to be written after Pause, since the change
        // of state makes KeepSession write the run down as paused.
        m_bMeasurePending = true;
        Pause();
        SessionGuard::Instance()->SetMeasuringState(SessionGuard::MS_Measuring);
    }
    VERIFY(Close(EC_AUTORESECTION_TIME_REACHED));
}

void MonitoringMeasController::ApplyMeasConfig()
{
    constexpr int typedIn = 3;
    const auto set = GetSet();
    TPI::MeasDataC config = GetSurveyModel()->GetMeasConfig();
    config.SetLowVisibilityMode(set->GetLowVisMode());
    VERIFY(config.SetATRMode(TPI::MeasDataC::AM_On));
    VERIFY(config.SetEDMKind(TPI::MeasDataC::EK_IR));
    // The set's mode decides how distances are measured. Automatic aiming is already on for all
    // modes, and only tracking with GetPositToLast changes it to lock.
    switch (set->GetMeasureMode()) {
        case MonitoringSet::MM_Standard:
            VERIFY(config.SetEDMMode(TPI::MeasDataC::EM_Standard));
            break;
        case MonitoringSet::MM_Fast:
            VERIFY(config.SetEDMMode(TPI::MeasDataC::EM_Fast));
            break;
        case MonitoringSet::MM_SynchroTrack:
            // The set keeps its tracking mode and only this configuration falls back to fast, so
            // tracking returns the next time this runs and CanBeTracked holds.
            if (!set->CanBeTracked()) {  // from the office, or with a point that was added since
                API::Log(LOG, 6, "A set of %d positions cannot be tracked", set->GetCollection()->Count());
                GUI::ShowInfoText(StringC(AT_AppId, M_FWT_TRACKING_NOT_POSIBLE));
                VERIFY(config.SetEDMMode(TPI::MeasDataC::EM_Fast));
                break;
            }
            VERIFY(config.SetEDMMode(TPI::MeasDataC::EM_SynchroTrack));
            if (set->GetPositToLast()) {
                VERIFY(config.SetATRMode(TPI::MeasDataC::AM_Lock));
            }
            break;
        default:
            VERIFY(!"measuring mode");
            break;
    }
    // With height 0 the coordinates are those of the prism itself, not of a ground point below it.
    config.SetReflectorHeight(0.0F, typedIn);
    GetSurveyModel()->SetMeasConfig(config, false, true);
}

ODM::DbApplicationRefC MonitoringMeasController::CreateEntry() const
{
    return CreateRunEntry(GetSet()->m_refApplication.GetUniqueId(), static_cast<int>(GetSet()->GetSetCount()));
}

/// The office is told first: when the power goes in between, it knows one measurement more than the job, never one
/// less. A full card is no reason to lose what a prism has done, nor to keep it from the office.
bool MonitoringMeasController::StorePoint()
{
    const bool isStoring = GetSet()->GetStoreMeasPoint();
    if (isStoring && !HasMeasurement()) {
        return false;
    }
    MeasModel& model = *GetMeasModel();
    model.ResetCalcs();  // not before: until now they told of the target before
    model.CalcPointDisplacement();
    model.CalcAlignmentDisplacement();
    // Comes after the displacements, since the message says whether the target is beyond its
    // limit, and before storing, which can fail.
    TellPosition();
    // Adds 1 for the first target of a pass and 0 for the rest, so a round of 20 prisms counts
    // once. It has to be asked before the model takes this point in as measured.
    m_iUncounted += model.IsAnyMeasuredInPass() ? 0 : 1;
    if (!isStoring) {
        return MeasController::StorePoint();
    }
    // Older points go first: if they can't be stored, the new one isn't tried but joins the end of
    // the queue, which keeps the order of measuring. A point that the base class refuses is queued
    // too. The result is still true, so a full card doesn't look like a failed measurement.
    if (!StoreUnstored() || !MeasController::StorePoint()) {
        constexpr unsigned oneMinute = 60'000;
        m_pUnstored->Add(*GetSurveyModel());
        m_storeTimer.Start(oneMinute, oneMinute);
    }
    return true;
}

bool MonitoringMeasController::StoreUnstored()
{
    // True means that nothing waits any longer, also when nothing did. If storing breaks off
    // halfway, the points already written have left the queue and the rest stay for the next call.
    return m_pUnstored->IsEmpty() || (CanStore() && m_pUnstored->Store(GetMeasResults()->GetApplication()));
}

/// Between two rounds, which may be hours apart; within one the next point does it.
void MonitoringMeasController::StoreLate()
{
    // The timer keeps running after this return and after a failed try, so another follows a
    // minute later. If a new point has emptied the queue in the meantime, the next try still stops
    // the timer and notes the rounds.
    if (!IsActive() || GetState() == S_Measuring) {
        return;
    }
    if (StoreUnstored()) {
        m_storeTimer.Stop();
        NoteMeasured();
    }
    if (GetState() == S_Paused) {
        ShowNextTime();
    }
}

bool MonitoringMeasController::HasUnstoredPoints() const
{
    return !m_pUnstored->IsEmpty();
}

// The cycle.

void MonitoringMeasController::OnMeasControllerEvent(int notice, int value)
{
    API::Log(LOG, 3, "MMC.OnMeasControllerEvent(%d,%d)", notice, value);
    if (notice == NT_State) {
        OnStateChanged(value);
    }
    RefreshInfo();
}

void MonitoringMeasController::OnStateChanged(int state)
{
    const auto set = GetSet();
    if (m_pLine != nullptr) {
        // The office isn't told of an idle state: it hears of S_Idle as S_Stopped.
        m_pLine->TellState(set->GetName(), state == S_Idle ? int(S_Stopped) : state);
    }
    if (state == S_Stopped || state == S_Idle) {
        m_sleepTimer.Stop();
        m_bMeasurePending = false;
    } else if (set->GetSleepOn() && !m_sleepTimer.IsActive()) {
        // Started only if it isn't running yet, so the pauses between rounds don't shift the
        // rhythm. With 600 s and a start at 10:00 the next rounds are due at 10:10 and 10:20,
        // however long the measuring takes.
        m_sleepTimer.StartLoop(static_cast<unsigned>(set->GetSleepSeconds()));
    }
    if (state == S_Paused) {
        ShowNextTime();
    } else {
        // The waiting is over once the run measures or ends; a retry left running would call for
        // one more round within the minute.
        m_retryTimer.Stop();
    }
    KeepSession();
}

/// A run that waits for the instrument, or for the answer whether it has to stop, is none that somebody paused.
void MonitoringMeasController::KeepSession()
{
    // Kept as measuring, such a run is started again by TakeUp after a restart. Kept as paused, it
    // would sit there until the next wake-up.
    const bool isWaiting = GetState() == S_Paused && (IsStopAsked() || m_retryTimer.IsActive());
    const int state = isWaiting ? int(S_Measuring) : GetState() == S_Idle ? int(S_Stopped) : GetState();
    SessionGuard::Instance()->SetMeasuringState(state, m_sleepTimer.GetWakeUpTime());
}

/// Nobody is there to start it again, and the next round may be hours away. Whatever ends the waiting begins the round
/// anew.
void MonitoringMeasController::OnNotReady()
{
    constexpr unsigned oneMinute = 60;
    // Started before the base class is called, because a change to paused there makes KeepSession
    // look at whether this timer is active. KeepSession is called once more below for a run that
    // was paused already and so reports no change.
    m_retryTimer.Start(oneMinute);
    GetMeasModel()->CreateIterator();
    MeasController::OnNotReady();
    KeepSession();
    ShowNextTime();
}

double MonitoringMeasController::GetNextTime() const
{
    const double retry = m_retryTimer.GetWakeUpTime();
    const double round = m_sleepTimer.GetWakeUpTime();
    // A timer that isn't running gives 0. With both running the earlier one counts: a retry at
    // 10:01 comes before a round at 10:10. With one running, the maximum picks it, and with none
    // the result is 0.
    return retry > 0.0 && round > 0.0 ? std::min(retry, round) : std::max(retry, round);
}

void MonitoringMeasController::ShowNextTime()
{
    // Waiting points come before any time in the title, and a station in doubt before the next
    // round. With no timer running the title stays as it was.
    if (HasUnstoredPoints()) {
        SetTitle(GUI::FormatText(AT_AppId, T_FWT_UNSTORED, m_pUnstored->GetCount()));
    } else if (const double time = GetNextTime(); time > 0.0) {
        const TPI::InstrumentSetupC station = TPI::Sensor()->GetSetup();
        SetTitle(station.IsInDoubt() ? GUI::FormatText(AT_AppId, T_FWT_STATION_IN_DOUBT, station.GetStationId())
                                     : GUI::FormatText(AT_AppId, T_FWT_NEXT_SET_AT, GUI::Time2String(time)));
    }
}

void MonitoringMeasController::TakeUp(int state)
{
    // The two tests don't exclude each other: a paused state that ranks above MS_Measuring is
    // started first and then paused.
    if (state >= SessionGuard::MS_Measuring) {
        Start();
    }
    if (state == SessionGuard::MS_Paused) {
        GetMeasModel()->CreateIterator();  // no round has begun
        Pause();
        GetMeasModel()->TakeUpRun();  // shown is the last point again, not the next one
    }
}

void MonitoringMeasController::OnSleepTimerWakeUp(int event, int value)
{
    API::Log(LOG, 3, "MMC.OnSleepTimerWakeUp(%d,%d)", event, value);
    API::Log(LOG, 4, " timer error: %.2f s.", (m_sleepTimer.GetWakeUpTime() - GMAT::Now()) * SECONDS_A_DAY);
    StartWhenFree();
}

void MonitoringMeasController::StartWhenFree()
{
    API::Log(LOG, 3, "IsActive %d  IsTimerInactive %d", IsActive(), m_bTimerInactive);
    if (!IsActive() || m_bTimerInactive) {
        API::Log(LOG, 3, "Meas controller is not active => Wait to controller activated");
        m_bMeasurePending = true;
        return;
    }
    API::Log(LOG, 3, "Meas controller is active. Meas status %d", GetState());
    // With 600 s between rounds and a round that takes 700 s, the wake-up finds the last round
    // still going. It is remembered as pending, not started on top.
    if (GetState() == S_Measuring) {
        m_bMeasurePending = true;
    } else {
        Start();
    }
}

void MonitoringMeasController::StartPending()
{
    API::Log(LOG, 3, "Set can not been measured because MonitoringMeas was not active => Start measurement right now.");
    // Cleared before Start, so that a wake-up noted during it isn't lost. If a round is already
    // running, the request is dropped, as that round serves it.
    m_bMeasurePending = false;
    if (GetState() != S_Measuring) {
        Start();
    }
}

void MonitoringMeasController::SetTimerInactive(bool inactive)
{
    m_bTimerInactive = inactive;
    // If the controller isn't active when the hold ends, the flag stays and OnControllerActivated
    // takes it up.
    if (!inactive && m_bMeasurePending && IsActive()) {
        StartPending();
    }
}

void MonitoringMeasController::RefreshInfo()
{
    // Still null for notices that arrive before OnInitController has made the page, since the
    // observer is attached earlier.
    if (m_pInfo != nullptr) {
        m_pInfo->RefreshControls();
    }
}

// Results.

bool MonitoringMeasController::OnPositionMeas(const SDI::CoordinatePointC& measured)
{
    const MeasModel& model = *GetMeasModel();
    // Limit and name are read before the base class is called, which may move the model on to the
    // next target. Message and result must be about the one just measured.
    const bool isBeyondLimit = model.IsBeyondLimit();
    const StringC name = GetMeasModel()->GetCurrent()->Pos->GetName();
    if (isBeyondLimit) {
        const StringC moved =
            GUI::FormatDeviation(model.GetPointDisplacement().GetPlanLength(), GetSet()->GetBlander());
        GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_FWT_PT_BLANDER_ERR, moved, name));
    } else if (GetSet()->GetAsSolid() && GetSet()->IsMasterReflector(name)) {
        // Only for a master within its limit: a false reading of it would send the search for all
        // the others astray. It comes before the base call, so that the next target is already
        // looked for in its new place.
        MoveSolid();
    }
    MeasController::OnPositionMeas(measured);
    // While points wait, the job would count a round whose measurements it doesn't hold yet.
    // StoreLate or the closing of the controller makes up for it.
    if (!HasUnstoredPoints()) {
        NoteMeasured();
    }
    return !isBeyondLimit;
}

void MonitoringMeasController::TellPosition()
{
    if (m_pLine == nullptr) {
        return;
    }
    PositionMeasData data = MakeMeasData(GetSurveyModel()->GetCurrentPosition().GetCoordinates());
    data.m_uCode = GetMeasModel()->IsBeyondLimit() ? PositionMeasData::MOVED_TOO_FAR : 0;
    m_pLine->TellPosition(data);
}

void MonitoringMeasController::OnPositionMeasError(int code)
{
    if (m_pLine != nullptr) {
        m_pLine->TellPosition(MakeErrorData(code));
    }
    MeasController::OnPositionMeasError(code);
}

/// The positions that are still to be measured are looked for where the master says that they have gone.
void MonitoringMeasController::MoveSolid()
{
    const MeasModel& model = *GetMeasModel();
    const GMP::VectorC& moved = model.GetPointDisplacement();
    const PositionPtrT master = GetMeasModel()->GetCurrent()->Pos;
    for (const PositionPtrT& position : *GetSet()->GetCollection()) {
        // Those measured in this pass are left out, as their positions are already known. If the
        // master went 0.020 north and 0.010 west, a target last at 100.000 north, 50.000 east is
        // now expected at 100.020, 49.990. Y is the northing and X the easting.
        if (position != master && !model.IsMeasuredInPass(*position)) {
            const SDI::CoordinatePointC last = model.GetTarget(*position);
            position->SetExpected(
                {last.GetNorthing() + moved.GetY(), last.GetEasting() + moved.GetX(), last.GetHeight() + moved.GetZ()});
        }
    }
}

void MonitoringMeasController::OnSetCompleted()
{
    API::Log(LOG, 3, "MMC.OnSetCompleted");
    // The new iterator puts the model back to the first target, so that the next wake-up begins a
    // whole round. Without sleep the base class alone decides what follows.
    if (GetSet()->GetSleepOn()) {
        Pause();
        GetMeasModel()->CreateIterator();
        GetMeasModel()->ShowRound();
    }
    MeasController::OnSetCompleted();
}

int MonitoringMeasController::GetRound() const
{
    // With 11 rounds counted on the set, a pass that has begun is round 12; before its first
    // measurement this still gives 11.
    return static_cast<int>(GetSet()->GetSetCount()) + (GetMeasModel()->IsPassBegun() ? 1 : 0);
}

/// A round counts from its first measurement on: the results have that, whatever interrupts the round. What a full card
/// refuses is made up for later.
void MonitoringMeasController::NoteMeasured()
{
    // Cleared only when both entries were written. If the job refuses one round and takes the
    // next, that call adds 2 to the set.
    if (NoteRounds(GetMeasResults()->GetApplication(), GetSet()->m_refApplication, GetRound(), m_iUncounted)) {
        m_iUncounted = 0;
    }
}

}  // namespace FWT
