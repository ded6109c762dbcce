#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "OBS_Subject.h"

#include <memory>

namespace ABL {

class SerialDeviceC;

/// Text channel of the instrument in both directions.
class VELLOR_EXPORT ApplRemoteInterfaceC {
public:
    enum ApplInterfaceT {
        AI_USB = 1,
        AI_RS232 = 2,
        AI_Radio = 3,
        AI_Bluetooth = 4,
        AI_None = 5,  ///< attached to nothing
    };

    explicit ApplRemoteInterfaceC(int bufferSize);
    ~ApplRemoteInterfaceC();

    // False when there is no such device.
    bool Attach(const StringC& device);
    bool AttachToInterface(ApplInterfaceT kind);
    void Detach();
    bool IsAttached() const;  ///< no more after the device was unplugged

    /// Data have arrived; on the GUI thread, again as long as some are left.
    OBS::SubjectC* GetSubject();
    /// All or false, at once.
    bool Send(const char* data, unsigned length);
    /// Bytes read, 0 when none wait.
    int Receive(char* buffer, int size);

private:
    std::unique_ptr<SerialDeviceC> m_pDevice;
};

}  // namespace ABL
