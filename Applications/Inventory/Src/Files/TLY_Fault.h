#pragma once

#include "API_String.h"
#include "TLY_Texts.h"

#include <array>

namespace TLY {

class InventoryDataFileC;

/// Why a file is no use, as the user is told: the message and what belongs in its places.
struct FaultT {
    unsigned m_uNumber;
    TextT m_eText;
    std::array<StringC, 3> m_inserts;
};

/// Of a file that has refused to open.
FaultT GetOpenFault(const InventoryDataFileC& file, const StringC& name);

}  // namespace TLY
