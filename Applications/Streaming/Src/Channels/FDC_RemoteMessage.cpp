/*
 * Translates between the lines of the remote protocol and RemoteMessageC. RequestReaderC::Take
 * gathers bytes across calls and gives each finished line to ParseRequest; FormatReply builds the
 * answer.
 */
#include "FDC_RemoteMessage.h"

#include "FDC_DataWords.h"

#include <cstdio>

namespace FDC {

RemoteMessageC ParseRequest(const std::string& line)
{
    constexpr std::string_view prefix = "%R8Q,";

    RemoteMessageC message;
    unsigned id = 0;
    // Only the command must be there; a missing request number stays 0.
    if (!line.starts_with(prefix) ||
        std::sscanf(line.c_str() + prefix.size(), " %u , %u", &id, &message.m_uNumber) < 1) {
        return message;
    }
    // An unknown number, 0 included, still makes a request that can be answered, unlike a line
    // that does not parse.
    message.m_iId = id >= CMD_StartDistance && id <= CMD_Ntp ? static_cast<int>(id) : CMD_LastCommand;
    if (const std::size_t colon = line.find(':'); colon != std::string::npos) {
        message.m_strParameters = line.substr(colon + 1);
    }
    return message;
}

std::string FormatReply(unsigned requestNumber, int code, const std::string& more)
{
    return Print("%%R8P,0,%u:%d", requestNumber, code) + more + "\r\n";
}

std::vector<RemoteMessageC> RequestReaderC::Take(std::string_view bytes)
{
    std::vector<RemoteMessageC> messages;
    for (const char byte : bytes) {
        // Skips everything up to the next '%', such as the LF after a CR or the rest of a line
        // that was too long.
        if (m_strLine.empty() && byte != '%') {
            continue;
        }
        if (byte == '\n') {
            m_strLine.clear();
        } else if (byte == '\r') {
            messages.push_back(ParseRequest(m_strLine));
            m_strLine.clear();
        } else if (m_strLine.size() == LONGEST_LINE) {
            messages.push_back(ParseRequest(m_strLine));
            messages.back().m_bTooLong = true;
            m_strLine.clear();
        } else {
            m_strLine += byte;
        }
    }
    // Lines that are no request vanish without an answer, but one that was too long stays, so that
    // it can be refused.
    std::erase_if(messages, [](const RemoteMessageC& m) { return m.m_iId == MSG_None && !m.m_bTooLong; });
    return messages;
}

}  // namespace FDC
