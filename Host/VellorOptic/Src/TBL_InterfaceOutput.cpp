#include "TBL_InterfaceOutput.h"

#include "ABL_SerialDevice.h"
#include "API_HostTexts.h"

#include <array>
#include <memory>

namespace TBL {
namespace {

constexpr unsigned PORTS = 4;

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
    static auto& devices = *new std::array<std::unique_ptr<ABL::SerialDeviceC>, PORTS>;
    if (port >= PORTS || length < 0) {
        return false;
    }
    auto& device = devices[port];
    if (device == nullptr) {
        device = std::make_unique<ABL::SerialDeviceC>(1024);
    }
    if ((device->IsOpen() || device->Open(GetDeviceName(port))) &&
        device->Write(text, static_cast<unsigned>(length), milliseconds)) {
        return true;
    }
    device.reset();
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
