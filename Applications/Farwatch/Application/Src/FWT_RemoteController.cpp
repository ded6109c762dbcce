/*
 * Takes a monitoring set from the office message by message, stores it once it is whole and
 * measures it on request. ProcessMsg sends the set itself to TakeSet and its positions to
 * TakePosition, which calls StoreSet when the announced number is reached. A measuring request
 * reloads the stored set and opens the survey as a child controller, and further requests are
 * refused until that closes. m_spSet is the working copy, while the communication state holds a
 * set only after it was stored or loaded. SessionGuard is kept informed so that an interrupted run
 * can be restored.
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

// Saving and loading share this one name, so a newly stored set replaces the one before it.
constexpr const char* REMOTE_SET = "TM_RemoteSet";
// Used for both adding and removing the commands. ProcessMsg treats any id without a branch of its
// own as a request to measure, so a new entry here needs a branch there.
constexpr int REQUESTS[] = {Message::MSG_MonitoringSet, Message::MSG_MonitoringPosition, Message::MSG_PositionMeasured};

// A reflector counts as known when it has a display name; sets and positions with another one are
// refused with IllegalValue.
bool HasReflector(const StringC& name)
{
    return !PositionSetModel::GetReflectorGuiName(name).IsEmpty();
}

}  // namespace

// Null when no survey is open, as the cast passes a null pointer through.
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
    // Coming back from the survey, the commands and the changer are still in place and must not be
    // added again.
    if (IsReturning()) {
        return;
    }
    for (const int id : REQUESTS) {
        m_com.AddCommand(MakeCommandProcessor(static_cast<unsigned short>(id), *this));
    }
    m_com.GetState().m_pChanger = this;
    // A link that is already up is kept. Closing this controller removes its commands but does not
    // disconnect.
    if (!m_com.IsConnected()) {
        m_com.Connect("RS232", true);
    }
    SessionGuard::Instance()->SetRemoteController(this);
}

void RemoteController::OnControllerClosed(int exitCode)
{
    API::Log(LOG, 3, "RC.OnControllerClosed");
    for (const int id : REQUESTS) {
        m_com.RemoveCommand(static_cast<unsigned short>(id));
    }
    // The communication state outlives this controller, so its plain pointer has to be cleared
    // here or it would dangle.
    m_com.GetState().m_pChanger = nullptr;
    m_com.GetState().m_spMonitoringSet = nullptr;
    ControllerC::OnControllerClosed(exitCode);
}

void RemoteController::AppendStatusLine(const StringC& line)
{
    m_pStatus->SetText(m_pStatus->GetText() + line + "\n");
}

void RemoteController::ClearStatus()
{
    m_pStatus->SetText(StringC());
}

// Requests.

void RemoteController::ProcessMsg(Message& message)
{
    API::Log(LOG, 3, "RC.Process(%d)", message.GetId());
    // A running survey works on m_spSet, so nothing may replace or extend that set meanwhile.
    if (GetActiveController() != nullptr) {
        message.PackAck(InvalidOperation);
    } else if (message.GetId() == Message::MSG_MonitoringSet) {
        message.PackAck(TakeSet(message));
    } else if (message.GetId() == Message::MSG_MonitoringPosition) {
        message.PackAck(TakePosition(message));
    } else if (const MsgAckT result = LoadSet(); result != Accepted) {
        message.PackAck(result);
    } else {
        // PackAck reuses the message for the answer, so the request is copied first; the survey
        // still needs it.
        const Message request = message;
        message.PackAck(Accepted);
        m_com.SendReply(message);  // before the run tells of itself
        // The answer has already gone out, so nothing may be left here to be sent a second time.
        message.Clear();
        Run(request);
    }
}

MsgAckT RemoteController::TakeSet(const Message& message)
{
    std::shared_ptr<MonitoringSet> set;
    if (!Message::UnPackMonitoringSet(message, set) || set->GetName().IsEmpty()) {
        return InvalidMessageDefinition;
    }
    if (!HasReflector(set->GetDefaultReflector())) {
        return IllegalValue;
    }
    // Reached only after all checks, so a refused message leaves the previous set as it was.
    m_spSet = set;
    m_com.GetState().m_spMonitoringSet = nullptr;  // until it is whole
    ClearStatus();
    AppendStatusLine(StringC(AT_AppId, P_FWT_NEW_MONITORING_SET));
    return Accepted;
}

/// One that is there already comes again because the office missed the answer.
MsgAckT RemoteController::TakePosition(const Message& message)
{
    std::shared_ptr<Position> position;
    if (!Message::UnPackPosition(message, position) || position->GetName().IsEmpty()) {
        return InvalidMessageDefinition;
    }
    if (!HasReflector(position->GetReflectorName())) {
        return IllegalValue;
    }
    // With 3 points announced and 2 held, 1 is missing and a new name is accepted. With 3 held,
    // only a known name still gets through. Without a set nothing is missing, so any position is
    // refused.
    const int missing = m_spSet == nullptr ? 0 : m_spSet->GetPointsCount() - m_spSet->GetCollection()->Count();
    const bool isRepeated = m_spSet != nullptr && m_spSet->GetCollection()->Contains(position->GetName());
    if (missing <= 0 && !isRepeated) {
        return InvalidOperation;
    }
    // Until the first measurement, the coordinates sent also serve as the last measured ones.
    position->SetLastMeasured(position->GetCoordinates());
    if (isRepeated) {
        // Updates the known position in place, so the count does not grow and no second status
        // line appears.
        const PositionPtrT known = m_spSet->GetCollection()->Find(position->GetName());
        known->SetCoordinates(position->GetCoordinates());
        known->SetLastMeasured(position->GetCoordinates());
        known->SetReflectorName(position->GetReflectorName());
    } else {
        m_spSet->GetCollection()->Add(position);
        AppendStatusLine(GUI::FormatText(AT_AppId, P_FWT_ADD_POINT, position->GetName()));
    }
    // A repeated position gets here too. If storing failed after the last point, sending that
    // point again makes another attempt.
    const bool isWhole = m_spSet->GetCollection()->Count() >= m_spSet->GetPointsCount();
    return isWhole ? StoreSet() : Accepted;
}

MsgAckT RemoteController::StoreSet()
{
    AppConfigModel config;
    config.Load();
    // The backup option comes from this instrument's own defaults and overrides whatever the
    // received set carried.
    m_spSet->SetBackupOn(config.GetMonitoringDefaults().BackupOn);
    // Deleting and saving run as one step for StoreWhole. The result depends on whether the set's
    // application entry is in the database afterwards.
    const bool isStored = ODM::StoreWhole(ABL::GetMeasurementJob(), [this] {
        MonitoringModel model;
        model.DeleteSet(StringC(), REMOTE_SET);
        model.SaveSet(m_spSet, REMOTE_SET);
        return m_spSet->m_refApplication.IsInDB();
    });
    if (!isStored) {
        AppendStatusLine(StringC(AT_AppId, M_FWT_SET_NOT_STORED));
        // A new measurement job is made before the failure is reported. m_spSet is kept, so the
        // office need not send everything again.
        MonitoringModel::CreateNewMeasJob();
        return UndefinedError;
    }
    AppendStatusLine(GUI::FormatText(AT_AppId, P_FWT_REMOTE_SET_SAVED, m_spSet->GetName()));
    m_com.GetState().m_spMonitoringSet = m_spSet;
    return Accepted;
}

// Reads the database and not m_spSet, so a set stored in an earlier session can be measured as
// well. A set of another type or without positions is refused like a missing one.
MsgAckT RemoteController::LoadSet()
{
    MonitoringModel model;
    if (model.Load(StringC(), REMOTE_SET) != MonitoringModel::E_OK) {
        return InvalidOperation;
    }
    const auto set = std::dynamic_pointer_cast<MonitoringSet>(model.GetSet());
    if (set == nullptr || set->GetCollection()->Count() == 0) {
        return InvalidOperation;
    }
    m_spSet = set;
    m_com.GetState().m_spMonitoringSet = set;
    return Accepted;
}

// Measuring.

void RemoteController::Run(const Message& request)
{
    // Relies on LoadSet having just filled m_spSet; ProcessMsg calls Run only after that was
    // accepted.
    auto* const model = new MeasModel;
    model->SetPositionSet(m_spSet);
    model->SetTitleBase(GUI::FormatText(AT_AppId, T_FWT_MEAS_SET_FORMAT, m_spSet->GetName()));
    model->SetOption(MeasModel::O_KeyPause);
    model->SetOption(MeasModel::O_KeySkip);
    if (!SessionGuard::Instance()->IsRestoring()) {  // that knows when the next cycle is due
        model->SetOption(MeasModel::O_AutoStart);
    }
    auto* const survey = new MonitoringMeasController;
    survey->SetComAdapter(m_com, &request);
    survey->SetModel(model);
    // The guard learns the transaction and the set's name before the survey opens, so both are
    // already known if the run is interrupted.
    SessionGuard::Instance()->SetStartTransaction(request.GetTransactionId());
    SessionGuard::Instance()->SetActiveSet(m_spSet->GetName());
    TellState(AS_Farwatch);
    VERIFY(AddController(CTL_MonitoringSurvey, survey));
    VERIFY(SetActiveController(CTL_MonitoringSurvey, IsActive()));
}

// Guard, communication state and office are told together, so that the three agree on the state.
void RemoteController::TellState(int state)
{
    SessionGuard::Instance()->SetAppState(state);
    m_com.GetState().m_iAppState = state;
    Message message;
    Message::PackApplicationState(message, state);
    m_com.Send(message);
}

void RemoteController::OnActiveControllerClosed(int id, int exitCode)
{
    API::Log(LOG, 3, "RC.OnActiveControllerClosed(%d,%d)", id, exitCode);
    // Quitting the survey closes this screen too, without announcing AS_Remote. Any other exit
    // code returns to waiting for requests.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    TellState(AS_Remote);
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

void RemoteController::ChangeAppState(Message& message, const int& state)
{
    API::Log(LOG, 3, "RC.ChangeAppState(%d)", message.GetId());
    // Tested first: during a restore the answer is AS_Undefined whichever state was asked for, and
    // no survey is stopped.
    if (SessionGuard::Instance()->IsRestoring()) {
        Message::PackApplicationState(message, AS_Undefined);
    } else if (state != AS_Remote) {
        message.PackAck(IllegalValue);
    } else if (GetActiveController() == nullptr) {
        Message::PackApplicationState(message, AS_Remote);
    } else {  // the state is told when the run has ended
        message.Clear();
        // Closing with EC_KEY_ESC and not EC_KEY_QUIT makes OnActiveControllerClosed keep this
        // screen open and announce AS_Remote. That is the office's answer, which is why the
        // message was cleared.
        GetSurvey()->StopAndClose(EC_KEY_ESC);
    }
}

}  // namespace FWT
