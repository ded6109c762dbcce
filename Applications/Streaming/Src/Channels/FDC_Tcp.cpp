/*
 * Keeps a TCP connection to one peer, as the calling or the listening side, without blocking. The
 * sockets sit in an epoll set whose own descriptor the event loop watches; OnReady sorts what
 * comes into accepting, finishing a call, flushing or reading. Outgoing data passes through a
 * queue, which Send fills and Flush empties. Failures of an established connection end in Drop,
 * which clears the state and lets a timer run Open again.
 */
#include "FDC_Tcp.h"

#include "OS_EventLoop.h"

#include <netinet/tcp.h>
#include <sys/epoll.h>
#include <sys/socket.h>
#include <cerrno>

namespace FDC {
namespace {

constexpr int RETRY_MS = 5000;
constexpr int PATIENCE_MS = 500;
constexpr int AFTER_LOSS_MS = 100;
constexpr std::size_t LONGEST_QUEUE = 8192;

template <class T>
void SetOption(int socket, int level, int option, T value)
{
    setsockopt(socket, level, option, &value, sizeof value);
}

DescriptorC MakeSocket()
{
    return DescriptorC(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_TCP));
}

/// Old positions are worth nothing: little waits on the way, and a peer without power is noticed soon.
void Prepare(int socket)
{
    constexpr int buffer = 8192;
    constexpr int idleSeconds = 5, probeSeconds = 2, probes = 3;

    SetOption(socket, SOL_SOCKET, SO_SNDBUF, buffer);
    SetOption(socket, IPPROTO_TCP, TCP_NOTSENT_LOWAT, 1);  // what the peer has no room for stays in our queue
    SetOption(socket, IPPROTO_TCP, TCP_NODELAY, 1);
    // The option takes an unsigned. It ends a connection whose sent data stays unacknowledged for
    // 5 s; the keepalive below covers the quiet one, with a first probe after 5 s.
    SetOption(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, static_cast<unsigned>(RETRY_MS));
    SetOption(socket, SOL_SOCKET, SO_KEEPALIVE, 1);
    SetOption(socket, IPPROTO_TCP, TCP_KEEPIDLE, idleSeconds);
    SetOption(socket, IPPROTO_TCP, TCP_KEEPINTVL, probeSeconds);
    SetOption(socket, IPPROTO_TCP, TCP_KEEPCNT, probes);
}

}  // namespace

TcpChannelC::TcpChannelC(std::optional<sockaddr_in> address, bool isServer, ReceiverT receiver)
    : m_address(address), m_bServer(isServer), m_receiver(std::move(receiver)), m_poll(epoll_create1(EPOLL_CLOEXEC))
{
    OS::EventLoopC::Get().Watch(m_poll.Get(), [this] { OnReady(); });
    Open();
}

TcpChannelC::~TcpChannelC()
{
    // The callbacks hold this, so they must be gone before the members are.
    OS::EventLoopC::Get().StopTimer(m_iOpenTimer);
    OS::EventLoopC::Get().StopTimer(m_iPatienceTimer);
    OS::EventLoopC::Get().Unwatch(m_poll.Get());
}

void TcpChannelC::Open()
{
    if (!m_address) {
        return;
    }
    m_peer.Close();
    m_listening.Close();
    if (!m_bServer) {
        Connect();
        OpenLater(RETRY_MS);  // unless it is connected by then
    } else if (!Listen()) {
        OpenLater(RETRY_MS);
    }
}

void TcpChannelC::OpenLater(int milliseconds)
{
    OS::EventLoopC::Get().StopTimer(m_iOpenTimer);
    m_iOpenTimer = OS::EventLoopC::Get().StartTimer(milliseconds, 0, [this] { Open(); });
}

bool TcpChannelC::Listen()
{
    // Kept local until it listens, so that a failure leaves m_listening closed and IsOpen shows
    // it.
    DescriptorC listening = MakeSocket();
    SetOption(listening.Get(), SOL_SOCKET, SO_REUSEADDR, 1);
    if (!listening.IsOpen() ||
        bind(listening.Get(), reinterpret_cast<const sockaddr*>(&*m_address), sizeof *m_address) != 0 ||
        listen(listening.Get(), 0) != 0) {
        return false;
    }
    m_listening = std::move(listening);
    Watch(m_listening, false);
    return true;
}

void TcpChannelC::Connect()
{
    DescriptorC peer = MakeSocket();
    // EINPROGRESS is the usual answer of a non-blocking socket. Even an immediate success goes
    // through OnConnected, once the socket is writable.
    if (peer.IsOpen() && (connect(peer.Get(), reinterpret_cast<const sockaddr*>(&*m_address), sizeof *m_address) == 0 ||
                          errno == EINPROGRESS)) {
        SetPeer(std::move(peer), false);
    }
}

void TcpChannelC::Accept()
{
    DescriptorC peer(accept4(m_listening.Get(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
    if (peer.IsOpen()) {
        m_listening.Close();  // one peer at a time
        SetPeer(std::move(peer), true);
        // Empty data announces a new peer; Read passes on nothing empty.
        m_receiver({});
    }
}

void TcpChannelC::SetPeer(DescriptorC peer, bool isConnected)
{
    m_peer.Close();
    m_peer = std::move(peer);
    m_bConnected = isConnected;
    // Leftovers would reach the new peer in the middle of a record.
    m_strQueue.clear();
    Prepare(m_peer.Get());
    Watch(m_peer, !isConnected);
}

void TcpChannelC::Drop()
{
    m_peer.Close();
    m_bConnected = false;
    m_strQueue.clear();
    // After the clearing, so that it finds an empty queue and just stops the timer.
    StartPatience();
    OpenLater(m_bServer ? 0 : AFTER_LOSS_MS);
}

void TcpChannelC::Watch(const DescriptorC& socket, bool untilWritable)
{
    epoll_event event{};
    event.events = untilWritable ? EPOLLIN | EPOLLOUT : EPOLLIN;
    event.data.fd = socket.Get();
    // A closed socket leaves the epoll set by itself, so its successor is unknown here and gets
    // added, even under the same number.
    if (epoll_ctl(m_poll.Get(), EPOLL_CTL_MOD, socket.Get(), &event) != 0) {
        epoll_ctl(m_poll.Get(), EPOLL_CTL_ADD, socket.Get(), &event);
    }
}

void TcpChannelC::OnReady()
{
    epoll_event event{};
    // One event for each call; epoll is level-triggered, so another ready socket keeps m_poll
    // readable.
    if (epoll_wait(m_poll.Get(), &event, 1, 0) != 1) {
        return;
    }
    if (event.data.fd == m_listening.Get()) {
        Accept();
    } else if (!m_bConnected) {
        OnConnected();
    } else if ((event.events & EPOLLOUT) == 0 || Flush()) {
        // After a failed Flush the peer is closed and must not be read. Errors and hang-ups also
        // go to Read, where recv tells what happened.
        if ((event.events & ~static_cast<unsigned>(EPOLLOUT)) != 0) {
            Read();
        }
    }
}

void TcpChannelC::OnConnected()
{
    int error = 0;
    socklen_t size = sizeof error;
    getsockopt(m_peer.Get(), SOL_SOCKET, SO_ERROR, &error, &size);
    if (error != 0) {
        m_peer.Close();  // the timer calls again
        return;
    }
    OS::EventLoopC::Get().StopTimer(m_iOpenTimer);
    m_bConnected = true;
    Watch(m_peer, false);
    m_receiver({});
}

void TcpChannelC::Read()
{
    char bytes[LARGEST_READ];
    const ssize_t size = recv(m_peer.Get(), bytes, sizeof bytes, 0);
    if (size > 0) {
        // The copy lasts until the call returns, even if the receiver destroys this channel; hence
        // no member is used afterwards.
        const ReceiverT receiver = m_receiver;
        receiver({bytes, static_cast<std::size_t>(size)});
    } else if (size == 0 || (errno != EAGAIN && errno != EINTR)) {
        Drop();
    }
}

bool TcpChannelC::Send(const std::string& data)
{
    if (!m_bConnected) {
        return false;
    }
    if (m_strQueue.size() + data.size() > LONGEST_QUEUE) {
        Drop();
        return false;
    }
    const bool isWaiting = !m_strQueue.empty();
    m_strQueue += data;
    // With older data waiting, the epoll set leads to Flush when there is room. True means queued,
    // not received.
    return isWaiting || Flush();
}

/// False when the peer has gone.
bool TcpChannelC::Flush()
{
    const ssize_t taken = send(m_peer.Get(), m_strQueue.data(), m_strQueue.size(), MSG_NOSIGNAL);
    if (taken < 0 && errno != EAGAIN && errno != EINTR) {
        Drop();
        return false;
    }
    const bool wasWaiting = m_iPatienceTimer != 0;
    if (taken > 0) {
        m_strQueue.erase(0, static_cast<std::size_t>(taken));
    }
    // Progress restarts the 500 ms; without it a running timer goes on. With 300 bytes waiting and
    // 100 taken, the other 200 get a fresh period, but an EAGAIN gains no time.
    if (taken > 0 || !wasWaiting) {
        StartPatience();
    }
    Watch(m_peer, !m_strQueue.empty());
    return true;
}

void TcpChannelC::StartPatience()
{
    OS::EventLoopC::Get().StopTimer(m_iPatienceTimer);
    m_iPatienceTimer = m_strQueue.empty() ? 0 : OS::EventLoopC::Get().StartTimer(PATIENCE_MS, 0, [this] { Drop(); });
}

}  // namespace FDC
