#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// Setout of a box.
class SetoutBoxDataC : public SetoutItemsC {
public:
    SetoutBoxDataC();
};

}  // namespace WP
