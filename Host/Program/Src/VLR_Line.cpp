/*
 * Plays the far end of the instrument's serial line on a pseudo terminal, whose path is registered
 * as a port for the applications. A thread runs Drain and posts what it reads to the event loop,
 * where Take puts lines together and TakeLine records them, picks out the score and confirms
 * messages. Drain itself touches only the descriptor and the atomic m_bEnding, so the other
 * members need no lock. Send goes the other way and remembers the request it sent, so that
 * TakeLine can tell its answer from a message to be confirmed.
 */
#include "VLR_Line.h"

#include "ABL_SerialDevice.h"
#include "OS_EventLoop.h"
#include "OS_SerialPort.h"

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>
#include <chrono>
#include <cstdlib>
#include <nlohmann/json.hpp>
#include <numeric>
#include <stdexcept>
#include <vector>

namespace VLR {
namespace {

constexpr int BAUD = 115200;
constexpr std::size_t MOST_LINES = 200;

/// Control characters by their number, as "<02>".
std::string MakeVisible(const std::string& text)
{
    std::string visible;
    for (const char c : text) {
        // A plain char may be negative, would pass as a control character and give wrong indexes
        // below. Byte 27 gives digits 1 and 11, so "<1B>".
        const auto byte = static_cast<unsigned char>(c);
        if (byte < ' ') {
            constexpr const char* digits = "0123456789ABCDEF";
            visible += {'<', digits[byte / 16], digits[byte % 16], '>'};
        } else {
            visible += c;
        }
    }
    return visible;
}

std::vector<std::string> Split(const std::string& text, char separator)
{
    // There is one part more than separators, and empty ones are kept: "a,,b" gives three. The
    // fixed field numbers in GetHeader and GetScore depend on this.
    std::vector<std::string> parts(1);
    for (const char c : text) {
        if (c == separator) {
            parts.emplace_back();
        } else {
            parts.back() += c;
        }
    }
    return parts;
}

/// What stands between the head of a message and its data: type, number, transaction. Empty for other lines.
std::vector<std::string> GetHeader(const std::string& line)
{
    constexpr std::string_view head = "%FW";
    const std::size_t end = line.find(':');
    if (!line.starts_with(head) || end == std::string::npos) {
        return {};
    }
    // From "%FWR,1,7:5,0" this takes "R,1,7", hence type R, number 1, transaction 7.
    const auto header = Split(line.substr(head.size(), end - head.size()), ',');
    return header.size() == 3 ? header : std::vector<std::string>();
}

/// The exclusive-or of all characters behind the first one ends the message.
std::string AddChecksum(const std::string& message)
{
    // The message must not be empty, since the sum starts at its second character: "%AB" gives 41
    // xor 42 in hexadecimal, so "*03". The cast to unsigned keeps the sum within two digits, which
    // is all that the buffer has room for.
    const int sum = std::accumulate(message.begin() + 1, message.end(), 0,
                                    [](int before, char c) { return before ^ static_cast<unsigned char>(c); });
    char end[4];
    std::snprintf(end, sizeof end, "*%02x", sum);
    return message + end;
}

/// What a scoreboard shows of a line; nothing of those that are for others.
std::string GetScore(const std::string& line)
{
    const std::size_t begin = line.find('\x02');
    const std::size_t end = line.find('\x03');
    if (begin != std::string::npos && end != std::string::npos && begin < end) {
        return line.substr(begin + 1, end - begin - 1);
    }
    constexpr std::size_t athlete = 2, valid = 4, mark = 6;
    const auto fields = Split(line, ',');
    // "$ATH,1,A12,3,1,0,72.50" shows "A12  72.50"; with 0 in field 4 it shows "A12  x". Lines with
    // fewer than seven fields show nothing.
    return line.starts_with("$ATH") && fields.size() > mark
               ? fields[athlete] + "  " + (fields[valid] == "0" ? "x" : fields[mark])
               : std::string();
}

}  // namespace

LineC::LineC(bool toOffice) : m_iDescriptor(posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC))
{
    // The terminal is opened without blocking, so a full buffer makes Send fail instead of holding
    // up its caller.
    if (m_iDescriptor < 0 || grantpt(m_iDescriptor) != 0 || unlockpt(m_iDescriptor) != 0) {
        throw std::runtime_error("There is no pseudo terminal for the serial line.");
    }
    m_strPath = ptsname(m_iDescriptor);
    // Whoever has opened it shows in the state of this end only after it was open once.
    close(open(m_strPath.c_str(), O_RDWR | O_NOCTTY | O_CLOEXEC));
    ABL::SerialDeviceC::SetPort("Port1", StringC(m_strPath), BAUD);
    if (toOffice) {
        ABL::SerialDeviceC::SetPort("RS232", StringC(m_strPath), BAUD);
        ABL::SerialDeviceC::SetPort("Port0", StringC(m_strPath), BAUD);
    }
    OS::SerialPortC::AddPort(StringC(m_strPath));
    // Started last, as Drain needs the open descriptor from its first round on.
    m_thread = std::thread([this] { Drain(); });
}

LineC::~LineC()
{
    // The order matters: the thread must have ended before the descriptor is closed, or it would
    // poll a closed one. Joining can take as long as one round of Drain.
    m_bEnding = true;
    m_thread.join();
    close(m_iDescriptor);
}

/// Not on the GUI thread: that may be just the one that writes, and would wait for itself.
void LineC::Drain()
{
    constexpr int patience = 100;  // milliseconds
    while (!m_bEnding) {
        pollfd line{m_iDescriptor, POLLIN, 0};
        // The time limit lets the loop notice m_bEnding on a silent line.
        poll(&line, 1, patience);
        char buffer[4096];
        const ssize_t got = (line.revents & POLLIN) != 0 ? read(m_iDescriptor, buffer, sizeof buffer) : 0;
        // Reading comes before the hangup, so bytes written just before the port was closed still
        // arrive. With a hangup poll returns at once, and without the pause below the loop would
        // spin.
        if (got > 0) {
            OS::EventLoopC::Get().Post([this, bytes = std::string(buffer, got)] { Take(bytes); });
        } else if ((line.revents & POLLHUP) != 0) {
            std::this_thread::sleep_for(std::chrono::milliseconds(patience));  // nobody has it open
        }
    }
}

void LineC::Take(const std::string& bytes)
{
    for (const char c : bytes) {
        if (c != '\n') {
            // What has no line end yet waits here for the next call: "ab" and then "c\r\n" make
            // one line "abc".
            m_strBegun += c;
            continue;
        }
        if (m_strBegun.ends_with('\r')) {
            m_strBegun.pop_back();
        }
        if (!m_strBegun.empty()) {
            TakeLine(std::exchange(m_strBegun, {}));
        }
    }
}

void LineC::TakeLine(const std::string& line)
{
    Keep(line, false);
    // Lines without a score leave the last one on the scoreboard.
    if (const std::string score = GetScore(line); !score.empty()) {
        m_strScoreboard = score;
    }
    const auto header = GetHeader(line);
    if (header.empty()) {
        return;
    }
    constexpr const char* acknowledgement = "1";
    const bool isAcknowledgement = header[1] == acknowledgement;
    // Only the first of its number and transaction is the answer; what a request has set off goes on under both.
    if (header[2] == m_strAsked && (isAcknowledgement || header[1] == m_strAskedNumber)) {
        // Forgotten after the first match. A later message with the same number and transaction is
        // then confirmed like any other.
        m_strAsked.clear();
        return;
    }
    // An acknowledgement is not acknowledged in turn, or two such ends would answer each other
    // without end.
    if (!m_bAcknowledging || isAcknowledgement) {
        return;
    }
    // A message with number 5 and transaction 9 is confirmed by "%FWR,1,9:5,0" and its checksum.
    Send(AddChecksum("%FWR,1," + header[2] + ":" + header[1] + ",0"));
}

bool LineC::Send(const std::string& text)
{
    const std::string line = text + "\r\n";
    // A partly written line counts as not sent and is neither recorded nor remembered.
    if (!IsOpen() || write(m_iDescriptor, line.data(), line.size()) != static_cast<ssize_t>(line.size())) {
        return false;
    }
    // Answers, of type R, expect none themselves. Only the last request is remembered; a new one
    // replaces it.
    if (const auto header = GetHeader(text); !header.empty() && header[0] != "R") {
        m_strAskedNumber = header[1];
        m_strAsked = header[2];
    }
    Keep(text, true);
    return true;
}

void LineC::Keep(const std::string& text, bool sent)
{
    m_entries.push_back({MakeVisible(text), sent});
    if (m_entries.size() > MOST_LINES) {
        m_entries.pop_front();
    }
}

bool LineC::IsOpen() const
{
    pollfd line{m_iDescriptor, POLLOUT, 0};
    // Doesn't wait. A hangup is reported without being asked for, and means that no application
    // has the port open.
    poll(&line, 1, 0);
    return (line.revents & POLLHUP) == 0;
}

std::string LineC::Describe() const
{
    nlohmann::json lines = nlohmann::json::array();
    for (const EntryT& entry : m_entries) {
        lines.push_back({{"text", entry.m_strText}, {"isSent", entry.m_bSent}});
    }
    const nlohmann::json described = {{"port", m_strPath},
                                      {"isOpen", IsOpen()},
                                      {"acknowledges", m_bAcknowledging},
                                      {"scoreboard", MakeVisible(m_strScoreboard)},
                                      {"lines", lines}};
    // MakeVisible leaves bytes above 127 as they are, so invalid UTF-8 has to be replaced for dump
    // not to throw.
    return described.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

}  // namespace VLR
