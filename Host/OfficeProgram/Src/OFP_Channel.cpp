/*
 * Carries lines of text over one TCP connection on the loopback address, either accepted by Listen
 * or made by Connect; both hand it to Take. The event loop then calls Read, which cuts the bytes
 * into lines and passes them to the taker. Sockets do not block, so waiting is done by poll with a
 * limit. Lines in both directions are kept for display.
 */
#include "OFP_Channel.h"

#include "OS_EventLoop.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <cerrno>
#include <utility>

namespace OFP {
namespace {

// Beyond this the oldest line is dropped, so a long session does not fill the memory.
constexpr std::size_t MOST_LINES = 500;

int MakeSocket()
{
    return socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
}

sockaddr_in GetAddress(int port)
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    return address;
}

// poll also reports a socket whose connect was refused, so the pending error is asked for as well.
bool IsReady(int connection, short what, int milliseconds)
{
    pollfd state{connection, what, 0};
    int error = 0;
    socklen_t size = sizeof error;
    return poll(&state, 1, milliseconds) == 1 && getsockopt(connection, SOL_SOCKET, SO_ERROR, &error, &size) == 0 &&
           error == 0;
}

}  // namespace

ChannelC::~ChannelC()
{
    Close();
    if (m_iListener >= 0) {
        OS::EventLoopC::Get().Unwatch(m_iListener);
        close(m_iListener);
    }
}

bool ChannelC::Listen()
{
    m_iListener = MakeSocket();
    const int on = 1;
    // Lets a restarted program bind the port while old connections on it are still in TIME_WAIT.
    setsockopt(m_iListener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    const sockaddr_in address = GetAddress(m_iPort);
    if (bind(m_iListener, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 ||
        listen(m_iListener, 1) != 0) {
        return false;
    }
    OS::EventLoopC::Get().Watch(m_iListener, [this] {
        // The field program that comes last counts: the one before may have ended without a word.
        if (const int connection = accept4(m_iListener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
            connection >= 0) {
            Take(connection);
        }
    });
    return true;
}

bool ChannelC::Connect()
{
    constexpr int patience = 100;  // milliseconds
    const int connection = MakeSocket();
    const sockaddr_in address = GetAddress(m_iPort);
    const int result = connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof address);
    // A non-blocking connect usually reports EINPROGRESS; it is done when the socket becomes
    // writable without an error.
    if (result != 0 && (errno != EINPROGRESS || !IsReady(connection, POLLOUT, patience))) {
        close(connection);
        return false;
    }
    Take(connection);
    return true;
}

void ChannelC::Take(int connection)
{
    Close();
    const int on = 1;
    setsockopt(connection, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);  // or each second line waits 40 ms
    m_iConnection = connection;
    OS::EventLoopC::Get().Watch(connection, [this] { Read(); });
}

// Can be called at any time, also twice. A line that had only begun is dropped with its timer, or
// it would run into the first line of the next connection.
void ChannelC::Close()
{
    if (m_iConnection >= 0) {
        OS::EventLoopC::Get().Unwatch(m_iConnection);
        close(std::exchange(m_iConnection, -1));
        m_strBegun.clear();
        OS::EventLoopC::Get().StopTimer(std::exchange(m_iPause, 0));
    }
}

void ChannelC::Read()
{
    char buffer[16384];
    const ssize_t got = recv(m_iConnection, buffer, sizeof buffer, 0);
    if (got <= 0) {
        if (got == 0 || (errno != EAGAIN && errno != EINTR)) {
            Close();
        }
        return;
    }
    m_strBegun.append(buffer, got);
    // From "OK\r\nPOSI" this takes "OK" and leaves "POSI". The line is cut out before it is handed
    // on, for the taker may call Send, which on failure closes the channel and empties m_strBegun.
    for (std::size_t end; (end = m_strBegun.find('\n')) != std::string::npos;) {
        const std::string line = m_strBegun.substr(0, end);
        m_strBegun.erase(0, end + 1);
        TakeLine(line);
    }
    OS::EventLoopC::Get().StopTimer(std::exchange(m_iPause, 0));
    if (!m_strBegun.empty()) {
        constexpr int pause = 200;  // milliseconds
        // If nothing more comes in this time, the rest counts as a line; more bytes stop the timer
        // and are added to it.
        m_iPause = OS::EventLoopC::Get().StartTimer(pause, 0, [this] { TakeLine(std::exchange(m_strBegun, {})); });
    }
}

void ChannelC::TakeLine(std::string line)
{
    if (line.ends_with('\r')) {
        line.pop_back();
    }
    // Kept before the taker runs, so that its answer stands after the request in the list.
    Keep(line, false);
    m_taker(line);
}

// Returns true once the system has taken all bytes, which may need several rounds, each waiting up
// to 500 ms for room. Any other failure closes the connection, for half a line could not be taken
// back.
bool ChannelC::Send(const std::string& line)
{
    constexpr int patience = 500;  // milliseconds
    const std::string bytes = line + "\n";
    std::size_t sent = 0;
    while (IsConnected() && sent < bytes.size()) {
        // With MSG_NOSIGNAL a connection closed by the other end gives an error here instead of
        // ending the process with SIGPIPE.
        const ssize_t written = send(m_iConnection, &bytes[sent], bytes.size() - sent, MSG_NOSIGNAL);
        if (written > 0) {
            sent += written;
        } else if ((errno != EAGAIN && errno != EINTR) || !IsReady(m_iConnection, POLLOUT, patience)) {
            Close();
        }
    }
    if (!IsConnected()) {
        return false;
    }
    Keep(line, true);
    return true;
}

void ChannelC::Keep(const std::string& text, bool sent)
{
    m_lines.push_back({text, sent});
    if (m_lines.size() > MOST_LINES) {
        m_lines.pop_front();
    }
}

}  // namespace OFP
