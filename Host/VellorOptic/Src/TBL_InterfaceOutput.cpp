#include "TBL_InterfaceOutput.h"

#include "ABL_SerialDevice.h"
#include "API_HostTexts.h"
#include "OBS_Observer.h"

#include <array>
#include <string_view>

namespace TBL {
namespace {

constexpr unsigned PORTS = 4;

StringC GetDeviceName(unsigned port)
{
    StringC name;
    name.Format(L"Port%u", port);
    return name;
}

/// Stays open, because a result comes every few seconds, and the rest of one that was sent in part has to follow it.
class OutputC {
public:
    OutputC() { m_answers.Attach(m_device.GetSubject()); }

    bool Send(const StringC& name, std::string_view record, int milliseconds)
    {
        return (m_device.IsOpen() || m_device.Open(name)) &&
               m_device.Write(record.data(), static_cast<unsigned>(record.size()), milliseconds);
    }

private:
    /// Nobody wants them, and while they wait they keep the program busy.
    void DropAnswer()
    {
        char answer[256];
        m_device.Read(answer, sizeof answer);
    }

    ABL::SerialDeviceC m_device{1024};
    OBS::ObserverC m_answers{[this](int, int) { DropAnswer(); }};
};

}  // namespace

bool InterfaceOutputC::Send(unsigned char port, const char* text, int length, int milliseconds)
{
    static auto& outputs = *new std::array<OutputC, PORTS>;
    return port < PORTS && length >= 0 &&
           outputs[port].Send(GetDeviceName(port), {text, static_cast<std::size_t>(length)}, milliseconds);
}

void InterfaceOutputC::GetPorts(std::vector<std::pair<StringC, int>>& ports)
{
    constexpr int firstName[PORTS] = {HT_Usb, HT_Port1, HT_Port2, HT_Port3};  // USB, port 1 to 3
    ports.clear();
    for (unsigned port = 0; port < PORTS; ++port) {
        ports.emplace_back(StringC(0, firstName[port]), static_cast<int>(port));
    }
}

}  // namespace TBL
