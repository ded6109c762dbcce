/*
 * Turns a received line into a message and a message into a line: "%FW" and a type character, id,
 * transaction id, a colon, the fields, then a star and two checksum digits. Read takes the numbers
 * from the header, tests them and then splits the fields. If a test fails once the header is read,
 * the message itself has become the negative acknowledgement, ready to be written.
 */
#include "FWT_Message.h"

#include "API_Assert.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>

namespace FWT {
namespace {

constexpr std::string_view HEAD = "%FW";
constexpr char HEADER_END = ':';
constexpr char CHECKSUM = '*';
constexpr char SEPARATOR = ',';
constexpr const char* LINE_END = "\r\n";

// Stops at the first character that is no digit, so the rest of a header need not be cut: "12,7"
// gives 12. Text without a number gives 0.
unsigned long ReadNumber(const std::string& text, int base = 10)
{
    return std::strtoul(text.c_str(), nullptr, base);
}

/// A comma at the very end begins no field.
std::vector<std::string> Split(std::string_view text)
{
    std::vector<std::string> fields;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find(SEPARATOR), text.size());
        fields.emplace_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return fields;
}

// A line without a star passes, as the checksum is optional.
bool HasFault(const std::string& line)
{
    const std::size_t mark = line.rfind(CHECKSUM);
    return mark != line.npos &&
           ReadNumber(line.substr(mark + 1, 2), 16) != Message::ComputeChecksum(line.substr(0, mark));
}

std::string MakeChecksum(const std::string& line)
{
    constexpr const char* digits = "0123456789abcdef";
    const std::uint8_t sum = Message::ComputeChecksum(line);
    return {CHECKSUM, digits[sum / 16], digits[sum % 16]};
}

}  // namespace

std::string Message::GetAscii() const
{
    VERIFY(!m_sMessage.empty());
    return m_sMessage;
}

std::uint8_t Message::ComputeChecksum(const std::string& line)
{
    // The '%' stays out of the sum, so a line gives the same value with or without it.
    const auto begin = line.begin() + (line.starts_with('%') ? 1 : 0);
    return std::accumulate(begin, line.end(), std::uint8_t{0}, [](std::uint8_t sum, char c) {
        return static_cast<std::uint8_t>(sum ^ static_cast<std::uint8_t>(c));
    });
}

bool Message::Read(const std::string& line)
{
    constexpr unsigned long mostId = 0xFFFF;
    Clear();
    if (line.size() < HEAD.size() + 2 || !line.starts_with(HEAD)) {
        return false;
    }
    m_sMessage = line + LINE_END;
    m_Type = line[HEAD.size()];

    const std::size_t headerEnd = std::min(line.find(HEADER_END), line.size());
    const std::string header = line.substr(0, headerEnd);
    // A missing comma leads to the header's end, where the number reads as 0. In "%FWx,5,12" idAt
    // is 5 and transactionAt is 7.
    const std::size_t idAt = std::min(header.find(SEPARATOR), header.size() - 1) + 1;
    const std::size_t transactionAt = std::min(header.find(SEPARATOR, idAt), header.size() - 1) + 1;
    const unsigned long id = ReadNumber(header.substr(idAt));
    const unsigned long transaction = ReadNumber(header.substr(transactionAt));

    // Set before the tests, since PackAck writes both into its answer. The tests use the uncut
    // numbers: 65541 would pass as 5 here.
    m_Id = static_cast<std::uint16_t>(id);
    m_TransactionId = static_cast<std::uint16_t>(transaction);
    if (HasFault(line)) {
        PackAck(BadChecksum);
        return false;
    }
    if (id == 0 || id > mostId) {
        m_Id = m_TransactionId = 0;
        PackAck(UnrecognisedId);
        return false;
    }
    if (transaction > mostId) {
        m_TransactionId = 0;
        PackAck(TransactionIdMismatch);
        return false;
    }
    if (headerEnd < line.size()) {
        const std::string data = line.substr(headerEnd + 1);
        m_Params = Split(std::string_view(data).substr(0, data.find(CHECKSUM)));
    }
    return true;
}

void Message::PackMessageData(const std::string& data)
{
    const std::string body = std::string(HEAD) + m_Type + SEPARATOR + std::to_string(m_Id) + SEPARATOR +
                             std::to_string(m_TransactionId) + HEADER_END + data;
    m_sMessage = body + MakeChecksum(body) + LINE_END;
}

void Message::PackAck(MsgAckT code)
{
    // The old id must be in the data before MSG_Ack replaces it. The transaction id stays, so that
    // the sender can match the answer.
    const std::string data = std::to_string(m_Id) + SEPARATOR + std::to_string(code);
    m_Id = MSG_Ack;
    SetResponse();
    PackMessageData(data);
}

bool Message::UnPackAck(std::uint16_t& id, MsgAckT& code) const
{
    if (m_Params.size() != 2) {
        return false;
    }
    id = static_cast<std::uint16_t>(ReadNumber(m_Params[0]));
    code = static_cast<MsgAckT>(ReadNumber(m_Params[1]));
    return true;
}

}  // namespace FWT
