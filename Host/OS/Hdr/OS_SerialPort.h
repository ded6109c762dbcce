#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <chrono>
#include <cstddef>
#include <functional>
#include <string>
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
    /// One that the system doesn't know of itself, like a pseudo terminal.
    static void AddPort(const StringC& path);

    bool Open(const StringC& name);  ///< "COM5", with or without "\\.\" before it, or a device path
    bool IsOpen() const { return m_iDescriptor >= 0; }
    void Close();

    /// 1200 to 921600 baud; parity 0 none, 1 even, 2 odd.
    bool Setup(int baud, int dataBits, int parity, int stopBits, bool hardwareHandshake);

    /// All or false, after this long at most: 0 never holds the screen. What was begun of a record goes out before the
    /// next one, also when the port was unplugged or closed meanwhile, so that the other end gets no two halves in one
    /// line. Closes a port that was unplugged.
    bool Write(const char* data, std::size_t length, int milliseconds = 100);
    /// Part of what was written has not left yet: the line is slow, or the other end makes it wait.
    bool IsSending() const;
    int Read(char* buffer, int size);  ///< what is there, 0 for nothing, never waits; closes a port that was unplugged
    void SetReceiver(std::function<void()> function);  ///< called from the event loop as long as data wait

private:
    bool Send(std::string& data, std::chrono::steady_clock::time_point end);

    int m_iDescriptor = -1;
    std::string m_device;   ///< opened last
    std::string m_strRest;  ///< of a record that it has got a part of
    std::function<void()> m_receiver;
};

}  // namespace OS
