/*
 * Opens a serial port by COM number or path, sets up the line through termios2 and moves bytes
 * over a non-blocking descriptor. Open starts with 9600 baud, 8 data bits, no parity and 1 stop
 * bit, which Setup can change afterwards, and registers a receiver that was set earlier. A record
 * that Write could send only in part is finished before the next one. The descriptor, its watch in
 * the event loop and its entry in PatienceT belong together, so Close takes back all three; an
 * error while reading or writing leads there too.
 */
#include "OS_SerialPort.h"

#include "OS_EventLoop.h"
#include "OS_Patience.h"
#include "OS_SerialDevices.h"

#include <asm/termbits.h>
#include <fcntl.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <unistd.h>
#include <cerrno>
#include <chrono>

namespace OS {
namespace {

/// "COM5", also as "\\.\COM5", or the path itself.
std::string FindDevice(StringC name)
{
    if (name.BeginsWith("\\\\.\\")) {
        name = name.Mid(4);
    }
    for (const SerialDeviceT& device : FindSerialDevices()) {
        StringC known;
        known.Format("COM%d", device.m_iNumber);
        if (known.CompareNoCase(name) == 0) {
            return device.m_path;
        }
    }
    // A name that is no known port has to be an absolute path. Anything else gives an empty
    // string, which Open refuses.
    const std::string path = name.ToUtf8();
    return path.starts_with('/') ? path : std::string();
}

}  // namespace

SerialPortC::~SerialPortC()
{
    Close();
}

std::vector<StringC> SerialPortC::GetPorts()
{
    std::vector<StringC> ports;
    for (const SerialDeviceT& device : FindSerialDevices()) {
        ports.emplace_back().Format("%s (COM%d)", device.m_strKind, device.m_iNumber);
    }
    return ports;
}

void SerialPortC::AddPort(const StringC& path)
{
    AddSerialDevice(path.ToUtf8());
}

bool SerialPortC::Open(const StringC& name)
{
    Close();
    const std::string device = FindDevice(name);
    // O_NOCTTY keeps the port from becoming the controlling terminal, and O_NONBLOCK makes write
    // return at once, so that Send can keep its time limit.
    m_iDescriptor = device.empty() ? -1 : open(device.c_str(), O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC);
    if (m_iDescriptor < 0) {
        return false;
    }
    // The rest of a record that was cut off is still owed to the same device after it is opened
    // again, but must not reach another one.
    if (std::exchange(m_device, device) != device) {
        m_strRest.clear();
    }
    if (!Setup(9600, 8, 0, 1, false)) {  // no terminal
        Close();
        return false;
    }
    // Close has dropped the watch but kept the function, so the new descriptor is registered here.
    // The argument is passed by value, so the member can be moved out and back in.
    SetReceiver(std::move(m_receiver));
    return true;
}

void SerialPortC::Close()
{
    if (m_iDescriptor >= 0) {
        // The watch ends before the descriptor is closed, because the system may give the same
        // number to the next file that is opened.
        EventLoopC::Get().Unwatch(m_iDescriptor);
        PatienceT::Get().m_serialPorts.erase(m_iDescriptor);
        close(std::exchange(m_iDescriptor, -1));
    }
}

bool SerialPortC::Setup(int baud, int dataBits, int parity, int stopBits, bool hardwareHandshake)
{
    constexpr tcflag_t sizes[] = {CS5, CS6, CS7, CS8};
    if (baud < 1200 || baud > 921600 || dataBits < 5 || dataBits > 8 || parity < 0 || parity > 2 || stopBits < 1 ||
        stopBits > 2) {
        return false;
    }
    termios2 settings{};  // all zero: raw
    // BOTHER takes the speed as a plain number from the fields below, and CLOCAL ignores the
    // modem's control lines. 8 data bits pick sizes[3], which is CS8.
    settings.c_cflag = BOTHER | CREAD | CLOCAL | sizes[dataBits - 5];
    // Parity is 0 for none, 1 for even and 2 for odd: PARENB alone means even, and PARODD turns it
    // to odd.
    settings.c_cflag |= parity != 0 ? PARENB : 0;
    settings.c_cflag |= parity == 2 ? PARODD : 0;
    settings.c_cflag |= stopBits == 2 ? CSTOPB : 0;
    settings.c_cflag |= hardwareHandshake ? CRTSCTS : 0;
    settings.c_ispeed = settings.c_ospeed = baud;
    settings.c_cc[VMIN] = 1;
    // The settings are read back because the driver reports the speed that it really uses.
    if (ioctl(m_iDescriptor, TCSETS2, &settings) != 0 || ioctl(m_iDescriptor, TCGETS2, &settings) != 0) {
        return false;
    }
    // A device that doesn't know the speed takes another one, and nothing would be understood.
    return std::abs(static_cast<int>(settings.c_ospeed) - baud) <= baud / 20;
}

bool SerialPortC::Write(const char* data, std::size_t length, int milliseconds)
{
    // One time limit covers both the old rest and the new record.
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
    PatienceT::Get().Begin();
    // The old rest goes first, or the other end would find the new record in the middle of the old
    // one.
    if (!IsOpen() || !Send(m_strRest, end)) {
        return false;
    }
    std::string record(data, length);
    if (Send(record, end)) {
        return true;
    }
    // Only a record that was begun has to be finished later: if 4 of 10 bytes went out, the last 6
    // are kept. If none did, nothing is kept and the caller can send the whole record again.
    if (record.size() < length) {
        m_strRest = std::move(record);
    }
    return false;
}

/// Removes what it has written.
bool SerialPortC::Send(std::string& data, std::chrono::steady_clock::time_point end)
{
    std::size_t sent = 0;
    while (sent < data.size()) {
        const ssize_t written = write(m_iDescriptor, data.data() + sent, data.size() - sent);
        if (written > 0) {
            sent += written;
            continue;
        }
        // A full buffer or a signal only means trying again; every other error closes the port.
        if (written < 0 && errno != EAGAIN && errno != EINTR) {
            Close();
            break;
        }
        // Rounded up, so that with 0.3 milliseconds left poll still waits for 1 instead of giving
        // up early.
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - std::chrono::steady_clock::now()).count();
        if (left <= 0) {
            break;
        }
        pollfd port{m_iDescriptor, POLLOUT, 0};
        poll(&port, 1, static_cast<int>(left));
    }
    data.erase(0, sent);
    return data.empty();
}

bool SerialPortC::IsSending() const
{
    // Bytes that write has accepted may still wait in the driver, and TIOCOUTQ counts those.
    int waiting = 0;
    return IsOpen() && ioctl(m_iDescriptor, TIOCOUTQ, &waiting) == 0 && waiting > 0;
}

int SerialPortC::Read(char* buffer, int size)
{
    if (!IsOpen() || size <= 0) {
        return 0;
    }
    const ssize_t got = read(m_iDescriptor, buffer, size);
    if (got > 0) {
        // The answer has begun to arrive, so the wait that Write started is over.
        PatienceT::Get().m_iLeft = 0;
        return static_cast<int>(got);
    }
    if (got == 0 || (errno != EAGAIN && errno != EINTR)) {
        Close();  // unplugged; it would be reported for ever
    }
    return 0;
}

void SerialPortC::SetReceiver(std::function<void()> function)
{
    m_receiver = std::move(function);
    if (!IsOpen()) {
        return;
    }
    if (m_receiver) {
        EventLoopC::Get().Watch(m_iDescriptor, m_receiver);
        PatienceT::Get().m_serialPorts.insert(m_iDescriptor);
    } else {
        EventLoopC::Get().Unwatch(m_iDescriptor);
        PatienceT::Get().m_serialPorts.erase(m_iDescriptor);
    }
}

}  // namespace OS
