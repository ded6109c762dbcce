#include "TBL_InterfaceOutput.h"

#include "ABL_SerialDevice.h"
#include "API_HostTexts.h"
#include "OBS_Observer.h"

#include <array>
#include <memory>

namespace TBL {
namespace {

constexpr unsigned PORTS = 4;

/// Nobody waits for answers. Left unread, they and the end of the line would keep the event loop busy for ever.
class OutputC {
public:
    OutputC() { m_answers.Attach(m_device.GetSubject()); }

    ABL::SerialDeviceC m_device{1024};

private:
    OBS::ObserverC m_answers{[this](int, int) {
        char answer[256];
        m_device.Read(answer, sizeof answer);
    }};
};

StringC GetDeviceName(unsigned port)
{
    StringC name;
    name.Format(L"Port%u", port);
    return name;
}

}  // namespace

bool InterfaceOutputC::Send(unsigned char port, const char* text, int length, int milliseconds)
{
    // Kept open, because a result comes every few seconds.
    static auto& devices = *new std::array<std::unique_ptr<OutputC>, PORTS>;
    if (port >= PORTS || length < 0) {
        return false;
    }
    auto& output = devices[port];
    if (output == nullptr) {
        output = std::make_unique<OutputC>();
    }
    ABL::SerialDeviceC& device = output->m_device;
    if ((device.IsOpen() || device.Open(GetDeviceName(port))) &&
        device.Write(text, static_cast<unsigned>(length), milliseconds)) {
        return true;
    }
    output.reset();
    return false;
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
