/*
 * Plays the office on the master side of a pseudo terminal, whose other side is given to the
 * station as its RS232 port. A thread gathers bytes into lines, logs and keeps them, and
 * acknowledges each message. The test takes the kept lines from its own thread, which is why they
 * are under the lock.
 */
#include "FWT_Office.h"

#include "ABL_SerialDevice.h"
#include "FWT_Message.h"

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>
#include <cstdlib>

OfficeC::OfficeC(const std::filesystem::path& log)
    : m_iDescriptor(posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC)), m_witness(log)
{
    // The other side can be opened just after grantpt and unlockpt, so the port is announced after
    // both.
    grantpt(m_iDescriptor);
    unlockpt(m_iDescriptor);
    constexpr int baud = 115200;
    ABL::SerialDeviceC::SetPort("RS232", ptsname(m_iDescriptor), baud);
    m_thread = std::thread([this] { Run(); });
}

OfficeC::~OfficeC()
{
    ABL::SerialDeviceC::SetPort("RS232", {}, 0);
    m_bEnding = true;
    // The thread uses the descriptor until it ends, so closing comes last.
    m_thread.join();
    close(m_iDescriptor);
}

void OfficeC::Run()
{
    constexpr int patience = 20;
    std::string begun;
    while (!m_bEnding) {
        pollfd line{m_iDescriptor, POLLIN, 0};
        poll(&line, 1, patience);
        char buffer[4096];
        const ssize_t got = (line.revents & POLLIN) != 0 ? read(m_iDescriptor, buffer, sizeof buffer) : 0;
        // With nobody at the other side poll returns at once, and the loop would spin without this
        // rest.
        if (got <= 0 && (line.revents & POLLHUP) != 0) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));  // nobody has it open
        }
        if (m_bEchoing && got > 0) {
            static_cast<void>(!write(m_iDescriptor, buffer, static_cast<std::size_t>(got)));
        }
        // Dropping the begun line keeps its first half from being joined to something that arrives
        // after the cut.
        if (m_bCut || m_bEchoing) {
            begun.clear();
            continue;
        }
        for (ssize_t i = 0; i < got; ++i) {
            begun += buffer[i];
            if (buffer[i] == '\n') {
                Take(std::exchange(begun, ""));
            }
        }
    }
}

void OfficeC::Take(const std::string& line)
{
    constexpr const char* head = "%FWR,";
    if (!line.starts_with(head)) {
        return;
    }
    m_witness.Note(line);
    // "%FWR,12,7:data*5a" gives the message "12,7:data", the id "12" and the transaction "7".
    const std::string message = line.substr(5, line.rfind('*') - 5);
    const std::string id = message.substr(0, message.find(','));
    const std::string transaction = message.substr(id.size() + 1, message.find(':') - id.size() - 1);
    {
        const std::scoped_lock lock(m_mutex);
        m_lines.push_back(message);
    }
    // Id 1 is itself an acknowledgement; answering it could go on without end.
    if (id != "1") {
        SendMessage("R,1," + transaction + ":" + id + ",0");
    }
}

void OfficeC::Send(const std::string& bytes)
{
    if (!m_bCut) {
        static_cast<void>(!write(m_iDescriptor, bytes.data(), bytes.size()));
    }
}

void OfficeC::SendMessage(const std::string& message)
{
    char checksum[4];
    std::snprintf(checksum, sizeof checksum, "*%02x", FWT::Message::ComputeChecksum("%FW" + message));
    Send("%FW" + message + checksum + "\r\n");
}

std::vector<std::string> OfficeC::TakeEvents()
{
    const std::scoped_lock lock(m_mutex);
    std::vector<std::string> events = std::exchange(m_lines, {});
    // The acknowledgements are thrown away too, so TakeAnswer has to come first.
    std::erase_if(events, [](const std::string& line) { return line.starts_with("1,"); });
    return events;
}

std::string OfficeC::TakeAnswer(const std::string& transaction)
{
    const std::scoped_lock lock(m_mutex);
    for (auto line = m_lines.begin(); line != m_lines.end(); ++line) {
        // The comma must directly follow an id of up to three digits, lest the data match.
        if (const std::size_t place = line->find("," + transaction + ":"); place != line->npos && place < 4) {
            const std::string answer = *line;
            m_lines.erase(line);
            return answer;
        }
    }
    return "";
}
