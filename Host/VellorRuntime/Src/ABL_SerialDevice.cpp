/*
 * Opens serial ports by a device name, which a table shared by all devices translates into port
 * and speed. SetPort() has to enter the name before Open(); a later change takes effect at the
 * next Open().
 */
#include "ABL_SerialDevice.h"

#include <map>

namespace ABL {
namespace {

struct PortT {
    StringC m_strPort;
    int m_iBaud;
};

std::map<StringC, PortT>& Ports()
{
    static auto& ports = *new std::map<StringC, PortT>;
    return ports;
}

}  // namespace

void SerialDeviceC::SetPort(const StringC& name, const StringC& port, int baud)
{
    if (port.IsEmpty()) {
        Ports().erase(name);
    } else {
        Ports()[name] = {port, baud};
    }
}

bool SerialDeviceC::Open(const StringC& name)
{
    const auto found = Ports().find(name);
    if (found == Ports().end() || !m_port.Open(found->second.m_strPort)) {
        return false;
    }
    // A port that refuses the settings is closed again, so a failed setup leaves nothing open.
    if (!m_port.Setup(found->second.m_iBaud, 8, 0, 1, false)) {
        m_port.Close();
        return false;
    }
    m_port.SetReceiver([this] { m_subject.Notify(0); });
    return true;
}

bool SerialDeviceC::Write(const char* data, unsigned length, int milliseconds)
{
    return m_port.Write(data, length, milliseconds);
}

unsigned short SerialDeviceC::Read(char* buffer, unsigned short size)
{
    const int read = m_port.IsOpen() ? m_port.Read(buffer, size) : 0;
    // A closed port and a failed read both give 0; without the check an error of -1 would become
    // 65535 bytes.
    return static_cast<unsigned short>(read > 0 ? read : 0);
}

}  // namespace ABL
