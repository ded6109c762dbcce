#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace TPI {

/// Description of the connected instrument.
class VELLOR_EXPORT InstrumentInfoC {
public:
    /// Bits of the capability word.
    enum CapabilityT : unsigned {
        DC_Distance = 0x2,
        DC_Motorised = 0x8,
        DC_TargetRecognition = 0x10,
        DC_HasGW = 0x800,  ///< wide-angle prism search
        DC_Precise = 0x1000,
        DC_NarrowSearch = 0x10000,  ///< chooses the wording of a failed search
        DC_Scanning = 0x1000000,
        DC_AutoHeight = 0x4000000,
    };

    /// False without an instrument, and the word is 0 then.
    bool Get();
    unsigned GetCapabilities() const { return m_uCapabilities; }
    const StringC& GetName() const { return m_strName; }
    const StringC& GetSerialNumber() const { return m_strSerialNumber; }
    bool HasClockDrift() const { return m_bClockDrift; }

private:
    unsigned m_uCapabilities = 0;
    StringC m_strName;
    StringC m_strSerialNumber;
    bool m_bClockDrift = false;
};

}  // namespace TPI
