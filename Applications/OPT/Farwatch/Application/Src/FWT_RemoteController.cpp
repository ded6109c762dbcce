/*
 * Answers the requests of the office: it collects monitoring and resection sets position by
 * position, stores them in the job once they are whole, and starts their measuring. Requests come
 * in through ProcessMsg, which has Serve work out the answer and then starts a run if one was
 * asked for and accepted. The adapter's shared state gets a set after it was stored or loaded, not
 * while it is being received. Runs are child controllers; their end comes back through
 * OnActiveControllerClosed, where a survey may give way to a station setup and return after it.
 */
#include "FWT_RemoteController.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "FWT_AppConfigModel.h"
#include "FWT_AppState.h"
#include "FWT_ComAdapter.h"
#include "FWT_MeasModel.h"
#include "FWT_MonitoringMeasController.h"
#include "FWT_MonitoringModel.h"
#include "FWT_MovedPointsPage.h"
#include "FWT_ResectionMeasController.h"
#include "FWT_ResectionModel.h"
#include "FWT_SessionGuard.h"
#include "FWT_StationState.h"
#include "FWT_Texts.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "ODM_StoreWhole.h"

namespace FWT {
namespace {

constexpr const char* REMOTE_SET = "TM_RemoteSet";
constexpr const char* DB_APPL_REMOTE_RESECTION_SET = "TM_RemotePlacewise";
// Both registration and removal go through this list, so a request newly handled in Serve has to
// be entered here too.
constexpr int REQUESTS[] = {Message::MSG_MonitoringSet,     Message::MSG_MonitoringPosition,
                            Message::MSG_PositionMeasured,  Message::MSG_ResectionSet,
                            Message::MSG_ResectionPosition, Message::MSG_ResectionPositionMeasured};

// A reflector without a name for the screen counts as unknown, and what refers to it is refused
// with IllegalValue.
bool HasReflector(const StringC& name)
{
    return !PositionSetModel::GetReflectorGuiName(name).IsEmpty();
}

}  // namespace

RemoteController::RemoteController(ComAdapter& com)
    : m_com(com), m_timerObserver([this](int, int) { OnTimerPlacewise(); }), m_surveyObserver([this](int notice, int) {
          // A setup that came due in the middle of a cycle was put off by OnTimerPlacewise; here
          // the cycle is complete and it can start.
          if (notice == MeasController::NT_SetCompleted && m_bResectionPending) {
              StartResection();
          }
      })
{
    m_timerObserver.Attach(m_resectionTimer.GetSubject());
}

// Also null if nothing is there under this id, since dynamic_cast passes a null pointer on;
// callers use that to ask whether a survey exists.
MonitoringMeasController* RemoteController::GetSurvey() const
{
    return dynamic_cast<MonitoringMeasController*>(GetController(CTL_MonitoringSurvey));
}

// The screen's life.

void RemoteController::OnInitController()
{
    API::Log(LOG, 3, "RC.OnInitController");
    SetTitle(StringC(AT_AppId, T_FWT_APPLICATION_NAME));
    auto* const dialog = new GUI::StandardDialogC;
    m_pStatus = new GUI::TextCtrlC;
    dialog->AddCtrl(m_pStatus, 1);
    VERIFY(AddDialog(1, dialog, true));
    AppendStatusLine(StringC(AT_AppId, P_FWT_STATE_WAITING_DATA));
    ControllerC::OnInitController();
}

void RemoteController::OnControllerActivated()
{
    API::Log(LOG, 3, "RC.OnControllerActivated");
    // Coming back from a run, the commands are still registered and the timer has its own state,
    // so nothing is set up twice.
    if (IsReturning()) {
        return;
    }
    for (const int id : REQUESTS) {
        m_com.AddCommand(MakeCommandProcessor(static_cast<unsigned short>(id), *this));
    }
    m_com.GetState().m_pChanger = this;
    if (!m_com.IsConnected()) {
        m_com.Connect("RS232", true);
    }
    // After a restart the resection set is only in the job. It is loaded again here, so that
    // setups by the timer go on without a new request.
    if (SessionGuard::Instance()->IsRestoring() && LoadResectionSet() == Accepted) {
        ArmResectionTimer();
    }
    // Last, because SessionRestore answers NT_RemoteController by passing a start request to
    // ProcessMsg, which needs what was prepared above.
    SessionGuard::Instance()->SetRemoteController(this);
}

void RemoteController::OnControllerClosed(int exitCode)
{
    API::Log(LOG, 3, "RC.OnControllerClosed");
    for (const int id : REQUESTS) {
        m_com.RemoveCommand(static_cast<unsigned short>(id));
    }
    // The shared state holds the address of this controller, which must not be left there once it
    // has closed. The sets are withdrawn with it.
    m_com.GetState().m_pChanger = nullptr;
    m_com.GetState().m_spMonitoringSet = nullptr;
    m_com.GetState().m_spResectionSet = nullptr;
    StopResectionTimer();
    ControllerC::OnControllerClosed(exitCode);
}

void RemoteController::AppendStatusLine(const StringC& line)
{
    constexpr int mostLines = 30;  // a station may be left to the office for years
    m_status.push_back(line);
    // The 31st line pushes out the oldest, so that the text stays bounded however long the station
    // runs.
    if (m_status.size() > mostLines) {
        m_status.pop_front();
    }
    StringC text;
    for (const StringC& one : m_status) {
        text += one + "\n";
    }
    m_pStatus->SetText(text);
}

void RemoteController::ClearStatus()
{
    // The control keeps its old text until the next AppendStatusLine, so a caller should append a
    // line straight after this.
    m_status.clear();
}

// Requests.

void RemoteController::ProcessMsg(Message& message)
{
    API::Log(LOG, 3, "RC.Process(%d)", message.GetId());
    if (message.GetId() == Message::MSG_ResectionSet) {
        StopResectionTimer();
    }
    // PackAck turns the message into the answer, but the start below still needs the request with
    // its transaction, hence the copy.
    const Message request = message;
    // While a run is active nothing is served, so no request can exchange or extend a set that is
    // being measured.
    const MsgAckT result = GetActiveController() != nullptr ? InvalidOperation : Serve(request);
    message.PackAck(result);
    const bool isMonitoringWanted = request.GetId() == Message::MSG_PositionMeasured;
    // Whatever is refused, or does not start a run, ends here with its answer left in the message.
    if (result != Accepted || (!isMonitoringWanted && request.GetId() != Message::MSG_ResectionPositionMeasured)) {
        return;
    }
    m_com.SendReply(message);  // before the run tells of itself
    // The answer has already gone out, so none is left behind for the caller.
    message.Clear();
    if (isMonitoringWanted) {
        RunMonitoring(request);
    } else {
        m_resectionRequest = request;
        RunResection(request);
    }
}

MsgAckT RemoteController::Serve(const Message& message)
{
    // TakePosition wants a reference to the common base, so that it can serve both kinds of set;
    // the switch picks the model that fits.
    MonitoringModel monitoring;
    ResectionModel resection;
    switch (message.GetId()) {
        case Message::MSG_MonitoringSet:
            return TakeMonitoringSet(message);
        case Message::MSG_MonitoringPosition:
            return TakePosition(message, m_spMonitoringSet, monitoring, REMOTE_SET);
        case Message::MSG_PositionMeasured:
            // A start reads the set from the job, and what it finds there replaces the one in
            // memory.
            return LoadMonitoringSet();
        case Message::MSG_ResectionSet:
            return TakeResectionSet(message);
        case Message::MSG_ResectionPosition:
            return TakePosition(message, m_spResectionSet, resection, DB_APPL_REMOTE_RESECTION_SET);
        case Message::MSG_ResectionPositionMeasured:
            return LoadResectionSet();
        default:
            return UnrecognisedId;
    }
}

MsgAckT RemoteController::TakeMonitoringSet(const Message& message)
{
    std::shared_ptr<MonitoringSet> set;
    if (!Message::UnPackMonitoringSet(message, set) || set->GetName().IsEmpty()) {
        return InvalidMessageDefinition;
    }
    if (!HasReflector(set->GetDefaultReflector())) {
        return IllegalValue;
    }
    // Positions that come from now on go into this set. What the job has stored stays there until
    // the new set is whole.
    m_spMonitoringSet = set;
    m_com.GetState().m_spMonitoringSet = nullptr;  // until it is whole
    ClearStatus();
    AppendStatusLine(StringC(AT_AppId, P_FWT_NEW_MONITORING_SET));
    return Accepted;
}

MsgAckT RemoteController::TakeResectionSet(const Message& message)
{
    constexpr short secondsToRead = 5;
    std::shared_ptr<ResectionSet> set;
    if (!Message::UnPackResectionSet(message, set) || set->GetName().IsEmpty()) {
        return InvalidMessageDefinition;
    }
    // These three are set here whatever the message held: no results are shown, and measuring
    // errors get a timeout of 5 seconds.
    set->SetShowResults(false);
    set->SetShowMeasErrors(true);
    set->SetMeasErrorTimeout(secondsToRead);
    m_spResectionSet = set;
    m_com.GetState().m_spResectionSet = nullptr;
    ClearStatus();
    AppendStatusLine(StringC(AT_AppId, P_FWT_NEW_RESECTION_SET));
    return Accepted;
}

/// One that is there already comes again because the office missed the answer.
MsgAckT RemoteController::TakePosition(const Message& message, const std::shared_ptr<PositionSet>& set,
                                       PositionSetModel& model, const StringC& appId)
{
    std::shared_ptr<Position> position;
    if (!Message::UnPackPosition(message, position) || position->GetName().IsEmpty()) {
        return InvalidMessageDefinition;
    }
    if (!HasReflector(position->GetReflectorName())) {
        return IllegalValue;
    }
    // With 3 points announced and 2 received, 1 is missing. Without a set nothing is missing and
    // nothing can be repeated, so the request is refused below and the code after that may rely on
    // a set.
    const int missing = set == nullptr ? 0 : set->GetPointsCount() - set->GetCollection()->Count();
    const bool isRepeated = set != nullptr && set->GetCollection()->Contains(position->GetName());
    if (missing <= 0 && !isRepeated) {
        return InvalidOperation;
    }
    // The position as sent is also the one to expect, the reference for later movement.
    position->SetExpected(position->GetCoordinates());
    if (isRepeated) {
        // A repeated position is changed in place. Adding it again would raise the count, and the
        // set would seem whole while another point is still missing.
        const PositionPtrT known = set->GetCollection()->Find(position->GetName());
        known->SetCoordinates(position->GetCoordinates());
        known->SetExpected(position->GetCoordinates());
        known->SetReflectorName(position->GetReflectorName());
    } else {
        set->GetCollection()->Add(position);
        AppendStatusLine(GUI::FormatText(AT_AppId, P_FWT_ADD_POINT, position->GetName()));
    }
    // This holds for a repeat as well: if storing failed after the last of 3 positions, sending
    // that one again finds 3 of 3 and tries to store once more.
    const bool isWhole = set->GetCollection()->Count() >= set->GetPointsCount();
    return isWhole ? StoreSet(set, model, appId) : Accepted;
}

MsgAckT RemoteController::StoreSet(const std::shared_ptr<PositionSet>& set, PositionSetModel& model,
                                   const StringC& appId)
{
    // Deleting the old set and saving the new one are handed over together. Success is judged by
    // whether the set's application reference is in the database afterwards.
    const bool isStored = ODM::StoreWhole(ABL::GetMeasurementJob(), [&] {
        model.DeleteSet(StringC(), appId);
        model.SaveSet(set, appId);
        return set->m_refApplication.IsInDB();
    });
    if (!isStored) {
        AppendStatusLine(StringC(AT_AppId, M_FWT_SET_NOT_STORED));
        // The shared state has a resection set only after it was stored or loaded, so one that is
        // still being received does not start the copy into the new job.
        const bool hasSetup = m_com.GetState().m_spResectionSet != nullptr;
        if (set == m_spMonitoringSet && MonitoringModel::CreateNewMeasJob() && hasSetup) {
            // Else the station would no longer be set up again there.
            ODM::StoreWhole(ABL::GetMeasurementJob(),
                            [this] { ResectionModel().SaveSet(m_spResectionSet, DB_APPL_REMOTE_RESECTION_SET); });
        }
        // An error even if a new job was made, as the monitoring set itself is not stored yet.
        // When the office repeats the last position, it goes into the new job.
        return UndefinedError;
    }
    // The pointers are compared, not the names, to tell which of the two sets this is.
    if (set == m_spMonitoringSet) {
        AppendStatusLine(GUI::FormatText(AT_AppId, P_FWT_REMOTE_SET_SAVED, set->GetName()));
        m_com.GetState().m_spMonitoringSet = m_spMonitoringSet;
    } else {
        AppendStatusLine(StringC(AT_AppId, P_FWT_RESECTION_SAVED));
        m_com.GetState().m_spResectionSet = m_spResectionSet;
        // The interval starts now that the set is stored; a monitoring set leaves the timer as it
        // is.
        ArmResectionTimer();
    }
    return Accepted;
}

/// Null when the job has none, or one without positions.
template <class SetT, class ModelT>
std::shared_ptr<SetT> RemoteController::Load(const StringC& appId)
{
    // The result is also null if the model's set is not of the type asked for, so callers need one
    // check for every failure.
    ModelT model;
    if (model.Load(StringC(), appId) != ModelT::E_OK || model.GetSet()->GetCollection()->Count() == 0) {
        return nullptr;
    }
    return std::dynamic_pointer_cast<SetT>(model.GetSet());
}

MsgAckT RemoteController::LoadMonitoringSet()
{
    const auto set = Load<MonitoringSet, MonitoringModel>(REMOTE_SET);
    if (set == nullptr) {
        return InvalidOperation;
    }
    AppConfigModel config;
    config.Load();
    // Whether there is a backup follows the settings of this station at the time of loading, not
    // what was stored with the set.
    set->SetBackupOn(config.GetMonitoringDefaults().BackupOn);
    m_spMonitoringSet = set;
    m_com.GetState().m_spMonitoringSet = set;
    return Accepted;
}

MsgAckT RemoteController::LoadResectionSet()
{
    const auto set = Load<ResectionSet, ResectionModel>(DB_APPL_REMOTE_RESECTION_SET);
    if (set == nullptr) {
        return InvalidOperation;
    }
    m_spResectionSet = set;
    m_com.GetState().m_spResectionSet = set;
    return Accepted;
}

// Measuring.

void RemoteController::RunMonitoring(const Message& request)
{
    API::Log(LOG, 3, "RC.Run(%d)", int{CTL_MonitoringSurvey});
    auto* const model = new MeasModel;
    model->SetPositionSet(m_spMonitoringSet);
    model->SetTitleBase(GUI::FormatText(AT_AppId, T_FWT_MEAS_SET_FORMAT, m_spMonitoringSet->GetName()));
    model->SetOption(MeasModel::O_KeyPause);
    model->SetOption(MeasModel::O_KeySkip);
    if (!SessionGuard::Instance()->IsRestoring()) {  // that knows when the next cycle is due
        model->SetOption(MeasModel::O_AutoStart);
    }
    auto added = std::make_unique<MonitoringMeasController>();
    // Ownership moves to AddController below. This pointer is good as long as the survey is still
    // held there, which is why the active id is checked after activation, before the page is
    // added.
    MonitoringMeasController* const survey = added.get();
    // Adapter, timer and model have to be in place before SetActiveController, since activation
    // may begin to measure.
    survey->SetComAdapter(m_com, &request);
    survey->SetSetupTimer(&m_resectionTimer);
    survey->SetModel(model);
    m_surveyObserver.Attach(survey->GetSubject());
    // SessionRestore repeats the start request under this transaction after a restart.
    SessionGuard::Instance()->SetStartTransaction(request.GetTransactionId());
    SessionGuard::Instance()->SetActiveSet(m_spMonitoringSet->GetName());
    m_com.SetAppState(AS_Farwatch);
    VERIFY(AddController(CTL_MonitoringSurvey, std::move(added)));
    VERIFY(SetActiveController(CTL_MonitoringSurvey, IsActive()));
    // Not before: the survey decides whether the line waits for acknowledgements.
    if (GetActiveControllerID() == CTL_MonitoringSurvey) {
        VERIFY(survey->AddPage(new MovedPointsPage(m_spMonitoringSet, survey->GetSubject()),
                               StringC(AT_AppId, TT_FWT_POINTS)));
        m_com.TellAppState(AS_Farwatch);
    }
}

void RemoteController::OnActiveControllerClosed(int id, int exitCode)
{
    API::Log(LOG, 3, "RC.OnActiveControllerClosed(%d,%d)", id, exitCode);
    // Quitting ends the whole application, so it is passed on and no run is brought back.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    // StartResection has closed the survey for a setup. The base class is not told, as the survey
    // is to continue afterwards.
    if (exitCode == MonitoringMeasController::EC_AUTORESECTION_TIME_REACHED) {
        RunResection(m_resectionRequest);  // the run stays, and comes up again behind it
        return;
    }
    // Must come before the next check: it may make the waiting survey active again, and then the
    // office must not be told that the station is idle.
    if (id == CTL_Resection) {
        OnResectionClosed(exitCode);
    }
    if (GetActiveController() == nullptr) {
        m_com.TellAppState(AS_Remote);
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

void RemoteController::ChangeAppState(Message& message, const int& state)
{
    API::Log(LOG, 3, "RC.ChangeAppState(%d)", message.GetId());
    // Until the restoring is over it is open which run will come back, so the state is given as
    // undefined.
    if (SessionGuard::Instance()->IsRestoring()) {
        Message::PackApplicationState(message, AS_Undefined);
    } else if (state != AS_Remote) {
        // The office can ask for the idle remote state and nothing else; runs are started by their
        // own requests.
        message.PackAck(IllegalValue);
    } else if (GetActiveController() == nullptr) {
        Message::PackApplicationState(message, AS_Remote);
    } else {  // the state is told when the run has ended
        message.Clear();
        // For a setup this code leads OnResectionClosed to the line that says canceled, rather
        // than done or failed.
        const bool isSetup = GetActiveControllerID() == CTL_Resection;
        const int exitCode = isSetup ? int(ResectionMeasController::EC_RESECTION_CALC_CANCELED) : int(EC_KEY_ESC);
        // The cast holds because the controllers added under both ids are measuring controllers.
        // Another kind would need its own branch here.
        static_cast<MeasController*>(GetActiveController())->StopAndClose(exitCode);
    }
}

}  // namespace FWT
