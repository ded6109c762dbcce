#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// The point and the cross slope.
class SetoutXSlopeDataC : public SetoutItemsC {
public:
    SetoutXSlopeDataC();
    bool GetStr(int id, StringC& value) const override;
};

}  // namespace WP
