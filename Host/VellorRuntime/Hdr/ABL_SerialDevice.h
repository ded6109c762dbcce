#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "OBS_Subject.h"
#include "OS_SerialPort.h"

namespace ABL {

/// A serial interface of the controller by the host's name for it; "RS232" is the line to the office.
class VELLOR_EXPORT SerialDeviceC {
public:
    explicit SerialDeviceC(int /*size*/) {}

    /// False when there is no such interface or port.
    bool Open(const StringC& name);
    void Close() { m_port.Close(); }
    bool IsOpen() const { return m_port.IsOpen(); }
    /// As OS::SerialPortC::Write.
    bool Write(const char* data, unsigned length, int milliseconds = 100);
    unsigned short Read(char* buffer, unsigned short size);  ///< 0 when nothing waits
    /// Data wait; on the GUI thread, again as long as some are left.
    OBS::SubjectC* GetSubject() { return &m_subject; }

    /// For the host program and tests: what stands behind a name. An empty port takes the interface away.
    static void SetPort(const StringC& name, const StringC& port, int baud);

private:
    OS::SerialPortC m_port;
    OBS::SubjectC m_subject;
};

}  // namespace ABL
