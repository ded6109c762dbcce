#include "FWT_ComAdapter.h"

#include "ABL_SerialDevice.h"
#include "API_Log.h"
#include "FWT_BackupLog.h"
#include "FWT_ComCommands.h"
#include "FWT_CommandSet.h"
#include "FWT_LineReader.h"
#include "FWT_Message.h"
#include "FWT_SessionGuard.h"
#include "FWT_StationState.h"
#include "FWT_SyncComHandler.h"
#include "FWT_Texts.h"
#include "GUI_Message.h"
#include "GUI_Timer.h"
#include "IO_File.h"
#include "OBS_Observer.h"
#include "ODM_DbError.h"

#include <algorithm>
#include <set>
#include <utility>

namespace FWT {
namespace {

constexpr int BUFFER = 1024;
constexpr long long LOG_STEP = 10'000'000;  ///< bytes; a log that is longer is made short again

SessionGuard& Guard()
{
    return *SessionGuard::Instance();
}

/// As it was sent, but with a single newline.
std::string GetLogLine(const Message& message)
{
    std::string line = message.GetAscii();
    std::erase(line, '\r');
    return line;
}

}  // namespace

struct ComAdapter::Data {
    ABL::SerialDeviceC Device{BUFFER};
    StringC DeviceName;  ///< empty: not wanted
    GUI::TimerC Reconnect;
    bool Sync = false;
    SyncComHandler SyncHandler{[this](const Message& message) { return Write(message); }};
    BackupLog Log;
    long long LongestLog = 2 * LOG_STEP;
    std::size_t Unlogged = 0;   ///< newest messages, while the card is full
    bool HasNewResult = false;  ///< that the session guard takes for undelivered
    LineReader Lines;
    std::set<std::pair<std::uint16_t, bool>> Open;  ///< id and kind of the requests that are being served
    StationState State;
    CommandSet Commands;
    CommandSet UnsyncCommands;  ///< served at any time
    OBS::ObserverC ReceiveObserver{[this](int, int) { OnReceive(); }};
    OBS::ObserverC ReconnectObserver{[this](int, int) { EnsureOpen(); }};

    bool OpenDevice();
    bool EnsureOpen() { return Device.IsOpen() || OpenDevice(); }
    bool Write(const Message& message);
    void OnReceive();
    void ProcessLine(const std::string& line);
    void ProcessMsg(Message& message);
    void Serve(ComCommandI& command, Message& message);
    void ProcessPending(Message& message);
    void OnAllDelivered();
    void LogNewest();
    void ShortenLog();
};

ComAdapter::ComAdapter() : m_apData(std::make_unique<Data>())
{
    for (auto& command : MakeCommands(m_apData->State)) {
        m_apData->UnsyncCommands.Add(std::move(command));
    }
    AddCommand(MakeCloseModalDialog(*this));
    m_apData->ReceiveObserver.Attach(m_apData->Device.GetSubject());
    m_apData->ReconnectObserver.Attach(m_apData->Reconnect.GetSubject());
}

ComAdapter::~ComAdapter()
{
    Disconnect();
}

StationState& ComAdapter::GetState()
{
    return m_apData->State;
}

// The line.

bool ComAdapter::Data::OpenDevice()
{
    Lines.Clear();
    if (DeviceName.IsEmpty() || !Device.Open(DeviceName)) {
        return false;
    }
    if (!Device.Write("\n", 1)) {
        Device.Close();
        return false;
    }
    API::Log(LOG, 3, "Connected to %S", DeviceName);
    return true;
}

bool ComAdapter::Connect(const StringC& device, bool showError)
{
    constexpr unsigned halfMinute = 30'000;
    m_apData->Device.Close();
    m_apData->DeviceName = device;
    m_apData->Reconnect.Start(halfMinute);
    if (m_apData->OpenDevice()) {
        return true;
    }
    if (showError) {
        constexpr int notOpened = 976;
        constexpr int seconds = 10;  // nobody may be there
        GUI::ShowHostMessage(notOpened, {}, seconds);
    }
    return false;
}

void ComAdapter::Disconnect()
{
    m_apData->Reconnect.Stop();
    m_apData->DeviceName = StringC();
    m_apData->Device.Close();
}

bool ComAdapter::IsConnected() const
{
    return m_apData->Device.IsOpen();
}

bool ComAdapter::Data::Write(const Message& message)
{
    const std::string line = message.GetAscii();
    return EnsureOpen() && Device.Write(line.data(), static_cast<unsigned>(line.size()));
}

// What the instrument tells.

void ComAdapter::SetAppState(int state)
{
    Guard().SetAppState(state);
    m_apData->State.m_iAppState = state;
}

void ComAdapter::TellAppState(int state)
{
    SetAppState(state);
    Message message;
    Message::PackApplicationState(message, state);
    Send(message);
}

void ComAdapter::SetSync(bool on)
{
    API::Log(LOG, 3, "SetSync %d", on);
    m_apData->Sync = on;
}

bool ComAdapter::IsSync() const
{
    return m_apData->Sync;
}

bool ComAdapter::HasPendingMessages() const
{
    return m_apData->SyncHandler.GetPendingMessages() > 0;
}

void ComAdapter::Reset()
{
    API::Log(LOG, 3, "Reset");
    m_apData->SyncHandler.Reset();
    m_apData->OnAllDelivered();
}

void ComAdapter::SetBackup(const StringC& path)
{
    API::Log(LOG, 3, "SetBackup: %S", path);
    if (const StringC last = Guard().GetBackupPath(); !last.IsEmpty() && last != path) {
        IO::File::Delete(last);
    }
    m_apData->Log.Begin(path);
    Guard().SetBackupPath(path);
    Guard().SetLastMessage(0);  // also when a run of the same second had the same one
}

void ComAdapter::ContinueBackup(std::deque<Message> lost)
{
    API::Log(LOG, 4, ">>>> SENDING BACKUP FILE file %S", Guard().GetBackupPath());
    m_apData->Log.Continue(Guard().GetBackupPath());
    m_apData->HasNewResult = true;
    m_apData->SyncHandler.Restore(std::move(lost));
}

bool ComAdapter::Send(const Message& message)
{
    Data& data = *m_apData;
    if (!data.Sync) {
        API::Log(LOG, 3, "Sending %s", message.GetAscii());
        return data.Write(message);
    }
    data.SyncHandler.Send(message);
    if (!data.Log.GetPath().IsEmpty()) {
        data.LogNewest();
        data.ShortenLog();
    }
    return true;
}

/// With those for which there was no room before.
void ComAdapter::Data::LogNewest()
{
    const std::deque<Message>& pending = SyncHandler.GetPending();
    Unlogged = std::min(Unlogged + 1, pending.size());
    std::string lines;
    bool hasResult = false;  // the others are never sent again
    for (auto message = pending.end() - static_cast<std::ptrdiff_t>(Unlogged); message != pending.end(); ++message) {
        lines += GetLogLine(*message);
        hasResult = hasResult || message->GetId() == Message::MSG_PositionMeasured;
    }
    HasNewResult = HasNewResult || hasResult;
    if (Log.Append(lines, hasResult)) {
        Unlogged = 0;
    }
}

/// While the office is silent for a year, the log keeps what it has got and what it will still get.
void ComAdapter::Data::ShortenLog()
{
    if (Log.GetPosition() < LongestLog) {
        return;
    }
    std::string waiting;
    for (const Message& message : SyncHandler.GetPending()) {
        waiting += message.GetId() == Message::MSG_PositionMeasured ? GetLogLine(message) : "";
    }
    if (Log.ReplaceBehind(Guard().GetLastMessage(), waiting)) {
        Unlogged = 0;
    }
    LongestLog = Log.GetPosition() + LOG_STEP;
}

bool ComAdapter::SendReply(const Message& message)
{
    API::Log(LOG, 3, "Sending reply %s", message.GetAscii());
    return m_apData->Write(message);
}

bool ComAdapter::SendEvent(const Message& message)
{
    API::Log(LOG, 3, "Sending event %s", message.GetAscii());
    return m_apData->Write(message);
}

// Messages on the instrument's screen.

void ComAdapter::Tell(const MessageData& message, PackT pack)
{
    constexpr int takeover = 8000;  // whether the office may take over is not for the office to answer
    if (!IsConnected() || message.Nr == takeover) {
        return;
    }
    Message event;
    pack(event, message);
    Send(event);
}

void ComAdapter::OnMessageRaised(const MessageData& message)
{
    Tell(message, Message::PackMessageRaised);
}

void ComAdapter::OnMessageClosed(const MessageData& message)
{
    Tell(message, Message::PackMessageClosed);
}

// What the office wants.

void ComAdapter::AddCommand(std::unique_ptr<ComCommandI> command)
{
    m_apData->Commands.Add(std::move(command));
}

void ComAdapter::DisableCommand(unsigned short id)
{
    m_apData->Commands.Disable(id);
}

void ComAdapter::EnableCommand(unsigned short id)
{
    m_apData->Commands.Enable(id);
}

void ComAdapter::RemoveCommand(unsigned short id)
{
    m_apData->Commands.Remove(id);
}

/// All bytes are taken before the first line is served: serving one may run the event loop, and that comes back here.
void ComAdapter::Data::OnReceive()
{
    char buffer[BUFFER];
    for (unsigned short size = 0; (size = Device.Read(buffer, sizeof buffer)) > 0;) {
        Lines.Take({buffer, size});
    }
    while (const auto line = Lines.TakeLine()) {
        ProcessLine(*line);
    }
}

void ComAdapter::Data::ProcessLine(const std::string& line)
{
    API::Log(LOG, 3, "Received: %.120s", line);
    Message message;
    if (message.Read(line)) {
        ProcessMsg(message);
    } else if (message.IsResponse()) {
        Write(message);  // at once: offices don't acknowledge acknowledgements, so nothing may wait behind it
    }
}

void ComAdapter::Data::ProcessMsg(Message& message)
{
    API::Log(LOG, 3, "ProcessMsg Id: %d", message.GetId());
    std::uint16_t id = 0;
    MsgAckT code = Accepted;
    const bool isAck = message.IsResponse() && message.GetId() == Message::MSG_Ack && message.UnPackAck(id, code);
    // A modem without a connection gives back what it gets, and answers to answers never end.
    if ((message.IsResponse() && message.GetId() > Message::MSG_Ping) || (isAck && id == Message::MSG_Ack)) {
        API::Log(LOG, 3, " no request");
        return;
    }
    if (Open.contains({message.GetId(), message.IsSetter()})) {
        API::Log(LOG, 3, " do nothing");
        return;
    }
    if (const auto command = UnsyncCommands.Find(message)) {
        API::Log(LOG, 3, " Unsync processing");
        Serve(*command, message);
        return;
    }
    if (SyncHandler.GetPendingMessages() > 0) {
        ProcessPending(message);
        return;
    }
    if (isAck && code == Accepted) {
        return;
    }
    if (isAck) {
        API::Log(LOG, 3, " ACK Reposse ?");
    }
    if (const auto command = Commands.Find(message)) {
        Serve(*command, message);
        return;
    }
    if (message.GetId() == Message::MSG_QueueCount) {
        Message::PackQueueCount(message, 0);
    } else {
        message.PackAck(UnrecognisedId);
    }
    Write(message);
}

void ComAdapter::Data::Serve(ComCommandI& command, Message& message)
{
    const std::pair<std::uint16_t, bool> request(message.GetId(), message.IsSetter());
    Open.insert(request);
    try {
        command.Process(message);
    } catch (const ODM::DbErrorC& error) {  // a card that was pulled out; the office may ask again
        API::Log(LOG, 6, "DbError: %d - %.240s", error.GetCode(), error.what());
        if (!message.IsEmpty()) {
            message.SetId(request.first);
            message.PackAck(UndefinedError);
        }
    }
    Open.erase(request);
    if (message.IsResponse()) {
        API::Log(LOG, 3, "Sending reply %s", message.GetAscii());
        Write(message);
    }
}

void ComAdapter::Data::ProcessPending(Message& message)
{
    API::Log(LOG, 3, " ServerLocked");
    if (SyncHandler.Process(message)) {
        API::Log(LOG, 3, " ServerUnLocked");
        OnAllDelivered();
    }
}

void ComAdapter::Data::OnAllDelivered()
{
    if (Log.IsOpen() && std::exchange(HasNewResult, false)) {
        if (Log.GetPosition() > LOG_STEP) {
            Log.Begin(StringC(Log.GetPath()));
        }
        Guard().SetLastMessage(Log.GetPosition());
    }
}

}  // namespace FWT
