#pragma once

#include "API_String.h"
#include "BSS_NET_Socket.h"
#include "OBS_Subject.h"
#include "QRT_Lines.h"

#include <memory>
#include <string>
#include <vector>

namespace QRT {

/// Where the office program is, and where it finds the instruments; others for a second pair on one machine.
struct PortsT {
    int m_iCommand = 40050;
    int m_iStation = 40100;
    int m_iGnss = 40200;
};
PortsT& GetPorts();

/// A channel to the office program: lines of text over a connection on this machine. Nothing here waits for the peer.
class DriverCommonC {
public:
    /// Raised for "the office program wants the field program in front".
    static constexpr int EVENT_BRING_TO_FRONT = 2;

    virtual ~DriverCommonC() = default;
    DriverCommonC(const DriverCommonC&) = delete;
    DriverCommonC& operator=(const DriverCommonC&) = delete;

    bool IsConnected() const { return m_pSocket->IsConnected(); }
    /// One attempt; also when it stands already.
    virtual bool ConnectToServer() = 0;
    bool SendMessage(const StringC& line);  ///< in UTF-8, with a line feed
    bool SendMessage(const char* text);     ///< as it is
    /// To be called twice a second. A begun line that got no further since the last time is taken for a whole one.
    void PollMessages();
    /// (event, data) for each request, from the event loop.
    OBS::SubjectC* GetSubject() { return &m_subject; }

protected:
    /// @param received what the log says before a block that has come
    DriverCommonC(const char* name, const char* received, std::unique_ptr<SocketC> socket)
        : m_szName(name), m_szReceived(received), m_pSocket(std::move(socket))
    {
    }

    virtual void HandleLine(const std::string& line) = 0;
    void Reply(const StringC& line) { m_replies.push_back(line); }
    void Raise(int event, int data = 0) { m_events.emplace_back(event, data); }
    /// False when nothing new has come.
    bool ReceiveMessage();
    /// All answers go out first, then the requests are told one after the other.
    void HandleLines();

    const char* m_szName;
    const char* m_szReceived;
    std::unique_ptr<SocketC> m_pSocket;
    LineBufferC m_lines;

private:
    std::vector<StringC> m_replies;
    std::vector<std::pair<int, int>> m_events;
    OBS::SubjectC m_subject;
};

/// A channel on which the office program finds an instrument.
class InstrumentDriverC : public DriverCommonC {
public:
    bool ConnectToServer() override;
    /// One office program at a time: another one would be answered when its questions are long out of date.
    void RefuseOthers();

protected:
    InstrumentDriverC(const char* name, const char* received, int port)
        : DriverCommonC(name, received, std::make_unique<SocketC>()), m_iPort(port)
    {
    }

private:
    int m_iPort;
    SocketServerC m_server;
};

}  // namespace QRT
