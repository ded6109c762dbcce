/*
 * Gives the streaming tests a counterpart on the network. MakeAddress() builds an IPv4 address,
 * and PeerC binds a socket to one on construction; it can then connect, write and read, or just
 * occupy its port.
 */
#pragma once

#include "FDC_Socket.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <algorithm>
#include <string>

inline sockaddr_in MakeAddress(unsigned short port, const char* host = "127.0.0.1")
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    inet_pton(AF_INET, host, &address.sin_addr);
    return address;
}

/// The other end, with plain sockets.
class PeerC {
public:
    explicit PeerC(int type = SOCK_STREAM, const char* host = "127.0.0.1") : m_socket(socket(AF_INET, type, 0))
    {
        // Port 0 lets the system pick a free one, which GetPort() reads back.
        const sockaddr_in address = MakeAddress(0, host);
        bind(m_socket.Get(), reinterpret_cast<const sockaddr*>(&address), sizeof address);
    }

    int GetPort() const
    {
        sockaddr_in address{};
        socklen_t size = sizeof address;
        getsockname(m_socket.Get(), reinterpret_cast<sockaddr*>(&address), &size);
        return ntohs(address.sin_port);
    }
    bool Connect(int port)
    {
        const sockaddr_in address = MakeAddress(static_cast<unsigned short>(port));
        return connect(m_socket.Get(), reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
    }
    void Write(const std::string& text) const { send(m_socket.Get(), text.data(), text.size(), MSG_NOSIGNAL); }
    std::string Read() const
    {
        char bytes[4096];
        // Returns at once: with nothing waiting recv() gives -1, which becomes an empty string. A
        // blocking call would hold up the test, which passes the clock itself.
        const ssize_t size = recv(m_socket.Get(), bytes, sizeof bytes, MSG_DONTWAIT);
        return {bytes, static_cast<std::size_t>(std::max<ssize_t>(size, 0))};
    }

    FDC::DescriptorC m_socket;
};
