#pragma once

#include "FWT_Message.h"

#include <deque>
#include <functional>

namespace FWT {

/// Messages that the office has to acknowledge, in their order. Only the first one is on the line; the next follows its
/// acknowledgement. An office that is silent for months loses the oldest; a station without memory would stand still.
class SyncComHandler {
public:
    static constexpr std::size_t MOST_PENDING = 100'000;

    explicit SyncComHandler(std::function<bool(const Message&)> write, std::size_t most = MOST_PENDING)
        : m_write(std::move(write)), m_uMost(most)
    {
    }

    void Send(const Message& message);
    /// What was received while some wait. True when none does any more.
    bool Process(Message& message);
    /// Those that were not acknowledged before a restart. Together they would jam the line.
    void Restore(std::deque<Message> lost);
    void Reset() { m_Cache.clear(); }  ///< those that wait are never sent
    std::size_t GetPendingMessages() const { return m_Cache.size(); }
    const std::deque<Message>& GetPending() const { return m_Cache; }

private:
    void SendFirst();
    void SendQueueCount();
    bool ProcessAck(Message& message);

    std::function<bool(const Message&)> m_write;
    std::size_t m_uMost;
    std::deque<Message> m_Cache;
    bool m_bFirstIsOut = false;    ///< the line took it
    bool m_bQueryPending = false;  ///< the office wants to know when none waits any more
};

}  // namespace FWT
