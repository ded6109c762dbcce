/*
 * Moves lines of text between the office program and the derived drivers. PollMessages reads a
 * block without waiting, the line buffer cuts it up, and HandleLines gives the lines to
 * HandleLine, whose replies and events stay queued until the batch is done. An instrument channel
 * is the listening side: ConnectToServer opens the port and takes over one connection, and
 * RefuseOthers gets rid of further ones.
 */
#include "QRT_Driver.h"

#include "API_Log.h"

namespace QRT {
namespace {

constexpr const char* LOG = "QRT_Quarrant";
constexpr const char* HOST = "127.0.0.1";
constexpr std::size_t MOST_LINES = 100;  // at once, so that a flood leaves the screen its time

}  // namespace

PortsT& GetPorts()
{
    static PortsT ports;
    return ports;
}

bool DriverCommonC::SendMessage(const StringC& line)
{
    return SendMessage((line.ToUtf8() + "\n").c_str());
}

bool DriverCommonC::SendMessage(const char* text)
{
    constexpr int patience = 500;  // milliseconds
    if (!IsConnected() || m_pSocket->SendData(text, patience) != CPI::RC_OK) {
        API::Log(LOG, 4, "SendMessage%s failed: %s", m_szName, text);
        return false;
    }
    API::Log(LOG, 4, "SendMessage%s: %s", m_szName, text);
    return true;
}

bool DriverCommonC::ReceiveMessage()
{
    std::string bytes;
    if (m_pSocket->ReadData(bytes, 0) != CPI::RC_OK) {
        return false;
    }
    API::Log(LOG, 4, "%s: %s", m_szReceived, bytes);
    m_lines.Append(bytes);
    return true;
}

void DriverCommonC::PollMessages()
{
    // With 100 lines waiting nothing more is read: of 250 lines that came at once, 100 are handled
    // now, 100 at the next poll, and the last 50 after another read.
    if (m_lines.GetCount() < MOST_LINES && !ReceiveMessage() && m_lines.IsEmpty()) {
        m_lines.EndLine();
    }
    HandleLines();
}

void DriverCommonC::HandleLines()
{
    for (std::size_t handled = 0; handled < MOST_LINES && !m_lines.IsEmpty(); ++handled) {
        const std::string line = *m_lines.Take();
        API::Log(LOG, 4, "ProcessMessage: %s", line);
        HandleLine(line);
    }
    for (const StringC& reply : std::exchange(m_replies, {})) {
        SendMessage(reply);
    }
    for (const auto& [event, data] : std::exchange(m_events, {})) {
        m_subject.Post(event, data);
    }
}

bool InstrumentDriverC::ConnectToServer()
{
    if (!m_server.IsConnected() && m_server.PrepareSocket(HOST, m_iPort, true) != CPI::RC_OK) {
        return false;
    }
    if (!IsConnected() && m_server.CheckForNewConnection(*m_pSocket) == CPI::RC_OK) {
        // Lines of the former connection go, or its unfinished last one would run into the first
        // of the new one.
        m_lines.Clear();
    }
    return IsConnected();
}

void InstrumentDriverC::RefuseOthers()
{
    // It may be the office program again, whose last words are still in the line that it has closed.
    if (!m_lines.IsEmpty() || ReceiveMessage() || !IsConnected()) {
        return;
    }
    for (SocketC other; m_server.CheckForNewConnection(other) == CPI::RC_OK;) {
        API::Log(LOG, 4, "%s: a second connection was refused", m_szName);
    }
}

}  // namespace QRT
