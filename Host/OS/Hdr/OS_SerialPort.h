#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <cstddef>
#include <functional>
#include <vector>

namespace OS {

/// A serial port. No byte is changed on the way.
class VELLOR_EXPORT SerialPortC {
public:
    SerialPortC() = default;
    ~SerialPortC();

    SerialPortC(const SerialPortC&) = delete;
    SerialPortC& operator=(const SerialPortC&) = delete;

    /// The ports that are there, as "USB Serial Port (COM5)". Each device keeps its number from day to day.
    static std::vector<StringC> GetPorts();

    bool Open(const StringC& name);  ///< "COM5", with or without "\\.\" before it, or a device path
    bool IsOpen() const { return m_iDescriptor >= 0; }
    void Close();

    /// 1200 to 921600 baud; parity 0 none, 1 even, 2 odd.
    bool Setup(int baud, int dataBits, int parity, int stopBits, bool hardwareHandshake);

    bool Write(const char* data, std::size_t length);  ///< all or false, within half a second
    int Read(char* buffer, int size);  ///< what is there, 0 for nothing, never waits; closes a port that was unplugged
    void SetReceiver(std::function<void()> function);  ///< called from the event loop as long as data wait

private:
    int m_iDescriptor = -1;
    std::function<void()> m_receiver;
};

}  // namespace OS
