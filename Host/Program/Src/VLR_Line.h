#pragma once

#include <atomic>
#include <deque>
#include <string>
#include <thread>

namespace VLR {

/// The instrument's serial line, with its other end here: what an office program or a scoreboard would get, and what
/// it would answer. Applications find it as "Port1", where results go, and among the ports of the controller.
class LineC {
public:
    /// Throws when the system has no pseudo terminal left.
    /// @param toOffice also as "RS232", the line to the office
    explicit LineC(bool toOffice);
    ~LineC();

    LineC(const LineC&) = delete;
    LineC& operator=(const LineC&) = delete;

    /// False while no application has the line open: it would be lost, as on a wire.
    bool Send(const std::string& text);
    /// Confirms each message of the monitoring application that isn't an answer itself.
    void SetAcknowledging(bool on) { m_bAcknowledging = on; }
    std::string Describe() const;  ///< as JSON

private:
    struct EntryT {
        std::string m_strText;
        bool m_bSent;
    };

    void Drain();
    void Take(const std::string& bytes);
    void TakeLine(const std::string& line);
    void Keep(const std::string& text, bool sent);
    bool IsOpen() const;

    int m_iDescriptor;
    std::string m_strPath;
    std::string m_strBegun;
    std::deque<EntryT> m_entries;
    std::string m_strScoreboard;
    std::string m_strAskedNumber;
    std::string m_strAsked;  ///< transaction of the last request that went out; empty once it was answered
    bool m_bAcknowledging = true;
    std::atomic<bool> m_bEnding = false;
    std::thread m_thread;
};

}  // namespace VLR
