#pragma once

#include <deque>
#include <functional>
#include <string>

namespace OFP {

/// Lines of text over a connection on this machine, and what went over it.
class ChannelC {
public:
    struct LineT {
        std::string m_strText;
        bool m_bSent;
    };
    using TakerT = std::function<void(const std::string& line)>;

    ChannelC(int port, TakerT taker) : m_iPort(port), m_taker(std::move(taker)) {}
    ~ChannelC();

    ChannelC(const ChannelC&) = delete;
    ChannelC& operator=(const ChannelC&) = delete;

    /// Waits for the other end from now on; false when the port is taken.
    bool Listen();
    /// False when nobody listens there.
    bool Connect();
    bool IsConnected() const { return m_iConnection >= 0; }
    bool Send(const std::string& line);
    const std::deque<LineT>& GetLines() const { return m_lines; }

private:
    void Take(int connection);
    void Read();
    void TakeLine(std::string line);
    void Close();
    void Keep(const std::string& text, bool sent);

    int m_iPort;
    TakerT m_taker;
    int m_iListener = -1;
    int m_iConnection = -1;
    std::string m_strBegun;
    int m_iPause = 0;  ///< "POSITION" comes without a line feed: after it the field program is silent
    std::deque<LineT> m_lines;
};

}  // namespace OFP
