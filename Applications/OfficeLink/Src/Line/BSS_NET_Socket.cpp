#include "BSS_NET_Socket.h"

#include "OS_EventLoop.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <cerrno>
#include <utility>

namespace QRT {

void SocketC::Close()
{
    if (m_iSocket >= 0) {
        OS::EventLoopC::Get().Unwatch(m_iSocket);
        shutdown(m_iSocket, SHUT_RDWR);
        close(std::exchange(m_iSocket, -1));
    }
}

void SocketC::SetSocket(int socket)
{
    Close();
    m_iSocket = socket;
    const int on = 1;
    setsockopt(m_iSocket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);  // or each second line waits 40 ms
}

CPI::ResultT SocketC::Open(const char* host, int port)
{
    Close();
    m_address = {};
    m_address.sin_family = AF_INET;
    m_address.sin_port = htons(static_cast<std::uint16_t>(port));
    if (inet_pton(AF_INET, host, &m_address.sin_addr) != 1) {
        return CPI::RC_BAD_ARGUMENT;
    }
    SetSocket(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_TCP));
    return IsConnected() ? CPI::RC_OK : CPI::RC_FAILED;
}

bool SocketC::WaitFor(int socket, short event, int milliseconds)
{
    pollfd state{socket, event, 0};
    return poll(&state, 1, milliseconds) == 1;
}

CPI::ResultT SocketC::SendData(const std::string& data, int milliseconds)
{
    for (std::size_t sent = 0; sent < data.size();) {
        const ssize_t taken = send(m_iSocket, &data[sent], data.size() - sent, MSG_NOSIGNAL);
        if (taken > 0) {
            sent += static_cast<std::size_t>(taken);
            continue;
        }
        const bool isFull = errno == EAGAIN || errno == EINTR;
        if (!isFull || !WaitFor(m_iSocket, POLLOUT, milliseconds)) {
            Close();
            return isFull ? CPI::RC_TIMEOUT : CPI::RC_FAILED;
        }
    }
    return CPI::RC_OK;
}

CPI::ResultT SocketC::ReadData(std::string& data, int milliseconds)
{
    if (!IsConnected()) {
        return CPI::RC_NOT_CONNECTED;
    }
    if (!WaitFor(m_iSocket, POLLIN, milliseconds)) {
        return CPI::RC_TIMEOUT;
    }
    char buffer[20000];
    const ssize_t size = recv(m_iSocket, buffer, sizeof buffer, 0);
    if (size > 0) {
        data.append(buffer, static_cast<std::size_t>(size));
        return CPI::RC_OK;
    }
    if (size < 0 && (errno == EAGAIN || errno == EINTR)) {
        return CPI::RC_TIMEOUT;
    }
    Close();
    return CPI::RC_NOT_CONNECTED;
}

CPI::ResultT SocketClientC::Connect()
{
    if (!IsConnected()) {
        return CPI::RC_NOT_READY;
    }
    if (connect(GetHandle(), reinterpret_cast<const sockaddr*>(&m_address), sizeof m_address) != 0 &&
        errno != EINPROGRESS) {
        Close();
        return CPI::RC_FAILED;
    }
    return CPI::RC_OK;
}

CPI::ResultT SocketClientC::WaitForConnection(int milliseconds)
{
    if (!IsConnected()) {
        return CPI::RC_NOT_CONNECTED;
    }
    if (!WaitFor(GetHandle(), POLLOUT, milliseconds)) {
        return CPI::RC_TIMEOUT;
    }
    int error = 0;
    socklen_t size = sizeof error;
    getsockopt(GetHandle(), SOL_SOCKET, SO_ERROR, &error, &size);
    return error == 0 ? CPI::RC_OK : CPI::RC_FAILED;
}

CPI::ResultT SocketServerC::PrepareSocket(const char* host, int port)
{
    const CPI::ResultT opened = Open(host, port);
    if (opened != CPI::RC_OK) {
        return opened;
    }
    const int on = 1;
    setsockopt(GetHandle(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    if (bind(GetHandle(), reinterpret_cast<const sockaddr*>(&m_address), sizeof m_address) != 0 ||
        listen(GetHandle(), 0) != 0) {
        Close();
        return CPI::RC_FAILED;
    }
    return CPI::RC_OK;
}

CPI::ResultT SocketServerC::CheckForNewConnection(SocketC& target)
{
    if (!IsConnected()) {
        return CPI::RC_NOT_READY;
    }
    const int accepted = accept4(GetHandle(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (accepted < 0) {
        return errno == EAGAIN || errno == EINTR ? CPI::RC_TIMEOUT : CPI::RC_FAILED;
    }
    target.SetSocket(accepted);
    return CPI::RC_OK;
}

}  // namespace QRT
