#pragma once

#include "FDC_Channel.h"
#include "FDC_Socket.h"

namespace FDC {

/// One datagram for each record. Listens to the configured peer alone, on any port of its; to everybody only when the
/// address is a broadcast or multicast one.
class UdpChannelC : public ChannelI {
public:
    UdpChannelC(std::optional<sockaddr_in> address, ReceiverT receiver);
    ~UdpChannelC() override;

    bool Send(const std::string& data) override;

private:
    void Read();

    std::optional<sockaddr_in> m_address;
    bool m_bForAll = false;
    ReceiverT m_receiver;
    DescriptorC m_socket;
};

}  // namespace FDC
