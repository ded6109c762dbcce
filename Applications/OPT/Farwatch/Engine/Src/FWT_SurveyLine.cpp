/*
 * Carries a run's states and positions to the office, and the office's command to measure to the
 * run. While registered, it handles MSG_PositionMeasured, and the shared StationState points to
 * the run as its engine. Messages are packed into m_request, whose transaction id changes with
 * each accepted command, so what follows goes out as the answer to the latest one.
 */
#include "FWT_SurveyLine.h"

#include "ABL_AppSystemInfo.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CPI_Sensor.h"
#include "FWT_ComAdapter.h"
#include "FWT_MonitoringMeasController.h"
#include "FWT_MonitoringSet.h"
#include "FWT_PositionMeasData.h"
#include "FWT_SessionGuard.h"
#include "FWT_StationState.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUI_Message.h"
#include "IO_Path.h"
#include "IO_Utils.h"

namespace FWT {
namespace {

/// A new one for each run. The office may have named the set, with more letters than a file name takes.
StringC MakeLogPath(const StringC& setName)
{
    constexpr int partOfName = 50;
    const int device = ABL::AppSystemInfoC::Instance()->GetJobDevice(ABL::AppSystemInfoC::JM_MeasJob);
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    GMAT::SplitDateTime(GMAT::Now(), year, month, day, hour, minute, second);
    StringC name;
    name.Format("%s_[%4d-%02d-%02d %02d_%02d_%02d].log", IO::Path::NormalizeFileName(setName).Left(partOfName), year,
                month, day, hour, minute, static_cast<int>(second));
    return IO::Path::Combine(IO::Path::Combine(IO::Utils::ComposePath(device, IO::F_Root), "RemoteLogs"), name);
}

}  // namespace

SurveyLine::SurveyLine(ComAdapter& com, MonitoringMeasController& run, const Message* request)
    : m_com(com),
      m_run(run),
      m_request(request != nullptr ? *request : Message()),
      m_bStartedByOffice(request != nullptr)
{
    StringC serialNumber;
    CPI::Sensor()->GetSerialNumber(serialNumber);
    m_strSerialNumber = serialNumber.ToUtf8();
}

void SurveyLine::UnregisterRemoteCommands()
{
    // The destructor calls this too, often after the controller has closed; the exchange makes the
    // second call do nothing.
    if (!std::exchange(m_bActive, false)) {
        return;
    }
    // The run may be destroyed soon after this, so the shared state must not go on pointing to it.
    m_com.GetState().m_pEngine = nullptr;
    m_com.RemoveCommand(Message::MSG_PositionMeasured);
    if (m_bStartedByOffice) {
        m_com.EnableCommand(Message::MSG_PositionMeasured);
    }
}

void SurveyLine::SetupRemoteBackup(const MonitoringSet& set)
{
    const bool isKept = set.GetBackupOn();
    m_com.SetSync(isKept);
    // While older messages are pending, or AskResendBackup returns true, the present backup is
    // left alone; a new log would take its place.
    if (!m_com.HasPendingMessages() && !AskResendBackup(m_com)) {
        m_com.SetBackup(isKept ? MakeLogPath(set.GetName()) : StringC());
    }
}

void SurveyLine::RegisterRemoteCommands()
{
    if (std::exchange(m_bActive, true)) {
        return;
    }
    m_com.GetState().m_pEngine = &m_run;
    if (m_bStartedByOffice) {
        // Disabled before this processor is added, and enabled again only after it is removed.
        // Both go by the same id, so in another order these calls could hit this object's own
        // entry.
        m_com.DisableCommand(Message::MSG_PositionMeasured);
    }
    m_com.AddCommand(MakeCommandProcessor(Message::MSG_PositionMeasured, *this));
}

void SurveyLine::TellState(const StringC& setName, int state)
{
    StationState& station = m_com.GetState();
    station.m_strSetName = setName;
    station.m_iMeasuringState = state;
    station.m_iSetKind = StationState::SK_Monitoring;
    Message::PackMeasuringState(m_request, setName, state, StationState::SK_Monitoring);
    if (state == MeasurementEngineI::S_Stopped) {
        m_com.SendEvent(m_request);
    } else {
        m_com.Send(m_request);
    }
}

void SurveyLine::TellPosition(PositionMeasData data)
{
    data.m_dTime = GMAT::Now();
    data.m_strSerialNumber = m_strSerialNumber;
    // A target that moved too far still has coordinates, so it goes out as measured, with its
    // code. Other codes apart from 0 go out as errors.
    const bool isMeasured = data.m_uCode == 0 || data.m_uCode == PositionMeasData::MOVED_TOO_FAR;
    (isMeasured ? Message::PackPositionMeasured : Message::PackPositionMeasError)(m_request, data);
    m_com.Send(m_request);
}

/// "Measure the set now." One that is being measured is not begun again: the office may have missed the answer.
void SurveyLine::ProcessMsg(Message& message)
{
    API::Log(LOG, 3, "ProcessMsg Id: %d", message.GetId());
    if (!m_run.IsActive()) {
        message.PackAck(InvalidOperation);
        return;
    }
    GUIEx::MessageAutocloser::CloseModalDialogs();
    // Set before Start, so that the states and positions of the round already carry the id of this
    // command.
    m_request.SetTransactionId(message.GetTransactionId());
    SessionGuard::Instance()->SetStartTransaction(message.GetTransactionId());
    message.PackAck(Accepted);
    // The answer goes out before Start, whose own messages would otherwise reach the office first.
    // Clearing the message afterwards leaves no second answer in it.
    m_com.SendReply(message);
    message.Clear();
    if (m_run.GetState() != MeasurementEngineI::S_Measuring) {
        GUI::ShowInfoText(StringC(0, HT_Start));
        m_run.Start();
    }
}

}  // namespace FWT
