#pragma once

#include "ABL_DefaultExecuteTester.h"
#include "TLY_Texts.h"

namespace TLY {

/// Whether the inventory may start: not while it runs.
class VELLOR_EXPORT InventoryExecuteTesterC : public ABL::DefaultExecuteTesterC {
public:
    InventoryExecuteTesterC() : DefaultExecuteTesterC(TEXTS) {}
};

}  // namespace TLY
