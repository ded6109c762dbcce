#pragma once

#include "OFP_Channel.h"

#include <functional>
#include <string>

namespace OFP {

struct PortsT {
    int m_iCommand = 40050;  ///< the field program connects here
    int m_iStation = 40100;  ///< and waits here
    int m_iGnss = 40200;
    int m_iPage = 40051;
};

/// Opens and closes projects as the field program asks for it, and keeps up the lines to its two instruments. What a
/// person at the desk would do comes line by line from the page.
class OfficeC {
public:
    /// @param quit when the field program ends this one
    OfficeC(const PortsT& ports, std::function<void()> quit);
    ~OfficeC();

    OfficeC(const OfficeC&) = delete;
    OfficeC& operator=(const OfficeC&) = delete;

    /// False when another office program runs already.
    bool Start();
    /// @param channel "command", "station" or "gnss"
    bool Send(const std::string& channel, const std::string& line);
    std::string Describe() const;  ///< as JSON

private:
    void Answer(const std::string& line);
    void Keep();

    std::function<void()> m_quit;
    ChannelC m_command;
    ChannelC m_station;
    ChannelC m_gnss;
    std::string m_strProject;  ///< path of the open one
    int m_iTimer = 0;
};

}  // namespace OFP
