/*
 * Wraps IPv4 TCP sockets for both ends of a connection, with results given as CPI codes. A client
 * calls PrepareSocket, Connect and, when asynchronous, WaitForConnection; a server calls
 * PrepareSocket and then polls CheckForNewConnection, which hands each accepted connection to
 * another SocketC. Data then passes through SendData and ReadData. They share one descriptor, with
 * -1 for none, and the address list that Resolve leaves for Create, connect and bind. Close drops
 * both, so it can be called at any point and more than once.
 */
#include "BSS_NET_Socket.h"

#include "API_Assert.h"
#include "OS_EventLoop.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <cerrno>

namespace QRT {

void SocketC::Close()
{
    // The exchange lets just one caller get the descriptor, so a second Close finds -1 and does
    // nothing to it. The event loop must let go first, because the system may give the same number
    // to the next socket once it is closed.
    if (const int socket = m_socket.exchange(-1); socket >= 0) {
        OS::EventLoopC::Get().Unwatch(socket);
        shutdown(socket, SHUT_RDWR);
        close(socket);
        Log(3, "SocketC::Close(): socket closed");
    }
    m_pAddrInfo.reset();
}

void SocketC::Take(int socket)
{
    m_socket = socket;
    const int on = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);  // or each second line waits 40 ms
}

bool SocketC::SetSocket(int socket)
{
    // Close comes before Take, or the descriptor held so far would be overwritten and leak.
    Close();
    Take(socket);
    return true;
}

CPI::ResultT SocketC::SetAsynchronMode(bool asynchronous)
{
    if (!VERIFY(IsConnected())) {
        return CPI::RC_NOT_READY;
    }
    // The present flags are read first so that only O_NONBLOCK changes and the others survive.
    const int flags = fcntl(m_socket, F_GETFL);
    if (flags < 0 || fcntl(m_socket, F_SETFL, asynchronous ? flags | O_NONBLOCK : flags & ~O_NONBLOCK) != 0) {
        Log(6, "SocketC::SetAsynchronMode(): error (%d) while set async %d", errno, int{asynchronous});
        return CPI::RC_FAILED;
    }
    return CPI::RC_OK;
}

// Drops any earlier connection, then looks up the address. Returns 0 or the error code of
// getaddrinfo, which is not an errno value. An empty host is passed as null, which together with
// AI_PASSIVE means all local addresses.
int SocketC::Resolve(const StringC& host, int port, int flags)
{
    Close();
    m_strAddress = host;
    m_iPort = port;
    addrinfo wanted{};
    wanted.ai_flags = flags;
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    wanted.ai_protocol = IPPROTO_TCP;
    addrinfo* found = nullptr;
    const int result = getaddrinfo(host.IsEmpty() ? nullptr : host.ToUtf8().c_str(),
                                   std::to_string(static_cast<std::uint16_t>(port)).c_str(), &wanted, &found);
    m_pAddrInfo.reset(result == 0 ? found : nullptr);
    return result;
}

// Needs a successful Resolve before it, as the address list is used unchecked. Only the first
// entry of the list is tried.
bool SocketC::Create()
{
    const addrinfo& address = *m_pAddrInfo;
    const int made = socket(address.ai_family, address.ai_socktype | SOCK_CLOEXEC, address.ai_protocol);
    if (made < 0) {
        return false;
    }
    Take(made);
    return true;
}

// Positive when the socket is ready or has an error to report, 0 on timeout, negative on failure.
// A wait broken off by a signal counts as a timeout, though the time is not up.
int SocketC::WaitFor(short event, int milliseconds) const
{
    pollfd state{m_socket, event, 0};
    const int result = poll(&state, 1, milliseconds);
    return result < 0 && errno == EINTR ? 0 : result;
}

// Sends everything or closes the connection, since after a failure part of the data may already be
// out. The time limit holds for each wait for room, not for the whole call. Empty data succeeds
// without a send.
CPI::ResultT SocketC::SendData(const std::string& data, int milliseconds)
{
    if (!VERIFY(IsConnected())) {
        return CPI::RC_FAILED;
    }
    const auto fail = [this](const char* why, int error) {
        Log(6, why, error);
        Close();
        return CPI::RC_FAILED;
    };
    for (std::size_t sent = 0; sent < data.size();) {
        // MSG_NOSIGNAL turns a connection closed by the peer into an error code; otherwise SIGPIPE
        // would end the program. The kernel may take less than offered: of 50000 bytes it takes
        // 30000, and the next round offers the 20000 from data[30000] on.
        const ssize_t taken = send(m_socket, &data[sent], data.size() - sent, MSG_NOSIGNAL);
        if (taken > 0) {
            sent += static_cast<std::size_t>(taken);
            continue;
        }
        if (errno != EAGAIN && errno != EINTR) {
            return fail("SocketC::SendData() send returned socket error, WSAGetLastError=%d", errno);
        }
        Log(3, "SocketC::SendData() send returned socket error, WSAEWOULDBLOCK");
        const int state = WaitFor(POLLOUT, milliseconds);
        if (state < 0) {
            return fail("SocketC::SendData: select returned SOCKET_ERROR, WSAGetLastError %ld", errno);
        }
        if (state == 0) {
            Close();
            Log(4, "SocketC::SendData() timeout(%u) exceeded", milliseconds);
            return CPI::RC_TIMEOUT;
        }
    }
    Log(3, "SocketC::SendData(): data sent: uiSize=%ld", data.size());
    return CPI::RC_OK;
}

// Appends at most one buffer, up to 20000 bytes, to what data already holds. TCP keeps no message
// boundaries, so the caller has to put pieces together. After RC_TIMEOUT the connection is still
// open and can be read again.
CPI::ResultT SocketC::ReadData(std::string& data, int milliseconds)
{
    if (!IsConnected()) {
        return CPI::RC_NOT_CONNECTED;
    }
    const int state = WaitFor(POLLIN, milliseconds);
    if (state == 0) {
        return CPI::RC_TIMEOUT;
    }
    if (state < 0) {
        Log(6, "SocketC::ReadData() select(): Error=%ld", errno);
        return CPI::RC_FAILED;
    }
    char buffer[20000];
    const ssize_t size = recv(m_socket, buffer, sizeof buffer, 0);
    if (size > 0) {
        data.append(buffer, static_cast<std::size_t>(size));
        return CPI::RC_OK;
    }
    // Zero bytes means that the peer has finished sending, not that there is nothing at the
    // moment.
    if (size == 0) {
        Close();
        return CPI::RC_NOT_CONNECTED;
    }
    // Readiness is only a hint; a non-blocking socket can still turn out to have nothing to read.
    if (errno == EAGAIN || errno == EINTR) {
        return CPI::RC_TIMEOUT;
    }
    Log(6, "SocketC::ReadData() recv(): Error=%ld", errno);
    Close();
    return CPI::RC_FAILED;
}

CPI::ResultT SocketClientC::PrepareSocket(const StringC& host, int port, bool asynchronous)
{
    // Without this check getaddrinfo would take the missing host for the local machine.
    if (host.IsEmpty()) {
        return CPI::RC_BAD_ARGUMENT;
    }
    if (const int error = Resolve(host, port, 0); error != 0) {
        Log(6, "SocketClientC::Connect(): getaddrinfo failed for addr=%s:%u, WSALastError=%d", host, port, error);
        return CPI::RC_FAILED;
    }
    Log(3, "SocketClientC::Connect(): connecting to: %s:%u", host, port);
    if (!Create()) {
        Log(6, "SocketClientC::Connect(): error (%d) while creating socket", errno);
        Close();
        return CPI::RC_FAILED;
    }
    return SetAsynchronMode(asynchronous);
}

CPI::ResultT SocketClientC::Connect()
{
    if (!VERIFY(m_pAddrInfo != nullptr)) {
        return CPI::RC_NOT_READY;
    }
    // Taking the list out of the member frees it on return and makes a second Connect without
    // PrepareSocket fail with RC_NOT_READY.
    const auto address = std::move(m_pAddrInfo);
    // On a non-blocking socket EINPROGRESS is the normal answer, so RC_OK may only mean that the
    // attempt has begun; WaitForConnection tells how it ended.
    if (connect(GetHandle(), address->ai_addr, address->ai_addrlen) != 0 && errno != EINPROGRESS) {
        Log(3, "SocketClientC::Connect(): error (%d) while connecting", errno);
        Close();
        return CPI::RC_FAILED;
    }
    Log(3, "SocketClientC::Connect(): connection established.");
    return CPI::RC_OK;
}

CPI::ResultT SocketClientC::WaitForConnection(int milliseconds)
{
    if (!IsConnected()) {
        return CPI::RC_NOT_CONNECTED;
    }
    const int state = WaitFor(POLLOUT, milliseconds);
    if (state == 0) {
        Log(3, "[NetTcpIpClientC] -connect timeout error on %d (err 0x%X)", GetHandle(), 0);
        return CPI::RC_TIMEOUT;
    }
    int error = errno;
    // The socket becomes writable when the attempt has ended, well or badly. SO_ERROR tells which
    // and replaces the errno value with 0 on success; that value counts only when the wait itself
    // failed.
    if (state > 0) {
        socklen_t size = sizeof error;
        getsockopt(GetHandle(), SOL_SOCKET, SO_ERROR, &error, &size);
    }
    if (error != 0) {
        Log(3, "[NetTcpIpClientC] -connect: error or exception in select on %d (err 0x%X)", GetHandle(), error);
        return CPI::RC_FAILED;
    }
    return CPI::RC_OK;
}

CPI::ResultT SocketServerC::PrepareSocket(const StringC& host, int port, bool asynchronous)
{
    const auto fail = [this](const char* why) {
        // The error number is logged before Close, whose system calls could change it.
        Log(6, why, errno);
        Close();
        return CPI::RC_FAILED;
    };
    if (const int error = Resolve(host, port, AI_PASSIVE); error != 0) {
        Log(6, "SocketServerC::PrepareSocket(): getaddrinfo failed for addr=%s:%u, WSALastError=%d", host, port, error);
        return CPI::RC_FAILED;
    }
    if (host.IsEmpty()) {
        Log(3, "SocketServerC::PrepareSocket(): create socket on any address, port: %u", port);
    } else {
        Log(3, "SocketServerC::PrepareSocket(): create socket on address: %s:%u", host, port);
    }
    if (!Create()) {
        return fail("SocketServerC::PrepareSocket(): error (%d) while creating socket");
    }
    if (const CPI::ResultT result = SetAsynchronMode(asynchronous); result != CPI::RC_OK) {
        Close();
        return result;
    }
    const int on = 1;
    // Has to come before bind, which could otherwise refuse the port while old connections on it
    // are still in TIME_WAIT.
    setsockopt(GetHandle(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    if (bind(GetHandle(), m_pAddrInfo->ai_addr, m_pAddrInfo->ai_addrlen) != 0) {
        return fail("SocketServerC::PrepareSocket(): error (%d) while binding socket");
    }
    if (listen(GetHandle(), 0) != 0) {
        return fail("SocketServerC::PrepareSocket(): error (%d) while listen mode to socket");
    }
    return CPI::RC_OK;
}

// Returns at once: RC_TIMEOUT only means that nobody is waiting, so it can be called regularly.
// The listening socket stays open in each case.
CPI::ResultT SocketServerC::CheckForNewConnection(SocketC& target)
{
    if (!IsConnected()) {
        return CPI::RC_NOT_READY;
    }
    const int state = WaitFor(POLLIN, 0);
    if (state == 0) {
        Log(1, "SocketServerC::CheckForNewConnection(): Timeout");
        return CPI::RC_TIMEOUT;
    }
    if (state < 0) {
        Log(6, "SocketServerC::CheckForNewConnection() select: SOCKET_ERROR (err 0x%X)", errno);
        return CPI::RC_FAILED;
    }
    sockaddr_in peer{};
    socklen_t size = sizeof peer;
    // The new socket is non-blocking whatever mode the listening one has, because Linux does not
    // pass that flag on.
    const int accepted = accept4(GetHandle(), reinterpret_cast<sockaddr*>(&peer), &size, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (accepted < 0) {
        Log(6, "SocketServerC::CheckForNewConnection() accept: SOCKET_ERROR (err 0x%X)", errno);
        return CPI::RC_FAILED;
    }
    char address[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &peer.sin_addr, address, sizeof address);
    // Ends any connection the target still had, so a new client replaces the earlier one.
    target.SetSocket(accepted);
    target.m_strAddress = StringC(address);
    return CPI::RC_OK;
}

}  // namespace QRT
