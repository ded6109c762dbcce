/*
 * Queues outgoing messages and keeps the front one on the line until its acknowledgement arrives.
 * Send appends, ProcessAck removes the front and writes the next, and Process lets a received
 * message through to the caller when nothing waits any more. Until then other requests are
 * refused, except the one for the count.
 */
#include "FWT_SyncComHandler.h"

#include "API_Log.h"
#include "FWT_Texts.h"

namespace FWT {

void SyncComHandler::SendFirst()
{
    API::Log(LOG, 3, "Sending cached (%d): %s", m_Cache.size(), m_Cache.front().GetAscii());
    // Needs a message in the queue. If the line refuses it, the next matching acknowledgement
    // leads to another attempt, not to its removal.
    m_bFirstIsOut = m_write(m_Cache.front());
}

void SyncComHandler::SendQueueCount()
{
    Message count;
    Message::PackQueueCount(count, m_Cache.size());
    m_write(count);
}

/// Nothing but the next measured position tries a silent line again: the pace of measuring is that of the attempts.
void SyncComHandler::Send(const Message& message)
{
    const bool isResult =
        message.GetId() == Message::MSG_PositionMeasured || message.GetId() == Message::MSG_ResectionPositionMeasured;
    // With room for three and A, B, C waiting, D pushes out B.
    if (m_Cache.size() == m_uMost) {
        m_Cache.erase(m_Cache.begin() + 1);  // the first is on the line
    }
    m_Cache.push_back(message);
    if (m_Cache.size() == 1) {
        SendFirst();
        return;
    }
    API::Log(LOG, 3, "Locked. No send msgId: %d. Messages queued count: %d.%s", message.GetId(), m_Cache.size() - 1,
             isResult ? " Trying to reconnect" : "");
    if (isResult) {
        SendFirst();
    }
}

void SyncComHandler::Restore(std::deque<Message> lost)
{
    m_Cache = std::move(lost);
    if (!m_Cache.empty()) {
        SendFirst();
    }
}

bool SyncComHandler::Process(Message& message)
{
    API::Log(LOG, 3, "SyncComHandler processing");
    if (m_Cache.empty()) {
        return true;
    }
    if (message.IsResponse() && message.GetId() == Message::MSG_Ack) {
        return ProcessAck(message);
    }
    if (message.GetId() == Message::MSG_QueueCount) {
        SendQueueCount();
        // Makes ProcessAck report the count again, then 0, once the queue is empty.
        m_bQueryPending = true;
        SendFirst();
    } else {
        message.PackAck(ConsecutiveRequest);
        m_write(message);
    }
    return false;
}

bool SyncComHandler::ProcessAck(Message& message)
{
    const Message& first = m_Cache.front();
    std::uint16_t id = 0;
    MsgAckT code = Accepted;
    if (message.GetTransactionId() != first.GetTransactionId()) {
        message.PackAck(TransactionIdMismatch);
        m_write(message);
        return false;
    }
    if (!message.UnPackAck(id, code)) {
        return false;
    }
    // A ConsecutiveRequest counts for the first message whatever id it names; the transaction id
    // has matched already.
    const bool isMeant = id == first.GetId() || code == ConsecutiveRequest;
    if (code == BadChecksum) {
        API::Log(LOG, 3, "Bad Checksum received. ReSend message.");
    }
    if (!m_bFirstIsOut || !isMeant || code == BadChecksum) {
        SendFirst();
        return false;
    }
    // The reference first ends here and must not be used below.
    m_Cache.pop_front();
    if (!m_Cache.empty()) {
        SendFirst();
        return false;
    }
    if (std::exchange(m_bQueryPending, false)) {
        SendQueueCount();
    }
    return true;
}

}  // namespace FWT
