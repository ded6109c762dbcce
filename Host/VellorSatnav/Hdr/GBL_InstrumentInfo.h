#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace GBL {

/// Description of the connected receiver.
class VELLOR_EXPORT InstrumentInfoC {
public:
    /// False without a receiver, and both are empty then.
    bool Get();
    const StringC& GetName() const { return m_strName; }
    const StringC& GetSerialNumber() const { return m_strSerialNumber; }

private:
    StringC m_strName;
    StringC m_strSerialNumber;
};

}  // namespace GBL
