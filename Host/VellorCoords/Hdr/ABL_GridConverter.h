#pragma once

#include "API_Export.h"

namespace SDI {
class PositionC;
}

namespace ABL {

/// Converter that an application keeps for its whole run; follows the active system and never throws.
class VELLOR_EXPORT GridConverterC {
public:
    /// True from the first position that converts.
    bool IsInitialised() const { return m_bInitialised; }
    bool Initialise(const SDI::PositionC& position);

    /// False, unchanged, when it fails.
    bool ToLocalGrid(SDI::PositionC& position) const;
    /// The host message that says why; 0 when it has no coordinates, or can be converted.
    static int FindFault(SDI::PositionC position);

private:
    bool m_bInitialised = false;
};

}  // namespace ABL
