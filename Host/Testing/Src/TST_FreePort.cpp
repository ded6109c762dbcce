/*
 * Binds a TCP socket to a loopback port that the system picks, and holds it until the destructor
 * closes it. The socket doesn't listen.
 */
#include "TST_FreePort.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>
#include <stdexcept>

namespace TST {

FreePortC::FreePortC() : m_iSocket(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    const int on = 1;
    setsockopt(m_iSocket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    // The port stays 0, which asks for a free one; getsockname then tells which.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* generic = reinterpret_cast<sockaddr*>(&address);
    if (bind(m_iSocket, generic, size) != 0 || getsockname(m_iSocket, generic, &size) != 0) {
        throw std::runtime_error("no free port");
    }
    m_iPort = ntohs(address.sin_port);
}

FreePortC::~FreePortC()
{
    close(m_iSocket);
}

}  // namespace TST
