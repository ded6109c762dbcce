#pragma once

#include "FDC_Channel.h"
#include "FDC_Socket.h"

namespace FDC {

/// TCP with one peer at a time. A peer that goes, or takes nothing for half a second, is dropped; from then on a server
/// listens again, and a client calls again every five seconds.
class TcpChannelC : public ChannelI {
public:
    TcpChannelC(std::optional<sockaddr_in> address, bool isServer, ReceiverT receiver);
    ~TcpChannelC() override;

    bool Send(const std::string& data) override;
    bool IsBusy() const override { return !m_strQueue.empty(); }
    bool IsOpen() const override { return !m_bServer || m_listening.IsOpen() || m_peer.IsOpen(); }

private:
    void Open();
    void OpenLater(int milliseconds);
    bool Listen();
    void Connect();
    void Accept();
    void SetPeer(DescriptorC peer, bool isConnected);
    void Drop();
    void Watch(const DescriptorC& socket, bool untilWritable);
    void OnReady();
    void OnConnected();
    void Read();
    bool Flush();
    void StartPatience();

    std::optional<sockaddr_in> m_address;
    bool m_bServer;
    ReceiverT m_receiver;
    DescriptorC m_poll;  ///< readable when one of the sockets is ready, also for writing
    DescriptorC m_listening;
    DescriptorC m_peer;
    bool m_bConnected = false;
    std::string m_strQueue;  ///< accepted, and not taken by the peer yet
    int m_iOpenTimer = 0;
    int m_iPatienceTimer = 0;
};

}  // namespace FDC
