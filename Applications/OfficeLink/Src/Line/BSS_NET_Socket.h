#pragma once

#include "CPI_Result.h"

#include <netinet/in.h>
#include <string>

namespace QRT {

/// A TCP socket that waits no longer than it is told. Whatever breaks the connection closes it.
class SocketC {
public:
    SocketC() = default;
    virtual ~SocketC() { Close(); }

    SocketC(const SocketC&) = delete;
    SocketC& operator=(const SocketC&) = delete;

    /// From the moment when there is a socket: a client's connection may still be under way.
    bool IsConnected() const { return m_iSocket >= 0; }
    int GetHandle() const { return m_iSocket; }
    void Close();
    void SetSocket(int socket);

    /// All of it. The time counts for each wait on a peer that takes nothing.
    CPI::ResultT SendData(const std::string& data, int milliseconds);
    /// Appends what is there, at most as much as one read takes.
    CPI::ResultT ReadData(std::string& data, int milliseconds);

protected:
    CPI::ResultT Open(const char* host, int port);
    /// False when this did not come about in time.
    static bool WaitFor(int socket, short event, int milliseconds);

    sockaddr_in m_address{};

private:
    int m_iSocket = -1;
};

class SocketClientC : public SocketC {
public:
    CPI::ResultT PrepareSocket(const char* host, int port) { return Open(host, port); }
    CPI::ResultT Connect();
    CPI::ResultT WaitForConnection(int milliseconds);
};

class SocketServerC : public SocketC {
public:
    /// Listens there from then on.
    CPI::ResultT PrepareSocket(const char* host, int port);
    /// Never waits.
    CPI::ResultT CheckForNewConnection(SocketC& target);
};

}  // namespace QRT
