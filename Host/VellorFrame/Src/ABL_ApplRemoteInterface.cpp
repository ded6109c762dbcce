/*
 * Passes bytes over one serial device, made once with the given buffer size and then opened and
 * closed by name. Attaching by kind only turns the kind into a device name and takes the same path
 * as attaching by name.
 */
#include "ABL_ApplRemoteInterface.h"

#include "ABL_SerialDevice.h"

namespace ABL {

ApplRemoteInterfaceC::ApplRemoteInterfaceC(int bufferSize) : m_pDevice(std::make_unique<SerialDeviceC>(bufferSize)) {}

ApplRemoteInterfaceC::~ApplRemoteInterfaceC() = default;

bool ApplRemoteInterfaceC::Attach(const StringC& device)
{
    // The former connection goes first, so it is gone even if the new device does not open.
    Detach();
    return m_pDevice->Open(device);
}

bool ApplRemoteInterfaceC::AttachToInterface(ApplInterfaceT kind)
{
    switch (kind) {
        case AI_USB:
            return Attach("USB");
        case AI_RS232:
            return Attach("RS232");
        case AI_Radio:
            return Attach("Radio");
        case AI_Bluetooth:
            return Attach("Bluetooth");
        case AI_None:
            break;
    }
    Detach();
    // Asking for none succeeds; a value outside the list detaches too, but fails.
    return kind == AI_None;
}

void ApplRemoteInterfaceC::Detach()
{
    m_pDevice->Close();
}

bool ApplRemoteInterfaceC::IsAttached() const
{
    return m_pDevice->IsOpen();
}

OBS::SubjectC* ApplRemoteInterfaceC::GetSubject()
{
    return m_pDevice->GetSubject();
}

bool ApplRemoteInterfaceC::Send(const char* data, unsigned length)
{
    return IsAttached() && m_pDevice->Write(data, length, 0);
}

int ApplRemoteInterfaceC::Receive(char* buffer, int size)
{
    constexpr int mostAtOnce = 65535;
    // The size must fit an unsigned short: 70000 would otherwise wrap to 4464.
    return IsAttached() && size > 0 ? m_pDevice->Read(buffer, static_cast<unsigned short>(std::min(size, mostAtOnce)))
                                    : 0;
}

}  // namespace ABL
