/*
 * Plays the office side of the field link: it answers requests on the command channel and
 * remembers the open project. A timer tries to connect the two instrument channels for as long as
 * the command channel is connected. Lines typed on the page go out through Send, and Describe
 * gives the page the project and all kept lines.
 */
#include "OFP_Office.h"

#include "OS_EventLoop.h"

#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>

namespace OFP {
namespace {

constexpr int CONNECT_PERIOD = 500;  // milliseconds
constexpr int OPENING_TIME = 1000;

std::string ToUpper(std::string text)
{
    // As unsigned char, since std::toupper is undefined for negative values, which bytes above 127
    // can be.
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::toupper(c); });
    return text;
}

}  // namespace

// What the instruments' channels receive needs no answer; the channels keep it themselves for
// Describe.
OfficeC::OfficeC(const PortsT& ports, std::function<void()> quit)
    : m_quit(std::move(quit)),
      m_command(ports.m_iCommand, [this](const std::string& line) { Answer(line); }),
      m_station(ports.m_iStation, [](const std::string&) {}),
      m_gnss(ports.m_iGnss, [](const std::string&) {})
{
}

OfficeC::~OfficeC()
{
    // The timer repeats and its function uses this object.
    OS::EventLoopC::Get().StopTimer(m_iTimer);
}

bool OfficeC::Start()
{
    m_iTimer = OS::EventLoopC::Get().StartTimer(CONNECT_PERIOD, CONNECT_PERIOD, [this] { Keep(); });
    return m_command.Listen();
}

/// The field program offers its instruments only while it is connected itself.
void OfficeC::Keep()
{
    for (ChannelC* instrument : {&m_station, &m_gnss}) {
        if (m_command.IsConnected() && !instrument->IsConnected() && instrument->Connect()) {
            // The first line on each new connection, also after one was lost and made again.
            instrument->Send("DRIVER");
        }
    }
}

void OfficeC::Answer(const std::string& line)
{
    constexpr std::string_view open = "PROJECT(OPEN,";
    // Only for comparing, so that case does not matter; the path is cut from the line as it came.
    const std::string request = ToUpper(line);
    if (request == "GETINFORMATION(PROJEKT)") {
        m_command.Send("PROJEKT=" + m_strProject);
    } else if (request == "GETINFORMATION(PROJEKTATTRIBUTE)") {
        m_command.Send(
            "PROJEKTATTRIBUTE=<Attribute><BEZUGLAGESYSTEM>LS100</BEZUGLAGESYSTEM>"
            "<BEZUGHOEHENSYSTEM>HS160</BEZUGHOEHENSYSTEM></Attribute>");
    } else {
        // Opening, closing and quitting are confirmed here first and carried out below, so "OK"
        // precedes any further message.
        m_command.Send("OK");
    }
    if (request.starts_with(open)) {
        // Up to the last bracket, so that a path may contain some: "Project(Open,/a (1))" gives
        // "/a (1)".
        m_strProject = line.substr(open.size(), line.rfind(')') - open.size());
        OS::EventLoopC::Get().StartTimer(OPENING_TIME, 0, [this] { m_command.Send("PROJECTCHANGED(OPENED)"); });
    } else if (request == "PROJECT(CLOSE)") {
        // Has to look at the project before it is cleared.
        m_command.Send(m_strProject.empty() ? "NOPROJECT" : "PROJECTCHANGED(CLOSED)");
        m_strProject.clear();
    } else if (request == "QUIT") {
        m_quit();
    }
}

bool OfficeC::Send(const std::string& channel, const std::string& line)
{
    // A line feed would arrive as two lines at the other end.
    if (line.find('\n') != std::string::npos) {
        return false;
    }
    // Any other name means the command channel.
    ChannelC& to = channel == "station" ? m_station : channel == "gnss" ? m_gnss : m_command;
    return to.Send(line);
}

std::string OfficeC::Describe() const
{
    nlohmann::json described = {{"project", m_strProject}};
    const std::pair<const char*, const ChannelC*> channels[] = {
        {"command", &m_command}, {"station", &m_station}, {"gnss", &m_gnss}};
    for (const auto& [name, channel] : channels) {
        nlohmann::json lines = nlohmann::json::array();
        for (const ChannelC::LineT& line : channel->GetLines()) {
            lines.push_back({{"text", line.m_strText}, {"isSent", line.m_bSent}});
        }
        described["channels"][name] = {{"connected", channel->IsConnected()}, {"lines", lines}};
    }
    // Received bytes need not be UTF-8, and dump would throw on them; this way they become U+FFFD.
    return described.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

}  // namespace OFP
