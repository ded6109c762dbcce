/*
 * Sends each record as one datagram and hands incoming ones to the receiver through the event
 * loop. The constructor decides once whether the address reaches many hosts, and Read filters the
 * senders by that. No local port is bound, so the system picks one at the first Send, and nothing
 * can arrive before.
 */
#include "FDC_Udp.h"

#include "OS_EventLoop.h"

#include <sys/socket.h>
#include <cerrno>

namespace FDC {
namespace {

DescriptorC MakeSocket()
{
    return DescriptorC(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_UDP));
}

bool IsForAll(const sockaddr_in& address)
{
    // The system knows which addresses are broadcast ones, and refuses them to who has not asked for it.
    const DescriptorC probe = MakeSocket();
    // Connecting a UDP socket sends nothing. The probe has not set SO_BROADCAST, so EACCES marks a
    // broadcast address; IN_MULTICAST wants host byte order.
    return IN_MULTICAST(ntohl(address.sin_addr.s_addr)) ||
           (connect(probe.Get(), reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 && errno == EACCES);
}

}  // namespace

UdpChannelC::UdpChannelC(std::optional<sockaddr_in> address, ReceiverT receiver)
    : m_address(address), m_receiver(std::move(receiver)), m_socket(MakeSocket())
{
    if (m_address && m_socket.IsOpen()) {
        const int on = 1;
        setsockopt(m_socket.Get(), SOL_SOCKET, SO_BROADCAST, &on, sizeof on);
        m_bForAll = IsForAll(*m_address);
        OS::EventLoopC::Get().Watch(m_socket.Get(), [this] { Read(); });
    }
}

UdpChannelC::~UdpChannelC()
{
    OS::EventLoopC::Get().Unwatch(m_socket.Get());
}

bool UdpChannelC::Send(const std::string& data)
{
    return m_address && sendto(m_socket.Get(), data.data(), data.size(), MSG_NOSIGNAL,
                               reinterpret_cast<const sockaddr*>(&*m_address), sizeof *m_address) >= 0;
}

void UdpChannelC::Read()
{
    char bytes[LARGEST_READ];
    sockaddr_in sender{};
    socklen_t length = sizeof sender;
    const ssize_t size =
        recvfrom(m_socket.Get(), bytes, sizeof bytes, 0, reinterpret_cast<sockaddr*>(&sender), &length);
    // Empty datagrams are ignored, and the sender's port is not compared. m_address is set here,
    // as the constructor watches the socket only then.
    if (size > 0 && (m_bForAll || sender.sin_addr.s_addr == m_address->sin_addr.s_addr)) {
        const ReceiverT receiver = m_receiver;
        receiver({bytes, static_cast<std::size_t>(size)});
    }
}

}  // namespace FDC
