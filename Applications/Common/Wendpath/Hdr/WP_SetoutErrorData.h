#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// Lines that an error message names.
class SetoutErrorDataC : public SetoutItemsC {
public:
    SetoutErrorDataC();
};

}  // namespace WP
