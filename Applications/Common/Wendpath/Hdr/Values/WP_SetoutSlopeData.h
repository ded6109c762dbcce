#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// Slope staking, the user's own slope and the points where slopes were caught.
class SetoutSlopeDataC : public SetoutItemsC {
public:
    SetoutSlopeDataC();
    bool GetStr(int id, StringC& value) const override;
    /// The three offsets of the hinge are never undefined.
    bool SetDouble(int id, const RCL::DoubleC& value) override;
};

}  // namespace WP
