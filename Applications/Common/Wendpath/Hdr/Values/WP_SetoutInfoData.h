#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// What the stake view tells the user.
class SetoutInfoDataC : public SetoutItemsC {
public:
    SetoutInfoDataC();
};

}  // namespace WP
