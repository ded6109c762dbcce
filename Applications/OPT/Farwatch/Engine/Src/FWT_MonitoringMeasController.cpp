#include "FWT_MonitoringMeasController.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "FWT_Accessors.h"
#include "FWT_InfoDialog.h"
#include "FWT_MeasModel.h"
#include "FWT_MeasPages.h"
#include "FWT_MonitoringSet.h"
#include "FWT_PositionMeasData.h"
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
#include "GUI_Timer.h"
#include "OBS_Observer.h"
#include "ODM_StoreWhole.h"
#include "TBL_Instrument.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModel.h"

#include <algorithm>
#include <cmath>

namespace FWT {
namespace {

constexpr double SECONDS_A_DAY = 86400.0;

/// What waited for the card when its run was ended. It is stored once its job is the one in use and has room.
class LatePoints {
public:
    static void Take(std::unique_ptr<UnstoredPoints> points, const ODM::DbApplicationRefC& run)
    {
        static auto* const late = new LatePoints;  // as long as the program
        constexpr unsigned oneMinute = 60'000;
        late->m_runs.push_back({std::move(points), GetJob(), run.GetUniqueId()});
        late->m_timer.Start(oneMinute, oneMinute);
    }

private:
    using JobT = std::pair<int, StringC>;

    struct RunT {
        std::unique_ptr<UnstoredPoints> m_points;
        JobT m_job;
        unsigned m_uRun;
    };

    static JobT GetJob()
    {
        using JobsT = ABL::AppSystemInfoC;
        return {JobsT::Instance()->GetJobDevice(JobsT::JM_MeasJob), JobsT::Instance()->GetJobName(JobsT::JM_MeasJob)};
    }

    void Store()
    {
        std::erase_if(m_runs, [](const RunT& run) {
            if (GetJob() != run.m_job) {
                return false;
            }
            TBL::MeasResultsC results;
            results.SetApplication({ABL::GetMeasurementJob(), run.m_uRun});
            return run.m_points->Store(results);
        });
        if (m_runs.empty()) {
            m_timer.Stop();
        }
    }

    std::vector<RunT> m_runs;
    GUI::TimerC m_timer;
    OBS::ObserverC m_observer{[this](int, int) { Store(); }};

    LatePoints() { m_observer.Attach(m_timer.GetSubject()); }
};

}  // namespace

MonitoringMeasController::MonitoringMeasController()
    : m_pUnstored(std::make_unique<UnstoredPoints>()),
      m_noticeObserver([this](int notice, int value) { OnMeasControllerEvent(notice, value); }),
      m_wakeUpObserver([this](int event, int value) { OnSleepTimerWakeUp(event, value); }),
      m_retryObserver(
          [this](int, int) { IsActive() && !TBL::CheckInstrument(false) ? OnNotReady() : StartWhenFree(); }),
      m_storeObserver([this](int, int) { StoreLate(); })
{
}

MonitoringMeasController::~MonitoringMeasController() = default;

void MonitoringMeasController::SetComAdapter(ComAdapter& com, const Message* request)
{
    m_pLine = std::make_unique<SurveyLine>(com, *this, request);
}

std::shared_ptr<MonitoringSet> MonitoringMeasController::GetSet() const
{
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
    if (SessionGuard::Instance()->IsRestoring()) {
        model->TakeUpRun();
    }
}

/// The first wake-up after a restart comes when it would have come without it.
void MonitoringMeasController::RestoreTimer()
{
    constexpr unsigned soon = 10;
    const double wakeUp = SessionGuard::Instance()->GetMonitoringWakeUp();
    if (!SessionGuard::Instance()->IsRestoring() || !(wakeUp > 0.0) || !GetSet()->GetSleepOn()) {
        return;
    }
    const long seconds = std::lround((wakeUp - GMAT::Now()) * SECONDS_A_DAY);
    m_dRestoredWakeUp = wakeUp;
    // A clock that was set back meanwhile must not let the station sleep for years.
    const bool isUsable = seconds >= 0 && seconds <= GetSet()->GetSleepSeconds();
    // A round that was interrupted begins again at once, and makes up for the one that is overdue.
    const bool isMadeUpFor = SessionGuard::Instance()->GetMeasuringState() == SessionGuard::MS_Measuring;
    const unsigned overdue = isMadeUpFor ? static_cast<unsigned>(GetSet()->GetSleepSeconds()) : soon;
    m_sleepTimer.Start(isUsable ? static_cast<unsigned>(seconds) : overdue);
    API::Log(LOG, 3, "Monitoring wakeup %S", FormatLogTime(wakeUp));
    API::Log(LOG, 3, "Now               %S", FormatLogTime(GMAT::Now()));
    API::Log(LOG, 3, "Seconds           %i", seconds);
}

void MonitoringMeasController::OnControllerActivated()
{
    API::Log(LOG, 3, "MMC.OnControllerActivated");
    if (m_pLine != nullptr) {
        m_pLine->RegisterRemoteCommands();
    }
    MeasController::OnControllerActivated();
    if (GetState() != S_Measuring) {
        ShowNextTime();
    }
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
    return MeasController::ConfirmClose(leaving) &&
           (StoreUnstored() ||
            GUI::ShowMessageBox(MessageT::MT_Question, number, StringC(AT_AppId, M_FWT_LEAVE_UNSTORED),
                                MessageT::MBR_Yes | MessageT::MBR_No, seconds) == MessageT::MBR_Yes);
}

void MonitoringMeasController::OnControllerClosed(int exitCode)
{
    API::Log(LOG, 3, "MMC.OnControllerClosed(%d)", exitCode);
    if (StoreUnstored() && m_uUncounted > 0) {  // a setup that follows makes another station
        NoteMeasured();
    }
    if (HasUnstoredPoints() && exitCode != EC_AUTORESECTION_TIME_REACHED &&
        !GetMeasResults()->GetApplication().IsNull()) {
        LatePoints::Take(std::exchange(m_pUnstored, std::make_unique<UnstoredPoints>()),
                         GetMeasResults()->GetApplication());
    }
    if (m_pLine != nullptr) {
        m_pLine->UnregisterRemoteCommands();
    }
    if (exitCode != EC_KEY_ESC && exitCode != EC_KEY_QUIT) {
        MeasurementC::OnControllerClosed(exitCode);  // the run goes on later, with its settings
        return;
    }
    if (GetState() == S_Stopped) {
        SessionGuard::Instance()->SetMeasuringState(SessionGuard::MS_Stopped, 0.0);
    }
    MeasController::OnControllerClosed(exitCode);
}

/// Measuring doesn't wait for whoever reads this.
void MonitoringMeasController::OnF1Pressed()
{
    constexpr unsigned number = 8020;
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

void MonitoringMeasController::CloseForSetup()
{
    GetMeasModel()->ResetOption(MeasModel::O_AutoStart);
    if (GetState() == S_Measuring) {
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
    switch (set->GetMeasureMode()) {
        case MonitoringSet::MM_Standard:
            VERIFY(config.SetEDMMode(TPI::MeasDataC::EM_Standard));
            break;
        case MonitoringSet::MM_Fast:
            VERIFY(config.SetEDMMode(TPI::MeasDataC::EM_Fast));
            break;
        case MonitoringSet::MM_SynchroTrack:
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
    config.SetReflectorHeight(0.0F, typedIn);
    GetSurveyModel()->SetMeasConfig(config, false, true);
}

void MonitoringMeasController::PrepareMeasResults()
{
    const bool isStored = ODM::StoreWhole(ABL::GetMeasurementJob(), [this] {
        MeasController::PrepareMeasResults();
        const ODM::DbApplicationRefC run = GetMeasResults()->GetApplication();
        if (run.IsNull()) {
            return false;
        }
        DbMonitoringMeasSettingAccessor accessor;
        accessor.Attach(*run);
        accessor.SetSetUniqueId(static_cast<int>(GetSet()->m_refApplication.GetUniqueId()));
        DbMonitoringMeasResultAccessor rounds;
        rounds.Attach(*run);
        rounds.SetSetCount(static_cast<int>(GetSet()->GetSetCount()));
        return true;
    });
    if (!isStored) {
        GetMeasResults()->SetApplication({});
    }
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
    TellPosition();
    m_uUncounted += model.IsAnyMeasuredInPass() ? 0 : 1;
    if (!isStoring) {
        return MeasController::StorePoint();
    }
    if (!StoreUnstored() || !MeasController::StorePoint()) {
        constexpr unsigned oneMinute = 60'000;
        m_pUnstored->Add(*GetSurveyModel());
        m_storeTimer.Start(oneMinute, oneMinute);
    }
    return true;
}

bool MonitoringMeasController::StoreUnstored()
{
    return m_pUnstored->IsEmpty() || (CanStore() && m_pUnstored->Store(*GetMeasResults()));
}

/// Between two rounds, which may be hours apart; within one the next point does it.
void MonitoringMeasController::StoreLate()
{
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
        m_pLine->TellState(set->GetName(), state == S_Idle ? int(S_Stopped) : state);
    }
    if (state == S_Stopped || state == S_Idle) {
        m_sleepTimer.Stop();
        m_bMeasurePending = false;
    } else if (set->GetSleepOn() && !m_sleepTimer.IsActive()) {
        m_sleepTimer.StartLoop(static_cast<unsigned>(set->GetSleepSeconds()));
    }
    if (state == S_Paused) {
        ShowNextTime();
    } else {
        m_retryTimer.Stop();
    }
    const int wanted = IsStopAsked() && state == S_Paused ? int(S_Measuring) : state;
    SessionGuard::Instance()->SetMeasuringState(wanted == S_Idle ? int(S_Stopped) : wanted, GetNextTime());
}

/// Nobody is there to start it again, and the next round may be hours away. Whatever ends the waiting begins the round
/// anew.
void MonitoringMeasController::OnNotReady()
{
    constexpr unsigned oneMinute = 60;
    m_retryTimer.Start(oneMinute);
    GetMeasModel()->CreateIterator();
    MeasController::OnNotReady();
    SessionGuard::Instance()->SetMeasuringState(GetState(), GetNextTime());
    ShowNextTime();
}

/// Date-time; 0 for none.
double MonitoringMeasController::GetNextTime() const
{
    const double retry = m_retryTimer.GetWakeUpTime();
    const double round = m_sleepTimer.GetWakeUpTime();
    return retry > 0.0 && round > 0.0 ? std::min(retry, round) : std::max(retry, round);
}

void MonitoringMeasController::ShowNextTime()
{
    if (HasUnstoredPoints()) {
        SetTitle(GUI::FormatText(AT_AppId, T_FWT_UNSTORED, m_pUnstored->GetCount()));
    } else if (const double time = GetNextTime(); time > 0.0) {
        SetTitle(GUI::FormatText(AT_AppId, T_FWT_NEXT_SET_AT, GUI::Time2String(time)));
    }
}

void MonitoringMeasController::TakeUp(int state)
{
    // A run without pauses has a time to go on only while it waits for the instrument.
    const bool isWaiting = !GetSet()->GetSleepOn() && SessionGuard::Instance()->GetMonitoringWakeUp() > 0.0;
    if (state >= SessionGuard::MS_Measuring) {
        Start();
    }
    if (state == SessionGuard::MS_Paused && !isWaiting) {
        GetMeasModel()->CreateIterator();  // no round has begun
        Pause();
        GetMeasModel()->TakeUpRun();  // shown is the last point again, not the next one
    }
}

void MonitoringMeasController::OnSleepTimerWakeUp(int event, int value)
{
    API::Log(LOG, 3, "MMC.OnSleepTimerWakeUp(%d,%d)", event, value);
    API::Log(LOG, 4, " timer error: %.2f s.", (m_sleepTimer.GetWakeUpTime() - GMAT::Now()) * SECONDS_A_DAY);
    if (!m_sleepTimer.IsLoop() && GetSet()->GetSleepOn()) {
        API::Log(LOG, 3, "Setting as loop timer.");
        const long interval = static_cast<long>(GetSet()->GetSleepSeconds());
        const long late = m_dRestoredWakeUp > 0.0 ? std::lround((GMAT::Now() - m_dRestoredWakeUp) * SECONDS_A_DAY) : 0;
        m_dRestoredWakeUp = 0.0;
        m_sleepTimer.StartLoop(static_cast<unsigned>(interval),
                               static_cast<unsigned>(late > 0 ? interval - late % interval : interval));
    }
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
    if (GetState() == S_Measuring) {
        m_bMeasurePending = true;
    } else {
        Start();
    }
}

void MonitoringMeasController::StartPending()
{
    API::Log(LOG, 3, "Set can not been measured because MonitoringMeas was not active => Start measurement right now.");
    m_bMeasurePending = false;
    if (GetState() != S_Measuring) {
        Start();
    }
}

void MonitoringMeasController::SetTimerInactive(bool inactive)
{
    m_bTimerInactive = inactive;
    if (!inactive && m_bMeasurePending && IsActive()) {
        StartPending();
    }
}

void MonitoringMeasController::SetSetupFailed(bool failed)
{
    if (m_pInfo != nullptr) {
        m_pInfo->SetSetupFailed(failed);
    }
}

void MonitoringMeasController::RefreshInfo()
{
    if (m_pInfo != nullptr) {
        m_pInfo->RefreshControls();
    }
}

// Results.

bool MonitoringMeasController::IsBeyondLimit() const
{
    const auto set = GetSet();
    return set->GetUseBlander() && GetMeasModel()->GetPointDisplacement().GetPlanLength() > set->GetBlander();
}

bool MonitoringMeasController::OnPositionMeas(const SDI::CoordinatePointC& measured)
{
    const MeasModel& model = *GetMeasModel();
    const bool isBeyondLimit = IsBeyondLimit();
    const StringC name = GetMeasModel()->GetCurrent()->Pos->GetName();
    if (isBeyondLimit) {
        GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_FWT_PT_BLANDER_ERR,
                                          GUI::FormatValue(model.GetPointDisplacement().GetPlanLength()), name));
    } else if (GetSet()->GetAsSolid() && GetSet()->IsMasterReflector(name)) {
        MoveSolid();
    }
    MeasController::OnPositionMeas(measured);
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
    data.m_uCode = IsBeyondLimit() ? PositionMeasData::MOVED_TOO_FAR : 0;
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
    if (GetSet()->GetSleepOn()) {
        Pause();
        GetMeasModel()->CreateIterator();
    }
    MeasController::OnSetCompleted();
}

/// On the entry of the run and on the set's own. A round counts from its first measurement on: the results have that,
/// whatever interrupts the round. What a full card refuses is made up for later.
void MonitoringMeasController::NoteMeasured()
{
    const auto note = [](const ODM::DbApplicationRefC& entry, auto count) {
        if (entry.IsInDB()) {
            DbMonitoringMeasResultAccessor accessor;
            accessor.Attach(*entry);
            accessor.SetSetCount(count(std::max(accessor.GetSetCount(), 0)));
            accessor.SetLastMeas(GMAT::Now());
            entry->SetTimeStamp(GMAT::Now());
        }
    };
    const ODM::DbApplicationRefC set = GetSet()->m_refApplication;
    const bool isStored = ODM::StoreWhole(set.GetDatabase(), [&] {
        const auto round = static_cast<int>(GetSet()->GetSetCount()) + (GetMeasModel()->IsPassBegun() ? 1 : 0);
        note(GetMeasResults()->GetApplication(), [round](int before) { return std::max(before, round); });
        note(set, [this](int before) { return before + static_cast<int>(m_uUncounted); });
    });
    if (isStored) {
        m_uUncounted = 0;
    }
}

}  // namespace FWT
