#pragma once

#include "API_String.h"
#include "GUIEx_MessageAutocloser.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace FWT {

class MonitoringSet;
class Position;
class ResectionSet;
struct PositionMeasData;
struct ResectionResultsData;
struct ResectionTargetData;

enum MsgAckT {
    Accepted = 0,
    BadChecksum = 1,
    InvalidMessageDefinition = 2,
    IllegalValue = 3,
    UnrecognisedId = 4,
    TransactionIdMismatch = 5,
    InvalidOperation = 6,
    ConsecutiveRequest = 7,
    UndefinedError = 8,
};

/// One line between the instrument and the office: "%FW", type, id and transaction, data, checksum. Texts are UTF-8,
/// and nothing is escaped.
class Message {
public:
    enum IdT : std::uint16_t {
        MSG_Ack = 1,
        MSG_Ping = 2,
        MSG_QueueCount = 3,
        MSG_AppState = 4,
        MSG_MeasuringState = 5,
        MSG_PressFunctionKey = 6,
        MSG_PauseResume = 7,
        MSG_Skip = 8,
        MSG_Stop = 9,
        MSG_MonitoringSet = 10,
        MSG_MonitoringPosition = 11,
        MSG_PositionMeasured = 12,  ///< as a request: measure the set now
        MSG_ResectionSet = 13,
        MSG_ResectionPosition = 14,
        MSG_ResectionPositionMeasured = 15,
        MSG_ResectionResult = 16,
        MSG_ResectionTarget = 17,
        MSG_MessageRaised = 19,
        MSG_MessageClosed = 20,
        MSG_ReflectorNames = 21,
        MSG_None = 0xFFFF,
    };

    void Clear() { *this = Message(); }
    bool IsEmpty() const { return m_Id == MSG_None; }
    bool IsResponse() const { return m_Type == 'R'; }
    void SetResponse() { m_Type = 'R'; }
    bool IsSetter() const { return m_Type == 'S'; }
    std::uint16_t GetId() const { return m_Id; }
    void SetId(std::uint16_t id) { m_Id = id; }
    std::uint16_t GetTransactionId() const { return m_TransactionId; }
    void SetTransactionId(std::uint16_t id) { m_TransactionId = id; }
    std::string GetAscii() const;  ///< the whole line with its end
    const std::vector<std::string>& GetParams() const { return m_Params; }

    /// A received line without its end. False when it is refused; a response is then what has to be sent back.
    bool Read(const std::string& line);
    static std::uint8_t ComputeChecksum(const std::string& line);
    void PackMessageData(const std::string& data);
    /// Turns the message into the acknowledgement of itself.
    void PackAck(MsgAckT code);
    bool UnPackAck(std::uint16_t& id, MsgAckT& code) const;

    // What the instrument sends. Each keeps the transaction of the message.
    static void PackQueueCount(Message& message, std::size_t count);
    static void PackApplicationState(Message& message, int state);
    /// @param state 1 stopped, 2 measuring, 3 paused @param kind 1 monitoring, 2 resection
    static void PackMeasuringState(Message& message, const StringC& setName, int state, int kind);
    static void PackMonitoringSet(Message& message, const MonitoringSet& set);
    static void PackMonitoringPosition(Message& message, const Position& position);
    static void PackPositionMeasured(Message& message, const PositionMeasData& data);
    static void PackPositionMeasError(Message& message, const PositionMeasData& data);
    static void PackResectionSet(Message& message, const ResectionSet& set);
    static void PackResectionPosition(Message& message, const Position& position);
    static void PackResectionResult(Message& message, const ResectionResultsData& data);
    static void PackResectionTarget(Message& message, const ResectionTargetData& data);
    static void PackMessageRaised(Message& message, const GUIEx::MessageAutocloser::MessageData& data);
    static void PackMessageClosed(Message& message, const GUIEx::MessageAutocloser::MessageData& data);
    static void PackReflectorNames(Message& message);

    // What the office sends. False when the data don't describe such an object.
    static bool UnPackApplicationState(const Message& message, int& state);
    static bool UnPackPressFunctionKey(const Message& message, int& key);
    static bool UnPackMonitoringSet(const Message& message, std::shared_ptr<MonitoringSet>& set);
    static bool UnPackResectionSet(const Message& message, std::shared_ptr<ResectionSet>& set);
    static bool UnPackPosition(const Message& message, std::shared_ptr<Position>& position);

private:
    std::vector<std::string> m_Params;
    std::uint16_t m_Id = MSG_None;
    std::uint16_t m_TransactionId = 0;
    std::string m_sMessage;
    char m_Type = 0;
};

}  // namespace FWT
