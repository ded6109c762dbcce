#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// Lines that an error message names.
class SetoutErrorDataC : public SetoutItemsC {
public:
    SetoutErrorDataC();
    bool GetStr(int id, StringC& value) const override { return Get(id, value); }
};

}  // namespace WP
