/*
 * Plays the office over a pseudo-terminal: the constructor makes one and registers its far end as
 * the port RS232, which the station then opens. Serve collects bytes into lines, and Take logs,
 * acknowledges and keeps them until a test fetches them with TakeEvents or TakeAnswer. All of it
 * happens in the caller's thread, so nothing is heard or answered unless Serve or Pass is called.
 */
#include "FWT_Office.h"

#include "ABL_SerialDevice.h"
#include "FWT_Message.h"
#include "OS_EventLoop.h"

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>
#include <cstdlib>

// Without O_NONBLOCK, Serve would hang in read as soon as nothing more has come.
OfficeC::OfficeC(const std::filesystem::path& log)
    : m_iDescriptor(posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC)), m_witness(log)
{
    grantpt(m_iDescriptor);
    unlockpt(m_iDescriptor);
    const char* const station = ptsname(m_iDescriptor);
    // Possible only after grantpt and unlockpt. Held open so that the line outlives the station's
    // closing of its own end.
    m_iStation = open(station, O_RDWR | O_NOCTTY | O_CLOEXEC);
    constexpr int baud = 115200;
    ABL::SerialDeviceC::SetPort("RS232", station, baud);
}

OfficeC::~OfficeC()
{
    ABL::SerialDeviceC::SetPort("RS232", {}, 0);
    close(m_iStation);
    close(m_iDescriptor);
}

void OfficeC::Serve()
{
    char buffer[4096];
    for (ssize_t got = 0; (got = read(m_iDescriptor, buffer, sizeof buffer)) > 0;) {
        const std::string bytes(buffer, static_cast<std::size_t>(got));
        if (m_bEchoing) {
            Write(bytes);
        }
        if (m_bCut || m_bEchoing) {
            // Else the beginning of a line from before would be joined to the end of a later one.
            m_strBegun.clear();
            continue;
        }
        for (const char byte : bytes) {
            m_strBegun += byte;
            if (byte == '\n') {
                Take(std::exchange(m_strBegun, ""));
            }
        }
    }
}

void OfficeC::Pass(int milliseconds)
{
    OS::EventLoopC& loop = OS::EventLoopC::Get();
    bool isOver = false;
    loop.StartTimer(milliseconds, 0, [&isOver] { isOver = true; });
    loop.RunUntil([&] {
        Serve();
        return isOver;
    });
}

void OfficeC::Take(const std::string& line)
{
    constexpr const char* head = "%FWR,";
    if (!line.starts_with(head)) {
        return;
    }
    m_witness.Note(line);
    // "%FWR,12,7:East*5a" gives the message "12,7:East", the id "12" and the transaction "7". The
    // last asterisk counts, so the data may contain others.
    const std::string message = line.substr(5, line.rfind('*') - 5);
    const std::string id = message.substr(0, message.find(','));
    const std::string transaction = message.substr(id.size() + 1, message.find(':') - id.size() - 1);
    m_lines.push_back(message);
    // An acknowledgement is not acknowledged itself, or the two sides would never come to an end.
    if (id != "1") {
        SendMessage("R,1," + transaction + ":" + id + ",0");
    }
}

void OfficeC::SetCut(bool cut)
{
    // What has already arrived is still treated under the old state.
    Serve();
    m_bCut = cut;
}

void OfficeC::SetEchoing(bool echoing)
{
    Serve();
    m_bEchoing = echoing;
}

void OfficeC::Send(const std::string& bytes)
{
    if (!m_bCut) {
        Write(bytes);
    }
}

/// Comes back when the bytes have arrived: the system hands them over some time, but whoever asks for them gets them.
void OfficeC::Write(const std::string& bytes)
{
    static_cast<void>(!write(m_iDescriptor, bytes.data(), bytes.size()));
    pollfd station{m_iStation, POLLIN, 0};
    poll(&station, 1, 0);
}

void OfficeC::SendMessage(const std::string& message)
{
    char checksum[4];
    std::snprintf(checksum, sizeof checksum, "*%02x", FWT::Message::ComputeChecksum("%FW" + message));
    Send("%FW" + message + checksum + "\r\n");
}

std::vector<std::string> OfficeC::TakeEvents()
{
    std::vector<std::string> events = std::exchange(m_lines, {});
    // Acknowledgements that nobody has fetched are dropped here too, so TakeAnswer has to come
    // first.
    std::erase_if(events, [](const std::string& line) { return line.starts_with("1,"); });
    return events;
}

std::string OfficeC::TakeAnswer(const std::string& transaction)
{
    for (auto line = m_lines.begin(); line != m_lines.end(); ++line) {
        // Only a match near the beginning is the transaction; further on it would be part of the
        // data.
        if (const std::size_t place = line->find("," + transaction + ":"); place != line->npos && place < 4) {
            const std::string answer = *line;
            m_lines.erase(line);
            return answer;
        }
    }
    return "";
}
