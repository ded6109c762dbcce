#pragma once

#include "API_String.h"
#include "GUIEx_MessageAutocloser.h"

#include <deque>
#include <memory>

namespace FWT {

class ComCommandI;
class ComMessageProcessorI;
class Message;
struct StationState;

/// The instrument's end of the line to the office: answers its requests and tells what happens here. A line that was
/// cut or is not there yet is opened by itself as soon as it can. Messages of which somebody raises a record are told
/// too, and the office may answer them.
class ComAdapter final : public GUIEx::MessageAutocloser {
public:
    ComAdapter();
    ~ComAdapter() override;
    ComAdapter(const ComAdapter&) = delete;
    ComAdapter& operator=(const ComAdapter&) = delete;

    bool Connect(const StringC& device, bool showError);
    void Disconnect();
    bool IsConnected() const;

    StationState& GetState();
    void SetAppState(int state);   ///< for who asks, and after a restart
    void TellAppState(int state);  ///< the office, too

    /// Each message waits until the office has acknowledged the one before.
    void SetSync(bool on);
    bool IsSync() const;
    bool HasPendingMessages() const;
    void Reset();  ///< whatever waits is never sent
    /// Begins a log of the messages that have to be acknowledged, in place of the last one; an empty path ends it.
    void SetBackup(const StringC& path);
    /// Goes on with the log that the session guard names, whose last messages the office never got.
    void ContinueBackup(std::deque<Message> lost);

    bool Send(const Message& message);
    bool SendReply(const Message& message);
    bool SendEvent(const Message& message);  ///< at once, whatever waits

    // Further requests. They are refused while messages wait.
    void AddCommand(std::unique_ptr<ComCommandI> command);
    void DisableCommand(unsigned short id);  ///< until another one of this id has been there in its place
    void EnableCommand(unsigned short id);
    void RemoveCommand(unsigned short id);

private:
    struct Data;
    using PackT = void (*)(Message&, const MessageData&);

    void OnMessageRaised(const MessageData& message) override;
    void OnMessageClosed(const MessageData& message) override;
    void Tell(const MessageData& message, PackT pack);

    std::unique_ptr<Data> m_apData;
};

std::unique_ptr<ComCommandI> MakeCommandProcessor(unsigned short id, ComMessageProcessorI& processor);

/// The measured positions that the office did not get before the last restart go out again, unless a user who is there
/// says no. False when there are none, or he did.
bool AskResendBackup(ComAdapter& com);

}  // namespace FWT
