#pragma once

#include "API_FormatArgument.h"
#include "API_String.h"
#include "CPI_Result.h"

#include <netdb.h>
#include <atomic>
#include <memory>
#include <string>

namespace QRT {

/// Hears what a socket does and why it fails; level, format and arguments are those of API::LogArguments.
class SocketLoggerI {
public:
    virtual ~SocketLoggerI() = default;
    virtual void Log(int level, const char* format, std::initializer_list<API::FormatArgumentC> arguments) = 0;
};

/// A TCP socket that waits no longer than it is told. Whatever breaks the connection closes it.
class SocketC {
public:
    /// @param logger outlives the socket; null for one that tells nothing
    explicit SocketC(SocketLoggerI* logger = nullptr) : m_pLogger(logger) {}
    virtual ~SocketC() { Close(); }

    SocketC(const SocketC&) = delete;
    SocketC& operator=(const SocketC&) = delete;

    virtual bool operator==(const SocketC& other) const { return GetHandle() == other.GetHandle(); }

    /// @param asynchronous calls that would have to wait come back at once
    virtual CPI::ResultT PrepareSocket(const StringC& /*host*/, int /*port*/, bool /*asynchronous*/)
    {
        return CPI::RC_OK;
    }
    virtual CPI::ResultT Connect() { return CPI::RC_OK; }

    /// From the moment when there is a socket: a client's connection may still be under way.
    bool IsConnected() const { return m_socket >= 0; }
    int GetHandle() const { return m_socket; }
    /// What it was opened for, or who has connected.
    const StringC& GetAddress() const { return m_strAddress; }
    int GetPort() const { return m_iPort; }

    void Close();
    CPI::ResultT SetAsynchronMode(bool asynchronous);
    /// Takes over a connection that stands; the one before is closed.
    bool SetSocket(int socket);

    /// All of it. The time counts for each wait on a peer that takes nothing.
    CPI::ResultT SendData(const std::string& data, int milliseconds);
    /// Appends what is there, at most as much as one read takes.
    CPI::ResultT ReadData(std::string& data, int milliseconds);

protected:
    /// Not 0 when the name of the host means nothing here.
    int Resolve(const StringC& host, int port, int flags);
    /// Of the kind that the address wants.
    bool Create();
    /// 0 when this did not come about in time, below 0 when it never will.
    int WaitFor(short event, int milliseconds) const;

    template <class... ArgumentsT>
    void Log(int level, const char* format, const ArgumentsT&... arguments) const
    {
        if (m_pLogger != nullptr) {
            m_pLogger->Log(level, format, {API::FormatArgumentC(arguments)...});
        }
    }

    struct AddressFreerT {
        void operator()(addrinfo* address) const { freeaddrinfo(address); }
    };
    std::unique_ptr<addrinfo, AddressFreerT> m_pAddrInfo;  ///< until it is used

private:
    friend class SocketServerC;

    void Take(int socket);

    SocketLoggerI* m_pLogger;
    StringC m_strAddress;
    int m_iPort = 0;
    std::atomic<int> m_socket = -1;
};

class SocketClientC : public SocketC {
public:
    using SocketC::SocketC;

    CPI::ResultT PrepareSocket(const StringC& host, int port, bool asynchronous) override;
    /// Goes on by itself when the socket is asynchronous.
    CPI::ResultT Connect() override;
    virtual SocketClientC* GetClient() { return this; }

    CPI::ResultT WaitForConnection(int milliseconds);
};

class SocketServerC : public SocketC {
public:
    using SocketC::SocketC;

    /// Listens there from then on; without a host at all addresses of this machine.
    CPI::ResultT PrepareSocket(const StringC& host, int port, bool asynchronous) override;
    /// Never waits.
    CPI::ResultT CheckForNewConnection(SocketC& target);
};

}  // namespace QRT
